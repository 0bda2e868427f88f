/*
 * Checks which reminders the device shows while the player is away, and that they are taken back
 * when he returns. Begin prepares a city with one upgrade of an hour, and AddTask puts further
 * work straight into the saved tasks. ShownAfter pauses the game, moves the device clock on and
 * reads what was shown, so the order of these steps is what makes an absence.
 */
#include "data/player/GameData.h"
#include "data/player/HeroRentController.h"
#include "data/player/UserLocalData.h"
#include "online/PlayFabCore.h"
#include "rules/city/CityManager.h"
#include "rules/rivals/GrownPlayer.h"
#include "support/running_game.h"
#include "windows/common/notifications/LocalNotificationsManager.h"

namespace {
using Veltrin::TaskManaging::Status;
using Veltrin::TaskManaging::Task;

class RemindersTest : public RunningGame {
 protected:
  void Begin() {
    ASSERT_TRUE(ComesToCity());
    CurrentGame::userSaveGame->localNotifications = true;
    headquarters_ = CurrentGame::gameData->GetBuildingsByName(GameData::HEADQUARTER_NAME).at(0)->id;
    // Only this task gets a target object; the ones added by the tests carry just an id. It runs
    // for the default 3600 seconds, so it is done within an absence of 4000.
    AddTask(TaskTypes::UPGRADE, headquarters_).target =
        CityManager::Instance->entities.GetCityEntities().at(headquarters_);
  }
  Task& AddTask(TaskTypes type, const std::string& target, double seconds = 3600) {
    auto& tasks = CurrentGame::gameData->taskSaveGame.activeTasks;
    auto task = std::make_shared<Task>();
    // The number of tasks keeps the ids apart. Two TRAINING tasks in one test would otherwise
    // share a key, and the second would replace the first.
    task->id = EnumName(type) + std::to_string(tasks.size());
    task->type = type;
    task->targetId = target;
    task->lengthInSeconds = seconds;
    task->creationDate = task->startDate = CurrentGame::ServerTime();
    // The map shares ownership of the task, so the reference stays valid for callers who change
    // its status or target afterwards.
    return *(tasks[task->id] = task);
  }
  // What the device shows by the end of an absence.
  std::vector<std::string> ShownAfter(double seconds) {
    game->Pause(true);
    DeviceClock::Advance(TimeSpan::Seconds(seconds));
    std::vector<std::string> words;
    // Has to be read before the game goes on, as coming back clears the reminders.
    for (auto& shown : game->Outside().notifications.Shown()) words.push_back(shown.body);
    game->Pause(false);
    return words;
  }
  std::string headquarters_;
};

TEST_F(RemindersTest, TheDeviceTellsWhatTheCityHasFinished) {
  Begin();
  FighterData& fighter = *CurrentGame::gameData->fighters[0];
  fighter.name = "Flamma";
  AddTask(TaskTypes::HEALING, fighter.id, 600);
  AddTask(TaskTypes::LEVELING_UP, fighter.id, 7200);
  AddTask(TaskTypes::HIRING, fighter.id);  // is seen soon enough
  AddTask(TaskTypes::TRAINING, fighter.id).status = Status::WAITING_MANUAL_COMPLETE;
  AddTask(TaskTypes::PRODUCTION, headquarters_);
  // Its 600 seconds would be over in time, but a paused task does not run out and must not be
  // announced.
  AddTask(TaskTypes::TRAINING, fighter.id, 600).status = Status::PAUSED;  // goes on with the new level
  // After 4000 seconds the upgrade (3600) and the healing (600) are over, the levelling up (7200)
  // is not. Hiring and production would be over as well but are not told.
  EXPECT_EQ(ShownAfter(4000),
            (std::vector<std::string>{"Headquarters: the work is done.", "Flamma is back on their feet."}));
  EXPECT_TRUE(game->Outside().notifications.Waiting().empty()) << "whoever is back needs no reminders";
  EXPECT_TRUE(CurrentGame::userSaveGame->androidNotificationsId.empty());
}

TEST_F(RemindersTest, WhoeverLeavesFromAnotherCityIsRemindedOfHisOwn) {
  Begin();
  GrownPlayer host = GrownPlayer::Make(8, 5);
  SceneOperations::GoToCityScene(host.game, host.user);
  // The visit must be complete before the pause, so that the city on the screen is the host's and
  // the reminder can't simply be taken from there.
  ASSERT_TRUE(PassUntil([] { return CurrentGame::isSpectator && !SceneOperations::IsTransitionAcitve(); }));
  EXPECT_EQ(ShownAfter(4000), std::vector<std::string>{"Headquarters: the work is done."});
}

TEST_F(RemindersTest, ASeasonsEndIsToldOfEventsThatAreOpenThen) {
  Begin();
  // Thirty days in seconds, long enough for the upgrade, the change of the arena and the end of
  // the week to fall into one absence.
  constexpr double MONTH = 30 * 86400;
  EXPECT_EQ(ShownAfter(MONTH), (std::vector<std::string>{"Headquarters: the work is done.",
                                                         "League: the arena has changed. Place your defence.",
                                                         "The week is over. Come and see how it went."}));
}

TEST_F(RemindersTest, NobodyIsRemindedWhoDidNotAskForIt) {
  Begin();
  CurrentGame::userSaveGame->localNotifications = false;
  EXPECT_TRUE(ShownAfter(4000).empty());
  // Switched on again, so that in the second half the server's switch alone can be the reason for
  // the silence.
  CurrentGame::userSaveGame->localNotifications = true;
  PlayFabCore::Instance->enableLocalNotifications = false;
  EXPECT_TRUE(ShownAfter(4000).empty()) << "the server has switched them off";
}

TEST_F(RemindersTest, AGameThatWasKilledTakesItsRemindersBack) {
  Begin();
  game->Pause(true);
  ASSERT_FALSE(game->Outside().notifications.Waiting().empty());
  // Noted before the new start, which is expected to cancel exactly this id. The paused game is
  // not resumed, so the cancelling can't come from a normal return.
  int id = CurrentGame::userSaveGame->androidNotificationsId.at(0);
  ASSERT_TRUE(ComesToCity());
  auto& asked = game->Outside().notifications.AllAsked();
  EXPECT_TRUE(std::any_of(asked.begin(), asked.end(),
                          [&](auto& a) { return a.what == "Cancel" && a.with == std::to_string(id); }));
}

TEST_F(RemindersTest, ThePlayerIsAskedAndTheDeviceToo) {
  ASSERT_TRUE(ComesToCity());
  // Asks, gives the window a second to appear, answers and then reports whether reminders are on.
  auto answer = [&](const char* button) {
    LocalNotificationsManager::AskToEnableNotifications();
    Pass(1);
    Press(button);
    Pass(0.5);
    return LocalNotificationsManager::AreNotificationsEnabled();
  };
  EXPECT_TRUE(answer("yesButton"));
  EXPECT_FALSE(answer("noButton"));
  // From here the device refuses, so even a yes must leave the reminders off.
  game->Outside().notifications.fails = true;
  EXPECT_FALSE(answer("yesButton")) << "the device does not allow it";
}
}  // namespace
