#include "data/player/GameData.h"
#include "engine/render/camera.h"
#include "engine/render/cloud_view.h"
#include "engine/render/scenery.h"
#include "rules/city/view/CameraBehaviour.h"
#include "rules/map/MapManager.h"
#include "rules/map/MapSettings.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "support/running_game.h"
#include "windows/map/CampaignMissionWindow.h"

namespace {
class MapTest : public RunningGame {
 protected:
  // With as many missions won, and all paths up to the next one open.
  void ComeToMap(size_t won) {
    ASSERT_TRUE(ComesToCity());
    GameProgress& progress = CurrentGame::gameData->progress;
    progress = {};
    for (size_t i = 0; i < won; ++i) {
      CampaignMatch& mission = *CampaignMatch::All()[i];
      progress.campaignProgress[mission.campaignId].UnlockPathIfNeeded(mission.pathId);
      progress.SetCampaignResultStars(mission.campaignId, mission.pathId, mission.name, 1);
    }
    Pass(1);
    Press("missions");
    ASSERT_TRUE(PassUntil([] { return MapManager::Instance && MapManager::Instance->IsIdle(); }));
  }
};

// The camera goes only as far as the scene lets it: a place beyond is one that nobody can play.
TEST_F(MapTest, EveryMissionCanBeBroughtToTheMiddleOfTheScreenAndOpened) {
  ComeToMap(CampaignMatch::All().size());
  ASSERT_EQ(MapManager::Instance->CampaignMissions().size(), CampaignMatch::All().size());
  for (auto& mission : MapManager::Instance->CampaignMissions()) {
    vec3 place = mission->object->Position();
    CameraBehaviour::Instance->GoTo(place, 0.35f, true, 0.2f);
    Pass(0.5);
    vec3 seen = CameraView::Main()->WorldToViewport(place);
    EXPECT_LT(glm::distance(vec2(seen), vec2(0.5f)), 0.1f) << mission->mission->name;
    Press(mission->mission->name.c_str());
    auto* window = World::Get().Find<CampaignMissionWindow>();
    ASSERT_TRUE(window && window->IsOpened()) << mission->mission->name;
    EXPECT_TRUE(Assets::Exists("scenes/" + window->MatchSnapshot->scene)) << mission->mission->name;
    Press(Key::Back);
    EXPECT_FALSE(window->IsOpened());
  }
}

TEST_F(MapTest, CloudsLieOverAllLandWithoutAnOpenPath) {
  ComeToMap(3);
  auto land = Scenery::Load(MapSettings::Get().scenery);
  std::vector<CloudView*> clouds = World::Get().FindAll<CloudView>();
  for (auto& [name, place] : land->places) {
    bool isCovered = std::any_of(clouds.begin(), clouds.end(), [at = place](CloudView* cloud) {
      vec3 middle = cloud->object->Position();
      return glm::distance(vec2(middle.x, middle.z), vec2(at.x, at.z)) < 9;
    });
    if (name.starts_with("Path 0/mission ") && !name.starts_with("Path 0/mission 7")) EXPECT_FALSE(isCovered) << name;
    if (!name.starts_with("Path 0/")) EXPECT_TRUE(isCovered) << name;
  }
}
}  // namespace
