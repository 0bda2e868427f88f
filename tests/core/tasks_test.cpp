/*
 * Takes tasks through their life with a task manager, a save manager and asset files: begun,
 * waiting, completed, paused, cancelled, saved and loaded again. Handlers and the task property
 * write into one diary, which shows what was told and in which order. Time has two sides here, the
 * frames of the world and the device clock. Pass moves both, while CloseFor lets the clock jump
 * without frames and then builds a new world from the saved game. Task pointers from before that
 * belong to the old data and have to be fetched again.
 */
#include <filesystem>

#include "core/TimeManager.h"
#include "core/tasks/QevTaskManager.h"
#include "core/tasks/QevTaskProperty.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/storage/SaveGameManager.h"
#include "data/storage/SaveSettings.h"
#include "data/storage/SavedGame.h"
#include "engine/base/log.h"
#include "engine/files/background.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "engine/world/world.h"
#include "services/backend/PlayerRequests.h"
#include "services/standins/StandIns.h"

using Veltrin::TaskManaging::Status;
using Veltrin::TaskManaging::Task;
using Veltrin::TaskManaging::TaskManagerData;

namespace {
using Diary = std::vector<std::string>;
// Global, because the property is made from its JSON file and has no way to a fixture.
Diary tasksDiary;

struct Workshop : AbstractEntity {
  int slots = 3;
  int GetMaxActivesTasks() const override { return slots; }
  // Saved tasks name their target and source by this id, so it must be the same in the world that
  // loads them.
  std::string GetId() const override { return object->name; }
  DESCRIBED_CLASS(Workshop)
};
DESCRIBE(Workshop) { type.Base<AbstractEntity>(); }

struct NotedProperty : QevTaskProperty {
  void DoTaskAction(Task&) override { tasksDiary.push_back("action"); }
  bool CanCreateTask(const AbstractEntity&, int, std::string&) const override { return true; }
  DESCRIBED_CLASS(NotedProperty)
};
DESCRIBE(NotedProperty) { type.Base<QevTaskProperty>(); }

class TasksTest : public testing::Test {
 protected:
  Log::Silence silence;
  TasksTest() {
    Files::SetDataFolder(folder);
    Files::MakeFolder(folder + "/assets/Tasks");
    Files::Write(folder + "/assets/Tasks/Mine.json", R"({"$type": "NotedProperty", "id": "Mine"})");
    // The server reads its tables once, for all tests that are still to come.
    std::filesystem::create_directory_symlink(rootBefore + "/backend", folder + "/assets/backend");
    Assets::SetRoot(folder + "/assets");
    CurrentGame::gameData = std::make_shared<GameData>();
    CurrentGame::userSaveGame = std::make_shared<UserLocalData>();
    Start();
  }
  // The world goes first, while the game data and files its managers work with are still there.
  // remove_all takes away the link to the backend folder but not what it points to.
  ~TasksTest() override {
    world.reset();
    CurrentGame::gameData = nullptr;
    CurrentGame::userSaveGame = nullptr;
    std::filesystem::remove_all(folder);
    Files::SetDataFolder(before);
    Assets::SetRoot(rootBefore);
  }
  void Start() {
    // Without this reset the new world would be made while the old one still stood, as the
    // assignment below destroys the old value last.
    world.reset();
    world = std::make_unique<World>();
    mine = &world->Create("mine").Add<Workshop>();
    forge = &world->Create("forge").Add<Workshop>();
    tasks = &world->Create("Tasks").Add<QevTaskManager>();
    saves = &world->Create("Saves").Add<SaveGameManager>();
    saves->Activate();
    auto& game = CurrentGame::gameData;
    // The pointer aims at taskSaveGame but shares ownership of the whole GameData, so the manager
    // works on the very data that is saved and keeps it alive. The handlers are added after Load,
    // so they do not note what is told during it.
    tasks->Load(std::shared_ptr<TaskManagerData>(game, &game->taskSaveGame), {{"mine", *mine}, {"forge", *forge}});
    auto note = [](std::string what) { return [what](Task&) { tasksDiary.push_back(what); }; };
    tasks->OnTaskAdded.Add(mine, note("added"));
    tasks->OnManualTask.Add(mine, note("waits"));
    tasks->OnTaskQuickComplete.Add(mine, note("quick"));
    tasks->OnTaskComplete.Add(mine, note("done"));
    tasks->OnTaskCancel.Add(mine, note("cancelled"));
    tasksDiary.clear();
  }
  // The game is saved and closed, and started again later.
  void CloseFor(double seconds) {
    saves->ForceLocalSave();
    Pass(1);
    DeviceClock::Advance(TimeSpan::Seconds(seconds));
    SavedGame found = SavedGame::Load();
    ASSERT_TRUE(found.gameData);
    CurrentGame::gameData = found.gameData;
    CurrentGame::userSaveGame = found.userSaveGame;
    Start();
  }
  void Pass(double seconds) {
    for (int i = 0; i < int(std::lround(seconds * 60)); ++i) {
      // The division drops the fraction of a tick; the added one keeps 60 frames from falling
      // short of a second.
      DeviceClock::Advance(TimeSpan{TimeSpan::PER_SECOND / 60 + 1});
      world->Frame(1.0 / 60);
    }
  }
  std::shared_ptr<Task> Begin(double seconds, bool autoComplete = false, bool pauseOthers = false) {
    return tasks->CreateTask(*mine, seconds, TaskTypes::UPGRADE, autoComplete,
                             Assets::Load<NotedProperty>("Tasks/Mine"), pauseOthers, forge);
  }
  Diary Heard() { return std::exchange(tasksDiary, {}); }

