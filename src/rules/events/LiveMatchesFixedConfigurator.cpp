/*
 * Turns the stages listed in a chain into match objects, collected in the chain's
 * configuredBaseMatches. For each stage ConfigureEvent has ConfigureBaseMatch fill in what the
 * modes share; then the random or the rounds variant adds the combat mode, whose enemies come from
 * LoadAndConfigureCombatLevelPreset and Override. Assets are found by folder and name through
 * Load, which answers null for what isn't there. A failed step reports false and the loop still
 * goes on to the next stage, so one pass logs the trouble of several stages. What is made on the
 * way lives in the match's parts.
 */
#include "rules/events/LiveMatchesFixedConfigurator.h"

#include "data/player/CityRecords.h"
#include "data/player/CurrentGame.h"
#include "engine/base/log.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/models/SkinManager.h"
#include "rules/matches/definitions/ConsecutiveMatchesTables.h"

// A curve as an asset of its own, so that a stage can name one in roundsDifficultyCurve.
DESCRIBE(CurveScriptableObject) {
  type.Base<DataAsset>();
  FIELDS(curve);
}
DESCRIBE(LiveMatchesFixedConfigurator) {
  type.Base<DataAsset>();
  FIELDS(m_defaultTable, m_defaultDifficultyCurveForRonds, lootTablesFolder, combatPresetsFolder, trapPresetsFolder,
         fighterPresetsFolder, skinConfigsFolder, difficultyCurvesFolder);
}

// The asset at this path has to exist, since the reference is taken straight from what the load
// gives.
const LiveMatchesFixedConfigurator& LiveMatchesFixedConfigurator::Get() {
  return *Assets::Load<LiveMatchesFixedConfigurator>("LiveEvents/Stages");
}

// Looks before it loads, so an empty or unknown name ends in a warning and null, and the caller
// chooses what stands in. Folder and name are joined as they are: "a/" and "b" make "a/b", but "a"
// and "b" make "ab".
template <class T>
T* LiveMatchesFixedConfigurator::Load(const std::string& folder, const std::string& name) {
  std::string path = folder + name;
  T* found = !name.empty() && Assets::Exists(path) ? Assets::Load<T>(path) : nullptr;
  if (!found) Log::Warning("[WARNING] Couldn't load {0} in path: {1}", TypeOf<T>().name, path);
  return found;
}

bool LiveMatchesFixedConfigurator::ConfigureEvent(SerializableChainedMatch& chain, const Source& source,
                                                  int hqLevel) const {
  // Before any stage is built, because ConfigureRandomMatch reads consecutiveStages and
  // indexInSequence for the difficulty.
  chain.CountAndSetConsecutiveStages();
  // Otherwise configuring the same chain again would append a second set behind the first.
  chain.configuredBaseMatches.clear();
  bool works = true;
  for (int i = 0; i < chain.GetStagesCount(); ++i) {
    Stage& stage = chain.stages[size_t(i)];
    if (stage.matchMode == MatchMode::DEFAULT) {
      Log::Warning("[WARNING] MatchMode.Default will be converted to MatchMode.Random in event: {0} stage: {1}",
                   source.titleKey, i);
      // Written into the chain itself, so the switch below and ConfigureBaseMatch both see the new
      // mode.
      stage.matchMode = MatchMode::RANDOM;
    }
    auto match = std::make_shared<SinglePlayerEventMatch>();
    match->name = std::to_string(i) + "_" + EnumName(stage.matchMode) + "_" + source.id;
    match->stageIndex = i;
    // Power is multiplied, so 1 is neutral: 1.2 for the stage and 1.5 for the chain give 1.8. The
    // loot level below is a sum, so there 0 is neutral. Both are set before the switch, as
    // ConfigureRandomMatch multiplies the power further.
    match->powerModifier = stage.powerTweakModifier * chain.powerTweakModifier;
    match->extraFixedRewardsLootMetaLevel = stage.extraLootForFixedRewards + chain.extraLootForFixedRewards;
    bool isKnown = true, isGood = ConfigureBaseMatch(*match, stage, source);
    switch (stage.matchMode) {
      case MatchMode::RANDOM:
        isGood &= ConfigureRandomMatch(*match, stage, source, hqLevel);
        break;
      case MatchMode::ROUNDS:
      case MatchMode::ROUNDS_SURVIVAL:
      case MatchMode::ROUNDS_HORDE:
        isGood &= ConfigureRoundsMatch(*match, stage, source, hqLevel);
        break;
      default:
        Log::Error("[ERROR] No case defined for the MatchType: {0}", EnumName(stage.matchMode));
        isKnown = false;
    }
    if (!isGood)
      Log::Error("[ERROR] Error configuring single player event: {0} Stage Index: {1} GameMode:{2}", source.id, i,
                 EnumName(stage.matchMode));
    // An unknown mode leaves a null in its place, so that the index in this list stays the index
    // of the stage.
    chain.configuredBaseMatches.push_back(isKnown ? match : nullptr);
    works &= isGood;
  }
  if (works) chain.IsConfigured = true;
  return works;
}

