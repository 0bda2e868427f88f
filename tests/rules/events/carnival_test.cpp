/*
 * Checks the carnival's wheel and chests against the carnival data the game ships. A game is paid
 * for with StartGame, each round is a Spin and, if won, a NextRound, and TakeBag ends it by moving
 * the bag to the pending rewards. The state of a game lies in game->spinGame, so the tests can
 * copy it, put it back or let a new SpinController find it. What the chests hold and cost depends
 * on the running event, which is why one is configured first.
 */
#include "rules/events/carnival/Carnival.h"

#include <set>

#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/files/json.h"
#include "rules/events/LiveEventManager.h"
#include "rules/events/carnival/CarnivalChest.h"
#include "rules/events/carnival/CarnivalConfigurator.h"
#include "rules/events/carnival/SpinController.h"
#include "rules/rewards/ItemReward.h"
#include "rules/rewards/ResourceReward.h"
#include "rules/rewards/RewardsManager.h"
#include "support/in_city.h"

namespace {
using Carnivals = std::vector<SerializableCarnival>;

Carnivals Shipped() {
  Carnivals carnivals;
  EXPECT_TRUE(FromJson(*Assets::ReadText("backend/title/liveEventsCarnival.json"), carnivals));
  return carnivals;
}

TEST(CarnivalConfiguratorTest, EveryShippedCarnivalIsWhole) {
  Carnivals carnivals = Shipped();
  EXPECT_FALSE(carnivals.empty());
  for (SerializableCarnival& carnival : carnivals) {
    std::string error;
    EXPECT_TRUE(CarnivalConfigurator::Configure(carnival, error)) << carnival.id << ": " << error;
  }
}

// Each broken setting adds its own sentence, so Configure must go on after the first error. The
// text is compared to the letter, spaces included, and no wheel may be left set.
TEST(CarnivalConfiguratorTest, ADamagedCarnivalTellsAllThatIsWrongInOrder) {
  SerializableCarnival carnival = Shipped().front();
  carnival.m_smallChestOpenCost.clear();
  carnival.m_spinConfiguratorPath = "Carnival/None";
  carnival.m_themeCityPrefabPath = "";
  std::string error;
  Log::Silence silence;
  EXPECT_FALSE(CarnivalConfigurator::Configure(carnival, error));
  EXPECT_EQ(error,
            " The small chest Cost to Open are wrong The Spin Configurator can't loadThe City Prefab can't load");
  EXPECT_FALSE(carnival.SpinConfiguratorSO);
}

// A player with tickets at the first shipped carnival, which is on for another day.
class CarnivalTest : public InCity {
 protected:
  CarnivalTest() {
    auto event = std::make_shared<SerializableLiveEvent>();
    event->m_carnival = record;
    event->SetDates(now, now, now.AddDays(1));
    world.Create("Events").Add<LiveEventManager>().ConfigureEvent(event);
    Give(record->m_carnivalSpinCost.type, 100);
    EXPECT_TRUE(wheel.Init());
  }

  // The next spin comes to a prize, or to a dead slice.
  void SpinTo(bool dead) {
    // Tries seed after seed and puts the state back after each wrong outcome, so only the wanted
    // spin remains. The round must hold a slice of that kind, or the search never ends, and it
    // must be ready to spin, because the result of Spin is used unchecked.
    for (uint32_t seed = 1;; ++seed) {
      auto before = std::make_shared<SpinGameData>(*game->spinGame);
      SeededDraws draws(seed);
      if (wheel.Spin()->prize->isDead == dead) return;
      game->spinGame = before;
    }
  }
  int Tickets() const { return Held(record->m_carnivalSpinCost.type); }
  // The game is left, or killed, and the next one finds what was saved.
  void ComeBack() { EXPECT_TRUE((wheel = SpinController()).Init()); }

