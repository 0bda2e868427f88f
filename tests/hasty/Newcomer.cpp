#include "Newcomer.h"

#include <unistd.h>

#include <filesystem>

#include "data/player/CurrentGame.h"
#include "data/player/DeveloperMode.h"
#include "data/player/GameData.h"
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
constexpr double LONGEST_REFUSAL = 10, LONGEST_ROAD = 7200, LONGEST_GO_ON = 60;  // seconds
constexpr int WAITS = 20;  // looks without a word from anybody while a lesson goes on
constexpr int LINES_TO_GO_ON = 3;
constexpr vec2 ANYWHERE{640, 235};  // where it only says "Tap to open", or somebody speaks

int HardCoins() { return CurrentGame::gameData->resources["HARD_COIN"]; }
std::optional<vec2> WhereToPress() {
  return WhatMustHold::IsTaught() ? TutorialHelper::Instance().WhereToPress() : std::nullopt;
}
bool IsBossSpeaking() {
  const MapBossInfo* boss = MapManager::Instance ? MapManager::Instance->Boss() : nullptr;
  return boss && boss->IsSpeaking();
}
}  // namespace

std::string Newcomer::Do(const std::string& step) {
  if (!fault_.empty()) return std::exchange(fault_, "");
  if (step.starts_with("until ")) {
    constexpr size_t WORD = 6;
    const size_t end = step.rfind(' ');
    const double seconds = std::stod(step.substr(end));
    return Follow([&] { return IsBeyond(step.substr(WORD, end - WORD), seconds); }, LONGEST_ROAD);
  }
  if (step == GO_ON) {
    const int enough = lines_ + LINES_TO_GO_ON;
    return Follow([&] { return lines_ >= enough; }, LONGEST_GO_ON);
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
      hands_.Press(all.empty() ? ANYWHERE : all[0].area.Middle());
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
  both_ = IsBossSpeaking() && TutorialHelper::Instance().IsSpeaking() ? both_ + 1 : 0;
  if (both_ >= SEVERAL) return "two speak at once: " + line_;
  if (alone_ == LOOKS_AROUND - 3) due_ = WhatIsDue();  // what comes by itself may make it time only now
  if (alone_ == LOOKS_AROUND - 1 && !due_.empty() && WhatIsDue() == due_)
    return "nobody speaks, though it is time for " + due_;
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

// Where no lesson says how to go on. He is no trial of fights, nor of patience: both are made short.
void Newcomer::FindWay() {
  if (IsBossSpeaking()) hands_.Press(ANYWHERE);
  if (!WhatMustHold::Plays() || MapManager::ShowsNews()) alone_ = 0;
  if (WhatMustHold::IsHome()) comesHome_ = false;
  if (++alone_ < (WhatMustHold::IsTaught() ? WAITS : LOOKS_AROUND)) return;
  BeginAnew();
  const std::vector<Seen> all = Hands::Pressable();
  if (all.size() < 2) return hands_.Press(all.empty() ? vec2(640, 500) : all[0].area.Middle());  // "Tap to go on"
  if (PlaceSomebody(all)) return;
  const bool hasWindow = QevWindow::GetUppermost();
  if (hasWindow && alone_ % 5 == 0) return hands_.GoBack();
  if (WhatMustHold::IsHome() && !hasWindow && alone_ == LOOKS_AROUND) return WaitForBuilders(all);
  if (TakeDoor(all)) return;
  if (WhatMustHold::IsInFight() && !hasWindow && !FirstCombatIntro::Instance) return EndFight();
  if (hasWindow) hands_.Press(all[size_t(alone_) % all.size()]);  // one of several chests
}

bool Newcomer::PlaceSomebody(const std::vector<Seen>& all) {
  for (const Seen& seen : all) {
    auto* card = seen.object->Get<CombatFighterInfo>();
    if (!card || card->GetState() == FighterCardState::ALREADY_PLACED) continue;
    if (CombatFighterInfo::CurrentSelected != card) hands_.Press(seen), hands_.Pass(REACTS);
    if (auto cell = TutorialTarget::Find("*cell", "")) {
      hands_.Press(cell->area.Middle());
      return true;
    }
  }
  return false;
}

// And fetches what they have done.
void Newcomer::WaitForBuilders(const std::vector<Seen>& all) {
  game_.Sleep(3600);
  for (const double end = game_.Age() + LONGEST_WAY; !WhatMustHold::Plays() && game_.Age() < end;) game_.Frame();
  for (const char* gift : {"Heal all", "Full stores"}) DeveloperMode::DoCheat()(gift, {});
  for (const Seen& seen : all)
    if (seen.name.starts_with("ManualTaskIcon")) return hands_.Press(seen);
}

// To the next fight, or home from one.
bool Newcomer::TakeDoor(const std::vector<Seen>& all) {
  for (const char* name :
       {"skipBtn", "takeBtn", "costButton", "yesButton", "closeButton", "close", "missions", "toCombatButton",
        comesHome_ ? "cityBtn" : "Campaign_", alone_ % 4 ? "Campaign_" : "goToLastMissionButton"})
    for (const Seen& seen : all)
      if (seen.name.starts_with(name) && seen.kind != "SurfaceButton" && seen.kind != "Thing") {
        hands_.Press(seen);
        return true;
      }
  return false;
}

void Newcomer::EndFight() {
  fights_ += !std::exchange(comesHome_, true);
  DeveloperMode::DoCheat()(fights_ % 4 == 2 ? "Lose" : "Win", {});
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
  NoteSeen(std::filesystem::path(lesson->path).filename());
  begun_[now] = game_.Age();
  ++lines_, ++moments_;
  if (told_.insert(now).second) tries_ = 0;  // else he is led in a circle
}

bool Newcomer::IsBeyond(const std::string& line, double seconds) const {
  constexpr double ROUNDING = 0.001;
  auto begun = begun_.find(line);
  return begun != begun_.end() && game_.Age() > begun->second + seconds - ROUNDING;
}
