#pragma once
#include "data/matches/ReplayMatchInfo.h"
#include "engine/world/component.h"

class AbstractFighter;
class CombatManager;
struct MatchResult;

// Writes down what the player does in a fight, by the fight's logical clock, and does it again at the same ticks. Marks
// of where everybody stood and how they were tell when a repeated fight goes another way.
class ReplayManager : public Component {
 public:
  int ticksToSaveVerificationInfo = 120;  // 0: only at the end
  Event<> OnReplayFinished;
  Event<> OnReplayVerificationFailed;
  DESCRIBED_CLASS(ReplayManager)

  // A skill as it was used: what, by whom, on whom and where.
  struct SkillUse {
    std::string skill;
    AbstractFighter* executer = nullptr;
    AbstractFighter* target = nullptr;
    vec3 position{0};
  };
  static inline std::function<void(const SkillUse&)> ApplySkill;  // whoever knows skills
  void RecordSkill(const SkillUse& use, bool interrupted, bool immediately);

  void StartRecording(CombatManager& combat);
  void StopRecording(MatchResult& result);
  void StartReplay(CombatManager& combat, std::shared_ptr<ReplayMatchInfo> record);
  void StopReplay();
  bool IsRecording() const { return isRecording_; }
  bool IsPlaying() const { return isPlaying_; }
  bool IsInvalid() const { return replayInvalidDetected_; }

  static std::string GetFighterId(const AbstractFighter& fighter);
  AbstractFighter* SearchFighter(const std::string& id) const;

 protected:
  void OnDestroy() override;

 private:
  void OnTick(int tick);
  void OnOrder(AbstractFighter& fighter, AbstractFighter& enemy, bool interrupted);
  void OnAutoMode(bool on);
  void Write(int tick, ReplayAction action);
  void TakeMark(int tick);
  void CheckMark(int tick);
  void RunActions(int tick);
  void Run(const ReplayAction& action);
  void PutInPlace(const ReplayAction& action) const;

  Ref<CombatManager> combat_;
  std::shared_ptr<ReplayMatchInfo> record_;
  bool isRecording_ = false;
  bool isPlaying_ = false;
  bool auto_ = false;  // the computer uses the player's skills, which it will do again by itself
  bool replayInvalidDetected_ = false;
};
