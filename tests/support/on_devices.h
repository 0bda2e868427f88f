#pragma once
#include <filesystem>

#include "data/player/GameData.h"
#include "data/storage/SaveGameManager.h"
#include "engine/files/background.h"
#include "services/Backend.h"
#include "services/Services.h"
#include "support/running_game.h"

// A player on one device or on several. Another folder is another device; what the server knows goes along.
class OnDevices : public RunningGame {
 protected:
  OnDevices() { std::filesystem::remove_all(folder); }
  ~OnDevices() override { Background::SetThreaded(false); }

  // A city that is worth something, on the device and on the server.
  void PlayAndUpload(int wood) {
    ASSERT_TRUE(ComesToCity());
    CurrentGame::gameData->resources["WOOD"] = wood;
    ASSERT_TRUE(Upload());
  }
  bool Upload() {
    std::optional<bool> uploaded;
    Scope scope;
    SaveGameManager::Instance->UploadCompleteHandler.Add(&scope, [&](bool success) { uploaded = success; });
    SaveGameManager::Instance->SaveGameAndUpload(true, "Test");
    return PassUntil([&] { return uploaded.has_value(); }) && *uploaded;
  }
  // The disk was lost, or the game was installed anew; the device is known by its preferences.
  void LoseCity() {
    game.reset();
    for (const char* file : {"GD.bytes", "GameData_main.enc", "UserLocalData_main.enc", "Backup"})
      std::filesystem::remove_all(folder + "/" + file);
  }
  int WoodOnServer() {
    std::optional<int> wood;
    SaveGameManager::DownloadByUploadId(Services::Get().backend.PlayerId(), [&](std::shared_ptr<GameData> found) {
      wood = found ? found->resources["WOOD"] : -1;
    });
    PassUntil([&] { return wood.has_value(); });
    return wood.value_or(-2);
  }
  static int Wood() { return CurrentGame::gameData->resources["WOOD"]; }
  bool Asks() {
    return PassUntil([] { return ScreenReader::Find("Two cities").has_value(); });
  }

  void GoToAnotherDevice() {
    ASSERT_TRUE(PassUntil([] { return !SaveGameManager::Instance->IsSaving(); }));
    game.reset();
    std::string other = folder + "-other";
    std::filesystem::remove_all(other);
    std::filesystem::create_directories(other);
    for (const char* file : {"backend.db", "backend.db-wal"})
      if (std::filesystem::exists(folder + "/" + file)) std::filesystem::copy(folder + "/" + file, other + "/" + file);
    folder = other;
  }
  // The account's own city, and another one on the device where the player is now.
  std::pair<std::string, std::string> PlayOnTwoDevices() {
    PlayAndUpload(777);
    std::string first = CurrentGame::UserId();
    EXPECT_EQ(LogIn(), true);
    GoToAnotherDevice();
    PlayAndUpload(333);
    return {first, CurrentGame::UserId()};
  }
  std::optional<bool> LogIn(SignInKind kind = SignInKind::Identity) {
    std::optional<bool> answer;
    Scope whileHeWaits;
    GameFSM::Instance->account.LoginWithAccount(kind, {&whileHeWaits, [&](bool works) { answer = works; }});
    PassUntil([&] { return answer.has_value(); });
    return answer;
  }
  bool AsksForAccount() {
    return PassUntil([] { return ScreenReader::Find("This account has a city").has_value(); });
  }
  void TakeCityOfAccount() {
    EXPECT_EQ(LogIn(), true);
    ASSERT_TRUE(AsksForAccount());
    Press("yesButton");
    Press("Yes");
    ASSERT_TRUE(ReachesCity());
  }
};