namespace {
// What the stage asks for, as far as the headquarters knows the classes; all others may not come.
std::vector<FighterClassRestrictionsSV> Restrictions(const std::vector<FighterClassRestrictionsSV>& asked) {
  std::vector<FighterClassRestrictionsSV> made;
  // Without a loaded game the level is 0, and what remains is what unlocks at 0 or is asked of
  // ALL.
  int hqLevel = CurrentGame::gameData ? CurrentGame::City().GetHqLevel() : 0;
  for (const auto& one : asked)
    if (one.fighterType == FighterTypes::ALL || hqLevel >= FighterManager::GetFighterHqUnlockLevel(one.fighterType))
      made.push_back(FighterClassRestrictionsSV::CreateRestriction(one.fighterType, one.quantity));
  // Each class without an entry gets one with quantity 0. If two of a class that unlocks at level
  // 4 are asked for, level 5 keeps the two; at level 3 the loop above drops them, and the class
  // ends up here with 0.
  for (auto& [name, value] : TypeOf<FighterTypes>().names) {
    auto type = FighterTypes(value);
    bool isListed = std::any_of(made.begin(), made.end(), [&](auto& one) { return one.fighterType == type; });
    if (type != FighterTypes::ALL && !isListed) made.push_back(FighterClassRestrictionsSV::CreateRestriction(type, 0));
  }
  return made;
}

// Hands back a reference to one of its arguments, so they must outlive its use. The last one is
// returned even when it is empty, which callers take as no skin.
const std::string& FirstOf(const std::string& a, const std::string& b, const std::string& c) {
  return !a.empty() ? a : !b.empty() ? b : c;
}

// The match's parts own the new object. The reference stays good while they hold it, even when the
// list grows, because the list holds pointers and not the objects.
template <class T>
T& Make(SinglePlayerEventMatch& match, const std::string& name) {
  auto made = std::make_shared<T>();
  made->name = name;
  match.parts.push_back(made);
  return *made;
}
}  // namespace

bool LiveMatchesFixedConfigurator::ConfigureBaseMatch(SinglePlayerEventMatch& match, const Stage& stage,
                                                      const Source& source) const {
  match.liveEventId = source.id;
  match.liveEventTitleKey = source.titleKey;
  match.eloModifier = source.eloModifier;
  match.type = MatchTypes::SINGLE_PLAYER_EVENT;
  match.mode = stage.matchMode;
  match.scene = stage.scene;
  match.skillsAIDifficultyForEnemy = stage.aiSkillsDifficulty;
  match.useDifficultyBalance = stage.useDifficultyBalance;
  match.difficultyBalance = stage.difficultyBalance;
  // Without extra rewards no entry is added, rather than an empty one.
  if (!stage.extraFixedRewards.empty())
    match.fixedRewards.emplace_back().array = SerializableChainedMatch::ConvertExtraRewards(stage.extraFixedRewards);
  bool works = Assets::Exists("scenes/" + stage.scene);
  if (!works) Log::Error("[ERROR] There is no scene {0}", stage.scene);
  for (const std::string& name : stage.customLootTables) {
    DataAsset* table = Load<DataAsset>(lootTablesFolder, name);
    // A table that can't be loaded has the default in its place, so the list keeps one entry for
    // each name, but the stage fails all the same.
    match.customStartTable.emplace_back().table = table ? AssetRef<DataAsset>(table) : m_defaultTable;
    works &= table != nullptr;
  }
  if (match.customStartTable.empty()) match.customStartTable.emplace_back().table = m_defaultTable;
  // The stage's own restrictions replace those of the event; the two are never merged.
  const auto& asked =
      stage.fighterClassRestrictions.empty() ? source.fighterClassRestrictions : stage.fighterClassRestrictions;
  // Nothing asked means nothing restricted. Restrictions() must not be called with an empty list,
  // for it would give every class a quantity of 0.
  if (!asked.empty()) match.fighterClassRestrictions = Restrictions(asked);
  return works;
}

