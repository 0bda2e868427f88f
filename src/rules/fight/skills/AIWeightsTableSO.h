#pragma once
#include "engine/files/assets.h"

// How much the movement AI cares for each thing about a cell. Positive values attract, negative ones repel.
class AIWeightsTableSO : public DataAsset {
 public:
  // For each enemy. The best of them counts, or all together for whoever flees or strikes several at once.
  float distanceToEnemy = 100;  // beside it; 50 where the way to it is long
  float canAttack = 200;        // the weapon reaches it
  float canBackstab = 500;      // from behind it, as far away as the weapon reaches
  float nearBackstap = 50;      // a step from there; the less, the longer the way
  float enemyLife = 100;        // it is nearly dead. This and the next two count in full beside it
  float stunned = -100;         // it misses its turn, and there are others
  float ground = 100;           // it lies there
  // For each enemy as a danger, in a flight or where somebody can be attacked.
  float canBeAttacked = -150;
  float canBeBackstabed = -150;    // on top, where it would stand behind
  float notInPerfectRange = -200;  // it is nearer than the weapon reaches
  // By the place itself, likewise.
  float distanceToCenter = -50;  // at the edge
  float nearAWall = -100;        // for each such neighbour
  float nearATrap = -30;
  DESCRIBED_CLASS(AIWeightsTableSO)
};
