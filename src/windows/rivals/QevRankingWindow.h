#pragma once
#include "engine/ui/rows.h"
#include "engine/ui/tab.h"
#include "windows/common/QevContainedWindow.h"
#include "windows/common/lists/UIScrollRect.h"
#include "windows/rivals/QevRankingRow.h"
#include "windows/rivals/RankingTab.h"

// Players by what they have reached, a tab for each way to look at it. The player's own place is always in sight: at
// the foot while his row of the list is not.
class QevRankingWindow : public QevWindow {
 public:
  static constexpr float LONGEST_ANSWER = 8;  // seconds
  DESCRIBED_CLASS(QevRankingWindow)
  void Open() override { Open(""); }
  void Open(const std::string& tab);  // by its name; the first one when it is not there
  void OpenFromStack() override;

  void Fill(QevRankingRow& row, int index) const;

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  // What a tab has brought since the window was opened.
  struct Shown {
    const RankingTab::Content* tab = nullptr;
    std::optional<Leaderboard> players;
    Ref<QevContainedWindow> page;
  };
  void Choose(int index);
  void AskForPlayers(int index, bool isPressed = false);  // by "Try again"
  void OnAnswer(int index, bool works, const Leaderboard& players);
  void MakeList();
  bool IsOwnRowInSight(const Leaderboard& board) const;
  void TellOffline();
  void Tell(const std::string& key, bool canTryAgain);
  void ToggleLoading(bool on);
  void TryAgain(Object&);

  RowList<Tab> buttons;
  Ref<UIScrollRect> list;
  Ref<QevRankingRow> own;
  Ref<Rect> players, headings, loading, errorContent;
  Ref<Text> error;
  Ref<VeltrinButton> tryAgain;
  std::vector<Shown> tabs_;
  int current_ = -1;
  int question_ = 0;  // answers to earlier ones come too late
};
