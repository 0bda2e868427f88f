#pragma once
#include "devtools/Panel.h"
#include "devtools/staff/OnlineMessagesSO.h"
#include "engine/base/ordered_map.h"

// A message of the staff while it is written: a copy of a template, looked at as the player will see it, and sent once.
class OnlineMessagingMenu : public std::enable_shared_from_this<OnlineMessagingMenu> {
 public:
  static constexpr double DAYS_VALID = 7;
  static constexpr const char* DATE_FORM = "d/M/yyyy H:m:s";  // in local time
  static constexpr const char* SOURCE = "Ostrevo Support";    // who writes when nobody else is named
  using Templates = OrderedMap<std::string, OnlineMessage>;
  static Templates GetAllMessages();   // with those that were kept since the game was opened, the newest last
  static Templates ShippedMessages();  // the game's own
  static OnlineMessage Write(const OnlineMessagesSO& from);
  static void KeepTemplate(const std::string& name, const OnlineMessage& message);
  static bool ForgetTemplate(const std::string& name);  // only one that was kept
  // To that player, or to those whom the template is for; valid from now on.
  static OnlineMessage Addressed(OnlineMessage message, const std::string& playerId);
  static OnlineMessage MakeMessage(OnlineMessageType type, const std::string& playerId);
  static std::string MyId();  // who plays here, where the staff works, too
  // Whoever sends it again because no answer came sends the same letter.
  static void Send(
      const OnlineMessage& message, std::function<void()> then = [] {});

  explicit OnlineMessagingMenu(const OnlineMessage& message);
  void Open(const std::string& title);
  std::vector<Panel::Row> Rows();
  OnlineMessage Finished() const;
  void SendMessageButtonListener(std::function<void()> then = [] {});

 private:
  void ReadBody();
  void Preview() const;  // in the player's own window
  void CheckBody() const;
  OnlineMessage Checked() const;  // what speaks against it is thrown
  void HasSent(const std::string& written);
  void TryOut();
  Panel::Row KeepRow();
  Panel::Row DateRow(const char* label, const char* name, DateTime OnlineMessage::*date);
  std::shared_ptr<OnlineMessage> message_;
  std::shared_ptr<GiftContent> gift_;                    // none: no present belongs to it
  std::shared_ptr<OnlineMessageClanAction> clanAction_;  // likewise
  std::string letterId_;
  std::string settled_;                        // as it began, was sent or kept
  std::map<std::string, std::string> unread_;  // dates that nobody can read, as they were written
};
