/*
 * Shows the end of a match over the arena: the banner of victory or defeat, the rewards, and a
 * card for each gladiator found. Open keeps the result and builds one long timeline, either for a
 * fresh match or for a replay, which leaves out rewards but may offer revenge. The sounds and
 * effects in it ask the static flag Skipped, so that completing the timeline early stays quiet.
 * Apart from the timeline, the late frame keeps fitting the rewards to their row and the cards to
 * their gladiators. Closing sends the combat on to the chest.
 */
#include "windows/matches/EndGameWindow.h"

#include "core/sound/SoundManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/MultiplayerRecords.h"
#include "engine/base/figures.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/ui/motion.h"
#include "engine/ui/text.h"
#include "engine/ui/ui.h"
#include "rules/events/LiveEventManager.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/MatchRewards.h"
#include "rules/matches/definitions/BaseMatch.h"
#include "windows/achievements/QevAchievementUnlocked.h"
#include "windows/common/displays/Lights.h"
#include "windows/fight/banners/CombatModeInfo.h"
#include "windows/matches/EndGameWindowAnimationForMatchType.h"

DESCRIBE(EndGameWindow) {
  type.Base<QevWindow>();
  FIELDS(delayBetweenFighters, skipBtn, revengeButton, winParent, winnerShield, winnerGlow, loserParent, loserShield,
         loserGlow, footer, fixedRewardsParent, fame, fixedRewards, fighters, endGameRoundsResultsScroll,
         m_liveEventXpGameObject, winnerJingle, winnerJingleLoop, loserJingle, winnerShieldAppearSound,
         loserShieldAppearSound, swordSound, appearSound);
}

namespace {
constexpr int DIFFICULTIES = 3;  // a star for each that is won
constexpr float CARD_GAP = 16;
constexpr float SHRINKS_TO = 0.6f;  // the banner, on its way from the middle to its place

// The action is taken by value, because the coroutine has to hold it across the wait, long after
// the caller's temporary is gone.
Routine Later(float seconds, std::function<void()> action) {
  co_await Seconds(seconds);
  action();
}

Tween Pulse(Rect& glow, float seconds) {
  return Tweens::Scale(*glow.object, vec3(1.5f, 1.5f, 1), seconds).Loops(2, true);
}
}  // namespace

EndGameWindow::EndGameWindow() { m_lowFrameRate = false; }

void EndGameWindow::PlaySound(const AssetRef<SoundClip>& clip) {
  if (!Skipped) SoundManager::PlayUI(clip);
}

void EndGameWindow::OnCreate() {
  QevWindow::OnCreate();
  instancedBackground->Destroy();  // the arena stays in view
  instancedBackground = nullptr;
  skipBtn->Get<VeltrinButton>()->OnClickEvent.Add(this, &EndGameWindow::OnNextTouch);
  revengeButton->OnClickEvent.Add(this, &EndGameWindow::OnRevenge);
  // Hidden from the start; the end of a replay is the one place that may show it.
  revengeButton->object->SetActive(false);
}

void EndGameWindow::Open(std::shared_ptr<MatchResult> matchResult, bool isReplay) {
  // Both animations read the result while they are being built, and their callbacks read Skipped,
  // so the two are set before anything else. A flag left over from an earlier window would mute
  // this one.
  result_ = std::move(matchResult);
  Skipped = false;
  for (auto* news : World::Get().FindAll<QevAchievementUnlocked>()) news->KeepToTheCorner();
  QevWindow::Open();
  Tweens::Kill(*Get<Rect>(), true);  // its parts come one by one
  isReplay ? EndMatchAnimationReplay() : EndMatchAnimation();
}

void EndGameWindow::Close(bool withAnimation) {
  QevWindow::Close(withAnimation);
  // Stopped before the combat moves on, so no part of the timeline plays over what follows.
  if (globalSequence) globalSequence->Kill();
  if (CombatManager* combat = CombatManager::Instance) combat->GoToShowingChest();
}

bool EndGameWindow::Skip() {
  if (globalSequence && !Skipped) {
    // Set before Complete, so that callbacks run by the completion already see it and leave out
    // their sounds, sparks and shakes.
    Skipped = true;
    globalSequence->Complete();
  }
  return Skipped;
}

