// The league, the clan's chest and its talk, and the pictures that the device keeps.
#include "core/trade/OrbManager.h"
#include "data/player/UserLocalData.h"
#include "data/pvp_events/Leaderboards.h"
#include "devtools/Panel.h"
#include "devtools/RecordForm.h"
#include "devtools/ThePlayer.h"
#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "engine/ui/words.h"
#include "flow/GameFSM.h"
#include "online/QevOnlineManager.h"
#include "rules/clans/Clan.h"
#include "rules/clans/ClanChat.h"
#include "rules/clans/ClanChestChallengeController.h"
#include "rules/clans/ClanHelper.h"
#include "rules/league/MultiplayerManager.h"
#include "rules/league/server/LeagueRequests.h"
#include "rules/shop/QevAdsManager.h"
#include "services/Backend.h"
#include "services/Services.h"
#include "windows/common/thumbnails/Thumbnail.h"

namespace {
// Time passes until then, for the game and for its server.
void PassUntil(DateTime when) {
  // The whole seconds that are left are counted and one is added, so the clock comes to stand past
  // the moment and not just before it: 90.4 seconds left make 91. A moment that has come already
  // is refused, as time cannot go back.
  TimeSpan left = when - CurrentGame::ServerTime();
  if (left.ticks <= 0) throw Cheats::Fault{"that is over already"};
  Cheats::Must("Seconds later", {std::to_string(int64_t(left.TotalSeconds()) + 1)});
}

// Turns what stands in a field into a number, or throws a fault that quotes the text, so that the
// caller need not check the result.
int ParseInt(const std::string& text) {
  int number;
  if (!ReadNumber(text, number)) throw Cheats::Fault{Log::Fill("Failed to parse int from {0}", {text})};
  return number;
}

// ---- The league

class ShardDebugTool {
 public:
  // The season and the buttons look for the league when they are used, but the loop over the
  // leaderboard needs it at once. Without a league the whole page therefore fails with that fault,
  // and Panel::RowsOrWhyNot shows the reason in place of the rows.
  static std::vector<Panel::Row> DrawContent() {
    std::vector<Panel::Row> rows{
        Panel::Shows("Season", Season, "m_season"),
        {"Shard", {}, {{"Find Shard", FindShard}, {"Get Shard", GetShard}, {"End Shard Now", GetSeasonResult}}},
        Points("Points", "m_scoreStr", "Post", PostToShard),
        Points("Elo", "m_eloStr", "Set Elo", SetElo)};
    for (const ShardRowData& row : TheLeague().Leaderboard()) rows.push_back({row.ToString()});
    return rows;
  }

