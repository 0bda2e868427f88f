#pragma once
#include "engine/world/component.h"

// Whatever a timed task can act on or come from: buildings, gladiators in the city. Saved tasks find it by its id.
class AbstractEntity : public Component {
 public:
  virtual int GetMaxActivesTasks() const = 0;  // that may run at once
  virtual std::string GetId() const = 0;
  virtual std::string GetNameKey() const { return ""; }  // of the text that players know it by, where it has one
  DESCRIBED_CLASS(AbstractEntity)
};
