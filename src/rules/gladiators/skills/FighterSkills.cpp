/*
 * Draws, stores and loads the skills a gladiator can choose from. For each slot a pair is drawn by
 * seed and kept as names in the fighter record; when a slot opens, its pair becomes a choice that
 * is also put into the game data as pending. A pending choice is loaded again instead of being
 * made anew. Random draws step in where a fixed pair is unusable, and early tutorial draws give
 * set skills instead.
 */
#include "rules/gladiators/skills/FighterSkills.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "rules/gladiators/FighterSettings.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/items/loot/GenericLootTable.h"

namespace {
bool Holds(const FighterSkills::Names& names, const std::string& name) {
  return std::find(names.begin(), names.end(), name) != names.end();
}

// Counted from 0 among the slots of its kind.
int SlotOf(UnlockTypes type) {
  // Relies on the active entries standing before the passive ones, each kind in a row:
  // PassiveSkill1 gives 0, the entry after it 1.
  return int(type) - int(type < UnlockTypes::PassiveSkill1 ? UnlockTypes::ActiveSkill1 : UnlockTypes::PassiveSkill1);
}
UnlockTypes UnlockOf(int slot, bool active) {
  return UnlockTypes(int(active ? UnlockTypes::ActiveSkill1 : UnlockTypes::PassiveSkill1) + slot);
}

const CharacterInfo* FindLook(const FighterData& fighter) {
  const CharacterInfo* look = FighterClasses::GetFighterInfo(fighter);
  if (!look) look = FighterClasses::GetFighterInfo(fighter, true);
  if (!look)
    Log::Error(
        "[ERROR] No characterInfo found in the FighterManager for visual: {0} city: {1} combat {2} Type: {3}. No "
        "random skills can be selected.",
        fighter.visualPrefab, fighter.cityPrefab, fighter.combatPrefab, EnumName(fighter.type));
  return look;
}

// Among those that the look may learn, or all where it names none.
const GenericLootInfo* DrawSkill(GenericLootTable& table, const FighterSkills::Names& known,
                                 const FighterSkills::Names& excluded, bool reduceChance) {
  // The second draw below drops the look's list but keeps this test, so an excluded skill can't
  // come back. Null means that the table has nothing new to give.
  auto isNew = [&](const GenericLootInfo& info) { return !Holds(excluded, info.ID); };
  auto* picked = table.RandomItem(
      [&](const GenericLootInfo& info) { return isNew(info) && (known.empty() || Holds(known, info.ID)); },
      reduceChance);
  return picked ? picked : table.RandomItem(isNew, reduceChance);  // better an unusual skill than none
}
}  // namespace

SkillScriptableObject* FighterSkills::LoadSkill(const std::string& skillName, bool passive) {
  std::string path = (passive ? PASSIVE_SKILLS_FOLDER : ACTIVE_SKILLS_FOLDER) + skillName;
  auto* skill = Assets::Exists(path) ? Assets::Load<SkillScriptableObject>(path) : nullptr;
  if (!skill) Log::Error("The skill '{0}' you are trying to instantiate is null in: {1}", skillName, path);
  return skill;
}

// Names that don't load or are of another type are skipped, so positions in the result need not
// match those in activeSkills.
std::vector<ActiveSkillSO*> FighterSkills::GetActiveSkills(const FighterData& fighter) {
  std::vector<ActiveSkillSO*> skills;
  for (auto& [name, level] : fighter.activeSkills)
    if (auto* skill = dynamic_cast<ActiveSkillSO*>(LoadSkill(name, false))) skills.push_back(skill);
  return skills;
}

// What the first lessons offer is the same for everybody, once in a run.
FighterSkills::Skills FighterSkills::TakeFirstLessons() {
  if (!FighterSurroundings::IsTutorialActive() || !CurrentGame::gameData) return {};
  auto done = [](const char* stage) { return CurrentGame::gameData->IsTutorialCompleted(stage); };
  const Names* names = nullptr;
  // The flags live in this object and are set when the names are handed out, so a second gladiator
  // gets ordinary draws even while the lesson is still unfinished.
  if (!generatedTwoFirstSkills_ && !done("LevelUpTutorial")) {
    names = &FighterSettings::Get().firstTwoSkills;
    generatedTwoFirstSkills_ = true;
  } else if (!generateTwoSecondSkills_ && done("StatueTutorial") && !done("StatueTutorialTestB") &&
             FighterSurroundings::IsAbFeatureActive(CampaignTypes::FtueTwoStatues)) {
    names = &FighterSettings::Get().secondTwoSkills;
    generateTwoSecondSkills_ = true;
  }
  Skills skills;
  if (names)
    for (const std::string& name : *names) skills.push_back(LoadSkill(name, false));
  return skills;
}

