/*
 * Gives message templates their body text and keeps the table that ties a gift's number to its
 * kind and to the text it is sent under. A template's gifts pass through ToGift, which looks that
 * text up by GiftName; GenerateJson then gathers them with the chest into one GiftContent and
 * writes it as JSON. GetAllGifts walks the same table the other way, from position to name. The
 * table and the GiftName enum therefore have to keep one order: an entry added to one needs its
 * partner at the same place in the other.
 */
#include "devtools/staff/OnlineMessagesSO.h"

#include "engine/files/json.h"

// The fields that the kinds of template share; each kind below adds just its own and takes these
// over through Base.
DESCRIBE(OnlineMessagesSO) {
  type.Base<DataAsset>();
  FIELDS(titleKey, messageKey, sourceKey, hasToPushNotifications, hasToShowAuto, messageType, messageTarget);
}
DESCRIBE(OnlineInfoMessageSO) { type.Base<OnlineMessagesSO>(); }
DESCRIBE(OnlineUrlMessageSO) {
  type.Base<OnlineMessagesSO>();
  FIELDS(url);
}
// Described apart from the template that holds it, because gifts is a list of these records.
DESCRIBE(OnlineGiftMessageSO::OnlineGiftMessageBase) { FIELDS(giftType, name, quantity); }
DESCRIBE(OnlineGiftMessageSO) {
  type.Base<OnlineMessagesSO>();
  FIELDS(gifts, chestReward, chestModelPath);
}
DESCRIBE(OnlineClanActionMessageSO) {
  type.Base<OnlineMessagesSO>();
  FIELDS(clanMessage);
}

namespace {
using enum OnlineGiftType;
// In the order of their names.
constexpr std::pair<OnlineGiftType, const char*> KNOWN_GIFTS[] = {{OfferGift, "specialOfferNeverPurchase"},
                                                                  {OfferGift, "specialOfferBeforePurchaseA"},
                                                                  {OfferGift, "specialOfferBeforePurchaseB"},
                                                                  {OfferGift, "specialOfferAfterPack1"},
                                                                  {OfferGift, "specialOfferAfterPack2"},
                                                                  {OfferGift, "specialOfferAfterPack3"},
                                                                  {OfferGift, "specialOfferAfterPack4"},
                                                                  {OfferGift, "specialOfferAfterPack5"},
                                                                  {ResourceGift, "Hard Reward"},
                                                                  {StatueGift, "Fighter_Statue_Wood"},
                                                                  {StatueGift, "Fighter_Statue_Marble"},
                                                                  {StatueGift, "Fighter_Statue_Silver"},
                                                                  {StatueGift, "Fighter_Statue_Gold"},
                                                                  {ResourceGift, "Gold Reward"},
                                                                  {ResourceGift, "Wood Reward"},
                                                                  {ResourceGift, "Stone Reward"},
                                                                  {ResourceGift, "Iron Reward"},
                                                                  {ResourceGift, "Multiplayer Gold Ticket Reward"},
                                                                  {ResourceGift, "Multiplayer Silver Ticket Reward"},
                                                                  {ResourceGift, "Challenge Wood Token Reward"},
                                                                  {ResourceGift, "Challenge Silver Token Reward"},
                                                                  {ResourceGift, "Challenge Gold Token Reward"},
                                                                  {ResourceGift, "Multiplayer Wood Token Reward"},
                                                                  {ResourceGift, "Multiplayer Silver Token Reward"},
                                                                  {ResourceGift, "Multiplayer Gold Token Reward"},
                                                                  {OrbGift, "Blue Big Orb Reward"},
                                                                  {OrbGift, "Blue Medium Orb Reward"},
                                                                  {OrbGift, "Blue Small Orb Reward"},
                                                                  {OrbGift, "Green Big Orb Reward"},
                                                                  {OrbGift, "Green Medium Orb Reward"},
                                                                  {OrbGift, "Green Small Orb Reward"},
                                                                  {OrbGift, "Orange Big Orb Reward"},
                                                                  {OrbGift, "Orange Medium Orb Reward"},
                                                                  {OrbGift, "Orange Small Orb Reward"},
                                                                  {OrbGift, "Pink Big Orb Reward"},
                                                                  {OrbGift, "Pink Medium Orb Reward"},
                                                                  {OrbGift, "Pink Small Orb Reward"}};
}  // namespace

// Returns the text of a gift, not its OnlineGiftType. The enum value is the index into
// KNOWN_GIFTS: hardReward is the ninth name, so number is 8 and the result is "Hard Reward". A
// negative value turns into a huge size_t and fails the same bounds check as one past the end;
// both give an empty text.
std::string OnlineGiftMessageSO::GetGiftType(GiftName name) {
  auto number = size_t(name);
  return number < std::size(KNOWN_GIFTS) ? KNOWN_GIFTS[number].second : "";
}

// The list is built at the first call and kept until the program ends, so callers may hold on to
// the reference.
const std::vector<OnlineGiftMessageSO::OnlineGiftMessageBase>& OnlineGiftMessageSO::GetAllGifts() {
  static const auto all = [] {
    std::vector<OnlineGiftMessageBase> gifts;
    // The position is cast back to a GiftName, the reverse of the lookup in GetGiftType, so
    // calling ToGift on an entry yields the text of the very row it came from. A quantity of 1
    // makes it ready to be sent.
    for (size_t i = 0; i < std::size(KNOWN_GIFTS); ++i) gifts.push_back({KNOWN_GIFTS[i].first, GiftName(i), 1});
    return gifts;
  }();
  return all;
}

// The chest is copied first and the gifts are appended in the order of the template. A template
// without gifts still yields a whole GiftContent, not an empty body, so the menu can read it back
// as a record and let the staff fill it.
std::string OnlineGiftMessageSO::GenerateJson() const {
  GiftContent content{.chestReward = chestReward, .chestModelPath = chestModelPath};
  for (const OnlineGiftMessageBase& gift : gifts) content.concreteGifts.push_back(gift.ToGift());
  return ToJson(content);
}
// The record is written as it stands; the menu reads the same type back from the body when the
// letter is a TYPE_CLAN_ACTION.
std::string OnlineClanActionMessageSO::GenerateJson() const { return ToJson(clanMessage); }
