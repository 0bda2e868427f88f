#pragma once
#include "data/player/UserInfo.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveGameManager.h"
#include "devtools/Cheats.h"
#include "devtools/DeveloperWindow.h"
#include "devtools/staff/StaffDesk.h"
#include "devtools/staff/UsersMaintenanceOperationsMenu.h"
#include "online/QevOnlineManager.h"
#include "rules/messages/OnlineMessagesController.h"
#include "services/Services.h"
#include "services/backend/BackendServer.h"
#include "services/backend/NameRequests.h"
#include "support/running_game.h"

// A player at home, and the staff at the same machine.
class StaffTest : public RunningGame {
 protected:
  bool BothAreThere() {
    if (!ComesToCity()) return false;
    Cheats::Do("City", {"5"});
    // Waits until the old city is left, or ReachesCity might be content with the one still
    // running.
    if (!PassUntil([] { return !IsInCity(); }) || !ReachesCity()) return false;
    SaveGameManager::Instance->SaveGame(true);
    StaffDesk::Get().SetPreviewMode(false);
    StaffDesk::Get().Employ("a long key");
    return PassUntil([] { return StaffDesk::Get().IsSignedIn(); }) &&
           PassUntil([] { return !SaveGameManager::Instance->IsSaving(); });
  }
  bool OpensFile() {
    std::string name = CurrentGame::User()->customUsername;
    UsersMaintenanceOperationsMenu::Open(CurrentGame::UserId());
    return PassUntil([&] { return Page() && Page()->title != "Menu" && Has("Banned"); });
  }
  // Returned by reference, so that a test can set the delay and slow the staff's answers while the
  // player's connection stays as it was.
  static BackendStandIn& StaffsWay() { return StaffDesk::ServerHere().WayOf("staff"); }
  static const Panel* Page() { return QevWindow::Of<DeveloperWindow>().Current(); }
  static bool Has(const std::string& label) {
    for (auto& row : Page()->rows())
      if (row.label.starts_with(label)) return true;
    return false;
  }
  static Panel::Row Row(const std::string& label) {
    for (auto& row : Page()->rows())
      if (row.label.starts_with(label)) return row;
    throw std::runtime_error("no row " + label + " on the page " + Page()->title);
  }
  // The first button called so in a row whose label begins so.
  void PressIn(const std::string& row, const std::string& button) {
    // An empty row name fits any label, so PressIn("", "Yes") presses the first "Yes" on the page.
    for (auto& r : Page()->rows())
      for (auto& b : r.buttons)
        if (r.label.starts_with(row) && b.label == button) {
          // The press may replace the page that is being searched, so the loops end here. The
          // short Pass lets its effects come.
          b.press();
          return Pass(0.5);
        }
    throw std::runtime_error("no button " + button + " on the page " + Page()->title);
  }
  // To 777, in the file that is open.
  void ChangesHardCoins() {
    PressIn("City of", "Game");
    PressIn("resources", "Open");
    Row("HARD_COIN").write("777");
    Panel::Back();
    Panel::Back();
  }
  void SendsIt() {
    PressIn("Not sent yet", "Upload now");
    PressIn("", "Yes");
  }
  // Another one, with the same city.
  std::string SecondPlayer() {
    std::map<std::string, std::string> city;
    Services::Get().backend.Ask(GetUserData{}, [&](const auto& result) { city = result.answer.data; });
    PassUntil([&] { return !city.empty(); });
    BackendServer& server = game->Outside().backend.Server();
    std::string id = server.Serve("", "LoginWithCustomID", ToJson(LoginWithCustomID{"new phone"})).signedInAs;
    server.Serve(id, "ChangeUserName", ToJson(ChangeUserName{"Bert"}));
    auto profile = QevSerializator<UserInfo>::Deserialize(city[QevOnlineManager::USER_INFO_KEY]);
    // The copied profile still names the first player; with the new id the city belongs to the new
    // account.
    profile->SetUserId(id);
    city[QevOnlineManager::USER_INFO_KEY] = QevSerializator<UserInfo>::Serialize(*profile);
    server.Serve(id, "UpdateUserData", ToJson(UpdateUserData{city, {}}));
    return id;
  }
  // Opens the player's file while another one waits, whose city can move there: his id, or "" if it does not open.
  std::string OpensFileWhileAnotherWaits() {
    std::string other = SecondPlayer();
    // Done after the copy was taken: the two cities now differ by 100 coins, so that moving one is
    // a change that can be seen.
    Cheats::Do("Give", {"HardCoins", "100"});
    SaveGameManager::Instance->SaveGameAndUpload(true, "Test");
    Pass(3);
    PlayerRecords::SetMaintenance(other, true, [] {});
    return OpensFile() ? other : "";
  }
  // Into the file that is open.
  static void MovesCityOf(const std::string& player) {
    Panel::Row moves = Row("Another player");
    moves.write(player);
    moves.buttons[0].press();
  }
  bool IsAskedWhetherItMoves(const std::string& player) {
    MovesCityOf(player);
    return PassUntil([] { return Page()->title == "Are you sure?"; });
  }
  // On another device, after he has taken what the server had.
  void PlaysOn(const std::string& player) {
    BackendServer& server = game->Outside().backend.Server();
    GetUserData::Answer city;
    FromJson(server.Serve(player, "GetUserData", ToJson(GetUserData{})).answer, city);
    server.Serve(player, "OnlineCityTaken", ToJson(OnlineCityTaken{}));
    auto profile = QevSerializator<UserInfo>::Deserialize(city.data[QevOnlineManager::USER_INFO_KEY]);
    // Dates the profile 5 seconds after the one the server holds, so that it stands for a later
    // state.
    profile->lastTimeWriteOnlineUtc = profile->lastTimeWriteOnlineUtc.AddSeconds(5);
    UpdateUserData next{{{QevOnlineManager::USER_INFO_KEY, QevSerializator<UserInfo>::Serialize(*profile)}}};
    server.Serve(player, "UpdateUserData", ToJson(next));
  }
  static int HardCoins() { return QevResourcesManager::Instance->GetResource(ResourceTypes::HARD_COIN); }
  // By that button of the staff's menu.
  bool OpensPage(const std::string& row, const std::string& title) {
    Cheats::Do("Menu", {"Staff"});
    Pass(0.5);
    PressIn(row, title);
    return PassUntil([&] { return Page()->title == title; });
  }
  // That the player has been sent.
  std::shared_ptr<OnlineMessage> FindLetterWithCity() {
    OnlineMessagesController::Instance->ForceCheckForNewOnlineMessages();
    std::shared_ptr<OnlineMessage> letter;
    PassUntil([&] {
      // The list is walked to its end, so of several letters with a city the last is returned, and
      // null if none comes in time.
      for (auto& message : OnlineMessagesController::GetMessages())
        if (OnlineMessagesController::HasCity(*message)) letter = message;
      return bool(letter);
    });
    return letter;
  }
  // The page shows an earlier one: support sends it, and he plays on in it.
  bool TakesSentCity() {
    PressIn("", "Send");
    PressIn("", "Yes");
    Pass(2);
    auto letter = FindLetterWithCity();
    // The letter is tested first, since it may be null. The city must then be left before arriving
    // in one counts.
    return letter && OnlineMessagesController::RestoreCity(*letter) && PassUntil([] { return !IsInCity(); }) &&
           ReachesCity();
  }
};
