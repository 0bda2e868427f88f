/*
 * Keeps reminders in one list and tells waiting from shown ones only by comparing their time with
 * the device clock. With a folder set, leaving hands the waiting ones to the desktop and returning
 * takes them back, while the list itself stays as it is. Whether the desktop shows notifications
 * is found out through Background and shared by way of isThere_.
 */
#include "services/standins/LocalNotificationsStandIn.h"

#include "engine/base/machine_clock.h"
#include "engine/files/background.h"
#include "services/standins/DesktopReminders.h"

namespace {
constexpr size_t MOST_KEPT = 200;

auto Due(bool due) {
  // The moment is taken when the predicate is made, so one pass measures all entries against the
  // same time.
  return [due, now = DeviceClock::UtcNow()](const LocalNotificationsStandIn::Scheduled& s) {
    return (s.at <= now) == due;
  };
}
}  // namespace

void LocalNotificationsStandIn::AskPermission(Reply<bool> allowed) {
  WriteDown("AskPermission");
  LookForDesktop();
  // No isThere_ means that nobody looked; an empty value means that the look is still going on,
  // and it holds the answer back until it is filled.
  Answer([allowed, found = isThere_](bool works) { allowed(works && (!found || **found)); },
         [found = isThere_] { return !found || found->has_value(); });
}

void LocalNotificationsStandIn::LookForDesktop() {
  if (folder_.empty() || (isThere_ && !*isThere_)) return;  // nobody to ask, or asked already
  auto found = isThere_ = std::make_shared<std::optional<bool>>();
  auto is = std::make_shared<bool>(false);
  Background::Run([is] { *is = DesktopReminders::IsThere(); }, [is, found] { *found = *is; });
}

bool LocalNotificationsStandIn::ReachThePlayer() {
  if (!isThere_) LookForDesktop();
  return isThere_ && isThere_->value_or(false);
}

void LocalNotificationsStandIn::UseDesktop(std::string folder) {
  folder_ = std::move(folder);
  PlayerReturns();
}

void LocalNotificationsStandIn::PlayerLeaves() {
  if (folder_.empty()) return;
  std::vector<DesktopReminders::Reminder> reminders;
  // Turns wall time into seconds since the machine's start: after 1000 s of running, a reminder
  // due in 60 s is left as 1060.
  const DateTime start = DeviceClock::UtcNow() - MachineClock::SinceStart();
  for (Scheduled& s : Waiting()) reminders.push_back({int64_t((s.at - start).TotalSeconds()), s.title, s.body});
  DesktopReminders::Leave(folder_, std::move(reminders));
}

void LocalNotificationsStandIn::PlayerReturns() {
  if (!folder_.empty()) DesktopReminders::TakeBack(folder_);
}

int LocalNotificationsStandIn::Schedule(double inSeconds, std::string title, std::string body) {
  WriteDown("Schedule", title + ": " + body);
  // The entry scheduled first makes room for the 201st; ids go on counting and are not taken from
  // the list's size.
  if (all_.size() == MOST_KEPT) all_.erase(all_.begin());
  all_.push_back({++lastId_, DeviceClock::UtcNow().AddSeconds(inSeconds), std::move(title), std::move(body)});
  return lastId_;
}

void LocalNotificationsStandIn::Cancel(int id) {
  WriteDown("Cancel", std::to_string(id));
  // One that is already due stays in the list.
  std::erase_if(all_, [id, waits = Due(false)](const Scheduled& s) { return s.id == id && waits(s); });
}

void LocalNotificationsStandIn::CancelDisplayed() {
  WriteDown("CancelDisplayed");
  std::erase_if(all_, Due(true));
  if (!folder_.empty()) Background::Run([] { DesktopReminders::CloseShown(); }, [] {});
}

std::vector<LocalNotificationsStandIn::Scheduled> LocalNotificationsStandIn::Waiting() const {
  std::vector<Scheduled> found;
  std::copy_if(all_.begin(), all_.end(), std::back_inserter(found), Due(false));
  return found;
}

std::vector<LocalNotificationsStandIn::Scheduled> LocalNotificationsStandIn::Shown() const {
  std::vector<Scheduled> found;
  std::copy_if(all_.begin(), all_.end(), std::back_inserter(found), Due(true));
  return found;
}
