#pragma once
#include "core/FSM.h"
#include "windows/fight/playing/FighterWidgets.h"
#include "windows/fight/playing/SkillCombatInfo.h"

// Shows how a skill is aimed: who may be meant, whom the finger means, where it cannot go. What is allowed is decided
// by SkillsManager; a finger that stays down slows the fight and draws a line.
class ApplyingSkillState : public FSM::FSMState {
 public:
  struct Entry {
    ActiveSkillSO* skill = nullptr;
    SkillCombatInfo* skillCombatInfo = nullptr;  // its button
  };
  static constexpr float timeTouchingUmbral = 0.5f;
  static constexpr const char *executerSelectedParticles = "sparks", *slomotionEnterSound = "swing";
  FSM::FSMState* combatState = nullptr;  // to which it goes back
  void Init() override;
  void Enter(const FSMParameters& parameters) override;
  void Exit(FSMState* nextState) override;
  void OnFrame() override;
  ActiveSkillSO* Skill() const { return skill_; }

 private:
  using ColorScheme = FighterWorldMarker::ColorScheme;
  ColorScheme GetColorScheme() const;
  bool MayGoAnywhere() const { return skill_->skillTarget == SkillTarget::FLOOR; }  // all cells have to be seen then
  void HandleOnExecuterSelected(AbstractFighter& fighter);
  void HandleOnSkillStatusChanged(SkillCombatInfo& button, ActiveSkillSO& skill, bool selected);
  void HandleOnKilled(AbstractFighter& fighter);
  void HandleOnSkillTargetChange(AbstractFighter* now, AbstractFighter* before);
  void UpdateExecuterMarker(bool thereAreTargets);
  void MarkCandidates();
  void MarkFinger();
  void HoldFinger();
  void ResetMarkers();
  void Slowmotion();
  void Reset();

  Ref<FighterWorldMarker> fingerMarker_;
  Ref<SkillLineController> lineController_;
  ActiveSkillSO* skill_ = nullptr;
  Ref<SkillCombatInfo> skillCombatInfo_;
  Ref<SkillsManager> skillsManager_;
  bool executerSelected_ = false;
  float area_ = 0;
  float timeTouchingCounter_ = 0;
  bool slowMotion_ = false;
};
