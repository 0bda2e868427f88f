#pragma once
#include "app/Game.h"
#include "data/resources/QevResourcesManager.h"
#include "flow/GameFSM.h"

struct GameData;

// The whole game without a display, in which one player's days pass.
class PlayedGame {
 public:
  explicit PlayedGame(std::string folder) : folder_(std::move(folder)) {}
  void Open();  // or opens anew, as after the night
  void GoTo(DateTime when);
  void GoHome();
  void Pass(double seconds);
  template <class Test>
  bool Until(Test test, double seconds = 60) {
    for (int i = 0; i < int(seconds * 60) && !test(); ++i) game_->Frame();
    return test();
  }
  bool IsOpen() const { return bool(game_); }
  void Frame() { game_->Frame(); }
  void Tap();  // in the middle
  static bool IsIn(const FSM::FSMState& state);
  static bool IsHome();
  static DateTime Now() { return DeviceClock::UtcNow(); }

 private:
  std::string folder_;
  std::unique_ptr<Game> game_;
};

constexpr ResourceTypes BASIC_RESOURCES[] = {ResourceTypes::GOLD, ResourceTypes::WOOD, ResourceTypes::STONE,
                                             ResourceTypes::IRON};
GameData& Mine();
int Held(ResourceTypes type);
int RoomFor(ResourceTypes type);
bool HasStatueToOpen();