FighterSkills::Skills FighterSkills::GetRandomSkills(bool passive, FighterData& fighter, int quantity,
                                                     bool reduceChance, const Names* previouslyGenerated) {
  // Passive and AI draws must not reach TakeFirstLessons, since calling it can use up the lesson.
  // Lessons are returned whatever quantity was asked for.
  Skills lessons = passive || fighter.isAI ? Skills() : TakeFirstLessons();
  if (!lessons.empty()) return lessons;
  const CharacterInfo* look = FindLook(fighter);
  auto* table = Assets::Load<GenericLootTable>(passive ? "LootTables/AutoLootTablePassiveSkills"
                                                       : "LootTables/AutoLootTableActiveSkills");
  if (!look || !table) return {};

  const Names& known = passive ? look->availablePassiveSkills : look->availableActiveSkills;
  Names excluded;
  // A list from the caller replaces the gladiator's own skills instead of adding to them, so the
  // caller has to include those it wants left out.
  if (previouslyGenerated)
    excluded = *previouslyGenerated;
  else
    for (auto& [name, level] : fighter.GetSkillList(passive)) excluded.push_back(name);
  size_t count =
      fighter.GetSkillList(passive).size() + (passive ? fighter.fixedPassiveSkills : fighter.fixedActiveSkills).size();
  Skills skills;
  for (int i = 0; i < quantity; ++i) {
    // Each pick has its own seed, made of the number of known and fixed skills, the position and
    // the gladiator's seed s. With nothing known, the first slot draws with s and s + 1; once that
    // pair is registered, the second uses s + 2 and s + 3.
    SeededDraws repeatable(uint32_t(int(count) + i + fighter.GetSkillGenerationSeed()));
    auto* picked = DrawSkill(*table, known, excluded, reduceChance);
    if (!picked) break;
    // Excluded before loading, so a skill that fails to load isn't picked again; the result is
    // then shorter than quantity.
    excluded.push_back(picked->ID);
    if (auto* skill = LoadSkill(picked->ID, passive)) skills.push_back(skill);
  }
  return skills;
}

void FighterSkills::GenerateFighterFixedSkills(FighterData& fighter) {
  GenerateFixedSkills(fighter, ACTIVE_SLOTS, true);
  GenerateFixedSkills(fighter, PASSIVE_SLOTS, false);
  fighter.SetFixedSkillsGenerated(true);
}

void FighterSkills::GenerateFixedSkills(FighterData& fighter, int slots, bool active) {
  const Names& fixed = active ? fighter.fixedActiveSkills : fighter.fixedPassiveSkills;
  // Two names per slot make 4 for active and 6 for passive. A full list is kept, so calling again
  // changes nothing. Any other size is cleared first, because leftover names would count towards
  // the seeds and change the draws.
  if (int(fixed.size()) == 2 * slots) return;
  fighter.ClearFixedSkills(active);
  Names previous;
  for (auto& [name, level] : fighter.GetSkillList(!active)) previous.push_back(name);
  for (int slot = 0; slot < slots; ++slot) {
    Skills pair = GetRandomSkills(!active, fighter, FighterSettings::Get().skillsToChoose, true, &previous);
    if (pair.size() != 2) {
      Log::Error("[ERROR] Unexpected quantity of skills generated, Needed 2, generated {0} Active?: {1}", pair.size(),
                 active);
      continue;
    }
    auto owned = fighter.GetSkillAtIndex(slot, !active);
    // A skill already learnt in this slot takes the first place, so the pair shows it beside one
    // alternative. The drawn skill it displaces is not added to previous and may turn up in a
    // later slot.
    if (auto* skill = owned ? LoadSkill(*owned, !active) : nullptr) pair[0] = skill;
    for (auto* skill : pair) previous.push_back(skill->ID());
    fighter.RegisterFixedSkills(pair[0]->ID(), pair[1]->ID(), active);
  }
}

