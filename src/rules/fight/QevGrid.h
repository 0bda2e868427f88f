#pragma once
#include "engine/files/assets.h"
#include "engine/world/component.h"
#include "rules/fight/ArenaLayout.h"
#include "rules/fight/hex/HexSearch.h"

class Arena;
class ITurnTarget;

// The arena's grid: which cell lies where, how fighters may cross it, and whom an attack reaches.
class QevGrid : public Component {
 public:
  using Fighters = std::vector<AbstractFighter*>;
  AssetRef<ArenaLayout> layout;  // without one a rectangle of width by height cells
  float width = 11;
  float height = 9;
  Colour defaultColor{1, 1, 1, 0.1f};
  Colour obstacleColor{1, 0.6f, 0, 0.3f};
  Colour cantStayColor{1, 0, 0, 0.3f};
  bool showGrid = false;
  DESCRIBED_CLASS(QevGrid)

  Event<HexCoord> OnCellClicked;
  Event<HexCoord> OnEnemyCellClicked;
  Ref<Arena> MyArena;  // whose fighters stand on it

  void Initialize();
  bool IsInsideGrid(HexCoord point) const { return GetCell(point); }
  QevGridCell* GetCell(HexCoord point) const;
  QevGridCell* GetCell(vec3 position) const { return GetCell(HexCoord::AtPosition(position)); }
  const std::vector<QevGridCell*>& Cells() const { return listOfCells_; }
  static HexCoord GetPoint(vec3 position) { return HexCoord::AtPosition(position); }
  static vec3 GetPosition(HexCoord point);
  static void Snap(Object& object);
  float GetMaxDistance() const { return std::ceil(width / 2) + std::ceil(height / 2) - 2; }
  void ResetForNewRound() { currentListOfPoints.clear(); }

  // The step (q, r) that a heading faces; none at a full turn.
  static HexCoord GetHexForwardDirection(float yaw, float angleOffset);
  static HexCoord GetHexForwardPoint(float yaw, HexCoord point, float angleOffset, float scale);
  static HexCoord GetHexForwardPoint(const Object& object, HexCoord point, float angleOffset, float scale);

  bool IsAccesibleForFighter(HexCoord point, bool isPlayer) const;
  bool TakesIn(const AbstractFighter& who, HexCoord point) const;  // he can stay there, and nobody else does
  // Where somebody comes to rest who was stopped there: beside it when it doesn't take him in, on the side he came
  // from.
  HexCoord GetRestingPoint(const AbstractFighter& who, HexCoord point, HexCoord from) const;

  struct PathRules {
    int costOfMovingInEnemyArea = 1;  // for leaving a cell beside an active enemy
    bool ignoreFriends = false;
    bool ignoreEnemies = false;
    bool limitPathToCandidatePoints = false;
    bool includeBanners = false;
  };
  // From the first cell after the start. An occupied target gives way to the nearest free cell around it.
  std::optional<std::vector<HexPathNode>> GetAStarPath(const AbstractFighter& who, HexCoord startPoint,
                                                       HexCoord targetPoint, bool isPlayer,
                                                       const PathRules& rules) const;
  std::optional<std::vector<HexPathNode>> GetAStarPath(const AbstractFighter& who, HexCoord targetCell,
                                                       int costOfMovingInEnemyArea) const;
  class Ways;  // several paths of one fighter
  // What one step costs; 0 when it is impossible.
  uint32_t GetCellCost(int costOfMovingInEnemyArea, const HexPathNode& from, HexCoord target,
                       const AbstractFighter& who, int maxRange) const;
  // The cells that the fighter can reach in this step, without its own.
  std::vector<HexPathNode> GetReachableCells(const AbstractFighter& who, int range, int costOfMovingInEnemyArea,
                                             bool forceAccesible) const;
  // They are shown, for the player to choose one.
  std::vector<HexPathNode> StartSelectingCell(const AbstractFighter& who, int range, Colour colour,
                                              int costOfMovingInEnemyArea, bool forceAccesible);

  Fighters InAttackRange(const AbstractFighter& origin, int range, bool isPlayer, bool includeBanners) const;
  Fighters InAttackRange(HexCoord origin, int range, bool isPlayer, bool includeBanners,
                         const AbstractFighter* ignoreFighter) const;
  bool CheapInAttackRange(const AbstractFighter& origin, const AbstractFighter& target, int range) const;
  Fighters GetFightersForSkillInArea(const AbstractFighter& fighterToIgnore, int range, bool isPlayer,
                                     bool includeBanners) const;
  AbstractFighter* GetNearestEnemy(const AbstractFighter& from) const;
  AbstractFighter* GetNearestEnemy(const AbstractFighter& from, const Fighters& enemies) const;
  static AbstractFighter* GetNearestFighter(HexCoord from, const Fighters& list);
  // Where a push or a charge along a line ends.
  HexCoord GetValidTargetPointInStraightLine(HexCoord startPoint, int length, HexCoord lineDirection) const;
  HexCoord GetValidTargetPointInStraightOrPerpendicularLine(HexCoord who, const AbstractFighter& attacker,
                                                            HexCoord startPoint, int length, float degrees) const;
  Fighters GetEnemiesInAttackArea(int radius, int distance, HexCoord pointToAttack,
                                  const AbstractFighter& attacker) const;

  void Click(HexCoord point);
  void StartSelectingEnemies(const Fighters& enemies);
  void ClearColor();
  void ToggleGrid(bool on) { showGrid = on; }

  std::vector<HexPathNode> currentListOfPoints;  // to choose from

 protected:
  void OnCreate() override;

 private:
  // Who blocks a search and whose area is costly, by cell.
  class Field;
  Field MakeField(const AbstractFighter& who, const Fighters* friends, const Fighters* enemies) const;
  std::vector<HexCoord> TakenCells(bool isPlayer) const;  // for a fighter of that side
  void SelectCell(HexCoord point, Colour colour);
  size_t Index(HexCoord p) const { return size_t(p.q + qOffset_) * rLength_ + size_t(p.r + rOffset_); }
  bool InTable(HexCoord p) const {
    return unsigned(p.q + qOffset_) < unsigned(qLength_) && unsigned(p.r + rOffset_) < unsigned(rLength_);
  }

  std::vector<QevGridCell> cells_;
  std::vector<QevGridCell*> listOfCells_;
  std::vector<QevGridCell*> lookup_;
  int qOffset_ = 0, rOffset_ = 0, qLength_ = 0, rLength_ = 0;
  QevGridCell* latestCellSelected_ = nullptr;
  mutable HexSearch search_;  // its working memory
};
