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
  EXPECT_TRUE(ScreenReader::Find("Line 1199" + std::string(1199 % 90, 'x'))) << ScreenReader::Describe();
  list->Snap(0);
  Wait(0.2f);
  EXPECT_TRUE(ScreenReader::Find("Line 200" + std::string(200 % 90, 'x'))) << ScreenReader::Describe();
  EXPECT_LT(list->ItemObjCount(), 40);
  clan.teamId = "another";
  Clan::SetCurrent(clan);
  EXPECT_TRUE(ClanChat::GetMessages().empty()) << "what the last clan said is not for this one's page";
  Clan::SetCurrent(std::nullopt);
}

TEST_F(ClanChatListTest, WhatOnePlayerOfADeviceHasReadIsStillNewToAnother) {
  CurrentGame::userSaveGame = std::make_shared<UserLocalData>();
  CurrentGame::User()->userID = "first";
  Clan::SetCurrent(ClanInfoData{.teamId = "readers"});
  const DateTime said(2026, 5, 4);
  ClanChat::Hear(
      {.messages = {{.ID = "l1", .Body = "Hail", .SenderID = "a", .TimeStamp = said}}, .until = said.AddSeconds(1)});
  EXPECT_EQ(ClanChat::GetUnseenCount(), 1);
  ClanChat::UpdateChatLastSeenDate();
  EXPECT_EQ(ClanChat::GetUnseenCount(), 0);
  CurrentGame::User()->userID = "second";
  EXPECT_EQ(ClanChat::GetUnseenCount(), 1);
  Clan::SetCurrent(std::nullopt);
  CurrentGame::userSaveGame = nullptr;
}

TEST_F(ClanChatListTest, WhatIsWrittenDownLaterStandsWhereItHappenedAndWhatIsDeletedIsGone) {
  Clan::SetCurrent(ClanInfoData{.teamId = "order"});
  const DateTime noon(2026, 5, 4, 12, 0, 0);
  auto says = [&](const char* id, double seconds) {
    return MessageBody{.ID = id, .Body = id, .SenderID = "a", .TimeStamp = noon.AddSeconds(seconds)};
  };
  ClanChat::Hear({.messages = {says("first", 0), says("third", 20)}});
  ClanChat::Hear({.messages = {says("second", 10), says("fourth", 30)}});
  auto order = [] {
    std::string all;
    for (const ClanMessage& line : ClanChat::GetMessages()) all += line.message + " ";
    return all;
  };
  EXPECT_EQ(order(), "first second third fourth ");
  ClanChat::Hear(
      {.messages = {{.ID = "d", .Body = "#SYSTEM#CHAT_DELETED#second", .MessageType = ClanMessageType::ChatDeleted}}});
  EXPECT_EQ(order(), "first third fourth ");
  Clan::SetCurrent(std::nullopt);
}

TEST_F(ClanChatListTest, AGiftIsTheSameGiftWhenItsRequestIsOver) {
  CurrentGame::userSaveGame = std::make_shared<UserLocalData>();
  CurrentGame::User()->userID = "me";
  Clan::SetCurrent(ClanInfoData{.teamId = "gifts"});
  auto asks = [](const char* id, const char* who) {
    return MessageBody{.ID = id,
                       .Body = id + std::string("#15"),
                       .SenderID = who,
                       .SenderName = who,
                       .MessageType = ClanMessageType::OrbRequest};
  };
  auto gives = [](const char* id, const std::string& request) {
    return MessageBody{.ID = id,
                       .Body = "#SYSTEM#ORBS_DONATED#" + request + "#3",
                       .SenderID = "a",
                       .SenderName = "Ada",
                       .MessageType = ClanMessageType::OrbsDonated};
  };
  GetClanChat::Answer talk{.messages = {asks("r1", "me"), asks("r2", "Bert"), gives("g1", "r1"), gives("g2", "r2"),
                                        gives("g3", "long-ago")}};
  OrbRequest open;
  open.messageId = "r1", open.playerId = "me";
  talk.requests = {open};
  auto told = [] {
    std::vector<std::string> texts;
    for (const ClanChatEntry& entry : ClanChatEntry::OfTalk()) texts.push_back(entry.text);
    return std::vector(texts.end() - 3, texts.end());
  };
  const std::vector<std::string> expected{"Ada gave you orbs: 3", "Ada gave Bert orbs: 3", "Ada gave orbs: 3"};
  ClanChat::Hear(talk);
  EXPECT_EQ(told(), expected);
  ClanChat::Hear({});
  EXPECT_EQ(told(), expected);
  Clan::SetCurrent(std::nullopt);
  CurrentGame::userSaveGame = nullptr;
}
}  // namespace
