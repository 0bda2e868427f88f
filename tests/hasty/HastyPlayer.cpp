#include "HastyPlayer.h"

#include <unistd.h>

#include <filesystem>
#include <regex>

#include "data/player/CurrentGame.h"
#include "data/player/DeveloperMode.h"
#include "engine/input/pointer.h"
#include "tutorials/Tutorial.h"
#include "tutorials/TutorialHelper.h"
#include "windows/common/QevWindow.h"

namespace {
Options For(const Fate& fate, const std::string& folder) {
  Options options;
  options.headless = true;
  options.experienced = !fate.isTaught;
  options.dataFolder = folder + "/data";
  return options;
}

constexpr const char* WRITTEN[] = {"Hail", "12", "Ωραία μέρα 🙂 سلام", "<b>\\n' \"%s",
                                   "I have waited for my gladiator since yesterday, and he still has not come back."};
// What he can't have won yet, so that he finds what it is for.
constexpr const char* GIFTS[] = {"Give|HardCoins|2000", "Full stores", "Chests|2|5", "Supplies",
                                 "Random weapons|3",    "Full school"};
}  // namespace

HastyPlayer::HastyPlayer(Fate& fate, const std::string& folder, const std::vector<std::string>* given, size_t count)
    : fate_(fate),
      folder_(folder),
      given_(given),
      count_(count),
      game_((DeviceClock::Set(DateTime(fate.now, DateKind::Utc)), For(fate, folder))),
      hands_(game_, fate, folder),
      rules_(game_, fate),
      steps_(folder + "/steps", std::ios::app),
      seen_(folder + "/seen", std::ios::app) {
  chance_.SetState(fate.chance);
}

End HastyPlayer::Live() {
  game_.Begin();
  if (!hands_.Until(WhatMustHold::Plays, LONGEST_START)) return Fail("never starts: " + WhatMustHold::Where());
  if (std::string fault = rules_.AfterStart(); !fault.empty()) return Fail(fault);
  if (fate_.isTaught && fate_.next == 0) DeveloperMode::DoCheat()("Tutorials", {"again"});
  hands_.Pass(1);
  while (fate_.next < count_ && !IsLate()) {
    alarm(LONGEST_STEP);
    std::string step = given_ ? (*given_)[fate_.next] : Think();
    ++fate_.next;
    if (End end = Take(step); end != End::Done) return end;
  }
  return End::Done;
}

End HastyPlayer::Take(const std::string& step) {
  steps_ << step << std::endl;
  rules_.BeforeStep();
  if (step == "kill" || step == "restart") {
    fate_.now = DeviceClock::UtcNow().ticks;
    fate_.chance = chance_.GetState();
    std::snprintf(fate_.held, sizeof fate_.held, "%s", WhatMustHold::WhatIsHeld(step == "restart").c_str());
    if (step == "kill") _exit(int(End::DiesAndReturns));
    return End::DiesAndReturns;
  }
  std::string fault = Do(step);
  if (fault.empty()) fault = rules_.AfterStep(hands_);
  NoteSeen();
  return fault.empty() ? End::Done : Fail(fault);
}

std::string HastyPlayer::Do(const std::string& step) {
  if (step == "home") return GoHome();
  if (step.starts_with("away ")) return Leave(std::stod(step.substr(5)));
  if (step == "listen")
    Listen();
  else
    hands_.Do(step);
  return "";
}

End HastyPlayer::Fail(const std::string& fault) {
  std::snprintf(fate_.fault, sizeof fate_.fault, "%s", fault.c_str());
  std::ofstream(folder_ + "/screen") << WhatMustHold::Where() << "\n" << ScreenReader::Describe();
  game_.TakePicture(folder_ + "/screen.png");
  return End::Wrong;
}

void HastyPlayer::NoteSeen() {
  std::set<std::string> now;
  for (const QevWindow* window : World::Get().FindAll<QevWindow>())
    if (window->IsOpened()) now.insert(window->object->name.substr(0, window->object->name.find('(')));
  if (WhatMustHold::IsTaught()) now.insert(std::filesystem::path(Tutorial::Instance->ActiveStage()->path).filename());
  for (const std::string& name : now) NoteSeen(name);
}

