/*
 * Checks the lists that the staff edit as a whole: live events, news, events of the Arena and
 * campaigns. A page gathers changes until a press sends them, and the tests then look at the
 * page's row, at the server's copy or at the player's game after its next start. Where two writers
 * or a lost answer are concerned, the server is written to directly or the network is cut, since
 * the page must tell its own earlier sending from somebody else's.
 */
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
  // An event that is not there gives "none", so the wait ends and the comparison names the trouble
  // instead of running out of time.
  LiveEventContentDownloader::Instance->DownloadLiveEvent(
      {.eventId = "WinterFeast"}, [&](const auto& event) { title = event ? event->m_titleKey : "none"; });
  ASSERT_TRUE(PassUntil([&] { return !title.empty(); }));
  EXPECT_EQ(title, "EVENT_SUMMERGAMES");
}

TEST_F(StaffTest, ACampaignTakesDatesAndCountriesAsPeopleWriteThemAndIsForgottenByAllWhoWereInIt) {
  ASSERT_TRUE(BothAreThere());
  // The campaign must be active beforehand, or its absence at the end would prove nothing.
  ASSERT_TRUE(CampaignsManager::IsAbFeatureActive(CampaignTypes::PiggyBank));
  ASSERT_TRUE(OpensPage("", "Campaigns"));
  std::shared_ptr<CampaignsManagementScene> shipped;
  // Each campaign of the list must pass the form's own check as it stands. One that did not could
  // never be sent after a change to something else in it.
  CampaignsManagementScene::Load([&](auto scene) { shipped = scene; });
  ASSERT_TRUE(PassUntil([&] { return bool(shipped); }));
  for (const Campaign& campaign : shipped->All())
    EXPECT_EQ(CampaignsManagementEditCampaign::CheckErrors(*shipped, campaign), std::vector<std::string>())
        << campaign.m_id << " could not be changed";
  PressIn("Savings", "Edit");
  // All three mean the sixth of May, as the last one shows: the month comes first, and 8:30 PM is
  // 20:30. The field always shows them in one form, so the 13/13 below has no month to stand for.
  for (const char* written : {"5/6/2026 8:30 PM", "05/06/2026 20:30", "2026-05-06T20:30:00Z"}) {
    Row("Start, UTC").write(written);
    EXPECT_EQ(Row("Start, UTC").value(), "05/06/2026 20:30:00") << written;
  }
  EXPECT_THROW(Row("Start, UTC").write("13/13/2026 8:30"), Cheats::Fault);
  PressIn("For whom", "Open");
  // Refused are an unknown country, an empty entry after the last semicolon, and a comma in place
  // of the semicolon.
  for (const char* written : {"ES;XX", "ES;", "ES, NZ"})
    EXPECT_THROW(Row("These countries").write(written), Cheats::Fault) << written;
  Row("These countries").write("ES;NZ");
  EXPECT_EQ(Row("These countries").value(), "ES;NZ");
  Row("These countries").write("");
  Panel::Back();
  // "nan" can pass for a number when text is read, and no comparison with it holds. The field
  // takes it here, so the check of the probabilities has to mark it.
  Row("Group 0: chance").write("nan");
  EXPECT_TRUE(Has("<color=loss>Content probabilities"));
  PressIn("Every week", "Switch");
  EXPECT_THROW(Row("From this hour").write("soon"), Cheats::Fault);
  Row("Until this hour").write("20:30");
  EXPECT_EQ(Row("Until this hour").value(), "20:30");
  Panel::Back();

  PressIn("Savings", "Force delete");
  PressIn("", "Yes");
  // A deleted campaign keeps its row, and its last button turns into "Keep". That change is the
  // sign to go on and start the player's game.
  ASSERT_TRUE(PassUntil([] { return Row("Savings").buttons.back().label == "Keep"; }));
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
  // Written past the open page, which still knows only the list it was opened with.
  server.Serve(StaffDesk::Get().Id(), "SetTitleData", ToJson(SetTitleData{"News", theirs}));
  // Returns what the server holds after the press. An entry that is missing reads as an empty
  // string here, so "" means that the game's own list is in force.
  auto goesBack = [&] {
    PressIn("News, not sent yet", "The game's own");
    PressIn("", "Yes");
    GetTitleData::Answer answer;
    FromJson(server.Serve("", "GetTitleData", ToJson(GetTitleData{{"News"}})).answer, answer);
    return answer.data["News"];
  };
  EXPECT_EQ(goesBack(), theirs);
  Panel::Back();
  // Opening the page again lets it read the other list. Going back is then a decision about
  // something that was seen, and it goes through.
  PressIn("News", "Open");
  ASSERT_TRUE(PassUntil([] { return Page()->title == "News"; }));
  EXPECT_EQ(goesBack(), "");
}

