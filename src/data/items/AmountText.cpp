/*
 * Reads a text from its end: an optional rarity, then the quantity, and what is left is the name,
 * which may itself hold spaces.
 */
#include "data/items/AmountText.h"

#include "engine/base/plain_text.h"

std::optional<AmountText> AmountText::Read(std::string_view text) {
  AmountText amount;
  auto takeLastWord = [&] {
    text = Trim(text);
    // Without a space, npos + 1 wraps to 0: a lone word leaves the name empty and Read fails.
    size_t start = text.rfind(' ') + 1;
    std::string_view word = text.substr(start);
    text = Trim(text.substr(0, start));
    return word;
  };
  std::string_view word = takeLastWord();
  if (auto rarity = EnumValue<Rarity>(word)) {
    amount.rarity = *rarity;
    word = takeLastWord();
  }
  amount.what = text;
  if (!ReadNumber(word, amount.quantity) || amount.what.empty()) return std::nullopt;
  return amount;
}
