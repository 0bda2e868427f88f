#pragma once
#include "services/Device.h"
#include "services/standins/StandIn.h"

// This machine. Facts may be changed by whoever tests another device.
class DeviceStandIn final : public Device, public StandIn {
 public:
  explicit DeviceStandIn(AnswerQueue& queue);
  static std::string SystemLanguage();  // its code
  static std::string SystemCountry();
  const Facts& GetFacts() const override { return facts; }
  int64_t FreeSpace() const override;
  void OpenStorePage() override { WriteDown("OpenStorePage"); }
  bool OpenSettingsPage() override;
  void MoveToBackground() override;
  void KeepAwake(bool awake) override;

  std::function<bool()> openSettings;  // for whoever runs the game: on his desktop; none: it is only written down
  Facts facts;
  std::optional<int64_t> freeSpace;  // instead of the disk's
};
