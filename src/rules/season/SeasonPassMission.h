#pragma once
#include "data/live_ops/SeasonPassData.h"

ENUM(SeasonPassMissionCategory, int32_t, None, WinBattle, Combat, City)

// Something to do for points, in several difficulties; all lists go by them. How far the player is, his season knows,
// while the mission is one of its three.
class SeasonPassMission : public Described {
 public:
  std::string m_uniqueId;
  std::string m_titleKey;  // of those that need no words of their own
  std::vector<int> m_targetQuantities;
  std::vector<int> m_scores;
  std::vector<int> m_skipCost;  // in hard coins; 0: nothing
  SeasonPassMissionCategory m_category = SeasonPassMissionCategory::None;
  std::vector<int> m_minHqLevel, m_maxHqLevel;  // between which it is drawn; 0: no bound
  std::vector<float> m_weights;                 // how often each is drawn
  std::vector<Flag> m_enabledDifficulties;
  DESCRIBED_CLASS(SeasonPassMission)

  int GetDifficultyCount() const { return int(m_targetQuantities.size()); }
  bool IsDifficultyEnabled(int difficulty) const;
  bool CanBeUsed(int userLevel, int difficulty) const;
  bool IsWhole() const;  // no list is longer than another

  int GetCurrentDifficulty() const { return Record().m_difficulty; }
  int GetCurrentQuantity() const { return Record().m_value; }
  int GetTargetQuantity() const { return At(m_targetQuantities); }
  int GetScore() const { return At(m_scores); }
  int GetSkipCost() const { return At(m_skipCost); }
  bool IsCompleted() const { return GetCurrentQuantity() >= GetTargetQuantity(); }
  virtual std::string GetLocalizedText() const;

  // "Balance/SeasonMissions".
  using List = std::vector<std::unique_ptr<SeasonPassMission>>;
  static const List& GetAll();
  static const SeasonPassMission* Find(const std::string& id);

 private:
  const SeasonPassMissionData& Record() const;
  int At(const std::vector<int>& values) const;
};
