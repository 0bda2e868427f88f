/*
 * Shows the cards of one bundle of rewards, all in a row or one at a time, then claims the bundle
 * or leaves it waiting. Both ways of opening go through CommonOpen, which drops the former cards
 * and takes the bundle, and BuildCards, which makes a card per reward line. Entrances are queued
 * on currentSequence, whose callbacks turn the cards over; the exit of a single card runs on
 * canvasGroupSequence. showedRewardIndex says how many cards have been shown, and ShowNextReward,
 * HideLastReward and the counter all work from it. Claiming ends in Close, which destroys the
 * cards and raises OnClose.
 */
#include "windows/rewards/ChestRewardsWindow.h"

#include "engine/base/log.h"
#include "engine/input/input.h"
#include "engine/ui/button.h"
#include "engine/ui/motion.h"
#include "rules/rewards/ItemReward.h"
#include "rules/rewards/RewardsManager.h"
#include "windows/common/floats/QevUIFloat.h"
#include "windows/rewards/ApplyRewardsErrorsWindow.h"

DESCRIBE(ChestRewardsWindow) {
  type.Base<Component>();
  FIELDS(showClaimButtons, quickAppearTime, oneByOneMoveTime, timeBetweenRewards, claimBtn, notNowBtn, scroll, cards,
         oneByOneCardSpawnPoint, countIcon, shownCount, rewardInfos);
}

namespace {
constexpr float HALF_TURN = 0.2f;  // seconds until a card stands on its edge
}

void ChestRewardsWindow::OnCreate() {
  claimBtn->OnClickEvent.Add(this, &ChestRewardsWindow::OnClaim);
  notNowBtn->OnClickEvent.Add(this, &ChestRewardsWindow::OnNotNow);
  // IsOpen reads this flag, so the panel starts out closed.
  object->SetActive(false);
}

void ChestRewardsWindow::CommonOpen(Bundle rewards, const std::string& context) {
  // The old timelines and cards must go before the bundle changes, as the cards were built from
  // its lines.
  ClearAllRewards();
  object->SetActive(true);
  QevUIFloat::IgnoreClicks();
  rewardsRegistry = std::move(rewards);
  openFrom = context;
  scroll->SetOffset(0);
  // From now on it can't be lost, whatever happens while the player looks at it.
  if (!rewardsRegistry->IsClaimed() && !RewardsManager::IsGone(*rewardsRegistry))
    rewardsRegistry->StoreInPendingRewards(true);
}

void ChestRewardsWindow::BuildCards(bool checkForErrors) {
  const RewardsRegistry::Lines rewards = rewardsRegistry->GetAllRewardsInOrder();
  // Made in the order of the rewards, so that rewardsList[i] belongs to rewards[i] in the loop
  // below.
  for (auto& reward : rewards) rewardsList.emplace_back(rewardInfos->Make(*reward->kind, cards->object));
  // The rarest are claimed first, and leave less room to the others.
  for (size_t i = rewards.size(); i-- > 0;) {
    rewardsList[i]->Initialize(rewards[i], false, checkForErrors);
    // Reserved after its own check, so that a card doesn't compete with itself for room, only with
    // those checked before it.
    if (checkForErrors) rewards[i]->ReserveSpace();
  }
  // Needs the full list, since it adds up what the cards hold.
  ShowCount(0);
  claimBtn->Get<Button>()->label = ClaimLabel();
}

void ChestRewardsWindow::OpenAndShowAll(Bundle rewards, const std::string& context, float delay, bool quick) {
  CommonOpen(std::move(rewards), context);
  claimBtn->object->SetActive(showClaimButtons);
  notNowBtn->object->SetActive(showClaimButtons);
  BuildCards(true);
  // The reservations only served to check the cards against one another. Nothing has been claimed
  // yet, so the room is given back.
  ItemReward::ReleaseReservedSpace();
  Timeline& line = currentSequence.emplace(*this);
  line.Interval(delay);
  for (auto& card : rewardsList) {
    Reveal(*card, quick, line);
    // With the default 0.5 s and cards that turn, one starts every 0.9 s: 0.4 s to turn and 0.5 s
    // of pause. Quick ones follow every 0.5 s. The last card is followed by a pause too.
    line.Interval(timeBetweenRewards);
  }
}

Words ChestRewardsWindow::ClaimLabel() const { return Words::Key(rewardsList.size() > 1 ? "CLAIM_ALL" : "_CLAIM"); }

