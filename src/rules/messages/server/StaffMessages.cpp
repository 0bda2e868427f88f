#include "rules/messages/server/StaffMessages.h"

#include "engine/base/guid.h"
#include "rules/messages/server/MessageRequests.h"
#include "services/backend/BackendServer.h"

DESCRIBE(SendOnlineMessage) { FIELDS(message, requestId); }
DESCRIBE(SendOnlineMessage::Answer) { FIELDS(players); }

namespace {
// Ids with commas, blanks or line ends between.
std::vector<std::string> SplitIds(const std::string& text) {
  std::vector<std::string> ids;
  std::string id;
  for (char c : text + " ") {
    if (!std::isspace(static_cast<unsigned char>(c)) && c != ',' && c != ';') {
      id += c;
    } else if (!id.empty()) {
      ids.push_back(std::exchange(id, {}));
    }
  }
  return ids;
}

SendOnlineMessage::Answer Send(BackendCall& call, const SendOnlineMessage& request) {
  OnlineMessage message = request.message;
  if (message.messageTarget == OnlineMessageTarget::TARGET_BROADCAST) {
    ServerMessages::Send(call.data, "", message);
    return {0};
  }
  std::vector<std::string> players = SplitIds(message.targetPlayerIds);
  if (message.messageTarget != OnlineMessageTarget::TARGET_INDIVIDUAL || players.empty())
    throw BackendFailure{BackendErrorCode::InvalidRequest, "It is not said to whom the message goes"};
  for (const std::string& player : players) {
    bool exists = false;
    call.data.Each("SELECT 1 FROM accounts WHERE player = ?", {player}, [&](const Database::Row&) { exists = true; });
    if (!exists) throw BackendFailure{BackendErrorCode::AccountNotFound, "Nobody has the id " + player};
  }
  for (const std::string& player : players) {
    message.id = NewGuid();
    message.targetPlayerIds = player;
    ServerMessages::Send(call.data, player, message);
  }
  return {int(players.size())};
}

const BackendRow<SendOnlineMessage> send(Send, BackendRow<SendOnlineMessage>::StaffOnly);
}  // namespace
