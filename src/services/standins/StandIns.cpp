#include "services/standins/StandIns.h"

#include "engine/files/files.h"
#include "services/backend/BackendServer.h"

namespace {
Services* current = nullptr;
}

Services& Services::Get() { return *current; }
bool Services::Exist() { return current; }

StandIns::StandIns() : backend(queue_, network, Files::DataFolder() + "/backend.db") { current = &services_; }

StandIns::~StandIns() {
  if (current == &services_) current = nullptr;
}

void StandIns::TurnDeviceClock(double seconds) {
  // Advance gets the step, the backend the sum: two turns of 60 tell it 60, then 120.
  clockTurned_ += seconds;
  DeviceClock::Advance(TimeSpan::Seconds(seconds));
  backend.SetDeviceClockAhead(TimeSpan::Seconds(clockTurned_));
}
