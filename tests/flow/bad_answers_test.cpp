/*
 * Runs the whole game against a backend that holds broken, foreign or unreadable data and checks
 * that the player's own GameData survives. A second player is made over a way of his own to the
 * backend, his profile and save are uploaded, and VisitCityManager is sent to his id. The remote
 * configuration needs no server: its words are handed straight to RemoteConfiguration::Take. The
 * switches it sets lie in the shared PlayFabCore, so each step there builds on what the step
 * before has left.
 */
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "data/serialization/QevSerializator.h"
#include "data/storage/DataEncryptor.h"
#include "engine/files/codec/text_codes.h"
#include "online/PlayFabCore.h"
#include "online/QevOnlineManager.h"
#include "online/RemoteConfiguration.h"
#include "rules/rivals/GrownPlayer.h"
#include "services/Backend.h"
#include "services/Device.h"
#include "services/Services.h"
#include "services/backend/PlayerRequests.h"
#include "support/running_game.h"
#include "windows/common/visits/VisitCityManager.h"

namespace {
// Whatever the server says, the player's own game stays whole and he is told what is wrong.
class BadAnswersTest : public RunningGame {
 protected:
  // Turns a request with a callback into a plain call: frames pass until the answer has been
  // stored. If none comes, the test is marked as failed and an empty answer is returned, so that
  // the caller can still go on.
  template <class Request>
  typename Request::Answer Ask(const Request& request) {
    std::optional<typename Request::Answer> answer;
    game->Outside().backend.WayOf("neighbour").Ask(request, {&scope, [&](const auto& result) {
                                                               answer = result.answer;
                                                             }});
    EXPECT_TRUE(PassUntil([&] { return answer.has_value(); })) << TypeOf<Request>().name;
    return answer.value_or(typename Request::Answer());
  }
  // Another player, with what his device has sent.
  std::string Neighbour(const std::string& profile, const std::string& save) {
    std::string id = Ask(LoginWithCustomID{"neighbour"}).playerId;
    // Both keys are written on each call, even with empty texts, so a row never inherits the
    // profile or the save of the row before.
    Ask(UpdateUserData{{{QevOnlineManager::USER_INFO_KEY, profile}, {QevOnlineManager::SAVE_KEY, save}}, {}});
    return id;
  }
  // Base64 has to come last, because the zipped and encrypted bytes are no text and the server
  // stores strings.
  static std::string Packed(const GameData& game) {
    return ToBase64(DataEncryptor::Plain2CryptedAndZipped(QevSerializator<GameData>::Serialize(game)));
  }
};

TEST_F(BadAnswersTest, WhoCantBeVisitedIsExplainedAndThePlayerStaysAtHome) {
  ASSERT_TRUE(ComesToCity());
  GrownPlayer host = GrownPlayer::Make(8, 5);
  std::string profile = QevSerializator<UserInfo>::Serialize(*host.user), save = Packed(*host.game);
  // The profile above is already a finished text and keeps its old version; only the one
  // serialized next carries 99.
  host.user->SetCompatibilityVersion(99);
  std::string other = QevSerializator<UserInfo>::Serialize(*host.user);
  std::string own = QevSerializator<GameData>::Serialize(*CurrentGame::gameData);
  struct Case {
    const char* what;
    std::string profile, save;
    const char* told;
  };
  // Each row spoils either the profile or the save and leaves the other whole, so the message can
  // have only one cause. The noise consists of a sign that base64 doesn't know, while the other
  // record is valid JSON of the wrong shape.
  for (const Case& c : {Case{"no profile", "", save, "can’t be reached"},
                        {"half a profile", profile.substr(0, profile.size() / 2), save, "can’t be reached"},
                        {"another record", "[1, {\"lvl\": []}]", save, "can’t be reached"},
                        {"no save", profile, "", "can’t be reached"},
                        {"a damaged save", profile, save.substr(0, save.size() / 2), "can’t be reached"},
                        {"noise", profile, std::string(1000, '#'), "can’t be reached"},
                        {"another game", other, save, "another version"}}) {
    SCOPED_TRACE(c.what);
    VisitCityManager::VisitCity(Neighbour(c.profile, c.save), "Test");
    EXPECT_TRUE(PassUntil([&] { return ScreenReader::Describe().find(c.told) != std::string::npos; }));
    EXPECT_TRUE(IsInCity());
    EXPECT_FALSE(VisitCityManager::IsVisiting());
    // Six rows expect the same words, so a message still on the screen would let the next row pass
    // without having been explained.
    Pass(6);  // until the words are gone
  }
  // The comparison covers the whole serialized game, so even a single field taken over from a host
  // would show.
  EXPECT_EQ(QevSerializator<GameData>::Serialize(*CurrentGame::gameData), own);
}

TEST_F(BadAnswersTest, APlayersCityIsSeenByAnotherWhoFindsHisOwnAgain) {
  ASSERT_TRUE(ComesToCity());
  GrownPlayer host = GrownPlayer::Make(8, 5);
  // The host gets two things that strengthen gladiators, a statue in his city and a donation to
  // his clan. Neither may leak into the visitor's own bonuses or power.
  auto statue = std::make_shared<BuildingData>(30.0f, 0, 30.0f, 1, "Decoration Statue Season Pass 1");
  statue->id = "statue";
  host.game->AddBuilding(statue->id, statue);
  host.game->AddDonationsBonus(std::make_shared<BonusData>("ClanBuilding", BonusTypes::FIGHTER_STATS, 4, "HealthStat"),
                               "health", 1, ResourceTypes::CLAN_GREEN_ORB, CurrentGame::ServerTime().AddSeconds(9999));
  std::string id = Neighbour(QevSerializator<UserInfo>::Serialize(*host.user), Packed(*host.game));
  // Measured before the visit, as these are the numbers he must find again during it and after it.
  size_t gladiators = CurrentGame::gameData->fighters.size();
  int power = CurrentGame::gameData->GetBestFightersPower(false);
  ASSERT_GT(power, 0);
  VisitCityManager::VisitCity(id, "Test");
  // Asked before the first visit has been answered. The later wish counts, so the answer for the
  // first city must not open it any more, and nobody has no city to show.
  VisitCityManager::VisitCity("nobody", "Test");
  Pass(3);
  EXPECT_FALSE(VisitCityManager::IsVisiting()) << "he has asked for another city since";
  VisitCityManager::VisitCity(id, "Test");
  ASSERT_TRUE(PassUntil([] { return CurrentGame::isSpectator && ScreenReader::Find("goBackButton"); }));
  // ShownGame is the host's game during a visit, while gameData remains the player's own. The
  // checks below rely on that difference.
  EXPECT_EQ(CurrentGame::ShownGame()->fighters.size(), host.game->fighters.size());
  Pass(2);
  EXPECT_TRUE(CurrentGame::gameData->generalBonuses.empty()) << "the host's statue is the host's";
  EXPECT_EQ(CurrentGame::gameData->GetBestFightersPower(false), power) << "and so is what his clan has given";
  Press("goBackButton");
  ASSERT_TRUE(ReachesCity());
  EXPECT_EQ(CurrentGame::ShownGame()->fighters.size(), gladiators);
}

TEST_F(BadAnswersTest, WordsOfTheServerThatCantBeReadChangeNothing) {
  ASSERT_TRUE(ComesToCity());
  EXPECT_TRUE(CurrentGame::gameData->isCorvessaAvailable) << "she is promised";
  PlayFabCore& core = *PlayFabCore::Instance;
  // Both start as true, so that a text wrongly read as false would be noticed.
  core.enableChat = core.summerSkinEnabled = true;
  // The first three hold no switches at all; the last two are valid JSON in which skins or the
  // switch itself has the wrong type.
  for (const char* config : {"", "{", "[]", "{\"skins\": 5}", "{\"skins\": {\"SummerSkin\": \"maybe\"}}"}) {
    RemoteConfiguration::Take({{"PlayFabRemoteConfigV2", config}, {"GAMEVARS", config}});
    EXPECT_TRUE(core.summerSkinEnabled) << config;
  }
  RemoteConfiguration::Take(
      {{"News", R"({"id": "spring"})"},
       {"PlayFabRemoteConfigVersions", R"({"minPlayFabVersionAndroid": "v.99.0.0", "forcedUpdateAndroid": true})"}});
  // The first entry is a map without any keys, the others have the keys with unreadable values.
  // Both must leave the news and the forced update as they were set just above.
  std::vector<std::map<std::string, std::string>> silent{{}};
  for (const char* config : {"", "{", "[]"})
    silent.push_back({{"News", config}, {"PlayFabRemoteConfigVersions", config}});
  for (auto& words : silent) {
    RemoteConfiguration::Take(words);
    EXPECT_TRUE(core.news && core.news->id == "spring");
    EXPECT_TRUE(RemoteConfiguration::GetForceUpdate());
  }
  // The switches of the day turn both skins on, then the staff's own words turn summer off and
  // don't mention Christmas. So the staff wins where it speaks, and the day's value stays where it
  // is silent.
  RemoteConfiguration::Take({{"SwitchesOfToday", R"({"skins": {"SummerSkin": true, "ChristmasSkin": true}})"},
                             {"PlayFabRemoteConfigV2", R"({"skins": {"SummerSkin": false, "EnableChat": false}})"}});
  EXPECT_TRUE(core.christmasSkinEnabled) << "what the staff leaves out is as the day has it";
  EXPECT_FALSE(core.summerSkinEnabled);
  EXPECT_TRUE(core.enableChat) << "can only be turned on";
}
}  // namespace
