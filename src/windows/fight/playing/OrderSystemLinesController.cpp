/*
 * Marks each newly given order with two bursts and a sound, and draws a line of pearls to the
 * enemy if a player's fighter gave it. OnCreate hooks three events: a new order builds a line, a
 * removed one takes it away, and the start of a turn step dims or brightens the kept lines.
 * existingLines_ is filled only while persistentLine is set; otherwise a line runs on a timer and
 * is drawn again when its fighter's step starts.
 */
#include "windows/fight/playing/OrderSystemLinesController.h"

#include "rules/fight/TurnsManager.h"
#include "rules/matches/CombatManager.h"
#include "windows/fight/playing/FighterWidgets.h"

DESCRIBE(OrderSystemLinesController) {
  type.Base<Component>();
  FIELDS(persistentLine, timeToHideLine, othersAlpha, m_orderRegisteredTargetParticles,
         m_orderRegisteredExecuterParticles, m_orderRegisteredSound);
}

namespace {
constexpr float PEARL = 0.16f, GAP = 0.65f;
}

void OrderSystemLinesController::OnCreate() {
  SoftOrderSystem::NewOrderRegistered.Add(this, &OrderSystemLinesController::SoftOrderSystemRegisterNewOrder);
  SoftOrderSystem::OrderRemoved.Add(this, &OrderSystemLinesController::SoftOrderSystem_OrderRemoved);
  TurnsManager::OnTurnStepStarts.Add(this, &OrderSystemLinesController::TurnsManager_OnTurnStepStarts);
}

void OrderSystemLinesController::SoftOrderSystemRegisterNewOrder(AbstractFighter& fighter, const OrderPtr& order) {
  vec3 target = QevGrid::GetPosition(order->GetLocation());
  CombatFeedback::Effect.Raise(m_orderRegisteredTargetParticles, target + vec3(0, 0.2f, 0));
  CombatFeedback::Effect.Raise(m_orderRegisteredExecuterParticles, fighter.object->Position() + vec3(0, 0.3f, 0));
  CombatFeedback::PlaySound.Raise(m_orderRegisteredSound);
  if (fighter.IsPlayer()) CreateLine(fighter, *order);
}

void OrderSystemLinesController::CreateLine(AbstractFighter& fighter, const OrderData& order) {
  FighterWidgets* widgets = FighterWidgets::Instance();
  // The old line goes before the checks, so an order that isn't aimed at an enemy still clears
  // what the earlier one left.
  RemoveLine(&fighter);
  if (!widgets || order.OrderType != OrderTargetType::Enemy || !order.Enemy) return;
  FighterWorldMarker* from = widgets->GetFighterMarker(&fighter, true);
  SkillLineController* line =
      widgets->CreateLineFeedback(widgets->GetFighterMarker(order.Enemy, true), &fighter,
                                  from->GetColor(FighterWorldMarker::ColorScheme::Neutral), false);
  if (!line) return;
  // Draw blends from the first size to the last, so equal values keep all pearls alike.
  line->pearl = line->lastPearl = PEARL;
  line->gap = GAP;
  line->CancelAutoDestroy();
  if (persistentLine)
    existingLines_.push_back({fighter, *line});
  else
    line->AutoDestroy(timeToHideLine);
}

// Sweeps out entries whose fighter is gone along with those asked for. AutoDestroy(0) starts the
// fade without a wait.
void OrderSystemLinesController::RemoveLine(const AbstractFighter* fighter) {
  std::erase_if(existingLines_, [&](Line& l) {
    if (l.fighter && l.fighter != fighter) return false;
    if (l.line) l.line->AutoDestroy(0);
    return true;
  });
}

void OrderSystemLinesController::SoftOrderSystem_OrderRemoved(const OrderPtr& order, bool otherOrderAdded) {
  // A replacing order needs nothing here, since CreateLine drops the old line itself.
  if (!otherOrderAdded) RemoveLine(order->Fighter);
}

void OrderSystemLinesController::TurnsManager_OnTurnStepStarts(ITurnTarget* target) {
  auto* fighter = dynamic_cast<AbstractFighter*>(target);
  for (Line& l : existingLines_)
    if (l.line) l.line->ChangeAlpha(l.fighter == fighter ? 1 : othersAlpha);
  if (persistentLine || !fighter) return;
  if (OrderPtr order = CombatManager::Instance->Arena.SoftOrderSystem->GetOrder(*fighter)) CreateLine(*fighter, *order);
}
