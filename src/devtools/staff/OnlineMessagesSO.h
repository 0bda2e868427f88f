#pragma once
#include "data/social/Gift.h"
#include "data/social/OnlineMessage.h"
#include "data/social/OnlineMessageClanAction.h"
#include "engine/files/assets.h"

// What the staff writes again and again: templates of messages, "MessageTemplates/". Each kind says what the player's
// inbox finds in the body.
class OnlineMessagesSO : public DataAsset {
 public:
  std::string titleKey, messageKey, sourceKey;
  bool hasToPushNotifications = false;
  bool hasToShowAuto = false;
  OnlineMessageType messageType = OnlineMessageType::TYPE_INFO;
  OnlineMessageTarget messageTarget = OnlineMessageTarget::TARGET_INDIVIDUAL;
  virtual std::string GenerateJson() const { return ""; }
  DESCRIBED_CLASS(OnlineMessagesSO)
};

class OnlineInfoMessageSO : public OnlineMessagesSO {
 public:
  DESCRIBED_CLASS(OnlineInfoMessageSO)
};

class OnlineUrlMessageSO : public OnlineMessagesSO {
 public:
  std::string url;
  std::string GenerateJson() const override { return url; }
  DESCRIBED_CLASS(OnlineUrlMessageSO)
};

class OnlineGiftMessageSO : public OnlineMessagesSO {
 public:
  std::vector<Gift> gifts;
  ChestReward::ChestRewardInfo chestReward;
  std::string chestModelPath;
  std::string GenerateJson() const override;
  DESCRIBED_CLASS(OnlineGiftMessageSO)
};

class OnlineClanActionMessageSO : public OnlineMessagesSO {
 public:
  OnlineMessageClanAction clanMessage;
  std::string GenerateJson() const override;
  DESCRIBED_CLASS(OnlineClanActionMessageSO)
};
