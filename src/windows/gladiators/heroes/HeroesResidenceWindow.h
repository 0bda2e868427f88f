#pragma once
#include "engine/ui/rows.h"
#include "windows/common/QevWindow.h"

class Bar;
class HeroFigtherSO;
class HeroTokens;
class HeroUnlockButton;
class Image;
class Text;
class Thumbnail;
struct HeroOffer;

// A hero in the hall: how it fares, or what it takes to win it over. Pressed, it tells more.
class HeroesResidenceTemplate : public Component {
 public:
  DESCRIBED_CLASS(HeroesResidenceTemplate)
  void Initialize(const HeroFigtherSO& hero);

 protected:
  void OnCreate() override;

 private:
  void OnClickHero(Object&);
  void UnlockMode(const HeroOffer& offer);
  Ref<Thumbnail> fullBody;
  Ref<Text> heroName, powerTxt, rankTxt, statusTxt, comingSoon;
  Ref<Image> expIcon, statusImg;
  Ref<Bar> expSlider, healthSlider;
  Ref<Object> unlockGameObject, lockGameObject, levelUpBadge, lockImage;
  Ref<HeroTokens> heroResources;
  Ref<HeroUnlockButton> unlockButton;
  const HeroFigtherSO* hero = nullptr;
};

// Explains heroes to whoever has just built their hall.
class HeroesTutorialWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(HeroesTutorialWindow)
};

// The hall of heroes: those whom the player has, and those who can be won over.
class HeroesResidenceWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(HeroesResidenceWindow)
  void Open() override;  // and when it comes back from below another window

 private:
  RowList<HeroesResidenceTemplate> heroes;
};
