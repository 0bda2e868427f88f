#include "devtools/staff/OnlineMessagesSO.h"

#include "engine/files/json.h"

DESCRIBE(OnlineMessagesSO) {
  type.Base<DataAsset>();
  FIELDS(titleKey, messageKey, sourceKey, hasToPushNotifications, hasToShowAuto, messageType, messageTarget);
}
DESCRIBE(OnlineInfoMessageSO) { type.Base<OnlineMessagesSO>(); }
DESCRIBE(OnlineUrlMessageSO) {
  type.Base<OnlineMessagesSO>();
  FIELDS(url);
}
DESCRIBE(OnlineGiftMessageSO) {
  type.Base<OnlineMessagesSO>();
  FIELDS(gifts, chestReward, chestModelPath);
}
DESCRIBE(OnlineClanActionMessageSO) {
  type.Base<OnlineMessagesSO>();
  FIELDS(clanMessage);
}

std::string OnlineGiftMessageSO::GenerateJson() const {
  return ToJson(GiftContent{gifts, chestReward, chestModelPath});
}
std::string OnlineClanActionMessageSO::GenerateJson() const { return ToJson(clanMessage); }
