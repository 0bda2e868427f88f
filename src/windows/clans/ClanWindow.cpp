/*
 * Drives the clan window, whose pages, tabs, feet and title all follow from one windowState.
 * Changes of page go through Turn, which stores the state, or NONE where the page needs the server
 * and there is no connection, and then has ShowTabs and ShowContent draw it. below_ remembers the
 * pages to go back to from a ranking or from a clan opened there. hadClan_ notes whether the
 * player had a clan at the last turn, so that a later change can be told. A visited clan is shown
 * from a copy at once, and again when the server has answered.
 */
#include "windows/clans/ClanWindow.h"

#include "core/InternetConnectionChecker.h"
#include "core/texts/VeltrinLocalization.h"
#include "online/QevOnlineManager.h"
#include "rules/clans/ClanController.h"
#include "rules/clans/server/ClanRequests.h"
#include "rules/messages/OnlineMessagesController.h"
#include "windows/clans/ClanFlagEditorWindow.h"
#include "windows/common/AskAgain.h"
#include "windows/common/popups/ErrorMessageManager.h"

DESCRIBE(ClanWindowBaseContent) { type.Base<Component>(); }
DESCRIBE(ClanWindow) {
  type.Base<QevWindow>();
  FIELDS(joinButton, createButton, myClanButton, orbsButton, perksButton, joinContent, createContent, myClanContent);
  FIELDS(tabs, orbsContent, perksContent, error, createFoot, memberFoot, visitorFoot, orbsFoot);
}

using State = ClanWindow::WindowState;

// TABS lies past the last index, so returning it marks no tab. The default covers both searches,
// the ranking and a visited clan, which all count as the first tab.
ClanWindow::Tabs ClanWindow::ChosenTab() const {
  switch (windowState) {
    case State::CREATESTATE:
      return CREATE;
    case State::EDITSTATE:
    case State::MYCLANSTATE:
      return MY_CLAN;
    case State::ORBSSTATE:
      return ORBS;
    case State::PERKSSTATE:
      return PERKS;
    case State::CLANWARSVISITOR:
    case State::NONE:
      return TABS;
    default:
      return JOIN;
  }
}

// Founding and editing share one page. Null makes ShowContent hide all of them.
ClanWindowBaseContent* ClanWindow::Page() const {
  switch (windowState) {
    case State::NONE:
      return nullptr;
    case State::CREATESTATE:
    case State::EDITSTATE:
      return createContent;
    case State::MYCLANSTATE:
    case State::MYCLANSTATEASVISITOR:
    case State::CLANWARSVISITOR:
      return myClanContent;
    case State::ORBSSTATE:
      return orbsContent;
    case State::PERKSSTATE:
      return perksContent;
    default:
      return joinContent;
  }
}

Tab& ClanWindow::TabAt(int index) const {
  const Ref<Tab>* const tabs[] = {&joinButton, &createButton, &myClanButton, &orbsButton, &perksButton};
  return **tabs[index];
}

bool ClanWindow::ShowsOwnPage() const {
  return windowState == State::MYCLANSTATE ||
         (windowState == State::MYCLANSTATEASVISITOR && Clan::IsCurrent(visited_.teamId));
}

const ClanInfoData* ClanWindow::Shown() const {
  bool isVisit = windowState == State::MYCLANSTATEASVISITOR || windowState == State::CLANWARSVISITOR;
  // A visited clan that is the player's own is taken from Clan::Current, as visited_ is a copy
  // that does not follow later changes. The result is null when the page is no visit and he has no
  // clan.
  return isVisit && !Clan::IsCurrent(visited_.teamId) ? &visited_ : Clan::Current();
}

void ClanWindow::OnCreate() {
  QevWindow::OnCreate();
  for (int i = 0; i < TABS; ++i) TabAt(i).onPress.Add(this, [this, i](Pressable&) { OnTab(Tabs(i)); });
  for (auto* content : {&joinContent, &createContent, &myClanContent, &orbsContent, &perksContent})
    (*content)->Initialize(*this);
  Clan::OnChanged.Add(this, &ClanWindow::HandleClanChanged);
  InternetConnectionChecker::OnInternetConnectionLost.Add(this, [this] {
    if (IsOpened()) Close(false);
  });
  OnlineMessagesController::OnMessageArrived.Add(this, [this](const OnlineMessage& letter) {
    bool isShown = windowState == State::MYCLANSTATEASVISITOR && letter.targetGroupId == visited_.teamId;
    if (IsOpened() && isShown) ShowFor(ClanInfoData(visited_), windowState);  // it has invited or refused him
  });
}

