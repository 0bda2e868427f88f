/*
 * Shows the carnival's spin game and turns the player's clicks into calls on the wheel's state
 * machine. The machine answers through the events hooked up in OnCreate, and most of them lead to
 * Refresh, which works out a Phase and redraws rounds, bag, advice and buttons from it. A prize
 * takes a longer way: AddRewardToList flies it to the bag, PutInBag redraws the bag, and then the
 * machine is told to go on. The flags flies_ and greets_ lock the buttons during these animations,
 * and Show clears both.
 */
#include "windows/events/carnival/SeasonEventSpinWindow.h"

#include "core/sound/SoundManager.h"
#include "data/player/CurrentGame.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/token.h"
#include "engine/world/tween.h"
#include "rules/events/LiveEventManager.h"
#include "rules/events/carnival/Carnival.h"
#include "windows/common/displays/Lights.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/popups/YesNoWindow.h"
#include "windows/common/prices/QevBuyHardButton.h"
#include "windows/events/carnival/SeasonEventMerchantWindow.h"
#include "windows/rewards/merchant/MerchantRewardsWindow.h"
#include "windows/rewards/merchant/MerchantWindow.h"

DESCRIBE(SpinRoundComponent) {
  type.Base<Component>();
  FIELDS(roundNumber, nextNumber, checkImage, indicator, place, specialMark);
}
DESCRIBE(SpinRewardsComponent) {
  type.Base<Component>();
  FIELDS(prize);
}
DESCRIBE(SeasonEventSpinWindow) {
  type.Base<QevWindow>();
  FIELDS(spinMinigameFsm, spinCharacterController, roundsContent, rewardsContent, roundText, dialog, adviceText,
         skullText, timeText, skullRisk, tutorialHand, tickets, startSpinButton, retryButton, collectButton,
         finishButton, selectedRewardImage, confetti, rewardAnimationClip, confettiSound);
}

namespace {
constexpr float SWELLS = 1, SINKS = 0.5f;  // seconds of a round that is greeted
constexpr float PASSED = 0.8f;             // how large the tick of a passed one is
}  // namespace

void SpinRoundComponent::ConfigureComponent(int index, int currentRound, bool isSpecial) {
  roundIndex = index;
  // With round 2 as the current one, index 1 gets the tick, 2 the indicator and 3 the plain place.
  // If round 2 is special, it keeps the plain place and its mark instead of the indicator.
  bool isNow = index == currentRound && !isSpecial, isPassed = index < currentRound;  // its star is enough
  checkImage->SetActive(isPassed);
  checkImage->SetLocalScale(vec3(PASSED));
  indicator->SetActive(isNow);
  place->SetActive(!isNow && !isPassed);
  specialMark->SetActive(isSpecial && !isPassed);
  roundNumber->text = nextNumber->text = std::to_string(index + 1);
}

// The round that begins, and the one that was won for it.
void SpinRoundComponent::Greet(int newRound) {
  // Relies on the index that ConfigureComponent stored. For new round 3, the component with index
  // 3 swells its indicator to 1.3 and back to 1, the one with index 2 swells its tick to 1.2 and
  // back to 0.8, and the rest stay still.
  Object* part = roundIndex == newRound ? indicator : roundIndex + 1 == newRound ? checkImage : nullptr;
  if (!part) return;
  const bool isNow = roundIndex == newRound;
  Timeline(*this)
      .Append(Tweens::Scale(*part, vec3(isNow ? 1.3f : 1.2f), SWELLS))
      .Append(Tweens::Scale(*part, vec3(isNow ? 1 : PASSED), SINKS));
}

void SpinRewardsComponent::ConfigureRewardComponent(const RewardLine* reward) {
  prize->object->SetActive(reward);
  if (!reward) return;
  prize->icon = SpinMinigameFsm::IconOf(*reward->kind);
  // Ranks are held to 0 to 4 and counted from 1 on the slot: 2 becomes 3, and 7 becomes 5.
  prize->rarity = std::clamp(int(reward->rarity), 0, 4) + 1;
  prize->level = "x" + std::to_string(reward->quantity);
}

