#pragma once
#include "rules/events/single_player/SerializableSeasonEvent.h"
#include "rules/events/single_player/SinglePlayerEventConfigurator.h"

// Makes a single-player event of what a themed one has for the day: the same all day, however often it is asked.
class SeasonEventConfigurator : public DataAsset {
 public:
  SerializableSeasonEvent seasonEventTemplate;          // written in the asset
  std::string tutorialToBeCompletedBeforeSeasonEvents;  // the class of its stage; none: for everybody
  int fromHeadquartersLevel = 0;
  std::shared_ptr<SerializableSinglePlayerEvent> generatedSinglePlayerEvent;  // the last one
  DESCRIBED_CLASS(SeasonEventConfigurator)

  // Nothing is made before the event is announced, which is no fault.
  bool ConfigureEvent(SerializableSeasonEvent& season);
  static int GetSeed(const SerializableSeasonEvent& season);

 private:
  std::shared_ptr<SerializableSinglePlayerEvent> GenerateSinglePlayerEvent(const SerializableSeasonEvent& season) const;
};
