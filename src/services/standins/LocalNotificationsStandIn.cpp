#include "services/standins/LocalNotificationsStandIn.h"

namespace {
constexpr size_t MOST_KEPT = 200;

auto Due(bool due) {
  return [due, now = DeviceClock::UtcNow()](const LocalNotificationsStandIn::Scheduled& s) {
    return (s.at <= now) == due;
  };
}
}  // namespace

void LocalNotificationsStandIn::AskPermission(Reply<bool> allowed) {
  WriteDown("AskPermission");
  Answer([allowed](bool works) { allowed(works); });
}

int LocalNotificationsStandIn::Schedule(double inSeconds, std::string title, std::string body) {
  WriteDown("Schedule", title + ": " + body);
  if (all_.size() == MOST_KEPT) all_.erase(all_.begin());
  all_.push_back({++lastId_, DeviceClock::UtcNow().AddSeconds(inSeconds), std::move(title), std::move(body)});
  return lastId_;
}

void LocalNotificationsStandIn::Cancel(int id) {
  WriteDown("Cancel", std::to_string(id));
  std::erase_if(all_, [id, waits = Due(false)](const Scheduled& s) { return s.id == id && waits(s); });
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
