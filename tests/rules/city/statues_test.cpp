/*
 * Follows statues from the order in the workshop to their place in the city and back into orbs.
 * Carve orders a statue and waits until it is ready, PutUp also places it, and the tests then read
 * the bonus from the buildings or from the game's totals. Several tests restart the game in
 * between, because both the statue and its drawn bonus have to survive in the save. Orb counts
 * start at 20 of each colour and size, which the expected numbers rest on.
 */
#include "core/trade/OrbManager.h"
#include "data/serialization/CompactSave.h"
#include "data/storage/GameRecovery.h"
#include "rules/city/buildings/Infirmary.h"
#include "rules/city/buildings/ProductionBuilding.h"
#include "rules/city/buildings/Sculptor.h"
#include "rules/city/statues/SculptorStatue.h"
#include "rules/city/statues/StatueWorkshop.h"
#include "support/in_city.h"

namespace {
// A city with a sculptor and plenty of orbs.
class StatueTest : public InCity {
 protected:
  StatueTest() {
    Rich();
    RaiseHeadquarters(9);
    sculptor = dynamic_cast<Sculptor*>(Build("Sculptor", {-15, 0, -15}));
    for (OrbColor color : {OrbColor::GREEN, OrbColor::ORANGE, OrbColor::BLUE, OrbColor::PINK})
      for (OrbSize size : {OrbSize::SMALL, OrbSize::MEDIUM, OrbSize::BIG}) OrbManager::Add({color, size, 20});
  }
  // Waits one second longer than the task takes. Success means that a bonus has been drawn, so the
  // statue is ready but still in the workshop.
  bool Carve(OrbColor color, OrbSize size) {
    SculptorStatue* statue = Sculptor::GetStatue(color, size);
    if (!StatueWorkshop::Build(*sculptor, *statue)) return false;
    Pass(statue->statueTaskProperty->timeInSeconds + 1);
    return StatueWorkshop::GetBonus() != nullptr;
  }
  // Gives null if the order is refused, the statue does not get ready or the place is not allowed,
  // so callers assert the result before they use it.
  SculptorStatue* PutUp(OrbColor color, OrbSize size, vec3 at) {
    return Carve(color, size)
               ? dynamic_cast<SculptorStatue*>(Place(StatueWorkshop::GetSculptorStatue()->GetOriginalPrefabName(), at))
               : nullptr;
  }
  // The squares are given up while the building still stands at its old position, and taken again
  // at the new one. The refresh comes last, so that statues look for their neighbours on the
  // changed grid.
  void Move(Building& building, vec3 to) {
    GridManager::Instance->RemoveObjectFromGrid(*building.object, vec2(building.Cells()));
    building.object->SetPosition(to);
    GridManager::Instance->PlaceObjectInGrid(*building.object, vec2(building.Cells()), 0, true);
    building.SaveCurrentPosition();
    city->statues.RefreshAllStatues();
  }
  int Orbs(OrbColor color, OrbSize size) { return OrbManager::GetOrbQuantity(color, size); }
  Sculptor* sculptor = nullptr;
};

TEST_F(StatueTest, AStatueHelpsTheWorkshopBesideItForAsLongAsItStandsThere) {
  auto* mill = dynamic_cast<ProductionBuilding*>(Build("Sawmill", {9, 0, 9}));
  float alone = mill->GetProductionRatioInSeconds(0);
  SculptorStatue* statue = PutUp(OrbColor::BLUE, OrbSize::SMALL, {13, 0, 9});
  ASSERT_TRUE(statue);
  // A small statue costs five small orbs of its colour: 20 - 5 = 15.
  EXPECT_EQ(Orbs(OrbColor::BLUE, OrbSize::SMALL), 15);
  EXPECT_FALSE(StatueWorkshop::GetSculptorStatue()) << "the workshop is free again";
  float value = statue->GetBonusValue();
  EXPECT_GE(value, statue->minEffect);
  EXPECT_LT(value, statue->maxEffect);
  // The bonus raises the rate: with a value of 0.1 the mill makes 1.1 times what it made alone.
  EXPECT_NEAR(mill->GetProductionRatioInSeconds(0), alone * (1 + value), 1e-5f);
  EXPECT_EQ(CityTotals::GetCityBaseProduction(R::WOOD), mill->GetProductionRatioInHours(0)) << "the city knows it";

  // Pointers are fetched anew after the restart; the id is what finds the same statue again.
  std::string id = statue->GetId();
  Restart();
  mill = dynamic_cast<ProductionBuilding*>(city->entities.FindBuilding("Sawmill"));
  statue = dynamic_cast<SculptorStatue*>(city->entities.GetEntity(id));
  ASSERT_TRUE(statue);
  EXPECT_NEAR(mill->GetProductionRatioInSeconds(0), alone * (1 + value), 1e-5f);

  // Away from the mill the bonus has to vanish from the mill and from the city's total alike, and
  // moving back has to restore it.
  Move(*statue, {-9, 0, 15});
  EXPECT_FLOAT_EQ(mill->GetProductionRatioInSeconds(0), alone);
  EXPECT_EQ(CityTotals::GetCityBaseProduction(R::WOOD), mill->GetProductionRatioInHours(0));
  Move(*statue, {13, 0, 9});
  EXPECT_GT(mill->GetProductionRatioInSeconds(0), alone);
  statue->ClaimStatue();
  Pass(0);
  EXPECT_FLOAT_EQ(mill->GetProductionRatioInSeconds(0), alone);
  // Claiming a small statue takes it down and gives one medium orb of its colour: 20 + 1 = 21.
  EXPECT_EQ(Orbs(OrbColor::BLUE, OrbSize::MEDIUM), 21);
  EXPECT_TRUE(city->statues.GetAllStatues().empty());
  EXPECT_TRUE(game->sculptorStatuesBonuses.empty());
}

TEST_F(StatueTest, ANewStatueBeginsWhereThePlayerLooksOrNextToWhoStandsThere) {
  ASSERT_TRUE(Carve(OrbColor::BLUE, OrbSize::SMALL));
  Building& headquarters = *city->entities.FindBuilding("Headquarters");
  // The height is set to zero, so that the distance below is measured on the ground.
  const vec3 looked = CameraBehaviour::Instance->GetFloorCenteredPosition() * vec3(1, 0, 1);
  for (bool isTaken : {false, true}) {
    // The first round frees the squares of the headquarters and the statue must appear where the
    // camera looks; the second takes them again and it must appear elsewhere, still without
    // touching anything.
    GridManager::Instance->ToggleGridSlot(*headquarters.object, vec2(headquarters.Cells()), isTaken);
    city->construction.PlaceTempBuilding(*StatueWorkshop::GetSculptorStatue());
    Building& statue = *city->selection.movingState.SelectedBuilding;
    EXPECT_EQ(glm::distance(statue.object->Position(), looked) < GridManager::Instance->squareSize, !isTaken);
    EXPECT_FALSE(GridManager::Instance->CheckIntersection(*statue.object, vec2(statue.Cells())));
    // Leaves the moving state, so that the next round places its temporary statue from a fresh
    // start.
    city->selection.GoIdle();
  }
}

TEST_F(StatueTest, ACityThatSupportSendsBackKeepsItsStatuesAndTheOneInWork) {
  // Two records are taken: this one has no statue, the later one has a green statue standing and a
  // blue one in work.
  std::string before = CompactSave::Serialize(*game);
  ASSERT_TRUE(PutUp(OrbColor::GREEN, OrbSize::SMALL, {13, 0, 9}));
  float faster = game->GetGlobalAccumulatedBonus(BonusTypes::BUILD_TIME, true);
  ASSERT_GT(faster, 0);
  ASSERT_TRUE(StatueWorkshop::Build(*sculptor, *Sculptor::GetStatue(OrbColor::BLUE, OrbSize::SMALL)));
  std::string later = CompactSave::Serialize(*game);
  // The running game now differs from the later record, so the blue statue can only come back by
  // being read from it.
  StatueWorkshop::Cancel();

  ASSERT_TRUE(GameRecovery::ReadOver(*game, later));
  Restart();
  EXPECT_FLOAT_EQ(game->GetGlobalAccumulatedBonus(BonusTypes::BUILD_TIME, true), faster);
  ASSERT_TRUE(StatueWorkshop::GetSculptorStatue());
  EXPECT_EQ(StatueWorkshop::GetSculptorStatue()->orbColor, OrbColor::BLUE);
  EXPECT_FALSE(StatueWorkshop::IsStatueReady());

  ASSERT_TRUE(GameRecovery::ReadOver(*game, before));
  Restart();
  EXPECT_FALSE(StatueWorkshop::GetSculptorStatue()) << "nobody has ordered one";
}

TEST_F(StatueTest, GladiatorsHealSoonerInAHouseWithAStatueBesideIt) {
  auto* infirmary = dynamic_cast<Infirmary*>(Build("Infirmary", {9, 0, 9}));
  ASSERT_TRUE(infirmary);
  float alone = infirmary->GetTimeBonusReduction(BonusTypes::HEALING_TRAINING_TIME);
  SculptorStatue* statue = PutUp(OrbColor::PINK, OrbSize::SMALL, {13, 0, 9});
  ASSERT_TRUE(statue);
  ASSERT_EQ(statue->GetAdjacentBuildings().size(), 1u);
  // Here the bonus shortens a time, so it is taken off: a value of 0.1 leaves 0.9 of the factor.
  EXPECT_NEAR(infirmary->GetTimeBonusReduction(BonusTypes::HEALING_TRAINING_TIME),
              alone * (1 - statue->GetBonusValue()), 1e-5f);
  SculptorStatue* another = PutUp(OrbColor::PINK, OrbSize::SMALL, {9, 0, 13});
  ASSERT_TRUE(another);
  // Two statues multiply what they leave over instead of adding up: 0.1 and 0.2 give 1 - 0.9 * 0.8
  // = 0.28, not 0.3.
  float both = 1 - (1 - statue->GetBonusValue()) * (1 - another->GetBonusValue());
  EXPECT_NEAR(statue->GetBonusOf(*infirmary), both, 1e-5f) << "either tells what the house has in all";
  EXPECT_NEAR(another->GetBonusOf(*infirmary), both, 1e-5f);
}

TEST_F(StatueTest, AStatueHelpsAllYardsOfTheNameThatItPromises) {
  // Several templates can share one nameKey. The names a statue helps are collected first, then
  // each template with such a name has to be in the statue's list, or a player would see a
  // building of a promised name go without the bonus.
  for (Building* statue : CityConstruction::GetAvailableBuildings(BuildingCategories::SCULPTOR_STATUE)) {
    const auto& helped = dynamic_cast<SculptorStatue&>(*statue).compatibleBuildings;
    std::set<std::string> names;
    for (const std::string& name : helped) names.insert(CityConstruction::FindTemplate(name)->nameKey);
    for (Building* kind : CityConstruction::LoadTemplates())
      if (names.contains(kind->nameKey)) {
        EXPECT_TRUE(std::ranges::count(helped, kind->GetOriginalPrefabName())) << kind->GetOriginalPrefabName();
      }
  }
}

TEST_F(StatueTest, SomeStatuesHelpTheWholeCity) {
  // This is the template and not a building in the city, so a changed time shows that the bonus
  // works without any neighbour.
  Building* mill = CityConstruction::FindTemplate("Sawmill");
  float before = mill->GetTimeCostInSeconds(0);
  SculptorStatue* statue = PutUp(OrbColor::GREEN, OrbSize::BIG, {10, 0, 10});
  ASSERT_TRUE(statue);
  EXPECT_NEAR(mill->GetTimeCostInSeconds(0), before * (1 - statue->GetBonusValue()), 0.01f * before);
  statue->ClaimStatue();
  EXPECT_FLOAT_EQ(mill->GetTimeCostInSeconds(0), before);

  statue = PutUp(OrbColor::ORANGE, OrbSize::SMALL, {10, 0, 10});
  ASSERT_TRUE(statue);
  // An orange statue draws which fighter stat it raises. The name has to belong to an existing
  // asset, and the bonus is booked under that name alone.
  std::string stat = statue->GetStatueRandomProperty();
  EXPECT_TRUE(Assets::Exists("Fighter Stats/" + stat)) << stat;
  EXPECT_FLOAT_EQ(game->GetGlobalAccumulatedBonus(BonusTypes::FIGHTER_STATS, true, stat), statue->GetBonusValue());
}

TEST_F(StatueTest, TheWorkshopKeepsOneStatueAndNothingIsPaidTwice) {
  SculptorStatue& small = *Sculptor::GetStatue(OrbColor::PINK, OrbSize::SMALL);
  ASSERT_TRUE(StatueWorkshop::Build(*sculptor, small));
  EXPECT_FALSE(StatueWorkshop::Build(*sculptor, small)) << "it is at work";
  // The refused second order has taken nothing: 20 - 5 = 15, not 10.
  EXPECT_EQ(Orbs(OrbColor::PINK, OrbSize::SMALL), 15);
  EXPECT_FALSE(StatueWorkshop::GetBonus());
  EXPECT_FALSE(Place(small.GetOriginalPrefabName())) << "not ready yet";
  StatueWorkshop::Cancel();
  EXPECT_EQ(Orbs(OrbColor::PINK, OrbSize::SMALL), 20);

  ASSERT_TRUE(Carve(OrbColor::PINK, OrbSize::SMALL));
  // The draw is saved with the game, so a restart cannot be used to draw again.
  auto drawn = StatueWorkshop::GetBonus()->randomIndex;
  Restart();
  sculptor = dynamic_cast<Sculptor*>(city->entities.FindBuilding("Sculptor"));
  EXPECT_TRUE(StatueWorkshop::IsStatueReady());
  EXPECT_EQ(StatueWorkshop::GetBonus()->randomIndex, drawn);
  // The second claim finds an empty workshop and must add nothing: 21 medium orbs, not 22.
  StatueWorkshop::ClaimStatueWorkshop();
  StatueWorkshop::ClaimStatueWorkshop();
  EXPECT_EQ(Orbs(OrbColor::PINK, OrbSize::MEDIUM), 21);

  // The first sculptor allows one of each colour.
  ASSERT_TRUE(PutUp(OrbColor::PINK, OrbSize::SMALL, {10, 0, 10}));
  // A pink statue already stands in the city, so this one can be carved but not placed, although
  // its size differs.
  ASSERT_TRUE(Carve(OrbColor::PINK, OrbSize::MEDIUM));
  EXPECT_EQ(StatueWorkshop::WhyNotPlace(), "SCULPTOR_STATUE_COLOR_LIMIT");
}

TEST_F(StatueTest, AStatueWithoutItsBonusGivesBackItsPrice) {
  ASSERT_TRUE(PutUp(OrbColor::BLUE, OrbSize::SMALL, {10, 0, 10}));
  // The statue stays in the city but has lost its record. The next start removes it and pays back
  // its five small orbs: 15 + 5 = 20.
  game->sculptorStatuesBonuses.clear();
  Restart();
  EXPECT_TRUE(city->statues.GetAllStatues().empty());
  EXPECT_EQ(Orbs(OrbColor::BLUE, OrbSize::SMALL), 20);
}
}  // namespace
