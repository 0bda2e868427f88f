#pragma once
#include "engine/base/date.h"

ENUM(OnlineMessageType, int32_t, TYPE_INFO, TYPE_GIFT, TYPE_URL, TYPE_AUTOGIFT, TYPE_SEASON_END, TYPE_CLAN_SEASON_END,
     TYPE_CLAN_ACTION, TYPE_CLAN_WAR_RESULT, TYPE_RECOVERY_DATA,
     TYPE_ADMIN_CHANGES)  // the last only reaches players in quarantine
ENUM(OnlineMessageTarget, int32_t, TARGET_BROADCAST, TARGET_GROUP, TARGET_INDIVIDUAL, TARGET_CUSTOM)

// A message of the server to players.
struct OnlineMessage {
  std::string id;
  bool isScheduled = false;
  bool hasToPushNotifications = false;
  bool hasToShowAutomatically = false;
  DateTime deliveryDate;  // UTC
  DateTime dateOfExpiry;
  std::string titleKey;
  std::string descriptionKey;
  std::string body;  // what it says depends on the type
  std::string source;
  std::string targetPlayerIds;
  std::string targetGroupId;
  std::string customTargetQuery;
  std::string chestModelPath;
  OnlineMessageType messageType = OnlineMessageType::TYPE_INFO;
  OnlineMessageTarget messageTarget = OnlineMessageTarget::TARGET_BROADCAST;
  bool m_needToBeMarkAsReadOnServer = true;
  bool seen = false;
  bool actionPerformed = false;
  DESCRIBED(OnlineMessage)
};
