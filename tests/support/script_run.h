#pragma once
#include <gtest/gtest.h>
#include <sys/wait.h>

#include <filesystem>
#include <fstream>

// The program itself, through its deaths.
class ScriptRunTest : public testing::Test {
 protected:
  ScriptRunTest() { std::filesystem::remove_all(folder); }
  ~ScriptRunTest() override { std::filesystem::remove_all(folder); }
  int Play(const std::string& script) {
    std::filesystem::create_directories(folder);
    std::ofstream(folder + "/script") << script;
    std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "carvalon";
    std::string command = program + " --headless --date 2026-05-20T" + std::to_string(hour++) + ":00:00Z --data " +
                          folder + "/data --script " + folder + "/script " + manner + " >/dev/null 2>" + folder +
                          "/said";
    int result = std::system(command.c_str());
    std::ifstream said(folder + "/said");
    words.assign(std::istreambuf_iterator<char>(said), {});
    return WEXITSTATUS(result);
  }
  // From the map, with the first two gladiators.
  const std::string FIGHT_THE_THIEVES = R"(
until "2 Two Thieves" 20s
wait 3s
press "2 Two Thieves"
press Attack
until Leave 20s
wait 2s
press 105,612
press 400,330
press 259,612
press 400,250
press Fight
)";
  std::string manner = "--experienced";  // nothing: a new player is taken by the hand
  std::string folder = std::filesystem::temp_directory_path() / ("carvalon-script-" + std::to_string(getpid()));
  std::string words;
  int hour = 18;  // each play begins later than the one before
};