// What a hasty person would do now. Each row: how often among a thousand.
std::string HastyPlayer::Think() {
  if (fate_.next % HOME_EVERY == HOME_EVERY - 1) return "home";
  int what = chance_.Range(0, 1000);
  auto comes = [&](int often) { return (what -= often) < 0; };
  if (std::exchange(isJustBack_, false) && comes(100)) return "kill";
  if (Pointers::Get().Focused() && comes(300)) return std::string("type ") + chance_.Pick(WRITTEN);
  if (WhatMustHold::IsTaught() && comes(400)) return "listen";
  // He has no patience for most fights, and what comes after them is worth a look.
  if (WhatMustHold::IsInFight() && comes(20)) return chance_.Chance(0.7f) ? "cheat Win" : "cheat Lose";
  if (comes(60)) return "back " + Seconds(0.05f, 3);
  if (comes(30)) return "wait " + Seconds(0.5f, 20);
  if (comes(15)) return "away 1";
  if (comes(20)) return "away 7200";
  if (comes(4)) return "away 90000";
  if (comes(31))
    if (auto left = UntilSomethingEnds()) return "away " + std::to_string(*left);
  if (comes(7)) return fate_.isOnline ? "offline" : "online";
  if (comes(20)) return "server " + std::to_string(chance_.Chance(0.4f) ? 0 : chance_.Range(0.f, 3.f));
  if (comes(2)) return "refusals";
  if (comes(6)) return std::string("cheat ") + chance_.Pick(GIFTS);
  if (comes(12)) return "unsteady " + std::to_string(chance_.Range(0.1f, 0.6f));
  if (comes(4)) return "kill";
  if (comes(6)) return "restart";
  if (comes(WhatMustHold::IsHome() ? 60 : 16)) return "drag " + Place() + " " + Place();
  if (comes(10)) return "wheel " + std::to_string(chance_.Range(-5, 6));
  return PressSomething();
}

std::string HastyPlayer::Seconds(float least, float most) {  // mostly few
  float v = chance_.Value();
  return std::to_string(least + (most - least) * v * v * v);
}
std::string HastyPlayer::Place() {
  return std::to_string(chance_.Range(40, 1240)) + "," + std::to_string(chance_.Range(40, 680));
}

// Rather what he has not pressed yet.
std::string HastyPlayer::PressSomething() {
  std::vector<Seen> all = Hands::Pressable();
  if (all.empty()) return chance_.Chance(0.5f) ? "wait 0.5" : "tap " + Place();  // "Tap to go on"
  auto timesPressed = [this](const Seen& seen) -> uint16_t& {
    // The rows of a list are all alike.
    std::string text = seen.name + (seen.name.ends_with("(Clone)") ? "" : seen.words.substr(0, 12));
    std::erase_if(text, [](char c) { return c >= '0' && c <= '9'; });
    return fate_.pressed[std::hash<std::string>()(text) % fate_.pressed.size()];
  };
  const Seen* least = &chance_.Pick(all);
  for (int looks = chance_.Chance(0.5f) ? int(all.size()) : 3; looks > 0; --looks)
    if (const Seen& other = chance_.Pick(all); timesPressed(other) < timesPressed(*least)) least = &other;
  ++timesPressed(*least);
  return (chance_.Chance(0.2f) ? "twice " : "press ") + Hands::Describe(*least) + "|" + Seconds(0.05f, 3);
}

// Seconds until shortly before something ends that is counted down on the screen, so that it ends while he looks.
std::optional<int> HastyPlayer::UntilSomethingEnds() {
  static const std::regex time("(?:^|.* )(?:([0-9]+)d)?(?:([0-9]+)h)?(?:([0-9]+)m)?(?:([0-9]+)s)?");
  constexpr int UNITS[] = {86400, 3600, 60, 1};
  std::vector<int> all;
  for (const Seen& seen : ScreenReader::Read()) {
    std::smatch part;
    if (!std::regex_match(seen.words, part, time)) continue;
    int seconds = 0;
    for (int i = 0; i < 4; ++i)
      if (part[i + 1].matched) seconds += UNITS[i] * std::atoi(part[i + 1].str().c_str());
    if (seconds > 60) all.push_back(seconds);
  }
  if (all.empty()) return {};
  return std::max(1, chance_.Pick(all) - chance_.Range(0, 60));
}

