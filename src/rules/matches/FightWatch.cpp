/*
 * Checks the rules of a running fight and logs each breach. Look runs with the world's layout
 * event and counts for how many frames something has been odd, since much of it is normal for a
 * moment; StepStarts runs when a turn step begins and allows no such delay. Both do nothing
 * outside combat, apart from Look forgetting what FightLooks has seen. Findings about a fighter go
 * through Report, which logs the same text once.
 */
#include "rules/matches/FightWatch.h"

#include "engine/base/log.h"
#include "engine/world/world.h"
#include "rules/fight/ReplayClock.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/skills/SkillPointsManager.h"
#include "rules/matches/CombatManager.h"

namespace {
constexpr int LONGEST_WAIT = 100;  // frames in which nobody does anything
constexpr int GLANCE = 15;         // frames from one look to the next: it costs more than all the rest
constexpr int PASSING = 30;        // frames that two may need to get past each other
constexpr int MOST_POINTS = 100;   // whoever rests may save up a dozen extra attacks

std::string State(const AbstractFighter& f) { return f.Fsm->GetCurrentState()->GetName(); }

bool IsOnTheMove(const AbstractFighter& f) {
  return f.IsIn(f.movingState) || f.IsIn(f.pushedState) || f.IsExecutingASkill() || f.IsHeld();
}
}  // namespace

FightWatch::FightWatch(CombatManager& combat) : combat_(combat) {
  World::Get().onLayout.Add(this, &FightWatch::Look);
  TurnsManager::OnTurnStepStarts.Add(this, &FightWatch::StepStarts);
}

// Banners and those who are already in their death state are left out, as they neither take turns
// nor hold a place like the others.
Arena::Fighters FightWatch::Living() const {
  Arena::Fighters living = combat_->GetFighters();
  std::erase_if(living, [](AbstractFighter* f) {
    return !f->IsAlive() || f->m_isBanner || f->IsDead() || f->IsIn(f->deathState);
  });
  return living;
}

void FightWatch::Report(const std::string& what, const AbstractFighter& who, const AbstractFighter* other) {
  std::string text = who.object->name + " (" + State(who) + ") " + what;
  if (other) text += " " + other->object->name + " (" + State(*other) + ")";
  // The states of the fighters are part of the text, so the same breach in another state is logged
  // anew. Place and time are not, or a lasting breach would fill the log with each frame.
  if (reported_.insert(text).second)
    Log::Error("{0} at {1}, {2} s", text, who.GetPoint().ToString(), World::Get().stage.time);
}

void FightWatch::Look() {
  if (!combat_ || !combat_->IsInCombat()) {  // a round begins anew, and others may come
    looks_ = {};
    return;
  }
  auto living = Living();
  CheckPlaces(living);
  CheckNumbers(living);
  CheckThatItGoesOn();
  CheckLooks();
}

void FightWatch::CheckPlaces(const Arena::Fighters& living) {
  for (size_t i = 0; i < living.size(); ++i) {
    AbstractFighter& f = *living[i];
    QevGridCell* cell = f.MyGrid->GetCell(f.GetPoint());
    int& outside = offTheField_[&f];
    // Counts frames in a row and falls to 0 on the first good one. With PASSING at 30 the report
    // comes on the 61st frame.
    outside = cell && cell->CanStay ? 0 : outside + 1;
    if (outside > 2 * PASSING) Report("stands where nobody can", f);
    for (size_t j = i + 1; j < living.size(); ++j) {
      AbstractFighter& other = *living[j];
      int& frames = together_[{&f, &other}];
      frames = f.GetPoint() == other.GetPoint() ? frames + 1 : 0;
      bool pass = IsOnTheMove(f) || IsOnTheMove(other);
      // A pair of which one is moving, pushed, held or using a skill may overlap for 180 frames, a
      // pair at rest for 30. The limit follows the present state, so a pair that comes to rest
      // after 100 frames is reported at once.
      if (frames > (pass ? 6 * PASSING : PASSING)) Report("shares a cell with", f, &other);
    }
  }
}

