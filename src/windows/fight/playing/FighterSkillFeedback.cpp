// The part of FighterWidgets that tells of skills and conditions.
#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "engine/world/world.h"
#include "rules/fight/skills/ActionController.h"
#include "rules/fight/skills/SkillsManager.h"
#include "rules/matches/CombatManager.h"
#include "windows/fight/playing/FighterWidgets.h"

namespace {
// Passed to Enable for a gained effect; a lost one gets 0 there and also stays for less time.
constexpr float LINE_GROWS = 0.3f;
constexpr float LINE_STAYS = 1.5f, LOST_LINE_STAYS = 0.5f;

// Starts from 0, which remains if ReadNumber writes nothing.
float NumberOf(const std::string& text) {
  float value = 0;
  ReadNumber(text, value);
  return value;
}

// A passive action with a countdown shows that instead of its value: its readyIcon without text
// when ready, otherwise the skill's icon with one less than what is left, so 3 left reads "2".
// Anything else shows the number in its readable effect.
void RefreshBadge(SkillUiFeedback& badge, const PassiveSkillSO& skill, const ActionController& action, bool positive,
                  bool isPercentage) {
  auto* passive = dynamic_cast<const PassiveActionController*>(&action);
  auto countdown = passive ? passive->GetCountdown() : std::nullopt;
  if (!countdown) return badge.Refresh(NumberOf(action.GetReadableEffect(positive)), positive, isPercentage);
  countdown->IsReady() ? badge.Show("", countdown->readyIcon, positive)
                       : badge.Show(std::to_string(countdown->left - 1), skill.spriteIcon, positive);
}
}  // namespace

// Without a SkillsManager nothing is subscribed, and no badges come from skills.
void FighterWidgets::ListenToSkills() {
  SkillsManager* skills = CombatManager::Instance->Arena.SkillsManager;
  if (!skills) return;
  skills->OnSkillApplied.Add(this, &FighterWidgets::HandleOnSkillApplied);
  skills->OnPassiveSkillApplied.Add(this, &FighterWidgets::HandleOnPassiveSkillApplied);
}

// A banner has none.
SkillsUiFeedbackGroup* FighterWidgets::GetFeedbackGroup(AbstractFighter& fighter) {
  if (fighter.m_isBanner) return nullptr;
  Carried& carried = Of(fighter);
  // Made at the first request and kept in Carried, so later calls get the same group. It starts
  // hidden while the name is shown or the intro runs.
  if (!carried.feedback) {
    carried.feedback = World::Get().Instantiate(*skillsUiFeedbackGroup, object);
    const CombatManager& combat = *CombatManager::Instance;
    carried.feedback->object->SetActive(!carried.ShowsName() && !combat.IsIn(combat.introState));
    carried.feedback->Init(fighter, skillsUiFeedbackGroup->offset);
  }
  return carried.feedback;
}

void FighterWidgets::RemoveUiSkillsFeedbackGroup(AbstractFighter& fighter) {
  // The entry is emptied before the object goes, so that the next request builds a new group
  // instead of finding the old one.
  if (Ref<SkillsUiFeedbackGroup> group = std::exchange(Of(fighter).feedback, nullptr)) group->object->Destroy();
}

// One badge for each id on a fighter: a repeated skill finds its badge again, and just a new one
// is given id and icon. Null for a banner, so callers have to test.
SkillUiFeedback* FighterWidgets::GetFeedback(AbstractFighter& fighter, const std::string& id, const std::string& icon) {
  SkillsUiFeedbackGroup* group = GetFeedbackGroup(fighter);
  if (!group) return nullptr;
  SkillUiFeedback* feedback = group->GetExistingSkillUiFeedback(id, true);
  if (!feedback->IsInitialized()) feedback->Initialize(id, icon);
  return feedback;
}

SkillUiFeedback* FighterWidgets::CreateSkillUiFeedback(const SkillScriptableObject& skill, AbstractFighter* target,
                                                       AbstractFighter* executer, float value, bool positive,
                                                       bool isPercentage) {
  SkillUiFeedback* feedback = target ? GetFeedback(*target, skill.ID(), skill.spriteIcon) : nullptr;
  if (!feedback) return nullptr;
  // An effect with an area above 1 also draws a line from its executer to each target it reaches
  // through here. A loss draws none here.
  if (skill.GetArea(0) > 1 && positive) CreateLineFeedback(skill, target, executer, true);
  feedback->Refresh(value, positive, isPercentage);
  return feedback;
}

// The badge goes by the name of the damage condition, not by the single controller, so conditions
// of the same kind on one fighter share it.
SkillUiFeedback* FighterWidgets::CreateDamageConditionUiFeedback(ConditionController& condition, float value,
                                                                 bool positive) {
  const DamageCondition* kind = condition.GetEntry().damageCondition;
  SkillUiFeedback* feedback =
      condition.Target && kind ? GetFeedback(*condition.Target, kind->name, kind->icon) : nullptr;
  if (feedback) feedback->Refresh(value, positive, false);
  return feedback;
}

