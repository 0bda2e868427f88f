#pragma once
#include "engine/base/event.h"

// Help for players, on pages that the support service shows.
class Support {
 public:
  virtual ~Support() = default;
  virtual void ShowQuestions() = 0;
  virtual void ShowSection(std::string id) = 0;
  virtual void ShowConversation() = 0;
  virtual void DescribePlayer(std::map<std::string, std::string> facts) = 0;

  Event<const std::string&> onPage;  // "QUESTIONS" or a section, for whoever can show it
};