void FightWatch::CheckNumbers(const Arena::Fighters& living) {
  for (AbstractFighter* f : living) {
    const LifeModule& life = *f->MyLifeModule;
    // Written as a negated range so that a life that is not a number fails as well, since each
    // comparison with it is false. The factor leaves room for rounding: with a maximum of 1000, up
    // to about 1000.1 passes.
    if (!(life.GetCurrentLife() > 0 && life.GetCurrentLife() <= life.GetMaxLifeClamped() * 1.0001f))
      Report(
          "has a life of " + std::to_string(life.GetCurrentLife()) + " of " + std::to_string(life.GetMaxLifeClamped()),
          *f);
    for (StatType stat : {StatType::MOVEMENT_POINTS, StatType::ATTACK_POINTS})
      if (f->GetConsumableStatPoints(stat) > MOST_POINTS) Report("has too many points", *f);
    // The negation catches coordinates that are not a number here too, and so it does for the
    // damage factor below.
    if (!(glm::length(f->object->Position()) < 100)) Report("is nowhere", *f);
    if (!(f->DamageMultiplier() >= 0 && f->DamageMultiplier() < 10)) Report("takes damage by a wrong factor", *f);
  }
  // Skill points belong to a side, not to a fighter. The first of the living only lends his name
  // to the report, hence the check that there is one.
  for (auto& points : {combat_->skillPointsManagerPlayer, combat_->skillPointsManagerEnemy})
    if (points && (points->SkillPoints < 0 || points->SkillPoints > points->maxSkillPoints) && !living.empty())
      Report("fights on with skill points out of their limits", *living[0]);
}

void FightWatch::CheckThatItGoesOn() {
  auto* acting = dynamic_cast<AbstractFighter*>(combat_->Arena.TurnsManager->StepTarget);
  int tick = ReplayClock::GetCurrentTick();
  // The exchange stores the new tick in every call and yields the one before. Waiting means that
  // the clock stood still and the fighter whose step it is stands idle; a step target that is no
  // fighter does not count.
  bool waits = std::exchange(tick_, tick) == tick && acting && acting->IsIdle();
  waiting_ = waits ? waiting_ + 1 : 0;
  // Reported from the 101st such frame in a row; one tick of the clock sets the count back to 0.
  if (waiting_ > LONGEST_WAIT) Report("lets everybody wait", *acting);
}

void FightWatch::CheckLooks() {
  // Only frames in combat are counted. At sixty frames a second, every 15th makes the four looks a
  // second that FightLooks reckons with.
  if (++frame_ % GLANCE != 0) return;
  auto all = combat_->GetFighters();
  // Unlike Living, this keeps the dead, because FightLooks also judges how they lie.
  std::erase_if(all, [](AbstractFighter* f) { return !f->IsAlive() || f->m_isBanner; });
  for (AbstractFighter* f : all)
    if (std::string fault = looks_.FaultOf(*f, all); !fault.empty()) Report(fault, *f);
}

void FightWatch::StepStarts(ITurnTarget* who) {
  if (!combat_ || !combat_->IsInCombat()) return;
  auto living = Living();
  // Somebody leaps there, and sends the other one away in this moment; or he is thrown over him.
  auto passes = [](AbstractFighter* f) { return f->IsIn(f->pushedState) || f->IsExecutingASkill() || f->IsHeld(); };
  for (size_t i = 0; i < living.size(); ++i)
    for (size_t j = i + 1; j < living.size(); ++j)
      if (living[i]->GetPoint() == living[j]->GetPoint() && !passes(living[i]) && !passes(living[j]))
        Report("begins a step on the cell of", *living[i], living[j]);
  CheckOrder(living);
  CheckKeptCells();
  auto& acting = dynamic_cast<AbstractFighter&>(*who);
  if (acting.IsDead()) Report("has a step when dead", acting);
}

void FightWatch::CheckOrder(const Arena::Fighters& living) {
  const auto& order = combat_->Arena.TurnsManager->GetListOfTurnTargets();
  for (AbstractFighter* f : living)
    if (std::ranges::count(order, static_cast<ITurnTarget*>(f)) != 1) Report("is not once in the order", *f);
  // Finds what the loop can't see: a target in the order that is not among the living, such as 5
  // entries for 4 fighters.
  if (order.size() != living.size()) Log::Error("{0} in the order, {1} alive", order.size(), living.size());
}

void FightWatch::CheckKeptCells() {
  // Whoever is dropped, because his thrower was struck down, keeps the place that he falls to.
  auto restsOn = [](const AbstractFighter& f) { return QevGrid::GetPoint(f.desiredFixedPosition); };
  // A reservation is fine while its owner moves or dies, or when it is the cell on which he is
  // meant to rest. Otherwise it would block the cell for the others.
  for (QevGridCell* cell : combat_->Arena.Grid->Cells())
    if (AbstractFighter* f = cell->WhoHasReserved();
        f && !IsOnTheMove(*f) && !f->IsIn(f->deathState) && restsOn(*f) != cell->hexCoord)
      Report("keeps the cell " + cell->hexCoord.ToString(), *f);
}