void EndGameWindow::OnNextTouch(Object&) {
  // Skip answers true as soon as a timeline has been built, even if this very call completed it. A
  // click on the button therefore finishes the animation and closes the window in one go, while a
  // press elsewhere just finishes it.
  if (Skip()) Close(true);
}

void EndGameWindow::OnFrame() {
  if (Input::Get().WasPressed(GetClock())) Skip();
}

void EndGameWindow::OnDestroy() {
  if (globalSequence) globalSequence->Kill();
  // The flag is static and outlives the window; left true, it would keep PlaySound silent for
  // later callers.
  Skipped = false;
}

bool EndGameWindow::HasWon() const { return result_->IsWinner(CurrentGame::UserId()); }

void EndGameWindow::EndMatchAnimation() {
  bool isOfEvent = result_->matchSnapshot->IsPartOfLiveEvent();
  m_liveEventXpGameObject->Initialize(isOfEvent ? LiveEventManager::Current().get() : nullptr);
  Timeline& line = globalSequence.emplace(*this);
  ShowOutcome(line);
  // Joined rather than appended: the rewards begin 0.15 seconds after the banner sets off for its
  // place, while it is still shrinking.
  line.Join(FixedRewardsSequence().Delay(0.15f));
  line.Interval(0.2f);
  line.Append(Motion::Fade(*skipBtn, 0, 0.3f).From());
  bool inRounds = CombatModeInfo::HasRounds(*result_->matchSnapshot);
  endGameRoundsResultsScroll->object->SetActive(false);
  // Cleared here as well as in FightersSequence, because a match in rounds uses the scroll
  // instead, and old cards would go on being placed by OnLateFrame.
  fighters.Clear();
  if (inRounds)
    line.Append(endGameRoundsResultsScroll->GetRoundFightersSequence(*result_));
  else
    FightersSequence(line, false);
  line.OnComplete([this] { skipBtn->label = Words::Key("_NEXT"); });
}

void EndGameWindow::EndMatchAnimationReplay() {
  m_liveEventXpGameObject->Initialize(nullptr);
  Timeline& line = globalSequence.emplace(*this);
  // With this parent inactive, FitRewards returns early throughout a replay.
  fixedRewardsParent->object->SetActive(false);
  endGameRoundsResultsScroll->object->SetActive(false);
  ShowOutcome(line);
  line.Interval(0.2f);
  // FixedRewardsSequence fades the footer in after a fresh match; it isn't run here, so the replay
  // does it itself.
  line.Append(Motion::Fade(*footer, 0, 0.3f).From());
  line.Join(Motion::Fade(*skipBtn, 0, 0.3f).From());
  FightersSequence(line, true);
  line.OnComplete([this] {
    skipBtn->label = Words::Key("_NEXT");
    EnableRevengeIfPossible();
  });
}

namespace {
// Of the match that was watched; none when there is nothing to avenge.
MultiplayerRecords::Summary FindInsult(const MatchResult& result) {
  // Asked twice, once to show the button and again when it is pressed, so both go by the same
  // rules. Revenge needs a multiplayer match in which the user was not the attacking side and did
  // not win.
  const MatchSnapshot& match = *result.matchSnapshot;
  bool hasAttacked = match.playerInfo && match.playerInfo->ItsMe(CurrentGame::UserId());
  if (match.type != MatchTypes::MULTIPLAYER || !CurrentGame::gameData || hasAttacked ||
      result.IsWinner(CurrentGame::UserId()))
    return nullptr;
  auto summary = CurrentGame::Multiplayer().GetMatchSummaryUsingMatchSnapshotId(match.id);
  // A summary counts if it has not been avenged yet and fits the current version.
  return summary && !summary->IsAvenged() && summary->IsCompatibleWithCurrentVersion() ? summary : nullptr;
}
}  // namespace

void EndGameWindow::EnableRevengeIfPossible() { revengeButton->object->SetActive(FindInsult(*result_) != nullptr); }

void EndGameWindow::OnRevenge(Object&) {
  // Looked up afresh, since the answer may have changed after the button was shown.
  auto summary = FindInsult(*result_);
  if (summary && CombatManager::Instance) CombatManager::Instance->ExitAndRevengeThisCombat(*summary);
}

