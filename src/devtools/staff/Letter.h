#pragma once
#include "data/social/Gift.h"
#include "data/social/OnlineMessage.h"
#include "data/social/OnlineMessageClanAction.h"
#include "devtools/Panel.h"

// A message of the staff while it is written: a copy of a template, looked at as the player will see it, and sent once.
class Letter : public std::enable_shared_from_this<Letter> {
 public:
  static constexpr double DAYS_VALID = 7;
  // From one of the templates; to that player, or to nobody yet.
  static void OpenNew(const std::string& playerId);
  static OnlineMessage MakeMessage(OnlineMessageType type, const std::string& playerId);
  static void Send(
      const OnlineMessage& message, std::function<void()> then = [] {});

  explicit Letter(const OnlineMessage& message);
  void Open(const std::string& title);
  std::vector<Panel::Row> Rows();
  OnlineMessage Finished() const;

 private:
  void ReadBody();
  void Preview() const;  // in the player's own window
  void CheckBody() const;
  OnlineMessage Checked() const;  // what speaks against it is thrown
  void SendThis();
  void TryOut();
  Panel::Row KeepRow();
  std::shared_ptr<OnlineMessage> message_;
  std::shared_ptr<GiftContent> gift_;                    // none: no present belongs to it
  std::shared_ptr<OnlineMessageClanAction> clanAction_;  // likewise
  std::string letterId_;
  std::string settled_;  // as it began, was sent or kept
};
