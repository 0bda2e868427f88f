/*
 * Plays the steps of a script on a running game as a person would, through the pointer, the wheel
 * and the keys. Do hands a step to its method, which answers with an empty string when it worked
 * and with a sentence when it did not. Nothing here sleeps: waiting means drawing frames of the
 * game until a condition holds or its time is up, measured by the game's age. Places given by name
 * are first looked for on the screen and turned into pixels, and input is followed by frames so
 * that the game can react before the next step.
 */
#include "app/ScriptPlayer.h"

#include <filesystem>
#include <iostream>

#include "app/Game.h"
#include "data/player/CurrentGame.h"
#include "data/player/DeveloperMode.h"
#include "engine/base/plain_text.h"
#include "engine/input/pointer.h"
#include "engine/ui/check.h"
#include "engine/ui/reader.h"
#include "flow/GameFSM.h"
#include "flow/SceneOperations.h"
#include "rules/map/MapBossInfo.h"
#include "rules/map/MapManager.h"
#include "rules/matches/CombatManager.h"
#include "tutorials/FirstCombatIntro.h"
#include "tutorials/Tutorial.h"
#include "tutorials/TutorialHelper.h"
#include "windows/common/VeltrinButton.h"

namespace {
constexpr double PATIENCE = 10;       // seconds that a person waits for something to appear
constexpr double PRESS = 0.08;        // that a finger stays down
constexpr double AFTER_PRESS = 0.35;  // before the next thing is done
constexpr vec2 MIDDLE = {640, 360};   // where the wheel turns
constexpr double AFTER_RESIZE = 0.5;  // until windows stand in their new places
constexpr double AFTER_WHEEL = 1;     // until the camera rests
// Moves between the two ends of a drag, one in each frame.
constexpr int DRAG_STEPS = 20;
constexpr double LONGEST_START = 120;  // of the game, or of a scene

// "640,360": a place on the canvas itself.
std::optional<vec2> ReadPoint(const std::string& text) {
  // A name that merely contains a comma is no point: unless both halves are numbers, it is looked
  // for on the screen as text.
  size_t comma = text.find(',');
  vec2 at;
  if (comma == std::string::npos || !ReadNumber(Trim(std::string_view(text).substr(0, comma)), at.x) ||
      !ReadNumber(Trim(std::string_view(text).substr(comma + 1)), at.y))
    return {};
  return at;
}

// Tells what the last look in FindPlace found wrong. The order matters: the others need something
// that was seen, and the last sentence is what remains when it was neither covered nor switched
// off.
std::string WhyNot(const std::string& name, const std::optional<Seen>& seen) {
  if (!seen) return "\"" + name + "\" is not on the screen";
  if (seen->covered) return "something lies over \"" + name + "\"";
  if (!seen->enabled) return "\"" + name + "\" is switched off";
  return "\"" + name + "\" does not keep still";
}
}  // namespace

std::string ScriptPlayer::Do(const ScriptStep& step) {
  using Kind = ScriptStep::Kind;
  switch (step.kind) {
    case Kind::Press:
      return Press(step.what);
    case Kind::Drag:
      return Drag(step.what, step.to);
    case Kind::Hold:
      return Hold(step.what);
    case Kind::Release:
      // Lets go where the second button's pointer is now, not where it was pressed, as it may have
      // moved since.
      Input::Get().Release(Input::Get().Position(Input::SecondButton), Input::SecondButton);
      Wait(AFTER_PRESS);
      return "";
    case Kind::Wheel:
      return Turn(step.what);
    case Kind::Type:
      return Type(step.what);
    case Kind::See:
      return Look(step.what, true, PATIENCE);
    case Kind::Gone:
      return Look(step.what, false, PATIENCE);
    case Kind::Until:
      return Look(step.what, true, step.seconds);
    case Kind::Wait:
      Wait(step.seconds);
      return "";
    case Kind::Clock:
      game_.Sleep(step.seconds);
      return "";
    case Kind::Follow:
      return Follow(step.seconds, step.words.empty() ? "" : step.words.front());
    case Kind::Offline:
    case Kind::Online:
      game_.Outside().network.SetUp(step.kind == Kind::Online);
      return "";
    case Kind::Server: {
      BackendStandIn& server = game_.Outside().backend;
      // The main way and the one for "staff" get the same setting. An empty what means a delay in
      // seconds, otherwise the number is the share of failures, such as 0.2.
      for (BackendStandIn* way : {&server, &server.WayOf("staff")})
        step.what.empty() ? way->delay = step.seconds : way->failsOften = float(step.seconds);
      return "";
    }
    case Kind::Pause:
    case Kind::Resume:
      game_.Pause(step.kind == Kind::Pause);
      return "";
    case Kind::Picture:
      // "home" and "home.png" both end up as home.png.
      return TakePicture(step.what.ends_with(".png") ? step.what : step.what + ".png", step.words);
    case Kind::Film:
      return CaptureVideoScreenShots(step);
    case Kind::Shapes:
      return LookOnAllShapes(step.what);
    case Kind::Cheat:
      return Cheat(step);
    case Kind::Kill:
    // These two leave the switch and get the fault below it.
    case Kind::Restart:
      break;
  }
  return "a running game can't do this by itself";
}

