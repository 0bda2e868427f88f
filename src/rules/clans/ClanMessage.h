#pragma once
#include <variant>

#include "data/clans/ClanMember.h"
#include "data/clans/ClanMessageTypes.h"
#include "data/clans/OrbRequest.h"

struct MessageBody;

// One line of the clan's chat as it is shown. What the system tells travels as "#SYSTEM#", a keyword, and its values
// between more "#", and is read in the player's language.
class ClanMessage {
 public:
  using MessageType = ClanMessageType;
  using MessageSubType = ClanMessageSubType;
  static constexpr const char* SYSTEM = "#SYSTEM#";

  MessageType messageType = MessageType::Default;
  MessageSubType messageSubType = MessageSubType::None;
  std::string playerName, playerId, messageId;
  std::string message;     // to be shown
  std::string messageRaw;  // as it came
  DateTime time = DeviceClock::UtcNow();
  // An open request for orbs; somebody who wants to join; a deleted line's id; both names of a war, or a request's id
  // and how many orbs it got.
  std::variant<std::monostate, OrbRequest, ClanMember, std::string, std::pair<std::string, std::string>> extraData;

  ClanMessage() = default;
  explicit ClanMessage(const MessageBody& body);
  ClanMessage(std::string playerName, const std::string& text, std::string playerId, std::string messageId,
              DateTime time = DeviceClock::UtcNow());
  void TryParseMessage(const std::string& text);
  bool IsSimpleText() const { return IsSimpleTextType(messageType); }
  static bool IsSimpleTextType(MessageType type) { return type == MessageType::Default || type == MessageType::System; }
  static std::string StripReservedWords(std::string text);
  static ClanMessage DonationAsSimpleText(const std::string& playerName, int amount);

 private:
  void ReadOrbRequest(const std::vector<std::string>& values);
  void ReadNotice(const std::string& keyword, const std::vector<std::string>& values);
};
