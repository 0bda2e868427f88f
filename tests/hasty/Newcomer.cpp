#include "Newcomer.h"

#include <unistd.h>

#include <filesystem>

#include "data/player/CurrentGame.h"
#include "data/player/DeveloperMode.h"
#include "data/player/GameData.h"
#include "engine/files/files.h"
#include "engine/world/scenes.h"
#include "rules/city/CityManager.h"
#include "rules/map/MapBossInfo.h"
#include "rules/map/MapManager.h"
#include "tutorials/FirstCombatIntro.h"
#include "tutorials/Tutorial.h"
#include "tutorials/TutorialConditions.h"
#include "tutorials/TutorialHelper.h"
#include "tutorials/TutorialTarget.h"
#include "windows/common/QevWindow.h"
#include "windows/common/tooltips/QevTooltip.h"
#include "windows/fight/placing/CombatFighterInfo.h"

namespace {
namespace fs = std::filesystem;
constexpr double REACTS = 0.7, LONGEST_REFUSAL = 10, LONGEST_WAY = 240, LONGEST_ROAD = 7200, GOES_ON = 60;  // seconds
constexpr int LOOKS_AROUND = 6, WAITS = 20;  // looks without a word from anybody
constexpr int SHARP_LIVES = 3, MOST_IDEAS = 3, LINES_ON = 3;
constexpr int LEFT[] = {0, 0, 29};  // of everything, once he is poor
constexpr const char* GOES_ON_STEP = "go on";

int HardCoins() { return CurrentGame::gameData->resources["HARD_COIN"]; }
std::optional<vec2> WhereToPress() {
  return WhatMustHold::IsTaught() ? TutorialHelper::Instance().WhereToPress() : std::nullopt;
}
std::string Tap(vec2 at) { return "tap " + std::to_string(int(at.x)) + "," + std::to_string(int(at.y)); }

// The files of a game that goes on. They are put back into the same places, for it holds some of them open.
class Kept {
 public:
  explicit Kept(std::string folder) : folder_(std::move(folder)) {
    for (auto& file : fs::recursive_directory_iterator(folder_))
      if (file.is_regular_file()) files_[file.path()] = *Files::Read(file.path());
  }
  void PutBack() const {
    std::vector<fs::path> now;
    for (auto& file : fs::recursive_directory_iterator(folder_))
      if (file.is_regular_file()) now.push_back(file.path());
    for (auto& path : now)
      if (!files_.contains(path)) fs::remove(path);
    for (auto& [path, content] : files_)
      if (Files::Read(path) != content) std::ofstream(path, std::ios::binary | std::ios::trunc) << content;
  }

 private:
  std::string folder_;
  std::map<std::string, std::string> files_;
};
}  // namespace

// From this moment on, as often as wanted.
class Newcomer::Beside : public Trial {
 public:
  // `which`: the first of his lives, as they are counted in Play.
  Beside(Newcomer& who, int which)
      : Trial(who.folder_ + "/beside"), who_(who), files_(who.folder_ + "/data"), count_(which) {
    Clear();
  }
  // First what is most likely to disturb the next lesson: too soon what it will ask for, and again what was just done.
  std::string Play() override {
    const int which = count_++;
    const auto luck = uint32_t(who_.chance_.Range(1, 1 << 30));
    return InALife([&] {
      who_.chance_.Seed(luck);
      const bool isEarly = which >= SHARP_LIVES && who_.chance_.Chance(0.3f);
      const float hesitates = isEarly ? 0 : secondsToNext_ - who_.chance_.Range(0.05f, 0.6f);
      if (hesitates > 0) who_.Take("wait " + std::to_string(hesitates));
      Steps steps;
      auto& learned = who_.learned_;
      const size_t ago = size_t(std::max(which, 1));
      if (auto next = which == 0 ? who_.WhatComesLater(next_) : std::nullopt)
        steps = {Tap(*next), "wait 1"};
      else if (which < SHARP_LIVES && ago <= learned.size())
        steps = {Tap(learned[learned.size() - ago]), "wait 1"};
      if (End end = Do(steps); end != End::Done) return end;
      for (int i = steps.empty() ? who_.chance_.Range(1, MOST_IDEAS + 1) : 0; i > 0; --i)
        if (End end = who_.Take(who_.ThinkOfHisOwn()); end != End::Done) return end;
      return who_.Take(GOES_ON_STEP);
    });
  }
  // He wants none of what he is led to, and has spent all when he comes by again.
  std::string PlayContrary() {
    const auto luck = uint32_t(who_.chance_.Range(1, 1 << 30));
    return InALife([&] {
      who_.chance_.Seed(luck);
      const std::string left = std::to_string(who_.chance_.Pick(LEFT));
      return Do({"refuse", "spend " + left, "hurt", "press missions||0|3", "refuse by key", "press cityBtn||0|3",
                 "refuse by key"});
    });
  }
  // What is done just before a lesson begins matters most: one life only finds out when that is, and which.
  void FindNext() {
    InALife([&] {
      const int now = who_.lines_;
      const double begin = who_.game_.Age();
      who_.Follow([&] { return who_.lines_ > now; }, REACTS * LOOKS_AROUND);
      if (who_.lines_ > now) who_.steps_ << who_.game_.Age() - begin << "\n" << who_.line_ << std::endl;
      return End::Done;
    });
    const Steps found = Done();
    if (found.size() < 2) return;
    secondsToNext_ = std::stof(found[0]);
    next_ = found[1].substr(0, found[1].find(' '));
  }
  std::string PlayAgain(const Steps& steps) override {
    return InALife([&] { return Do(steps); });
  }

