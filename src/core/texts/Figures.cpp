#include "core/texts/Figures.h"

std::string Grouped(int64_t number) {
  std::string text = std::to_string(number);
  for (int at = int(text.size()) - 3, first = number<0; at> first; at -= 3) text.insert(size_t(at), ",");
  return text;
}
