/*
 * Collects each kind of reward in a fixed order, from the player's city. What is granted directly
 * is claimed first; then half a second is played, and the rewards saved as pending are tried,
 * gifts before the others. A step without anything to give does nothing, so the whole round can be
 * repeated within a sitting, as after a fight.
 */
#include "Presents.h"

#include "data/player/GameData.h"
#include "rules/achievements/AchievementsManager.h"
#include "rules/city/CityTotals.h"
#include "rules/events/LiveEventRun.h"
#include "rules/league/MultiplayerEventsController.h"
#include "rules/league/MultiplayerManager.h"
#include "rules/messages/OnlineMessagesController.h"
#include "rules/rewards/RewardsManager.h"
#include "rules/rewards/daily/DailyRewardManager.h"
#include "rules/rewards/merchant/MerchantRewardGenerator.h"
#include "rules/season/SeasonPassManager.h"

namespace {
template <class Bundle>
void Claim(const Bundle& bundle) {
  // An empty bundle is passed over, so callers hand on results without checking them.
  if (bundle) RewardsManager::Claim(*bundle, "Journey", true);
}

void TakeSeason() {
  constexpr int SLOTS = 3, MOST_AT_ONCE = 5;
  auto* season = SeasonPassManager::Instance.Get();
  if (!season || !SeasonPassManager::IsInitialized()) return;
  // Completing a slot's mission is repeated until it is refused, five times at most. It comes
  // before the stages are looked at, so that progress made here can already count.
  for (int slot = 0; slot < SLOTS; ++slot)
    for (int i = 0; i < MOST_AT_ONCE && season->CompleteMission(slot); ++i) {
    }
  const SeasonPassDefinitionSO* now = SeasonPassManager::GetCurrentDefinition();
  for (int stage = 0; now && stage < now->GetStageCount(); ++stage)
    if (SeasonPassManager::CanClaim(stage)) Claim(season->ClaimStage(stage));
}

void TakeAttacksHeldOff() {
  auto* others = MultiplayerEventsController::Instance.Get();
  // Asking first avoids processing results when there are no new ones.
  if (!others || !others->ThereAreNewMatchResults()) return;
  MultiplayerEventsController::Summaries log;
  int fame = 0;
  for (auto& one : others->ProcessAndRetrieveNewMultiplayerResults(true, log, fame))
    MultiplayerEventsController::ClaimOnlineMatchReward(*one);
}

void TakeEvent() {
  using enum LiveEventRun::Mode;
  auto mode = LiveEventRun::GetMode();
  if (LiveEventRun::HasRewardToBeClaimed() &&
      (mode == ClaimReward || mode == Finished || mode == NeedToContinueAndClaimReward))
    Claim(LiveEventRun::ClaimReward());
}

// What has no room stays.
void TakeWaiting(bool isGift, School& school) {
  // The ids are copied because a claim may change the list of pending rewards while it would be
  // walked.
  std::vector<std::string> ids;
  for (auto& saved : isGift ? Mine().pendingRewardsFromGifts : Mine().pendingRewards) ids.push_back(saved->id);
  for (const std::string& id : ids) {
    school.Dress();  // which makes room
    Claim(RewardsManager::GetPendingReward(id, isGift));
  }
}
}  // namespace

void Presents::TakeAll(PlayedGame& game, Diary& diary, School& school) {
  constexpr int MERCHANT_COMES = 3;  // with this level of the headquarters
  game.GoHome();
  diary.Count("calendar", [] {
    if (DailyRewardManager::ThereIsNewReward())
      Claim(DailyRewardManager::CollectReward(DailyRewardManager::GetTodayIndex().index));
  });
  // One achievement can have several rewards pending. The loop also ends when a reward is refused,
  // or a refusal would be asked for again without end.
  diary.Count("achievements", [] {
    for (const AchievementMission* one : AchievementsManager::GetListByCategory(GlobalDifficulty::BASIC))
      while (one->GetLastPendingReward() >= 0 && AchievementsManager::ApplyReward(*one)) {
      }
  });
  diary.Count("season", TakeSeason);
  diary.Count("merchant", [] {
    // At level 2 he takes nothing here; from level 3 on he takes each chest he can afford that is
    // not of the HARDCOINS kind.
    if (CityTotals::GetHqLevel() < MERCHANT_COMES) return;
    for (auto& chest : MerchantRewardGenerator::GetAll())
      if (chest.kindOfChest != KindOfChest::HARDCOINS && chest.GetOffer().CanBeTaken()) Claim(chest.Buy());
  });
  for (auto& letter : OnlineMessagesController::GetMessages())
    if (OnlineMessagesController::HasGift(*letter)) OnlineMessagesController::TakeGift(letter->id, {});
  diary.Count("league's prize", [] {
    if (auto* league = MultiplayerManager::Instance.Get(); league && league->SeasonHasEnded())
      Claim(league->ClaimPrize());
  });
  diary.Count("attacks held off", TakeAttacksHeldOff);
  diary.Count("events", TakeEvent);
  game.Pass(0.5);
  diary.Count("letters", [&] { TakeWaiting(true, school); });
  diary.Count("chests", [&] { TakeWaiting(false, school); });
}
