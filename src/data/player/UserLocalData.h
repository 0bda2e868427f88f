/*
 * Holds what is kept per device: settings, prompt history, ban and update state, the profile and
 * an index of gladiator thumbnails. The profile is shared through a pointer that can be swapped as
 * a whole. Thumbnail entries are found by gladiator id and come into being on first access through
 * the non-const methods, with no slot until one is set.
 */
#pragma once
#include "data/player/UserInfo.h"

struct FighterData;

// The enumerators are part of the described BanInfo below, so changing their names or order may
// affect data already stored.
ENUM(BanType, int32_t, NONE, BAN_TYPE_TEMPORAL, BAN_TYPE_UNDEFINED)
ENUM(BanReason, int32_t, BAN_REASON_NONE, BAN_REASON_MISBEHAVIOUR, BAN_REASON_INAPROPRIATE_LANGUAGE, BAN_REASON_HACK,
     BAN_REASON_UNDEFINED)

struct BanInfo {
  bool banned = false;
  BanType banType = BanType::NONE;
  BanReason banReason = BanReason::BAN_REASON_NONE;
  int banMinutes = 0;
  DateTime banStart;
  TimeSpan remainingTime;
  DESCRIBED(BanInfo)
};

// Whether this version may still play.
struct UpdateInfo {
  std::string playFabMinVersion;
  std::string fsmActualVersion;
  bool remoteForcedUpdate = false;
  bool playForbidden = false;
  DESCRIBED(UpdateInfo)
};

// Which picture of the thumbnail cache shows a gladiator.
struct FighterThumbnailCacheData {
  std::string fighterId;
  std::string fighterHash;  // the gladiator's looks when it was drawn, or "OUTDATED"
  // Below 0 while no slot is assigned; 0 is a valid slot.
  int slotIndex = -1;
  DESCRIBED(FighterThumbnailCacheData)
};

// What belongs to this device: the player's settings, prompts that were shown, and the profile.
struct UserLocalData {
  std::string idSample;
  bool music = true;
  bool fx = true;
  // The language's name in lower case, such as "english", and not its code.
  std::string language;
  bool isDBUserCreated = false;
  // Starts as an empty profile, so it can be used before SetUserInfo is called.
  std::shared_ptr<UserInfo> user = std::make_shared<UserInfo>();
  std::vector<int> androidNotificationsId;
  bool hdTextures = true;
  bool hdr = false;
  bool antialiasingCity = false;
  bool antialiasingCombat = false;
  bool beautify = false;
  bool hqShaders = false;
  bool multipleGladiatorsCity = false;
  int shadowQuality = 0;
  int resolutionMultiplier = 0;
  bool hasChangedGraphicOptions = false;
  bool localNotifications = false;
  bool ignoreCloudData = false;
  std::string developerOnlineUserName;
  bool autoLoginFacebook = false;
  bool forceMultiplayerTutorial = false;
  bool hasBeenAskedAboutNotifications = false;
  UpdateInfo updateInfo;
  // Unset is a state of its own, apart from a BanInfo whose banned is false, so check it before
  // reading.
  std::optional<BanInfo> banInfo;
  bool facebookLike = false;
  // Set to the time of construction, like the two other prompt dates, and not left at the default.
  DateTime lastTimeFacebookWindowWasShowed;
  int timesFacebookLikeHasBeenShowed = 0;
  bool rateThisApp = false;
  DateTime lastTimeRateWindowWasShowed;
  int timesRateWindowHasBeenShowed = 0;
  DateTime lastTimeAccountReminderWasShown;
  int timesAccountReminderWasShown = 0;
  std::string currentUpdateNewsWindowId;
  OrderedMap<std::string, FighterThumbnailCacheData> fighterThumbnailsCache;  // by gladiator

  UserLocalData();  // speaks the system's language
  // Swaps the pointer only: whoever still holds the earlier profile keeps that object and sees no
  // changes made to the new one. A null pointer would be stored as it is.
  void SetUserInfo(std::shared_ptr<UserInfo> info) { user = std::move(info); }
  const std::shared_ptr<UserInfo>& GetUserInfo() const { return user; }
  bool UseCustomCredentialsforLogin() const { return !developerOnlineUserName.empty(); }

  FighterThumbnailCacheData& GetThumbnailsCache(const FighterData& fighter);  // made when first asked for
  void OutdateFighterThumbnail(const FighterData& fighter);
  void ForgetThumbnailsExceptOf(const std::vector<std::shared_ptr<FighterData>>& fighters);
  bool IsCachedThumbnailOutdated(const FighterData& fighter) const;
  // Not const, because the lookup adds an entry with slot -1 for a gladiator not yet known.
  // IsCachedThumbnailOutdated is the query that leaves the map unchanged.
  bool HasThumbnailCacheSlotAssigned(const FighterData& fighter) { return GetThumbnailCacheSlotIndex(fighter) >= 0; }
  int GetThumbnailCacheSlotIndex(const FighterData& fighter) { return GetThumbnailsCache(fighter).slotIndex; }
  void SetNewThumbnailCacheSlotIndex(int index, const FighterData& fighter);
  DESCRIBED(UserLocalData)
};
