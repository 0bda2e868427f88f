/*
 * Fills the reward cards with what is special to each kind and leaves the common part to
 * ChestRewardInfo. The item and consumable cards set their own chips from the line first and then
 * hand it to the base, while the tint card calls the base first and adds its colour afterwards.
 * Amount and SetThumbnail work from the stored Reward, so they need the base Initialize to have
 * taken the line. A kind that fails its cast is passed over, not treated as an error.
 */
#include "windows/rewards/RewardInfoKinds.h"

#include "engine/base/figures.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/items/effects/FighterStatSO.h"
#include "rules/rewards/ItemReward.h"
#include "rules/rewards/StatueSO.h"
#include "rules/rewards/TintReward.h"

DESCRIBE(ResourceRewardInfo) { type.Base<ChestRewardInfo>(); }
DESCRIBE(OrbRewardInfo) { type.Base<ChestRewardInfo>(); }
DESCRIBE(EquipableItemRewardInfo) {
  type.Base<ChestRewardInfo>();
  FIELDS(fighterTypeIcon, mainStatDetail, rank, rarityImgs);
}
DESCRIBE(ConsumableRewardInfo) {
  type.Base<ChestRewardInfo>();
  FIELDS(quantity, boostersDurationLabel, consumableImage);
}
DESCRIBE(StatueRewardInfo) { type.Base<ChestRewardInfo>(); }
DESCRIBE(TintRewardInfo) {
  type.Base<ChestRewardInfo>();
  FIELDS(m_item);
}

namespace {
constexpr float ROOM_FOR_NUMBERS = 30;  // below an item's picture

// A single piece needs no number: 1 gives an empty text, 3 gives "x3".
std::string Times(int quantity) { return quantity > 1 ? "x" + std::to_string(quantity) : ""; }

// Null when the line holds another kind of reward or the reward has no prefab, so callers test it
// before use.
const EquipableItemPrefab* ItemOf(const ChestRewardInfo::Line& line) {
  auto* kind = dynamic_cast<EquipableReward*>(line->kind);
  return kind ? kind->itemPrefab.Get() : nullptr;
}
const ConsumableItemPrefab* ConsumableOf(const ChestRewardInfo::Line& line) {
  auto* kind = dynamic_cast<ConsumableReward*>(line->kind);
  return kind ? kind->itemPrefab.Get() : nullptr;
}
}  // namespace

void EquipableItemRewardInfo::Initialize(Line reward, bool showThumbnailOnInitialize, bool checkForErrors) {
  const EquipableItemPrefab* item = ItemOf(reward);
  if (item) {
    const EquipableItemDefinition& definition = item->equipmentInfo;
    fighterTypeIcon->icon = FighterClasses::GetClassSprite(definition.canBeUsedBy);
    // A wild card counts as having no main stat, and GetMainStat isn't asked. The chip then turns
    // transparent below, which also hides any icon and number left in it.
    const SerializableFighterStatModifier* stat = definition.isForgeWildCard ? nullptr : definition.GetMainStat();
    if (stat) {
      mainStatDetail->icon = stat->statModifier->fighterStat->sprite;
      mainStatDetail->text = std::to_string(int(stat->GetValue(0)));
    }
    mainStatDetail->alpha = stat ? 1 : 0;
    fighterTypeIcon->alpha = rank->alpha = definition.isForgeWildCard ? 0 : 1;
    // The rank is stored from zero and shown from one: a stored 0 reads "1".
    rank->text = std::to_string(definition.minimumRankForEquip + 1);
    // There is one picture for each step up to R5. For a rarity whose value is 2, pictures 0 to 2
    // are opaque and those after them stay at 0.2.
    rarityImgs->Resize(int(Rarity::R5) + 1);
    for (int i = 0; i < rarityImgs->Count(); ++i)
      rarityImgs->At(i).Get<Image>()->alpha = i <= int(definition.rarity) ? 1 : 0.2f;
    if (!Card().brief) {
      thumbnail->size.y = -ROOM_FOR_NUMBERS;
      thumbnail->at.y = -ROOM_FOR_NUMBERS / 2;
    }
  }
  // This comes last because the line is moved away here; the code above still reads from it.
  ChestRewardInfo::Initialize(std::move(reward), showThumbnailOnInitialize, checkForErrors);
}