// The condition is asked before the clock, so one that already holds costs no frame, and it is
// asked once more after the frame in which time runs out. False means that the time is up or the
// window was closed.
bool ScriptPlayer::WaitUntil(const std::function<bool()>& condition, double seconds) {
  double end = game_.Age() + seconds;
  while (!condition())
    if (game_.Age() >= end || !game_.Frame()) return false;
  return true;
}

// The condition never holds, so the time runs out, or the wait ends early with the window.
void ScriptPlayer::Wait(double seconds) {
  WaitUntil([] { return false; }, seconds);
}

// A point such as "640,360" is taken at once, without a check of what is there. A name must be
// seen, uncovered, switched on and at rest within PATIENCE.
std::optional<vec2> ScriptPlayer::FindPlace(const std::string& name, std::string& fault) {
  if (auto point = ReadPoint(name)) return Ui::Get().ToPixel(*point);
  constexpr float STILL = 0.01f;  // what only grows and shrinks, like a pulse, is
  std::optional<Seen> seen;
  // No place to compare with yet, so a control has to be seen in two looks running before it
  // counts as still.
  vec2 before(-1);
  bool found = WaitUntil(
      [&] {
        seen = ScreenReader::Find(name);
        vec2 now = seen ? seen->area.Middle() : vec2(-1);
        bool rests = seen && glm::distance(now, before) < STILL;
        // Kept even when nothing was seen: a control that vanishes and comes back has to rest
        // anew. A middle that goes from 100 to 100.005 rests, one that goes to 100.5 does not.
        before = now;
        return rests && !seen->covered && seen->enabled && !VeltrinButton::IsResting(*seen);
      },
      PATIENCE);
  if (found) return Ui::Get().ToPixel(seen->area.Middle());
  fault = WhyNot(name, seen);
  return {};
}

std::string ScriptPlayer::Press(const std::string& place) {
  std::string fault;
  auto at = FindPlace(place, fault);
  // FindPlace writes the fault only when it finds nothing, so after a press it is still empty.
  if (at) Press(*at);
  return fault;
}

// The waits draw frames between down and up; without them both would reach the game in the same
// one.
void ScriptPlayer::Press(vec2 pixel) {
  Input::Get().Press(pixel);
  Wait(PRESS);
  Input::Get().Release(pixel);
  Wait(AFTER_PRESS);
}

