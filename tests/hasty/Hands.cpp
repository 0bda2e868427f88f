/*
 * Turns a step, a line of text, into touches, keys and changes to network and server, and runs
 * frames so that the game can react. Do chooses by the first word; a place is either a point on
 * the canvas or is looked for by name among what ScreenReader reads. What is done goes into the
 * script beforehand. Network, delay and failure rate are also kept in Fate, from which the
 * constructor sets them again in the next life.
 */
#include "Hands.h"

#include <iomanip>
#include <regex>
#include <sstream>

#include "data/player/DeveloperMode.h"
#include "engine/base/plain_text.h"
#include "engine/input/input.h"

namespace {
constexpr double A_TOUCH = 0.08, A_MOMENT = 0.05;  // seconds

std::string At(vec2 at) { return std::to_string(int(at.x)) + "," + std::to_string(int(at.y)); }
vec2 ReadPlace(std::istream& in) {
  vec2 at{};
  char comma;
  in >> at.x >> comma >> at.y;
  return at;
}
std::vector<std::string> Parts(const std::string& text) {
  std::vector<std::string> parts;
  std::istringstream in(text);
  for (std::string part; std::getline(in, part, '|');) parts.push_back(part);
  return parts;
}
}  // namespace

Hands::Hands(Game& game, Fate& fate, const std::string& folder)
    : game_(game), fate_(fate), script_(folder + "/script", std::ios::app) {
  game_.Outside().network.SetUp(fate.isOnline);
  SetServerDelay(fate.serverDelay);
  game_.Outside().backend.failsOften = fate.serverFails;
}

void Hands::Do(const std::string& step) {
  pressed.clear();
  read.clear();
  std::istringstream in(step);
  std::string what, rest;
  in >> what;
  std::getline(in >> std::ws, rest);
  std::istringstream values(rest);
  // Gives 0 where the rest is no number: a bare `wait` runs no frame and is not noted.
  double number = std::strtod(rest.c_str(), nullptr);
  if (what == "press" || what == "twice") {
    PressNamed(rest, what == "twice");
  } else if (what == "back") {
    GoBack();
    Wait(number);
  } else if (what == "wait") {
    Wait(number);
  } else if (what == "tap") {
    // Read before the touch, which may change the screen. There is no name here, so `pressed` gets
    // the point as it was written.
    ReadScreen();
    pressed = " " + rest;
    Press(ReadPlace(values));
  } else if (what == "drag") {
    // Read in a statement of its own, so that the first place is surely taken from the stream
    // before the second.
    vec2 from = ReadPlace(values);
    Drag(from, ReadPlace(values));
  } else if (what == "wheel") {
    Note(step);
    Input::Get().Turn(float(number));
    Pass(0.2);
  } else if (what == "offline" || what == "online") {
    Note(what);
    game_.Outside().network.SetUp(fate_.isOnline = what == "online");
  } else if (what == "server") {
    Note("server " + rest + "s");
    SetServerDelay(number);
  } else if (what == "unsteady") {
    Note("server fails " + std::to_string(int(number * 100)) + "%");
    game_.Outside().backend.failsOften = fate_.serverFails = float(number);
  } else if (what == "type") {
    std::ostringstream quoted;
    quoted << "type " << std::quoted(rest);
    Note(quoted.str());
    Input::Get().Type(rest);
    Pass(A_MOMENT);
  } else if (what == "cheat") {
    std::vector<std::string> words = Parts(rest);
    std::string line = "cheat";
    for (const std::string& word : words) line += " \"" + word + "\"";
    Note(line);
    DeveloperMode::DoCheat()(words[0], {words.begin() + 1, words.end()});  // which may be of no use here
  } else if (what == "refusals") {
    Note("# the server refuses everything");
    // Holds until SetServerDelay runs again, by a `server` step, by ComeOnline or in the next
    // life; Fate does not keep it.
    game_.Outside().backend.fails = true;
  }
}

std::vector<Seen> Hands::Pressable() {
  static const std::regex ids("[-0-9a-f]{36}");  // that are others in each run
  std::vector<Seen> all = ScreenReader::Read();
  std::erase_if(all, [](const Seen& s) { return !s.reacts || s.covered || !s.enabled; });
  for (Seen& seen : all) {
    seen.name = std::regex_replace(seen.name, ids, "");
    // A bar parts the fields of a `press` line and a newline ends a step, so neither may stay in
    // the words. PressNamed compares with words cleaned in the same way.
    for (char& c : seen.words)
      if (c == '\n' || c == '|') c = ' ';
  }
  return all;
}

