#pragma once
#include "rules/events/SerializableLiveEvent.h"
#include "rules/events/single_player/AnnouncedEvent.h"

// An event of this game alone: a chain of fights between two dates.
struct SerializableSinglePlayerEvent : AnnouncedEvent {
  using PreRequiremenets = SerializableLiveEvent::PreRequiremenets;
  std::string cityButtonPrefabPath, worldMapPrefabPath;
  std::vector<FighterClassRestrictionsSV> fighterClassRestrictions;  // of stages without their own
  std::string eventSkinColorOverride;                                // of enemies without their own
  SerializableChainedMatch chainedMatches;
  std::vector<BonusType> specialBonuses;
  std::vector<PreRequiremenets> publicPreRequeriemtns, privatePreRequeriemtns;  // to see it, to take part
  DESCRIBED(SerializableSinglePlayerEvent)

  const SerializableChainedMatch::Stage* GetStage(int stageIndex) const { return chainedMatches.GetStage(stageIndex); }
  const BaseMatch* GetStageBaseMatch(int stageIndex) const;  // once it is configured
  std::shared_ptr<MatchSnapshot> GenerateStageMatchSnapshot(int stageIndex,
                                                            const GenerationDataForSnapshots* generationData) const;
  bool MeetPublicPreRequiremenets(std::string& error) const {
    return SerializableLiveEvent::MeetConditions(publicPreRequeriemtns, error);
  }
  bool MeetPrivatePreRequiremenets(std::string& error) const {
    return SerializableLiveEvent::MeetConditions(privatePreRequeriemtns, error);
  }
};
