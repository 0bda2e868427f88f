#pragma once
#include "engine/base/type.h"

// Described values as JSON text and back. Members stand in order of declaration under their field names; null members
// are left out; unknown members are ignored; absent ones keep the value that the record was made with.
// A pointer that holds another kind than it was declared with says so in "$type". Links are not written.
struct JsonStyle {
  bool indented = false;
  bool typeTags = false;   // "$type" first in every object, lists as {"$type", "$values"}
  bool enumNames = false;  // enumerations as names; keys of maps are always names
  bool withTransient = false;
  bool nulls = false;        // null members are written
  bool mapsAsLists = false;  // {"keyData": [...], "valueData": [...]}
};

enum class JsonSource {
  Program,  // written by this program or a peer of it
  People,   // unknown members are faults, "type" names a class, and any value may be written as its plain text;
            // members whose name starts with "//" are notes, and "like" is the asset store's
};

std::string ToJson(const Type& type, const void* value, const JsonStyle& style = {});
// Fills the value from any of the styles; a fault is explained with its place, and what was read before it stays.
// Lists and maps that are given replace what was there.
bool FromJson(std::string_view text, const Type& type, void* value, std::string* error = nullptr,
              JsonSource source = JsonSource::Program);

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

// Any JSON value, kept as its text until someone knows what it should be.
struct AnyJson {
  std::string text = "null";
  template <class T>
  static AnyJson From(const T& value) {
    return {ToJson(value)};
  }
  template <class T>
  bool To(T& value) const {
    return FromJson(text, value);
  }
  bool operator==(const AnyJson&) const = default;
};

namespace type_detail {
template <>
struct TextForm<AnyJson> {
  static constexpr const char* Name = "json";
  static constexpr bool IsJson = true;
  static std::string To(const AnyJson& json) { return json.text; }
  static bool From(AnyJson& json, std::string_view text) {
    json.text = text;
    return true;
  }
};
}  // namespace type_detail
