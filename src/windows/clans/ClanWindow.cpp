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

ClanWindow::TabPlan ClanWindow::PlanTabs(WindowState state, bool hasClan) {
  TabPlan plan;
  plan.shown = {true, !hasClan, hasClan, true, hasClan};
  switch (state) {
    case State::CREATESTATE:
      plan.chosen = CREATE;
      break;
    case State::EDITSTATE:
    case State::MYCLANSTATE:
      plan.chosen = MY_CLAN;
      break;
    case State::ORBSSTATE:
      plan.chosen = ORBS;
      break;
    case State::PERKSSTATE:
      plan.chosen = PERKS;
      break;
    case State::CLANWARSVISITOR:
      plan.shown = {};
      break;
    case State::NONE:
      break;
    default:
      plan.chosen = JOIN;
  }
  return plan;
}

Tab* ClanWindow::TabAt(int index) const {
  const Ref<Tab>* const tabs[] = {&joinButton, &createButton, &myClanButton, &orbsButton, &perksButton};
  return tabs[index]->Get();
}

bool ClanWindow::ShowsOwnPage() const {
  return windowState == State::MYCLANSTATE ||
         (windowState == State::MYCLANSTATEASVISITOR && Clan::IsCurrent(visited_.teamId));
}

const ClanInfoData* ClanWindow::Shown() const {
  bool isVisit = windowState == State::MYCLANSTATEASVISITOR || windowState == State::CLANWARSVISITOR;
  return isVisit && !Clan::IsCurrent(visited_.teamId) ? &visited_ : Clan::Current();
}

void ClanWindow::OnCreate() {
  QevWindow::OnCreate();
  for (int i = 0; i < TABS; ++i)
    if (Tab* tab = TabAt(i)) tab->onPress.Add(this, [this, i](Pressable&) { OnTab(Tabs(i)); });
  for (auto* content : {&joinContent, &createContent, &myClanContent, &orbsContent, &perksContent})
    if (*content) (*content)->Initialize(*this);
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
  Turn(State::NONE);
  if (Clan::HasClan())
    MyClanState();
  else
    FinClanState();
  constexpr double CLAN_CHECK_DELTA_TIME = 60;
  double now = World::Get().screen.time;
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
  if (showsRanking_ && !IsClosingAll() && QevOnlineManager::IsOnline()) {
    if (windowState == State::CLANWARSVISITOR) return FinClanState(true);
    if (windowState == State::FINDCLANSTATEASMEMBER && isFromOwnPage_) return Turn(State::MYCLANSTATE);
  }
  QevWindow::Close(withAnimation);
  opensSoon_.Stop();
  windowState = State::NONE;
  showsRanking_ = false;
  // Nobody is left who would take a new banner.
  if (auto* editor = dynamic_cast<ClanFlagEditorWindow*>(GetCurrentOpenedWindow())) editor->Close(false);
}

void ClanWindow::OnTab(Tabs tab) {
  ShowTabs();  // the press has marked it already, and its page may come later or not at all
  if (tab <= MY_CLAN && !QevOnlineManager::IsOnline()) return;
  if (tab == PlanTabs(windowState, Clan::HasClan()).chosen && !showsRanking_) return;
  static constexpr WindowState STATES[] = {State::NONE, State::CREATESTATE, State::MYCLANSTATE, State::ORBSSTATE,
                                           State::PERKSSTATE};
  if (tab == JOIN)
    FinClanState();
  else if (tab == MY_CLAN)
    MyClanState();
  else
    Turn(STATES[tab]);
}

void ClanWindow::FinClanState(bool asRanking) {
  isFromOwnPage_ = windowState == State::MYCLANSTATE || (showsRanking_ && isFromOwnPage_);
  showsRanking_ = asRanking;
  Turn(Clan::HasClan() ? State::FINDCLANSTATEASMEMBER : State::FINDCLANSTATE);
}

