#pragma once
#include "engine/ui/rows.h"
#include "windows/common/QevWindow.h"

class Chip;
class HeroFigtherSO;
class Text;
class Thumbnail;

// Heroes who fight for a player for a day each (HeroRentController).
namespace HeroRent {
const HeroFigtherSO* Find(const std::string& preset);
std::vector<const HeroFigtherSO*> GetHeroes();  // in the order in which they come
}  // namespace HeroRent

// One of them: who was there already, who fights now, who comes next; later ones are a secret.
class HeroRentWindowButton : public Component {
 public:
  enum class State { Enjoyed, Current, Next, Hidden };
  static State StateOf(int index, int current);
  DESCRIBED_CLASS(HeroRentWindowButton)
  void Initialize(const HeroFigtherSO& hero, State state);
  Event<const HeroFigtherSO&> OnButtonClicked;

 protected:
  void OnCreate() override;

 private:
  const HeroFigtherSO* m_currentHero = nullptr;
  Ref<Thumbnail> m_heroImage;
  Ref<Object> m_checkGameObject, m_questionGameObject;
};

class HeroRentWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(HeroRentWindow)
  void Open() override;

 protected:
  void OnCreate() override;

 private:
  void Show(const HeroFigtherSO& hero);
  void OnHeroToRentChange();
  void SetTimer();
  Ref<Thumbnail> m_currentHeroImage;
  Ref<Text> m_currentHeroName, m_heroDescription, m_next, m_timeRemaining;
  Ref<Object> m_howToFight;  // only of the hero who is here
  RowList<HeroRentWindowButton> m_heroesButtons;
  RoutineHandle ticks_;
};

// Its door in the city, with the hero's face and the time that is left. It is there as long as a hero is.
class HeroRentButton : public Component {
 public:
  DESCRIBED_CLASS(HeroRentButton)

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  void SetTimer();
  void ShowHero();
  Ref<Thumbnail> m_heroImage;
  Ref<Chip> m_timeRemaining;
};

// When the last one has gone home: how to win them over for good. Seen once.
class HeroRentFinishWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(HeroRentFinishWindow)
  static bool IsDue();
  static bool OpenAutomaticallyIfNeeded();  // whether it did
  void Open() override;
  void Close(bool withAnimation) override;

 private:
  RowList<Thumbnail> m_images;
};
