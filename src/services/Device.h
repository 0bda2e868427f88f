#pragma once
#include "engine/base/event.h"

// What the device knows of itself, and its own pages.
class Device {
 public:
  struct Facts {
    std::string platform;  // "Linux"
    std::string system;    // with its version
    std::string name, model;
    std::string userName;
    std::string uniqueId;  // stays the same for one data folder
    std::string language;  // two letters, as the system speaks
    std::string country;   // two capital letters
    std::string package, version;
    int memoryMegabytes = 0;
  };
  virtual ~Device() = default;
  virtual const Facts& GetFacts() const = 0;
  virtual int64_t FreeSpace() const = 0;  // bytes where the player's data lies
  virtual void OpenStorePage() = 0;
  virtual bool OpenSettingsPage() = 0;  // the system's, where it is allowed what it may do; false when there is none
  virtual void MoveToBackground() = 0;
  virtual void KeepAwake(bool awake) = 0;  // the screen stays on though nobody touches it

  // For whoever owns the window.
  Event<> onMoveToBackground;
  Event<bool> onKeepAwake;
};
