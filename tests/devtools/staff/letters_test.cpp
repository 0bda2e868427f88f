/*
 * Follows messages and presents from the staff's forms to the player's mail. One group of tests
 * fills in a form and checks which buttons, refusals and contents come of it; another sends
 * through OnlineMessagingMenu or StaffDesk and counts what the server gives the player. Those
 * about repeated sending delay the answers or cut the network between a letter and its answer.
 * Counts are taken from the server or the message controller, since the form alone cannot tell
 * whether a letter arrived once.
 */
#include "devtools/staff/OfferConfiguratorScene.h"
#include "devtools/staff/OnlineMessagesAdminMenu.h"
#include "devtools/staff/staff_fixture.h"
#include "engine/base/guid.h"
#include "rules/clans/Clan.h"
#include "rules/clans/server/ClanRequests.h"
#include "rules/messages/server/MessageRequests.h"
#include "rules/messages/server/StaffMessages.h"
#include "rules/rewards/ChestRewardGenerator.h"
#include "rules/shop/ShopManager.h"

namespace {
TEST_F(StaffTest, AnIdThatIsBeingWrittenAlreadyChangesToWhomAPresentGoes) {
  ASSERT_TRUE(BothAreThere());
  OnlineMessagesAdminMenu::Open("");
  for (const char* next : {"allMessages", "Present", "playerIds"}) {
    Pass(1);
    Press(next);
  }
  ASSERT_TRUE(ScreenReader::Find("sendMessageToMyself"));
  // The letters are typed one by one because the first already changes the rows. The second shows
  // that the same field still takes what is typed: had it been made anew, "7" would be missing
  // from "A7".
  for (const char* letter : {"A", "7"}) {
    Input::Get().Type(letter);
    Pass(0.5);
  }
  EXPECT_EQ(ScreenReader::Find("playerIds")->words, "A7") << "the rows change around the field, which goes on";
  EXPECT_FALSE(ScreenReader::Find("sendMessageToMyself")) << "it would go there, and the staff read that it was sent";
  EXPECT_TRUE(ScreenReader::Find("sendMessage"));
}

TEST_F(StaffTest, APresentArrivesAndIsTakenOnce) {
  ASSERT_TRUE(BothAreThere());
  int coins = HardCoins();
  OnlineMessagesAdminMenu::Open(CurrentGame::UserId());
  auto chooses = [&](const std::string& message) {
    PressIn("Message", "Choose");
    PressIn(message, "Take");
  };
  chooses("Apology");
  PressIn("", "Write");
  PressIn("Present", "Open");
  // The template brings hard coins of its own. They are removed and added anew, so that both ways
  // of changing a gift are used before the amount is set to 30.
  PressIn("Hard Reward", "Remove");
  PressIn("", "Add a gift");
  PressIn("Hard Reward", "Take");
  Row("Hard Reward").write("30");
  Panel::Back();
  Panel::Row keeps = Row("Keep as a template");  // and the next such letter is written quickly
  keeps.write("Thirty");
  keeps.buttons[0].press();
  Panel::Back();
  chooses("Thirty");
  PressIn("", "Write");
  // With an answer that takes a second, the second press falls into the wait for the first. The
  // two seconds after it are enough for a double letter to show up in the count below.
  StaffsWay().delay = 1;
  PressIn("", "Send");
  PressIn("", "Send");  // the second time changes nothing, before an answer comes
  Pass(2);
  OnlineMessagesController::Instance->ForceCheckForNewOnlineMessages();
  std::vector<std::string> letters;
  ASSERT_TRUE(PassUntil([&] {
    // PassUntil calls this again and again, so the list starts empty each time; otherwise one
    // letter would be counted once per call.
    letters.clear();
    for (auto& message : OnlineMessagesController::GetMessages())
      if (message->titleKey == "LETTER_SORRY_TITLE" && OnlineMessagesController::HasGift(*message))
        letters.push_back(message->id);
    return !letters.empty();
  }));
  ASSERT_EQ(letters.size(), 1u);
  QevWindow::CloseAll();
  Pass(1);
  Press("mail");
  Pass(1);
  Press("Open the gift");
  ASSERT_TRUE(PassUntil([] { return bool(ScreenReader::Find("touchToOpenMsg")); }));
  Pass(1);
  Press("areaToClickAndOpenChest");
  ASSERT_TRUE(PassUntil([] { return bool(ScreenReader::Find("Claim")); }));
  Press("Claim");
  ASSERT_TRUE(PassUntil([&] { return HardCoins() != coins; }));
  EXPECT_EQ(HardCoins(), coins + 30);
  // The letter may stay in the mail after its gift is taken. What must be gone is the gift, or the
  // 30 coins could be had again.
  for (auto& message : OnlineMessagesController::GetMessages())
    EXPECT_FALSE(message->id == letters[0] && OnlineMessagesController::HasGift(*message)) << "it is empty";
}

TEST_F(StaffTest, WhatTheFormPromisesIsInTheLetterAndEveryNamedGiftCanBeGiven) {
  ASSERT_TRUE(BothAreThere());
  OnlineMessagesAdminMenu::Open("");
  PressIn("", "New message");
  Row("Title").write("LETTER_PRESENT_TITLE");
  PressIn("Kind", "Choose");
  PressIn("TYPE_GIFT", "Take");
  PressIn("Gift", "Open");
  // A count of 0, as for "Items R1", is a valid entry, while the -1 written below is refused.
  for (auto [row, count] :
       {std::pair("Items R3", "2"), std::pair("Spear, man", "1"), std::pair("Hard Reward", "40"),
        std::pair("Customization Wildcard Reward", "3"), std::pair("Wood Reward", "500"), std::pair("Items R1", "0")})
    Row(row).write(count);
  EXPECT_THROW(Row("Statue, gold").write("-1"), Cheats::Fault);
  Panel::Back();
  // The same button is pressed without a name and with one, so the refusal can only come from the
  // empty name.
  Panel::Row name = Row("Name of the template");
  EXPECT_THROW(name.buttons[0].press(), Cheats::Fault);
  name.write("From the form");
  name.buttons[0].press();
  EXPECT_EQ(Row("Message").value(), "From the form");
  OnlineMessage letter = OnlineMessagingMenu::GetAllMessages().at("From the form");
  // Adds up the quantities of all lines of one kind, as a gift may hold several. A letter whose
  // gift cannot be read gives 0, which fails the comparisons instead of ending the test.
  auto find = [&](const std::string& kind) {
    auto gift = OnlineMessagesController::ReadGift(letter);
    int count = 0;
    for (auto& line : gift ? gift->GetAllRewards() : RewardsRegistry::Lines())
      if (line->kind->name == kind) count += line->quantity;
    return count;
  };
  EXPECT_EQ(find("Hard Reward"), 40);
  EXPECT_EQ(find("Customization Wildcard Reward"), 3);
  EXPECT_EQ(find("Wood Reward"), 500);
  EXPECT_EQ(find("Fighter_Statue_Spear_Male"), 1);
  // The letter is read once to show it and again to take it, so two readings must give the same
  // contents, whatever is drawn while reading.
  auto first = OnlineMessagesController::ReadGift(letter), again = OnlineMessagesController::ReadGift(letter);
  EXPECT_EQ(ToJson(first->Save()), ToJson(again->Save())) << "he gets what the letter shows";
  ASSERT_EQ(OnlineGiftMessageSO::GetAllGifts().size(), 37u);
  // Each known gift is put into the same letter in turn. Its former body is no longer needed, as
  // the checks of the form's gift are done.
  for (auto& known : OnlineGiftMessageSO::GetAllGifts()) {
    letter.body = ToJson(GiftContent{.concreteGifts = {known.ToGift()}});
    EXPECT_TRUE(OnlineMessagesController::ReadGift(letter)) << EnumName(known.name);
  }
  // This gift names a product of the shop instead of listing its contents. They are noted first;
  // then the same product gets 1000 more hard coins, and the letter must still read as before.
  letter.body = ToJson(GiftContent{.concreteGifts = {{"OfferGift", "specialOfferAfterPack1", 1, ""}}});
  std::string shown = ToJson(OnlineMessagesController::ReadGift(letter)->Save());
  TarskShopItem sold = *TarskShopItem::Find("specialOfferAfterPack1");
  sold.hardCoinsContent += 1000;
  TarskShopItem::SetSentContents({sold});
  EXPECT_EQ(ToJson(OnlineMessagesController::ReadGift(letter)->Save()), shown) << "a campaign sells something else";
  // The sent contents are static and would outlive this test, so they are emptied again.
  TarskShopItem::SetSentContents({});
}

TEST_F(StaffTest, AMessageOrAnOfferIsSentToWhomTheFormNames) {
  ASSERT_TRUE(BothAreThere());
  // The template is meant for a group but has no targetGroupId. Once it is chosen, there is nobody
  // to send it to, and no send button may appear.
  OnlineMessage group;
  group.messageTarget = OnlineMessageTarget::TARGET_GROUP;
  OnlineMessagingMenu::KeepTemplate("To a clan", group);
  OnlineMessagesAdminMenu::Open("");
  // Joins the names of the send buttons in the order of the rows, each with a space after it. An
  // empty result means that nothing can be sent, and two buttons at once would show as well.
  auto buttons = [&] {
    std::string names;
    for (auto& row : Page()->rows())
      for (auto& button : row.buttons)
        if (button.name.starts_with("send")) names += button.name + " ";
    return names;
  };
  auto chooses = [&](const std::string& message) {
    PressIn("Message", "Choose");
    PressIn(message, "Take");
  };
  EXPECT_EQ(buttons(), "");
  chooses("News");
  EXPECT_EQ(buttons(), "sendMessageToMyself ");
  Row("To these players").write("somebody");
  EXPECT_EQ(buttons(), "sendMessage ");
  // A message and an offer exclude each other. Writing the offer drops the chosen message and the
  // named player, which is why the button for oneself is back; choosing a message further down
  // empties the offer in turn.
  Row("An offer as a present").write("any");
  EXPECT_EQ(buttons(), "sendOfferTomyself ") << "another deed, and nobody is named yet";
  EXPECT_EQ(Row("Message").value(), "Select a Message");
  chooses("Link");
  EXPECT_THROW(PressIn("", "To myself"), Cheats::Fault) << "it leads nowhere yet";
  chooses("To a clan");
  EXPECT_EQ(buttons(), "");
  EXPECT_EQ(Row("An offer as a present").value(), "");
  PressIn("", "Delete");
  EXPECT_FALSE(OnlineMessagingMenu::GetAllMessages().contains("To a clan"));
}

TEST_F(StaffTest, AnOfferIsGivenAwayByItsId) {
  ASSERT_TRUE(ComesToCity());
  GameOfferContent offer{.id = "week", .windowLayout = GameOffersWindowLayout::THREEOFFERS};
  // The coins tell which part was found: 1 stands for the first offer and 2 for the second.
  offer.offer1.hardCoinsContent = 1, offer.offer2.hardCoinsContent = 2;
  // An id alone means the first offer, and "_2" the second. "_TH_FEMALE" adds a statue to the
  // first, while "_A_B" still finds it but adds none. "week_5" is beyond what the offer has, and
  // "month" is unknown, whatever follows it.
  struct Case {
    const char* id;
    int coins;  // 0: there is no such offer
    size_t statues;
  } cases[] = {{"week", 1, 0},           {"week_2", 2, 0},   {"week_5", 0, 0},
               {"week_TH_FEMALE", 1, 1}, {"week_A_B", 1, 0}, {"month_TH_FEMALE", 0, 0}};
  for (const Case& c : cases) {
    auto found = OnlineMessagesAdminMenu::GetOffer({offer}, c.id);
    // This has to end the test on a mismatch: after the next line, found is read without a further
    // look.
    ASSERT_EQ(found.has_value(), c.coins > 0) << c.id;
    if (!found) continue;
    EXPECT_EQ(found->hardCoinsContent, c.coins) << c.id;
    EXPECT_EQ(found->guaranteeStatues.size(), c.statues) << c.id;
    EXPECT_TRUE(ChestRewardGenerator::AreValid(*found)) << c.id;
  }
}

TEST_F(StaffTest, AMessageGoesToThoseWhoseProfileFits) {
  ASSERT_TRUE(BothAreThere());
  // A save that is still running could hold the old country. It is awaited first, so that the next
  // one carries "ES"; the two seconds then let it reach the server, where the queries are
  // answered.
  PassUntil([] { return !SaveGameManager::Instance->IsSaving(); });
  CurrentGame::User()->SetCountry("ES");
  SaveGameManager::Instance->SaveGame(true);
  Pass(2);
  // Only the first query fits the player, who has to meet both of its conditions. The others
  // either fit nobody, such as "lvl>=99", or cannot be read, such as "lvl" or "lvl=>99". An empty
  // query must reach nobody rather than everybody.
  struct Case {
    const char* query;
    int players;  // 0: refused
  } cases[] = {{"lvl>=1 country=ES", 1}, {"lvl=0", 0}, {"lvl>=99", 0}, {"country=FR", 0}, {"", 0}, {"nothing=5", 0},
               {"lvl>=2' OR '1'='1", 0}, {"lvl", 0},   {"lvl=>99", 0}, {"lvl==99", 0}};
  for (const Case& c : cases) {
    OnlineMessage message = OnlineMessagingMenu::MakeMessage(OnlineMessageType::TYPE_INFO, "");
    message.messageTarget = OnlineMessageTarget::TARGET_CUSTOM;
    message.customTargetQuery = c.query;
    // Starts at 0 for each query, so that the 1 of the first case is not carried into the next.
    int players = 0;
    StaffDesk::Get().Ask(SendOnlineMessage{message, NewGuid()}, [&](const auto& answer) { players = answer.players; });
    Pass(0.5);
    EXPECT_EQ(players, c.players) << c.query;
  }
}

TEST_F(StaffTest, AMessageReachesAClanByTheIdThatPlayersSeeThoughStrangersAreInIt) {
  ASSERT_TRUE(BothAreThere());
  FindClans::Answer found;
  // The clan is looked up and joined at the server directly, in the player's name, so no window of
  // the clans is needed.
  BackendServer& server = game->Outside().backend.Server();
  FromJson(server.Serve(CurrentGame::UserId(), "FindClans", ToJson(FindClans{"Bread and Honour"})).answer, found);
  ASSERT_FALSE(found.clans.empty());
  server.Serve(CurrentGame::UserId(), "JoinClan", ToJson(JoinClan{found.clans[0].teamId}));
  OnlineMessage message = OnlineMessagingMenu::MakeMessage(OnlineMessageType::TYPE_INFO, "");
  message.messageTarget = OnlineMessageTarget::TARGET_GROUP;
  // Players see the id with "#" before it, while teamId has none. The server must find the clan by
  // the written form.
  message.targetGroupId = "#" + found.clans[0].teamId;
  int players = 0;
  StaffDesk::Get().Ask(SendOnlineMessage{message, NewGuid()}, [&](const auto& answer) { players = answer.players; });
  Pass(0.5);
  EXPECT_EQ(players, 1) << "who is played by the server reads none";
}

TEST_F(StaffTest, ALetterComesOnceAndStaysAwayOnceItIsDiscarded) {
  ASSERT_TRUE(BothAreThere());
  std::string id = CurrentGame::UserId();
  // The player is named twice, once before a comma and once before a semicolon. Both signs must
  // separate ids, and the repeated one must count once: one player reached, one letter in the
  // mail.
  OnlineMessage letter = OnlineMessagingMenu::MakeMessage(OnlineMessageType::TYPE_INFO, id + ", " + id + ";");
  int players = 0;
  StaffDesk::Get().Ask(SendOnlineMessage{letter, NewGuid()}, [&](const auto& answer) { players = answer.players; });
  // Counts the letters and also replaces letter by the one the server gave. Its id is needed for
  // discarding, so this has to run once before DiscardMessage is asked.
  auto count = [&] {
    size_t found = 0;
    Services::Get().backend.Ask(GetOnlineMessages{}, [&](const auto& result) {
      for (const OnlineMessage& message : result.answer.messages) found += message.targetPlayerIds == id;
      if (found) letter = result.answer.messages.back();
    });
    Pass(0.5);
    return found;
  };
  EXPECT_EQ(count(), 1u);
  EXPECT_EQ(players, 1);
  Services::Get().backend.Ask(DiscardMessage{letter.id}, [](const auto&) {});
  EXPECT_EQ(count(), 0u);
}

TEST_F(StaffTest, OfTwoLettersTheOneComesThatIsOpened) {
  ASSERT_TRUE(BothAreThere());
  std::string id = CurrentGame::UserId(), opened;
  // Both letters say the same, but each goes with a NewGuid of its own, so the server takes them
  // for two letters and not for one that was repeated.
  for (int i = 0; i < 2; ++i)
    StaffDesk::Get().Ask(
        SendOnlineMessage{OnlineMessagingMenu::MakeMessage(OnlineMessageType::TYPE_INFO, id), NewGuid()},
        [](const auto&) {});
  std::vector<OnlineMessage> letters;
  Services::Get().backend.Ask(GetOnlineMessages{}, [&](const auto& result) { letters = result.answer.messages; });
  Pass(0.5);
  ASSERT_GT(letters.size(), 1u);
  // Opens the last one, since a server that simply handed out the first would otherwise pass.
  Services::Get().backend.Ask(ConsumeMessage{letters.back().id},
                              [&](const auto& result) { opened = result.answer.message.id; });
  Pass(0.5);
  EXPECT_EQ(opened, letters.back().id);
}

TEST_F(StaffTest, ALetterThatSaysThatHeWasTakenIntoAClanShowsHimTheClanAtOnce) {
  ASSERT_TRUE(BothAreThere());
  ASSERT_TRUE(PassUntil([] { return QevOnlineManager::Instance->IsReady(); }));
  Pass(2);
  ASSERT_FALSE(Clan::HasClan());
  // The clan is made at the server behind the game's back. The second that passes shows that the
  // game does not find out by itself, so that only the letter can bring the change.
  BackendServer& server = game->Outside().backend.Server();
  ASSERT_EQ(
      server.Serve(CurrentGame::UserId(), "CreateClan", ToJson(CreateClan{{.teamName = "Falcons"}})).error.message, "");
  Pass(1);
  ASSERT_FALSE(Clan::HasClan()) << "he does not know yet";
  OnlineMessage letter = OnlineMessagingMenu::MakeMessage(OnlineMessageType::TYPE_CLAN_ACTION, CurrentGame::UserId());
  // The body carries the deed, here JOIN, as JSON. The check for new messages then fetches the
  // letter, and with it the game has to learn of its clan.
  letter.body = ToJson(OnlineMessageClanAction{"Falcons", "Ana", ClanActionType::JOIN});
  OnlineMessagingMenu::Send(letter);
  Pass(1);
  OnlineMessagesController::Instance->ForceCheckForNewOnlineMessages();
  Pass(3);
  EXPECT_TRUE(Clan::HasClan());
}

TEST_F(StaffTest, ALetterWhoseAnswerGotLostIsSentOnce) {
  ASSERT_TRUE(BothAreThere());
  std::string player = CurrentGame::UserId();
  auto sends = [&] {
    OnlineMessagingMenu::Send(OnlineMessagingMenu::MakeMessage(OnlineMessageType::TYPE_INFO, player));
    Pass(1);
  };
  auto count = [&] {
    // 0 is a valid count, so -1 stands for an answer that has not come yet.
    int64_t found = -1;
    Services::Get().backend.Ask(GetOnlineMessages{}, [&](const auto& result) {
      found = std::ranges::count(result.answer.messages, player, &OnlineMessage::targetPlayerIds);
    });
    PassUntil([&] { return found >= 0; });
    return found;
  };
  int64_t before = count();
  // The answer takes a second and the network goes after half of it: the letter has reached the
  // server, but the staff's side does not learn of that.
  StaffsWay().delay = 1;
  OnlineMessagingMenu::Send(OnlineMessagingMenu::MakeMessage(OnlineMessageType::TYPE_INFO, player));
  Pass(0.5);
  game->Outside().network.SetUp(false);
  Pass(20);  // longer than the game asks again by itself
  game->Outside().network.SetUp(true);
  StaffsWay().delay = 0;
  Pass(5);
  ASSERT_EQ(count(), before + 1);
  // The same letter again counts as a repetition of the one without an answer, so the number stays
  // at one more than before. This time the answer arrives, which closes the deed, and the next
  // sending makes it two more.
  sends();
  EXPECT_EQ(count(), before + 1);
  sends();
  EXPECT_EQ(count(), before + 2) << "the next one is another";
}

// The press on "Send" also ends the writing, so that nobody reads the refusal before the letter is on its way.
TEST_F(StaffTest, ALetterWaitsUntilItsDatesCanBeRead) {
  ASSERT_TRUE(BothAreThere());
  OnlineMessagesAdminMenu::Open("");
  PressIn("", "Write by hand");
  // The date that stood there is kept, so that writing it back is all that changes between the
  // refused press and the accepted one.
  std::string before = Row("Until").value();
  EXPECT_THROW(Row("Until").write("tomorrow"), Cheats::Fault);
  EXPECT_THROW(PressIn("", "Send"), Cheats::Fault);
  Row("Until").write(before);
  EXPECT_NO_THROW(PressIn("", "Send"));
}

TEST_F(StaffTest, ALetterGoesToManyAtOnePress) {
  ASSERT_TRUE(BothAreThere());
  for (auto target : {OnlineMessageTarget::TARGET_BROADCAST, OnlineMessageTarget::TARGET_CUSTOM}) {
    OnlineMessage message = OnlineMessagingMenu::MakeMessage(OnlineMessageType::TYPE_INFO, "");
    // Both targets get the query, though only TARGET_CUSTOM is chosen by it; a broadcast must go
    // out with it all the same.
    message.messageTarget = target;
    message.customTargetQuery = "lvl>=1";
    message.titleKey = "The games begin at eight";  // a title may be words, too
    // A count instead of a flag, so that a callback that ran twice would be noticed.
    int sent = 0;
    OnlineMessagesAdminMenu::Open("");
    OnlineMessagingMenu::Send(message, [&] { ++sent; });
    Pass(1);
    EXPECT_EQ(sent, 1) << EnumName(target);
  }
}

TEST_F(StaffTest, AnOfferIsGivenAwayOnceThoughTheServerIsSlow) {
  ASSERT_TRUE(BothAreThere());
  std::string player = SecondPlayer(), offer;
  // Takes the id of whichever offer comes first, so the test does not depend on a certain one. The
  // list must not be empty.
  OfferConfiguratorScene::GetAllOffers([&](const auto& all) { offer = all[0].id; });
  ASSERT_TRUE(PassUntil([&] { return !offer.empty(); }));
  OnlineMessagesAdminMenu::Open("");
  Row("An offer as a present").write(offer);
  Row("To these players").write(player);
  StaffsWay().delay = 1;
  PressIn("", "Send");
  // The presses come at about 0, 0.4 and 0.8 seconds, all before the first answer, which takes a
  // second. Each must be refused; the four seconds afterwards give any second present the time to
  // arrive.
  for (int i = 0; i < 3; ++i) {
    EXPECT_THROW(PressIn("", "Send"), Cheats::Fault) << "whoever waits presses again";
    Pass(0.4);
  }
  Pass(4);
  // This player's game is not the one that runs here, so his mail is asked for at the server under
  // his id.
  GetOnlineMessages::Answer letters;
  FromJson(game->Outside().backend.Server().Serve(player, "GetOnlineMessages", ToJson(GetOnlineMessages{})).answer,
           letters);
  EXPECT_EQ(std::ranges::count(letters.messages, player, &OnlineMessage::targetPlayerIds), 1);
}
}  // namespace