void ClanWindow::MyClanState() {
  if (opensSoon_ || !object->IsActive()) return;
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
  // A clan that is looked at alone closes onto it.
  showsRanking_ &=
      state == State::FINDCLANSTATE || state == State::FINDCLANSTATEASMEMBER || state == State::CLANWARSVISITOR;
  hadClan_ = Clan::HasClan();
  ShowTabs();
  ShowContent();
}

void ClanWindow::ShowTabs() {
  TabPlan plan = PlanTabs(windowState, Clan::HasClan());
  tabs->SetActive(plan.shown != decltype(plan.shown){});
  for (int i = 0; i < TABS; ++i)
    if (Tab* tab = TabAt(i)) {
      tab->object->SetActive(plan.shown[size_t(i)]);
      tab->chosen = i == plan.chosen;
    }
  bool isVisit = windowState == State::MYCLANSTATEASVISITOR;
  joinButton->label = Words::Key(isVisit ? "CLAN_WINDOW_VISIT_CLAN_INFO_TAB" : "CLAN_WINDOW_JOIN_TAB");
}

void ClanWindow::ShowContent() {
  bool isVisit = windowState == State::MYCLANSTATEASVISITOR || windowState == State::CLANWARSVISITOR;
  bool isForm = windowState == State::CREATESTATE || windowState == State::EDITSTATE;
  bool isSearch = windowState == State::FINDCLANSTATE || windowState == State::FINDCLANSTATEASMEMBER;
  const std::pair<ClanWindowBaseContent*, bool> contents[] = {
      {joinContent, isSearch},
      {createContent, isForm},
      {myClanContent, isVisit || windowState == State::MYCLANSTATE},
      {orbsContent, windowState == State::ORBSSTATE},
      {perksContent, windowState == State::PERKSSTATE}};
  bool isCutOff = windowState == State::NONE && !QevOnlineManager::IsOnline();
  error->SetActive(isCutOff);
  if (isCutOff)
    AskAgain::WhenOnline(*this, [this] {
      if (windowState == State::NONE) MyClanState();
    });
  auto show = [](const Ref<Object>& foot, bool on) {
    if (foot) foot->SetActive(on);
  };
  show(createFoot, isForm);
  show(memberFoot, ShowsOwnPage());
  show(visitorFoot, windowState == State::MYCLANSTATEASVISITOR && !ShowsOwnPage());
  show(orbsFoot, windowState == State::ORBSSTATE);
  for (auto [content, isShown] : contents) {
    if (!content) continue;
    content->object->SetActive(isShown);
    if (isShown) content->Show();
  }
  const ClanInfoData* named = isVisit ? &visited_ : isSearch || isForm ? nullptr : Clan::Current();
  Get<Panel>()->title = named ? Words::Name(named->teamName) : Words::Key(TitleKey());
}

std::string ClanWindow::TitleKey() const {
  return windowState == State::CREATESTATE ? "CLAN_NEW_TITLE"
         : windowState == State::ORBSSTATE ? "CLAN_WINDOW_ORBS_TAB"
         : windowState == State::EDITSTATE ? "CLAN_EDIT_TITLE"
         : showsRanking_                   ? "CLAN_RANKING"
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
  auto isShown = [this, state, id = clan.teamId] { return windowState == state && visited_.teamId == id; };
  auto showAgain = [this, state, isShown] {
    if (isShown()) ShowFor(ClanInfoData(visited_), state);
  };
  auto hear = [this, state, isShown, showAgain](bool works, const std::vector<ClanInfoData>& clans) {
    if (!isShown()) return;
    if (!works) return AskAgain::WhenOnline(*this, showAgain);
    if (clans.empty()) {
      ErrorMessageManager::Tell({ClanRefusals::UNKNOWN});
      return state == State::CLANWARSVISITOR ? Close(true) : FinClanState();
    }
    visited_ = clans.front();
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
  ShowFor(clan, State::CLANWARSVISITOR);
}