 private:
  End Do(const Steps& steps) {
    for (const std::string& step : steps)
      if (End end = who_.Take(step); end != End::Done) return end;
    return End::Done;
  }
  std::string InALife(const std::function<End()>& life) {
    const Fate before = who_.fate_;
    alarm(0);
    auto [code, death] = Live([&] {
      who_.steps_ = std::ofstream(folder_ + "/steps");
      return int(life());
    });
    std::string fault = !death.empty() ? death : End(code) == End::Wrong ? who_.fate_.fault : "";
    who_.fate_ = before;
    files_.PutBack();
    return fault;
  }

  Newcomer& who_;
  Kept files_;
  int count_;
  float secondsToNext_ = 0;
  std::string next_;  // lesson
};

std::string Newcomer::Think() {
  if (!ideas_.empty()) {
    std::string next = ideas_.front();
    ideas_.erase(ideas_.begin());
    return next;
  }
  const int before = moments_;
  fault_ = Follow([&] { return moments_ > before; }, LONGEST_WAY);
  if (fault_.empty() && moments_ == before) fate_.next = count_;  // nobody has anything more to teach
  const std::string here = "until " + line_ + " " + std::to_string(game_.Age() - begun_[line_]);
  if (fault_.empty()) Try(here);
  return here;
}

void Newcomer::Try(const std::string& here) {
  const std::string lesson = line_.substr(0, line_.find(' '));
  const bool isFree = isFree_ && Hands::Pressable().size() > 1, isNew = ++TimesTried(line_ + (isFree ? "+" : "")) == 1;
  Beside beside(*this, isNew ? 0 : chance_.Range(0, 2) * SHARP_LIVES);
  if (++TimesTried(lesson) == 1 || chance_.Chance(0.02f)) Tell(here, beside, beside.PlayContrary());
  if (!isNew && chance_.Chance(0.8f)) return;
  if (isFree) beside.FindNext();
  int lives = isFree ? SHARP_LIVES : chance_.Chance(0.2f);
  while (lives-- > 0 && !IsLate()) {
    const std::string fault = beside.Play();
    const Steps steps = beside.Done();
    Tell(here, beside, fault);
    if (!isNew && fault.empty() && chance_.Chance(0.05f) && !steps.empty())
      ideas_ = Steps(steps.begin(), steps.end() - 1);
  }
  if (!isNew && ideas_.empty() && chance_.Chance(0.05f)) ideas_ = {chance_.Chance(0.5f) ? "kill" : "restart"};
}

// In all his roads: so late lessons are met as often as early ones.
uint16_t& Newcomer::TimesTried(const std::string& moment) {
  return fate_.pressed[std::hash<std::string>()(moment) % fate_.pressed.size()];
}

// Each kind of fault once.
void Newcomer::Tell(const std::string& here, Beside& beside, std::string fault) {
  constexpr double LONGEST_REDUCTION = 20;  // seconds of real time
  const std::string found = FoundIn(fs::path(folder_).parent_path());
  std::replace(fault.begin(), fault.end(), '\n', ' ');
  const Steps known = Trial::ReadSteps(found);
  if (fault.empty() || IsLate() || std::ranges::any_of(known, [&](auto& line) { return Trial::AreAlike(line, fault); }))
    return;
  const Steps few = beside.Reduce(beside.Done(), fault, std::min(LONGEST_REDUCTION, Trial::SecondsLeft()));
  Steps all = Trial::ReadSteps(folder_ + "/steps");
  all.push_back(here);
  all.insert(all.end(), few.begin(), few.end());
  std::ofstream out(found, std::ios::app);
  out << fault << "\n";
  for (size_t at = 0; at < all.size(); ++at)  // one way after the other is one way
    if (at + 1 == all.size() || !all[at].starts_with("until") || !all[at + 1].starts_with("until"))
      out << "    " << all[at] << "\n";
}

