/*
 * Shows and changes two switches, one for the device's reminders and one for war orders, kept with
 * the player's data on the server, and opens the news. OnEnable shows what is known and asks for
 * the rest. A flip by the player goes through Await, which marks the switch as waiting and starts
 * a time limit; the answer stops that limit and Show puts the switch where it belongs. Switches
 * are set quietly, so that showing a state is not taken for a press.
 */
#include "windows/common/options/NotificationsPanel.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "engine/ui/motion.h"
#include "services/Backend.h"
#include "services/LocalNotifications.h"
#include "services/Services.h"
#include "services/backend/PlayerRequests.h"
#include "windows/common/AwaitedAnswer.h"
#include "windows/common/news/NewsWindows.h"
#include "windows/common/notifications/AndroidPermissionWindow.h"
#include "windows/common/notifications/LocalNotificationsManager.h"
#include "windows/common/options/OptionRecord.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/popups/WhyNot.h"

DESCRIBE(NotificationsPanel) {
  type.Base<Component>();
  FIELDS(notificationsToggle, warOrdersPush, newsRow, newsButton);
}

void NotificationsPanel::OnCreate() {
  notificationsToggle->onChange.Add(this, &NotificationsPanel::ToggleLocalNotifications);
  newsButton->OnClickEvent.Add(this, [](Object&) { QevWindow::Of<LastsNewsWindow>().Open(); });
  warOrdersPush->onChange.Add(this, &NotificationsPanel::ToggleWarOrderPush);
}

void NotificationsPanel::OnEnable() {
  Motion::SlideIn(*Get<Rect>(), {-30, 0}, 0.2f);
  notificationsToggle->SetQuietly(OptionRecord::Device().localNotifications);
  newsRow->SetActive(LastsNewsWindow::Current());
  // What was promised on another day may be impossible today.
  if (OptionRecord::Device().localNotifications && Services::Exist())
    Services::Get().notifications.AskPermission({this, [this](bool allowed) {
                                                   if (!allowed) notificationsToggle->SetQuietly(false);
                                                 }});
  // Goes on until AskForWarOrders succeeds; without Services nobody is asked and the switch keeps
  // waiting.
  warOrdersPush->waiting = true;
  if (Services::Exist()) AskForWarOrders();
}

// Runs again UNTIL_NEXT, 5 seconds, after a failure for as long as the panel is active. Meanwhile
// the switch is not interactable and still counts as waiting.
void NotificationsPanel::AskForWarOrders() {
  constexpr float UNTIL_NEXT = 5;
  WhyNot::Say(*warOrdersPush, VeltrinLocalization::Get("INTERNET_CONNECTION_ERROR"));
  Services::Get().backend.Ask(GetUserData{CurrentGame::UserId(), {WAR_ORDERS}},
                              {this, [this](const auto& result) {
                                 warOrdersPush->interactable = result.IsSuccess();
                                 if (!result.IsSuccess()) {
                                   // Whoever has left the page meanwhile is answered when he opens it again.
                                   if (object->IsActive()) After(UNTIL_NEXT, [this] { AskForWarOrders(); });
                                   return;
                                 }
                                 auto kept = result.answer.data.find(WAR_ORDERS);
                                 // A player without the entry counts as off; the text must be
                                 // exactly "True", as ToggleWarOrderPush writes it.
                                 warOrdersPush->SetQuietly(kept != result.answer.data.end() && kept->second == "True");
                                 warOrdersPush->waiting = false;
                               }});
}
// The player may have been in the device's own settings.
void NotificationsPanel::OnPause(bool paused) {
  if (!paused) notificationsToggle->SetQuietly(OptionRecord::Device().localNotifications);
}

// The old limit is stopped first, or the one from an earlier press could set the switch back while
// the new one waits.
void NotificationsPanel::Await(Toggle& toggle, RoutineHandle& limit, bool before) {
  limit.Stop();
  toggle.waiting = true;
  limit = After(AwaitedAnswer::LONGEST, [&toggle, before] { Show(toggle, before); });
}
void NotificationsPanel::Show(Toggle& toggle, bool on) {
  toggle.waiting = false;
  toggle.SetQuietly(on);
}

void NotificationsPanel::ToggleLocalNotifications(bool on) {
  // The switch has already flipped when this is called, so its former state is !on: turned on and
  // left unanswered, it goes back to off.
  Await(*notificationsToggle, notificationsLimit_, !on);
  LocalNotificationsManager::ToggleNotifications(on, {this, [this, on](bool enabled) {
                                                        notificationsLimit_.Stop();
                                                        Show(*notificationsToggle, enabled);
                                                        // Permission matters only for switching on, so
                                                        // turning the reminders off does not open the
                                                        // window.
                                                        if (on && !enabled) AskForPermission();
                                                      }});
}

// What he has allowed in the meantime is tried at once.
void NotificationsPanel::AskForPermission() {
  // Calls ToggleNotifications directly and not ToggleLocalNotifications, so a second refusal does
  // not open this window again. The Ref is tested because the panel may be gone by then.
  auto tryAgain = [self = Ref(this)] {
    if (self)
      LocalNotificationsManager::ToggleNotifications(
          true, {self.Get(), [self](bool enabled) { self->notificationsToggle->SetQuietly(enabled); }});
  };
  QevWindow::Of<AndroidPermissionWindow>().Open(VeltrinLocalization::Get("REMINDERS_BLOCKED_TITLE"),
                                                VeltrinLocalization::Get("REMINDERS_BLOCKED_BODY"), tryAgain);
}

void NotificationsPanel::ToggleWarOrderPush(bool subscribe) {
  Await(*warOrdersPush, warOrdersLimit_, !subscribe);
  UpdateUserData change{{{WAR_ORDERS, subscribe ? "True" : "False"}}, {}};
  Services::Get().backend.Ask(change, {this, [this, subscribe](const auto& result) {
                                         warOrdersLimit_.Stop();
                                         // A failure brings back the former state: unsubscribing
                                         // without success compares false with false and shows on,
                                         // while with success it compares true with false and
                                         // shows off.
                                         Show(*warOrdersPush, result.IsSuccess() == subscribe);
                                         ErrorMessageManager::ShowRefusal(result.IsSuccess(),
                                                                          "GENERAL_CONNECTION_ERROR");
                                       }});
}
