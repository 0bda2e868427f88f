/*
 * Turns presents into a bundle of rewards. Resources are first rewritten as named gifts and then
 * take the same way as the rest: Line finds the gift's type in the asset, the type loads the kind
 * of reward from its folder, and the result is registered in the bundle. Equipable items go round
 * the list of types and get a reward made on the spot. A gift that can't be resolved is left out
 * while the others go on, and a bundle that ends up empty is not returned.
 */
#include "rules/rewards/gifts/GiftManager.h"

#include "data/player/DeveloperMode.h"
#include "engine/base/log.h"
#include "rules/items/QevEquipableItemManager.h"
#include "rules/rewards/ItemReward.h"
#include "rules/rewards/ResourceReward.h"

DESCRIBE(GiftManager::GiftType) { FIELDS(id, resourcesFolder); }
DESCRIBE(GiftManager) {
  type.Base<DataAsset>();
  FIELDS(giftTypes);
}

namespace {
// What cities make and fights bring can't be sent.
bool CanBeSent(ResourceTypes type) {
  // The words are matched at the start of the name: "GOLD" bars GOLD but not TOKEN_CHALLENGE_GOLD.
  // A new resource can therefore be sent unless its name begins with one of them.
  std::string name = EnumName(type);
  static const std::vector<const char*> own = {"GOLD",   "WOOD",  "STONE",          "IRON",        "XP",     "TICKET_",
                                               "FORGE_", "CLAN_", "CUSTOMIZATION_", "DECORATION_", "SEASON_"};
  return std::none_of(own.begin(), own.end(), [&](const char* start) { return name.starts_with(start); });
}
}  // namespace

const GiftManager& GiftManager::Instance() {
  static const GiftManager none;
  // Without the asset the list of types is empty: gifts that need a type are then logged and
  // dropped, while equipable items still work.
  const GiftManager* gifts = Assets::Load<GiftManager>("Gifts");
  return gifts ? *gifts : none;
}

const GiftManager::GiftType* GiftManager::GetGiftType(const std::string& id) const {
  // The pointer leads into giftTypes and holds as long as that list is unchanged.
  for (const GiftType& type : giftTypes)
    if (type.id == id) return &type;
  Log::Error("[ERROR] Gift: {0} not found", id);
  return nullptr;
}

RewardSO* GiftManager::GiftType::LoadReward(const std::string& rewardId) const {
  // Folder "A" and id "B" give "A/B"; without a folder the path is "B".
  std::string path = resourcesFolder.empty() ? rewardId : resourcesFolder + "/" + rewardId;
  RewardSO* kind = RewardSO::Load(path);
  if (!kind) Log::Error("[ERROR] Can't load reward: {0} from folder: {1}", rewardId, path);
  return kind;
}

std::optional<RewardCollection> GiftManager::GiftType::GenerateRewardCollection(const std::string& rewardId,
                                                                                int quantity) const {
  RewardSO* kind = LoadReward(rewardId);
  if (!kind) return std::nullopt;
  RewardCollection line;
  line.rewardType = AssetRef<RewardSO>(kind->path);
  line.quantity = quantity;
  line.rarity = kind->GetRarity();
  return line;
}

std::optional<RewardCollection> GiftManager::Line(const Gift& gift) const {
  if (gift.type != SPECIAL_GIFT_TYPE_FOR_ITEMS) {
    const GiftType* type = GetGiftType(gift.type);
    return type ? type->GenerateRewardCollection(gift.name, gift.quantity) : std::nullopt;
  }
  auto* item = QevEquipableItemManager::Instance().GetItemPrefabObjectData(gift.name);
  if (!item) return std::nullopt;
  RewardCollection line;
  line.madeType = std::make_shared<EquipableReward>(item->path);
  line.quantity = 1;  // one of each, however many were written down
  line.rarity = item->GetRarity();
  return line;
}

GiftManager::Bundle GiftManager::CreateGiftRegistry(const std::string& msg, const std::vector<Gift>& gifts) const {
  auto bundle = std::make_shared<RewardsRegistry>();
  bundle->isAGift = true;
  bundle->msg = msg;
  for (const Gift& gift : gifts) {
    if (DeveloperMode::IsOn()) Log::Info("Gift to register: {0}", gift.ToString());
    if (auto line = Line(gift)) bundle->RegisterReward(*line);
  }
  if (bundle->HasRewards()) return bundle;
  Log::Warning("[WARNING] Gift couldn't be registered because no rewards were added");
  return nullptr;
}

GiftManager::Bundle GiftManager::CreateGiftRegistry(const std::string& msg,
                                                    const QevResourcesCollection::List& gifts) const {
  std::vector<Gift> named;
  for (const QevResourcesCollection& amount : gifts) {
    // KindOf is asked only about what can be sent. The asset needs a type with the id
    // "ResourceGift", or none of the names made here is found later.
    ResourceReward* kind = CanBeSent(amount.type) ? ResourceReward::KindOf(amount.type) : nullptr;
    if (kind)
      named.push_back({"ResourceGift", kind->name, amount.quantity, ""});
    else
      Log::Error("[ERROR] Resource type: {0} not implemented", EnumName(amount.type));
  }
  return CreateGiftRegistry(msg, named);
}
