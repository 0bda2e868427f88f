/*
 * Checks the rules behind the clan windows as plain tables of cases first, then the windows
 * themselves in a running game. The helpers of ClanRoadTest build on each other: a grown city,
 * then a clan joined or founded there, then its talk opened. The tests press buttons as the player
 * does and play the rest of the world by raising events, holding answers back, cutting the network
 * or writing into the server's database. Because answers take time, most checks come after Pass or
 * PassUntil.
 */
#include <filesystem>

#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "data/resources/QevResourcesManager.h"
#include "data/social/OnlineMessageClanAction.h"
#include "data/storage/SaveGameManager.h"
#include "engine/files/json.h"
#include "engine/render/camera.h"
#include "engine/render/cloth_view.h"
#include "online/QevOnlineManager.h"
#include "rules/city/CityManager.h"
#include "rules/city/buildings/ClanBuilding.h"
#include "rules/clans/Clan.h"
#include "rules/clans/ClanChat.h"
#include "rules/clans/ClanHelper.h"
#include "rules/clans/banner/ClanCityBanner3D.h"
#include "rules/clans/server/ChatRequests.h"
#include "rules/clans/server/ClanApplications.h"
#include "rules/clans/server/ClanLetters.h"
#include "rules/clans/server/ClanRequests.h"
#include "rules/messages/OnlineMessagesController.h"
#include "rules/rivals/GrownPlayer.h"
#include "services/Backend.h"
#include "services/Services.h"
#include "support/running_game.h"
#include "windows/clans/ClanFlagEditorWindow.h"
#include "windows/clans/ClanJoinButton.h"
#include "windows/clans/ClanMemberTooltip.h"
#include "windows/clans/ClanWindow.h"
#include "windows/clans/ClanWindowOrbContent.h"
#include "windows/clans/UIClanMember.h"
#include "windows/messages/OnlineMessagesWindow.h"

