/*
 * Holds the current language and turns keys into the text on the screen. All state sits in one
 * static object whose version grows with each change; Words keeps the version of its cached text
 * and asks the source again when the two differ. The values then go in through FillIn.
 */
#include "engine/ui/words.h"

#include <set>

#include "engine/base/letters.h"
#include "engine/base/log.h"
#include "engine/paint/letters.h"
#include "engine/paint/text.h"

namespace {
struct Spoken {
  Language::Source source;
  std::string code = "EN";
  bool rightToLeft = false;
  // Starts above the 0 in a new Words, so that its first Get looks the key up.
  uint32_t version = 1;
  std::set<std::string, std::less<>> missing;
  void Change() {
    ++version;
    missing.clear();
  }
};
Spoken& Now() {
  static Spoken now;
  return now;
}
// Arabic in an Arabic sentence needs no bounds; with them FriBidi sets the next value the wrong way round.
bool HasLettersToTheLeft(std::string_view value) {
  std::u32string letters = ToLetters(value);
  return std::any_of(letters.begin(), letters.end(), ::IsRightToLeft);
}
}  // namespace

namespace Language {
void SetSource(Source source) {
  Now().source = std::move(source);
  Now().Change();
}
void Set(std::string code, bool rightToLeft) {
  // Must come first, since the next line moves the code away.
  SetTextLanguage(code);
  Now().code = std::move(code);
  Now().rightToLeft = rightToLeft;
  Now().Change();
}
const std::string& Code() { return Now().code; }
bool IsRightToLeft() { return Now().rightToLeft; }
void FillIn(std::string& text, std::string_view place, const std::string& value) {
  for (size_t at = 0; (at = text.find(place, at)) != std::string::npos;) {
    std::string whole = value;
    size_t end = at + place.size();
    if (IsRightToLeft() && !HasLettersToTheLeft(value)) {
      // In "+[VALUE]%" the value 5 becomes "+5%" as one piece: the start moves back over the plus
      // and the end past the percent sign.
      if (at > 0 && text[at - 1] == '+') whole = text[--at] + whole;
      if (end < text.size() && text[end] == '%') whole += text[end++];
      // U+2068 and U+2069 open and close a Unicode isolate, which keeps the order inside apart
      // from the sentence.
      whole = "\u2068" + whole + "\u2069";
    }
    text.replace(at, end - at, whole);
    // Goes on behind the inserted text; a value that contains the place itself would otherwise be
    // filled in without end.
    at += whole.size();
  }
}
uint32_t Version() { return Now().version; }
bool IsMissing(std::string_view key) { return Now().missing.contains(key); }
}  // namespace Language

Words Words::Key(std::string key, std::vector<std::string> values) {
  Words words(std::move(key));
  words.values_ = std::move(values);
  words.isKey_ = true;
  return words;
}

Words Words::Name(Words words) {
  words.isName_ = true;
  return words;
}

const std::string& Words::Get() const {
  if (!isKey_) return text_;
  if (language_ == Language::Version()) return shown_;
  language_ = Language::Version();
  auto text = Now().source ? Now().source(text_) : std::nullopt;
  // The insertion succeeds only the first time, so a key is logged once until the language or the
  // source changes.
  if (!text && Now().source && Now().missing.insert(text_).second)
    Log::Warning("[WARNING] No text for {0} in {1}", text_, Now().code);
  // Without a text the key itself is shown.
  shown_ = text.value_or(text_);
  for (size_t i = 0; i < values_.size(); ++i)
    Language::FillIn(shown_, i == 0 ? "[VALUE]" : "[VALUE" + std::to_string(i) + "]", values_[i]);
  return shown_;
}

std::string type_detail::TextForm<Words>::To(const Words& words) {
  // Only the text and whether it is a key are written; values and the name mark are not part of
  // this form.
  return words.IsKey() ? "@" + words.Source() : words.Source();
}
bool type_detail::TextForm<Words>::From(Words& words, std::string_view text) {
  words = text.starts_with('@') ? Words::Key(std::string(text.substr(1))) : Words(std::string(text));
  return true;
}
