#pragma once
#include "data/enums/FighterTypes.h"
#include "engine/base/event.h"
#include "engine/base/type.h"

struct FighterData;

// What a match asks of the player's team. Whoever shows it listens to OnRefresh.
struct MatchRestrictionSerializedValues : Mortal {
  Event<> OnRefresh;
  virtual void Initialize() = 0;  // once the director stands in its scene
  virtual bool IsMeetingRestriction() const = 0;
  virtual void Refresh() { OnRefresh.Raise(); }
};

// The most gladiators of one class, or of all, that the player may bring.
struct FighterClassRestrictionsSV : MatchRestrictionSerializedValues {
  FighterTypes fighterType = FighterTypes::ALL;
  int quantity = 0;

  static FighterClassRestrictionsSV CreateRestriction(FighterTypes type, int quantity);
  void Initialize() override;
  int GetFightersTypeDiff() const;  // how many more may be placed
  bool IsMeetingRestriction() const override { return GetFightersTypeDiff() > 0; }
  DESCRIBED(FighterClassRestrictionsSV)
};

namespace type_detail {
// "SWORD_SHIELD 1"
template <>
struct TextForm<FighterClassRestrictionsSV> {
  static bool From(FighterClassRestrictionsSV& restriction, std::string_view text);
};
}  // namespace type_detail
