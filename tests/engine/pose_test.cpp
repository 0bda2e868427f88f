/*
 * Checks how keys written as text become poses. Key reads attributes into a PoseKey, which is
 * applied to or blended into a Pose; Track reads whole keys from XML into a PoseTrack, which is
 * asked for the pose at a time. The rule behind the tests is that a key touches only the channels
 * it gives, and the others go on from what was there.
 */
#include "engine/anim/pose_track.h"
#include "engine/files/xml.h"

namespace {
PoseKey Key(std::initializer_list<std::pair<const char*, const char*>> attributes) {
  PoseKey key;
  std::string error;
  for (auto& [channel, numbers] : attributes) EXPECT_TRUE(key.Read(channel, numbers, &error)) << error;
  return key;
}

// The second hip has two numbers, so it moves the hip and leaves the turn of 5, 20 alone. Three
// numbers for rhand set the place but not the aim.
TEST(PoseTest, AKeyChangesOnlyWhatItGives) {
  Pose pose;
  Key({{"hip", "0 -.2 0 5 20 0"}, {"rhand", "1 2 .3"}, {"Lid.turn", "-70 0 0"}}).ApplyTo(pose);
  Key({{"hip", "0 -.3"}, {"Lid.at", "0 .1 0"}}).ApplyTo(pose);
  EXPECT_EQ(pose.hip, vec3(0, -0.3f, 0));
  EXPECT_EQ(pose.hipTurn, vec3(5, 20, 0));
  EXPECT_EQ(pose.rightHand.at, vec3(1, 2, 0.3f));
  EXPECT_EQ(pose.rightHand.aim, Pose().rightHand.aim);
  EXPECT_EQ(pose.GetNode("Lid").turn, vec3(-70, 0, 0));
  EXPECT_EQ(pose.GetNode("Lid").at, vec3(0, 0.1f, 0));
}

// Only hold fades when one side has no grip. Blending the grip as well would make the hand slide
// along the weapon.
TEST(PoseTest, AHandThatLetsGoKeepsItsPlaceOnTheWeapon) {
  Pose holding, free;
  Key({{"grip", ".62"}}).ApplyTo(holding);
  Pose half = Blend(holding, free, 0.5f);
  EXPECT_FLOAT_EQ(half.grip, 0.62f);
  EXPECT_FLOAT_EQ(half.hold, 0.5f);
}

// A node that one side lacks counts as unturned and of scale 1: a quarter of -80 is -20, and
// halfway from 3 to 1 is 2.
TEST(PoseTest, NodesThatOnlyOneSideMovesBlendFromRest) {
  Pose open, shut;
  Key({{"Lid.turn", "-80 0 0"}, {"Lid.scale", "3 3 3"}}).ApplyTo(open);
  EXPECT_EQ(Blend(shut, open, 0.25f).GetNode("Lid").turn, vec3(-20, 0, 0));
  EXPECT_EQ(Blend(open, shut, 0.5f).GetNode("Lid").scale, vec3(2));
}

TEST(PoseTest, FaultyAttributesAreExplained) {
  struct Case {
    const char *channel, *numbers, *reason;
  };
  for (const Case& c : {Case{"rhnd", "1 2 3", "unknown channel \"rhnd\""}, Case{"Lid.colour", "1", "unknown channel"},
                        Case{"spine", "1 2 3 4", "1 to 3 numbers"}, Case{"spine", "1 two", "1 to 3 numbers"},
                        Case{"head", "", "1 to 3 numbers"}, Case{"grip", "nan", "1 to 1 numbers"}}) {
    PoseKey key;
    std::string error;
    EXPECT_FALSE(key.Read(c.channel, c.numbers, &error)) << c.channel;
    EXPECT_NE(error.find(c.reason), std::string::npos) << error;
    // Nothing is kept of a refused attribute, not even the good 1 in "1 two".
    EXPECT_TRUE(key.IsEmpty());
  }
}

// The file is gone when this returns, so the track must not depend on it.
PoseTrack Track(const char* keys) {
  XmlFile file("clips/test.xml", std::string("<clip>") + keys + "</clip>");
  return PoseTrack::Read(file.Root());
}

// Halfway from the stance's 1 to -1 is 0. The key at 2 gives no head, so the 10 from the key at 1
// stays, and the spine comes from the stance. Times past the end give the last key.
TEST(PoseTest, KeysGoOnFromEachOtherAndReturnToTheStance) {
  PoseTrack track = Track(R"(
    <key at="0" pose="guard"/>
    <key at="1" ease="line" hip="0 -1 0" head="10"/>
    <key at="2" ease="line" hip="0 -2 0"/>
    <key at="3" ease="line" pose="guard"/>)");
  Pose stance;
  stance.hip = {0, 1, 0};
  stance.spine = {5, 0, 0};
  EXPECT_EQ(track.At(0, &stance).hip, vec3(0, 1, 0));
  EXPECT_EQ(track.At(0.5f, &stance).hip, vec3(0, 0, 0));
  EXPECT_EQ(track.At(1.5f, &stance).hip, vec3(0, -1.5f, 0));
  EXPECT_EQ(track.At(1.5f, &stance).head, vec3(10, 0, 0));
  EXPECT_EQ(track.At(1.5f, &stance).spine, vec3(5, 0, 0));
  EXPECT_EQ(track.At(99, &stance).hip, vec3(0, 1, 0));
  // With no stance passed, the guard at the end returns to the first key's 3, not to 0.
  EXPECT_EQ(Track(R"(<key at="0" hip="3"/><key at="1" hip="4"/><key at="2" pose="guard"/>)").At(2).hip.x, 3);
}

TEST(PoseTest, FaultyKeysAreNamedWithTheirLine) {
  for (const char* keys : {"<key at='1'/><key at='.5'/>", "<key ease='bouncy'/>", "<key pose='sitting'/>",
                           "<key rhand='1 x'/>", "<key at='now'/>", "<key tail='1'/>"})
    EXPECT_THROW(Track(keys), FileFault) << keys;
}
}  // namespace
