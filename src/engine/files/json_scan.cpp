/*
 * Decodes texts that contain escapes and words the final fault message. String goes over to
 * Unescape at the first backslash; from there plain runs are copied and Escape turns one escape
 * after another into UTF-8. The reading functions move the shared at_, so it stands just behind
 * what was read.
 */
#include "engine/files/json_scan.h"

std::string JsonScanner::Fault() const {
  std::string where = "line " + std::to_string(1 + std::count(start_, faultAt_, '\n'));
  return where + (path_.empty() ? "" : ", " + path_) + ": " + fault_;
}

bool JsonScanner::Unescape(const char* from, std::string_view& text, std::string& room) {
  room.assign(from, at_);
  for (;;) {
    const char* special = FindSpecial<false>(at_, end_);
    room.append(at_, special);
    at_ = special;
    if (at_ == end_) return Fail("a text does not end");
    char c = *at_++;
    if (c == '"') break;
    if (c != '\\') return Fail("a control character stands in a text");
    if (!Escape(room)) return false;
  }
  if (!IsUtf8(room)) room = RepairUtf8(room);
  // text now views room, so it holds only until room changes.
  text = room;
  return true;
}

bool JsonScanner::Escape(std::string& room) {
  char c = at_ < end_ ? *at_++ : '\0';
  switch (c) {
    case '"':
    case '\\':
    case '/':
      room += c;
      return true;
    case 'b':
      room += '\b';
      return true;
    case 'f':
      room += '\f';
      return true;
    case 'n':
      room += '\n';
      return true;
    case 'r':
      room += '\r';
      return true;
    case 't':
      room += '\t';
      return true;
    case 'u':
      break;
    default:
      return Fail("unknown escape in a text");
  }
  uint32_t unit = 0, low = 0;
  if (!HexUnit(unit)) return Fail("a \\u needs four hexadecimal digits");
  if (unit >= 0xD800 && unit < 0xDC00) {
    const char* before = at_;
    if (IsWord("\\u") && HexUnit(low) && low >= 0xDC00 && low < 0xE000)
      unit = 0x10000 + ((unit - 0xD800) << 10) + (low - 0xDC00);
    else
      at_ = before;
  }
  AppendUtf8(room, unit);
  return true;
}

bool JsonScanner::HexUnit(uint32_t& unit) {
  if (end_ - at_ < 4) return false;
  auto [after, error] = std::from_chars(at_, at_ + 4, unit, 16);
  // from_chars stops early at a wrong digit, as in 12G4, so the end is compared too.
  if (error != std::errc() || after != at_ + 4) return false;
  at_ += 4;
  return true;
}
