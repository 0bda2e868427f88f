#pragma once
#include "app/Game.h"
#include "data/player/CurrentGame.h"
#include "engine/base/log.h"
#include "engine/files/files.h"
#include "engine/input/input.h"
#include "engine/ui/reader.h"
#include "engine/ui/ui.h"
#include "flow/GameFSM.h"
#include "flow/SceneOperations.h"

// The whole game without a display, from its first scene on, with a data folder that outlives its starts.
class RunningGame : public testing::Test {
 protected:
  Log::Silence silence;
  static constexpr int LONGEST_START = 60 * 60;  // frames; on the map a boss may speak first
  ~RunningGame() override { game.reset(); }
  void Start() {
    game.reset();
    Options options;
    options.headless = true;
    options.experienced = isExperienced;
    options.dataFolder = folder;
    game = std::make_unique<Game>(options);
    game->Begin();
  }
  void Pass(double seconds) {
    for (int i = 0; i < int(std::lround(seconds * 60)); ++i) game->Frame();
  }
  template <class Test>
  bool PassUntil(Test test) {
    for (int i = 0; i < LONGEST_START && !test(); ++i) game->Frame();
    return test();
  }
  // As a person sees it: the cover is gone, and the door can be pressed.
  static bool IsInCity() {
    return ScreenReader::Find("missions") && !SceneOperations::IsTransitionAcitve() && GameFSM::Instance &&
           IsIn(GameFSM::Instance->cityState) && !CurrentGame::isStartingUp;
  }
  static bool IsIn(const FSM::FSMState& state) {
    return GameFSM::Instance && GameFSM::Instance->fsm && GameFSM::Instance->fsm->GetCurrentState() == &state;
  }
  bool ReachesCity() { return PassUntil(IsInCity); }
  bool ComesToCity() {
    Start();
    return ReachesCity();
  }

  // What isn't there may be in the city's menu, or behind it.
  void Press(const char* name) {
    auto menu = ScreenReader::Find("xBtn");
    if (menu && !menu->covered && !ScreenReader::Find(name)) PressSeen("xBtn"), Pass(0.5);
    PressSeen(name);
  }
  void PressSeen(const char* name) {
    auto seen = ScreenReader::Find(name);
    ASSERT_TRUE(seen && !seen->covered) << name << "\n" << ScreenReader::Describe();
    vec2 at = Ui::Get().ToPixel(seen->area.Middle());
    Input::Get().Press(at);
    Pass(0.1);
    Input::Get().Release(at);
    Pass(0.3);  // a button acts when it has moved
  }
  void Press(Key key) {
    Input::Get().KeyDown(key);
    Pass(0.05);
    Input::Get().KeyUp(key);
    Pass(0.5);
  }

  bool isExperienced = true;  // otherwise a new player is taken by the hand
  std::string folder = Files::DataFolder() + "/running-game";
  std::unique_ptr<Game> game;
  Scope scope;
};
