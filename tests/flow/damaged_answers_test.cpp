/*
 * Wraps the handlers of the test server so that their answers can be spoiled, then leads the
 * player through visits, searches and the doors of his city for each kind of damage. The shared
 * pointer damage chooses the kind, and null lets answers pass as they are. It is null whenever a
 * round enters the city and set only afterwards. What the player owns is counted before and
 * compared after each round.
 */
#include <atomic>

#include "data/player/GameData.h"
#include "data/serialization/QevSerializator.h"
#include "devtools/Cheats.h"
#include "rules/league/LeagueEvent.h"
#include "rules/league/OpponentSearch.h"
#include "services/backend/BackendServer.h"
#include "support/running_game.h"
#include "windows/common/QevWindow.h"
#include "windows/common/visits/VisitCityManager.h"

namespace {
using Damage = std::string (*)(std::string);

// Every answer of the server, whatever was asked, comes damaged where one is chosen; only the time is right, since
// without it the game takes itself to be offline.
std::atomic<Damage> damage{nullptr};
// Lets a round prove that spoiled answers really reached the game.
std::atomic<int> damaged{0};  // answers

// Call it once: each call would put another layer around the handlers, and an answer would be
// spoiled and counted twice.
void LayHandOnServer() {
  for (auto& [name, operation] : BackendServer::Operations())
    if (name != "GetServerTime")
      operation.handler = [sound = operation.handler](BackendCall& call, const std::string& values) {
        // The sound handler runs first, so the server does its work as usual and only the reply is
        // spoiled.
        std::string answer = sound(call, values);
        // Read once, so that the check and the call below see the same choice.
        Damage chosen = damage;
        if (!chosen) return answer;
        ++damaged;
        return chosen(std::move(answer));
      };
}

// All values of one kind. A pattern would call itself as often as an answer has letters.
std::string Replace(const std::string& text, bool texts, const char* by) {
  std::string changed;
  for (size_t at = 0; at < text.size();) {
    // A value is known by the colon right before it; items of a list are left alone. With texts
    // false, {"a":5,"b":"x"} changes only the 5, since no number begins at the quote after b.
    bool isValue = at > 0 && text[at - 1] == ':';
    size_t end = at;
    // The value includes both quotes. Without a closing one, find gives npos, which is cut to the
    // last index, and one more makes the end of the text.
    if (isValue && texts && text[at] == '"')
      end = std::min(text.find('"', at + 1), text.size() - 1) + 1;
    else if (isValue && !texts)
      end = std::min(text.find_first_not_of("-.0123456789", at), text.size());
    changed += end > at ? std::string(by) : std::string(1, text[at]);
    // Where nothing was replaced, end equals at, and the one letter just copied is stepped over.
    at = std::max(end, at + 1);
  }
  return changed;
}

const std::pair<const char*, Damage> DAMAGES[] = {
    {"nothing at all", [](std::string) { return std::string(); }},
    {"no fields", [](std::string) { return std::string("{}"); }},
    {"half of it", [](std::string text) { return text.substr(0, text.size() / 2); }},
    {"numbers below all", [](std::string text) { return Replace(text, false, "-2000000000"); }},
    {"numbers above all", [](std::string text) { return Replace(text, false, "2000000000"); }},
    {"no texts", [](std::string text) { return Replace(text, true, "\"\""); }},
    {"other texts", [](std::string text) { return Replace(text, true, "\"\\u0000{0}%s<color=\""); }},
    {"other types", [](std::string text) { return Replace(text, true, "[7]"); }},
};

class DamagedAnswersTest : public RunningGame {
 protected:
  bool HasCity() {
    if (!ComesToCity()) return false;
    Cheats::Do("City", {"12"});
    // Waits until the city is left before waiting for it again, or the old one would pass for the
    // new.
    if (!PassUntil([] { return !IsInCity(); }) || !ReachesCity()) return false;
    Cheats::Do("Clan", {"Friends"});
    Pass(2);
    return true;
  }
  static auto Belongings() {
    const GameData& game = *CurrentGame::gameData;
    return std::tuple(game.fighters.size(), game.buildings.size(), game.armory.standardInventory.size());
  }
  // Whatever lies over it is closed first.
  bool CanPress(const char* door) {
    // A covered door is tried again after the windows are closed. One that isn't on the screen
    // counts as well, so the caller has to look for it in the menu.
    return PassUntil([&] {
      if (!IsInCity()) return false;
      auto seen = ScreenReader::Find(door);
      if (seen && !seen->covered) return true;
      QevWindow::CloseAll();
      return !seen;
    });
  }
};

TEST_F(DamagedAnswersTest, WhateverTheServerAnswersThePlayerGoesOnWithHisOwnCity) {
  LayHandOnServer();
  ASSERT_TRUE(HasCity());
  auto own = Belongings();
  for (auto& [what, kind] : DAMAGES) {
    SCOPED_TRACE(what);
    // The way back to the city needs sound answers, the login among them.
    damage = nullptr;
    ASSERT_TRUE(ComesToCity());
    damage = kind;
    damaged = 0;
    VisitCityManager::VisitCity("somebody", "Test");
    Pass(2);
    // Set whether an opponent comes or not: a spoiled search may find nobody, but it has to end.
    bool isSearched = false;
    OpponentSearch::Instance().Find(LeagueEvent::Get(), {.firstCandidate = true},
                                    [&](const auto&) { isSearched = true; });
    EXPECT_TRUE(PassUntil([&] { return isSearched; }));
    for (const char* door : {"rankings", "clan", "messages", "season", "liveEvent", "offers", "clanChat", "arena"}) {
      ASSERT_TRUE(CanPress(door)) << door << "\n" << ScreenReader::Describe();
      if (!ScreenReader::Find(door)) Press("xBtn"), Pass(0.5);  // it may be in the menu, or behind it
      if (!ScreenReader::Find(door)) continue;
      Press(door);
      Pass(1.5);
    }
    EXPECT_EQ(Belongings(), own);
    EXPECT_GT(damaged, 5) << "he has asked for much";
    ASSERT_TRUE(ComesToCity()) << ScreenReader::Describe();
    EXPECT_EQ(Belongings(), own);
  }
  // The wrapped handlers stay in place, so this is what makes them answer soundly from here on.
  damage = nullptr;
}
}  // namespace
