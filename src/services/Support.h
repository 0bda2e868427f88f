#pragma once
#include "engine/base/date.h"
#include "engine/base/event.h"
#include "services/Reply.h"

// Help for players, on pages that the support service shows.
class Support {
 public:
  struct Letter {
    DateTime at;
    std::string text;
    bool isAnswer = false;  // its text is a key: everybody reads it in his own language
    DESCRIBED(Letter)
  };
  virtual ~Support() = default;
  virtual void ShowQuestions() = 0;
  virtual void ShowSection(std::string id) = 0;
  virtual void ShowConversation() = 0;  // what has been answered is read with it
  virtual void DescribePlayer(std::map<std::string, std::string> facts) = 0;

  virtual void Write(std::string letter, Reply<bool> sent) = 0;
  virtual std::vector<Letter> GetConversation() = 0;  // the oldest first
  virtual int CountUnread() = 0;                      // answers

  Event<const std::string&> onPage;  // "QUESTIONS", "CONVERSATION" or a section, for whoever can show it
};
