#include "data/player/UserInfo.h"
#include "data/serialization/QevSerializator.h"
#include "engine/files/database.h"
#include "online/PackedSave.h"
#include "online/PlayFabCore.h"
#include "online/QevOnlineManager.h"
#include "rules/clans/Clan.h"
#include "rules/clans/server/ClanRequests.h"
#include "support/mishaps.h"
#include "support/on_devices.h"

// Whoever signs in or out, or comes from another device, does it over a bad line: on each of these roads one answer of
// the server gets lost, or comes late, and then another one. However it goes on, every city stays its player's, and
// nobody gets stuck.
namespace {
namespace fs = std::filesystem;
constexpr int FIRST = 777, NEWER = 888, SECOND = 333, EARNED = 55;  // wood of two players, and stone of either

class LostAnswers;
// Where a road begins: on the first player's device, on another's, or there while the first one's city is on it.
enum Place { AtHome, Elsewhere, InCityOfAccount };
struct AccountRoad {
  const char* name;
  Place from;
  void (LostAnswers::*begin)();
  bool wantsOnline;         // his answer when he is asked which city is to go on
  int wood;                 // of the city where he wants to be
  int otherwise = 0;        // of the one where he stays when he was told that it did not work
  int woodOfFirst = NEWER;  // on the server in the end
};

class LostAnswers : public OnDevices, public testing::WithParamInterface<AccountRoad> {
 public:
  static std::vector<AccountRoad> Roads();

 protected:
  // Two players with a city, and with what others know of them.
  void BeSomebody(int wood, const std::string& name, int fame) {
    PlayAndUpload(wood);
    CurrentGame::User()->SetUserName(name);
    CurrentGame::User()->fame = fame;
    Clan::CreateClan({.teamName = "Clan of " + name}, {});
    Pass(1);
    ASSERT_TRUE(Upload());
    Pass(1);
  }
  std::string FolderOf(Place place) const { return world + "-" + std::to_string(place); }
  void Keep(Place place) {
    ASSERT_TRUE(PassUntil([] { return !SaveGameManager::Instance->IsSaving(); }));
    game.reset();
    fs::copy(folder, FolderOf(place), fs::copy_options::recursive);
  }
  void MakeWorld() {
    BeSomebody(FIRST, "Prima", 111);
    first = CurrentGame::UserId();
    EXPECT_EQ(LogIn(), true);
    GoToAnotherDevice();
    fs::copy(world, FolderOf(AtHome), fs::copy_options::recursive);
    BeSomebody(SECOND, "Secunda", 222);
    second = CurrentGame::UserId();
    TakeCityOfAccount();
    CurrentGame::gameData->resources["WOOD"] = NEWER;
    ASSERT_TRUE(Upload());
    Keep(InCityOfAccount);
    ASSERT_TRUE(ComesToCity());
    SignOut();
    ASSERT_TRUE(PassUntil([&] { return CurrentGame::UserId() == second && IsInCity(); }));
    Keep(Elsewhere);
  }

