/*
 * Feeds the clan chat with made-up answers through ClanChat::Hear and checks what its lists and
 * its window make of them. Each test first sets the current clan, since the talk belongs to that
 * clan, then reads the result from ClanChat, from the rows of ClanChatEntry or from the screen.
 * The current clan and the player's save game are static and shared with other tests, so each test
 * that sets them puts them back to nothing at its end.
 */
#include "data/player/CurrentGame.h"
#include "data/player/UserInfo.h"
#include "data/player/UserLocalData.h"
#include "rules/clans/Clan.h"
#include "rules/clans/ClanChat.h"
#include "rules/clans/server/ChatRequests.h"
#include "services/standins/StandIns.h"
#include "support/at_windows.h"
#include "windows/clans/UIClanChat.h"

namespace {
class ClanChatListTest : public AtWindows {
  StandIns outside;
};

TEST_F(ClanChatListTest, AThousandLinesCostAScreenOfRows) {
  ClanInfoData clan;
  clan.teamId = "clan";
  clan.teamName = "The Third Legion";
  Clan::SetCurrent(clan);
  GetClanChat::Answer talk;
  // All lines carry the same time, so they must stay in the order in which they came. Up to 89
  // letters of padding make them differ in length, so rows can't be counted on to be equally long.
  for (int i = 0; i < 1200; ++i)
    talk.messages.push_back({.ID = "c" + std::to_string(i),
                             .Body = "Line " + std::to_string(i) + std::string(size_t(i % 90), 'x'),
                             .SenderID = i % 3 ? "a" : "b",
                             .SenderName = "Somebody",
                             .TimeStamp = DateTime(2026, 5, 4)});
  ClanChat::Hear(talk);
  UIClanChat& chat = UIClanChat::Of();
  chat.Open();
  Wait(1);
  auto* list = chat.object->GetInChildren<UIScrollRect>(true);
  EXPECT_EQ(list->ItemCount(), 1000) << "older ones are forgotten";
  EXPECT_LT(list->ItemObjCount(), 40);
  // A change of screen lays the list out anew, there and back, and the newest line must still be
  // in sight each time. Its padding is 1199 % 90 = 29 letters.
  for (glm::ivec2 screen : {glm::ivec2(1280, 720), {1024, 768}, {1280, 720}}) {
    Ui::Get().SetScreen(screen.x, screen.y);
    Wait(0.2f);
    EXPECT_TRUE(ScreenReader::Find("Line 1199" + std::string(1199 % 90, 'x'))) << ScreenReader::Describe();
  }
  // Jumps to the oldest end. Rows must be used again on the way, or their number would pass the
  // limit checked below.
  list->Snap(0);
  Wait(0.2f);
  EXPECT_TRUE(ScreenReader::Find("Line 200" + std::string(200 % 90, 'x'))) << ScreenReader::Describe();
  EXPECT_LT(list->ItemObjCount(), 40);
  clan.teamId = "another";
  Clan::SetCurrent(clan);
  EXPECT_TRUE(ClanChat::GetMessages().empty()) << "what the last clan said is not for this one's page";
  Clan::SetCurrent(std::nullopt);
}

TEST_F(ClanChatListTest, TheArrowsToOtherRequestsLieOnNoneOfThem) {
  Clan::SetCurrent(ClanInfoData{.teamId = "asking"});
  GetClanChat::Answer asked;
  for (int i = 0; i < 20; ++i) {
    OrbRequest& request = asked.requests.emplace_back();
    request.messageId = "r" + std::to_string(i), request.playerId = "a";
    request.totalRequested = 15, request.time = DateTime(2026, 5, 4).AddSeconds(i);
  }
  ClanChat::Hear(asked);
  UIClanChat& chat = UIClanChat::Of();
  chat.Open();
  Wait(1);
  Press("requestsTab");
  Press("upButton");
  const Area list = chat.object->GetInChildren<UIScrollRect>(true)->OnCanvas();
  for (const char* arrow : {"upButton", "downButton"}) {
    auto seen = ScreenReader::Find(arrow);
    // Stops here if an arrow is missing, because its area is read on the next line.
    ASSERT_TRUE(seen) << arrow << "\n" << ScreenReader::Describe();
    EXPECT_GE(seen->area.x, list.Right()) << arrow;
  }
  Clan::SetCurrent(std::nullopt);
}

TEST_F(ClanChatListTest, WhatOnePlayerOfADeviceHasReadIsStillNewToAnother) {
  CurrentGame::userSaveGame = std::make_shared<UserLocalData>();
  CurrentGame::User()->userID = "first";
  Clan::SetCurrent(ClanInfoData{.teamId = "readers"});
  const DateTime said(2026, 5, 4);
  ClanMember applicant;
  applicant.since = said;
  ClanChat::Hear({.messages = {{.ID = "l1", .Body = "Hail", .SenderID = "a", .TimeStamp = said}},
                  .applicants = {applicant},
                  .until = said.AddSeconds(1)});
  // One message and one applicant: both count as news.
  EXPECT_EQ(ClanChat::GetUnseenCount(), 2);
  ClanChat::UpdateChatLastSeenDate();
  EXPECT_EQ(ClanChat::GetUnseenCount(), 0);
  // The save object stays the same and just the id in it changes, so the mark of what was seen has
  // to be kept for each id.
  CurrentGame::User()->userID = "second";
  EXPECT_EQ(ClanChat::GetUnseenCount(), 2);
  Clan::SetCurrent(std::nullopt);
  CurrentGame::userSaveGame = nullptr;
}

TEST_F(ClanChatListTest, WhatIsWrittenDownLaterStandsWhereItHappenedAndWhatIsDeletedIsGone) {
  Clan::SetCurrent(ClanInfoData{.teamId = "order"});
  const DateTime noon(2026, 5, 4, 12, 0, 0);
  auto says = [&](const char* id, double seconds) {
    return MessageBody{
        .ID = id, .Body = id, .SenderID = "a", .SenderName = "Ada", .TimeStamp = noon.AddSeconds(seconds)};
  };
  // The second answer brings a line from second 10, which belongs between those of seconds 0 and
  // 20 from the first answer. Adding new lines at the end would give "first third second fourth".
  ClanChat::Hear({.messages = {says("first", 0), says("third", 20)}});
  ClanChat::Hear({.messages = {says("second", 10), says("fourth", 30)}});
  auto order = [] {
    std::string all;
    for (const ClanMessage& line : ClanChat::GetMessages()) all += line.message + " ";
    return all;
  };
  EXPECT_EQ(order(), "first second third fourth ");
  std::string names;
  for (const ClanChatEntry& entry : ClanChatEntry::OfTalk()) names += entry.name + ",";
  EXPECT_EQ(names, "Ada,,,,") << "whoever goes on is named once";
  // The deletion comes as a message of its own, with the id of the deleted line behind the last #.
  // Neither that line nor the message about it may be left in the talk.
  ClanChat::Hear(
      {.messages = {{.ID = "d", .Body = "#SYSTEM#CHAT_DELETED#second", .MessageType = ClanMessageType::ChatDeleted}}});
  EXPECT_EQ(order(), "first third fourth ");
  Clan::SetCurrent(std::nullopt);
}

TEST_F(ClanChatListTest, WhatHeIsGivenStandsBelowHisRequestAndNothingOfItInTheTalk) {
  CurrentGame::userSaveGame = std::make_shared<UserLocalData>();
  CurrentGame::User()->userID = "me";
  Clan::SetCurrent(ClanInfoData{.teamId = "gifts"});
  const DateTime noon(2026, 5, 4, 12, 0, 0);
  auto line = [&](const char* id, const std::string& body, ClanMessageType type) {
    return MessageBody{
        .ID = id, .Body = body, .SenderID = "a", .SenderName = "Ada", .TimeStamp = noon, .MessageType = type};
  };
  OrbRequest own, others;
  // His request is nine seconds older than the lines and the other one nine seconds younger, so
  // the gift at noon falls between them.
  own.messageId = "r1", own.playerId = "me", own.time = noon.AddSeconds(-9);
  others.messageId = "r2", others.playerId = "b", others.time = noon.AddSeconds(9);
  // Of the three gifts just g1 answers a request of his. g2 belongs to the request of b, and g3
  // names a request that is not in the answer, so both are left out.
  ClanChat::Hear({.messages = {line("r2", "r2#15", ClanMessageType::OrbRequest),
                               line("s1", "#SYSTEM#JOINED#Ada", ClanMessageType::System),
                               line("g1", "#SYSTEM#ORBS_DONATED#r1#3", ClanMessageType::OrbsDonated),
                               line("g2", "#SYSTEM#ORBS_DONATED#r2#3", ClanMessageType::OrbsDonated),
                               line("g3", "#SYSTEM#ORBS_DONATED#long-ago#3", ClanMessageType::OrbsDonated)},
                  .requests = {own, others}});
  EXPECT_TRUE(ClanChatEntry::OfTalk().empty());
  std::vector<std::string> shown;
  // A row for a gift has no request id and a row for a request has no text, so the two can be
  // joined and still be told apart.
  for (const ClanChatEntry& entry : ClanChatEntry::OfRequests()) shown.push_back(entry.request.messageId + entry.text);
  EXPECT_EQ(shown, (std::vector<std::string>{"r1", "Ada gave you orbs: 3", "r2"}));
  EXPECT_EQ(ClanChat::GetUnseenCount(), 1) << "what isn't shown is nothing new";
  Clan::SetCurrent(std::nullopt);
  CurrentGame::userSaveGame = nullptr;
}
}  // namespace
