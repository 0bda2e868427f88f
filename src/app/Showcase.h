#pragma once
#include "app/Game.h"
#include "engine/sound/source.h"

// One asset alone, with sample values: made again whenever a file of the assets changes, or written as a picture.
class Showcase {
 public:
  Showcase(Game& game, const Options& options) : game_(game), options_(options) {}
  int Run();  // the exit code

 private:
  struct Kind {
    std::string folder, ending;
    std::string (Showcase::*show)(const std::string& path);  // returns what went wrong
  };
  static const std::vector<Kind>& Kinds();
  std::string Show();
  std::string ShowSound(const std::string& path);
  std::string ShowInScene(const std::string& path);
  std::string ShowTemplate(const std::string& path);
  std::string Write();

  Game& game_;
  const Options& options_;
  Ref<Object> shown_;
  SoundClip* sound_ = nullptr;
};
