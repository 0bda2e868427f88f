#pragma once
#include "data/enums/SlotType.h"
#include "data/items/EquipableItemData.h"
#include "engine/base/event.h"
#include "windows/common/QevSlotUI.h"

class Thumbnail;
struct FighterData;

// One place of a gladiator's equipment, beside a Slot.
class FighterDetailSlot : public QevSlotUI {
 public:
  using Item = std::shared_ptr<EquipableItemData>;
  SlotType slotType = SlotType::Generic;
  std::string defaultItemImg;  // while it is empty
  static Event<SlotType> onSlotTouch;
  DESCRIBED_CLASS(FighterDetailSlot)

  // What the gladiator has there; hidden where its class has no such place. Whether it is open.
  bool Show(const FighterData& fighter);
  void Initialize(const Item& shown, int unlockAtLvl, bool unlocked);
  void ShowBetter(bool isBetterOwned);
  void Select(bool select);

 protected:
  void OnCreate() override;

 private:
  void ShowThumbnail();
  Ref<Thumbnail> itemThumbnail;
  Item item;
};
