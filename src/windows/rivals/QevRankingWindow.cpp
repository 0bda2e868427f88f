/*
 * Shows rankings in tabs and keeps what each has loaded until Open starts afresh. Open collects
 * the tabs and chooses one; Choose then shows its page, its list if that is there, or asks for
 * players. An answer goes through OnAnswer to MakeList or TellOffline. question_ rises with each
 * question and each accepted answer, which is how late ones are told apart.
 */
#include "windows/rivals/QevRankingWindow.h"

#include "engine/world/world.h"
#include "online/QevOnlineManager.h"
#include "windows/common/AskAgain.h"
#include "windows/common/popups/ErrorMessageManager.h"

DESCRIBE(QevRankingWindow) {
  type.Base<QevWindow>();
  FIELDS(buttons, headings, list, own, players, loading, errorContent, error, tryAgain);
}

void QevRankingWindow::OnCreate() {
  QevWindow::OnCreate();
  tryAgain->OnClickEvent.Add(this, &QevRankingWindow::TryAgain);
}

void QevRankingWindow::Open(const std::string& name) {
  QevWindow::Open();
  // Choose made these pages, so they are destroyed before tabs_ forgets them.
  for (Shown& shown : tabs_)
    if (shown.page) shown.page->object->Destroy();
  tabs_.clear();
  // tabs_ points into the vector of RankingTab, so no tab may be registered while these pointers
  // are in use: a growing vector would move its contents.
  for (const RankingTab::Content& tab : RankingTab::All())
    if (!tab.isOpen || tab.isOpen()) tabs_.push_back({&tab, {}, nullptr});
  int chosen = 0;
  // The lambda counts i itself, and each button keeps the value of its turn as its index into
  // tabs_. The old handlers go first, or a button used again would also choose its former tab.
  buttons.Show(tabs_, [&, i = 0](Tab& button, const Shown& shown) mutable {
    button.object->name = shown.tab->name;
    button.icon = shown.tab->icon;
    button.label = Words::Key(shown.tab->label);
    button.onPress.RemoveAll(this);
    button.onPress.Add(this, [this, i](Pressable&) {
      if (!loading->object->IsActive()) Choose(i);
    });
    if (shown.tab->name == name) chosen = i;
    ++i;
  });
  // Others see what he has reached by now, and he his place by it.
  if (!QevOnlineManager::IsTooNewToShow()) QevOnlineManager::Instance->UpdatePlayerStatistics();
  Choose(chosen);
}

void QevRankingWindow::OpenFromStack() {
  // A tab with a page never has players, so its page is opened again too.
  QevWindow::Open();
  // A list that is there stays where it was.
  if (current_ >= 0 && !tabs_[size_t(current_)].players) Choose(current_);
}

void QevRankingWindow::Choose(int index) {
  current_ = index;
  buttons[index].Choose();
  Shown& shown = tabs_[size_t(index)];
  for (Shown& other : tabs_)
    if (other.page && &other != &shown) other.page->Close(false);
  bool isPage = !shown.tab->page.empty();
  players->object->SetActive(!isPage);
  if (!isPage) return shown.players ? MakeList() : AskForPlayers(index);
  if (!shown.page) {
    // The page is made on the first visit only and put beside the list, under the same parent.
    Object* layout = Assets::Template("layouts/" + shown.tab->page);
    if (!layout) return;
    shown.page = World::Get().Instantiate(*layout, players->object->Parent()).Get<QevContainedWindow>();
    shown.page->SetparentWindow(*this);
  }
  shown.page->Open();
}

void QevRankingWindow::AskForPlayers(int index, bool isPressed) {
  ToggleLoading(true);
  // The first question is 1, and its answer passes while question_ is still 1. OnAnswer makes that
  // 2, so the time limit, firing later with 1, is ignored. If the limit comes first, the server's
  // answer is the one ignored.
  int question = ++question_;
  auto answer = [this, question, index, isPressed](bool works, const Leaderboard& players) {
    if (question != question_) return;
    OnAnswer(index, works, players);
    // Without a connection the same words are back at once.
    if (isPressed && !works) ErrorMessageManager::Tell({"GENERAL_CONNECTION_ERROR"});
  };
  tabs_[size_t(index)].tab->ask({this, answer});
  After(LONGEST_ANSWER, [answer] { answer(false, {}); });
}

