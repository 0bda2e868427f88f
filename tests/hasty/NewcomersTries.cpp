// What the newcomer does of his own, in lives beside his road.
#include <unistd.h>

#include <filesystem>

#include "Newcomer.h"
#include "engine/files/files.h"
#include "tutorials/Tutorial.h"
#include "tutorials/TutorialTarget.h"

namespace {
namespace fs = std::filesystem;
constexpr int SHARP_LIVES = 3;  // in which he does what disturbs most; by chance in all others
constexpr int MOST_IDEAS = 3;
constexpr int LEFT[] = {0, 0, 29};  // of everything, once he is poor

std::string Tap(vec2 at) { return "tap " + std::to_string(int(at.x)) + "," + std::to_string(int(at.y)); }
std::string LessonOf(const std::string& line) { return line.substr(0, line.find(' ')); }

// The files of a game that goes on. They are put back into the same places, for it holds some of them open.
class KeptFiles {
 public:
  explicit KeptFiles(std::string folder) : folder_(std::move(folder)) {
    for (const fs::path& path : Find()) files_[path] = *Files::Read(path);
  }
  void PutBack() const {
    for (const fs::path& path : Find())
      if (!files_.contains(path)) fs::remove(path);
    for (auto& [path, content] : files_)
      if (Files::Read(path) != content) std::ofstream(path, std::ios::binary | std::ios::trunc) << content;
  }

 private:
  std::vector<fs::path> Find() const {
    std::vector<fs::path> found;
    for (auto& file : fs::recursive_directory_iterator(folder_))
      if (file.is_regular_file()) found.push_back(file.path());
    return found;
  }

  std::string folder_;
  std::map<std::string, std::string> files_;
};
}  // namespace

// Lives that begin at this very moment, as many as wanted.
class Newcomer::Beside : public Trial {
 public:
  // `first`: the number of the next life; the sharp ones come first.
  Beside(Newcomer& who, int first)
      : Trial(who.folder_ + "/beside"), who_(who), files_(who.folder_ + "/data"), next_(first) {
    Clear();
  }
  std::string Play() override {
    const int number = next_++;
    return InALifeOfChance([&] {
      WaitForNextLesson(number);
      const Steps sharp = FindSharpSteps(number);
      if (End end = Do(sharp); end != End::Done) return end;
      for (int i = sharp.empty() ? who_.chance_.Range(1, MOST_IDEAS + 1) : 0; i > 0; --i)
        if (End end = who_.Take(who_.ThinkOfHisOwn()); end != End::Done) return end;
      return who_.Take(GO_ON);
    });
  }
  // He wants none of what he is led to, and has spent all when he comes by again.
  std::string PlayContrary() {
    return InALifeOfChance([&] {
      const std::string left = std::to_string(who_.chance_.Pick(LEFT));
      return Do({"refuse", "spend " + left, "hurt", "press missions||0|3", "refuse by key", "press cityBtn||0|3",
                 "refuse by key"});
    });
  }
  std::string PlayAgain(const Steps& steps) override {
    return InALife([&] { return Do(steps); });
  }
  // What is done just before a lesson begins matters most: one life only finds out when that is, and which.
  void FindNextLesson() {
    InALife([&] {
      const int now = who_.lines_;
      const double begin = who_.game_.Age();
      who_.Follow([&] { return who_.lines_ > now; }, REACTS * LOOKS_AROUND);
      if (who_.lines_ > now) who_.steps_ << who_.game_.Age() - begin << "\n" << who_.line_ << std::endl;
      return End::Done;
    });
    const Steps found = Done();
    if (found.size() < 2) return;
    secondsToLesson_ = std::stof(found[0]);
    lesson_ = LessonOf(found[1]);
  }

 private:
  // Until just before it comes; by chance he doesn't.
  void WaitForNextLesson(int number) {
    const bool isEarly = number >= SHARP_LIVES && who_.chance_.Chance(0.3f);
    const float seconds = isEarly ? 0 : secondsToLesson_ - who_.chance_.Range(0.05f, 0.6f);
    if (seconds > 0) who_.Take("wait " + std::to_string(seconds));
  }
  // What the next lesson will ask for, and then again what he has just learned, the latest first.
  Steps FindSharpSteps(int number) const {
    const auto& learned = who_.learned_;
    auto next = number == 0 ? who_.WhatComesLater(lesson_) : std::nullopt;
    if (next) return {Tap(*next), "wait 1"};
    const size_t ago = size_t(std::max(number, 1));
    if (number >= SHARP_LIVES || ago > learned.size()) return {};
    return {Tap(learned[learned.size() - ago]), "wait 1"};
  }
  End Do(const Steps& steps) {
    for (const std::string& step : steps)
      if (End end = who_.Take(step); end != End::Done) return end;
    return End::Done;
  }
  // Each has a chance of its own.
  std::string InALifeOfChance(const std::function<End()>& life) {
    const auto luck = uint32_t(who_.chance_.Range(1, 1 << 30));
    return InALife([&] {
      who_.chance_.Seed(luck);
      return life();
    });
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
  KeptFiles files_;
  int next_;
  std::string lesson_;  // that comes next, if it is known
  float secondsToLesson_ = 0;
};

// He goes on to the next moment, and tries things of his own there. What he answers leads him to that moment again; a
// fault that he met on the way comes out as he does it.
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
  const bool isFree = isFree_ && Hands::Pressable().size() > 1, isNew = ++TimesTried(line_ + (isFree ? "+" : "")) == 1;
  Beside beside(*this, isNew ? 0 : chance_.Range(0, 2) * SHARP_LIVES);
  if (++TimesTried(LessonOf(line_)) == 1 || chance_.Chance(0.02f)) Tell(here, beside, beside.PlayContrary());
  if (!isNew && chance_.Chance(0.8f)) return;
  if (isFree) beside.FindNextLesson();
  int lives = isFree ? SHARP_LIVES : chance_.Chance(0.2f);
  while (lives-- > 0 && !IsLate()) {
    const std::string fault = beside.Play();
    const Steps steps = beside.Done();
    Tell(here, beside, fault);
    if (!isNew && fault.empty() && chance_.Chance(0.05f) && !steps.empty())  // that life becomes his own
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
        if (step.word == "point")
          if (auto seen = TutorialTarget::Find(step.what, step.beside)) all.push_back(seen->area.Middle());
  if (all.empty()) return std::nullopt;
  return lesson.empty() ? chance_.Pick(all) : all.front();
}
