/*
 * Plays on the campaign map as a player would: missions, bosses, chests, challenges, live events
 * and the news that lead to them. The fixture writes progress straight into the saved game and
 * then enters the map from the city, since much of what is tested happens while the map opens.
 * MapManager goes through stages, seen in Progress(), until IsIdle() holds; some tests wait for
 * that, others step in before it. What was won or looked at is often checked by going home and
 * coming back, so it has to be in the saved game and not just in the scene.
 */
#include "core/texts/LocalizationManager.h"
#include "data/city/BuildingData.h"
#include "data/matches/MatchResult.h"
#include "data/player/GameData.h"
#include "data/player/PlayersOwn.h"
#include "engine/render/camera.h"
#include "engine/render/cloud_view.h"
#include "engine/render/scenery.h"
#include "engine/ui/display.h"
#include "engine/ui/follow.h"
#include "engine/ui/text.h"
#include "rules/city/view/CameraBehaviour.h"
#include "rules/events/LiveEventManager.h"
#include "rules/events/LiveEventOnMap.h"
#include "rules/events/LiveEventRun.h"
#include "rules/map/MapManager.h"
#include "rules/map/MapSettings.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/rewards/ResourceReward.h"
#include "rules/rewards/RewardsManager.h"
#include "support/running_game.h"
#include "windows/city/CityHud.h"
#include "windows/events/SinglePlayerEventWindow.h"
#include "windows/events/StageInfoWindow.h"
#include "windows/map/BossDialog.h"
#include "windows/map/CampaignMissionWindow.h"
#include "windows/map/MapHud.h"
#include "windows/map/MapNotifications.h"
#include "windows/map/MissionChestInMap.h"
#include "windows/map/RandomMissionWindow.h"
#include "windows/rewards/WorldMapRewardsWindow.h"

