#pragma once
#include "data/enums/TaskTypes.h"
#include "data/tasks/Status.h"
#include "engine/base/date.h"
#include "engine/base/event.h"

class AbstractEntity;

namespace Veltrin::TaskManaging {
class TaskProperties;

// One timer of the game: so many seconds from a start on the server's clock.
struct Task {
  std::string id;
  double lengthInSeconds = 0;
  DateTime creationDate;
  DateTime startDate;  // progress is measured from here; moves when the task resumes
  Status status = Status::PROGRESS;
  std::string targetId;
  std::string sourceId;    // empty when there is none
  std::string propertyId;  // likewise
  double progress = 0;     // as last computed; what counts while the task is paused
  bool autoComplete = false;
  TaskTypes type = TaskTypes::UPGRADE;

  // Not saved; bound when the tasks are loaded.
  Ref<AbstractEntity> target;
  Ref<AbstractEntity> source;
  TaskProperties* taskProperties = nullptr;
  Event<Task&> OnTaskChange;

  DESCRIBED(Task)
};
}  // namespace Veltrin::TaskManaging
