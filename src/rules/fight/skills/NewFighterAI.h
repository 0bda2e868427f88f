#pragma once
#include "rules/fight/QevGrid.h"
#include "rules/fight/skills/AIWeightsTableSO.h"

// The movement half of a fighter's AI: which cell to walk to, whom to attack from there, where to aim. It weighs every
// cell within reach; among the best and nearest one draw decides.
class NewFighterAI : public Component {
 public:
  using Fighters = QevGrid::Fighters;
  using Cells = std::vector<HexPathNode>;
  static constexpr float MAX_PATH_DISTANCE = 15;
  static constexpr const char* seedID = "NewFighterAI";
  AssetRef<AIWeightsTableSO> attackWeightsTable;
  AssetRef<AIWeightsTableSO> fleeWeightsTable;
  DESCRIBED_CLASS(NewFighterAI)

  std::optional<Cells> SelectTargetCandidatePoints;  // of the last choice

  void Initialize(QevGrid& grid);
  struct Choice {
    HexCoord selectedPoint;
    AbstractFighter* favouriteEnemy = nullptr;
    bool perfectLocation = false;  // where the fighter stands already
  };
  // None when no cell can be chosen.
  std::optional<Choice> GetTargetCell(int movementPoints, int nearEnemyMovementCost, bool flee, bool forceFlee,
                                      const AIWeightsTableSO* customWeightsTable = nullptr);
  std::optional<Choice> GetTargetCellDespiteDanger(int movementPoints, int nearEnemyMovementCost);
  HexCoord SelectBestPointToAttack(int attackRadius, int attackDistance, int attackRange,
                                   const Fighters& enemiesInRange, bool canIgnoreSomeEnemies);
  AbstractFighter* GetFavouriteEnemy(HexCoord bestPoint, bool isPlayer);
  AbstractFighter* GetNearestEnemyExcludingIgnoredOnes(const Fighters& enemies) const;

  // What a skill imposes wins over an order, and neither ends with the other.
  void SetPriorityEnemy(AbstractFighter& enemy, bool isSkill);
  void RemoveEnemyPriority(const AbstractFighter& enemy, bool isSkill);
  AbstractFighter* GetPriorityEnemyIfSet();  // the last one set; once none when it is dead, then the one before it
  void SetPriorityPosition(HexCoord point) { priorityPosition_ = point; }
  void UnselectPriorityPosition() { priorityPosition_.reset(); }
  bool HasPriorityPointSelected() const { return priorityPosition_.has_value(); }

  // For orders that weigh a single enemy.
  HexCoord GetBestCellAgainst(AbstractFighter& enemy, const Cells& candidates);

 private:
  class Weighing;
  HexCoord GetCellFromWeights(const Cells& candidates, const std::vector<float>& positive,
                              const std::vector<float>& negative, bool& perfectLocation);
  float GetWeightsForAttackToEnemy(HexCoord cell, AbstractFighter& enemy, const AIWeightsTableSO& table);
  float GetEnemyQualityWeight(AbstractFighter& enemy, const AIWeightsTableSO& table);

  Ref<AbstractFighter> myAbstractFighter_;
  Ref<QevGrid> myGrid_;
  std::vector<Ref<AbstractFighter>> m_priorityEnemies;  // by skills
  Ref<AbstractFighter> orderedEnemy_;
  std::optional<HexCoord> priorityPosition_;
};
