/*
 * Checks the core helpers: arithmetic, time texts, ranges, invented names, pools, a billboard,
 * light scaling and the record of how a run ended. The arithmetic tests compare plain answers,
 * while those on components build a World, attach the component and then run a frame or call it
 * directly. The crash test passes notes through Preferences from one simulated run to the next, so
 * its steps depend on their order.
 */
#include <set>

#include "core/CrashControl.h"
#include "core/names/CityNameUtils.h"
#include "core/names/MarkovNameGenerator.h"
#include "core/pools/PoolManager.h"
#include "core/utils/BillboardV2.h"
#include "core/utils/Jyx_Math.h"
#include "core/utils/LightProbesModifier.h"
#include "core/utils/MinMax.h"
#include "core/utils/TarskExtensionMethods.h"
#include "core/utils/TarskMaths.h"
#include "engine/files/preferences.h"
#include "engine/world/world.h"

namespace {
using Numbers = std::vector<int>;

TEST(TarskMathsTest, AnswersAsDocumented) {
  // The extreme value comes last in both answers. Asking for 3 of 2 values gives back what there
  // is.
  EXPECT_EQ(TarskMaths::GetNMaxValues({5, 1, 9, 7}, 2), (Numbers{7, 9}));
  EXPECT_EQ(TarskMaths::GetNMinValues({5, 1, 9, 7}, 2), (Numbers{5, 1}));
  EXPECT_EQ(TarskMaths::GetNMaxValues({5, 1}, 3), (Numbers{5, 1}));
  EXPECT_EQ(TarskMaths::Mod(-7, 3), 2);
  EXPECT_NEAR(TarskMaths::GetSignedAngle({0, 0, 1}, {1, 0, 0}), 90, 1e-3);
  // Heights do not count: on the ground the turn goes from x to z, the reverse of the line above.
  EXPECT_NEAR(TarskMaths::GetSignedAngle({0, 1, 0}, {1, 5, 0}, {0, -3, 1}), -90, 1e-3);
  EXPECT_NEAR(TarskMaths::AngleSigned({1, 0, 0}, {0, 1, 0}, {0, 0, 1}), 90, 1e-3);
  // The first argument is the pivot, the last the point. (2,0,0) lies (1,0,0) from the pivot, a
  // quarter turn about y makes that (0,0,-1), and adding the pivot gives (1,0,-1).
  vec3 turned = TarskMaths::RotatePointAroundAxis({1, 0, 0}, {0, 2, 0}, 90, {2, 0, 0});
  EXPECT_NEAR(glm::distance(turned, vec3(1, 0, -1)), 0, 1e-5);
  EXPECT_EQ(Jyx::Math::Jyx_Math::GetFibonacci(10), 55);
  // The weights sum to 4, so 0.5 stands at 2, past the first weight. Index 1 has no share, and 1.0
  // and NaN must end on the last index, not beyond it.
  for (auto [drawn, index] : {std::pair{0.0f, 0}, {0.5f, 2}, {1.0f, 2}, {NAN, 2}})
    EXPECT_EQ(Jyx::Math::Jyx_Math::WeightedRandomIndex({1, 0, 3}, drawn), index);
}

TEST(TarskExtensionMethodsTest, TimesDaysAndTurns) {
  using Ext = TarskExtensionMethods;
  EXPECT_EQ(Ext::FormatFloatToTime(3725, Ext::TIME_FORMAT::ToSeconds), "02:05");
  EXPECT_EQ(Ext::FormatFloatToTime(75.123f, Ext::TIME_FORMAT::ToMilliseconds), "01:15:12");
  DateTime monday(2026, 5, 4, 10);
  // Monday asked for on a Monday is a week later, and the time of day is dropped.
  EXPECT_EQ(Ext::NextDayOfWeek(1, monday), DateTime(2026, 5, 11));
  EXPECT_EQ(Ext::NextDayOfWeek(2, monday), DateTime(2026, 5, 5));
  vec3 held = ToEuler(Ext::ClampAxisRotation(FromEuler({0, -80, 0}), {10, 30, 10}));
  // The angle may come back as 330, which remainder turns into -30.
  EXPECT_NEAR(std::remainder(held.y, 360.0f), -30, 0.01);
}

TEST(MinMaxTest, DrawsStayInTheRange) {
  MinMax range;
  range.min = 2, range.max = 10;
  std::set<int> drawn;
  // The upper bound is excluded, so the draws run from 2 to 9; 500 of them make missing either end
  // practically impossible.
  for (int i = 0; i < 500; ++i) drawn.insert(range.SetWithRandomValueInt());
  EXPECT_EQ(*drawn.begin(), 2);
  EXPECT_EQ(*drawn.rbegin(), 9);
  range.SetValue(5);
  EXPECT_EQ(range.GetPercentage(), 0.5f);
  EXPECT_EQ(range.Sample(2), 10);
}

TEST(CityNamesTest, AreTwoInventedWords) {
  for (int i = 0; i < 200; ++i) {
    std::string name = CityNameUtils::GenerateCityRandomName();
    EXPECT_GE(name.size(), 11u) << name;
    // A name may start with a letter outside ASCII, whose first UTF-8 byte is negative where char
    // is signed.
    EXPECT_TRUE(std::isupper(name[0]) || name[0] < 0) << name;
    EXPECT_GE(std::count(name.begin(), name.end(), ' '), 1) << name;
  }
}

TEST(CityNamesTest, TypedNamesLoseTheirPunctuation) {
  struct {
    const char *typed, *name;
  } cases[] = {{" Nova Roma! ", "Nova Roma"},
               {"<b>Ostia", "bOstia"},
               {"Спарта-2", "Спарта2"},
               {"مدينة", "مدينة"},
               {"東京", "東京"},  // each letter is a syllable or a word
               {"서울!", "서울"}};
  for (auto& c : cases) EXPECT_EQ(CityNameUtils::CityNameValidator(c.typed), c.name);
  // The last case is three Hangul fillers, which Unicode counts as letters although they look
  // blank.
  for (const char* tooShort : {"a b!", "京", "\u3164\u3164\u3164"})
    EXPECT_GE(CityNameUtils::CityNameValidator(tooShort).size(), 11u) << tooShort << ": an invented one";
}

TEST(CityNamesTest, AGeneratorThatRunsDryStillAnswers) {
  // There is no second name to find, so the next call must repeat the first one instead of
  // searching on.
  Wuz::General::MarkovNameGenerator names({"ABCD, XY"}, 3, 1);
  EXPECT_EQ(names.NextName(), "Abcd");
  EXPECT_EQ(names.NextName(), "Abcd");
}

class PoolTest : public testing::Test {
 protected:
  PoolTest() {
    auto& settings = original.Add<Poolable>();
    settings.poolSize = 2;
    settings.actionWhenEmpty = ACTION_WHEN_EMPTY::CREATE_NEW;
  }
  void WhenEmpty(ACTION_WHEN_EMPTY action) { original.Get<Poolable>()->actionWhenEmpty = action; }
  World world;
  Object original{"label"};
};

TEST_F(PoolTest, ADeactivatedCopyIsUsedAgain) {
  Object* first = PoolManager::Get(original, {1, 2, 3});
  Object* second = PoolManager::Get(original);
  EXPECT_TRUE(first->IsActive());
  EXPECT_EQ(first->Position(), vec3(1, 2, 3));
  EXPECT_NE(first, second);
  Object* third = PoolManager::Get(original);
  EXPECT_EQ(std::set<Object*>({first, second, third}).size(), 3u);
  // Deactivating a copy is what returns it to the pool; no other call is needed.
  second->SetActive(false);
  EXPECT_EQ(PoolManager::Get(original), second);
  first->DestroyNow();
  EXPECT_NE(PoolManager::Get(original), first) << "a copy that somebody destroyed is forgotten";
}

TEST_F(PoolTest, AnEmptyPoolDoesWhatItsTemplateSays) {
  WhenEmpty(ACTION_WHEN_EMPTY::RETURN_OLDEST);
  Object* first = PoolManager::Get(original);
  PoolManager::Get(original);
  EXPECT_EQ(PoolManager::Get(original), first);
  WhenEmpty(ACTION_WHEN_EMPTY::RETURN_NULL);
  // Registering again starts afresh: the copies handed out above no longer count, so two more
  // calls use up the size of 2 and the third finds nothing.
  PoolManager::Instance()->Register(original);
  PoolManager::Get(original);
  PoolManager::Get(original);
  EXPECT_EQ(PoolManager::Get(original), nullptr);
}

TEST(BillboardTest, FloatsAsHighOnTheScreenFromAnyDistance) {
  World world;
  auto& camera = world.Create("camera").Add<CameraView>();
  Object& target = world.Create("target");
  target.SetPosition({1, 0, 2});
  auto& label = world.Create("label", &target).Add<BillboardV2>();
  for (float distance : {10.0f, 40.0f}) {
    camera.Look({.at = {1, 0, 2}, .distance = distance});
    world.Frame(1.0 / 60);
    // Pixel y grows downwards, so a positive difference means the label is higher. In a view 1000
    // pixels high it must be 30, near or far.
    vec3 foot = camera.WorldToPixel({1, 1.15f, 2}), seen = camera.WorldToPixel(label.object->Position());
    EXPECT_NEAR(foot.y - seen.y, 0.03f * camera.Pixels().y, 0.1f) << distance;
    EXPECT_NEAR(foot.x, seen.x, 0.1f);
    EXPECT_NEAR(glm::dot(label.object->Forward(), camera.object->Forward()), 1, 1e-4);
  }
}

TEST(LightProbesModifierTest, ScalesTheScenesOwnLightHoweverOften) {
  World world;
  Light& light = world.Create("light").Add<LightRig>().light;
  const vec3 sky = light.sky, bounce = light.bounce;
  auto& modifier = world.Create("modifier").Add<LightProbesModifier>();
  EXPECT_EQ(light.sky, sky);
  modifier.probresIntensityModifier = 2;
  // The second call must not give four times the light: the factor applies to the scene's own
  // values, not to the current ones.
  for (int i = 0; i < 2; ++i) modifier.ModifyLightprobes();
  EXPECT_EQ(light.sky, sky * 2.0f);
  EXPECT_EQ(light.bounce, bounce * 2.0f);
  modifier.object->SetActive(false);
  auto& another = world.Create("another").Add<LightProbesModifier>();
  another.probresIntensityModifier = 3;
  another.ModifyLightprobes();
  EXPECT_EQ(light.sky, sky * 3.0f) << "whoever changed it before";

  world.FindByName("light")->SetActive(false);
  Light& next = world.Create("next light").Add<LightRig>().light;
  next.sky = vec3(5);
  another.ModifyLightprobes();
  EXPECT_EQ(next.sky, vec3(15)) << "of that light";
}

TEST(CrashControlTest, TheNextStartKnowsHowTheLastRunEnded) {
  Preferences::Delete("GameKilled");
  // Plays one run and returns what it learned at its start. Each expectation below therefore
  // speaks of the ending given in the run before it.
  auto run = [](auto ends) {
    World world;
    auto& guard = world.Create("CrashControl").Add<CrashControl>();
    guard.Init();
    std::string last = guard.lastGameCrashed                     ? "crashed"
                       : guard.lastGameKilled                    ? "killed"
                       : guard.lastGameClosedWithApplicationQuit ? "quit"
                                                                 : "first";
    ends(world);
    return last;
  };
  auto crash = [](World&) { CrashControl::MarkBreakdown(); };
  EXPECT_EQ(run(crash), "first");
  EXPECT_EQ(run([](World& world) { world.Pause(true); }), "crashed");
  EXPECT_EQ(run([](World& world) { world.Quit(); }), "killed");
  EXPECT_EQ(run([](World& world) {
              world.Pause(true);
              world.Pause(false);
            }),
            "quit");
  EXPECT_EQ(run(crash), "killed") << "in the middle of it";
  EXPECT_EQ(run([](World& world) {
              CrashControl::Instance->OnNewStart();
              world.Quit();
            }),
            "crashed");
  // Replaces the stored machine text, so that the next start finds one that differs from its own.
  auto powerCut = [](World&) { Preferences::SetText("GameKilledOnMachine", "before"); };
  EXPECT_EQ(run(powerCut), "first") << "closed while the game began anew by itself";
  EXPECT_EQ(run([&](World& world) { world.Pause(true), powerCut(world); }), "crashed") << "the machine, not the player";
  EXPECT_EQ(run([&](World& world) { world.Quit(), powerCut(world); }), "killed") << "in the background";
  EXPECT_EQ(run(crash), "quit");
}
}  // namespace
