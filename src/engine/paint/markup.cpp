/*
 * Splits a text with tags into letters, each with the number of the span that holds its style. A
 * stack of open tags keeps the style in force. Opening or closing a tag appends a span, and each
 * letter takes the span that is last when it is read, so the order of appending matters.
 */
#include "engine/paint/markup.h"

#include <charconv>

#include "engine/paint/font.h"
#include "engine/paint/letters.h"
#include "engine/paint/theme.h"

namespace {
std::optional<Colour> ReadColour(std::string_view name) {
  static const std::map<std::string_view, uint32_t> plain = {
      {"white", 0xffffff},  {"black", 0x000000},  {"red", 0xff0000},  {"green", 0x008000},  {"blue", 0x0000ff},
      {"yellow", 0xffff00}, {"orange", 0xffa500}, {"grey", 0x808080}, {"purple", 0x800080}, {"cyan", 0x00ffff}};
  if (name.starts_with('#')) return Colour::Parse(name);
  // Plain names win over theme colours of the same name.
  if (auto found = plain.find(name); found != plain.end()) return Colour::Hex(found->second);
  if (TypeOf<Theme::Colours>().FindField(name)) return Theme::FindColour(name);
  return std::nullopt;
}

class Reader {
 public:
  // The bottom entry is the plain style and is never popped, so open_.back() exists at all times.
  Reader(Markup& out, float size) : out_(out), size_(size) { open_.push_back({"", {}}); }

  // Whether what stands between "<" and ">" was a tag.
  bool Take(std::string_view tag, int byte) {
    if (tag.starts_with('/')) return Close(tag.substr(1));
    size_t equals = tag.find('=');
    std::string_view name = tag.substr(0, equals);
    std::string_view value = equals == tag.npos ? "" : tag.substr(equals + 1);
    if (value.ends_with('/')) value.remove_suffix(1);
    if (value.size() > 1 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);
    // Starts from the enclosing style, so nested tags add to each other.
    Markup::Span span = open_.back().span;
    if (name == "b" && value.empty()) {
      span.bold = true;
    } else if (name == "size") {
      float number = 0;
      auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), number);
      if (error != std::errc() || !(number > 0) || number > 1000) return false;
      // Both forms are shares of the whole text's size, not of the enclosing tag's: with a size of
      // 16, "24" gives 1.5 and "80%" gives 0.8.
      span.size = end != value.data() + value.size() && *end == '%' ? number / 100 : number / size_;
    } else if (name == "color") {
      auto colour = ReadColour(value);
      if (!colour) return false;
      span.colour = int(out_.colours.size());
      out_.colours.push_back(*colour);
    } else if (name == "icon" && !value.empty()) {
      span.icon = int(out_.icons.size());
      out_.icons.emplace_back(value);
      out_.spans.push_back(span);
      out_.letters.push_back({ICON_LETTER, byte, int(out_.spans.size()) - 1});
      // An icon needs no closing tag. The enclosing style is appended again, or the letters after
      // it would carry the icon too.
      out_.spans.push_back(open_.back().span);
      return true;
    } else {
      return false;
    }
    open_.push_back({name, span});
    out_.spans.push_back(span);
    return true;
  }

 private:
  struct Open {
    std::string_view name;
    Markup::Span span;
  };
  bool Close(std::string_view name) {
    // Only the innermost tag can be closed. The count also keeps "</>" from matching the nameless
    // bottom entry.
    if (open_.size() < 2 || open_.back().name != name) return false;
    open_.pop_back();
    out_.spans.push_back(open_.back().span);
    return true;
  }
  Markup& out_;
  float size_;
  std::vector<Open> open_;
};
}  // namespace

Markup ReadMarkup(std::string_view text, bool rich, bool capitals, float size) {
  Markup out;
  out.letters.reserve(text.size());
  out.spans.emplace_back();
  Reader reader(out, size);
  for (size_t at = 0; at < text.size();) {
    int byte = int(at);
    if (rich && text[at] == '<') {
      size_t end = text.find('>', at);
      // A refused tag leaves nothing in the result, and its "<" is then read as a letter.
      if (end != text.npos && end - at < 60 && reader.Take(text.substr(at + 1, end - at - 1), byte)) {
        at = end + 1;
        continue;
      }
    }
    char32_t c = NextLetter(text, at);
    if (c == '\r') continue;
    int span = int(out.spans.size()) - 1;
    Capital letter = capitals ? ToCapital(c, TextLanguage()) : Capital{c};
    out.letters.push_back({letter.first, byte, span});
    if (letter.second) out.letters.push_back({letter.second, byte, span});
  }
  if (std::ranges::any_of(out.letters, [](const Markup::Letter& letter) { return IsRightToLeft(letter.c); }))
    for (Markup::Span& span : out.spans) span = {.icon = span.icon};
  return out;
}
