#pragma once
#include "engine/ui/rows.h"
#include "windows/gladiators/equipment/ConsumableChoice.h"

class Image;
class SurfaceButton;
class Text;
class Thumbnail;
class VeltrinButton;

// A consumable that is used when it is pressed.
class FighterDetailConsumableSelect : public Component {
 public:
  DESCRIBED_CLASS(FighterDetailConsumableSelect)
  void Initialize(const ConsumableChoice& choice, FighterData& fighter);

 protected:
  void OnCreate() override;

 private:
  void OnTouch(Object&);
  ConsumableChoice choice_;
  FighterData* fighter = nullptr;  // as long as the list is open
  Ref<Thumbnail> icon;
  Ref<Image> consumableTypeSprite;
  Ref<Text> value, nameTxt;
  Ref<VeltrinButton> infoButton;
};

// What the player can use on a gladiator, over the lower part of its page.
class FighterDetailConsumablesOverlay : public Component {
 public:
  using Gladiator = std::shared_ptr<FighterData>;
  static Event<> onOpenClose;  // it has closed
  DESCRIBED_CLASS(FighterDetailConsumablesOverlay)
  bool Open(const Gladiator& fighter);  // false where there is nothing to use
  void Close();
  void Refresh();  // rows stay in their order until it closes

 protected:
  void OnCreate() override;

 private:
  RowList<FighterDetailConsumableSelect> itemsList;
  Ref<VeltrinButton> closeBtn;
  std::vector<ConsumableChoice> choices_;
  Gladiator fighter_;
};
