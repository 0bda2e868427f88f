/*
 * Saves, loads, uploads and restores games against real files in a scratch folder and a cloud that
 * answers when a test tells it to. Play marks the running state, SaveNow or Pass gives the
 * SaveGameManager frames to write it, and Found or SavedGame::Load reads the disk back. The
 * running state lives in the CurrentGame globals, which the fixture fills through Restart and
 * clears at the end. Tests that spoil files count on what the saves before them left behind, so
 * the order of playing, saving and damaging matters.
 */
#include <filesystem>

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/resources/QevResourcesManager.h"
#include "data/serialization/CompactSave.h"
#include "data/serialization/Dictionaries.h"
#include "data/storage/GameFile.h"
#include "data/storage/GameRecovery.h"
#include "data/storage/LocalSaveGame.h"
#include "data/storage/SaveGameManager.h"
#include "data/storage/SaveSettings.h"
#include "data/storage/SaveSoon.h"
#include "data/storage/SavedGame.h"
#include "engine/base/log.h"
#include "engine/files/background.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "engine/world/world.h"
#include "support/killed_saves.h"
#include "support/old_player.h"

namespace {
// Keeps the reply of the latest request in answer instead of calling it, so a test decides when
// the server answers and what it says. A second request overwrites the first reply; whoever needs
// the older one must copy it before.
class FakeCloud : public CloudSaves {
 public:
  bool IsReady() const override { return isReady; }
  bool IsUnderMaintenance() const override { return false; }
  void UploadSaveGame(std::shared_ptr<const std::string> json, bool, const std::string&, Reply<bool> reply) override {
    // The text is read back at once, so that later changes to the running game cannot reach what
    // the test compares.
    uploaded.push_back(QevSerializator<GameData>::Deserialize(*json));
    // Looks at the running profile at the moment of sending, which tells whether the upload date
    // was set before the answer came.
    isProfileDated = CurrentGame::User()->GetHasEverBeenUploaded();
    answer = reply;
  }
  void SaveSnapshot(const std::string& base64, Reply<bool> reply) override {
    snapshots.push_back(base64);
    answer = reply;
  }
  void DownloadSaveGameByUploadId(const std::string&, Reply<bool, const std::string&>) override {}
  std::shared_ptr<GameData> ReadOlderSave(const std::string&) override { return nullptr; }

  std::vector<std::shared_ptr<GameData>> uploaded;
  std::vector<std::string> snapshots;
  Reply<bool> answer;
  bool isReady = true, isProfileDated = false;
};

class SaveTest : public testing::Test {
 protected:
  Log::Silence silence;
  // The folder and the pass phrase must be set before Restart(), which loads from that folder. The
  // body runs after all members are made, so the address of cloud already belongs to a finished
  // object although it is declared after saves.
  SaveTest() {
    Files::SetDataFolder(folder);
    SaveSettings::gamePWD = "Hadrian";
    SaveGameManager::cloud = &cloud;
    Restart();
  }
  // Clears the globals while the members still exist, as cloud would otherwise point to a
  // destroyed object. The simulated full disk is also ended here, since a failed ASSERT can leave
  // a test before it does so itself.
  ~SaveTest() override {
    SaveGameManager::cloud = nullptr;
    CurrentGame::gameData = nullptr;
    CurrentGame::userSaveGame = nullptr;
    Files::SimulateFullDisk(false);
    std::filesystem::remove_all(folder);
    Files::SetDataFolder(before);
  }
  // The next start of the game.
  SavedGame Restart() {
    // Only the loaded state is replaced. The SaveGameManager and its timers go on as they were, so
    // this is a start as far as the files are concerned.
    SavedGame found = SavedGame::Load();
    CurrentGame::gameData = found.gameData;
    CurrentGame::userSaveGame = found.userSaveGame;
    return found;
  }
  void Pass(double seconds) {
    // The small margin absorbs the rounding of repeated 0.1 steps. Ten of them add up to slightly
    // less than 1, so without it Pass(1) would run an eleventh frame.
    for (double t = 0; t < seconds - 1e-6; t += 0.1) {
      // The clock moves before the frame, so that the frame already sees the new time.
      DeviceClock::Advance(TimeSpan::Seconds(0.1));
      world.Frame(0.1);
    }
  }
  // Marks the state, so that a start can tell which one it found.
  void Play(int coins) { CurrentGame::gameData->hardCoinsSavings = CurrentGame::User()->xp = coins; }
  // Play puts one number into both the game and the profile. If they differ after loading, the two
  // halves come from different saves, and -1 tells so.
  int Found() {
    Restart();
    return CurrentGame::gameData->hardCoinsSavings == CurrentGame::User()->xp ? CurrentGame::User()->xp : -1;
  }
  void SaveNow() {
    saves.ForceLocalSave();
    // Two frames, so that the save can reach the disk before the test looks at it.
    Pass(0.2);
  }
  std::string Path(const std::string& name) { return folder + "/" + name; }
  void Damage(const std::string& name) {
    std::string bytes = *Files::Read(Path(name));
    // Flips a single bit in the middle. The length stays the same, so the damage has to be noticed
    // by the content. The file must exist and hold something.
    bytes[bytes.size() / 2] ^= 8;
    Files::Write(Path(name), bytes);
  }

