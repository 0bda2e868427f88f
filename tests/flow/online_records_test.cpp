/*
 * Checks how a player's records travel between the running game and a simulated server: profile,
 * city, statistics and the defence placed in an event. The loaders and uploads answer through
 * callbacks, so a test sets a variable in the callback and waits with PassUntil until it changes.
 * How often the server was asked is taken as a difference of two counts, since the counter runs on
 * through the whole test. At the end the distance check is tested by itself, without a game.
 */
#include "core/InternetConnectionChecker.h"
#include "data/matches/MatchSnapshot.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/storage/SaveGameManager.h"
#include "engine/ui/rect.h"
#include "flow/OnlineRecords.h"
#include "online/PlayFabCore.h"
#include "online/QevOnlineManager.h"
#include "services/Backend.h"
#include "services/Services.h"
#include "services/backend/PlayerRequests.h"
#include "services/backend/StatisticRequests.h"
#include "support/running_game.h"
#include "support/test_event.h"

namespace {
class OnlineRecordsTest : public RunningGame {
 protected:
  // As somebody of whom the server has nothing.
  void SignInAnew() {
    // The old id is kept because its change is the sign that the login was answered. The local
    // user then gets the new id too, or the game would go on under the old one.
    std::string before = Services::Get().backend.PlayerId();
    Services::Get().backend.Ask(LoginWithCustomID{"another-device"});
    ASSERT_TRUE(PassUntil([&] { return Services::Get().backend.PlayerId() != before; }));
    CurrentGame::User()->SetUserId(Services::Get().backend.PlayerId());
  }
  // The name of the player's city on the server, "none", or "silence".
  std::string NameOnServer(int retries = 0) {
    // Three outcomes are told apart: a name on success, "none" when the loader reports failure,
    // and "silence" when it did not call back while PassUntil waited. The retries are the tries
    // that count as made already.
    std::string name = "silence";
    GameFSM::Instance->records.LoadUserInfoBootstrap(
        [&](std::shared_ptr<UserInfo> user, bool success) { name = success ? user->GetUserName() : "none"; }, retries);
    PassUntil([&] { return name != "silence"; });
    return name;
  }
  // Counts from the beginning of the game, so callers compare the numbers before and after.
  int Asked() { return game->Outside().backend.CountAsked("GetUserData"); }
};

TEST_F(OnlineRecordsTest, AnUploadedGameIsFoundOnTheServerWithItsProfile) {
  ASSERT_TRUE(ComesToCity());
  SignInAnew();
  EXPECT_EQ(NameOnServer(), "none");
  CurrentGame::User()->SetUserName("Aquila");
  CurrentGame::gameData->resources["WOOD"] = 1234;
  bool uploaded = false;
  // Takes over the result of the upload, so a failed one leaves the flag false and the wait below
  // runs out.
  SaveGameManager::Instance->UploadCompleteHandler.Add(&scope, [&](bool success) { uploaded = success; });
  SaveGameManager::Instance->SaveGameAndUpload(true, "Test");
  ASSERT_TRUE(PassUntil([&] { return uploaded; }));
  const Object& sign = *PlayFabCore::Instance->loadingThumbnail->object;
  EXPECT_TRUE(sign.IsActive()) << "who looks sees that his city is sent";
  EXPECT_TRUE(PassUntil([&] { return !sign.IsActive(); }));
  EXPECT_EQ(NameOnServer(), "Aquila");

  std::shared_ptr<GameData> found;
  // Stays null unless a save arrives. The game found there is a separate object, so its 1234 wood
  // must have come from the server.
  GameFSM::Instance->records.LoadOnlineDataBootstrap([&](auto save, auto tasks, bool) { found = save; });
  ASSERT_TRUE(PassUntil([&] { return found != nullptr; }));
  EXPECT_EQ(found->resources["WOOD"], 1234);
  // Empty means no answer yet, false means an answer without success; a plain bool could not tell
  // the two apart.
  std::optional<bool> other;
  GameFSM::Instance->records.LoadGameDataBootstrap("NOBODY", [&](auto, bool success) { other = success; });
  EXPECT_TRUE(PassUntil([&] { return other.has_value(); }));
  EXPECT_FALSE(*other);
}

TEST_F(OnlineRecordsTest, OthersHearOfANewPlayerWhenTheServerWantsIt) {
  ASSERT_TRUE(ComesToCity());
  bool uploaded = false;
  SaveGameManager::Instance->UploadCompleteHandler.Add(&scope, [&](bool success) { uploaded = success; });
  // Uploads once with the given number of days between two reports and returns how many statistics
  // were sent with it. The flag is cleared first, or the success of the call before would end the
  // wait at once.
  auto countTold = [&](double days) {
    PlayFabCore::Instance->timeBetweenSaveStatistics = days;
    uploaded = false;
    int before = game->Outside().backend.CountAsked("UpdateStatistics");
    SaveGameManager::Instance->SaveGameAndUpload(true, "Test");
    EXPECT_TRUE(PassUntil([&] { return uploaded; }));
    return game->Outside().backend.CountAsked("UpdateStatistics") - before;
  };
  CurrentGame::User()->SetUserName("Aquila");
  // With three days between reports the upload sends none; with zero days, at the end of the test,
  // it sends one.
  EXPECT_EQ(countTold(3), 0);
  std::string name;
  Services::Get().backend.Ask(GetPlayerProfile{}, [&](const auto& result) { name = result.answer.player.name; });
  EXPECT_TRUE(PassUntil([&] { return !name.empty(); }));
  EXPECT_EQ(name, "Aquila") << "whoever meets him in a fight knows whom";
  int before = game->Outside().backend.CountAsked("UpdateStatistics");
  Press("Ranking");
  EXPECT_EQ(game->Outside().backend.CountAsked("UpdateStatistics"), before) << "nor by looking at others";
  QevOnlineManager::PostSeasonPassScore(5);
  // Looking at the ranking has added nothing, while a season pass score is sent right away,
  // without waiting for an upload.
  EXPECT_EQ(game->Outside().backend.CountAsked("UpdateStatistics"), before + 1);
  EXPECT_EQ(countTold(0), 1);
}

TEST_F(OnlineRecordsTest, ALoaderGivesUpAfterThreeTriesAndAtOnceWithoutAConnection) {
  ASSERT_TRUE(ComesToCity());
  SignInAnew();
  // Of a server that is silent the connection is taken for lost before the last try.
  const struct {
    const char* what;
    // The tries made before and the requests expected now. They add up to three where the server
    // answers: 0 and 3, 2 and 1, 3 and 0.
    int retries, asked;
    std::function<void(StandIns&)> make;
  } CASES[] = {
      {"there is no profile", 0, 3, [](StandIns&) {}},
      {"two tries were made before", 2, 1, [](StandIns&) {}},
      {"all tries were made before", 3, 0, [](StandIns&) {}},
      {"the server is silent", 0, 2, [](StandIns& outside) { outside.backend.staysSilent = true; }},
      {"no connection", 0, 0,
       [](StandIns& outside) {
         // The rows share one game, so the silence of the row before has to be ended here;
         // otherwise it could be the cause of the result.
         outside.backend.staysSilent = false;
         outside.network.SetUp(false);
         // Lets the checker notice the loss at once. With the connection known to be gone, not
         // even a first request may go out.
         InternetConnectionChecker::Instance->ForceCheck();
       }},
  };
  for (auto& c : CASES) {
    c.make(game->Outside());
    int before = Asked();
    EXPECT_EQ(NameOnServer(c.retries), "none") << c.what;
    EXPECT_EQ(Asked() - before, c.asked) << c.what;
  }
}

TEST_F(OnlineRecordsTest, TheFirstDefenceOfEachSeasonIsRewarded) {
  ASSERT_TRUE(ComesToCity());
  SignInAnew();
  TestEvent event;
  MatchSnapshot placed;
  placed.match = &event;
  placed.playerInfo = std::make_shared<MatchPlayerInfo>();
  placed.playerInfo->rounds.resize(1);
  // Turned by 120 degrees around the upright axis. The saved configuration below is expected to
  // hold 330 for it, so the two angles are not counted alike.
  placed.playerInfo->rounds[0].Place("flamma", vec3(1, 0, 2), glm::angleAxis(glm::radians(120.0f), vec3(0, 1, 0)), 1);
  // Returns the hard coins gained, or -1 if the upload failed or was not answered. A success
  // without a reward is 0 and stays distinct from both.
  auto gained = [&] {
    int before = CurrentGame::gameData->resources["HARD_COIN"];
    std::optional<bool> done;
    GameFSM::Instance->records.SaveAndUploadMultiplayerEventData(placed, [&](bool success) { done = success; });
    PassUntil([&] { return done.has_value(); });
    return done.value_or(false) ? CurrentGame::gameData->resources["HARD_COIN"] - before : -1;
  };
  EXPECT_EQ(gained(), 5);
  game->Outside().backend.fails = true;
  EXPECT_EQ(gained(), -1);
  game->Outside().backend.fails = false;
  // The reward was paid with the first upload and is not due again for this season, whether or not
  // an upload failed since.
  EXPECT_EQ(gained(), 0) << "the same season, though an answer got lost between them";
  // Another season of the same event makes the reward due once more.
  event.season = 5;
  EXPECT_EQ(gained(), 5);
  auto kept = CurrentGame::gameData->SearchMultiplayerEvent("Arena of Spring");
  // Three uploads have succeeded by now and still one fighter is kept, so a later defence replaces
  // the earlier one.
  ASSERT_TRUE(kept && kept->fightersConfig.size() == 1);
  EXPECT_EQ(kept->fightersConfig[0].fighterId, "flamma");
  EXPECT_NEAR(kept->fightersConfig[0].fighterYRotation, 330, 0.01f);
  EXPECT_EQ(kept->seasonIndex, 5);
  EXPECT_TRUE(CurrentGame::User()->IsTakingPartInEvent("Arena of Spring"));
  placed.match = nullptr;
  EXPECT_EQ(gained(), -1) << "no event belongs to it";
}

TEST(DistanceTest, IsMeasuredAlongTheGround) {
  // Latitude and longitude in degrees, while the radius is in metres: 190000 just reaches from one
  // city to the other and 187000 does not.
  vec2 rome(41.9028f, 12.4964f), naples(40.8518f, 14.2681f);  // 188.8 km apart
  // A radius of zero holds nothing, not even its own centre.
  EXPECT_FALSE(OnlineRecords::CheckIfPositionInsideARadius(rome, rome, 0));
  EXPECT_TRUE(OnlineRecords::CheckIfPositionInsideARadius(rome, rome, 1));
  EXPECT_TRUE(OnlineRecords::CheckIfPositionInsideARadius(rome, naples, 190000));
  EXPECT_FALSE(OnlineRecords::CheckIfPositionInsideARadius(rome, naples, 187000));
}
}  // namespace
