#pragma once
#include "data/items/EquipableItemData.h"
#include "engine/ui/text.h"
#include "engine/ui/token.h"
#include "rules/items/QevEquipableItemManager.h"
#include "windows/common/QevSlotUI.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/thumbnails/Thumbnail.h"

// Shows one item of the player's equipment, and leads to all that there is to know about it. Its picture is taken while
// it is seen.
class QevItemSlotBase : public QevSlotUI {
 public:
  using ItemPtr = std::shared_ptr<EquipableItemData>;
  ItemPtr Item;
  DESCRIBED_CLASS(QevItemSlotBase)

  void Initialize(ItemPtr item);
  static std::string GetStatToShow(const EquipableItemData& item, const SerializableFighterStatModifier& stat);
  static std::string GetForgeLevelText(const EquipableItemData& item, const EquipableItemDefinition& kind);
  static std::string GetForgeExpText(const EquipableItemData& item);  // on its way to the next level
  static std::string GetMissingExpText(const EquipableItemData& item);
  const EquipableItemPrefab* GetItemInfo() const { return itemInfoPrefab; }

 protected:
  void OnCreate() override;
  void DisableWeapon();  // until it is initialized again
  Ref<Text> rang;        // from which on it can be worn

 private:
  void ShowIcon(bool isSeen);
  void HandleInfoButtonClicked(Object&);
  const EquipableItemPrefab* itemInfoPrefab = nullptr;
  Ref<Slot> border;
  Ref<Thumbnail> icon;
  Ref<Image> statImg, type, isEspecial;
  Ref<Text> value, forgeLevel;
  Ref<VeltrinButton> infoButton;
};
