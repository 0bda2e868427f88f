/*
 * Checks what the city's windows tell about buildings: the catalogue of constructions, the facts
 * and the upgrade offer, the notes and price of the selected building and the buttons over it. The
 * tests bring the city to a state with the fixture's helpers, ask, change something and ask again,
 * since offers and actions are values taken at the time of asking and don't follow the city. A
 * placed building is taken through its work by letting its time pass and then calling Finish.
 */
#include "rules/gladiators/classes/FighterTypeUnlockSO.h"
#include "support/in_city.h"
#include "windows/city/BuildingActions.h"
#include "windows/city/BuildingFacts.h"
#include "windows/city/ConstructionOffers.h"
#include "windows/city/QevBuildingSelectedWindow.h"

namespace {
using State = ConstructionOffer::State;

// The result points into the given vector and is good only as long as that lives unchanged;
// nullptr means that nothing of that name is on offer.
const ConstructionOffer* Find(const std::vector<ConstructionOffer>& offers, const std::string& name) {
  for (auto& offer : offers)
    if (offer.kind->GetOriginalPrefabName() == name) return &offer;
  return nullptr;
}

TEST_F(InCity, TheCatalogueSaysWhatCanBeBuiltAndWhatIsInTheWay) {
  Rich();
  auto offers = OfferConstructions(BuildingCategories::RESOURCES);
  const ConstructionOffer* mill = Find(offers, "Sawmill");
  ASSERT_TRUE(mill);
  EXPECT_EQ(mill->state, State::Buildable);
  EXPECT_TRUE(mill->isNew);
  EXPECT_FALSE(mill->costs.empty());
  const ConstructionOffer* quarry = Find(offers, "Quarry");
  ASSERT_TRUE(quarry);
  EXPECT_EQ(quarry->state, State::Locked);
  EXPECT_GT(quarry->neededHq, 1);
  // Both pointers lie in the same vector, so the lower address is the earlier offer. They are
  // stale once offers is filled anew below.
  EXPECT_LT(mill, quarry) << "what can be built comes first";

  Build("Sawmill");
  offers = OfferConstructions(BuildingCategories::RESOURCES);
  EXPECT_EQ(Find(offers, "Sawmill")->have, 1);
  EXPECT_EQ(Find(offers, "Sawmill")->state, State::Locked);
  EXPECT_FALSE(Find(OfferConstructions(BuildingCategories::GENERAL), "Headquarters")) << "there is one";
}

TEST_F(InCity, ABoughtClassBringsItsYardAtOnceAndForOnce) {
  auto offers = [](const char* name) { return Find(OfferConstructions(BuildingCategories::GLADIATORS), name); };
  Rich();
  EXPECT_FALSE(offers("TrainingDualFree"));
  FighterTypeUnlockSO::Get().UnlockByInApp(UnlockGroup::DW_FEMALE);
  EXPECT_TRUE(offers("TrainingDualFree"));
  EXPECT_FALSE(offers("TrainingDual")) << "the present stands in for it";
  // Placing the free yard uses up the present, so the ordinary one comes back into the catalogue.
  Place("TrainingDualFree");
  EXPECT_FALSE(offers("TrainingDualFree"));
  EXPECT_TRUE(offers("TrainingDual"));
}

TEST_F(InCity, ABuildingTellsWhatItGivesAndWhatItsNextLevelAsksFor) {
  Rich();
  Building* mill = Build("Sawmill");
  auto facts = FactsOf(*mill);
  ASSERT_EQ(facts.size(), 3u);
  EXPECT_EQ(facts[0].messageKey, "MAX_CAPACITY");
  EXPECT_EQ(facts[1].messageKey, "RESOURCES_PER_HOUR");
  EXPECT_EQ(facts[1].next.front(), '+');
  EXPECT_EQ(facts[2].messageKey, "XP_POINTS");
  // The new mill can't grow under the first headquarters; the same offer asked for at level 3 is
  // allowed.
  UpgradeOffer offer = OfferUpgrade(*mill);
  EXPECT_FALSE(offer.allowed);
  EXPECT_TRUE(offer.refusal) << "a higher headquarters";
  RaiseHeadquarters(3);
  offer = OfferUpgrade(*mill);
  EXPECT_TRUE(offer.allowed);
  EXPECT_GT(offer.seconds, 0);
  EXPECT_FALSE(offer.cost.empty());
  EXPECT_GT(offer.reachedNext, offer.reached);
}

TEST_F(InCity, BuildersWhoAreDoneWhileAPriceIsReadCostNothingMore) {
  QevWindow::Reset();
  Rich();
  Building* mill = Build("Sawmill");
  RaiseHeadquarters(3);
  Building* market = Place("Marketplace", {-9, 0, 9});
  auto& window = QevWindow::Of<QevBuildingSelectedWindow>();
  auto price = [&] { return window.object->Find("hardButton")->Get<QevBuyHardButton>()->TotalHardCost(); };
  window.Open(*mill);
  // The market is still being built, so this price includes getting its builders free as well as
  // the mill's upgrade.
  int withBuilders = price();
  auto& notes = *window.object->Find("notes")->Get<Text>();
  EXPECT_EQ(notes.text.Get(), "<color=cream>Also finishes: " + market->GetLocalizedName() + "</color>");
  Pass(market->GetTimeCostInSeconds(0) + 1);
  EXPECT_LT(price(), withBuilders);
  int alone = price();
  // Unlike the price, the note is only expected to have gone after a good second of frames.
  for (float seconds = 0; seconds < 1.1f; seconds += STAGE_STEP) world.Frame(STAGE_STEP);
  EXPECT_EQ(notes.text.Get(), "");
  window.Open(*mill);
  EXPECT_EQ(price(), alone);
}

TEST_F(InCity, APriceTellsWhatIsMissingOrWhichStoreIsTooSmallForIt) {
  Rich();
  Building *mill = Build("Sawmill"), *hall = Place("ClanBuilding", {-9, 0, 9});
  Pass(hall->GetTimeCostInSeconds(0) + 1);
  Finish(*hall);
  RaiseHeadquarters(7);
  for (R type : {R::GOLD, R::WOOD, R::STONE, R::IRON}) Give(type, 100);
  // With 100 gold in stock the next level of the mill costs 260, so 160 are missing.
  EXPECT_EQ(NotesOn(*mill), std::vector<std::string>{"<icon=gold> 160 missing"});
  EXPECT_EQ(NotesOn(*hall), std::vector<std::string>{"<icon=wood> Too little room: Wood"});
}

TEST_F(InCity, WhoCantCollectReadsWhatTheBuildersThrowAway) {
  Rich();
  Building* mill = Build("Sawmill");
  RaiseHeadquarters(3);
  Pass(3600);
  EXPECT_EQ(NotesOn(*mill), std::vector<std::string>{"100 not yet collected will be lost"});
  Give(R::GOLD, 0);  // amethysts pay for what is missing
  // Now two things are told: the missing gold first, the loss last.
  ASSERT_EQ(NotesOn(*mill).size(), 2u);
  EXPECT_EQ(NotesOn(*mill).back(), "100 not yet collected will be lost");
  Give(R::WOOD, 0);  // there is room: a tap collects it
  EXPECT_EQ(NotesOn(*mill).size(), 1u);
}

TEST_F(InCity, TheBarOverABuildingFollowsItsWork) {
  Rich();
  Building* mill = Place("Sawmill");
  BuildingActions actions = ActionsOf(*mill);
  EXPECT_EQ(actions.upgrades.size(), 1u);
  EXPECT_TRUE(actions.cancel);
  EXPECT_FALSE(actions.upgrade || actions.info);
  Pass(mill->GetTimeCostInSeconds(0) + 1);
  Finish(*mill);
  actions = ActionsOf(*mill);
  EXPECT_TRUE(actions.upgrade);
  EXPECT_FALSE(actions.cancel || actions.info);
  EXPECT_EQ(actions.level, "Level 1");
  // A level equal to the number of levels means there is no next one, so info takes the place of
  // upgrade.
  mill->BuildingData->level = int(mill->GetBuildTaskProperty()->levels.size());
  actions = ActionsOf(*mill);
  EXPECT_TRUE(actions.info) << "it grows no more";
  EXPECT_FALSE(actions.upgrade);
}

TEST_F(InCity, TheNextHeadquartersIsWorthIt) {
  auto unlocked = UnlockedByNextHeadquarters(*city->entities.FindBuilding(UniqueBuildingTypes::HQ));
  ASSERT_FALSE(unlocked.empty());
  for (auto& kind : unlocked) EXPECT_GT(kind.more, 0);
}
}  // namespace
