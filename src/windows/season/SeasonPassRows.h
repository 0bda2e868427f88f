#pragma once
#include "engine/sound/clip.h"
#include "engine/ui/display.h"
#include "engine/ui/rows.h"
#include "engine/ui/text.h"
#include "engine/ui/token.h"
#include "rules/season/SeasonPassDefinitionSO.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/displays/Lights.h"

class QevBuyHardButton;
class SeasonPassMission;

// What a player did here changed the season.
struct SeasonPassSignals {
  static Event<> OnChanged;
  static void TellTooLate();  // the season has ended while the player was asked whether he pays
};

// A mission of the season: how far it is, and the way to its points.
class SeasonPassMissionUI : public Component {
 public:
  DESCRIBED_CLASS(SeasonPassMissionUI)
  void Initialize(const SeasonPassMission* mission, int slot);

 protected:
  void OnCreate() override;

 private:
  void OnComplete(Object&);
  void OnSkipped();
  void OnPointsTaken();
  int slot_ = 0;
  Ref<Text> m_titleName, m_missionName, m_coinsValue, m_points;
  Ref<Bar> m_missionCounter;
  Ref<Rect> m_counter, m_check;
  Ref<VeltrinButton> m_completeButton;
  Ref<QevBuyHardButton> m_completeByHardCoinsButton;
  Ref<SparkBurst> m_completeParticleSystem;
  AssetRef<SoundClip> completeSound{std::string("sounds/season-step")};
};

// One present of a stage.
class SeasonPassRewardsSlotUI : public Component {
 public:
  DESCRIBED_CLASS(SeasonPassRewardsSlotUI)
  void Initialize(const ChestReward::ChestRewardInfo& reward, bool isReached, bool isPremium, bool isClaimed);

 private:
  Ref<Slot> m_icon;
  Ref<Chip> m_quantity;
  Ref<Rect> m_checker, m_lock;
};

// A stage, with its presents for all and those of the pass.
class SeasonPassStageRewardsUI : public Component {
 public:
  DESCRIBED_CLASS(SeasonPassStageRewardsUI)
  float Initialize(const SeasonPassStage& stage, int index);  // how wide it is

 protected:
  void OnCreate() override;

 private:
  void OnClaim(Object&);
  int m_stageIndex = 0;
  RowList<SeasonPassRewardsSlotUI> m_freeRewardsSlots, m_premiumRewardsSlots;
  Ref<Rect> m_check, m_counter;
  Ref<Text> m_number;
  Ref<Chip> m_barStagesValue;  // the points that reach it
  Ref<VeltrinButton> m_claimRewardsButton;
};
