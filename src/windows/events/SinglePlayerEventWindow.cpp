/*
 * Shows the live event's stages, prizes and next fight, and starts whatever the player may do
 * there. OpenForCurrentEvent picks the window with or without lives, or pays out an event that is
 * over. Everything on screen follows from the run's mode: Show redraws all of it, while a timer
 * updates the countdowns and calls Show again only when the mode changes or new fights are
 * announced or no longer are. Claiming closes all windows, opens the rewards and then lets the map
 * go on.
 */
#include "windows/events/SinglePlayerEventWindow.h"

#include "core/scenes/QevSceneLoader.h"
#include "data/player/Countdown.h"
#include "data/player/CurrentGame.h"
#include "data/player/ProgressRecords.h"
#include "data/tasks/Task.h"
#include "engine/base/figures.h"
#include "engine/ui/display.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "rules/events/LiveEventOnMap.h"
#include "rules/rewards/ResourceReward.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/popups/YesNoWindow.h"
#include "windows/common/prices/QevMultiResourceButton.h"
#include "windows/common/tooltips/QevTooltipButton.h"
#include "windows/events/CombatWindowFrames.h"
#include "windows/events/EventLives.h"
#include "windows/events/EventPicture.h"
#include "windows/events/SeasonCombatWindowFrame.h"
#include "windows/events/StageInfoWindow.h"
#include "windows/map/MissionInfoWindow.h"
#include "windows/rewards/WorldMapRewardsWindow.h"

DESCRIBE(SinglePlayerEventWindow) {
  type.Base<QevWindow>();
  FIELDS(m_chainedModule, eventBackground, timeLeft, stageCard, stageTitle, power, infoCard, infoText, prizes,
         combatButton, infoButton);
}
DESCRIBE(SinglePlayerEventWithLivesWindow) {
  type.Base<SinglePlayerEventWindow>();
  FIELDS(m_livesModule, m_rewards, claimButton);
}

namespace {
using Info = DailyRewardManager::RewardInfo;

// The stage's own, or else what every stage brings besides its fight.
std::vector<Info> PrizesOf(const SerializableChainedMatch::Stage& stage) {
  DailyRewardManager::Recipe all;
  // A special reward replaces the extra resources and isn't added to them.
  if (stage.hasSpecialReward) return DailyRewardManager::GetRewardInfos(stage.specialReward);
  // Resources without a reward kind are left out of the list.
  for (const QevResourcesCollection& resource : stage.extraFixedRewards)
    if (const ResourceReward* kind = ResourceReward::KindOf(resource.type))
      all.TryAddResource({resource.quantity, kind->name});
  return DailyRewardManager::GetRewardInfos(all);
}

// Once the player has seen what he won, the event leaves the map before his eyes, or begins anew.
void GoOnAfter(QevWindow& rewards) {
  MapManager* map = MapManager::Instance;
  if (!map) return;
  // The event's ID is copied now, because by the time the rewards are closed the progress may hold
  // another event's run.
  rewards.OnClose.Add(map, [map, &rewards, event = CurrentGame::Progress().liveEventData->eventId] {
    rewards.OnClose.RemoveAll(map);
    // Put off until after the OnClose handler, so that opened windows aren't counted while this
    // one is still closing.
    map->After(0, [event] {
      const auto& run = CurrentGame::Progress().liveEventData;
      if (!run || run->eventId != event) return;  // another one has taken its place
      // A claimed run is finished. One that is unclaimed after the payout can be joined again, so
      // its window opens, unless the player has opened another in the meantime.
      if (run->isClaimed)
        LiveEventOnMap::Disappear();
      else if (QevWindow::GetOpenedWindows() == 0 && LiveEventRun::GetMode() == LiveEventRun::Mode::PreJoin)
        SinglePlayerEventWindow::OpenForCurrentEvent();
    });
  });
}
}  // namespace

