#pragma once
#include "engine/ui/button.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/rows.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/displays/FighterQuantityCounter.h"
#include "windows/common/displays/Lights.h"
#include "windows/common/displays/UIClanBanner.h"
#include "windows/common/popups/ErrorMessageManager.h"

// What the colour of its holder is called on the signs of an arena.
const char* SignColour(CapturePointOwner owner);

// How far an arena leans to either side. Both pull at one bar; their banners mark from where on it is theirs.
class ClanWarsCapturePointScoreComponent : public Component {
 public:
  static constexpr float SLIDER_ANIMATION_TIME = 1.15f, SCORE_ANIMATION_TIME = 0.6f;
  DESCRIBED_CLASS(ClanWarsCapturePointScoreComponent)
  // The latest score is what the player's last fight has just won: the bar runs from where it was.
  void Configure(const ClanWarsCapturePoint& point, int latestUserScore);

 protected:
  void OnEnable() override { shown_ = nullptr; }  // whoever comes back has seen what he won

 private:
  float LeanOf(float score) const;  // -1: all theirs, 1: all the player's clan's
  void SetBars(float score);        // the player's clan's points, or below 0 the enemy's
  void Move(const ClanWarsCapturePoint& point, float to, int latest);
  Ref<UIClanBanner> myFlag, enemyFlag, myMarkFlag, enemyMarkFlag;
  Ref<Rect> myMark, enemyMark, myBar, enemyBar;
  Ref<Text> myName, enemyName, sentence, myPoints, enemyPoints, myDeadZone, enemyDeadZone, latestScore;
  Ref<Image> myLaurel, enemyLaurel;  // of whoever holds it
  Ref<Glow> myGlow, enemyGlow;       // likewise
  Ref<Mark> swords;                  // in his colour
  float score_ = 0, goal_ = 0;       // where it is, and where it moves to
  int myMost_ = 1, enemyMost_ = 1;
  Ref<const ClanWarsCapturePoint> shown_;
};

// Somebody who has fought for the arena.
class ClanWarsCapturePointAttackEntryComponent : public Component {
 public:
  DESCRIBED_CLASS(ClanWarsCapturePointAttackEntryComponent)
  void Configure(int index, const ClanWarDetails::WarAttackerEntry& entry);

 private:
  Ref<Text> indexText, attackerName, attackAmount, score;
  Ref<UIClanBanner> flag;
};

// One arena beside the map: how it stands, what a win there brings, who has fought for it, and the ways to a fight and
// to an order for the clan.
class ClanWarsCapturePointWindows : public Component {
 public:
  Event<> OnClose;
  DESCRIBED_CLASS(ClanWarsCapturePointWindows)
  void Open(ClanWarsCapturePoint& point);
  void Close();
  bool IsOpen() const { return object->IsActiveSelf(); }

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void ShowLoading(bool on);
  void Refresh();
  void ShowInfo();
  void SetLeaderBoardState(bool on);
  void SetButtons();
  void OnClickCombatButton(Object&);
  void OnClickGiveOrdersButton(Object&);
  Ref<ClanWarsCapturePointScoreComponent> scoreComponent;
  Ref<Object> loading, content, battleHistoric;
  Ref<Object> capturePointInfo, error, anyClass, atMost;
  Ref<Image> difficultyImage, rewardImage;
  Ref<Text> difficultyName, amountOfPointsPerSample, rewardQuatity, fameQuatity, xpQuatity;
  RowList<FighterQuantityCounter> counters;
  RowList<ClanWarsCapturePointAttackEntryComponent> entries;
  Ref<VeltrinButton> playButton, actionButton, giveOrdersButton, closeButton;
  Ref<ClanWarsCapturePoint> cachedCapturePoint;
  std::vector<FighterClassRestrictionsSV> restrictions_;
  bool showsFighters_ = false;
  Ref<ErrorMessageManager> refusals_;
  float refusalsAt_ = 0;  // where they stand elsewhere
};
