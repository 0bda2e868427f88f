/*
 * Gives this device a random id, made on first use and kept in the preferences.
 */
#include "online/Uploader.h"

#include "engine/base/guid.h"
#include "engine/files/preferences.h"

const std::string& Uploader::ThisDevice() {
  static std::string id;
  id = Preferences::GetText(KEY);
  if (id.empty()) {
    Preferences::SetText(KEY, id = NewGuid());
    Preferences::Flush();
  }
  return id;
}
