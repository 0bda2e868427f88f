/*
 * Looks up skills by level and turns one level into a description with its numbers. Lookups come
 * in two kinds: operator[] falls back to the nearest level, while GetSkillPoints and GetArea
 * answer -1 and 0 for a level that doesn't exist. GetLocalizedDescriptionWithValues fetches the
 * raw text and replaces its tags one after another, taking numbers from the level itself, from its
 * action according to the action's type, and from a skill which that action hands on.
 */
#include "rules/fight/skills/SkillScriptableObject.h"

#include "core/texts/VeltrinLocalization.h"
#include "engine/base/figures.h"
#include "engine/base/log.h"
#include "rules/fight/TargetBanner.h"
#include "rules/fight/skills/ModifyNextAttackReceivedAction.h"
#include "rules/fight/skills/StatBoostPassives.h"
#include "rules/fight/skills/TargetBannerAction.h"
#include "rules/fight/skills/ThrownWeaponActions.h"
#include "rules/fight/skills/TriggeredPassives.h"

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

// With three levels, 5 gives the third and -1 the first. Null comes back for a skill without
// levels, and accessors such as GetAcion dereference the answer at once, so they need at least one
// level.
const SkillScriptableObject::SkillLevel* SkillScriptableObject::operator[](int level) const {
  if (levels.empty()) {
    Log::Error("[ERROR] Levels for the skill: {0} is null or is empty", ID());
    return nullptr;
  }
  if (level >= int(levels.size())) {
    Log::Warning("[WARNING] Level: {0} is out of range in skill: {1} settint it to the last one", level, ID());
    return &levels.back();
  }
  return &levels[std::max(0, level)];
}

// -1 keeps a missing level apart from one that costs 0.
int SkillScriptableObject::GetSkillPoints(int level) const {
  return level >= 0 && level < int(levels.size()) ? levels[level].requiredSkillPoints : -1;
}
float SkillScriptableObject::GetArea(int level) const {
  return level >= 0 && level < int(levels.size()) ? levels[level].reach : 0;
}
// Reaches up to 1 are told as 0, as are passive skills; 1.5 is told as 2.
int SkillScriptableObject::GetReachToTell(int level) const {
  float reach = IsActive() ? GetArea(level) : 0;
  return reach > 1 ? int(std::ceil(reach)) : 0;
}

bool ActiveSkillSO::ContainsAIEvaluationTrigger(SkillAIEvaluationTrigger trigger) const {
  return std::find(aiEvaluationTriggers.begin(), aiEvaluationTriggers.end(), trigger) != aiEvaluationTriggers.end();
}

// An empty table multiplies by 1 and so changes nothing; an index past the end keeps the last
// entry.
float StackSkillMultiplicatorTable::GetMultiplicator(int index) const {
  if (multiplicatorStack.empty()) return 1;
  return multiplicatorStack[std::clamp(index, 0, int(multiplicatorStack.size()) - 1)];
}

// Rounds to whole percents: 0.256 becomes 0.26 and reads 26%.
std::string SkillScriptableObject::FormatFloats(float value) { return Percent(std::nearbyint(value * 100) / 100); }

namespace {
// The search resumes behind the inserted text, so a value that contains the tag can't loop
// forever. An empty tag replaces nothing, which lets skills leave their tag fields blank.
void ReplaceTag(std::string& text, const std::string& tag, const std::string& by) {
  for (size_t at = text.find(tag); !tag.empty() && at != std::string::npos; at = text.find(tag, at + by.size()))
    text.replace(at, tag.size(), by);
}

// With "-" in its tag what is missing to 1, with "+" what goes beyond it.
std::string Share(float number, const std::string& tag) {
  // A factor of 0.75 reads 25% under "-", and 1.3 reads 30% under "+".
  if (tag.find('-') != std::string::npos)
    number = 1 - number;
  else if (tag.find('+') != std::string::npos)
    number -= 1;
  return SkillScriptableObject::FormatFloats(number);
}

const ActionController* ActionOf(const SkillScriptableObject::SkillLevel& level) {
  return level.action ? level.action->LoadAction() : nullptr;
}

// The action's type decides where the turns stand: stepsLength for the next-attack kind,
// fixedTurns for a boost that uses them, otherwise the action's value cut to a whole number, or 0
// without an action.
int TurnsOf(const SkillScriptableObject::SkillLevel& level) {
  const ActionController* action = ActionOf(level);
  if (auto* next = dynamic_cast<const ModifyNextAttackDamageAction*>(action)) return next->stepsLength;
  auto* boost = dynamic_cast<const StatsBoostAction*>(action);
  return boost && boost->useFixedTurns ? boost->fixedTurns : int(level.action ? level.action->value : 0);
}

// The first damage modifier's chance comes before the healing action's; with neither, the skill
// counts as certain and reads 100%.
float ChanceOf(const SkillScriptableObject::SkillLevel& level) {
  if (!level.damageModifiers.empty()) return level.damageModifiers[0].chance;
  auto* heals = dynamic_cast<const GetHealthOnAttackAction*>(ActionOf(level));
  return heals ? heals->m_percentageOfTrigger : 1;
}

// Some skills hand another one on, at the same level or at its first, and their texts tell its numbers too.
struct GivenSkill {
  const SkillScriptableObject* skill = nullptr;
  int level = 0;
};
// A skill given on attack is told at its first level, one planted with a banner at the giver's
// level. Other actions, or none that loads, leave skill null, and the caller then skips the given
// skill's tags.
GivenSkill SkillGivenBy(const SerializableAction& action, int level) {
  const ActionController* made = action.LoadAction();
  if (auto* onAttack = dynamic_cast<const PassiveApplyActiveOnAttack*>(made)) return {onAttack->m_activeSkill.Get(), 0};
  auto* banner = dynamic_cast<const TargetBannerAction*>(made);
  auto* planted = banner ? Assets::Template<TargetBanner>(banner->m_targetBannerPrefab) : nullptr;
  return {planted ? Assets::Load<PassiveSkillSO>(planted->m_areaSkillForAllies) : nullptr, level};
}
}  // namespace

