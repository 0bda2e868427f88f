#pragma once
#include "data/enums/FighterTypes.h"
#include "data/matches/MatchResult.h"

class BaseMatch;
class CampaignMatch;
class CombatManager;

// One match fought to its end without a window, in the running world: the computer plays both sides, or a record does.
class ArenaFight : public Mortal {
 public:
  using Snapshot = std::shared_ptr<MatchSnapshot>;
  static constexpr double LONGEST = 20 * 60;  // seconds of the stage

  // A team as a typical player brings it to that mission, drawn from the seed, which also is the fight's.
  static Snapshot Prepare(const CampaignMatch& mission, MatchDifficulties difficulty, uint32_t seed);
  // As players have them at that level: with items, and trained until the power is reached.
  static std::shared_ptr<FighterData> MakeGladiator(FighterTypes type, int power, int metaLevel);
  static void PlaceTeam(MatchSnapshot& match, const std::vector<FighterTypes>& classes, int power, int metaLevel);

  // Throws with the reason when the file is none.
  static std::shared_ptr<MatchResult> ReadRecord(const std::string& file);

  // With a diary every tick, draw and change is written down, so that two fights can be compared.
  explicit ArenaFight(Snapshot match, std::vector<std::string>* diary = nullptr);
  explicit ArenaFight(std::shared_ptr<MatchResult> record, std::vector<std::string>* diary = nullptr);
  ~ArenaFight() override;
  ArenaFight(const ArenaFight&) = delete;

  // Sent in when another round comes, one for each who has fallen; nobody else replaces them.
  std::vector<std::shared_ptr<FighterData>> reserve;

  bool Run();  // false when it has not ended in time
  bool HasWon() const;
  bool WentAsRecorded() const;  // true as well for one that was not
  int Turns() const;
  double Seconds() const;
  CombatManager& Combat() const { return *combat_; }
  static bool IsOpeningArena() { return isOpeningArena_; }  // which then needs no HUD

 private:
  void OpenArena();
  void SendReserve();
  void Listen();
  void WriteState();
  static inline bool isOpeningArena_ = false;
  Snapshot match_;
  std::shared_ptr<MatchResult> record_;
  std::vector<std::string>* diary_;
  CombatManager* combat_ = nullptr;
  double startedAt_ = 0;
};
