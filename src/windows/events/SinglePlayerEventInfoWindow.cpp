/*
 * Announces the live event in the city and leads to it on the map. The door refreshes every second
 * and on event, scene and window signals, and a press on it opens the window. Both ask
 * CanShowEvents before they touch the current event, which may be missing. The window remembers
 * the ID of the event it was opened for and closes once that one is gone or replaced.
 */
#include "windows/events/SinglePlayerEventInfoWindow.h"

#include "core/scenes/SceneSignals.h"
#include "data/player/Countdown.h"
#include "data/player/CurrentGame.h"
#include "data/player/PlayersOwn.h"
#include "engine/ui/button.h"
#include "engine/ui/display.h"
#include "engine/ui/motion.h"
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
  FIELDS(waits, locked, shineBg, caption, timeLeft);
}

namespace {
using Mode = LiveEventRun::Mode;

// Fights that change every day wait every day anew.
bool AreFightsNew() {
  // True before joining, and in a seasonal event also while none of its stages is passed, so the
  // badge returns when the count of passed stages is back at 0.
  Mode mode = LiveEventRun::GetMode();
  return mode == Mode::PreJoin || (mode == Mode::InProgress && LiveEventRun::StagesPassed() == 0 &&
                                   LiveEventManager::Current()->m_chainedMatch->chainedType == ChainedType::SEASON);
}

// Announced or on.
Words CaptionOf(const SerializableLiveEvent& event) {
  return Words::Key(event.HasStarted() ? "EVENT_ENDS_IN" : "EVENT_BEGINS_IN");
}
}  // namespace

bool SinglePlayerEventInfoWindow::CanShowEvents() {
  const auto event = LiveEventManager::Current();
  std::string reason;
  // The null checks come first, since the rest reads the event. The text put into reason is
  // dropped here: a player who fails these requirements isn't told of the event at all.
  return event && CurrentGame::gameData && !CurrentGame::isSpectator && event->CanBePreviewed() &&
         !event->HasFinished() && event->MeetPrivatePreRequiremenets(reason);
}

bool SinglePlayerEventInfoWindow::OpenAutomaticallyIfNeeded() {
  static PlayersOwn<std::string> told;
  // CanShowEvents has to come first, because the comparison dereferences the current event.
  // Another event has another ID and so opens the window again.
  if (!CanShowEvents() || told == LiveEventManager::Current()->GetEventDataID()) return false;
  told = LiveEventManager::Current()->GetEventDataID();
  Of<SinglePlayerEventInfoWindow>().Open();
  return true;
}

void SinglePlayerEventInfoWindow::OnCreate() {
  QevWindow::OnCreate();
  nextButton->OnClickEvent.Add(this, [](Object&) {
    // Only leaves a request for the next time the map is entered, so it is made before the map is
    // asked for.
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
  descriptionText->text = Words::Key(event.m_descKey);
  eventBackground->Show(event);
  Motion::Fade(*eventBackground->Get<Rect>(), 0, 0.25f).From();
  nextButton->object->SetActive(LiveEventRun::Mine() != nullptr);
  Every(1, [this] { SetTimer(); });
}

// The next event is announced by itself.
void SinglePlayerEventInfoWindow::SetTimer() {
  // Checked on each tick before anything is read, as the event can end or be replaced while the
  // window is open.
  if (!CanShowEvents() || LiveEventManager::Current()->GetEventDataID() != shownEvent_) return Close(true);
  const SerializableLiveEvent& event = *LiveEventManager::Current();
  timeTitle->text = CaptionOf(event);
  eventLiveDateValue->text = Countdown::Until(event.GetNextTurn());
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
  // The signals from OnCreate don't cover the passing of time. This tick moves the countdown and
  // swaps the locked look for the shining one when the event starts.
  Every(1, [this] { Refresh(); });
}

void LiveEventDoor::Refresh() {
  const LiveEventData* run = LiveEventRun::Mine();
  // A claimed run removes the door only if the event can't be replayed; otherwise the door stays
  // for the next round.
  bool isDone = run && run->isClaimed && !LiveEventManager::Current()->m_canBeReplayed;
  bool isOn = SinglePlayerEventInfoWindow::CanShowEvents() && !isDone;
  object->SetActive(isOn);
  if (!isOn) return;
  const SerializableLiveEvent& event = *LiveEventManager::Current();
  waits->Get<Badge>()->text = AreFightsNew() || LiveEventRun::GetMode() == Mode::ClaimReward ? "!" : "";
  caption->text = CaptionOf(event);
  timeLeft->text = CurrentGame::TimeUntil(event.GetNextTurn());
  locked->SetActive(!event.HasStarted());
  shineBg->SetActive(event.HasStarted());
  ShowOwnLook(event.m_cityPrefabButtonPath);
}

// The event may bring a layout that lies over the tile, which is pressed all the same.
void LiveEventDoor::ShowOwnLook(const std::string& path) {
  // Runs every second, so an unchanged path must end here, or the layout would be destroyed and
  // built anew each time. exchange stores the new path and returns the old one to compare with.
  if (std::exchange(ownLookPath_, path) == path) return;
  if (ownLook_) ownLook_->Destroy();
  // Cleared before the new path is tried: if that is empty or has no template, the plain tile
  // remains.
  ownLook_ = nullptr;
  Object* layout = path.empty() ? nullptr : Assets::Template(path);
  if (!layout) return;
  ownLook_ = World::Get().Instantiate(*layout, object);
  if (Rect* all = ownLook_->Get<Rect>()) all->touch = Touch::None;
}
