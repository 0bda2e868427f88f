/*
 * Fills one row about a clan member and wires whichever buttons its layout has. The ORDERS table
 * ties a button's name to the permission it needs and the call it makes: OnCreate connects the
 * clicks from it, and RefreshContent shows or hides by it what ActionsFor allows. A click acts on
 * the member noted when the finger came down, not on the one the row shows by then. Leaving first
 * asks a yes/no question.
 */
#include "windows/clans/UIClanMember.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "engine/base/figures.h"
#include "engine/ui/image.h"
#include "rules/clans/ClanChat.h"
#include "windows/clans/UIClan.h"
#include "windows/common/AwaitedAnswer.h"
#include "windows/common/popups/YesNoWindow.h"

DESCRIBE(UIClanMember) {
  type.Base<Component>();
  FIELDS(playerName, power, fame);
}

namespace {
using Actions = UIClanMember::Actions;
struct Order {
  const char* button;
  // RefreshContent passes over entries without a flag, so accept and reject are as visible as the
  // layout and its buttonPanel make them.
  bool Actions::*isAllowed;  // none: to whoever sees it
  void (*give)(const ClanMember&, Clan::Done);
};
constexpr Order ORDERS[] = {
    {"promoteButton", &Actions::promote, Clan::PromoteClanMember},
    {"demoteButton", &Actions::demote, Clan::DemoteClanMember},
    {"kickButton", &Actions::kick, Clan::KickClanMember},
    {"acceptButton", nullptr,
     [](const ClanMember& who, Clan::Done done) { ClanChat::AnswerJoinRequest(who, true, done); }},
    {"rejectButton", nullptr,
     [](const ClanMember& who, Clan::Done done) { ClanChat::AnswerJoinRequest(who, false, done); }},
};
}  // namespace

// Only a higher role decides about somebody, and only the master about roles.
UIClanMember::Actions UIClanMember::ActionsFor(const ClanMember& member, const ClanMember* me, bool isSameClan) {
  // This comes before any look at roles, so even the master gets nothing but leave on his own row.
  if (me && me->playFabPlayerId == member.playFabPlayerId) return {.leave = true};
  Actions can{.view = true};
  // Relies on ClanRole rising with rank. Equals have no power over each other: two generals get
  // view only.
  if (!me || !isSameClan || me->role <= member.role) return can;
  can.kick = true;
  if (me->role != ClanRole::ClanMaster) return can;
  // The master gets kick and promote for a member of role None, kick and demote for a General.
  can.promote = member.role == ClanRole::None;
  can.demote = member.role == ClanRole::General;
  return can;
}

void UIClanMember::OnCreate() {
  for (const Order& order : ORDERS) {
    Object* found = object->Find(order.button);
    if (!found) continue;
    VeltrinButton& button = *found->Get<VeltrinButton>();
    button.OnPointerDownEvent.Add(this, [this](Object&) { pressed_ = memberData; });
    // The wait lies over the button's parent, so its neighbours take no press either until the
    // answer is there.
    button.OnClickEvent.Add(
        this, [this, give = order.give](Object& source) { give(pressed_, AwaitedAnswer::To(*source.Parent())); });
  }
  if (Object* leave = object->Find("leaveButton"))
    leave->Get<VeltrinButton>()->OnClickEvent.Add(this, [](Object& pressed) { AskToLeave(pressed); });
}

bool UIClanMember::IsPlayer() const { return memberData.playFabPlayerId == CurrentGame::UserId(); }

void UIClanMember::RefreshContent(const ClanMember& member) {
  // What is awaited was about somebody else.
  auto* awaited = object->GetInChildren<AwaitedAnswer>();
  // Has to come before memberData is replaced, as it compares the old id with the new. A refresh
  // of the same member lets the wait go on.
  if (awaited && memberData.playFabPlayerId != member.playFabPlayerId) awaited->End();
  memberData = member;
  playerName->text = member.name;
  power->text = Grouped(member.power);
  fame->text = member.fame < 0 ? "-" : Grouped(member.fame);
  if (Object* role = object->Find("roleImage")) role->Get<Image>()->icon = UIClan::GetRole(member.role).icon;
  Actions can = ActionsFor(member, Clan::CurrentMember(), true);
  for (const Order& order : ORDERS)
    if (Object* button = order.isAllowed ? object->Find(order.button) : nullptr)
      button->SetActive(can.*order.isAllowed);
  if (Object* leave = object->Find("leaveButton")) leave->SetActive(can.leave);
  if (Object* panel = object->Find("buttonPanel")) panel->SetActive(Clan::IsOfficer());
}

void UIClanMember::AskToLeave(Object& pressed) {
  // Holds a Ref, since the button may be gone by the time the player says yes; then nothing is
  // sent.
  AskToLeave([button = Ref(pressed)] {
    if (button) Clan::LeaveClan(AwaitedAnswer::To(*button));
  });
}
void UIClanMember::AskToLeave(std::function<void()> leave) {
  // Clan::Current() is read below, so there must be a clan.
  if (!Clan::HasClan()) return;
  std::string question = VeltrinLocalization::Get("_CLAN_WINDOW_LEAVE_QUESTION", {Clan::Current()->teamName});
  if (Clan::Current()->memberCount == 1) question += "\n" + VeltrinLocalization::Get("CLAN_LEAVE_LAST");
  QevWindow::Of<YesNoWindow>().Open(
      [leave](bool yes) {
        if (yes) leave();
      },
      "", question, true, YesNoWindow::Yes::Ends);
}
