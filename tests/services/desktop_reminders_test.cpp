/*
 * Runs the game's own program with --remind as a real separate process and checks when it ends,
 * what it has shown and what becomes of the record file. A shell script put first in PATH stands
 * in for gdbus and writes each call down as a line of text that the tests can read. Leave writes
 * the record, Begin starts the process on it, and Ends waits until it can be collected as a child.
 */
#include <gtest/gtest.h>
#include <sys/prctl.h>
#include <sys/wait.h>

#include <filesystem>

#include "engine/base/machine_clock.h"
#include "engine/files/files.h"
#include "services/standins/DesktopReminders.h"

namespace {
// The process that outlives the game, on a desktop that writes down what it is asked to show.
class DesktopRemindersTest : public testing::Test {
 protected:
  DesktopRemindersTest() {
    std::filesystem::create_directories(folder);
    // The 12 in the answer is the number under which a test later expects the notification to be
    // closed.
    Files::Write(folder + "/gdbus", "#!/bin/sh\necho \"$*\" >> " + folder + "/shown\necho '(uint32 12,)'\n");
    std::filesystem::permissions(folder + "/gdbus", std::filesystem::perms::owner_all);
    setenv("XDG_RUNTIME_DIR", folder.c_str(), 1);
    prctl(PR_SET_CHILD_SUBREAPER, 1);  // the process becomes this one's child when whoever began it has gone
  }
  ~DesktopRemindersTest() override {
    unsetenv("XDG_RUNTIME_DIR");
    prctl(PR_SET_CHILD_SUBREAPER, 0);
    std::filesystem::remove_all(folder);
  }
  void Leave(const std::string& keeper, const std::string& title, int inSeconds) {
    // The time is in whole seconds on MachineClock: at 100.7 seconds since its start, an inSeconds
    // of 2 gives 102.
    Files::Write(Record(), R"({"keeper": ")" + keeper + R"(", "reminders": [{"at": )" +
                               std::to_string(int(MachineClock::SinceStart().TotalSeconds()) + inSeconds) +
                               R"(, "title": ")" + title + R"(", "body": "Ready"}]})");
  }
  void Begin() {
    std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "carvalon";
    ASSERT_EQ(std::system(("PATH=" + folder + ":$PATH " + program + " --remind " + folder).c_str()), 0);
  }
  // Looks every 50 ms, so 20 means up to 400 tries. waitpid(-1) takes whichever child has ended,
  // and the process counts as one because the constructor made this one a subreaper.
  bool Ends(int inSeconds) {
    for (int i = 0; i < inSeconds * 20; ++i, usleep(50000))
      if (waitpid(-1, nullptr, WNOHANG) > 0) return true;
    return false;
  }
  std::string Record() const { return folder + "/reminders.json"; }
  std::string Shown() const { return Files::Read(folder + "/shown").value_or(""); }
  std::string folder = Files::DataFolder() + "/desktop";
};

TEST_F(DesktopRemindersTest, TheProcessEndsWithItsLastReminder) {
  Leave("me", "Valeria's sawmill", 2);
  Begin();
  EXPECT_EQ(Shown(), "");
  EXPECT_TRUE(Ends(20));
  std::string shown = Shown();
  EXPECT_NE(shown.find(R"('Valeria\'s sawmill' 'Ready')"), std::string::npos) << shown;
  EXPECT_EQ(std::count(shown.begin(), shown.end(), '\n'), 1);
  EXPECT_FALSE(Files::Exists(Record()));

  // Whoever is back has read it.
  const std::string path = getenv("PATH");
  setenv("PATH", (folder + ":" + path).c_str(), 1);
  // The second call must find nothing left to close.
  for (int i = 0; i < 2; ++i) DesktopReminders::CloseShown();
  setenv("PATH", path.c_str(), 1);
  shown = Shown();
  size_t closed = shown.find("CloseNotification uint32 12");
  EXPECT_NE(closed, std::string::npos) << shown;
  EXPECT_EQ(shown.find("CloseNotification", closed + 1), std::string::npos) << "once";
}

TEST_F(DesktopRemindersTest, WhoeverIsBackHearsNothingAndNoProcessStays) {
  Leave("me", "Sawmill", 2);
  Begin();
  // Time for the process to take up the first record before another keeper's replaces it.
  usleep(300000);
  Leave("another", "Sawmill", 2);  // the player was there and has left again
  EXPECT_TRUE(Ends(20));
  EXPECT_EQ(Shown(), "");
  EXPECT_TRUE(Files::Exists(Record())) << "it belongs to the other one";
  Files::Delete(Record());
  Begin();
  EXPECT_TRUE(Ends(5)) << "nothing was left";
}
}  // namespace
