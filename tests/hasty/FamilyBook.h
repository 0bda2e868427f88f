#pragma once
#include "FamilyDevice.h"

// What a family has done, and where it must be found: in the city of whoever has done it, on his device and on the
// server, unless he gave it up for another city.
class FamilyBook {
 public:
  explicit FamilyBook(std::string server) : server_(std::move(server)) {}
  void Earn(const std::string& deed, const DeviceView& device) { owners_[deed] = device.player; }
  // He has been asked, and lets go what the other city lacks: on this device, or on the server and so everywhere.
  void Choose(const FamilyDevice& device, bool takesOther);
  void Lose(const FamilyDevice& device);  // what only the device had
  // What is wrong on a device or on the server, or nothing.
  std::string Check(const DeviceView& before, const FamilyDevice& device) const;
  std::string CheckServer();
  bool HasMore(const DeviceView& device) const;  // the server

 private:
  using Deeds = std::set<std::string>;
  const Deeds& OnServer(const std::string& player) const;

  const std::string server_;                   // its file
  std::map<std::string, Deeds> cities_;        // that it has, by player
  std::map<std::string, std::string> owners_;  // by deed; none: nobody knows him yet
  std::map<const FamilyDevice*, Deeds> givenUp_;
  Deeds givenUpByServer_;
  std::map<std::string, std::pair<std::string, Deeds>> read_;  // by player: his city as it came, and what is in it
};