bool LiveMatchesFixedConfigurator::ConfigureRandomMatch(SinglePlayerEventMatch& match, const Stage& stage,
                                                        const Source& source, int hqLevel) const {
  auto& mode = Make<RandomCombatMode>(match, match.name);
  match.combatModeSO = &mode;
  // Only the first combat counts here. Without any, a blank one stands in, which names no preset
  // and no fighters and so leaves the enemies null.
  const StageCombat combat = stage.combats.empty() ? StageCombat() : stage.combats.front();
  bool works = true;
  // This call sets works outright instead of narrowing it, so it has to come before the trap
  // checks. They need the enemies in place as well.
  mode.enemiesPreset = LoadAndConfigureCombatLevelPreset(
      match, combat, FirstOf(combat.combatSkinConfigColorOverride, stage.stageSkinConfigColorOverride, source.skin),
      works);
  if (!stage.trapPreset.empty()) {
    auto* traps = Load<ScenarioTrapPreset>(trapPresetsFolder, stage.trapPreset);
    if (traps) mode.trapsPresets = {traps};
    works &= traps != nullptr;
    if (!CombatLevelPreset::CheckCompatibility(mode.enemiesPreset.Get(), traps)) {
      Log::Error("[ERROR] The TrapPreset is incompatible with the positions of enemies in the CombatLevelpreset.");
      works = false;
    }
  }
  // Comes on top of the product from ConfigureEvent: a power of 1.8 and a modifier of 1.5 give
  // 2.7.
  match.powerModifier *= ConsecutiveMatchesTables::Instance().GetMatchDifficultyModifier(
      stage.consecutiveStages, hqLevel, stage.indexInSequence);
  return works;
}

bool LiveMatchesFixedConfigurator::ConfigureRoundsMatch(SinglePlayerEventMatch& match, const Stage& stage,
                                                        const Source& source, int hqLevel) const {
  auto& mode = Make<RoundsCombatMode>(match, match.name);
  match.combatModeSO = &mode;
  match.giveFixedRewardsWhenLose = true;
  // Plain ROUNDS sets neither flag, and then the check further down insists on at least one round.
  mode.infinite = stage.matchMode == MatchMode::ROUNDS_HORDE;
  mode.survival = stage.matchMode == MatchMode::ROUNDS_SURVIVAL;
  bool works = true;
  if (!stage.trapPreset.empty()) {
    auto* traps = Load<ScenarioTrapPreset>(trapPresetsFolder, stage.trapPreset);
    if (traps) mode.trapsPresets = {traps};
    works = traps != nullptr;
  }
  int rounds = int(stage.combats.size());
  // Sized at once, so the rounds after a failed one are there too, with their default values.
  mode.rounds.resize(size_t(rounds));
  for (int i = 0; i < rounds; ++i) {
    const StageCombat& combat = stage.combats[size_t(i)];
    bool isGood = true;
    auto* enemies = LoadAndConfigureCombatLevelPreset(
        match, combat, FirstOf(combat.combatSkinConfigColorOverride, stage.stageSkinConfigColorOverride, source.skin),
        isGood);
    works &= isGood;
    if (!isGood) break;
    RoundParameters& round = mode.rounds[size_t(i)];
    round.enemiesPreset = enemies;
    round.extraLootForFixedRewards = combat.lootTweakModifier;
    // The rounds of one match count as the sequence here, with i starting at 0, and not the stages
    // around it.
    float inARow = ConsecutiveMatchesTables::Instance().GetMatchDifficultyModifier(rounds, hqLevel, i);
    // A tweak of 0 counts as not set and becomes 1, and the table's modifier joins in only when
    // positive. So a tweak of 0 with a modifier of 1.2 gives 1.2, and 1.5 with 0 stays 1.5.
    round.powerTweakModifier = combat.powerTweakModifier == 0 ? 1 : combat.powerTweakModifier;
    if (inARow > 0) round.powerTweakModifier *= inARow;
  }
  if (rounds == 0 && !mode.survival && !mode.infinite) {
    Log::Error("[SP CONFIG] You are defining a rounds match without rounds");
    works = false;
  }
  // The default goes in first and is replaced only by a curve that was really loaded; a named
  // curve that is missing still fails the match.
  mode.difficultyCurve = m_defaultDifficultyCurveForRonds;
  if (!stage.roundsDifficultyCurve.empty()) {
    auto* curve = Load<CurveScriptableObject>(difficultyCurvesFolder, stage.roundsDifficultyCurve);
    if (curve) mode.difficultyCurve = curve->curve;
    works &= curve != nullptr;
  }
  return works;
}