 private:
  // Asked for anew at each use and not kept, since the league can end while the page is open. The
  // fault is meant for callers that a button or a page has started; answers from the server go
  // through RefreshLeague instead.
  static MultiplayerManager& TheLeague() {
    if (!MultiplayerManager::Instance) throw Cheats::Fault{"there is no league"};
    return *MultiplayerManager::Instance;
  }
  // Panel::Asks leaves the row without a control name, so it is set here for the scripts that look
  // for the field. The "0" is a hint and not a value: the deed gets what has been written.
  static Panel::Row Points(const char* label, const char* name, const char* button, void (*deed)(const std::string&)) {
    Panel::Row row = Panel::Asks(label, "0", button, deed);
    row.name = name;
    return row;
  }
  // Given to the row as a function, so the points, the Elo and the end are read again whenever the
  // value is shown.
  static std::string Season() {
    return Log::Fill("{0} points, Elo {1}, until {2}",
                     {std::to_string(TheLeague().Score()), std::to_string(TheLeague().Elo()),
                      TheLeague().SeasonEndDate().Format("yyyy-MM-dd HH:mm")});
  }
  // Answers may come when the league has ended, and nobody would catch a fault there.
  static void RefreshLeague() {
    if (MultiplayerManager* league = MultiplayerManager::Instance) league->RefreshServerData();
  }
  static void FindShard() {
    // The table itself is not used here, just whether it came. The league is refreshed after a
    // success, while a failure leaves it as it was.
    QevOnlineManager::Instance->GetShard([](bool works, const Leaderboard&) {
      Panel::Tell(works ? "Find Shard: Success!" : "There is no connection");
      if (works) RefreshLeague();
    });
  }
  // Its rows are in the log, too.
  static void GetShard() {
    QevOnlineManager::Instance->GetShard([](bool works, const Leaderboard& table) {
      if (!works) return Panel::Tell("There is no connection");
      std::string lines;
      // The line break goes before each row but the first, so the text neither begins nor ends
      // with an empty line. An empty table gives an empty text and "0 players".
      for (const ShardRowData& row : table.rows) lines += (lines.empty() ? "" : "\n") + row.ToString();
      Log::Info("{0}", lines);
      Panel::Tell(std::to_string(table.rows.size()) + " players");
      RefreshLeague();
    });
  }
  // A match that takes the shortest time there is: the server counts no other points.
  static void PostToShard(const std::string& points) {
    // The points are read while the callback is being made, before the request goes out. Text that
    // is no number thus throws to the button that was pressed, and no match is begun for it.
    Services::Get().backend.Ask(BeginMatch{}, [score = ParseInt(points)](const auto& begun) {
      if (!begun.IsSuccess()) return Panel::Tell(begun.error.message);
      // The time has to pass between the two requests, as the match is reported with its shortest
      // length behind it. The clock is read here and again in PassUntil, so slightly less than
      // SHORTEST can be left there; the second that PassUntil adds makes up for it.
      PassUntil(CurrentGame::ServerTime() + TimeSpan::Seconds(BeginMatch::SHORTEST));
      Services::Get().backend.Ask(ReportMatch{"", "", score}, [](const auto& result) {
        Panel::Tell(result.IsSuccess() ? "Post: Success!" : result.error.message);
        RefreshLeague();
      });
    });
  }
  static void GetSeasonResult() {
    // Time goes first, so that the refresh asks for a season that is over. If its end has passed
    // already, PassUntil throws and neither the refresh nor the message follows.
    PassUntil(TheLeague().SeasonEndDate());
    TheLeague().RefreshServerData();
    Panel::Tell("Shard Ended! Reload City");
  }
  static void SetElo(const std::string& elo) {
    // The message reads the Elo back from the league and does not repeat the written text, so it
    // shows what the league holds after the change.
    TheLeague().SetElo(ParseInt(elo));
    Panel::Tell("Set Elo: Success! It is " + std::to_string(TheLeague().Elo()));
  }
};
// Constructing the entry is what puts the page into the menu, while the program's static objects
// are being made. Nothing else needs the variable.
const Panel::Entry shard{"League shard", ShardDebugTool::DrawContent};

// ---- The clan's chest

class ClanChestDebug {
 public:
  static std::vector<Panel::Row> DrawContent() {
    // One tool lasts as long as the program. The rows are made anew after each deed and keep
    // pointers to its texts, so an object made per drawing would lose what was written and leave
    // those pointers hanging.
    static ClanChestDebug tool;
    std::vector<Panel::Row> rows = State();
    // Without a clan the page ends after the state, whose button then offers to found one.
    if (!Clan::HasClan()) return rows;
    rows.push_back(Text("Tier 1: ", "m_score1", &tool.m_score1));
    rows.push_back(Text("Tier 2: ", "m_score2", &tool.m_score2));
    rows.push_back(Text("Tier 3: ", "m_score3", &tool.m_score3));
    rows.push_back(Text("End date: ", "m_endDate", &tool.m_endDate));
    rows.back().hint = "yyyy-MM-dd HH:mm";
    rows.push_back({"Another chest for the clan", {}, {{"Create clan chest", [] { tool.CreateClanChest(); }}}});
    rows.push_back(Text("Score", "m_scoreToPost", &tool.m_scoreToPost));
    // Belongs to the row pushed just before, so nothing may be pushed between the two lines. The
    // button posts the text that the field has stored in the tool.
    rows.back().buttons = {{"Post score", [] { tool.PostScore(); }}};
    rows.push_back({"The one that runs", {}, {{"End now", EndNow}, {"Finish clan chest", Finish}}});
    return rows;
  }

 private:
  // The goals start in rising order, as the cheat that makes the chest takes each one as the lower
  // bound of the next. An empty end date leaves the choice of the end to that cheat.
  std::string m_score1 = "10", m_score2 = "20", m_score3 = "30", m_endDate, m_scoreToPost = "5";

