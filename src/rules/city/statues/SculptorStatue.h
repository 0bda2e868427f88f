#pragma once
#include "engine/base/curve.h"
#include "rules/city/Building.h"
#include "rules/city/statues/SculptorStatueTaskProperty.h"

// A statue out of the sculptor's workshop. How much it improves was drawn once; it reaches the buildings beside it, or
// the whole city.
class SculptorStatue : public Building {
 public:
  static constexpr int POSSIBLE_VALUES_COUNT = 6;  // steps between the weakest and the strongest

  AssetRef<SculptorStatueTaskProperty> statueTaskProperty;
  OrbColor orbColor = OrbColor::GREEN;
  OrbSize orbSize = OrbSize::SMALL;
  float minEffect = 0, maxEffect = 0;  // 0.1 is a tenth
  float minChance = 0, maxChance = 0;  // of a step, by the curve
  Curve weightsCurve;
  BonusTypes bonusType = BonusTypes::PRODUCTION;
  bool bonusIsGlobal = false;
  bool additiveBonus = true;
  std::vector<std::string> compatibleBuildings;  // templates that it helps when they stand beside it
  DESCRIBED_CLASS(SculptorStatue)

  using Bonus = std::shared_ptr<BonusData>;
  Bonus GetStatueBonusData() const;
  float GetEffect(int step) const;
  float GetBonusValue(const BonusData& bonus) const;
  float GetBonusValue() const;
  std::string GetStatueRandomProperty() const;  // the stat that it raises, if it is one
  std::vector<float> GetChances() const;
  Colour GetStatueRGBColor() const;
  vec2 GetIntersectionSize() const { return {xSize + 2, ySize + 2}; }
  const std::vector<Ref<Building>>& GetAdjacentBuildings() const { return adjacentBuildings; }
  OrbCollection GetClaimOrbs() const;  // one of the next size

  // Whom it helps, or would help, where it stands at this moment.
  std::vector<Building*> FindReached() const;
  // Chosen or moved: whom it reaches shines, and tells what it gets.
  void TogglePointedOut(bool on);
  Bonus GetShownBonusData() const;  // also of one that has no place yet
  float GetShownBonus() const;
  float GetBonusOf(const Building& reached) const;  // in all, with this one beside it

  using Building::UpgradeBuilding;
  bool UpgradeBuilding();  // it leaves the workshop and stands here, with the bonus that was drawn for it
  void RefreshBonus();
  void ClaimStatue();  // it is taken down for an orb
  void AddExtraOrbClaim();
  void RemoveBonus() override;
  void GiveBackCosts() override;
  void InstantiateModel(int level) override;
  void ToggleStatueGraphicsFX(bool on);

 protected:
  void OnFrame() override;

 private:
  void PointOut(const std::vector<Building*>& reached);
  bool isPointedOut = false;
  std::vector<Ref<Building>> shining_;
  bool Helps(const Building& building) const;
  std::vector<Ref<Building>> adjacentBuildings;
};
