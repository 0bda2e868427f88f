/*
 * Loads lessons and hands them out in order: unanswerable conditions are only logged, while
 * readable steps are parsed once for later use.
 */
#include "tutorials/TutorialConsumableStage.h"

#include "engine/base/log.h"
#include "tutorials/TutorialConditions.h"

DESCRIBE(TutorialConsumableStage) {
  type.Base<DataAsset>();
  FIELDS(scene, order, when, steps);
}

void TutorialConsumableStage::OnLoaded() {
  for (const std::string& condition : when)
    if (!TutorialConditions::Knows(condition)) Log::Error("[ERROR] {0}: nobody can answer \"{1}\"", path, condition);
  // A line that can't be read is logged and skipped, so steps_ may be shorter than steps.
  for (const std::string& line : steps) {
    std::string fault;
    if (auto step = TutorialStep::Read(line, fault))
      steps_.push_back(*step);
    else
      Log::Error("[ERROR] {0}: {1}", path, fault);
  }
}

std::vector<TutorialConsumableStage*> TutorialConsumableStage::All() {
  auto all = Assets::LoadAll<TutorialConsumableStage>("Tutorials");
  // Equal orders keep the sequence LoadAll gave.
  std::stable_sort(all.begin(), all.end(), [](auto* a, auto* b) { return a->order < b->order; });
  return all;
}
