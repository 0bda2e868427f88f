/*
 * Applies what the server has sent as named texts to PlayFabCore, and from there to the current
 * game. Take does this in one pass: first the switches, then what depends on them, and at the end
 * OnTaken, so that listeners find everything in place. Entries that are missing or can't be read
 * mostly leave the earlier value standing, which allows a pass with only some of them.
 * PlayFabCore::Instance has to exist before ShareSwitches, Take or GetForceUpdate is called.
 */
#include "online/RemoteConfiguration.h"

#include "data/migrations/VersionText.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/GameVars.h"
#include "data/player/LiveData.h"
#include "data/player/UserLocalData.h"
#include "engine/base/log.h"
#include "engine/files/json.h"
#include "online/PlayFabCore.h"

DESCRIBE(PlayFabRemoteConfigV2) {
  FIELDS(skins, corvessaAvailable, securityOffer, timeBetweenBackup, timeBetweenSaveInPlayFab);
}

namespace {
// Those that the server may turn either way.
constexpr std::pair<const char*, bool PlayFabCore::*> SWITCHES[] = {
    {"EnableLocalNotifications", &PlayFabCore::enableLocalNotifications},
    {"ChristmasSkin", &PlayFabCore::christmasSkinEnabled},
    {"SummerSkin", &PlayFabCore::summerSkinEnabled},
    {"HalloweenSkin", &PlayFabCore::halloweenSkinEnabled},
    {"EnableLastNews", &PlayFabCore::lastsNewsEnabled},
};
// Those that it can only turn on.
constexpr std::pair<const char*, bool PlayFabCore::*> BEGINNINGS[] = {
    {"EnableClanWars", &PlayFabCore::clanWarsActive},
    {"EnableChat", &PlayFabCore::enableChat},
    {"EnableAnalytics", &PlayFabCore::enableAnalyticsPlayFab},
    {"EnableAnalyticsFirebase", &PlayFabCore::enableAnalyticsFirebase},
    {"EnableEventTracker", &PlayFabCore::enableEventTracker},
    {"EnableExceptionLogName", &PlayFabCore::enableExceptionLog},
    {"EnableAndroidPushNotifications", &PlayFabCore::enableAndroidPushNotifications},
};

// A missing key is ordinary and gives nothing without a word; a text that can't be read gives
// nothing as well, but is logged. A record that was filled only halfway is never handed out.
template <class Record>
std::optional<Record> Read(const std::map<std::string, std::string>& data, const char* key) {
  auto found = data.find(key);
  if (found == data.end()) return {};
  Record record;
  std::string fault;
  if (FromJson(found->second, record, &fault)) return record;
  Log::Error("[ERROR] The server's {0} can't be read: {1}", key, fault);
  return {};
}

void TakeSwitches(const PlayFabRemoteConfigV2& config, PlayFabCore& core) {
  auto isOn = [&](const char* name, bool otherwise) {
    auto found = config.skins.find(name);
    return found == config.skins.end() ? otherwise : found->second;
  };
  // A switch that the server doesn't name keeps its present state, which is passed in as the
  // fallback.
  for (auto& [name, field] : SWITCHES) core.*field = isOn(name, core.*field);
  // The old value is kept by the "or": with chat on and the server saying false, true | false
  // stays true. A name that is missing counts as false and so changes nothing.
  for (auto& [name, field] : BEGINNINGS) core.*field |= isOn(name, false);
  // Copied only when there is a value, or a configuration that is silent about it would wipe out
  // what an earlier one has said.
  if (config.corvessaAvailable) core.corvessaAvailable = config.corvessaAvailable;
  if (config.securityOffer) core.securityOffer = config.securityOffer;
  core.timeBetweenSaveInPlayFab = config.timeBetweenSaveInPlayFab.value_or(core.timeBetweenSaveInPlayFab);
  core.timeBetweenSaveStatistics = config.timeBetweenBackup.value_or(core.timeBetweenSaveStatistics);
}
}  // namespace

DESCRIBE(PlayFabTimeRemoteConfig) { FIELDS(times); }
DESCRIBE(PlayFabRemoteConfigVersions) { FIELDS(minPlayFabVersionAndroid, forcedUpdateAndroid); }
DESCRIBE(NewsItem) { FIELDS(id, title, body, icon, weapon, link, until); }

// Asked for "DE" where only "EN" exists, it gives the English text, and without that an empty one.
// The result refers into the given map, so it may not be used after the map is gone.
const std::string& NewsItem::In(const std::string& language, const std::map<std::string, std::string>& texts) {
  static const std::string nothing;
  auto found = texts.find(language);
  if (found == texts.end()) found = texts.find("EN");
  return found == texts.end() ? nothing : found->second;
}

