#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <regex>

namespace {
namespace fs = std::filesystem;

// The rooms of src/ from the lowest floor up. Code may know its own floor and those below; what it must call above is
// an event or an interface that the higher room plugs into.
const std::vector<std::vector<std::string>> FLOORS = {
    {"engine"},
    {"services"},
    {"data"},
    {"core"},
    {"online"},
    {"rules/items"},
    {"rules/fight"},
    {"rules/gladiators"},
    {"rules/rewards"},
    {"rules/looks"},
    {"rules/shop"},
    {"rules/matches"},
    {"rules/city"},
    {"rules/rivals"},
    {"rules/map"},
    {"rules/messages"},
    {"rules/league"},
    {"rules/clans"},
    {"rules/clan_wars"},
    {"rules/events"},
    {"rules/season"},
    {"rules/achievements"},
    {"rules/analytics"},
    {"windows/common"},
    {"windows/items", "windows/fight", "windows/gladiators", "windows/rewards", "windows/looks", "windows/shop",
     "windows/matches", "windows/city", "windows/rivals", "windows/map", "windows/messages", "windows/league",
     "windows/clans", "windows/clan_wars", "windows/events", "windows/season", "windows/achievements"},
    {"flow"},
    {"tutorials", "devtools"},
    {"app"},
};

// "rules/fight" for rules/fight/skills/HeldItem.h, "core" for core/tasks/TaskManager.h.
std::string RoomOf(const std::string& path) {
  size_t end = path.find('/');
  if (path.starts_with("rules/") || path.starts_with("windows/")) end = path.find('/', end + 1);
  return path.substr(0, end);
}

int FloorOf(const std::string& room) {
  for (size_t i = 0; i < FLOORS.size(); ++i)
    if (std::find(FLOORS[i].begin(), FLOORS[i].end(), room) != FLOORS[i].end()) return int(i);
  return -1;
}

TEST(ArchitectureTest, DependenciesPointDown) {
  fs::path source = "src";
  const std::regex include("^\\s*#\\s*include\\s*\"([^\"]+/[^\"]*)\"");
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(source)) {
    if (entry.path().extension() != ".h" && entry.path().extension() != ".cpp") continue;
    std::string file = fs::relative(entry.path(), source);
    ASSERT_GE(FloorOf(RoomOf(file)), 0) << "src/" << RoomOf(file) << " has no floor yet: add it to this test";
    std::ifstream text(entry.path());
    std::string line;
    for (std::smatch found; std::getline(text, line);)
      if (std::regex_search(line, found, include))
        EXPECT_LE(FloorOf(RoomOf(found[1])), FloorOf(RoomOf(file))) << file << " looks up: " << line;
  }
}

// Only the engine knows the libraries, so that one of them can be replaced, and so that headers stay light.
TEST(ArchitectureTest, LibrariesAreIncludedByTheEnginesSourcesOnly) {
  const std::regex library(
      "^\\s*#\\s*include\\s*<(SDL|GL/|epoxy|AL/|rapidjson|pugixml|sqlite3|curl|openssl|lz4|zlib|ft2build|hb|fribidi)");
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator("src")) {
    std::string path = entry.path();
    if (path.starts_with("src/engine/") && entry.path().extension() == ".cpp") continue;
    if (path == "src/engine/render/gl.h") continue;  // for the drawing sources
    if (!entry.is_regular_file()) continue;
    std::ifstream text(entry.path());
    for (std::string line; std::getline(text, line);)
      EXPECT_FALSE(std::regex_search(line, library)) << path << ": " << line;
  }
}

// One way to save and one way to sell: what these are made of is for those who keep the game, lead from scene to scene
// or count what the player has.
TEST(ArchitectureTest, WhoeverSavesOrSellsDoesSoInOneWay) {
  struct Way {
    std::vector<std::string> others;
    std::vector<std::string> rooms;
    const char* instead;
  };
  const std::vector<Way> ways = {
      {{"SaveGame", "SaveGameSoftWithUpload", "SaveGameAndUpload", "ForceLocalSave", "WhenWritten", "WhenUploaded"},
       {"data/storage/", "data/migrations/", "flow/", "devtools/staff/"},
       "ask for it with SaveSoon, SaveAndUploadSoon, WhenSaved or WhenUploaded (data/storage/SaveSoon.h)"},
      {{"TrySubstract"},
       {"data/resources/", "core/trade/"},
       "let the rules make an Offer, and take it (core/trade/Offer.h)"},
  };
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator("src")) {
    if (!entry.is_regular_file()) continue;
    std::string file = fs::relative(entry.path(), "src");
    std::ifstream text(entry.path());
    std::string code{std::istreambuf_iterator<char>(text), {}};
    for (const Way& way : ways) {
      auto isIn = [&](const std::string& room) { return file.starts_with(room); };
      if (std::any_of(way.rooms.begin(), way.rooms.end(), isIn)) continue;
      for (const std::string& name : way.others)
        for (const char* called : {"->", "."})
          EXPECT_EQ(code.find(called + name + "("), code.npos) << file << " calls " << name << ": " << way.instead;
    }
  }
}
}  // namespace
