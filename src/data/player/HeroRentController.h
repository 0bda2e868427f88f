#pragma once
#include "engine/base/date.h"
#include "engine/files/assets.h"
#include "engine/world/component.h"

struct FighterData;

// Which heroes are lent, and for how long each.
class HeroRentSettings : public DataAsset {
 public:
  std::vector<std::string> heroes;  // their presets
  int minutesForEveryHero = 1440;
  int minutesForHeroDebug = 2;
  DESCRIBED_CLASS(HeroRentSettings)
};

// For some days the player may fight with heroes that he does not own, one after the other. It begins once in a
// player's life and then runs on server time, whatever is switched later.
class HeroRentController : public Component {
 public:
  static Ref<HeroRentController> Instance;
  // The gladiators' rules plug in: the record of a hero for a fight at that level.
  static std::function<std::shared_ptr<FighterData>(const std::string& hero, int metaLevel)> makeHero;

  std::vector<std::string> HeroesToRent;
  Event<> OnDemoHeroChange;  // another hero is on offer, or none any more
  // At that moment the player should hear of that hero, wherever he is.
  Event<DateTime, const std::string&> OnNotificationWanted;
  void CreateHeroesNotifications();  // asks for it for all that are still to come

  void Initialized(bool isRentHeroesActive);  // once the downloaded content is there
  void StartHeroDemo();
  bool HasAHeroToTest() const { return m_hasAHeroToTest; }
  bool HeroRentFinish() const { return m_heroRentFinish; }
  int CurrentHeroIndex() const { return m_currentHeroIndex; }
  const std::string& GetCurrentHero() const { return HeroesToRent.at(size_t(m_currentHeroIndex)); }
  TimeSpan GetTimeRemainingInCurrentHero() const;
  std::shared_ptr<FighterData> GetCurrentHeroData(int metaLevel) const;  // never part of the save
  DESCRIBED_CLASS(HeroRentController)

 protected:
  void OnCreate() override;
  void OnFrame() override;
  void OnPause(bool paused) override {
    if (paused) CreateHeroesNotifications();
  }

 private:
  DateTime EndOfHero(int index) const;
  int m_minutesForHero = 0;
  int m_currentHeroIndex = -1;
  bool m_hasAHeroToTest = false;
  bool m_heroDemoStart = false;
  bool m_heroRentFinish = false;
};