void ChestRewardsWindow::ShowCount(int count) {
  // Set first, because GetRewardsLeftToOpen starts counting from it. With registrations of 1, 2
  // and 1 and a count of 2, all is 4, one is left, and the text gets 3 and 4. A lone card shows no
  // count.
  showedRewardIndex = count;
  const bool counts = rewardsList.size() > 1;
  countIcon->object->SetActive(counts);
  int all = 0;  // as the chest's own number counts them: two of a kind share a card
  for (auto& card : rewardsList) all += card->Reward->registrations;
  int shown = all - GetRewardsLeftToOpen(true);
  shownCount->text = counts ? Words::Key("REWARDS_SHOWN", {std::to_string(shown), std::to_string(all)}) : Words();
}

// Narrows the card to nothing, swaps its face while it can't be seen, and widens it again. The
// callback runs after this method has returned, so it copies half but holds the card by reference:
// the card must outlive the timeline.
void ChestRewardsWindow::TurnOver(ChestRewardInfo& card, Timeline& line, std::function<void()> half) {
  line.Append(Tweens::Scale(*card.object, vec3(0, 1, 1), HALF_TURN).Easing(Ease::InQuad).OnComplete([&card, half] {
    card.HideElements(false);
    half();
  }));
  line.Append(Tweens::Scale(*card.object, vec3(1), HALF_TURN).Easing(Ease::OutQuad));
}

void ChestRewardsWindow::Reveal(ChestRewardInfo& card, bool quick, Timeline& line) {
  bool turns = card.HasAppearAnimation();
  // Done when the card's turn comes, not while the timeline is being built, so the scroll follows
  // the cards one by one.
  line.Call([this, &card] {
    card.Refresh();
    scroll->Show(card.Card());
  });
  if (turns && !quick) {
    TurnOver(card, line, [this, &card] {
      card.AppearEndsFxs(true, true, true);
      ShowCount(showedRewardIndex + 1);
    });
    return;
  }
  line.Call([this, &card, turns, quick] {
    card.HideElements(false);
    // A turning card in a quick opening keeps its rarity sound but not its reward sound; a plain
    // one in a slow opening has it the other way round. A plain card in a quick opening gets no
    // effects.
    if (turns || !quick) card.AppearEndsFxs(turns, !quick, true);
    ShowCount(showedRewardIndex + 1);
  });
}

// The cards are built without looking for errors and hidden, then the first one is brought in at
// once. The answer is that of ShowNextReward.
int ChestRewardsWindow::OpenOneByOne(Bundle rewards, const std::string& context) {
  CommonOpen(std::move(rewards), context);
  claimBtn->object->SetActive(false);
  notNowBtn->object->SetActive(false);
  BuildCards(false);
  for (auto& card : rewardsList) card->object->SetActive(false);
  return ShowNextReward();
}

int ChestRewardsWindow::ShowNextReward() {
  animationSkipped = false;
  int count = int(rewardsList.size());
  if (showedRewardIndex >= count) {
    Log::Warning(
        "[WARNING] The showedRewardIndex: {0} is major than the list "
        "of rewards: {1}",
        showedRewardIndex, count);
    return 0;
  }
  ChestRewardInfo& card = *rewardsList[size_t(showedRewardIndex)];
  RevealAlone(card, currentSequence.emplace(*this));
  ShowCount(showedRewardIndex + 1);
  // ShowCount has already moved the index on, so with three cards the calls answer 2, 1 and 0.
  return count - showedRewardIndex;
}

void ChestRewardsWindow::RevealAlone(ChestRewardInfo& card, Timeline& line) {
  constexpr float RISES = 200;
  Object& object = *card.object;
  object.SetActive(true);
  object.SetParent(oneByOneCardSpawnPoint->object, false);
  card.Card().floats = true;
  card.Card().anchor = {vec2(0.5f), vec2(0.5f), vec2(0.5f)};
  // These three tweens run together, from the given offset, size and tilt to the card's resting
  // place.
  line.Append(
      Tweens::MoveLocal(object, {0, RISES, 0}, oneByOneMoveTime).From().Easing(Ease::OutQuint).OnComplete([&card] {
        card.Refresh();
      }));
  line.Join(Tweens::Scale(object, vec3(0.5f, 0.5f, 1), oneByOneMoveTime).From().Easing(Ease::OutQuint));
  line.Join(Tweens::RotateLocal(object, {0, 0, 30}, oneByOneMoveTime).From());
  // Set before the timeline gets going and taken back at the half turn, so
  // PlayingAnimationIsSpecial covers the arrival and the trembling, but not the second half of the
  // turn.
  currentAnimationIsSpecial = card.HasAppearAnimation() && card.IsSpecial();
  if (!card.HasAppearAnimation()) {
    line.Call([&card] {
      card.HideElements(false);
      card.AppearEndsFxs(false, true, false);
    });
    line.Append(Motion::Fade(card.Card(), 0.3f, quickAppearTime).From());
    return;
  }
  if (card.IsSpecial()) {
    line.Call([&card] { card.SpecialAnimation(); });
    line.Interval(card.GetSpecialAnimationLength());
  }
  TurnOver(card, line, [this, &card] {
    // animationSkipped is read when the card turns, not now, so a player who hurries the animation
    // gets the sounds without the sparks.
    card.AppearEndsFxs(true, true, !animationSkipped);
    currentAnimationIsSpecial = false;
  });
}

