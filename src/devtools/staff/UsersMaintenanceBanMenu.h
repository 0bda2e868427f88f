#pragma once
#include "data/player/UserLocalData.h"
#include "devtools/Panel.h"

// Who may not play, why and until when: one player, or many at once.
class UsersMaintenanceBanMenu : public std::enable_shared_from_this<UsersMaintenanceBanMenu> {
 public:
  static void Open(const std::string& playerIds = "", std::function<void()> whenDone = {});
  static bool IsProtected(const std::string& playerId);  // "Staff/Protected.json": never banned
  // Of the protected ones nobody is. How many are is told.
  static void BanUser(const std::vector<std::string>& players, BanInfo ban, std::function<void()> then = {});
  static void UnbanUser(const std::vector<std::string>& players, std::function<void()> then = {});
  static std::string Describe(const std::string& ban);  // as the server keeps it
  static bool Holds(const std::string& ban);            // or it is over

 private:
  std::vector<Panel::Row> Rows();
  void UpdateInputUserIDs(const std::string& text) { playerIDs_ = text; }
  void BanButtonListener() { DoBanOperations(true); }
  void UnbanButtonListener() { DoBanOperations(false); }
  void DoBanOperations(bool ban);
  void GetBanInfoButtonListener();
  std::string playerIDs_, banMinutes_;  // as they are written
  std::shared_ptr<BanInfo> ban_ = std::make_shared<BanInfo>();
  std::function<void()> whenDone_;
};