void ClanWindow::Open() {
  // Clans look at what he has reached by now.
  if (QevOnlineManager::Instance) QevOnlineManager::Instance->UpdatePlayerStatistics();
  QevWindow::Open();
  // Clears away the last page while MyClanState waits. It also stops a wait that is still running,
  // which would make MyClanState return at once.
  Turn(State::NONE);
  if (Clan::HasClan())
    MyClanState();
  else
    FinClanState();
  constexpr double CLAN_CHECK_DELTA_TIME = 60;
  double now = World::Get().screen.time;
  // Lets through one refresh in 60 seconds: after one at 100, the next comes with an opening at
  // 160 or later.
  if (!ClanController::Instance || now < nextClanCheck) return;
  nextClanCheck = now + CLAN_CHECK_DELTA_TIME;
  ClanController::Instance->Refresh();
}
void ClanWindow::OpenFromStack() {
  QevWindow::Open();
  // What lay over it may close with the clan, and hear of that first.
  if (hadClan_ != Clan::HasClan()) return HandleClanChanged();
  Turn(windowState);
  if (windowState == State::NONE) MyClanState();  // it was covered before that page had come
}
void ClanWindow::Close(bool withAnimation) {
  // A close goes back a page while one is remembered. From his own page to the ranking and on to a
  // clan there, below_ holds MYCLANSTATE and RANKINGSTATE: two closes lead back over both, and the
  // third closes the window.
  if (!below_.empty() && !IsClosingAll() && QevOnlineManager::IsOnline()) {
    WindowState back = below_.back();
    // Taken off before the turn, because Turn keeps below_ for a ranking, and the next close would
    // lead to the same page again.
    below_.pop_back();
    return Turn(back);
  }
  QevWindow::Close(withAnimation);
  opensSoon_.Stop();
  windowState = State::NONE;
  below_.clear();
  // Nobody is left who would take a new banner.
  if (auto* editor = dynamic_cast<ClanFlagEditorWindow*>(GetCurrentOpenedWindow())) editor->Close(false);
}

void ClanWindow::OnTab(Tabs tab) {
  ShowTabs();  // the press has marked it already, and its page may come later or not at all
  if (tab <= MY_CLAN && !QevOnlineManager::IsOnline()) return;
  // The ranking counts as the JOIN tab, so without this exception a press on that tab could not
  // lead from it to the search.
  if (tab == ChosenTab() && windowState != State::RANKINGSTATE) return;
  // Indexed by tab. The entries for JOIN and MY_CLAN are not reached, since those two depend on
  // whether he has a clan and are handled below.
  static constexpr WindowState STATES[] = {State::NONE, State::CREATESTATE, State::MYCLANSTATE, State::ORBSSTATE,
                                           State::PERKSSTATE};
  if (tab == JOIN)
    FinClanState();
  else if (tab == MY_CLAN)
    MyClanState();
  else
    Turn(STATES[tab]);
}

void ClanWindow::FinClanState() { Turn(Clan::HasClan() ? State::FINDCLANSTATEASMEMBER : State::FINDCLANSTATE); }

void ClanWindow::RankingState() {
  if (windowState == State::MYCLANSTATE) below_ = {windowState};
  Turn(State::RANKINGSTATE);
}

void ClanWindow::MyClanState() {
  // A running wait is not started anew, so repeated calls do not put the page off.
  if (opensSoon_ || !object->IsActive()) return;
  // Whether he has a clan is asked when the wait is over, as it may change in between.
  opensSoon_ = After(1, [this] { Clan::HasClan() ? Turn(State::MYCLANSTATE) : FinClanState(); });
}

void ClanWindow::LeaveClan() {
  Clan::LeaveClan({this, [this](bool works, const std::string& why) {
                     ErrorMessageManager::ShowRefusal(works, why);
                     if (works) Open();
                   }});
}

void ClanWindow::Turn(WindowState state) {
  opensSoon_.Stop();  // he has turned elsewhere meanwhile
  bool needsServer = state != State::ORBSSTATE && state != State::PERKSSTATE;
  windowState = needsServer && !QevOnlineManager::IsOnline() ? State::NONE : state;
  // Looks at the state asked for and not at windowState, so a ranking that found no connection
  // still keeps its way back.
  if (state != State::RANKINGSTATE && state != State::CLANWARSVISITOR) below_.clear();
  hadClan_ = Clan::HasClan();
  ShowTabs();
  ShowContent();
  if (error->IsActiveSelf())
    AskAgain::WhenOnline(*this, [this, state] {
      // Acts only if he is still on the empty page, since orbs and perks open without a
      // connection. A ranking is tried again; for the rest MyClanState picks his own page or the
      // search.
      if (windowState == State::NONE) state == State::RANKINGSTATE ? Turn(state) : MyClanState();
    });
}

