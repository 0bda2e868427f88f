#pragma once
#include "rules/city/Building.h"

// What stands in the city while a carnival is on. A tap leads to what it is.
class CarnivalBuilding : public Building {
 public:
  static Event<CarnivalBuilding&> OnTapped;
  static const Type& StaticType();
  static void Describe(TypeBuilder<CarnivalBuilding>& type);
  bool TakesDrag(const PointerEvent&) override { return false; }
  void OnPointerClick(const PointerEvent& e) override;

 protected:
  void OnStart() override { InstantiateModel(1); }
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
