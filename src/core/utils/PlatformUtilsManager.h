#pragma once
#include "engine/standard.h"

// The few questions about the device and the installed game that the game asks.
class PlatformUtilsManager {
 public:
  enum class DeviceType { Phone, Tablet };
  static std::string GetAppID();
  static std::string GetBundleVersion();
  static std::string GetBundleID();
  static DeviceType GetDeviceType() { return DeviceType::Tablet; }
  static uint64_t GetFileSystemFreeSpace();  // bytes; more than enough where nobody can tell
  static bool IsAccessibilityEnabled() { return false; }
  static bool IsCloudSavingEnabled() { return false; }
  static void OpenAppInStore();
};
