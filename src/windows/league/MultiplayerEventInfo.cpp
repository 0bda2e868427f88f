/*
 * Shows an event between players and sets the buttons below it, which the events share, to what
 * can be done in it now. Initialize takes the event and the foot; from then on OnFrame works out
 * the standing about once a second and goes back to ShowStanding only when the phase has changed.
 * ShowStanding first lets the foot hide what doesn't apply and then hangs a handler on the button
 * that is left, and this order must stay. An event for a while adds its poster, record and
 * countdown, and leaves the buttons to the common part.
 */
#include "windows/league/MultiplayerEventInfo.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/Countdown.h"
#include "data/player/CurrentGame.h"
#include "data/player/MultiplayerRecords.h"
#include "data/player/RosterRecords.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/figures.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "rules/league/Defence.h"
#include "windows/common/displays/OnlinePicture.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/popups/TextWindows.h"
#include "windows/common/prices/Checkout.h"
#include "windows/league/MultiplayerEventDetailWindow.h"
#include "windows/league/MultiplayerEventsWindow.h"

DESCRIBE(EventFoot) {
  type.Base<Component>();
  FIELDS(resultsButton, placeDefenceButton, passwordProtectedButton, claimButton, rankingButton, enterCombatButton,
         rewardForChangeTeamLabel, wounded, error);
}
DESCRIBE(MultiplayerEventInfo) {
  type.Base<Component>();
  FIELDS(infoButton);
}
DESCRIBE(SpecialEventInfo) {
  type.Base<MultiplayerEventInfo>();
  FIELDS(eventPoster, posterButton, bar, progressValue, eventNameLabel, eventDescription, timeLabel, timeLeftLabel,
         winsValue, lossesValue, scoreValue, timeLeft);
}

// One that stays is not switched off in between: it would forget that it has just been pressed.
void EventFoot::ShowOnly(const VeltrinButton* way, bool canFight) {
  // Handlers are cleared on all three, the one that stays included. A caller therefore adds its
  // own after this call, and drawing the same phase twice doesn't make one press act twice. With
  // no way given all three are hidden.
  for (VeltrinButton* button : {placeDefenceButton.Get(), passwordProtectedButton.Get(), claimButton.Get()}) {
    button->OnClickEvent.Clear();
    button->object->SetActive(button == way);
  }
  enterCombatButton->object->SetActive(canFight);
  // Usable again at each call, because the league's ShowStanding may have switched it off; that
  // one decides anew after this has run.
  enterCombatButton->Get<VeltrinButton>()->SetInteractable(true);
  error->object->SetActive(false);
  resultsButton->object->SetActive(true);
}

// An empty key hides the line, so a standing without a reason leaves no blank message.
void EventFoot::Explain(const std::string& key) {
  error->object->SetActive(!key.empty());
  error->text = Words::Key(key);
}

void EventFoot::ShowWounded() {
  int hurt = FighterLevels::GetNumberOfHurtGladiators(FighterLevels::FIT);
  // Hurt gladiators alone are not enough: while there are still enough fit ones for a whole
  // defence the chip stays hidden.
  wounded->object->SetActive(hurt > 0 && FighterLevels::GetNumberOfFitGladiators() < int(Defence::WHOLE));
  wounded->text = VeltrinLocalization::Get("MISSION_WOUNDED", {std::to_string(hurt)});
}

void MultiplayerEventInfo::OnCreate() { infoButton->OnClickEvent.Add(this, &MultiplayerEventInfo::OpenDetails); }

void MultiplayerEventInfo::OpenDetails(Object&) {
  if (multiplayerEvent) QevWindow::Of<MultiplayerEventDetailWindow>().Open(*multiplayerEvent);
}

void MultiplayerEventInfo::Initialize(MultiplayerEvent& event, EventFoot& foot) {
  multiplayerEvent = event;
  foot_ = foot;
  // No wait, so the next frame already calls ShowTime, which isn't called from here.
  wait_ = 0;
  ShowStanding(EventStanding::Of(event, CurrentGame::ServerTime()));
}

// What the time alone changes is seen without another visit.
void MultiplayerEventInfo::OnFrame() {
  if (!multiplayerEvent || !foot_ || (wait_ -= Step()) > 0) return;
  wait_ = 1;
  EventStanding standing = EventStanding::Of(*multiplayerEvent, CurrentGame::ServerTime());
  // The new phase is kept in the same step as it is compared. Initialize doesn't set shown_, so
  // the first frame may draw the same standing once more, which ShowOnly allows for by clearing
  // the handlers.
  if (std::exchange(shown_, standing.phase) != standing.phase) ShowStanding(standing);
  ShowTime(standing);
}

