/*
 * Turns combat feedback events into floating labels over their targets. OnCreate looks up the
 * FloatingLabelManager and subscribes the handlers, which choose text, colour and icons and pass
 * them to Show. Icons can arrive ahead of their number: SetNextImageForLabel stores them by target
 * and type, and the next damage or life label for that pair takes them out.
 */
#include "windows/fight/playing/QevLabelManager.h"

#include "core/texts/LocalizationManager.h"
#include "rules/matches/CombatManager.h"
#include "windows/common/floats/FloatingLabelManager.h"

DESCRIBE(QevLabelManager) {
  type.Base<Component>();
  FIELDS(animTime, backColor, blockColor, criticColor, trapColor, wallColor, defaultColor, absorbedColor,
         conditionToOtherColor, conditionToMyselfColor, addHealthColor);
}

namespace {
// An empty key isn't looked up and gives no text.
std::string Localized(const std::string& key) {
  return key.empty() ? "" : LocalizationManager::getInstance().GetText(key);
}
// Rounds to the nearest, halves away from zero: 12.5 becomes 13.
std::string WholeNumber(float value) { return std::to_string(int(std::round(value))); }
std::string KeyOf(DamageTypes type) { return "_" + std::string(EnumName(type)); }
std::string IconOf(const DamageConditionEntry& entry) {
  return entry.damageCondition ? entry.damageCondition->icon : "";
}
}  // namespace

void QevLabelManager::OnCreate() {
  labelManger_ = Get<FloatingLabelManager>();
  using Feedback = CombatFeedback;
  Feedback::ShowDamageLabel.Add(this, &QevLabelManager::ShowDamageLabel);
  Feedback::ShowLifeLabel.Add(this, &QevLabelManager::ShowLifeLabel);
  Feedback::ShowConditionLabel.Add(this, &QevLabelManager::ShowConditionLabel);
  Feedback::ShowInmuneLabel.Add(this, &QevLabelManager::ShowInmuneLabel);
  Feedback::ShowIcon.Add(this, &QevLabelManager::ShowIcon);
  Feedback::ShowInterrumptedLabel.Add(this, &QevLabelManager::ShowInterrumptedLabel);
  Feedback::SetNextImageForLabel.Add(this, &QevLabelManager::SetNextImageForLabel);
}

void QevLabelManager::Show(const std::string& text, Colour colour, Object& target, bool group,
                           std::vector<std::string> icons, float share) {
  // IconOf gives an empty string where there is no condition, so blanks are dropped before the
  // label is built.
  std::erase(icons, "");
  if (labelManger_) labelManger_->ShowLabel(text, colour, target, animTime * share, group, std::move(icons));
}

void QevLabelManager::ShowDamageLabel(Object& target, float damage, AttackTypes attackType, bool isCritic,
                                      DamageTypes damageType) {
  struct Look {
    Colour colour;
    std::string key;
  };
  Look look{defaultColor, ""};
  switch (attackType) {
    case AttackTypes::BACK:
      look = {backColor, "_BACK"};
      break;
    case AttackTypes::COUNTER:
      look = {blockColor, "_COUNTER"};
      break;
    case AttackTypes::BLOCK:
      look = {blockColor, "_BLOCK"};
      break;
    case AttackTypes::TRAP:
      look = {trapColor, "_TRAP"};
      break;
    case AttackTypes::WALL:
      look = {wallColor, "_WALL"};
      break;
    case AttackTypes::DODGE:
      look = {blockColor, "_DODGE"};
      break;
    default:
      break;
  }
  // A critical hit takes over the colour but keeps the words of a special attack: a critical BACK
  // hit has criticColor and "_BACK".
  if (isCritic) look = {criticColor, look.key.empty() ? "_CRITIC" : look.key};
  // Only these four kinds can read as absorbed; a BLOCK, DODGE or COUNTER of 0 keeps its own
  // words. As this follows the critical check, a critical hit of 0 reads as absorbed too.
  bool canBeAbsorbed = attackType == AttackTypes::NORMAL || attackType == AttackTypes::BACK ||
                       attackType == AttackTypes::TRAP || attackType == AttackTypes::WALL;
  if (canBeAbsorbed && damage == 0) look = {absorbedColor, "DAMAGE_ABSORBED"};
  if (look.key.empty() && damageType != DamageTypes::NONE) look.key = KeyOf(damageType);
  std::string words = Localized(look.key);
  // Damage of 12.4 gives "12 " and the words, while 0 gives the words alone. Stored icons are used
  // up either way.
  Show(damage != 0 ? WholeNumber(damage) + " " + words : words, look.colour, target, false,
       ConsumeNextImageForLabel(target, NextLabelImageType::DAMAGE));
}

void QevLabelManager::ShowLifeLabel(Object& target, float quantity) {
  Show("+" + WholeNumber(quantity), addHealthColor, target, false,
       ConsumeNextImageForLabel(target, NextLabelImageType::LIFE));
}

void QevLabelManager::ShowConditionLabel(Object& target, const DamageConditionEntry& condition) {
  if (!condition.damageCondition) return;
  Show(Localized(KeyOf(condition.damageCondition->damageType)),
       condition.targetIsExecuter ? conditionToMyselfColor : conditionToOtherColor, target, true, {IconOf(condition)});
}

void QevLabelManager::ShowInmuneLabel(Object& target, const DamageConditionEntry& condition, bool byModifiers) {
  // Passes on half of animTime, which is 0.75 at its default.
  Show(Localized(byModifiers ? "_IMMUNE" : "_SAVED"), conditionToOtherColor, target, false, {IconOf(condition)}, 0.5f);
}

void QevLabelManager::ShowIcon(Object& target, const std::string& icon, const std::string& text) {
  Show(text, conditionToOtherColor, target, false, {icon});
}

void QevLabelManager::ShowInterrumptedLabel(Object& target) {
  Show(Localized("_INTERRUPTED"), conditionToOtherColor, target, false, {});
}

void QevLabelManager::SetNextImageForLabel(Object& target, const std::string& image, NextLabelImageType type) {
  auto& all = nextImageForLabelRegistry_;
  // Consuming empties an entry's images but leaves the entry, so those whose target is gone are
  // erased here.
  std::erase_if(all, [](const Waiting& w) { return !w.target; });
  auto found = std::find_if(all.begin(), all.end(), [&](auto& w) { return w.target == &target && w.type == type; });
  if (found == all.end()) found = all.insert(all.end(), {target, type, {}});
  // An image set twice before its label appears is kept once, at its first place in the order.
  if (std::find(found->images.begin(), found->images.end(), image) == found->images.end())
    found->images.push_back(image);
}

std::vector<std::string> QevLabelManager::ConsumeNextImageForLabel(Object& target, NextLabelImageType type) {
  // The exchange leaves an empty list behind, so a second label straight after gets no icons.
  for (Waiting& w : nextImageForLabelRegistry_)
    if (w.target == &target && w.type == type) return std::exchange(w.images, {});
  return {};
}
