/*
 * Describes templates of staff messages, one class for each way of filling the body.
 * OnlineMessagingMenu::Write copies the shared fields into an OnlineMessage and calls the virtual
 * GenerateJson for the body, so a new kind of body needs an override here and no change there.
 */
#pragma once
#include "data/social/Gift.h"
#include "data/social/OnlineMessage.h"
#include "data/social/OnlineMessageClanAction.h"
#include "engine/files/assets.h"

// ToGift sends the names of these kinds as text, so renaming one changes what goes into the
// message. The values of GiftName below serve as positions in a table, so their order matters.
ENUM(OnlineGiftType, int32_t, OfferGift, ResourceGift, StatueGift, OrbGift)
ENUM(GiftName, int32_t, specialOfferNeverPurchase, specialOfferBeforePurchaseA, specialOfferBeforePurchaseB,
     specialOfferPack1, specialOfferPack2, specialOfferPack3, specialOfferPack4, specialOfferPack5, hardReward,
     statueWood, statueMarble, statueSilver, statueGold, gold, wood, stone, iron, goldTicket, silverTicket,
     challengeWoodToken, challengeSilverToken, challengeGoldToken, multiplayerWoodToken, multiplayerSilverToken,
     multiplayerGoldToken, blueBigOrb, blueMediumOrb, blueSmallOrb, greenBigOrb, greenMediumOrb, greenSmallOrb,
     orangeBigOrb, orangeMediumOrb, orangeSmallOrb, pinkBigOrb, pinkMediumOrb, pinkSmallOrb)

// What the staff writes again and again: templates of messages, "MessageTemplates/". Each kind says what the player's
// inbox finds in the body.
class OnlineMessagesSO : public DataAsset {
 public:
  std::string titleKey, messageKey, sourceKey;
  bool hasToPushNotifications = false;
  bool hasToShowAuto = false;
  // The class of a template does not set this. The menu decides by this value how to read the
  // body, so a gift template needs TYPE_GIFT here.
  OnlineMessageType messageType = OnlineMessageType::TYPE_INFO;
  OnlineMessageTarget messageTarget = OnlineMessageTarget::TARGET_INDIVIDUAL;
  // An empty body is enough for a message that says everything in its title and text.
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
  // The bare address, not JSON, in spite of the method's name.
  std::string GenerateJson() const override { return url; }
  DESCRIBED_CLASS(OnlineUrlMessageSO)
};

class OnlineGiftMessageSO : public OnlineMessagesSO {
 public:
  using GiftType = OnlineGiftType;
  struct OnlineGiftMessageBase {
    GiftType giftType = GiftType::ResourceGift;
    GiftName name = GiftName::hardReward;
    // Has to be set: the menu refuses to send a gift with a quantity below 1.
    int quantity = 0;
    Gift ToGift() const { return {EnumName(giftType), GetGiftType(name), quantity, ""}; }
    DESCRIBED(OnlineGiftMessageBase)
  };
  static std::string GetGiftType(GiftName name);                   // by which the player's game knows it
  static const std::vector<OnlineGiftMessageBase>& GetAllGifts();  // one of each

  std::vector<OnlineGiftMessageBase> gifts;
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
