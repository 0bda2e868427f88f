#pragma once
#include "engine/ui/rows.h"

struct SerializableCarnival;

// A picture of a weapon that the carnival is known for.
class SeasonEventMerchantWindowWeapons : public Component {
 public:
  DESCRIBED_CLASS(SeasonEventMerchantWindowWeapons)
  void Initialize(const std::string& weaponPath);
};

// All of them side by side.
class CarnivalWeapons : public Component {
 public:
  DESCRIBED_CLASS(CarnivalWeapons)
  void Show(const SerializableCarnival* carnival);  // none: nothing is shown

 private:
  RowList<SeasonEventMerchantWindowWeapons> weapons;
};
