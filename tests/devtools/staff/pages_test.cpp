/*
 * Works the staff's pages by their buttons and rows as a staff member would, and checks that
 * nothing he writes or presses gets lost, doubled or misplaced while the server is slow. Several
 * tests set a delay on the staff's connection, act before the answer can have come, then let
 * enough time pass for it to arrive and look at the page again. Pages are found by title and rows
 * by part of their text, so the tests depend on those words. One test takes the other side and
 * sends the staff's requests over the player's own connection.
 */
#include "devtools/staff/CampaignsManagementEditCampaign.h"
#include "devtools/staff/OfferConfiguratorScene.h"
#include "devtools/staff/staff_fixture.h"
#include "online/server/SnapshotRequests.h"
#include "rules/messages/server/StaffMessages.h"

namespace {
TEST_F(StaffTest, WhatIsWrittenWhileTheServerAnswersIsKept) {
  ASSERT_TRUE(BothAreThere());
  SaveGameManager::Instance->snapshots.SendSnapshot(true);
  Pass(2);
  ASSERT_TRUE(OpensFile());
  // A reference, so each later assignment slows or frees the same connection: 2 while sending, 0
  // for the way to the offer, 2 again for its creation.
  double& delay = StaffsWay().delay;
  ChangesHardCoins();
  delay = 2;
  SendsIt();
  PressIn("City of", "Game");
  PressIn("resources", "Open");
  // The send that carries 777 is still on its way when 888 is written. Its answer falls into the
  // next wait and must not put the row back to what was sent.
  Row("HARD_COIN").write("888");
  Pass(6);
  EXPECT_EQ(Row("HARD_COIN").value(), "888");
  // Written after the answer. Back in the file, 888 and 889 are one change, as both concern the
  // same resource, and the 777 already sent no longer counts.
  Row("HARD_COIN").write("889");
  Panel::Back();
  Panel::Back();
  EXPECT_EQ(Row("Not sent yet").value(), "1 change");
  SendsIt();
  ASSERT_TRUE(PassUntil([] { return Row("Not sent yet").value() == "0 changes"; }));

  PressIn("More", "Save recovery");
  ASSERT_TRUE(PassUntil([] { return Page()->title == "Save recovery"; }));
  PressIn("", "Send");
  PressIn("", "Yes");
  // The recovery has just been sent and the delay is still 2, so this edit is made and saved
  // before the answer. An answer that put the page back to what was sent would wipe out the
  // refreshed training.
  PressIn("", "Edit");
  PressIn("", "Refresh training");
  PressIn("", "Save");
  Pass(3);
  Panel::Back();
  EXPECT_TRUE(Has("<color=orange>Training refreshed")) << "not what was sent before";

  delay = 0;
  OfferConfiguratorScene::Open();
  ASSERT_TRUE(PassUntil([] { return Page()->title == "Offers"; }));
  PressIn("Layout", "Choose");
  PressIn("ITEMSSCROOL", "Take");
  Row("Name").write("Blades");
  PressIn("Items", "Add");
  Row("Hard coins").write("100");
  PressIn("Not validated", "Validate");
  delay = 2;
  PressIn("Valid", "Create");
  Pass(2);
  EXPECT_THROW(PressIn("Valid", "Create"), Cheats::Fault) << "it is on its way";
  // The creation under way carries 100. Its answer has to bring the new id without touching the
  // 200 written since, and the offer must then count as unsent, because the server has the older
  // price.
  Row("Hard coins").write("200");
  Pass(8);
  EXPECT_EQ(Row("Id").value(), "blades");
  EXPECT_EQ(Row("Hard coins").value(), "200");
  EXPECT_FALSE(Page()->unsent().empty());
  // The list arrives through a callback, so the count is waited for. Exactly 1 shows that the
  // refused second press made no offer either.
  int64_t made = 0;
  OfferConfiguratorScene::GetAllOffers(
      [&](const auto& all) { made = std::ranges::count(all, "Blades", &GameOfferContent::offerName); });
  ASSERT_TRUE(PassUntil([&] { return made > 0; }));
  EXPECT_EQ(made, 1) << "pressed twice";
}

TEST_F(StaffTest, ThePlayersAccountMayNothingOfThis) {
  // Nobody signs in as staff here, and the requests below go over the player's own connection.
  ASSERT_TRUE(ComesToCity());
  ASSERT_TRUE(PassUntil([] { return QevOnlineManager::Instance->IsReady(); }));
  int refused = 0;
  // The comparison adds 1 or 0. Only this very message counts, so a request that failed for
  // another reason would leave the sum below the 6 requests sent.
  auto counts = [&](const auto& result) { refused += result.error.message == "Only the staff may do that"; };
  Backend& backend = Services::Get().backend;
  std::string id = CurrentGame::UserId();
  backend.Ask(SendOnlineMessage{}, counts);
  backend.Ask(GetRecoveryData{id}, counts);
  backend.Ask(ReplaceCity{.playerId = id}, counts);
  backend.Ask(PurgeUploadedFiles{id}, counts);
  backend.Ask(FindPlayers{"a"}, counts);
  backend.Ask(SetPlayerStanding{id, {}}, counts);
  Pass(1);
  EXPECT_EQ(refused, 6);
  EXPECT_THROW(UsersMaintenanceOperationsMenu::Open(id), Cheats::Fault);
}

TEST_F(StaffTest, AnAnswerThatComesLateOpensNoPageOverAnother) {
  ASSERT_TRUE(BothAreThere());
  Cheats::Do("Menu", {"Staff"});
  // Half a second after the file is asked for, its answer is still on the way and the other page
  // opens first. The 8 seconds after that leave it ample time to come.
  StaffsWay().delay = 2;
  UsersMaintenanceOperationsMenu::Open(CurrentGame::UserId());
  Pass(0.5);
  Cheats::Do("Menu", {"Gladiators"});
  Pass(8);
  EXPECT_EQ(Page()->title, "Gladiators");
}

TEST_F(StaffTest, AGroupTakesOnlyContentThatWasFoundValidAsItStands) {
  ASSERT_TRUE(BothAreThere());
  std::shared_ptr<CampaignsManagementScene> scene;
  CampaignsManagementScene::Load([&](auto loaded) { scene = loaded; });
  ASSERT_TRUE(PassUntil([&] { return bool(scene); }));
  auto campaign = std::ranges::find(scene->All(), CampaignTypes::LiveEvent, &Campaign::m_type);
  ASSERT_NE(campaign, scene->All().end());
  CampaignsManagementEditCampaign::Open(scene, *campaign, false);
  // Opens the group's content, writes the hours and returns what stood there before, so each call
  // also shows what the previous round left behind. The page stays open for the caller.
  auto hours = [&](const char* written) {
    PressIn("Group 0", "Edit content");
    std::string before = Row("Hours").value();
    Row("Hours").write(written);
    return before;
  };
  hours("7");
  Panel::Back();
  EXPECT_NE(hours("8"), "7") << "it was left without OK";
  PressIn("Not validated", "Validate");
  // The button is kept from the moment the content was valid. Once the event is changed, pressing
  // it has to fail, so the verdict must belong to the content as it is now and not to the button.
  Panel::Button ok = Row("Valid").buttons[0];
  Row("Live event").write("Nothing");
  EXPECT_THROW(ok.press(), Cheats::Fault);
  EXPECT_THROW(PressIn("Not validated", "Validate"), Cheats::Fault) << "there is no such event";
  Panel::Back();
  // The 7 and the 8 were both dropped by leaving the page. Only this 9 goes through validation and
  // OK, which is why the last call finds it again.
  hours("9");
  PressIn("Not validated", "Validate");
  PressIn("Valid", "OK");
  EXPECT_EQ(Page()->title, "Campaign");
  EXPECT_EQ(hours("9"), "9");
}

TEST_F(StaffTest, WhoeverSignsInTwiceIsSignedIn) {
  ASSERT_TRUE(BothAreThere());
  std::string id = StaffDesk::Get().Id();
  StaffsWay().delay = 2;
  // After 0.2 the first sign-in is still waiting for its answer, as the delay is 2; after 3.0 that
  // delay is over. Either way the second one must end signed in under the same id.
  for (double between : {0.2, 3.0}) {
    StaffDesk::Get().SignIn("a long key");
    Pass(between);
    StaffDesk::Get().SignIn("a long key");
    Pass(8);
    EXPECT_TRUE(StaffDesk::Get().IsSignedIn());
    EXPECT_EQ(StaffDesk::Get().Id(), id);
  }
}

TEST_F(StaffTest, WhatIsWrittenWhileAPageComesStandsWhereItWasWritten) {
  ASSERT_TRUE(BothAreThere());
  Cheats::Do("Menu", {"Staff"});
  Pass(0.5);
  StaffsWay().delay = 2;
  PressIn("What they are offered", "Offers");
  // The offers are asked for but not there yet, so the typing still goes to the staff page.
  Press("inputForId");
  Input::Get().Type("Bert");
  ASSERT_TRUE(PassUntil([] { return Page()->title == "Offers"; }));
  // Typed once the new page is open, while the old field had the focus. It may reach neither page:
  // the field must read "Bert" and not "Bertx", and a single Back must be enough to leave the
  // offer.
  Input::Get().Type("x");
  Press("Back");
  EXPECT_EQ(Page()->title, "Staff") << "nothing has been written in the offer";
  EXPECT_EQ(Row("Player").value(), "Bert");
}

TEST_F(StaffTest, ADoubleClickCountsOnce) {
  ASSERT_TRUE(BothAreThere() && OpensFile());
  auto clicksTwice = [&](const char* button) {
    Pass(0.5);
    auto seen = ScreenReader::Find(button);
    ASSERT_TRUE(seen) << button;
    // The place is taken once, so the second click hits whatever stands there by then. After
    // "Block player" that could be "Unblock player", which would undo the first click.
    vec2 at = Ui::Get().ToPixel(seen->area.Middle());
    for (int i = 0; i < 2; ++i) {
      Input::Get().Press(at);
      Pass(0.05);
      Input::Get().Release(at);
      Pass(0.1);
    }
    Pass(1);
  };
  clicksTwice("Block player");
  EXPECT_EQ(Row("Maintenance").value(), "he has to wait");
  clicksTwice("Unblock player");
  EXPECT_EQ(Row("Maintenance").value(), "he can play");
  PressIn("City of", "Game");
  PressIn("fighters", "Open");
  size_t before = Page()->rows().size();
  // The rows move up after a removal, so a second click that counted could remove the next fighter
  // as well.
  clicksTwice("Remove");
  EXPECT_EQ(Page()->rows().size(), before - 1);
  Cheats::Do("Menu", {"Cheats"});
  auto freeSlots = [] { return CurrentGame::gameData->armory.GetFreeSlotsCount(SlotType::Generic); };
  auto slots = freeSlots();
  clicksTwice("5 more places");
  // Two clicks at 5 places each make 10: here the button does the same thing both times, and
  // neither click may be swallowed.
  EXPECT_EQ(freeSlots(), slots + 10) << "each of these was meant";
}

TEST_F(StaffTest, WhatIsNotSentYetOutlivesTheScene) {
  ASSERT_TRUE(BothAreThere() && OpensFile());
  ChangesHardCoins();
  PressIn("City of", "Visit");
  Panel::Open(*Panel::Find("Gladiators"));  // goes with its scene
  ASSERT_TRUE(PassUntil([] { return bool(CurrentGame::isSpectator); }));
  Pass(5);
  Cheats::Do("Go to city", {});
  ASSERT_TRUE(PassUntil([] { return !CurrentGame::isSpectator; }) && ReachesCity());
  Press(Key::F1);
  EXPECT_TRUE(ScreenReader::Find("Upload now")) << ScreenReader::Describe();
  ASSERT_TRUE(Has("Not sent yet"));
  EXPECT_EQ(Row("Not sent yet").value(), "1 change");
  // Clears the change that was carried through the scenes, so that the second half starts with
  // nothing unsent.
  PressIn("Not sent yet", "Undo all");
  StaffsWay().delay = 3;
  PressIn("More", "Save recovery");
  Press(Key::F1);
  Cheats::Do("Go to map", {});
  ASSERT_TRUE(PassUntil([] { return IsIn(GameFSM::Instance->mapState); }));
  // Longer than the delay of 3, so the page asked for in the city has had its chance to open here.
  Pass(5);
  EXPECT_FALSE(Panel::AreOpen()) << "a page that was asked for in the scene before";
  Press(Key::F1);
  EXPECT_EQ(Page()->title, "Menu");
}
}  // namespace
