#include "windows/matches/GainedReward.h"

DESCRIBE(GainedReward) {
  type.Base<Component>();
  FIELDS(icon, amount, label);
}

void GainedReward::Set(const std::string& iconName, const std::string& amountText, const Words& name) {
  icon->icon = iconName;
  amount->text = amountText;
  label->text = name;
}
