/*
 * Declares the window for the clan's last war and its two sections, outcome and earnings, which
 * both receive the same ClanWarHistory through Initialize.
 */
#pragma once
#include "engine/ui/display.h"
#include "engine/ui/text.h"
#include "windows/clan_wars/ClanWarsInfoWindow.h"
#include "windows/clan_wars/ClanWarsScore.h"

// How a war has ended.
class ClanWarsLastWarInfoSection : public Component {
 public:
  DESCRIBED_CLASS(ClanWarsLastWarInfoSection)
  void Initialize(const ClanWarHistory& war);
  // Static, so that ClanWarShare can pick its bonus by the same rule. The war must have two teams.
  static ClanWarsManager::Result ResultOf(const ClanWarHistory& war);

 protected:
  void OnCreate() override;

 private:
  Ref<ClanWarsScore> score;
  Ref<VeltrinButton> ownClan, enemyClan;  // their pages
  // Set by Initialize and read when a clan's button is pressed, so a press leads to the clans of
  // the war shown last.
  std::string ownId_, enemyId_;
  Ref<Text> resultText, when;
};

// What it has brought the player, and his clan.
class ClanWarShare : public Component {
 public:
  DESCRIBED_CLASS(ClanWarShare)
  void Initialize(const ClanWarHistory& war);

 protected:
  void OnCreate() override;

 private:
  // A copy of its own, passed to the ranking window at a press.
  ClanWarHistory war_;
  Ref<Text> bronzeRewardText, silverRewardText, goldRewardText, userClanExpEarned, userClanFameEarned;
  Ref<Text> currentExpEarned, currentWinningBonusExpEarned, currentTotalExp;
  Ref<Text> currentFameEarned, currentWinningBonusFameEarned, currentTotalFame;
  Ref<VeltrinButton> lastWarRanking;
};

// The last war that the clan has fought.
class ClanWarsPreviousInfoWindows : public QevWindow {
 public:
  DESCRIBED_CLASS(ClanWarsPreviousInfoWindows)
  void Open() override;
  void Close(bool withAnimation) override;

 private:
  void AskForWars();
  void Show(const ClanWarHistory* war);  // none, or not yet
  Ref<ClanWarsTutorialComponent> tutorial;
  Ref<ClanWarsLastWarInfoSection> lastWarInfo;
  Ref<ClanWarShare> share;
  Ref<Text> noWars;
  // Remembers between Open and Close whether to lead back to the clan's page.
  bool openedFromClanWindow = false;
};
