#pragma once
#include "engine/ui/display.h"
#include "engine/ui/text.h"

// How much a win would teach the team on the arena, with a warning where that is nothing.
class DifficultyBar : public Component {
 public:
  DESCRIBED_CLASS(DifficultyBar)
  void SetXp(int xp);
  void Toggle(bool isSeen);
  void UpdateBar(float combatXPMultiplier);
  bool TeachesNothing() const { return noXPObject->IsActiveSelf(); }

 protected:
  void OnCreate() override;

 private:
  Ref<Bar> bar;
  Ref<Object> noXPObject;
};
