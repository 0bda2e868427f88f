#pragma once
#include "engine/base/date.h"
#include "engine/ui/rows.h"
#include "windows/common/VeltrinButton.h"

class Image;
class Text;

// Something that waits on the map. A press takes the camera there.
class MapNotification : public Component {
 public:
  struct Waiting {
    std::string id;
    std::string icon;
    std::string titleKey, roadKey;
    std::optional<DateTime> until;
    Ref<Object> place;
  };
  void Show(const Waiting& waiting);
  void RefreshTime();
  DESCRIBED_CLASS(MapNotification)

 protected:
  void OnCreate() override;

 private:
  Waiting waiting_;
  Ref<Image> icon;
  Ref<Text> title, road, timeLeft;
};

// What waits on all open roads besides the missions, opened and closed by its buttons.
class MapNotifications : public Component {
 public:
  DESCRIBED_CLASS(MapNotifications)
  void Refresh();  // after something has come or gone

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  static std::vector<MapNotification::Waiting> Collect();
  void Open();
  void Close();
  void CountNew(const std::vector<MapNotification::Waiting>& all);
  Ref<VeltrinButton> notificationsBtn, hideNotificationsBtn;
  Ref<Object> notificationsList, count;
  RowList<MapNotification> waiting;
};