std::string HastyPlayer::Leave(double seconds) {
  game_.Pause(true);
  std::string fault = rules_.AfterLeaving();
  DeviceClock::Advance(TimeSpan::Seconds(seconds));
  game_.Pause(false);
  isJustBack_ = true;
  hands_.Pass(0.2);
  rules_.BeforeStep();  // what he was paying for has become cheaper meanwhile
  return fault;
}

// Once all is well outside, whoever wants to comes home and can go on from there.
std::string HastyPlayer::GoHome() {
  hands_.ComeOnline();
  rules_.Forget();
  Random any(1);
  double begin = game_.Age(), end = begin + LONGEST_WAY_HOME;
  constexpr double MOST = 900, ONE_MORE = 60;  // seconds
  constexpr int WINS_EVERY = 10;               // attempts
  for (int attempt = 0; game_.Age() < end; ++attempt) {
    alarm(LONGEST_STEP);
    std::vector<Seen> all = Hands::Pressable();
    auto door = std::find_if(all.begin(), all.end(), [](const Seen& s) { return s.name == "missions"; });
    if (WhatMustHold::IsHome() && door != all.end()) {
      hands_.Press(*door);
      if (hands_.Until([] { return !WhatMustHold::IsHome(); }, 5))
        return hands_.Until(WhatMustHold::Plays, 30) ? "" : "the map never comes";
      if (attempt > 10 && !WhatMustHold::IsTaught()) return "\"Missions\" does not react";
      continue;
    }
    if (!WhatMustHold::Plays() || WhatMustHold::IsTaught() || WhatMustHold::IsInFight())
      end = std::min(game_.Age() + ONE_MORE, begin + MOST);
    // Whom a lesson sends into a fight is sent there again until he has won it.
    if (fate_.isTaught && WhatMustHold::IsInFight() && !WhatMustHold::IsTaught() && attempt % WINS_EVERY == 0)
      DeveloperMode::DoCheat()("Win", {});
    if (!Listen()) {  // some lessons wait until he comes by
      if (const Seen* way = WayOut(all, attempt, any)) {
        hands_.Press(*way);
        if (way->name == "surrenderButton") hands_.Press(*way);  // it asks whether he is sure, for a second
      } else if (all.empty() && attempt % 2) {
        hands_.Press({640, 500});
      } else {
        hands_.GoBack();
      }
    }
    hands_.Pass(0.7);
    if (auto yes = WhatMustHold::IsInFight() && attempt % 3 == 2 ? ScreenReader::Find("yesButton") : std::nullopt)
      hands_.Press(*yes);
  }
  return "no way home: " + WhatMustHold::Where();
}

// Does as a lesson says.
bool HastyPlayer::Listen() {
  auto shown = WhatMustHold::IsTaught() ? TutorialHelper::Instance().WhereToPress() : std::nullopt;
  if (shown) hands_.Press(*shown);
  return shown.has_value();
}

// By turns what closes or goes on, anything at all, and nothing: then the back key has its turn.
const Seen* HastyPlayer::WayOut(const std::vector<Seen>& all, int attempt, Random& any) const {
  if (attempt % 3 == 1 && !all.empty()) return &any.Pick(all);
  if (attempt % 3 != 0) return nullptr;
  // Before a fight in the league it asks for another opponent, again and again.
  bool staysHere = WhatMustHold::IsInFight() && !QevWindow::GetCurrentOpenedWindow();
  const char* answer = attempt % 2 ? "yesButton" : "noButton";  // to whatever is asked on the way
  for (const char* name : {"closeButton", "close", answer, "goBackButton", "cityBtn", "skipBtn", "continueButton",
                           "finishButton", "nextButton", "claimBtn", "hireFighterButton"})
    for (const Seen& seen : all)
      if (seen.name == name && !(staysHere && seen.name == "nextButton")) return &seen;
  return nullptr;
}
