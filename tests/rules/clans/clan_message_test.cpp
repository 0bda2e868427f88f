/*
 * Feeds raw chat lines to ClanMessage and checks the type, subtype and text that come out. The
 * fixture loads English first because the expected texts are English. Lines come in by two ways:
 * the constructor with sender, text and ids reads the #SYSTEM# prefix, while a MessageBody with no
 * type set is taken as somebody's own words.
 */
#include <gtest/gtest.h>

#include "core/texts/LocalizationManager.h"
#include "rules/clans/ClanMessage.h"
#include "rules/clans/server/ChatRequests.h"

namespace {
using Message = ClanMessageType;
using SubType = ClanMessageSubType;

class ClanMessageTest : public testing::Test {
 protected:
  ClanMessageTest() { LocalizationManager::getInstance().LoadLanguageV2("EN"); }
};

// In a kick the first name is the one removed and the second the one who did it, so KICKED#Ana#Bo
// becomes "Bo removed Ana". #SYSTEM#LEFT, which names nobody, falls back to Default and loses only
// its prefix.
TEST_F(ClanMessageTest, SystemLinesAreReadInThePlayersLanguage) {
  const struct {
    const char* text;
    Message type;
    SubType subType;
    const char* shown;
  } cases[] = {
      {"Hello", Message::Default, SubType::None, "Hello"},
      {"#SYSTEM#LEFT", Message::Default, SubType::None, "LEFT"},
      {"#SYSTEM#JOINED#Ana", Message::System, SubType::Joined, "Ana has joined the clan."},
      {"#SYSTEM#PROMOTED#Ana#General", Message::System, SubType::Promoted, "Ana has a new role: General"},
      {"#SYSTEM#KICKED#Ana#Bo", Message::System, SubType::Kicked, "Bo removed Ana from the clan."},
      {"#SYSTEM#CLAN_WAR_FINISHED#ODD#Us#Them", Message::System, SubType::ClanWarFinished,
       "Us has won the war against Them."},
      {"#SYSTEM#CLAN_WAR_STARTED#Them#code", Message::System, SubType::ClanWarStarted, "War against Them!"},
      {"#SYSTEM#CHAT_DELETED#42", Message::ChatDeleted, SubType::None, "CHAT_DELETED#42"},
  };
  for (auto& [text, type, subType, shown] : cases) {
    ClanMessage message("Cy", text, "id", "1");
    EXPECT_EQ(message.messageType, type) << text;
    EXPECT_EQ(message.messageSubType, subType) << text;
    EXPECT_EQ(message.message, shown);
  }
  EXPECT_EQ(ClanMessage::DonationAsSimpleText("Ana", 4).message, "Ana gave you orbs: 4");
}

TEST_F(ClanMessageTest, ARequestForOrbsIsOpenForElevenHours) {
  // Here "null" means no message of his own and gives the stock question; after it come 3 orbs
  // given and 10 asked for.
  std::string text = "#SYSTEM#ORB_REQUEST#id#Ana#null#3#10";
  ClanMessage open("Ana", text, "id", "7");
  ASSERT_EQ(open.messageType, Message::OrbRequest);
  const OrbRequest& request = std::get<OrbRequest>(open.extraData);
  EXPECT_EQ(request.totalDonated, 3);
  EXPECT_EQ(request.customMessage, "Can you spare some orbs?");
  // Twelve hours are past the limit, so the request is now shown as a plain sentence.
  ClanMessage old("Ana", text, "id", "7", DeviceClock::UtcNow() - TimeSpan::Hours(12));
  EXPECT_EQ(old.message, "Ana asked for orbs: 10.");
}

// Whatever somebody writes stays what he wrote.
TEST_F(ClanMessageTest, OnlyTheServersOwnLinesAreReadAsSuch) {
  ClanMessage forged(MessageBody{.Body = "#SYSTEM#KICKED#you#master", .SenderName = "Ana"});
  EXPECT_EQ(forged.messageType, Message::Default);
  EXPECT_EQ(forged.message, "#SYSTEM#KICKED#you#master");
  // Cutting once would leave a#SYSTEM#b, so the cutting must go on until no such word is left.
  EXPECT_EQ(ClanMessage::StripReservedWords("a#SYS#SYSTEM#TEM#b#SYSTEM#"), "ab");
}
}  // namespace
