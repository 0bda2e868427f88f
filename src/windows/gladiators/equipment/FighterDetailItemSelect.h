#pragma once
#include "engine/base/event.h"
#include "engine/world/component.h"
#include "windows/gladiators/equipment/GladiatorEquipment.h"

class Image;
class Rect;
class Slot;
class Text;
class Thumbnail;
class VeltrinButton;

// An item to choose: what it is worth, and whether it would make the gladiator stronger.
class FighterDetailItemSelect : public Component {
 public:
  using Choice = GladiatorEquipment::Choice;
  static Event<const GladiatorEquipment::Item&> onSelectItem;  // none: what is worn is taken off
  DESCRIBED_CLASS(FighterDetailItemSelect)
  void Initialize(const Choice& choice);
  const Choice& Shown() const { return choice_; }

 protected:
  void OnCreate() override;

 private:
  void OnTouch(Object&);
  Routine DrawWhenPlaced();
  void ShowIcon(bool isSeen);
  Choice choice_;
  Ref<Slot> slot;
  Ref<Thumbnail> icon;
  Ref<Image> statImg, arrowImg;
  Ref<Text> valueTxt, arrowParent;
  Ref<Rect> equippedText;
  Ref<Object> isEspecial;  // it has more than one stat
  Ref<VeltrinButton> infoButton;
};
