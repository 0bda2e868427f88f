#pragma once
#include "PlayedGame.h"
#include "engine/base/log.h"

// What a month brought, to be read.
class Diary {
 public:
  explicit Diary(DateTime begins) : begins_(begins) {}
  double Day() const { return (PlayedGame::Now() - begins_.Date()).TotalDays() + 1; }

  struct Fight {
    std::string kind, name;  // "campaign HARD", "19"
    float ratio = 1;         // the team's power to the enemies', as it is shown
    bool won = false;
    double seconds = 0;
  };
  void Add(const Fight& fight);
  int LostInARow(const std::string& name) const;
  int CountFights() const;
  // Hard coins that come or go during the deed are known by that name.
  template <class Deed>
  void Count(const std::string& source, Deed deed) {
    int before = Held(ResourceTypes::HARD_COIN);
    deed();
    if (int change = Held(ResourceTypes::HARD_COIN) - before) coins_[source] += change;
  }
  void AddRecruit(int rank) { ++recruits_[rank]; }
  void AddWait(const std::string& reason, double seconds) { waits_[reason] += seconds; }
  void Complain(const std::string& what);  // what can't be, and is
  void GoAway(double seconds);             // what stands still meanwhile
  void EndSitting();                       // checks what must always hold
  void WriteDay(int day);
  void WriteAll(int days);
  bool IsClean() const { return impossible_.empty(); }

 private:
  struct Tally {
    int fought = 0, won = 0;
    double seconds = 0;
  };
  using Tallies = std::map<std::string, Tally>;
  static void Write(const char* title, const Tallies& all);
  void Write(const char* title, const std::map<std::string, double>& hours, int days) const;
  void ReadLog();

  DateTime begins_;
  Log::Silence silence_;
  Log::Capture log_;
  Tallies kinds_, missions_, challenges_, byRatio_;
  std::map<std::string, int> lostInARow_, coins_, faults_;
  std::map<std::string, std::pair<int, int>> walls_;  // the longest row of losses, and the day on which it ended
  std::map<std::string, double> waits_, headquartersWait_, full_, fullAtAStretch_, longestFull_;
  std::map<int, int> recruits_, headquarters_;  // by rank; the day of each level
  std::vector<std::string> impossible_;
  double builderIdle_ = 0, away_ = 0, roadStood_ = 0, longestStand_ = 0;
  int mostLost_ = 0;  // in a row, in one mission
  int foughtBefore_ = 0, wonBefore_ = 0, missionsWon_ = 0;
  size_t mostWaiting_ = 0;  // presents without room
};
