/*
 * Builds letters about clan decisions and leaves their delivery to ServerMessages. An action
 * travels as JSON that names clan, doer and action, while an invitation or refusal carries text
 * keys with the bare team name as body. Both ways end in Send, which dates the letter and lets it
 * expire after DAYS_KEPT.
 */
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
  letter.titleKey = OnlineMessageClanAction::TITLE;
  letter.source = OnlineMessageClanAction::SOURCE;
  letter.body = ToJson(OnlineMessageClanAction{info->teamName, doer, action});
  Send(player, letter);
}

void ClanLetters::Invite(const std::string& player, const std::string& clan) { Tell(player, "CLAN_INVITATION", clan); }

void ClanLetters::Refuse(const std::string& player, const std::string& clan) { Tell(player, "CLAN_REFUSAL", clan); }

void ClanLetters::Tell(const std::string& player, const std::string& what, const std::string& clan) {
  ClanBook book(data_, now_);
  auto info = book.Read(clan, player, false);
  if (!info || !book.IsPerson(player)) return;
  OnlineMessage letter;
  letter.titleKey = what;
  // The text's key is derived from the title's: "CLAN_REFUSAL" needs a "CLAN_REFUSAL_TEXT" beside
  // it.
  letter.descriptionKey = what + "_TEXT";
  letter.body = info->teamName;
  letter.targetGroupId = clan;
  Send(player, letter);
}

// Takes the letter by value, so the dates and target set here stay out of the caller's copy.
void ClanLetters::Send(const std::string& player, OnlineMessage letter) {
  letter.deliveryDate = now_;
  letter.dateOfExpiry = now_.AddDays(DAYS_KEPT);
  letter.messageTarget = OnlineMessageTarget::TARGET_INDIVIDUAL;
  ServerMessages::Send(data_, player, letter);
}
