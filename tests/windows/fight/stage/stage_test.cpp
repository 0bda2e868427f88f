/*
 * Plays real campaign matches in their arenas and measures what is seen of them: the camera's
 * framing, particles, blood, water, fades and footsteps. Most tests open a mission, let frames run
 * with Pass and then read the scene. One test plays the same fight with and without a stage and
 * compares the diaries, because showing a fight must not change its course. Where the shape of the
 * screen matters, it is set before the scene is built.
 */
#include <gtest/gtest.h>

#include "engine/anim/clip_pose.h"
#include "engine/input/input.h"
#include "engine/render/particle_view.h"
#include "engine/render/scenery_view.h"
#include "engine/ui/ui.h"
#include "engine/world/world.h"
#include "rules/fight/AttackRules.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/matches/ArenaFight.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "windows/fight/stage/ArenaStage.h"
#include "windows/fight/stage/camera/CameraFade.h"
#include "windows/fight/stage/camera/CombatDebugCamera.h"
#include "windows/fight/stage/fighter/BloodSplat.h"
#include "windows/fight/stage/fighter/FloorMarksAndShadows.h"
#include "windows/matches/multi_chests/MultiChestsAnchors.h"

namespace {
constexpr double STEP = 1.0 / 60;

// Runs whole frames until the screen's clock has gone on by the given time, so a wait ends with
// the first frame that reaches it: 0.04 s takes three frames of 1/60 s.
void Pass(World& world, double seconds) {
  for (double end = world.screen.time + seconds; world.screen.time < end;) world.Frame(STEP);
}

// A mission's arena with everything that is seen and heard of it.
class StageTest : public testing::Test {
 public:
  // The match comes first because it names the scene, and the camera and the CombatManager are
  // looked up only once that scene stands. The automatic mode is set before Initialize so that
  // both sides act without a player. The camera pointer is good until the world is cleared or the
  // next mission is opened.
  CombatManager& Open(size_t mission) {
    FighterManager::Instance();
    auto match = ArenaFight::Prepare(*CampaignMatch::All()[mission], MatchDifficulties::NORMAL, 3);
    world.Instantiate(*Assets::Template("scenes/" + match->scene));
    camera = CombatDebugCamera::Main();
    CombatManager& combat = *CombatManager::Instance;
    combat.autoMode = AUTO_MODE::FULL_AUTO;
    combat.Initialize(match);
    return combat;
  }
  World world;
  CombatDebugCamera* camera = nullptr;
};

TEST_F(StageTest, AFightThatIsShownEndsAsOneThatIsNot) {
  // Plays one mission to its end in a world of its own and returns what was noted. The world and
  // the diary are declared before the fight and so outlive it, which matters as the fight keeps
  // writing through the pointer to the diary.
  auto diaryOf = [](size_t mission, bool isShown) {
    World own;
    std::vector<std::string> diary;
    ArenaFight fight(ArenaFight::Prepare(*CampaignMatch::All()[mission], MatchDifficulties::NORMAL, 7), &diary);
    if (isShown) own.Create("Stage").Add<ArenaStage>();
    // Also catches a stage left over from elsewhere, which would make the plain run a shown one.
    EXPECT_EQ(ArenaStage::Instance() != nullptr, isShown);
    EXPECT_TRUE(fight.Run());
    return diary;
  };
  for (size_t mission : {3, 5}) {
    auto plain = diaryOf(mission, false);
    // A fight that broke off early would make the comparison below nearly empty.
    ASSERT_GT(plain.size(), 300u);
    // What follows the last blow is the line-up, which only those have who are seen.
    std::string end = plain.back();
    // The last two entries are cut off because the line-up comes in between when the fight is
    // shown. The very last one was kept in end and is compared by itself.
    plain.resize(plain.size() - 2);
    auto shown = diaryOf(mission, true);
    EXPECT_EQ(shown.back(), end);
    // Stops at the first difference or at the end of the shorter diary. Only when here has reached
    // the end of plain is the whole plain fight the beginning of the shown one.
    auto [here, there] = std::mismatch(plain.begin(), plain.end(), shown.begin(), shown.end());
    EXPECT_TRUE(here == plain.end()) << "mission " << mission << " goes another way at " << *here;
  }
}

TEST_F(StageTest, WhoeverIsHealedTogetherShinesTogether) {
  Open(0);
  Pass(world, 1);
  const std::vector<vec3> friends{{1, 0, 0}, {5, 0, 2}, {-3, 0, 1}};
  for (vec3 at : friends) CombatFeedback::Effect.Raise("heal", at);
  Pass(world, 0.3);
  // Gathers where the healing effect is at this moment. The order of the views in the world means
  // nothing, so the places are compared as a permutation.
  auto shine = [&] {
    std::vector<vec3> places;
    for (ParticleView* view : world.FindAll<ParticleView>())
      if (view->effect == "heal") places.push_back(view->object->Position());
    return places;
  };
  EXPECT_TRUE(std::ranges::is_permutation(shine(), friends));
  Pass(world, 3);
  EXPECT_EQ(shine().size(), 1u);  // the one that is kept
}

TEST_F(StageTest, TheCameraKeepsItsPlaceThroughShakesFramesWhoFightsAndRestsOnTheLastDeath) {
  CombatManager& combat = Open(0);
  Pass(world, 2);
  ASSERT_TRUE(combat.IsIn(combat.idleState));
  auto& noise = *camera->noiseAndShake();
  // Without its noise the camera rests, so that every movement measured below comes from the shake
  // alone.
  noise.StopNoise(false);
  Pass(world, 0.1);
  vec3 before = camera->object->Position();
  noise.Shake(0.3f, 30, vec3(0.5f));
  float farthest = 0;
  // Sixty frames make one second, in which the camera must stray by more than 0.1 and be back
  // within 0.001 of where it began.
  for (int i = 0; i < 60; ++i) {
    world.Frame(STEP);
    farthest = std::max(farthest, glm::distance(camera->object->Position(), before));
  }
  EXPECT_GT(farthest, 0.1f);
  EXPECT_LT(glm::distance(camera->object->Position(), before), 1e-3f);

  combat.StartCombat();
  Pass(world, 12);
  for (AbstractFighter* f : combat.GetFighters()) {
    // In viewport coordinates the picture runs from 0 to 1 both ways, so a gladiator is seen when
    // both values lie in between.
    vec3 at = camera->View().WorldToViewport(f->object->Position());
    EXPECT_TRUE(at.x > 0 && at.x < 1 && at.y > 0 && at.y < 1) << f->object->name << " is out of the picture";
  }

  // Takes the life of all enemies at once. No frame runs before the state is checked, so the
  // change to lastDeathState has to happen within these calls.
  for (AbstractFighter* f : combat.GetFighters(false)) f->MyLifeModule->SetLifeProgress(0);
  ASSERT_TRUE(combat.IsIn(combat.lastDeathState));
  vec3 atLastDeath = camera->object->Position();
  Pass(world, 2);
  // Compared exactly: the camera may not drift at all for two seconds, and within the next two it
  // must have moved.
  EXPECT_EQ(camera->object->Position(), atLastDeath);
  Pass(world, 2);
  EXPECT_NE(camera->object->Position(), atLastDeath) << "the results are seen from elsewhere";
}

// Neither the edges of the screen nor the HUD hide anybody, and the fight stays in the middle of what is left.
TEST_F(StageTest, AFightStaysInSightAtAllShapesOfTheScreen) {
  constexpr float LIFE = 3.8f;  // over the feet
  for (glm::ivec2 screen : {glm::ivec2(1280, 720), {1024, 768}, {1560, 720}}) {
    SCOPED_TRACE(screen.x);
    World own;
    Ui::Get().SetScreen(screen.x, screen.y);
    auto match = ArenaFight::Prepare(*CampaignMatch::All()[5], MatchDifficulties::NORMAL, 3);
    own.Instantiate(*Assets::Template("scenes/" + match->scene));
    CameraView& view = CombatDebugCamera::Main()->View();
    CombatManager& combat = *CombatManager::Instance;
    combat.autoMode = AUTO_MODE::FULL_AUTO;
    combat.Initialize(match);
    Pass(own, 5);
    vec2 canvas = Ui::Get().Screen().size;
    int looks = 0, hidden = 0;
    float off = 0;
    // Measures one moment, with foot as the height that the HUD takes at the bottom in canvas
    // units. The free band runs from there to 100 units below the top: on a canvas 800 high, a
    // foot of 220 gives 0.275 to 0.875. A gladiator counts as hidden when his feet are outside
    // that band or beyond the sides.
    auto look = [&](float foot) {
      // A staged death is seen from near by, with nobody else.
      if (std::ranges::any_of(combat.GetFighters(), [](auto* f) { return AttackRules::IsInStagedDeath(*f); })) return;
      float low = foot / canvas.y, high = 1 - 100 / canvas.y, least = 1, most = 0;
      for (AbstractFighter* f : combat.GetFighters()) {
        if (f->IsDead()) continue;
        vec3 feet = view.WorldToViewport(f->object->Position());
        hidden += feet.x < 0 || feet.x > 1 || feet.y < low || feet.y > high;
        least = std::min(least, feet.y);
        most = std::max(most, view.WorldToViewport(f->object->Position() + vec3(0, LIFE, 0)).y);
        ++looks;
      }
      // Adds how far the middle between the lowest feet and the highest head is from the middle of
      // the free band. The sign is kept, so swings up and down cancel out and only a lasting shift
      // remains.
      off += (least + most) / 2 - (low + high) / 2;
    };
    look(220);
    EXPECT_EQ(hidden, 0) << "while gladiators are placed";
    combat.StartCombat();
    int times = 0;
    // Looks once a second for at most a minute. The offset starts again at zero so that the
    // placing doesn't weigh on the average, while hidden and looks go on counting.
    for (off = 0; combat.IsInCombat() && times < 60; ++times) {
      Pass(own, 1);
      look(152);
    }
    // A few moments at the edge are allowed: of 400 looks, fewer than 10 may find somebody hidden.
    EXPECT_LT(float(hidden) / float(looks), 0.025f);
    EXPECT_LT(std::abs(off / float(times)), 0.03f);
  }
}

// Gladiators may be placed on any cell, and a skill be meant for it.
TEST_F(StageTest, EveryCellIsInSightAtAllShapesOfTheScreen) {
  constexpr size_t TEMPLE = 22;
  constexpr float CARDS = 262, HINT = 214, SWAY = 10;  // the HUD's height, and how far the camera drifts
  for (glm::ivec2 screen : {glm::ivec2(1280, 720), {1024, 768}, {1560, 720}}) {
    SCOPED_TRACE(screen.x);
    Ui::Get().SetScreen(screen.x, screen.y);
    // The fixture's world is used again for each shape, so the former arena has to go before Open
    // builds the next.
    world.Clear();
    CombatManager& combat = Open(TEMPLE);
    Pass(world, 5);
    auto look = [&](float foot) {
      for (const QevGridCell* cell : combat.Arena.Grid->Cells()) {
        vec3 at = camera->View().WorldToViewport(cell->Position());
        // The camera's drift is taken off the HUD's height: 262 less 10 leaves 252, which on a
        // canvas 720 high asks for more than 0.35.
        bool isInSight = at.x > 0 && at.x < 1 && at.y > (foot - SWAY) / Ui::Get().Screen().size.y && at.y < 1;
        if (cell->CanStay) EXPECT_TRUE(isInSight) << cell->hexCoord.ToString();
      }
    };
    look(CARDS);
    // The view for applying a skill is another one, with a lower HUD. The three seconds let the
    // camera get there before the cells are measured again.
    camera->GoToApplySkill();
    Pass(world, 3);
    look(HINT);
  }
}

TEST_F(StageTest, WaterLiesWhereOneDrownsAndChestsStandOnDryGround) {
  int deep = 0;
  for (const std::string& scene : Assets::List("scenes", ".xml")) {
    if (scene.find("Battle_Arena") == std::string::npos) continue;
    SCOPED_TRACE(scene);
    World own;
    own.Instantiate(*Assets::Template(scene));
    const Scenery* land = own.Find<SceneryView>()->GetScenery();
    ASSERT_TRUE(land && land->ground);
    // Ground without water counts as having it at -1, so that only land lying deeper than that
    // would be wet.
    auto isWet = [&](vec3 at) { return land->HeightAt({at.x, at.z}) < land->ground->Water().value_or(-1); };
    for (const QevGridCell* cell : own.Find<QevGrid>()->Cells()) {
      bool drowns = cell->celltype == CellTypes::CLIFF;
      // Cliff cells must be wet and cells to stand on must be dry. Cells that are neither are not
      // judged.
      if (drowns || cell->CanStay) EXPECT_EQ(isWet(cell->Position()), drowns) << cell->hexCoord.ToString();
      deep += drowns;
    }
    auto* chests = own.Find<MultiChestsAnchors>();
    ASSERT_TRUE(chests && chests->GetAnchorsCount() > 0);
    for (auto& row : chests->rows)
      for (auto& place : row.columns) EXPECT_FALSE(isWet(place->Position()));
  }
  // At least one cell in all the arenas must be a place to drown, or the check for water would
  // have proved nothing.
  EXPECT_GT(deep, 0);
}

TEST_F(StageTest, BloodStaysWhereSomebodyDiedUnlessHeFell) {
  CombatManager& combat = Open(0);
  Pass(world, 2);
  AbstractFighter& enemy = *combat.GetFighters(false).front();
  // The effect is called directly, without a real death. The fall comes first because the stains
  // of the ordinary death would spoil the check for none.
  enemy.Fx->DeadFx(AttackTypes::CLIFF);
  Pass(world, 2);
  EXPECT_TRUE(world.FindAll<FloorStain>().empty());
  enemy.Fx->DeadFx(AttackTypes::NORMAL);
  Pass(world, 10);
  std::vector<FloorStain*> stains = world.FindAll<FloorStain>();
  EXPECT_GT(stains.size(), 1u);
  for (FloorStain* stain : stains) EXPECT_LT(glm::distance(stain->object->Position(), enemy.object->Position()), 2.5f);
}

TEST_F(StageTest, ABossSpeaksBeforeATapBeginsTheMatch) {
  CombatManager& combat = Open(7);
  // Holds the touch for 0.1 s in the middle of a 1280 by 720 screen, so that frames see it pressed
  // before it is let go.
  auto tap = [&] {
    Input::Get().Press({640, 360});
    Pass(world, 0.1);
    Input::Get().Release({640, 360});
  };
  Pass(world, 2.5);
  tap();  // nothing has been said yet
  Pass(world, 3);
  // The early tap must not have cut the introduction short: three seconds later it is still
  // running, and only the second tap ends it.
  ASSERT_TRUE(combat.IsIn(combat.introState));
  tap();
  Pass(world, 1.5);
  EXPECT_TRUE(combat.IsIn(combat.idleState));
  const Viewpoint& view = world.Find<SceneryView>()->GetScenery()->view;
  EXPECT_NEAR(camera->View().field, view.field, 1e-3);
  // As the scenery wants it, but for what it takes to see everybody.
  EXPECT_LT(glm::distance(camera->object->Position() + camera->object->Forward() * view.distance, view.at), 4);
}

TEST(CameraFadeTest, FadesReachTheirColourAndAFlashGoesAway) {
  World world;
  auto& fade = world.Create("Camera").Add<CameraFade>();
  fade.SetScreenOverlayColor({0, 0, 0, 1});
  Pass(world, 1);
  EXPECT_EQ(fade.GetScreenOverlayColor().a, 1) << "nothing was asked to fade";
  // The fade runs evenly from alpha 1 to 0 in 0.5 s, so 0.25 s in it is near 0.5, and after 0.55 s
  // it is exactly 0.
  fade.StartFade({0, 0, 0, 0}, 0.5f);
  Pass(world, 0.25);
  EXPECT_NEAR(fade.GetScreenOverlayColor().a, 0.5, 0.05);
  Pass(world, 0.3);
  EXPECT_EQ(fade.GetScreenOverlayColor().a, 0);
  // The three times add up to 0.4 s. At 0.15 s the flash is at its full colour, and at 0.45 s it
  // has gone.
  fade.ScreenFlash({1, 1, 1, 1}, 0.1f, 0.2f, 0.1f, false);
  Pass(world, 0.15);
  EXPECT_EQ(fade.GetScreenOverlayColor().a, 1);
  Pass(world, 0.3);
  EXPECT_EQ(fade.GetScreenOverlayColor().a, 0);
}

// Stands in for an animated figure: the test writes the pose by hand, so the height and pitch of
// each foot are known exactly.
struct Feet : Component, PoseSource {
  Pose pose;
  const Pose& GetPose() const override { return pose; }
  DESCRIBED_CLASS(Feet)
};
DESCRIBE(Feet) { type.Base<Component>(); }

TEST(FloorMarksTest, AFootStepsOnceForEachLandingAndNotTooOften) {
  World world;
  world.Create("Floor").Add<FighterFloorMarksController>();
  Object& body = world.Create("Walker");
  auto& feet = body.Add<Feet>();
  body.Add<FigureView>();
  auto& marks = body.Add<FloorMarksAndShadows>();
  int steps = 0;
  marks.OnStep.Add(&marks, [&] { ++steps; });
  // Both feet are lifted before Initialize, so that standing at the start isn't taken for a
  // landing.
  feet.pose.leftFoot.at.y = feet.pose.rightFoot.at.y = 1;
  marks.Initialize();
  Pass(world, 0.5);
  // One stretch of the walk. The steps are the total heard since the beginning, not those of this
  // stretch alone.
  struct Moment {
    float left, leftPitch, right;
    double seconds;
    int steps;
    const char* what;
  };
  // Each row goes on from the one before, so their order counts. The third lasts just 0.1 s, which
  // brings the right foot down too soon after the left to be heard. That foot stays down and isn't
  // made up for later, and the left has to rise before it sounds again.
  for (const Moment& m : std::initializer_list<Moment>{{1, 0, 1, 0.4, 0, "both in the air"},
                                                       {0, 30, 1, 0.4, 0, "only the heel is down"},
                                                       {0, 0, 1, 0.1, 1, "the left one lands"},
                                                       {0, 0, 0, 0.4, 1, "the right one too soon after it"},
                                                       {1, 0, 0, 0.4, 1, "it stays"},
                                                       {0, 0, 0, 0.4, 2, "the left one again"}}) {
    feet.pose.leftFoot.at.y = m.left;
    feet.pose.leftFoot.pitch = m.leftPitch;
    feet.pose.rightFoot.at.y = m.right;
    Pass(world, m.seconds);
    EXPECT_EQ(steps, m.steps) << m.what;
  }
}

TEST(FloorMarksTest, WhoeverRunsOrWalksIsHeardAtEachStep) {
  for (std::string clip : {"walk", "stroll"}) {
    World world;
    world.Create("Floor").Add<FighterFloorMarksController>();
    Object& body = world.Create("Walker");
    auto& pose = body.Add<ClipPose>();
    pose.clip = clip;
    pose.speed = 1;
    body.Add<FigureView>();
    auto& marks = body.Add<FloorMarksAndShadows>();
    int steps = 0;
    marks.OnStep.Add(&marks, [&] { ++steps; });
    marks.Initialize();
    // Five rounds of the clip with two steps each make ten, and one may be missed at the start.
    Pass(world, ClipPose::LengthOf(clip) * 5);
    EXPECT_GE(steps, 9) << clip;  // of ten: the first can come before anybody listens
  }
}
}  // namespace
