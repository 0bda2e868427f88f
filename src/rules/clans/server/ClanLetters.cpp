#include "rules/clans/server/ClanLetters.h"

#include "engine/files/json.h"
#include "rules/messages/server/MessageRequests.h"

void ClanLetters::Write(const std::string& player, ClanActionType action, const std::string& clan,
                        const std::string& doer) {
  ClanBook book(data_, now_);
  auto info = book.Read(clan, player, false);
  if (!info || !book.IsPerson(player)) return;
  OnlineMessage letter;
  letter.messageType = OnlineMessageType::TYPE_CLAN_ACTION;
  letter.titleKey = "_CLAN_ONLINE_MESSAGE_TITLE";
  letter.body = ToJson(OnlineMessageClanAction{info->teamName, doer, action});
  Send(player, letter);
}

void ClanLetters::Invite(const std::string& player, const std::string& clan) {
  auto info = ClanBook(data_, now_).Read(clan, player, false);
  if (!info) return;
  OnlineMessage letter;
  letter.titleKey = "CLAN_INVITATION";
  letter.descriptionKey = "CLAN_INVITATION_TEXT";
  letter.body = info->teamName;
  Send(player, letter);
}

void ClanLetters::Send(const std::string& player, OnlineMessage letter) {
  letter.deliveryDate = now_;
  letter.dateOfExpiry = now_.AddDays(DAYS_KEPT);
  letter.messageTarget = OnlineMessageTarget::TARGET_INDIVIDUAL;
  ServerMessages::Send(data_, player, letter);
}
