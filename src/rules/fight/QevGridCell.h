#pragma once
#include "engine/base/colour.h"
#include "rules/fight/hex/HexCoord.h"

class AbstractFighter;
class QevGrid;
class TrapController;

ENUM(CellTypes, int, NORMAL, TRAP_CANT_STAY, TRAP_STAY, WALL, CLIFF, TRAP_SKILL)

// One cell of the arena: its kind, its trap, and the fighter that has reserved it for a move or a push.
class QevGridCell : public Mortal {
 public:
  using CellTypes = ::CellTypes;
  HexCoord hexCoord;
  CellTypes celltype = CellTypes::NORMAL;
  bool endsJustInTheBorder = false;  // against the wall: bodies and traps are shifted towards it
  bool CanStay = true;
  Ref<TrapController> AssignedTrap;

  void Initialize(QevGrid& grid);
  void ConfigureCellAsType(CellTypes type, TrapController* trap);
  bool IsATrap() const { return isATrap_; }  // for path finding; a hidden one is none
  bool IsAHidingTrap() const { return isAHidingTrap_; }
  int Cost() const { return 1; }
  vec3 Position() const;

  AbstractFighter* GetFighterIfAny(bool player, const AbstractFighter* ignoreFighter, bool includeBanners) const;
  bool OccupiedBy(bool player, const AbstractFighter* ignoreFighter) const;
  // The last banner that the attacker may strike here goes to targetBanner.
  AbstractFighter* GetEnemiesAndTargetBannerIfAny(const AbstractFighter& attacker,
                                                  AbstractFighter*& targetBanner) const;
  bool IsAccessible(const AbstractFighter* ignoreFighter) const;

  void Reserve(AbstractFighter& who);
  void CancelReserve(const AbstractFighter& who);
  AbstractFighter* WhoHasReserved() const { return reservedBy_; }

  // Only a cell on which one may stand shows the colour asked for.
  void SetColor(Colour colour);
  Colour GetColor() const { return colour_; }
  void DrawWeight(float weight) { weight_ = weight; }
  float GetWeight() const { return weight_; }

  DESCRIBED(QevGridCell)

 private:
  void ReserverKilled(Object* who);
  QevGrid* grid_ = nullptr;
  Ref<AbstractFighter> reservedBy_;
  bool isATrap_ = false;
  bool isAHidingTrap_ = false;
  Colour colour_{0, 0, 0, 0};
  float weight_ = 0;
};