std::string SkillScriptableObject::GetLocalizedDescriptionWithValues(int level) const {
  if (level < 0) {
    Log::Error("[ERROR] The skill {0} has a negative level", ID());
    level = 0;
  }
  // For a skill without levels this makes level -1, which isn't used as an index because the empty
  // check below returns first.
  if (level >= int(levels.size())) {
    Log::Error("[ERROR] The skill {0} has a level {1} above max level {2}", ID(), level, levels.size());
    level = int(levels.size()) - 1;
  }
  std::string text = VeltrinLocalization::GetRaw(descriptionKey);
  if (text.empty()) Log::Error("[ERROR] NO description key in: {0}", ID());
  if (text.empty() || levels.empty()) return text;
  auto replace = [&](const std::string& tag, const std::string& by) { ReplaceTag(text, tag, by); };
  // The text has the tag without its sign.
  auto fill = [&](std::string tag, float number, bool plain = false) {
    // A tag with % gets a share, others a decimal number; plain overrules that for the modifier's
    // time, which is no share.
    bool isShare = !plain && tag.find('%') != std::string::npos;
    std::string written = isShare ? Share(number, tag) : Decimal(number, 2);
    // The signs go after Share has read them, since the search needs the tag as the text has it.
    if (isShare) std::erase_if(tag, [](char c) { return c == '-' || c == '+'; });
    replace(tag, written);
  };
  const SkillLevel& l = levels[level];
  auto* damage = l.damageModifiers.empty() ? nullptr : &l.damageModifiers[0];
  const ActionController* action = ActionOf(l);
  auto* reflects = dynamic_cast<const ReflectDamageAction*>(action);
  fill(localizationActionValueTag, l.action ? l.action->value : 0);
  fill(localizationDamageModifierTimeTag, damage ? damage->time : 0, true);
  fill(localizationDamageModifierValueTag, damage ? damage->GetValue() : 1);
  fill(localizationStatModifierBaseValueTag, l.statsModifiers.empty() ? 0 : l.statsModifiers[0].GetValue(0));
  // The distance from 1 is told, so factors of 0.8 and 1.2 both read 20%.
  if (l.statsModifiers.size() > 1) replace("[BOOST1%]", FormatFloats(std::abs(1 - l.statsModifiers[1].GetValue(0))));
  replace("[TURNS]", std::to_string(TurnsOf(l)));
  // The given skill is loaded just when the text asks for its numbers. Its own value tag decides
  // the sign rule in Share, and operator[] brings a level past its end back to its last one.
  if (text.find("[GIVEN_") != std::string::npos && l.action)
    if (auto [given, itsLevel] = SkillGivenBy(*l.action, level); given) {
      replace("[GIVEN_VALUE%]", Share((*given)[itsLevel]->action->value, given->localizationActionValueTag));
      replace("[GIVEN_TURNS]", std::to_string(TurnsOf(*(*given)[itsLevel])));
      replace("[GIVEN_REACH]", Log::ToText((*given)[itsLevel]->reach));
    }
  if (action) replace("[DAMAGE]", FormatFloats(action->DamageShare(l.action->value)));
  if (reflects) replace("[RETURNED]", FormatFloats(reflects->percentOfDamageReflected));
  // Told as what remains of 1: a reduction of 0.4 reads 60%.
  if (auto* blade = dynamic_cast<const ChakramActionController*>(action))
    replace("[LATER]", FormatFloats(1 - blade->m_damageReductionAfterFirstHit));
  replace("[CHANCE]", FormatFloats(ChanceOf(l)));
  replace("[REACH]", Log::ToText(l.reach));
  replace("[COST]", std::to_string(l.requiredSkillPoints));
  replace("[COLOR]", VALUE_COLOR);
  return text;
}