  void SignIn() { LogIn(); }
  void SignInAnew() { LogIn(SignInKind::Games); }
  void SignInAsSecond() {
    Database(folder + "/backend.db")
        .Run("INSERT INTO identities VALUES ('account', ?, ?)", {std::string("Games-player"), second});
    LogIn(SignInKind::Games);
  }
  void SignOut() { GameFSM::Instance->account.LogoutOfAccount(SignInKind::Identity, {}); }
  // The city came to this device with its data: it stays, from now on as another one.
  void SignOutOfOnlyCity() {
    Database(folder + "/backend.db").Run("DELETE FROM identities WHERE kind = 'custom' AND player = ?", {second});
    SignOut();
  }
  void Unlink() { GameFSM::Instance->account.UnlinkAccount({}); }
  void DieWhenAsked() {
    game->Outside().Expect({});
    LogIn();
    PassUntil(SaveConflicts::IsAsking);
    Start();
    game->Outside().Expect(mishaps);
  }
  // He has gone on with his city on the other device, which has sent it.
  void BePlayedElsewhere() {
    Database server(folder + "/backend.db");
    server.Run("ATTACH ? AS other", {FolderOf(InCityOfAccount) + "/backend.db"});
    server.Run("INSERT OR REPLACE INTO userData SELECT * FROM other.userData WHERE player = ?", {first});
    server.Run("UPDATE accounts SET session = session + 1 WHERE player = ?", {first});
    auto user = ProfileOf(first);
    user->lastTimeWriteOnlineUtc = user->lastTimeWriteLocalUtc = CurrentGame::ServerTime().AddSeconds(5);
    server.Run("UPDATE userData SET value = ? WHERE player = ? AND key = 'UserInfo'",
               {QevSerializator<UserInfo>::Serialize(*user), first});
  }
  void ComeBack() {
    game->Pause(true);
    BePlayedElsewhere();
    DeviceClock::Advance(TimeSpan::Minutes(20));
    game->Pause(false);
  }
  void BeginHere() {
    game.reset();
    BePlayedElsewhere();
    Start();
    game->Outside().Expect(mishaps);
  }

  // Clan mates have orbs for both, and both hear of it soon.
  void GiveOrbs() {
    Database server(folder + "/backend.db");
    given = CurrentGame::ServerTime();
    for (auto& [player, orbs] : {std::pair(first, OrbColor::GREEN), std::pair(second, OrbColor::BLUE)})
      server.Run("INSERT INTO clanOrbGifts (request, receiver, giver, color, amount, time) VALUES ('', ?, '', ?, 5, ?)",
                 {player, int64_t(orbs), given.ticks});
  }
  static void HearOfClanOften() {
    if (PlayFabCore* core = PlayFabCore::Instance) core->LocalSaveGameElapsedTime = 0.5;
  }

  // Killed, he has what lies on the disk in that moment, and begins again.
  void DieInTime() {
    constexpr int A_MOMENT = 60;  // frames; what is repeated by itself has not been yet
    if (!isToDie || game->Outside().Counted().size() < mishaps[0].answer || ++sinceMishap < A_MOMENT) return;
    isToDie = hasEarned = false;
    earner.clear();
    std::string dead = std::exchange(folder, folder + "-again");
    fs::copy(dead, folder, fs::copy_options::recursive);
    Start();
    fs::remove_all(dead);
  }
  // He takes his time to answer, and works for his city as soon as he can.
  bool ComesToRest(const AccountRoad& road) {
    constexpr int THOUGHT = 60, LONGEST = 60 * 200;  // frames
    int calmAfter = 90;
    for (const Mishap& mishap : mishaps) calmAfter += int(mishap.seconds * 60);  // it is still to come
    int asked = 0, free = 0, calm = 0;
    for (int frame = 0; frame < LONGEST && calm < calmAfter; ++frame) {
      game->Frame();
      DieInTime();
      HearOfClanOften();
      asked = SaveConflicts::IsAsking() ? asked + 1 : 0;
      if (asked > THOUGHT) {
        earner.clear();  // what he loses now he has been asked about
        auto sure = ScreenReader::Find("Yes");
        const char* button = sure && !sure->covered ? "Yes" : road.wantsOnline ? "yesButton" : "noButton";
        if (auto seen = ScreenReader::Find(button); seen && !seen->covered) Press(button);
      }
      bool isAtRest = GameFSM::Instance && GameFSM::Instance->IsAtRest();
      auto door = ScreenReader::Find("missions");
      free = isAtRest && door && !door->covered ? free + 1 : 0;
      if (free > THOUGHT && !hasEarned) {  // he has to close the options first
        hasEarned = true;
        earner = CurrentGame::UserId();
        CurrentGame::gameData->resources["STONE"] = EARNED;
      }
      bool isHome = isAtRest && QevOnlineManager::IsOnline();
      calm = isHome ? calm + 1 : 0;
      if (!isHome) onTheWay = game->Outside().Counted();
    }
    return calm >= calmAfter && !isToDie;
  }

