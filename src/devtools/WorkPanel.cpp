// What the city is busy with.
#include "core/tasks/AbstractEntity.h"
#include "devtools/Panel.h"
#include "devtools/ThePlayer.h"

namespace {
PANEL("Work under way") {
  std::vector<Panel::Row> rows;
  for (auto& [id, task] : ThePlayer::Game().taskSaveGame.activeTasks) {
    // A task without a target at hand is named by the id of its target.
    std::string what = task->target ? task->target->object->name : task->targetId;
    // Turns "Forge(Clone)" into "Forge". Where the mark is missing, find gives npos and substr
    // keeps the whole name.
    what = what.substr(0, what.find("(Clone)"));
    rows.push_back(
        {EnumName(task->type) + "  " + what,
         [task = task] { return task->GetAutoFormatedDate(); },
         {{"Finish", [task = task] { task->ChangeStatus(Veltrin::TaskManaging::Status::QUICK_COMPLETED, true); }}}});
  }
  if (rows.empty()) rows.push_back({"Nobody works"});
  return rows;
}
}  // namespace
