/*
 * Puts a moment together from date parts and names, which come from localized lists of words
 * parted by spaces.
 */
#include "core/texts/MomentText.h"

#include <sstream>

namespace {
std::string NameOf(const std::string& namesKey, int index) {
  std::istringstream names(VeltrinLocalization::Get(namesKey));
  std::string name;
  // Index 2 reads three words and keeps the third. In a shorter list the last word read stays.
  for (int i = 0; i <= index; ++i) names >> name;
  return name;
}
}  // namespace

std::string FullMomentText(DateTime utc) {
  const DateTime local = utc.ToLocal();
  // Months count from 1 and the words from 0, hence the minus one.
  return VeltrinLocalization::Get("FIGURE_FULL_MOMENT", {NameOf("FIGURE_WEEKDAYS", local.DayOfWeek()),
                                                         local.Format("d"), NameOf("FIGURE_MONTHS", local.Month() - 1),
                                                         local.Format("yyyy"), local.Format("HH:mm:ss")});
}
