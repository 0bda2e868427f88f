/*
 * Plants a banner on a cell and makes the opposite side's AI prefer it as an enemy until the
 * action ends. StartExecutingAction creates the banner, sets the priorities and subscribes to the
 * events that renew them or end the action; EndAction takes the priorities back. For the AI,
 * GetAISkillPositionForFloorSkills proposes a cell and EvaluateWeightForAI judges a position. Both
 * use GetPositionWeight in the ordinary case and ThreatenedCell when an enemy has begun to walk,
 * so a change to either helper shifts choice and judgement together.
 */
#include "rules/fight/skills/TargetBannerAction.h"

#include "engine/base/log.h"
#include "engine/world/world.h"
#include "rules/fight/Arena.h"
#include "rules/fight/TargetBanner.h"
#include "rules/fight/skills/MovementActionController.h"
#include "rules/fight/skills/NewFighterAI.h"
#include "rules/fight/skills/SkillsManager.h"

DESCRIBE(TargetBannerAction) {
  type.Base<ActionController>();
  FIELDS(m_targetBannerPrefab, m_fleeWeightTable);
}

std::string TargetBannerAction::DoErrorsCheckBeforeApply() {
  HexCoord point = HexCoord::AtPosition(TargetPosition);
  QevGridCell* cell = Executer->MyGrid->GetCell(point);
  bool free = cell && !TargetBanner::IsPositionOccupied(point) && !cell->OccupiedBy(!Executer->IsPlayer(), nullptr);
  return free ? "" : POSITION_ERROR_KEY;
}

void TargetBannerAction::StartExecutingAction(Callback callback) {
  ActionController::StartExecutingAction(std::move(callback));
  Arena& arena = *MyArena;
  Target = Executer;  // it goes with him, whoever was under the finger
  targetBannerInstance_ = InstantiateBanner();
  // Without a banner the action ends before it subscribes to anything, and EndAction has no
  // priorities to take back.
  if (!targetBannerInstance_) return EndAction();
  SetPriorityTargetOnEnemies(arena);
  PlayActionAnim(false);
  Executer->MyLifeModule->OnKill.Add(this, &TargetBannerAction::ExecuterKilled);
  TargetBanner::Destroyed.Add(this, &TargetBannerAction::BannerDestroyed);
  arena.OnCombatStarted.Add(this, &TargetBannerAction::SetPriorityTargetOnEnemies);
  arena.OnLastDeathState.Add(this, &TargetBannerAction::LastDeath);
  arena.SkillsManager->OnSkillApplied.Add(this, &TargetBannerAction::SkillApplied);
}

TargetBanner* TargetBannerAction::InstantiateBanner() {
  Object* original = Assets::Template(m_targetBannerPrefab);
  if (!original) {
    Log::Error("[ERROR] No banner found in: {0}", m_targetBannerPrefab);
    return nullptr;
  }
  // The banner stands on a corner of the cell, not at its middle; the y of the flat corner becomes
  // z in the world.
  vec2 corner = HexCoord::AtPosition(TargetPosition).Corner(0);
  Object& made = World::Get().Instantiate(*original, vec3(corner.x, 0, corner.y), quat(1, 0, 0, 0));
  auto* banner = made.Get<TargetBanner>();
  auto* skill = GetSkill();
  banner->Initialize(skill ? SkillsManager::GetLevel(*Executer, *skill) : 0, Executer->IsPlayer());
  return banner;
}

void TargetBannerAction::SetPriorityTargetOnEnemies(Arena& arena) {
  if (hasFinished_ || !targetBannerInstance_ || !Executer) return;
  for (AbstractFighter* enemy : arena.GetFighters(!Executer->IsPlayer()))
    if (enemy->MyAI) enemy->MyAI->SetPriorityEnemy(targetBannerInstance_->Fighter(), true);
}

// The event is shared by all banners, so the address tells whether it was this one. The flag has
// to be set before EndAction, which reads it to decide whether to destroy the object.
void TargetBannerAction::BannerDestroyed(TargetBanner& banner) {
  if (hasFinished_ || &banner != targetBannerInstance_) return;
  destroyBecauseOfAttack_ = true;
  EndAction();
}
void TargetBannerAction::LastDeath(bool, bool, bool moreRounds) {
  if (!moreRounds) End();
}
// A second banner action from the same side ends this one. The test against this keeps the action
// from ending itself when its own skill is announced.
void TargetBannerAction::SkillApplied(SkillScriptableObject&, ActionController& action, bool, bool, bool) {
  bool another = &action != this && dynamic_cast<TargetBannerAction*>(&action);
  if (another && Executer && action.Executer && action.Executer->IsPlayer() == Executer->IsPlayer()) End();
}

void TargetBannerAction::EndAction() {
  // Taken before the base call, which marks the action as finished; read afterwards, the first
  // call would look like a repeated one and the priorities would stay.
  bool first = !hasFinished_;
  ActionController::EndAction();
  if (!first || !targetBannerInstance_) return;
  TargetBanner& banner = *targetBannerInstance_;
  bool isPlayer = banner.Fighter().IsPlayer();
  for (AbstractFighter* enemy : MyArena->GetFighters(!isPlayer))
    if (enemy->MyAI) enemy->MyAI->RemoveEnemyPriority(banner.Fighter(), true);
  if (!destroyBecauseOfAttack_) banner.object->Destroy();  // else it sinks by itself
}

