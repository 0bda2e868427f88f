#pragma once
#include "engine/world/component.h"

// Where the chests to choose from stand in an arena: each child is a row, whose children are the places in it.
class MultiChestsAnchors : public Component {
 public:
  struct Row {
    std::vector<Ref<Object>> columns;
  };
  std::vector<Row> rows;
  DESCRIBED_CLASS(MultiChestsAnchors)
  int GetAnchorsCount() const;

 protected:
  void OnCreate() override;
};
