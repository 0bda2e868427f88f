/*
 * Shows one gain as icon, amount and name, and shrinks in steps as room runs out; Set comes first,
 * since it clears the notice that TellNoRoom puts in place of the name.
 */
#include "windows/matches/GainedReward.h"

DESCRIBE(GainedReward) {
  type.Base<Component>();
  FIELDS(icon, amount, label);
}

void GainedReward::Set(const std::string& iconName, const std::string& amountText, const Words& name) {
  icon->icon = iconName;
  amount->text = amountText;
  label->text = name;
  label->tone = Tone::Second;
  hasNoRoom_ = false;
}

void GainedReward::TellNoRoom() {
  label->text = Words::Key("NO_ROOM");
  label->tone = Tone::Loss;
  hasNoRoom_ = true;
}

void GainedReward::Fit(RewardsRoom room) {
  constexpr float ICON = 50, SMALL_ICON = 34, GAP = 10, SMALL_GAP = 4, SMALL_TEXT = 22;
  bool isSmall = room == RewardsRoom::Little;
  icon->size = vec2(isSmall ? SMALL_ICON : ICON);
  amount->textSize = isSmall ? SMALL_TEXT : 0;
  Get<Rect>()->gap = isSmall ? SMALL_GAP : GAP;
  // The notice stays visible even in the forms that drop names.
  label->object->SetActive(hasNoRoom_ || room == RewardsRoom::Enough);
}
