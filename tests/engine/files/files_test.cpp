/*
 * Checks that saved files survive a full disk, a killed process and damage, that preferences come
 * back after a reload, and that background work reports in order. Replace writes a new version and
 * moves the one before into a backup, and the preferences fall back on such an earlier version
 * too. Several switches, such as the simulated full disk and the threading, hold for the whole
 * program, so the fixtures put them back when they end.
 */
#include "engine/files/files.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>

#include <filesystem>
#include <thread>

#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/files/background.h"
#include "engine/files/preferences.h"
#include "engine/world/world.h"

namespace {
class FilesTest : public testing::Test {
 protected:
  // The members are initialised before this body runs, so folder is already set; each test starts
  // without files of the one before.
  FilesTest() { std::filesystem::remove_all(folder); }
  ~FilesTest() override { Files::SimulateFullDisk(false); }
  std::string folder = Files::DataFolder() + "/files";
  std::string file = folder + "/save.dat";
  std::string backup = folder + "/Backup/save.dat";
};

TEST_F(FilesTest, ReplacingKeepsTheVersionBefore) {
  EXPECT_TRUE(Files::Replace(file, "one", backup)) << "folders are made";
  // There was no earlier version to keep, so the first call makes no backup.
  EXPECT_FALSE(Files::Exists(backup));
  EXPECT_TRUE(Files::Replace(file, "two", backup));
  EXPECT_TRUE(Files::Replace(file, "", backup));
  // Empty content is a version like any other: "two" moves to the backup and the file stays,
  // empty.
  EXPECT_EQ(Files::Read(file), "");
  EXPECT_EQ(Files::Read(backup), "two");
  // The list names files only, so the Backup folder does not appear, and a leftover temporary file
  // would.
  EXPECT_EQ(Files::List(folder), std::vector<std::string>{"save.dat"}) << "nothing is left over";
  EXPECT_EQ(Files::List(folder + "/Backup"), std::vector<std::string>{"save.dat"});
}

TEST_F(FilesTest, AFullDiskLeavesTheOldFiles) {
  Files::Write(file, "old");
  Files::SimulateFullDisk(true);
  std::string error;
  EXPECT_FALSE(Files::Write(file, "new version", &error));
  EXPECT_NE(error.find("No space left"), std::string::npos) << error;
  EXPECT_FALSE(Files::Replace(file, "new version", backup, &error));
  EXPECT_EQ(Files::FreeSpace(), 0);
  Files::SimulateFullDisk(false);
  EXPECT_EQ(Files::Read(file), "old");
  // The failed attempts must leave no half written file beside the old one.
  EXPECT_EQ(Files::List(folder).size(), 1u);
  EXPECT_GT(Files::FreeSpace(), 0);
}

TEST_F(FilesTest, WhatIsNoReadableFileReadsAsNone) {
  Files::Write(file, "12345");
  // A file over the limit gives nothing at all rather than its first 4 bytes.
  EXPECT_FALSE(Files::Read(file, 4));
  EXPECT_FALSE(Files::Read(folder));
  EXPECT_FALSE(Files::Read(folder + "/missing"));
  EXPECT_FALSE(Files::Read("/dev/zero")) << "would never end";
  std::string error;
  // save.dat is a file, so nothing can be written below it as if it were a folder.
  EXPECT_FALSE(Files::Write(file + "/below", "x", &error));
  EXPECT_FALSE(error.empty());
}

// The child replaces the file for ever, each version one letter repeated; it dies at any moment.
TEST_F(FilesTest, AKilledProcessLeavesAWholeFileAndAWholeBackup) {
  // Each version is 100000 times one letter, so a mixture of two versions shows as a second
  // letter. The size is checked first, which also keeps front() from being called on an empty
  // text.
  auto isWhole = [](const std::optional<std::string>& bytes) {
    return bytes && bytes->size() == 100000 && bytes->find_first_not_of(bytes->front()) == std::string::npos;
  };
  // Two versions are written first so that file and backup both exist even if the first child dies
  // before it has replaced anything.
  Files::Replace(file, std::string(100000, 'a'), backup);
  Files::Replace(file, std::string(100000, 'b'), backup);
  Random random(5);
  for (int round = 0; round < 30; ++round) {
    pid_t child = fork();
    // The child never leaves its loop, so it cannot return into the test runner.
    if (child == 0)
      for (int i = 0;; ++i) Files::Replace(file, std::string(100000, char('a' + i % 26)), backup);
    // The pause varies between 100 and 8000 microseconds, so that the kills fall on different
    // steps of a replacement.
    std::this_thread::sleep_for(std::chrono::microseconds(random.Range(100, 8000)));
    kill(child, SIGKILL);
    // The files may only be read once the child is truly gone.
    waitpid(child, nullptr, 0);
    ASSERT_TRUE(isWhole(Files::Read(file)));
    ASSERT_TRUE(isWhole(Files::Read(backup)));
  }
  Files::Write(folder + "/film.part", "another program's");
  std::string data = Files::DataFolder();
  // Setting the same folder again triggers the clearing that a start of the program does.
  Files::SetDataFolder(data);
  size_t left = 0;
  for (auto& entry : std::filesystem::recursive_directory_iterator(folder)) left += entry.is_regular_file();
  // The three are the file, its backup and film.part, which belongs to someone else and must not
  // be cleared away.
  EXPECT_EQ(left, 3u) << "the next start clears half written files away";
}

TEST(PreferencesTest, WhatIsFlushedOutlivesTheRun) {
  Preferences::DeleteAll();
  Preferences::SetInt("rounds", 7);
  Preferences::SetFloat("volume", 0.3f);
  Preferences::SetText("language", "ES");
  Preferences::Flush();
  Preferences::SetInt("rounds", 8);
  Preferences::Delete("language");
  // The reload drops what was changed after the flush: rounds goes from 8 back to 7, and the
  // deleted language returns.
  Preferences::Reload();
  EXPECT_EQ(Preferences::GetInt("rounds"), 7);
  EXPECT_EQ(Preferences::GetFloat("volume"), 0.3f);
  EXPECT_EQ(Preferences::GetText("language"), "ES");
  // The entry exists but holds a text, so the given default is returned.
  EXPECT_EQ(Preferences::GetInt("language", 4), 4) << "another kind";
  EXPECT_EQ(Preferences::GetInt("missing", -1), -1);
  Preferences::SetText("rounds", "many");
  EXPECT_EQ(Preferences::GetInt("rounds"), 0);
  EXPECT_TRUE(Preferences::Has("rounds"));
  // After this second flush the file holds "many" and the version before it still holds 7, which
  // the fallback below relies on.
  Preferences::Flush();

  Log::Capture log;
  Files::Write(Files::DataFolder() + "/preferences.json", "{\"whole\": ");
  Preferences::Reload();
  EXPECT_EQ(Preferences::GetInt("rounds"), 7) << "a damaged file falls back to the version before";
  EXPECT_EQ(log.Count(LogLevel::Error), 1);
}

class BackgroundTest : public testing::TestWithParam<bool> {
 protected:
  BackgroundTest() { Background::SetThreaded(GetParam()); }
  ~BackgroundTest() override { Background::SetThreaded(false); }
  World world;
};

TEST_P(BackgroundTest, WorkIsDoneInOrderAndAnsweredOnceOnTheMainThread) {
  std::string diary;
  auto main = std::this_thread::get_id();
  Log::Capture log;
  // The jobs share diary without a lock. That works because they run one after another, and the
  // test reads it only after WaitForAll.
  for (char c : {'a', 'b', 'c'})
    Background::Run(
        [&diary, c] {
          diary += c;
          // The letter is added before the throw. The error is logged and the answer to the failed
          // job still comes, hence the B in "abcABC".
          if (c == 'b') throw std::runtime_error("out of ink");
        },
        [&, c] {
          EXPECT_EQ(std::this_thread::get_id(), main);
          // Turns a small letter into its capital: 98 for b becomes 66 for B.
          diary += char(c - 32);
          if (c == 'c') Background::OnMainThread([&] { diary += "!"; });
        });
  Background::WaitForAll();
  // Waiting completes the work but not the answers; those need a frame, even without threads.
  EXPECT_EQ(diary, "abc");
  world.Frame(1.0 / 60);
  EXPECT_EQ(diary, "abcABC") << "calls added by an answer wait for the next frame";
  world.Frame(1.0 / 60);
  // A further frame shows that the added call runs once and not again.
  world.Frame(1.0 / 60);
  EXPECT_EQ(diary, "abcABC!");
  EXPECT_TRUE(log.Has("out of ink"));
}
INSTANTIATE_TEST_SUITE_P(Both, BackgroundTest, testing::Bool());
}  // namespace
