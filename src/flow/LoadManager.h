#pragma once
#include "engine/world/component.h"

// In the first scene of all: has the store send what belongs to the game, pack after pack, and goes on to the splash.
// A pack that can't be had keeps nobody from playing.
class LoadManager : public Component {
 public:
  std::vector<std::string> bundles;  // the packs, in their order
  DESCRIBED_CLASS(LoadManager)

 protected:
  void OnStart() override { StartRoutine(LoadFastFollowIfNeeded()); }

 private:
  Routine LoadFastFollowIfNeeded();
  Routine Fetch(std::string pack);
};
