#pragma once
#include "data/storage/UploadCountdown.h"
#include "engine/base/ref.h"

// The city's way to the server. What is wanted there goes with the next save, one after the other; the countdown says
// when one is due that nobody wants.
class CitySender : public UploadCountdown {
 public:
  static constexpr int TIME_TO_RETRY_AFTER_UPLOAD_ERROR = 10;
  static constexpr int IS_UPLOADING_TIMEOUT = 10;

  struct Wish {
    bool isForced = false;  // also where the server has had the city lately
    std::string reason;     // it is counted under
    std::string playerId;
  };
  // All that is wanted goes together, under the last reason, once nobody has wanted more for that long.
  void Want(const Wish& wish, float quietSeconds = 0);
  bool HasWish() const { return wish_.has_value(); }
  bool WaitsForSave() const { return wish_ && quietSeconds_ <= 0 && !IsSending(); }
  // Why the save that is made now is sent; none where it stays on the device.
  std::optional<Wish> Take(bool mayBeDue);

  void Send(std::shared_ptr<const std::string> game, const Wish& wish, std::function<void(bool)> then);
  bool IsSending() const { return upload_ != nullptr; }
  void OnFrame(float step);

 private:
  struct Upload : Mortal {
    std::function<void(bool)> then;
    float seconds = 0;
  };
  void End(bool success);

  std::optional<Wish> wish_;
  float quietSeconds_ = 0;
  std::unique_ptr<Upload> upload_;  // an answer that comes too late finds it ended
};