void SinglePlayerEventWindow::OpenForCurrentEvent() {
  const auto event = LiveEventManager::Current();
  if (!event) return;
  // Finished and None are dealt with before the requirements, so a reward still waiting is paid
  // even to a player who no longer meets them.
  if (LiveEventRun::GetMode() == Mode::Finished || LiveEventRun::GetMode() == Mode::None) {
    if (LiveEventRun::HasRewardToBeClaimed()) return CollectReward();
    return ErrorMessageManager::Tell({"LIVE_EVENT_REWARD_ERROR"});
  }
  if (std::string error; !event->MeetPublicPreRequiremenets(error))
    return ErrorMessageManager::Instance().ShowError(error);
  if (event->m_lifeAttempts > 0)
    Of<SinglePlayerEventWithLivesWindow>().Open();
  else
    Of<SinglePlayerEventWindow>().Open();
}

void SinglePlayerEventWindow::OnCreate() {
  QevWindow::OnCreate();
  auto explain = [this](int stage) {
    if (!LiveEventRun::IsOver(shownEvent_)) Of<StageInfoWindow>().Open(stage);  // else this window is about to end
  };
  m_chainedModule->OnStageClicked.Add(this, explain);
  infoButton->OnClickEvent.Add(this, [explain](Object&) { explain(LiveEventRun::NextStage()); });
  LiveEventManager::OnSeasonEventDailyCombatReset.Add(this, [this] {
    // The window lives on while closed and still hears this signal. Show reads the current event,
    // so it may only run while that is the one shown.
    if (IsOpened() && !LiveEventRun::IsOver(shownEvent_)) Show(LiveEventRun::GetMode());
  });
}

void SinglePlayerEventWindow::End() {
  Close(true);
  ErrorMessageManager::Tell({"LIVE_EVENT_ENDED"});
}

void SinglePlayerEventWindow::Open() {
  const auto event = LiveEventManager::Current();
  shownEvent_ = event ? event->GetEventDataID() : "";
  // Has to catch the case without an event too, since everything below dereferences it.
  if (LiveEventRun::IsOver(shownEvent_)) return End();  // while one of its stages was looked at
  QevWindow::Open();
  LiveEventRun::FixHqLevel();
  Get<Panel>()->title = Words::Key(event->m_titleKey);
  eventBackground->Show(*event);
  object->GetInChildren<MissionTitleAndDescriptionTooltupButton>(true)->Initialize(event->m_chainedMatch->chainedType,
                                                                                   event->m_titleKey, event->m_descKey);
  Show(LiveEventRun::GetMode());
  Every(1, [this] { SetTimer(); });
}

// The event may begin, end, or give way to another while the player looks at it.
void SinglePlayerEventWindow::SetTimer() {
  if (LiveEventRun::IsOver(shownEvent_)) return End();
  Mode mode = LiveEventRun::GetMode();
  DateTime next = LiveEventRun::NextFights();
  // A full redraw only when something has changed, for example from Preview to PreJoin as the
  // event begins. On other ticks only the texts below are written.
  if (mode != mode_ || next.IsSet() != comesAgain_) Show(mode);
  const SerializableLiveEvent& event = *LiveEventManager::Current();
  timeLeft->text = mode == Mode::Preview
                       ? Words::Key("EVENT_BEGINS_IN").Get() + " " + Countdown::Until(event.StartDateTime)
                       : Countdown::Until(event.EndDateTime);
  // Overwrites what ShowStage put into infoText. In the window without lives, comesAgain_ keeps
  // the card visible for it.
  if (next.IsSet())
    infoText->text =
        Words::Key(mode == Mode::Completed ? "DAILY_COMBATS_FINISH_KEY" : "DAILY_COMBATS_RESET_KEY").Get() + " " +
        Countdown::Until(next);
}

void SinglePlayerEventWindow::Show(Mode mode) {
  // Both are stored first, as SetTimer compares against them; left stale, they would cause a
  // redraw every second.
  mode_ = mode;
  comesAgain_ = LiveEventRun::NextFights().IsSet();
  const SerializableLiveEvent& event = *LiveEventManager::Current();
  bool isDone = mode == Mode::ClaimReward || mode == Mode::Completed;
  // Stages count from 0, so with five of them a finished run passes 5, one beyond the last, and no
  // stage is marked as the current one.
  int current = isDone ? event.m_chainedMatch->GetStagesCount() : LiveEventRun::NextStage();
  m_chainedModule->Initialize(*event.m_chainedMatch, current, 0, LiveEventRun::Mine()->playerHqLevelWhenJoined);
  ShowFrame(mode);
  ShowStage(mode);
  ShowCombatButton(mode);
}

