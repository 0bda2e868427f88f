/*
 * Answers questions about the app and device from the services' Device. Each answer has a fallback
 * for when the services don't exist: empty text, unlimited space, or a logged error instead of the
 * store.
 */
#include "core/utils/PlatformUtilsManager.h"

#include <limits>

#include "engine/base/log.h"
#include "services/Device.h"
#include "services/Services.h"

namespace {
// Asks for existence first and gives null without services, which each caller has to check.
Device* ThisDevice() { return Services::Exist() ? &Services::Get().device : nullptr; }
}  // namespace

std::string PlatformUtilsManager::GetAppID() { return GetBundleID(); }
std::string PlatformUtilsManager::GetBundleID() { return ThisDevice() ? ThisDevice()->GetFacts().package : ""; }
std::string PlatformUtilsManager::GetBundleVersion() { return ThisDevice() ? ThisDevice()->GetFacts().version : ""; }

uint64_t PlatformUtilsManager::GetFileSystemFreeSpace() {
  int64_t free = ThisDevice() ? ThisDevice()->FreeSpace() : -1;
  // A negative size means unknown. The largest number lets checks for enough space pass then,
  // where a plain cast of -1 is avoided as a special case.
  return free < 0 ? std::numeric_limits<uint64_t>::max() : uint64_t(free);
}

void PlatformUtilsManager::OpenAppInStore() {
  if (ThisDevice())
    ThisDevice()->OpenStorePage();
  else
    Log::Error("Cannot open app");
}
