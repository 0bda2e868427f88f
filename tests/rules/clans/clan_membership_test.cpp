/*
 * Plays through life in a clan, from the search and the founding to the day when its last person
 * leaves, on a server that has players and clans of its own. A test signs in several accounts and
 * sets `me` to choose who sends the next request. Ask gives the answer, Refused the reason for a
 * refusal, which is empty when there was none. Much is decided only as time goes by, so Pass moves
 * the clock by hours before a test looks at members, letters or rankings. Helpers that set `me`
 * leave it changed, and the order of requests matters for that reason too.
 */
#include "clans_on_server.h"
#include "data/social/OnlineMessageClanAction.h"
#include "rules/clans/server/ChatRequests.h"
#include "rules/clans/server/ClanMates.h"
#include "rules/messages/server/MessageRequests.h"
#include "services/backend/TitleRequests.h"

namespace {
using ClanMembershipTest = ClansOnServer;

TEST_F(ClanMembershipTest, SuggestionsTakeThePlayerAndAreFoundAgainByTheirNameOrTheirId) {
  SignIn("Marcellia", 500, 150);
  auto clans = Ask(FindClans{.language = "IT"}).answer.clans;
  ASSERT_EQ(clans.size(), 10u);
  // The first three must take him at once, with his fame of 150; the other seven may be closed,
  // full or ask for more.
  for (size_t i = 0; i < 3; ++i) {
    EXPECT_TRUE(clans[i].isOpen && !clans[i].IsFull() && clans[i].minFame <= 150) << clans[i].teamName;
    EXPECT_EQ(clans[i].bannerBase64.size(), 12u);
  }
  for (std::string language : {"DE", "EN", "ES", "FR", "IT", "PT"})
    EXPECT_EQ(Ask(FindClans{.language = language}).answer.clans.at(0).language, language);
  EXPECT_EQ(Ask(FindClans{.language = "JA"}).answer.clans.at(0).language, "EN") << "nobody speaks his";
  EXPECT_TRUE(Ask(FindClans{"TIBER"}).answer.clans.empty()) << "names are looked up whole";
  ASSERT_FALSE(Ask(FindClans{"the TIBER rats"}).answer.clans.empty());
  // After `#` the search takes a clan's id, and after `@`, as below, a player's. The line break
  // behind the id must not spoil it.
  ClanInfoData rats =
      Ask(FindClans{"#" + Ask(FindClans{"the TIBER rats"}).answer.clans[0].teamId + "\n"}).answer.clans.at(0);
  EXPECT_EQ(rats.teamName, "The Tiber Rats");
  ASSERT_EQ(rats.members.size(), 18u);
  EXPECT_EQ(rats.members[0].role, ClanRole::ClanMaster);
  // Looked up as a name, this matches nothing; as a part of the SQL it would make the condition
  // true for every row.
  EXPECT_TRUE(Ask(FindClans{"%' OR 1=1 --"}).answer.clans.empty());
  EXPECT_EQ(Ask(FindClans{"@" + rats.ownerId}).answer.clans.at(0).teamId, rats.teamId);
  Found("Nobody's");
  std::string marcellia = me;
  // Founds as many richer clans as the ranking shows, which pushes the player's own off the list.
  // It is then added behind them, so MOST + 1 come back.
  for (size_t i = 0; i < GetClanLeaderboard::MOST; ++i) {
    SignIn("Rich " + std::to_string(i), 500, 9000);
    Found("Rich " + std::to_string(i));
  }
  me = marcellia;
  auto best = Ask(GetClanLeaderboard{}).answer.clans;
  constexpr size_t MOST = GetClanLeaderboard::MOST;
  ASSERT_EQ(best.size(), MOST + 1) << "the player's own is the last";
  EXPECT_GE(best[0].totalFame, best[1].totalFame);
  // Ranks count from zero: the list takes 0 to MOST - 1, so the player's own clan is at MOST or
  // further down.
  EXPECT_GE(best[MOST].leaderboardRank, int(MOST));
}

TEST_F(ClanMembershipTest, TheRankingKnowsTheFameThatAClansPageShows) {
  SignIn("Marcellia", 500, 10);
  Found("The Late Ones");
  Ask(UpdateStatistics{{{"Fame", 9'000'000}}, "IT"});
  // One comes from the clan's page and the other from the ranking. Both must already know the fame
  // that was posted a moment ago.
  ClanInfoData mine = Mine(), first = Ask(GetClanLeaderboard{}).answer.clans.at(0);
  EXPECT_EQ(mine.leaderboardRank, 0);
  EXPECT_EQ(std::tie(first.teamName, first.totalFame), std::tie(mine.teamName, mine.totalFame));
}

TEST_F(ClanMembershipTest, AClansPowerIsThatOfItsMembersTogether) {
  SignIn("Marcellia", 500);
  // The search by name gives the entry as it is listed, and the search by id the clan with the
  // members whose power is summed up here.
  const ClanInfoData listed = Ask(FindClans{"The Quiet Ones"}).answer.clans.at(0);
  const ClanInfoData clan = Ask(FindClans{"#" + listed.teamId}).answer.clans.at(0);
  int sum = 0;
  for (const ClanMember& member : clan.members) sum += member.power;
  EXPECT_GT(sum, 1000);
  EXPECT_EQ(clan.totalPower, sum);
  // A whole-number division that drops the rest: 1003 shared by 4 members would be 250.
  EXPECT_EQ(clan.weightedPower, sum / clan.memberCount);
  EXPECT_NEAR(listed.totalPower, sum, clan.memberCount) << "they may have grown since";
}

TEST_F(ClanMembershipTest, WhereTheStaffHasListedClansThoseAreShown) {
  SignIn("Marcellia", 500, 150);
  // `gone` belongs to no clan, so two listed ids must give one result, neither an empty entry nor
  // the usual ten suggestions.
  const ClanInfoData full = Ask(FindClans{"The Quiet Ones"}).answer.clans.at(0), gone{.teamId = "gone"};
  server->Employ(me);
  EXPECT_TRUE(Ask(SetTitleData{FindClans::TO_SHOW, ToJson(std::vector{gone, full})}).IsSuccess());
  auto clans = Ask(FindClans{}).answer.clans;
  ASSERT_EQ(clans.size(), 1u);
  EXPECT_EQ(clans[0].teamId, full.teamId);
}

TEST_F(ClanMembershipTest, ASeasonEndsWithItsRankingKeptAndAPrizeForWhoeverWasThere) {
  SignIn("late", 500);
  std::string late = me;
  SignIn("Marcellia", 500, 9'000'000);
  std::string clan = Found("The Best"), master = me;
  DateTime end = Ask(GetClanLeaderboard{}).answer.seasonEnd;
  // Stops 24 hours before the season ends; the 25 hours below then lead to one hour after it. The
  // late one has thus been a member for a day when the prizes are given.
  Pass((end - DeviceClock::UtcNow()).TotalHours() - 24);
  Ask(KickPlayerFromClan{Mine().members.back().playFabPlayerId});  // it is full by now
  me = late;
  EXPECT_EQ(Refused(JoinClan{clan}), "");
  // Counts a player's prize letters, and leaves `me` set to him; the master has to be chosen again
  // before he renames his clan.
  auto prizes = [&](const std::string& player) {
    me = player;
    auto messages = Ask(GetOnlineMessages{}).answer.messages;
    return std::count_if(messages.begin(), messages.end(),
                         [](const OnlineMessage& message) { return message.titleKey == "CLAN_SEASON_PRIZE"; });
  };
  EXPECT_EQ(prizes(master), 0);
  Pass(25);
  EXPECT_EQ(prizes(master), 1);
  EXPECT_EQ(prizes(late), 0) << "a day is not enough";
  me = master;
  Ask(ModifyClanData{{.teamName = "Renamed"}});
  // With true it asks for the season that has ended, whose ranking keeps the old name. Its
  // seasonEnd is nevertheless that of the season now running, 28 days after the last.
  ClanRanking last = Ask(GetClanLeaderboard{true}).answer;
  EXPECT_EQ(last.clans.at(0).teamName, "The Best");
  EXPECT_EQ(last.seasonEnd, end + TimeSpan::Days(28));
  EXPECT_EQ(Ask(GetClanLeaderboard{}).answer.clans.at(0).teamName, "Renamed");
}

TEST_F(ClanMembershipTest, AClosedClanThinksAboutItForSomeMinutes) {
  SignIn("Marcellia");
  ClanInfoData closed = Ask(FindClans{"Under the Arch"}).answer.clans.at(0);
  // An answer without a clan means that the request is waiting; an open clan would be in the
  // answer at once.
  EXPECT_FALSE(Ask(JoinClan{closed.teamId}).answer.clan);
  EXPECT_TRUE(Ask(FindClans{"Under the Arch"}).answer.clans.at(0).joinRequestPending);
  EXPECT_EQ(Mine().teamName, "");
  // 0.3 hours are 18 minutes, enough for a clan that the server leads to make up its mind.
  Pass(0.3);
  ClanInfoData mine = Mine();
  EXPECT_EQ(mine.teamName, "Under the Arch");
  PlayerProfile seen = Ask(GetPlayerProfile{me}).answer.player;
  EXPECT_EQ(seen.clanName + seen.clanBanner, mine.teamName + mine.bannerBase64) << "opponents see it before a fight";
  EXPECT_TRUE(mine.FindMember(me));
  EXPECT_EQ(mine.memberCount, closed.memberCount + 1);
}

TEST_F(ClanMembershipTest, WhoeverIsNotTakenInIsTold) {
  // The second argument founds a closed clan, so JoinClan leaves a request for the master. The
  // declarators run in order, and Aurelia is still `me` when the clan is founded.
  std::string master = SignIn("Aurelia"), clan = Found("The Third Legion", false);
  auto ask = [&](const char* name) {
    std::string who = SignIn(name);
    Ask(JoinClan{clan});
    return who;
  };
  std::string refused = ask("Cassius"), forgotten = ask("Livia"), taken = ask("Gaia");
  // Keeps only the refusals among a player's letters, because others may lie there too, and checks
  // that each names the clan. It leaves `me` at that player.
  auto refusals = [&](const std::string& player) {
    me = player;
    auto letters = Ask(GetOnlineMessages{}).answer.messages;
    std::erase_if(letters, [](const OnlineMessage& letter) { return letter.titleKey != "CLAN_REFUSAL"; });
    for (const OnlineMessage& letter : letters) EXPECT_EQ(letter.body, "The Third Legion");
    return letters.size();
  };
  me = master;
  // Answered twice: the second time no request is left, and it must not bring a second letter.
  Ask(AnswerJoinRequest{refused, false});
  Ask(AnswerJoinRequest{refused, false});
  Ask(AnswerJoinRequest{taken, true});
  EXPECT_EQ(refusals(refused), 1u);
  EXPECT_EQ(refusals(taken), 0u);
  EXPECT_EQ(refusals(forgotten), 0u);
  // A request lapses after a week without an answer. Six days bring no letter yet; with 1.1 more
  // it is 7.1 days, and the refusal has come.
  Pass(24 * 6);
  EXPECT_EQ(refusals(forgotten), 0u) << "the master may come once a week";
  Pass(24 * 1.1);
  EXPECT_EQ(refusals(forgotten), 1u) << "nobody has answered";
  EXPECT_FALSE(Ask(FindClans{"#" + clan}).answer.clans.at(0).joinRequestPending);
  std::string last = ask("Marius");
  for (const std::string& member : {master, taken}) {
    me = member;
    Ask(LeaveClan{});
  }
  EXPECT_EQ(refusals(last), 1u) << "nobody is left to answer";
}

TEST_F(ClanMembershipTest, WhoeverIsTakenInIsRefusedByNoneOfTheOthersThatHeHasAsked) {
  SignIn("Marcellia");
  // Three requests wait side by side. Once one clan takes him in, the others must end without a
  // letter, or he would be refused after having found a clan.
  for (const char* closed : {"Under the Arch", "Dust and Glory", "Cold Springs"})
    EXPECT_FALSE(Ask(JoinClan{Ask(FindClans{closed}).answer.clans.at(0).teamId}).answer.clan);
  Pass(24);
  EXPECT_NE(Mine().teamName, "");
  for (const OnlineMessage& letter : Ask(GetOnlineMessages{}).answer.messages)
    EXPECT_NE(letter.titleKey, "CLAN_REFUSAL");
}

TEST_F(ClanMembershipTest, EveryRoleDoesWhatItMayAndTheMastersPassesOn) {
  std::string master = SignIn("Aurelia"), clan = Found("The Third Legion", false);
  std::string cassius = SignIn("Cassius");
  Ask(JoinClan{clan});
  std::string livia = SignIn("Livia");
  Ask(JoinClan{clan});
  Pass(1);
  EXPECT_EQ(Mine().teamName, "") << "its master is a person, and decides himself";
  me = master;
  EXPECT_EQ(Ask(AnswerJoinRequest{cassius, true}).answer.clan->memberCount, 2);
  EXPECT_EQ(Ask(AnswerJoinRequest{livia, true}).answer.clan->memberCount, 3);

  me = cassius;
  // Cassius has no role yet, so he may neither remove anybody, nor raise himself, nor change the
  // clan. As a General he may remove Livia, but still not the master.
  EXPECT_EQ(Refused(KickPlayerFromClan{livia}), ClanRefusals::NOT_ALLOWED);
  me = master;
  // A role that does not exist is an error in the request, not a matter of who may do what, so
  // even the master gets InvalidRequest and no refusal.
  EXPECT_EQ(Ask(SetClanRole{cassius, ClanRole(7)}).error.code, BackendErrorCode::InvalidRequest);
  me = cassius;
  EXPECT_EQ(Refused(SetClanRole{cassius, ClanRole::ClanMaster}), ClanRefusals::NOT_ALLOWED);
  EXPECT_EQ(Refused(ModifyClanData{{.teamName = "Mine now"}}), ClanRefusals::NOT_ALLOWED);
  me = master;
  Ask(SetClanRole{cassius, ClanRole::General});
  me = cassius;
  EXPECT_EQ(Refused(KickPlayerFromClan{master}), ClanRefusals::NOT_ALLOWED);
  EXPECT_EQ(Ask(KickPlayerFromClan{livia}).answer.clan->memberCount, 2);
  // She asks again and then founds her own clan, which leaves the master with an outdated list.
  // Giving her a role passes without a refusal, but taking her in does not.
  me = livia;
  Ask(JoinClan{clan});
  Found("Elsewhere");
  me = master;
  EXPECT_EQ(Refused(SetClanRole{livia, ClanRole::General}), "") << "his list still had her";
  EXPECT_EQ(Refused(AnswerJoinRequest{livia, true}), ClanRefusals::PLAYER_HAS_CLAN);
  Ask(LeaveClan{});
  EXPECT_EQ(Mine().teamName, "");
  me = cassius;
  EXPECT_EQ(Mine().ownerName, "Cassius");
  // Written straight into the database, because the server takes no new name this short. `sought`
  // is the lower-case form and has to change with the name.
  Database(folder + "/server").Run("UPDATE clans SET name = 'Ox', sought = 'ox' WHERE id = ?", {clan});
  EXPECT_EQ(Refused(ModifyClanData{{.teamName = "Ox", .description = "We pull", .isOpen = false}}), "")
      << "an old, short name may stay";
  EXPECT_EQ(Refused(ModifyClanData{{.teamName = "Yo"}}), ClanRefusals::NAME_TOO_SHORT);
  std::string guest = SignIn("Marcus");
  Ask(JoinClan{clan});
  me = cassius;
  Ask(LeaveClan{});
  me = guest;
  auto letters = Ask(GetOnlineMessages{}).answer.messages;
  EXPECT_EQ(letters.size(), 1u) << "who waited for an answer has one";
  EXPECT_TRUE(Ask(FindClans{"The Third Legion"}).answer.clans.empty()) << "nobody was left";
}

TEST_F(ClanMembershipTest, NamesAreOneOfAKindAndWhateverSomebodyTypesStaysAText) {
  SignIn("Aurelia");
  struct {
    // What is typed and what must be left of it. Spaces at the ends go and the rest is cut, the
    // first name to 20 characters. `#` is dropped, as the search reads it as the start of an id.
    // The bytes \xE2\x80\xAE are U+202E, which turns the direction of the text that follows.
    const char *typed, *kept;
  } const names[] = {{"  Rob'); DROP TABLE clans;--", "Rob'); DROP TABLE cl"},
                     {"#Red #Ones\n", "Red Ones"},
                     {"@home", "@home"},
                     {"\xE2\x80\xAEsdrawkcab", "sdrawkcab"},
                     {"Волки Умбрии", "Волки Умбрии"},
                     {"龙门", "龙门"}};
  for (auto& [typed, kept] : names) {
    Found(typed);
    EXPECT_EQ(Mine().teamName, kept);
    // "@home" keeps its sign and must be found all the same, although `@` otherwise begins a
    // player's id.
    EXPECT_EQ(Ask(FindClans{kept}).answer.clans.size(), 1u) << kept;
    // Needed before the next round, since whoever has a clan is refused a second one.
    Ask(LeaveClan{});
  }
  // Nothing visible remains of these once the signs without width, the spaces and `#` are taken
  // away, so they are refused as too short.
  for (const char* nothing :
       {" # ", "\u200B\u200B\u200B\u200B", "\u2060\u2060\u2060", "\uFE0F\uFE0F\uFE0F", "\u00AD\uFEFF\u034F"})
    EXPECT_EQ(Refused(CreateClan{{.teamName = nothing}}), ClanRefusals::NAME_TOO_SHORT);
  EXPECT_EQ(Refused(CreateClan{{.teamName = "THE tiber rats"}}), ClanRefusals::NAME_TAKEN);
  // The same request sent again by the founder gives back his clan instead of a refusal. A
  // different name shows that he really wants a second clan, and that is refused.
  CreateClan twice{{.teamName = "Sent twice"}};
  Ask(twice);
  EXPECT_EQ(Ask(twice).answer.clan->teamName, "Sent twice") << "the first answer got lost";
  EXPECT_EQ(Refused(CreateClan{{.teamName = "A second one"}}), ClanRefusals::HAS_CLAN);
}

TEST_F(ClanMembershipTest, FullClansAndLowFameAreRefused) {
  SignIn("Aurelia", 500, 10);
  EXPECT_EQ(Refused(JoinClan{Ask(FindClans{"The Quiet Ones"}).answer.clans.at(0).teamId}), ClanRefusals::FULL);
  EXPECT_EQ(Refused(JoinClan{Ask(FindClans{"Two Rivers"}).answer.clans.at(0).teamId}), ClanRefusals::FAME_TOO_LOW);
  EXPECT_EQ(Refused(JoinClan{"nothing"}), ClanRefusals::UNKNOWN);

  std::string waits = SignIn("Gaia"), master = SignIn("Livia"), clan = Found("Iron Geese", false);
  me = waits;
  Ask(JoinClan{clan});
  me = master;
  // isOpen is left out here, so its default applies, and the clan is open to the members who come
  // next.
  Ask(ModifyClanData{{.teamName = "Iron Geese"}});
  // Starts at 1 because the master already has a place. The comma joins both calls into the loop's
  // body, so each new account joins as soon as it is signed in.
  for (int i = 1; i < ClanInfoData::MAX_MEMBERS; ++i) SignIn("Goose " + std::to_string(i)), Ask(JoinClan{clan});
  me = master;
  EXPECT_EQ(Refused(AnswerJoinRequest{waits, true}), ClanRefusals::OWN_FULL) << "it isn't the other one's clan";
  EXPECT_EQ(Refused(InviteUser{waits}), ClanRefusals::OWN_FULL);
}

// Whoever leads the rankings leaves them one day; the clan that he was in has somebody new in his place.
TEST_F(ClanMembershipTest, ClansOutliveTheirPeople) {
  SignIn("Aurelia");
  std::string id = Ask(FindClans{"Lions of the Yard"}).answer.clans.at(0).teamId;
  for (int month = 0; month < 12; ++month) {
    // A month at a time, so that leaving and replacing are seen on the way and not only at the
    // end. Six members must be there each time, with a master in the first place.
    Pass(24 * 30);
    ClanInfoData clan = Ask(FindClans{"#" + id}).answer.clans.at(0);
    EXPECT_EQ(clan.members.size(), 6u);
    EXPECT_EQ(clan.members.at(0).role, ClanRole::ClanMaster);
    for (const ClanMember& member : clan.members) EXPECT_FALSE(member.name.empty() || member.power < 1);
  }
}

TEST_F(ClanMembershipTest, NobodyIsToldToBeStrongerThanASchoolCanBe) {
  constexpr int HIGHEST = 4300;  // more than three gladiators reach, with all they wear forged
  SignIn("Aurelia");
  int strongest = 0;
  for (const ClanInfoData& clan : Ask(GetClanLeaderboard{}).answer.clans) {
    const ClanInfoData whole = Ask(FindClans{"#" + clan.teamId}).answer.clans.at(0);
    for (const ClanMember& member : whole.members) strongest = std::max(strongest, member.power);
  }
  // The lower bound keeps the test from passing because the members were weak or none were found
  // at all.
  EXPECT_GT(strongest, 4000);
  EXPECT_LT(strongest, HIGHEST);
}

TEST_F(ClanMembershipTest, AfterYearsMatesStillDifferAndNobodyHasFallenBack) {
  SignIn("Marcellia", 2000);
  Found("Old Friends");
  Pass(14 * 24);
  std::map<std::string, int> before;
  for (const ClanMember& mate : Mine().members)
    if (mate.playFabPlayerId != me) before[mate.playFabPlayerId] = mate.fame;
  ASSERT_GT(before.size(), 8u);
  Pass(3 * 365 * 24);
  std::set<int> fames;
  // Mates who came later are passed over. `contains` has to be asked first, since before[...]
  // would add an entry for them and change the size that is used below.
  for (const ClanMember& mate : Mine().members)
    if (before.contains(mate.playFabPlayerId)) {
      EXPECT_GE(mate.fame, before[mate.playFabPlayerId]);
      fames.insert(mate.fame);
    }
  // More than half must differ: of 10 mates, at least 6 different values. If all had run into the
  // same ceiling, only one would be left in the set.
  EXPECT_GT(fames.size(), before.size() / 2);

  // He starts with 5000, passes 10000 within the first year and then stands still, so 2030 gives
  // the same power as 2027.
  ClanMate idle{.power = 5000, .diligence = 0.3, .since = DateTime(2026, 2, 1)};
  EXPECT_GT(idle.PowerAt(DateTime(2027, 1, 1)), 10000);
  EXPECT_EQ(idle.PowerAt(DateTime(2030, 1, 1)), idle.PowerAt(DateTime(2027, 1, 1))) << "he had come so far before";
}

TEST_F(ClanMembershipTest, OfficersInvitePlayersWithoutAClan) {
  std::string master = SignIn("Livia");
  std::string clan = Found("Iron Geese", false);
  Pass(1);
  std::string free, taken;
  for (auto& entry : Ask(GetLeaderboard{"Power", 200}).answer.entries) {
    if (!entry.player.isRival) continue;
    // A search by the player's id finds the clan that he is in; no result means that he is free.
    // The last player of either kind is the one kept.
    bool hasClan = !Ask(FindClans{"@" + entry.player.playerId}).answer.clans.empty();
    (hasClan ? taken : free) = entry.player.playerId;
  }
  EXPECT_EQ(Refused(InviteUser{taken}), ClanRefusals::PLAYER_HAS_CLAN);
  EXPECT_EQ(Refused(InviteUser{free}), "");
  EXPECT_EQ(Mine().FindMember(free), nullptr) << "he thinks about it";
  Pass(1);
  auto talk = Ask(GetClanChat{}).answer.messages;
  bool declined =
      std::any_of(talk.begin(), talk.end(), [](auto& line) { return line.Body.find("DECLINED") != std::string::npos; });
  // With two bools, unequal means that exactly one holds: he is a member, or a line in the chat
  // says that he declined.
  EXPECT_NE(Mine().FindMember(free) != nullptr, declined) << "he comes, or says why not";

  SignIn("Marcus");
  EXPECT_EQ(Refused(InviteUser{free}), ClanRefusals::NO_CLAN);
  std::string guest = me;
  // Signing in under a name used before leads back to the same account, so this is again the
  // master of the closed clan.
  SignIn("Livia");
  Ask(InviteUser{guest});
  // isInvited depends on who asks: for the master it is false, for the guest the same clan shows
  // true.
  EXPECT_FALSE(Ask(FindClans{"#" + clan}).answer.clans.at(0).isInvited);
  SignIn("Marcus");
  EXPECT_TRUE(Ask(FindClans{"#" + clan}).answer.clans.at(0).isInvited) << "his button says that he joins";
  EXPECT_TRUE(Ask(JoinClan{clan}).answer.clan) << "a closed clan is open to whom it has invited";
}

TEST_F(ClanMembershipTest, WhoeverHasAskedIsInAsSoonAsTheClanWantsHimToo) {
  std::string invited = SignIn("Carl"), waits = SignIn("Gaia"), master = SignIn("Livia");
  std::string clan = Found("Iron Geese", false);
  for (const std::string& who : {invited, waits}) {
    me = who;
    EXPECT_FALSE(Ask(JoinClan{clan}).answer.clan);
  }
  me = master;
  // He has already asked, so the invitation completes his request and he is a member without
  // another step.
  EXPECT_EQ(Refused(InviteUser{invited}), "");
  EXPECT_TRUE(Mine().FindMember(invited));
  auto isWaiting = [&] {
    me = waits;
    return Ask(FindClans{"#" + clan}).answer.clans.at(0).joinRequestPending;
  };
  EXPECT_TRUE(isWaiting());
  me = master;
  // Opening the clan ends the waiting requests but takes nobody in. isWaiting leaves `me` at the
  // one who waited, so the JoinClan below is his own.
  Ask(ModifyClanData{{.teamName = "Iron Geese", .isOpen = true}});
  EXPECT_FALSE(isWaiting()) << "anybody may join";
  EXPECT_EQ(Refused(JoinClan{clan}), "");
}

TEST_F(ClanMembershipTest, TheBestMemberInheritsAClan) {
  // The last number is the fame: 1 for Carl, 100 for Livia. Carl joins first, so a clan that went
  // to its oldest member would become his.
  std::string weak = SignIn("Carl", 90, 1), master = SignIn("Livia", 900, 100), clan = Found("Iron Geese");
  me = weak;
  Ask(JoinClan{clan});
  Pass(24 * 14);
  me = master;
  EXPECT_GT(Mine().memberCount, 3) << "others have come, and have more fame";
  Ask(LeaveClan{});
  me = weak;
  EXPECT_NE(Mine().ownerName, "Carl");
  Ask(LeaveClan{});
  EXPECT_NE(Ask(FindClans{"#" + clan}).answer.clans.at(0).ownerName, "") << "it goes on without people";
}

TEST_F(ClanMembershipTest, WhoeverWasThrownOutStaysOutAndAnInvitationEndsWithItsLetter) {
  std::string guest = SignIn("Carl"), master = SignIn("Livia"), clan = Found("Iron Geese", false);
  // Tries to join and then clears up. Without an invitation the attempt leaves a request behind,
  // and the next invitation would take him in by that request alone, so the master refuses it
  // first.
  auto comes = [&] {
    me = guest;
    bool isIn = Ask(JoinClan{clan}).answer.clan.has_value();
    me = master;
    Ask(AnswerJoinRequest{guest, false});
    return isIn;
  };
  Ask(InviteUser{guest});
  EXPECT_TRUE(comes());
  // The invitation was used up when he came in, so after being thrown out he can only ask again.
  Ask(KickPlayerFromClan{guest});
  EXPECT_FALSE(comes()) << "his invitation has served";
  Ask(InviteUser{guest});
  Pass(24 * 15);
  EXPECT_FALSE(comes()) << "nobody can read it any more";
  Ask(InviteUser{guest});
  EXPECT_TRUE(comes()) << "a new one counts again";
}

TEST_F(ClanMembershipTest, LettersTellWhatOthersHaveDecidedAboutSomebody) {
  std::string carl = SignIn("Carl"), master = SignIn("Livia"), clan = Found("Iron Geese", false);
  me = carl;
  Ask(JoinClan{clan});
  me = master;
  Ask(AnswerJoinRequest{carl, true});
  Ask(SetClanRole{carl, ClanRole::General});
  Ask(SetClanRole{carl, ClanRole::None});
  Ask(KickPlayerFromClan{carl});
  me = carl;
  std::vector<ClanActionType> told;
  for (const OnlineMessage& letter : Ask(GetOnlineMessages{}).answer.messages) {
    OnlineMessageClanAction action;
    // Letters of other kinds are passed over, and so are those whose body cannot be read as a clan
    // action.
    if (letter.messageType != OnlineMessageType::TYPE_CLAN_ACTION || !FromJson(letter.body, action)) continue;
    told.push_back(action.actionType);
    EXPECT_EQ(action.clanName, "Iron Geese");
    // For JOIN the letter names Carl himself, though Livia let him in; the other three name her,
    // as she decided them.
    EXPECT_EQ(action.clanMemberDoAction, action.actionType == ClanActionType::JOIN ? "Carl" : "Livia");
  }
  // The order in which the letters arrived does not matter here. After sorting, the expected list
  // has to follow the order of the values in the enum.
  std::ranges::sort(told);
  using enum ClanActionType;
  EXPECT_EQ(told, (std::vector{KICK, PROMOTE, DEMOTE, JOIN}));
}

TEST_F(ClanMembershipTest, WhatAClanAsksForBindsEverybodyWhoComes) {
  constexpr int ASKED = 500;
  SignIn("Marcellia", 1500, 5000);
  Ask(CreateClan{{.teamName = "The Proud Few", .minFame = ASKED}});
  // The fame is compared before the search is sent, so the server is asked about a clan only for
  // players who have too little.
  for (auto& entry : Ask(GetLeaderboard{"Power", 200}).answer.entries)
    if (entry.player.isRival && entry.player.fame < ASKED &&
        Ask(FindClans{"@" + entry.player.playerId}).answer.clans.empty())
      EXPECT_EQ(Refused(InviteUser{entry.player.playerId}), ClanRefusals::PLAYERS_FAME_TOO_LOW);
  Pass(24 * 14);
  ClanInfoData clan = Mine();
  EXPECT_GT(clan.memberCount, 5);
  for (const ClanMember& member : clan.members) {
    EXPECT_GE(member.fame, ASKED) << member.name;
    EXPECT_LE(member.inactivity, 14) << "nobody is away for longer than he is there";
  }
  // The same rule is checked for the clans at the top of the ranking, against the fame that each
  // of them asks for.
  const std::vector<ClanInfoData> ranked = Ask(GetClanLeaderboard{}).answer.clans;
  for (const ClanInfoData& other : ranked) {
    const ClanInfoData found = Ask(FindClans{"#" + other.teamId}).answer.clans.at(0);
    for (const ClanMember& member : found.members)
      EXPECT_GE(member.fame, other.minFame) << member.name << " in " << other.teamName;
  }
}

TEST_F(ClanMembershipTest, ASearchTellsAllThatItFinds) {
  SignIn("Marcellia");
  for (const ClanInfoData& clan : Ask(FindClans{}).answer.clans) EXPECT_FALSE(clan.ownerName.empty()) << clan.teamName;
  // Ranks count from zero, so at(1) is the second best and its page has to say 1.
  ClanInfoData best = Ask(GetClanLeaderboard{}).answer.clans.at(1);
  EXPECT_EQ(Ask(FindClans{"#" + best.teamId}).answer.clans.at(0).leaderboardRank, 1);
}
}  // namespace
