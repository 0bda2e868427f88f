#pragma once
#include "rules/city/Building.h"

// What stands in the city while a carnival is on.
class CarnivalBuilding : public Building {
 public:
  static const Type& StaticType();
  static void Describe(TypeBuilder<CarnivalBuilding>& type);

 protected:
  void OnStart() override { ManuallyInitializeBuilding(object->name); }
};
class SeasonEventSpin : public CarnivalBuilding {
 public:
  DESCRIBED_CLASS(SeasonEventSpin)
};
class SeasonEventMerchant : public CarnivalBuilding {
 public:
  DESCRIBED_CLASS(SeasonEventMerchant)
};

// The place in the city where carnivals are held: empty, or with what the present one brings.
class SeasonCityConfigurator : public Component {
 public:
  DESCRIBED_CLASS(SeasonCityConfigurator)

 protected:
  void OnStart() override;

 private:
  void CheckIfThereIsACarnival();
  Ref<Object> carnival_;
  std::string carnivalId_;
};
