#include "windows/events/SinglePlayerEventInfoWindow.h"

#include "core/scenes/SceneSignals.h"
#include "data/player/CurrentGame.h"
#include "data/storage/SaveGameManager.h"
#include "engine/ui/display.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "rules/events/LiveEventOnMap.h"
#include "rules/events/LiveEventRun.h"
#include "windows/shop/GameOfferWindow.h"

DESCRIBE(SinglePlayerEventInfoWindow) {
  type.Base<QevWindow>();
  FIELDS(eventBackground, descriptionText, timeTitle, eventLiveDateValue, nextButton);
}
DESCRIBE(LiveEventDoor) {
  type.Base<Component>();
  FIELDS(waits);
}

namespace {
using Mode = LiveEventRun::Mode;
}

bool SinglePlayerEventInfoWindow::CanShowEvents() {
  std::string reason;
  Mode mode = LiveEventRun::GetMode();
  bool isDone = mode == Mode::Completed && LiveEventRun::Mine()->isClaimed;
  return mode != Mode::None && mode != Mode::Finished && !isDone && !CurrentGame::isSpectator &&
         LiveEventManager::Current()->MeetPrivatePreRequiremenets(reason);
}

bool SinglePlayerEventInfoWindow::OpenAutomaticallyIfNeeded() {
  if (!CanShowEvents()) return false;
  LiveEventData& run = *LiveEventRun::Mine();
  bool isKnown = run.joined || !run.isNew;
  if (isKnown || std::exchange(run.isAnnounced, true)) return false;
  if (SaveGameManager* saves = SaveGameManager::Instance) saves->SaveGame(false, true);
  Of<SinglePlayerEventInfoWindow>().Open();
  return true;
}

void SinglePlayerEventInfoWindow::OnCreate() {
  QevWindow::OnCreate();
  nextButton->OnClickEvent.Add(this, [](Object&) {
    LiveEventOnMap::MoveCameraToEventNextTimeWeEnterInMap();
    CloseAll();
    SceneSignals::WantsMap();
  });
  GameOffersButton::OnOpenStore.Add(this, [this] {
    if (IsOpened()) Close(false);
  });
}

void SinglePlayerEventInfoWindow::Open() {
  if (!CanShowEvents()) return;
  QevWindow::Open();
  const SerializableLiveEvent& event = *LiveEventManager::Current();
  Get<Panel>()->title = Words::Key(event.m_titleKey);
  descriptionText->text = Words::Key(event.m_descKey);
  eventBackground->Show(event);
  Every(1, [this] { SetTimer(); });
}

void SinglePlayerEventInfoWindow::SetTimer() {
  if (!CanShowEvents()) return Close(true);
  const SerializableLiveEvent& event = *LiveEventManager::Current();
  Mode mode = LiveEventRun::GetMode();
  DateTime next = mode == Mode::Completed ? LiveEventRun::NextFights() : DateTime();
  timeTitle->text = Words::Key(mode == Mode::Preview ? "EVENT_BEGINS_IN"
                               : next.IsSet()        ? "DAILY_COMBATS_FINISH_KEY"
                                                     : "EVENT_ENDS_IN");
  eventLiveDateValue->text = CurrentGame::TimeUntil(mode == Mode::Preview ? event.StartDateTime
                                                    : next.IsSet()        ? next
                                                                          : event.EndDateTime);
}

void LiveEventDoor::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, [](Object&) { QevWindow::Of<SinglePlayerEventInfoWindow>().Open(); });
  auto refresh = [this] { Refresh(); };
  LiveEventManager::OnLiveEventConfigured.Add(this, [refresh](const LiveEventManager::EventPtr&) { refresh(); });
  LiveEventManager::OnSeasonEventDailyCombatReset.Add(this, refresh);
  SceneSignals::SceneInitialized.Add(this, [refresh](const UserInfo&) { refresh(); });
  QevWindow::OnWindowsClose.Add(this, refresh);
  Refresh();
}

void LiveEventDoor::Refresh() {
  bool isOn = SinglePlayerEventInfoWindow::CanShowEvents();
  object->SetActive(isOn);
  Mode mode = LiveEventRun::GetMode();
  waits->Get<Badge>()->text = isOn && (mode == Mode::PreJoin || mode == Mode::ClaimReward) ? "!" : "";
}
