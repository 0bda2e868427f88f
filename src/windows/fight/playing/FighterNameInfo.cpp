#include "windows/fight/playing/FighterNameInfo.h"

#include "engine/base/figures.h"
#include "engine/ui/fight.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/ShownPower.h"
#include "windows/common/tooltips/QevTooltipButton.h"

DESCRIBE(FighterNameInfo) {
  type.Base<Component>();
  FIELDS(offset);
}

NameTag& FighterNameInfo::Tag() const { return *Get<NameTag>(); }

void FighterNameInfo::Initialize(AbstractFighter& fighter) {
  Fighter = fighter;
  Tag().icon = FighterClasses::GetClassSprite(fighter.type);
  Tag().label = fighter.GetFighterName();
  Tag().enemy = !fighter.IsPlayer();
  SetPower();
  object->GetOrAdd<FighterFloatingWidget>().Init(fighter, fighter.object->Rotation() * offset);
  auto& tooltip = object->GetOrAdd<FighterTooltipButton>();
  tooltip.fighterData = fighter.Data;
  tooltip.fighterStats = fighter.MyStats;
  if (CombatManager* combat = CombatManager::Instance; combat && combat->Arena.MatchSnapshot)
    if (const auto& side = combat->Arena.MatchSnapshot->Side(fighter.IsPlayer()))
      tooltip.fighterStatBonus = side->fighterStatBonus;
  CombatManager::OnAllEnemiesInitialized.Add(this, &FighterNameInfo::AllEnemiesInitialized);
  if (CombatManager* combat = CombatManager::Instance; combat && combat->Arena.Initialized)
    AllEnemiesInitialized(*combat);  // a later round: all have come already
  object->SetActive(true);
}

void FighterNameInfo::SetPower() {
  Tag().power = Fighter->IsPlayer() && Fighter->MyStats ? Grouped(ShownPower::Of(*Fighter)) : "";
}

void FighterNameInfo::AllEnemiesInitialized(CombatManager&) {
  if (!Fighter || Fighter->IsPlayer()) return;
  int power = ShownPower::Of(*Fighter);
  Tag().power = Grouped(power);
  Get<FighterTooltipButton>()->power = power;
}