void ClanWindow::ShowTabs() {
  bool hasClan = Clan::HasClan();
  const bool areThere[TABS] = {true, !hasClan, hasClan, true, hasClan};
  tabs->SetActive(windowState != State::CLANWARSVISITOR);
  for (int i = 0; i < TABS; ++i) {
    TabAt(i).object->SetActive(areThere[i]);
    TabAt(i).chosen = i == ChosenTab();
  }
  bool isVisit = windowState == State::MYCLANSTATEASVISITOR;
  joinButton->label = Words::Key(isVisit ? "CLAN_WINDOW_VISIT_CLAN_INFO_TAB" : "CLAN_WINDOW_JOIN_TAB");
}

void ClanWindow::ShowContent() {
  ClanWindowBaseContent* page = Page();
  for (auto* content : {&joinContent, &createContent, &myClanContent, &orbsContent, &perksContent})
    (*content)->object->SetActive(*content == page);
  createFoot->SetActive(page == createContent);
  // A visit to his own clan counts as his own page, and gets this foot instead of the visitor's.
  memberFoot->SetActive(ShowsOwnPage());
  visitorFoot->SetActive(windowState == State::MYCLANSTATEASVISITOR && !ShowsOwnPage());
  orbsFoot->SetActive(page == orbsContent);
  if (page) page->Show();
  // Null as well where he has no clan, as on the orbs page; the title then comes from TitleKey.
  const ClanInfoData* named = page == joinContent || page == createContent ? nullptr : Shown();
  Get<Panel>()->title = named ? Words::Name(named->teamName) : Words::Key(TitleKey());
  // An empty page alone is no error, as it also stands there during the wait in MyClanState. Turn
  // reads this to decide whether to wait for the connection.
  error->SetActive(!page && !QevOnlineManager::IsOnline());
}

std::string ClanWindow::TitleKey() const {
  return windowState == State::CREATESTATE    ? "CLAN_NEW_TITLE"
         : windowState == State::ORBSSTATE    ? "CLAN_WINDOW_ORBS_TAB"
         : windowState == State::EDITSTATE    ? "CLAN_EDIT_TITLE"
         : windowState == State::RANKINGSTATE ? "CLAN_RANKING"
                                              : "CLAN_FIND_TITLE";
}

// What the player writes or looks for stays under his hands; a clan that came or went changes everything.
void ClanWindow::HandleClanChanged() {
  if (!IsOpened()) return;
  if (hadClan_ != Clan::HasClan())
    Clan::HasClan() ? MyClanState() : FinClanState();
  else if (ShowsOwnPage() || windowState == State::PERKSSTATE)
    Turn(windowState);
}

void ClanWindow::ShowFor(const ClanInfoData& clan, WindowState state) {
  visited_ = clan;
  Turn(state);
  // An answer counts only while the same clan is shown in the same state; the id is copied,
  // because visited_ may hold another clan by then.
  auto isShown = [this, state, id = clan.teamId] { return windowState == state && visited_.teamId == id; };
  auto showAgain = [this, state, isShown] {
    if (isShown()) ShowFor(ClanInfoData(visited_), state);
  };
  auto hear = [this, state, isShown, showAgain](bool works, const std::vector<ClanInfoData>& clans) {
    if (!isShown()) return;
    if (!works) return AskAgain::WhenOnline(*this, showAgain);
    if (clans.empty()) {
      ErrorMessageManager::Tell({ClanRefusals::UNKNOWN});
      // Closing a war visit leads back to the ranking if it was opened from there.
      return state == State::CLANWARSVISITOR ? Close(true) : FinClanState();
    }
    visited_ = clans.front();
    // Turn and not ShowFor, which would ask the server again after each answer.
    Turn(state);
  };
  Clan::FindClanById(clan.teamId, {this, hear});
}
void ClanWindow::MyClanStateAsVisitor(const ClanInfoData& clan) {
  if (!IsSeen()) QevWindow::Open();
  ShowFor(clan, State::MYCLANSTATEASVISITOR);
}
void ClanWindow::ClanWarsVisitor(const ClanInfoData& clan) {
  if (!IsSeen()) QevWindow::Open();
  // Has to come before ShowFor, which overwrites windowState.
  if (windowState == State::RANKINGSTATE) below_.push_back(windowState);
  ShowFor(clan, State::CLANWARSVISITOR);
}
