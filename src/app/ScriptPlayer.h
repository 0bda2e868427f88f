#pragma once
#include "app/Script.h"
#include "engine/standard.h"

class Game;

// Does one step after the other as a person would: looks for what is named, waits a moment for it to come to rest, and
// presses the screen where it lies. Whatever covers it is pressed instead, and that is a failure.
class ScriptPlayer {
 public:
  explicit ScriptPlayer(Game& game) : game_(game) {}
  // Empty when it went well, otherwise what was wrong.
  std::string Do(const ScriptStep& step);

 private:
  // Lets time pass until the condition holds; false when the patience is over or the window was closed.
  bool WaitUntil(const std::function<bool()>& condition, double seconds);
  void Wait(double seconds);
  // In pixels, once it has come to rest; none after a while, and then the fault says why.
  std::optional<vec2> FindPlace(const std::string& name, std::string& fault);
  std::string Press(const std::string& place);
  void Press(vec2 pixel);
  std::string Drag(const std::string& from, const std::string& to);
  std::string Hold(const std::string& place);  // the second button stays down while he does other things
  std::string Turn(const std::string& wheel);
  std::string Type(const std::string& text);
  std::string Cheat(const ScriptStep& step);
  // Does what the trainer asks for until he is silent.
  std::string Follow(double seconds, const std::string& album);  // a picture of each press, where one is named
  std::string TakePicture(const std::string& path, const std::vector<std::string>& manner);
  // Numbered pictures in a folder, at an even pace however long each of them takes.
  std::string CaptureVideoScreenShots(const ScriptStep& step);
  // Pictures on screens of each shape; tells of texts that are cut and of controls that overlap.
  std::string LookOnAllShapes(const std::string& name);
  std::string Look(const std::string& text, bool wanted, double seconds);

  Game& game_;
};
