/*
 * Fills the reward frames of the running live event, which must exist before either Initialize is
 * called. One frame shows a single stage with its counters and rewards; the other gathers the
 * guaranteed rewards of all stages open to the player.
 */
#include "windows/events/CombatWindowFrames.h"

DESCRIBE(CombatmWindowFrame) {
  type.Base<Component>();
  FIELDS(rewards, guaranteeRewards, counters);
}
DESCRIBE(ChainedCombatWindowFrame) {
  type.Base<Component>();
  FIELDS(currentGuarantee, finalGuarantee);
}

void CombatmWindowFrame::Initialize(int index, const std::shared_ptr<MatchSnapshot>& snapshot) {
  const auto event = LiveEventManager::Current();
  const SerializableChainedMatch::Stage& stage = *event->GetStage(index);
  const BaseMatch& match = *event->m_chainedMatch->GetConfiguredMatch(index);
  counters->Initialize(match);
  counters->ConfigureRounds(match.mode, snapshot->maxRounds);
  rewards->ConfigureRewards(match, stage.difficulty, snapshot);
  guaranteeRewards->object->SetActive(stage.hasSpecialReward);
  if (stage.hasSpecialReward)
    guaranteeRewards->SetGuaranteeItems("EVENT_GUARANTEED",
                                        {LiveEventManager::Instance->FixRewardForHeroTokens(stage.specialReward)});
}

void ChainedCombatWindowFrame::Initialize(LiveEventRun::Mode mode) {
  using Mode = LiveEventRun::Mode;
  const SerializableLiveEvent& event = *LiveEventManager::Current();
  GuaranteeRewardsModule::Recipes won, all;
  for (int i = 0; i < event.m_chainedMatch->GetStagesCount(); ++i) {
    const SerializableChainedMatch::Stage& stage = *event.GetStage(i);
    // The headquarters level is the one stored in the run, not the present one, so the list
    // doesn't grow when the headquarters does.
    if (!stage.hasSpecialReward || !stage.StageCanBePlayed(LiveEventRun::Mine()->playerHqLevelWhenJoined)) continue;
    all.push_back(LiveEventManager::Instance->FixRewardForHeroTokens(stage.specialReward));
    // Won rewards are also in the full list: with three special rewards and one earned, the lists
    // hold one and three.
    if (LiveEventRun::IsEarned(i)) won.push_back(all.back());
  }
  const bool isDone = mode == Mode::ClaimReward || mode == Mode::Completed;
  currentGuarantee->object->SetActive(mode != Mode::Preview);
  currentGuarantee->SetGuaranteeItems(isDone ? "" : "EVENT_FIGHT_WON", won);
  // Once the run is done, only the won rewards remain; in a preview, only the full list.
  finalGuarantee->object->SetActive(!isDone && !all.empty());
  finalGuarantee->SetGuaranteeItems("EVENT_ALL_FIGHTS", all);
}
