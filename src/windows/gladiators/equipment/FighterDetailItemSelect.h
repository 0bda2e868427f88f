#pragma once
#include "windows/gladiators/equipment/GladiatorEquipment.h"
#include "windows/items/stores/QevItemSlotBase.h"

// An item to choose: whether the gladiator may wear it, and whether it would make him stronger.
class FighterDetailItemSelect : public QevItemSlotBase {
 public:
  using Choice = GladiatorEquipment::Choice;
  static Event<const GladiatorEquipment::Item&> onSelectItem;  // none: what is worn is taken off
  DESCRIBED_CLASS(FighterDetailItemSelect)
  void Initialize(const Choice& choice);
  const Choice& Shown() const { return choice_; }
  bool Bears(const std::string& id) const { return choice_.item && choice_.item->id == id; }

 protected:
  void OnCreate() override;

 private:
  void OnTouch(Object&);
  Choice choice_;
  Ref<Image> arrowImg;
  Ref<Text> arrowParent;
  Ref<Rect> equippedText;
};
