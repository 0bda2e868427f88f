/*
 * Describes the data kept for this device, picks its first language and keeps track of gladiator
 * thumbnails. Each thumbnail entry pairs a slot with a text for the looks that were drawn there.
 * Storing a slot records the current looks, and a later comparison with fresh looks tells whether
 * the picture must be drawn again.
 */
#include "data/player/UserLocalData.h"

#include "data/enums/Languages.h"
#include "data/gladiators/FighterData.h"
#include "data/player/CurrentGame.h"
#include "engine/base/letters.h"
#include "services/Device.h"
#include "services/Services.h"

DESCRIBE(BanInfo) { FIELDS(banned, banType, banReason, banMinutes, banStart, remainingTime); }

DESCRIBE(UpdateInfo) { FIELDS(playFabMinVersion, fsmActualVersion, remoteForcedUpdate, playForbidden); }

DESCRIBE(FighterThumbnailCacheData) { FIELDS(fighterId, fighterHash, slotIndex); }

DESCRIBE(UserLocalData) {
  FIELDS(idSample, music, fx, language, isDBUserCreated, user, androidNotificationsId, hdTextures, hdr,
         antialiasingCity, antialiasingCombat, beautify, hqShaders, multipleGladiatorsCity, shadowQuality,
         resolutionMultiplier, hasChangedGraphicOptions, localNotifications, ignoreCloudData, developerOnlineUserName,
         autoLoginFacebook, forceMultiplayerTutorial, hasBeenAskedAboutNotifications, updateInfo, banInfo, facebookLike,
         lastTimeFacebookWindowWasShowed, timesFacebookLikeHasBeenShowed, rateThisApp, lastTimeRateWindowWasShowed,
         timesRateWindowHasBeenShowed, currentUpdateNewsWindowId, fighterThumbnailsCache,
         lastTimeAccountReminderWasShown, timesAccountReminderWasShown);
  type.NoneWhenEmpty({"idSample", "developerOnlineUserName"});
}

namespace {
// Codes are compared in upper case, while the result is the language's name in lower case. Without
// Services, or with a code that LANGUAGES lacks, it is "english".
std::string SystemLanguage() {
  std::string code = Services::Exist() ? ToUpperCase(Services::Get().device.GetFacts().language) : "";
  for (const GameLanguage& language : LANGUAGES)
    if (language.code == code) return ToLowerCase(language.name);
  return "english";
}
}  // namespace

// The prompt dates start at the present, so time counted from them begins when this object is made
// and not at the default date.
UserLocalData::UserLocalData()
    : language(SystemLanguage()),
      lastTimeFacebookWindowWasShowed(DeviceClock::UtcNow()),
      lastTimeRateWindowWasShowed(DeviceClock::UtcNow()),
      lastTimeAccountReminderWasShown(DeviceClock::UtcNow()) {}

namespace {
// Each version may draw the same gladiator better.
std::string LooksOf(const FighterData& fighter) {
  // With the version in the text, a new gameVersion outdates each stored thumbnail even if the
  // gladiator is unchanged.
  return CurrentGame::gameVersion + " " + fighter.GetCacheThumbnailHash();
}
}  // namespace

FighterThumbnailCacheData& UserLocalData::GetThumbnailsCache(const FighterData& fighter) {
  return fighterThumbnailsCache[fighter.id];
}

// Builds a new map from the entries worth keeping; a gladiator without an entry gets none. The
// pointers are dereferenced unchecked, so none may be null.
void UserLocalData::ForgetThumbnailsExceptOf(const std::vector<std::shared_ptr<FighterData>>& fighters) {
  OrderedMap<std::string, FighterThumbnailCacheData> kept;
  for (auto& fighter : fighters)
    if (auto known = fighterThumbnailsCache.find(fighter->id); known != fighterThumbnailsCache.end())
      kept[fighter->id] = known->second;
  fighterThumbnailsCache = std::move(kept);
}

void UserLocalData::OutdateFighterThumbnail(const FighterData& fighter) {
  // Real looks contain a space after the version, so this word can never equal them. The slot
  // stays assigned and can be drawn over.
  GetThumbnailsCache(fighter).fighterHash = "OUTDATED";
}

bool UserLocalData::IsCachedThumbnailOutdated(const FighterData& fighter) const {
  // Uses find and not GetThumbnailsCache, so that asking adds no entry; an unknown gladiator
  // counts as outdated.
  auto cache = fighterThumbnailsCache.find(fighter.id);
  return cache == fighterThumbnailsCache.end() || cache->second.fighterHash != LooksOf(fighter);
}

void UserLocalData::SetNewThumbnailCacheSlotIndex(int index, const FighterData& fighter) {
  // A negative index means no slot, so neither the slot nor the looks change.
  if (index < 0) return;
  FighterThumbnailCacheData& cache = GetThumbnailsCache(fighter);
  cache.slotIndex = index;
  cache.fighterHash = LooksOf(fighter);
}