// Sends away the card that ShowNextReward brought last, so at least one must have been shown.
void ChestRewardsWindow::HideLastReward() {
  int index = showedRewardIndex - 1;
  if (index < 0) return Log::Warning("[WARNING] Invalid rewardIndex:{0} to hide", index);
  // Both timelines are brought to their end first, or the card's entrance and its exit would move
  // it at the same time.
  for (auto* running : {&currentSequence, &canvasGroupSequence})
    if (*running) (*running)->Complete();
  ChestRewardInfo& card = *rewardsList[size_t(index)];
  Timeline& line = canvasGroupSequence.emplace(*this);
  line.Append(Motion::Fade(card.Card(), 0, quickAppearTime).OnComplete([&card] { card.object->SetActive(false); }));
  line.Join(Tweens::MoveLocal(*card.object, {0, -300, 0}, quickAppearTime));
  // Neighbours tilt to opposite sides: 30 for the first card, -30 for the second.
  line.Join(Tweens::RotateLocal(*card.object, {0, 0, index % 2 ? -30 : 30}, quickAppearTime));
}

void ChestRewardsWindow::FinishCurrentAnimation() {
  if (!IsAnimationStillPlaying()) return;
  // Must be set before Complete, because the half-turn callback of RevealAlone looks at it.
  animationSkipped = true;
  currentSequence->Complete();
  currentSequence.reset();
}

// With registrations of 1, 2 and 1 and one card shown, this gives 3 with quantities and 2 without.
int ChestRewardsWindow::GetRewardsLeftToOpen(bool includeQuantities) const {
  int left = 0;
  for (size_t i = size_t(showedRewardIndex); i < rewardsList.size(); ++i)
    left += includeQuantities ? rewardsList[i]->Reward->registrations : 1;
  return left;
}

void ChestRewardsWindow::OnClaim(Object&) {
  if (currentSequence) currentSequence->Complete(false);
  TryToClaim(true);
}
void ChestRewardsWindow::OnNotNow(Object&) { Close(); }  // it waits in the saved game

void ChestRewardsWindow::TryToClaim(bool showErrorsWindow) {
  auto& question = QevWindow::Of<ApplyRewardsErrorsWindow>();
  // While the question is open a second request is ignored. If it was closed without an answer,
  // claiming is still set but the question is no longer open, so it is asked again.
  if (claiming && question.IsOpened()) return;  // the back key takes it away without an answer
  if (rewardsRegistry->CheckApplyRewardErrors().empty()) return Claim();
  if (!showErrorsWindow) return Close();
  claiming = true;
  question.Open(*rewardsRegistry, [this, alive = Ref(this)](bool claimAnyway) {
    // Close resets claiming, so an answer that comes after the panel was closed does nothing, and
    // a second answer is ignored as well.
    if (!alive || !std::exchange(claiming, false)) return;
    claimAnyway ? Claim() : Close();
  });
}

void ChestRewardsWindow::Claim() {
  RewardsManager::Claim(*rewardsRegistry, openFrom, true, scroll->object);
  Close();
}

void ChestRewardsWindow::Close() {
  // A listener of OnClose may call Close again, as PendingRewardsWindow does. The object is
  // inactive by then, so the second call ends here.
  if (!IsOpen()) return;
  claiming = false;
  object->SetActive(false);
  ClearAllRewards();
  OnClose.Raise();
}

void ChestRewardsWindow::ClearAllRewards() {
  // Killed before the cards are destroyed, since the tweens and callbacks hold references to them.
  for (auto* running : {&currentSequence, &canvasGroupSequence})
    if (*running) (*running)->Kill();
  for (auto& card : rewardsList)
    if (card) card->object->Destroy();
  rewardsList.clear();
}