  std::shared_ptr<SerializableCarnival> record = std::make_shared<SerializableCarnival>(Shipped().front());
  SpinController wheel;
};

TEST_F(CarnivalTest, ATicketsPriceBuysAllRoundsAndTheBagGoesHomeOnce) {
  int price = record->m_carnivalSpinCost.quantity, rounds = int(record->SpinConfiguratorSO->rounds.size());
  ASSERT_TRUE(wheel.StartGame());
  EXPECT_EQ(Tickets(), 100 - price);
  EXPECT_FALSE(wheel.StartGame()) << "one game at a time";
  for (int round = 0; round < rounds; ++round) {
    EXPECT_EQ(wheel.GetRound(), round);
    SpinTo(false);
    EXPECT_EQ(wheel.Spin(), nullptr) << "a round is spun once";
    wheel.NextRound();
  }
  EXPECT_TRUE(wheel.IsFinalRound());
  EXPECT_EQ(Tickets(), 100 - price);
  int won = wheel.GetBag()->GetTotalNumberOfRewards(false);
  EXPECT_GT(won, 0);
  auto bag = wheel.TakeBag();
  ASSERT_TRUE(bag);
  EXPECT_EQ(RewardsManager::CountPendingRewards(), 1);
  EXPECT_FALSE(wheel.TakeBag());
  EXPECT_FALSE(wheel.HasGame());
}

TEST_F(CarnivalTest, ADeadSliceEmptiesTheBagUnlessThePlayerBuysHimselfBackIn) {
  Give(R::HARD_COIN, 1000);
  ASSERT_TRUE(wheel.StartGame());
  // One round is won first, so that there is a bag to lose.
  SpinTo(false);
  wheel.NextRound();
  int spent = 0;
  // The price climbs to 100 and stays there: five returns cost 355 and leave 645 of the 1000.
  for (int cost : {30, 50, 75, 100, 100}) {
    SpinTo(true);
    EXPECT_EQ(wheel.Spin(), nullptr);
    EXPECT_EQ(wheel.GetRetryCost(), cost);
    // Buying back in keeps the bag and lets the wheel be spun again.
    EXPECT_TRUE(wheel.AddRetry());
    spent += cost;
    EXPECT_EQ(Held(R::HARD_COIN), 1000 - spent);
    EXPECT_TRUE(wheel.GetBag()->HasRewards());
  }
  EXPECT_FALSE(wheel.AddRetry()) << "nothing is sold to whoever is in the game";
  SpinTo(true);
  EXPECT_FALSE(wheel.TakeBag());
  EXPECT_EQ(RewardsManager::CountPendingRewards(), 0);
}

TEST_F(CarnivalTest, TheWheelIsCoveredUntilItIsPaid) {
  EXPECT_TRUE(wheel.GetSpinPieces().empty());
  EXPECT_FALSE(wheel.Spin());
  ASSERT_TRUE(wheel.StartGame());
  EXPECT_FALSE(wheel.GetSpinPieces().empty());
  wheel.GoBackSpin();
  EXPECT_TRUE(wheel.GetSpinPieces().empty());
  EXPECT_FALSE(wheel.Spin());
}

TEST_F(CarnivalTest, EachPrizeLiesInTheBagByItselfTheLatestFirst) {
  ASSERT_TRUE(wheel.StartGame());
  std::vector<std::string> won;
  for (int round = 0; round < 4; ++round) {
    SpinTo(false);
    // The prize just won is at the end of the bag, while GetPrizes lists the newest first, so each
    // one is put in front.
    won.insert(won.begin(), RewardsRegistry::LoadRegistry(game->spinGame->bag.back()).ToString());
    wheel.NextRound();
  }
  RewardsRegistry::Lines prizes = wheel.GetPrizes();
  ASSERT_EQ(prizes.size(), won.size());
  for (size_t i = 0; i < won.size(); ++i) EXPECT_NE(won[i].find(prizes[i]->ToString()), std::string::npos) << won[i];
}

TEST_F(CarnivalTest, TheGameGoesOnWhereItWasLeft) {
  ASSERT_TRUE(wheel.StartGame());
  // Writes the wheel as one text, slice by slice, so that a changed order shows as well as a
  // changed prize.
  auto namesOf = [&] {
    std::string names;
    for (const SpinPiece& piece : wheel.GetSpinPieces())
      names += piece.rewardCollection ? piece.rewardCollection->ToString() : "dead";
    return names;
  };
  std::string first = namesOf();
  ComeBack();
  EXPECT_EQ(namesOf(), first) << "the wheel is the one that was seen";
  SpinTo(false);
  std::string won = wheel.GetBag()->ToString();
  ComeBack();
  EXPECT_TRUE(wheel.IsRoundWon());
  EXPECT_EQ(wheel.GetBag()->ToString(), won);
  wheel.NextRound();
  SpinTo(true);
  ComeBack();
  EXPECT_TRUE(wheel.IsDead()) << "leaving is no way around the skull";
}

TEST_F(CarnivalTest, WhatWasWonWaitsWhenTheCarnivalEndsMeanwhile) {
  ASSERT_TRUE(wheel.StartGame());
  SpinTo(false);
  // While the carnival is still on, this must leave the game alone.
  SpinController::EndForgottenGame();
  EXPECT_TRUE(wheel.HasGame());
  // Two days in seconds, past the single day the event lasts. The bag then goes to the pending
  // rewards, and Init finds no carnival to open.
  Pass(2 * 86400);
  SpinController::EndForgottenGame();
  EXPECT_FALSE(wheel.HasGame());
  EXPECT_EQ(RewardsManager::CountPendingRewards(), 1);
  EXPECT_FALSE(wheel.Init());
}

TEST_F(CarnivalTest, WhoHasPaidAndNotSpunYetPlaysAtTheNextOne) {
  ASSERT_TRUE(wheel.StartGame());
  Pass(2 * 86400);
  // With nothing spun there is no prize to send home, so the paid game stays and goes on at the
  // next carnival.
  SpinController::EndForgottenGame();
  auto next = std::make_shared<SerializableLiveEvent>();
  next->m_carnival = std::make_shared<SerializableCarnival>(Shipped().back());
  next->SetDates(now, now, now.AddDays(1));
  LiveEventManager::Instance->ConfigureEvent(next);
  ComeBack();
  ASSERT_TRUE(wheel.HasGame());
  SpinTo(false);
  EXPECT_TRUE(wheel.GetBag()->HasRewards());
}

TEST_F(CarnivalTest, TheWheelStopsOnWhatWasDrawnAndAsOftenAsItIsWide) {
  ASSERT_TRUE(wheel.StartGame());
  const auto& pieces = wheel.GetSpinPieces();
  // The slices run from 360 degrees down to 0, so each begins at its higher angle.
  EXPECT_EQ(pieces.front().initRadialPos, 360);
  EXPECT_EQ(pieces.back().finalRadialPos, 0);
  // Every spin starts from this copy; otherwise the second would find the round already spun.
  auto before = *game->spinGame;
  std::vector<int> stops(pieces.size());
  constexpr int SPINS = 4000;
  for (int i = 0; i < SPINS; ++i) {
    const SpinPiece* piece = wheel.Spin();
    int angle = wheel.GetAngleIn(*piece);
    EXPECT_GT(angle, piece->finalRadialPos);
    EXPECT_LT(angle, piece->initRadialPos);
    // The index is the distance from the first slice, so Spin must return a pointer into this same
    // list.
    ++stops[size_t(piece - pieces.data())];
    *game->spinGame = before;
  }
  // With 4000 spins the standard deviation of a share is at most 0.5 / sqrt(4000), about 0.008, so
  // 0.035 leaves more than four of them on either side.
  for (size_t i = 0; i < pieces.size(); ++i)
    EXPECT_NEAR(float(stops[i]) / SPINS, pieces[i].realPieceWeight, 0.035f) << i;
}

TEST_F(CarnivalTest, ChestsOpenWithKeys) {
  CarnivalChest chest(CarnivalChestType::REGULAR);
  QevResourcesCollection price = chest.GetPrice();
  EXPECT_FALSE(chest.Open());
  EXPECT_EQ(RewardsManager::CountPendingRewards(), 0);
  Give(price.type, price.quantity);
  EXPECT_TRUE(chest.Open()->HasRewards());
  EXPECT_EQ(Held(price.type), 0);
  EXPECT_EQ(RewardsManager::CountPendingRewards(), 1) << "it waits until it is claimed";
  Give(price.type, 100);
  // Once the carnival is over a refusal must take no keys: all 100 are still there.
  Pass(2 * 86400);
  EXPECT_FALSE(chest.Open()) << "the merchant has left";
  EXPECT_EQ(Held(price.type), 100);
}

TEST_F(CarnivalTest, WeaponsComeFromTheRanksAroundTheGladiators) {
  // Levels 5 and 6 lie on the two sides of a change, from "1" to "1-2". A lone number means that
  // the lowest and the highest rank are the same.
  for (auto [level, ranks] :
       std::map<int, std::string>{{0, "1"}, {5, "1"}, {6, "1-2"}, {11, "1-2"}, {14, "2"}, {23, "2-3"}, {50, "5"}})
    EXPECT_EQ(CarnivalChest::GetRankText(level), ranks) << level;
}

TEST_F(CarnivalTest, EqualSlicesChangePlacesWheneverTheyAreCompared) {
  SpinPrize a{.realWeight = 1}, b{.realWeight = 1}, c{.realWeight = 2};
  SpinPiece first{&a}, second{&b}, third{&c};
  std::vector<const SpinPiece*> pieces{&first, &second, &third};
  // The heavier third comes first. Of the two with equal weight the later comes before the
  // earlier, so ties are turned round instead of keeping their order.
  EXPECT_EQ(SpinController::OrderPrizesListByWeight(pieces), (std::vector<const SpinPiece*>{&third, &second, &first}));
}

TEST_F(InCity, EachCarnivalGivesItsOwnWeaponsAndKeys) {
  std::vector<SerializableLiveEvent> events;
  ASSERT_TRUE(FromJson(*Assets::ReadText("backend/title/liveEvents2.json"), events));
  world.Create("Events").Add<LiveEventManager>();
  for (const SerializableLiveEvent& listed : events) {
    SCOPED_TRACE(listed.id);
    auto event = std::make_shared<SerializableLiveEvent>(listed);
    // The conditions are dropped so that none of them keeps the event from this player.
    event->m_privatePreRequeriemtns.clear();
    for (const SerializableCarnival& carnival : Shipped())
      if (carnival.id == event->m_rouletteId) event->m_carnival = std::make_shared<SerializableCarnival>(carnival);
    ASSERT_TRUE(event->m_carnival);
    event->SetDates(now, now, now.AddDays(1));
    LiveEventManager::Instance->ConfigureEvent(event);
    // The chest is given only its type and takes the rest from the running event, so the event has
    // to be configured before this.
    ChestRewardGenerator::Recipe golden = CarnivalChest(CarnivalChestType::SPECIAL).GetContent();
    std::set<std::string> names, shown;
    for (int draw = 0; draw < 30; ++draw) {
      auto found = ChestRewardGenerator::GenerateReward(golden, 20, "", false, false);
      for (auto& line : found->GetAllRewards()) {
        names.insert(line->kind->GetLocalizedName());
        EXPECT_FALSE(dynamic_cast<const ConsumableReward*>(line->kind)) << "the merchant shows swords";
      }
    }
    for (const std::string& path : event->m_carnival->m_themeWeaponsPaths)
      shown.insert(EquipableReward(path).GetLocalizedName());
    // All the theme's paths must lead to one and the same name, which is then looked for among the
    // thirty draws.
    ASSERT_EQ(shown.size(), 1u);
    EXPECT_TRUE(names.contains(*shown.begin())) << *shown.begin();
    for (int level = 0; level < 50; ++level) {
      RewardsRegistry drawn;
      ChestRewardGenerator::RegisterLootRewards("LootTables/Carnival Weapons", 1, level, Rarity::R4, drawn, false);
      auto weapons = drawn.GetRegisteredRewardIfExist<EquipableReward>();
      ASSERT_EQ(weapons.size(), 1u) << level;
      // minimumRankForEquip counts from 0 and the text from 1, so a stored 1 is rank 2.
      int rank = weapons[0].first->itemPrefab->equipmentInfo.minimumRankForEquip + 1;
      std::string told = CarnivalChest::GetRankText(level);
      // The first and last characters are the bounds: "2-3" gives 2 and 3, "2" gives 2 twice. This
      // works for ranks of one digit.
      EXPECT_TRUE(told.front() - '0' <= rank && rank <= told.back() - '0') << level << ": " << rank << ", not " << told;
    }
    for (CarnivalChestType type : {CarnivalChestType::REGULAR, CarnivalChestType::SPECIAL}) {
      ChestRewardGenerator::Recipe recipe;
      // The keys on the wheel must be of the kind that the chest of the same type takes as its
      // price.
      recipe.ramdomContent = {
          {1, type == CarnivalChestType::REGULAR ? "LootTables/Spin/Keys" : "LootTables/Spin/Special Keys"}};
      auto drawn = ChestRewardGenerator::GenerateReward(recipe, 20, "", false, false)->GetAllRewardsInOrder();
      ASSERT_EQ(drawn.size(), 1u);
      auto* key = dynamic_cast<const ResourceReward*>(drawn[0]->kind);
      EXPECT_TRUE(key && key->resourceType == CarnivalChest(type).GetPrice().type) << drawn[0]->kind->name;
    }
  }
}
}  // namespace