// Take reads each of these itself except "ClanWarsConfig", which it merely passes on with the rest
// through OnTaken.
const std::vector<std::string> RemoteConfiguration::KEYS{PlayFabRemoteConfigV2::KEY_OF_TODAY,
                                                         PlayFabRemoteConfigV2::KEY,
                                                         PlayFabRemoteConfigVersions::KEY,
                                                         PlayFabTimeRemoteConfig::KEY,
                                                         "ClanWarsConfig",
                                                         "GAMEVARS",
                                                         "LocalizationVersion",
                                                         "News",
                                                         "RemoteSingleClassOffer"};

// The second value tells the two kinds apart: true for a switch that the server may turn either
// way, false for one it can only turn on.
std::vector<RemoteConfiguration::Switch> RemoteConfiguration::AllSwitches() {
  std::vector<Switch> all;
  for (auto& [name, field] : SWITCHES) all.push_back({name, true});
  for (auto& [name, field] : BEGINNINGS) all.push_back({name, false});
  return all;
}

Event<const std::map<std::string, std::string>&> RemoteConfiguration::OnTaken;

// Live data and city are each skipped while they aren't loaded, so one that is loaded later has
// got nothing from this call.
void RemoteConfiguration::ShareSwitches() {
  const PlayFabCore& core = *PlayFabCore::Instance;
  if (LiveData* live = CurrentGame::liveData.get()) {
    live->summerSkinEnabled = core.summerSkinEnabled;
    live->christmasSkinEnabled = core.christmasSkinEnabled;
    live->halloweenSkinEnabled = core.halloweenSkinEnabled;
  }
  if (GameData* game = CurrentGame::gameData.get()) {
    // As long as the server has said nothing about it, the city keeps its own value.
    game->isCorvessaAvailable = core.corvessaAvailable.value_or(game->isCorvessaAvailable);
    game->isSecurityOfferActivate = core.securityOffer.value_or(game->isSecurityOfferActivate);
  }
}

void RemoteConfiguration::Take(const std::map<std::string, std::string>& data) {
  PlayFabCore& core = *PlayFabCore::Instance;
  // The order decides: where both name a switch that turns either way, the second wins. If the
  // first turns SummerSkin on and the second says false, it ends up off; if the second is silent,
  // it stays on. For those that can only be turned on, either one is enough.
  for (const char* key : {PlayFabRemoteConfigV2::KEY_OF_TODAY, PlayFabRemoteConfigV2::KEY})
    if (auto config = Read<PlayFabRemoteConfigV2>(data, key)) TakeSwitches(*config, core);
  if (auto group = data.find("RemoteSingleClassOffer"); group != data.end()) core.unlockGroup = group->second;
  // Only after both configurations, so that the game never gets a state from between the two.
  ShareSwitches();
  if (auto versions = Read<PlayFabRemoteConfigVersions>(data, PlayFabRemoteConfigVersions::KEY)) {
    core.minVersionAndroid = versions->minPlayFabVersionAndroid;
    core.forceUpdateAndroid = versions->forcedUpdateAndroid;
  }
  // A pause of 0 or less is passed over, and the earlier one goes on.
  if (auto config = Read<PlayFabTimeRemoteConfig>(data, PlayFabTimeRemoteConfig::KEY))
    if (auto pause = config->times.find("LocalSaveGameElapsedTime"); pause != config->times.end() && pause->second > 0)
      core.LocalSaveGameElapsedTime = pause->second;
  // A new object takes the place of the old one, so whoever still holds the old pointer goes on
  // reading the old values.
  if (auto vars = Read<GameVars>(data, "GAMEVARS")) CurrentGame::gameVars = std::make_shared<GameVars>(*vars);
  // Unlike the other entries this one doesn't keep its earlier value: missing or unreadable, it
  // becomes -1.
  if (CurrentGame::liveData)
    CurrentGame::liveData->localizationVersion = Read<int>(data, "LocalizationVersion").value_or(-1);
  // Whether news is wanted may have been changed by the configurations above, so this has to come
  // after them.
  if (auto news = Read<NewsItem>(data, "News"); news && core.lastsNewsEnabled)
    core.news = std::make_shared<NewsItem>(*news);
  OnTaken.Raise(data);
}

// True only when the server forces updates and its minimum is greater than this version; with the
// force switched off, the versions aren't even compared. What was found is written to the save's
// updateInfo in either case, so userSaveGame must exist.
bool RemoteConfiguration::GetForceUpdate() {
  const PlayFabCore& core = *PlayFabCore::Instance;
  const std::string& own = CurrentGame::gameVersion;
  bool isTooOld = core.forceUpdateAndroid && VersionText::IsVersionGreater(core.minVersionAndroid, own);
  CurrentGame::userSaveGame->updateInfo = {core.minVersionAndroid, own, core.forceUpdateAndroid, isTooOld};
  return isTooOld;
}
