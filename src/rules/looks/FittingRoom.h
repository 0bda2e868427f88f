#pragma once
#include "data/enums/BodyPartType.h"
#include "data/gladiators/FighterData.h"
#include "rules/looks/LooksCost.h"

// Where a gladiator tries on other looks: a copy of him wears them, and he himself only once they are paid.
class FittingRoom {
 public:
  using Gladiator = std::shared_ptr<FighterData>;
  static constexpr int TATTOO_COUNT = 5;       // with none
  static Event<const FighterData&> OnApplied;  // within the step that is saved

  explicit FittingRoom(Gladiator owner, bool isFree = false);
  const Gladiator& Owner() const { return owner_; }
  const Gladiator& Fighter() const { return worn_; }  // the copy
  static bool IsFemale(const FighterData& fighter);
  std::vector<BodyPartType> GetParts() const;  // that this body has

  // Places for colours, from 0. A tint can't be had where there is none.
  int CountColours(BodyPartType part) const;
  Colour GetColour(BodyPartType part, int slot) const;
  const TintReward* GetTint(BodyPartType part, int slot) const;  // that was tried there; none: his own colour
  void SetTint(BodyPartType part, int slot, const TintReward& tint);
  void ResetSlot(BodyPartType part, int slot);

  // Models to choose from, in a ring; the first is none. Armour and skin have colours only.
  int CountStyles(BodyPartType part) const;
  int GetStyle(BodyPartType part) const;
  void SetStyle(BodyPartType part, int index);
  std::string GetStyleKey(BodyPartType part) const;  // of its name

  bool HasChanges(BodyPartType part) const;
  bool HasAnyChanges() const;
  void ResetPart(BodyPartType part);
  void ResetAll();

  LooksCost CalculateCost() const;  // nothing where it is free
  bool CanApply() const;            // something is to be kept; whether he can pay is another question
  // Pays, and he wears it from now on; false when it can't be paid: nothing has happened then.
  bool Apply();

 private:
  using Field = vec4 SavableSkinConfig::*;
  static std::vector<Field> FieldsOf(BodyPartType part, int slot, bool isFemale);
  std::vector<std::string> Models(BodyPartType part) const;
  SavableSkinConfig& Look() const { return *worn_->savableSkinConfig; }
  const SavableSkinConfig& Own() const { return *owner_->savableSkinConfig; }
  bool HasOtherSkin() const;
  Gladiator owner_, worn_;
  bool isFemale_ = false, isFree_ = false;
};
