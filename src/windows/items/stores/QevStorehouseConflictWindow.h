#pragma once
#include "data/enums/BoosterType.h"
#include "windows/common/popups/YesNoWindow.h"

class ConsumableBoosterPrefab;

// Asks whether a booster may take the place of the one that works now.
class QevStorehouseConflictWindow : public YesNoWindow {
 public:
  static Event<bool> OnConflictWindowClosed;  // whether it does
  DESCRIBED_CLASS(QevStorehouseConflictWindow)
  using YesNoWindow::Open;
  void Open(const ConsumableBoosterPrefab& booster);
  void Close(bool withAnimation) override;
  static std::string GetPendingTimeText(BoosterType type);
  static std::string FormatTime(float seconds);  // 1d 01h 05s: without what is none
  static std::string GetInfo(const ConsumableBoosterPrefab& running);

 protected:
  void OnFrame() override;

 private:
  void Answer(bool use);
  Ref<Text> PendingTimeText, BoosterInfoText;
  std::optional<BoosterType> type_;
};