void SeasonEventSpinWindow::OnCreate() {
  QevWindow::OnCreate();
  SpinMinigameFsm& game = *spinMinigameFsm;
  game.OnRewardCollected.Add(this, &SeasonEventSpinWindow::AddRewardToList);
  game.OnDeadCollected.Add(this, [this] { Refresh(); });
  game.OnSpinStartRunning.Add(this, [this] { Refresh(); });
  game.OnNewRoundGenerated.Add(this, [this](int round) {
    // Set before Refresh, so that ShowActions locks the collect and close buttons right away. The
    // timer unlocks them after 1.5 seconds. Round 0 has no won round before it and isn't greeted.
    greets_ = round > 0;
    Refresh();
    if (greets_)
      greeting_ = After(SWELLS + SINKS, [this] {
        greets_ = false;
        ShowActions(GetPhase());
      });
    // The round just won is the one before the new index, hence the guard against 0.
    if (round > 0 && Game().GetConfigurator()->rounds[size_t(round - 1)].isSpecialRound) Celebrate();
    // Comes after Refresh, which has given the components their new indices.
    for (int i = 0; i < roundsContent.Count() && round > 0; ++i) roundsContent[i].Greet(round);
  });
  game.OnMiniGameFinished.Add(this, [this] {
    Refresh();
    Celebrate();
  });
  game.OnInactiveTimeReached.Add(this, [this] { tutorialHand->SetActive(true); });
  collectButton->OnClickEvent.Add(this, [this](Object&) {
    // Close does the collecting: it ends the game and opens the window with the rewards.
    if (Game().GetBag()->HasRewards()) Close(true);
  });
  finishButton->OnClickEvent.Add(this, &SeasonEventSpinWindow::ResetMinigame);
  Input::Get().onEvent.Add(this, [this](const InputEvent& event) {
    if (event.what == InputEvent::Press) Speak(false);
  });
}

void SeasonEventSpinWindow::Open() {
  Carnival carnival = Carnival::Get();
  if (!carnival) return ErrorMessageManager::Tell({"CARNIVAL_IS_OVER"});
  end_ = carnival.end;
  // Read before Init, because the message below depends on what was there before it and what is
  // left after.
  bool hadBag = !Game().IsDead() && Game().GetBag()->HasRewards();
  if (!spinMinigameFsm->Init()) return Of<SeasonEventMerchantWindow>().Open();       // no wheel came with it
  if (hadBag && !Game().HasGame()) ErrorMessageManager::Tell({"LIVE_EVENT_ENDED"});  // it waits among his rewards
  Show();
}

// Whoever went for coins to save his bag still can, even if the carnival has ended meanwhile.
void SeasonEventSpinWindow::OpenFromStack() { Game().IsDead() ? Show() : Open(); }

void SeasonEventSpinWindow::Show() {
  QevWindow::Open();
  // A flag left over from an earlier visit would hold the phase at BUSY or keep the buttons
  // locked.
  flies_ = greets_ = false;
  greeting_.Stop();
  selectedRewardImage->object->SetActive(false);
  // ShowTime can call Open from within this very timer, so the old one is stopped before a new one
  // starts.
  timer_.Stop();
  timer_ = Every(1, [this] { ShowTime(); });
  Refresh();
}

// The order of the tests matters. The piece is drawn before the wheel starts to turn, so BUSY is
// tested before DEAD and ALL_WON, and no outcome shows while the wheel still turns. The last BUSY
// covers the moments when the awning moves.
SeasonEventSpinWindow::Phase SeasonEventSpinWindow::GetPhase() const {
  if (!Game().HasGame()) return Phase::NO_GAME;
  if (spinMinigameFsm->IsTurning() || flies_) return Phase::BUSY;
  if (Game().IsDead()) return Phase::DEAD;
  if (Game().IsFinalRound()) return Phase::ALL_WON;
  return spinMinigameFsm->IsWaiting() ? Phase::WAITING : Phase::BUSY;
}

