/*
 * Tests the game's animation assets against what the fight's code expects of them. Some tests look
 * up events, lengths and curves in the clips that controllers, templates and skills name. Others
 * pose or animate a figure and measure where its hand or hip gets to, so a clip can fail here
 * although it loads well and has all its events.
 */
#include <gtest/gtest.h>

#include "engine/anim/animator.h"
#include "engine/anim/clip_pose.h"
#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/render/figure_view.h"
#include "engine/world/world.h"
#include "rules/fight/QevGrid.h"
#include "rules/fight/skills/SkillScriptableObject.h"

namespace {
const char* const CLASSES[] = {"sword", "dual", "spear", "two"};

// An event calls an operation by its name. It counts as heard if at least one kind of component
// has such an operation, whether or not that component ever stands beside the animator.
bool IsHeard(const std::string& event) {
  for (const Type* type : Type::KindsOf(TypeOf<Component>()))
    if (type->FindOperation(event)) return true;
  return false;
}

TEST(ClipAssetsTest, EveryClipAndControllerIsSoundAndItsEventsAreHeard) {
  // Must be there before anything is loaded. A clip that gives nothing is passed over by the loop
  // below, so faults in loading show only in the errors counted at the end.
  Log::Capture log;
  for (const std::string& path : Assets::List("clips", "xml"))
    if (const Clip* clip = Clip::Load(path))
      for (const ClipEvent& event : clip->events) EXPECT_TRUE(IsHeard(event.name)) << path << " " << event.name;
  World world;
  for (const std::string& path : Assets::List("controllers", "xml")) {
    auto& animator = world.Create("someone").Add<Animator>();
    animator.SetController(path);
    EXPECT_FALSE(animator.Clips().empty()) << path;
  }
  EXPECT_EQ(log.Count(LogLevel::Error), 0);
}

TEST(ClipAssetsTest, WhoeverStandsInASceneHasAClip) {
  for (const std::string& path : Assets::List("templates", "xml"))
    for (ClipPose* pose : Assets::Template(path)->GetAllInChildren<ClipPose>(true)) {
      // A negative length means that there is no such clip. Zero is allowed, as for a single pose.
      EXPECT_GE(ClipPose::LengthOf(pose->clip), 0) << path;
      EXPECT_TRUE(pose->stance.empty() || ClipPose::LengthOf(pose->stance) >= 0) << path;
    }
}

TEST(ClipAssetsTest, EveryClassTellsWhatTheFightWaitsFor) {
  // Pairs of a controller's state and the event that its clip must hold. Each class has its own
  // controller and is checked against the whole list, so a new class needs all of these states.
  const std::pair<const char*, const char*> waits[] = {
      {"Attack0_0", "AttackHitAnimationEvent"},   {"Attack0_1", "AttackHitAnimationEvent"},
      {"Attack0_2", "AttackHitAnimationEvent"},   {"Attack1", "AttackHitAnimationEvent"},
      {"Attack2", "AttackHitAnimationEvent"},     {"Attack3", "AttackHitAnimationEvent"},
      {"Attack4", "AttackHitAnimationEvent"},     {"Execute", "AttackHitAnimationEvent"},
      {"MoveThrough", "AttackHitAnimationEvent"}, {"Block", "BlockAnimationEvent"},
      {"BlockGround", "BlockAnimationEvent"},     {"Fall", "HitGroundEvent"},
      {"EnterArena", "HitGroundEvent"},           {"StandUp", "StandUpEvent"},
      {"SkillDefault", "SkillHitAnimationEvent"},
  };
  World world;
  for (std::string kind : CLASSES) {
    auto& fighter = world.Create(kind).Add<Animator>();
    fighter.SetController("controllers/fighter_" + kind);
    for (auto [state, event] : waits) {
      // Play changes the state at once, so its clip can be read without running a frame.
      fighter.Play(state);
      EXPECT_TRUE(fighter.Current().clip->FindEvent(event)) << kind << " " << state;
    }
    fighter.Play("Execute");
    float blow = fighter.Current().clip->FindEvent("AttackHitAnimationEvent")->time;
    // All four classes must strike at the same moment; whoever moves the event in one class's clip
    // breaks the match with the loser's.
    EXPECT_FLOAT_EQ(blow, 1.3f) << "when the loser's clip is struck";
    fighter.Play("Movement");
    EXPECT_GT(glm::length(fighter.RootVelocity()), 1) << "or nobody arrives";
  }
}

TEST(ClipAssetsTest, EveryBlowReachesWhomItStrikes) {
  constexpr float BODY = 1;  // from the middle of whoever stands there, armour and shield included
  // The length is measured from the hand along the weapon.
  const std::pair<std::string, float> weapons[] = {{"sword", 1.42f}, {"dual", 1.42f}, {"spear", 2.86f}, {"two", 2.3f}};
  const std::pair<std::string, HexCoord> blows[] = {
      {"strike_", {1, 0}}, {"strike2_", {1, 0}}, {"strike3_", {1, 0}}, {"backstab_", {1, 0}}, {"reach_", {2, 0}}};
  World world;
  for (auto& [kind, length] : weapons)
    for (auto& [blow, cell] : blows) {
      if (blow == "reach_" && kind != "spear") continue;  // nobody else strikes so far
      auto& figure = world.Create(kind).Add<FigureView>();
      auto& pose = figure.object->Add<ClipPose>();
      pose.clip = blow + kind;
      pose.stance = "guard_" + kind;
      // Freezes the figure at the moment of the hit, the only one that matters for the reach.
      pose.time = Clip::Load("clips/" + pose.clip)->FindEvent("AttackHitAnimationEvent")->time;
      // Only the distance of the cell counts: the enemy is put straight ahead of the figure,
      // whichever way the cell lies on the grid.
      vec3 enemy(0, 0, glm::length(QevGrid::GetPosition(cell)));
      float left = 99;
      // Feels along the weapon in steps of 0.1 from the hand and keeps the point nearest to the
      // enemy. For a length of 1.42 the last point lies at about 1.4.
      for (float along = 0; along <= length; along += 0.1f) {
        vec3 way = figure.PlaceOf("R_Hand", {0, along, 0}) - enemy;
        // Height is left out: a blow above or below the middle still reaches whoever stands there.
        left = std::min(left, glm::length(vec2(way.x, way.z)));
      }
      EXPECT_LT(left, BODY) << pose.clip;
    }
}

TEST(ClipAssetsTest, WhoeverIsParriedOrStrikesAgainHopsBackAndIsNotThereInAnInstant) {
  constexpr float FASTEST = 20;  // in a second
  // The number picks one of the class's attacks through "animationSelectionSkill"; the spear is
  // tried with two of them.
  const std::pair<std::string, int> blows[] = {{"sword", 0}, {"dual", 0}, {"spear", 0}, {"spear", 1}, {"two", 0}};
  World world;
  for (const char* then : {"openToCounter", "attack"})
    for (auto& [kind, blow] : blows) {
      auto& fighter = world.Create(kind).Add<Animator>();
      auto& figure = fighter.object->Add<FigureView>();
      fighter.SetController("controllers/fighter_" + kind);
      fighter.SetInteger("animationSelectionSkill", blow);
      fighter.SetTrigger("attack");
      // The next trigger is set from within the hit event, so the change of clips begins in the
      // middle of the blow, while the figure is still away from its place.
      fighter.onClipEvent.Add(&fighter, [&](const ClipEvent& event) {
        if (event.name == "AttackHitAnimationEvent") fighter.SetTrigger(then);
      });
      for (int i = 0; i < 90; ++i) {
        float before = figure.PlaceOf("Hip").z;
        world.Frame(STAGE_STEP);
        // Only the way back is limited, where z gets smaller; a lunge forward gives a negative
        // number and passes at any speed. A jump to the old place within one frame would go over
        // the limit.
        EXPECT_LT(before - figure.PlaceOf("Hip").z, FASTEST * STAGE_STEP) << kind << " " << blow << " " << then;
      }
    }
}

TEST(ClipAssetsTest, EverySkillHasItsClipAndMovesFromTheFirstMoment) {
  for (ActiveSkillSO* skill : Assets::LoadAll<ActiveSkillSO>("Skills/Active")) {
    EXPECT_FALSE(skill->animationByClass.empty()) << skill->name;
    for (auto& a : skill->animationByClass) {
      const Clip* clip = Clip::Load("clips/" + a.skillAnimationsFile + "/" + a.skillClipName);
      ASSERT_TRUE(clip) << skill->name;
      EXPECT_TRUE(clip->FindEvent("SkillHitAnimationEvent")) << clip->name;
      // A clip without this event does not move its fighter and needs no curve. With it, the curve
      // must be above zero at that very time, or the fighter would stand still at first, and an
      // end must be told as well.
      if (const ClipEvent* start = clip->FindEvent("MovementStartEvent")) {
        EXPECT_GT(clip->CurveAt("movementCurveControlled", start->time), 0) << clip->name;
        EXPECT_TRUE(clip->FindEvent("MovementEndEvent")) << clip->name;
      }
    }
  }
}
}  // namespace