namespace {
using Join = ClanJoinButton::joinButtonStates;
using Actions = UIClanMember::Actions;

TEST(ClanWindowsTest, AClanOffersWhatThePlayerCanDoThere) {
  ClanInfoData own{.teamId = "own"};
  // Where several reasons meet, the rows fix which one wins: an invitation opens a closed clan, a
  // waiting request hides missing fame, and having a clan counts before the other being full. The
  // player's own clan is known by its teamId.
  const struct {
    ClanInfoData clan;
    const ClanInfoData* own;
    Join state;
  } cases[] = {
      {{.isOpen = true}, nullptr, Join::JOIN},
      {{.isOpen = false}, nullptr, Join::SENDREQUEST},
      {{.isOpen = false, .isInvited = true}, nullptr, Join::JOIN},
      {{.minFame = 500}, nullptr, Join::JOIN},
      {{.minFame = 501}, nullptr, Join::NOTREQUIREMENTS},
      {{.minFame = 501, .isOpen = false, .joinRequestPending = true}, nullptr, Join::PENDING},
      {{.memberCount = 19}, nullptr, Join::JOIN},
      {{.memberCount = 20}, nullptr, Join::FULL},
      {{.memberCount = 20}, &own, Join::HASCLAN},
      {own, &own, Join::YOURCLAN},
  };
  // The player's fame is 500 in each case, so a minimum of 500 lets him in and 501 does not;
  // likewise 19 members leave a place and 20 none. The binding must be a reference, since the
  // distance of its address from the first row gives the number of a failing case.
  for (auto& [clan, mine, state] : cases)
    EXPECT_EQ(ClanJoinButton::StateOf(clan, mine, 500), state) << &clan - &cases[0].clan;
}

TEST(ClanWindowsTest, OnlyAHigherRoleDecidesAboutAMember) {
  auto someone = [](const char* id, ClanRole role) {
    ClanMember member;
    member.playFabPlayerId = id;
    member.role = role;
    return member;
  };
  using enum ClanRole;
  // The master promotes a plain member and demotes a general, and may kick both. A general may
  // only kick those below him, and nobody touches an equal or a higher role.
  const struct {
    ClanRole me, other;
    Actions can;
  } cases[] = {
      {ClanMaster, None, {.view = true, .promote = true, .kick = true}},
      {ClanMaster, General, {.view = true, .demote = true, .kick = true}},
      {General, None, {.view = true, .kick = true}},
      {General, General, {.view = true}},
      {General, ClanMaster, {.view = true}},
      {None, None, {.view = true}},
  };
  for (auto& [mine, other, can] : cases) {
    // The ids "me" and "other" must differ, because a member with the player's own id is taken for
    // himself and can only leave.
    ClanMember me = someone("me", mine);
    EXPECT_EQ(UIClanMember::ActionsFor(someone("other", other), &me, true), can);
    // With false as the last argument nothing but viewing is left, however high the player's role
    // is.
    EXPECT_EQ(UIClanMember::ActionsFor(someone("other", other), &me, false), Actions{.view = true});
    EXPECT_EQ(UIClanMember::ActionsFor(me, &me, true), Actions{.leave = true});
  }
}

TEST(ClanWindowsTest, ALetterSaysWhatHasHappenedToHimWhateverHisNameIsByNow) {
  using enum ClanActionType;
  // A letter about joining leaves the doer out, so a name that is out of date cannot show. With an
  // empty doer, a promotion means that the player now leads the clan.
  const struct {
    ClanActionType action;
    const char* doer;
    std::string words;
  } cases[] = {
      {JOIN, "His old name", "The clan Iron Wolves has taken you in. Welcome!"},
      {PROMOTE, "Marcus", "Marcus gave you a higher role in the clan Iron Wolves."},
      {PROMOTE, "", "You lead the clan Iron Wolves now."},
  };
  for (auto& [action, doer, words] : cases) {
    OnlineMessage letter;
    letter.messageType = OnlineMessageType::TYPE_CLAN_ACTION;
    // The action goes through JSON into the body, so ClanActionText has to read it back from
    // there.
    letter.body = ToJson(OnlineMessageClanAction{"Iron Wolves", doer, action});
    EXPECT_EQ(OnlineMessagesAndSocialWindow::ClanActionText(letter), words);
  }
}

// A player whose city is old enough for clans.
class ClanRoadTest : public RunningGame {
 protected:
  // The grown buildings and resources are put into the player's own data and saved, and then the
  // city is entered once more so that it stands on them. Without the save, the second entry could
  // start from the small city.
  void MoveIntoAGrownCity() {
    ASSERT_TRUE(ComesToCity());
    GrownPlayer grown = GrownPlayer::Make(14, 7);
    CurrentGame::gameData->buildings = grown.game->buildings;
    CurrentGame::gameData->resources = grown.game->resources;
    SaveGameManager::Instance->ForceLocalSave();
    Pass(2);
    ASSERT_TRUE(ComesToCity());
  }
  // Takes whichever clan the window offers with a "Join" button, so tests must read its name from
  // Clan::Current.
  void JoinAClan() {
    ASSERT_NO_FATAL_FAILURE(MoveIntoAGrownCity());
    Press("clan");
    ASSERT_TRUE(PassUntil([] { return ScreenReader::Find("Join").has_value(); }));
    Press("Join");
    ASSERT_TRUE(PassUntil([] { return Clan::HasClan(); }));
    Pass(2);
  }
  // Whose row stands on top of the clan's page.
  static std::string FirstMate() {
    // Works on a copy, since the player himself is struck from it. Somebody else must be left,
    // because the greatest of an empty list is undefined.
    std::vector<ClanMember> mates = Clan::Current()->members;
    std::erase_if(mates, [](const ClanMember& one) { return one.playFabPlayerId == CurrentGame::UserId(); });
    return std::ranges::max(mates, {}, &ClanMember::name).name;
  }
  void FoundAClan() {
    ASSERT_NO_FATAL_FAILURE(MoveIntoAGrownCity());
    Clan::CreateClan({.teamName = "The Third Legion"}, {});
    ASSERT_TRUE(PassUntil([] { return Clan::HasClan(); }));
    Pass(2);
    QevWindow::CloseAll();  // the city has told of its event
    Pass(1);
  }
  // Leaves the player as master of a clan of his own with the talk open; tests that need mates
  // start from JoinAClan instead.
  void OpenTheTalkOfAClan() {
    ASSERT_NO_FATAL_FAILURE(FoundAClan());
    Press("clanChat");
    Pass(1);
  }
};

TEST_F(ClanRoadTest, FromTheCityIntoAClanWhichIsStillThereAfterANewStart) {
  ASSERT_NO_FATAL_FAILURE(JoinAClan());
  std::string name = Clan::Current()->teamName;
  EXPECT_TRUE(ScreenReader::Find(name)) << ScreenReader::Describe();
  EXPECT_TRUE(Clan::CurrentMember());
  EXPECT_EQ(CurrentGame::gameData->clanName, name);
  Press(FirstMate().c_str());
  EXPECT_TRUE(World::Get().Find<ClanMemberTooltip>());
  // Raised by hand, as if news of the clan had come while the tooltip is open.
  Clan::OnChanged.Raise();
  EXPECT_TRUE(World::Get().Find<ClanMemberTooltip>()) << "what can be done about him stays open";
  EXPECT_TRUE(World::Get().Find<ClanCityBanner3D>()->object->GetInChildren<ClothView>()) << "its banner waves at once";
  Services::Get().backend.Ask(RequestOrbs{});  // nobody hears the answer
  Pass(1);
  // Enters the city anew; the name kept above is what the clan is compared with afterwards.
  ASSERT_TRUE(ComesToCity());
  ASSERT_TRUE(PassUntil([] { return Clan::HasClan(); }));
  EXPECT_EQ(Clan::Current()->teamName, name);
  EXPECT_TRUE(PassUntil([] { return ClanHelper::GetHoursToNextRequest() >= 0; }));
}

TEST_F(ClanRoadTest, TheClansWindowClosesBeforeHeLeavesAndComesBackWithOthers) {
  ASSERT_NO_FATAL_FAILURE(JoinAClan());
  auto& window = QevWindow::Of<ClanWindow>();
  window.MyClanStateAsVisitor(*Clan::Current());
  Pass(1);
  EXPECT_TRUE(ScreenReader::Find("leaveButton")) << "it is his own, however he has come to it";
  Press("myClanButton");
  Pass(2);
  Press("goToRankingButton");
  ASSERT_TRUE(PassUntil([] { return ScreenReader::Find("clanMasterName").has_value(); }));
  Press("clanMasterName");
  Pass(1);
  EXPECT_EQ(window.State(), ClanWindow::WindowState::CLANWARSVISITOR);
  // Closing goes one step back here instead of shutting the window: from the visited clan to the
  // ranking, and from there to his own clan.
  Press("close");
  Pass(1);
  EXPECT_EQ(window.State(), ClanWindow::WindowState::RANKINGSTATE) << "which lies below a clan of it";
  Press("close");
  Pass(1);
  EXPECT_EQ(window.State(), ClanWindow::WindowState::MYCLANSTATE) << "the ranking leads back";
  // "noButton" has to come first, since it leaves him in the clan and "yesButton" can then be
  // tried in the same run.
  for (const char* answer : {"noButton", "yesButton"}) {
    Press("leaveButton");
    Pass(1);
    EXPECT_FALSE(window.IsOpened());
    Press(answer);
    Pass(1);
    // Comparing with a std::string compares the letters; two plain char pointers would compare
    // addresses. The loop ends here because after a yes the window must come back by itself,
    // without the Open below.
    if (answer == std::string("yesButton")) break;
    EXPECT_TRUE(Clan::HasClan());
    QevWindow::CloseAll();  // the city has told of its event
    window.Open();
    Pass(2);
  }
  EXPECT_TRUE(PassUntil([&] { return !Clan::HasClan() && window.IsOpened(); }));
  EXPECT_EQ(window.State(), ClanWindow::WindowState::FINDCLANSTATE);
}

TEST_F(ClanRoadTest, AWindowThatOpensWithoutAConnectionFillsItselfOnceThereIsOne) {
  ASSERT_NO_FATAL_FAILURE(FoundAClan());
  auto& window = QevWindow::Of<ClanWindow>();
  auto isMarked = [&](const char* tab) { return window.object->Find(tab)->Get<Tab>()->chosen; };
  game->Outside().network.SetUp(false);
  // The game notices a lost network only after a while, and the presses below must meet it
  // offline.
  ASSERT_TRUE(PassUntil([] { return !QevOnlineManager::IsOnline(); }));
  Press("clan");
  Press("orbsButton");
  Press("joinButton");
  EXPECT_TRUE(isMarked("orbsButton") && !isMarked("joinButton")) << "only the server knows other clans";
  Press("close");
  Pass(1);
  Press("clan");
  Pass(2);
  // Opened offline, the window has no state yet, although the player does have a clan.
  EXPECT_EQ(window.State(), ClanWindow::WindowState::NONE);
  // Nothing is pressed from here on: the window that is already open has to fill itself.
  game->Outside().network.SetUp(true);
  EXPECT_TRUE(PassUntil([&] { return window.State() == ClanWindow::WindowState::MYCLANSTATE; }));
  EXPECT_TRUE(isMarked("myClanButton"));
}

TEST_F(ClanRoadTest, NewsOfTheClanStopNoVisitToAMate) {
  ASSERT_NO_FATAL_FAILURE(JoinAClan());
  Press(FirstMate().c_str());
  // Holds the visit's answer back, so that the news raised below falls between the press and the
  // answer.
  game->Outside().backend.delay = 1;
  Press("viewCity");
  Clan::OnChanged.Raise();
  EXPECT_TRUE(PassUntil([] { return bool(CurrentGame::isSpectator); })) << ScreenReader::Describe();
}

TEST_F(ClanRoadTest, WhoeverGoesOnWithANewAccountComesBackToAClanThatAsksForFame) {
  ASSERT_TRUE(ComesToCity());
  CurrentGame::User()->fame = 600;
  // Only the save is told of this clan, since the server is about to lose everything.
  CurrentGame::gameData->clanName = "Hammer and Net";
  SaveGameManager::Instance->ForceLocalSave();
  // The save must be finished before the game is torn down, or the new start might not find the
  // clan's name.
  ASSERT_TRUE(PassUntil([] { return !SaveGameManager::Instance->IsSaving(); }));
  game.reset();
  // Removed only after the game is gone and has let go of its database. SQLite keeps recent
  // changes in the -wal file and its index in -shm, so both have to go with the main file for the
  // server to start empty.
  for (const char* part : {"", "-wal", "-shm"}) std::filesystem::remove(folder + "/backend.db" + part);
  ASSERT_TRUE(ComesToCity());
  ASSERT_TRUE(PassUntil([] { return Clan::HasClan(); }));
  EXPECT_EQ(Clan::Current()->teamName, "Hammer and Net");
}

TEST_F(ClanRoadTest, ANewBannerIsKeptWithoutTheRestOfTheForm) {
  ASSERT_NO_FATAL_FAILURE(FoundAClan());
  Press("clan");
  ASSERT_TRUE(PassUntil([] { return ScreenReader::Find("editClanButton").has_value(); })) << ScreenReader::Describe();
  std::string before = Clan::Current()->bannerBase64;
  // The banner is saved from its own editor, while the clan's form below it stays unsent.
  for (const char* button : {"editClanButton", "editFlagButton", "nextResult", "saveChangesButton"}) {
    Press(button);
    Pass(1);
  }
  EXPECT_TRUE(PassUntil([&] { return Clan::Current()->bannerBase64 != before; }));
  // Cancelling drops the form only; the banner was saved before and must survive this.
  Press("cancelButton");
  Pass(1);
  EXPECT_NE(Clan::Current()->bannerBase64, before);
  EXPECT_EQ(Clan::Current()->teamName, "The Third Legion");
}

TEST_F(ClanRoadTest, TheBannersEditorClosesWithTheClansWindow) {
  ASSERT_NO_FATAL_FAILURE(FoundAClan());
  auto& window = QevWindow::Of<ClanWindow>();
  window.Open();
  Pass(2);
  for (const char* button : {"editClanButton", "editFlagButton", "nextResult"}) {
    Press(button);
    Pass(1);
  }
  // Makes sure that the editor lies over the clan's window, as the case needs.
  ASSERT_TRUE(window.IsCovered());
  // No button closes anything here. The failing server alone makes the clan's window close, and
  // the editor above must go with it.
  game->Outside().backend.fails = true;
  EXPECT_TRUE(PassUntil([&] { return !window.IsOpened(); }));
  EXPECT_FALSE(QevWindow::Of<ClanFlagEditorWindow>().IsOpened());
}

TEST_F(ClanRoadTest, OrbsPromiseWhatTheyBringNowAndNotWhatOthersBrought) {
  constexpr ResourceTypes BLUE = ResourceTypes::CLAN_BLUE_ORB;
  ASSERT_NO_FATAL_FAILURE(FoundAClan());
  auto& hall = dynamic_cast<ClanBuilding&>(*CityManager::Instance->entities.FindBuilding(UniqueBuildingTypes::CLAN));
  // The bonus depends on how many orbs were given before: with 0 given the next one is the first,
  // with 2 given it is the third.
  float first = ClanBuilding::GetDonationBonusValue(BLUE, 0), third = ClanBuilding::GetDonationBonusValue(BLUE, 2);
  // Two orbs are now on record, so the offer must be worth what the third brings.
  ClanBuilding::RegisterDonation(BLUE, 2);
  EXPECT_EQ(ClanBonusOffer::Of(hall, BLUE).value, third);
  // After 25 hours the two orbs no longer count, and the offer is back at the value of the first.
  DeviceClock::Advance(TimeSpan::Hours(25));
  EXPECT_EQ(ClanBonusOffer::Of(hall, BLUE).value, first);
  Press("clan");
  Pass(2);
  Press("orbsButton");
  EXPECT_TRUE(ScreenReader::Find("0/" + std::to_string(hall.GetMaxOfferAllowed()))) << "how many there can be";
  EXPECT_FALSE(ScreenReader::Find("Orbs are kept in the Clan Hall of your city.")) << "he has one";

  int cost = hall.GetActivationCost(0);
  // One orb more than the price, so that exactly 1 is left after paying: at a price of 10, 11 - 10
  // = 1.
  QevResourcesManager::Instance->SetResource(BLUE, cost + 1);
  Pass(1);
  Press("activateButton");
  Pass(1);
  EXPECT_EQ(QevResourcesManager::Instance->GetResource(BLUE), 1) << "they are spent";
  EXPECT_GT(ClanBonusOffer::Of(hall, BLUE).secondsLeft, 0) << "and bring what they promised";
}

TEST_F(ClanRoadTest, AReadyLineIsSeenBeforeItGoes) {
  ASSERT_NO_FATAL_FAILURE(OpenTheTalkOfAClan());
  // Counts by the key that is sent, while the screen shows its words, "Well done!".
  auto said = [] { return std::ranges::count(ClanChat::GetMessages(), "CLAN_SAY_WON_1", &ClanMessage::message); };
  Press("chatInput");
  Press("messagesTab");
  Pass(1);
  EXPECT_FALSE(ScreenReader::Find("Well done!")) << "he has only looked elsewhere";
  // "reject" comes first, while nothing has been said yet. After "accept" the count stays at 1,
  // and the check for 0 could no longer hold.
  for (const char* answer : {"reject", "accept"}) {
    Press("phrasesButton");
    Press("Well done!");
    // Switched on just for the answer, so that the line can be seen while it is on its way. Set
    // back to 0 below, it lets the next round start without delay.
    game->Outside().backend.delay = 1;
    Press(answer);
    EXPECT_EQ(ScreenReader::Find("messageLocalization").has_value(), answer == std::string("accept"))
        << "it stays until the clan has it";
    game->Outside().backend.delay = 0;
    Pass(5);
    EXPECT_FALSE(ScreenReader::Find("messageLocalization"));
    EXPECT_EQ(said(), answer == std::string("accept"));
  }
}

TEST_F(ClanRoadTest, AHalfWrittenLineWaitsForWhoeverTurnsElsewhere) {
  ASSERT_NO_FATAL_FAILURE(OpenTheTalkOfAClan());
  auto said = [&] { return std::ranges::count(ClanChat::GetMessages(), "To arms", &ClanMessage::message); };
  Press("chatInput");
  Input::Get().Type("To arms");
  Pass(0.5);
  // Back ends the typing without sending the line.
  Input::Get().KeyDown(Key::Back);
  Input::Get().KeyUp(Key::Back);
  Pass(1);
  // Goes in and out of the field by several ways, none of which may send the line.
  for (const char* elsewhere : {"chatInput", "messagesTab", "chatInput", "closeButton"}) Press(elsewhere);
  Pass(5);
  EXPECT_EQ(said(), 0);
  Press("clanChat");
  Pass(1);
  Press("chatInput");
  // Nothing is typed again after the talk is reopened, so what Enter sends is the line kept from
  // before.
  Input::Get().KeyDown(Key::Enter);
  Pass(5);
  EXPECT_EQ(said(), 1);

  Input::Get().Type("To arms");
  const vec2 send = Ui::Get().ToPixel(ScreenReader::Find("sendButton")->area.Middle());
  // The second tap follows 0.4 after the first and must find an empty line: the count goes from 1
  // to 2, not to 3.
  for (int taps = 0; taps < 2; ++taps) {
    Input::Get().Press(send);
    Pass(0.05);
    Input::Get().Release(send);
    Pass(0.35);
  }
  EXPECT_EQ(said(), 2);
}

TEST_F(ClanRoadTest, WhatOthersDecideAboutHimIsToldAtOnce) {
  ASSERT_NO_FATAL_FAILURE(OpenTheTalkOfAClan());
  OnlineMessage letter;
  letter.messageType = OnlineMessageType::TYPE_CLAN_ACTION;
  letter.body = ToJson(OnlineMessageClanAction{"The Third Legion", "Marcus", ClanActionType::KICK});
  // Hands the letter over as if it had just arrived. No server takes part, so this is about how
  // the news is told and not about the kick itself.
  OnlineMessagesController::OnMessageArrived.Raise(letter);
  Pass(0.5);
  EXPECT_TRUE(ScreenReader::Find("Marcus removed you from the clan The Third Legion.")) << ScreenReader::Describe();
}

TEST_F(ClanRoadTest, AnInvitationLeadsToItsClanAndARefusalIsSeenThere) {
  ASSERT_NO_FATAL_FAILURE(MoveIntoAGrownCity());
  // Opens the file of the running server, so that the test can act for the clan's side.
  Database server(folder + "/backend.db");
  std::string clan;
  server.Each("SELECT id FROM clans WHERE name = 'Under the Arch'", {},
              [&](const Database::Row& row) { clan = row.Text(0); });
  ClanLetters letters(server, CurrentGame::ServerTime());
  letters.Invite(CurrentGame::UserId(), clan);
  Pass(3);
  QevWindow::CloseAll();  // the city has told of its event
  // Fetches letters now instead of waiting for the game to look by itself, and leaves time for
  // them to be shown.
  auto comes = [this] {
    OnlineMessagesController::Instance->ForceCheckForNewOnlineMessages();
    Pass(1);
  };
  comes();
  Press("messages");
  Pass(1);
  Press("See the clan");
  Pass(1);
  EXPECT_TRUE(ScreenReader::Find("Under the Arch")) << ScreenReader::Describe();
  auto button = [] { return ScreenReader::Find("visitorJoinButton")->words; };
  // Kept to compare with later: after a refusal the button must say again what it said before the
  // request.
  std::string before = button();
  Press("visitorJoinButton");
  Pass(1);
  EXPECT_EQ(button(), "Pending...");
  // Written straight into the database, so the open window learns of it only through the letter
  // that comes() fetches.
  ClanApplications(server, CurrentGame::ServerTime()).Reject(clan, CurrentGame::UserId());
  comes();
  EXPECT_EQ(button(), before);
}

TEST_F(ClanRoadTest, TheCityTakesNoPressWhileTheTalkIsOpen) {
  ASSERT_NO_FATAL_FAILURE(OpenTheTalkOfAClan());
  // Drags down from the given place in 10 steps of 20 pixels, 200 in all, and returns how far the
  // camera has gone. The wait after the release lets a late movement count too.
  auto movedBy = [&](float x) {
    vec3 before = CameraView::Main()->object->Position();
    vec2 at = Ui::Get().ToPixel({x, 300});
    Input::Get().Press(at);
    for (int i = 0; i < 10; ++i) {
      Pass(0.05);
      Input::Get().Move(at += vec2(0, 20));
    }
    Input::Get().Release(at);
    Pass(1);
    return glm::distance(before, CameraView::Main()->object->Position());
  };
  constexpr float ON_THE_TALK = 230, BESIDE_IT = 700;
  // The talk must hold the press on itself and also beside it, where the city can be seen.
  for (float x : {ON_THE_TALK, BESIDE_IT}) EXPECT_LT(movedBy(x), 0.01f) << x;
}
}  // namespace
