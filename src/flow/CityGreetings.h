#pragma once
#include "engine/world/component.h"

// What the player hears by himself when he comes home and nothing else is going on: one thing after the other.
class CityGreetings : public Component {
 public:
  static constexpr float AFTER = 0.9f;  // seconds of quiet; a lesson that is due begins sooner
  DESCRIBED_CLASS(CityGreetings)

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  size_t next_ = 0;  // of what waits at the door
  float quiet_ = 0;
};
