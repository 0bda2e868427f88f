#pragma once
#include "engine/files/assets.h"

// How much the movement AI cares for each thing about a cell. Positive values attract, negative ones repel.
class AIWeightsTableSO : public DataAsset {
 public:
  float distanceToEnemy = 100;
  float canAttack = 200;
  float canBackstab = 500;
  float nearBackstap = 50;
  float enemyLife = 100;
  float stunned = -100;
  float ground = 100;
  float canBeAttacked = -150;
  float canBeBackstabed = -150;
  float notInPerfectRange = -200;
  float distanceToCenter = -50;
  float nearAWall = -100;
  float nearATrap = -30;
  DESCRIBED_CLASS(AIWeightsTableSO)
};
