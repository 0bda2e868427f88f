#pragma once
#include "data/enums/BodyPartType.h"
#include "data/gladiators/FighterData.h"
#include "engine/world/component.h"

// The gladiator who tries on other looks, turning in the picture that this stands beside. While his hair or
// beard is chosen his head is close, without a helmet.
class CustomizationDetailView : public Component {
 public:
  using Gladiator = std::shared_ptr<FighterData>;
  DESCRIBED_CLASS(CustomizationDetailView)

  void ShowGladiator(const Gladiator& fighter);  // on a later frame; whoever was there is seen until then
  void RefreshFighterSkin();                     // after a change of his looks
  void Focus(BodyPartType part) { part_ = part; }
  bool IsBusy() const { return !asyncId_.empty(); }
  void OnWindowClose();

 protected:
  void OnFrame() override;

 private:
  void OnFighterReady(Object& model);
  void DropRequest();
  bool IsHead() const { return part_ == BodyPartType::Hair || part_ == BodyPartType::Beard; }
  vec3 PlaceOfFocus() const;
  vec3 PlaceOfHead() const;  // where the model stands when its head fills the picture
  Gladiator fighter_;
  Ref<Object> model_;
  std::string asyncId_;
  vec3 wholePlace_{0};
  BodyPartType part_ = BodyPartType::Armor;
};
