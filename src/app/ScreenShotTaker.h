#pragma once
#include "engine/input/key.h"
#include "engine/render/picture.h"

// Keeps what the screen shows in picture files.
class ScreenShotTaker {
 public:
  struct Shot {
    int resolutionMultiplier = 1;  // of the screen's size
    bool onlyScene = false;        // without windows
  };
  // Answers with the screen as it is now, or none and why.
  using Look = std::function<std::optional<Picture>(const Shot& shot, std::string* error)>;
  explicit ScreenShotTaker(Look look) : look_(std::move(look)) {}

  bool TakeScreenshot(const std::string& path, const Shot& shot, std::string* error = nullptr);
  void TakeScreenshot();  // among the developer's own pictures; he is told where
  void Answer(Key key);   // for developers: 1 takes a picture, 2 stops the scene's time or lets it go on

 private:
  Look look_;
};