  static ClanChestChallengeController& Chest() {
    if (!ClanChestChallengeController::Instance) throw Cheats::Fault{"there are no chests"};
    return *ClanChestChallengeController::Instance;
  }
  // Of a goal only the digits are taken.
  static Panel::Row Text(const std::string& label, const char* name, std::string* text) {
    // The label decides how the text is treated, so it must match the one in DrawContent letter
    // for letter. Otherwise the date would be stripped like a goal, and "2030-12-31 20:00" would
    // become "203012312000".
    bool isNumber = label != "End date: ";
    return {.label = label,
            .value = [text] { return *text; },
            .write =
                [text, isNumber](std::string written) {
                  // "1,500" is stored as "1500", and a minus sign goes as well. The cast is needed
                  // because std::isdigit is undefined for negative values, which a plain char can
                  // have in letters beyond ASCII.
                  if (isNumber) std::erase_if(written, [](char c) { return !std::isdigit(uint8_t(c)); });
                  *text = written;
                },
            .name = name};
  }
  static std::vector<Panel::Row> State() {
    // Null when no chest runs. The first row then shows the state alone, with the button that
    // helps to get further where there is one.
    const ClanChestChallenge* challenge = Chest().GetChallenge();
    Panel::Row state{EnumName(Chest().GetState())};
    if (!Clan::HasClan())
      state.buttons = {{"Found a clan", [] { Cheats::Must("Clan"); }}};
    else if (Chest().GetState() == ClanChestChallengeState::ClanWithInsufficientMembers)
      state.buttons = {{"Let a test user join", [] { Cheats::Must("Clan mates"); }}};
    if (!challenge) return {state};
    auto goals = ClanChestChallengeController::GetGoals(*challenge);
    // The text is put together now and the row keeps a copy, so it does not hold the pointer to a
    // challenge that another deed may replace. The numbers are thus those of the last drawing.
    // Three goals are read, one for each tier.
    state.value = [about = Log::Fill("{0} points of {1}, {2} and {3}, until {4}",
                                     {std::to_string(challenge->GetChallengeScore()), std::to_string(goals[0]),
                                      std::to_string(goals[1]), std::to_string(goals[2]),
                                      challenge->m_endDate.Format("yyyy-MM-dd HH:mm")})] { return about; };
    std::vector<Panel::Row> rows{state};
    for (auto& entry : challenge->m_leaderBoard)
      rows.push_back({entry.m_playerName, [score = entry.m_score] { return std::to_string(score) + " points"; }});
    return rows;
  }
  void CreateClanChest() const {
    std::vector<std::string> words{m_score1, m_score2, m_score3};
    // An empty date is left out and not sent as an empty word, because the cheat takes any fourth
    // word for a date. With three words it sets the end seven days ahead.
    if (!m_endDate.empty()) words.push_back(m_endDate);
    Cheats::Must("Create clan chest", words);
  }
  void PostScore() const { Cheats::Must("Clan chest points", {m_scoreToPost}); }
  static void EndNow() {
    // The end date is needed before any time passes. The controller is initialized last, so that
    // it starts from a clock that stands past that end.
    const ClanChestChallenge* challenge = Chest().GetChallenge();
    if (!challenge) throw Cheats::Fault{"none runs"};
    PassUntil(challenge->m_endDate);
    Chest().Initialize();
  }
  static void Finish() {
    if (!Chest().FinishClanChest()) throw Cheats::Fault{"it brings nothing, or goes on"};
    Panel::Tell("Its reward waits with the others");
  }
};
const Panel::Entry clanChest{"Clan chest", ClanChestDebug::DrawContent};

// ---- The clan's talk

class UIChatDebugPanel {
 public:
  static std::vector<Panel::Row> Rows() {
    // Kept between drawings, since the rows are made anew after each deed and the chosen amount
    // would otherwise fall back to 5.
    static UIChatDebugPanel panel;
    if (!Clan::HasClan()) return {{"The player has no clan"}};
    auto colours = [] { return std::vector<std::string>{"GREEN", "ORANGE", "BLUE", "PINK"}; };
    return {Panel::Choice(
                "Colour", "orbColorDropdown", [] { return panel.orbColorDropdown; }, colours,
                [](const std::string& colour) { panel.orbColorDropdown = colour; }),
            Panel::Number(
                "How many", "orbAmountDropdown", [] { return panel.orbAmountDropdown; },
                [](int amount) { panel.orbAmountDropdown = std::clamp(amount, 1, 24); }),
            {"Orbs",
             {},
             {{"Request", [] { panel.OnRequestOrbs(); }, "OnRequestOrbs"},
              {"Delete own request", OnDeleteOrbRequest, "OnDeleteOrbRequest"}}}};
  }

