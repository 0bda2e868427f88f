#pragma once
#include "windows/common/thumbnails/Thumbnail.h"

// The jester who runs the carnival's wheel. He shows what he thinks of the player's luck.
class SpinCharacterController : public Component {
 public:
  enum class Mood { Idle, Talk, Win, Lose };
  DESCRIBED_CLASS(SpinCharacterController)
  void Show(Mood mood);

 protected:
  void OnCreate() override;

 private:
  Ref<Thumbnail> idle, talk, win, lose;  // one picture each, of which one is seen
  std::optional<Mood> mood_;
};
