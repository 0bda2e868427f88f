/*
 * Turns the words of the command line into an Options, or into one sentence about what is wrong
 * with them. Read goes through the arguments once: three flags stand alone, and the other names
 * lead to a table of small functions that store their value and say whether it fits. The first
 * argument that does not fit ends the reading. Which options go together is checked after the
 * loop, so their order on the command line does not matter. The help text is written by hand,
 * apart from that table.
 */
#include "app/Options.h"

#include "engine/base/plain_text.h"

namespace {
// Pixels for one side of the window or picture; both limits are themselves allowed.
constexpr int SMALLEST = 160, LARGEST = 8192;

// Takes "1280x720" apart at the x: four characters before it give the width 1280, what follows
// gives the height 720. "100x720" is refused because 100 is below the smallest side. Width and
// height may already be overwritten when this fails, which does no harm as Read then gives back no
// options at all.
bool ReadSize(std::string_view text, Options& options) {
  size_t x = text.find('x');
  auto fits = [](int side) { return side >= SMALLEST && side <= LARGEST; };
  // The order counts: without an x the chain stops before either substr, and the sides are
  // compared with the limits after both have been read.
  options.hasSize = x != std::string_view::npos && ReadNumber(text.substr(0, x), options.width) &&
                    ReadNumber(text.substr(x + 1), options.height) && fits(options.width) && fits(options.height);
  return options.hasSize;
}
}  // namespace

