#pragma once
#include "devtools/staff/UIRecoverySystemPopup.h"

// Mends one of a player's earlier cities. What is changed here is a copy; it can be sent once it has been saved.
class UIRecoveryEditPanel : public std::enable_shared_from_this<UIRecoveryEditPanel> {
 public:
  static void Open(std::shared_ptr<UIRecoverySystemPopup> popup, std::shared_ptr<PlayerFile> player,
                   const OnlineMessageRecoveryData& record);

 private:
  std::vector<Panel::Row> Rows();
  void ChangeMade(const std::string& line, const char* colour);
  void OnRefreshTrainingButton();
  void OnResetGameButton();
  void OnSaveButton();
  void OnSendButton();
  std::shared_ptr<UIRecoverySystemPopup> popup_;
  std::shared_ptr<PlayerFile> player_;
  OnlineMessageRecoveryData data_;
  PlayerRecords restored_;  // what it holds
  std::vector<std::string> changeLog_;
  bool anyChanges_ = false;  // that are not saved
};
