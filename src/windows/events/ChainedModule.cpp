/*
 * Draws the stages of a chain as a strip with its progress. ChainedModule::Initialize picks the
 * stages that the headquarters level allows, fills a row for each, then sets the bars and scrolls
 * to the current one. Rows keep the stage's index in the chain, so skipped stages leave gaps in
 * the numbers, and a click reports that index through the strip's event.
 */
#include "windows/events/ChainedModule.h"

#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "rules/matches/definitions/SerializableChainedMatch.h"

DESCRIBE(ChainedModuleScrollStage) {
  type.Base<Component>();
  FIELDS(checkImage, next, later, rest, restricted, guaranteeReward, shield, rounds, nextNumber, number);
}
DESCRIBE(ChainedModule) {
  type.Base<Component>();
  FIELDS(stages, way, startBar, finalBar, scroll);
}

void ChainedModuleScrollStage::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, [this](Object&) {
    if (auto* strip = object->GetInParents<ChainedModule>()) strip->OnStageClicked(stageNumber);
  });
}

void ChainedModuleScrollStage::Initialize(const SerializableChainedMatch& chain, int stage, int current, int round,
                                          int hqLevel) {
  const SerializableChainedMatch::Stage& shown = chain.stages[size_t(stage)];
  bool isWon = stage < current,
       inRounds = shown.matchMode != MatchMode::RANDOM && shown.matchMode != MatchMode::DEFAULT;
  const auto& classes = shown.fighterClassRestrictions;
  stageNumber = stage;
  checkImage->SetActive(isWon);
  next->SetActive(stage == current);
  later->SetActive(stage > current);
  guaranteeReward->SetActive(shown.hasSpecialReward);
  rest->SetActive(!isWon && shown.isCheckpoint && chain.HasStagesWithoutRest());
  // Only the first restriction is looked at, and ALL counts as none.
  restricted->SetActive(!classes.empty() && classes.front().fighterType != FighterTypes::ALL);
  shield->object->SetActive(inRounds && !isWon);
  if (inRounds) shield->icon = BaseMatch::GetMatchModeLogo(shown.matchMode);
  rounds.Resize(inRounds ? shown.GetRoundsCount(true, hqLevel) : 0);
  // A won stage has all its rounds lit, a later one none. With round at 2, the current stage
  // lights rounds 0 and 1.
  for (int i = 0; i < rounds.Count(); ++i) rounds[i].value = isWon || (stage == current && i < round);
  nextNumber->text = number->text = std::to_string(stage + 1);
}

void ChainedModule::Initialize(const SerializableChainedMatch& chain, int currentStage, int currentRound, int hqLevel) {
  std::vector<int> shown;
  int won = 0;
  for (int i = 0; i < chain.GetStagesCount(); ++i) {
    if (!chain.stages[size_t(i)].StageCanBePlayed(hqLevel)) continue;
    shown.push_back(i);
    // Counts shown stages only, so it can be less than currentStage.
    won += i < currentStage;
  }
  stages.Show(shown, [&](ChainedModuleScrollStage& row, int stage) {
    row.Initialize(chain, stage, currentStage, currentRound, hqLevel);
  });
  object->SetActive(!shown.empty());
  if (shown.empty()) return;
  constexpr float AHEAD = 0.4f;
  startBar->alpha = currentStage > 0 ? 1 : AHEAD;
  finalBar->alpha = currentStage >= chain.GetStagesCount() ? 1 : AHEAD;
  // The way is measured in gaps between stages: 2 won of 5 gives 2 / 4 = 0.5, and all 5 would give
  // 1.25, hence the cap. A single stage divides by 1 instead of 0.
  way->value = std::min(1.0f, float(won) / float(std::max<size_t>(1, shown.size() - 1)));
  scroll->SetOffset(0);
  scroll->clips = scroll->Longest() > 0;  // else the glow of the first one may jut out
  scroll->Show(*stages[std::min(won, stages.Count() - 1)].Get<Rect>(), 0);
}
