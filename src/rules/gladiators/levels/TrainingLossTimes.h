#pragma once

// How long a gladiator keeps a point of training, by level: "Balance/TrainingLoss".
class TrainingLossTimes {
 public:
  static float GetLossTime(int metaLevel, int training);  // in seconds
};
