#pragma once
#include "data/matches/RandomMatchSnapshot.h"
#include "engine/input/pointer.h"
#include "engine/render/model_view.h"
#include "rules/matches/definitions/BaseMatch.h"

class CampaignMatch;

// A place of the map where there is something to fight. What stands there can be tapped.
class MapMission : public Component, public PointerHandler {
 public:
  static Event<MapMission&> OnTapped;  // not while the map shows what is new

  BaseMatch* mission = nullptr;
  std::string pathId, place;  // the path, and the place's name on it
  DESCRIBED_CLASS(MapMission)

  BaseMatch* GetMission() const { return mission; }
  virtual MatchTypes Kind() const { return MatchTypes::CAMPAIGN; }
  void Tap();
  void OnPointerClick(const PointerEvent&) override;
};

// A mission of the campaign, with a flag that says how far it is won.
class CampaignMapMission : public MapMission {
 public:
  bool isAvailable = false;  // played, or the next one to play
  bool isBoss = false;
  int stars = 0;
  int GlobalMissionIndex = 0;
  DESCRIBED_CLASS(CampaignMapMission)

  CampaignMatch* GetCampaignMatch() const;
  void Refresh();  // the flag
};

// A place for what comes and goes: a challenge, or the stage of an event.
class RandomMapMission : public MapMission {
 public:
  std::shared_ptr<::RandomMatchSnapshot> RandomMatchSnapshot;  // none: the place is free
  int MissionIndex = 0;                                        // among those of its kind
  DESCRIBED_CLASS(RandomMapMission)

  MatchTypes Kind() const override { return ItsFree() ? MatchTypes::CHALLENGE : RandomMatchSnapshot->type; }
  bool ItsFree() const { return !RandomMatchSnapshot; }
  const std::string& GetPathname() const { return pathId; }
  void SetRandomMatchSnapshot(std::shared_ptr<::RandomMatchSnapshot> match, int missionIndex);
  void Reset();
  void Refresh();  // its colour says how hard it is
};
