#pragma once
#include "services/Support.h"
#include "services/standins/StandIn.h"

class SupportStandIn final : public Support, public StandIn {
 public:
  using StandIn::StandIn;
  void ShowQuestions() override {
    WriteDown("ShowQuestions");
    onPage.Raise("QUESTIONS");
  }
  void ShowSection(std::string id) override {
    WriteDown("ShowSection", id);
    onPage.Raise(id);
  }
  void ShowConversation() override { WriteDown("ShowConversation"); }
  void DescribePlayer(std::map<std::string, std::string> facts) override {
    WriteDown("DescribePlayer");
    player = std::move(facts);
  }

  std::map<std::string, std::string> player;
};
