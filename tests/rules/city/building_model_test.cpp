/*
 * Checks how a building picks its model and settings for a level, and what hangs under it when the
 * model changes. A small subclass fills in the pure virtual methods, and the fixture makes
 * buildings from a name and the levels at which their stages begin.
 */
#include <gtest/gtest.h>

#include "engine/render/model_view.h"
#include "engine/world/world.h"
#include "rules/city/view/BuildingModel.h"

namespace {
class TestBuilding : public BuildingModel {
 public:
  int GetMaxActivesTasks() const override { return 3; }
  std::string GetId() const override { return "test"; }
};

class BuildingModelTest : public testing::Test {
 protected:
  // The "(Clone)" ending must be gone from the model names that are asked for below.
  TestBuilding& Make(const std::string& name, std::vector<int> stages) {
    auto& building = world.Create(name + "(Clone)").Add<TestBuilding>();
    for (int level : stages) building.levels.push_back({level});
    return building;
  }
  World world;
};

TEST_F(BuildingModelTest, EveryLevelHasItsModelAndItsSettings) {
  auto& forge = Make("Forge", {1, 5, 10});
  // A stage lasts until the next begins: with 1, 5 and 10, level 4 still has the first model and
  // 12 the third. Level 0 falls back to the first.
  for (auto [level, name] : {std::pair(0, "Forge_1"), {4, "Forge_1"}, {5, "Forge_2"}, {12, "Forge_3"}})
    EXPECT_EQ(forge.LoadOriginalPrefabName(level), name) << level;
  for (auto [level, stage] : {std::pair(0, 1), {1, 1}, {3, 5}, {10, 10}, {11, 10}})
    EXPECT_EQ(forge.GetModelLevel(level)->level, stage) << level;
  EXPECT_EQ(Make("Decoration Flag 1x1 Building", {1, 2}).LoadOriginalPrefabName(7), "Decoration Flag 1x1 Building");
}

TEST_F(BuildingModelTest, ANewModelReplacesTheOldOneAndAMissingOneDoesNot) {
  auto& building = Make("Sawmill", {1});
  building.ToggleUpdateSignboard(true);
  EXPECT_TRUE(building.object->Children().empty()) << "no board before there is a model";
  building.InstantiateModel(1);
  building.InstantiateUpgradingScaffolds();
  building.InstantiateModel(2);
  ASSERT_EQ(building.object->Children().size(), 1u) << "the scaffolding goes with the old model";
  Object* shown = building.MeshTransform();
  // Six stages ask for a sixth model, which does not exist, so the model and the level 2 stay as
  // they were.
  building.levels = {{1}, {2}, {3}, {4}, {5}, {6}};
  building.InstantiateModel(6);
  EXPECT_EQ(building.MeshTransform(), shown);
  EXPECT_EQ(building.CurrentLevel(), 2);
  building.ToggleUpdateSignboard(true);
  // The model and the signboard.
  EXPECT_EQ(building.object->Children().size(), 2u);
}
}  // namespace