// Gives 1, 0 or AI_NEVER from two counts: allies within the banner's area and enemies who could
// reach the cell. Two allies and two enemies give 1, two allies and one enemy 0, no ally and two
// enemies 0; exactly one ally gives AI_NEVER however many enemies come.
int TargetBannerAction::GetPositionWeight(const QevGridCell& cell, int bannerArea,
                                          const std::vector<AbstractFighter*>& allies,
                                          const std::vector<AbstractFighter*>& enemies, float& averageDistance) {
  constexpr float FAR = 2147483648.0f;
  averageDistance = FAR;
  if (cell.IsATrap() || cell.celltype == CellTypes::WALL) return AI_NEVER;
  auto distance = [&](AbstractFighter* f) { return HexCoord::Distance(f->GetPoint(), cell.hexCoord); };
  auto covered = std::ranges::count_if(allies, [&](auto* f) { return distance(f) <= bannerArea; });
  long drawn = 0;
  for (AbstractFighter* enemy : enemies) {
    if (distance(enemy) == 0) {
      averageDistance = std::numeric_limits<float>::infinity();
      return AI_NEVER;
    }
    // Hex distance is compared with whole movement points, without regard to obstacles: 3.8 points
    // count as 3 and reach a cell 3 away, but not one 4 away.
    drawn += int(enemy->GetStatValue(StatType::MOVEMENT_POINTS)) >= distance(enemy);
  }
  long touched = covered + drawn;
  // More fighters touched make a smaller number: 4 of them give 2147483648 / 4 = 536870912. With
  // none it is infinity, which the search for a place rejects.
  averageDistance = touched > 0 ? FAR / float(touched) : std::numeric_limits<float>::infinity();
  if (covered == 0) return drawn >= 2 ? 0 : AI_NEVER;
  if (covered == 1 || drawn == 0) return AI_NEVER;
  return drawn >= 2;
}

// The reach is that of the aura named by the banner's template, at the executer's level of this
// skill. A missing template, name or asset gives 0, and then only an ally on the cell itself
// counts as covered.
int TargetBannerAction::BannerArea(const AbstractFighter& executer, const ActiveSkillSO& skill) const {
  auto* banner = Assets::Template<TargetBanner>(m_targetBannerPrefab);
  auto* aura = banner && !banner->m_areaSkillForAllies.empty()
                   ? Assets::Load<PassiveSkillSO>(banner->m_areaSkillForAllies)
                   : nullptr;
  return aura ? int(aura->GetArea(SkillsManager::GetLevel(executer, skill))) : 0;
}

namespace {
// The cell that an enemy is walking to, when somebody weak of the executer's side stands within its reach there.
std::optional<HexCoord> ThreatenedCell(const AbstractFighter& executer, const AbstractFighter& mover) {
  auto* walk = dynamic_cast<MovementActionController*>(mover.movingState.GetMovingActionController());
  if (mover.IsPlayer() == executer.IsPlayer() || !walk || walk->HasFinished()) return std::nullopt;
  int range = int(mover.GetStatValue(StatType::ATTACK_RANGE));
  for (AbstractFighter* f :
       executer.MyGrid->InAttackRange(walk->TargetHextPoint, range, mover.IsPlayer(), false, nullptr))
    if (f->MyLifeModule->GetPercentage() < TargetBannerAction::AI_HEALTH_UMBRAL) return walk->TargetHextPoint;
  return std::nullopt;
}
}  // namespace

vec3 TargetBannerAction::GetAISkillPositionForFloorSkills(const ConsideredUse& use, std::string& error) const {
  if (use.trigger == SkillAIEvaluationTrigger::OnEnemyMovementStarted && use.triggerTarget) {
    if (auto threatened = ThreatenedCell(use.executer, *use.triggerTarget)) {
      // The mover's own AI picks the cell, weighted by the flee table. If it finds none, error is
      // set but the threatened cell is still returned.
      auto away = use.triggerTarget->MyAI->GetTargetCell(3, 2, true, true, m_fleeWeightTable.Get());
      if (!away) error = "No flee point found to place the banner in avoidAttackMode";
      return QevGrid::GetPosition(away ? away->selectedPoint : *threatened);
    }
  }
  int area = BannerArea(use.executer, use.skill), best = AI_NEVER;
  float bestAverage = std::numeric_limits<float>::max(), average = 0;
  vec3 place = AI_INVALID_POSITION;
  Arena& arena = *use.executer.MyArena;
  auto allies = arena.GetFighters(use.executer.IsPlayer()), enemies = arena.GetFighters(!use.executer.IsPlayer());
  for (QevGridCell* cell : use.executer.MyGrid->Cells()) {
    int weight = GetPositionWeight(*cell, area, allies, enemies, average);
    // A cell takes over only when its weight is no lower and its average is strictly smaller, so
    // of equal cells the first one scanned stays.
    if (weight < best || average >= bestAverage) continue;
    best = weight;
    bestAverage = average;
    place = cell->Position();
  }
  if (best == AI_NEVER) error = "No valid position to place the banner";
  return place;
}

int TargetBannerAction::EvaluateWeightForAI(const ConsideredUse& use) const {
  if (use.position == AI_INVALID_POSITION) return AI_NEVER;
  // Here the number of standing banners isn't looked at. Without a threatened cell the answer is
  // AI_NEVER, even if the search over the grid found a place.
  if (use.trigger == SkillAIEvaluationTrigger::OnEnemyMovementStarted && use.triggerTarget)
    return ThreatenedCell(use.executer, *use.triggerTarget) ? AI_EVALUATION_MAX_WEIGHT : AI_NEVER;
  QevGridCell* cell = use.executer.MyGrid->GetCell(use.position);
  if (!cell || int(TargetBanner::GetBanners(use.executer.IsPlayer()).size()) >= MAX_BANNERS) return AI_NEVER;
  Arena& arena = *use.executer.MyArena;
  float average = 0;
  return GetPositionWeight(*cell, BannerArea(use.executer, use.skill), arena.GetFighters(use.executer.IsPlayer()),
                           arena.GetFighters(!use.executer.IsPlayer()), average);
}