// Presses where the lesson points until it has been silent for more than SILENCE. Silence counts
// only after a lesson has spoken; before that the loop goes on until the time is up, as the first
// lesson may come late.
std::string ScriptPlayer::Follow(double seconds, const std::string& album) {
  constexpr double SILENCE = 3;  // seconds
  constexpr vec2 WORDS_OF_BOSS{640, 235};
  const double reads = album.empty() ? 0.6 : 1.5;  // until the arrow rests
  const double end = game_.Age() + seconds;
  double silentSince = game_.Age();
  bool hasSpoken = false;
  int pressed = 0;
  while (game_.Age() < end) {
    // Waits first, so that the arrow stands still when it is asked for its place, and longer when
    // pictures are taken.
    Wait(reads);
    // A fight is the player's own affair, but for the first one, which is all lessons.
    const bool fights = CombatManager::Instance && CombatManager::Instance->IsInCombat() && !FirstCombatIntro::Instance;
    bool teaches = Tutorial::Instance && Tutorial::Instance->IsSomeTutorialActive() && !fights;
    hasSpoken |= teaches;
    // News on the map counts as speaking too, or the silence could end the walk just before the
    // next lesson.
    if (teaches || MapManager::ShowsNews()) silentSince = game_.Age();  // he speaks after the boss of a road
    const MapBossInfo* boss = MapManager::Instance ? MapManager::Instance->Boss() : nullptr;
    if (boss && boss->IsSpeaking()) Press(Ui::Get().ToPixel(WORDS_OF_BOSS));
    if (auto at = teaches ? TutorialHelper::Instance().WhereToPress() : std::nullopt) {
      // Taken before the press, while the arrow still shows. Adding 100 and dropping the first
      // digit gives two digits: the first picture is 101, so "-01". A picture that fails does not
      // stop the lesson.
      if (!album.empty()) game_.TakePicture(album + "-" + std::to_string(++pressed + 100).substr(1) + ".png", nullptr);
      Press(Ui::Get().ToPixel(*at));
    }
    if (hasSpoken && game_.Age() - silentSince > SILENCE) return "";
  }
  // Time ran out: either in the middle of lessons or without a single one.
  return hasSpoken ? "the lesson has not come to its end" : "nobody takes the player by the hand";
}

// The words may come in any order: "2x scene" doubles the size and leaves out the windows. One
// unknown word refuses the picture before anything is drawn.
std::string ScriptPlayer::TakePicture(const std::string& path, const std::vector<std::string>& manner) {
  constexpr int MOST = 8;
  ScreenShotTaker::Shot shot;
  for (const std::string& word : manner) {
    int times = 0;
    if (word == "scene")
      shot.onlyScene = true;
    else if (word.ends_with('x') && ReadNumber(std::string_view(word).substr(0, word.size() - 1), times) &&
             times >= 1 && times <= MOST)
      shot.resolutionMultiplier = times;
    else
      return "a picture can be 2x to 8x as large, or of the scene alone, but not \"" + word + "\"";
  }
  std::string error;
  return game_.TakePicture(path, &error, shot) ? "" : error;
}

std::string ScriptPlayer::CaptureVideoScreenShots(const ScriptStep& step) {
  constexpr double RATE = 30;
  std::error_code fault;
  // A failure here is not reported; the first picture then can't be written and says so.
  std::filesystem::create_directories(step.what, fault);
  std::string error;
  // Both ends are kept: 10 seconds give last = 300, which makes 301 pictures from shot0 to
  // shot300. The first is taken without waiting, and the first error ends the film.
  int last = int(std::ceil(step.seconds * RATE));
  for (int shot = 0; shot <= last && error.empty(); ++shot) {
    if (shot > 0) Wait(1 / RATE);
    error = TakePicture(step.what + "/shot" + std::to_string(shot) + ".png", step.words);
  }
  return error;
}

std::string ScriptPlayer::Drag(const std::string& from, const std::string& to) {
  std::string fault;
  auto start = FindPlace(from, fault);
  // Both ends are found before anything is pressed, so a fault leaves no finger down.
  auto end = start ? FindPlace(to, fault) : std::nullopt;
  if (!end) return fault;
  Input::Get().Press(*start);
  Wait(PRESS);
  for (int i = 1; i <= DRAG_STEPS; ++i) {
    // The last step has the share 20/20 and lands exactly on the end. A frame after each move lets
    // the game see a path and not a jump.
    Input::Get().Move(glm::mix(*start, *end, float(i) / DRAG_STEPS));
    game_.Frame();
  }
  Wait(PRESS);  // let go at rest, so that nothing flies on
  Input::Get().Release(*end);
  Wait(AFTER_PRESS);
  return "";
}

