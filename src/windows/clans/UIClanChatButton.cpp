/*
 * Opens the clan chat, shows the number of unread lines and tells the player clan news. Changes of
 * clan, chat history and connection lead to Refresh, which decides whether the button is seen,
 * what its badge says and who may invite. Orbs and decisions that came while nobody could tell of
 * them wait in shared stores of ClanHelper and ClanController. The methods here empty those stores
 * as they tell, so that several buttons or repeated events don't tell the same thing twice.
 */
#include "windows/clans/UIClanChatButton.h"

#include "core/InternetConnectionChecker.h"
#include "core/sound/SoundManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/social/OnlineMessageClanAction.h"
#include "engine/files/json.h"
#include "engine/ui/display.h"
#include "online/QevOnlineManager.h"
#include "rules/clans/ClanController.h"
#include "rules/clans/ClanHelper.h"
#include "windows/clans/ClanWindow.h"
#include "windows/clans/UIClanChat.h"
#include "windows/common/AwaitedAnswer.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/messages/OnlineMessagesWindow.h"
#include "windows/rivals/PlayerOptionsTooltip.h"

DESCRIBE(UIClanChatButton) { type.Base<Component>(); }

void UIClanChatButton::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, [](Object&) { UIClanChat::Of().Open(); });
  Clan::OnChanged.Add(this, &UIClanChatButton::Refresh);
  ClanChat::OnHistory.Add(this, &UIClanChatButton::Refresh);
  InternetConnectionChecker::OnInternetConnectionLost.Add(this, &UIClanChatButton::Refresh);
  InternetConnectionChecker::OnInternetConnectionFound.Add(this, &UIClanChatButton::Refresh);
  Clan::OnChanged.Add(this, &UIClanChatButton::TellOfOrbs);
  ClanHelper::OnOrbsReceived.Add(this, [this](const OrbDonation&) { TellOfOrbs(); });
  ClanHelper::OnOrbsBack.Add(this, &UIClanChatButton::TellOfOrbs);
  PlayerOptionsTooltip::WantsClan.Add(this, &UIClanChatButton::ShowClanOf);
  OnlineMessagesAndSocialWindow::WantsClan.Add(
      this, [](const std::string& id) { QevWindow::Of<ClanWindow>().MyClanStateAsVisitor({.teamId = id}); });
  Clan::OnChanged.Add(this, &UIClanChatButton::TellDecisions);
  OnlineMessagesController::OnMessageArrived.Add(this, &UIClanChatButton::TellDecision);
  if (Clan::HasClan()) Refresh();  // a hidden one has no start
}

// Those that came during a fight, where nobody tells of them.
void UIClanChatButton::TellDecisions() {
  std::vector<OnlineMessage>& untold = ClanController::untold;
  // The list is emptied before the loop, because TellDecision erases from that same list and would
  // upset a loop running over it.
  for (const OnlineMessage& letter : std::exchange(untold, {})) TellDecision(letter);
}

// What stands open changes with it.
void UIClanChatButton::TellDecision(const OnlineMessage& letter) {
  // A letter that arrives now may also be waiting in the list. Taking it out by its id keeps it
  // from being told again.
  std::erase_if(ClanController::untold, [&](const OnlineMessage& other) { return other.id == letter.id; });
  std::string words = OnlineMessagesAndSocialWindow::ClanActionText(letter);
  OnlineMessageClanAction decision;
  // A letter without words for a clan action, or with a body that can't be read, is passed over in
  // silence.
  if (words.empty() || !FromJson(letter.body, decision)) return;
  bool isSad = decision.actionType == ClanActionType::KICK || decision.actionType == ClanActionType::DEMOTE;
  auto& told = ErrorMessageManager::Instance();
  isSad ? told.ShowError(words) : told.ShowSuccess(words);
}

// One word for all that came, also while no scene was there to tell it, or nobody knew of his clan yet.
void UIClanChatButton::TellOfOrbs() {
  // The flag is reset as it is read, so the next event finds nothing to tell.
  if (bool& areBack = ClanHelper::areUntoldBack; std::exchange(areBack, false))
    ErrorMessageManager::Tell({"CLAN_ORBS_NOT_WANTED"});
  int& untold = ClanHelper::untold;
  // Without a clan the number stays as it is and is told once there is one. A number of 5 is then
  // told as 5 and set to 0.
  if (untold < 1 || !Clan::HasClan()) return;
  ErrorMessageManager::Instance().ShowSuccess(
      ClanMessage::DonationAsSimpleText(Clan::Current()->teamName, std::exchange(untold, 0)).message);
}

void UIClanChatButton::ShowClanOf(const std::string& playerId, Object& pressed) {
  Clan::FindClanOf(playerId, AwaitedAnswer::To(pressed, [](bool works, const std::vector<ClanInfoData>& clans) {
                     // Only the first clan found is shown. An empty list means no clan if the call
                     // worked, and a failed connection if not.
                     if (!clans.empty()) return QevWindow::Of<ClanWindow>().MyClanStateAsVisitor(clans[0]);
                     ErrorMessageManager::Tell({works ? "CLAN_PLAYER_HAS_NONE" : "GENERAL_CONNECTION_ERROR"});
                   }));
}

void UIClanChatButton::Invite(const std::string& playerId, Object& pressed) {
  const auto& waiting = ClanChat::GetJoinRequests();
  auto asked = std::ranges::find(waiting, playerId, &ClanMember::playFabPlayerId);
  // Somebody who has already asked to join is greeted by name as entering; others are told as
  // invited. The text is made before the call, while the entry is at hand.
  std::string text = asked == waiting.end() ? VeltrinLocalization::Get("CLAN_PLAYER_INVITED")
                                            : VeltrinLocalization::Get("CLAN_CHAT_ENTER_TEXT", {asked->name});
  Clan::InviteUser(playerId, AwaitedAnswer::To(pressed, [text] { ErrorMessageManager::Instance().ShowSuccess(text); }));
}

void UIClanChatButton::Refresh() {
  constexpr int MOST_TOLD = 9;
  // Refresh runs often, so the old hook goes first. Otherwise one press would invite several
  // times, and a player who is no longer an officer would keep the option.
  PlayerOptionsTooltip::WantsToInvite.RemoveAll(this);
  if (Clan::IsOfficer()) PlayerOptionsTooltip::WantsToInvite.Add(this, &UIClanChatButton::Invite);
  object->SetActive(Clan::HasClan() && QevOnlineManager::IsOnline());
  int unseen = UIClanChat::IsRead() ? 0 : ClanChat::GetUnseenCount();
  // The first count makes no sound, as it is compared with itself. After that, going from 2 to 3
  // does, and from 3 to 0 doesn't.
  if (unseen > told_.value_or(unseen)) SoundManager::PlayUI("message");
  told_ = unseen;
  // 9 is shown as it is, 10 as 9+.
  if (auto* badge = object->GetInChildren<Badge>(true))
    badge->text = unseen < 1 ? "" : unseen > MOST_TOLD ? "9+" : std::to_string(unseen);
}
