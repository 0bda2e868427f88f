/*
 * Writes numbers and lists of names with the marks and forms held in FigureStyle::current. Grouped
 * and Decimal make the digits, and Money and Percent put them into a form at its [VALUE] mark. A
 * changed style shows only in text made afterwards.
 */
#include "engine/base/figures.h"

#include "engine/base/numbers.h"

FigureStyle FigureStyle::current;

namespace {
std::string FilledIn(std::string form, const std::string& number) {
  constexpr std::string_view PLACE = "[VALUE]";
  size_t at = form.find(PLACE);
  return at == std::string::npos ? form : form.replace(at, PLACE.size(), number);
}

// The whole part of a number ends at `end`.
void Group(std::string& text, size_t end) {
  // Going from right to left, an insertion never shifts the places still to come: 1234567 gets its
  // marks at 4 and then at 1. The minus is not a digit to group after, so -123 stops at once, with
  // `at` and `first` both 1.
  for (int at = int(end) - 3, first = text.starts_with('-'); at > first; at -= 3)
    text.insert(size_t(at), FigureStyle::current.group);
}
}  // namespace

std::string Grouped(int64_t number) {
  std::string text = std::to_string(number);
  Group(text, text.size());
  return text;
}

std::string Signed(int64_t number) { return (number > 0 ? "+" : "") + Grouped(number); }

std::string Decimal(double number, int places) {
  double unit = std::pow(10.0, places);
  char text[64];
  std::snprintf(text, sizeof text, "%.*f", places, std::nearbyint(number * unit) / unit);
  std::string shown = text;
  const size_t point = std::min(shown.find('.'), shown.size());
  if (point < shown.size()) {
    // Only text with a point loses zeros, or 100 would become 1.
    shown.erase(shown.find_last_not_of('0') + 1);
    if (shown.back() == '.') shown.pop_back();
    if (point < shown.size()) shown.replace(point, 1, FigureStyle::current.point);
  }
  Group(shown, point);
  // A small negative rounds to minus zero: -0.04 with one place is printed as "-0.0" and cut to
  // "-0".
  return shown == "-0" ? "0" : shown;
}

std::string Money(double dollars) {
  int64_t cents = std::llround(dollars * 100);
  // Adding 100 and dropping the first digit keeps a leading zero: 405 cents give 105, then "05".
  std::string rest = std::to_string(100 + std::abs(cents % 100)).substr(1);
  return FilledIn(FigureStyle::current.money, Grouped(cents / 100) + FigureStyle::current.point + rest);
}

std::string Percent(double fraction, int places) {
  std::string number = Decimal(fraction * 100, places);
  // Where the sign of percent comes first, a minus stands before it.
  bool isNegative = number.starts_with('-');
  return (isNegative ? "-" : "") + FilledIn(FigureStyle::current.percent, number.substr(isNegative));
}

std::string SignedPercent(double fraction) { return (fraction > 0 ? "+" : "") + Percent(fraction); }

std::string Hours(double hours) { return Decimal(hours, 1) + "h"; }

std::string Listed(const std::vector<std::string>& names) {
  std::string all;
  for (const std::string& name : names) all += (all.empty() ? "" : FigureStyle::current.list) + name;
  return all;
}