std::string Newcomer::ThinkOfHisOwn() {
  int what = chance_.Range(0, 100);
  auto comes = [&](int often) { return (what -= often) < 0; };
  const int latest = std::min(3, int(learned_.size()));
  if (latest > 0 && comes(30)) return Tap(learned_[learned_.size() - size_t(chance_.Range(1, latest + 1))]);
  if (comes(40))
    if (auto next = WhatComesLater()) return Tap(*next);
  if (comes(5)) return "words";
  if (comes(6)) return "back " + Seconds(0.05f, 3);
  if (comes(4)) return "drag " + Place() + " " + Place();
  if (comes(5)) return "wait " + Seconds(0.5f, 20);
  if (comes(2)) return chance_.Chance(0.5f) ? "away 1" : "away 7200";
  if (comes(6))
    if (auto somebody = TutorialTarget::Find(chance_.Chance(0.5f) ? "*gladiator" : "*enemy", ""))
      return Tap(somebody->area.Middle());
  std::vector<Seen> all = Hands::Pressable();
  return all.empty() ? "tap " + Place() : "press " + Hands::Describe(chance_.Pick(all)) + "|" + Seconds(0.05f, 3);
}

// He sees it, and guesses what it is for. `lesson`: the first that it will point at, if that is known.
std::optional<vec2> Newcomer::WhatComesLater(const std::string& lesson) {
  std::vector<vec2> all;
  for (auto* one : TutorialConsumableStage::All())
    if (lesson.empty() ? !Tutorial::isTutorialDone(one->name) : one->name == lesson)
      for (const TutorialStep& step : one->Steps())
        if (step.kind == TutorialStep::Kind::Point)
          if (auto seen = TutorialTarget::Find(step.what, step.beside)) all.push_back(seen->area.Middle());
  if (all.empty()) return std::nullopt;
  return lesson.empty() ? chance_.Pick(all) : all.front();
}

std::string Newcomer::Do(const std::string& step) {
  if (!fault_.empty()) return std::exchange(fault_, "");
  if (step.starts_with("until ")) {
    constexpr size_t WORD = 6;
    const size_t end = step.rfind(' ');
    const double seconds = std::stod(step.substr(end));
    return Follow([&] { return IsBeyond(step.substr(WORD, end - WORD), seconds); }, LONGEST_ROAD);
  }
  if (step == GOES_ON_STEP) {
    const int enough = lines_ + LINES_ON;
    return Follow([&] { return lines_ >= enough; }, GOES_ON);
  }
  BeginAnew();
  coins_.reset();
  alone_ = 0;
  std::string fault;
  if (step == "words")
    fault = TapWords();
  else if (step.starts_with("refuse"))
    fault = Refuse(step != "refuse");
  else if (step.starts_with("spend ") || step == "hurt")
    Suffer(step);
  else
    fault = HastyPlayer::Do(step);
  acted_ = game_.Age();
  return fault;
}

// Whoever has read them wants them away. They must not hide what acts.
std::string Newcomer::TapWords() {
  hands_.Pass(REACTS);  // what he pressed before still opens
  TutorialHelper& trainer = TutorialHelper::Instance();
  if (!trainer.IsSpeaking() || WhereToPress()) return "";
  const QevWindow* before = QevWindow::GetUppermost();
  for (const Seen& seen : ScreenReader::Read())
    if (seen.name == "text" && seen.object->IsChildOf(*trainer.object)) {
      hands_.Press(seen.area.Middle());
      break;
    }
  hands_.Pass(REACTS);
  const QevWindow* now = QevWindow::GetUppermost();
  return now && now != before ? "a tap on the words opens " + now->object->name : "";
}

