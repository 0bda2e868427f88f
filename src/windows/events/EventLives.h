#pragma once
#include "engine/world/component.h"

class Rows;

// The player's lives in the live event that runs, a heart each; those that he has lost are grey.
class EventLives : public Component {
 public:
  DESCRIBED_CLASS(EventLives)
  void Show();

 private:
  Ref<Rows> hearts;
};
