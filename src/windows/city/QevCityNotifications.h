#pragma once
#include "data/gladiators/FighterData.h"
#include "windows/common/VeltrinButton.h"

ENUM(CityNotice, int, Level, Weapon, Infirmary, Armory, SeasonPass)

// What waits for the player at home, counted by the records as they are.
struct CityNotices {
  int count = 0;
  std::shared_ptr<FighterData> fighter;  // Weapon: whom all that is new would suit, if it is one
  bool onlyHeroes = false;               // Level, Weapon: they live elsewhere
  static CityNotices Of(CityNotice notice);
};

// One of them in the city: seen while something waits, with how much, and the way there.
class QevCityNotifications : public Component {
 public:
  CityNotice notice = CityNotice::Weapon;
  DESCRIBED_CLASS(QevCityNotifications)

 protected:
  void OnStart() override;

 private:
  void OnClick(Object&);
  void Refresh();
};

// Asks them all now and then, and keeps their buttons above the chat. It stands on the grid that holds them.
class CityNotificationRound : public Component {
 public:
  static constexpr float BETWEEN = 0.5f;  // seconds
  static constexpr int MOST_IN_A_COLUMN = 5;
  static Event<> OnRound;
  DESCRIBED_CLASS(CityNotificationRound)

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  float waited_ = BETWEEN;
};
