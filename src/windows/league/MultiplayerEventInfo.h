#pragma once
#include "engine/ui/button.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/rows.h"
#include "engine/ui/text.h"
#include "rules/league/EventStanding.h"
#include "rules/matches/definitions/MultiplayerEvent.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/prices/QevMultiResourceButton.h"

// The buttons below the events, which all of them share.
class EventFoot : public Component {
 public:
  Ref<VeltrinButton> resultsButton, placeDefenceButton, passwordProtectedButton, claimButton, rankingButton;
  Ref<QevMultiResourceButton> enterCombatButton;
  Ref<Chip> rewardForChangeTeamLabel, wounded;
  Ref<Text> error;
  DESCRIBED_CLASS(EventFoot)
  // Of the ways on that an event decides about.
  void ShowOnly(const VeltrinButton* way = nullptr, bool canFight = false);
  void Explain(const std::string& key);  // why no fight can begin
  void ShowWounded();
};

// One event between players: what it is, how long it lasts, and what can be done in it now.
class MultiplayerEventInfo : public Component {
 public:
  static constexpr const char* INVALID_PASSWORD_ERROR_KEY = "INVALID_PASSWORD_ERROR";
  DESCRIBED_CLASS(MultiplayerEventInfo)

  // Again for another event, or when something has changed.
  virtual void Initialize(MultiplayerEvent& event, EventFoot& foot);
  virtual void OnClose() {}  // its window closes
  virtual MatchDifficulties GetDifficulty() const { return MatchDifficulties::NONE; }

 protected:
  void OnFrame() override;
  virtual void ShowStanding(const EventStanding& standing);
  virtual void ShowTime(const EventStanding&) {}  // each second
  void OnCreate() override;
  void OpenDetails(Object&);
  EventFoot& Foot() const { return *foot_; }
  Ref<MultiplayerEvent> multiplayerEvent;
  Ref<VeltrinButton> infoButton;

 private:
  void ShowFight();
  void AskForPassword();
  void PasswordEntered(const std::string& password);
  Ref<EventFoot> foot_;
  EventStanding::Phase shown_ = EventStanding::Phase::Hidden;
  float wait_ = 0;
};

// An event for a while: what it is about, and what the player has done in it.
class SpecialEventInfo : public MultiplayerEventInfo {
 public:
  DESCRIBED_CLASS(SpecialEventInfo)
  void Initialize(MultiplayerEvent& event, EventFoot& foot) override;

 protected:
  void OnCreate() override;
  void ShowTime(const EventStanding& standing) override;

 private:
  Ref<Image> eventPoster;
  Ref<VeltrinButton> posterButton;
  RowList<Bar> bar;  // a mark for each fight that is allowed
  Ref<Text> progressValue, eventNameLabel, eventDescription, timeLabel, timeLeftLabel, winsValue, lossesValue,
      scoreValue;
  Ref<Object> timeLeft;
};
