#pragma once
#include "engine/standard.h"

// The loudspeakers. Renders sounds on a thread of its own and follows the world's sources once a frame.
class SoundOutput {
 public:
  // None where nothing can be heard; the error says why, and the game goes on in silence.
  static std::unique_ptr<SoundOutput> Open(std::string* error = nullptr);
  ~SoundOutput();
  SoundOutput(const SoundOutput&) = delete;
  void Update(float seconds);
  void Pause(bool paused);
  void Forget();       // what was rendered, after recipes have changed
  int Voices() const;  // that sound now, with those that die away

 private:
  struct Inner;
  explicit SoundOutput(std::unique_ptr<Inner> inner);
  std::unique_ptr<Inner> inner_;
};
