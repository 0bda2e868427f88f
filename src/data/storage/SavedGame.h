#pragma once
#include "data/storage/ConversionMode.h"

struct GameData;
struct UserLocalData;

// What a start finds on the device.
struct SavedGame {
  std::shared_ptr<GameData> gameData;
  std::shared_ptr<UserLocalData> userSaveGame;
  bool isNew = true;  // nothing could be read: both records are new

  // The newest save that is whole. Damaged files that leave nothing to play with are put aside, not written over.
  static SavedGame Load();
};
