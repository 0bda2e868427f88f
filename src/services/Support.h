#pragma once
#include "engine/standard.h"

// Help for players, on pages that the support service shows.
class Support {
 public:
  virtual ~Support() = default;
  virtual void ShowQuestions() = 0;
  virtual void ShowSection(std::string id) = 0;
  virtual void ShowConversation() = 0;
  virtual void DescribePlayer(std::map<std::string, std::string> facts) = 0;
};
