#pragma once
#include "../hasty/Hands.h"
#include "../hasty/WhatMustHold.h"

// He waits until he can press, and presses again when it has not worked.
class PatientPlayer {
 public:
  struct Stuck : std::runtime_error {
    using runtime_error::runtime_error;
  };
  using Test = std::function<bool()>;
  using Deed = std::function<void()>;
  static constexpr double LONGEST_ANSWER = 30;  // seconds; nothing waits longer

  // `onFrame`: after each.
  PatientPlayer(Game& game, Fate& fate, const std::string& folder, Deed onFrame);

  void Press(const std::string& wordsOrName);
  // Until it has worked. `way`: to the button, where it is no longer seen, or locked.
  void Ask(const std::string& button, const Test& hasWorked, const Deed& way = nullptr);
  void Go(const Deed& way);  // again where the connection was lost: some windows close with it
  void Write(const std::string& field, const std::string& text);  // in place of what stands there
  void Cheat(const std::string& name, const std::vector<std::string>& words = {});
  void Close();  // all windows
  void GoHome();
  void Leave(double seconds);  // other programs have the word
  void Pass(double seconds);
  bool Until(const Test& test, double seconds = LONGEST_ANSWER);
  void Need(const char* what, const Test& test, double seconds = 60);  // or he is stuck
  static std::optional<Seen> Find(const std::string& wordsOrName);
  static bool Sees(const std::string& wordsOrName);  // and nothing lies over it

  // What the server knows of him, however often its answer gets lost.
  template <class Request>
  typename Request::Answer AskServer(const Request& request) {
    for (int tries = 0; tries < 3; ++tries) {
      std::optional<BackendResult<typename Request::Answer>> result;
      Scope scope;
      Services::Get().backend.Ask(request, {&scope, [&](const auto& answer) { result = answer; }});
      if (Until([&] { return result.has_value(); }) && result->IsSuccess()) return result->answer;
    }
    throw Stuck("the server does not answer " + TypeOf<Request>().name);
  }

  void Check();  // what must always hold
  std::vector<std::string> faults;

 private:
  Game& game_;
  Hands hands_;
  WhatMustHold rules_;
  Deed onFrame_;
};
