/*
 * Prepares a single-player event by parsing its dates and passing its chain to the configurator
 * that fixed live matches use.
 */
#include "rules/events/single_player/SinglePlayerEventConfigurator.h"

#include "rules/events/LiveMatchesFixedConfigurator.h"

DESCRIBE(SinglePlayerEventConfigurator) {
  type.Base<DataAsset>();
  FIELDS(serializableEventTemplate);
}

bool SinglePlayerEventConfigurator::ConfigureEvent(SerializableSinglePlayerEvent& event, int hqLevel) {
  // The result doesn't count: a date that can't be read is logged, and the stages alone decide
  // what is returned.
  event.ConfigureDates();
  LiveMatchesFixedConfigurator::Source source{event.id, event.titleKey, 1, event.eventSkinColorOverride,
                                              event.fighterClassRestrictions};
  return LiveMatchesFixedConfigurator::Get().ConfigureEvent(event.chainedMatches, source, hqLevel);
}
