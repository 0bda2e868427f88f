#pragma once
#include "engine/base/type.h"

// What a control says: plain words, or a key of the game's texts with the values that go into it. Texts by key follow
// the language by themselves. In layouts "@key" or plain words.
class Words {
 public:
  Words() = default;
  Words(std::string plain) : text_(std::move(plain)) {}
  Words(const char* plain) : text_(plain) {}
  static Words Key(std::string key, std::vector<std::string> values = {});
  // What somebody is called, or words that name him. They are never put in capitals: which those are depends on where
  // the name comes from.
  static Words Name(Words words);

  const std::string& Get() const;  // in the current language
  bool IsKey() const { return isKey_; }
  const std::string& Source() const { return text_; }
  bool IsName() const { return isName_; }
  bool IsEmpty() const { return text_.empty(); }
  bool operator==(const Words& other) const {
    return text_ == other.text_ && isKey_ == other.isKey_ && isName_ == other.isName_ && values_ == other.values_;
  }

 private:
  std::string text_;
  std::vector<std::string> values_;
  bool isKey_ = false, isName_ = false;
  mutable std::string shown_;
  mutable uint32_t language_ = 0;
};

namespace type_detail {
template <>
struct TextForm<Words> {
  static constexpr const char* Name = "words";
  static std::string To(const Words& words);
  static bool From(Words& words, std::string_view text);
};
}  // namespace type_detail

// The language of the screen, told by the game.
namespace Language {
// The text of a key, or none. [VALUE] stands for the first value, [VALUE1] for the second.
using Source = std::function<std::optional<std::string>(std::string_view key)>;
void SetSource(Source source);
// Everything on the screen changes at once.
void Set(std::string code, bool rightToLeft);
const std::string& Code();
bool IsRightToLeft();
// Puts a value wherever the text has that place. It keeps its own direction inside a sentence of another one, and with
// it a sign that stands beside it, as in "+[VALUE]%".
void FillIn(std::string& text, std::string_view place, const std::string& value);
uint32_t Version();                    // grows with each change
bool IsMissing(std::string_view key);  // was asked for in this language, and had no text
}  // namespace Language
