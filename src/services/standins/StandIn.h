#pragma once
#include <deque>

#include "engine/base/random.h"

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

 private:
  std::deque<Pending> pending_;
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

  // What is asked is carried out, but one answer gets lost, or comes so many seconds late.
  struct Mishap {
    size_t answer = 0;  // of those that are asked for from now on, from 1 on
    double late = 0;
  };
  void Expect(Mishap mishap) { mishap_ = mishap, awaited_.clear(); }
  const std::vector<std::string>& Awaited() const { return awaited_; }  // the operations since then

  const std::deque<Asked>& AllAsked() const { return asked_; }  // the last thousand
  int CountAsked(std::string_view what) const;

 protected:
  bool Fails() { return fails || chance_.Chance(failsOften / 2); }
  void WriteDown(std::string what, std::string with = "");
  // Hands over the answer in a later frame; `works` says whether it is to be a success.
  void Answer(std::function<void(bool works)> answer, std::function<bool()> isReady = nullptr);

 private:
  Random chance_;
  Mishap mishap_;
  std::vector<std::string> awaited_;
  AnswerQueue& queue_;
  std::deque<Asked> asked_;
};
