/*
 * Writes numbers as text; the signed forms put a plus before what the plain ones give.
 */
#include "core/texts/Figures.h"

#include "engine/base/numbers.h"

std::string Grouped(int64_t number) {
  std::string text = std::to_string(number);
  // 12480 gets its comma at 2, and the next place, -1, ends the loop. With a minus sign the loop
  // stops at 1, so -123 gets none.
  for (int at = int(text.size()) - 3, first = number<0; at> first; at -= 3) text.insert(size_t(at), ",");
  return text;
}
std::string Signed(int64_t number) { return (number > 0 ? "+" : "") + Grouped(number); }
std::string Percent(float fraction) { return std::to_string(RoundToEven(double(fraction) * 100)) + "%"; }
std::string SignedPercent(float fraction) { return (fraction > 0 ? "+" : "") + Percent(fraction); }
