#pragma once
#include "engine/files/assets.h"

// Fills of the theme by share: "0 red; 0.4 saffron; 0.8 green".
class GradientSO : public DataAsset {
 public:
  struct Key {
    float from = 0;
    std::string fill;
    DESCRIBED(Key)
  };
  std::vector<Key> gradient;
  DESCRIBED_CLASS(GradientSO)
  const std::string& At(float share) const;
};
