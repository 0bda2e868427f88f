/*
 * Lets the staff play a player's city on their own device and follows it until the city is given
 * back or left as it was. Going there loads another scene, and ending it closes the program, so
 * the tests start the game again and check that home is as it should be. The player is locked out
 * meanwhile, and a stored key at home remembers who waits. Crashes, lost connections and a player
 * let in too early are the cases in which that round trip could lose a city or leave somebody
 * waiting.
 */
#include "data/player/DeveloperMode.h"
#include "devtools/staff/OnlineInitForMaintenanceState.h"
#include "devtools/staff/PlayedElsewhere.h"
#include "devtools/staff/staff_fixture.h"
#include "engine/files/database.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "engine/world/scenes.h"

namespace {
// Adds the steps of the round trip to the staff fixture: arriving in the player's game, going on
// into his city, and starting again at home. The home scene is static and outlives a single game,
// so the destructor empties it; otherwise the next test could start with it.
class PlayedElsewhereTest : public StaffTest {
 protected:
  ~PlayedElsewhereTest() override { DeveloperMode::HomeScene().clear(); }
  bool ReachesHisGame() {
    // The three waits follow the order of arrival: maintenance begins, the developer scene is
    // active with its start-up finished, and its window is open. Closing that window any earlier
    // would miss it.
    return PassUntil([] { return QevOnlineManager::performingMaintenance; }) &&
           PassUntil([] { return Scenes::Active() == "DeveloperScene" && !CurrentGame::isStartingUp; }) &&
           PassUntil([] { return QevWindow::Of<DeveloperWindow>().IsOpened(); });
  }
  bool ReachesHisCity() {
    if (!ReachesHisGame()) return false;
    QevWindow::Of<DeveloperWindow>().Close(true);
    return ReachesCity();
  }
  // The program has ended, and is started again.
  bool ComesHome() {
    // Ending the maintenance closes the program by itself, so this waits for that instead of
    // closing it. Coming home counts only if the new start reaches the city, is no longer
    // elsewhere and has no waiting player on record.
    if (!PassUntil([&] { return game->IsClosed(); })) return false;
    game->Pause(true);
    DeveloperMode::HomeScene().clear();
    return ComesToCity() && !PlayedElsewhere::IsElsewhere() && !Preferences::Has(StaffDesk::LOCKED_KEY);
  }
};

TEST_F(PlayedElsewhereTest, PlaysTheCityOfAPlayerWhoGetsItBackWhole) {
  ASSERT_TRUE(BothAreThere());
  int coins = HardCoins();
  std::string home = Files::DataFolder(), player = CurrentGame::UserId();
  auto plays = [&] {
    if (!OpensFile()) return false;
    // Deleted after the file is opened, so that the value found at the end of the test must have
    // been written on the way there or back.
    Preferences::Delete(StaffDesk::LAST_USER_KEY);
    PressIn("City of", "Play");
    return ReachesHisCity();
  };
  auto comesHome = [&] {
    if (!ComesHome()) return false;
    // The new start has no staff signed in, and the next round needs the player's file.
    StaffDesk::Get().SignIn("a long key");
    return PassUntil([] { return StaffDesk::Get().IsSignedIn(); });
  };
  auto does = [&](const char* button) {
    Cheats::Do("Menu", {"Staff"});
    Pass(0.5);
    PressIn("You play the city", button);
  };
  ASSERT_TRUE(plays());
  EXPECT_EQ(CurrentGame::UserId(), player);
  EXPECT_FALSE(Services::Get().backend.IsSignedIn()) << "nothing that is done here reaches the server by itself";
  // Saved only on this side and never given back, so these 100 must be missing once he is home
  // again.
  Cheats::Do("Give", {"HardCoins", "100"});
  SaveGameManager::Instance->SaveGame(true);
  Pass(3);

  // The new start runs in the same process, so static state that a real restart would lose has to
  // be emptied by hand.
  DeveloperMode::HomeScene().clear();
  Start();  // killed there, the game goes on at home, whose player is this very one
  Pass(5);
  EXPECT_EQ(Files::DataFolder(), home);
  EXPECT_FALSE(QevOnlineManager::performingMaintenance);
  EXPECT_FALSE(IsInCity()) << "he waits";
  // The killed game could not release the player, so he still waits at home until the staff lets
  // him in by hand.
  StaffDesk::Get().SignIn("a long key");
  ASSERT_TRUE(PassUntil([] { return StaffDesk::Get().IsSignedIn(); }));
  Cheats::Do("Menu", {"Staff"});
  Pass(0.5);
  PressIn("He still waits", "Let him in");
  ASSERT_TRUE(PassUntil([] { return !Has("He still waits for the staff"); }));
  QevWindow::Of<DeveloperWindow>().Close(true);
  game->Sleep(60);
  ASSERT_TRUE(PassUntil(IsInCity));
  EXPECT_EQ(HardCoins(), coins);

  ASSERT_TRUE(plays());
  Cheats::Do("Give", {"HardCoins", "100"});
  does("Leave it as it was");
  ASSERT_TRUE(comesHome());
  EXPECT_EQ(HardCoins(), coins);

  ASSERT_TRUE(plays());
  Cheats::Do("Give", {"HardCoins", "30"});
  // Without a connection the city cannot be given back, so the maintenance has to go on with the
  // 30 coins still in it. The same button then works once the network is up.
  game->Outside().network.SetUp(false);
  does("Give it back");
  Pass(2);
  EXPECT_TRUE(QevOnlineManager::performingMaintenance) << "nothing is lost without a connection";
  game->Outside().network.SetUp(true);
  does("Give it back");
  ASSERT_TRUE(comesHome());
  EXPECT_EQ(HardCoins(), coins + 30);

  auto losesAnswer = [&] {
    Cheats::Do("Menu", {"Staff"});
    Pass(0.5);
    // The row is fetched first and its button pressed directly, so that the network goes down
    // right after the press, before an answer can be taken in. Returns whether the maintenance
    // still goes on afterwards.
    auto row = Row("You play the city");
    row.buttons[0].press();
    game->Outside().network.SetUp(false);
    Pass(10);  // longer than the game asks again by itself
    game->Outside().network.SetUp(true);
    return QevOnlineManager::performingMaintenance;
  };
  ASSERT_TRUE(plays());
  Cheats::Do("Give", {"HardCoins", "40"});
  ASSERT_TRUE(losesAnswer());
  Cheats::Do("Give", {"HardCoins", "2"});  // whoever goes on meanwhile loses nothing of it
  does("Give it back");
  ASSERT_TRUE(comesHome());
  // The 30 of the round before, the 40 whose answer was lost and the 2 given afterwards make 72.
  // Sending again must neither drop the 2 nor count the 40 twice.
  EXPECT_EQ(HardCoins(), coins + 72);

  ASSERT_TRUE(plays());
  Cheats::Do("Give", {"HardCoins", "500"});
  ASSERT_TRUE(losesAnswer());
  // The 500 may have reached the server before the connection broke. Leaving the city as it was
  // must still end at 72 more than at first, so it has to undo that sending too.
  does("Leave it as it was");
  ASSERT_TRUE(comesHome());
  EXPECT_EQ(HardCoins(), coins + 72);
  EXPECT_EQ(Preferences::GetText(StaffDesk::LAST_USER_KEY), player);
}

TEST_F(PlayedElsewhereTest, WhoeverIsOnHisWayToACityBeginsNoOther) {
  ASSERT_TRUE(BothAreThere());
  std::string player = CurrentGame::UserId();
  PlayedElsewhere::DoMaintenance(player, false);
  EXPECT_THROW(PlayedElsewhere::DoMaintenance(player, false), Cheats::Fault) << "the server is asked";
  ASSERT_TRUE(PassUntil([] { return OnlineInitForMaintenanceState::initSuccess; }));
  // The server has agreed, but the scene has not changed yet. In this gap a second city or a
  // preview must still be refused, and the refusals must not disturb the first journey, which
  // arrives in the end.
  ASSERT_TRUE(IsInCity());
  EXPECT_THROW(PlayedElsewhere::DoMaintenance(player, false), Cheats::Fault) << "his own game is saved";
  EXPECT_THROW(PlayedElsewhere::PlayPreview(), Cheats::Fault);
  EXPECT_TRUE(ReachesHisGame());
}

TEST_F(PlayedElsewhereTest, WhoseCityCannotBeTakenKeepsNobodyWaiting) {
  ASSERT_TRUE(BothAreThere());
  // Waits for the failure and returns its message, so that each cause can be told apart: first an
  // id nobody has, then a missing connection.
  auto fails = [&](const std::string& id) {
    PlayedElsewhere::DoMaintenance(id, true);
    PassUntil([] { return OnlineInitForMaintenanceState::initFailed; });
    return OnlineInitForMaintenanceState::initFailedMessage;
  };
  EXPECT_EQ(fails("nobody"), "Error retrieving user name: False");
  game->Outside().network.SetUp(false);
  // The game notices the lost network only after a while, and asking earlier would meet a
  // different failure.
  ASSERT_TRUE(PassUntil([] { return !QevOnlineManager::InternetAvailable(); }));
  EXPECT_EQ(fails(CurrentGame::UserId()), "Couldn't initialize online because there isn't internet available");
  game->Outside().network.SetUp(true);
  // After both failures the staff member is still in his own city, and no player is noted as
  // waiting.
  EXPECT_TRUE(IsInCity());
  EXPECT_FALSE(Preferences::Has(StaffDesk::LOCKED_KEY));
}

TEST_F(PlayedElsewhereTest, WhoWaitsForACityThatWasNotTakenIsNotForgotten) {
  ASSERT_TRUE(BothAreThere());
  std::string home = Files::DataFolder(), player = CurrentGame::UserId();
  // Leaves time to go to the map before the answers are in. The maintenance then succeeds on the
  // server without the city being opened, yet the player is already locked out.
  StaffsWay().delay = 2;
  PlayedElsewhere::DoMaintenance(player, true);
  Cheats::Do("Go to map", {});  // before the answers come
  ASSERT_TRUE(PassUntil([] { return OnlineInitForMaintenanceState::initSuccess; }));
  ASSERT_TRUE(PassUntil([] { return IsIn(GameFSM::Instance->mapState); }));
  Pass(3);
  StaffsWay().delay = 0;
  Cheats::Do("Go to city", {});
  ASSERT_TRUE(ReachesCity());
  ASSERT_FALSE(PlayedElsewhere::IsElsewhere());
  // A preview uses a data folder of its own. The note about the waiting player belongs to home and
  // has to be there unchanged after the way back.
  PlayedElsewhere::PlayPreview();
  ASSERT_TRUE(PassUntil([&] { return Files::DataFolder() != home; }) && ReachesCity());
  PlayedElsewhere::ComeHome();
  ASSERT_TRUE(PassUntil([&] { return Files::DataFolder() == home; }));
  Pass(5);
  EXPECT_EQ(Preferences::GetText(StaffDesk::LOCKED_KEY), player);
  ASSERT_TRUE(OpensFile());
  PressIn("Maintenance", "Unblock player");
  EXPECT_TRUE(PassUntil([] { return !Preferences::Has(StaffDesk::LOCKED_KEY); })) << "he waits no longer";
}

TEST_F(PlayedElsewhereTest, WhoeverPlaysTheCityOfAPlayerWhoWasLetInMeanwhileComesHome) {
  ASSERT_TRUE(BothAreThere());
  std::string home = Files::DataFolder(), other = SecondPlayer();
  PlayedElsewhere::DoMaintenance(other, true);
  ASSERT_TRUE(ReachesHisGame());
  // Lets the player in behind the back of the game that plays his city. The path uses the folder
  // remembered from home, where the server's database lies, since the game now runs elsewhere.
  Database(home + "/backend.db").Run("UPDATE standings SET maintenance = 0");
  PlaysOn(other);
  Cheats::Do("Menu", {"Staff"});
  Pass(0.5);
  PressIn("You play the city", "Give it back");
  Pass(3);
  EXPECT_TRUE(QevOnlineManager::performingMaintenance) << "the player has a newer one";
  // Giving back is refused because it would write over what the player has done since. Leaving it
  // must stay possible, or there would be no way home.
  PressIn("You play the city", "Leave it as it was");
  EXPECT_TRUE(ComesHome());
}
}  // namespace
