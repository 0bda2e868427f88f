#pragma once
#include "engine/ui/rows.h"
#include "rules/fight/AbstractFighter.h"

class Portrait;
class Thumbnail;

// One fighter in the order of turns.
class TurnPortrait : public Component {
 public:
  Thumbnail* face = nullptr;
  Ref<AbstractFighter> Fighter;
  DESCRIBED_CLASS(TurnPortrait)
  void Initialize(AbstractFighter& fighter);
  void SetActing(bool acting);
};

// Whose turn it is, and who comes after.
class TurnOrder : public Component {
 public:
  static constexpr size_t MOST = 8;
  RowList<TurnPortrait> portraits;
  DESCRIBED_CLASS(TurnOrder)
  void Show();

 protected:
  void OnCreate() override;

 private:
  void Refresh();
  std::vector<AbstractFighter*> Coming() const;  // the one whose turn it is first
};
