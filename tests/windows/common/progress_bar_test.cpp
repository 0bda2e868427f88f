/*
 * Checks the bar that shows a building's running tasks. InitBar gets the entity with two lists of
 * tasks, one for each kind; the bar follows the shortest task of the chosen kind, a button
 * switches between the kinds, and finished tasks drop out until the bar hides itself. It learns of
 * the end of a task through TaskManager::OnTaskComplete, which Finish raises by hand.
 */
#include "core/tasks/TaskManager.h"
#include "engine/files/assets.h"
#include "engine/ui/canvas.h"
#include "engine/world/world.h"
#include "windows/common/floats/QevProgressBar.h"

namespace {
using namespace Veltrin::TaskManaging;

struct Mine : AbstractEntity {
  int GetMaxActivesTasks() const override { return 3; }
  std::string GetId() const override { return "mine"; }
  DESCRIBED_CLASS(Mine)
};
DESCRIBE(Mine) { type.Base<AbstractEntity>(); }

class ProgressBarTest : public testing::Test {
 protected:
  static std::shared_ptr<Task> Make(double seconds) {
    auto task = std::make_shared<Task>();
    task->lengthInSeconds = seconds;
    task->SetStartDate(0);
    return task;
  }
  // Nothing here runs the clock, so a task ends by setting its status and then telling the
  // listeners.
  void Finish(Task& task) {
    task.status = Status::COMPLETED;
    manager.OnTaskComplete.Raise(task);
  }
  // A hidden text counts as empty, whatever it still says.
  std::string Word(const char* name) {
    Text* text = bar.object->Find(name)->Get<Text>();
    return text->object->IsActive() ? text->Says() : "";
  }
  World world;
  TaskManager& manager = world.Create("Tasks").Add<TaskManager>();
  Mine& mine = world.Create("mine").Add<Mine>();
  QevProgressBar& bar =
      *world.Instantiate(*Assets::Template("layouts/QevProgressBar"), Canvas::Make("HUD").object).Get<QevProgressBar>();
};

TEST_F(ProgressBarTest, TheShortestTaskIsFollowedUntilAllAreDone) {
  // Of 900 and 60 seconds the 60 come first, and x2 counts that kind; healing is a single task and
  // shows no number.
  auto late = Make(900), soon = Make(60), healing = Make(300);
  bar.InitBar(mine, {late, soon}, {healing});
  EXPECT_EQ(QevProgressBar::EntityHasAProgressBar(mine), &bar);
  EXPECT_EQ(bar.GetSelectedTask(), soon);
  EXPECT_EQ(Word("qty1"), "x2");

  Object& other = *bar.object->Find("taskSwitchButton");
  other.Get<VeltrinButton>()->OnClickEvent.Raise(other);
  EXPECT_EQ(bar.GetSelectedTask(), healing);
  EXPECT_EQ(Word("qty1"), "");

  Finish(*soon);
  EXPECT_EQ(bar.GetSelectedTask(), healing) << "the player has turned to it";
  bar.InitBar(mine, {late}, {healing});  // as whenever something happens in the city
  EXPECT_EQ(bar.GetSelectedTask(), late) << "it begins with the first kind again";
  Finish(*late);
  EXPECT_EQ(bar.GetSelectedTask(), healing);
  EXPECT_FALSE(other.IsActive()) << "there is one kind of work left";
  // This task is in neither list, so its end must change nothing.
  Finish(*Make(5));
  EXPECT_TRUE(bar.object->IsActive()) << "another building's";
  Finish(*healing);
  EXPECT_FALSE(bar.object->IsActive());
  EXPECT_EQ(QevProgressBar::EntityHasAProgressBar(mine), nullptr);
}

TEST_F(ProgressBarTest, WorkThatIsDoneAlreadyIsNotShown) {
  auto done = Make(60), next = Make(90);
  done->status = Status::WAITING_MANUAL_COMPLETE;
  bar.InitBar(mine, {done, next}, {});
  EXPECT_EQ(bar.GetSelectedTask(), next);
  bar.InitBar(mine, done);
  EXPECT_FALSE(bar.object->IsActive());
}
}  // namespace
