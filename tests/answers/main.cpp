// Lost answers on every road: see README.md beside this file.
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <iostream>
#include <set>

#include "Walk.h"
#include "services/backend/BackendServer.h"
#include "support/grown_city.h"
#include "support/mishaps.h"

namespace {
namespace fs = std::filesystem;

// Made anew in each run, so that it is one of today's game.
std::string CityOf(const Road& road, const std::string& folder) {
  constexpr int LEVEL = 15;
  bool isAtWar = road.city == Road::AT_WAR;
  std::string city = folder + (isAtWar ? "/city at war" : "/city");
  if (fs::exists(city)) return city;
  pid_t child = fork();
  if (child == 0) {
    Log::Silence silence;
    DateTime now(Fate().now, DateKind::Utc);
    DeviceClock::Set(isAtWar ? now - TimeSpan::Days(DAYS_TO_WAR) - TimeSpan::Hours(1) : now);
    _exit(MakeGrownCity(LEVEL, city, isAtWar) ? 0 : 1);
  }
  int status = 1;
  waitpid(child, &status, 0);
  if (status != 0) throw std::runtime_error("no city could be made");
  return city;
}

// Without what a fight brings: after a lost answer it is another one. Which colours his mates' orbs have is chance,
// too.
std::set<std::string> WhatCounts(const Walk& walk) {
  std::set<std::string> all;
  int orbs = 0;
  for (const std::string& line : walk.has)
    if (line.starts_with("CLAN_"))
      orbs += std::stoi(line.substr(line.find(' ')));
    else
      all.insert(line.substr(0, line.find(", experience")));
  all.insert("orbs of the clan " + std::to_string(orbs));
  return all;
}
std::vector<std::string> Differences(const Walk& smooth, const Walk& walk) {
  std::vector<std::string> all = walk.faults;
  std::set<std::string> wanted = WhatCounts(smooth), has = WhatCounts(walk);
  for (const std::string& line : wanted)
    if (walk.hasArrived && !has.contains(line)) all.push_back("he should have " + line);
  for (const std::string& line : has)
    if (!wanted.contains(line)) all.push_back("he has " + line);
  return all;
}

class Trials {
 public:
  bool losesAnswers = true;
  size_t only = 0;    // the answer of that number
  int looksAway = 0;  // so often on each road, and no answer is lost

  void Try(const Road& road) {
    constexpr double SLOW = 0.6;  // seconds; else all has been answered before he can look away
    std::string city = CityOf(road, folder_), run = folder_ + "/run";
    const Trouble usual{.serverDelay = looksAway ? SLOW : 0};
    Walk smooth = Walk::Along(road, usual, city, run);
    ++roads_;
    asked_.insert(smooth.answers.begin(), smooth.answers.end());
    std::cout << road.name << ": " << smooth.answers.size() << " answers" << std::endl;
    Tell(road.name, smooth.faults, run);
    if (!smooth.faults.empty() || !losesAnswers) return;
    for (int i = 0; i < looksAway; ++i) LookAway(road, usual, smooth, (i + 0.5) / looksAway, i % 2);
    if (looksAway) return;
    std::map<std::string, int> often;
    for (size_t answer = 1; answer <= smooth.answers.size(); ++answer) {
      const std::string& what = smooth.answers[answer - 1];
      if (only ? answer != only : ++often[what] > MOST_ALIKE) continue;
      ++answers_;
      std::vector<std::string> asked = smooth.answers;
      for (const KindOfMishap& kind : KindOfMishap::ALL) {
        auto mishaps = kind.of(answer, asked);
        if (mishaps.empty()) continue;
        auto walk = [&](bool isDeadly) {
          Walk way = Walk::Along(road, {mishaps, isDeadly}, city, run);
          ++walks_;
          Tell(road.name + " " + std::to_string(answer) + " " + what + " " + kind.name +
                   (isDeadly ? ", and he dies" : ""),
               Differences(smooth, way), run);
          return way;
        };
        // It was done, and he has heard of a failure by then, or of nothing at all.
        if (mishaps.size() == 1 && mishaps[0].kind != Mishap::Unheard) walk(true);
        std::vector<std::string> answers = walk(false).answers;
        if (&kind == KindOfMishap::ALL) asked = answers;
      }
    }
  }

  bool End() const {
    fs::remove_all(folder_);
    std::cout << roads_ << " roads, " << answers_ << " answers, " << walks_ << " walks, " << faults_
              << " with a fault\nNever asked:";
    for (auto& [name, operation] : BackendServer::Operations())
      if (!operation.needsStaff && !asked_.contains(name)) std::cout << " " << name;
    std::cout << std::endl;
    return faults_ == 0;
  }

 private:
  static constexpr int MOST_ALIKE = 1;  // of one operation on a road

  // Where a share of the road lies behind him.
  void LookAway(const Road& road, Trouble trouble, const Walk& smooth, double share, bool isLong) {
    constexpr double A_GLANCE = 1, A_CALL = 300;  // seconds
    trouble.away = {smooth.seconds * share, isLong ? A_CALL : A_GLANCE};
    for (bool isDeadly : {false, true}) {
      trouble.isDeadly = isDeadly;
      Walk way = Walk::Along(road, trouble, CityOf(road, folder_), folder_ + "/run");
      ++walks_;
      Tell(road.name + " away " + std::to_string(std::lround(share * 100)) + "% " + (isLong ? "long" : "short") +
               (isDeadly ? ", and he dies" : ""),
           Differences(smooth, way), folder_ + "/run");
    }
  }

  // What he pressed, and where he got stuck, what he saw, stays in a folder of that name.
  void Tell(const std::string& what, const std::vector<std::string>& faults, const std::string& run) {
    if (faults.empty()) return;
    ++faults_;
    std::cout << "  " << what << "\n";
    for (const std::string& fault : faults) std::cout << "      " << fault << "\n";
    std::cout << std::flush;
    const fs::path kept = fs::path(folder_).parent_path() / what;
    fs::remove_all(kept);
    fs::rename(run, kept);
  }

  const std::string folder_ = fs::absolute("build/answers/" + std::to_string(getpid()));  // others may run beside it
  std::set<std::string> asked_;
  int roads_ = 0, answers_ = 0, walks_ = 0, faults_ = 0;
};
}  // namespace

int main(int count, char** words) {
  std::vector<std::string> names;
  Trials trials;
  for (int i = 1; i < count; ++i) {
    std::string word = words[i];
    if (word == "--smooth")
      trials.losesAnswers = false;
    else if (word == "--away" && i + 1 < count)
      trials.looksAway = std::atoi(words[++i]);
    else if (word == "--answer" && i + 1 < count)
      trials.only = std::strtoul(words[++i], nullptr, 10);
    else
      names.push_back(word);
  }
  for (const Road* road : Road::All())
    if (names.empty() ||
        std::ranges::any_of(names, [&](auto& part) { return road->name.find(part) != std::string::npos; }))
      trials.Try(*road);
  return trials.End() ? 0 : 1;
}
