#pragma once
#include "engine/base/curve.h"
#include "rules/fight/skills/SkillPointsManager.h"
#include "rules/fight/skills/SkillScriptableObject.h"

class ActionController;

// The skills of one fight: whether one may be used, on whom and for how much; using it; and which effects run. The
// player, the computer and a replay all come through here.
class SkillsManager : public Component {
 public:
  using Fighters = std::vector<AbstractFighter*>;
  struct SkillRegistry {
    ActiveSkillSO* skill = nullptr;
    int uses = 0;
    int lastCost = 0;
  };
  static constexpr const char* SKILL_IN_USE_ERROR = "SKILLS_IN_USE_ERROR";

  Curve skillCostModifierByUses;
  std::string cantApplySkill = "refused";  // the sound of a use that can't be
  float snapUmbral = 4;                    // how far from the finger a target is still meant
  DESCRIBED_CLASS(SkillsManager)

  Event<SkillScriptableObject&, ActionController&, bool, bool, bool>
      OnSkillApplied;  // duplicated, interrupted, at once
  Event<PassiveSkillSO&, AbstractFighter&, const Fighters&> OnPassiveSkillEvaluated;
  // Skill, action, executer, target, positive, its effect as a number.
  Event<PassiveSkillSO&, ActionController&, AbstractFighter&, AbstractFighter&, bool, const std::string&>
      OnPassiveSkillApplied;
  // And paid for, by whom, on whom and where it was aimed: what it meets on the way comes later.
  Event<const ActiveSkillSO&, AbstractFighter&, AbstractFighter*, vec3> OnSkillUsed;
  Event<ActionController&> OnActiveSkillActionCreated;
  Event<SkillScriptableObject&, ActionController&> OnSkillCancelled;
  static inline bool SkillApplied = false;  // one is being applied

  void Enter(Arena& arena, SkillPointsManager& playerPoints, SkillPointsManager& enemyPoints);
  void SetPoints(bool isRoundRetry);
  void AddPointsForNewRound(int roundIndex);

  // Using skills.
  void RegisterSkills(AbstractFighter& fighter, bool combatNotStarted);
  // The text key of what speaks against it, or nothing. Without fighters those of the player's aim are meant.
  std::string CanApplySkill(const ActiveSkillSO& skill, vec3 position, AbstractFighter* executer,
                            AbstractFighter* target, bool showErrors) const;
  bool CheckSkillValidPosition(const ActiveSkillSO& skill, vec3 position, const AbstractFighter& executer,
                               bool showErrors) const;
  // Whether some action was launched. The computer and replays use skills automatically; silent uses cost nothing.
  bool ApplyActiveSkill(ActiveSkillSO& skill, AbstractFighter& executer, AbstractFighter* target, vec3 position,
                        bool automatic, bool silentSkill);
  void ApplyPassiveSkill(PassiveSkillSO& skill, AbstractFighter& executer, AbstractFighter* optionalTarget,
                         bool positive, bool refreshed);
  void ApplyPassiveSkill(PassiveSkillSO& skill, AbstractFighter& executer, int skillLevel,
                         AbstractFighter* optionalTarget, bool positive, bool refreshed);

  // Its price, which grows with every use, and its uses so far; -1 for a skill that the fighter does not have.
  int GetSkillFinalCost(const AbstractFighter& who, const ActiveSkillSO& skill) const;
  int GetSkillUses(const AbstractFighter& who, const ActiveSkillSO& skill) const;
  const SkillRegistry* GetSkillRegistry(const AbstractFighter& who, const ActiveSkillSO& skill) const;
  void IncreaseSkillUsesAndLastCost(const AbstractFighter& who, const ActiveSkillSO& skill, int lastCost);
  static int GetLevel(const AbstractFighter& who, const SkillScriptableObject& skill);
  SkillPointsManager& GetPoints(bool isPlayer) const { return isPlayer ? *playerPoints_ : *enemyPoints_; }