// The button stays down when this returns, so the steps that follow are played with it held, until
// a release.
std::string ScriptPlayer::Hold(const std::string& place) {
  std::string fault;
  auto at = FindPlace(place, fault);
  if (!at) return fault;
  Input::Get().SetMouse(true);
  Input::Get().Press(*at, Input::SecondButton);
  Wait(AFTER_PRESS);
  return "";
}

std::string ScriptPlayer::Turn(const std::string& wheel) {
  double turns;
  if (!ReadNumber(wheel, turns)) return "the wheel turns by a number, away from you when it is more than 0";
  // The pointer goes to the middle one frame ahead, so that the game knows it is there when the
  // wheel turns.
  Input::Get().Move(Ui::Get().ToPixel(MIDDLE));
  game_.Frame();
  Input::Get().Turn(float(turns));
  Wait(AFTER_WHEEL);
  return "";
}

// Something must have the focus already, usually through a press on a field. For "ab\ncd" it types
// ab, presses Enter and types cd; Enter goes down and up in separate frames.
std::string ScriptPlayer::Type(const std::string& text) {
  if (!Pointers::Get().Focused()) return "nothing on the screen takes what is typed";
  for (std::string_view rest = text; !rest.empty();) {
    size_t line = std::min(rest.find('\n'), rest.size());
    if (line > 0) Input::Get().Type(std::string(rest.substr(0, line)));
    game_.Frame();
    if (line < rest.size()) {
      Input::Get().KeyDown(Key::Enter);
      game_.Frame();
      Input::Get().KeyUp(Key::Enter);
      game_.Frame();
    }
    // The last line has no break behind it, so one more than its length would reach past the end.
    rest.remove_prefix(std::min(line + 1, rest.size()));
  }
  return "";
}

// Faults of the layout are printed and do not fail the step; only a picture that could not be
// taken does.
std::string ScriptPlayer::LookOnAllShapes(const std::string& name) {
  constexpr struct {
    const char* name;
    int width, height;
  } SHAPES[] = {{"4x3", 1024, 768}, {"16x9", 1280, 720}, {"21x9", 1680, 720}};
  const vec2 before = Ui::Get().Screen().pixels;
  std::string error;
  for (auto& shape : SHAPES) {
    game_.SetSize(shape.width, shape.height);
    Wait(AFTER_RESIZE);
    // Before the check, for which no scene is drawn that a window could keep as its background.
    if (!game_.TakePicture(name + "-" + shape.name + ".png", &error)) break;
    // Goes through a copy of the list, which stays valid should the canvases change during the
    // check.
    for (Canvas* canvas : std::vector(Ui::Get().Canvases()))
      for (const std::string& fault : CheckLayout(*canvas))
        std::cerr << name << " " << shape.name << " " << fault << "\n";
  }
  // Reached after a failed picture as well, so later steps find the screen as it was.
  game_.SetSize(int(before.x), int(before.y));
  Wait(AFTER_RESIZE);
  return error;
}

// In a scene that can be seen; one that the cheat goes to can be seen when the next step begins.
std::string ScriptPlayer::Cheat(const ScriptStep& step) {
  // A missing game is asked about first, as the rest looks into it.
  auto plays = [] {
    GameFSM* game = GameFSM::Instance;
    return game && game->startUp.IsInitializationDone && !CurrentGame::isStartingUp &&
           !SceneOperations::IsTransitionAcitve();
  };
  if (!WaitUntil(plays, LONGEST_START)) return "no game runs";
  std::string fault = DeveloperMode::DoCheat()(step.what, step.words);
  // Gives a change of scene time to begin. Asked at once, the game might still seem to be playing
  // in the old one.
  Wait(AFTER_PRESS);
  WaitUntil(plays, LONGEST_START);
  return fault;
}

// Being on the screen is enough here, even covered or switched off, unlike for a press. With
// wanted false it succeeds as soon as the text can't be found, at once if it was never there.
std::string ScriptPlayer::Look(const std::string& text, bool wanted, double seconds) {
  if (WaitUntil([&] { return ScreenReader::Find(text).has_value() == wanted; }, seconds)) return "";
  return "\"" + text + (wanted ? "\" is not on the screen" : "\" is still on the screen");
}
