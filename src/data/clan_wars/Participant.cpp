/*
 * Lists by name the fields of one war participant.
 */
#include "data/clan_wars/Participant.h"

DESCRIBE(Participant) {
  FIELDS(id, warXP, warFame, Name, WarPoints, AttackCount, Reward1, Reward2, Reward3, NextAttack, teamIndex);
}
