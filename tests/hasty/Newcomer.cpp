#include "Newcomer.h"

#include <unistd.h>

#include "data/player/CurrentGame.h"
#include "data/player/DeveloperMode.h"
#include "data/player/GameData.h"
#include "rules/map/MapBossInfo.h"
#include "rules/map/MapManager.h"
#include "tutorials/Tutorial.h"
#include "tutorials/TutorialHelper.h"
#include "tutorials/TutorialTarget.h"
#include "windows/common/QevWindow.h"
#include "windows/fight/placing/CombatFighterInfo.h"

namespace {
constexpr double REACTS = 0.7, LONGEST_REFUSAL = 10, LONGEST_WAY = 240, LONGEST_HOUR = 1800;  // seconds
constexpr int LOOKS_AROUND = 6, WAITS = 20, RESTS = 60, LOST = 250;  // looks without a word from anybody
constexpr int LINES = 100, EARLY = 25;
constexpr const char* LAST_LESSON = "HireGladiatorsTutorial";  // it ends when the first three houses stand

int HardCoins() { return CurrentGame::gameData->resources["HARD_COIN"]; }
std::optional<vec2> WhereToPress() {
  return WhatMustHold::IsTaught() ? TutorialHelper::Instance().WhereToPress() : std::nullopt;
}
std::string Tap(vec2 at) { return "tap " + std::to_string(int(at.x)) + "," + std::to_string(int(at.y)); }
}  // namespace

// Mostly while nobody asks for anything: the next lesson then meets the game as he has left it.
std::string Newcomer::Think() {
  if (fate_.next + 1 >= count_) return "follow";
  if (ideas_-- > 0) return ThinkOfHisOwn();
  ideas_ = chance_.Range(1, 4);
  const int first = lines_ + chance_.Range(0, fate_.next > 0 ? 3 : chance_.Chance(0.5f) ? EARLY : LINES);
  const bool isFree = chance_.Chance(0.7f);
  const double after = chance_.Range(0.f, chance_.Chance(0.7f) ? 1.5f : 9.f), now = game_.Age();
  auto isThere = [&] {
    if (isFree) return lines_ >= first && game_.Age() >= std::max(freeSince_, now) + after;
    return lines_ > first || (lines_ == first && IsBeyond(line_, after));
  };
  fault_ = Follow(isThere, LONGEST_WAY);
  return fault_.empty() ? "until " + line_ + " " + std::to_string(game_.Age() - begun_[line_]) : "follow";
}

std::string Newcomer::ThinkOfHisOwn() {
  int what = chance_.Range(0, 100);
  auto comes = [&](int often) { return (what -= often) < 0; };
  const int latest = std::min(3, int(learned_.size()));
  if (latest > 0 && comes(50)) return Tap(learned_[learned_.size() - chance_.Range(1, latest + 1)]);
  if (comes(6)) return "words";
  if (comes(6)) return "back " + Seconds(0.05f, 3);
  if (comes(5)) return "drag " + Place() + " " + Place();
  if (comes(5)) return "wait " + Seconds(0.5f, 20);
  if (comes(2)) return chance_.Chance(0.5f) ? "away 1" : "away 7200";
  if (comes(3)) return chance_.Chance(0.5f) ? "kill" : "restart";
  if (comes(6))
    if (auto somebody = TutorialTarget::Find(chance_.Chance(0.5f) ? "*gladiator" : "*enemy", ""))
      return Tap(somebody->area.Middle());
  std::vector<Seen> all = Hands::Pressable();
  return all.empty() ? "tap " + Place() : "press " + Hands::Describe(chance_.Pick(all)) + "|" + Seconds(0.05f, 3);
}

std::string Newcomer::Do(const std::string& step) {
  if (!fault_.empty()) return std::exchange(fault_, "");
  if (step == "follow") return FollowToTheEnd();
  if (step.starts_with("until ")) {
    constexpr size_t WORD = 6;
    const size_t end = step.rfind(' ');
    const double seconds = std::stod(step.substr(end));
    return Follow([&] { return IsBeyond(step.substr(WORD, end - WORD), seconds); }, LONGEST_WAY);
  }
  BeginAnew();
  coins_.reset();
  alone_ = 0;
  return step == "words" ? TapWords() : HastyPlayer::Do(step);
}

