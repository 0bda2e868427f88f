/*
 * Runs the game frame by frame under a device clock that can be pushed ahead. Opening builds a
 * fresh game over the same data folder and waits until the city scene is settled, which is what
 * the other moves count as being home. Long spans are slept or skipped, and short ones are played.
 */
#include "PlayedGame.h"

#include "app/Options.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/PlayersOwn.h"
#include "engine/input/input.h"
#include "engine/ui/ui.h"
#include "flow/SceneOperations.h"
#include "rules/city/CityManager.h"

GameData& Mine() { return *CurrentGame::gameData; }
int Held(ResourceTypes type) { return QevResourcesManager::Instance->GetResource(type); }
int RoomFor(ResourceTypes type) { return QevResourcesManager::Instance->GetMaxCapacity(type); }
bool HasStatueToOpen() {
  return std::ranges::any_of(Mine().statuesOwned, [](auto& statue) { return statue.second > 0; });
}

void PlayedGame::Open() {
  // The old game goes before the new one is made; assigning over it would let both live at once.
  game_.reset();
  EndsWithPlayer::EndAll();
  Options options;
  options.headless = options.experienced = true;
  options.dataFolder = folder_;
  game_ = std::make_unique<Game>(options);
  game_->Begin();
  if (!Until(IsHome, 120)) throw std::runtime_error("the game does not reach the city");
}

void PlayedGame::GoTo(DateTime when) {
  double seconds = (when - Now()).TotalSeconds();
  // A moment already past changes nothing, so the clock does not run backwards.
  if (seconds <= 0) return;
  if (!game_) return DeviceClock::Advance(TimeSpan::Seconds(seconds));
  game_->Sleep(seconds);
  Until(IsHome);
}

void PlayedGame::GoHome() {
  if (IsHome()) return;
  SceneOperations::GoToCityScene();
  if (!Until(IsHome)) throw std::runtime_error("there is no way home");
}

void PlayedGame::Pass(double seconds) {
  constexpr double SEEN = 2;  // the rest is skipped
  // Ten seconds become a jump of eight and then 120 frames; half a second is just 30 frames.
  if (seconds > SEEN) DeviceClock::Advance(TimeSpan::Seconds(seconds - SEEN));
  for (int i = 0; i < int(std::ceil(std::min(seconds, SEEN) * 60)); ++i) game_->Frame();
}

void PlayedGame::Tap() {
  vec2 at = Ui::Get().ToPixel({640, 360});
  Input::Get().Press(at);
  // One frame runs between press and release, so the two do not fall together.
  game_->Frame();
  Input::Get().Release(at);
}

bool PlayedGame::IsIn(const FSM::FSMState& state) {
  GameFSM* flow = GameFSM::Instance;
  // States are compared by address, so only the flow's own state objects match.
  return flow && flow->fsm && flow->fsm->GetCurrentState() == &state && !SceneOperations::IsTransitionAcitve();
}
bool PlayedGame::IsHome() {
  return GameFSM::Instance && IsIn(GameFSM::Instance->cityState) && !CurrentGame::isStartingUp &&
         CityManager::Instance && CityManager::Instance->IsInitialized();
}