// Does as he is told, but goes back as soon as he can: in the end somebody must let him do something else. By key he
// only refuses windows, and builds what he is asked for.
std::string Newcomer::Refuse(bool byKey) {
  constexpr double FREE = 3, LONGEST = 75;  // seconds
  constexpr int OFTEN = 12;
  const double end = game_.Age() + LONGEST_WAY;
  double freeSince = game_.Age(), newSince = freeSince;
  int presses = 0;  // as he was told, since he last heard anything new
  for (size_t told = 0; game_.Age() < std::min(freeSince + FREE, end) && !IsLate();) {
    game_.Frame();
    const auto asked = WhereToPress();
    Note(asked.has_value());
    if (asked || !isFree_) freeSince = game_.Age();
    if (told_.size() != std::exchange(told, told_.size())) newSince = game_.Age(), presses = 0;
    if (game_.Age() > newSince + LONGEST && presses > OFTEN) return "whoever refuses is led in a circle: " + line_;
    if (game_.Age() < looks_) continue;
    looks_ = game_.Age() + REACTS;
    alarm(LONGEST_STEP);
    const bool hasOpened = QevWindow::GetUppermost();
    const std::vector<Seen> all = Hands::Pressable();
    if (hasOpened || all.size() < 2) freeSince = game_.Age();
    const auto no = std::ranges::find_if(all, [](const Seen& seen) {
      return seen.name == "noButton" || seen.name == "closeButton" || seen.name == "close";
    });
    if (no != all.end() && !byKey)
      hands_.Press(*no);
    else if (asked)
      hands_.Press(*asked), ++presses;
    else if (all.size() < 2)
      hands_.Press(all.empty() ? vec2(640, 235) : all[0].area.Middle());  // "Tap to open"
    else if (hasOpened)
      hands_.GoBack();
  }
  log_.Take();  // somebody has let him go, as he should
  rules_.Forget();
  return "";
}

// What may have happened while nobody led him: `spend 29` leaves him no more than that of anything.
void Newcomer::Suffer(const std::string& how) {
  if (!isFree_ || !WhatMustHold::IsHome() || QevWindow::GetUppermost()) return;
  if (how == "hurt") {
    for (auto& gladiator : CurrentGame::gameData->fighters) gladiator->normalizedHealth = 0.1f;
    return;
  }
  const int left = std::stoi(how.substr(how.find(' ')));
  const auto held = CurrentGame::gameData->resources;
  for (auto& [name, amount] : held)
    if (amount > left) DeveloperMode::DoCheat()("Give", {name, std::to_string(left - amount)});
  rules_.Forget();
}

// As he is told, and between the lessons as everybody finds his way.
std::string Newcomer::Follow(const std::function<bool()>& isThere, double seconds) {
  std::string fault;
  for (double end = game_.Age() + seconds; game_.Age() < end && !isThere() && !IsLate();) {
    game_.Frame();
    auto asked = WhereToPress();
    Note(asked.has_value());
    if (game_.Age() < looks_) continue;
    looks_ = game_.Age() + REACTS;
    alarm(LONGEST_STEP);
    if (fault = WhatIsWrong(); !fault.empty()) break;
    asked ? Obey(*asked) : FindWay();
  }
  rules_.Forget();
  return fault;
}

std::string Newcomer::WhatIsWrong() {
  constexpr int SEVERAL = 3;
  constexpr std::string_view ENDED = "TUTORIAL ENDED: ";
  for (auto& line : log_.Take()) {
    if (line.text.find("lets the player go") != std::string::npos) return line.text;
    const size_t at = line.text.find(ENDED);
    if (at != std::string::npos && !ended_.insert(line.text.substr(at)).second) return "it comes twice: " + line.text;
  }
  if (tries_ > SEVERAL && game_.Age() - triesSince_ > LONGEST_REFUSAL) return "he does in vain as he is told: " + line_;
  const MapBossInfo* boss = MapManager::Instance ? MapManager::Instance->Boss() : nullptr;
  both_ = boss && boss->IsSpeaking() && TutorialHelper::Instance().IsSpeaking() ? both_ + 1 : 0;
  if (both_ >= SEVERAL) return "two speak at once: " + line_;
  if (const std::string due = alone_ == LOOKS_AROUND - 1 ? WhatIsDue() : ""; !due.empty())
    return "nobody speaks, though it is time for " + due;
  const int paid = coins_ ? *coins_ - HardCoins() : 0;
  coins_.reset();
  return paid > 0 ? "he is led to pay amethysts: " + line_ + ", " + std::to_string(paid) : "";
}

