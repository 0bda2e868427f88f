/*
 * Turns the stages of a season into rewards for the free and the premium track, and marks in the
 * season's record what has been given. GenerateStageReward rolls the recipes of one track, after
 * GetRewardOfSpecialTokens has exchanged a token that the player has no more use for.
 * ClaimStageRewards does this for both tracks, but looks only at the marks and the premium access:
 * whether a stage was reached is for its callers to settle. ClaimStage checks that for a single
 * stage, while GiveOpenRewards trusts the count it is given and packs many stages into one gift.
 */
#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "data/player/UserInfo.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveSoon.h"
#include "rules/city/CityManager.h"
#include "rules/rewards/ChestRewardGenerator.h"
#include "rules/rewards/ResourceReward.h"
#include "rules/season/SeasonPassManager.h"

// What the stages of a season give.

namespace {
// The statue that a season's token builds: "Season Pass 3 Token" the "Decoration Statue Season Pass 3".
std::string StatueOf(const std::string& reward) {
  // The leading space is cut off with the word, so "Season Pass 3 Token" loses six characters and
  // leaves "Season Pass 3".
  constexpr std::string_view token = " Token";
  if (!reward.starts_with("Season Pass ") || !reward.ends_with(token)) return "";
  return "Decoration Statue " + reward.substr(0, reward.size() - token.size());
}
}  // namespace

// The recipe comes by value, so the season's definition keeps its token. Just the first guaranteed
// resource is looked at.
SeasonPassManager::Recipe SeasonPassManager::GetRewardOfSpecialTokens(Recipe reward) {
  CityManager* city = CityManager::Instance;
  if (!city || reward.guaranteeResources.empty()) return reward;
  ChestReward::ResourceAndQuantity& token = reward.guaranteeResources.front();
  if (token.reward.find("Season") == std::string::npos) return reward;
  std::string statue = StatueOf(token.reward);
  auto* kind = statue.empty() ? nullptr : dynamic_cast<ResourceReward*>(RewardSO::Load(token.reward));
  const Building* building = kind ? CityConstruction::FindTemplate(statue) : nullptr;
  QevResourcesManager* resources = QevResourcesManager::Instance;
  // Of a season that nobody knows, everybody with experience has enough.
  bool isOwned = kind ? resources && resources->GetResource(kind->resourceType) > 0 : CurrentGame::User()->GetXp() > 0;
  // The token stays as it is unless the player holds one already or its statue stands in the city.
  if (!isOwned && !(building && city->entities.GetCountBuildingInCity(*building) > 0)) return reward;
  token.reward = DECORATION_TOKEN_REWARD;
  token.quantity *= NUMBER_OF_DECORATION_TOKENS_FOR_SPECIAL;
  return reward;
}

bool SeasonPassManager::IsRewardClaimed(bool premium, int stage) {
  return IsInitialized() && Season().IsRewardClaimed(premium, stage);
}
bool SeasonPassManager::CanClaim(int stage) {
  // One open track is enough, so a stage whose free reward was taken can be claimed again once the
  // player gets premium access.
  return IsStageCompleted(stage) &&
         (!IsRewardClaimed(false, stage) || (UserHasAccessToPremiumContent() && !IsRewardClaimed(true, stage)));
}

SeasonPassManager::Bundle SeasonPassManager::GenerateStageReward(bool premium, const SeasonPassStage& stage) const {
  auto bundle = std::make_shared<RewardsRegistry>();
  int level = CurrentGame::Roster().GetFightersTweakedMetalevel();
  for (const Recipe& recipe : premium ? stage.m_premiumReward : stage.m_normalReward)
    bundle->Merge(*ChestRewardGenerator::GenerateReward(GetRewardOfSpecialTokens(recipe), level, "", false, true));
  return bundle;
}

SeasonPassManager::Bundle SeasonPassManager::ClaimStageRewards(int index) const {
  const SeasonPassDefinitionSO* season = GetCurrentDefinition();
  const SeasonPassStage* stage = season ? season->GetStage(index) : nullptr;
  if (!stage) return nullptr;
  Bundle bundle;
  // The free track comes first: when both are given, the premium one sets the chest last and so
  // decides it.
  for (bool premium : {false, true}) {
    if (IsRewardClaimed(premium, index) || (premium && !UserHasAccessToPremiumContent())) continue;
    if (!bundle) bundle = std::make_shared<RewardsRegistry>();
    bundle->Merge(*GenerateStageReward(premium, *stage));
    bundle->chestPath = premium && index >= FIRST_EAGLE_STAGE ? EAGLE_CHEST_PATH : RED_CHEST_PATH;
    // The mark is what keeps a second call from giving the same track again.
    Season().MarkRewardAsClaimed(premium, index);
  }
  return bundle;
}

SeasonPassManager::Bundle SeasonPassManager::ClaimStage(int stage) {
  if (!CanClaim(stage)) return nullptr;
  Bundle bundle = ClaimStageRewards(stage);
  bundle->StoreInPendingRewards(false);
  SaveSoon("Season Stage");
  return bundle;
}

void SeasonPassManager::GiveOpenRewards(int stages) const {
  RewardsRegistry gift;
  gift.isAGift = true;
  gift.msg = VeltrinLocalization::Get(SEASON_PASS_REWARD);
  gift.chestPath = RED_CHEST_PATH;
  // A count, not an index: 3 takes the stages 0, 1 and 2. Those with nothing left to claim come
  // back as null and are passed over.
  for (int stage = 0; stage < stages; ++stage)
    if (Bundle bundle = ClaimStageRewards(stage)) gift.Merge(*bundle);
  if (gift.HasRewards()) gift.StoreInPendingRewards(false);
}

// What he has reached stays his. His days mostly end while the game starts, before anybody has opened the season.
void SeasonPassManager::GiveRewardsOfPatron() {
  if (Season().m_purchased || !SeasonPassDefinitionSO::Of(Season().m_seasonPassId) || !Initialize()) return;
  // Counts from stage 0 to the first that isn't completed, so the loop relies on IsStageCompleted
  // being false past the last stage.
  int reached = 0;
  while (IsStageCompleted(reached)) ++reached;
  GiveOpenRewards(reached);
}
