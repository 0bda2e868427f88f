/*
 * Keeps small named values in memory and in one JSON file in the data folder. Every function of
 * Preferences goes through With, which takes the lock and loads the file when the folder is not
 * the one last read. Setters change memory and raise isChanged; Flush alone writes.
 */
#include "engine/files/preferences.h"

#include <mutex>

#include "engine/base/log.h"
#include "engine/files/files.h"
#include "engine/files/json.h"

namespace {
// std::less<> lets find take a string_view without building a string for it.
template <class T>
using Values = std::map<std::string, T, std::less<>>;

// A key stands in one of the three.
struct StoredPreferences {
  Values<int> whole;
  Values<float> numbers;
  Values<std::string> texts;
  DESCRIBED(StoredPreferences)
};
DESCRIBE(StoredPreferences) { FIELDS(whole, numbers, texts); }

struct Store {
  std::mutex lock;
  std::string folder;  // that the values were read from
  bool isChanged = false;
  StoredPreferences values;
};

std::string PathIn(const std::string& folder) { return folder + "/preferences.json"; }

bool ReadFrom(const std::string& path, StoredPreferences& values) {
  auto text = Files::Read(path);
  if (!text) return false;
  std::string error;
  // Parsing goes into read first, so a broken file leaves values untouched.
  StoredPreferences read;
  if (!FromJson(*text, read, &error)) return Log::Error("Cannot read {0}: {1}", path, error), false;
  values = std::move(read);
  return true;
}

void Load(Store& store) {
  store.folder = Files::DataFolder();
  store.isChanged = false;
  store.values = {};
  std::string path = PathIn(store.folder);
  // Flush hands this .old path to Files::Replace; it is tried when the main file is absent or
  // cannot be parsed.
  if (!ReadFrom(path, store.values)) ReadFrom(path + ".old", store.values);
}

Store& TheStore() {
  static Store store;
  return store;
}

// use runs under a lock that the same thread cannot take twice, so it must not call a function of
// Preferences.
template <class Use>
auto With(Use use) {
  Store& store = TheStore();
  std::lock_guard guard(store.lock);
  if (store.folder != Files::DataFolder()) Load(store);
  return use(store);
}

template <class T>
T Get(Values<T> StoredPreferences::*values, std::string_view key, T otherwise) {
  return With([&](Store& store) {
    auto found = (store.values.*values).find(key);
    // The value is copied while the lock is held.
    return found == (store.values.*values).end() ? otherwise : found->second;
  });
}

bool Erase(Store& store, std::string_view key) {
  auto from = [&](auto& values) {
    auto found = values.find(key);
    return found != values.end() && (values.erase(found), true);
  };
  // This is | and not ||, which would stop at the first map that had the key.
  return from(store.values.whole) | from(store.values.numbers) | from(store.values.texts);
}

template <class T>
void Set(Values<T> StoredPreferences::*values, std::string_view key, T value) {
  With([&](Store& store) {
    // Keeps a key in one map: after SetInt("a", 3) and SetFloat("a", 0.5f), GetInt("a") gives its
    // default.
    Erase(store, key);
    (store.values.*values)[std::string(key)] = std::move(value);
    store.isChanged = true;
  });
}
}  // namespace

namespace Preferences {
int GetInt(std::string_view key, int otherwise) { return Get(&StoredPreferences::whole, key, otherwise); }
float GetFloat(std::string_view key, float otherwise) { return Get(&StoredPreferences::numbers, key, otherwise); }
std::string GetText(std::string_view key, std::string otherwise) {
  return Get(&StoredPreferences::texts, key, std::move(otherwise));
}
void SetInt(std::string_view key, int value) { Set(&StoredPreferences::whole, key, value); }
void SetFloat(std::string_view key, float value) { Set(&StoredPreferences::numbers, key, value); }
void SetText(std::string_view key, std::string value) { Set(&StoredPreferences::texts, key, std::move(value)); }

bool Has(std::string_view key) {
  return With([&](Store& store) {
    return store.values.whole.contains(key) || store.values.numbers.contains(key) || store.values.texts.contains(key);
  });
}
void Delete(std::string_view key) {
  With([&](Store& store) { store.isChanged |= Erase(store, key); });
}
void DeleteAll() {
  With([](Store& store) {
    store.values = {};
    store.isChanged = true;
  });
}

void Flush() {
  With([](Store& store) {
    if (!store.isChanged) return;
    std::string error, path = PathIn(store.folder);
    // A failed write leaves isChanged true, so the next Flush tries again.
    store.isChanged = !Files::Replace(path, ToJson(store.values, {.indented = true}), path + ".old", &error);
    if (store.isChanged) Log::Error("{0}", error);
  });
}
void Reload() { With(Load); }
}  // namespace Preferences
