#pragma once
#include "HastyPlayer.h"
#include "Trial.h"

// Goes the road of the first hours, as the lessons say. Wherever a lesson begins, goes on or leaves him free he tries
// things of his own, in lives beside this one: each begins at that very moment, does a few, and goes on as it is told.
// `until AddHealthTutorial 1 0.5` leads him half a second beyond the moment in which that line of the lesson begins,
// `words` taps what the trainer says, `refuse` says no to all that he is led to, until he is left alone, and `go on`
// does as he is told for three more lines.
class Newcomer : public HastyPlayer {
 public:
  static constexpr size_t STEPS = 400;
  using HastyPlayer::HastyPlayer;
  static std::string FoundIn(const std::string& folder) { return folder + "/found"; }

 private:
  static constexpr double REACTS = 0.7, LONGEST_WAY = 240;  // seconds
  static constexpr int LOOKS_AROUND = 6;                    // without a word from anybody, before he finds his own way
  static constexpr const char* GO_ON = "go on";

  // The steps that only he knows.
  std::string Do(const std::string& step) override;
  std::string TapWords();
  std::string Refuse(bool byKey);
  void Suffer(const std::string& how);

  // His road.
  std::string Follow(const std::function<bool()>& isThere, double seconds);
  void Obey(vec2 at);
  void FindWay();
  bool PlaceSomebody(const std::vector<Seen>& all);
  void WaitForBuilders(const std::vector<Seen>& all);
  bool TakeDoor(const std::vector<Seen>& all);
  void EndFight();
  void Note(bool isAsked);
  void BeginAnew() { told_.clear(), tries_ = 0; }
  bool IsBeyond(const std::string& line, double seconds) const;
  std::string WhatIsWrong();
  static std::string WhatIsDue();

  // What he does of his own (NewcomersTries.cpp).
  class Beside;
  std::string Think() override;
  void Try(const std::string& here);
  uint16_t& TimesTried(const std::string& moment);
  void Tell(const std::string& here, Beside& beside, std::string fault);
  std::string ThinkOfHisOwn();
  std::optional<vec2> WhatComesLater(const std::string& lesson = "");

  std::map<std::string, double> begun_{{"none 0", 0}};  // lines of lessons in this life
  std::string line_ = "none 0";                         // the latest
  int lines_ = 0, moments_ = 0;                         // a line begins, or nobody asks for anything any more
  bool isFree_ = false;
  std::set<std::string> told_;   // lines, since he last did anything of his own
  std::set<std::string> ended_;  // lessons
  int tries_ = 0;                // to do as the latest says
  double triesSince_ = 0;
  double looks_ = 0;  // when he looks at the screen again
  double acted_ = 0;  // of his own
  int alone_ = 0;     // looks without a word from anybody
  std::string due_;   // lesson whose time has come while nobody spoke
  int both_ = 0;      // looks while the trainer and a boss speak
  int fights_ = 0;
  bool comesHome_ = false;     // from a fight
  std::optional<int> coins_;   // hard ones, before he did as he was told
  std::vector<vec2> learned_;  // where he was led, a place a line
  std::string learnedIn_;      // the latest such line
  Steps ideas_;                // what he does next
  std::string fault_;          // met while he thought
  Log::Capture log_;
};
