#pragma once
#include "engine/files/assets.h"

// Whether some loot may come up at all.
class AbstractPermissionLoot : public DataAsset {
 public:
  virtual bool HasPermission() const = 0;
  static const Type& StaticType();
  static void Describe(TypeBuilder<AbstractPermissionLoot>& type);
};

// For whoever may have the hero Corvessa.
class CorvessaPermission : public AbstractPermissionLoot {
 public:
  bool HasPermission() const override;
  DESCRIBED_CLASS(CorvessaPermission)
};
