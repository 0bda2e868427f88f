#pragma once
#include "data/enums/FighterTypes.h"
#include "engine/world/component.h"

class Text;

// Beside a button that puts fighters of one kind into the arena: how many more it has.
class SelectFighterButton : public Component {
 public:
  Ref<Text> fighterQuantity;
  std::string fighter;  // its template
  FighterTypes fighterType = FighterTypes::SWORD_SHIELD;
  int currentFighterQuantity = 3;
  DESCRIBED_CLASS(SelectFighterButton)

  void FighterInstantiated();
  bool AreEnoughFighters() const { return currentFighterQuantity > 0; }

 protected:
  void OnStart() override { Refresh(); }

 private:
  void Refresh();
};
