/*
 * Reads a script line by line and has a ScriptPlayer do each step in a Game, which may be absent
 * between a kill and a restart. Both of these replace the process: BeBornAgain packs state_ into
 * an environment variable and executes the program anew, and the constructor unpacks it. So
 * whatever must outlive the process belongs in state_, while the script's read position travels
 * with its open descriptor.
 */
#include "app/ScriptRun.h"

#include <fcntl.h>
#include <linux/close_range.h>
#include <unistd.h>

#include <cstring>
#include <filesystem>
#include <iostream>
#include <regex>
#include <sstream>

#include "app/Game.h"
#include "engine/ui/reader.h"

namespace {
constexpr const char* REBIRTH = "CARVALON_SCRIPT_GOES_ON";
}

ScriptRun::ScriptRun(const Options& options, std::vector<std::string> arguments)
    : options_(options), arguments_(std::move(arguments)) {
  // The clock is put right before Start creates a game, so that the game begins at the time where
  // the old process stopped.
  auto before = TakeOver();
  DateTime now = before ? DateTime(before->ticks, DateKind::Utc) : options.date.value_or(DeviceClock::UtcNow());
  if (options.headless)
    DeviceClock::Set(now);  // from here on only simulated time counts
  else
    DeviceClock::Advance(now - DeviceClock::UtcNow());
  if (before) {
    state_ = *before;
    if (state_.isRunning) Start();
    return;
  }
  // For "-" the descriptor keeps its default 0, which is standard input.
  if (options.script != "-") state_.script = open(options.script.c_str(), O_RDONLY);
  if (state_.script < 0)
    throw std::runtime_error("The script " + options.script + " can't be read: " + strerror(errno));
  Start();
}

ScriptRun::~ScriptRun() = default;

std::optional<ScriptRun::Rebirth> ScriptRun::TakeOver() {
  const char* text = getenv(REBIRTH);
  if (!text) return {};
  std::istringstream in(text);
  // The fields are read in the order in which BeBornAgain writes them; a new one has to be added
  // in both places. A text that can't be read whole counts as none, and the script starts afresh.
  Rebirth state;
  in >> state.script >> state.line >> state.ticks >> state.isOnline >> state.isRunning >> state.serverDelay >>
      state.serverFails >> state.hasFailed;
  unsetenv(REBIRTH);
  return in ? std::optional(state) : std::nullopt;
}

void ScriptRun::BeBornAgain(bool isRunning) {
  std::ostringstream out;
  out << state_.script << ' ' << state_.line << ' ' << DeviceClock::UtcNow().ticks << ' ' << state_.isOnline << ' '
      << isRunning << ' ' << state_.serverDelay << ' ' << state_.serverFails << ' ' << state_.hasFailed;
  setenv(REBIRTH, out.str().c_str(), 1);
  std::vector<char*> arguments;
  for (std::string& a : arguments_) arguments.push_back(a.data());
  arguments.push_back(nullptr);
  // Marks the descriptors for closing instead of closing them, so they go only if execv succeeds.
  // The script's mark is taken off afterwards; in the other order it would be lost too.
  close_range(STDERR_FILENO + 1, ~0u, CLOSE_RANGE_CLOEXEC);
  fcntl(state_.script, F_SETFD, 0);
  execv("/proc/self/exe", arguments.data());
  throw std::runtime_error(std::string("The program can't start again: ") + strerror(errno));
}

// Byte by byte: what is not read yet belongs to the next process.
bool ScriptRun::ReadLine(std::string& line) {
  line.clear();
  char c;
  while (read(state_.script, &c, 1) == 1) {
    if (c == '\n') {
      ++state_.line;
      return true;
    }
    line += c;
  }
  // Here the input has ended. A last line without a line break still counts: "a\nb" gives "a",
  // then "b", then false.
  ++state_.line;
  return !line.empty();
}

// Looks ahead without reading on, which only files allow; from elsewhere one may come at any time.
bool ScriptRun::TakesPictures() const {
  std::string text(1 << 16, 0);
  ssize_t length = pread(state_.script, text.data(), text.size(), 0);
  // The line break in front lets the first line match like the others. "follow 30 album" matches,
  // "follow 30" doesn't, as it names no album.
  text = "\n" + text.substr(0, size_t(std::max<ssize_t>(length, 0)));
  const std::regex steps("\n(picture|shapes|film|follow \\S+) \\S");
  return length < 0 || std::regex_search(text, steps);
}

void ScriptRun::Start() {
  options_.draws = TakesPictures();
  game_ = std::make_unique<Game>(options_);
  // A new game knows nothing of earlier steps, so network and server get their remembered state
  // before Begin.
  game_->Outside().network.SetUp(state_.isOnline);
  BackendStandIn& server = game_->Outside().backend;
  for (BackendStandIn* way : {&server, &server.WayOf("staff")})
    way->delay = state_.serverDelay, way->failsOften = float(state_.serverFails);
  game_->Begin();
}

// As with the window.
void ScriptRun::Close() {
  game_->Pause(true);
  game_.reset();
}

std::string ScriptRun::Do(const ScriptStep& step) {
  using Kind = ScriptStep::Kind;
  // Remembered here as well as played below, because the next game has to start with it.
  if (step.kind == Kind::Offline || step.kind == Kind::Online) state_.isOnline = step.kind == Kind::Online;
  if (step.kind == Kind::Server) (step.what.empty() ? state_.serverDelay : state_.serverFails) = step.seconds;
  // Without Close, so the game is neither paused nor destroyed, as in a sudden death. A restart
  // closes it properly first.
  if (step.kind == Kind::Kill && game_) BeBornAgain(false);
  if (step.kind == Kind::Restart && game_) {
    Close();
    BeBornAgain(true);
  }
  if (game_) {
    std::string fault = ScriptPlayer(*game_).Do(step);
    if (game_->IsClosed()) Close();
    return fault;
  }
  // Without a game the clock can still move, and network and server steps have done their work by
  // changing state_.
  switch (step.kind) {
    case Kind::Restart:
      Start();
      return "";
    case Kind::Clock:
    case Kind::Wait:
      DeviceClock::Advance(TimeSpan::Seconds(step.seconds));
      return "";
    case Kind::Offline:
    case Kind::Online:
    case Kind::Server:
      return "";
    default:
      return "the game is not running: \"restart\" starts it";
  }
}

int ScriptRun::Run() {
  for (std::string line; ReadLine(line);) {
    std::string fault;
    auto step = ScriptStep::Read(line, fault);
    if (step) fault = Do(*step);
    // A line that gives neither a step nor a fault is passed over.
    if (fault.empty()) continue;
    Explain(line, fault);
    state_.hasFailed = true;
    if (options_.script != "-") break;  // who types sees the fault and plays on
  }
  return state_.hasFailed;
}

void ScriptRun::Explain(const std::string& line, const std::string& fault) {
  std::cerr << "Line " << state_.line << " failed: " << line << "\n  " << fault << "\n";
  if (!game_) return;
  std::cerr << "On the screen:\n" << ScreenReader::Describe() << "\n";
  // The process number survives execv, so the line number keeps the pictures of one run apart.
  std::string name = "carvalon-" + std::to_string(getpid()) + "-line-" + std::to_string(state_.line) + ".png";
  std::string picture = std::filesystem::temp_directory_path() / name;
  std::string error;
  std::cerr << (game_->TakePicture(picture, &error) ? "As a picture: " + picture : "No picture: " + error) << std::endl;
}
