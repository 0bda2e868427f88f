#pragma once
#include <set>

#include "Fate.h"
#include "Process.h"
#include "engine/base/type.h"

struct GameData;

// What a person sees who looks at a device.
struct DeviceView {
  bool hasCity = false, isFree = false;  // it is there; nothing lies over it
  bool isHome = false;                   // and nothing is under way
  bool isOnline = false, isSignedIn = false;
  std::string player;  // whose city it is
  std::string guest;   // whom the server takes it for
  std::string asks;    // CITY or ACCOUNT, while the player is to choose
  std::vector<std::string> deeds;
  static constexpr char CITY[] = "which city", ACCOUNT[] = "go to the account's city";
  std::set<std::string> Deeds() const { return {deeds.begin(), deeds.end()}; }
  DESCRIBED(DeviceView)
};

// A device of a family. While it is on, the game has a process of its own there.
class FamilyDevice {
 public:
  // `server`: the file in which the one server of all devices keeps everything.
  FamilyDevice(std::string folder, std::string server) : folder_(std::move(folder)), server_(std::move(server)) {}
  ~FamilyDevice() { TurnOff(); }

  // A step of Hands, or one of those in FamilyDevice.cpp. Tells how the game died of it, or nothing.
  std::string Do(const std::string& step, DateTime now);
  bool IsOn() const { return process_.has_value(); }
  bool IsConnected() const { return state_->fate.isOnline; }
  bool IsAway() const { return state_->isAway; }  // other programs have the word
  bool IsFull() const { return state_->isFull; }
  static std::set<std::string> DeedsIn(const GameData& game);  // what the family has done and bought in this city
  DeviceView view;                                             // after the last step

  // What outlives the game.
  struct State {
    Fate fate;
    double hoursAhead = 0;  // of the right time
    bool isFull = false, isAway = false;
  };

 private:
  void TurnOn();
  std::string TurnOff();

  const std::string folder_, server_;
  Shared<State> state_;
  std::optional<Process> process_;
  int line_ = -1;  // to the process
  FILE* answers_ = nullptr;
};
