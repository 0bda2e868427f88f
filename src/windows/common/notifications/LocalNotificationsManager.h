#pragma once
#include "data/tasks/Task.h"
#include "engine/world/component.h"
#include "services/Reply.h"

class MultiplayerEvent;

// Reminders that the device shows while the game is closed: what the city has finished. They are scheduled when the
// game goes to the background and taken back when it returns. The player switches them on.
class LocalNotificationsManager : public Component {
 public:
  static constexpr const char* HERO_NOTIFICATION_KEY = "HERO_NOTIFICATION_KEY";
  static inline Ref<LocalNotificationsManager> Instance;

  void Initialize();  // once the device record is there: takes back what a game that was killed had scheduled
  static bool AreNotificationsEnabled();
  // On asks the device too, which may refuse; the answer is what holds from then on.
  static void ToggleNotifications(bool toggle, Reply<bool> then = {});
  static void AskToEnableNotifications();
  void ClearNotifications();  // those to come, and those that the player still has before him
  static void CancelDisplayedNotifications();

  void CreateLocalNotificationFromTask(const Veltrin::TaskManaging::Task& task);
  void CreateLocalNotificationFromMultiplayerEvent(const MultiplayerEvent& event);  // its next arena
  void CreateLocalNotifcationForMultiplayerTournament(DateTime end);                // the league's week
  // For a hero on trial, whether or not the others are switched on.
  void CreateLocalNotificationForHeroDemo(DateTime date, const std::string& preset);
  // Empty for tasks that nobody needs to be told of.
  static std::string GetBodyForNotification(const Veltrin::TaskManaging::Task& task);
  DESCRIBED_CLASS(LocalNotificationsManager)

 protected:
  void OnCreate() override { Instance = this; }
  void OnPause(bool paused) override;
  void OnQuit() override;

 private:
  void ScheduleAll();
  void CreateNotification(DateTime at, const char* titleKey, const std::string& body);
};
