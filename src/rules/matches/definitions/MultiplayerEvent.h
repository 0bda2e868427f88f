#pragma once
#include "engine/base/date.h"
#include "rules/matches/definitions/BaseMatch.h"

struct MultiplayerEventData;
struct UserInfo;

// A competition in which players attack each other's defences; each kind of event derives from it. Its path's last part
// is the event's id everywhere.
class MultiplayerEvent : public BaseMatch {
 public:
  static constexpr const char* MULTIPLAYER_EVENTS_FOLDER = "Matches/OnlineMatches/";
  std::string eventNameKey;

  // The key of the text that says why not; empty when it can.
  virtual std::string CanBePlayed(DateTime serverTime) const = 0;
  virtual int GetCurrentSeasonConfigIndex(const UserInfo& user, DateTime serverTime) const = 0;

  static MultiplayerEvent* LoadEvent(const std::string& eventId);  // none, and an error, when it is gone
  // The defence as it was placed: who stands where, in the order of placement.
  static std::shared_ptr<MultiplayerEventData> NewFromMatchSnapshot(MatchSnapshot& snapshot);
  // It replaces the one before in the saved game, which is uploaded.
  static bool SaveDefence(MatchSnapshot& snapshot);
  static const Type& StaticType();
  static void Describe(TypeBuilder<MultiplayerEvent>& type);
};