void SinglePlayerEventWindow::ShowStage(Mode mode) {
  const SerializableLiveEvent& event = *LiveEventManager::Current();
  bool isDone = mode == Mode::ClaimReward || mode == Mode::Completed;
  int next = LiveEventRun::NextStage();
  // Read even when all is done, so NextStage must name an existing stage then as well.
  const SerializableChainedMatch::Stage& stage = *event.GetStage(next);
  stageCard->SetActive(!isDone);
  // When all is done the card is hidden, so no fight is looked up and power keeps its old text.
  auto match = isDone ? nullptr : LiveEventRun::LookAhead(next);
  if (match) power->text = Grouped(match->totalPower);
  stageTitle->text = Words::Key("EVENT_FIGHT_NUMBER", {std::to_string(next + 1)});
  prizes.Show(PrizesOf(stage), [](StagePrize& prize, const Info& info) { prize.Initialize(info, false); });
  bool isNew = mode == Mode::Preview || mode == Mode::PreJoin;
  bool isDescribed = object->GetInChildren<SeasonCombatWindowFrame>();  // in the frame of its fights
  // Shown when there is something to say: the event's introduction, unless the seasonal frame
  // already gives it, the message at the end, the wait for new fights, or stages without a rest
  // between them.
  infoCard->SetActive((isNew && !isDescribed) || isDone || comesAgain_ || event.m_chainedMatch->HasStagesWithoutRest());
  infoText->text = isNew    ? Words::Key(event.m_infoKey)
                   : isDone ? Words::Key("EVENT_COMPLETED_MSG")
                            : Words::Key(stage.isCheckpoint ? "EVENT_REST_AFTER" : "EVENT_NO_REST");
}

// How the fights are presented is up to their kind; where the player has lives, all look the same.
void SinglePlayerEventWindow::ShowFrame(Mode mode) {
  const SerializableLiveEvent& event = *LiveEventManager::Current();
  const ChainedType kind = event.m_chainedMatch->chainedType;
  // These kinds are presented by a single fight, that of stage 0.
  const bool isSingle = kind == ChainedType::SURVIVAL || kind == ChainedType::HORDE;
  if (auto* frame = object->GetInChildren<SeasonCombatWindowFrame>(true)) frame->Initialize(event);
  if (auto* frame = object->GetInChildren<ChainedCombatWindowFrame>(true)) {
    frame->object->SetActive(kind == ChainedType::CHAINED);
    if (kind == ChainedType::CHAINED) frame->Initialize(mode);
  }
  auto* frame = object->GetInChildren<CombatmWindowFrame>(true);
  // A layout without this frame, like the one with lives, keeps its row of stages for every kind
  // of event.
  if (!frame) return;
  if (kind != ChainedType::CHAINED) m_chainedModule->object->SetActive(false);
  auto match = isSingle ? LiveEventRun::LookAhead(0) : nullptr;
  // For kinds other than the single ones match is null, which hides this frame. CHAINED has its
  // own frame above, and a seasonal event is described by SeasonCombatWindowFrame.
  frame->object->SetActive(match != nullptr);
  if (match) frame->Initialize(0, match);
}

void SinglePlayerEventWindow::ShowCombatButton(Mode mode) {
  bool fights = mode == Mode::PreJoin || mode == Mode::InProgress;
  bool isOut = mode == Mode::NeedToContinue || mode == Mode::NeedToContinueAndClaimReward;
  // In the remaining modes there is nothing to fight or pay for, so the button is hidden and keeps
  // its old setup.
  combatButton->object->SetActive(fights || isOut);
  auto& button = *combatButton->Get<QevMultiResourceButton>();
  if (fights)
    button.Initialize(
        LiveEventRun::OfferFight(), "WORLD_MAP_ATTACK", [this] { OnAttack(); }, "BUY_RESOURCES_TO_COMBAT");
  if (isOut)
    button.Initialize(
        LiveEventRun::OfferLives(), "SINGLE_PLAYER_EVENTS_DEATHS_CONTINUE", [this] { OnContinue(); },
        "BUY_RESOURCES_TO_CONTINUE");
}