  // Effects that run.
  ActionController* GetActiveSkillIfExist(const AbstractFighter& executer, const AbstractFighter* target,
                                          const SkillScriptableObject& skill) const;
  bool IsPassiveSkillAlreadyApplied(const AbstractFighter& executer, const AbstractFighter* target,
                                    const SkillScriptableObject& skill, std::string& actionId) const;
  std::vector<ActionController*> GetAllActiveSkills(const AbstractFighter& target,
                                                    const SkillScriptableObject& skill) const;
  std::vector<ActionController*> GetAllPassiveSkills(const AbstractFighter& target,
                                                     const SkillScriptableObject& skill) const;
  std::vector<ActionController*> GetAllDebuffableActionSkills(const AbstractFighter& target) const;
  static void RegisterOrUnregisterSkillStats(const SkillScriptableObject& skill, AbstractFighter& executer,
                                             AbstractFighter& target, bool registers);

  // The player's aim: a chosen card, then a finger over the arena.
  struct Card {
    const Mortal* button = nullptr;
    ActiveSkillSO* Skill = nullptr;
    Ref<AbstractFighter> Fighter;
  };
  static Event<const Card&, bool> OnCardStatusChanged;  // the HUD tells that a card was chosen or let go
  Event<AbstractFighter&> OnExecuterSelected;
  Event<AbstractFighter*, AbstractFighter*> OnSkillTargetChange;  // now, before
  Ref<AbstractFighter> SelectedExecuter, SelectedSkillTarget;
  Fighters SkillExecuterCandidates, SkillTargetCandidates;

  void SkillStatusModified(const Card& card, bool selected);
  void ToggleSkillsClickAndDrag(bool on) { skillClickDragUpdate_ = on; }
  Fighters GetAvailableTargets(const ActiveSkillSO& skill, AbstractFighter& executer, SkillTarget kind) const;
  // What lies under the finger: a place of the floor, or a fighter of the side that the kind means.
  std::optional<vec3> GetSkillHit(SkillTarget kind, bool hitExecuter) const;
  AbstractFighter* SelectTargetIfAny(vec3 position, const Fighters& candidates) const;
  void DragSkillEnds(ActiveSkillSO* skill, bool forceEnd);

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  Ref<Arena> MyArena;
  Ref<SkillPointsManager> playerPoints_, enemyPoints_;
  using Running = std::map<std::string, Ref<ActionController>>;
  static std::string GetActionId(const AbstractFighter& executer, const AbstractFighter* target,
                                 const SkillScriptableObject& skill);
  static ActionController* Find(const Running& list, const std::string& id);
  static std::vector<ActionController*> On(const Running& list, const AbstractFighter& target,
                                           const SkillScriptableObject& skill);
  std::string WhyNot(const ActiveSkillSO& skill, vec3 position, AbstractFighter* executer,
                     AbstractFighter* target) const;
  Fighters TargetsOf(const ActiveSkillSO& skill, float reach, AbstractFighter& executer, AbstractFighter* target) const;
  std::vector<ActionController*> CreateActions(ActiveSkillSO& skill, int level, AbstractFighter& executer,
                                               const Fighters& targets, vec3 position, bool showsError);
  void Pay(const ActiveSkillSO& skill, AbstractFighter& executer);
  void Launch(ActiveSkillSO& skill, AbstractFighter& executer, ActionController& action, bool first, bool automatic,
              bool silent);
  void Track(Running& list, const std::string& id, ActionController& action);
  void RegisterPassive(PassiveSkillSO& skill, AbstractFighter& fighter);
  void FighterAdded(AbstractFighter& fighter, bool) { RegisterSkills(fighter, true); }
  void ForgetAim(bool);
  AbstractFighter* WhoIsMeant(const ActiveSkillSO& skill) const;  // by the finger

  std::map<std::string, std::vector<SkillRegistry>> playerSkills_;  // by fighter
  Running activeSkillsDuplicateList_, passiveSkillsDuplicateList_;
  Ref<const Mortal> draggingButton_;
  Card draggingSkillCombatInfo_;
  bool skillClickDragUpdate_ = false;
};
