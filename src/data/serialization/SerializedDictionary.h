#pragma once
#include "engine/base/type.h"

// The dictionaries that stored text names in its type tags; the names stand there exactly so. Data assets have them as
// two parallel lists, keyData and valueData, which the reader takes for a map.
template <class K, class V>
struct SerializedDictionary : OrderedMap<K, V> {
  using OrderedMap<K, V>::OrderedMap;
};

#define DICTIONARY(Name, K, V)                              \
  struct Name : SerializedDictionary<K, V> {                \
    static constexpr const char* TypeName = #Name;          \
    using SerializedDictionary<K, V>::SerializedDictionary; \
  };
