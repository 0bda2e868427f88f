/*
 * Lists what waits on the map, with a badge for what the player has not seen yet. Collect builds
 * the list anew from MapManager's random missions and chests, Refresh fills the rows and CountNew
 * sets the badge. Opening the list writes the shown ids to the preferences, and CountNew reads
 * them back from there, so ids must stay the same between visits. A press on a row flies the
 * camera to its place.
 */
#include "windows/map/MapNotifications.h"

#include "data/player/CurrentGame.h"
#include "engine/files/json.h"
#include "engine/files/preferences.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "rules/city/view/CameraBehaviour.h"
#include "rules/events/LiveEventManager.h"
#include "rules/map/MapManager.h"
#include "windows/map/MissionInfoWindow.h"

DESCRIBE(MapNotification) {
  type.Base<Component>();
  FIELDS(icon, title, road, timeLeft);
}
DESCRIBE(MapNotifications) {
  type.Base<Component>();
  FIELDS(notificationsBtn, hideNotificationsBtn, notificationsList, count, waiting);
}

void MapNotification::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, [this](Object&) {
    constexpr float ZOOM = 0.3f, FLIGHT = 0.5f;
    CameraBehaviour* camera = CameraBehaviour::Instance;
    // The place may be gone by the time of the press, and then the camera stays where it is.
    if (waiting_.place && camera) camera->GoTo(waiting_.place->Position(), ZOOM, true, FLIGHT);
  });
}

void MapNotification::Show(const Waiting& waiting) {
  // Must be stored before RefreshTime is called, which reads the end time from it.
  waiting_ = waiting;
  icon->icon = waiting.icon;
  title->text = Words::Key(waiting.titleKey);
  road->text = Words::Key(waiting.roadKey);
  // Chests have no end time, so their rows hide the label.
  timeLeft->object->SetActive(waiting.until.has_value());
  RefreshTime();
}

void MapNotification::RefreshTime() {
  if (!waiting_.until) return;
  timeLeft->text = CurrentGame::TimeUntil(*waiting_.until);
}

namespace {
// What was in the list when the player opened it, and still is. Tomorrow it is no news either.
using Ids = std::vector<std::string>;

// The user's id is part of the key, so players who share a device keep separate lists.
std::string KeyOfSeen() { return "MapNewsSeen_" + CurrentGame::UserId(); }

Ids GetSeen() {
  Ids seen;
  FromJson(Preferences::GetText(KeyOfSeen()), seen);
  return seen;
}

void KeepSeen(const Ids& seen) { Preferences::SetText(KeyOfSeen(), ToJson(seen)); }
}  // namespace

void MapNotifications::OnCreate() {
  notificationsBtn->OnClickEvent.Add(this, [this](Object&) { Open(); });
  hideNotificationsBtn->OnClickEvent.Add(this, [this](Object&) { Close(); });
}

void MapNotifications::Open() {
  notificationsList->SetActive(true);
  notificationsBtn->object->SetActive(false);
  auto all = Collect();
  Ids seen = GetSeen();
  for (auto& what : all)
    if (std::ranges::find(seen, what.id) == seen.end()) seen.push_back(what.id);
  // Saved before counting, because CountNew reads the stored list and not this one. All collected
  // entries are then known and the badge goes blank.
  KeepSeen(seen);
  CountNew(all);
}

void MapNotifications::Close() {
  notificationsList->SetActive(false);
  notificationsBtn->object->SetActive(true);
}

void MapNotifications::OnEnable() {
  Every(1, [this] {
    for (int i = 0; i < waiting.Count(); ++i) waiting[i].RefreshTime();
  });
}

void MapNotifications::Refresh() {
  auto all = Collect();
  waiting.Show(all, [](MapNotification& row, const MapNotification::Waiting& what) { row.Show(what); });
  if (all.empty()) notificationsList->SetActive(false);
  // The button and the open list replace each other, and with nothing waiting both are hidden.
  notificationsBtn->object->SetActive(!all.empty() && !notificationsList->IsActiveSelf());
  CountNew(all);
}

void MapNotifications::CountNew(const std::vector<MapNotification::Waiting>& all) {
  Ids seen = GetSeen();
  auto isGone = [&](auto& id) { return std::ranges::none_of(all, [&](auto& what) { return what.id == id; }); };
  // While the server is silent, its event is missing, and comes back as the same one.
  if (LiveEventManager::Current() && std::erase_if(seen, isGone) > 0) KeepSeen(seen);
  // Counts entries whose id is not stored. With a, b and c waiting and a and x stored, x is
  // forgotten first if an event is current, and the badge shows 2.
  auto fresh = std::ranges::count_if(all, [&](auto& what) { return std::ranges::find(seen, what.id) == seen.end(); });
  count->Get<Badge>()->text = fresh > 0 ? std::to_string(fresh) : "";
}

// The rarest first. Chests that wait for their mission are no news.
std::vector<MapNotification::Waiting> MapNotifications::Collect() {
  constexpr size_t MOST = 6;
  std::vector<MapNotification::Waiting> all;
  MapManager& map = *MapManager::Instance;
  auto roadOf = [&](const std::string& id) {
    for (const MissionPath* path : map.Plan().open)
      if (path->Id() == id) return path->nameKey;
    // A road that is not open yields an empty key.
    return std::string();
  };
  for (auto& standing : map.RandomMissions()) {
    if (!standing || standing->ItsFree()) continue;
    const RandomMatchSnapshot& match = *standing->RandomMatchSnapshot;
    // Any kind of match other than a challenge counts as an event here.
    bool isEvent = match.type != MatchTypes::CHALLENGE;
    all.push_back({match.id, isEvent ? "event" : MissionInfoWindow::BadgeOf(match.difficulty), match.missionNameKey,
                   roadOf(standing->pathId), match.endDate, standing->object});
    // Moves the entry just added to the front. After challenge c1, event e1 and event e2 the order
    // is e2, e1, c1.
    if (isEvent) std::rotate(all.begin(), all.end() - 1, all.end());
  }
  // Entries with an end time come first. The sort is stable, so events still lead within each
  // half, but an event without an end time falls behind a challenge that has one.
  std::stable_sort(all.begin(), all.end(), [](auto& a, auto& b) { return a.until.has_value() > b.until.has_value(); });
  // Chests are added after the sort, so they stand last and are the first to be cut when there are
  // more than MOST. A mission chest that was opened has its object switched off and is left out.
  for (auto& chest : map.Chests())
    if (chest && chest->object->IsActiveSelf() && chest->CanOpen())
      all.push_back(
          {chest->path->Id() + " " + chest->object->name, "chest", "_CHEST", chest->path->nameKey, {}, chest->object});
  if (all.size() > MOST) all.resize(MOST);
  return all;
}
