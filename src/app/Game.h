#pragma once
#include "app/Options.h"
#include "app/ScreenShotTaker.h"
#include "engine/files/download.h"
#include "engine/paint/painter.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "engine/sound/output.h"
#include "engine/ui/ui.h"
#include "engine/world/world.h"
#include "services/standins/StandIns.h"

// One run of the program, from the first scene to the end: the world, what is outside it, and what a person sees and
// hears of it.
class Game {
 public:
  explicit Game(const Options& options);
  ~Game();
  Game(const Game&) = delete;

  void Begin();  // the first scene
  // One picture. False once the player has closed the window.
  bool Frame();
  void Run();
  void Close();  // as the window's own button: who would lose something is asked first
  bool IsClosed() const { return isClosed_; }

  void Pause(bool paused);
  bool IsPaused() const { return isPaused_; }
  // Time goes on everywhere but in the game.
  void Sleep(double seconds);
  double Age() const { return age_; }  // seconds since it began, pauses included
  bool TakePicture(const std::string& path, std::string* error = nullptr, const ScreenShotTaker::Shot& shot = {}) {
    return screenShots_.TakeScreenshot(path, shot, error);
  }
  void SetSize(int width, int height);  // of the screen, in pixels
  void ForgetAssets();                  // after their files have changed
  StandIns& Outside() { return *outside_; }

 private:
  struct Folders {
    explicit Folders(const Options& options);
  };
  std::string OpenScreen(bool visible);  // what went wrong, if anything
  void ShowEmblem();
  std::optional<Picture> Look(const ScreenShotTaker::Shot& shot, std::string* error);
  void Draw(bool withWindows = true);
  bool FollowWindow();
  double WaitForNextPicture();
  void GiveBackMemory();

  Options options_;
  Folders folders_;
  World world_;
  Scope scope_;
  std::unique_ptr<StandIns> outside_;
  std::unique_ptr<Screen> screen_;
  std::unique_ptr<Renderer> renderer_;
  std::unique_ptr<Painter> painter_;
  std::unique_ptr<SoundOutput> sound_;
  ScreenShotTaker screenShots_{[this](auto& shot, std::string* error) { return Look(shot, error); }};
  bool isPaused_ = false;
  bool isClosed_ = false;
  bool isFullScreen_ = false;
  bool draws_ = false;
  double lastPicture_ = 0;
  double age_ = 0;
  std::string scene_;
  double cameAt_ = 0, givesBackAt_ = 0;        // when it came, and when unneeded memory goes back next
  std::unique_ptr<ScriptedDownloads> cutOff_;  // while the network is down
};
