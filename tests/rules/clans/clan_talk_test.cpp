/*
 * Checks how the clan mates run by the server greet, chat, answer, give orbs and ask for them. The
 * tests sign in, join or found a clan, send requests and move the clock with Pass, because the
 * mates act as time goes by. What they did is then read back from the chat and the list of
 * donations. Their lines are keys such as CLAN_SAY_HELLO, so the tests match how a line begins.
 */
#include <set>

#include "clans_on_server.h"
#include "rules/clans/server/ChatRequests.h"

namespace {
class ClanTalkTest : public ClansOnServer {
 protected:
  // ASSERT_TRUE can stand only in a function that returns nothing, and its failure leaves this
  // helper, not the test that called it.
  void JoinMates() {
    SignIn("Marcellia");
    ASSERT_TRUE(Ask(JoinClan{Ask(FindClans{"Bread and Honour"}).answer.clans.at(0).teamId}).answer.clan);
  }
  std::vector<MessageBody> Lines(const std::string& start, DateTime since = {}) {
    std::vector<MessageBody> found;
    for (auto& line : Ask(GetClanChat{since}).answer.messages)
      if (line.Body.starts_with(start)) found.push_back(line);
    return found;
  }
  // Asking does not use the gifts up, so the sum can be taken again; a later start leaves the
  // older ones out.
  int Received(DateTime after = {}) {
    int sum = 0;
    for (auto& gift : Ask(GetMyOrbDonations{after}).answer.donations) sum += gift.amount;
    return sum;
  }
};

TEST_F(ClanTalkTest, WhoeverGreetsIsGreetedAndNobodyCanSpeakAsTheSystem) {
  JoinMates();
  Pass(0.1);
  EXPECT_EQ(Lines("#SYSTEM#JOINED#Marcellia").size(), 1u);
  EXPECT_EQ(Lines("CLAN_SAY_WELCOME").size(), 1u);
  Ask(SendClanChat{"Ciao a tutti"});
  EXPECT_TRUE(Lines("CLAN_SAY_HELLO").empty()) << "nobody answers before he has read it";
  Pass(0.1);
  ASSERT_FALSE(Lines("CLAN_SAY_HELLO").empty());
  EXPECT_FALSE(Lines("CLAN_SAY_HELLO")[0].SenderName.empty());
  // Cutting out #SYSTEM# once leaves #SYSTEM#KICKED#you, which must be cut again to KICKED#you.
  // The same object is sent twice and may make only one line.
  SendClanChat twice{"#SYS#SYSTEM#TEM#KICKED#you"};
  Ask(twice);
  Ask(twice);
  ASSERT_EQ(Lines("KICKED#you").size(), 1u);
  EXPECT_EQ(Lines("KICKED#you")[0].MessageType, ClanMessageType::Default);
}

// A win counts only when it is stated. With a negation, in each of the languages here, the answer
// is CLAN_SAY_REACTION_4, and a question gets CLAN_SAY_ANSWER unless it is about orbs.
TEST_F(ClanTalkTest, MatesAnswerWhatWasMeant) {
  JoinMates();
  const struct {
    const char *said, *answer;  // how it begins
  } talk[] = {{"We won against Alba!", "CLAN_SAY_WON"},
              {"Ich habe gewonnen", "CLAN_SAY_WON"},
              {"I just cannot win against Alba", "CLAN_SAY_REACTION_4"},
              {"Nobody has won anything today", "CLAN_SAY_REACTION_4"},
              {"I won't be here tomorrow", "CLAN_SAY_REACTION_4"},
              {"I lost all my fights today", "CLAN_SAY_REACTION_4"},
              {"My city was robbed while I slept", "CLAN_SAY_REACTION_4"},
              {"Ich habe nicht gewonnen", "CLAN_SAY_REACTION_4"},
              {"Hoy no gané nada", "CLAN_SAY_REACTION_4"},
              {"Я не выиграл", "CLAN_SAY_REACTION_4"},
              {"今日は勝てなかった", "CLAN_SAY_REACTION_4"},
              {"Why can't I attack Alba?", "CLAN_SAY_ANSWER"},
              {"誰が勝った？", "CLAN_SAY_ANSWER"},
              {"I can't find green orbs. Who has some?", "CLAN_SAY_ORBS"}};
  for (auto& [said, answer] : talk) {
    // This wait keeps answers to the sentence before out of the window that opens at then. The
    // second wait, 36 seconds, must be enough for one answer.
    Pass(0.1);
    DateTime then = server->Now();
    Ask(SendClanChat{said});
    Pass(0.01);
    auto lines = Lines("CLAN_SAY_", then);
    // Chatter comes unasked and may fall into the window.
    std::erase_if(lines, [](const MessageBody& line) { return line.Body.starts_with("CLAN_SAY_CHATTER"); });
    ASSERT_EQ(lines.size(), 1u) << said;
    EXPECT_TRUE(lines[0].Body.starts_with(answer)) << said << ": " << lines[0].Body;
  }
}

TEST_F(ClanTalkTest, MatesFillPartOfARequestWithinHoursAndMoreForWhoeverGives) {
  JoinMates();
  EXPECT_EQ(Refused(RequestOrbs{.amount = 25}), "Nobody can ask for that");
  EXPECT_TRUE(Ask(RequestOrbs{.amount = 15}).IsSuccess());
  EXPECT_EQ(Received(), 0);
  // The refusal's text is the number of whole hours left: 11 at once, and 0 after 11.5 hours,
  // which still refuses.
  EXPECT_EQ(Refused(RequestOrbs{}), "11");
  Pass(5);
  int early = Received();
  Pass(6.5);
  EXPECT_LE(early, Received());
  EXPECT_EQ(Received(), 6) << "two fifths of it";
  EXPECT_EQ(Refused(RequestOrbs{}), "0") << "more than eleven whole hours must pass";
  EXPECT_TRUE(Ask(GetMyOrbDonations{server->Now()}).answer.donations.empty()) << "each gift is taken once";

  // Somebody asks sooner or later.
  std::vector<OrbRequest> open;
  // The limit of 72 hours makes a silent clan fail the test instead of hanging it. At least one
  // hour passes here, so the player's next request comes more than twelve hours after his first.
  for (int hour = 0; hour < 72 && open.empty(); ++hour) Pass(1), open = Ask(GetClanChat{}).answer.requests;
  ASSERT_FALSE(open.empty());
  EXPECT_FALSE(Ask(DonateOrbs{open[0].messageId, {{OrbColor::PINK, OrbSize::BIG, 20}}}).answer.taken)
      << "more than he wants";
  int given = std::min(5, open[0].totalRequested - open[0].totalDonated);
  DonateOrbs gift{open[0].messageId, {{OrbColor::PINK, OrbSize::SMALL, given}}};
  EXPECT_TRUE(Ask(gift).answer.taken);
  EXPECT_TRUE(Ask(gift).answer.taken) << "the same gift, sent again";
  for (auto& request : Ask(GetClanChat{}).answer.requests)
    if (request.messageId == open[0].messageId) EXPECT_EQ(request.totalDonated, open[0].totalDonated + given);
  DateTime then = server->Now();
  Pass(0.1);
  EXPECT_EQ(Lines("CLAN_SAY_THANKS", then).size(), 1u);
  then = server->Now();
  Ask(RequestOrbs{.amount = 15});
  Pass(11);
  // Each orb given adds a twentieth to the usual two fifths: with 5 given, 15 * 0.65 = 9.75 is
  // rounded to 10, and the 15 asked for are the most he can get.
  EXPECT_EQ(Received(then), std::min(15, int(std::lround(15 * (0.4 + 0.05 * given)))));
}

TEST_F(ClanTalkTest, WhoeverAsksBeforeHisMatesComeIsGivenOrbsToo) {
  SignIn("Marcellia", 900);
  Found("The Third Legion");
  Ask(RequestOrbs{.amount = 15});
  Pass(24);
  EXPECT_GT(Received(), 0);
}

// Somebody who founds a clan and waits needs no second person.
TEST_F(ClanTalkTest, ANewClanFillsAndTalksByItself) {
  SignIn("Marcellia", 900);
  // The clan starts closed, so the first mates must apply and be let in by the founder; it is
  // opened further down.
  Found("The Third Legion", false);
  Pass(3);
  auto asked = Ask(GetClanChat{}).answer.applicants;
  ASSERT_FALSE(asked.empty());
  EXPECT_GT(asked[0].power, 300);
  EXPECT_EQ(Ask(AnswerJoinRequest{asked[0].playFabPlayerId, true}).answer.clan->memberCount, 2);
  Ask(ModifyClanData{{.teamName = "The Third Legion", .isOpen = true}});
  Pass(24 * 14);
  EXPECT_GT(Mine().memberCount, 7);
  EXPECT_GT(Lines("CLAN_SAY_").size(), 10u);
  auto chatter = Lines("CLAN_SAY_CHATTER");
  EXPECT_EQ(std::ranges::adjacent_find(chatter, {}, &MessageBody::Body), chatter.end()) << "what another has just said";
  std::set<std::pair<std::string, std::string>> said;
  for (auto& line : chatter)
    EXPECT_TRUE(said.emplace(line.SenderName, line.Body).second) << line.SenderName << " repeats " << line.Body;
  const std::set<std::string> successes{"CLAN_SAY_CHATTER_2", "CLAN_SAY_CHATTER_5", "CLAN_SAY_CHATTER_9",
                                        "CLAN_SAY_CHATTER_11"};
  auto talk = Lines("CLAN_SAY_");
  for (size_t i = 1; i < talk.size(); ++i)
    if (successes.contains(talk[i - 1].Body))
      EXPECT_FALSE(talk[i].Body.starts_with("CLAN_SAY_REACTION")) << "nobody laughs at " << talk[i - 1].Body;
  EXPECT_EQ(Mine().ownerName, "Marcellia");

  Ask(RequestOrbs{});
  Pass(11);
  EXPECT_FALSE(Lines("#SYSTEM#ORBS_DONATED").empty());
  // Mine is asked once, so the loop goes over the members as they were before the first was thrown
  // out. The old donation lines must still name their givers afterwards.
  for (const ClanMember& member : Mine().members)
    if (member.playFabPlayerId != me) Ask(KickPlayerFromClan{member.playFabPlayerId});
  EXPECT_EQ(Mine().memberCount, 1);
  for (auto& line : Lines("#SYSTEM#ORBS_DONATED")) EXPECT_FALSE(line.SenderName.empty()) << "nobody gave that";
}
}  // namespace
