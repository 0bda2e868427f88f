/*
 * Decides what a player can do about one clan, and makes a button show it and do it. StateOf ranks
 * the cases; Show turns the result into a label, a fill and a reason for refusal, and OnClick
 * works it out afresh before it acts. The clan on show and the clan under the press are held
 * apart, in clanData and pressed_. Initialize is needed for each new clan, and is also what makes
 * a locked button pressable again.
 */
#include "windows/clans/ClanJoinButton.h"

#include "data/player/CurrentGame.h"
#include "data/player/UserInfo.h"
#include "engine/ui/button.h"
#include "rules/clans/Clan.h"
#include "rules/clans/server/ClanRequests.h"
#include "windows/clans/ClanWindow.h"
#include "windows/common/AwaitedAnswer.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/popups/WhyNot.h"

DESCRIBE(ClanJoinButton) {
  type.Base<Component>();
  FIELDS(saysMore);
}

using JoinState = ClanJoinButton::joinButtonStates;

// The order settles which answer wins where several fit. With 500 fame and no clan, a full clan
// that asks for 800 gives FULL, and the same clan with a free place gives NOTREQUIREMENTS.
JoinState ClanJoinButton::StateOf(const ClanInfoData& clan, const ClanInfoData* own, int fame) {
  if (own) return own->teamId == clan.teamId ? JoinState::YOURCLAN : JoinState::HASCLAN;
  if (clan.joinRequestPending) return JoinState::PENDING;
  if (clan.IsFull()) return JoinState::FULL;
  if (clan.minFame > fame) return JoinState::NOTREQUIREMENTS;
  return clan.LetsIn() ? JoinState::JOIN : JoinState::SENDREQUEST;
}

// What stands against a press.
static Refusal RefusalOf(JoinState state) {
  switch (state) {
    case JoinState::HASCLAN:
      return {ClanRefusals::HAS_CLAN};
    case JoinState::NOTREQUIREMENTS:
      return {ClanRefusals::FAME_TOO_LOW};
    case JoinState::PENDING:
      return {"_CLAN_PENDING_ERROR"};
    case JoinState::FULL:
      return {ClanRefusals::FULL};
    // Nothing stands against these states, and the empty Refusal lets OnClick go on.
    default:
      return {};
  }
}

static int Fame() { return CurrentGame::User() ? CurrentGame::User()->GetFame() : 0; }
bool ClanJoinButton::WantsMoreFame(const ClanInfoData& clan) { return clan.minFame > Fame(); }
JoinState ClanJoinButton::StateNow(const ClanInfoData& clan) { return StateOf(clan, Clan::Current(), Fame()); }

void ClanJoinButton::OnCreate() {
  // Show may put stone in its place, so the fill that the button came with is kept to be put back.
  invitingFill_ = Get<Button>()->fill;
  // A search's answer may bring another clan into its row before the button has acted.
  Get<VeltrinButton>()->OnPointerDownEvent.Add(this, [this](Object&) { pressed_ = clanData; });
  Get<VeltrinButton>()->OnClickEvent.Add(this, &ClanJoinButton::OnClick);
}

void ClanJoinButton::Initialize(const ClanInfoData& clan) {
  clanData = clan;
  Get<VeltrinButton>()->SetInteractable(true);
  Show();
}

void ClanJoinButton::Show() {
  // Without saysMore, missing fame is looked at before all else: a full clan that also asks for
  // too much is NOTREQUIREMENTS here, where StateNow would give FULL.
  JoinState joinState = !saysMore && WantsMoreFame(clanData) ? JoinState::NOTREQUIREMENTS : StateNow(clanData);
  Button& button = *Get<Button>();
  button.label = Words::Key(joinState == JoinState::PENDING    ? "_CLAN_PENDING"
                            : joinState == JoinState::YOURCLAN ? "_CLAN_VIEW_MYCLAN_KEY"
                            : clanData.LetsIn() || !saysMore   ? "_CLAN_JOIN_BUTTON"
                                                               : "_CLAN_SEND_REQUEST_BUTTON");
  bool isInviting =
      joinState == JoinState::JOIN || joinState == JoinState::SENDREQUEST || joinState == JoinState::YOURCLAN;
  bool isRefused = joinState == JoinState::PENDING || joinState == JoinState::NOTREQUIREMENTS;
  bool isFull = clanData.IsFull() && !Clan::HasClan();  // also for who has asked already
  // With saysMore only a full clan locks the button, since a press tells the other refusals.
  // Nothing here unlocks it.
  if (saysMore ? isFull : isRefused) Get<VeltrinButton>()->SetInteractable(false);
  WhyNot::Say(*this, RefusalOf(isFull ? JoinState::FULL : joinState).Text());
  button.fill = isInviting ? invitingFill_ : "stone";  // a press tells why
}

void ClanJoinButton::OnClick(Object& pressed) {
  if (saysMore) Get<VeltrinButton>()->SetInteractable(false);  // until it is shown for a clan anew
  // The player's clan or fame may have changed since the button was drawn.
  JoinState state = StateNow(pressed_);
  if (state == JoinState::YOURCLAN) return QevWindow::Of<ClanWindow>().MyClanState();
  if (Refusal why = RefusalOf(state)) return ErrorMessageManager::Tell(why);
  // The id is copied, because pressed_ may hold another clan by the time the answer comes.
  Clan::JoinClan(pressed_, AwaitedAnswer::To(pressed, [this, asked = pressed_.teamId] {
                   if (clanData.teamId != asked) return;  // another one stands there by now
                   // It may have been closed since it was shown, or have invited him.
                   clanData.joinRequestPending = !Clan::HasClan();
                   Show();
                 }));
}
