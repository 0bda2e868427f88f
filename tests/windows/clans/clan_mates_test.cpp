#include "core/trade/OrbManager.h"
#include "devtools/Cheats.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "rules/clans/Clan.h"
#include "rules/clans/ClanChat.h"
#include "rules/clans/ClanController.h"
#include "rules/clans/ClanHelper.h"
#include "rules/clans/server/ClanRequests.h"
#include "services/backend/NameRequests.h"
#include "services/backend/PlayerRequests.h"
#include "support/grown_game.h"
#include "windows/clan_wars/ClanWarsInfoWindow.h"
#include "windows/clan_wars/ClanWarsPreviousInfoWindows.h"
#include "windows/clans/ClanJoinButton.h"
#include "windows/clans/ClanWindow.h"
#include "windows/clans/UIClanChat.h"
#include "windows/clans/UIDonateOrbs.h"
#include "windows/common/account/SyncWindow.h"
#include "windows/common/popups/TextWindows.h"

namespace {
// The player's clan with other people in it, each on a device of his own.
class ClanMatesTest : public GrownGame {
 protected:
  static constexpr double SOON = 4;  // seconds; the talk is asked for every three
  template <class Request>
  BackendResult<typename Request::Answer> Ask(const std::string& who, const Request& request) {
    // Empty until the answer comes, which tells an answer with an error from none at all. Without
    // one the test is marked as failed and goes on with a default result.
    std::optional<BackendResult<typename Request::Answer>> answer;
    game->Outside().backend.WayOf(who).Ask(request, {&scope, [&](const auto& result) { answer = result; }});
    EXPECT_TRUE(PassUntil([&] { return answer.has_value(); })) << TypeOf<Request>().name;
    return answer.value_or(BackendResult<typename Request::Answer>());
  }
  // The name is the same as the id, so that a test can find somebody's request by comparing
  // playerName with the id.
  void SignIn(const std::string& who) {
    Ask(who, LoginWithCustomID{who, true});
    Ask(who, ChangeUserName{who});
  }
  // The asserts end just this helper, so callers wrap it in ASSERT_NO_FATAL_FAILURE to stop as
  // well. It ends with all windows closed.
  void JoinTheClanOf(const std::string& master) {
    ASSERT_TRUE(ComesToCityGrown());
    SignIn(master);
    // This is the clan as it was when founded, before the player came in. Tests use it for its id
    // and name, not for who is in it.
    clan = Ask(master, CreateClan{{.teamName = "The Third Legion"}}).answer.clan.value();
    Clan::JoinClan(clan, {});
    ASSERT_TRUE(PassUntil([] { return Clan::HasClan(); }));
    Pass(1);
    QevWindow::CloseAll();
  }
  ClanInfoData clan;
};

TEST_F(ClanMatesTest, WhoeverIsRefusedSeesWhatAnotherHasDoneAMomentBefore) {
  ASSERT_NO_FATAL_FAILURE(JoinTheClanOf("Marcellia"));
  Ask("Marcellia", SetClanRole{CurrentGame::UserId(), ClanRole::General});
  // The new role is known to the server alone until the clan is asked for again.
  Clan::GetMyClan();
  ASSERT_TRUE(PassUntil(Clan::IsOfficer));
  Ask("Marcellia", StartClanWar{});
  ClanWarsManager& war = *ClanWarsManager::Instance;
  ASSERT_EQ(war.GetState(), ClanWarState::None) << "he has not heard of it";
  std::string refusal;
  // His own attempt fails because the search is on already. The refusal must also bring the
  // manager up to date, without waiting for its next question.
  war.TryToStartClanWars([&](bool, const std::string& why) { refusal = why; });
  Pass(0.5);
  EXPECT_EQ(refusal, WarRefusals::SEARCHES);
  EXPECT_EQ(war.GetState(), ClanWarState::Searching);

  Ask("Marcellia", KickPlayerFromClan{CurrentGame::UserId()});
  ASSERT_TRUE(Clan::HasClan());
  // With the chat open the game asks for the talk every three seconds, and that is how it learns
  // that he is out. The chat must then close by itself.
  UIClanChat::Of().Open();
  Pass(SOON);
  EXPECT_FALSE(Clan::HasClan());
  EXPECT_FALSE(UIClanChat::Of().IsOpen());
}

TEST_F(ClanMatesTest, PaleButtonsSayWhatStandsAgainstThem) {
  ASSERT_NO_FATAL_FAILURE(JoinTheClanOf("Marcellia"));
  auto says = [this](const char* button, const char* why) {
    Pass(5);  // nothing is left of the one before
    Press(button);
    EXPECT_TRUE(ScreenReader::Find(why)) << button << "\n" << ScreenReader::Describe();
  };
  QevWindow::Of<ClanWindow>().MyClanStateAsVisitor(Ask("Marcellia", FindClans{"Two Rivers"}).answer.clans.at(0));
  // Pressed twice on purpose: the reason must come again after the first has faded.
  says("visitorJoinButton", "You are in a clan already.");
  says("visitorJoinButton", "You are in a clan already.");
  QevWindow::CloseAll();
  QevWindow::Of<ClanWarsInfoWindow>().Open();
  says("viewLastWarInfoButton", "No earlier wars are recorded yet.");
  says("mainButton", "The master or a general looks for a clan of about the same size.");
}

TEST_F(ClanMatesTest, WhoeverIsThrownOutWhileHeLooksAtTheWarFindsOtherClansBelowIt) {
  ASSERT_NO_FATAL_FAILURE(JoinTheClanOf("Marcellia"));
  QevWindow::Of<ClanWindow>().Open();
  Pass(1);
  QevWindow::Of<ClanWarsInfoWindow>().Open();
  Pass(1);
  Ask("Marcellia", KickPlayerFromClan{CurrentGame::UserId()});
  // Asks at once instead of waiting, while the war's window still lies over the clan's page.
  Clan::GetMyClan();
  ASSERT_TRUE(PassUntil([] { return !Clan::HasClan(); }));
  Pass(1);
  EXPECT_EQ(QevWindow::Of<ClanWindow>().State(), ClanWindow::WindowState::FINDCLANSTATE) << ScreenReader::Describe();
}

TEST_F(ClanMatesTest, NoPageOfHisClanStaysOpenToWhoeverWasThrownOut) {
  ASSERT_NO_FATAL_FAILURE(JoinTheClanOf("Marcellia"));
  ClanWindow& page = QevWindow::Of<ClanWindow>();
  auto& wars = QevWindow::Of<ClanWarsPreviousInfoWindows>();
  auto& orbs = QevWindow::Of<InputMessageWindow>();
  const std::pair<const char*, std::function<void()>> deeds[] = {{"earlier wars", [&] { wars.Open(); }},
                                                                 {"orbs", [&] { Press("sendButton"); }}};
  for (auto& [name, deed] : deeds) {
    // The round before ended with him thrown out, so he has to join again. The clan is open, and
    // no one needs to let him in.
    Clan::JoinClan(clan, {});
    ASSERT_TRUE(PassUntil([] { return Clan::HasClan(); })) << name;
    page.Open();
    Pass(1);
    // Compares the text, since name is a plain character pointer and == between two of those would
    // compare addresses.
    if (name == std::string("orbs"))
      for (const char* button : {"orbsButton", "askClanButton"}) Press(button);
    Pass(1);
    Ask("Marcellia", KickPlayerFromClan{CurrentGame::UserId()});
    ASSERT_TRUE(Clan::HasClan()) << "he has not heard of it";
    // He acts on a page that is out of date, so the window he opens or the request he sends must
    // not outlast the news.
    deed();
    Pass(SOON);
    EXPECT_FALSE(Clan::HasClan()) << name;
    EXPECT_EQ(page.State(), ClanWindow::WindowState::FINDCLANSTATE) << name;
    EXPECT_FALSE(wars.IsOpened() || orbs.IsOpened()) << name;
    QevWindow::CloseAll();
    Pass(1);
  }
}

TEST_F(ClanMatesTest, AWarIsAnnouncedWhenTheGameKnowsWhoseItIs) {
  ASSERT_NO_FATAL_FAILURE(JoinTheClanOf("Marcellia"));
  Ask("Marcellia", StartClanWar{});
  Clan::SetCurrent(std::nullopt);  // as after a start in which that answer got lost
  // Gives the search time to find an enemy.
  DeviceClock::Advance(TimeSpan::Minutes(1));
  ClanWarsManager& war = *ClanWarsManager::Instance;
  war.GetClanWarsDetails();
  ASSERT_TRUE(PassUntil([&] { return war.HasNewWar(); }));
  // The war is known but his clan is not, so nothing may be announced yet. The popup has to come
  // by itself as soon as the clan is there.
  EXPECT_FALSE(ClanWarsInfoWindow::OpenAutomaticallyIfNeeded());
  Clan::GetMyClan();
  ASSERT_TRUE(PassUntil([] { return QevWindow::Of<ClanWarStartedPopup>().IsOpened(); }));
  Pass(1);
  EXPECT_TRUE(ScreenReader::Find("A clan war has started against " + war.EnemyTeam()->teamName + "!"));
}

TEST_F(ClanMatesTest, ALineStaysInItsFieldUntilTheClanHasIt) {
  ASSERT_NO_FATAL_FAILURE(JoinTheClanOf("Marcellia"));
  UIClanChat::Of().Open();
  Pass(1);
  Press("chatInput");
  auto& field = *UIClanChat::Of().object->Find("chatInput")->Get<TextField>();
  // Holds the answer back for a second, so that the "!" is typed while the line is still on its
  // way.
  game->Outside().backend.delay = 1;
  for (bool fails : {false, true}) {
    Input::Get().Type("To arms");
    game->Outside().backend.fails = fails;
    Press("sendButton");
    Input::Get().Type("!");
    EXPECT_EQ(field.Get(), "To arms") << "it is on its way";
    Pass(3);
    // A line that arrived leaves the field, and one that failed stays for another try. In neither
    // case may the "!" have got in.
    EXPECT_EQ(field.Get(), fails ? "To arms" : "");
    // Gives the field its focus back for the second round.
    if (!fails) Press("chatInput");
  }
}

TEST_F(ClanMatesTest, AWarThatBeginsWaitsForWhoeverWritesToHisClan) {
  ASSERT_NO_FATAL_FAILURE(JoinTheClanOf("Marcellia"));
  UIClanChat::Of().Open();
  Pass(1);
  Press("chatInput");
  Input::Get().Type("To ar");
  Ask("Marcellia", StartClanWar{});
  DeviceClock::Advance(TimeSpan::Minutes(1));
  ASSERT_TRUE(PassUntil([] { return ClanWarsManager::Instance->HasNewWar(); }));
  // Time enough for the popup to come up wrongly and take the rest of the typing away.
  Pass(2);
  Input::Get().Type("ms!");
  Press("sendButton");
  EXPECT_TRUE(PassUntil([] { return QevWindow::Of<ClanWarStartedPopup>().IsOpened(); }));
  Pass(SOON);
  // Asks for the talk once more, so that a line added on sending and again on hearing would be
  // counted twice.
  ClanChat::GetClanChat();
  Pass(1);
  EXPECT_EQ(std::ranges::count(ClanChat::GetMessages(), "To arms!", &ClanMessage::message), 1);
}

TEST_F(ClanMatesTest, TheNewsOfAWholeWarAreLookedIntoOnce) {
  ASSERT_NO_FATAL_FAILURE(JoinTheClanOf("Marcellia"));
  // Ten starts and ten calls off leave at least twenty lines in the talk. A question about the war
  // for each of them would go far beyond the limit below.
  for (int i = 0; i < 10; ++i) {
    Ask("Marcellia", StartClanWar{});
    Ask("Marcellia", CancelClanWar{});
  }
  ASSERT_TRUE(ComesToCity());
  ASSERT_TRUE(PassUntil([] { return ClanChat::GetMessages().size() >= 20; }));
  Pass(1);
  constexpr int FOR_ITS_OWN_SAKE = 5;  // a new start, a clan that is known, a scene
  EXPECT_LE(game->Outside().backend.CountAsked("GetClanWar"), FOR_ITS_OWN_SAKE);
}

TEST_F(ClanMatesTest, AClanThatHeLooksAtIsShownAsTheServerHasIt) {
  ASSERT_TRUE(ComesToCityGrown());
  SignIn("Marcellia");
  clan = Ask("Marcellia", CreateClan{{.teamName = "The Third Legion"}}).answer.clan.value();
  clan.members.clear();  // as lists tell of it
  auto& window = QevWindow::Of<ClanWindow>();
  // The members can't be fetched at first, so the page has to say that it is still asking, then
  // try again by itself once the server answers.
  game->Outside().backend.fails = true;
  window.MyClanStateAsVisitor(clan);
  Pass(1);
  EXPECT_TRUE(ScreenReader::Find("Asking who is where…")) << ScreenReader::Describe();
  game->Outside().backend.fails = false;
  EXPECT_TRUE(PassUntil([&] { return !window.Shown()->members.empty(); })) << "he is not left with half of it";
  // The page still offers to join an open clan. The server takes the press as a request to be let
  // in, and the button has to follow the answer and not what it showed.
  Ask("Marcellia", ModifyClanData{{.teamName = clan.teamName, .isOpen = false}});
  Press("Join");
  EXPECT_TRUE(PassUntil([] { return ScreenReader::Find("Pending...").has_value(); })) << "it has closed meanwhile";
  auto& button = *window.object->Find("visitorJoinButton")->Get<ClanJoinButton>();
  clan.isOpen = false;
  ClanInfoData full = clan;
  full.joinRequestPending = true;
  // Full and pending at once: being full wins, and the button can't be pressed.
  full.memberCount = ClanInfoData::MAX_MEMBERS;
  button.Initialize(full);
  EXPECT_FALSE(button.Get<VeltrinButton>()->IsInteractable()) << "he is told that it is full";
  button.Initialize(clan);
  game->Outside().backend.delay = 1;
  // The answer takes a second, and by then the button stands for another clan. It must not put the
  // state of the first on the second.
  Press("visitorJoinButton");
  clan.teamId = "another";
  button.Initialize(clan);
  Pass(3);
  EXPECT_FALSE(ScreenReader::Find("Pending...")) << "that was another clan";
  game->Outside().backend.delay = 0;
  // The server knows no clan with this id, so the page has to fall back to the search instead of
  // asking on and on.
  clan.teamId = "gone";
  window.MyClanStateAsVisitor(clan);
  EXPECT_TRUE(PassUntil([&] { return window.State() == ClanWindow::WindowState::FINDCLANSTATE; }));
}

TEST_F(ClanMatesTest, WhoeverJoinsComesToTheClanThatStoodThereWhenTheFingerCame) {
  ASSERT_TRUE(ComesToCityGrown());
  for (const char* who : {"Marcellia", "Gaia"}) SignIn(who);
  clan = Ask("Marcellia", CreateClan{{.teamName = "The Third Legion"}}).answer.clan.value();
  const ClanInfoData other = Ask("Gaia", CreateClan{{.teamName = "The Next One"}}).answer.clan.value();
  auto& window = QevWindow::Of<ClanWindow>();
  window.MyClanStateAsVisitor(clan);
  Pass(1);
  auto join = ScreenReader::Find("visitorJoinButton");
  ASSERT_TRUE(join) << ScreenReader::Describe();
  const vec2 at = Ui::Get().ToPixel(join->area.Middle());
  // Press and release are sent apart, with the button given another clan in between. What counts
  // is the clan at the moment of the press.
  Input::Get().Press(at);
  Pass(0.1);
  window.object->Find("visitorJoinButton")->Get<ClanJoinButton>()->Initialize(other);
  Input::Get().Release(at);
  ASSERT_TRUE(PassUntil(Clan::HasClan));
  EXPECT_EQ(Clan::Current()->teamName, clan.teamName);
}

TEST_F(ClanMatesTest, WhoeverLooksAtSomethingElseWhileHeWritesGoesOnWithHisLine) {
  ASSERT_NO_FATAL_FAILURE(JoinTheClanOf("Marcellia"));
  UIClanChat::Of().Open();
  Pass(1);
  Press("chatInput");
  Input::Get().Type("To ar");
  game->Outside().backend.delay = 1;  // he sees that the game finds its server again
  // After a minute away the game goes through its start again, with the sync window in front. The
  // chat and the half-written line have to come through that.
  game->Sleep(60);
  ASSERT_TRUE(PassUntil([] { return QevWindow::Of<SyncWindow>().IsSeen(); }));
  ASSERT_TRUE(PassUntil([] { return !CurrentGame::isStartingUp; }));
  Pass(1);
  ASSERT_TRUE(UIClanChat::Of().IsOpen());
  EXPECT_EQ(ScreenReader::Find("chatInput")->words, "To ar");
}

TEST_F(ClanMatesTest, WhoeverChoosesOrbsToGiveSeesWhatOthersGive) {
  ASSERT_NO_FATAL_FAILURE(JoinTheClanOf("Marcellia"));
  Ask("Marcellia", RequestOrbs{.amount = 15});
  UIClanChat::Of().Open();
  ASSERT_TRUE(PassUntil([] { return !ClanChat::GetOrbRequests().empty(); }));
  // A copy, because the list it comes from is filled anew with each answer while the window is
  // open.
  OrbRequest request = ClanChat::GetOrbRequests()[0];
  auto& window = QevWindow::Of<UIDonateOrbs>();
  window.Open(request);
  UIClanChat::Of().Close();
  EXPECT_FALSE(window.IsOpened()) << "it stood beside the talk";
  UIClanChat::Of().Open();
  window.Open(request);
  auto give = [&](const std::string& who, const std::vector<OrbCollection>& orbs) {
    SignIn(who);
    Ask(who, JoinClan{clan.teamId});
    EXPECT_TRUE(Ask(who, DonateOrbs{request.messageId, orbs}).answer.taken);
    Pass(SOON);
  };
  // A big orb counts 5 and a medium one 3, so the two make 8 of the 15 wanted.
  give("Gaia", {{OrbColor::BLUE, OrbSize::BIG, 1}, {OrbColor::GREEN, OrbSize::MEDIUM, 1}});
  EXPECT_TRUE(ScreenReader::Find("Marcellia gets 8 of 15"));
  // Seven small ones fill the rest, 8 + 7 = 15, and the window has nothing left to ask for.
  give("Bert", {{OrbColor::PINK, OrbSize::SMALL, 7}});
  EXPECT_FALSE(window.IsOpened()) << "nobody wants them any more";
  std::map<OrbColor, int> got;
  // Donations are paid out in small orbs whatever size was given, so the big blue one arrives as 5
  // and the medium green one as 3.
  for (auto& donation : Ask("Marcellia", GetMyOrbDonations{}).answer.donations)
    got[donation.orbColor] += donation.amount;
  EXPECT_EQ(got, (std::map<OrbColor, int>{{OrbColor::GREEN, 3}, {OrbColor::BLUE, 5}, {OrbColor::PINK, 7}}));
}

TEST_F(ClanMatesTest, OrbsGivenInTheSecondInWhichSomebodyLeavesAreWithOneOfTheTwo) {
  ASSERT_NO_FATAL_FAILURE(JoinTheClanOf("Marcellia"));
  OrbCollection gift{OrbColor::GREEN, OrbSize::SMALL, 5};
  // Enough for all three rounds, which take 15 at the most.
  OrbManager::Add({gift.orbColor, gift.orbSize, 30});
  auto own = [&] { return OrbManager::GetOrbQuantity(gift.GetKey()); };
  std::string request;
  // What happens while the gift is under way: the asker leaves, somebody else fills part of the
  // request, or the giver himself leaves. The last one must stay last, for he has no clan
  // afterwards.
  const std::pair<const char*, std::function<void(const std::string&)>> meanwhile[] = {
      {"Ada", [&](const std::string& asker) { Ask(asker, LeaveClan{}); }},
      {"Bert",
       [&](const std::string&) {
         // 4 of the 6 wanted are gone with this, so at most 2 of his 5 still fit and the others
         // have to come back to him.
         EXPECT_TRUE(Ask("Marcellia", DonateOrbs{request, {{OrbColor::PINK, OrbSize::SMALL, 4}}}).answer.taken);
       }},
      {"Celia", [](const std::string&) { Clan::LeaveClan({}); }},
  };
  for (auto& [asker, happens] : meanwhile) {
    SignIn(asker);
    Ask(asker, JoinClan{clan.teamId});
    Ask(asker, RequestOrbs{.amount = 6});
    ClanChat::GetClanChat();
    const OrbRequest* wanted = nullptr;
    ASSERT_TRUE(PassUntil([&] {
      // Requests of earlier rounds may still be listed, so the one of this round's asker is picked
      // by name.
      for (auto& r : ClanChat::GetOrbRequests()) wanted = r.playerName == asker ? &r : wanted;
      return wanted;
    }));
    request = wanted->messageId;
    int had = own();
    ASSERT_TRUE(ClanHelper::DonateOrbs(*wanted, {gift}, {}));
    happens(asker);
    Pass(SOON);
    int given = 0;
    // Counts his colour alone, because the pink orbs from Marcellia are not part of his sum.
    for (auto& donation : Ask(asker, GetMyOrbDonations{}).answer.donations)
      given += donation.orbColor == gift.orbColor ? donation.amount : 0;
    // No orb may be lost or doubled. If he had 30 and 2 were taken, he must hold 28. If the gift
    // came too late, he still has 30 and the asker got none.
    EXPECT_EQ(own() + given, had) << asker;
    // A gift that is settled must not stay in the save, or it would be sent again.
    EXPECT_TRUE(CurrentGame::gameData->clanGifts.empty()) << asker;
  }
}

TEST_F(ClanMatesTest, WhoeverComesBackHearsOfTheOrbsThatHeWasGivenMeanwhile) {
  ASSERT_NO_FATAL_FAILURE(JoinTheClanOf("Marcellia"));
  bool hasAsked = false;
  ClanHelper::RequestOrbs(6, "", [&](bool works, const std::string&) { hasAsked = works; });
  ASSERT_TRUE(PassUntil([&] { return hasAsked; }));
  // Read from the server in the name of Marcellia, so the game itself does not get to see the gift
  // before it starts anew.
  std::string request = Ask("Marcellia", GetClanChat{}).answer.requests.at(0).messageId;
  EXPECT_TRUE(Ask("Marcellia", DonateOrbs{request, {{OrbColor::BLUE, OrbSize::SMALL, 4}}}).answer.taken);
  ASSERT_TRUE(ComesToCity());
  Pass(1);
  EXPECT_TRUE(ScreenReader::Find("The Third Legion gave you orbs: 4")) << ScreenReader::Describe();
}

TEST_F(ClanMatesTest, WhoeverComesBackHearsThatNobodyWantedHisOrbs) {
  ASSERT_NO_FATAL_FAILURE(JoinTheClanOf("Marcellia"));
  Ask("Marcellia", RequestOrbs{.amount = 5});
  ClanChat::GetClanChat();
  ASSERT_TRUE(PassUntil([] { return !ClanChat::GetOrbRequests().empty(); }));
  OrbRequest request = ClanChat::GetOrbRequests()[0];
  OrbManager::Add({OrbColor::GREEN, OrbSize::SMALL, 5});
  game->Outside().backend.fails = true;
  // Returns true though the server can't be reached: the gift is accepted here and has to be
  // settled later.
  ASSERT_TRUE(ClanHelper::DonateOrbs(request, {{OrbColor::GREEN, OrbSize::SMALL, 5}}, {}));
  SignIn("Gaia");
  Ask("Gaia", JoinClan{clan.teamId});
  // The failure set above strikes the game and not the others, so Gaia can fill the whole request
  // of 5 before his gift gets through.
  EXPECT_TRUE(Ask("Gaia", DonateOrbs{request.messageId, {{OrbColor::PINK, OrbSize::SMALL, 5}}}).answer.taken);
  Pass(1);
  ASSERT_TRUE(ComesToCity());
  Pass(1);
  EXPECT_TRUE(CurrentGame::gameData->clanGifts.empty());
  EXPECT_TRUE(ScreenReader::Find("These orbs are no longer needed. You keep them.")) << ScreenReader::Describe();
}

TEST_F(ClanMatesTest, WhoseClanCouldNotBeAskedForHasItAgainSoon) {
  ASSERT_NO_FATAL_FAILURE(JoinTheClanOf("Marcellia"));
  Clan::SetCurrent(std::nullopt);
  game->Outside().backend.fails = true;
  // A new controller asks for the clan as it does at a start, and this first question fails. Six
  // seconds later it must have asked again without any help.
  World::Get().Create("After a start").Add<ClanController>();
  Pass(1);
  game->Outside().backend.fails = false;
  Pass(6);
  EXPECT_TRUE(Clan::HasClan());
}

TEST_F(ClanMatesTest, WhoHasLookedAtAClanComesBackToThoseForHim) {
  ASSERT_TRUE(ComesToCityGrown());
  QevWindow::Of<ClanWindow>().Open();
  Pass(1);
  Press("searchField");
  // Written in small letters, though the clan is called Two Rivers: the search must not mind.
  Input::Get().Type("two rivers");
  Press("searchButton");
  Pass(1);
  EXPECT_TRUE(ScreenReader::Find("Results for two rivers")) << ScreenReader::Describe();
  Press("clanName");
  Pass(1);
  Press("visitorBackButton");
  Pass(1);
  EXPECT_TRUE(ScreenReader::Find("Clans for you")) << ScreenReader::Describe();
  EXPECT_FALSE(ScreenReader::Find("two rivers")) << "nothing stays of his search";
  Press("searchField");
  Input::Get().Type("zz");
  Press("searchButton");
  Pass(1);
  auto heading = ScreenReader::Find("Results for zz"), none = ScreenReader::Find("No clan has exactly that name.");
  ASSERT_TRUE(heading && none) << ScreenReader::Describe();
  // A smaller y is higher up on the screen.
  EXPECT_LT(heading->area.y, none->area.y) << "what it is about stands first";
}

TEST_F(ClanMatesTest, ABannerDrawnForAClanOfHisOwnIsNotOfferedToTheOneThatTakesHimIn) {
  ASSERT_TRUE(ComesToCityGrown());
  SignIn("Marcellia");
  clan = Ask("Marcellia", CreateClan{{.teamName = "The Third Legion"}}).answer.clan.value();
  QevWindow::Of<ClanWindow>().Open();
  Pass(1);
  Press("createButton");
  Pass(1);
  Press("editFlagButton");
  Pass(1);
  // He is taken in while the editor is still open, so saving now would send his drawing to a clan
  // that he did not found.
  Clan::JoinClan(clan, {});
  ASSERT_TRUE(PassUntil(Clan::HasClan));
  Press("saveChangesButton");
  Pass(1);
  EXPECT_EQ(game->Outside().backend.CountAsked("ModifyClanData"), 0);
}

TEST_F(ClanMatesTest, WhoeverHasAClanByNowKeepsItThoughTheFirstQuestionAboutItWasLost) {
  ASSERT_NO_FATAL_FAILURE(JoinTheClanOf("Marcellia"));
  bool hasLost = false;
  game->Outside().backend.fails = true;
  World::Get().Create("After a start").Add<ClanController>();
  Clan::SetCurrent(std::nullopt);
  Pass(1);
  game->Outside().backend.fails = false;
  // This question brings the clan before the controller has tried again. The controller's second
  // try must then not clear it.
  Clan::GetMyClan({});  // as the clan's window asks
  ASSERT_TRUE(PassUntil(Clan::HasClan));
  // Added after the clan is back, so that just a loss from here on is noticed, even one that is
  // made good at once.
  Clan::OnChanged.Add(&scope, [&] { hasLost |= !Clan::HasClan(); });
  Pass(6);
  EXPECT_FALSE(hasLost);
}

TEST_F(ClanMatesTest, WhoeverIsTakenInWhileHeFightsHearsOfItAfterwards) {
  ASSERT_TRUE(ComesToCityGrown());
  SignIn("Marcellia");
  clan = Ask("Marcellia", CreateClan{{.teamName = "The Third Legion", .isOpen = false}}).answer.clan.value();
  // The clan is closed, so this leaves a request that Marcellia answers during the fight.
  Clan::JoinClan(clan, {});
  EXPECT_EQ(Cheats::Do("Development match"), "");
  ASSERT_TRUE(StandsInArena());
  Ask("Marcellia", AnswerJoinRequest{CurrentGame::UserId(), true});
  // The game knows already in the arena that he is in, but the welcome has to wait until he stands
  // in the city.
  ASSERT_TRUE(PassUntil(Clan::HasClan));
  Pass(1);
  EXPECT_EQ(Cheats::Do("Leave the fight"), "");
  auto isWelcomed = [] { return ScreenReader::Find("The clan The Third Legion has taken you in. Welcome!"); };
  ASSERT_TRUE(PassUntil([&] { return IsInCity() && isWelcomed(); }));
  // The first welcome must be gone before asking again, or it would be taken for a second one.
  ASSERT_TRUE(PassUntil([&] { return !isWelcomed(); }));
  Clan::GetMyClan();
  Pass(1);
  EXPECT_FALSE(isWelcomed()) << "once is enough";
}

TEST_F(ClanMatesTest, WhoeverIsThrownOutWhileHeLooksAtTheWarsMapIsNotToldThatTheWarIsOver) {
  ASSERT_NO_FATAL_FAILURE(JoinTheClanOf("Marcellia"));
  Ask("Marcellia", StartClanWar{});
  DeviceClock::Advance(TimeSpan::Minutes(1));
  ClanWarsManager& war = *ClanWarsManager::Instance;
  ASSERT_TRUE(PassUntil([&] { return war.IsAtWar(); }));
  QevWindow::CloseAll();
  ASSERT_TRUE(SceneOperations::GoToClanWarsScene());
  ASSERT_TRUE(PassUntil([] { return IsIn(GameFSM::Instance->clanWarsState); }));
  Pass(2);
  Ask("Marcellia", KickPlayerFromClan{CurrentGame::UserId()});
  // He hears of it through the war and not through the clan: the answer takes the war away, and
  // that must not be read as its end.
  war.GetClanWarsDetails();
  ASSERT_TRUE(PassUntil([&] { return !war.IsAtWar(); }));
  Pass(0.5);
  EXPECT_TRUE(ScreenReader::Find("You need a clan for that.")) << ScreenReader::Describe();
  EXPECT_TRUE(PassUntil([] { return ScreenReader::Find("Marcellia removed you from the clan").has_value(); }));
  // What he has been told must not be kept for the city as well.
  EXPECT_TRUE(ClanController::untold.empty()) << "he would hear it again";
  EXPECT_TRUE(ReachesCity());
}

TEST_F(ClanMatesTest, WhoeverIsAcceptedIsTheOneWhoStoodThereWhenTheFingerCame) {
  ASSERT_NO_FATAL_FAILURE(JoinTheClanOf("Marcellia"));
  Ask("Marcellia", SetClanRole{CurrentGame::UserId(), ClanRole::General});
  Ask("Marcellia", ModifyClanData{{.teamName = "The Third Legion", .isOpen = false}});
  // Three ask to come in, so two remain when the first is turned down, and the second moves up
  // under the finger.
  for (const char* who : {"Anna", "Bertus", "Cato"}) {
    SignIn(who);
    Ask(who, JoinClan{clan.teamId});
  }
  Clan::GetMyClan();
  ASSERT_TRUE(PassUntil(Clan::IsOfficer));
  UIClanChat::Of().Open();
  Pass(SOON);
  ASSERT_EQ(ClanChat::GetJoinRequests().size(), 3u);
  Press("requestsTab");
  Pass(0.5);
  // Copies, since the list changes before the second one is looked up.
  const ClanMember first = ClanChat::GetJoinRequests()[0], second = ClanChat::GetJoinRequests()[1];
  auto accept = ScreenReader::Find("acceptButton");
  ASSERT_TRUE(accept) << ScreenReader::Describe();
  const vec2 at = Ui::Get().ToPixel(accept->area.Middle());
  Input::Get().Press(at);
  Pass(0.1);
  Ask("Marcellia", AnswerJoinRequest{first.playFabPlayerId, false});
  ClanChat::GetClanChat();
  ASSERT_TRUE(PassUntil([] { return ClanChat::GetJoinRequests().size() == 2; }));
  // The finger went down on the first one, who is gone by now. Letting go must not accept whoever
  // took his place.
  Input::Get().Release(at);
  Pass(SOON);
  EXPECT_FALSE(Clan::Current()->FindMember(second.playFabPlayerId)) << "nobody has accepted him";
}
TEST_F(ClanMatesTest, WhoeverCallsASearchOffBeginsNone) {
  ASSERT_NO_FATAL_FAILURE(JoinTheClanOf("Marcellia"));
  // As a general he may begin a search, so a press on the button that came too late could really
  // start one.
  Ask("Marcellia", SetClanRole{CurrentGame::UserId(), ClanRole::General});
  Clan::GetMyClan();
  ASSERT_TRUE(PassUntil(Clan::IsOfficer));
  ClanWarsManager& war = *ClanWarsManager::Instance;
  for (bool isAlone : {true, false}) {
    Ask("Marcellia", StartClanWar{});
    QevWindow::Of<ClanWarsInfoWindow>().Open();
    ASSERT_TRUE(PassUntil([&] { return war.GetState() == ClanWarState::Searching; }));
    Pass(1.5);
    if (isAlone) {
      // The first press calls the search off. The one further down comes right after it, when the
      // same button could already mean the opposite.
      Press("mainButton");
    } else {
      Ask("Marcellia", CancelClanWar{});
      war.GetClanWarsDetails();
    }
    ASSERT_TRUE(PassUntil([&] { return war.GetState() == ClanWarState::None; }));
    Press("mainButton");
    Pass(1);
    EXPECT_EQ(war.GetState(), ClanWarState::None) << (isAlone ? "he has tapped twice" : "the master was faster");
    QevWindow::CloseAll();
    Pass(1);
  }
}
}  // namespace
