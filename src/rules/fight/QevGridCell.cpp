/*
 * Answers what one arena cell allows: whether a fighter may stay on it, who stands there, who has
 * reserved it and which colour it shows. Occupants are not stored here but looked up in the
 * arena's lists at every call, whereas a reservation is kept until its holder cancels it or is
 * killed. Initialize has to run first, because it sets the grid through which the arena and the
 * colours are reached, and derives the flags from the cell's kind.
 */
#include "rules/fight/QevGridCell.h"

#include "engine/base/log.h"
#include "rules/fight/AbstractFighter.h"
#include "rules/fight/Arena.h"
#include "rules/fight/QevGrid.h"
#include "rules/fight/TrapController.h"

DESCRIBE(QevGridCell) { FIELDS(hexCoord, celltype, endsJustInTheBorder); }

void QevGridCell::Initialize(QevGrid& grid) {
  grid_ = &grid;
  ConfigureCellAsType(celltype, AssignedTrap);
}

void QevGridCell::ConfigureCellAsType(CellTypes type, TrapController* trap) {
  if (!trap && (type == CellTypes::TRAP_CANT_STAY || type == CellTypes::TRAP_STAY)) {
    Log::Error("[ERROR] You are trying to configure a trap whithout setting the trapController. Making a default wall");
    type = CellTypes::WALL;
  }
  bool solid = type == CellTypes::WALL || type == CellTypes::CLIFF;
  celltype = type;
  // TRAP_CANT_STAY forbids staying but keeps its trap, while WALL and CLIFF lose theirs on the
  // next line.
  CanStay = !solid && type != CellTypes::TRAP_CANT_STAY;
  AssignedTrap = solid ? nullptr : trap;
  isAHidingTrap_ = type == CellTypes::TRAP_SKILL;
  // Depends on AssignedTrap just set: a NORMAL cell that is given a trap counts as one too, a
  // TRAP_SKILL cell does not.
  isATrap_ = AssignedTrap && !isAHidingTrap_;
}

vec3 QevGridCell::Position() const { return QevGrid::GetPosition(hexCoord); }

AbstractFighter* QevGridCell::GetFighterIfAny(bool player, const AbstractFighter* ignoreFighter,
                                              bool includeBanners) const {
  for (AbstractFighter* f : grid_->MyArena->GetFighters(player, nullptr, false, includeBanners))
    if (f != ignoreFighter && f->GetPoint() == hexCoord) return f;
  return nullptr;
}

// Whoever is left when a round is decided is nobody's target any more, but begins the next one where he stands.
bool QevGridCell::OccupiedBy(bool player, const AbstractFighter* ignoreFighter) const {
  const Arena& arena = *grid_->MyArena;
  if (!arena.IsInLastDeath()) return GetFighterIfAny(player, ignoreFighter, false);
  return std::ranges::any_of(arena.GetFighters(player, ignoreFighter, true, false),
                             [this](auto* f) { return !f->IsDead() && f->GetPoint() == hexCoord; });
}

AbstractFighter* QevGridCell::GetEnemiesAndTargetBannerIfAny(const AbstractFighter& attacker,
                                                             AbstractFighter*& targetBanner) const {
  AbstractFighter* enemy = nullptr;
  for (AbstractFighter* f : grid_->MyArena->GetFightersThatCanBeAttacked(attacker))
    if (f != &attacker && f->GetPoint() == hexCoord) (f->m_isBanner ? targetBanner : enemy) = f;
  return enemy;
}

bool QevGridCell::IsAccessible(const AbstractFighter* ignoreFighter) const {
  if (OccupiedBy(true, ignoreFighter) || OccupiedBy(false, ignoreFighter)) return false;
  // A fighter's own reservation does not bar him from the cell.
  return !reservedBy_ || reservedBy_.Get() == ignoreFighter;
}

void QevGridCell::Reserve(AbstractFighter& who) {
  if (reservedBy_) {
    Log::Error("[ERROR] This cell is already reserved by: {0}. Can't be reserved by: {1}", reservedBy_->object->name,
               who.object->name);
    return;
  }
  // The dead get no reservation, since its automatic release hangs on OnKill.
  if (who.IsDead()) return;
  reservedBy_ = who;
  who.MyLifeModule->OnKill.Add(this, &QevGridCell::ReserverKilled);
}

void QevGridCell::CancelReserve(const AbstractFighter& who) {
  // Only the holder can give the reservation up; a call for another fighter changes nothing.
  if (reservedBy_.Get() != &who) return;
  if (who.MyLifeModule) who.MyLifeModule->OnKill.Remove(this, &QevGridCell::ReserverKilled);
  reservedBy_ = nullptr;
}

void QevGridCell::ReserverKilled(Object*) {
  Log::Info("CANCEL RESERVED BECAUSE FIGHTER KILLED!");
  if (reservedBy_) CancelReserve(*reservedBy_);
}

void QevGridCell::SetColor(Colour colour) {
  colour_ = !CanStay ? grid_->cantStayColor : isATrap_ ? grid_->obstacleColor : colour;
}