void QevRankingWindow::OnAnswer(int index, bool works, const Leaderboard& players) {
  ++question_;
  // The players are kept for the tab that asked, even if another is shown by now; only the current
  // one changes the screen.
  if (works) tabs_[size_t(index)].players = players;
  if (index != current_) return;
  if (works)
    MakeList();
  else
    TellOffline();
}

// Needs the players of the current tab, which both callers make sure of. An empty list is no
// failure, so its words come without "Try again".
void QevRankingWindow::MakeList() {
  const Shown& shown = tabs_[size_t(current_)];
  const Leaderboard& board = *shown.players;
  if (board.rows.empty()) return Tell(shown.tab->whenEmpty, false);
  ToggleLoading(false);
  errorContent->object->SetActive(false);
  headings->object->SetActive(true);
  list->object->SetActive(true);
  list->SetItemCount(int(board.rows.size()));
  list->RefreshContent();
  list->ResetPosition();
  if (board.own) own->Initialize(*board.own, shown.tab->scoreIcon);
}

// Asked anew each frame, since scrolling moves the row in and out of sight. While loading or an
// error hides the list, the own row stays hidden as well.
void QevRankingWindow::OnFrame() {
  if (!IsOpened() || current_ < 0 || !list->object->IsActive()) return;
  const auto& board = tabs_[size_t(current_)].players;
  own->object->SetActive(board && board->own && !IsOwnRowInSight(*board));
}

bool QevRankingWindow::IsOwnRowInSight(const Leaderboard& board) const {
  auto row = std::find_if(board.rows.begin(), board.rows.end(),
                          [&](const ShardRowData& row) { return row.m_playerId == board.own->m_playerId; });
  const UIScrollerItem* item = row == board.rows.end() ? nullptr : list->FindItem(int(row - board.rows.begin()));
  if (!item) return false;
  // The middle of the row decides. One 80 high at 70 has its middle at 110, so it is in sight of a
  // view from 100 to 500, though 30 of it lie outside.
  Area place = item->Get<Rect>()->OnCanvas(), view = list->OnCanvas();
  return place.y + place.h / 2 > view.y && place.y + place.h / 2 < view.y + view.h;
}

// The list may ask for a row before there are players, or for an index past the end; the row is
// then left as it is.
void QevRankingWindow::Fill(QevRankingRow& row, int index) const {
  if (current_ < 0 || !tabs_[size_t(current_)].players) return;
  const Shown& shown = tabs_[size_t(current_)];
  if (index < int(shown.players->rows.size())) row.Initialize(shown.players->rows[size_t(index)], shown.tab->scoreIcon);
}

void QevRankingWindow::TellOffline() {
  Tell("RANKING_OFFLINE", true);
  // OnAnswer has already raised question_, so the copy matches until somebody asks again. The
  // visible button shows that the offline words still stand.
  AskAgain::WhenOnline(*this, [this, question = question_] {
    if (question == question_ && tryAgain->object->IsActive()) AskForPlayers(current_);
  });
}

void QevRankingWindow::Tell(const std::string& key, bool canTryAgain) {
  ToggleLoading(false);
  errorContent->object->SetActive(true);
  error->text = Words::Key(key);
  tryAgain->object->SetActive(canTryAgain);
}

// Hides everything else whether loading starts or ends, so callers switch on what they want to
// show only after this.
void QevRankingWindow::ToggleLoading(bool on) {
  loading->object->SetActive(on);
  headings->object->SetActive(false);
  list->object->SetActive(false);
  own->object->SetActive(false);
  errorContent->object->SetActive(false);
}

void QevRankingWindow::TryAgain(Object&) { AskForPlayers(current_, true); }
