/*
 * Describes the fields of skill assets and answers questions about a skill's levels, which count
 * from 0. Levels out of range are treated in two ways: operator[] and the multiplier table fall
 * back to the nearest entry, while GetSkillPoints and GetArea give a fixed value instead.
 */
#include "skills/SkillScriptableObject.h"

#include "engine/base/log.h"

DESCRIBE(SkillScriptableObject::SkillLevel) {
  FIELDS(reach, turnsBetweenUses, damageModifiers, statsModifiers, action, requiredSkillPoints);
}
DESCRIBE(SkillScriptableObject) {
  type.Base<DataAsset>();
  FIELDS(nameKey, descriptionKey, skillTarget, secondarySkillTarget, showAreaInExecuter, canTargetGrounded, spriteIcon,
         levels, localizationActionValueTag, localizationDamageModifierTimeTag, localizationDamageModifierValueTag,
         localizationStatModifierBaseValueTag, requireSkillUiFeedback);
}
DESCRIBE(ActiveSkillSO::AnimationByFighterClass) { FIELDS(fighterType, skillAnimationsFile, skillClipName); }
DESCRIBE(ActiveSkillSO::ActiveSkillSOSerializable) { FIELDS(skill, skillLevel); }
DESCRIBE(ActiveSkillSO) {
  type.Base<SkillScriptableObject>();
  FIELDS(applySkillToAllTargetsInsideArea, interrupt, applyIfAttackTypeReceived, animationByClass, canBeMerged,
         aiEvaluationTriggers, skillAiDirectorsAddons, forceWaitToAnimationEnds);
}
DESCRIBE(PassiveSkillSO::PassiveSkillSOSerializable) { FIELDS(skill, skillLevel); }
DESCRIBE(PassiveSkillSO) {
  type.Base<SkillScriptableObject>();
  FIELDS(applyEvent, showNameOnLabel, avoidDuplicates, silently);
}
DESCRIBE(StackSkillMultiplicatorTable) {
  type.Base<DataAsset>();
  FIELDS(multiplicatorStack);
}
DESCRIBE(SkillAIDirectorAddon) {}

// The pointer leads into the asset's own list, so it must not outlive the asset. It is null only
// for a skill without levels. With three levels, 5 gives the last one and -1 the first.
const SkillScriptableObject::SkillLevel* SkillScriptableObject::operator[](int level) const {
  if (levels.empty()) {
    Log::Error("[ERROR] Levels for the skill: {0} is null or is empty", ID());
    return nullptr;
  }
  // Without the cast a negative level would be compared as a huge unsigned number and get the last
  // level instead of the first.
  if (level >= int(levels.size())) {
    Log::Warning("[WARNING] Level: {0} is out of range in skill: {1} settint it to the last one", level, ID());
    return &levels.back();
  }
  return &levels[std::max(0, level)];
}

int SkillScriptableObject::GetSkillPoints(int level) const {
  // The -1 tells a level that doesn't exist from one that costs 0 points.
  return level >= 0 && level < int(levels.size()) ? levels[level].requiredSkillPoints : -1;
}
float SkillScriptableObject::GetArea(int level) const {
  // An unknown level reaches nowhere, and unlike in operator[] nothing is logged.
  return level >= 0 && level < int(levels.size()) ? levels[level].reach : 0;
}

bool ActiveSkillSO::ContainsAIEvaluationTrigger(SkillAIEvaluationTrigger trigger) const {
  return std::find(aiEvaluationTriggers.begin(), aiEvaluationTriggers.end(), trigger) != aiEvaluationTriggers.end();
}

float StackSkillMultiplicatorTable::GetMultiplicator(int index) const {
  // A factor of 1 changes nothing. The test must also come first because clamp is undefined when
  // its upper bound, here -1, lies below the lower one.
  if (multiplicatorStack.empty()) return 1;
  // With the entries 1, 1.5 and 2, an index of 7 gives 2 and one of -1 gives 1.
  return multiplicatorStack[std::clamp(index, 0, int(multiplicatorStack.size()) - 1)];
}
