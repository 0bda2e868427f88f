#pragma once
#include <deque>

#include "engine/base/random.h"

// What goes wrong with one answer.
struct Mishap {
  enum Kind { Unheard, Lost, Late };  // nothing is done; all is done, and only the answer gets lost; it comes later
  size_t answer = 0;                  // which of those that are asked for from then on; the first is 1
  Kind kind = Lost;
  double seconds = 0;  // until whoever asked hears of it
};

// Requests of all stand-ins, in the order in which they came.
class AnswerQueue {
 public:
  struct Pending {
    const void* service;
    double wait;                    // seconds left
    std::function<bool()> isReady;  // none: at once
    std::function<void()> answer;
  };
  void Add(Pending pending) { pending_.push_back(std::move(pending)); }
  // Answers what was asked before this call; of one service nothing overtakes.
  void Update(double seconds);

  // Counts the answers from now on, and some go wrong.
  void Expect(std::vector<Mishap> mishaps);
  const std::vector<std::string>& Counted() const { return counted_; }  // the operations
  const Mishap* Next() const;                                           // of the answer that is asked for next
  void Count(const std::string& operation);

 private:
  std::deque<Pending> pending_;
  bool counts_ = false;
  std::vector<Mishap> mishaps_;
  std::vector<std::string> counted_;
};

// What all stand-ins have in common: they write down what they were asked, and a test or a script decides how they
// answer.
class StandIn {
 public:
  struct Asked {
    std::string what;  // the operation
    std::string with;  // its values, never a secret
  };
  explicit StandIn(AnswerQueue& queue) : queue_(queue) {}
  StandIn(const StandIn&) = delete;
  virtual ~StandIn() = default;

  bool fails = false;
  float failsOften = 0;      // 0 to 1, by chance; half of them are carried out, and only the answer is lost
  bool staysSilent = false;  // requests are never answered
  double delay = 0;          // seconds

  const std::deque<Asked>& AllAsked() const { return asked_; }  // the last thousand
  int CountAsked(std::string_view what) const;

 protected:
  // For whoever does what was asked before the answer is due; all others do it with the answer.
  bool IsHeard();
  void WriteDown(std::string what, std::string with = "");
  // Hands over the answer in a later frame; `works` says whether it is to be a success.
  void Answer(std::function<void(bool works)> answer, std::function<bool()> isReady = nullptr);

 private:
  bool Fails() { return fails || chance_.Chance(failsOften / 2); }
  Random chance_;
  AnswerQueue& queue_;
  std::deque<Asked> asked_;
};
