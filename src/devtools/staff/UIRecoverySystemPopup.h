#pragma once
#include "data/social/OnlineMessageRecoveryData.h"
#include "devtools/Panel.h"
#include "devtools/staff/PlayerFile.h"

// A player's earlier cities: what each would change, mended where it needs it, and put back or sent to him, so that he
// decides himself.
class UIRecoverySystemPopup : public std::enable_shared_from_this<UIRecoverySystemPopup> {
 public:
  static void Open();                                      // of whom is asked there
  static void OpenOf(std::shared_ptr<PlayerFile> player);  // whose file is open below
  void RefreshRows(std::function<void()> then = [] {});    // as the server has them now
  void Keep(const OnlineMessageRecoveryData& record);      // as it is after it was mended
  void MarkSent(const OnlineMessageRecoveryData& record);  // unless it has been mended since

  // None: it can't be read, or it is a new game.
  static PlayerRecords Restored(const PlayerFile& player, const OnlineMessageRecoveryData& record);
  static void AskAndSend(std::shared_ptr<PlayerFile> player, const OnlineMessageRecoveryData& record,
                         std::function<void()> then);

 private:
  struct UIRecoverySystemItem {
    OnlineMessageRecoveryData data;
    std::string fault;  // why it can't be put back
  };
  static void Send(const PlayerFile& player, OnlineMessageRecoveryData record, std::function<void()> then);
  std::vector<Panel::Row> Rows();
  Panel::Row RowOf(size_t index);
  void OnIDChanged(const std::string& id);
  void DestroyAllRows();
  void OnFindButton();
  std::shared_ptr<PlayerFile> Still(const std::shared_ptr<PlayerFile>& player) const;
  void OnPutBack(std::shared_ptr<PlayerFile> player, const OnlineMessageRecoveryData& record);
  void OnPurgeButton(std::shared_ptr<PlayerFile> player);
  std::string targetPlayerId_;
  std::shared_ptr<PlayerFile> player_;
  bool isFileBelow_ = false;
  bool wasRead_ = false;  // what the server has of him
  std::vector<UIRecoverySystemItem> rows_;
};
