/*
 * Builds the snapshot that settles a match before it is fought: sides, power, loot level, seeds
 * and rewards. GenerateMatchSnapshot picks the generator by the class of the definition and, if
 * asked, lets CompleteSnapshotWithCombatMode add extras and the line-up of the combat mode. The
 * generators seed the shared Random::General with the fixed seed, so the draws after that repeat
 * for the same seed. Adding, removing or reordering draws therefore changes the matches that come
 * out of it.
 */
#include "rules/matches/factory/MatchsFactory.h"

#include "core/Singleton.h"
#include "data/player/CurrentGame.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/paint/letters.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/matches/definitions/ChallengeMatch.h"
#include "rules/matches/definitions/SinglePlayerEventMatch.h"
#include "rules/matches/factory/MatchsFactorySettings.h"
#include "rules/rewards/RewardsRegistry.h"
#include "rules/rewards/gifts/GiftManager.h"

DESCRIBE(MatchsFactory) { type.Base<Component>(); }

MatchsFactory& MatchsFactory::Instance() {
  static Ref<MatchsFactory> instance;
  return *FindOrMake(instance, "MatchsFactory");
}

namespace {
constexpr int SEEDS = 9999;

// Fills in what all kinds of matches share. The generators set the rest and may replace type and
// scene afterwards.
template <class T>
std::shared_ptr<T> NewSnapshot(const BaseMatch& match, MatchDifficulties difficulty) {
  auto made = std::make_shared<T>();
  made->date = CurrentGame::ServerTime();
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

// Keeps the low 32 bits of the clock, the part that changes fastest.
int MatchsFactory::SeedOfNow() { return int(uint32_t(DeviceClock::UtcNow().ticks)); }

// Campaign seeds come from this hash, so changing it would change the draws of every mission.
// Units at even places go into the first hash and those at odd places into the second; for "a" the
// first becomes 5381 * 33 ^ 97 = 177604 and the second stays 5381. Unsigned arithmetic makes the
// overflow well defined.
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
      // For U+1F600 the rest is 0xF600, which gives 0xD83D and 0xDE00. Each half takes a place of
      // its own, so the letters after it keep their hash only if both are counted.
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

// Leaves the shared generator seeded when it returns; GenerateMatchSnapshot holds the guard for
// that.
MatchsFactory::Snapshot MatchsFactory::GenerateCampaignMatch(const CampaignMatch& campaignMatch,
                                                             MatchDifficulties difficulty) {
  auto made = NewSnapshot<MatchSnapshot>(campaignMatch, difficulty);
  made->id = std::to_string(campaignMatch.totalMissionIndex);
  made->missionNameKey = campaignMatch.name;
  // The seed depends on the name alone, so a mission starts from the same draws each time, while
  // randomSeed changes with the clock.
  made->fixedSeed = GetStableHash(campaignMatch.name);
  made->randomSeed = int(uint32_t(made->date.ticks));
  Random::General().Seed(uint32_t(made->fixedSeed));
  made->playerInfo = MatchSides::GetPlayerInfo();
  made->enemyInfo = MatchSides::GetEnemyInfoForAI();
  made->totalPower = campaignMatch.GetTotalPower(difficulty);
  // The loot level is asked with the unfinished snapshot, so what it may look at has to be set
  // above.
  made->lootMetaLevel = made->fixedRewardsLootMetalevel = campaignMatch.GetLootMetalevel(*made);
  EnemyLineUp::AddRoundToPlayerAndEnemy(*made, made->totalPower, made->lootMetaLevel);
  made->costs = campaignMatch.GetCosts(difficulty);
  if (campaignMatch.HasFixedRewards(difficulty))
    made->fixedRewardsRegistry = MakeRegistry(campaignMatch.GetFixedRewardsSkippingHardCoinsIfNeeded(*made));
  return made;
}

// The loot level is the row of the table. A level past the end takes the last row, so with 12 rows
// level 15 gets row 11, and a negative one does too, as it turns into a huge index. An empty table
// gives no rewards.
std::vector<RewardCollection> MatchsFactory::GenerateFixedRewardsForRandomMatch(int lootMetalevel) {
  const auto& levels = MatchsFactorySettings::Get().rewardsAndCostsforRandomMissions;
  if (levels.empty()) return {};
  if (size_t(lootMetalevel) < levels.size()) return levels[size_t(lootMetalevel)].array;
  Log::Error("[ERROR] City level: {0} major than rewards ands costs table levels: {1}, picking the last one",
             lootMetalevel, levels.size());
  return levels.back().array;
}

std::vector<RewardCollection> MatchsFactory::GetAccumulatedFixedRewardsForRounds(const RoundsCombatMode& mode,
                                                                                 int basePower, int lootMetaLevel,
                                                                                 int wonRounds) {
  std::vector<RewardCollection> all;
  // Each round has a loot level of its own, so the rewards are looked up round by round and strung
  // together.
  for (int round = 0; round < wonRounds; ++round) {
    auto more = GenerateFixedRewardsForRandomMatch(mode.GetRoundFinalLootMetalevel(round, basePower, lootMetaLevel));
    all.insert(all.end(), more.begin(), more.end());
  }
  return all;
}

namespace {
// The definition's, and a challenge's token.
void AddOwnRewards(std::vector<RewardCollection>& rewards, const BaseMatch& match, MatchDifficulties difficulty) {
  auto add = [&](const std::vector<FixedRewardArray>& lists, size_t index) {
    if (index < lists.size()) rewards.insert(rewards.end(), lists[index].array.begin(), lists[index].array.end());
  };
  // A campaign match has a list for each difficulty, the others use just their first. An index
  // without a list adds nothing.
  add(match.fixedRewards, match.type == MatchTypes::CAMPAIGN ? size_t(difficulty) : 0);
  if (match.type == MatchTypes::CHALLENGE)
    add(MatchsFactorySettings::Get().tokenRewardForRandomMatches, size_t(difficulty));
}

bool HasExtras(const MatchSnapshot& match) {
  return match.liveEventFixedRewardsRegistry && match.liveEventFixedRewardsRegistry->HasRewards();
}
}  // namespace

// Extras already in the snapshot are not asked for again, so a second call neither draws new ones
// nor adds them twice.
void MatchsFactory::PromiseExtras(MatchSnapshot& match, bool onlyNewKinds) {
  const auto amounts = eventExtras && !HasExtras(match) ? eventExtras() : QevResourcesCollection::List();
  auto extras = amounts.empty() ? nullptr : GiftManager::Instance().CreateGiftRegistry("", amounts);
  if (!extras) return;
  // Kept even if the check below holds them back from the fixed rewards, so the snapshot still
  // knows what the event gives.
  match.liveEventFixedRewardsRegistry = extras->Save();
  RewardsRegistry all;
  if (match.fixedRewardsRegistry) all = RewardsRegistry::LoadRegistry(*match.fixedRewardsRegistry);
  auto isThere = [&](const RewardsRegistry::Line& line) { return all.GetNumberOfRewards(*line->kind) > 0; };
  // All or nothing: a single kind that is already among the rewards keeps all the extras out.
  if (onlyNewKinds && std::ranges::any_of(extras->GetAllRewards(), isThere)) return;
  all.Merge(*extras);
  match.fixedRewardsRegistry = all.Save();
}

// Builds the rewards from scratch and replaces the registry, so it can be called again with
// another number of won rounds without anything piling up. A match already played keeps what it
// has.
void MatchsFactory::SetRewardsOfRounds(MatchSnapshot& match, const RoundsCombatMode& mode, int wonRounds) {
  const BaseMatch* definition = BaseMatch::Find(match);
  if (!definition || definition->IsAlreadyPlayed(match.difficulty)) return;
  auto rewards =
      GetAccumulatedFixedRewardsForRounds(mode, match.totalPower, match.fixedRewardsLootMetalevel, wonRounds);
  // An event pays for every round, but only to who wins them all.
  bool isOfEvent = match.type == MatchTypes::SINGLE_PLAYER_EVENT;
  // An event of three rounds pays its own rewards three times for three wins and not at all for
  // two. Other matches pay them once, as soon as one round is won.
  int times = !isOfEvent ? std::min(wonRounds, 1) : wonRounds >= match.maxRounds ? wonRounds : 0;
  for (int i = 0; i < times; ++i) AddOwnRewards(rewards, *definition, match.difficulty);
  RewardsRegistry all;
  all.RegisterFixedRewardsHelper(rewards);
  if (HasExtras(match)) {
    auto extras = RewardsRegistry::LoadRegistry(*match.liveEventFixedRewardsRegistry);
    // The extras are promised per round, so two won rounds bring them twice.
    for (int i = 0; i < wonRounds; ++i) all.Merge(extras);
  }
  match.fixedRewardsRegistry = all.Save();
}

std::shared_ptr<RandomMatchSnapshot> MatchsFactory::GenerateChallengeMatch(const ChallengeMatch& randomBaseMatch,
                                                                           const std::string& scene,
                                                                           MatchDifficulties difficulty,
                                                                           std::optional<DateTime> endDate) {
  // The generator seeded below is shared with the rest of the program, so this has to stay in
  // scope until the function returns.
  UnseededAfterwards chance;
  auto made = NewSnapshot<RandomMatchSnapshot>(randomBaseMatch, difficulty);
  made->id = randomBaseMatch.GetName();
  made->missionNameKey = "_CHALLENGE";
  made->scene = scene;
  made->type = MatchTypes::CHALLENGE;
  made->endDate = endDate;
  made->fixedSeed = SeedOfNow();
  // Drawn before the generator is seeded, so it does not follow from the fixed seed. Swapping this
  // with the next line would tie the two together.
  made->randomSeed = Random::General().Range(0, SEEDS);
  Random::General().Seed(uint32_t(made->fixedSeed));
  made->playerInfo = MatchSides::GetPlayerInfo();
  made->enemyInfo = MatchSides::GetEnemyInfoForAI();
  made->totalPower = randomBaseMatch.GetTotalPower(difficulty);
  made->lootMetaLevel = made->fixedRewardsLootMetalevel = randomBaseMatch.GetLootMetalevel(*made);
  auto rewards = GenerateFixedRewardsForRandomMatch(made->fixedRewardsLootMetalevel);
  AddOwnRewards(rewards, randomBaseMatch, difficulty);
  made->fixedRewardsRegistry = MakeRegistry(rewards);
  return made;
}

namespace {
struct Strength {
  int power = 0, lootMetaLevel = 0;
};

// Between an event's bounds, where it has some; else like a challenge's.
Strength StrengthOf(const SinglePlayerEventMatch& stage, MatchDifficulties difficulty,
                    const GenerationDataForSnapshots& bounds) {
  float progress = 0.5f;
  Strength made;
  // Bounds that are both zero mean that the event sets none.
  if (bounds.minPower != 0 || bounds.maxPower != 0) {
    progress = EnemyPower::GetDifficultyProgress(stage.useDifficultyBalance, stage.difficultyBalance);
    float part = std::clamp(progress, 0.0f, 1.0f);
    // The fraction is cut off twice, before and after the modifier. Halfway between 100 and 201 is
    // 150.5, so 150, and a modifier of 2 gives 300, not 301. The modifier counts only where there
    // are bounds.
    made.power = int(float(int(glm::mix(float(bounds.minPower), float(bounds.maxPower), part))) * stage.powerModifier);
  } else {
    made.power = EnemyPower::GetCombatPowerBasedOnUserFighters(stage.useDifficultyBalance, stage.difficultyBalance,
                                                               difficulty, progress);
  }
  // Loot uses the progress that set the power, so both rise together, even when only one of them
  // has bounds. Between 2 and 5, a progress of 0.5 gives 3.5, cut to 3.
  bool hasLoot = bounds.minLootMetaLevel != 0 || bounds.maxLootMetaLevel != 0;
  made.lootMetaLevel = hasLoot ? int(glm::mix(float(bounds.minLootMetaLevel), float(bounds.maxLootMetaLevel),
                                              std::clamp(progress, 0.0f, 1.0f)))
                               : EnemyPower::GetCombatLootMetalevelBasedOnUserFighters(progress);
  return made;
}
}  // namespace

MatchsFactory::Snapshot MatchsFactory::GenerateSinglePlayerEventMatch(
    const SinglePlayerEventMatch& stage, MatchDifficulties difficulty,
    const GenerationDataForSnapshots* generationData) {
  auto made = NewSnapshot<MatchSnapshot>(stage, difficulty);
  made->id = stage.GetName();
  // Points at the definition itself, not at a copy of it.
  made->match = const_cast<SinglePlayerEventMatch*>(&stage);
  made->missionNameKey = stage.liveEventTitleKey;
  made->type = MatchTypes::SINGLE_PLAYER_EVENT;
  made->playerInfo = MatchSides::GetPlayerInfo();
  made->enemyInfo = MatchSides::GetEnemyInfoForAI();
  made->liveEventId = stage.liveEventId;
  made->stageIndex = stage.stageIndex;
  made->m_eloModifier = stage.eloModifier;
  // With shared generation data each stage gets a seed of its own that is the same for everyone:
  // 700 and stage 2 make 702. Without it the clock decides.
  made->fixedSeed = generationData ? generationData->fixedSeed + stage.stageIndex : int(uint32_t(made->date.ticks));
  Random::General().Seed(uint32_t(made->fixedSeed));
  // Must follow the seeding, since the strength may be drawn by chance.
  Strength strength = StrengthOf(stage, difficulty, generationData ? *generationData : GenerationDataForSnapshots());
  made->totalPower = strength.power;
  made->lootMetaLevel = strength.lootMetaLevel;
  // The stage's extra levels raise only the fixed rewards, not the loot level of the match.
  made->fixedRewardsLootMetalevel = strength.lootMetaLevel + stage.extraFixedRewardsLootMetaLevel;
  made->randomSeed = Random::General().Range(0, SEEDS);  // follows from the other
  auto rewards = GenerateFixedRewardsForRandomMatch(made->fixedRewardsLootMetalevel);
  AddOwnRewards(rewards, stage, difficulty);
  made->fixedRewardsRegistry = MakeRegistry(rewards);
  return made;
}

// Returns null, after logging, for a definition of none of the three classes, so callers have to
// check. An incomplete snapshot still lacks the extras and the work of its combat mode.
MatchsFactory::Snapshot MatchsFactory::GenerateMatchSnapshot(const BaseMatch& baseMatch, MatchDifficulties difficulty,
                                                             bool complete,
                                                             const GenerationDataForSnapshots* generationData) {
  UnseededAfterwards chance;
  Snapshot made;
  if (auto* campaign = dynamic_cast<const CampaignMatch*>(&baseMatch))
    made = GenerateCampaignMatch(*campaign, difficulty);
  else if (auto* challenge = dynamic_cast<const ChallengeMatch*>(&baseMatch))
    made = GenerateChallengeMatch(*challenge, challenge->scene, difficulty, {});
  else if (auto* stage = dynamic_cast<const SinglePlayerEventMatch*>(&baseMatch))
    made = GenerateSinglePlayerEventMatch(*stage, difficulty, generationData);
  if (!made) {
    Log::Error("[ERROR] Unrecognized match type: {0}. The MatchSnapshot couldn't be generated",
               EnumName(baseMatch.type));
    return nullptr;
  }
  if (complete) CompleteSnapshotWithCombatMode(baseMatch, *made, false, generationData);
  return made;
}

void MatchsFactory::CompleteSnapshotWithCombatMode(const BaseMatch& match, MatchSnapshot& matchSnapshot,
                                                   bool generatePlayerInfoAgain,
                                                   const GenerationDataForSnapshots* generationData) {
  UnseededAfterwards chance;
  // Lets a snapshot made earlier catch up with the player's present state before the fight.
  if (generatePlayerInfoAgain) matchSnapshot.playerInfo = MatchSides::GetPlayerInfo();
  // Extras left in place would keep PromiseExtras from asking again.
  if (match.mode == MatchMode::ROUNDS) matchSnapshot.liveEventFixedRewardsRegistry.reset();  // all is counted anew
  if (!match.IsAlreadyPlayed(matchSnapshot.difficulty)) PromiseExtras(matchSnapshot, match.mode == MatchMode::RANDOM);
  switch (match.mode) {
    case MatchMode::DEFAULT:
      if (auto* mode = match.GetCombatModeSO<DefaultCombatMode>())
        EnemyLineUp::DefaultCombatGeneration(matchSnapshot, *mode);
      return;
    case MatchMode::ROUNDS:
      if (auto* mode = match.GetCombatModeSO<RoundsCombatMode>()) {
        EnemyLineUp::RoundsCombatGeneration(matchSnapshot, *mode, generationData);
        // Promises what winning every round would bring. It replaces the whole registry, including
        // what PromiseExtras has just merged into it, and adds the extras again for each round.
        SetRewardsOfRounds(matchSnapshot, *mode, matchSnapshot.maxRounds);
      }
      return;
    case MatchMode::RANDOM:
      if (auto* mode = match.GetCombatModeSO<RandomCombatMode>())
        EnemyLineUp::RandomCombatGeneration(matchSnapshot, *mode);
      return;
    default:
      Log::Error("[ERROR] MatchMode: {0} not implemented", EnumName(match.mode));
  }
}