void SeasonEventSpinWindow::Refresh() {
  // An event from the wheel that comes while the window is closed draws nothing; Show refreshes at
  // the next opening.
  if (!IsOpened()) return;
  Phase phase = GetPhase();
  tutorialHand->SetActive(false);
  ShowRounds();
  // A prize on its way must not lie in the bag already. PutInBag redraws it on landing.
  if (phase != Phase::BUSY) ShowBag();
  ShowAdvice(phase);
  ShowActions(phase);
  // A game can outlast its carnival, and then there are no resource types to ask for; the purses
  // keep what they showed.
  if (!Carnival::Get()) return;
  auto typeOf = [](CarnivalResources which) {
    return LiveEventManager::Current()->GetResourceTypeForCarnivalResource(which);
  };
  tickets->Show(typeOf(CarnivalResources::Ticket));
  object->GetInChildren<ResourcePurse>()->types = {typeOf(CarnivalResources::NormalKey),
                                                   typeOf(CarnivalResources::SpecialKey)};
}

// Up to the next special one; those after it come once it is passed.
void SeasonEventSpinWindow::ShowRounds() {
  const auto& rounds = Game().GetConfigurator()->rounds;
  int now = Game().GetRound(), count = int(rounds.size()), first = 0, last = 0;
  // The clamp keeps the number readable after the last win: with 10 rounds, index 9 shows as 10,
  // and so would index 10.
  roundText->text =
      Words::Key("CARNIVAL_ROUND", {std::to_string(std::clamp(now + 1, 1, count)), std::to_string(count)});
  // Finds the stretch between special rounds that holds the current one. With 10 rounds and
  // special ones at 4 and 9, round 2 gives 0 to 4. Round 4 gives the same, as it isn't passed yet,
  // and round 5 gives 5 to 9.
  for (; last < count - 1 && (last < now || !rounds[size_t(last)].isSpecialRound); ++last)
    if (rounds[size_t(last)].isSpecialRound) first = last + 1;
  roundsContent.Resize(last + 1 - first);
  for (int i = first; i <= last; ++i)
    roundsContent[i - first].ConfigureComponent(i, now, rounds[size_t(i)].isSpecialRound);
}

void SeasonEventSpinWindow::ShowBag() {
  RewardsRegistry::Lines lines = Game().GetPrizes();
  // One place for each round, filled from the front; places beyond the last prize get none and
  // hide it.
  rewardsContent.Resize(int(Game().GetConfigurator()->rounds.size()));
  for (int i = 0; i < rewardsContent.Count(); ++i)
    rewardsContent[i].ConfigureRewardComponent(i < int(lines.size()) ? lines[size_t(i)].get() : nullptr);
}

void SeasonEventSpinWindow::ShowAdvice(Phase phase) {
  using Mood = SpinCharacterController::Mood;
  bool isFirst = Game().GetRound() <= 0;
  bool isCalm = phase == Phase::BUSY || (phase == Phase::WAITING && !isFirst);
  // A flying prize also counts as BUSY, so it is tested first, or he would look idle at a win.
  // Talk is left for the start, the first spin and the end.
  spinCharacterController->Show(flies_                 ? Mood::Win
                                : phase == Phase::DEAD ? Mood::Lose
                                : isCalm               ? Mood::Idle
                                                       : Mood::Talk);
  if (phase == Phase::NO_GAME) adviceText->text = Words::Key("SPIN_TUTORIAL_INTRO");
  if (phase == Phase::WAITING)
    adviceText->text = Words::Key(isFirst ? "SPIN_TUTORIAL_SWIPE" : "SPIN_TUTORIAL_NEXT_SPIN");
  if (phase == Phase::DEAD) adviceText->text = Words::Key("SPIN_TUTORIAL_TRY_AGAIN");
  if (phase == Phase::ALL_WON) adviceText->text = Words::Key("SPIN_END_COLLECT_PRIZES");
  adviceText->tone = phase == Phase::DEAD ? Tone::Loss : Tone::Plain;
  Speak(phase != Phase::BUSY);
  skullRisk->SetActive(phase == Phase::WAITING || phase == Phase::BUSY);
  // Rounded to whole percents: 0.125 becomes 13. While the wheel is busy, the last number stays.
  if (phase == Phase::WAITING)
    skullText->text = Words::Key("CARNIVAL_SKULL_CHANCE", {std::to_string(std::lround(Game().GetDeadChance() * 100))});
}

