/*
 * Wraps a bool in a type of its own and gives it a text form.
 */
#pragma once
#include "engine/base/type.h"

// A bool that can stand in lists.
struct Flag {
  bool on = false;
  Flag(bool on = false) : on(on) {}
  operator bool() const { return on; }
};

namespace type_detail {
template <>
struct TextForm<Flag> {
  static constexpr const char* Name = "flag";
  static constexpr bool IsJson = true;
  static std::string To(const Flag& flag) { return flag ? "true" : "false"; }
  static bool From(Flag& flag, std::string_view text) {
    // Text other than true turns the flag off, even when the result then reports a failure.
    flag.on = text == "true";
    return flag.on || text == "false";
  }
};
}  // namespace type_detail
