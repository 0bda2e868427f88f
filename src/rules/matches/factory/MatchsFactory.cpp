#include "rules/matches/factory/MatchsFactory.h"

#include "core/Singleton.h"
#include "data/player/CurrentGame.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/paint/letters.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/rewards/RewardsRegistry.h"

DESCRIBE(MatchsFactory) { type.Base<Component>(); }

MatchsFactory& MatchsFactory::Instance() {
  static Ref<MatchsFactory> instance;
  return *FindOrMake(instance, "MatchsFactory");
}

namespace {
template <class T>
std::shared_ptr<T> NewSnapshot(const BaseMatch& match, MatchDifficulties difficulty) {
  auto made = std::make_shared<T>();
  made->date = DeviceClock::UtcNow();
  made->gameVersion = CurrentGame::gameVersion;
  made->compatibilityVersion = CurrentGame::compatibilityVersion;
  made->baseMatchName = match.name;
  made->type = match.type;
  made->difficulty = difficulty;
  made->scene = match.scene;
  made->originalBaseMatchReference = match.GetResourcesFolder();
  return made;
}
}  // namespace

int MatchsFactory::GetStableHash(std::string_view name) {
  uint32_t hashes[2] = {5381, 5381};
  size_t place = 0;
  auto take = [&](char32_t unit) {
    uint32_t& hash = hashes[place++ % 2];
    hash = (hash * 33) ^ unit;
  };
  for (size_t at = 0; at < name.size();) {
    char32_t letter = NextLetter(name, at);
    if (letter == 0) break;
    if (letter < 0x10000) {
      take(letter);
    } else {  // two units, as in UTF-16
      take(0xD800 + ((letter - 0x10000) >> 10));
      take(0xDC00 + ((letter - 0x10000) & 0x3FF));
    }
  }
  return int(hashes[0] + hashes[1] * 1566083941u);
}

SaveableRegistry MatchsFactory::MakeRegistry(const std::vector<RewardCollection>& rewards) {
  RewardsRegistry made;
  made.RegisterFixedRewardsHelper(rewards);
  return made.Save();
}

MatchsFactory::Snapshot MatchsFactory::GenerateCampaignMatch(const CampaignMatch& campaignMatch,
                                                             MatchDifficulties difficulty) {
  auto made = NewSnapshot<MatchSnapshot>(campaignMatch, difficulty);
  made->id = std::to_string(campaignMatch.totalMissionIndex);
  made->missionNameKey = campaignMatch.name;
  made->fixedSeed = GetStableHash(campaignMatch.name);
  made->randomSeed = int(uint32_t(made->date.ticks));
  Random::General().Seed(uint32_t(made->fixedSeed));
  made->playerInfo = GetPlayerInfo();
  made->enemyInfo = GetEnemyInfoForAI();
  made->totalPower = campaignMatch.GetTotalPower(difficulty);
  made->lootMetaLevel = made->fixedRewardsLootMetalevel = campaignMatch.GetLootMetalevel(*made);
  AddRoundToPlayerAndEnemy(*made, made->totalPower, made->lootMetaLevel);
  made->costs = campaignMatch.GetCosts(difficulty);
  if (campaignMatch.HasFixedRewards(difficulty))
    made->fixedRewardsRegistry = MakeRegistry(campaignMatch.GetFixedRewardsSkippingHardCoinsIfNeeded(*made));
  return made;
}

MatchsFactory::Snapshot MatchsFactory::GenerateMatchSnapshot(const BaseMatch& baseMatch, MatchDifficulties difficulty,
                                                             bool complete) {
  Snapshot made;
  if (auto* campaign = dynamic_cast<const CampaignMatch*>(&baseMatch))
    made = GenerateCampaignMatch(*campaign, difficulty);
  if (!made) {
    Log::Error("[ERROR] Unrecognized match type: {0}. The MatchSnapshot couldn't be generated",
               EnumName(baseMatch.type));
    return nullptr;
  }
  if (complete) CompleteSnapshotWithCombatMode(baseMatch, *made, false);
  return made;
}

void MatchsFactory::CompleteSnapshotWithCombatMode(const BaseMatch& match, MatchSnapshot& matchSnapshot,
                                                   bool generatePlayerInfoAgain) {
  if (generatePlayerInfoAgain) matchSnapshot.playerInfo = GetPlayerInfo();
  switch (match.mode) {
    case MatchMode::DEFAULT:
      if (auto* mode = match.GetCombatModeSO<DefaultCombatMode>()) DefaultCombatGeneration(matchSnapshot, *mode);
      return;
    case MatchMode::ROUNDS:
      if (auto* mode = match.GetCombatModeSO<RoundsCombatMode>()) RoundsCombatGeneration(matchSnapshot, *mode);
      return;
    case MatchMode::RANDOM:
      if (auto* mode = match.GetCombatModeSO<RandomCombatMode>()) RandomCombatGeneration(matchSnapshot, *mode);
      return;
    default:
      Log::Error("[ERROR] MatchMode: {0} not implemented", EnumName(match.mode));
  }
}