TEST_F(StaffTest, AnEventOfTheArenaIsSentOnlyWithDatesAndAKindThatPlayersGamesRead) {
  ASSERT_TRUE(BothAreThere());
  ASSERT_TRUE(OpensPage("Events", "Events of the Arena"));
  // Gives back what stood in the field, so that the caller can restore it. Otherwise a wrong
  // startDate would still be there when endDate is tried, and the refusal would prove nothing
  // about endDate.
  auto writes = [&](const char* field, const std::string& text) {
    PressIn("0  ", "Open");
    std::string before = Row(field).value();
    Row(field).write(text);
    Panel::Back();
    return before;
  };
  // One text serves for all three: it is no date in a form that is read here, and no kind of event
  // either.
  for (const char* field : {"startDate", "endDate", "eventType"}) {
    std::string before = writes(field, "24.12.2026");
    EXPECT_THROW(PressIn("Events of the Arena, not", "Send"), Cheats::Fault) << field;
    writes(field, before);
  }
  writes("endDate", "2030-12-24");
  PressIn("Events of the Arena, not", "Send");
  EXPECT_EQ(Page()->unsent(), "");
}

// Adds what the tests of sending lists share: a change of one title, and a gap in the network that
// swallows an answer.
class EventsListTest : public StaffTest {
 protected:
  static constexpr const char* LIST = "Live events, not sent yet";
  void Renames(const std::string& event, const std::string& title) {
    PressIn(event, "Open");
    Row("m_titleKey").write(title);
    Panel::Back();
  }
  // To be called after a press that was sent with a delayed answer. The gap of three seconds is
  // longer than the delay of one second that the callers set, so the answer falls into it.
  void LosesAnswer() {
    game->Outside().network.SetUp(false);
    Pass(3);
    game->Outside().network.SetUp(true);
  }
};

TEST_F(EventsListTest, IsToldToHaveArrivedWhenItIsSentAgainAfterItsAnswerGotLost) {
  ASSERT_TRUE(BothAreThere());
  ASSERT_TRUE(OpensPage("", "Live events"));
  Renames("3  WinterFeast", "EVENT_SUMMERGAMES");
  StaffsWay().delay = 1;
  // Presses the button twice, with the network down after the first press and up after the second.
  // An empty sure stands for a button that asks no question first.
  auto pressesTwice = [&](const char* button, const char* sure) {
    for (bool arrives : {false, true}) {
      PressIn(LIST, button);
      if (*sure) PressIn("", sure);
      game->Outside().network.SetUp(arrives);
      Pass(4);
      game->Outside().network.SetUp(true);
    }
  };
  pressesTwice("Send", "");
  EXPECT_EQ(Row(LIST).value(), "0 changes");
  EXPECT_TRUE(ScreenReader::Find("Sent. Players have it after their next start")) << ScreenReader::Describe();
  // At the second press the server may already hold just what is to be written. The page must know
  // this for its own work and not report a change by somebody else.
  pressesTwice("The game's own", "Yes");
  EXPECT_FALSE(ScreenReader::Find("Somebody else has changed it meanwhile; open it again")) << ScreenReader::Describe();
}

TEST_F(EventsListTest, CanBeTakenBackAfterItsAnswerGotLost) {
  ASSERT_TRUE(BothAreThere());
  ASSERT_TRUE(OpensPage("", "Live events"));
  Renames("3  WinterFeast", "EVENT_SUMMERGAMES");
  StaffsWay().delay = 1;
  PressIn(LIST, "Send");
  LosesAnswer();
  // The old title is back, but the page cannot know whether the server took the new one. So this
  // counts as 1 change and can be sent, where a comparison with the list as first read would find
  // 0.
  Renames("3  WinterFeast", "EVENT_WINTERFEAST");
  EXPECT_EQ(Row(LIST).value(), "1 change") << "players may have the other one";
  PressIn(LIST, "Send");
  Pass(4);
  // Opens the page anew, so that the title comes from the server and not from what was written
  // here.
  ASSERT_TRUE(OpensPage("", "Live events"));
  PressIn("3  WinterFeast", "Open");
  EXPECT_EQ(Row("m_titleKey").value(), "EVENT_WINTERFEAST");
}

TEST_F(EventsListTest, CanBeSentAgainWhileTheServerAnswers) {
  ASSERT_TRUE(BothAreThere());
  ASSERT_TRUE(OpensPage("", "Live events"));
  StaffsWay().delay = 2;
  // The second list goes off within the two seconds in which the first has no answer. It holds
  // another event, so it is no repetition, and neither change may be lost.
  for (const char* event : {"3  WinterFeast", "2  OldLions"}) {
    Renames(event, "EVENT_SUMMERGAMES");
    PressIn(LIST, "Send");
  }
  Pass(8);
  EXPECT_EQ(Row(LIST).value(), "0 changes");
}

