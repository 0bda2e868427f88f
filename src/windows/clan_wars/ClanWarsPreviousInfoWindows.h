#pragma once
#include "engine/ui/display.h"
#include "engine/ui/rows.h"
#include "engine/ui/text.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "windows/common/QevWindow.h"
#include "windows/common/displays/UIClanBanner.h"

// A war that is over.
class ClanWarsLastWarInfoSection : public Component {
 public:
  DESCRIBED_CLASS(ClanWarsLastWarInfoSection)
  void Initialize(const ClanWarHistory& war);

 protected:
  void OnCreate() override;

 private:
  ClanWarHistory war_;
  Ref<Sign> resultText;
  Ref<UIClanBanner> enemyFlag;
  Ref<Text> enemyName, when, points, currentExpEarned, currentFameEarned;
};

// The wars that the clan has fought, the newest first; each leads to who has won what in it.
class ClanWarsPreviousInfoWindows : public QevWindow {
 public:
  DESCRIBED_CLASS(ClanWarsPreviousInfoWindows)
  void Open() override;

 private:
  RowList<ClanWarsLastWarInfoSection> wars;
  Ref<Text> noWars;
};