void SeasonEventSpinWindow::Speak(bool on) {
  constexpr float autoCloseTime = 10;  // seconds
  dialog->alpha = on ? 1 : 0;
  // Without this, the timer of an earlier piece of advice would hide a newer one too soon.
  closing_.Stop();
  if (on) closing_ = After(autoCloseTime, [this] { Speak(false); });
}

void SeasonEventSpinWindow::ShowActions(Phase phase) {
  bool hasBag = Game().GetBag()->HasRewards(), isFree = phase != Phase::BUSY;
  startSpinButton->object->SetActive(phase == Phase::NO_GAME);
  // The greeting isn't part of the phase, so it is tested separately; its timer calls this method
  // again when it is over.
  collectButton->SetInteractable(isFree && !greets_ && phase != Phase::DEAD && (hasBag || Game().IsRetried()));
  // It stands where the bag was saved: a finger that goes on there would end the game.
  if (retryButton->object->IsActiveSelf() && phase != Phase::DEAD) collectButton->Rest(VeltrinButton::FIRST_LOOK);
  // Must follow the check above, which tells from the button's old state that the player was dead
  // until now.
  retryButton->object->SetActive(phase == Phase::DEAD);
  finishButton->object->SetActive(phase == Phase::DEAD);
  // A dead player has to choose between the two buttons above, so the way out is hidden.
  closeButton->object->SetActive(phase != Phase::DEAD);
  // Whoever has paid for a game turns the wheel once.
  closeButton->SetInteractable(isFree && !greets_ && (hasBag || phase != Phase::WAITING || Game().IsRetried()));
  // A click beside the window would get round the lock on the close button.
  ToggleCloseIfBackgroundClicked(false);
  if (phase == Phase::NO_GAME)
    startSpinButton->Initialize(Game().OfferGame(), "SPIN_WHEEL", [this] { StartSpinTry(); });
  retryButton->Get<Button>()->label = Words::Key(hasBag ? "CARNIVAL_BUY_BACK" : "TRY_AGAIN");
  if (phase == Phase::DEAD)
    retryButton->Initialize(
        "Spin Minigame Retry", [this] { return Game().OfferRetry(); }, [this] { TryAgain(); });
}

// The next carnival waits until the player has decided about the bag that the skull is after.
void SeasonEventSpinWindow::ShowTime() {
  Carnival carnival = Carnival::Get();
  bool isFree = GetPhase() != Phase::BUSY && GetPhase() != Phase::DEAD;
  // The end time tells one carnival from another. When it differs, Open sets up the new wheel; a
  // busy or dead game puts this off to a later tick.
  if (carnival && carnival.end != end_ && isFree) return Open();
  // If a game is still going, the window stays open past the end and just the text changes.
  if (!carnival && GetPhase() == Phase::NO_GAME) {
    Close(true);
    return ErrorMessageManager::Tell({"CARNIVAL_IS_OVER"});
  }
  timeText->text = carnival ? Words::Key("CARNIVAL_ENDS_IN", {CurrentGame::TimeUntil(carnival.end)})
                            : Words::Key("CARNIVAL_IS_OVER");
}

void SeasonEventSpinWindow::StartSpinTry() {
  // The awning is still closed here, so this shows BUSY until OnNewRoundGenerated arrives.
  if (spinMinigameFsm->StartMinigame()) Refresh();
}

