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
  Clan::SetCurrent(std::nullopt);
}
}  // namespace
