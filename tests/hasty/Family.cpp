/*
 * Plays a household of three devices on one server database, with steps drawn at random or given
 * as a list. Think names a step as text, Do carries it out and tells the FamilyBook beforehand
 * what may be lost by it, and Wait takes all devices through the same stretch of time. Check then
 * compares server and devices with the book. The first fault comes back as text and ends the run,
 * and an empty text means that all is well. In the end ComeHome has to bring each device online
 * into its city.
 */
#include "Family.h"

#include <deque>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "FamilyBook.h"
#include "engine/base/random.h"

namespace {
// Steps begin with the device's number, or stand for all of them.
class Household {
 public:
  Household(const std::string& folder, uint32_t seed);
  std::string Think();
  std::string Do(const std::string& step);  // what went wrong, or nothing
  std::string ComeHome();                   // one after another

 private:
  static constexpr int DEVICES = 3;
  static constexpr double A_MOMENT = 0.5;                         // seconds that one device is ahead of the next
  static constexpr double LONGEST_START = 60, LONGEST_WAY = 200;  // seconds
  struct Member {
    Member(const std::string& folder, const std::string& server) : device(folder, server) {}
    FamilyDevice device;
    DeviceView before;               // when it had a city last
    bool isAlone = false;            // nobody else has played since he chose his city here
    std::optional<double> leavesIn;  // seconds
  };
  std::string ThinkOf(const Member& member);
  std::string Do(Member& member, const std::string& step);
  std::string Wait(double seconds);
  std::string ComeHome(Member& member);
  std::string Check();

