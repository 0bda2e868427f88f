/*
 * Turns the signed number of successes in an attack result into what it brings: pushed cells, flee
 * points, damage conditions and extra attack points. An attack reads the number as it stands, a
 * defense negates it to count failures, and either picks one row of data by it. The row's numbers
 * go into the result at once, while gains for the fighter himself pass through one helper that may
 * put them off. Each table check ends in the base class, which therefore sees the result already
 * filled in.
 */
#include "rules/fight/FighterKinds.h"

DESCRIBE(ClassFighter::Row) { FIELDS(pushedCells, fleePoints, critical, extraAttack); }
DESCRIBE(ClassFighter) {
  type.Base<AbstractFighter>();
  FIELDS(attackRows, defenseRows, damageModifierOnCritic);
}
DESCRIBE(ShieldFighter) { type.Base<ClassFighter>(); }
DESCRIBE(TwoHandFighter) { type.Base<ClassFighter>(); }
DESCRIBE(DualFighter) { type.Base<ClassFighter>(); }
DESCRIBE(SpearFighter) { type.Base<ClassFighter>(); }
DESCRIBE(HeroFighter::AttackResponse) {
  FIELDS(attackType, fleePoints, pushedCells, adittionFleePoints, registerDamageConditions, damageModifierOnCritic);
}
DESCRIBE(HeroFighter) {
  type.Base<AbstractFighter>();
  FIELDS(attackResultResponseDefault, attackResultResponse1, attackResultResponse2, attackResultResponse3,
         attackResultResponse4, attackResultResponse5, defenseResultResponseDefault, defenseResultResponse1,
         defenseResultResponse2, defenseResultResponse3, defenseResultResponse4, defenseResultResponse5);
}

namespace {
// Else whoever breaks off his blow and rolls again would keep what each roll has brought.
void Gain(AttackResult& result, std::function<void()> gain) {
  // Outside skills the closure waits in the result, and a second call would replace the first. It
  // holds references to the fighter and his row, so both must still be in place when it runs.
  if (result.attackType != AttackTypes::SKILL)
    result.gain = std::move(gain);
  else
    gain();
}
}  // namespace

void ClassFighter::Apply(const Row& row, AttackResult& result) {
  result.pushedCells = row.pushedCells;
  // Added, not set, because SpearFighter puts its own points there beforehand; the push above
  // overwrites what was there.
  result.fleePoints += row.fleePoints;
  Gain(result, [this, &row] {
    if (row.critical) Conditions.RegisterDamageCondition(damageModifierOnCritic);
    if (row.extraAttack) ModifyConsumableStatPoints(StatType::ATTACK_POINTS, 1);
  });
}

void ClassFighter::CheckAttackResultTable(AttackResult& result) {
  if (!attackRows.empty()) {
    // No success at all can only come from outside; the classes without a row for it take their last one.
    int last = int(attackRows.size()) - 1;
    // With five rows, 1 success takes row 0 and 7 take row 4. A negative number gives a negative
    // row, which the max below lifts to row 0.
    int row =
        result.successes == 0 ? (type == FighterTypes::SWORD_SHIELD ? 0 : last) : std::min(result.successes - 1, last);
    Apply(attackRows[std::max(0, row)], result);
  }
  AbstractFighter::CheckAttackResultTable(result);
}

void ClassFighter::CheckDefenseResultTable(AttackResult& result) {
  // One failure (-1) blocks and brings no row; -2 counters with defenseRows[0], -6 with
  // defenseRows[4], and worse results stay on the last row.
  int failures = -result.successes;
  result.attackType = failures == 1 ? AttackTypes::BLOCK : AttackTypes::COUNTER;
  if (failures >= 2 && !defenseRows.empty())
    Apply(defenseRows[std::min(failures - 2, int(defenseRows.size()) - 1)], result);
  AbstractFighter::CheckDefenseResultTable(result);
}

void SpearFighter::CheckAttackResultTable(AttackResult& result) {
  // Must come before the base call, which adds the row's flee points: 3 movement points left and a
  // row with 1 give 4.
  result.fleePoints = GetConsumableStatPoints(StatType::MOVEMENT_POINTS);
  ClassFighter::CheckAttackResultTable(result);
}

void HeroFighter::ApplyDefenseResultTable(AttackResult& result, const AttackResponse& response) {
  // A push that is already in the result wins over the response.
  if (result.pushedCells == 0) result.pushedCells = response.pushedCells;
  // With 2 points in the result and 1 in the response, the flag makes 3 of them; without it the
  // old points are lost and 1 remains.
  result.fleePoints = response.fleePoints + (response.adittionFleePoints ? result.fleePoints : 0);
  if (response.registerDamageConditions)
    Gain(result, [this, &response] { Conditions.RegisterDamageCondition(response.damageModifierOnCritic); });
}

void HeroFighter::CheckAttackResultTable(AttackResult& result) {
  const AttackResponse* rows[] = {&attackResultResponse1, &attackResultResponse2, &attackResultResponse3,
                                  &attackResultResponse4, &attackResultResponse5};
  int s = result.successes;
  // Successes from 1 to 5 have their own response; 0, 6 or a negative number falls to the default.
  ApplyDefenseResultTable(result, s >= 1 && s <= 5 ? *rows[s - 1] : attackResultResponseDefault);
  AbstractFighter::CheckAttackResultTable(result);
}

void HeroFighter::CheckDefenseResultTable(AttackResult& result) {
  const AttackResponse* rows[] = {&defenseResultResponse1, &defenseResultResponse2, &defenseResultResponse3,
                                  &defenseResultResponse4, &defenseResultResponse5};
  // Set for a single failure too, where a ClassFighter would block.
  result.attackType = AttackTypes::COUNTER;
  int s = -result.successes;
  ApplyDefenseResultTable(result, s >= 1 && s <= 5 ? *rows[s - 1] : defenseResultResponseDefault);
  AbstractFighter::CheckDefenseResultTable(result);
}
