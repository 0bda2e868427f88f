#include "windows/events/ChainedModule.h"

#include "engine/ui/display.h"
#include "engine/ui/text.h"
#include "rules/matches/definitions/SerializableChainedMatch.h"

DESCRIBE(ChainedModuleScrollStage) {
  type.Base<Component>();
  FIELDS(stageButton, checkImage, next, later, rest, nextNumber, number);
}
DESCRIBE(ChainedModule) {
  type.Base<Component>();
  FIELDS(stages, way);
}

void ChainedModuleScrollStage::OnCreate() {
  stageButton->OnClickEvent.Add(this, [this](Object&) {
    if (auto* strip = object->GetInParents<ChainedModule>()) strip->OnStageClicked(stageNumber);
  });
}

void ChainedModuleScrollStage::Initialize(int stage, int current, bool isCheckpoint) {
  stageNumber = stage;
  checkImage->SetActive(stage < current);
  next->SetActive(stage == current);
  later->SetActive(stage > current);
  rest->SetActive(isCheckpoint && stage >= current);
  nextNumber->text = number->text = std::to_string(stage + 1);
}

void ChainedModule::Initialize(const SerializableChainedMatch& chain, int currentStage, int hqLevel) {
  std::vector<int> shown;
  int won = 0;
  for (int i = 0; i < chain.GetStagesCount(); ++i) {
    if (!chain.stages[size_t(i)].StageCanBePlayed(hqLevel)) continue;
    shown.push_back(i);
    won += i < currentStage;
  }
  bool hasRests = chain.HasStagesWithoutRest();
  stages.Show(shown, [&](ChainedModuleScrollStage& row, int stage) {
    row.Initialize(stage, currentStage, hasRests && chain.stages[size_t(stage)].isCheckpoint);
  });
  // One alone is no way, and neither are those that change every day.
  object->SetActive(shown.size() > 1 && chain.chainedType != ChainedType::SEASON);
  if (shown.size() > 1) way->value = std::min(1.0f, float(won) / float(shown.size() - 1));
}
