#pragma once
#include "services/Reply.h"

struct GameData;

// What the save manager needs of the online layer, which plugs itself in. Everything runs on the main thread.
class CloudSaves {
 public:
  virtual ~CloudSaves() = default;
  virtual bool IsReady() const = 0;             // reachable, and the player is logged in
  virtual bool IsUnderMaintenance() const = 0;  // the staff works on this save
  // Enough time has passed since the last one; those that are forced don't ask.
  virtual bool IsUploadWelcome() const { return true; }
  // The game's JSON as it was written to the device.
  virtual void UploadSaveGame(std::shared_ptr<const std::string> json, bool force, const std::string& playerId,
                              Reply<bool> answer) = 0;
  virtual void SaveSnapshot(const std::string& base64, Reply<bool> answer) = 0;
  // Whether the text has the current form, and the text; an empty one when there is none.
  virtual void DownloadSaveGameByUploadId(const std::string& uploadId, Reply<bool, const std::string&> answer) = 0;
  // A save in an older form; none when it is none.
  virtual std::shared_ptr<GameData> ReadOlderSave(const std::string& text) = 0;
};
