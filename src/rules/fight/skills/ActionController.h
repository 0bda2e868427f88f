#pragma once
#include "rules/fight/AbstractFighter.h"
#include "rules/fight/skills/SerializableAction.h"

class ActiveSkillSO;
class PassiveSkillSO;
class SkillScriptableObject;
enum class SkillAIEvaluationTrigger;

// A use of a skill that the computer thinks of.
struct ConsideredUse {
  AbstractFighter& executer;
  AbstractFighter* target;
  AbstractFighter* triggerTarget;  // whose doing made it think, if anybody's
  const ActiveSkillSO& skill;
  SkillAIEvaluationTrigger trigger;
  vec3 position;
};

// The effect of a skill, and every walk, blow and dodge: a component on an object of its own below its target. It is
// made from a template, initialised, started, and removed in the frame after it has finished. Kinds override what they
// need and call the base.
class ActionController : public Component {
 public:
  using Callback = std::function<void()>;
  // What whoever makes an action tells it.
  struct Context {
    SkillScriptableObject* skill = nullptr;  // that it belongs to; none for walks and plain blows
    bool flees = false;                      // walks away past enemies who would hold others back
    static Context Plain() { return {}; }    // a default argument of this class may not use the defaults above
  };
  static constexpr int DEFAULT_ANIM_INDEX = 4;
  static constexpr int AI_EVALUATION_MAX_WEIGHT = 2;
  static constexpr int AI_NEVER = std::numeric_limits<int>::min();

  Event<ActionController&> OnActionFinishes;
  Event<ActionController&> OnActionStarts;
  Event<ActionController&, bool> OnRefresh;
  std::string animationSelectorParameter = "animationSelectionSkill";
  std::string triggerName = "doSkill";
  std::string actionSound;

  int animationSelectionIndex = 0;
  Ref<AbstractFighter> Target;  // never empty after initialisation
  Ref<AbstractFighter> Executer;
  Ref<Arena> MyArena;
  vec3 TargetPosition{0};
  bool AlreadyStarted = false;
  std::shared_ptr<SerializableAction> Action;
  int Level = 0;
  bool Interrupted = false;
  Context context;
  DESCRIBED_CLASS(ActionController)

  // None, with an error in the log, when the template is missing or of another kind.
  template <class M = ActionController>
  static M* CreateNewActionController(std::shared_ptr<SerializableAction> action, int level, AbstractFighter& executer,
                                      AbstractFighter* target, vec3 position,
                                      const Context& context = Context::Plain()) {
    const ActionController* original = action ? action->LoadAction() : nullptr;
    if (!dynamic_cast<const M*>(original)) {
      ReportMissing(action.get());
      return nullptr;
    }
    return static_cast<M*>(Create(*original, std::move(action), level, executer, target, position, context));
  }

  virtual void InitializeAction(std::shared_ptr<SerializableAction> action, int level, AbstractFighter& executer,
                                AbstractFighter* target, vec3 targetPosition);
  virtual void StepAction() {}  // once a frame between start and end
  virtual void RemoveAction(bool manual, bool destroyAuto);
  virtual void StartExecutingAction(Callback callback);
  virtual void Interrupt();
  virtual void PlayActionAnim(bool playDefault);
  virtual void Refresh(bool positiveChange) { OnRefresh.Raise(*this, positiveChange); }
  virtual void EndAction();
  virtual std::string GetReadableEffect(bool positive) const { return ""; }
  virtual void MergeWith(ActionController& other);
  // A text key, empty when the action can run.
  virtual std::string DoErrorsCheckBeforeApply() { return ""; }
  virtual int EvaluateWeightForAI(const ConsideredUse&) const { return 0; }
  // False where it strikes all around its user, and nobody is there.
  virtual bool FindsAnybody(const AbstractFighter&, const SkillScriptableObject&) const { return true; }
  virtual vec3 GetAISkillPositionForFloorSkills(const ConsideredUse& use, std::string& error) const;
  virtual bool CanBeInterrupted() const { return false; }
  virtual bool ShouldInterrupt() const { return false; }
  // Of a blow's damage, at a level with that value. Texts tell it, too.
  virtual float DamageShare(float value) const { return value; }

  SkillScriptableObject* GetSkill() const { return context.skill; }
  void CancelAction();
  void ClearCallback() { endCallback_ = nullptr; }
  bool ApplyToMyself() const { return Target == Executer; }
  bool HasFinished() const { return hasFinished_; }
  void HackTargetPosition(vec3 position) { TargetPosition = position; }
  static void TryPlayAnimHelper(ActionController& action, bool playDefault);

  // To wait for a moment: each unsubscribes, then starts the action.
  void HandleOnAttackReceived(AbstractFighter* attacker, AttackTypes type, float damage);
  AttackResultPtr HandleOnAttackReceivedInEnemies(AttackResultPtr result);

 protected:
  void OnFrame() override;
  bool hasFinished_ = false;

 private:
  static ActionController* Create(const ActionController& original, std::shared_ptr<SerializableAction> action,
                                  int level, AbstractFighter& executer, AbstractFighter* target, vec3 position,
                                  const Context& context);
  static void ReportMissing(const SerializableAction* action);
  void ReportMissingFloorPosition(const ActiveSkillSO& skill) const;
  void FighterRemoved(AbstractFighter& fighter, bool isPlayer);
  Callback endCallback_;
};

// The effect of a passive skill.
class PassiveActionController : public ActionController {
 public:
  // Of what comes with the last of so many times: how many are before it, and then only its icon.
  struct Countdown {
    int left;
    std::string readyIcon;
    bool IsReady() const { return left <= 1; }
  };
  PassiveSkillSO* PassiveSkill = nullptr;
  DESCRIBED_CLASS(PassiveActionController)
  virtual std::optional<Countdown> GetCountdown() const { return {}; }
  void SetAsRefreshed() { refreshed = true; }
  virtual bool CanApplyActionForCombat(const AbstractFighter& fighter) const { return true; }
  virtual bool CanApplyActionForCity(const FighterData& fighter) const { return true; }

 protected:
  bool refreshed = false;  // applied again: kinds skip what they do only the first time
};
