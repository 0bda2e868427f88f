/*
 * Runs a timer without ticking: progress is worked out from the start, the length and the server's
 * time whenever somebody asks. A pause writes the fraction down, and resuming moves the start back
 * so that the same fraction comes out again. Requests to end a task only set its status; the
 * shared event lets them be carried out at once. The rest turns the remaining time into text.
 */
#include "data/tasks/Task.h"

#include "data/player/CurrentGame.h"
#include "engine/base/log.h"

namespace Veltrin::TaskManaging {
DESCRIBE(Task) {
  FIELDS(id, lengthInSeconds, creationDate, startDate, status, targetId, sourceId, propertyId, progress, autoComplete,
         type);
  type.NoneWhenEmpty({"sourceId", "propertyId"});
}

float Task::GetProgress() const {
  // The clock doesn't count here, so the fraction written down at the pause is the answer.
  if (status == Status::PAUSED || status == Status::FREEZED) return float(progress);
  double total = (GetUtcEndDate() - startDate).TotalSeconds();
  // A task without length is done at once; this also avoids dividing by zero.
  if (total <= 0) return 1;
  return float(std::clamp((CurrentGame::ServerTime() - startDate).TotalSeconds() / total, 0.0, 1.0));
}

void Task::KeepProgress() {
  // Keeps the fraction from the first pause when a paused task is paused or frozen again.
  if (status == Status::PAUSED || status == Status::FREEZED) return;
  if (DateTime now = CurrentGame::ServerTime(); now < startDate) {
    Log::Warning("[WARNING] The clock has been changed or TimeZone change, resetting task {0} ", id);
    startDate = now;
    // Drops a pending request too, since the task starts over from 0.
    status = Status::PROGRESS;
  }
  progress = GetProgress();
}

void Task::SetProgress(float newProgress) {
  progress = newProgress;
  // A running task goes by its start, a paused one by the stored fraction, so both are set. At
  // 0.25 of 200 seconds the start lies 50 seconds back.
  startDate = CurrentGame::ServerTime().AddSeconds(-lengthInSeconds * newProgress);
  OnTaskChange(*this);
}

void Task::ChangeLength(float newLength) {
  // The start stays, so a running task's fraction shifts: 50 seconds into 100 is 0.5, and into 200
  // it is 0.25.
  lengthInSeconds = newLength;
  OnTaskChange(*this);
}

void Task::SetStartDate(double offsetInSeconds) { startDate = CurrentGame::ServerTime().AddSeconds(offsetInSeconds); }

void Task::ChangeStatus(Status newStatus, bool evaluateNow) {
  // Must come before the new status is set, because KeepProgress does nothing once the task counts
  // as paused.
  if (newStatus == Status::PAUSED || newStatus == Status::FREEZED) KeepProgress();
  // At 0.4 of 100 seconds the start moves to 40 seconds ago, which leaves 60 to go.
  if (newStatus == Status::PROGRESS && status == Status::PAUSED)
    startDate = CurrentGame::ServerTime().AddSeconds(-progress * lengthInSeconds);
  status = newStatus;
  // Raised last, so that whoever listens finds the new status.
  if (evaluateNow) OnEvaluationAsked().Raise();
}

bool Task::IsActive() const {
  return status != Status::COMPLETED && status != Status::QUICK_COMPLETED && status != Status::CANCELLED;
}

namespace {
DateTime Checked(DateTime date) {
  if (!date.IsSet()) Log::Error("Bad date format for date: {0}", date.ToIso());
  return date;
}
}  // namespace

DateTime Task::GetUtcStartDate() const { return Checked(startDate); }
DateTime Task::GetUtcCreationDate() const { return Checked(creationDate); }
DateTime Task::GetUtcEndDate() const { return startDate.AddSeconds(lengthInSeconds); }
DateTime Task::GetLocalStartDate() const { return startDate.ToLocal(); }
DateTime Task::GetLocalEndDate() const { return GetLocalStartDate().AddSeconds(lengthInSeconds); }
float Task::GetLength() const { return float((GetUtcEndDate() - startDate).TotalSeconds()); }

float Task::GetOverflowSeconds() const {
  // A quick completion ahead of time gives a negative number as well: 30 seconds early is -30.
  if (status != Status::COMPLETED && status != Status::QUICK_COMPLETED) return -1;
  return float((CurrentGame::ServerTime() - GetUtcEndDate()).TotalSeconds());
}

double Task::GetTimeInSecondsFromCreation() const { return (CurrentGame::ServerTime() - creationDate).TotalSeconds(); }
// Goes by GetProgress, so it stands still during a pause. 100 seconds at 0.25 give 76.
double Task::GetRemainingTime() const { return lengthInSeconds * (1 - GetProgress()) + 1; }
int Task::GetRemainingSeconds() const { return int(GetRemainingTime()); }

std::string Task::GetAutoFormatedDate(float addedTime) const {
  // Its time is up and it waits for the player, so a countdown would say nothing.
  if (status == Status::WAITING_MANUAL_COMPLETE) return "100%";
  return GetFormatedDate(float(GetRemainingSeconds()) + addedTime);
}

std::string Task::GetSpecialAutoFormatedTime(float addedTime) const {
  return GetSpecialFormatedTime(float(GetRemainingSeconds()) + addedTime);
}

// Shows at most the two largest units and drops the rest without rounding.
std::string Task::GetFormatedDate(float seconds) {
  TimeSpan span = TimeSpan::Seconds(seconds);
  auto part = [](int number, char letter) { return std::to_string(number) + letter; };
  if (span.Days() >= 1) return part(span.Days(), 'd') + part(span.Hours(), 'h');
  if (span.Hours() >= 1) return part(span.Hours(), 'h') + part(span.Minutes(), 'm');
  if (span.Minutes() >= 1) return part(span.Minutes(), 'm') + (span.Seconds() >= 1 ? part(span.Seconds(), 's') : "");
  // Only a negative span can have minutes other than 0 here, and it gives an empty text.
  return span.Minutes() == 0 ? part(span.Seconds(), 's') : "";
}

std::string Task::GetSpecialFormatedTime(float seconds) { return LongTime(seconds, true); }

std::string Task::LongTime(float seconds, bool withZeros) {
  TimeSpan span = TimeSpan::Seconds(seconds);
  std::string text;
  auto part = [&](int number, char letter, bool shown) {
    if (!shown) return;
    if (!text.empty()) text += " ";
    // Pads to two digits except for days: 3 hours become "03h", 3 days "3d".
    text += (number < 10 && letter != 'd' ? "0" : "") + std::to_string(number) + letter;
  };
  part(span.Days(), 'd', span.Days() > 0);
  part(span.Hours(), 'h', withZeros || span.Hours() > 0);
  part(span.Minutes(), 'm', withZeros || span.Minutes() > 0);
  // Zero seconds give "00h 00m 00s" with zeros and an empty text without.
  part(span.Seconds(), 's', withZeros || span.Seconds() > 0);
  return text;
}

std::string Task::ToString() const {
  return Log::Fill(
      "[Task] ID:{0} Type:{1} StartDate:{2} EndDate:{3} Progress:{4} Target:{5}",
      {id, EnumName(type), startDate.ToIso(), GetUtcEndDate().ToIso(), Log::ToText(GetProgress()), targetId});
}

Event<>& Task::OnEvaluationAsked() {
  // One event for all tasks, made at the first call, so it is there however early somebody
  // subscribes.
  static Event<> asked;
  return asked;
}
}  // namespace Veltrin::TaskManaging
