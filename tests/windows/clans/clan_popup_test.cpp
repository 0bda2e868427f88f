/*
 * Plays the clan popup of a map scene against a backend whose delays and failures the test sets.
 * The fixture has two ways to act: Ask speaks to the backend directly as another account, while
 * Press and PressAll go through the buttons as the player does. Where others are needed they
 * prepare the server that way, and the popup learns of it only when it asks. What ScreenReader
 * sees is then compared with what Clan holds. A delay or failure switched on in mid-test lasts
 * until it is switched off, so steps that need a normal answer must come after that.
 */
#include "core/InternetConnectionChecker.h"
#include "engine/ui/rows.h"
#include "engine/ui/text.h"
#include "engine/ui/text_field.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "rules/clans/Clan.h"
#include "rules/clans/server/ClanRequests.h"
#include "services/backend/NameRequests.h"
#include "services/backend/PlayerRequests.h"
#include "support/grown_game.h"
#include "windows/clans/ClanWindow.h"
#include "windows/clans/UIClanOverview.h"
#include "windows/clans/UIClanPopup.h"

namespace {
// On a map, from which the Clan Hall is far away.
class ClanPopupTest : public GrownGame {
 protected:
  template <class Request>
  typename Request::Answer Ask(const std::string& who, const Request& request) {
    // Stays empty until the callback has run, which happens while PassUntil lets the game go on.
    // That it has a value means an answer has come, whatever the answer says.
    std::optional<BackendResult<typename Request::Answer>> answer;
    game->Outside().backend.WayOf(who).Ask(request, {&scope, [&](const auto& result) { answer = result; }});
    // ASSERT needs a function that returns nothing, so a missing answer is only noted as a failure
    // and the caller goes on with a default Answer.
    EXPECT_TRUE(PassUntil([&] { return answer.has_value(); })) << TypeOf<Request>().name;
    return answer ? answer->answer : typename Request::Answer();
  }
  // The login has to come first, because the name is then asked for as that account. The same word
  // serves as custom ID and as user name.
  void SignIn(const std::string& who) {
    Ask(who, LoginWithCustomID{who, true});
    Ask(who, ChangeUserName{who});
  }
  // If the answer holds no clan, the caller gets a default ClanInfoData.
  ClanInfoData Found(const std::string& master, const ClanForm& form) {
    SignIn(master);
    return Ask(master, CreateClan{form}).clan.value_or(ClanInfoData());
  }
  bool IsOnMap() {
    // The button alone is not enough: it must be uncovered and the change of scene must be over
    // before a press can be trusted to reach it.
    return PassUntil([] {
      auto door = ScreenReader::Find("clanPopup");
      return door && !door->covered && !SceneOperations::IsTransitionAcitve();
    });
  }
  // A failing ASSERT leaves only this function, so callers wrap it in ASSERT_NO_FATAL_FAILURE to
  // stop as well.
  void GoToMap() {
    ASSERT_TRUE(SceneOperations::GoToMapScene());
    ASSERT_TRUE(IsOnMap()) << ScreenReader::Describe();
    Pass(1);
  }
  void PressAll(std::initializer_list<const char*> buttons) {
    // The pause follows the last button too, which is why callers can check the result right after
    // PressAll.
    for (const char* button : buttons) Press(button), Pass(0.7);
  }
  static bool Sees(const std::string& what) { return ScreenReader::Find(what).has_value(); }
  // False for a button that is disabled and also for one that is not on the screen.
  static bool CanPress(const char* button) {
    auto seen = ScreenReader::Find(button);
    return seen && seen->enabled;
  }
  Object& Panel(const char* name) { return *QevWindow::Of<UIClanPopup>().object->Find(name); }
};

TEST_F(ClanPopupTest, AClanIsFoundedLedAndLeftFromTheMap) {
  ASSERT_TRUE(ComesToCityGrown());
  // Marcellia takes the name first, so that the player's own attempt with it is refused.
  Found("Marcellia", {.teamName = "The Third Legion"});
  ASSERT_NO_FATAL_FAILURE(GoToMap());
  PressAll({"clanPopup", "New clan"});
  EXPECT_FALSE(CanPress("createButton")) << "it has no name yet";
  Press("nameInput");
  Input::Get().Type("The Third Legion");
  PressAll({"createButton"});
  EXPECT_TRUE(Sees("Another clan has this name."));
  EXPECT_EQ(ScreenReader::Find("nameInput")->words, "The Third Legion") << "he goes on with what he wrote";
  Press("nameInput");
  // The typing goes on behind the refused name: "The Third Legion" and "#s" end as "The Third
  // Legions". The # is dropped, and the s alone makes the name a new one.
  Input::Get().Type("#s");
  Press("createButton");
  ASSERT_TRUE(PassUntil(Clan::HasClan));
  EXPECT_EQ(Clan::Current()->teamName, "The Third Legions");
  EXPECT_EQ(Clan::Current()->language, "");
  Pass(1);
  ASSERT_TRUE(Panel("myClanPanel").IsActive());
  auto area = [&](const char* name) { return Panel("myClanPanel").Find(name)->Get<Rect>()->OnCanvas(); };
  EXPECT_LT(area("clanRanking").Right(), area("clanLevel").x) << "its place lies beside its level";

  for (const char* who : {"Anna", "Bertus"}) {
    SignIn(who);
    Ask(who, JoinClan{Clan::Current()->teamId});
  }
  // Anna and Bertus joined through the backend, so the list is refreshed before it is counted: the
  // founder and the two of them make 3.
  PressAll({"refreshButton"});
  ASSERT_EQ(Clan::Current()->memberCount, 3);
  auto general = [] { return std::ranges::count(Clan::Current()->members, ClanRole::General, &ClanMember::role); };
  PressAll({"promoteButton"});
  EXPECT_EQ(general(), 1);
  PressAll({"demoteButton"});
  EXPECT_EQ(general(), 0);
  // Both taps together take 2 x (0.1 + 0.4) = 1, so with a delay of 2 the first kick is still
  // unanswered when the second tap comes.
  game->Outside().backend.delay = 2;
  // Worked out once for both taps. Looking the button up again would hide the case in which the
  // list moves up and another member's button lies under the same finger.
  const vec2 at = Ui::Get().ToPixel(ScreenReader::Find("kickButton")->area.Middle());
  for (int tap = 0; tap < 2; ++tap) {
    Input::Get().Press(at);
    Pass(0.1);
    Input::Get().Release(at);
    Pass(0.4);
  }
  EXPECT_TRUE(Clan::IsRequestRunning());
  Pass(3);
  EXPECT_EQ(Clan::Current()->memberCount, 2) << "the second tap was not for the next one";
  game->Outside().backend.delay = 0;

  game->Outside().backend.fails = true;
  PressAll({"kickButton"});
  EXPECT_EQ(Clan::Current()->memberCount, 2);
  EXPECT_TRUE(CanPress("kickButton")) << "he may try again";
  game->Outside().backend.fails = false;
  PressAll({"leaveButton", "yesButton"});
  ASSERT_TRUE(PassUntil([] { return !Clan::HasClan(); })) << ScreenReader::Describe();
  Pass(1);
  EXPECT_TRUE(Panel("joinPanel").IsActive());
}

TEST_F(ClanPopupTest, ClansAreFoundPageByPageAlsoWhenTheServerIsSilentAtFirst) {
  ASSERT_TRUE(ComesToCityGrown());
  ClanInfoData closed = Found("Marcellia", {.teamName = "The Closed Door", .isOpen = false});
  // One more than the player has, so he just misses it whatever his fame is.
  Found("Gaia", {.teamName = "The High Door", .minFame = CurrentGame::User()->GetFame() + 1});
  ASSERT_NO_FATAL_FAILURE(GoToMap());
  // Set before the popup opens, so that its very first question for clans fails.
  game->Outside().backend.fails = true;
  PressAll({"clanPopup"});
  auto says = [&] { return Panel("joinPanel").Find("noClansMessage")->Get<Text>()->text.Source(); };
  EXPECT_EQ(says(), "GENERAL_CONNECTION_ERROR");
  game->Outside().backend.fails = false;
  ASSERT_TRUE(PassUntil([] { return Sees("joinButton"); })) << "it asks again by itself";
  auto cards = [&] { return Panel("joinPanel").Find("rows")->Get<Rows>()->Count(); };
  EXPECT_EQ(cards(), 10);
  EXPECT_FALSE(CanPress("prevButton"));
  PressAll({"nextButton"});
  EXPECT_EQ(cards(), 1) << "the last one begins the next page";
  EXPECT_FALSE(CanPress("nextButton"));
  auto search = [&](const std::string& name) {
    // Puts the name into the field without any typing; only the button starts the search.
    Panel("nameField").Get<TextField>()->Set(name);
    PressAll({"searchButton"});
  };
  // The player still stands on the second page, so a single hit is seen only if the search does
  // not carry that page on.
  search("The High Door");
  EXPECT_TRUE(Sees("The High Door")) << "it is not behind a first page that nobody sees";
  EXPECT_FALSE(CanPress("joinButton"));
  // With ## in front the search takes a clan's id instead of its name.
  search("##" + closed.teamId);
  PressAll({"joinButton"});
  EXPECT_TRUE(Sees("Pending..."));
  EXPECT_FALSE(CanPress("joinButton"));
  // Raises the fame while the request still waits. The button then goes from "Pending..." to a
  // disabled "Join".
  Ask("Marcellia", ModifyClanData{{.teamName = closed.teamName, .isOpen = false, .minFame = 100000}});
  PressAll({"searchButton"});
  EXPECT_TRUE(Sees("Join")) << "it wants more fame by now";
  EXPECT_FALSE(CanPress("joinButton"));
  Ask("Marcellia", AnswerJoinRequest{CurrentGame::UserId(), true});
  // The yes came from another account, so the player's side has to ask for its clan.
  Clan::GetMyClan();
  ASSERT_TRUE(PassUntil(Clan::HasClan));
  Pass(1);
  EXPECT_TRUE(Panel("myClanPanel").IsActive());
  EXPECT_FALSE(Sees("editButton") || Sees("kickButton")) << "he is a plain member";
  PressAll({"leaveButton", "yesButton"});
  EXPECT_TRUE(PassUntil([] { return !Clan::HasClan(); })) << "who can leave all the same";
}

TEST_F(ClanPopupTest, WhatIsOnItsWayHoldsTheDoorAndTheClanIsThereInTheEnd) {
  ASSERT_TRUE(ComesToCityGrown());
  ASSERT_NO_FATAL_FAILURE(GoToMap());
  PressAll({"clanPopup"});
  ASSERT_TRUE(PassUntil([] { return Sees("joinButton"); }));
  // The two presses below take 2 x 0.7 = 1.4, so the popup is closed while joining is still under
  // way.
  game->Outside().backend.delay = 3;
  PressAll({"joinButton", "close"});
  EXPECT_FALSE(CanPress("clanPopup"));
  ASSERT_TRUE(PassUntil(Clan::HasClan));
  game->Outside().backend.delay = 0;
  Pass(0.5);
  PressAll({"clanPopup", "Ranking"});
  ASSERT_TRUE(PassUntil([&] { return Panel("best").Get<Rows>()->Count() == 3; }));
  auto ranks = [&](const char* list) {
    std::vector<int> all;
    Rows& rows = *Panel(list).Get<Rows>();
    for (int i = 0; i < rows.Count(); ++i) all.push_back(rows.At(i).Get<UIClanOverview>()->Shown().leaderboardRank);
    return all;
  };
  EXPECT_EQ(ranks("best"), (std::vector{0, 1, 2}));
  int own = Clan::Current()->leaderboardRank;
  // Ranks count from 0. An own rank of 5, for example, puts 4 and 5 among the neighbours, clear of
  // the best with 0, 1 and 2.
  ASSERT_GT(own, 4);
  EXPECT_TRUE(std::ranges::count(ranks("neighbours"), own) && std::ranges::count(ranks("neighbours"), own - 1));
  EXPECT_TRUE(Sees("ellipsis"));
  auto first = ScreenReader::Find("clanName");
  ASSERT_TRUE(first);
  const std::string name = first->words;
  PressAll({name.c_str()});
  EXPECT_TRUE(QevWindow::Of<ClanWindow>().IsSeen()) << "a press shows a clan whole";
  Press(Key::Back);
  Pass(1);
  EXPECT_TRUE(Panel("leaderboard").IsActive()) << "and the way back leads here";

  game->Outside().network.SetUp(false);
  // Makes the checker look now, so that the refresh below already meets a game that knows it is
  // offline.
  InternetConnectionChecker::Instance->PerformInternetCheck();
  Pass(1);
  PressAll({"My clan", "refreshButton"});
  EXPECT_TRUE(Sees("clanMembers")) << "what he knows of it stays";
  EXPECT_TRUE(CanPress("refreshButton"));
}

TEST_F(ClanPopupTest, TheWarsMapLeadsToTheClanWhoseMasterChangesItsBannerThere) {
  ASSERT_TRUE(ComesToCityGrown());
  // Fame and language get values of their own here, so that it shows later which save has touched
  // them.
  Clan::CreateClan({.teamName = "The Third Legion", .bannerBase64 = "AwYPAAQBAwAD", .minFame = 750, .language = "IT"},
                   {});
  ASSERT_TRUE(PassUntil(Clan::HasClan));
  ClanWarsManager& war = *ClanWarsManager::Instance;
  war.TryToStartClanWars();
  ASSERT_TRUE(PassUntil([&] { return war.GetState() == ClanWarState::Searching; }));
  // The clock is moved on by a minute, so the search for an opponent ends without the test waiting
  // for it.
  DeviceClock::Advance(TimeSpan::Minutes(1));
  ASSERT_TRUE(PassUntil([&] { return war.IsAtWar(); }));
  QevWindow::CloseAll();
  ASSERT_TRUE(SceneOperations::GoToClanWarsScene());
  // The map of the wars has the same "clanPopup" button, so the same check serves.
  ASSERT_TRUE(IsOnMap());
  Pass(1);
  // The description is written before the banner's editor opens, to see whether the form outlives
  // that detour.
  PressAll({"clanPopup", "editButton", "descriptionInput"});
  Input::Get().Type("For Rome");
  PressAll({"editFlagButton"});
  std::string before = Clan::Current()->bannerBase64;
  // Saves the banner alone. The rest of the form reaches the clan only with "createButton" below,
  // and that is when the fame goes from 750 to 0.
  PressAll({"nextResult", "saveChangesButton"});
  Pass(1);
  EXPECT_NE(Clan::Current()->bannerBase64, before) << ScreenReader::Describe();
  EXPECT_EQ(Clan::Current()->minFame, 750) << "only the banner is new";
  EXPECT_EQ(Clan::Current()->language, "IT");
  EXPECT_TRUE(Panel("createPanel").IsActive()) << "he is left at his form";
  PressAll({"createButton"});
  EXPECT_EQ(Clan::Current()->description, "For Rome") << "which has kept what he wrote";
  EXPECT_EQ(Clan::Current()->minFame, 0) << "that is no choice here";
  EXPECT_TRUE(Panel("myClanPanel").IsActive());
}
}  // namespace
