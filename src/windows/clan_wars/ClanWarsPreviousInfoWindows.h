#pragma once
#include "engine/ui/display.h"
#include "engine/ui/rows.h"
#include "engine/ui/text.h"
#include "windows/clan_wars/ClanWarsInfoWindow.h"
#include "windows/common/displays/UIClanBanner.h"

// A war that is over.
class ClanWarsLastWarInfoSection : public Component {
 public:
  std::function<void()> onChosen;
  DESCRIBED_CLASS(ClanWarsLastWarInfoSection)
  void Initialize(const ClanWarHistory& war);
  void Mark(bool isChosen);
  static ClanWarsManager::Result ResultOf(const ClanWarHistory& war);

 protected:
  void OnCreate() override;

 private:
  Ref<Sign> resultText;
  Ref<UIClanBanner> enemyFlag;
  Ref<VeltrinButton> enemyClan;  // its page
  std::string enemyId_;
  Ref<Text> enemyName, when, points;
};

// What it has brought the player, and his clan.
class ClanWarShare : public Component {
 public:
  DESCRIBED_CLASS(ClanWarShare)
  void Initialize(const ClanWarHistory& war);

 protected:
  void OnCreate() override;

 private:
  ClanWarHistory war_;
  Ref<Text> bronzeRewardText, silverRewardText, goldRewardText, userClanExpEarned, userClanFameEarned;
  Ref<Text> currentExpEarned, currentWinningBonusExpEarned, currentTotalExp;
  Ref<Text> currentFameEarned, currentWinningBonusFameEarned, currentTotalFame;
  Ref<VeltrinButton> lastWarRanking;
};

// The wars that the clan has fought, the newest first.
class ClanWarsPreviousInfoWindows : public QevWindow {
 public:
  DESCRIBED_CLASS(ClanWarsPreviousInfoWindows)
  void Open() override;
  void Close(bool withAnimation) override;

 private:
  void AskForWars();
  void Show(const std::vector<ClanWarHistory>& all);
  void Choose(int index);
  std::vector<ClanWarHistory> all_;
  Ref<ClanWarsTutorialComponent> tutorial;
  RowList<ClanWarsLastWarInfoSection> wars;
  Ref<ClanWarShare> share;
  Ref<Text> noWars;
  bool openedFromClanWindow = false;
};
