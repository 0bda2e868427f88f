/*
 * Drives the game's online classes against StandIns, whose backend runs on a server the tests can
 * reach, and reads old saves back through PfGameData. Tests don't count on an answer at the moment
 * of asking: they ask, call Pass a few times so that answers and follow-up requests get through,
 * and then look at what the callback has left. Signing in decides for whom the server acts, so
 * tests change between player and staff by calling SignInAs again.
 */
#include "data/clan_wars/ClanWarHistory.h"
#include "data/player/PfGameData.h"
#include "engine/files/background.h"
#include "engine/files/files.h"
#include "engine/world/world.h"
#include "online/FireBaseMessage.h"
#include "online/PfInventory.h"
#include "online/PfMatchmaking.h"
#include "online/UserNameLogin.h"
#include "services/backend/BackendServer.h"
#include "services/backend/UserNameRequests.h"
#include "services/standins/StandIns.h"

namespace {
class ServerServicesTest : public testing::Test {
 protected:
  ServerServicesTest() {
    for (const std::string& name : Files::List(Files::DataFolder())) Files::Delete(Files::DataFolder() + "/" + name);
    outside = std::make_unique<StandIns>();
  }
  void Pass(double seconds = 0) {
    Background::RunAnswers();
    outside->Update(seconds);
    world.Frame(seconds);
  }
  // The same name leads back to the same player, so tests can leave and return. The id is read
  // after three turns, once the login has been answered.
  std::string SignInAs(const char* who) {
    Services::Get().backend.Ask(LoginWithCustomID{who}, [](const auto&) {});
    for (int i = 0; i < 3; ++i) Pass();
    return Services::Get().backend.PlayerId();
  }
  std::unique_ptr<StandIns> outside;
  World world;
};

TEST_F(ServerServicesTest, ANameAndAPasswordLeadToTheSamePlayerAgain) {
  // Eight turns leave room for several requests in a row. The login has to finish even when it
  // fails; the failure then comes back as an empty id.
  auto enter = [&] {
    AuthenticateRequest login;
    UserNameLogin::Authenticate([&](const AuthenticateRequest& answer) { login = answer; });
    for (int i = 0; i < 8; ++i) Pass();
    EXPECT_TRUE(login.LoginFinished);
    return login.LoginSucceded ? login.UserID : "";
  };
  outside->backend.fails = true;
  EXPECT_EQ(enter(), "");
  outside->backend.fails = false;
  std::string player = enter();
  ASSERT_FALSE(player.empty());
  EXPECT_EQ(enter(), player);
  Files::Delete(Files::DataFolder() + "/Login.json");
  EXPECT_NE(enter(), player) << "another login is another player";

  BackendErrorCode refusal{};
  auto ask = [&](const auto& request) {
    Services::Get().backend.Ask(request, [&](const auto& result) { refusal = result.error.code; });
    for (int i = 0; i < 3; ++i) Pass();
    return refusal;
  };
  // A refused password must not take the name: the next line still registers it.
  EXPECT_EQ(ask(RegisterUser{"Iunia", "short"}), BackendErrorCode::InvalidRequest);
  EXPECT_EQ(ask(RegisterUser{"Iunia", "long enough"}), BackendErrorCode::Success);
  EXPECT_EQ(ask(RegisterUser{"Iunia", "another one"}), BackendErrorCode::InvalidRequest) << "the name is taken";
  EXPECT_EQ(ask(LoginWithUserName{"Iunia", "another one"}), BackendErrorCode::AccountNotFound);
  EXPECT_EQ(ask(LoginWithUserName{"Iunia", "long enough"}), BackendErrorCode::Success);
}

TEST_F(ServerServicesTest, PrizesAreGrantedByTheStaffAndUsedUpOnce) {
  std::string player = SignInAs("player");
  std::optional<bool> granted;
  auto grant = [&] {
    // Without this, a call that gets no answer would pass for the result of the one before.
    granted.reset();
    PfInventory::GrantItemToUser(player, {12, 1, 2, 3}, "ClanWarsReward",
                                 [&](bool works, const std::string&) { granted = works; });
    for (int i = 0; i < 3; ++i) Pass();
    return granted.value_or(false);
  };
  EXPECT_FALSE(grant()) << "nobody makes presents to himself";
  SignInAs("staff");
  outside->backend.Server().Employ(outside->backend.PlayerId());
  EXPECT_TRUE(grant());
  SignInAs("player");
  std::vector<InventoryItem> items;
  auto look = [&] {
    Services::Get().backend.Ask(GetInventory{}, [&](const auto& result) { items = result.answer.Inventory; });
    for (int i = 0; i < 3; ++i) Pass();
  };
  look();
  ASSERT_EQ(items.size(), 1u);
  EXPECT_EQ(items[0].ItemId, "ClanWarsReward");
  InventoryItem prize = items[0];
  // The same prize is used twice: the first time works, the second is refused. A missing answer
  // would match neither, as used would be empty.
  for (bool works : {true, false}) {
    std::optional<bool> used;
    PfInventory::ConsumeItem(prize, [&](const auto& result) { used = result.IsSuccess(); });
    for (int i = 0; i < 3; ++i) Pass();
    EXPECT_EQ(used, works);
  }
  look();
  EXPECT_TRUE(items.empty());
}

TEST_F(ServerServicesTest, ADeviceThatTakesMessagesAtTheSecondTryIsRegisteredOnce) {
  SignInAs("player");
  // The failed round must send no registration and the second one exactly one; the count below
  // covers both together.
  for (bool fails : {true, false}) {
    outside->push.fails = fails;
    FireBaseMessage::Instance().Initialize();
    for (int i = 0; i < 3; ++i) Pass();
  }
  EXPECT_EQ(outside->backend.CountAsked("RegisterForPush"), 1);
}

TEST_F(ServerServicesTest, ThingsAreSoldAtTheirPriceAsLongAsTheMoneyLasts) {
  std::string player = SignInAs("player");
  CatalogItem tokens;
  PfInventory::GetCatalogItems("CharacterTest", [&](const auto& result) {
    for (const CatalogItem& item : result.answer.Catalog)
      if (item.ItemId == "SilverTokens") tokens = item;
  });
  for (int i = 0; i < 3; ++i) Pass();
  ASSERT_GT(tokens.Price, 0);
  auto buys = [&](const CatalogItem& item) {
    bool works = false;
    PfInventory::PurchaseItem(item, [&](const auto& result) { works = result.IsSuccess(); });
    for (int i = 0; i < 3; ++i) Pass();
    return works;
  };
  EXPECT_FALSE(buys(tokens)) << "without money";
  SignInAs("staff");
  outside->backend.Server().Employ(outside->backend.PlayerId());
  AddUserVirtualCurrency gift;
  gift.playerID = player;
  gift.VirtualCurrency = tokens.VirtualCurrency;
  // Enough for one purchase with 1 left over: at a price of 100, 101 pays once. Were the repeated
  // gift counted too, 202 would pay twice.
  gift.Amount = tokens.Price + 1;
  Services::Get().backend.Ask(gift);
  Services::Get().backend.Ask(gift);  // the same one, sent again
  SignInAs("player");
  CatalogItem cheap = tokens, prize = tokens;
  // The money is there now, so what stands in the way is the price, which the buyer may not set.
  cheap.Price = 1;
  prize.ItemId = "ClanWarsReward";
  EXPECT_FALSE(buys(cheap));
  EXPECT_FALSE(buys(prize)) << "it is won, not sold";
  EXPECT_TRUE(buys(tokens));
  EXPECT_FALSE(buys(tokens));
  GetInventory::Answer own;
  Services::Get().backend.Ask(GetInventory{}, [&](const auto& result) { own = result.answer; });
  for (int i = 0; i < 3; ++i) Pass();
  ASSERT_EQ(own.Inventory.size(), 1u);
  EXPECT_EQ(own.Inventory[0].ItemClass, InventoryItem::REWARD);
  EXPECT_EQ(own.VirtualCurrency[tokens.VirtualCurrency], 1);
}

TEST_F(ServerServicesTest, WhoeverIsOfLikeStrengthMeetsInAQueue) {
  // The searching player has strength 1000: 2000 is too far off within the time given, 1200 is
  // near enough.
  const struct {
    double other;
    MatchmakingStatus end;
  } CASES[] = {{2000, MatchmakingStatus::WaitingForMatch}, {1200, MatchmakingStatus::Matched}};
  for (auto& c : CASES) {
    SignInAs("other");
    // Takes back the ticket of the round before; its 2000 would otherwise still be in the queue
    // beside the 1200.
    Services::Get().backend.Ask(CancelMatchmakingTickets{"Duel"});
    Services::Get().backend.Ask(CreateMatchmakingTicket{"Duel", 120, "", c.other, "{}"});
    for (int i = 0; i < 3; ++i) Pass();
    SignInAs("player");
    PfMatchmaking& search = PfMatchmaking::Instance();
    Scope scope;
    size_t members = 0;
    search.OnMatchStart.Add(&scope, [&](const std::string&, const auto& all) { members = all.size(); });
    bool waits = false;
    search.FindMatch({"Duel", {}, "", 1000}, [&](const auto& result) { waits = result.IsSuccess(); });
    // No time passes in these turns, so the ticket is made and the status stays at CreateTicket.
    for (int i = 0; i < 12; ++i) Pass();
    EXPECT_TRUE(waits);
    EXPECT_EQ(search.Status(), MatchmakingStatus::CreateTicket);
    for (int i = 0; i < 70; ++i) Pass(0.1);
    EXPECT_EQ(search.Status(), c.end);
    EXPECT_EQ(members, c.end == MatchmakingStatus::Matched ? 2u : 0u);
  }
}

TEST_F(ServerServicesTest, ASearchThatTheServerForgetsComesToAnEnd) {
  SignInAs("player");
  PfMatchmaking& search = PfMatchmaking::Instance();
  search.FindMatch({"Duel", {}, "", 1000}, {});
  for (int i = 0; i < 12; ++i) Pass();
  ASSERT_EQ(search.Status(), MatchmakingStatus::CreateTicket);
  outside->backend.fails = true;
  std::vector<MatchmakingStatus> told;
  Scope scope;
  // Added after the ticket is made, so told holds just what follows the failure: a single change,
  // though 70 seconds pass.
  search.OnStatusChanged.Add(&scope, [&](MatchmakingStatus status) { told.push_back(status); });
  for (int i = 0; i < 700; ++i) Pass(0.1);
  EXPECT_EQ(told, std::vector{MatchmakingStatus::Canceled});
  EXPECT_TRUE(search.ActiveTicketID().empty());
}

TEST(OlderSavesTest, ACityInItsOldFormIsReadWholeOrInPieces) {
  GameData game;
  game.resources["WOOD"] = 55;
  game.m_totalDaysGameWasOpened = 9;
  // Set to show that it is not written: the old form leaves it out, and reading gives it back
  // empty.
  game.saveGameStats["Timer"] = 3;
  game.imVIP = true;
  std::string old = PfGameData::SetGameDataToPlayFab(game);
  EXPECT_NE(old.find("\"TotalDaysGameWasOpened\""), std::string::npos);
  EXPECT_EQ(old.find("SaveGameStats"), std::string::npos);
  std::string begin = old.substr(0, old.size() / 2), end = old.substr(old.size() / 2);
  using Texts = std::map<std::string, std::string>;
  // The same city whole, in two pieces, and with two leftover pieces after them. The leftovers end
  // in a brace, so the last brace among the pieces is not the end of the city.
  for (const Texts& data :
       {Texts{{"GameData", old}}, Texts{{"GameData_0", begin}, {"GameData_1", end}},
        Texts{{"GameData_0", begin}, {"GameData_1", end}, {"GameData_2", "left "}, {"GameData_3", "}"}}}) {
    auto read = PfGameData::SetGameDataFromPlayFab(PfGameData::Join(data));
    ASSERT_TRUE(read);
    EXPECT_EQ(read->resources["WOOD"], 55);
    EXPECT_EQ(read->m_totalDaysGameWasOpened, 9);
    EXPECT_TRUE(read->imVIP);
    EXPECT_TRUE(read->saveGameStats.empty());
  }
  EXPECT_FALSE(PfGameData::SetGameDataFromPlayFab("no city"));
}
}  // namespace
