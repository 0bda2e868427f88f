/*
 * Fills a list row with one item: its rarity, class, rank, main stat and forge level, all read
 * from the item and the definition found by its path. The picture comes separately, through
 * ShowIcon, when the scroll list reports the row as seen. Derived rows call Initialize first and
 * then add or hide parts, and the static text helpers also serve the windows that show the same
 * figures.
 */
#include "windows/items/stores/QevItemSlotBase.h"

#include "core/texts/VeltrinLocalization.h"
#include "engine/base/figures.h"
#include "engine/ui/button.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/items/ForgeWeaponSO.h"
#include "windows/common/lists/UIScrollRectSnap.h"
#include "windows/gladiators/widgets/StatDetail.h"
#include "windows/items/stores/QevItemWindow.h"

DESCRIBE(QevItemSlotBase) {
  type.Base<QevSlotUI>();
  FIELDS(border, icon, statImg, type, isEspecial, value, rang, forgeLevel, infoButton);
}

void QevItemSlotBase::OnCreate() {
  infoButton->OnClickEvent.Add(this, &QevItemSlotBase::HandleInfoButtonClicked);
  // A row without this element gets no picture from here.
  if (auto* hiding = Get<ScrollAutoHideElement>()) hiding->OnShown.Add(this, &QevItemSlotBase::ShowIcon);
}

std::string QevItemSlotBase::GetStatToShow(const EquipableItemData& item, const SerializableFighterStatModifier& stat) {
  int shown = StatDetail::Shown(stat.GetValue(item.level), !stat.isAdditive);
  // A stat that isn't additive is shown as a percentage: 15 goes to Percent as 0.15. Dividing by
  // 100.0 matters, as whole numbers would give 0.
  return stat.isAdditive ? Grouped(shown) : Percent(shown / 100.0);
}
std::string QevItemSlotBase::GetForgeLevelText(const EquipableItemData& item, const EquipableItemDefinition& kind) {
  return std::to_string(item.level) + "/" + std::to_string(kind.maxForgeLevel);
}
std::string QevItemSlotBase::GetForgeExpText(const EquipableItemData& item) {
  return Grouped(item.xp) + "/" + Grouped(ForgeWeaponSO::Load()->GetExpToNextLevelFromWeapon(item));
}
std::string QevItemSlotBase::GetMissingExpText(const EquipableItemData& item) {
  // With 120 of 500 gathered, 380 are missing.
  int missing = ForgeWeaponSO::Load()->GetExpToNextLevelFromWeapon(item) - item.xp;
  return VeltrinLocalization::Get("FORGE_NEXT_LEVEL", {Grouped(missing)});
}

void QevItemSlotBase::Initialize(ItemPtr item) {
  // This must be asked before Item is replaced. The item handed in may not be null, as its path is
  // read at once.
  bool isSame = Item && Item->objPath == item->objPath;
  Item = std::move(item);
  itemInfoPrefab = QevEquipableItemManager::Instance().GetItemPrefabObjectData(Item->objPath);
  // An item without a definition hides its row, and what the parts showed before stays in them
  // unseen.
  object->SetActive(itemInfoPrefab != nullptr);
  if (!itemInfoPrefab) return;
  const EquipableItemDefinition& kind = itemInfoPrefab->equipmentInfo;
  // The picture depends on the path alone, so a row that gets an equal item keeps it.
  if (!isSame) icon->Remove(true);
  // A row is used again for other items, so the grey of DisableWeapon has to be taken back here.
  icon->grey = 0;
  border->rarity = int(kind.rarity) + 1;
  infoButton->object->Get<Button>()->fill = ItemLooks::GetFillForRarity(kind.rarity);
  border->level = kind.isForgeWildCard ? "" : std::to_string(kind.GetRelativeLevel());
  type->icon = FighterClasses::GetClassSprite(kind.canBeUsedBy);
  rang->object->SetActive(!kind.isForgeWildCard);
  // Ranks count from 0 in the data and from 1 for the player: 2 is shown as 3.
  rang->text = Words::Key("FIGHTER_WEAPON_RANK_INFO", {std::to_string(kind.minimumRankForEquip + 1)});
  auto* main = kind.GetMainStat();
  // Wildcards and other kinds may have no main stat; then the fields about it are hidden and not
  // filled.
  for (Rect* part :
       {static_cast<Rect*>(statImg.Get()), static_cast<Rect*>(value.Get()), static_cast<Rect*>(forgeLevel.Get())})
    part->object->SetActive(main != nullptr);
  isEspecial->object->SetActive(main && kind.HasMoreThanOneStat());
  if (main) {
    statImg->icon = main->statModifier->fighterStat->sprite;
    value->text = GetStatToShow(*Item, *main);
    // At level 3 of 5 this reads "3/5", and from 5 on the word for the maximum.
    forgeLevel->text = Item->level >= kind.maxForgeLevel ? Words::Key("_MAX") : Words(GetForgeLevelText(*Item, kind));
  }
  if (auto* hiding = Get<ScrollAutoHideElement>(); hiding && IsActiveAndEnabled())
    After(0, [hiding = Ref(*hiding)] {
      if (hiding) hiding->ForceRefresh();
    });
}

void QevItemSlotBase::DisableWeapon() {
  icon->grey = 1;
  for (Rect* part : {static_cast<Rect*>(isEspecial.Get()), static_cast<Rect*>(statImg.Get()),
                     static_cast<Rect*>(value.Get()), static_cast<Rect*>(forgeLevel.Get())})
    part->object->SetActive(false);
}

void QevItemSlotBase::ShowIcon(bool isSeen) {
  // The list can report a row as seen before it has been given an item.
  if (isSeen && Item) ItemThumbnailsDrawerHelper::DrawThumbnail(*icon, Item->objPath);
}
void QevItemSlotBase::HandleInfoButtonClicked(Object&) {
  if (Item) QevWindow::Of<QevItemWindow>().Open(Item);
}