  std::shared_ptr<UserInfo> ProfileOf(const std::string& player) {
    std::shared_ptr<UserInfo> user;
    Database(folder + "/backend.db")
        .Each("SELECT value FROM userData WHERE player = ? AND key = 'UserInfo'", {player},
              [&](const Database::Row& row) { user = QevSerializator<UserInfo>::Deserialize(row.Text(0)); });
    return user ? user : std::make_shared<UserInfo>();
  }
  // What the server has of a player, in one line.
  std::string OnServer(const std::string& player) {
    std::string all;
    Database server(folder + "/backend.db");
    auto add = [&](const Database::Row& row) { all += row.Text(0) + " "; };
    server.Each("SELECT name FROM accounts WHERE player = ?", {player}, add);
    server.Each("SELECT value FROM statistics WHERE player = ? AND name = 'Fame'", {player}, add);
    server.Each("SELECT c.name FROM clans AS c JOIN clanMembers AS m ON m.clan = c.id WHERE player = ?", {player}, add);
    auto user = ProfileOf(player);
    all += user->GetUserName() + " " + std::to_string(user->fame);
    server.Each("SELECT value FROM userData WHERE player = ? AND key = 'NGD'", {player}, [&](const Database::Row& row) {
      auto city = QevSerializator<GameData>::Deserialize(PackedSave::Unpack(row.Text(0)));
      if (!city) return;
      int wait = city->clanOrbsTakenUntil < given ? 5 : 0;  // his mates' orbs are there, or still wait for him
      int green = city->resources["CLAN_GREEN_ORB"], blue = city->resources["CLAN_BLUE_ORB"];
      (player == first ? green : blue) += wait;
      all += Log::Fill(" {0} wood {1} stone {2} green {3} blue {4}",
                       {city->clanName, std::to_string(city->resources["WOOD"]),
                        std::to_string(player == earner ? city->resources["STONE"] : 0), std::to_string(green),
                        std::to_string(blue)});
    });
    return all;
  }
  std::string Expected(const std::string& player, int wood) {
    bool isFirst = player == first;
    return Log::Fill("{0} {1} Clan of {0} {0} {1} Clan of {0} wood {2} stone {3} green {4} blue {5}",
                     {isFirst ? "Prima" : "Secunda", isFirst ? "111" : "222", std::to_string(wood),
                      std::to_string(player == earner ? EARNED : 0), isFirst ? "5" : "0", isFirst ? "0" : "5"});
  }

  void Walk(const AccountRoad& road, std::vector<Mishap> expected, bool isDeadly = false) {
    game.reset();
    folder = world + "-run-" + std::to_string(++runs);
    fs::copy(FolderOf(road.from), folder, fs::copy_options::recursive);
    Start();
    ASSERT_TRUE(PassUntil([] { return HearOfClanOften(), IsInCity(); })) << ScreenReader::Describe();
    Pass(1);
    GiveOrbs();
    hasEarned = false;
    earner.clear();
    isToDie = isDeadly;
    sinceMishap = 0;
    game->Outside().Expect(mishaps = std::move(expected));
    (this->*road.begin)();
    onTheWay = game->Outside().Counted();
    EXPECT_TRUE(ComesToRest(road)) << ScreenReader::Describe();
    PassUntil([] { return !SaveGameManager::Instance->IsSaving(); });
    EXPECT_TRUE(Upload() || Upload());  // the server may have let him in unheard, and refuse the first
    EXPECT_TRUE(Wood() == road.wood || Wood() == road.otherwise) << Wood();
    EXPECT_EQ(OnServer(first), Expected(first, road.woodOfFirst));
    if (road.from != AtHome) EXPECT_EQ(OnServer(second), Expected(second, SECOND));
    game.reset();
    fs::remove_all(folder);
  }
  void WalkAll(bool (*matters)(const std::string& operation), std::span<const KindOfMishap> kinds) {
    const AccountRoad& road = GetParam();
    MakeWorld();
    Walk(road, {});
    const std::vector<std::string> answers = onTheWay;
    for (size_t i = 1; i <= answers.size(); ++i) {
      if (!matters(answers[i - 1])) continue;
      std::vector<std::string> asked = answers;
      for (const KindOfMishap& kind : kinds) {
        SCOPED_TRACE(Log::Fill("{0} {1} {2}", {std::to_string(i), answers[i - 1], kind.name}));
        auto all = kind.of(i, asked);
        if (!all.empty()) Walk(road, all);
        if (&kind == &kinds.front()) asked = onTheWay;
      }
    }
  }

