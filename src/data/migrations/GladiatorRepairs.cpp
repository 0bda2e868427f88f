/*
 * Repairs the skills, experience and training of each gladiator in the save, asking MigrationRules
 * for whatever depends on the game's tables. Skills are tied to unlocks by their place in the
 * list, so most methods take care over the order of skills as well as their levels. Every method
 * edits the fighters or tasks in place and can be run by itself. DoNewVersionOperations sets the
 * order between them.
 */
#include "data/migrations/GladiatorRepairs.h"

#include "engine/base/log.h"

namespace {
struct SkillSlot {
  UnlockTypes unlock;
  int index;
  bool passive;
};
// Ties each skill unlock to a place in the active or passive list. FixSkill uses it to find the
// skill, LimitSkills to count how many are allowed.
constexpr SkillSlot SLOTS[]{{UnlockTypes::ActiveSkill1, 0, false},
                            {UnlockTypes::ActiveSkill2, 1, false},
                            {UnlockTypes::PassiveSkill1, 0, true},
                            {UnlockTypes::PassiveSkill2, 1, true},
                            {UnlockTypes::PassiveSkill3, 2, true}};
}  // namespace

void GladiatorRepairs::FixUnlocksAndSkills() {
  for (auto& fighter : game_.fighters) {
    fighter->training = std::max(0, fighter->training);
    Log::Info("Searching missing unlocks for fighter: {0} with Metalvl: {1} and initial rank:{2} ", fighter->name,
              fighter->lvlData.metaLvl, fighter->initialRank);
    // Goes upward from level 0, so the last unlock of a type decides the skill's level. If a type
    // gives 1 at level 0 and 2 at level 5, a gladiator at level 5 ends with 2.
    for (int level = 0; level <= fighter->lvlData.metaLvl; ++level)
      for (auto [type, value] : rules_.GetUnlocks(*fighter, level)) {
        if (fighter->GetUnlockLevel(type) < value) {
          Log::Info("Adding unlock to fighter {0} Unlock: {1} lvl{2}", fighter->name, EnumName(type), value);
          fighter->AddOrUpgradeUnlock(type, value);
        }
        // FixSkill returns at once unless the type fits, so an unlock touches one place at most,
        // and unlocks that are not for skills touch none.
        for (const SkillSlot& slot : SLOTS) FixSkill(*fighter, {type, value}, slot.unlock, slot.index, slot.passive);
      }
    // Must follow the loop above: the limit is counted from the unlocks, including those just
    // added.
    LimitSkills(*fighter, false);
    LimitSkills(*fighter, true);
  }
}

void GladiatorRepairs::FixSkill(FighterData& fighter, MigrationRules::Unlock unlock, UnlockTypes type, int skillIndex,
                                bool passive) {
  if (unlock.type != type) return;
  auto skill = fighter.GetSkillAtIndex(skillIndex, passive);
  // An empty place is not filled here. Two skills are drawn and stored as a pending choice,
  // together with the level the chosen one should have.
  if (!skill) {
    Log::Info("The fighter {0} needs a skill of level {1} passive? {2}", fighter.name, unlock.value, passive);
    auto offered = rules_.GetRandomSkills(passive, fighter, 2);
    for (const std::string& id : offered) Log::Info("Skill {0} added as pending", id);
    game_.AddPendingSkill(fighter.id, offered, unlock.value);
    return;
  }
  int level = fighter.GetSkillLevel(*skill, passive, false);
  if (level < unlock.value)
    Log::Info("Fixing skill level for skill: {0} Current Lvl: {1} Correct Lvl: {2}", *skill, level, unlock.value);
  // Written whether the level was lower or higher, so the skill follows the table. Only a lower
  // one is logged.
  fighter.GetSkillList(passive)[*skill] = unlock.value;
}

void GladiatorRepairs::LimitSkills(FighterData& fighter, bool passive) {
  int allowed = 0;
  for (const SkillSlot& slot : SLOTS) allowed += slot.passive == passive && fighter.HasUnlock(slot.unlock);
  int owned = int(fighter.GetSkillList(passive).size());
  const char* kind = passive ? "PASSIVE" : "ACTIVE";
  if (owned > allowed)
    Log::Info("Fixing exploit of fighters with more {0} skills than allowed: Current: {1} Max: {2}", kind, owned,
              allowed);
  // The index stays the same because each removal moves the next skill into that place. With two
  // passive unlocks and four passive skills, the skill at index 2 is removed twice and the first
  // two remain.
  while (auto extra = fighter.GetSkillAtIndex(allowed, passive)) {
    Log::Info("Deleting extra {0} skill {1} Index: {2}", kind, *extra, allowed);
    fighter.RemoveSkill(*extra, passive);
  }
}

