#pragma once
#include "services/Reply.h"

// Parts of the game that its store sends after it, by name. Here they are folders beside the game's assets, laid out
// like them. Answers come in a later frame.
class AssetPacks {
 public:
  static AssetPacks& Get();
  bool waitsForWifi = false;  // until the player lets the store use a connection that costs him something
  bool mayUseMobileData = true;

  void Fetch(const std::string& pack, Reply<bool> done);  // false: it can't be had
  void AskForMobileData();
  int TimesAsked() const { return timesAsked_; }

 private:
  void Answer();
  std::vector<std::pair<std::string, Reply<bool>>> pending_;
  int timesAsked_ = 0;
};
