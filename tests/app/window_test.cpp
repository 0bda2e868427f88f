/*
 * Runs the program in a window of SDL's offscreen driver and feeds it events made by hand. An
 * event that is pushed only waits in SDL's queue until the next Frame takes it, so the tests push,
 * call Frame and then look at the world, the screen or the input. Where something depends on how a
 * game starts or ends, the test drops the game and builds another with options of its own.
 */
#include <SDL.h>
#include <gtest/gtest.h>

#include <cstring>
#include <filesystem>

#include "app/Game.h"
#include "data/player/DeveloperMode.h"
#include "engine/files/background.h"
#include "engine/files/files.h"
#include "engine/input/input.h"

namespace {
// The program as a player has it, with a window that nobody sees.
class GameWindowTest : public testing::Test {
 protected:
  GameWindowTest() {
    // Both variables must be set before the game is made, since SDL and OpenAL choose their
    // drivers when they are opened.
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("ALSOFT_DRIVERS", "null", 1);
    Options options;
    options.width = 640;
    options.height = 360;
    game = std::make_unique<Game>(options);
    game->Begin();
    game->Frame();
  }
  // This switch belongs to the process and would outlast the test. The body runs before the
  // members are destroyed, so the game still exists here.
  ~GameWindowTest() override { Background::SetThreaded(false); }
  void Tell(SDL_WindowEventID what) {
    SDL_Event e{};
    e.type = SDL_WINDOWEVENT;
    e.window.event = Uint8(what);
    SDL_PushEvent(&e);
  }
  std::unique_ptr<Game> game;
};

TEST_F(GameWindowTest, MinimisingPausesTheGameAndClosingEndsIt) {
  double before = World::Get().screen.time;
  Tell(SDL_WINDOWEVENT_MINIMIZED);
  EXPECT_TRUE(game->Frame());
  EXPECT_TRUE(game->IsPaused());
  // A paused game still has its frames, and Frame still returns true, but the world's time stands
  // still. Only quitting makes Frame return false.
  EXPECT_EQ(World::Get().screen.time, before);
  Tell(SDL_WINDOWEVENT_RESTORED);
  EXPECT_TRUE(game->Frame());
  EXPECT_FALSE(game->IsPaused());
  EXPECT_GT(World::Get().screen.time, before);
  SDL_Event quit{};
  quit.type = SDL_QUIT;
  SDL_PushEvent(&quit);
  EXPECT_FALSE(game->Frame());
}

TEST_F(GameWindowTest, TheFirstPictureOfAnotherSizeIsLaidOutForIt) {
  SDL_SetWindowSize(Screen::Get()->Window(), 800, 600);
  // A single frame has to do: it must take over the new size before it lays anything out, or its
  // picture would still have the old shape.
  game->Frame();
  EXPECT_EQ(Ui::Get().Screen().pixels, vec2(800, 600));
  EXPECT_EQ(Screen::Size(), vec2(800, 600));
}

TEST_F(GameWindowTest, HandsReachTheInputInPixels) {
  SDL_Event e{};
  e.type = SDL_MOUSEBUTTONDOWN;
  e.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .state = SDL_PRESSED, .x = 100, .y = 50};
  SDL_PushEvent(&e);
  game->Frame();
  EXPECT_TRUE(Input::Get().IsHeld(World::Get().screen));
  EXPECT_EQ(Input::Get().Position(), vec2(100, 50));
  e.type = SDL_KEYDOWN;
  e.key = {.type = SDL_KEYDOWN, .state = SDL_PRESSED, .keysym = {.sym = SDLK_ESCAPE}};
  SDL_PushEvent(&e);
  game->Frame();
  // Escape reaches the game as Key::Back.
  EXPECT_TRUE(Input::Get().IsHeld(World::Get().screen, Key::Back));
  // A lost window holds nothing down.
  Tell(SDL_WINDOWEVENT_FOCUS_LOST);
  game->Frame();
  game->Frame();
  EXPECT_FALSE(Input::Get().IsHeld(World::Get().screen));
  EXPECT_FALSE(Input::Get().IsHeld(World::Get().screen, Key::Back));
}

// Its end is never told: later fingers would all be second ones.
TEST_F(GameWindowTest, ATouchThatTheSystemTakesAwayIsForgotten) {
  auto touch = [&](SDL_FingerID finger, float x) {
    SDL_Event e{};
    // SDL gives the place of a finger as a share of the window, from 0 to 1, and not in pixels as
    // for the mouse.
    e.tfinger = {.type = SDL_FINGERDOWN, .fingerId = finger, .x = x, .y = 0.5f};
    SDL_PushEvent(&e);
    game->Frame();
  };
  touch(7, 0.25f);
  Tell(SDL_WINDOWEVENT_FOCUS_LOST);
  game->Frame();
  game->Frame();
  touch(8, 0.75f);
  EXPECT_TRUE(Input::Get().IsHeld(World::Get().screen));
  // The position follows finger 8, so it counts as the first one although no end of finger 7 was
  // ever pushed. In a window of 640x360 that is 480,180.
  EXPECT_EQ(Input::Get().Position(), vec2(0.75f, 0.5f) * Screen::Size());
}

