#pragma once
#include "data/matches/ReplayMatchInfo.h"
#include "engine/world/component.h"
#include "rules/fight/SoftOrderSystem.h"

class AbstractFighter;
class ActiveSkillSO;
class CombatManager;
struct MatchResult;

// Writes down what the player does in a fight, by the fight's logical clock and the steps of the stage since its last
// tick, and does it again at the same moments. Marks of where everybody stood and how they were tell when a repeated
// fight goes another way.
class ReplayManager : public Component {
 public:
  int ticksToSaveVerificationInfo = 120;  // 0: only at the end
  Event<> OnReplayFinished;
  Event<> OnReplayVerificationFailed;
  DESCRIBED_CLASS(ReplayManager)

  void StartRecording(CombatManager& combat);
  void StopRecording(MatchResult& result);
  void StartReplay(CombatManager& combat, std::shared_ptr<ReplayMatchInfo> record);
  void StopReplay();
  bool IsRecording() const { return isRecording_; }
  std::shared_ptr<ReplayMatchInfo> RecordSoFar() const { return isRecording_ ? record_ : nullptr; }
  bool IsPlaying() const { return isPlaying_; }
  bool IsInvalid() const { return replayInvalidDetected_; }

  static std::string GetFighterId(const AbstractFighter& fighter);
  AbstractFighter* SearchFighter(const std::string& id) const;

 protected:
  void OnFrame() override;
  void OnLateFrame() override;
  void OnDestroy() override;

 private:
  // When something was done: so many steps after the tick.
  struct Moment {
    int tick = 0;
    int steps = 0;
    bool isAfter = false;  // the last of them, and before the next
    auto operator<=>(const Moment&) const = default;
  };
  void RecordSkill(const ActiveSkillSO& skill, AbstractFighter& executer, AbstractFighter* target, vec3 position);
  void OnOrderCancelled(AbstractFighter& fighter);
  void BeginStep();
  Routine ActAfterStep();
  bool IsSomethingDue() const;
  void RunWhatIsDue();
  void RunSkill(const ReplayAction& action);
  void OnTick(int tick);
  void OnOrder(AbstractFighter& fighter, const OrderPtr& given);
  void OnAutoMode(bool on);
  void Write(int tick, ReplayAction action);
  void TakeMark(int tick);
  void CheckMark(int tick);
  void Run(const ReplayAction& action);
  void PutInPlace(const ReplayAction& action) const;

  Ref<CombatManager> combat_;
  std::shared_ptr<ReplayMatchInfo> record_;
  Moment now_;  // of the present step, before anybody has done anything in it
  std::vector<std::pair<Moment, ReplayAction>> coming_;
  bool isRecording_ = false;
  bool isPlaying_ = false;
  bool auto_ = false;  // the computer uses the player's skills, which it will do again by itself
  bool replayInvalidDetected_ = false;
};