namespace {
class MapTest : public RunningGame {
 protected:
  // With as many missions won, and all paths up to the next one open.
  void ComeToMap(size_t won) {
    // A failed ASSERT in a helper ends the helper alone; the test that called it goes on, already
    // marked as failed.
    ASSERT_TRUE(ComesToCity());
    GameProgress& progress = CurrentGame::gameData->progress;
    // Progress is emptied first, so the number of wins is exact. With won = 3 the missions at 0, 1
    // and 2 get one star each, and the one at 3 is next.
    progress = {};
    for (size_t i = 0; i < won; ++i) {
      CampaignMatch& mission = *CampaignMatch::All()[i];
      progress.campaignProgress[mission.campaignId].UnlockPathIfNeeded(mission.pathId);
      progress.SetCampaignResultStars(mission.campaignId, mission.pathId, mission.name, 1);
    }
    GoToMap();
  }
  void GoToMap() {
    Pass(1);
    Press("missions");
    // MapManager::Instance is null until the scene is there, so it is asked for before IsIdle().
    ASSERT_TRUE(PassUntil([] { return MapManager::Instance && MapManager::Instance->IsIdle(); }));
  }
  // The boss has drawn all eyes to himself.
  void GoToNextMission() {
    Press("goToLastMissionButton");
    Pass(0.5);
  }
  void GoHome() {
    Press("cityBtn");
    ASSERT_TRUE(ReachesCity());
  }
  // Leaves the test on its way to the map. Callers still have to wait for MapManager, either until
  // it is idle or until its first stage.
  void GoToTheEvent() {
    ComeToMap(9);
    GoHome();
    Saved().GetBuildingsByName(GameData::HEADQUARTER_NAME).front()->level = 9;
    Pass(1);
    Press("nextButton");  // of what announces it
  }
  static void WinTheEvent() {
    RewardCollection gold;
    gold.rewardType = AssetRef<RewardSO>(ResourceReward::KindOf(ResourceTypes::GOLD));
    gold.quantity = 50;
    RewardsRegistry won;
    won.RegisterReward(gold);
    // Needs an event that has already written its liveEventData, so GoToTheEvent has to come
    // first. No fight is fought: the run is marked as completed, with 50 gold still to be claimed.
    LiveEventData& run = *Saved().liveEventData;
    run.joined = run.isCompleted = run.hasRewardToBeClaimed = true;
    run.eventReward = std::make_shared<SaveableRegistry>(won.Save());
  }
  static GameData& Saved() { return *CurrentGame::gameData; }
  static bool Reads(const char* text) { return ScreenReader::Find(text).has_value(); }
  template <class T>
  static T* Opened() {
    T* window = World::Get().Find<T>();
    // A window that exists but is closed counts as none, so the pointer answers both whether it is
    // open and which one it is.
    return window && window->IsOpened() ? window : nullptr;
  }
};

TEST_F(MapTest, TheBackKeyLeadsHomeThoughTheNewsAreOpen) {
  ComeToMap(4);
  ASSERT_TRUE(PassUntil([] { return Reads("notificationsBtn"); }));
  // The badge is looked up anew at each call, so no pointer is kept while the news change.
  auto badge = [] { return World::Get().Find<MapNotifications>()->object->GetInChildren<Badge>(true)->text; };
  EXPECT_NE(badge(), "");
  Press("notificationsBtn");
  ASSERT_TRUE(Reads("hideNotificationsBtn"));
  EXPECT_EQ(badge(), "") << "what was looked at is no news";
  Press(Key::Back);
  EXPECT_TRUE(ReachesCity());
}

// The camera goes only as far as the scene lets it: a place beyond is one that nobody can play.
TEST_F(MapTest, EveryMissionCanBeBroughtToTheMiddleOfTheScreenAndOpened) {
  // With all missions won none is locked, so each of them can be opened by a press.
  ComeToMap(CampaignMatch::All().size());
  ASSERT_EQ(MapManager::Instance->CampaignMissions().size(), CampaignMatch::All().size());
  for (auto& mission : MapManager::Instance->CampaignMissions()) {
    vec3 place = mission->object->Position();
    CameraBehaviour::Instance->GoTo(place, 0.35f, true, 0.2f);
    Pass(0.5);
    vec3 seen = CameraView::Main()->WorldToViewport(place);
    // The middle of the screen is (0.5, 0.5) in these coordinates, so a place seen at (0.55, 0.5)
    // is near enough and one at (0.65, 0.5) is not.
    EXPECT_LT(glm::distance(vec2(seen), vec2(0.5f)), 0.1f) << mission->mission->name;
    Press(mission->mission->name.c_str());
    auto* window = World::Get().Find<CampaignMissionWindow>();
    ASSERT_TRUE(window && window->IsOpened()) << mission->mission->name;
    EXPECT_TRUE(Assets::Exists("scenes/" + window->MatchSnapshot->scene)) << mission->mission->name;
    Press(Key::Back);
    EXPECT_FALSE(window->IsOpened());
  }
}

TEST_F(MapTest, TheArenaSaysFromWhereItIsEntered) {
  ComeToMap(3);
  CameraBehaviour::Instance->GoTo(*MapManager::Instance->PlaceOf("Path 0", "arena"), 0.35f, true, 0.2f);
  Pass(0.5);
  Press("Arena");
  const std::string words = Words::Key("ARENA_ON_MAP").Get();
  // The text is compared up to the first '[' only. Were there none, find would give npos and
  // substr the whole text.
  EXPECT_TRUE(Reads(words.substr(0, words.find('[')).c_str())) << ScreenReader::Describe();
}

TEST_F(MapTest, AClosedMissionSaysWhichOneToWinFirst) {
  ComeToMap(3);
  CameraBehaviour::Instance->GoTo(*MapManager::Instance->PlaceOf("Path 0", "mission 5"), 0.35f, true, 0.2f);
  Pass(0.5);
  Press("Campaign_DEFAULT-0_5");
  // The names count from 0 and the words from 1: before Campaign_DEFAULT-0_5 comes 0_4, which is
  // the fifth mission.
  EXPECT_TRUE(Reads(Words::Key("MISSION_LOCKED_ERROR", {"5"}).Get().c_str())) << ScreenReader::Describe();
}

TEST_F(MapTest, WhoeverHealsWhileAMissionIsLookedAtCounts) {
  ComeToMap(3);
  for (auto& fighter : Saved().fighters) fighter->normalizedHealth = 0.1f;
  MapManager::Instance->LastCampaignMission()->Tap();
  Pass(0.5);
  // The words are copied, to be compared with what stands there later.
  const std::string wounded = ScreenReader::Find("advice")->words;
  for (auto& fighter : Saved().fighters) fighter->normalizedHealth = 1;
  // Nothing is pressed in this time, so the open window has to notice by itself that the fighters
  // are well.
  Pass(1.5);
  EXPECT_NE(ScreenReader::Find("advice")->words, wounded);
}

TEST_F(MapTest, CloudsLieOverAllLandWithoutAnOpenPath) {
  ComeToMap(3);
  auto land = Scenery::Load(MapSettings::Get().scenery);
  std::vector<CloudView*> clouds = World::Get().FindAll<CloudView>();
  for (auto& [name, place] : land->places) {
    bool isCovered = std::any_of(clouds.begin(), clouds.end(), [at = place](CloudView* cloud) {
      vec3 middle = cloud->object->Position();
      // Height is left out: a cloud covers a place if their distance along x and z is below 9.
      return glm::distance(vec2(middle.x, middle.z), vec2(at.x, at.z)) < 9;
    });
    // Of the open path only its missions have to be clear, and mission 7 is held to neither rule.
    // Places of the other paths must be covered.
    if (name.starts_with("Path 0/mission ") && !name.starts_with("Path 0/mission 7")) EXPECT_FALSE(isCovered) << name;
    if (!name.starts_with("Path 0/")) EXPECT_TRUE(isCovered) << name;
  }
}

TEST_F(MapTest, ABossSpeaksOnceAndLeavesWhenHeIsBeaten) {
  ComeToMap(7);
  EXPECT_EQ(Saved().currentBossLevel, "Campaign_DEFAULT-0_7");
  Ref<MapBossInfo> boss = MapManager::Instance->Boss();
  ASSERT_TRUE(boss && boss->Model());
  auto isInSight = [&] {
    vec3 seen = CameraView::Main()->WorldToViewport(boss->object->Position());
    return glm::distance(vec2(seen), vec2(0.5f)) < 0.2f;
  };
  // Asks the camera to go to the first mission while the boss still speaks. The flight has to
  // wait, which is why he is in sight a second later and no longer after CloseDialog.
  MapManager::Instance->Fly(MapManager::Instance->CampaignMissions()[0]->object->Position(), 0.2f, 0.2f);
  Pass(1);
  EXPECT_TRUE(isInSight()) << "what else is new waits until he was heard";
  boss->CloseDialog();
  Pass(1);
  EXPECT_FALSE(isInSight());
  GoHome();
  Pass(1);
  Press("missions");
  ASSERT_TRUE(PassUntil([] {
    // Checked each time PassUntil asks, so a dialog that showed only for a moment while the map
    // opened would fail the test as well.
    EXPECT_FALSE(World::Get().Find<BossDialog>()) << "he has said it";
    return MapManager::Instance && MapManager::Instance->IsIdle();
  }));
  GoHome();
  Saved().progress.SetCampaignResultStars("Default", "Path 0", "Campaign_DEFAULT-0_7", 1);
  GoToMap();
  Pass(1);
  EXPECT_FALSE(MapManager::Instance->Boss());
  EXPECT_FALSE(MapManager::Instance->FindMission("Campaign_DEFAULT-0_7")->Get<MapBossInfo>());
}

TEST_F(MapTest, AWinIsShownBeforeTheRoadGoesOn) {
  ComeToMap(1);
  GoHome();
  Saved().progress.SetCampaignResultStars("Default", "Path 0", "Campaign_DEFAULT-0_1", 2);
  Pass(1);
  Press("missions");
  // Stops at the first stage after NONE, before the win is shown. The saved game already holds two
  // stars, but the map must still show none and keep the next mission closed.
  ASSERT_TRUE(PassUntil([] { return MapManager::Instance && MapManager::Instance->Progress() != MapProgress::NONE; }));
  CampaignMapMission* won = MapManager::Instance->FindMission("Campaign_DEFAULT-0_1");
  CampaignMapMission* next = MapManager::Instance->FindMission("Campaign_DEFAULT-0_2");
  EXPECT_EQ(won->stars, 0);
  EXPECT_FALSE(next->isAvailable);
  ASSERT_TRUE(PassUntil([] { return MapManager::Instance->IsIdle(); }));
  EXPECT_EQ(won->stars, 2);
  EXPECT_TRUE(next->isAvailable);
}

TEST_F(MapTest, MissionsAnswerOnceTheNewsWereShownAndTheWayOnOnlyMovesTheCamera) {
  ComeToMap(1);
  GoHome();
  Saved().progress.SetCampaignResultStars("Default", "Path 0", "Campaign_DEFAULT-0_1", 1);
  Pass(1);
  Press("missions");
  ASSERT_TRUE(PassUntil([] { return MapManager::Instance && MapManager::Instance->Progress() != MapProgress::NONE; }));
  // A tap while the news are still being shown. If it were answered, the window would be open
  // further down, where none may be.
  MapManager::Instance->FindMission("Campaign_DEFAULT-0_0")->Tap();
  ASSERT_TRUE(PassUntil([] { return MapManager::Instance->IsIdle(); }));
  GoToNextMission();
  Pass(1.5);
  EXPECT_EQ(QevWindow::GetOpenedWindows(), 0);
  MapMission& next = *MapManager::Instance->FindMission("Campaign_DEFAULT-0_2");
  // Compares the point of the floor under the middle of the view with the mission. The button may
  // move the camera there, but the window opens only with the tap that follows.
  EXPECT_LT(glm::distance(CameraBehaviour::Instance->GetFloorCenteredPosition(), next.object->Position()), 3);
  next.Tap();
  EXPECT_TRUE(Opened<CampaignMissionWindow>());
}

TEST_F(MapTest, WhoeverHasWonAllIsLedToTheLastMission) {
  ComeToMap(CampaignMatch::All().size());
  CampaignMatch& last = *CampaignMatch::All().back();
  // With no next mission left, the map names the last one.
  EXPECT_TRUE(ScreenReader::Find(Words::Key(last.missionTitleKey).Get())) << ScreenReader::Describe();
  GoToNextMission();
  Pass(1.5);
  Object& place = *MapManager::Instance->FindMission(last.name)->object;
  EXPECT_LT(glm::distance(CameraBehaviour::Instance->GetFloorCenteredPosition(), place.Position()), 3);
}

TEST_F(MapTest, APressOnASignIsKeptWhileOthersComeAndGo) {
  ComeToMap(3);
  GoToNextMission();
  // The place of the sign is taken once, before the signs change. The finger stays where it was,
  // as a real one would.
  vec2 sign = Ui::Get().ToPixel(ScreenReader::Find("Campaign_DEFAULT-0_2")->area.Middle());
  Input::Get().Press(sign);
  Pass(0.1);
  // Raised between press and release: signs that were thrown away and made anew here would lose
  // the press, and no window would open.
  MapManager::Instance->OnPlacesChanged.Raise();
  Pass(0.1);
  Input::Get().Release(sign);
  Pass(0.1);
  MapManager::Instance->OnPlacesChanged.Raise();  // the button still moves
  Pass(0.3);
  EXPECT_TRUE(Opened<CampaignMissionWindow>());
}

TEST_F(MapTest, NoSignHidesTheBossOrTheNextMission) {
  // After 46 wins both a boss and a next mission stand on the map, and the test needs both, as it
  // takes their objects without asking.
  ComeToMap(46);
  MapManager& map = *MapManager::Instance;
  const std::array<const Object*, 2> wanted{map.Boss()->object, map.LastCampaignMission()->object};
  for (const Object* seen : wanted) {
    CameraBehaviour::Instance->GoTo(seen->Position(), 0.6f, true, 0.1f);
    Pass(0.5);
    Area area = *ScreenReader::Where(*seen);
    int signs = 0;
    for (Rect* sign : MapHud::Instance->GetHudLayerGroup(ResourceHud::CanvasLayer::FLOATING_BACK)->Children()) {
      // A sign may cover its own target, so the one that follows it is left out, as are hidden
      // ones.
      if (!sign->object->IsActive() || sign->Get<Follow>()->target == seen) continue;
      ++signs;
      Area common = area.Cut(sign->OnCanvas());
      // Areas that do not meet may come out with negative sides, and -20 times -10 would count as
      // 200 covered. Each side is therefore raised to 0 first.
      EXPECT_LT(std::max(common.w, 0.0f) * std::max(common.h, 0.0f), 0.1f * area.w * area.h) << sign->object->name;
    }
    // Without this the test would also pass if there were no signs to compare.
    EXPECT_GT(signs, 3);
  }
}

TEST_F(MapTest, AChallengeIsLookedAtWonAndGone) {
  ComeToMap(1);
  // A reference to the saved list, so the size read at the end is the one after the fight.
  auto& standing = Saved().progress.campaignProgress["Default"].randonMatchs;
  ASSERT_EQ(standing.size(), 2u);
  // Taken out of the list by value, since the end of the fight removes the entry while its id is
  // still needed.
  auto challenge = standing.front();
  CameraBehaviour::Instance->GoTo(
      *MapManager::Instance->PlaceOf(challenge->pathTransformId, challenge->cityTransformId), 0.35f, true, 0.2f);
  Pass(0.5);
  Press(challenge->id.c_str());
  auto* window = Opened<RandomMissionWindow>();
  ASSERT_TRUE(window);
  EXPECT_EQ(window->MatchSnapshot->id, challenge->id);
  // The window fills in the enemies for its own snapshot. The saved challenge must not grow by
  // them.
  EXPECT_TRUE(challenge->enemyInfo->fighters.empty()) << "the saved one stays small";
  Press(Key::Back);

  MatchResult result;
  result.matchSnapshot = window->MatchSnapshot;
  result.winner.emplace();
  result.winner->id = CurrentGame::UserId();
  // The fight is not played: a result that names the player as winner goes straight to the step
  // that writes a finished match into the saved game.
  BaseMatch::Of(*challenge)->DoSavegameOperationsWhenMatchEnds(result);
  GoHome();
  GoToMap();
  EXPECT_FALSE(Reads(challenge->id.c_str()));
  EXPECT_EQ(standing.size(), 1u);
}

TEST_F(MapTest, NewsThatWereLookedAtAreNoneAtTheNextStart) {
  ComeToMap(4);
  auto badge = [] { return World::Get().Find<MapNotifications>()->object->GetInChildren<Badge>(true)->text; };
  ASSERT_NE(badge(), "");
  // Looking at the news has to reach the saved game at once, for everything ends right after it.
  Press("notificationsBtn");
  EndsWithPlayer::EndAll();  // as when the program ends
  ASSERT_TRUE(ComesToCity());
  GoToMap();
  Pass(1);
  ASSERT_TRUE(Reads("notificationsBtn"));
  EXPECT_EQ(badge(), "");
}

TEST_F(MapTest, AnEventThatWasLookedAtIsNoNewsWhenASilentServerTellsOfItAgain) {
  GoToTheEvent();
  ASSERT_TRUE(PassUntil([] { return MapManager::Instance && MapManager::Instance->IsIdle(); }));
  Press("notificationsBtn");
  GoHome();
  // The event has to be set up again on the next visit. The empty badge then shows that having
  // looked at it was kept elsewhere than in this object.
  LiveEventManager::Instance->currentEvent = nullptr;  // as after a start without the server
  GoToMap();
  ASSERT_TRUE(PassUntil([] { return LiveEventOnMap::Find() != nullptr; }));
  Pass(1);
  EXPECT_EQ(World::Get().Find<MapNotifications>()->object->GetInChildren<Badge>(true)->text, "");
}

TEST_F(MapTest, AChallengeWhoseTimeIsOverLeavesTheNewsToo) {
  ComeToMap(1);
  auto news = [] { return World::Get().Find<MapNotifications>()->object->GetInChildren<Rows>(true)->Count(); };
  int before = news(), challenges = 0;
  for (auto& place : MapManager::Instance->RandomMissions())
    if (place && !place->ItsFree() && place->RandomMatchSnapshot->type == MatchTypes::CHALLENGE) {
      place->RandomMatchSnapshot->endDate = CurrentGame::ServerTime().AddSeconds(2);
      // Only the first challenge is opened. Its window has to outlive the end date, though its row
      // in the news does not.
      if (++challenges == 1) place->Tap();
    }
  ASSERT_GT(challenges, 0);
  Pass(4);
  EXPECT_EQ(news(), before - challenges);
  EXPECT_TRUE(Opened<RandomMissionWindow>()) << "whoever looks at it may still fight it";
}

TEST_F(MapTest, AMissionsChestIsOpenedAndWhatIsInItWaitsToBeClaimed) {
  ComeToMap(4);
  CameraBehaviour::Instance->GoTo(*MapManager::Instance->PlaceOf("Path 0", "mission chest 3"), 0.3f, true, 0.2f);
  Pass(0.5);
  int waiting = RewardsManager::CountPendingRewards();
  // std::stoi throws on an empty text, so the badge must still show a number at both readings;
  // other news have to be left when the chest is gone.
  auto news = [] { return std::stoi(World::Get().Find<MapNotifications>()->object->GetInChildren<Badge>()->text); };
  int before = news();
  Press("mission chest 3");
  // Read right after the press, before the window with the rewards is there: what was in the chest
  // is not lost if the player leaves meanwhile.
  EXPECT_EQ(RewardsManager::CountPendingRewards(), waiting + 1) << "already while it opens";
  EXPECT_TRUE(PassUntil([] { return Opened<WorldMapRewardsWindow>() != nullptr; }));
  EXPECT_EQ(news(), before - 1) << "and the news no longer lead to it";
}

TEST_F(MapTest, WhatWasInAChestTakesThePlaceOfTheWindowThatWasOpenedMeanwhile) {
  ComeToMap(4);
  CameraBehaviour::Instance->GoTo(*MapManager::Instance->PlaceOf("Path 0", "mission chest 3"), 0.3f, true, 0.2f);
  Pass(0.5);
  Press("mission chest 3");
  // The mission is opened while the chest is still opening. The rewards come later and must close
  // its window, not lie under or over it.
  Press("Campaign_DEFAULT-0_3");
  ASSERT_TRUE(Opened<CampaignMissionWindow>());
  EXPECT_TRUE(PassUntil([] { return Opened<WorldMapRewardsWindow>() != nullptr; }));
  EXPECT_FALSE(Opened<CampaignMissionWindow>());
}

TEST_F(MapTest, WhoComesBackFromAnArenaFindsTheMap) {
  ComeToMap(1);
  GoToNextMission();
  Press("Campaign_DEFAULT-0_1");
  Press("exploreBtn");
  // Waits for the end of the transition too, not just for the fight, so that the way back begins
  // in a settled scene.
  ASSERT_TRUE(PassUntil([] { return CombatManager::Instance && !SceneOperations::IsTransitionAcitve(); }));
  Pass(2);
  ASSERT_TRUE(SceneOperations::GoToMapScene());
  ASSERT_TRUE(PassUntil([] { return MapManager::Instance && MapManager::Instance->IsIdle(); }));
  Pass(1);
  EXPECT_EQ(QevWindow::GetOpenedWindows(), 0);
}

TEST_F(MapTest, TheCaravanOpensTheNextRoadWithItsChests) {
  ComeToMap(8);
  ASSERT_TRUE(MapManager::Instance->CaravanPlace());
  GoHome();
  auto wayOn = [] { return CityHud::Instance->object->Find("nextStep")->Get<Text>()->text.Get(); };
  Saved().GetBuildingsByName(GameData::HEADQUARTER_NAME).front()->level = 3;  // where there is a caravan to build
  Pass(1);
  // Eight wins end the first road. The next one needs the caravan, so the city names what to build
  // instead of a mission.
  EXPECT_EQ(wayOn(), "The Toll Forest\nAt caravan level 1");
  Saved().AddBuilding("caravan", std::make_shared<BuildingData>(0, 0, 0, 1, "Caravan"));
  GoToMap();
  GoHome();
  std::string english = wayOn();
  // Eight missions are won, so the next is the ninth, and its title follows after the number.
  EXPECT_EQ(english.substr(0, 3), "9. ");
  LocalizationManager::getInstance().LoadLanguageV2("DE");
  // The city stays open while the language changes, so the text has to be written anew without
  // being asked.
  Pass(0.1);
  EXPECT_NE(wayOn(), english);
  LocalizationManager::getInstance().LoadLanguageV2("EN");
  GoToMap();
  EXPECT_TRUE(MapManager::Instance->FindMission("Campaign_DEFAULT-1_0")->isAvailable);
  for (auto& chest : MapManager::Instance->Chests()) EXPECT_TRUE(chest->object->IsActive()) << chest->object->name;
}

TEST_F(MapTest, AFreeChestStandsUnderTheCloudsOfItsRoadAndOpensBeforeTheMapIsDone) {
  ComeToMap(8);
  GoHome();
  Saved().AddBuilding("caravan", std::make_shared<BuildingData>(0, 0, 0, 1, "Caravan"));
  // A reference into the saved game: that the list is empty at the end shows that the opened chest
  // was taken out of it.
  auto& free = Saved().progress.GetCampaignProgress("Default")->chestsPositions;
  free = {"Path 1-chest 0"};
  Pass(1);
  Press("missions");
  auto shows = [](MapProgress stage) { return MapManager::Instance && MapManager::Instance->Progress() == stage; };
  ASSERT_TRUE(PassUntil([&] { return shows(MapProgress::UNLOCK_NEW_PATH); }));
  // The sign must still be missing at this stage, though the chest itself already stands there. It
  // appears by the stage of the boss.
  EXPECT_FALSE(Reads("chest 0"));
  MapChest* opened = nullptr;
  for (auto& chest : MapManager::Instance->Chests()) {
    // On the new road only the chest that belongs to no mission may be seen so early; those of
    // missions stay hidden.
    if (chest->path->Id() == "Path 1") EXPECT_EQ(chest->object->IsActive(), !chest->missionChest);
    if (!chest->missionChest) opened = chest;
  }
  ASSERT_TRUE(PassUntil([&] { return shows(MapProgress::BOSS_PRESENTATION); }));
  EXPECT_TRUE(Reads("chest 0"));
  opened->object->Get<MissionChestInMap>()->HandleOnChestCkicled();  // its sign moves while the camera flies
  Pass(1);
  EXPECT_TRUE(free.empty());
  // Still not idle, so the chest was emptied while the map was opening and not after it.
  EXPECT_FALSE(MapManager::Instance->IsIdle());
}

TEST_F(MapTest, AnEventThatComesWhileTheMapOpensTakesThePlaceOfTheOneBefore) {
  GoToTheEvent();
  ASSERT_TRUE(PassUntil([] { return MapManager::Instance && MapManager::Instance->Progress() != MapProgress::NONE; }));
  // A copy, so that the new id does not change the event which the map is just setting up.
  auto next = std::make_shared<SerializableLiveEvent>(*LiveEventManager::Current());
  next->id = "The next one";
  LiveEventManager::Instance->ConfigureEvent(next);
  ASSERT_TRUE(PassUntil([] { return MapManager::Instance->IsIdle(); }));
  ASSERT_TRUE(LiveEventOnMap::Find());
  EXPECT_EQ(LiveEventOnMap::Find()->RandomMatchSnapshot->id, "The next one");
}

TEST_F(MapTest, WhoeverComesBackFromAnEventsFightPressesItAsSoonAsTheCameraIsThere) {
  GoToTheEvent();
  ASSERT_TRUE(PassUntil([] { return MapManager::Instance && MapManager::Instance->IsIdle(); }));
  Pass(2);  // it falls from the sky
  GoHome();
  // Has to be called before the map is entered, as it counts for the next visit.
  LiveEventOnMap::MoveCameraToEventNextTimeWeEnterInMap();
  Press("missions");
  auto flies = [] { return CameraBehaviour::Instance && CameraBehaviour::Instance->RtsCamera->IsTransitionActive; };
  ASSERT_TRUE(PassUntil(flies));
  // Both waits are needed: before the flight begins the camera stands still too, and this one
  // alone would be over at once.
  ASSERT_TRUE(PassUntil([&] { return !flies(); }));
  Press(LiveEventOnMap::Find()->object->name.c_str());
  EXPECT_TRUE(Opened<SinglePlayerEventWindow>());
}

TEST_F(MapTest, WhatAnEventsFightCanBringIsWhatItHasBroughtOnceItIsWon) {
  GoToTheEvent();
  ASSERT_TRUE(PassUntil([] { return MapManager::Instance && MapManager::Instance->IsIdle(); }));
  auto& stage = QevWindow::Of<StageInfoWindow>();
  stage.Open(0);
  Pass(0.5);
  EXPECT_TRUE(Reads("You can win"));
  Saved().liveEventData->stageIndex = 0;
  // Opened a second time so that it reads the changed stageIndex; the same stage now counts as
  // won.
  stage.Open(0);
  Pass(0.5);
  EXPECT_TRUE(Reads("You have won"));
}

TEST_F(MapTest, AChestStandsAtAnEventThatIsOverWhileItsRewardWaits) {
  GoToTheEvent();
  ASSERT_TRUE(PassUntil([] { return MapManager::Instance && MapManager::Instance->IsIdle(); }));
  EXPECT_FALSE(LiveEventOnMap::Find()->object->Find("Reward"));
  WinTheEvent();
  // The event ends at this very moment. The map gets a little over a second to notice, and must
  // then add the chest instead of taking the event away.
  LiveEventManager::Current()->EndDateTime = CurrentGame::ServerTime();
  Pass(1.1);
  ASSERT_TRUE(LiveEventOnMap::Find());
  EXPECT_TRUE(LiveEventOnMap::Find()->object->Find("Reward"));
}

TEST_F(MapTest, APaidEventBeginsAnewOrLeavesTheMapOnceItsPrizesWereSeen) {
  GoToTheEvent();
  ASSERT_TRUE(PassUntil([] { return MapManager::Instance && MapManager::Instance->IsIdle(); }));
  auto event = std::make_shared<SerializableLiveEvent>(*LiveEventManager::Current());
  event->id = "Again and again";
  // With a number of attempts the event opens the window with lives instead of the plain one.
  event->m_lifeAttempts = 3;
  LiveEventManager::Instance->ConfigureEvent(event);
  Pass(2);  // it falls from the sky
  for (bool again : {true, false}) {
    event->m_canBeReplayed = again;
    WinTheEvent();
    // The first round ends with this window open again, as the event may be replayed, so only the
    // first round has to press the sign.
    if (!Opened<SinglePlayerEventWithLivesWindow>()) Press("Again and again");
    Pass(1.1);
    Press("claimButton");
    ASSERT_TRUE(PassUntil([] { return Opened<WorldMapRewardsWindow>() != nullptr; }));
    EXPECT_FALSE(Opened<SinglePlayerEventWithLivesWindow>());
    Pass(1.1);
    EXPECT_TRUE(LiveEventOnMap::Find()) << "it does not leave behind the prizes";
    // The decision falls when the prizes are closed: an event that can be replayed opens its
    // window again, the other leaves the map.
    QevWindow::Of<WorldMapRewardsWindow>().Close(true);
    Pass(0.5);
    EXPECT_EQ(Opened<SinglePlayerEventWithLivesWindow>() != nullptr, again);
    EXPECT_EQ(LiveEventOnMap::Find() != nullptr, again);
  }
}
}  // namespace