void EndGameWindow::ShowOutcome(Timeline& line) {
  bool won = HasWon();
  const MatchSnapshot& match = *result_->matchSnapshot;
  winParent->object->SetActive(won);
  loserParent->object->SetActive(!won);
  winnerShield->starsToWin = match.type == MatchTypes::CAMPAIGN ? DIFFICULTIES : 0;
  // Difficulty counts from zero: 0 gives one star of three, 2 gives all three. Outside the
  // campaign starsToWin is 0.
  winnerShield->stars = int(match.difficulty) + 1;
  Banner& banner = won ? *winnerShield : *loserShield;
  Object& whole = won ? *winParent->object : *loserParent->object;
  // The banner starts half a screen off its place and enlarged to 1 / 0.6, about 1.67 times. The
  // last two tweens below bring it back to scale 1 and position zero, so its place in the layout
  // has to be the local origin.
  whole.SetLocalPosition({0, Ui::Get().Screen().size.y * 0.5f, 0});  // below the winners' faces
  whole.SetLocalScale(vec3(1 / SHRINKS_TO, 1 / SHRINKS_TO, 1));
  line.Append(Tweens::Scale(*banner.object, vec3(1.5f, 1.5f, 1), 0.4f).From().Easing(Ease::OutBounce));
  line.Join(Motion::Fade(banner, 0, 0.4f).From());
  Rect& glow = won ? *winnerGlow : *loserGlow;
  // Taken before the glow is appended, so the sound falls 0.2 seconds into it, just when the fade
  // is done. Length read afterwards would already include the glow.
  float shines = line.Length();
  line.Append(Motion::Fade(glow, 0, 0.2f).From());
  line.Join(Pulse(glow, 0.2f));
  line.CallAt(shines + 0.2f, [this, won] { PlaySound(won ? winnerShieldAppearSound : loserShieldAppearSound); });
  won ? SwordsArrive(line) : void(line.Interval(0.23f));
  line.Interval(0.3f);
  line.Append(Tweens::Scale(whole, vec3(1), 0.3f).Easing(Ease::OutQuart));
  line.Join(Tweens::MoveLocal(whole, vec3(0), 0.3f).Easing(Ease::OutQuart));
  // The jingle starts while the timeline is still being built and does not ask Skipped, so a skip
  // neither cuts nor mutes it. The loop follows after the clip's own length, whatever the timeline
  // does meanwhile.
  SoundManager::Instance()->Play2DSound(won ? winnerJingle : loserJingle, SoundMangerAudiomixers::JINGLE);
  // Also when the chests are opened by then.
  if (won && winnerJingle) StartTask(Later(winnerJingle->Length(), [this] { WinJingleLoop(); }));
}

void EndGameWindow::WinJingleLoop() {
  SoundManager::Instance()->Play2DSound(winnerJingleLoop, true, 1, 1, SoundMangerAudiomixers::JINGLE, false);
}

// One after the other, each with a blow that shakes the banner.
void EndGameWindow::SwordsArrive(Timeline& line) {
  // Seconds from the start of the movement. The swords run evenly from 0 to 1 in 0.38, so the
  // first blow comes at 0.23 / 0.38, about 0.6 of the way, and the second at the end.
  constexpr float BOTH = 0.38f, FIRST = 0.23f;
  // A plain pointer that the lambdas copy; they run long after this method has returned, when a
  // reference to a local would be dead.
  Banner* banner = winnerShield;
  banner->swords = 0;
  auto strike = [this, banner](float side) {
    PlaySound(swordSound);
    if (!Skipped) Tweens::Shake(*banner->object, vec3(13 * side, 13, 0), 0.15f, 4);
  };
  float start = line.Length();
  line.Append(Tweens::To(
                  *banner, [banner] { return banner->swords; }, [banner](float v) { banner->swords = v; }, 1, BOTH)
                  .Easing(Ease::Linear));
  line.CallAt(start + FIRST, [strike] { strike(-1); });
  line.Call([strike] { strike(1); });
}