  // The declaration order counts from here on: folder is built from before, and saves refers to a
  // component inside world.
  std::string before = Files::DataFolder(), folder = before + "/saves";
  World world;
  SaveGameManager& saves = world.Create("Game").Add<SaveGameManager>();
  FakeCloud cloud;
  Log::Capture log;
};

TEST_F(SaveTest, EveryFieldComesBackInEveryWriteMode) {
  auto original = MakeOldPlayer();
  for (auto mode : {ConversionMode::Plain, ConversionMode::Compressed, ConversionMode::CompressedAndEncrypted}) {
    // Restart() has put a loaded copy in place in the round before, so the original is set again
    // for each mode.
    CurrentGame::gameData = original;
    saves.Initialize(mode);
    SaveNow();
    EXPECT_TRUE(SameFields(*Restart().gameData, *original)) << EnumName(mode);
    // The first comparison may be answered by this file. Without it the encoded files have to
    // carry the whole state.
    Files::Delete(GameFile::Path());
    EXPECT_TRUE(SameFields(*Restart().gameData, *original)) << EnumName(mode) << ", from the encoded file";
  }
}

TEST_F(SaveTest, WhatWasSavedWithoutAPassPhraseOpensOnceThereIsOne) {
  SaveSettings::gamePWD = "";
  Play(41), SaveNow();
  Files::Delete(GameFile::Path());  // only the encoded files are left
  SaveSettings::gamePWD = "Hadrian";
  EXPECT_EQ(Found(), 41);
  Play(42), SaveNow();
  // The backups go as well, because they may hold a state from before there was a pass phrase,
  // which would open without one.
  Files::Delete(GameFile::Path()), std::filesystem::remove_all(Path("Backup"));
  SaveSettings::gamePWD = "";
  EXPECT_NE(Found(), 42) << "what is saved now needs it";
}

TEST_F(SaveTest, ADamagedCutOrMissingFileLeavesTheLastGoodState) {
  auto cut = [&](const std::string& name) {
    std::string bytes = *Files::Read(Path(name));
    Files::Write(Path(name), bytes.substr(0, bytes.size() * 2 / 3));
  };
  auto remove = [&](const std::string& name) { Files::Delete(Path(name)); };
  auto damage = [&](const std::string& name) { Damage(name); };
  int coins = 100;
  // In the first round 101 and 102 are saved. Without GD.bytes the encoded files give 102, and
  // once they are spoiled too, the backups give 101. Then 103 is saved over the spoiled files and
  // all three are spoiled again: 101 comes back, which is 103 - 2. Had the spoiled 102 been moved
  // into the backup, 101 would be gone.
  for (const std::function<void(const std::string&)>& spoil :
       std::vector<std::function<void(const std::string&)>>{cut, remove, damage}) {
    Play(++coins), SaveNow();
    Play(++coins), SaveNow();
    spoil("GD.bytes");
    EXPECT_EQ(Found(), coins);
    spoil("GameData_main.enc"), spoil("UserLocalData_main.enc");
    EXPECT_EQ(Found(), coins - 1) << "the backups";
    Play(++coins), SaveNow();
    spoil("GD.bytes"), spoil("GameData_main.enc"), spoil("UserLocalData_main.enc");
    EXPECT_EQ(Found(), coins - 2) << "a damaged file never replaces a good backup";
  }
}

TEST_F(SaveTest, WhatCannotBeReadIsKeptForTheStaff) {
  // A single save, so there is no earlier state a start could fall back on once both game files
  // are unreadable.
  Play(5), SaveNow();
  Files::Write(Path("GD.bytes"), "{");
  Files::Write(Path("GameData_main.enc"), "no");
  EXPECT_TRUE(Restart().isNew);
  EXPECT_TRUE(Files::Exists(Path("Damaged/GD.bytes")));
  EXPECT_TRUE(Files::Exists(Path("Damaged/GameData_main.enc")));
}

TEST_F(SaveTest, WhatHoldsNoGameIsNoSave) {
  Play(7), SaveNow();
  // All three are valid JSON, so a parser does not complain. They have to be refused for what they
  // lack, even the last one, which does have a user.
  for (const char* other : {"{}", "null", R"({"user": {"gameVersion": "v.3.0.0"}})"}) {
    Files::Write(Path("GD.bytes"), other);
    EXPECT_EQ(Found(), 7) << other;
  }
}

TEST_F(SaveTest, ALostProfileIsReadFromTheGame) {
  CurrentGame::gameData = MakeOldPlayer();
  CurrentGame::User()->SetUserName("Roma");
  CurrentGame::User()->lvl = 11;
  SaveNow();
  std::string game = GameFile::Split(*Files::Read(GameFile::Path()))->game;
  Files::Write(GameFile::Path(), game);  // as older versions wrote it
  // The profile is now gone from the game file, from its own file and from the backups. The name
  // and the level can only come from what the game data itself holds about its player.
  Files::Delete(Path("UserLocalData_main.enc")), std::filesystem::remove_all(Path("Backup"));
  Restart();
  EXPECT_EQ(CurrentGame::User()->GetUserName(), "Roma");
  EXPECT_EQ(CurrentGame::User()->GetLevel(), 11);
}

TEST_F(SaveTest, AFullDiskKeepsTheOldSaveAndTheNewOneFollowsWhenThereIsRoom) {
  std::vector<bool> told;
  Scope scope;
  // Hears of a change between failing and working: true when the trouble begins, false when it is
  // over.
  saves.OnSavingFails.Add(&scope, [&](bool fails) { told.push_back(fails); });
  Play(1), SaveNow();
  Files::SimulateFullDisk(true);
  bool isSafe = false;
  WhenSaved([&] { isSafe = true; });
  Play(2), SaveNow();
  // SavedGame::Load() is used instead of Found(), which would replace the running game. The
  // unsaved 2 must stay in memory for the later try.
  EXPECT_EQ(SavedGame::Load().gameData->hardCoinsSavings, 1);
  EXPECT_FALSE(isSafe) << "what may only follow a save waits for one";
  SaveNow();
  EXPECT_EQ(told, std::vector{true}) << "once, not at each try";
  Files::SimulateFullDisk(false);
  // Nobody asks for a save here. The manager has to try again by itself within these eleven
  // seconds.
  Pass(11);
  EXPECT_TRUE(isSafe);
  EXPECT_EQ(Found(), 2);
  EXPECT_EQ(told, (std::vector{true, false}));
}

TEST_F(SaveTest, SoftSavesWaitForThreeQuietSecondsAndUploadOnce) {
  saves.SaveGameSoftWithUpload("Training");
  // The second request comes at 2 s and starts the wait anew. At 4.5 s only 2.5 quiet seconds have
  // gone by, at 5.5 s it is 3.5, so the upload is out. Counted from the first request, it would
  // have gone at 3 s.
  Pass(2);
  Play(7);
  saves.SaveGameSoftWithUpload("Equip");
  Pass(2.5);
  EXPECT_TRUE(cloud.uploaded.empty());
  Pass(1);
  ASSERT_EQ(cloud.uploaded.size(), 1u);
  EXPECT_EQ(cloud.uploaded[0]->hardCoinsSavings, 7);
  // Two requests became one upload, and it counts the later reason alone.
  EXPECT_EQ(cloud.uploaded[0]->saveGameStats, (OrderedMap<std::string, int>{{"Equip", 1}}));
  cloud.answer(true);
  EXPECT_GT(saves.uploads.SecondsLeftToUpload(), 590);
}

TEST_F(SaveTest, AFailedUploadTakesItsDateBackAndIsTriedAgain) {
  saves.SaveGameAndUpload(false, "Match Ended");
  Pass(0.2);
  ASSERT_EQ(cloud.uploaded.size(), 1u);
  EXPECT_TRUE(cloud.isProfileDated) << "the copy that is uploaded";
  // The running profile carries the date already, but the disk must not. A game that ends now
  // would otherwise start again believing in an upload nobody confirmed.
  EXPECT_FALSE(SavedGame::Load().userSaveGame->user->GetHasEverBeenUploaded()) << "the game may end before the answer";
  Play(3);
  saves.SaveGame();
  // The upload is still unanswered here, and this save must neither wait for it nor write its
  // date.
  Pass(0.2);
  EXPECT_EQ(SavedGame::Load().gameData->hardCoinsSavings, 3) << "an upload holds up no save";
  EXPECT_FALSE(SavedGame::Load().userSaveGame->user->GetHasEverBeenUploaded());
  cloud.answer(false);
  Pass(0.2);
  EXPECT_FALSE(SavedGame::Load().userSaveGame->user->GetHasEverBeenUploaded());
  EXPECT_NEAR(saves.uploads.SecondsLeftToUpload(), 10, 0.5);
  saves.SaveGameAndUpload(false, "Match Ended");
  Pass(0.2);
  cloud.answer(true);
  Pass(0.2);
  EXPECT_TRUE(SavedGame::Load().userSaveGame->user->GetHasEverBeenUploaded());
}

TEST_F(SaveTest, AnUploadThatNeverAnswersEndsAndItsLateAnswerChangesNothing) {
  std::vector<bool> ends;
  Scope scope;
  saves.UploadCompleteHandler.Add(&scope, [&](bool success) { ends.push_back(success); });
  saves.SaveGameAndUpload(false, "Match Ended");
  Pass(0.2);
  // Copied, because the next upload puts its own reply into cloud.answer.
  Reply<bool> late = cloud.answer;
  saves.SaveGameAndUpload(true, "Orbs Donated");
  // Long enough for the first upload to be given up, and for the second to be sent but not yet
  // given up.
  Pass(11);
  EXPECT_EQ(ends, std::vector{false});
  EXPECT_EQ(cloud.uploaded.size(), 2u) << "what waited for it goes next";
  late(true);
  // The late answer belongs to the first upload. If it were taken for the second, that one would
  // count as finished while the server still works on it.
  EXPECT_TRUE(saves.IsUploading());
  cloud.answer(true);
  EXPECT_EQ(ends, (std::vector{false, true}));
}

TEST_F(SaveTest, WhoeverLeavesWhileHisCityIsBeingWrittenHasTheLastOneOnline) {
  saves.SaveGameAndUpload(true, "Orbs Donated");
  // One frame, so that the second request comes while the first is still under way. The one upload
  // that follows carries the later state.
  Pass(0.1);
  Play(3);
  saves.SaveGameAndUpload(true, "FromFocusChange");
  world.Pause(true);
  Pass(0.1);
  ASSERT_EQ(cloud.uploaded.size(), 1u);
  EXPECT_EQ(cloud.uploaded[0]->hardCoinsSavings, 3);
}

TEST_F(SaveTest, WhatSomebodyWaitsForIsSentAgainOnceTheServerIsBackAndWritesNothingUntilThen) {
  bool isThere = false;
  // Waiting for an upload is enough to start one: no save is asked for in this test, yet there is
  // a reply to call two frames later.
  WhenUploaded([&] { isThere = true; });
  Pass(0.2);
  cloud.isReady = false;
  cloud.answer(false);
  Pass(1);
  // The missing file serves as a detector. Any save during the next sixty seconds would bring it
  // back.
  Files::Delete(GameFile::Path());
  Pass(60);
  EXPECT_FALSE(Files::Exists(GameFile::Path()));
  cloud.isReady = true;
  Pass(1);
  ASSERT_EQ(cloud.uploaded.size(), 2u);
  cloud.answer(false);
  // A next try that was fixed by the old date would now lie 300 days ahead. One second later it
  // must have been made all the same.
  DeviceClock::Advance(TimeSpan::Days(-300));  // it was wrong until now
  Pass(1);
  ASSERT_EQ(cloud.uploaded.size(), 3u);
  cloud.answer(true);
  EXPECT_TRUE(isThere);
}

TEST_F(SaveTest, NothingIsSavedHalfDoneWhileSavingIsOff) {
  Play(1), SaveNow();
  // Ordinary requests come to nothing while saving is off, a forced save is still written, and
  // SaveAndUploadSoon is remembered until saving is on again. The numbers 1, 2 and 3 show which
  // state reached the disk.
  saves.ToggleSaving(false);
  Play(2);
  saves.SaveGame(), saves.SaveGameSoftWithUpload("Training"), saves.SaveGameAndUpload(true, "Training");
  Pass(5);
  EXPECT_EQ(SavedGame::Load().gameData->hardCoinsSavings, 1);
  saves.ForceLocalSave();
  Pass(0.2);
  EXPECT_EQ(SavedGame::Load().gameData->hardCoinsSavings, 2);
  Play(3);
  SaveAndUploadSoon("Match Ended");
  EXPECT_TRUE(cloud.uploaded.empty());
  saves.ToggleSaving(true);
  Pass(0.2);
  EXPECT_EQ(SavedGame::Load().gameData->hardCoinsSavings, 3) << "nobody may ask again before the game ends";
  ASSERT_EQ(cloud.uploaded.size(), 1u);
  EXPECT_EQ(cloud.uploaded[0]->saveGameStats.count("Match Ended"), 1u);
}

TEST_F(SaveTest, ARestoredGameIsSavedBeforeTheRestartEvenWhenThatEndsSaving) {
  GameData sent;
  sent.resources["GOLD"] = 70;
  sent.hardCoinsSavings = 9;
  sent.pendingRewards.resize(3, std::make_shared<SaveableRegistry>());
  UserInfo profile;
  profile.SetUserName("Roma");
  profile.OverrideXp(9);
  sent.FillExtraData(profile);
  // What is sent carries the profile too, through FillExtraData. Coins and experience are both 9,
  // so Found() can tell later that game and profile arrived together.
  std::string text = CompactSave::Serialize(sent), scene;

  GameData& running = *CurrentGame::gameData;
  running.resources["GOLD"] = 5;
  running.pendingRewards.resize(30, std::make_shared<SaveableRegistry>());
  running.uploadId = "kept";
  auto& resources = world.Create("Resources").Add<QevResourcesManager>();
  resources.Initialize(CurrentGame::gameData);
  // Stands in for the change of scene and switches the saving off in the same moment, so the
  // restored game has to be taken care of before this is called.
  auto restart = [&](const std::string& next) { scene = next, saves.Deactivate(); };
  // Dividing by 8 and multiplying by 4 cuts near the half at a multiple of four characters, 1003
  // to 500 for example. The base64 groups stay whole, so the cut has to be noticed in the content.
  EXPECT_FALSE(GameRecovery::DeserializeAndReload(text.substr(0, text.size() / 8 * 4), restart));
  EXPECT_EQ(resources.GetResource(ResourceTypes::GOLD), 5);
  EXPECT_EQ(scene, "");

  saves.SaveGame();
  EXPECT_TRUE(GameRecovery::DeserializeAndReload(text, restart)) << "while another save is being written";
  EXPECT_EQ(scene, "City");
  // At most 100 frames, so a save that does not end fails the test instead of hanging it.
  for (int frames = 0; saves.IsSaving() && frames < 100; ++frames) Pass(0.1);
  ASSERT_EQ(cloud.uploaded.size(), 1u);
  EXPECT_EQ(cloud.uploaded[0]->saveGameStats.count("RECOVERY"), 1u);
  EXPECT_EQ(Found(), 9);
  // Resources, coins and name come from the sent game, while the pending rewards and the upload id
  // stay those of the game that was running: 30 rewards, not 3.
  EXPECT_EQ(CurrentGame::gameData->resources["GOLD"], 70);
  EXPECT_EQ(CurrentGame::gameData->pendingRewards.size(), 30u);
  EXPECT_EQ(CurrentGame::gameData->uploadId, "kept");
  EXPECT_EQ(CurrentGame::User()->GetUserName(), "Roma");
}

TEST_F(SaveTest, AnEarlierCityKeepsItsDefendersAndTheSeason) {
  GameData& game = *CurrentGame::gameData;
  for (const char* name : {"Flamma", "Verus", "Priscus", "Spiculus"}) {
    auto fighter = std::make_shared<FighterData>();
    fighter->name = name;
    fighter->id = std::string("old ") + name;
    game.fighters.push_back(fighter);
  }
  // The id stays "old Priscus". Looking up defenders by name alone would take fighter 1 for both
  // of them, whereas the test wants fighter 1 for "old Verus" and fighter 2 for "old Priscus".
  game.fighters[2]->name = "Verus";  // two of one name
  game.m_seasonPassData = SeasonPassData(SeasonPassIds::BattlePass1, 2, DateTime(2026, 4, 20));
  game.m_seasonPassData.AssignMission({.m_id = "win"}, 0);
  game.AddGeneralBonus({BonusTypes::BUILD_TIME, GeneralBonusReason::DECORATION_STATUE, 0.1f, "sold"});
  // The earlier city has four fighters. Tetraites comes after it, so the defence of event "B"
  // names somebody who is missing once this text is read over the game.
  std::string earlier = CompactSave::Serialize(game);
  auto hired = std::make_shared<FighterData>();
  hired->name = "Tetraites", hired->id = "new";
  game.fighters.push_back(hired);
  game.FindOrMakeMultiplayerEvent("A")->fightersConfig = {
      {"old Verus", {1, 0, 0}, 90}, {"old Flamma", {}, 0}, {"old Priscus", {}, 0}};
  game.FindOrMakeMultiplayerEvent("B")->fightersConfig = {{"new", {}, 0}};

  // Works on a copy, so that the test can compare with the city left behind and see that its
  // events were not changed along with it.
  GameData restored = game;
  ASSERT_TRUE(GameRecovery::ReadOver(restored, earlier));
  auto& whole = restored.SearchMultiplayerEvent("A")->fightersConfig;
  ASSERT_EQ(whole.size(), 3u);
  EXPECT_EQ(whole[0].fighterId, restored.fighters[1]->id);
  EXPECT_EQ(whole[0].fighterYRotation, 90);
  EXPECT_EQ(whole[1].fighterId, restored.fighters[0]->id);
  EXPECT_EQ(whole[2].fighterId, restored.fighters[2]->id);
  auto& others = restored.SearchMultiplayerEvent("B")->fightersConfig;
  // The single defender is gone with the later city, so three existing fighters take over the
  // defence.
  EXPECT_EQ(others.size(), 3u);
  for (auto& defender : others) EXPECT_TRUE(restored.GetFighter(defender.fighterId));
  EXPECT_EQ(game.SearchMultiplayerEvent("B")->fightersConfig[0].fighterId, "new") << "the city that is left";
  EXPECT_EQ(restored.m_seasonPassData.m_creationDate, game.m_seasonPassData.m_creationDate);
  EXPECT_EQ(restored.m_seasonPassData.m_selectedMissions.at(0)->m_id, "win");
  EXPECT_TRUE(restored.generalBonuses.empty()) << "no such statue stands there";
}

TEST_F(SaveTest, ASnapshotIsSentEverySixHours) {
  // The next date is kept in the preferences, so one left by an earlier run must go before Load()
  // reads it.
  Preferences::Delete(Snapshots::NEXT_SNAPSHOT_KEY);
  saves.snapshots.Load();
  Pass(1);
  saves.snapshots.SendSnapshot();
  ASSERT_EQ(cloud.snapshots.size(), 1u);
  GameData read;
  EXPECT_TRUE(CompactSave::Deserialize(cloud.snapshots[0], read));
  EXPECT_TRUE(read.m_extraData);
  cloud.answer(false);
  // After a failure the next call may send at once. The six hours start with the answer that
  // succeeds.
  saves.snapshots.SendSnapshot();
  cloud.answer(true);
  DeviceClock::Advance(TimeSpan::Hours(5));
  // Reads the date back from the preferences. Five of six hours are over, which leaves the one
  // hour in the log; 1.1 hours later it is due.
  saves.snapshots.Load();  // the next start
  saves.snapshots.SendSnapshot();
  EXPECT_EQ(cloud.snapshots.size(), 2u);
  EXPECT_TRUE(log.Has("No snapshot made. Next snapshot in: 1.0 hours"));
  DeviceClock::Advance(TimeSpan::Hours(1.1));
  saves.snapshots.SendSnapshot();
  EXPECT_EQ(cloud.snapshots.size(), 3u);
  cloud.answer(true);
  DeviceClock::Advance(TimeSpan::Days(-300));  // it was wrong until now
  // The stored date now lies 300 days ahead. This call and the one 6.1 hours later bring one more
  // snapshot between them, so a wrong clock costs no more than the usual wait.
  saves.snapshots.SendSnapshot();
  DeviceClock::Advance(TimeSpan::Hours(6.1));
  saves.snapshots.SendSnapshot();
  EXPECT_EQ(cloud.snapshots.size(), 4u);
}

TEST_F(SaveTest, QuittingWritesWhatWasAskedFor) {
  Play(4);
  saves.SaveGameSoftWithUpload("Equip");
  // The soft save would still wait three seconds. Quitting has to write it at once, and the
  // background work must be over before the files are read.
  world.Quit();
  Background::WaitForAll();
  EXPECT_EQ(Found(), 4);
}

TEST_F(SaveTest, RecordsWithEmptyEntriesOrUnknownMembersAreRead) {
  std::string error;
  // Null entries are dropped from lists and dictionaries, so two fighters become one and the
  // buildings are empty. The unknown member "future" does not make the reading fail.
  auto game = QevSerializator<GameData>::Deserialize(
      R"({"fighters": [null, {"name": "Flamma"}], "buildings": {"a": null}, "taskSaveGame": {"$type": "TaskManagerData",
      "activeTasks": {"t": {"id": "t"}}}, "future": 1})",
      &error);
  ASSERT_TRUE(game) << error;
  ASSERT_EQ(game->fighters.size(), 1u);
  EXPECT_EQ(game->fighters[0]->name, "Flamma");
  EXPECT_TRUE(game->buildings.empty());
  EXPECT_EQ(game->taskSaveGame.activeTasks.size(), 1u);
}

TEST(SerializedDictionary, HasItsNameInTheTextAndReadsTwoLists) {
  StringIntDictionary map{{"b", 1}, {"a", 2}};
  EXPECT_EQ(ToJson(map, {.typeTags = true}), R"({"$type":"StringIntDictionary","b":1,"a":2})");
  // Keys and values are paired by position and the former content is replaced. The third key has
  // no value, so "x" keeps its 1 and is not entered twice.
  EXPECT_TRUE(FromJson(R"({"keyData":["x","y","x"],"valueData":[1,2]})", map));
  EXPECT_EQ(map, (StringIntDictionary{{"x", 1}, {"y", 2}}));
}

TEST(KilledSaves, NoneIsLost) {
  std::string before = Files::DataFolder();
  KilledSaves result = KillSaves(40, before + "/kills");
  std::filesystem::remove_all(before + "/kills");
  // Set back because SaveTest builds its own folder from whatever Files::DataFolder() says.
  Files::SetDataFolder(before);
  EXPECT_EQ(result.kills, 40);
  EXPECT_GT(result.saves, 0) << "a busy machine makes fewer than the usual hundred, but not none";
  EXPECT_EQ(result.lost, 0);
  EXPECT_EQ(result.damaged, 0);
}
}  // namespace