TEST_F(EventsListTest, CampaignsReachPlayersAtOnceWhoDrawAnewOnceHoweverOftenAChangeIsSent) {
  ASSERT_TRUE(BothAreThere());
  // Loads the campaigns anew at each call, so the result is the sent state and not that of the
  // open form. The name has to exist, as the place found is read without a check.
  auto find = [&](const std::string& name) {
    std::optional<Campaign> found;
    CampaignsManagementScene::Load(
        [&](auto scene) { found = *std::ranges::find(scene->All(), name, &Campaign::m_descriptiveName); });
    PassUntil([&] { return found.has_value(); });
    return *found;
  };
  int version = find("Savings").m_version;
  ASSERT_TRUE(OpensPage("", "Campaigns"));
  StaffsWay().delay = 1;
  // Both rounds write the same chances, which add up to 1 (0.3333333 + 0.6666667). The first loses
  // its answer and the second repeats it, so the version must be one higher after both and not
  // two.
  for (bool arrives : {false, true}) {
    PressIn("Savings", "Edit");
    Row("Group 0: chance").write("0.3333333");
    Row("Group 1: chance").write("0.6666667");
    PressIn("Version", "Update");
    Pass(1);
    if (!arrives) LosesAnswer();
    Pass(3);
    EXPECT_EQ(find("Savings").m_version, version + 1);
  }
  // Stopping sends a change as well, but leaves the version alone. While it waits for its answer a
  // second stop is refused, so the other campaign still runs at the end.
  PressIn("Savings", "Stop");
  EXPECT_THROW(PressIn("Orders in the fight", "Stop"), Cheats::Fault) << "one after the other";
  Pass(3);
  EXPECT_FALSE(find("Savings").m_isRunning);
  EXPECT_EQ(find("Savings").m_version, version + 1);
  EXPECT_TRUE(find("Orders in the fight").m_isRunning);
}

TEST_F(StaffTest, TheCalendarHasALaneForEventsAndOneForOffersAndTurnsWithTheArrowKeys) {
  ASSERT_TRUE(BothAreThere());
  // From 28 January to 3 February of the next year: the span crosses the end of a month, so it
  // must appear on two pages of the calendar.
  DateTime january(CurrentGame::ServerTime().Year() + 1, 1, 28, 20), february = january.AddDays(6);
  CampaignCollection all;
  auto add = [&](CampaignTypes type, const char* name, int priority) {
    Campaign& made = all.m_campaigns.emplace_back();
    made.m_id = made.m_descriptiveName = name;
    made.m_type = type;
    made.m_isRunning = true;
    made.m_priority = priority;
    made.m_startDate = Campaign::WriteDate(january), made.m_endDate = Campaign::WriteDate(february);
    made.m_groups.emplace_back().m_contentJson = R"({"m_liveEventId": "WinterFeast"})";
  };
  add(CampaignTypes::LiveEvent, "Feast", 0);
  // Two offers of priority 0 share the first tier at the same time, which gives "TIER1" and
  // "[ERROR]TIER1"; the one of priority 1 gives "TIER2". All three stand in one cell, beside that
  // of the event.
  for (int priority : {0, 0, 1}) add(CampaignTypes::Offer, priority ? "Swords" : "Helmets", priority);
  BackendServer& server = game->Outside().backend.Server();
  // The present list is read first because it is handed over together with the new one.
  GetTitleData::Answer now;
  FromJson(server.Serve("", "GetTitleData", ToJson(GetTitleData{{CampaignsManager::KEY}})).answer, now);
  server.Serve(StaffDesk::Get().Id(), "SetTitleData",
               ToJson(SetTitleData{CampaignsManager::KEY, ToJson(all), {now.data[CampaignsManager::KEY]}}));
  ASSERT_TRUE(OpensPage("Events", "Events' calendar"));
  auto cells = [](DateTime day) {
    std::vector<std::string> texts;
    for (auto& button : Row(day.Format("d dddd M")).buttons) texts.push_back(button.label);
    return texts;
  };
  auto turns = [&](Key key) {
    Input::Get().KeyDown(key);
    Pass(0.1);
    Input::Get().KeyUp(key);
    Pass(0.3);
  };
  // The number of pages from this month to next January: in October 12 + 1 - 10 = 3, in December
  // 1.
  int months = (january.Year() - CurrentGame::ServerTime().Year()) * 12 + 1 - CurrentGame::ServerTime().Month();
  for (int i = 0; i < months; ++i) turns(Key::Right);
  const std::vector<std::string> both{"SPE", "EventOffer - TIER1 - [ERROR]TIER1 - TIER2"};
  EXPECT_EQ(cells(january), both);
  EXPECT_EQ(cells(january.AddDays(-1)), std::vector<std::string>());
  turns(Key::Right);
  // The page of February still shows 28 January, which the loop below reads, but does not reach
  // back to the 25th.
  EXPECT_FALSE(Has(DateTime(january.Year(), 1, 25).Format("d dddd M")));
  for (DateTime day : {january, february}) EXPECT_EQ(cells(day), both) << day.ToIso();
  EXPECT_EQ(cells(february.AddDays(1)), std::vector<std::string>());
  turns(Key::Left);
  PressIn(january.Format("d dddd M"), both[1]);
  EXPECT_TRUE(Has("Offer Tier2 Swords"));
}
}  // namespace