void GladiatorRepairs::UniteResistances() {
  Log::Info("OLD VERSION LOWER THAN 1.3, CHANGING RESISTANCE PASSIVE SKILLS");
  static const std::string united = "ResistanceToAllPassiveSkill";
  static const std::vector<std::string> old{"ResistanceToBleedPassiveSkill", "ResistanceToBlindPassiveSkill",
                                            "ResistanceToPoisonPassiveSkill", "ResistanceToStunPassiveSkill"};
  for (auto& fighter : game_.fighters) {
    int highest = 0;
    std::vector<std::string> found;
    // Names are gathered first, since removing skills inside this loop would disturb the map being
    // walked.
    for (auto& [skill, level] : fighter->passiveSkills)
      if (std::find(old.begin(), old.end(), skill) != old.end()) {
        found.push_back(skill);
        highest = std::max(highest, level);
      }
    if (found.empty()) continue;
    Log::Info("REPLACING NEW SKILL: {0}", united);
    // One or two old resistances hand on their highest level, three or four hand on 0. Levels 1
    // and 3 give 3, but levels 1, 2 and 3 give 0.
    fighter->AddNewSkill(united, true, found.size() > 2 ? 0 : highest);
    for (const std::string& skill : found) fighter->RemoveSkill(skill, true);
  }
}

void GladiatorRepairs::GenerateFixedSkills() {
  for (auto& fighter : game_.fighters)
    if (fighter->HasToGenerateFixedSkills()) rules_.GenerateFighterFixedSkills(*fighter);
}

namespace {
constexpr const char* TAUNT = "TauntSkill";

// What became of the skill for each class; none for those that lose it.
std::string NewTaunt(const FighterData& fighter) {
  return fighter.type == FighterTypes::TWO_HANDED     ? "TauntSkillDamageToAdd"
         : fighter.type == FighterTypes::SWORD_SHIELD ? "TauntSkillBackDefense"
                                                      : "";
}
}  // namespace

void GladiatorRepairs::ReplaceTaunt() {
  for (auto& fighter : game_.fighters) {
    std::string replacement = NewTaunt(*fighter);
    // The map is built anew so that the replacement takes the old skill's place and level.
    // Removing and adding would put it at the end, under another unlock. Where the class has no
    // replacement, the skill is left out and those behind it move up.
    FighterData::Skills skills;  // in their order: each belongs to the unlock of its place
    for (auto& [skill, level] : fighter->activeSkills)
      if (skill != TAUNT)
        skills[skill] = level;
      else if (!replacement.empty())
        skills[replacement] = level;
    fighter->activeSkills = std::move(skills);
    if (!replacement.empty())
      std::replace(fighter->fixedActiveSkills.begin(), fighter->fixedActiveSkills.end(), std::string(TAUNT),
                   replacement);
  }
}

void GladiatorRepairs::ReplaceOfferedTaunt() {
  for (auto& [id, skills] : game_.pendingSkillsToSelect) {
    auto fighter = game_.GetFighter(id);
    // If the gladiator is gone or his class has no replacement, the offers stay as they are.
    std::string replacement = fighter ? NewTaunt(*fighter) : "";
    if (!replacement.empty()) std::replace(skills.begin(), skills.end(), std::string(TAUNT), replacement);
  }
}

void GladiatorRepairs::MoveExperienceToNewCurve() {
  for (auto& fighter : game_.fighters) {
    int level = fighter->lvlData.metaLvl;
    float start = rules_.GetExpOfLevelStart(*fighter, level), end = rules_.GetExpOfLevelStart(*fighter, level + 1);
    // Keeps the level and the share of it already done. With a start of 100, an end of 300 and a
    // progress of 0.25, the result is 150. Rounding up keeps the result from falling below the
    // start of the level.
    fighter->ModifyXp(int(std::ceil(start + (end - start) * rules_.GetExpProgressInOldData(*fighter))));
  }
}

void GladiatorRepairs::RemoveTrainingLostTasks() {
  Log::Info("RemoveTrainingLostTasks");
  RemoveTrainingLostTasks(game_.taskSaveGame.activeTasks);
  RemoveTrainingLostTasks(game_.taskSaveGame.completedTasks);
}

// Fills a new map with the tasks to keep instead of erasing while walking. A training loss task
// goes even when its gladiator no longer exists; only the reset is skipped then.
void GladiatorRepairs::RemoveTrainingLostTasks(Veltrin::TaskManaging::TaskManagerData::Tasks& tasks) {
  Veltrin::TaskManaging::TaskManagerData::Tasks kept;
  for (auto& [id, task] : tasks) {
    if (task->type != TaskTypes::TRAINING_LOSS) {
      kept[id] = task;
    } else if (auto fighter = game_.GetFighter(task->targetId)) {
      Log::Info("RemoveTrainingLostTasks: Removing lost training task for fighter: {0}", fighter->name);
      rules_.ResetTrainingLost(*fighter);
    }
  }
  tasks = std::move(kept);
}

void GladiatorRepairs::TrainEverybody() {
  Log::Info("Christmas Present: Training levels at max");
  for (auto& fighter : game_.fighters) {
    fighter->training = rules_.MaxTraining();
    rules_.ResetTrainingLost(*fighter);
  }
}