// Two pieces of one item give the level text followed by " x2", a single one just the level. A
// wild card shows no level, only its count.
std::string EquipableItemRewardInfo::Amount() const {
  const EquipableItemPrefab* item = ItemOf(Reward);
  if (!item || item->equipmentInfo.isForgeWildCard) return Times(Reward->quantity);
  std::string level = Words::Key("ITEM_LEVEL", {std::to_string(item->equipmentInfo.GetRelativeLevel())}).Get();
  return Reward->quantity > 1 ? level + " " + Times(Reward->quantity) : level;
}

void EquipableItemRewardInfo::SetThumbnail() {
  const EquipableItemPrefab* item = ItemOf(Reward);
  if (!item || item->equipmentInfo.is2D) return ChestRewardInfo::SetThumbnail();
  // The card's own icon is emptied so that it doesn't show together with the drawn item.
  Card().icon = "";
  ItemThumbnailsDrawerHelper::DrawThumbnail(*thumbnail, item->InfoPrefabPath());
}

void ConsumableRewardInfo::Initialize(Line reward, bool showThumbnailOnInitialize, bool checkForErrors) {
  const ConsumableItemPrefab* item = ConsumableOf(reward);
  quantity->text = Times(reward->quantity);
  quantity->alpha = reward->quantity > 1 ? 1 : 0;
  // Only boosters have a duration, so for other consumables this is null and the label is made
  // transparent.
  auto* booster = item ? dynamic_cast<const ConsumableBooster*>(&item->GetConsumableItemDefinition()) : nullptr;
  boostersDurationLabel->alpha = booster ? 1 : 0;
  if (booster) boostersDurationLabel->text = booster->GetFormmatedDuration() + "H";
  if (item) consumableImage->icon = item->consumableIcon;
  ChestRewardInfo::Initialize(std::move(reward), showThumbnailOnInitialize, checkForErrors);
}
// The amount here is the consumable's own value, not the number of pieces, which Initialize puts
// into the quantity chip.
std::string ConsumableRewardInfo::Amount() const {
  const ConsumableItemPrefab* item = ConsumableOf(Reward);
  return item ? item->GetConsumableItemDefinition().GetFormattedValue() : "";
}

void ConsumableRewardInfo::SetThumbnail() {
  const ConsumableItemPrefab* item = ConsumableOf(Reward);
  if (!item || item->GetConsumableItemDefinition().is2D) return ChestRewardInfo::SetThumbnail();
  Card().icon = "";
  ItemThumbnailsDrawerHelper::DrawThumbnail(*thumbnail, item->InfoPrefabPath());
}

std::string StatueRewardInfo::Amount() const { return Times(Reward->quantity); }
// The base picture is set first and remains when the reward is no statue or gives no model. Its
// icon is cleared only once there is a model to take its place.
void StatueRewardInfo::SetThumbnail() {
  ChestRewardInfo::SetThumbnail();
  auto* statue = dynamic_cast<StatueSO*>(Reward->kind);
  Object* model = statue ? statue->InstantiateModel() : nullptr;
  if (!model) return;
  Card().icon = "";
  thumbnail->TakeSnapshot(statue->id, *model, "STATUE");
}

// Both flags of the caller are ignored: the card shows m_item in the tint's colour, so the base is
// told to show no thumbnail and the icon is emptied.
void TintRewardInfo::Initialize(Line reward, bool, bool) {
  ChestRewardInfo::Initialize(std::move(reward), false, false);
  Card().icon = "";
  auto* tint = dynamic_cast<TintReward*>(Reward->kind);
  if (!tint) return;
  Card().label = Words::Key(tint->m_tintType == TintType::Skin ? "SKIN_TINT_NAME" : "TINT_NAME");
  m_item->tint = tint->m_color;
}

// Uses are multiplied by pieces: two tints of 5 uses give "+10". A total of 1 shows nothing, and a
// reward that is no tint counts as one use a piece.
std::string TintRewardInfo::Amount() const {
  auto* tint = dynamic_cast<TintReward*>(Reward->kind);
  int uses = (tint ? tint->m_uses : 1) * Reward->quantity;
  return uses > 1 ? "+" + std::to_string(uses) : "";
}