// Whoever has read them wants them away. They must not hide what acts.
std::string Newcomer::TapWords() {
  hands_.Pass(REACTS);  // what he pressed before still opens
  TutorialHelper& trainer = TutorialHelper::Instance();
  if (!trainer.IsSpeaking() || WhereToPress()) return "";
  const QevWindow* before = QevWindow::GetUppermost();
  for (const Seen& seen : ScreenReader::Read())
    if (seen.name == "text" && seen.object->IsChildOf(*trainer.object)) {
      coins_ = HardCoins();
      hands_.Press(seen.area.Middle());
      break;
    }
  hands_.Pass(REACTS);
  const QevWindow* now = QevWindow::GetUppermost();
  return now && now != before ? "a tap on the words opens " + now->object->name : "";
}

std::string Newcomer::FollowToTheEnd() {
  auto isOver = [] { return Tutorial::isTutorialDone(LAST_LESSON); };
  if (std::string fault = Follow(isOver, LONGEST_HOUR); !fault.empty()) return fault;
  return isOver() ? GoHome() : "the first houses never stand: " + WhatMustHold::Where();
}

// As he is told, and between the lessons as everybody finds his way.
std::string Newcomer::Follow(const std::function<bool()>& isThere, double seconds) {
  for (double end = game_.Age() + seconds; game_.Age() < end && !isThere();) {
    game_.Frame();
    NoteLine();
    auto asked = WhereToPress();
    if (asked || !WhatMustHold::Plays()) freeSince_ = game_.Age();
    if (game_.Age() < looks_) continue;
    looks_ = game_.Age() + REACTS;
    alarm(LONGEST_STEP);
    if (std::string fault = WhatIsWrong(); !fault.empty()) return fault;
    asked ? Obey(*asked) : FindWay();
  }
  return "";
}

std::string Newcomer::WhatIsWrong() {
  constexpr int SEVERAL = 3;
  for (auto& line : log_.Take())
    if (tries_ >= SEVERAL && line.text.find("lets the player go") != std::string::npos) return line.text;
  if (tries_ > SEVERAL && game_.Age() - triesSince_ > LONGEST_REFUSAL) return "he does in vain as he is told: " + line_;
  if (alone_ > LOST) return "nobody helps him on: " + WhatMustHold::Where();
  const int paid = coins_ ? *coins_ - HardCoins() : 0;
  coins_.reset();
  return paid > 0 ? "he is led to pay " + std::to_string(paid) + " amethysts: " + line_ : "";
}

void Newcomer::Obey(vec2 at) {
  if (tries_++ == 0) triesSince_ = game_.Age();
  alone_ = 0;
  coins_ = HardCoins();
  learned_.push_back(at);
  hands_.Press(at);
}

void Newcomer::FindWay() {
  const MapBossInfo* boss = MapManager::Instance ? MapManager::Instance->Boss() : nullptr;
  if (boss && boss->IsSpeaking()) hands_.Press(vec2(640, 235));
  if (!WhatMustHold::Plays() || MapManager::ShowsNews()) alone_ = 0;
  hasFought_ = WhatMustHold::IsInFight() || (hasFought_ && !WhatMustHold::IsHome());
  if (++alone_ < (WhatMustHold::IsTaught() ? WAITS : LOOKS_AROUND)) return;
  BeginAnew();
  if (alone_ % RESTS == 0)  // whoever has lost comes back with new strength
    for (const char* gift : {"Heal all", "Full stores"}) DeveloperMode::DoCheat()(gift, {});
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
  for (const char* name : {"skipBtn", "takeBtn", "costButton", "yesButton", "closeButton", "close", "missions",
                           "toCombatButton", hasFought_ ? "cityBtn" : "Campaign_", "goToLastMissionButton"})
    for (const Seen& seen : all)
      if (seen.name.starts_with(name) && seen.kind != "SurfaceButton" && seen.kind != "Thing")
        return hands_.Press(seen);
  if (hasWindow) hands_.Press(all[size_t(alone_) % all.size()]);  // one of several chests
}

void Newcomer::NoteLine() {
  const auto* lesson = WhatMustHold::IsTaught() ? Tutorial::Instance->ActiveStage() : nullptr;
  if (!lesson || Tutorial::Instance->ActiveStep() >= lesson->Steps().size()) return;
  const std::string now = lesson->name + " " + std::to_string(Tutorial::Instance->ActiveStep());
  if (now == line_) return;
  line_ = now;
  begun_[now] = game_.Age();
  ++lines_;
  if (told_.insert(now).second) tries_ = 0;  // else he is led in a circle
}

bool Newcomer::IsBeyond(const std::string& line, double seconds) const {
  constexpr double ROUNDING = 0.001;
  auto begun = begun_.find(line);
  return begun != begun_.end() && game_.Age() > begun->second + seconds - ROUNDING;
}
