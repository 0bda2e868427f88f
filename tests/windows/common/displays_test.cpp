/*
 * Puts small displays on a canvas in a bare world, without a running game, and reads back what
 * they would show. State is set directly or by raising an event, and where a display follows
 * something by itself the test runs the frames by hand before it looks.
 */
#include <gtest/gtest.h>

#include "core/sound/WorldMapAudioSourceController.h"
#include "engine/files/assets.h"
#include "engine/files/download.h"
#include "engine/render/camera.h"
#include "engine/sound/source.h"
#include "engine/ui/canvas.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/rows.h"
#include "engine/ui/text.h"
#include "engine/world/world.h"
#include "flow/GameFSM.h"
#include "flow/GameInitializationLoadingBar.h"
#include "windows/common/displays/FighterQuantityCounter.h"
#include "windows/common/displays/OnlinePicture.h"
#include "windows/common/displays/RarityStars.h"
#include "windows/common/displays/SliderColorChanger.h"

namespace {
class DisplaysTest : public testing::Test {
 protected:
  // The template must carry a T, since the result is used without a check.
  template <class T>
  T& Show(const char* tag) {
    return *world.Instantiate(*Assets::Template(std::string("tags/").append(tag)), canvas.object).Get<T>();
  }
  // Members are made in the order they are declared, so the world exists before the canvas.
  World world;
  Canvas& canvas = Canvas::Make("hud");
};

// Stars as *, the dash as -.
std::string Read(RarityStars& stars) {
  Rows& rows = *stars.Get<Rows>();
  std::string seen;
  for (int i = 0; i < rows.Count(); ++i) seen += rows.At(i).Get<Image>()->icon == "minus" ? '-' : '*';
  return seen;
}

TEST_F(DisplaysTest, StarsTellARarityOrARange) {
  auto& stars = Show<RarityStars>("Stars");
  // A range reads as the lower stars, a dash and the higher ones, here 2 and 4; equal ends shrink
  // to a single rarity.
  stars.SetRarities(Rarity::R2, Rarity::R4);
  EXPECT_EQ(Read(stars), "**-****");
  stars.SetRarities(Rarity::R3, Rarity::R3);
  EXPECT_EQ(Read(stars), "***");
  stars.SetRarity(Rarity::R5);
  EXPECT_EQ(Read(stars), "*****");
}

TEST_F(DisplaysTest, ACounterTellsHowManyPlacesOfAClassAreTaken) {
  auto& counter = Show<FighterQuantityCounter>("FighterCounter");
  Text& text = *counter.object->Find("quantityText")->Get<Text>();
  auto three = FighterClassRestrictionsSV::CreateRestriction(FighterTypes::SPEAR, 3);
  counter.Initialize(three);
  EXPECT_EQ(text.Says(), "x3");
  // Takes the places still free and shows the taken ones: 3 - 1 gives "2/3", and 0 free gives
  // "3/3" in the disabled colour.
  counter.RefreshQuantity(1);
  EXPECT_EQ(text.Says(), "2/3");
  EXPECT_EQ(text.colour, counter.defaultColor);
  counter.RefreshQuantity(0);
  EXPECT_EQ(text.Says(), "3/3");
  EXPECT_EQ(text.colour, counter.disabledColor);
  three.Refresh();
  EXPECT_EQ(text.Says(), "0/3") << "it follows what is placed";

  auto none = FighterClassRestrictionsSV::CreateRestriction(FighterTypes::SPEAR, 0);
  // The counter must let go of the restriction it had before, or the Refresh of three below would
  // bring its text back.
  counter.Initialize(none);
  EXPECT_FALSE(text.object->IsActive());
  three.Refresh();
  EXPECT_FALSE(text.object->IsActive()) << "no longer of interest";
  // A limit of 0 hides the text for spears, but for heroes it is shown as "x0".
  auto hero = FighterClassRestrictionsSV::CreateRestriction(FighterTypes::HERO, 0);
  counter.Initialize(hero);
  EXPECT_TRUE(text.object->IsActive());
  EXPECT_EQ(text.Says(), "x0");
}

TEST_F(DisplaysTest, BarsShowTheStartOfTheGameAndHowFullTheyAre) {
  Bar& bar = world.Create("bar", canvas.object).Add<Bar>();
  bar.object->Add<GameInitializationLoadingBar>();
  bar.object->Add<SliderColorChanger>().gradientSO = AssetRef<GradientSO>("Gradients/Life");
  // The last row goes past the end: 1.2 is told and 1.0 is shown.
  for (auto [told, shown, fill] : std::vector<std::tuple<float, float, std::string>>{
           {0.2f, 0.2f, "red"}, {0.5f, 0.5f, "saffron"}, {1.2f, 1.0f, "green"}}) {
    InitBoostrap::OnInitializationProgressChange.Raise(told);
    world.Frame(1 / 60.0);
    EXPECT_EQ(bar.value, shown);
    EXPECT_EQ(bar.fill, fill);
  }
}

TEST_F(DisplaysTest, APictureThatCouldNotBeHadIsAskedForAgain) {
  const std::string address = "https://example.org/events/bear.png";
  // A copy kept from an earlier run would be shown without asking the server.
  ImageDownloader::DeleteImageFromLocal(address);
  world.Create("downloader").Add<ImageDownloader>();
  ScriptedDownloads server([](auto&) { return ScriptedDownloads::Answer{.networkError = "no connection"}; });
  Image& poster = world.Create("poster", canvas.object).Add<Image>();
  // A failure must not be remembered: the second Show asks again, so the count of addresses goes
  // from 1 to 2.
  for (size_t times : {1, 2}) {
    OnlinePicture::Show(poster, address);
    for (int i = 0; i < 10; ++i) world.Frame(1 / 60.0);
    EXPECT_EQ(server.addresses.size(), times);
  }
}

TEST_F(DisplaysTest, SoundsOfTheMapCarryFartherWhenTheCameraIsHigh) {
  Object& camera = world.Create("camera");
  camera.Add<CameraView>();
  AudioSource& source = world.Create("sea").Add<AudioSource>();
  source.object->Add<WorldMapAudioSourceController>();
  // Each pair is the camera's height and the distance expected for it. The middle one, 62.3, lies
  // halfway between 48.6 and 76.
  for (vec2 expected : {vec2(0, 48.6f), vec2(30.325f, 62.3f), vec2(90, 76)}) {
    camera.SetPosition({0, expected.x, 0});
    world.Frame(1 / 60.0);
    EXPECT_NEAR(source.maxDistance, expected.y, 0.01f);
  }
}
}  // namespace
