/*
 * Declares the component behind the floating combat texts: tunable colours and a base time,
 * handlers for the feedback events, and a private store of icons that wait for a label. The
 * handlers all show their text through Show, and an image has to be set before the damage or life
 * label that is to carry it.
 */
#pragma once
#include "engine/base/colour.h"
#include "engine/world/component.h"
#include "rules/fight/CombatFeedback.h"

class FloatingLabelManager;

// Tells what happens to fighters in short texts on their bodies: damage and how it came about, healing, what was
// blocked, dodged or shrugged off. Skills leave their icons for the next number that they cause.
class QevLabelManager : public Component {
 public:
  using NextLabelImageType = CombatFeedback::NextImage;
  // Multiplied by the share given to Show before it is handed on.
  float animTime = 1.5f;
  Colour backColor = Colour::Hex(0xff6a3d);
  Colour blockColor = Colour::Hex(0x8fe3d8);
  Colour criticColor = Colour::Hex(0xffd75f);
  Colour trapColor = Colour::Hex(0xe0a0ff);
  Colour wallColor = Colour::Hex(0xe9cf9c);
  Colour defaultColor = Colour::Hex(0xff7a5e);
  // Overrides even criticColor when the damage is exactly 0.
  Colour absorbedColor = Colour::Hex(0xcfc3ae);
  // Also the colour of immunity, interruption and bare icons.
  Colour conditionToOtherColor = Colour::Hex(0xfff3d6);
  Colour conditionToMyselfColor = Colour::Hex(0xb9e070);
  Colour addHealthColor = Colour::Hex(0xb9e070);
  DESCRIBED_CLASS(QevLabelManager)

  void ShowDamageLabel(Object& target, float damage, AttackTypes attackType, bool isCritic, DamageTypes damageType);
  void ShowLifeLabel(Object& target, float quantity);
  void ShowConditionLabel(Object& target, const DamageConditionEntry& condition);
  void ShowInmuneLabel(Object& target, const DamageConditionEntry& condition, bool byModifiers);
  void ShowIcon(Object& target, const std::string& icon, const std::string& text);
  void ShowInterrumptedLabel(Object& target);
  void SetNextImageForLabel(Object& target, const std::string& image, NextLabelImageType type);
  std::vector<std::string> ConsumeNextImageForLabel(Object& target, NextLabelImageType type);

 protected:
  void OnCreate() override;

 private:
  // One entry for each pair of target and type.
  struct Waiting {
    Ref<Object> target;
    NextLabelImageType type;
    std::vector<std::string> images;
  };
  void Show(const std::string& text, Colour colour, Object& target, bool group, std::vector<std::string> icons,
            float share = 1);
  // Looked up in OnCreate; while it is null, Show does nothing.
  FloatingLabelManager* labelManger_ = nullptr;
  std::vector<Waiting> nextImageForLabelRegistry_;
};