// The badge shows the condition's time, follows each update and is refreshed with 0 as a loss on
// removal. The handlers keep their own copy of the reference, because the local one is gone when
// they run.
void FighterWidgets::Fighter_OnConditionAdded(ConditionController& condition, int) {
  Ref<SkillUiFeedback> shown = CreateDamageConditionUiFeedback(condition, condition.GetTime(), true);
  if (!shown) return;
  condition.OnUpdated.Add(shown.Get(),
                          [shown](ConditionController& c, bool added) { shown->Refresh(c.GetTime(), added, false); });
  condition.OnRemoved.Add(shown.Get(), [shown](ConditionController&) { shown->Refresh(0, false, false); });
}

// Skills without a badge, and duplicates, get an icon instead: over the executer if the skill goes
// to one other fighter, or in the world if it isn't aimed at a fighter. The rest get a badge that
// follows the action's OnRefresh. Whatever the branch, a skill for an enemy or a chosen ally ends
// with a line.
void FighterWidgets::HandleOnSkillApplied(SkillScriptableObject& skill, ActionController& action, bool duplicated, bool,
                                          bool) {
  AbstractFighter *target = action.Target, *executer = action.Executer;
  if (!target || !executer) return;
  bool isForAnother = skill.skillTarget == SkillTarget::ENEMY || skill.skillTarget == SkillTarget::SOME_ALLY;
  if (!skill.requireSkillUiFeedback || duplicated) {
    // Enemy skills count as single whatever their area; an ally skill with an area of 2 gets no
    // icon, but still its line.
    bool isForOne = skill.skillTarget == SkillTarget::ENEMY || skill.GetArea(0) <= 0;
    if (executer != target && isForAnother && isForOne)
      CombatFeedback::ShowIcon.Raise(*executer->object, skill.spriteIcon, "");
    else if (!isForAnother && !duplicated && !executer->m_isBanner)
      World::Get().Instantiate(*actionWorldIcon, object).Initialize(skill, action);
  } else if (Ref<SkillUiFeedback> shown = CreateSkillUiFeedback(
                 skill, target, executer, NumberOf(action.GetReadableEffect(true)), true, false)) {
    action.OnRefresh.Add(shown.Get(), [shown](ActionController& controller, bool positive) {
      shown->Refresh(NumberOf(controller.GetReadableEffect(positive)), positive, false);
    });
  }
  if (isForAnother) CreateLineFeedback(skill, target, executer, true);
}

void FighterWidgets::HandleOnPassiveSkillApplied(PassiveSkillSO& skill, ActionController& action, AbstractFighter&,
                                                 AbstractFighter&, bool positive, const std::string&) {
  if (skill.silently || !skill.requireSkillUiFeedback || !action.Target) return;
  float value = NumberOf(action.GetReadableEffect(positive));
  // Values below 1 are taken as shares: 0.25 is a percentage, 5 is not. It is decided once and
  // handed to later refreshes, so that the badge doesn't change its kind when the value crosses 1.
  bool isPercentage = value < 1;
  Ref<SkillUiFeedback> shown =
      CreateSkillUiFeedback(skill, action.Target, action.Executer, value, positive, isPercentage);
  if (!shown) return;
  // Follows the plain refresh in CreateSkillUiFeedback, so that a countdown, if there is one,
  // replaces the number.
  RefreshBadge(*shown, skill, action, positive, isPercentage);
  // A target that is dead or gone just has its badge hidden; a living one is shown the loss. The
  // skill is captured by reference and must outlive the action's events.
  action.OnActionFinishes.Add(shown.Get(), [this, shown, &skill](ActionController& ended) {
    if (!ended.Target || ended.Target->IsDead())
      shown->object->SetActive(false);
    else
      shown->Refresh(NumberOf(ended.GetReadableEffect(false)), false, true);
    if (skill.GetArea(0) > 1) CreateLineFeedback(skill, ended.Target, ended.Executer, false);
  });
  action.OnRefresh.Add(shown.Get(), [shown, &skill, isPercentage](ActionController& controller, bool better) {
    RefreshBadge(*shown, skill, controller, better, isPercentage);
  });
}

// Takes the colour from the target's marker: the enemy scheme for skills aimed at enemies, the
// friend scheme for all others.
SkillLineController* FighterWidgets::CreateLineFeedback(const SkillScriptableObject& skill, AbstractFighter* target,
                                                        AbstractFighter* executer, bool positive) {
  FighterWorldMarker* marker = GetFighterMarker(target, false);
  if (!marker) return nullptr;
  using ColorScheme = FighterWorldMarker::ColorScheme;
  bool isHostile = skill.skillTarget == SkillTarget::ENEMY;
  return CreateLineFeedback(marker, executer, marker->GetColor(isHostile ? ColorScheme::Enemy : ColorScheme::Friend),
                            positive);
}

SkillLineController* FighterWidgets::CreateLineFeedback(FighterWorldMarker* target, AbstractFighter* executer,
                                                        Colour color, bool positive) {
  FighterWorldMarker* from = GetFighterMarker(executer, false);
  // An executer that is its own target has the same marker at both ends, so there is no line to
  // draw.
  if (!from || !target || from == target) return nullptr;
  SkillLineController& line = CreateLine();
  line.Enable(*from, *target, positive ? LINE_GROWS : 0);
  line.SetCustomColor(color);
  // The line removes itself, so callers shouldn't keep the returned pointer for long.
  line.AutoDestroy(positive ? LINE_STAYS : LOST_LINE_STAYS);
  return &line;
}
