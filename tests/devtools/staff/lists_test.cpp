#include "devtools/staff/CampaignsManagementEditCampaign.h"
#include "devtools/staff/staff_fixture.h"
#include "rules/events/LiveEventContentDownloader.h"
#include "rules/shop/CampaignsManager.h"

namespace {
TEST_F(StaffTest, ALiveEventThatWasChangedReachesThePlayerAtHisNextStart) {
  ASSERT_TRUE(BothAreThere());
  ASSERT_TRUE(OpensPage("", "Live events"));
  auto sends = [&](const std::string& title) {
    PressIn("3  WinterFeast", "Open");
    Row("m_titleKey").write(title);
    Panel::Back();
    PressIn("Live events, not sent yet", "Send");
  };
  EXPECT_THROW(sends("EVENT_WINTERFEST"), Cheats::Fault) << "there is no such text";
  sends("EVENT_SUMMERGAMES");
  ASSERT_TRUE(PassUntil([] { return Row("Live events, not sent yet").value() == "0 changes"; }));
  ASSERT_TRUE(ComesToCity());
  std::string title;
  LiveEventContentDownloader::Instance->DownloadLiveEvent(
      {.eventId = "WinterFeast"}, [&](const auto& event) { title = event ? event->m_titleKey : "none"; });
  ASSERT_TRUE(PassUntil([&] { return !title.empty(); }));
  EXPECT_EQ(title, "EVENT_SUMMERGAMES");
}

TEST_F(StaffTest, ACampaignTakesDatesAndCountriesAsPeopleWriteThemAndIsForgottenByAllWhoWereInIt) {
  ASSERT_TRUE(BothAreThere());
  ASSERT_TRUE(CampaignsManager::IsAbFeatureActive(CampaignTypes::PiggyBank));
  ASSERT_TRUE(OpensPage("", "Campaigns"));
  std::shared_ptr<CampaignsManagementScene> shipped;
  CampaignsManagementScene::Load([&](auto scene) { shipped = scene; });
  ASSERT_TRUE(PassUntil([&] { return bool(shipped); }));
  for (const Campaign& campaign : shipped->All())
    EXPECT_EQ(CampaignsManagementEditCampaign::CheckErrors(*shipped, campaign), std::vector<std::string>())
        << campaign.m_id << " could not be changed";
  PressIn("Savings", "Edit");
  for (const char* written : {"5/6/2026 8:30 PM", "05/06/2026 20:30", "2026-05-06T20:30:00Z"}) {
    Row("Start, UTC").write(written);
    EXPECT_EQ(Row("Start, UTC").value(), "05/06/2026 20:30:00") << written;
  }
  EXPECT_THROW(Row("Start, UTC").write("13/13/2026 8:30"), Cheats::Fault);
  PressIn("For whom", "Open");
  EXPECT_THROW(Row("These countries").write("ES;XX"), Cheats::Fault);
  Row("These countries").write("ES;NZ");
  EXPECT_EQ(Row("These countries").value(), "ES;NZ");
  Row("These countries").write("");
  Panel::Back();
  Row("Group 0: chance").write("nan");
  EXPECT_TRUE(Has("<color=loss>Content probabilities"));
  Row("Group 0: chance").write("0.5");  // too little for who is in it, but all can forget it
  Panel::Back();

  PressIn("Savings", "Force delete");
  PressIn("", "Yes");
  PressIn("Campaigns, not sent yet", "Send");
  ASSERT_TRUE(PassUntil([] { return Row("Campaigns, not sent yet").value() == "0 changes"; }));
  ASSERT_TRUE(ComesToCity());
  EXPECT_FALSE(CampaignsManager::IsAbFeatureActive(CampaignTypes::PiggyBank));
  EXPECT_TRUE(CampaignsManager::IsAbFeatureActive(CampaignTypes::Targeting)) << "the others stay";
}

TEST_F(StaffTest, WhoeverGoesBackToTheGamesOwnListLosesNothingThatSomebodyElseHasSentMeanwhile) {
  ASSERT_TRUE(BothAreThere());
  Cheats::Do("Menu", {"For all players"});
  Pass(0.5);
  PressIn("News", "Open");
  ASSERT_TRUE(PassUntil([] { return Page()->title == "News"; }));
  BackendServer& server = game->Outside().backend.Server();
  const std::string theirs = "{\"id\":\"theirs\"}";
  server.Serve(StaffDesk::Get().Id(), "SetTitleData", ToJson(SetTitleData{"News", theirs}));
  auto goesBack = [&] {
    PressIn("News, not sent yet", "The game's own");
    PressIn("", "Yes");
    GetTitleData::Answer answer;
    FromJson(server.Serve("", "GetTitleData", ToJson(GetTitleData{{"News"}})).answer, answer);
    return answer.data["News"];
  };
  EXPECT_EQ(goesBack(), theirs);
  Panel::Back();
  PressIn("News", "Open");
  ASSERT_TRUE(PassUntil([] { return Page()->title == "News"; }));
  EXPECT_EQ(goesBack(), "");
}

TEST_F(StaffTest, AnEventOfTheArenaIsSentOnlyWithDatesAndAKindThatPlayersGamesRead) {
  ASSERT_TRUE(BothAreThere());
  ASSERT_TRUE(OpensPage("Events", "Events of the Arena"));
  auto writes = [&](const char* field, const std::string& text) {
    PressIn("0  ", "Open");
    std::string before = Row(field).value();
    Row(field).write(text);
    Panel::Back();
    return before;
  };
  for (const char* field : {"startDate", "endDate", "eventType"}) {
    std::string before = writes(field, "24.12.2026");
    EXPECT_THROW(PressIn("Events of the Arena, not", "Send"), Cheats::Fault) << field;
    writes(field, before);
  }
  writes("endDate", "2030-12-24");
  PressIn("Events of the Arena, not", "Send");
  EXPECT_EQ(Page()->unsent(), "");
}

TEST_F(StaffTest, AListWhoseAnswerGotLostIsToldToHaveArrivedWhenItIsSentAgain) {
  ASSERT_TRUE(BothAreThere());
  ASSERT_TRUE(OpensPage("", "Campaigns"));
  PressIn("Savings", "Stop");
  StaffsWay().delay = 1;
  auto pressesTwice = [&](const char* button, const char* sure) {
    for (bool arrives : {false, true}) {
      PressIn("Campaigns, not sent yet", button);
      if (*sure) PressIn("", sure);
      game->Outside().network.SetUp(arrives);
      Pass(4);
      game->Outside().network.SetUp(true);
    }
  };
  pressesTwice("Send", "");
  EXPECT_EQ(Row("Campaigns, not sent yet").value(), "0 changes");
  EXPECT_TRUE(ScreenReader::Find("Sent. Players have it after their next start")) << ScreenReader::Describe();
  pressesTwice("The game's own", "Yes");
  EXPECT_FALSE(ScreenReader::Find("Somebody else has changed it meanwhile; open it again")) << ScreenReader::Describe();
}

TEST_F(StaffTest, AListWhoseAnswerGotLostCanBeTakenBack) {
  ASSERT_TRUE(BothAreThere());
  ASSERT_TRUE(OpensPage("", "Campaigns"));
  auto sends = [&] { PressIn("Campaigns, not sent yet", "Send"); };
  PressIn("Savings", "Stop");
  StaffsWay().delay = 1;
  sends();
  game->Outside().network.SetUp(false);
  Pass(3);
  game->Outside().network.SetUp(true);
  PressIn("Savings", "Start");
  EXPECT_EQ(Row("Campaigns, not sent yet").value(), "1 change") << "players may have the other one";
  sends();
  Pass(4);
  std::shared_ptr<CampaignsManagementScene> onServer;
  CampaignsManagementScene::Load([&](auto scene) { onServer = scene; });
  ASSERT_TRUE(PassUntil([&] { return bool(onServer); }));
  EXPECT_TRUE(std::ranges::find(onServer->All(), "Savings", &Campaign::m_descriptiveName)->m_isRunning);
}

TEST_F(StaffTest, AListThatIsChangedWhileTheServerAnswersCanBeSentAtOnce) {
  ASSERT_TRUE(BothAreThere());
  ASSERT_TRUE(OpensPage("", "Campaigns"));
  StaffsWay().delay = 2;
  for (const char* campaign : {"Savings", "Orders in the fight"}) {
    PressIn(campaign, "Stop");
    PressIn("Campaigns, not sent yet", "Send");
  }
  Pass(8);
  EXPECT_EQ(Row("Campaigns, not sent yet").value(), "0 changes");
}

// A new version lets them draw.
TEST_F(StaffTest, PlayersDrawAnewOnceWhenACampaignChangesHoweverOftenItIsSent) {
  ASSERT_TRUE(BothAreThere());
  auto versions = [&] {
    std::map<std::string, int> found;
    CampaignsManagementScene::Load([&](auto scene) {
      for (const Campaign& campaign : scene->All()) found[campaign.m_descriptiveName] = campaign.m_version;
    });
    PassUntil([&] { return !found.empty(); });
    return found;
  };
  auto expected = versions();
  ++expected["Savings"];
  ASSERT_TRUE(OpensPage("", "Campaigns"));
  auto sends = [&] { PressIn("Campaigns, not sent yet", "Send"); };
  PressIn("Savings", "Edit");
  Row("Group 0: chance").write("0.3333333");
  Row("Group 1: chance").write("0.6666667");
  Panel::Back();
  StaffsWay().delay = 1;
  sends();
  game->Outside().network.SetUp(false);
  Pass(3);
  game->Outside().network.SetUp(true);
  StaffsWay().delay = 0;
  sends();
  EXPECT_EQ(versions(), expected);
  PressIn("Orders in the fight", "Stop");
  sends();
  EXPECT_EQ(versions(), expected);
}
}  // namespace