TEST_F(GameWindowTest, ACommandIsUnderstoodOnEveryKeyboard) {
  std::string heard;
  Scope listens;
  Input::Get().onEvent.Add(&listens, [&](const InputEvent& e) {
    if (e.what == InputEvent::KeyDown && e.key == Key::V) heard += "V";
    if (e.what == InputEvent::Text) heard += e.text;
  });
  auto press = [&](SDL_Keymod held) {
    SDL_SetModState(held);
    SDL_Event e{};
    e.type = SDL_KEYDOWN;
    // The key that is V by its place gives another letter on a Cyrillic layout. Only the scancode
    // still says V, so the game has to go by that.
    e.key = {.type = SDL_KEYDOWN, .state = SDL_PRESSED, .keysym = {.scancode = SDL_SCANCODE_V, .sym = U'м'}};
    SDL_PushEvent(&e);
    e = {};
    e.type = SDL_TEXTINPUT;
    strcpy(e.text.text, "м");
    SDL_PushEvent(&e);
    game->Frame();
    // SDL keeps this state for the whole process, so a held Ctrl would reach into the next press
    // and into later tests.
    SDL_SetModState(KMOD_NONE);
  };
  press(KMOD_LCTRL);
  // With Ctrl held the key is a command and its text is swallowed. Without it both arrive, which
  // adds "Vм".
  EXPECT_EQ(heard, "V");
  press(KMOD_NONE);
  EXPECT_EQ(heard, "VVм");
}

TEST_F(GameWindowTest, AKeyKeepsAPictureAmongADevelopersOwnAndNoneForPlayers) {
  namespace fs = std::filesystem;
  // Copied, because the pointer from getenv may no longer be good once setenv has changed the
  // variable. Of settings, only whether it was null is used later on.
  const std::string home = getenv("HOME") ? getenv("HOME") : "", other = Files::DataFolder() + "/home";
  const char* settings = getenv("XDG_CONFIG_HOME");
  const std::string config = settings ? settings : "";
  fs::create_directories(other + "/Pictures");
  fs::create_directories(other + "/Bilder");
  setenv("HOME", other.c_str(), 1);
  // Otherwise the user's own settings folder would be asked instead of .config in the home made
  // here.
  unsetenv("XDG_CONFIG_HOME");
  auto expectIn = [&](const char* folder, size_t count) {
    SDL_Event e{};
    e.type = SDL_KEYDOWN;
    e.key = {.type = SDL_KEYDOWN, .state = SDL_PRESSED, .keysym = {.sym = SDLK_1}};
    SDL_PushEvent(&e);
    game->Frame();
    auto kept = Files::List(other + folder);
    ASSERT_EQ(kept.size(), count) << folder;
    for (const std::string& name : kept) EXPECT_TRUE(name.starts_with("Carvalon ") && name.ends_with(".png")) << name;
  };
  // Without this function the next game is a player's, and the key must leave no picture. It is
  // put back below before the developer's game is made.
  auto tools = std::exchange(DeveloperMode::DoCheat(), nullptr);
  // Dropped first, since make_unique would build the new game while the old one still lives.
  game.reset();
  game = std::make_unique<Game>(Options{.width = 640, .height = 360});
  expectIn("/Pictures", 0);
  DeveloperMode::DoCheat() = tools;
  game.reset();
  game = std::make_unique<Game>(Options{.width = 640, .height = 360});
  expectIn("/Pictures", 1);
  EXPECT_TRUE(Files::Write(other + "/.config/user-dirs.dirs",
                           "# Folders\nXDG_MUSIC_DIR=\"$HOME/Musik\"\nXDG_PICTURES_DIR=\"$HOME/Bilder\"\n"));
  // No new game is made before this, so the folder has to be looked up again at each picture, and
  // $HOME in the file's value has to be filled in.
  expectIn("/Bilder", 1);
  setenv("HOME", home.c_str(), 1);
  if (settings) setenv("XDG_CONFIG_HOME", config.c_str(), 1);
}

// Whoever looks at an asset or plays a script is not the one whom the reminders wait for.
TEST_F(GameWindowTest, OnlyAPlayersReturnTakesTheRemindersBack) {
  std::string reminders = Files::DataFolder() + "/reminders.json";
  auto outlast = [&](const Options& options) {
    // The old game must be gone before the file is written, so that only the start and end of the
    // new one can take it away.
    game.reset();
    EXPECT_TRUE(Files::Write(reminders, "{}"));
    game = std::make_unique<Game>(options);
    game.reset();
    return Files::Exists(reminders);
  };
  EXPECT_TRUE(outlast({.show = "layouts/SyncWindow"}));
  EXPECT_TRUE(outlast({.fight = "0"}));
  EXPECT_TRUE(outlast({.script = "a"}));
  EXPECT_TRUE(outlast({.headless = true}));
  // Plain options are those of a player; each of the four games above differs from them in one
  // option.
  EXPECT_FALSE(outlast({}));
}
}  // namespace
