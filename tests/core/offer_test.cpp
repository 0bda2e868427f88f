/*
 * Checks that an offer is carried out whole or not at all, against a resource manager and a save
 * manager in a world of their own. Take pays the cost, adds the gain, calls back and plays a
 * sound, or it returns false and does none of this. Saves asked for in the middle are put off
 * until the world's next frame, so what is written holds both the payment and the change.
 */
#include "core/trade/Offer.h"

#include <gtest/gtest.h>

#include "core/sound/SoundManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveGameManager.h"
#include "data/storage/SavedGame.h"
#include "engine/files/files.h"
#include "engine/world/world.h"

namespace {
class OfferTest : public testing::Test {
 protected:
  using R = ResourceTypes;
  // Both resources hold at most 100, so from 50 a gain of 50 just fits and one of 51 does not.
  OfferTest() {
    Files::SetDataFolder(Files::DataFolder() + "/offers");
    CurrentGame::gameData = game;
    CurrentGame::userSaveGame = std::make_shared<UserLocalData>();
    CurrentGame::userSaveGame->user = std::make_shared<UserInfo>();
    resources.Initialize(game);
    resources.OverwriteCapacities(
        std::make_shared<ResourcesManager::Amounts>(ResourcesManager::Amounts{{"GOLD", 100}, {"WOOD", 100}}));
  }
  ~OfferTest() override {
    CurrentGame::gameData = nullptr;
    CurrentGame::userSaveGame = nullptr;
    Files::SetDataFolder(folder);
  }
  std::string folder = Files::DataFolder();
  World world;
  std::shared_ptr<GameData> game = std::make_shared<GameData>();
  QevResourcesManager& resources = world.Create("Resources").Add<QevResourcesManager>();
  SaveGameManager& saves = world.Create("Saves").Add<SaveGameManager>();
};

TEST_F(OfferTest, HappensWholeOrNotAtAll) {
  struct Case {
    const char* name;
    Offer offer;
    bool taken;
    int gold, wood;  // afterwards, of 50 each
    std::string heard = "";
  };
  // Costs are added up per resource: GOLD 30 twice is 60 and more than 50, though one of them
  // alone could be paid. Spending exactly what is there is allowed, as the exchange shows with
  // WOOD 50 - 50 = 0.
  for (const Case& c : {
           Case{"a purchase", {.cost = {{R::GOLD, 30}}}, true, 20, 50, "sounds/pay"},
           Case{"a sale", {.gain = {{R::GOLD, 50}}}, true, 100, 50, "sounds/coins"},
           Case{"an exchange", {.cost = {{R::WOOD, 50}}, .gain = {{R::GOLD, 10}}}, true, 60, 0, "sounds/pay"},
           Case{"one price of two is too high", {.cost = {{R::GOLD, 30}, {R::WOOD, 51}}}, false, 50, 50},
           Case{"one resource stands twice", {.cost = {{R::GOLD, 30}, {R::GOLD, 30}}}, false, 50, 50},
           Case{"no room for what a sale brings", {.gain = {{R::GOLD, 51}}}, false, 50, 50},
           Case{"refused", {.cost = {{R::GOLD, 30}}, .refusal = {"NO_LONGER_AVAILABLE"}}, false, 50, 50},
       }) {
    SCOPED_TRACE(c.name);
    resources.SetResource(R::GOLD, 50);
    resources.SetResource(R::WOOD, 50);
    bool changed = false;
    EXPECT_EQ(c.offer.CanBeTaken(), c.taken);
    // Sounds of the case before must go, since heard joins the clips of all sources and a leftover
    // would be counted again.
    SoundManager::Instance()->ClearGeneralAudioSources();
    EXPECT_EQ(c.offer.Take("Test", [&] { changed = true; }), c.taken);
    std::string heard;
    for (const Ref<AudioSource>& source : AudioSource::All()) heard += source->clip.Path();
    EXPECT_EQ(heard, c.heard);
    EXPECT_EQ(changed, c.taken);
    EXPECT_EQ(resources.GetResource(R::GOLD), c.gold);
    EXPECT_EQ(resources.GetResource(R::WOOD), c.wood);
  }
}

// Whoever hears of the payment or of the change may ask for a save at once: it must not hold half of the deed.
TEST_F(OfferTest, IsNeverSavedHalfDone) {
  resources.SetResource(R::GOLD, 50);
  Scope scope;
  resources.OnResourcesModified.Add(&scope, [&](R, int, int, Object*) { saves.SaveGame(); });
  int writes = 0;
  SaveGameManager::OnPrepareGameData.Add(&scope, [&](GameData& written) {
    ++writes;
    EXPECT_EQ(written.resources["GOLD"], 20);
    EXPECT_EQ(written.numOfPayments, 1);
  });
  Offer{.cost = {{R::GOLD, 30}}}.Take("Test", [&] {
    // Asked for before numOfPayments is set: written at once, the save would hold 0 payments and
    // fail the check above.
    saves.SaveGameAndUpload(false, "at once");
    game->numOfPayments = 1;
  });
  EXPECT_EQ(writes, 0);
  world.Frame(STAGE_STEP);
  EXPECT_GE(writes, 1) << "it is saved without anybody asking for it";
}
}  // namespace
