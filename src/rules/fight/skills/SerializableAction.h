#pragma once
#include "engine/base/type.h"

class ActionController;

// Which action runs, and its number: each action says what that means.
struct SerializableAction : Described {
  std::string actionController;               // path of the action's template
  std::string actionControllerResourcesPath;  // takes precedence
  float value = 0;
  const ActionController* LoadAction() const;
  DESCRIBED_CLASS(SerializableAction)
};

struct SerializableMovementAction : SerializableAction {
  bool affectedByEnemyRange = false;  // cells beside enemies cost more
  bool consumeMovementPoints = false;
  bool jumpAttack = true;  // the last step of a long walk turns into a run attack
  DESCRIBED_CLASS(SerializableMovementAction)
};
