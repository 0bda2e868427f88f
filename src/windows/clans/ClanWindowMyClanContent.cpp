/*
 * Shows the clan that mainWindow->Shown() gives, with its members, and wires the buttons elsewhere
 * in the window that belong to it. Initialize finds those buttons and the tooltip, so it has to
 * run before Show. Show fills the overview and then the member rows, which share one tooltip; on a
 * refill it moves to the new row of its member, or is hidden if he is no longer in the list.
 */
#include "windows/clans/ClanWindowMyClanContent.h"

#include "core/texts/VeltrinLocalization.h"
#include "engine/base/letters.h"
#include "windows/clan_wars/ClanWarsInfoWindow.h"
#include "windows/clan_wars/ClanWarsMap.h"
#include "windows/clan_wars/ClanWarsPreviousInfoWindows.h"
#include "windows/clans/ClanMemberTooltip.h"
#include "windows/clans/UIClan.h"
#include "windows/common/popups/WhyNot.h"

DESCRIBE(ClanWindowMyClanMemberTemplate) {
  type.Base<UIClanMember>();
  FIELDS(roleText, playerLevel, inactiveIcon);
}
DESCRIBE(ClanWindowMyClanContent) {
  type.Base<ClanWindowBaseContent>();
  FIELDS(overview, scroll, members, loading);
}

void ClanWindowMyClanMemberTemplate::OnCreate() {
  UIClanMember::OnCreate();
  // Added once for the row; onChosen is looked up at the press, so each refill can replace it
  // without adding a second listener.
  Get<VeltrinButton>()->OnClickEvent.Add(this, [this](Object&) {
    if (onChosen) onChosen(memberData, *object);
  });
}

void ClanWindowMyClanMemberTemplate::Initiliaze(int number, const ClanMember& member) {
  RefreshContent(member);
  // The player's own row is never marked as away, however long his inactivity.
  bool isAway = member.inactivity >= ClanMember::SLACKING && !IsPlayer();
  Get<SurfaceButton>()->look = IsPlayer() ? SurfaceLook::Placed : SurfaceLook::Row;
  playerName->text = std::to_string(number) + " . " + member.name;
  roleText->text = Words::Key(UIClan::GetRole(member.role).nameKey);
  inactiveIcon->object->SetActive(isAway);
  inactiveIcon->tint = member.inactivity >= ClanMember::INACTIVE ? Colour::Hex(0xff5a46) : Colour();
  // Levels count from 0, so level 0 is shown as 1.
  playerLevel->text = std::to_string(member.level + 1);
}

void ClanWindowMyClanContent::OnDisable() {
  if (clanMemberTooltip) clanMemberTooltip->Hide();  // it may end first
}

void ClanWindowMyClanContent::Initialize(ClanWindow& whole) {
  ClanWindowBaseContent::Initialize(whole);
  Object& window = *whole.object;
  clanMemberTooltip = window.GetInChildren<ClanMemberTooltip>(true);
  joinButton = window.Find("visitorJoinButton")->Get<ClanJoinButton>();
  editClanButton = window.Find("editClanButton");
  clanWarsPreviousResult = window.Find("clanWarsPreviousResult")->Get<VeltrinButton>();
  auto listen = [&](const char* name, auto handler) {
    window.Find(name)->Get<VeltrinButton>()->OnClickEvent.Add(this, handler);
  };
  listen("editClanButton", [this](Object&) { mainWindow->Turn(ClanWindow::WindowState::EDITSTATE); });
  listen("shareButton", [](Object&) {
    if (Clan::HasClan()) UIClanOverview::Share(Clan::Current()->teamId);
  });
  listen("goToRankingButton", [this](Object&) { mainWindow->RankingState(); });
  listen("leaveButton", [this](Object&) {
    mainWindow->Close(false);
    // The question may be answered when the window is gone, so the lambda holds the window's Ref
    // instead of this page and checks it before use.
    UIClanMember::AskToLeave([window = mainWindow] {
      if (window) window->LeaveClan();
    });
  });
  listen("visitorBackButton", [this](Object&) { mainWindow->FinClanState(); });
  listen("clanWarsPreviousResult", [](Object&) { QevWindow::Of<ClanWarsPreviousInfoWindows>().Open(); });
  listen("warButton", [](Object&) { QevWindow::Of<ClanWarsInfoWindow>().Open(); });
  window.Find("warButton")->SetActive(ClanWarsManager::IsAvailable());
}

void ClanWindowMyClanContent::Show() {
  const ClanInfoData* clan = mainWindow->Shown();
  if (!clan) return clanMemberTooltip->Hide();
  editClanButton->SetActive(Clan::IsMaster());
  const ClanWarsManager* wars = ClanWarsManager::Instance;
  clanWarsPreviousResult->SetInteractable(wars && wars->HasPreviousClanWars());
  WhyNot::Say(*clanWarsPreviousResult, VeltrinLocalization::Get("CLAN_WARS_NONE_YET"));
  overview->RefreshContent(*clan);
  joinButton->Initialize(*clan);
  InstantiateClanMembers(clan->members);
  // The exchange stores the new id and gives back the old one. Only another clan sends the list to
  // its top; a refill of the same clan leaves the player where he was reading.
  if (std::exchange(shownId_, clan->teamId) != clan->teamId) scroll->SetOffset(0);
}

// By name, from Z to A.
void ClanWindowMyClanContent::InstantiateClanMembers(std::vector<ClanMember> people) {
  // The list was passed by value, so the clan's own order is not touched. Members with equal sort
  // keys keep their order, which stops them from changing places between refills.
  std::ranges::stable_sort(people, std::greater(), [](const ClanMember& one) { return ToSortKey(one.name); });
  members.Resize(int(people.size()));
  // A clan without members is taken as one whose members have not arrived yet.
  loading->SetActive(people.empty());
  scroll->object->SetActive(!people.empty());
  auto choose = [this](const ClanMember& member, Object& row) {
    // On the war's map nobody is led away from it.
    if (Clan::HasClan() && !ClanWarsMap::Instance) clanMemberTooltip->Initialize(member, row, *mainWindow);
  };
  // The menu of one who is still there stays open, with what can be done about him now, or has been pressed already.
  auto chosen = std::find_if(people.begin(), people.end(), [&](auto& m) { return clanMemberTooltip->IsFor(m); });
  if (chosen == people.end()) clanMemberTooltip->Hide();
  for (int i = 0; i < members.Count(); ++i) {
    members[i].Initiliaze(i + 1, people[size_t(i)]);
    members[i].onChosen = choose;
  }
  // Comes after the loop, when the rows hold their new members. Rows and people share one order,
  // so the member at index 3 of the sorted list is found in row 3.
  if (chosen != people.end()) choose(*chosen, *members[int(chosen - people.begin())].object);
}
