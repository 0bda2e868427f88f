/*
 * Tells whether the player has a hero and makes the gladiator for it. The asset holds no
 * ownership: isUnlocked() searches the roster for a HERO with its name. Unlock() builds a new
 * record through GetFighterData(), hands it over and then raises OnUnlocked.
 */
#include "rules/gladiators/heroes/HeroFigtherSO.h"

#include "core/experience/ExperienceModuleGeneric.h"
#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "engine/base/random.h"
#include "engine/files/codec/compression.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/FighterSurroundings.h"

Event<const std::shared_ptr<FighterData>&> HeroFigtherSO::OnUnlocked;

DESCRIBE(HeroFigtherSO) {
  type.Base<DataAsset>();
  FIELDS(figtherType, heroResource, costToUnlockByResources, stats, fullBodyPath, backgroundPath, desc_key, comingSoon,
         notAvailable, m_name, heroPreset, previewLifeStat, previewAgility, previewOffensive, previewDefensive);
  FIELDS(bestStatSprite, bestStatKey, worstStatSprite, worstStatKey, m_heroDemoFullImagePath, m_heroDemoIconPath,
         m_heroDemoCityIconPath);
}

namespace {
// The same until the school has changed: a hero comes as strong as he was shown to whoever pays for him.
int RankOfNext(const std::string& name) {
  std::string school = name;
  // The hashed text holds the hero's name and every meta level in the city, so one level gained
  // changes it.
  for (auto& gladiator : FighterSurroundings::GladiatorsInCity())
    school += " " + std::to_string(gladiator->lvlData.metaLvl);
  // Must stand before the rank is drawn and live until the return, or the draw wouldn't follow the
  // seed.
  SeededDraws same(Crc32(school));
  return FighterRecruits::GetFighterRankForNewFighters(false);
}
}  // namespace

bool HeroFigtherSO::isUnlocked() const {
  if (!CurrentGame::gameData) return false;
  auto& all = CurrentGame::Roster().fighters;
  return std::any_of(all.begin(), all.end(),
                     [&](auto& fighter) { return fighter->type == FighterTypes::HERO && fighter->name == m_name; });
}

bool HeroFigtherSO::IsAvailable() const {
  // With no game loaded, the switch counts as off.
  bool waits = m_name == "CORVESSA_NAME" && !(CurrentGame::gameData && CurrentGame::Roster().isCorvessaAvailable);
  return !notAvailable && !waits;
}

ResourceTypes HeroFigtherSO::GetGroup() const {
  // The check also keeps front() from being called on an empty list.
  return costToUnlockByResources.empty() ? heroResource : costToUnlockByResources.front().type;
}

std::shared_ptr<FighterData> HeroFigtherSO::GetFighterData() const {
  int rank = RankOfNext(m_name);
  // Starts at the first level of the drawn rank.
  int metaLevel = FighterLevels::GetLevelData(rank, 0).metaLvl;
  auto fighter = FighterManager::Instance().bots.GenerateAIFighterData(
      FighterTypes::HERO, 0, {.value = metaLevel, .isMetaLevel = true}, heroPreset, false, rank);
  // Experience has to match the starting level; left at 0, a higher level would count as negative
  // experience.
  fighter->totalExperience = int(std::floor(FighterLevels::ExpModuleHero()->GetLevelTotalExp(metaLevel)));
  fighter->AddHeroUnlocks();
  return fighter;
}

void HeroFigtherSO::Unlock() const {
  auto fighter = GetFighterData();
  // Only one of the two takes the record, the city first. The event comes after the handover, and
  // is raised even if neither was there.
  if (FighterSurroundings::addGladiatorToCity)
    FighterSurroundings::addGladiatorToCity(fighter, true);
  else if (CurrentGame::gameData)
    CurrentGame::Roster().AddFighter(fighter);
  OnUnlocked(fighter);
}
