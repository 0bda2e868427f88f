#pragma once
#include "data/enums/BodyPartType.h"
#include "data/gladiators/FighterData.h"
#include "engine/world/component.h"

// The gladiator who tries on other looks, turning in the picture that this stands beside. While something on his
// head is chosen it is close; helmet and weapons are laid down for all but his clothes, and these for his tattoos.
class CustomizationDetailView : public Component {
 public:
  using Gladiator = std::shared_ptr<FighterData>;
  DESCRIBED_CLASS(CustomizationDetailView)

  void ShowGladiator(const Gladiator& fighter);  // on a later frame; whoever was there goes
  void RefreshFighterSkin();                     // after a change of his looks
  void Focus(BodyPartType part, bool isHead);
  bool IsBusy() const { return !asyncId_.empty(); }
  void OnWindowClose();

 protected:
  void OnFrame() override;

 private:
  void OnFighterReady(Object& model);
  vec3 PlaceOfFocus() const;
  vec3 PlaceOfHead() const;  // where the model stands when its head fills the picture
  Gladiator fighter_;
  Ref<Object> model_;
  std::string asyncId_;
  vec3 wholePlace_{0};
  BodyPartType part_ = BodyPartType::Armor;
  bool isHead_ = false;
};
