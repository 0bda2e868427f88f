#pragma once
#include "engine/ui/rows.h"
#include "windows/common/VeltrinButton.h"
#include "windows/gladiators/equipment/FighterDetailItemSelect.h"

// The items for one place of a gladiator, over the lower part of its page.
class FighterDetailItemsOverlay : public Component {
 public:
  using Gladiator = std::shared_ptr<FighterData>;
  static Event<bool, SlotType> onOpenClose;
  static Event<EquipableType> OnWeaponsViewed;  // the player has seen what there is of that kind
  DESCRIBED_CLASS(FighterDetailItemsOverlay)

  void Open(const Gladiator& fighter, FighterStats& stats, SlotType place);  // again for the same place: closes
  void Close();
  void Refresh(FighterStats& stats);  // the gladiator wears something else now; rows stay where they are
  SlotType Place() const { return slot; }

 protected:
  void OnCreate() override;

 private:
  RowList<FighterDetailItemSelect> itemsList;
  Ref<Text> itemTypeTxt;
  Ref<VeltrinButton> closeBtn;
  Gladiator fighter_;
  SlotType slot = SlotType::Generic;
};
