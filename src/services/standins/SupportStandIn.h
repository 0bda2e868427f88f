#pragma once
#include "services/Network.h"
#include "services/Support.h"
#include "services/standins/StandIn.h"

// Keeps what players write on this machine, and answers each of them after a while.
class SupportStandIn final : public Support, public StandIn {
 public:
  struct Conversation {
    std::vector<Letter> letters;
    int unread = 0;
    DESCRIBED(Conversation)
  };
  static constexpr double ANSWERED_AFTER = 15 * 60;  // seconds
  static constexpr size_t MOST_KEPT = 40;            // letters of one player, with their answers

  SupportStandIn(AnswerQueue& queue, Network& network) : StandIn(queue), network_(network) {}
  void ShowQuestions() override { Show("QUESTIONS"); }
  void ShowSection(std::string id) override { Show(id); }
  void ShowConversation() override;
  void DescribePlayer(std::map<std::string, std::string> facts) override {
    WriteDown("DescribePlayer");
    player = std::move(facts);
  }
  void Write(std::string letter, Reply<bool> sent) override;
  std::vector<Letter> GetConversation() override;
  int CountUnread() override;

  std::map<std::string, std::string> player;

 private:
  void Show(const std::string& page);
  Conversation& Current();  // with the answer that is due by now
  bool Keep() const;

  Network& network_;
  std::optional<std::map<std::string, Conversation>> all_;  // by player, as soon as somebody asks
};