void SeasonEventSpinWindow::TryAgain() {
  // The same wheel goes straight back to waiting and no round event follows, so the refresh is
  // done here.
  if (spinMinigameFsm->Continue()) Refresh();
}

// From the pointer into the bag.
void SeasonEventSpinWindow::AddRewardToList(const SpinPiece& piece) {
  flies_ = true;
  // Without a reward there is no flight, and the game goes on at once.
  if (!piece.rewardCollection) return PutInBag();
  Image& prize = *selectedRewardImage;
  Rect& root = *prize.Parent();
  const SpinWheel& wheel = *spinMinigameFsm->Get<SpinWheel>();
  // Both ends are turned from canvas to the parent's coordinates, in which the image is placed.
  vec2 from = root.FromCanvas(wheel.GetPointerOnCanvas());
  vec2 to = root.FromCanvas(rewardsContent[0].Get<Rect>()->OnCanvas().Middle());
  // The index was set by the state that raised the event just before it did so. It is -1 once the
  // slices are redrawn, so this method must run from that event.
  prize.icon = wheel.slices[size_t(wheel.glowing)].icon;
  prize.tint = wheel.slices[size_t(wheel.glowing)].tint;
  prize.object->SetActive(true);
  prize.object->SetLocalScale(vec3(1));
  SoundManager::PlayUI(rewardAnimationClip);
  bool isMirrored = Language::IsRightToLeft();
  // In right-to-left languages x is counted from the other edge: in a root 800 wide, 300 becomes
  // 500.
  auto place = [&prize, &root, isMirrored](vec2 at) { prize.at = {isMirrored ? root.Size().x - at.x : at.x, at.y}; };
  place(from);
  Timeline flight(*this);
  // Takes one second: a quarter to swell, a quarter to shrink, half to fly. The call at the end
  // clears flies_; until then the phase stays BUSY.
  flight.Append(Tweens::Scale(*prize.object, vec3(1.5f), 0.25f))
      .Append(Tweens::Scale(*prize.object, vec3(1), 0.25f))
      .Append(Tweens::To(
                  prize, [from] { return from; }, place, to, 0.5f)
                  .Easing(Ease::InQuint))
      .Call([this] { PutInBag(); });
  Refresh();
}

void SeasonEventSpinWindow::PutInBag() {
  flies_ = false;
  selectedRewardImage->object->SetActive(false);
  ShowBag();
  Tweens::PunchScale(*rewardsContent[0].object, vec3(0.2f), 0.3f);
  // Comes last: the events that follow refresh the window, and they must find flies_ cleared and
  // the prize in its place.
  spinMinigameFsm->GoToNextRound();
}

void SeasonEventSpinWindow::Celebrate() {
  confetti->Play();
  SoundManager::PlayUI(confettiSound);
}

void SeasonEventSpinWindow::ResetMinigame(Object&) {
  Of<YesNoWindow>().Open(
      [this](bool yes) {
        // Tested again when the answer comes, since the game may have changed while the question
        // stood open.
        if (!yes || !Game().IsDead()) return;
        spinMinigameFsm->EndMinigame();
        Close(true);
      },
      "SEASON_SPIN_NOT_CONTINUE_TITLE", "SEASON_SPIN_NOT_CONTINUE_DESCRIPTION", true, YesNoWindow::Yes::Ends);
}

void SeasonEventSpinWindow::Close(bool withAnimation) {
  timer_.Stop();
  const bool mayEnd = Game().GetBag()->HasRewards() || Game().IsRetried();
  // The bag is taken before the window closes and shown after. When all windows close together, or
  // the player is dead, the game is left as it stands and Init can pick it up later.
  auto bag = IsOpened() && !IsClosingAll() && !Game().IsDead() && mayEnd ? spinMinigameFsm->EndMinigame() : nullptr;
  QevWindow::Close(withAnimation);
  if (bag) Of<MerchantRewardsWindow>().Open(bag, bag->chestPath);
}
