#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <regex>
#include <set>

#include "app/Script.h"
#include "data/player/DeveloperMode.h"
#include "services/backend/BackendServer.h"

namespace {
namespace fs = std::filesystem;

std::string TextOf(const fs::path& path) {
  std::ifstream file(path);
  return {std::istreambuf_iterator<char>(file), {}};
}

// Nor do the game's own assets hold a window, a scene or a manager of theirs.
TEST(PlayersBuildTest, ReadsNothingThatOnlyToolsKnow) {
  const std::regex described("DESCRIBED_CLASS\\((\\w+)\\)");
  std::string anyOfThem;
  for (auto& entry : fs::recursive_directory_iterator("src/devtools")) {
    std::string text = entry.path().extension() == ".h" ? TextOf(entry.path()) : "";
    for (std::sregex_iterator it(text.begin(), text.end(), described), end; it != end; ++it)
      anyOfThem += (anyOfThem.empty() ? "" : "|") + (*it)[1].str();
  }
  ASSERT_NE(anyOfThem.find("DeveloperWindow"), std::string::npos);
  const std::regex known("\\b(" + anyOfThem + ")\\b");
  for (auto& entry : fs::recursive_directory_iterator("assets")) {
    std::string kind = entry.path().extension();
    if (kind != ".xml" && kind != ".json" && kind != ".csv") continue;
    std::string text = TextOf(entry.path()).substr(0, 4000);  // longer ones are tables
    std::smatch found;
    EXPECT_FALSE(std::regex_search(text, found, known)) << entry.path() << " has a " << found.str();
  }
}

// Without the tools a script has no step for cheats, and nobody learns that there is one.
TEST(PlayersBuildTest, KnowsNoStepForCheats) {
  auto tools = std::exchange(DeveloperMode::DoCheat(), nullptr);
  std::string fault;
  EXPECT_FALSE(ScriptStep::Read("cheat \"City\" 8", fault));
  EXPECT_FALSE(fault.empty());
  DeveloperMode::DoCheat() = tools;
}

// What only developers have is no part of the program that players get.
TEST(PlayersBuildTest, HasNoCheats) {
  auto folder = fs::temp_directory_path() / ("carvalon-play-" + std::to_string(getpid()));
  std::string configure = "cmake -S . -B " + folder.string() + " -G Ninja -DCMAKE_BUILD_TYPE=Play >/dev/null 2>&1";
  ASSERT_EQ(std::system(configure.c_str()), 0);
  bool hasFlow = false, hasTools = false;
  for (auto& entry : fs::recursive_directory_iterator(folder / "together")) {
    if (!entry.is_regular_file()) continue;
    std::string text = TextOf(entry.path());
    hasFlow |= text.find("\"flow/") != std::string::npos;
    hasTools |= text.find("\"devtools/") != std::string::npos;
  }
  fs::remove_all(folder);
  EXPECT_TRUE(hasFlow);
  EXPECT_FALSE(hasTools);
}

// Whatever the staff's panels ask the server for is refused to everybody else.
TEST(PlayersBuildTest, TheStaffsRequestsAreRefusedToPlayers) {
  const std::set<std::string> playersToo{"GetTitleData", "GetUserData", "LoginWithCustomID"};
  const std::regex asked("\\b([A-Z]\\w+)\\{");
  std::set<std::string> wanted;
  for (auto& entry : fs::recursive_directory_iterator("src/devtools/staff")) {
    std::string text = TextOf(entry.path());
    for (std::sregex_iterator it(text.begin(), text.end(), asked), end; it != end; ++it) wanted.insert((*it)[1]);
  }
  BackendServer server(":memory:");
  int refused = 0;
  for (auto& [name, operation] : BackendServer::Operations()) {
    if (!operation.needsStaff && (!wanted.contains(name) || playersToo.contains(name))) continue;
    EXPECT_EQ(server.Serve("a player", name, "{}").error.message, "Only the staff may do that") << name;
    ++refused;
  }
  EXPECT_GT(refused, 10);
}
}  // namespace
