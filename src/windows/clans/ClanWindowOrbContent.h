#pragma once
#include "data/enums/ResourceTypes.h"
#include "engine/ui/button.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/rows.h"
#include "engine/ui/text.h"
#include "windows/clans/ClanWindow.h"

class ClanBuilding;

// What the orbs of one colour bring now.
struct ClanBonusOffer {
  static constexpr int LEVELS = 5;
  int held = 0, most = 0;  // that one bonus can take
  int cost = 0;            // of the highest level that they complete
  float levels = 0;        // that they complete, and how far they are towards the next
  int openLevels = 0;      // that the Clan Hall allows
  float value = 0;         // at that level; at the first one while they complete none
  double secondsLeft = 0;  // of the bonus that runs; 0: none
  double seconds = 0;      // that one lasts
  std::array<float, LEVELS> values{};
  int Level() const { return int(levels); }
  static ClanBonusOffer Of(const ClanBuilding& building, ResourceTypes orb);
  static float GetLevelCanBeCompletedWithOrbs(const std::vector<int>& costs, int orbs);
};

// The card of one colour.
class ClanWindowOrbContentOrbsBonusBar : public Component {
 public:
  Event<ResourceTypes> OnClickActivate, OnClickDeactivate;
  DESCRIBED_CLASS(ClanWindowOrbContentOrbsBonusBar)
  void Initialize(ResourceTypes orb, const ClanBonusOffer& offer, bool anotherRuns);

 protected:
  void OnCreate() override;

 private:
  ResourceTypes orbsType{};
  Ref<Image> orb;
  Ref<Chip> quantity;
  Ref<Text> bonusValue, bonusName, description, lasts;
  RowList<Rect> levelSliders;
  Ref<Rect> running;
  Ref<Bar> bonusReaminingValue;
  Ref<Button> activateButton;
  Ref<VeltrinButton> deactivateButton;
};

// The Clan Hall's orbs: four bonuses of which one runs at a time, and the way to more orbs.
class ClanWindowOrbContent : public ClanWindowBaseContent {
 public:
  DESCRIBED_CLASS(ClanWindowOrbContent)
  void Initialize(ClanWindow& window) override;
  void Show() override;
  // How many the player may ask for: his Clan Hall has no room for more.
  static int GetQuantityToAskToClan();

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  void ShowBonuses(const ClanBuilding* building);
  void ShowFoot(const ClanBuilding& building);
  void OnClickActivateBonus(ResourceTypes orb);
  void OnClickDeactivate(ResourceTypes orb);
  void OnAskClanButtonClicked(Object&);
  void SendClanOrbRequest(const std::string& message);
  Ref<Object> noHall;  // says where orbs are kept
  RowList<ClanWindowOrbContentOrbsBonusBar> bonusBars;
  Ref<Text> storage;  // in the window's foot, as are the next two
  Ref<Rect> storageBar;
  Ref<VeltrinButton> askClanButton;
};