// A copy: what the event changes never reaches the shared entry.
CombatLevelPreset* LiveMatchesFixedConfigurator::LoadAndConfigureCombatLevelPreset(SinglePlayerEventMatch& match,
                                                                                   const StageCombat& combat,
                                                                                   const std::string& skin,
                                                                                   bool& success) const {
  // An empty name is no mistake, so it is kept away from Load, which would warn about it.
  const CombatLevelPreset* listed =
      combat.combatPreset.empty() ? nullptr : Load<CombatLevelPreset>(combatPresetsFolder, combat.combatPreset);
  success = listed || combat.combatPreset.empty();
  // Null has two meanings, told apart by success: with no preset named it is true and the enemies
  // are up to chance; with a named one missing it is false. If fighters are listed, a preset is
  // still made from them, though a missing name keeps success false.
  if (!listed && combat.stageFighters.empty()) return nullptr;
  auto& preset = Make<CombatLevelPreset>(match, listed ? listed->name : "DynamicallyCreated_CombatLevelPreset");
  if (listed) {
    preset.fighterPositions = listed->fighterPositions;
    preset.randomPositions = listed->randomPositions;
  } else {
    // One position for each listed fighter, open to any class until Override sets a type.
    preset.fighterPositions.resize(combat.stageFighters.size());
    for (auto& position : preset.fighterPositions) position.type = FighterTypes::ALL;
    preset.randomPositions = true;
  }
  // The positions set the count, not the fighters. With four positions and two fighters, the last
  // two positions stay as the preset has them; with two positions and four fighters, the last two
  // fighters go unused.
  for (size_t i = 0; i < preset.fighterPositions.size(); ++i) {
    auto& position = preset.fighterPositions[i];
    const StageFighter* fighter = i < combat.stageFighters.size() ? &combat.stageFighters[i] : nullptr;
    // A fighter without this flag counts as not listed, yet his position still gets the common
    // skin below.
    if (fighter && !fighter->useThisAndNotFromPreset) fighter = nullptr;
    if (fighter) success &= Override(position, *fighter);
    bool hasOwn = fighter && fighter->overrideSkinColorConfig && !fighter->skinConfigColorOverride.empty();
    const std::string& name = hasOwn ? fighter->skinConfigColorOverride : skin;
    // With no skin named anywhere, the position keeps the one it came with.
    if (name.empty()) continue;
    auto* config = Load<SkinConfigScriptableObject>(skinConfigsFolder, name);
    if (config) position.skinColorConfigOverride = config->skinConfig;
    success &= config != nullptr;
  }
  return &preset;
}

namespace {
// Replaces the whole list. A name that is empty, unknown or of the other kind of skill is left out
// and makes the result false, while the rest are still taken: "a", "" and "b" can give two skills
// and false.
template <class Serializable, class Skill>
bool TakeSkills(const std::vector<std::string>& names, bool passive, std::vector<Serializable>& skills) {
  skills.clear();
  bool works = true;
  for (const std::string& name : names) {
    auto* skill = name.empty() ? nullptr : dynamic_cast<Skill*>(FighterSkills::LoadSkill(name, passive));
    if (skill) skills.emplace_back().skill = skill;
    works &= skill != nullptr;
  }
  return works;
}
}  // namespace

// Changes only what the fighter's flags ask for; everything else stays as the position had it. A
// preset that can't be loaded leaves the old one in place and reports false.
bool LiveMatchesFixedConfigurator::Override(CombatLevelPreset::FighterPosition& position,
                                            const StageFighter& fighter) const {
  bool works = true;
  if (fighter.overrideFighterPreset) {
    auto* preset = Load<FighterPresetSO>(fighterPresetsFolder, fighter.fighterPreset);
    if (preset) position.fighterPreset = preset;
    works = preset != nullptr;
  }
  if (fighter.overrideFighterType) position.type = fighter.fighterTypeOverride;
  if (fighter.overrideIsABoss) position.isBoss = fighter.isBoss;
  if (fighter.overrideScale) position.fighterScale = fighter.scaleOverride;
  // An empty list changes nothing even with the flag set, so it can't be used to take skills away.
  // The same goes for the passive skills and the name below.
  if (fighter.overrideActiveSkills && !fighter.activeSkillsOverride.empty())
    works &= TakeSkills<ActiveSkillSO::ActiveSkillSOSerializable, ActiveSkillSO>(fighter.activeSkillsOverride, false,
                                                                                 position.activeSkills);
  if (fighter.overridePassiveSkills && !fighter.passiveSkillsOverride.empty())
    works &= TakeSkills<PassiveSkillSO::PassiveSkillSOSerializable, PassiveSkillSO>(fighter.passiveSkillsOverride, true,
                                                                                    position.passiveSkills);
  if (fighter.overrideName && !fighter.nameOverride.empty()) position.nameOverride = fighter.nameOverride;
  return works;
}
