#pragma once
#include "engine/files/json.h"

// How a whole record stands in a table of the server: its JSON, deflated, encrypted with the saves' pass phrase, in
// Base64. Any thread.
namespace PlayFabDataModule {
std::string PrepareSaveData(std::string_view json);
// What such a text holds. Any other text comes back as it is: earlier games wrote plain JSON.
std::string Unpack(std::string_view text);

// A new record where the text is empty.
template <class T>
T LoadData(std::string_view text, std::string* error = nullptr) {
  T record;
  if (text.empty()) return record;
  std::string json = Unpack(text), inner;
  if (json.starts_with('"') && FromJson(json, inner)) json = inner;
  FromJson(json, record, error);
  return record;
}
}  // namespace PlayFabDataModule