std::string Hands::Describe(const Seen& seen) {
  // Counts the equal ones before it, in the order of Pressable, which PressNamed follows too: the
  // third of three equal rows gets 2.
  int which = 0;
  for (const Seen& other : Pressable()) {
    if (other.object == seen.object) break;
    which += other.name == seen.name && other.words == seen.words;
  }
  return seen.name + "|" + seen.words + "|" + std::to_string(which);
}

// What bears that name and those words; else whatever bears the name.
void Hands::PressNamed(const std::string& place, bool twice) {
  std::vector<std::string> parts = Parts(place);
  // Parts left out become empty, which means the first match and no wait.
  parts.resize(4);
  std::optional<Seen> found;
  int which = std::atoi(parts[2].c_str());
  for (const Seen& seen : Pressable()) {
    if (seen.name != parts[0]) continue;
    bool isSame = seen.words == parts[1];
    // The first of that name is kept for want of a better one, and those with the right words
    // replace it while `which` lasts. With WHICH 1 and three equal rows, the first is taken and
    // leaves 0, the second replaces it and ends the loop. If there are fewer than asked for, the
    // last equal one stays.
    if (!found || (isSame && which >= 0)) found = seen;
    if (isSame && which-- == 0) break;
  }
  if (!found) return;
  Press(*found);
  if (twice) Press(*found);
  Wait(std::strtod(parts[3].c_str(), nullptr));
}

void Hands::ReadScreen() {
  for (const Seen& s : ScreenReader::Read()) read += s.words + " ";
}

void Hands::Press(const Seen& seen) {
  ReadScreen();
  pressed += " " + seen.name + " " + seen.words;
  Note("# " + seen.name + " \"" + seen.words.substr(0, 40) + "\"");
  Press(seen.area.Middle());
}
void Hands::Press(vec2 at) {
  Note("press " + At(at));
  Input::Get().Press(Ui::Get().ToPixel(at));
  // Five frames down and three after the release, so that the game sees both in different frames.
  Pass(A_TOUCH);
  Input::Get().Release(Ui::Get().ToPixel(at));
  Pass(A_MOMENT);
}
void Hands::Drag(vec2 from, vec2 to) {
  constexpr int PICTURES = 10;
  Note("drag " + At(from) + " to " + At(to));
  from = Ui::Get().ToPixel(from), to = Ui::Get().ToPixel(to);
  Input::Get().Press(from);
  Pass(A_MOMENT);
  // A tenth of the way in each frame; the last move ends exactly at `to`, where the finger is
  // lifted.
  for (int i = 1; i <= PICTURES; ++i) Input::Get().Move(glm::mix(from, to, float(i) / PICTURES)), game_.Frame();
  Input::Get().Release(to);
  Pass(A_MOMENT);
}
void Hands::GoBack() {
  Note("# the back key");
  Input::Get().KeyDown(Key::Back);
  Pass(A_MOMENT);
  Input::Get().KeyUp(Key::Back);
}

void Hands::Wait(double seconds) {
  if (seconds >= A_MOMENT) Note("wait " + std::to_string(int(seconds * 1000)) + "ms");
  Pass(seconds);
}
void Hands::Pass(double seconds) {
  // Counted at 60 frames a second and rounded: 0.2 seconds are 12 frames, less than half a frame
  // is none.
  for (int i = 0; i < int(std::lround(seconds * 60)); ++i) game_.Frame();
}

void Hands::ComeOnline() {
  Note("online");
  game_.Outside().network.SetUp(fate_.isOnline = true);
  game_.Outside().backend.failsOften = fate_.serverFails = 0;
  SetServerDelay(0);
}
void Hands::SetServerDelay(double seconds) {
  StandIns& all = game_.Outside();
  fate_.serverDelay = seconds;
  // Setting a delay, even the same one, also ends `refusals`.
  all.backend.fails = false;
  for (StandIn* one : std::initializer_list<StandIn*>{&all.backend, &all.purchases, &all.adverts, &all.signIn,
                                                      &all.games, &all.support})
    one->delay = seconds;
}
