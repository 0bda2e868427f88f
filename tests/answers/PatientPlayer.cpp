/*
 * Plays the game frame by frame as somebody who finds buttons by their words or names. Until is
 * the base of the waits: it measures them by the game's age and calls onFrame_ after each frame,
 * which lets the owner step in at any moment. Need turns a wait in vain into Stuck, while Ask and
 * Go add the retries. Broken rules do not stop him; Check collects them in `faults`.
 */
#include "PatientPlayer.h"

#include "core/InternetConnectionChecker.h"
#include "data/player/DeveloperMode.h"
#include "engine/input/input.h"
#include "flow/SceneOperations.h"
#include "windows/common/QevWindow.h"
#include "windows/common/VeltrinButton.h"

PatientPlayer::PatientPlayer(Game& game, Fate& fate, const std::string& folder, Deed onFrame)
    : game_(game), hands_(game, fate, folder), rules_(game, fate), onFrame_(std::move(onFrame)) {}

void PatientPlayer::Pass(double seconds) {
  Until([] { return false; }, seconds);
}
bool PatientPlayer::Until(const Test& test, double seconds) {
  // The test runs before the first frame and before the look at the time, so what already holds
  // costs no frame and a success in the last frame still counts. With 0 seconds one frame still
  // passes.
  for (double end = game_.Age() + seconds; !test(); onFrame_()) {
    if (game_.Age() > end) return false;
    game_.Frame();
  }
  return true;
}
void PatientPlayer::Need(const char* what, const Test& test, double seconds) {
  if (!Until(test, seconds)) throw Stuck(std::string("in vain he waits for ") + what);
}

// Whole: "Ask" is no part of what a clan says of itself.
std::optional<Seen> PatientPlayer::Find(const std::string& wordsOrName) {
  auto seen = ScreenReader::Find(wordsOrName);
  return seen && (seen->words == wordsOrName || seen->name == wordsOrName) ? seen : std::nullopt;
}
bool PatientPlayer::Sees(const std::string& wordsOrName) {
  auto seen = Find(wordsOrName);
  return seen && !seen->covered;
}

void PatientPlayer::Press(const std::string& wordsOrName) {
  constexpr const char* MENU = "xBtn";  // what isn't there may be in it
  // Excluding the menu's own button keeps this call from repeating itself without end.
  if (wordsOrName != MENU && Sees(MENU) && !Find(wordsOrName)) Press(MENU);
  std::optional<Seen> seen;
  vec2 before(-1);
  auto canPress = [&] {
    seen = Find(wordsOrName);
    vec2 at = seen ? seen->area.Middle() : vec2(-1);
    // A button must be found at the same place in two tests running, so one that slides is left
    // alone. Seen at 40, 44 and 44, it can be pressed at the third. The start value of -1 makes
    // the first test fail.
    bool stands = std::exchange(before, at) == at;
    return seen && stands && seen->enabled && !seen->covered && !VeltrinButton::IsResting(*seen);
  };
  if (!Until(canPress))
    throw Stuck(wordsOrName + (!seen ? " is not there" : seen->covered ? " is covered" : " can't be pressed"));
  rules_.BeforeStep();
  hands_.Press(*seen);
  Pass(0.3);  // a button acts when it has moved
  Check();
}

void PatientPlayer::Ask(const std::string& button, const Test& hasWorked, const Deed& way) {
  constexpr int MOST = 5;
  for (int tries = 0; !hasWorked(); ++tries) {
    if (tries == MOST) throw Stuck(button + " never works");
    Go([&] {
      auto seen = Find(button);
      if (way && !(seen && seen->enabled && !seen->covered)) way();  // some are locked until one comes anew
      // `way` may have brought the result by itself, and then a press would be one too many.
      if (!hasWorked()) Press(button);                               // it is seen there
    });
    // A wait in vain is no failure yet: the loop tests again and presses up to five times.
    Until(hasWorked);
  }
}

void PatientPlayer::Go(const Deed& way) {
  constexpr int MOST = 5;
  for (int tries = 1;; ++tries) {
    Scope scope;
    bool wasLost = false;
    for (auto* event : {&InternetConnectionChecker::OnInternetConnectionLost,
                        &InternetConnectionChecker::OnInternetConnectionFound})  // lost before he went
      event->Add(&scope, [&] { wasLost = true; });
    try {
      return way();
    } catch (const Stuck&) {
      // Only a lost connection excuses getting stuck. Without one, or at the fifth try, the
      // exception goes on to the caller.
      if (!wasLost || tries == MOST) throw;
    }
  }
}

void PatientPlayer::Write(const std::string& field, const std::string& text) {
  Press(field);
  // One Backspace for each character that stands there, held down for at least a frame so that the
  // game can notice it.
  for (size_t i = Find(field)->words.size(); i > 0; --i) {
    Input::Get().KeyDown(Key::Backspace);
    Pass(0.03);
    Input::Get().KeyUp(Key::Backspace);
    Pass(0.03);
  }
  Input::Get().Type(text);
  Pass(0.3);
}

void PatientPlayer::Cheat(const std::string& name, const std::vector<std::string>& words) {
  std::string fault = DeveloperMode::DoCheat()(name, words);
  // An empty text means that the cheat has worked.
  if (!fault.empty()) throw Stuck("cheat " + name + ": " + fault);
  Pass(0.5);
}

void PatientPlayer::Close() {
  constexpr int MOST = 20;  // one may open the next
  for (int i = 0; i < MOST && QevWindow::GetUppermost(); ++i) {
    if (Sees("msgLabel") && Sees("closeButton"))
      Press("closeButton");  // what must be read
    else if (QevWindow::GetOpenedWindows() > 0)
      QevWindow::CloseAll();
    else
      QevWindow::GetUppermost()->TryToClose();  // a question whose window has gone
    Pass(0.6);
  }
}

void PatientPlayer::GoHome() {
  Close();
  if (!WhatMustHold::IsHome()) SceneOperations::GoToCityScene();
  Need("his city", WhatMustHold::IsHome);
  Pass(1);
  Close();
  Need("the way out of his city", [] { return Sees("missions"); });
}

void PatientPlayer::Leave(double seconds) {
  game_.Pause(true);
  // The clock moves while the game is paused, so it meets the lost time only on going on.
  DeviceClock::Advance(TimeSpan::Seconds(seconds));
  game_.Pause(false);
  Need("the game to go on", WhatMustHold::Plays);
}

void PatientPlayer::Check() {
  if (std::string fault = rules_.AfterStep(hands_); !fault.empty()) faults.push_back(fault);
}
