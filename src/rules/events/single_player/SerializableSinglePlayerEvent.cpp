/*
 * Gives access to the fights of an event's stages, which exist only once its chain has been
 * configured.
 */
#include "rules/events/single_player/SerializableSinglePlayerEvent.h"

#include "engine/base/log.h"

DESCRIBE(SerializableSinglePlayerEvent) {
  FIELDS(id, developerNotes, previewDateString, startDateString, endDateString, previewDate, expiredDate, titleKey,
         descriptionKey, fixedSeed, imgUrl, cityButtonPrefabPath, worldMapPrefabPath, fighterClassRestrictions,
         eventSkinColorOverride, chainedMatches, specialBonuses, publicPreRequeriemtns, privatePreRequeriemtns);
}

const BaseMatch* SerializableSinglePlayerEvent::GetStageBaseMatch(int stageIndex) const {
  // Asking too early is logged as an error and gives null, so a caller has to be ready for null.
  if (chainedMatches.IsConfigured) return chainedMatches.GetConfiguredMatch(stageIndex);
  Log::Error("[ERROR] Can't get the BaseMatch of an stage: {0} if the chainedMatch isn't configured yet.", stageIndex);
  return nullptr;
}

std::shared_ptr<MatchSnapshot> SerializableSinglePlayerEvent::GenerateStageMatchSnapshot(
    int stageIndex, const GenerationDataForSnapshots* generationData) const {
  // The same condition as above, but here an unconfigured chain gives null without a word in the
  // log.
  return chainedMatches.IsConfigured ? chainedMatches.GenerateMatchSnapshot(stageIndex, generationData) : nullptr;
}