 private:
  std::string orbColorDropdown = "GREEN";
  int orbAmountDropdown = 5;
  void OnRequestOrbs() const { Cheats::Must("Ask for orbs", {std::to_string(orbAmountDropdown)}); }
  static void OnDeleteOrbRequest() { Cheats::Must("Delete orb request"); }
};
const Panel::Entry clanChat{"Clan chat", UIChatDebugPanel::Rows};

// In the clan's talk.
CHEAT("Ask for orbs", "NUMBER") {
  if (!Clan::HasClan()) throw Cheats::Fault{"the player has no clan"};
  // The second argument carries two kinds of text. One that reads as a number, such as "3", is put
  // into the sentence about waiting; other text is looked up as the key of a message. The number
  // is tried first, as it would be no key.
  ClanHelper::RequestOrbs(words.Number("number", 1, 24), "", [](bool works, const std::string& why) {
    // Whoever has asked lately hears only for how many hours he has to wait.
    if (int hours = 0; ReadNumber(why, hours)) return Panel::Tell(Words::Key("CLAN_REQUEST_ORBS_ERROR", {why}).Get());
    Panel::Tell(works ? "The clan is asked" : Words::Key(why).Get());
  });
}

// ---- Pictures of gladiators, which the device keeps

struct MiscDebugTool {
  static ThumbnailsCache& Cache() { return ThumbnailManager::Instance().CacheSystem(); }
  // Each is taken anew when it is next seen.
  static void OutdateAllFighterThumbnails() {
    // Marks the picture of each gladiator as outdated in the save, then empties the cache. Both
    // are needed, as the marks and the slots are kept in different places.
    for (auto& fighter : ThePlayer::Game().fighters) CurrentGame::userSaveGame->OutdateFighterThumbnail(*fighter);
    Cache().CleanAllSlots();
  }
  static std::vector<Panel::Row> DrawContent() {
    Panel::Row cache{"Thumbnails Cache", [] { return std::string(Cache().CacheSystemEnabled() ? "on" : "off"); }};
    // This button is there in both states, while just one of "On" and "Off" is added below. Which
    // one depends on the cache at the time of drawing; as the rows are made anew after each deed,
    // a press brings the other.
    cache.buttons = {{"Clean TH Cache", OutdateAllFighterThumbnails}};
    if (Cache().CacheSystemEnabled())
      cache.buttons.push_back({"Off", [] { Cache().SetCacheSystemEnabled(false); }});
    else
      cache.buttons.push_back({"On", [] { Cache().SetCacheSystemEnabled(true); }});
    return {cache};
  }
};
const Panel::Entry thumbnails{"Thumbnails Cache", MiscDebugTool::DrawContent};

// ---- Accounts and films

// The account elsewhere that leads to this player's city, until it is taken from him.
std::string LinkedAccount() {
  auto kind = QevOnlineManager::LinkedAccount();
  return kind ? EnumName(*kind) : "none";
}
CHEAT("Unlink account", "") {
  // Checked before the request, so that a player without a linked account hears the reason at
  // once.
  if (!QevOnlineManager::LinkedAccount()) throw Cheats::Fault{"he is signed in with no account"};
  GameFSM::Instance->account.UnlinkAccount([](bool works) {
    if (works) Panel::CloseAll();  // the city that belongs to the device comes
  });
}

PANEL("Server") {
  // The button runs the cheat and does not call the account itself, so the menu and a written
  // command go through the same check.
  return {{"Linked account", LinkedAccount, {{"Unlink", [] { Cheats::Must("Unlink account"); }, "unlinkAccount"}}},
          {"Rewarded video",
           [] { return std::string(QevAdsManager::IsVideoAvailable() ? "ready" : "none"); },
           {{"Show", [] {
               // Asked again at the press, because the video that was ready when the value was
               // last shown may be gone by now.
               if (!QevAdsManager::IsVideoAvailable()) throw Cheats::Fault{"there is none now"};
               QevAdsManager::ShowVideo("Test");
             }}}}};
}
}  // namespace