void MultiplayerEventInfo::ShowStanding(const EventStanding& standing) {
  using Phase = EventStanding::Phase;
  EventFoot& foot = *foot_;
  switch (standing.phase) {
    case Phase::ConfigureDefense:
      foot.ShowOnly(foot.placeDefenceButton);
      foot.rewardForChangeTeamLabel->text = Signed(Defence::rewardForTheFirstOne);
      foot.placeDefenceButton->OnClickEvent.Add(
          this, [this](Object&) { MultiplayerEventsWindow::ConfigureCombat(*multiplayerEvent); });
      break;
    case Phase::ReadyToFight:
      foot.ShowOnly(nullptr, true);
      ShowFight();
      break;
    case Phase::PasswordProtected:
      foot.ShowOnly(foot.passwordProtectedButton);
      foot.passwordProtectedButton->OnClickEvent.Add(this, [this](Object&) { AskForPassword(); });
      break;
    // In the other phases there is no way on, and the foot only tells the reason.
    default:
      foot.ShowOnly();
      foot.Explain(standing.reason);
  }
}

// The event's price is taken when the fight begins; the button only asks whether the player has it.
void MultiplayerEventInfo::ShowFight() {
  QevMultiResourceButton& button = *foot_->enterCombatButton;
  // The price is that of the difficulty at this moment, and the handler keeps a copy. A new choice
  // of difficulty has to come through ShowStanding again, or the old price would still be asked.
  Offer entry{.cost = multiplayerEvent->GetCosts(GetDifficulty())};
  foot_->ShowWounded();
  button.Initialize(
      entry.cost, 0,
      [this, entry](bool) {
        // Checkout gets the fight as a step of its own, so the event is tested when that step runs
        // and not when the button is pressed.
        auto fight = [this] {
          if (multiplayerEvent)
            MultiplayerEventsWindow::EnterCombat({multiplayerEvent->GetName(), GetDifficulty(), "", "", true});
        };
        // Nobody buys gold for a fight that can't be.
        if (Refusal refusal = MultiplayerEventsWindow::WhyNoCombat()) return ErrorMessageManager::Tell(refusal);
        Checkout::Press(entry, fight, "BUY_RESOURCES_TO_COMBAT");
      },
      "FIND_COMBAT");
}

void MultiplayerEventInfo::AskForPassword() {
  auto& window = QevWindow::Of<WriteTextWindow>();
  window.OpenForPassword();
  // Taken off before it is put on: only an entered text removes it, so asking twice without an
  // answer could otherwise handle one password twice.
  window.OnWriteNameEnd.Remove(this, &MultiplayerEventInfo::PasswordEntered);
  window.OnWriteNameEnd.Add(this, &MultiplayerEventInfo::PasswordEntered);
}

void MultiplayerEventInfo::PasswordEntered(const std::string& password) {
  // Comes off first, whatever the password is, so that a text written in this window for something
  // else isn't taken for one. Only AskForPassword puts it back.
  QevWindow::Of<WriteTextWindow>().OnWriteNameEnd.Remove(this, &MultiplayerEventInfo::PasswordEntered);
  if (!multiplayerEvent) return;
  if (!multiplayerEvent->IsPasswordValid(password)) return ErrorMessageManager::Tell({INVALID_PASSWORD_ERROR_KEY});
  // Kept in the player's record before the standing is worked out anew below.
  CurrentGame::Multiplayer().FindOrMakeMultiplayerEvent(multiplayerEvent->GetName())->SavePassword(password);
  SaveAndUploadSoon();
  ShowStanding(EventStanding::Of(*multiplayerEvent, CurrentGame::ServerTime()));
}

void SpecialEventInfo::OnCreate() {
  MultiplayerEventInfo::OnCreate();
  posterButton->OnClickEvent.Add(this, [this](Object& poster) { OpenDetails(poster); });
}

void SpecialEventInfo::Initialize(MultiplayerEvent& event, EventFoot& foot) {
  OnlinePicture::Show(*eventPoster, event.posterOnlineUrl, event.posterName);
  eventNameLabel->text = Words::Key(event.eventNameKey);
  eventDescription->text = Words::Key(event.eventDescriptionKey);
  // There may be no record of this event; the counts are then shown as 0.
  auto record = CurrentGame::Multiplayer().SearchMultiplayerEvent(event.GetName());
  winsValue->text = Grouped(record ? record->GetWinCount() : 0);
  lossesValue->text = Grouped(record ? record->GetLostCount() : 0);
  scoreValue->text = Grouped(record ? record->GetScore1(true) : 0);
  int played = record ? record->GetTotalCombats() : 0;
  bar.Resize(event.combatsLimit);
  for (int i = 0; i < bar.Count(); ++i) {
    // With 5 fights allowed and 3 fought the marks are 1, 1, 1, 0, 0. More fights than allowed
    // just fill them all.
    bar[i].value = i < played ? 1 : 0;
    bar[i].Jump();
  }
  progressValue->text = Words::Key("EVENT_FIGHTS_OF", {std::to_string(played), std::to_string(event.combatsLimit)});
  MultiplayerEventInfo::Initialize(event, foot);
}

void SpecialEventInfo::ShowTime(const EventStanding& standing) {
  timeLeft->SetActive(standing.until.IsSet());
  // Only a preview counts down to the beginning; in any other phase the date is taken as the end.
  timeLabel->text = Words::Key(standing.phase == EventStanding::Phase::Preview ? "EVENT_BEGINS_IN" : "LEAGUE_ENDS_IN");
  timeLeftLabel->text = Countdown::Until(standing.until);
}
