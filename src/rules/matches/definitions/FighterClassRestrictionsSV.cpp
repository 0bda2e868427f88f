/*
 * Limits how many fighters of a class the player may place, and raises OnRefresh when the player's
 * side changes. Initialize subscribes to the placing and removal of fighters, and
 * GetFightersTypeDiff counts afresh at each call, so no tally has to be kept in step.
 */
#include "rules/matches/definitions/FighterClassRestrictionsSV.h"

#include "engine/base/plain_text.h"
#include "rules/matches/CombatManager.h"

DESCRIBE(FighterClassRestrictionsSV) { FIELDS(fighterType, quantity); }

bool type_detail::TextForm<FighterClassRestrictionsSV>::From(FighterClassRestrictionsSV& restriction,
                                                             std::string_view text) {
  std::vector<std::string_view> words = SplitWords(text);
  // Needs exactly two words. If the number cannot be read, fighterType has already been
  // overwritten, so drop the restriction when this returns false.
  return words.size() == 2 && ValueFromText(restriction.fighterType, words[0]) &&
         ReadNumber(words[1], restriction.quantity);
}

FighterClassRestrictionsSV FighterClassRestrictionsSV::CreateRestriction(FighterTypes type, int quantity) {
  FighterClassRestrictionsSV made;
  made.fighterType = type;
  made.quantity = quantity;
  return made;
}

void FighterClassRestrictionsSV::Initialize() {
  CombatManager* combat = CombatManager::Instance;
  if (!combat) return;
  // The handlers capture this object's address, so call Initialize on the object that is shown,
  // not on one it is copied from.
  combat->placeFighterState.OnFighterPlaced.Add(this, [this](const FighterData&, bool isPlayer) {
    if (isPlayer) Refresh();
  });
  combat->Arena.OnFighterRemoved.Add(this, [this](AbstractFighter&, bool isPlayer) {
    if (isPlayer) Refresh();
  });
}

int FighterClassRestrictionsSV::GetFightersTypeDiff() const {
  const CombatManager* combat = CombatManager::Instance;
  if (!combat) return quantity;
  int count = int(combat->GetFighters(true, fighterType).size());
  const auto& placed = combat->placeFighterState.FighterBeingPlaced;
  // The fighter still in hand is counted on top of those in the arena: with quantity 3, two
  // standing and one in hand leave 0.
  if (placed && (fighterType == FighterTypes::ALL || placed->type == fighterType)) ++count;
  return std::max(0, quantity - count);
}
