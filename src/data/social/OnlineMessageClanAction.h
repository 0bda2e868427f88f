#pragma once
#include "engine/base/type.h"

ENUM(ClanActionType, int32_t, KICK, PROMOTE, DEMOTE, JOIN)

// The body of a message of the kind TYPE_CLAN_ACTION.
struct OnlineMessageClanAction {
  static constexpr const char *TITLE = "_CLAN_ONLINE_MESSAGE_TITLE", *SOURCE = "_CLAN";  // of the letter
  std::string clanName;
  std::string clanMemberDoAction;  // who acted
  ClanActionType actionType = ClanActionType::KICK;
  DESCRIBED(OnlineMessageClanAction)
};
