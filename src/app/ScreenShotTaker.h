#pragma once
#include "engine/render/picture.h"

// Keeps what the screen shows in picture files.
class ScreenShotTaker {
 public:
  // Answers with the screen as it is now, or none and why.
  using Look = std::function<std::optional<Picture>(std::string* error)>;
  explicit ScreenShotTaker(Look look) : look_(std::move(look)) {}

  bool TakeScreenshot(const std::string& path, std::string* error = nullptr);
  void TakeScreenshot();  // for the player, among his own pictures; he is told where

 private:
  Look look_;
};
