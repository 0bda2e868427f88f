#pragma once
#include "engine/base/date.h"
#include "engine/base/event.h"

// What the server tells all players alike, as title data: switches, the oldest version that may play, variables of the
// game, news. Each record stands for itself. Without it, or when it can't be read, all stays as it was;
// only corrected texts are gone with theirs.

// The switches. What a record leaves out stays as it is; that of the staff goes before that of the day, which knows the
// calendar.
struct PlayFabRemoteConfigV2 {
  static constexpr const char* KEY = "PlayFabRemoteConfigV2";
  static constexpr const char* KEY_OF_TODAY = "SwitchesOfToday";
  std::map<std::string, bool> skins;  // all switches, for historical reasons under this name
  std::optional<bool> corvessaAvailable, securityOffer;
  std::optional<double> timeBetweenBackup;         // of the player's numbers; in days
  std::optional<double> timeBetweenSaveInPlayFab;  // in minutes
  DESCRIBED(PlayFabRemoteConfigV2)
};

// A word from the makers. It is gone by its date, or with the next one.
struct NewsItem {
  std::string id;
  std::map<std::string, std::string> title, body;  // by language ("EN"); English where one is missing
  std::string icon = "scroll";
  std::string weapon;  // an item that is shown instead, turning
  std::string link;    // to more of it; may be none
  DateTime until;
  bool IsShown(DateTime now) const { return !id.empty() && (!until.IsSet() || now < until); }
  static const std::string& In(const std::string& language, const std::map<std::string, std::string>& texts);
  DESCRIBED(NewsItem)
};

// How often the game asks, in seconds.
struct PlayFabTimeRemoteConfig {
  static constexpr const char* KEY = "RemoteTimes";
  std::map<std::string, int> times;
  DESCRIBED(PlayFabTimeRemoteConfig)
};

// Who is older must update before he plays on, where that is forced.
struct PlayFabRemoteConfigVersions {
  static constexpr const char* KEY = "PlayFabRemoteConfigVersions";
  std::string minPlayFabVersionAndroid;
  bool forcedUpdateAndroid = false;
  DESCRIBED(PlayFabRemoteConfigVersions)
};

namespace RemoteConfiguration {
extern const std::vector<std::string> KEYS;
struct Switch {
  std::string name;
  bool canBeTurnedOff;
};
std::vector<Switch> AllSwitches();
void Take(const std::map<std::string, std::string>& titleData);
void ShareSwitches();   // with the records that rules ask; again when another city takes the place of the player's
bool GetForceUpdate();  // whether the player must update first
extern Event<const std::map<std::string, std::string>&> OnTaken;  // for rules that have a record of their own in it
}  // namespace RemoteConfiguration
