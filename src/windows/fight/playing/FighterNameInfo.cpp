/*
 * Fills a fighter's name tag, hangs it over the head and equips it with a tooltip. The power of a
 * player's gladiator is set at once and follows its stats; an enemy's stays blank until
 * OnAllEnemiesInitialized.
 */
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
  // The offset is turned by the rotation of this moment; a later turn of the fighter doesn't move
  // it.
  object->GetOrAdd<FighterFloatingWidget>().Init(fighter, fighter.object->Rotation() * offset);
  Explain(fighter, *object);
  if (fighter.IsPlayer() && fighter.MyStats)  // whoever comes after him may strengthen him
    fighter.MyStats->OnStatChanged.Add(this, [this](FighterStats::StatEntry&, float) { SetPower(); });
  CombatManager::OnAllEnemiesInitialized.Add(this, &FighterNameInfo::AllEnemiesInitialized);
  object->SetActive(true);
}

// Works on any object, and GetOrAdd lets a second call refresh the same tooltip. The side's bonus
// is added if the match snapshot has that side.
void FighterNameInfo::Explain(AbstractFighter& fighter, Object& on) {
  auto& tooltip = on.GetOrAdd<FighterTooltipButton>();
  tooltip.fighterData = fighter.Data;
  tooltip.fighterStats = fighter.MyStats;
  if (!fighter.IsPlayer()) tooltip.power = ShownPower::Of(fighter);
  if (CombatManager* combat = CombatManager::Instance; combat && combat->Arena.MatchSnapshot)
    if (const auto& side = combat->Arena.MatchSnapshot->Side(fighter.IsPlayer()))
      tooltip.fighterStatBonus = side->fighterStatBonus;
}

void FighterNameInfo::SetPower() {
  Tag().power = Fighter->IsPlayer() && Fighter->MyStats ? Grouped(Fighter->MyStats->GetPower(false)) : "";
}

// Explains once more, because the tooltip from Initialize holds the power as it was before all
// enemies were ready.
void FighterNameInfo::AllEnemiesInitialized(CombatManager&) {
  if (!Fighter || Fighter->IsPlayer()) return;
  Tag().power = Grouped(ShownPower::Of(*Fighter));
  Explain(*Fighter, *object);
}
