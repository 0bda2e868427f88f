#pragma once
#include "data/enums/FighterTypes.h"
#include "engine/base/curve.h"
#include "rules/fight/skills/SerializableAction.h"
#include "rules/items/effects/DamageCondition.h"

ENUM(SkillTarget, int, MYSELF, ENEMY, FLOOR, SOME_ALLY, NONE)

// The moments at which the skills AI considers a skill.
ENUM(SkillAIEvaluationTrigger, int, Timer, OnAllyAttacked, OnEnemyPreAttack, OnStepStart, OnStepEnd, OnMovementEnd,
     OnEnemyMovementStarted, OnAllyMovementStarted)

// When a passive skill fires.
ENUM(APPLY_EVENT, int, OnCombatStart, OnAttackHit, OnAttackReceived, OnAllyDie, OnEnemyDie, OnEndStep, OnCombatEnds,
     OnDie, OnCity, Area)

class AbstractFighter;
class ActiveSkillSO;

// Another voice for the skills AI beside that of the skill's action.
class SkillAIDirectorAddon : public Described {
 public:
  static constexpr int MIN = 0, NORMAL = 1, MAX = 2;
  virtual int EvaluateAddon(const AbstractFighter& executer, const AbstractFighter& target, vec3 position) const = 0;
  static const Type& StaticType();
  static void Describe(TypeBuilder<SkillAIDirectorAddon>& type);
};

// One ability of gladiators, at every level that it can have.
class SkillScriptableObject : public DataAsset {
 public:
  struct SkillLevel {
    // In cells. -1: everybody of the side, however far; 0: one target, however far; more: within that distance.
    float reach = -1;
    int turnsBetweenUses = 0;
    std::vector<DamageConditionEntry> damageModifiers;            // on the executer's hits while the action runs
    std::vector<SerializableFighterStatModifier> statsModifiers;  // on the target while the action runs
    std::shared_ptr<SerializableAction> action;
    int requiredSkillPoints = 0;
    DESCRIBED(SkillLevel)
  };
  static constexpr const char* VALUE_COLOR = "#30DD31FF";

  std::string nameKey;
  std::string descriptionKey;
  SkillTarget skillTarget = SkillTarget::MYSELF;
  SkillTarget secondarySkillTarget = SkillTarget::NONE;  // of skills aimed at the floor
  bool showAreaInExecuter = false;
  bool canTargetGrounded = false;
  std::string spriteIcon;
  std::vector<SkillLevel> levels;
  std::string localizationActionValueTag;
  std::string localizationDamageModifierTimeTag;
  std::string localizationDamageModifierValueTag;
  std::string localizationStatModifierBaseValueTag;
  bool requireSkillUiFeedback = false;

  const std::string& ID() const { return name; }
  const SkillLevel* operator[](int level) const;  // the last one past the end; none without levels
  int GetSkillPoints(int level) const;            // -1 past the end
  float GetArea(int level) const;                 // 0 past the end
  int GetReachToTell(int level) const;            // cells; 0 for what is near, everywhere, or told by its text
  float GetTurnsetweenUses(int level) const { return float((*this)[level]->turnsBetweenUses); }
  const std::shared_ptr<SerializableAction>& GetAcion(int level) const { return (*this)[level]->action; }
  const std::vector<DamageConditionEntry>& GetDamageModifiers(int level) const {
    return (*this)[level]->damageModifiers;
  }
  const std::vector<SerializableFighterStatModifier>& GetStatsModifiers(int level) const {
    return (*this)[level]->statsModifiers;
  }
  virtual bool IsActive() const { return false; }
  // The text of what it does, with that level's numbers.
  std::string GetLocalizedDescriptionWithValues(int level) const;
  static std::string FormatFloats(float value);  // 0.25 as "25%"
  static const Type& StaticType();
  static void Describe(TypeBuilder<SkillScriptableObject>& type);
};

// Launched by the player or the AI, and paid with skill points.
class ActiveSkillSO : public SkillScriptableObject {
 public:
  struct AnimationByFighterClass {
    FighterTypes fighterType = FighterTypes::ALL;
    std::string skillAnimationsFile;  // a set of clips
    std::string skillClipName;
    DESCRIBED(AnimationByFighterClass)
  };
  struct ActiveSkillSOSerializable {
    AssetRef<ActiveSkillSO> skill;
    int skillLevel = -1;  // none given
    DESCRIBED(ActiveSkillSOSerializable)
  };
  bool applySkillToAllTargetsInsideArea = false;
  bool interrupt = true;
  AttackTypes applyIfAttackTypeReceived = AttackTypes::NONE;
  std::vector<AnimationByFighterClass> animationByClass;
  bool canBeMerged = false;
  std::vector<SkillAIEvaluationTrigger> aiEvaluationTriggers;
  std::vector<std::shared_ptr<SkillAIDirectorAddon>> skillAiDirectorsAddons;
  bool forceWaitToAnimationEnds = false;

  bool IsActive() const override { return true; }
  bool ContainsAIEvaluationTrigger(SkillAIEvaluationTrigger trigger) const;
  DESCRIBED_CLASS(ActiveSkillSO)
};

// Fires by itself.
class PassiveSkillSO : public SkillScriptableObject {
 public:
  using APPLY_EVENT = ::APPLY_EVENT;
  struct PassiveSkillSOSerializable {
    AssetRef<PassiveSkillSO> skill;
    int skillLevel = -1;
    DESCRIBED(PassiveSkillSOSerializable)
  };
  APPLY_EVENT applyEvent = APPLY_EVENT::OnCombatStart;
  bool showNameOnLabel = false;
  bool avoidDuplicates = false;
  bool silently = false;
  DESCRIBED_CLASS(PassiveSkillSO)
};

// What a boost is worth by how many copies of it are stacked.
class StackSkillMultiplicatorTable : public DataAsset {
 public:
  std::vector<float> multiplicatorStack;
  float GetMultiplicator(int index) const;
  DESCRIBED_CLASS(StackSkillMultiplicatorTable)
};
