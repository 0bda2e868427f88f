#pragma once
#include "devtools/Panel.h"
#include "devtools/staff/PlayerFile.h"

// What the staff can do with one player: keep him out meanwhile, mend or move his city, send it back.
class UsersMaintenanceOperationsMenu : public std::enable_shared_from_this<UsersMaintenanceOperationsMenu> {
 public:
  static void Open(const std::string& playerId);  // once the server has answered
  static void OpenFile(std::shared_ptr<PlayerFile> file);

 private:
  std::vector<Panel::Row> Rows();
  void AddInfo(std::vector<Panel::Row>& rows);
  void AddStanding(std::vector<Panel::Row>& rows);
  void AddGame(std::vector<Panel::Row>& rows);
  void BlockPlayerButtonListener();
  void UnblockPlayerButtonListener();
  void SaveGameButtonListener();
  void UploadNowButtonListener();
  void ResetGamebuttonListener();
  void CopyFromButtonListener(const std::string& playerId);
  void Play();
  std::shared_ptr<PlayerFile> file_;
};
