#include "windows/events/SinglePlayerEventInfoWindow.h"

#include "core/scenes/SceneSignals.h"
#include "data/player/CurrentGame.h"
#include "data/player/PlayersOwn.h"
#include "data/storage/SaveSoon.h"
#include "engine/ui/button.h"
#include "engine/ui/display.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "rules/events/LiveEventOnMap.h"
#include "rules/events/LiveEventRun.h"
#include "windows/events/SinglePlayerEventWindow.h"
#include "windows/shop/GameOfferWindow.h"

DESCRIBE(SinglePlayerEventInfoWindow) {
  type.Base<QevWindow>();
  FIELDS(eventBackground, descriptionText, timeTitle, eventLiveDateValue, nextButton);
}
DESCRIBE(LiveEventDoor) {
  type.Base<Component>();
  FIELDS(waits, locked);
}

namespace {
using Mode = LiveEventRun::Mode;

bool IsAllWon() { return LiveEventRun::GetMode() == Mode::ClaimReward; }

// Fights that change every day wait every day anew.
bool AreFightsNew() {
  Mode mode = LiveEventRun::GetMode();
  return mode == Mode::PreJoin || (mode == Mode::InProgress && LiveEventRun::StagesPassed() == 0 &&
                                   LiveEventManager::Current()->m_chainedMatch->chainedType == ChainedType::SEASON);
}
}  // namespace

bool SinglePlayerEventInfoWindow::CanShowEvents() {
  const auto event = LiveEventManager::Current();
  std::string reason;
  if (!event || !CurrentGame::gameData || CurrentGame::isSpectator || !event->CanBePreviewed() ||
      event->HasFinished() || !event->MeetPrivatePreRequiremenets(reason))
    return false;
  const LiveEventData* run = LiveEventRun::Mine();
  bool isDone = run && LiveEventRun::GetMode() == Mode::Completed && run->isClaimed;
  return run ? !isDone : event->ThereIsACanival();  // which may come alone
}

bool SinglePlayerEventInfoWindow::OpenAutomaticallyIfNeeded() {
  static PlayersOwn<std::string> toldCarnival;  // without fights the saved game has no record of it
  static PlayersOwn<std::string> toldPrize;     // whoever comes home without it is told once
  if (!CanShowEvents()) return false;
  std::string id = LiveEventManager::Current()->GetEventDataID();
  if (IsAllWon()) {
    if (toldPrize == id) return false;
    toldPrize = id;
  } else if (LiveEventData* run = LiveEventRun::Mine()) {
    bool isKnown = run->joined || !run->isNew;
    if (isKnown || std::exchange(run->isAnnounced, true)) return false;
    SaveSoon();
  } else {
    if (toldCarnival == id) return false;
    toldCarnival = id;
  }
  Of<SinglePlayerEventInfoWindow>().Open();
  return true;
}

void SinglePlayerEventInfoWindow::OnCreate() {
  QevWindow::OnCreate();
  nextButton->OnClickEvent.Add(this, [](Object&) {
    if (IsAllWon()) return SinglePlayerEventWindow::CollectReward();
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
  shownEvent_ = event.GetEventDataID();
  Get<Panel>()->title = Words::Key(event.m_titleKey);
  descriptionText->text = Words::Key(IsAllWon() ? "EVENT_ALL_WON" : event.m_descKey);
  eventBackground->Show(event);
  nextButton->object->SetActive(LiveEventRun::Mine() != nullptr);
  nextButton->Get<Button>()->label = Words::Key(IsAllWon() ? "DAILY_COLLECT" : "EVENT_TO_THE_MAP");
  nextButton->Get<Button>()->icon = IsAllWon() ? "gift" : "map";
  Every(1, [this] { SetTimer(); });
}

// The next event is announced by itself.
void SinglePlayerEventInfoWindow::SetTimer() {
  if (!CanShowEvents() || LiveEventManager::Current()->GetEventDataID() != shownEvent_) return Close(true);
  const SerializableLiveEvent& event = *LiveEventManager::Current();
  DateTime next = LiveEventRun::GetMode() == Mode::Completed ? LiveEventRun::NextFights() : DateTime();
  timeTitle->text = Words::Key(!event.HasStarted() ? "EVENT_BEGINS_IN"
                               : next.IsSet()      ? "DAILY_COMBATS_FINISH_KEY"
                                                   : "EVENT_ENDS_IN");
  eventLiveDateValue->text = CurrentGame::TimeUntil(next.IsSet() ? next : event.GetNextTurn());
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

void LiveEventDoor::OnEnable() {
  Every(1, [this] { Refresh(); });
}

void LiveEventDoor::Refresh() {
  bool isOn = SinglePlayerEventInfoWindow::CanShowEvents();
  object->SetActive(isOn);
  if (!isOn) return;
  const SerializableLiveEvent& event = *LiveEventManager::Current();
  waits->Get<Badge>()->text = AreFightsNew() || IsAllWon() ? "!" : "";
  Get<Tile>()->label = CurrentGame::TimeUntil(event.GetNextTurn());
  locked->SetActive(!event.HasStarted());
  ShowOwnLook(event.m_cityPrefabButtonPath);
}

// The event may bring a layout that lies over the tile, which is pressed all the same.
void LiveEventDoor::ShowOwnLook(const std::string& path) {
  if (std::exchange(ownLookPath_, path) == path) return;
  if (ownLook_) ownLook_->Destroy();
  ownLook_ = nullptr;
  Object* layout = path.empty() ? nullptr : Assets::Template(path);
  if (!layout) return;
  ownLook_ = World::Get().Instantiate(*layout, object);
  if (Rect* all = ownLook_->Get<Rect>()) all->touch = Touch::None;
}
