/*
 * Finds out whether a gladiator has a skill to choose, what he is offered, and records the choice.
 * An offer that is already pending goes before a newly opened place, both in IsDue and in Find.
 * Take ends the pending offer, so that it isn't made again.
 */
#include "windows/gladiators/skills/GladiatorSkillChoice.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/storage/SaveSoon.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "rules/gladiators/FighterManager.h"

int GladiatorSkillChoice::PlaceOf(UnlockTypes type) {
  // Relies on the values of one kind following each other without a gap; PassiveSkill1 itself
  // gives 0.
  return int(type) - int(IsPassive(type) ? UnlockTypes::PassiveSkill1 : UnlockTypes::ActiveSkill1);
}

std::optional<UnlockTypes> GladiatorSkillChoice::FirstOpenPlace(const FighterData& fighter) {
  // Heroes have no open places, though an offer pending for one still counts in IsDue and Find.
  if (fighter.type == FighterTypes::HERO) return {};
  for (int type = int(UnlockTypes::ActiveSkill1); type <= int(UnlockTypes::PassiveSkill3); ++type) {
    auto place = UnlockTypes(type);
    // Place 1 is open with one learnt skill of its kind, as 1 <= 1, and filled with two. Active
    // places are asked before passive ones.
    if (fighter.HasUnlock(place) && int(fighter.GetSkillList(IsPassive(place)).size()) <= PlaceOf(place)) return place;
  }
  return {};
}

bool GladiatorSkillChoice::IsDue(const FighterData& fighter) {
  GameData* game = CurrentGame::gameData.get();
  return !CurrentGame::isSpectator && ((game && game->FighterHasPendingSkills(fighter.id)) || FirstOpenPlace(fighter));
}

std::optional<GladiatorSkillChoice::Choice> GladiatorSkillChoice::Find(FighterData& fighter) {
  FighterManager& rules = FighterManager::Instance();
  GameData* game = CurrentGame::gameData.get();
  if (game && game->FighterHasPendingSkills(fighter.id))
    return rules.skills.GenerateRandomSetOfSkillsToSelect(fighter, true);
  auto place = FirstOpenPlace(fighter);
  if (!place) return {};
  // The offer is made for the level that belongs to the place, not for the gladiator's present
  // one.
  FighterUnlockTables::UnlockEntry entry{*place, fighter.GetUnlockLevel(*place)};
  return rules.skills.GenerateRandomSetOfSkillsToSelect(fighter, false, &entry);
}

void GladiatorSkillChoice::Take(FighterData& fighter, const SkillScriptableObject& skill, const Choice& from,
                                const char* step) {
  fighter.AddNewSkill(skill.ID(), !from.active, from.level);
  if (CurrentGame::gameData) CurrentGame::gameData->RemovePendingSkills(fighter.id);
  // Comes after the skill is added, so that the power counts it, and before saving, so that both
  // are stored.
  FighterManager::RefreshPower(fighter);
  SaveSoon(step);
}
