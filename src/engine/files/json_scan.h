#pragma once
#include <bit>
#include <charconv>
#include <cstring>

#include "engine/base/utf8.h"

// The first byte of a JSON text that needs care: a quote, a backslash, a control character, or with HighToo one that
// is not ASCII. Eight bytes at a time.
template <bool HighToo>
const char* FindSpecial(const char* at, const char* end) {
  constexpr uint64_t ONES = 0x0101010101010101, HIGH = 0x8080808080808080;
  auto zeroIn = [](uint64_t v) { return (v - ONES) & ~v; };
  for (; end - at >= 8; at += 8) {
    uint64_t v;
    std::memcpy(&v, at, 8);
    uint64_t found = zeroIn(v ^ ONES * '"') | zeroIn(v ^ ONES * '\\') | ((v - ONES * 0x20) & ~v);
    if (HighToo) found |= v;
    if (found & HIGH) return at + std::countr_zero(found & HIGH) / 8;
  }
  for (; at < end; ++at) {
    uint8_t c = uint8_t(*at);
    if (c == '"' || c == '\\' || c < 0x20 || (HighToo && c >= 0x80)) break;
  }
  return at;
}

// Walks through a JSON text. Every function that reads returns false after a fault, which is kept with its place.
class JsonScanner {
 public:
  explicit JsonScanner(std::string_view text) : start_(text.data()), at_(text.data()), end_(text.data() + text.size()) {
    if (text.starts_with("\xEF\xBB\xBF")) at_ += 3;
  }
  std::string Fault() const;  // "line 3, stalls[1].id: expected a number"

 protected:
  bool Fail(std::string fault) {
    if (fault_.empty()) {
      fault_ = std::move(fault);
      faultAt_ = at_;
    }
    return false;
  }
  // The place of a fault is put together on the way out.
  bool FailedIn(std::string_view member) {
    if (!fault_.empty())
      path_ = std::string(member.substr(0, 60)) + (path_.empty() || path_[0] == '[' ? "" : ".") + path_;
    return false;
  }

  void Blank() {
    while (at_ < end_ && (*at_ == ' ' || *at_ == '\n' || *at_ == '\r' || *at_ == '\t')) ++at_;
  }
  char Peek() {
    Blank();
    return at_ < end_ ? *at_ : '\0';
  }
  bool Is(char c) {
    if (Peek() != c) return false;
    ++at_;
    return true;
  }
  bool Expect(char c) { return Is(c) || Fail(std::string("expected ") + c); }
  bool IsWord(std::string_view word) {
    if (!std::string_view(at_, end_).starts_with(word)) return false;
    at_ += word.size();
    return true;
  }

  // Texts. Most have no escapes and are used where they stand.
  bool String(std::string_view& text, std::string& room) {
    if (Peek() != '"') return Fail("expected a text");
    const char* from = ++at_;
    bool isAscii = true;
    for (;;) {
      at_ = isAscii ? FindSpecial<true>(at_, end_) : FindSpecial<false>(at_, end_);
      if (at_ == end_) return Fail("a text does not end");
      if (*at_ == '"') break;
      if (*at_ == '\\') return Unescape(from, text, room);
      if (uint8_t(*at_) < 0x80) return Fail("a control character stands in a text");
      isAscii = false;
    }
    text = std::string_view(from, at_++);
    if (!isAscii && !IsUtf8(text)) text = room = RepairUtf8(text);
    return true;
  }
  // Calls use(name) for each member; it reads the value.
  template <class Use>
  bool Members(Use use) {
    if (!Expect('{') || !Enter()) return false;
    if (!Is('}')) {
      std::string room;
      std::string_view name;
      do {
        if (!String(name, room) || !Expect(':')) return false;
        if (!use(name)) return FailedIn(name);
      } while (Is(','));
      if (!Expect('}')) return false;
    }
    --depth_;
    return true;
  }
  template <class Use>
  bool Items(Use use) {
    if (!Expect('[') || !Enter()) return false;
    if (!Is(']')) {
      size_t i = 0;
      do
        if (!use(i)) return FailedIn('[' + std::to_string(i) + ']');
      while (++i, Is(','));
      if (!Expect(']')) return false;
    }
    --depth_;
    return true;
  }
  bool Enter() { return ++depth_ <= DEEPEST || Fail("too many levels"); }

  bool Skip() {
    switch (Peek()) {
      case '{':
        return Members([this](std::string_view) { return Skip(); });
      case '[':
        return Items([this](size_t) { return Skip(); });
      case '"': {
        std::string room;
        std::string_view text;
        return String(text, room);
      }
      case 't':
        return IsWord("true") || Fail("unknown word");
      case 'f':
        return IsWord("false") || Fail("unknown word");
      case 'n':
        return IsWord("null") || Fail("unknown word");
      default: {
        double number;
        return Number(number);
      }
    }
  }

  template <class T>
  bool Number(T& number) {
    const char* digits = at_ < end_ && *at_ == '-' ? at_ + 1 : at_;
    if (digits == end_ || *digits < '0' || *digits > '9')
      return Fail(at_ == end_ ? "the text ends early" : "expected a number");
    auto [after, error] = std::from_chars(at_, end_, number);
    if (error != std::errc()) return Fail("the number is out of range");
    at_ = after;
    return true;
  }

  const char* start_;
  const char* at_;
  const char* end_;
  int depth_ = 0;
  std::string fault_;

 private:
  // Deeper than any record of ours, shallow enough for every stack.
  static constexpr int DEEPEST = 100;
  bool Unescape(const char* from, std::string_view& text, std::string& room);
  bool Escape(std::string& room);
  bool HexUnit(uint32_t& unit);
  const char* faultAt_ = nullptr;
  std::string path_;
};