  // A deque leaves its members where they are when it grows, and the book knows devices by their
  // address.
  std::deque<Member> members_;
  FamilyBook book_;
  Random chance_;
  // One clock for the whole household, handed to a device with each step.
  DateTime now_{2026, 12, 24, 18};
  int deeds_ = 0;
  bool hasActed_ = false;
  std::deque<std::string> next_;  // what he has in mind already
};

Household::Household(const std::string& folder, uint32_t seed) : book_(folder + "/server/backend.db"), chance_(seed) {
  std::filesystem::create_directories(folder + "/server");
  for (int i = 1; i <= DEVICES; ++i)
    members_.emplace_back(folder + "/device " + std::to_string(i), folder + "/server/backend.db");
}

std::string Household::Think() {
  constexpr double WAITS[] = {0.05, 0.5, 2, 5, 20};  // seconds
  constexpr const char* HOURS[] = {"0.3", "2", "30"};
  constexpr double LONGEST_ROAD = 5;  // seconds
  constexpr const char* TAKE_LONG[] = {"start", "yes", "no", "login", "logout", "unlink", "buy"};
  // What is in mind already goes first, so that nothing random falls between steps that belong
  // together.
  if (!next_.empty()) {
    std::string step = next_.front();
    return next_.pop_front(), step;
  }
  auto wait = [&] { return "wait " + std::to_string(chance_.Pick(WAITS)); };
  // Deeds and waits take turns: exchange gives the old value, so the first call acts, the second
  // waits, and so on. Steps from next_ don't change the turn.
  if (std::exchange(hasActed_, !hasActed_)) return wait();
  if (chance_.Chance(0.12f)) return std::string("hours ") + chance_.Pick(HOURS);  // the server gets a city now and then
  // An index from 0 to 2, while the steps count the devices from 1.
  int who = chance_.Range(0, DEVICES);
  const std::string device = std::to_string(who + 1) + " ", what = ThinkOf(members_[size_t(who)]);
  if (what == "return") {  // he is in a hurry, and the game has to sign him in
    // These are queued behind the "return" that is handed out below. Three times, for example,
    // make three deeds within 0.3 seconds.
    for (int times = chance_.Range(0, 20); times > 0; --times)
      next_.insert(next_.end(), {"wait 0.1", device + "earn " + std::to_string(++deeds_)});
    if (chance_.Chance(0.5f)) next_.insert(next_.end(), {wait(), device + "kill"});
  }
  if (what == "free") next_ = {"wait 11"};  // what couldn't be saved is written with the game's next try
  // Other programs get the word in the middle of it.
  if (std::ranges::any_of(TAKE_LONG, [&](auto* it) { return what.starts_with(it); }) && chance_.Chance(0.5f)) {
    // "leave" with a number just sets a timer, so it goes out first, and the long step follows
    // from the queue and is interrupted when the timer ends. Squaring favours short times: 0.5
    // becomes 5 * 0.25 = 1.25 seconds.
    next_ = {device + what};
    return device + "leave " + std::to_string(LONGEST_ROAD * std::pow(chance_.Value(), 2));
  }
  return device + what;
}

// Each row: how often among a hundred.
std::string Household::ThinkOf(const Member& member) {
  constexpr const char* CLOCKS[] = {"-30", "-1", "0", "0", "2", "50"};  // hours ahead
  constexpr const char* LINES[] = {"server 0", "server 0.5", "server 3", "unsteady 0.2", "unsteady 0"};
  const FamilyDevice& device = member.device;
  const DeviceView& view = device.view;
  int what = chance_.Range(0, 100);
  // One number is drawn for all rows, and each row asked takes its share off until it falls below
  // zero. A 12 passes "leave or go offline" rows like this: 12 - 10 = 2, then 2 - 8 = -6, which is
  // a hit. Rows whose condition fails first take nothing.
  auto comes = [&](int often) { return (what -= often) < 0; };
  if (!device.IsOn()) return comes(15) ? std::string("clock ") + chance_.Pick(CLOCKS) : "start";
  if (device.IsAway()) return "return";
  // An open question has to be answered before anything else can be done in the game.
  if (!view.asks.empty()) return comes(50) ? "yes" : "no";
  if (!device.IsConnected() && comes(30)) return "online";
  if (view.isFree && comes(30)) return "earn " + std::to_string(++deeds_);
  if (view.isHome && view.isOnline) {
    if (comes(4)) return "buy";
    const char* kind = chance_.Chance(0.25f) ? "Games" : "Identity";
    if (!view.isSignedIn && comes(25)) return std::string("login ") + kind;
    if (view.isSignedIn && comes(12)) return chance_.Chance(0.25f) ? "unlink" : std::string("logout ") + kind;
  }
  if (comes(10)) return device.IsConnected() ? "offline" : "online";
  if (comes(8)) return "leave";
  if (comes(6)) return "close";
  if (comes(6)) return "kill";
  if (comes(2)) return device.IsFull() ? "free" : "full";
  // Whatever share the rows above leave over goes to changes of the line.
  return chance_.Pick(LINES);
}

std::string Household::Do(const std::string& step) {
  std::istringstream in(step);
  std::string who, what;
  in >> who;
  // The rest stays whole with its blanks: "1 login Games" becomes "1" and "login Games".
  std::getline(in >> std::ws, what);
  if (who == "wait") return Wait(std::stod(what));
  // Moves the common clock without letting any device live through it. They get the new time with
  // their next step.
  if (who == "hours") return now_ = now_ + TimeSpan::Hours(std::stod(what)), "";
  return Do(members_.at(size_t(std::stoi(who) - 1)), what);
}

std::string Household::Do(Member& member, const std::string& step) {
  FamilyDevice& device = member.device;
  // A copy, for the step changes the device's view, and what follows asks how things stood before
  // it.
  const DeviceView view = device.view;
  if (step.starts_with("leave ")) return member.leavesIn = std::stod(step.substr(6)), "";
  bool isOn = device.IsOn(), isHere = isOn && !device.IsAway();
  bool chooses = isHere && !view.asks.empty() && (step == "yes" || step == "no");
  if (step.starts_with("earn ") && view.isFree) book_.Earn(step.substr(5), view);
  // A full device can't save, so what the server lacks may go with the game. Without an earlier
  // city the next Check has nothing to compare.
  if ((step == "kill" || step == "close") && device.IsFull()) book_.Lose(device), member.before = {};
  if (chooses) {
    // If no other device was connected since his choice, and the server knows no deed that he
    // lacks, there is nothing to choose between.
    if (view.asks == DeviceView::CITY && member.isAlone && !book_.HasMore(view))
      return "it asks again which city, and nobody has done anything";
    book_.Choose(device, step == "yes");
  }
  if (std::string death = device.Do(step, now_); !death.empty()) return death;
  if (std::string fault = Check(); !fault.empty()) return fault;
  // Waits in steps of half a second, at most 120 of them for a start, and ends early with a fault,
  // when the device goes away, or when until is met.
  auto wait = [&](double longest, auto until) {
    std::string fault;
    for (double end = longest; end > 0 && fault.empty() && !device.IsAway() && !until(); end -= A_MOMENT)
      fault = Wait(A_MOMENT);
    return fault;
  };
  if (step == "start" && !isOn)
    return wait(LONGEST_START, [&] { return device.view.isHome || !device.view.asks.empty(); });
  if (!chooses) return "";
  // The full ten seconds, so that the choice can take effect before isAlone is set. Check clears
  // it again as soon as another device is connected.
  std::string fault = wait(10, [] { return false; });
  member.isAlone = !device.IsAway();
  return fault;
}

// Everybody lives through the same time.
std::string Household::Wait(double seconds) {
  while (seconds > 0) {
    double moment = std::min(seconds, A_MOMENT);
    // Cut down to the nearest leave: with one due in 1.25 seconds the moments are 0.5, 0.5 and
    // 0.25. A leave due at once makes a moment of 0, which uses up nothing of the wait.
    for (const Member& member : members_) moment = std::min(moment, member.leavesIn.value_or(moment));
    for (Member& member : members_) {
      if (std::string death = member.device.Do("wait " + std::to_string(moment), now_); !death.empty()) return death;
      if (!member.leavesIn || (*member.leavesIn -= moment) > 0) continue;
      member.leavesIn.reset();
      if (std::string death = member.device.Do("leave", now_); !death.empty()) return death;
    }
    // After all devices have had their turn, so that they begin the moment at the same time.
    now_ = now_ + TimeSpan::Seconds(moment);
    seconds -= moment;
    if (std::string fault = Check(); !fault.empty()) return fault;
  }
  return "";
}

std::string Household::Check() {
  // Goes first, for it reads the server's cities anew, and the devices are compared with these
  // below.
  if (std::string fault = book_.CheckServer(); !fault.empty()) return fault;
  for (Member& member : members_) {
    const FamilyDevice& device = member.device;
    for (const Member& other : members_)
      if (&other != &member && other.device.IsOn() && other.device.IsConnected()) member.isAlone = false;
    if (!device.IsOn()) continue;
    if (std::string fault = book_.Check(member.before, device); !fault.empty()) return "a device " + fault;
    // Taken over after the comparison, and kept while there is no city, so that the next one is
    // measured against the last that was seen.
    if (device.view.hasCity) member.before = device.view;
  }
  return "";
}

std::string Household::ComeHome() {
  for (Member& member : members_)
    if (std::string fault = ComeHome(member); !fault.empty()) return fault;
  return "";
}

std::string Household::ComeHome(Member& member) {
  const DeviceView& view = member.device.view;
  // A leave still pending would take him out of the game on his way home.
  member.leavesIn.reset();
  // Who may play is asked when the game starts or comes back: room is made while other programs have the word.
  for (const char* step : {"start", "return", "online", "server 0", "unsteady 0", "leave", "free", "return"})
    if (std::string fault = Do(member, step); !fault.empty()) return fault;
  constexpr double A_TRY = 5;  // seconds
  for (double spent = 0; !view.isHome || !view.isOnline; spent += A_TRY) {
    if (spent > LONGEST_WAY) return Do(member, "look"), "somebody is stuck";
    // Questions get a "yes" at any time. Otherwise he just waits for the first 50 of the 200
    // seconds, and then tries "back" every five.
    const char* way = !view.asks.empty() ? "yes" : spent < LONGEST_WAY / 4 ? "" : "back";
    if (std::string fault = Do(member, way); !fault.empty()) return fault;
    if (std::string fault = Wait(A_TRY); !fault.empty()) return fault;
  }
  return Do(member, "close");
}
}  // namespace

std::string Family::Play(const Steps* steps) {
  Clear();
  Household family(folder_, seed_);
  std::ofstream noted(folder_ + "/steps");
  for (size_t i = 0; i < (steps ? steps->size() : STEPS); ++i) {
    std::string step = steps ? (*steps)[i] : family.Think();
    // endl writes the step out before it is done, so it is in the file even if the run breaks off
    // in it.
    noted << step << std::endl;
    if (std::string fault = family.Do(step); !fault.empty()) return fault;
  }
  return family.ComeHome();
}
