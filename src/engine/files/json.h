#pragma once
#include "engine/base/type.h"

// Described values as JSON text and back. Members stand in order of declaration under their field names; null members
// are left out; unknown members are ignored; absent ones keep the value that the record was made with.
struct JsonStyle {
  bool indented = false;
  bool typeTags = false;        // "$type" first in every object, lists as {"$type", "$values"}
  bool enumNames = false;       // enumerations as names; keys of maps are always names
  bool withTransient = false;
};

std::string ToJson(const Type& type, const void* value, const JsonStyle& style = {});
// Fills the value; a fault is explained with its place, and what was read before it stays.
bool FromJson(std::string_view text, const Type& type, void* value, std::string* error = nullptr);

template <class T>
std::string ToJson(const T& value, const JsonStyle& style = {}) {
  if constexpr (std::is_base_of_v<Described, T>)
    return ToJson(value.GetType(), value.Start(), style);
  else
    return ToJson(TypeOf<T>(), &value, style);
}
template <class T>
bool FromJson(std::string_view text, T& value, std::string* error = nullptr) {
  if constexpr (std::is_base_of_v<Described, T>)
    return FromJson(text, value.GetType(), value.Start(), error);
  else
    return FromJson(text, TypeOf<T>(), &value, error);
}
