#pragma once
#include "engine/files/assets.h"
#include "tutorials/TutorialStep.h"

// One lesson, below "Tutorials/": its file's name is the one under which the player's progress is kept.
class TutorialConsumableStage : public DataAsset {
 public:
  std::string scene;              // "City", "WorldMap" or "Battle"
  int order = 0;                  // among those that could begin, the lowest does
  std::vector<std::string> when;  // all of it must hold; see TutorialConditions
  std::vector<std::string> steps;
  DESCRIBED_CLASS(TutorialConsumableStage)

  const std::vector<TutorialStep>& Steps() const { return steps_; }
  static std::vector<TutorialConsumableStage*> All();  // in their order

 protected:
  void OnLoaded() override;

 private:
  std::vector<TutorialStep> steps_;
};
