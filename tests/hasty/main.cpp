// Hasty hands at the whole game: see README.md beside this file.
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <iostream>

#include "Lives.h"
#include "engine/base/log.h"
#include "support/grown_city.h"

namespace {
namespace fs = std::filesystem;
struct City {
  int level = 0;  // 0: a new player
  bool isAtWar = false;
};
constexpr City CITIES[] = {{8}, {15}, {3}, {25}, {}, {15, true}};  // by turns, a seed each
constexpr size_t STEPS = 400;                                      // of one seed
constexpr double LONGEST_REDUCTION = 90;                           // seconds

struct Wish {
  uint32_t seed = 1;
  double seconds = 120;
  std::string steps;  // a file with steps to do again
};

// None when something is wrong.
std::optional<Wish> Read(int count, char** words) {
  Wish wish;
  for (int i = 1; i < count; i += 2) {
    std::string name = words[i];
    if (i + 1 == count) return {};
    if (name == "--seed")
      wish.seed = uint32_t(std::strtoul(words[i + 1], nullptr, 10));
    else if (name == "--seconds")
      wish.seconds = std::strtod(words[i + 1], nullptr);
    else if (name == "--play")
      wish.steps = words[i + 1];
    else
      return {};
  }
  return wish;
}

// Made anew in each run, so that it is always one of today's game.
std::string CityOf(uint32_t seed, const std::string& folder) {
  const City& wanted = CITIES[(seed - 1) % std::size(CITIES)];
  std::string city = folder + "/city-" + std::to_string(wanted.level) + (wanted.isAtWar ? "-at-war" : "");
  if (wanted.level == 0) return "";
  if (fs::exists(city)) return city;
  pid_t child = fork();
  if (child == 0) {
    Log::Silence silence;
    if (wanted.isAtWar)  // the fights go on when he begins
      DeviceClock::Set(DateTime(Fate().now, DateKind::Utc) - TimeSpan::Days(DAYS_TO_WAR) - TimeSpan::Hours(1));
    _exit(MakeGrownCity(wanted.level, city, wanted.isAtWar) ? 0 : 1);
  }
  int status = 1;
  waitpid(child, &status, 0);
  if (status != 0) throw std::runtime_error("no city of level " + std::to_string(wanted.level) + " could be made");
  return city;
}

void Tell(const Steps& steps) {
  for (const std::string& step : steps) std::cout << "    " << step << "\n";
  std::cout << std::flush;
}
}  // namespace

int main(int count, char** words) {
  std::optional<Wish> wish = Read(count, words);
  if (!wish || wish->seed == 0) return std::cerr << "carvalon_hasty [--seed N] [--seconds N] [--play FILE]\n", 2;
  const std::string folder = fs::absolute("build/hasty/" + std::to_string(wish->seed));
  fs::remove_all(folder);
  if (!wish->steps.empty()) {
    std::string fault = Lives(CityOf(wish->seed, folder), folder + "/run").PlayAgain(Lives::ReadSteps(wish->steps));
    std::cout << (fault.empty() ? "Nothing went wrong." : fault) << std::endl;
    return !fault.empty();
  }
  auto begin = std::chrono::steady_clock::now();
  auto spent = [&] { return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count(); };
  size_t done = 0;
  int faults = 0;
  for (uint32_t seed = wish->seed; spent() < wish->seconds; ++seed) {
    Lives lives(CityOf(seed, folder), folder + "/run-" + std::to_string(seed));
    std::string fault = lives.Play(STEPS, seed);
    done += lives.Count();
    std::cout << "seed " << seed << ": " << lives.Count() << " steps, " << done << " in all, " << int(spent()) << " s"
              << std::endl;
    if (fault.empty()) continue;
    ++faults;
    std::cout << "  " << fault << std::endl;
    Steps all = lives.Done(), few = lives.Reduce(all, fault, LONGEST_REDUCTION);
    bool comesAgain = Lives::AreAlike(lives.PlayAgain(few), fault);
    std::cout << (comesAgain ? "  comes again with:" : "  does not come again; last tried:") << std::endl;
    Tell(few);
  }
  return faults > 0;
}