Timeline EndGameWindow::FixedRewardsSequence() {
  Timeline line(*this);
  bool won = HasWon();
  MatchSnapshot& match = *result_->matchSnapshot;
  const BaseMatch* definition = BaseMatch::Find(match);
  // Fame counts only if the match has a definition that grants it. Zero hides the entry, and a
  // negative amount is shown in the tone of a loss.
  int fameWon = !definition || !definition->addFame ? 0 : won ? result_->totalWinnerFame : result_->totalLoserFame;
  fame->object->SetActive(fameWon != 0);
  fame->Set("trophy", std::to_string(fameWon), Words::Key("_FAME"));
  fame->SetTone(fameWon < 0 ? Tone::Loss : Tone::Plain);
  ShowFixedRewards();
  fixedRewardsParent->object->SetActive(fameWon != 0 || fixedRewards.Count() > 0);
  // The entries are new although the width may be the same, so the remembered width is dropped to
  // force a fitting. This comes after the parent is switched on, because FitRewards does nothing
  // for an inactive one.
  fittedTo_ = 0;
  FitRewards();
  line.Append(Motion::Fade(*fixedRewardsParent, 0, 0.3f).From());
  line.Join(Motion::Fade(*footer, 0, 0.3f).From());  // what they lie on
  // Counts the entries that are shown, so whichever comes first gets number 0: fame if there is
  // any, otherwise the first reward.
  int shown = 0;
  if (fameWon != 0) FixedRewardAppear(*fame, shown++, line);
  for (int i = 0; i < fixedRewards.Count(); ++i) FixedRewardAppear(fixedRewards[i], shown++, line);
  if (definition)
    for (auto* more : object->GetAllInChildren<EndGameWindowAnimationForMatchType>(true))
      if (std::count(more->matches.begin(), more->matches.end(), definition->GetType().name) > 0)
        if (auto shownLater = more->CustomAnimation(*result_)) line.Append(*shownLater);
  return line;
}

// All that was won. Of what is left to give, the stores could not take any more.
void EndGameWindow::ShowFixedRewards() {
  // The full list is read again from the stored registry, while the loaded one tells what can
  // still be applied. The two are matched by index, hence the check against the shorter length.
  auto won = RewardsRegistry::LoadRegistry(result_->fixedRewardsRegistry);
  const auto& given = MatchRewards::GetLoadedFixedRewards(*result_)->GetAllRewards();
  fixedRewards.Resize(int(won.GetAllRewards().size()));
  for (size_t i = 0; i < won.GetAllRewards().size(); ++i) {
    const RewardLine& line = *won.GetAllRewards()[i];
    GainedReward& entry = fixedRewards[int(i)];
    entry.Set(line.kind->GetSprite(), Grouped(line.quantity), line.kind->GetLocalizedName());
    // A reply that is not empty means the reward can't be applied now. This has to follow Set,
    // which clears the notice.
    if (i < given.size() && !given[i]->CanApplyReward(false).empty()) entry.TellNoRoom();
  }
}

// Where they have little room, names go first, then size. The button beside them stays where it is.
void EndGameWindow::FitRewards() {
  const Rect& row = *fixedRewardsParent->Parent();
  // What the row leaves beside the button: 1000 wide with a button of 200 and a gap of 20 gives
  // 780. This runs on each late frame, so the work is skipped until that figure changes.
  float room = row.Size().x - skipBtn->size.x - row.gap;
  if (room == fittedTo_ || !fixedRewardsParent->object->IsActiveSelf()) return;
  fittedTo_ = room;
  // From the roomiest form to the tightest, stopping at the first that fits. If even the last is
  // too wide, it stays.
  for (RewardsRoom form : {RewardsRoom::Enough, RewardsRoom::WithoutNames, RewardsRoom::Little}) {
    for (auto* entry : fixedRewardsParent->object->GetAllInChildren<GainedReward>(true)) entry->Fit(form);
    if (fixedRewardsParent->Wanted().x <= room) return;
  }
}

void EndGameWindow::FixedRewardAppear(GainedReward& entry, int number, Timeline& line) {
  constexpr float APPEAR = 0.2f;
  Rect& rect = *entry.Get<Rect>();
  Tween fade = Motion::Fade(rect, 0, APPEAR).From();
  // The first entry comes in together with the panel it lies on; later ones wait for their
  // predecessor.
  number == 0 ? line.Join(fade) : line.Append(fade);
  line.Join(Tweens::Scale(*rect.object, vec3(1.5f, 1.5f, 1), APPEAR).From().OnComplete([this, &rect] {
    PlaySound(appearSound);
    // A skip completes several entries at once, and their sparks and shakes would all go off
    // together.
    if (Skipped) return;
    SparkBurst::Over(*rect.object);
    if (!HasWon()) return;
    Tweens::Shake(*fixedRewardsParent->object, vec3(13, 13, 0), 0.2f, 2);
    Pulse(*winnerGlow, APPEAR / 1.5f);
  }));
  if (number > 0) line.Interval(APPEAR / 1.5f);
}