  std::string first, second;
  const std::string world = folder;
  DateTime given;  // the orbs
  bool hasEarned = false;
  std::string earner;  // unless he was asked since
  std::vector<Mishap> mishaps;
  std::vector<std::string> onTheWay;
  bool isToDie = false;  // soon after the first mishap
  int sinceMishap = 0;   // frames
  int runs = 0;
};

std::vector<AccountRoad> LostAnswers::Roads() {
  return {
      {"signs in and goes", Elsewhere, &LostAnswers::SignIn, true, NEWER, SECOND},
      {"signs in and stays", Elsewhere, &LostAnswers::SignIn, false, SECOND},
      {"signs in with an account without a city", Elsewhere, &LostAnswers::SignInAnew, false, SECOND},
      {"signs in with a second account and goes", InCityOfAccount, &LostAnswers::SignInAsSecond, true, SECOND, NEWER},
      {"signs in with a second account and stays", InCityOfAccount, &LostAnswers::SignInAsSecond, false, NEWER},
      {"signs out", InCityOfAccount, &LostAnswers::SignOut, false, SECOND, NEWER},
      {"signs out where it has no city of its own", InCityOfAccount, &LostAnswers::SignOutOfOnlyCity, false, NEWER},
      {"unlinks the account", InCityOfAccount, &LostAnswers::Unlink, true, SECOND, NEWER},
      {"is killed when asked and goes", Elsewhere, &LostAnswers::DieWhenAsked, true, NEWER, SECOND},
      {"is killed when asked and stays", Elsewhere, &LostAnswers::DieWhenAsked, false, SECOND},
      {"comes back from another device and goes on there", AtHome, &LostAnswers::ComeBack, true, NEWER},
      {"comes back from another device and stays", AtHome, &LostAnswers::ComeBack, false, FIRST, 0, FIRST},
      {"begins after another device and goes on there", AtHome, &LostAnswers::BeginHere, true, NEWER},
      {"begins after another device and stays", AtHome, &LostAnswers::BeginHere, false, FIRST, 0, FIRST},
  };
}

TEST_P(LostAnswers, LeaveEachCityToItsPlayer) {
  constexpr size_t SIMPLE = 2;
  WalkAll([](const std::string& operation) { return operation.starts_with("Login") || operation == "GetUserData"; },
          std::span(KindOfMishap::ALL).first(SIMPLE));
}

// Some minutes for each road; worth them when something about signing in has changed:
//   build/work/carvalon_tests --gtest_also_run_disabled_tests --gtest_filter='*LostAnswers.DISABLED*'
TEST_P(LostAnswers, DISABLED_OfEveryKindLeaveEachCityToItsPlayer) {
  WalkAll([](const std::string&) { return true; }, KindOfMishap::ALL);
}
TEST_P(LostAnswers, DISABLED_LeaveEachCityToItsPlayerThoughHeIsKilledThen) {
  MakeWorld();
  Walk(GetParam(), {});
  for (size_t answer = 1, all = onTheWay.size(); answer <= all; ++answer) {
    SCOPED_TRACE(answer);
    Walk(GetParam(), {{answer}}, true);
  }
}

INSTANTIATE_TEST_SUITE_P(Whoever, LostAnswers, testing::ValuesIn(LostAnswers::Roads()), [](auto& road) {
  std::string name = road.param.name;
  std::ranges::replace(name, ' ', '_');
  return name;
});
}  // namespace
