#pragma once
#include "engine/ui/toggle.h"
#include "windows/common/VeltrinButton.h"

// What may reach the player from outside. A switch waits while the device or the server has not answered.
class NotificationsPanel : public Component {
 public:
  static constexpr const char* WAR_ORDERS =
      "ClanWarsOrderPush";  // the player's data on the server: who sends them asks
  DESCRIBED_CLASS(NotificationsPanel)

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnPause(bool paused) override;

 private:
  // Until the answer comes; after a while it is what it was before.
  void Await(Toggle& toggle, RoutineHandle& limit, bool before);
  static void Show(Toggle& toggle, bool on);
  void ToggleLocalNotifications(bool on);
  void AskForPermission();
  void AskForWarOrders();
  void ToggleWarOrderPush(bool subscribe);
  Ref<Toggle> notificationsToggle, warOrdersPush;
  RoutineHandle notificationsLimit_, warOrdersLimit_;
  Ref<Object> newsRow;
  Ref<VeltrinButton> newsButton;
};