void SinglePlayerEventWindow::OnAttack() {
  // If the fight doesn't start, the window stays open and nothing is played.
  if (!LiveEventRun::Fight()) return;
  MissionInfoWindow::PlayAttack();
  CloseAll();
}

void SinglePlayerEventWindow::OnContinue() {
  // The mode is asked for anew, because regained lives change it and with it the button.
  if (LiveEventRun::RestoreLives()) Show(LiveEventRun::GetMode());
}

void SinglePlayerEventWithLivesWindow::OnCreate() {
  SinglePlayerEventWindow::OnCreate();
  claimButton->OnClickEvent.Add(this, [this](Object&) { OnClaimReward(); });
}

void SinglePlayerEventWithLivesWindow::ShowRewards() {
  const SerializableLiveEvent& event = *LiveEventManager::Current();
  std::vector<int> paid;
  // Collects the indices of stages with a special reward. If only stages 1 and 4 have one, paid is
  // {1, 4} and the rows are numbered 2 and 5.
  for (int i = 0; i < event.m_chainedMatch->GetStagesCount(); ++i)
    if (event.GetStage(i)->hasSpecialReward) paid.push_back(i);
  m_rewards.Show(paid, [&](StagePrizes& prizes, int stage) {
    prizes.Initialize(stage, event.GetStage(stage)->specialReward, LiveEventRun::IsEarned(stage));
  });
}

// Whoever stops on the way is asked: the event is over for him then.
void SinglePlayerEventWithLivesWindow::OnClaimReward() {
  // No question if the run is through or can be played again, since nothing is lost by claiming
  // then.
  if (mode_ == Mode::ClaimReward || LiveEventManager::Current()->m_canBeReplayed) return CollectReward();
  auto& question = Of<YesNoWindow>();
  question.SetParentWindow(this);
  question.Open(
      [](bool yes) {
        if (yes) CollectReward();
      },
      "SINGLE_PLAYER_EVENT_SURE_TO_CLAIM_TITLE", "SINGLE_PLAYER_EVENT_SURE_TO_CLAIM_MSG", false,
      YesNoWindow::Yes::Ends);
}

void SinglePlayerEventWindow::CollectReward() {
  // Claimed before any window closes: if nothing comes back, the player stays where he was.
  // CloseAll must precede Open, or it would close the rewards as well.
  auto rewards = LiveEventRun::ClaimReward();
  if (!rewards) return;
  CloseAll();
  auto& shown = Of<WorldMapRewardsWindow>();
  shown.Open(rewards);
  GoOnAfter(shown);
}

void SinglePlayerEventWithLivesWindow::Show(Mode mode) {
  // Must run first: it sets mode_ and both cards, and the lines below read stageCard and overrule
  // infoCard.
  SinglePlayerEventWindow::Show(mode);
  const bool isNew = mode == Mode::Preview || mode == Mode::PreJoin;
  infoCard->SetActive(isNew);
  // The parent goes only when neither card is shown, so no empty frame is left. The stage card's
  // own flag is asked, which doesn't depend on a parent hidden earlier.
  infoCard->Parent()->SetActive(isNew || stageCard->IsActiveSelf());
  m_livesModule->object->SetActive(!isNew);
  m_livesModule->Show();
  ShowRewards();
  // With lives lost but prizes won, this button stands beside the one that buys lives, and its
  // label says that taking them ends the run.
  claimButton->object->SetActive(mode == Mode::ClaimReward || mode == Mode::NeedToContinueAndClaimReward);
  claimButton->Get<::Button>()->label = Words::Key(mode == Mode::ClaimReward ? "_CLAIM" : "EVENT_STOP_AND_TAKE");
}