void EndGameWindow::FightersSequence(Timeline& line, bool isReplay) {
  const MatchPlayerInfo& side = *result_->GetAttackerInfo();
  fighters.Clear();
  // Counts cards, not results. If the first fighter is missing from the snapshot, the next one
  // found is still the one appended, and does not join whatever the timeline held before.
  int count = 0;
  for (auto& [id, change] : result_->GetMergeRoundsFighterResults(side.id)) {
    auto data = side.GetFighter(id);
    if (!data) continue;
    EndGameFighterInfo& card = fighters.Add();
    // Lent heroes, and everybody in a replay, get a card without gains.
    bool takesHome = !isReplay && !data->isHeroTestFigther;
    Timeline shown = takesHome ? card.Initialize(data, change) : card.InitializeForReplay(data);
    if (count == 0)
      line.Append(shown);
    else
      line.Join(shown.Delay(delayBetweenFighters));  // after the one before
    ++count;
  }
}

// Each card stands below its gladiator as far as they leave room for each other.
void EndGameWindow::OnLateFrame() {
  FitRewards();
  if (fighters.Count() > 0) PlaceFighters();
}

void EndGameWindow::PlaceFighters() {
  CombatManager* combat = CombatManager::Instance;
  CameraView* camera = CameraView::Main();
  const ScreenShape& screen = Ui::Get().Screen();
  int count = fighters.Count();
  // The division needs at least one card, which OnLateFrame makes sure of. With 1200 of safe
  // width, three cards could have (1200 - 32) / 3, about 389, and are held to 372; four get 288.
  float room = (screen.safe.w - CARD_GAP * float(count - 1)) / float(count);
  float width = std::min(room, 372.0f);
  std::vector<std::pair<float, Rect*>> cards;
  for (int i = 0; i < count; ++i) {
    AbstractFighter* fighter = combat ? combat->GetFighter(fighters[i].FighterId(), true) : nullptr;
    // Used when the fighter or the camera is gone: the middle of an even share, so three cards on
    // 1200 stand at 200, 600 and 1000.
    float middle = screen.safe.x + screen.safe.w * (float(i) + 0.5f) / float(count);
    if (fighter && camera) middle = camera->WorldToViewport(fighter->object->Position()).x * screen.size.x;
    cards.emplace_back(middle, fighters[i].Get<Rect>());
  }
  // Stable, so that cards with equal positions keep their order and do not swap from frame to
  // frame.
  std::stable_sort(cards.begin(), cards.end(), [](auto& a, auto& b) { return a.first < b.first; });
  // Two that stand too close give way to both sides alike.
  float step = width + CARD_GAP, least = screen.safe.x + width / 2, most = least + screen.safe.w - width;
  // One pass pushes cards to the right until they are a step apart, the other to the left, and the
  // mean of both keeps that distance. With a step of 388, middles 500 and 600 become 500 and 888,
  // then 212 and 600, which gives 356 and 744, still centred on 550.
  std::vector<float> rightwards, leftwards(cards.size());
  for (auto& [middle, card] : cards)
    rightwards.push_back(rightwards.empty() ? middle : std::max(middle, rightwards.back() + step));
  for (size_t i = cards.size(); i-- > 0;)
    leftwards[i] = i + 1 == cards.size() ? cards[i].first : std::min(cards[i].first, leftwards[i + 1] - step);
  for (size_t i = 0; i < cards.size(); ++i) {
    // Leaves room for the cards further right, as the lower bound below does for those on the
    // left. Two cards of 372 on a safe width of 1200 from zero may stand at 186 to 626 and 574 to
    // 1014, so the row stays on screen without overlapping.
    float last = most - float(cards.size() - 1 - i) * step;
    cards[i].second->size.x = width;
    cards[i].second->at.x = std::max(std::min((rightwards[i] + leftwards[i]) / 2, last), least + float(i) * step);
  }
}
