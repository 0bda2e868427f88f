/*
 * Plays clan wars through the server's requests, from the search for a rival to the prizes and the
 * rest afterwards. Ask sends a request as the account in me, Refused gives the reason for a
 * refusal or an empty text, and Pass moves the time on by hours. A war goes through search,
 * preview and fights before it ends, and requests are accepted or refused according to that state.
 * Clans led by the server act while time passes, so results show up at the next request.
 */
#include <set>

#include "../clans/clans_on_server.h"
#include "online/server/SnapshotRequests.h"
#include "rules/clan_wars/ClanWarsConfig.h"
#include "rules/clan_wars/server/ClanWarRules.h"
#include "rules/clan_wars/server/WarRequests.h"
#include "rules/clans/server/ChatRequests.h"
#include "rules/league/server/LeagueRequests.h"
#include "services/backend/StaffRequests.h"

namespace {
// A person leads a clan of mates whom the server plays.
class ClanWarTest : public ClansOnServer {
 protected:
  ClanWarTest() {
    SignIn("Marcellia", 900, 5000);
    Found("The Third Legion");
    Pass(72);
  }
  const ClanWarsRemoteProperties& rules = ClanWarsRemoteProperties::Get();
  // The configured duration includes the preview, so the fights last for what is left. Both depend
  // on the order of these members.
  const double preview = rules.clanWarPreviewDurationInHours, fights = rules.clanWarDurationInHours - preview;
  ClanWarAnswer War() { return Ask(GetClanWar{}).answer; }
  // A hundredth of an hour, 36 seconds, is enough for the server to find a rival when one is free.
  ClanWarAnswer Begin() {
    Ask(StartClanWar{});
    Pass(0.01);
    return War();
  }
  int Points(const ClanWarAnswer& told, bool mine) {
    // The asking clan can be either team. If it is the second, the first comparison is false, so
    // mine = true gives 1 and mine = false gives 0.
    int team = (told.war->extraData->teams[0].teamId == told.war->extraData->ownerTeamId) == mine ? 0 : 1;
    return ClanWarRules::PointsOf(*told.war, team, DeviceClock::UtcNow());
  }
};

TEST_F(ClanWarTest, AWarIsFoundFoughtAndPaidWhileNobodyLooks) {
  EXPECT_EQ(War().state, ClanWarState::None);
  EXPECT_EQ(Ask(StartClanWar{}).answer.state, ClanWarState::Searching);
  EXPECT_EQ(Refused(StartClanWar{}), WarRefusals::SEARCHES);
  EXPECT_EQ(Ask(CancelClanWar{}).answer.state, ClanWarState::None);
  ClanWarAnswer war = Begin();
  ASSERT_EQ(war.state, ClanWarState::InPreview);
  EXPECT_TRUE(war.war->isParticipant);
  EXPECT_EQ(war.war->extraData->arenas.size(), 11u);
  EXPECT_EQ(Refused(ClanWarsAttackStarted{0}), WarRefusals::IN_PREVIEW);
  EXPECT_EQ(Refused(CancelClanWar{}), WarRefusals::AT_WAR);

  Pass(preview);
  // Of the 11 places only the clan's own end can be attacked at first; place 5 is in the middle.
  EXPECT_EQ(Refused(ClanWarsAttackStarted{5}), WarRefusals::OUT_OF_REACH);
  EXPECT_EQ(Ask(ClanWarsAttackStarted{0}).answer.state, ClanWarState::InWar);
  EXPECT_EQ(Refused(ClanWarsAttackStarted{0}), WarRefusals::TOO_SOON);
  EXPECT_EQ(Ask(ClanWarsPostAttackResult{0, 3}).answer.Score, 3);
  EXPECT_EQ(Ask(ClanWarsPostAttackResult{0, 3}).error.code, BackendErrorCode::InvalidRequest)
      << "one fight, one result";
  // The fights are passed as a half and two quarters, which add up to the end of the war.
  Pass(fights / 2);
  war = War();
  int mine = Points(war, true), theirs = Points(war, false);
  EXPECT_GT(mine + theirs, 0);
  Pass(fights / 4);
  war = War();
  EXPECT_GT(Points(war, true) + Points(war, false), mine + theirs) << "they fight on while the game is closed";

  // Read before the last quarter, so the gain below comes from the time in which the war ended.
  int xp = Mine().xp;
  Pass(fights / 4);
  war = War();
  ASSERT_EQ(war.state, ClanWarState::Ended);
  EXPECT_GT(Mine().xp, xp);
  ASSERT_EQ(war.prizes.size(), 1u);
  ClanRankEntryPoints won;
  EXPECT_TRUE(FromJson(war.prizes[0].CustomData, won));
  EXPECT_GE(won.reward1, 1);
  // The prize is an item in the inventory; using it up takes it off the war's list.
  ConsumeInventoryItem take;
  take.ItemInstanceId = war.prizes[0].ItemInstanceId;
  Ask(take);
  EXPECT_TRUE(War().prizes.empty());
  EXPECT_EQ(Refused(StartClanWar{}), WarRefusals::RESTS);
  EXPECT_EQ(Ask(ClanWarsGetMatchHistory{}).answer.wars.size(), 1u);
  Pass(rules.warCooldownHours);
  EXPECT_EQ(Ask(StartClanWar{}).answer.state, ClanWarState::Searching);
  EXPECT_EQ(Ask(CancelClanWar{}).answer.state, ClanWarState::None) << "its last war is a thing of the past";
}
TEST_F(ClanWarTest, ALongSearchEndsWithAWarThatBeginsNow) {
  // Opens the server's own database and gives each other clan a made-up war that ends in 100 days,
  // so that no rival is free.
  Database server(folder + "/server");
  server.Run(
      "INSERT INTO clanWars (first, second, ends, lead, lived, record) SELECT id, '', ?, 0, 0, '{}' FROM clans WHERE "
      "name != 'The Third Legion'",
      {DeviceClock::UtcNow().AddDays(100).ticks});
  Ask(StartClanWar{});
  Pass(30);
  EXPECT_EQ(War().state, ClanWarState::Searching) << "all others are at war";
  // Only the made-up wars have an empty second clan, so this frees the rivals and leaves real wars
  // alone.
  server.Run("DELETE FROM clanWars WHERE second = ''");
  Pass(0.02);
  EXPECT_EQ(War().state, ClanWarState::InPreview);
}

// Rivals of all places from 4,200 on have gladiators of the same power.
TEST_F(ClanWarTest, ClansOfDifferentSizeMeetWhenTheyShowTheSamePower) {
  Ask(LeaveClan{});
  SignIn("Aurelia", 4230);
  Found("One for All");
  ClanInfoData wolves = Ask(FindClans{"Wolves of Umbria"}).answer.clans.at(0);
  // Makes sure of the premise: the power is close to 4230 while the size is that of another tier.
  ASSERT_NEAR(wolves.weightedPower, 4230, 50);
  ASSERT_EQ(GetClanTier(wolves.memberCount), ClanTier::TIER2);
  // Puts the wolves on the list of searching clans for a day, so that they are there to be met.
  Database(folder + "/server")
      .Run("INSERT INTO clanWarSearches VALUES (?, 0, ?)", {wolves.teamId, DeviceClock::UtcNow().AddDays(1).ticks});
  ClanWarAnswer war = Begin();
  ASSERT_TRUE(war.war);
  EXPECT_EQ(war.war->extraData->teams[1].teamId, wolves.teamId);
}

// A plain member waits for his clan's officers, who are the server's.
TEST_F(ClanWarTest, MatesWhoLeadAClanStartItsWars) {
  Ask(LeaveClan{});
  std::string clan = Ask(FindClans{"The Tiber Rats"}).answer.clans.at(0).teamId;
  Ask(JoinClan{clan});
  Pass(0.5);
  ASSERT_EQ(Mine().teamId, clan);
  EXPECT_EQ(Refused(StartClanWar{}), WarRefusals::NOT_ALLOWED);
  // Each turn passes half a day, so ten turns wait for five days at most.
  int days = 0;
  while (War().state != ClanWarState::InWar && days++ < 10) Pass(12);
  ClanWarAnswer war = War();
  ASSERT_EQ(war.state, ClanWarState::InWar);
  EXPECT_EQ(war.war->extraData->tier, int(ClanTier::TIER4));
  EXPECT_FALSE(war.war->extraData->teams[0].orders.empty()) << "officers say where to attack";
  auto said = Ask(GetClanChat{}).answer.messages;
  EXPECT_TRUE(std::any_of(said.begin(), said.end(),
                          [](const MessageBody& line) { return line.Body.starts_with("#SYSTEM#CLAN_WARS_ORDER#"); }));
  // The range is wide enough to bring in enemies of very different power; the narrow search below
  // has to stay within 10 of the power asked for.
  const ClanWarsFindEnemyPlayers anybody{1000, 100'000};
  auto enemies = Ask(anybody).answer.players;
  ASSERT_GE(enemies.size(), 2u);
  int power = enemies.back().power;
  for (const PlayerProfile& enemy : Ask(ClanWarsFindEnemyPlayers{power, 10}).answer.players)
    EXPECT_NEAR(enemy.power, power, 10);
  // A started match moves this enemy from the top of the list, and the second one takes his place.
  Ask(BeginMatch{enemies[0].playerId});
  EXPECT_EQ(Ask(anybody).answer.players.at(0).playerId, enemies[1].playerId) << "everybody gets his turn";
}

// What the war has brought is written down when somebody looks at it, some time after it happened.
TEST_F(ClanWarTest, WhoeverHasTheTalkOpenMissesNothingOfTheWar) {
  Begin();
  std::set<std::string> heard;
  GetClanChat next;
  for (int i = 0; i < 100; ++i) {
    // 98 steps reach the end of the war, and the last two go past it.
    Pass((preview + fights) / 98);
    GetClanChat::Answer news = Ask(next).answer;
    // Each request continues from the last answer. It passes on the time and also what was written
    // last, since a line can be written later than the moment it tells of.
    next = {news.until, news.lastWritten};
    for (const MessageBody& line : news.messages) heard.insert(line.ID);
    // The last round does not look at the war, as that could write lines which no further round
    // would fetch.
    if (i < 99) War();
  }
  for (const MessageBody& line : Ask(GetClanChat{}).answer.messages) EXPECT_TRUE(heard.contains(line.ID)) << line.Body;
}

// Two persons lead clans of one, and both look for a war.
TEST_F(ClanWarTest, ClansOfPlayersMeetAndOrdersEndWithWhoeverGaveThem) {
  Ask(LeaveClan{});
  // SignIn also changes who asks, so each clan belongs to the person signed in just before it.
  std::string bert = SignIn("Bert", 900, 3000), other = Found("Other"), master = SignIn("Ada", 300, 3000),
              own = Found("Own", false);
  std::string general = SignIn("Gaia", 300, 3000);
  Ask(JoinClan{own});
  me = master;
  Ask(AnswerJoinRequest{general, true});
  Ask(SetClanRole{general, ClanRole::General});
  Ask(StartClanWar{});
  me = bert;
  Ask(StartClanWar{});
  Pass(0.01);
  ClanWarAnswer war = War();
  ASSERT_EQ(war.state, ClanWarState::InPreview);
  const auto& teams = war.war->extraData->teams;
  EXPECT_EQ(std::set({teams[0].teamId, teams[1].teamId}), std::set({own, other}));

  me = general;
  ClanWarsGiveOrder order{3};
  // The same order from the same person is accepted again, so a client can repeat a request whose
  // answer it has not seen; another person is refused below.
  EXPECT_EQ(Refused(order), "");
  EXPECT_EQ(Refused(order), "") << "the first answer got lost";
  me = master;
  EXPECT_EQ(Refused(ClanWarsGiveOrder{3}), WarRefusals::HAS_ORDERS);
  Ask(SetClanRole{general, ClanRole::None});
  EXPECT_EQ(Refused(ClanWarsGiveOrder{3}), "") << "who gave the first one leads nobody any more";
  me = general;
  // Taking back an order is accepted even though the order has lapsed and the rank is gone.
  EXPECT_EQ(Refused(ClanWarsGiveOrder{.orderType = ClanWarsGiveOrder::CANCEL}), "");

  me = bert;
  // Bert was alone in his clan, so the war ends here, long before its time.
  Ask(LeaveClan{});
  me = master;
  EXPECT_EQ(War().state, ClanWarState::Ended) << "nobody is left to fight against";
}

TEST_F(ClanWarTest, WhoeverPlaysOnWithAnotherAccountFightsOnAndHasWhatHeHasWon) {
  std::string first = me, next = SignIn("His next account");
  Ask(UpdateUserData{{{"UserInfo", "new"}}});
  me = first;
  Begin();
  Pass(preview);
  Ask(ClanWarsAttackStarted{0});
  Ask(ClanWarsPostAttackResult{0, 3});
  server->Employ(SignIn("Staff"));
  // The old account is put under maintenance before its city moves to the next one.
  Ask(SetPlayerStanding{first, {.maintenance = true}});
  EXPECT_EQ(Refused(ReplaceCity{.playerId = next, .profiles = {"new"}, .movedFrom = first}), "");
  me = next;
  Pass(0.1);
  // The new account takes over the old one's place in the war, or it could not attack at all.
  EXPECT_EQ(Refused(ClanWarsAttackStarted{0}), "");
  Pass(fights);
  EXPECT_EQ(War().prizes.size(), 1u);
}
}  // namespace