  std::string before = Files::DataFolder(), rootBefore = Assets::Root();
  std::string folder = before + "/tasks";
  std::unique_ptr<World> world;
  Workshop *mine = nullptr, *forge = nullptr;
  QevTaskManager* tasks = nullptr;
  SaveGameManager* saves = nullptr;
};

TEST_F(TasksTest, ATaskWaitsForThePlayerOrCompletesByItselfAndIsTold) {
  Begin(10);
  Pass(8);
  EXPECT_EQ(Heard(), Diary{"added"});
  Pass(6);
  EXPECT_EQ(Heard(), Diary{"waits"});
  // Without autoComplete a finished task stays active at 100% until someone completes it. The
  // property's action then comes before the handlers hear of it.
  auto task = tasks->GetFirstActiveTask(mine, TaskTypes::UPGRADE);
  EXPECT_EQ(task->GetAutoFormatedDate(), "100%");
  task->ChangeStatus(Status::COMPLETED, true);
  EXPECT_EQ(Heard(), (Diary{"action", "done"}));
  EXPECT_TRUE(tasks->GetAllActiveTasks().empty());

  Begin(10, true);
  Pass(13);
  EXPECT_EQ(Heard(), (Diary{"added", "action", "done"}));
}

TEST_F(TasksTest, TimeGoesOnWhileTheGameIsClosed) {
  Begin(3600);
  Begin(7200, true);
  CloseFor(1800);
  auto task = tasks->GetActiveTasks(mine).front();
  EXPECT_NEAR(task->GetProgress(), 0.5, 0.001);
  EXPECT_EQ(task->source, forge);
  CloseFor(3600);
  Pass(2);
  EXPECT_EQ(Heard(), Diary{"waits"});
  // By now 9000 seconds have gone: the second task needed 7200 and completes itself, while the
  // first still waits for the player and says so again.
  CloseFor(3600);
  Pass(3);
  EXPECT_EQ(Heard(), (Diary{"action", "done", "waits"})) << "the next of the mine's tasks goes on, and has long waited";
}

TEST_F(TasksTest, ADeviceClockTurnedForwardMovesNothingOnceTheServerIsAsked) {
  StandIns outside;
  TimeManager& clock = world->Create("Time").Add<TimeManager>();
  auto answer = [&] {
    for (int i = 0; i < 3; ++i) {
      Background::WaitForAll();
      Background::RunAnswers();
      outside.Update(0.1);
    }
  };
  outside.backend.Ask(LoginWithCustomID{"me"});
  answer();
  outside.backend.fails = true;
  clock.Initialize();
  answer();
  EXPECT_FALSE(clock.HasServerTime) << "by the device's clock nobody's season ends";
  outside.backend.fails = false;
  Pass(31);
  answer();
  EXPECT_TRUE(clock.HasServerTime) << "it asks again by itself";
  auto task = Begin(1000);
  // 500 of the 1000 seconds seem to be over. The server's answer shows the clock to be 500 ahead,
  // and that is taken off again, back to 0.
  outside.TurnDeviceClock(500);
  EXPECT_NEAR(task->GetProgress(), 0.5, 0.01) << "until the server is asked again, the device counts";
  clock.Initialize();
  EXPECT_NEAR(task->GetProgress(), 0.5, 0.01) << "and it goes on while the answer is on its way";
  answer();
  EXPECT_NEAR(task->GetProgress(), 0, 0.01);

  // Without the server, the difference that was last known holds.
  outside.backend.SignOut();
  clock.Initialize();
  EXPECT_FALSE(clock.HasServerTime);
  EXPECT_NEAR((clock.GetUTCNow() - clock.GetServerTime()).TotalSeconds(), 500, 1);
}

TEST_F(TasksTest, AClockTurnedBackStartsTheTaskAnewAndSaysSo) {
  auto task = Begin(100);
  Pass(5);
  DeviceClock::Advance(TimeSpan::Days(-1));
  Log::Capture log;
  Pass(1.1);
  EXPECT_TRUE(log.Has("The clock has been changed"));
  // The 50 seconds count from the new start: with the time from before, progress would be near
  // 0.56 and outside the margin. A single warning means that the start was moved once.
  Pass(50);
  EXPECT_NEAR(task->GetProgress(), 0.5, 0.02);
  EXPECT_EQ(log.Count(LogLevel::Warning), 1);
}

TEST_F(TasksTest, APausedTaskGoesOnWhereItStopped) {
  auto task = Begin(100);
  Pass(30);
  task->ChangeStatus(Status::PAUSED);
  CloseFor(3600);
  task = tasks->GetActiveTasks(mine).front();
  EXPECT_NEAR(task->GetProgress(), 0.3, 0.01);
  tasks->UnpauseAllTasks();
  EXPECT_NEAR(task->GetProgress(), 0.3, 0.01);
  EXPECT_NEAR(task->GetRemainingSeconds(), 71, 1);
}

TEST_F(TasksTest, AQueueRunsOneAfterTheOther) {
  auto first = Begin(20, true);
  Pass(10);
  auto second = Begin(10, true, true);
  EXPECT_EQ(first->status, Status::PAUSED);
  // second needs 10 of these 12 seconds, and first goes on from 0.5 for about 2 more, which gives
  // up to 0.6; the margin covers a late change.
  Pass(12);
  EXPECT_EQ(first->status, Status::PROGRESS);
  EXPECT_NEAR(first->GetProgress(), 0.55, 0.07);
  // Together with first these two make 3, the number of slots, so the next one is refused with a
  // null pointer.
  Begin(10);
  Begin(10);
  Log::Capture log;
  EXPECT_EQ(Begin(10), nullptr);
  EXPECT_TRUE(log.Has("Max queue reached: 3"));
}

TEST_F(TasksTest, FinishingForMoneyAndCancellingAreTold) {
  auto task = Begin(100);
  task->ChangeStatus(Status::QUICK_COMPLETED, true);
  EXPECT_EQ(task->GetProgress(), 1);
  EXPECT_EQ(Heard(), (Diary{"added", "action", "quick", "done"}));
  Begin(100)->ChangeStatus(Status::CANCELLED, true);
  EXPECT_EQ(Heard(), (Diary{"added", "cancelled"}));
}

TEST_F(TasksTest, HandlersMayAskForMoreAndEveryRequestIsCarriedOutOnce) {
  auto a = Begin(100), b = Begin(100), c = Begin(100);
  tasks->OnTaskComplete.Add(mine, [&](Task&) {
    // c is cancelled from within the report on a, but that is told after b: a request made by a
    // handler waits until those before it are through. The same handler runs again for b, and
    // still c is told once.
    if (c->IsActive()) c->ChangeStatus(Status::CANCELLED, true);
  });
  Heard();
  a->ChangeStatus(Status::COMPLETED);
  b->ChangeStatus(Status::COMPLETED);
  tasks->EvaluateTasks();
  EXPECT_EQ(Heard(), (Diary{"action", "done", "action", "done", "cancelled"}));
  EXPECT_TRUE(tasks->GetAllActiveTasks().empty());
}

TEST_F(TasksTest, SavedTasksThatFitNothingAreDroppedAndTheRestIsKept) {
  Begin(100);
  struct {
    const char *target, *source, *properties;
    TaskTypes type;
    const char* complaint;
  } bad[] = {{"gone", "", "", TaskTypes::UPGRADE, "[ERROR] Target: gone not found"},
             {"mine", "gone", "", TaskTypes::UPGRADE, "[ERROR] Source: gone not found"},
             {"mine", "", "gone", TaskTypes::UPGRADE, "[ERROR] Task properties not found: gone"},
             {"mine", "forge", "", TaskTypes::BUILDING_STATUE, "isn't an sculptor building"}};
  auto& saved = CurrentGame::gameData->taskSaveGame.activeTasks;
  for (auto& b : bad) {
    auto task = std::make_shared<Task>();
    task->id = b.complaint;
    task->targetId = b.target;
    task->sourceId = b.source;
    task->propertyId = b.properties;
    task->type = b.type;
    saved[task->id] = task;
  }
  Log::Capture log;
  Start();
  EXPECT_EQ(saved.size(), 1u);
  for (auto& b : bad) EXPECT_TRUE(log.Has(b.complaint)) << b.complaint;
}

TEST(TaskTimes, AreWrittenShortAndWithAllTheirParts) {
  // 90061 is 86400 + 3600 + 60 + 1. The brief form takes the two largest parts, and the full one
  // leaves out days when there are none. 3599 is not rounded up to an hour, and 120 loses its zero
  // seconds where 3600 keeps its zero minutes.
  struct {
    float seconds;
    const char *brief, *full;
  } cases[] = {{90061, "1d1h", "1d 01h 01m 01s"},
               {3600, "1h0m", "01h 00m 00s"},
               {3599, "59m59s", "00h 59m 59s"},
               {120, "2m", "00h 02m 00s"},
               {0, "0s", "00h 00m 00s"}};
  for (auto& c : cases) {
    EXPECT_EQ(Task::GetFormatedDate(c.seconds), c.brief);
    EXPECT_EQ(Task::GetSpecialFormatedTime(c.seconds), c.full);
  }
}
}  // namespace
