#include "windows/events/StageInfoWindow.h"

#include "engine/base/figures.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "rules/events/LiveEventRun.h"

DESCRIBE(StageInfoWindow) {
  type.Base<QevWindow>();
  FIELDS(eventBackground, shield, mode, number, power, rewardsTitle, rewards, guaranteeRewards, counters);
}

void StageInfoWindow::Open(int index) {
  const auto event = LiveEventManager::Current();
  const SerializableChainedMatch::Stage* stage = event ? event->GetStage(index) : nullptr;
  const BaseMatch* match = stage ? event->m_chainedMatch->GetConfiguredMatch(index) : nullptr;
  auto snapshot = match ? LiveEventRun::LookAhead(index) : nullptr;
  if (!snapshot) return;
  Get<Panel>()->title = Words::Key(event->m_titleKey);
  eventBackground->Show(*event);
  number->text = Words::Key("EVENT_FIGHT_NUMBER", {std::to_string(index + 1)});
  std::string logo = BaseMatch::GetMatchModeLogo(match->mode);
  shield->icon = logo.empty() ? "attack" : logo;
  mode->text = BaseMatch::GetLocalizedMatchMode(match->mode);
  power->text = Grouped(snapshot->totalPower);
  counters->Initialize(*match);
  counters->ConfigureRounds(match->mode, snapshot->maxRounds);
  rewardsTitle->text = Words::Key(LiveEventRun::IsEarned(index) ? "EVENT_FIGHT_WON" : "MISSION_YOU_WIN");
  rewards->ConfigureRewards(*match, stage->difficulty, snapshot);
  guaranteeRewards->object->SetActive(stage->hasSpecialReward);
  if (stage->hasSpecialReward)
    guaranteeRewards->SetGuaranteeItems("EVENT_GUARANTEED",
                                        {LiveEventManager::Instance->FixRewardForHeroTokens(stage->specialReward)});
  QevWindow::Open();
  Every(1, [this, id = event->GetEventDataID()] {
    if (LiveEventRun::IsOver(id)) Close(true);  // the window below says why
  });
}
