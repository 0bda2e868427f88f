#pragma once
#include "data/enums/TaskTypes.h"
#include "data/tasks/Status.h"
#include "engine/base/date.h"
#include "engine/base/event.h"

class AbstractEntity;

namespace Veltrin::TaskManaging {
class TaskProperties;

// One timer of the game: so many seconds from a start on the server's clock. It goes on while the game is closed.
struct Task {
  std::string id;
  double lengthInSeconds = 0;
  DateTime creationDate;
  DateTime startDate;  // progress is measured from here; moves when the task resumes
  Status status = Status::PROGRESS;
  std::string targetId;
  std::string sourceId;    // empty when there is none
  std::string propertyId;  // likewise
  double progress = 0;     // as last written down; what counts while the task is paused
  bool autoComplete = false;
  TaskTypes type = TaskTypes::UPGRADE;

  // Not saved; bound when the tasks are loaded.
  Ref<AbstractEntity> target;
  Ref<AbstractEntity> source;
  TaskProperties* taskProperties = nullptr;
  Event<Task&> OnTaskChange;  // its progress or its length was set

  float GetProgress() const;  // 0 to 1
  // Writes down how far it is. A start that lies in the future means that a clock was turned back: the task then begins
  // anew.
  void KeepProgress();
  void SetProgress(float newProgress);
  void ChangeLength(float newLength);
  void SetStartDate(double offsetInSeconds);  // from now
  // A paused task that goes on continues where it stopped. Requests (see Status) wait for the manager's next pass,
  // which evaluateNow runs at once.
  void ChangeStatus(Status newStatus, bool evaluateNow = false);
  bool IsActive() const;  // no request that ends it is pending

  DateTime GetUtcStartDate() const;
  DateTime GetUtcCreationDate() const;
  DateTime GetUtcEndDate() const;
  DateTime GetLocalStartDate() const;
  DateTime GetLocalEndDate() const;
  float GetLength() const;
  float GetOverflowSeconds() const;  // since its time was up; -1 unless its completion is asked for
  double GetTimeInSecondsFromCreation() const;
  // One second more than is left, so that a countdown ends with 1.
  double GetRemainingTime() const;
  int GetRemainingSeconds() const;

  std::string GetAutoFormatedDate(float addedTime = 0) const;
  std::string GetSpecialAutoFormatedTime(float addedTime = 0) const;
  static std::string GetFormatedDate(float seconds);           // 1d1h, 1h0m, 59m59s, 2m, 59s
  static std::string GetSpecialFormatedTime(float seconds);    // 1d 01h 02m 05s
  static std::string LongTime(float seconds, bool withZeros);  // 1d 05s: without zeros, what is none is left out
  std::string ToString() const;

  // Raised when a status is to be carried out at once.
  static Event<>& OnEvaluationAsked();

  DESCRIBED(Task)
};
}  // namespace Veltrin::TaskManaging
