#pragma once
#include "Hands.h"
#include "Trial.h"
#include "WhatMustHold.h"

enum class End { Done, DiesAndReturns, Wrong };

// One life of the game in the hands of a hasty player.
class HastyPlayer {
 public:
  // `given`: steps to do again; else he thinks of his own.
  HastyPlayer(Fate& fate, const std::string& folder, const std::vector<std::string>* given, size_t count);
  virtual ~HastyPlayer() = default;
  End Live();

 protected:
  static constexpr int HOME_EVERY = 40;                                // steps
  static constexpr double LONGEST_START = 120, LONGEST_WAY_HOME = 60;  // seconds; lessons and fights take longer
  static constexpr double TO_PLAY_AGAIN = 10;                          // seconds of real time after its end
  static constexpr unsigned LONGEST_STEP = 60;                         // seconds of real time; then the game hangs

  End Take(const std::string& step);
  virtual std::string Think();
  virtual std::string Do(const std::string& step);  // what went wrong, or nothing
  std::string PressSomething();
  std::string Seconds(float least, float most);
  std::string Place();
  std::optional<int> UntilSomethingEnds();
  std::string Leave(double seconds);  // other programs have the word
  std::string GoHome();
  bool Listen();
  const Seen* WayOut(const std::vector<Seen>& all, int attempt, Random& any) const;
  End Fail(const std::string& fault);
  void NoteSeen();  // windows and lessons
  void NoteSeen(const std::string& name) {
    if (known_.insert(name).second) seen_ << name << std::endl;
  }
  bool IsLate() const { return Trial::SecondsLeft() < (given_ ? -TO_PLAY_AGAIN : 0); }

  Fate& fate_;
  std::string folder_;
  const std::vector<std::string>* given_;
  size_t count_;
  Random chance_;
  Game game_;
  Hands hands_;
  WhatMustHold rules_;
  std::ofstream steps_, seen_;
  std::set<std::string> known_;  // in this life
  bool isJustBack_ = false;      // from other programs
};
