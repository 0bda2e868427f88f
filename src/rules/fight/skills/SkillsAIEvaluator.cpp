/*
 * Picks a skill for one side and launches it. SkillsEvaluation first draws whether to look at all,
 * then gathers scored uses from EvaluateSkill for each fighter who is free to act, keeps those
 * with the highest weight and tries them in random order until SkillsManager accepts one.
 * EvaluateSkill changes nothing in the fight; it only asks the manager and the skill's action.
 * MyArena has to be set before a look.
 */
#include "rules/fight/skills/SkillsAIEvaluator.h"

#include "engine/base/log.h"
#include "rules/fight/Arena.h"
#include "rules/fight/CombatRandom.h"
#include "rules/fight/skills/ActionController.h"

DESCRIBE(SkillsAIEvaluator) {
  type.Base<Component>();
  FIELDS(difficulty);
}

std::string SkillsAIEvaluator::SkillApplyInfo::ToString() const {
  return Log::Fill(
      "[SkillApplyInfo] {0} Executer:{1} Target:{2} Cost:{3} Weight:{4}",
      {activeSkill->ID(), executer->object->name, target->object->name, Log::ToText(cost), Log::ToText(weight)});
}

void SkillsAIEvaluator::Initialize(float newDifficulty, bool isPlayer) {
  difficulty = newDifficulty;
  IsPlayer = isPlayer;
  // A difficulty of 0 counts as not initialised, so IsOn stays false until Resume supplies another
  // value.
  Initialized = difficulty != 0;
  SetEnabled(Initialized);
}

void SkillsAIEvaluator::Resume(float newDifficulty) {
  if (!Initialized) Initialize(newDifficulty, IsPlayer);
  SetEnabled(true);
}

bool SkillsAIEvaluator::SkillsEvaluation(SkillAIEvaluationTrigger trigger, AbstractFighter* triggerTarget) {
  if (!IsOn()) return false;
  float r =
      CombatRandom::Range(Stream(), 0.0f, 1.0f, std::string("SkillsEvaluation: ") + std::string(EnumName(trigger)));
  // The draw is made whatever the difficulty, so the stream advances equally. At difficulty 0.3 a
  // draw of 0.2 goes on and one of 0.5 gives up.
  if (difficulty < r) return false;
  Arena& arena = *MyArena;
  std::vector<SkillApplyInfo> candidates;
  for (AbstractFighter* f : arena.GetFighters(IsPlayer)) {
    if (f->IsDead() || f->IsExecutingASkill() || f->IsConditionActive(DamageTypes::STUN) || f->m_canAttackAllies)
      continue;
    for (auto& skill : f->activeSkills) {
      if (!skill || !skill->ContainsAIEvaluationTrigger(trigger)) continue;
      auto uses = EvaluateSkill(*f, triggerTarget, *skill, arena.SkillsManager->GetSkillFinalCost(*f, *skill), trigger);
      candidates.insert(candidates.end(), uses.begin(), uses.end());
    }
  }
  float best = std::numeric_limits<float>::lowest();
  for (auto& c : candidates) best = std::max(best, c.weight);
  // Only ties for the highest weight remain: weights 0.5, 1 and 1 leave the two last ones.
  std::erase_if(candidates, [&](auto& c) { return c.weight < best; });
  while (!candidates.empty()) {
    int i = CombatRandom::Range(Stream(), 0, int(candidates.size()), "[SkillsEvaluation]");
    SkillApplyInfo use = candidates[i];
    if (arena.SkillsManager->ApplyActiveSkill(*use.activeSkill, *use.executer, use.target, use.position, true, false))
      return true;
    // The manager may still refuse a use, for instance when the action's own check fails. Another
    // equal one is then drawn, but never one of lower weight.
    candidates.erase(candidates.begin() + i);
  }
  return false;
}

std::vector<SkillsAIEvaluator::SkillApplyInfo> SkillsAIEvaluator::EvaluateSkill(
    AbstractFighter& executer, AbstractFighter* triggerTarget, ActiveSkillSO& skill, int cost,
    SkillAIEvaluationTrigger trigger) const {
  Arena& arena = *MyArena;
  SkillsManager& skills = *arena.SkillsManager;
  // Compares the cost with the side's points first, which spares the search for targets when the
  // skill is too dear.
  if (skills.GetPoints(IsPlayer).SkillPoints < cost) return {};
  SkillsManager::Fighters targets;
  switch (skill.skillTarget) {
    case SkillTarget::MYSELF:
      targets = {&executer};
      break;
    case SkillTarget::FLOOR:
      // A floor skill meant for enemies is weighed once for each of them, so that its action can
      // choose a place with that enemy in view; otherwise the executer stands in as the target.
      targets = skill.secondarySkillTarget == SkillTarget::ENEMY ? arena.GetFighters(!executer.IsPlayer())
                                                                 : SkillsManager::Fighters{&executer};
      break;
    case SkillTarget::ENEMY:
      targets = arena.GetFighters(!executer.IsPlayer());
      break;
    case SkillTarget::SOME_ALLY:
      targets = arena.GetFighters(executer.IsPlayer());
      break;
    default:
      Log::Error("[ERROR] Unssoported skill target {0} for in SkillAIDirector", EnumName(skill.skillTarget));
      return {};
  }
  auto* level = skill[SkillsManager::GetLevel(executer, skill)];
  if (!level || !level->action) {
    Log::Error("[ERROR] Null serializable action for skill: {0}", skill.ID());
    return {};
  }
  const ActionController* action = level->action->LoadAction();
  std::vector<SkillApplyInfo> uses;
  float best = std::numeric_limits<float>::lowest();
  for (AbstractFighter* t : targets) {
    if (!t || t->IsDead()) continue;
    ConsideredUse use{executer, t, triggerTarget, skill, trigger, t->object->Position()};
    std::string error;
    if (skill.skillTarget == SkillTarget::FLOOR)
      use.position = action ? action->GetAISkillPositionForFloorSkills(use, error) : vec3(0);
    // Passing false keeps these trial checks from showing errors to the player.
    if (!error.empty() || !skills.CanApplySkill(skill, use.position, &executer, t, false).empty()) continue;
    // Votes are summed as floating point: one kind answers the largest whole number.
    double sum = 0, total = 0;
    // Each vote of 1 or more raises the possible total by 2, while 0 or less does not. Votes 2 and
    // 1 give 3 / 4 = 0.75; adding a vote of -1 gives 2 / 4 = 0.5. Without a positive vote the
    // plain sum is the weight.
    auto count = [&](int vote) {
      sum += vote;
      if (vote >= 1) total += MAX_EVALUATION_WEIGHT;
    };
    if (action) {
      int vote = action->EvaluateWeightForAI(use);
      // A negative vote of the action itself rules the target out; a negative vote of an addon
      // only lowers the weight.
      if (vote < 0) continue;
      count(vote);
    }
    for (auto& addon : skill.skillAiDirectorsAddons) count(addon->EvaluateAddon(executer, *t, use.position));
    float weight = float(total > 0 ? sum / total : sum);
    // Drops what is worse than the best so far. Weaker uses found earlier stay in the list, and
    // SkillsEvaluation sorts them out later.
    if (weight < best) continue;
    uses.push_back({&skill, &executer, t, use.position, cost, weight});
    best = weight;
  }
  return uses;
}
