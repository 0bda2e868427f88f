#pragma once
#include "rules/season/SeasonPassMission.h"

// The three missions that are open, and which one comes next: rather what was seldom open in this season. The season's
// record keeps them.
class SeasonPassMissionSystem {
 public:
  static constexpr int ACTIVE_MISSIONS = SeasonPassData::MISSION_SLOTS;
  using CategoryWeights = std::map<SeasonPassMissionCategory, float>;
  struct Draw {
    const SeasonPassMission* mission = nullptr;
    int difficulty = 0;
  };

  explicit SeasonPassMissionSystem(const CategoryWeights& weights) : weights_(weights) {}

  // Fills places that are empty, or whose mission is gone from the table.
  void Initialize(SeasonPassData& season, int userLevel) const;
  void AssignNewRandomMissionToSlot(SeasonPassData& season, int slot, int userLevel) const;
  // False when that difficulty isn't there for it: the place keeps its mission then.
  static bool AssignMissionToSlot(SeasonPassData& season, int slot, const SeasonPassMission& mission, int difficulty);

  // One that isn't open, or any where nothing else fits the player; none only when there are no missions at all.
  Draw GetRandomMission(const SeasonPassData& season, int userLevel) const;
  SeasonPassMissionCategory GetRandomCategory() const;
  // For whoever balances the missions: draws so many, and tells how often each came. Restricted, as a player of that
  // level gets them; otherwise out of all.
  std::vector<std::string> TestMissionProbabilities(int rolls, bool useRestrictions, int playerLevel) const;

 private:
  const CategoryWeights& weights_;
};
