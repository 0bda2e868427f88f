#include "engine/ui/words.h"

#include <set>

#include "engine/base/log.h"
#include "engine/paint/text.h"

namespace {
struct Spoken {
  Language::Source source;
  std::string code = "EN";
  bool rightToLeft = false;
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
void FillIn(std::string& text, const std::string& place, const std::string& value) {
  for (size_t at = 0; (at = text.find(place, at)) != std::string::npos; at += value.size())
    text.replace(at, place.size(), value);
}
}  // namespace

namespace Language {
void SetSource(Source source) {
  Now().source = std::move(source);
  Now().Change();
}
void Set(std::string code, bool rightToLeft) {
  SetTextLanguage(code);
  Now().code = std::move(code);
  Now().rightToLeft = rightToLeft;
  Now().Change();
}
const std::string& Code() { return Now().code; }
bool IsRightToLeft() { return Now().rightToLeft; }
std::string Inserted(std::string value) { return IsRightToLeft() ? "\u2068" + value + "\u2069" : value; }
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
  if (!text && Now().source && Now().missing.insert(text_).second)
    Log::Warning("[WARNING] No text for {0} in {1}", text_, Now().code);
  shown_ = text.value_or(text_);
  for (size_t i = 0; i < values_.size(); ++i) {
    FillIn(shown_, i == 0 ? "[VALUE]" : "[VALUE" + std::to_string(i) + "]", Language::Inserted(values_[i]));
  }
  return shown_;
}

std::string type_detail::TextForm<Words>::To(const Words& words) {
  return words.IsKey() ? "@" + words.Source() : words.Source();
}
bool type_detail::TextForm<Words>::From(Words& words, std::string_view text) {
  words = text.starts_with('@') ? Words::Key(std::string(text.substr(1))) : Words(std::string(text));
  return true;
}