FighterSkills::Skills FighterSkills::GetFixedSkills(const FighterData& fighter, int skillsRollIndex, bool active) {
  const Names& fixed = active ? fighter.fixedActiveSkills : fighter.fixedPassiveSkills;
  // Passive slots are numbered after the two active ones: index 3 gives 2 * (3 - 2) = 2, so names
  // 2 and 3 are read.
  int first = 2 * (active ? skillsRollIndex : skillsRollIndex - ACTIVE_SLOTS);
  Skills skills;
  for (int i : {first, first + 1}) {
    if (i < 0 || i >= int(fixed.size())) {
      Log::Error("[ERROR] GetFixedSkills out of bounds index. skill{3}Index: {0} skills.Count: {1} Acitve Skills?: {2}",
                 i, fixed.size(), active, i - first);
      return {};
    }
    skills.push_back(LoadSkill(fixed[size_t(i)], !active));
    if (skills.back()) continue;
    Log::Error("[ERROR] Can't load skill: {0} Active Skill?: {1}", fixed[size_t(i)], active);
    return {};
  }
  Log::Info("Fixed Skills for skillsRollIndex: {0} Active: {1} skill0: {2} skill1: {3}", skillsRollIndex, active,
            skills[0]->ID(), skills[1]->ID());
  return skills;
}

// The kind of the choice may have been another when it was stored. Its level is that of the slot it will fill.
FighterSkills::SkillChoice FighterSkills::LoadPending(const FighterData& fighter, const Names& names, bool active) {
  SkillChoice choice;
  choice.active = active;
  for (const std::string& name : names) {
    // A name missing from the expected folder is looked for in the other one. A hit there switches
    // the kind for the names that follow and for the choice as a whole.
    if (!Assets::Exists((choice.active ? ACTIVE_SKILLS_FOLDER : PASSIVE_SKILLS_FOLDER) + name)) {
      if (!Assets::Exists((choice.active ? PASSIVE_SKILLS_FOLDER : ACTIVE_SKILLS_FOLDER) + name)) {
        Log::Error("[ERROR] Skill {0} can't be loaded", name);
        continue;
      }
      choice.active = !choice.active;
    }
    choice.skills.push_back(LoadSkill(name, !choice.active));
  }
  // The number of known skills is the index of the next free slot: with one active skill it is 1,
  // the second slot. When all slots are full, the -1 leads to the pending level in the game data.
  int slot = int(fighter.GetSkillList(!choice.active).size());
  int level = slot < (choice.active ? ACTIVE_SLOTS : PASSIVE_SLOTS)
                  ? fighter.GetUnlockLevel(UnlockOf(slot, choice.active))
                  : -1;
  choice.level = level >= 0 ? level : CurrentGame::gameData->GetPendingSkillsLevel();
  return choice;
}

std::optional<FighterSkills::SkillChoice> FighterSkills::GenerateRandomSetOfSkillsToSelect(
    FighterData& fighter, bool pending, const FighterUnlockTables::UnlockEntry* forced) {
  using Entries = std::vector<FighterUnlockTables::UnlockEntry>;
  Entries entries =
      forced ? Entries{*forced} : FighterUnlockTables::GetUnlocks(fighter.initialRank, fighter.lvlData.metaLvl, false);
  SkillChoice choice;
  int skillsRollIndex = 0;
  bool open = false;
  // If several entries are skills, the last one decides.
  for (auto [type, value] : entries) {
    if (!FighterUnlockTables::IsSkill(type)) continue;
    choice.level = value;
    choice.active = type < UnlockTypes::PassiveSkill1;
    skillsRollIndex = int(type) - int(UnlockTypes::ActiveSkill1);
    // Open while no more skills are known than the slot's index: for the second slot, index 1, one
    // known skill passes and two don't. A pending choice goes on without this test.
    open = int(fighter.GetSkillList(!choice.active).size()) <= SlotOf(type);
  }
  if (!pending && !open) return std::nullopt;

  GameData* game = CurrentGame::gameData.get();
  const Names* waiting = game && !forced ? game->GetPendingSkills(fighter.id) : nullptr;
  if (waiting) {
    choice = LoadPending(fighter, *waiting, choice.active);
  } else {
    // GetFixedSkills only reads the record, so the pairs have to be there first. It returns
    // nothing if either half is missing or doesn't load, and then two skills are drawn at random.
    if (fighter.HasToGenerateFixedSkills()) GenerateFighterFixedSkills(fighter);
    choice.skills = GetFixedSkills(fighter, skillsRollIndex, choice.active);
    if (choice.skills.empty()) choice.skills = GetRandomSkills(!choice.active, fighter, 2, true);
  }
  if (choice.skills.empty()) {
    Log::Error("[ERROR] Something wrong happened retreiving skills, see console for more details");
    return std::nullopt;
  }
  // Stored as soon as it is made, so that asking again finds the same names. A choice that came
  // from the store isn't added twice.
  if (game && !forced && !waiting) {
    Names names;
    for (auto* skill : choice.skills) names.push_back(skill->ID());
    game->AddPendingSkill(fighter.id, names, choice.level);
    SaveSoon("New skills generated");
  }
  return choice;
}
