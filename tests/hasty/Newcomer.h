#pragma once
#include "HastyPlayer.h"

// Does as the lessons say, and before and between them now and then something of his own: mostly again what he has just
// learned. `until AddHealthTutorial 1 0.5` leads him half a second beyond the moment in which that line of the lesson
// begins, `words` taps what the trainer says, and `follow` leads to the end of his first hour.
class Newcomer : public HastyPlayer {
 public:
  static constexpr size_t STEPS = 40;
  using HastyPlayer::HastyPlayer;

 private:
  std::string Think() override;
  std::string Do(const std::string& step) override;
  std::string ThinkOfHisOwn();
  std::string TapWords();
  std::string FollowToTheEnd();
  std::string Follow(const std::function<bool()>& isThere, double seconds);
  std::string WhatIsWrong();
  void Obey(vec2 at);
  void FindWay();
  void NoteLine();
  void BeginAnew() { told_.clear(), tries_ = 0; }
  bool IsBeyond(const std::string& line, double seconds) const;

  std::map<std::string, double> begun_{{"none 0", 0}};  // lines of lessons in this life
  std::string line_ = "none 0";                         // the latest
  int lines_ = 0;
  std::set<std::string> told_;  // lines, since he last did anything of his own
  int tries_ = 0;               // to do as the latest says
  double triesSince_ = 0;
  double freeSince_ = 0;       // nobody asks for anything
  double looks_ = 0;           // when he looks at the screen again
  int alone_ = 0;              // looks without a word from anybody
  bool hasFought_ = false;     // since he was at home
  std::optional<int> coins_;   // hard ones, before he did as he was told
  std::vector<vec2> learned_;  // where he was led
  int ideas_ = 0;              // that he still has here
  std::string fault_;          // met while he thought
  Log::Capture log_;
};