// A raw string, so line breaks and quotes are printed as they stand. Nothing ties it to the code:
// a new option needs an entry in Read and a line here, and a new step of a script needs one too.
// The text lives as long as the program and is not to be freed.
const char* Options::Help() {
  return R"(Carvalon: build a city of gladiators and lead them through the fights of the arena.

  --data DIR        where saves and settings are kept (the user's data folder)
  --size WxH        of the window (what suits the display) or the pictures (1280x720); F11 fills the whole display
  --speed N         time runs N times as fast
  --headless        no display: simulated time, as fast as the machine allows
  --script FILE     plays the steps in FILE, or from the standard input with -
  --experienced     no lessons, as long as the game is opened with it
  --date DATE       with --headless and --script: when it begins, such as 2026-05-20T18:00:00Z (now); a city that was
                    played later goes on from there
  --show NAME       shows one template, layout, model, clip or sound alone, and again when its file changes
  --picture FILE    with --show: writes the picture (.png) or the sound (.wav) and ends
  --arena MISSION   begins before the fight of a mission, with a team to choose from (a name, or its number from 0)
  --fight MISSION   the computer fights a mission for both sides; with --headless or --log nothing is shown
  --times N         with --fight: an ordinary player fights it N times; how many are won
  --team-fights N   N fights between random teams of equal power, with all skills, and what each skill was worth
  --difficulty D    with --fight: HARD or EPIC (NORMAL)
  --seed N          with --arena, --fight and --team-fights: others
  --record FILE     with --arena and --fight: records the fight, unless it has several rounds
  --from FILE       plays a recorded fight again, without a window; with --record the same teams fight anew
  --log FILE        with --fight and --from: what happened, a line each
  --remind DIR      shows the reminders that a closed game has left there; the game starts this by itself
  --help            this text

Steps of a script, one a line:
  press "Upgrade"   drag A to B   hold A (the right mouse button stays down)   release   wheel -3   type "text"   see "text"   gone "text"   until "text" 30s
  wait 5s   follow 60s (a lesson's arrow, to its end) or follow 60s NAME (with pictures)   clock +8h   offline   online   server 2s   server fails 20%   pause   resume   kill   restart   picture NAME
  film FOLDER 10s (30 pictures a second, shot0.png and so on)   both can end with 2x (twice as large) and scene (without windows)
  shapes NAME (pictures on three shapes of screens, and what a player would complain about)
Places are named by what can be read there, by the name of a control, or as x,y on a screen of 1280 x 720.
)";
}

// The fault must be empty when this is called, since the last line takes any text in it for a
// failure. An option given twice keeps its later value.
std::optional<Options> Options::Read(const std::vector<std::string>& arguments, std::string& fault) {
  Options options;
  // Most entries store first and then answer whether the value will do, so an empty one, as in
  // "--data=", is refused. The functions hold a reference to the local options and must not
  // outlive this call.
  std::map<std::string, std::function<bool(const std::string&)>> withValue = {
      {"--data", [&](const std::string& v) { return !(options.dataFolder = v).empty(); }},
      {"--remind", [&](const std::string& v) { return !(options.remind = v).empty(); }},
      {"--size", [&](const std::string& v) { return ReadSize(v, options); }},
      {"--speed",
       [&](const std::string& v) { return ReadNumber(v, options.speed) && options.speed > 0 && options.speed <= 100; }},
      {"--script", [&](const std::string& v) { return !(options.script = v).empty(); }},
      {"--date", [&](const std::string& v) { return (options.date = DateTime::FromIso(v)).has_value(); }},
      {"--show", [&](const std::string& v) { return !(options.show = v).empty(); }},
      {"--picture", [&](const std::string& v) { return !(options.picture = v).empty(); }},
      {"--arena", [&](const std::string& v) { return !(options.arena = v).empty(); }},
      {"--fight", [&](const std::string& v) { return !(options.fight = v).empty(); }},
      {"--times", [&](const std::string& v) { return ReadNumber(v, options.times) && options.times > 0; }},
      {"--team-fights",
       [&](const std::string& v) { return ReadNumber(v, options.teamFights) && options.teamFights > 0; }},
      {"--difficulty",
       [&](const std::string& v) {
         // An unknown name gives no level. NORMAL is stored then, but the false below refuses the
         // argument anyway.
         auto level = EnumValue<MatchDifficulties>(v);
         options.difficulty = level.value_or(MatchDifficulties::NORMAL);
         // The level is looked into only if there is one; members of the enum with a negative
         // number are not accepted as a difficulty.
         return level && int(*level) >= 0;
       }},
      {"--seed", [&](const std::string& v) { return ReadNumber(v, options.seed); }},
      {"--record", [&](const std::string& v) { return !(options.record = v).empty(); }},
      {"--from", [&](const std::string& v) { return !(options.from = v).empty(); }},
      {"--log", [&](const std::string& v) { return !(options.log = v).empty(); }},
  };
  // Counts by index because an option may take the next argument as its value and move i past it.
  for (size_t i = 0; i < arguments.size(); ++i) {
    std::string name = arguments[i];
    // The flags are compared with the whole argument, before it is split at "=". So "--headless=1"
    // is not taken for the flag; it reaches the table as "--headless", is not found there and is
    // reported as unknown.
    if (name == "--headless") {
      options.headless = true;
      continue;
    }
    if (name == "--experienced") {
      options.experienced = true;
      continue;
    }
    if (name == "--help") {
      options.help = true;
      continue;
    }
    std::optional<std::string> value;
    // "--size=800x600" becomes the name "--size" and the value "800x600". The first "=" splits, so
    // a value may contain others.
    if (size_t equals = name.find('='); equals != std::string::npos) {
      value = name.substr(equals + 1);
      name.resize(equals);
    }
    auto known = withValue.find(name);
    if (known == withValue.end()) {
      fault = "There is no option " + arguments[i];
      return {};
    }
    // What begins with two dashes is taken for the next option: "--data --headless" ends with
    // "--data needs a value". A single dash passes, which "--script -" relies on. A value that
    // does begin with two dashes can be given after "=".
    bool isFollowed = i + 1 < arguments.size() && !arguments[i + 1].starts_with("--");
    // A value after "=" goes first, and the next argument is then left for the next round.
    if (!value && isFollowed) value = arguments[++i];
    if (!value || !known->second(*value)) {
      fault = value ? "\"" + *value + "\" does not fit " + name : name + " needs a value";
      return {};
    }
  }
  // These checks don't stop at the first fault; when several apply, the last one is what the user
  // reads.
  if (!options.picture.empty() && options.show.empty()) fault = "--picture goes with --show";
  if (!options.fight.empty() && !options.from.empty()) fault = "--fight and --from do not go together";
  if (!options.log.empty() && options.fight.empty() && options.from.empty())
    fault = "--log goes with --fight or --from";
  if (!options.show.empty() && !options.script.empty()) fault = "--show and --script do not go together";
  // The date needs both: a headless run and a script.
  if (options.date && (!options.headless || options.script.empty())) fault = "--date goes with --headless and --script";
  return fault.empty() ? std::optional(options) : std::nullopt;
}
