#pragma once
#include "rules/city/Building.h"

// Turns resources into gold. Rows count from 0, which is the first level.
class Alchemist : public Building {
 public:
  DESCRIBED_CLASS(Alchemist)
  float GetConversionRatio(ResourceTypes resource) const;  // gold for each of it; 0 before the first level
  float GetConversionRatio(ResourceTypes resource, int row) const;
  int GetGoldFromResource(ResourceTypes resource, int quantity) const;
  int GetReadableConversionRatio(ResourceTypes resource) const;  // how many give one gold
  int GetReadableConversionRatio(ResourceTypes resource, int row) const;
  int GetMaxLevel() const;
};
