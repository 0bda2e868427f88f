#pragma once
#include "engine/ui/display.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "engine/ui/token.h"
#include "rules/items/consumables/QevConsumableItemManager.h"
#include "windows/common/QevSlotUI.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/thumbnails/Thumbnail.h"

// Shows one consumable that the player owns. Its picture is taken while it is seen.
class QevConsumableSlotBase : public QevSlotUI {
 public:
  using ItemPtr = QevConsumableItemManager::Owned;
  ItemPtr Item;
  DESCRIBED_CLASS(QevConsumableSlotBase)

  // A slot of something that no longer exists hides itself.
  void Initialize(ItemPtr item);
  void ShowIcon();
  void RemoveCoroutine() { icon->DestroyThumbnail(); }
  void DisableConsumable(const std::string& error);  // grey, with the reason by its key
  void CleanItem();
  const ConsumableItemPrefab* GetItemInfo() const { return itemInfoPrefab; }

 protected:
  virtual void Configure(const ConsumableItemDefinition& kind) {}

 private:
  const ConsumableItemPrefab* itemInfoPrefab = nullptr;
  Ref<Slot> border;
  Ref<Thumbnail> icon;
  Ref<Text> value, disabledText;
  Ref<Image> type;
  Ref<Rect> content;
};

// The same in the storehouse: to be sold for hard coins and bought back, and boosters to be started.
class QevConsumableStorehouseSlotBase : public QevConsumableSlotBase {
 public:
  static constexpr const char* ERROR_TRY_USE_CONSUMABLE = "_ERROR_TRY_USECONSUMABLE";
  // One of its type works already: whoever hears it asks the player and answers with CheckIfItemIsSelected.
  static Event<const ConsumableBoosterPrefab&> OnBoosterConflictSelected;
  static Event<QevConsumableStorehouseSlotBase&> OnConsumableSold, OnConsumableRecovered;  // used up counts as sold
  static Event<const ItemPtr&> OnInfo;  // the player wants to know more
  bool IsSelected = false;
  DESCRIBED_CLASS(QevConsumableStorehouseSlotBase)

  void Initialize(ItemPtr item, bool recovery);
  void UseBooster();
  void SellConsumible();
  void RecoverConsumible();
  void CheckIfItemIsSelected(bool boosterUse);  // true: the new one instead of the old

 protected:
  void OnCreate() override;
  void Configure(const ConsumableItemDefinition& kind) override;

 private:
  void OnUse(Object&);
  void OnSell(Object&) { isRecovery ? RecoverConsumible() : SellConsumible(); }
  void Leave(Event<QevConsumableStorehouseSlotBase&>& told);
  bool isRecovery = false;
  Ref<VeltrinButton> useButton, sellButton, infoButton;
  Ref<Chip> boosterTime;
  Ref<Text> itemName;
};