// And does not begin, though nothing else goes on.
std::string Newcomer::WhatIsDue() {
  if (!WhatMustHold::IsHome() || WhatMustHold::IsTaught() || QevWindow::GetUppermost() || QevTooltip::Opened() ||
      !CityManager::Instance->selection.IsIdle())
    return "";
  for (auto* lesson : TutorialConsumableStage::All())
    if (Scenes::Active().find(lesson->scene) != std::string::npos && !Tutorial::isTutorialDone(lesson->name) &&
        !Tutorial::Instance->Freed().contains(lesson) && TutorialConditions::AllHold(lesson->when))
      return lesson->name;
  return "";
}

void Newcomer::Obey(vec2 at) {
  constexpr double STILL_ACTS = 2;  // seconds after a press of his own
  if (tries_++ == 0) triesSince_ = game_.Age();
  alone_ = 0;
  if (game_.Age() > acted_ + STILL_ACTS) coins_ = HardCoins();
  if (std::exchange(learnedIn_, line_) == line_ && !learned_.empty()) learned_.pop_back();
  learned_.push_back(at);
  hands_.Press(at);
}

// He is no trial of fights, nor of patience: both are made short.
void Newcomer::FindWay() {
  const MapBossInfo* boss = MapManager::Instance ? MapManager::Instance->Boss() : nullptr;
  if (boss && boss->IsSpeaking()) hands_.Press(vec2(640, 235));
  if (!WhatMustHold::Plays() || MapManager::ShowsNews()) alone_ = 0;
  if (WhatMustHold::IsHome()) comesHome_ = false;
  if (++alone_ < (WhatMustHold::IsTaught() ? WAITS : LOOKS_AROUND)) return;
  BeginAnew();
  auto cheat = [](const char* name) { DeveloperMode::DoCheat()(name, {}); };
  std::vector<Seen> all = Hands::Pressable();
  if (all.size() < 2) return hands_.Press(all.empty() ? vec2(640, 500) : all[0].area.Middle());  // "Tap to go on"
  for (const Seen& seen : all) {
    auto* card = seen.object->Get<CombatFighterInfo>();
    if (!card || card->GetState() == FighterCardState::ALREADY_PLACED) continue;
    if (CombatFighterInfo::CurrentSelected != card) hands_.Press(seen), hands_.Pass(REACTS);
    if (auto cell = TutorialTarget::Find("*cell", "")) return hands_.Press(cell->area.Middle());
  }
  const bool hasWindow = QevWindow::GetUppermost();
  if (hasWindow && alone_ % 5 == 0) return hands_.GoBack();
  if (WhatMustHold::IsHome() && !hasWindow && alone_ == LOOKS_AROUND) {
    game_.Sleep(3600);
    for (const char* gift : {"Heal all", "Full stores"}) cheat(gift);
    for (const Seen& seen : all)
      if (seen.name.starts_with("ManualTaskIcon")) return hands_.Press(seen);
    return;
  }
  for (const char* name :
       {"skipBtn", "takeBtn", "costButton", "yesButton", "closeButton", "close", "missions", "toCombatButton",
        comesHome_ ? "cityBtn" : "Campaign_", alone_ % 4 ? "Campaign_" : "goToLastMissionButton"})
    for (const Seen& seen : all)
      if (seen.name.starts_with(name) && seen.kind != "SurfaceButton" && seen.kind != "Thing")
        return hands_.Press(seen);
  if (WhatMustHold::IsInFight() && !hasWindow && !FirstCombatIntro::Instance) {
    fights_ += !std::exchange(comesHome_, true);
    return cheat(fights_ % 4 == 2 ? "Lose" : "Win");
  }
  if (hasWindow) hands_.Press(all[size_t(alone_) % all.size()]);  // one of several chests
}

void Newcomer::Note(bool isAsked) {
  const bool isFree = !isAsked && WhatMustHold::Plays();
  moments_ += isFree && !isFree_;
  isFree_ = isFree;
  const auto* lesson = WhatMustHold::IsTaught() ? Tutorial::Instance->ActiveStage() : nullptr;
  if (!lesson || Tutorial::Instance->ActiveStep() >= lesson->Steps().size()) return;
  const std::string now = lesson->name + " " + std::to_string(Tutorial::Instance->ActiveStep());
  if (now == line_) return;
  line_ = now;
  NoteSeen(fs::path(lesson->path).filename());
  begun_[now] = game_.Age();
  ++lines_, ++moments_;
  if (told_.insert(now).second) tries_ = 0;  // else he is led in a circle
}

bool Newcomer::IsBeyond(const std::string& line, double seconds) const {
  constexpr double ROUNDING = 0.001;
  auto begun = begun_.find(line);
  return begun != begun_.end() && game_.Age() > begun->second + seconds - ROUNDING;
}
