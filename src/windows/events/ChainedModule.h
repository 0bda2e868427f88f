#pragma once
#include "engine/ui/rows.h"
#include "engine/ui/scroll_view.h"
#include "windows/common/VeltrinButton.h"

class Bar;
class Chip;
class Image;
class Text;
struct SerializableChainedMatch;

// A stage on the strip: won, the next one, or still to come; its rounds, whether it has a reward of its own, and
// whether not everybody may take part.
class ChainedModuleScrollStage : public Component {
 public:
  int stageNumber = 0;
  DESCRIBED_CLASS(ChainedModuleScrollStage)
  void Initialize(const SerializableChainedMatch& chain, int stage, int current, int round, int hqLevel);

 protected:
  void OnCreate() override;

 private:
  Ref<Object> checkImage, next, later, rest, restricted, guaranteeReward;
  Ref<Chip> shield;
  RowList<Bar> rounds;
  Ref<Text> nextNumber, number;
};

// The stages of an event in a row, as far as the player's headquarters lets him play them. Where they are too many for
// it, it can be moved, and begins at the current one.
class ChainedModule : public Component {
 public:
  Event<int> OnStageClicked;
  DESCRIBED_CLASS(ChainedModule)
  // The current stage is the next one to play, or the number of stages once all are won. In a fight some of its rounds
  // are over.
  void Initialize(const SerializableChainedMatch& chain, int currentStage, int currentRound, int hqLevel);

 private:
  RowList<ChainedModuleScrollStage> stages;
  Ref<Bar> way;
  Ref<Image> startBar, finalBar;
  Ref<ScrollView> scroll;
};
