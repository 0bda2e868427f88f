/*
 * Checks pictures that are drawn from models, from the request of a slot to the texture it shows.
 * A slot hands over a key and a model, the picture comes some frames later, and slots with the
 * same key share it while one of them shows it. Fighters also have pictures in files, which are
 * read back while the looks and the game version stay the same. The stage and the turntable show a
 * live model instead. A hidden screen provides the graphics, and the tests look at textures, sizes
 * and pixels.
 */
#include "windows/common/thumbnails/Thumbnail.h"

#include <gtest/gtest.h>

#include "data/gladiators/FighterData.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "engine/files/files.h"
#include "engine/render/camera.h"
#include "engine/render/model_view.h"
#include "engine/render/renderer.h"
#include "engine/render/scenery_view.h"
#include "engine/render/screen.h"
#include "engine/ui/ui.h"
#include "engine/world/world.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/items/EquipableItemPrefab.h"
#include "windows/common/thumbnails/ObjectRenderer.h"
#include "windows/common/thumbnails/RotateFormBBCenter.h"
#include "windows/common/thumbnails/ThumbnailConfig.h"

namespace {
class ThumbnailTest : public testing::Test {
 protected:
  // Declared before world and renderer, so it is destroyed after them; graphics objects need their
  // context until the end.
  std::unique_ptr<Screen> screen = Screen::Open({.width = 640, .height = 360, .visible = false});
  World world;
  std::unique_ptr<Renderer> renderer;
  Canvas& canvas = Canvas::Make("hud");

  void SetUp() override {
    ASSERT_TRUE(screen);
    renderer = std::make_unique<Renderer>(world);
  }
  void TearDown() override { renderer.reset(); }
  Thumbnail& MakeSlot() {
    Thumbnail& slot = world.Create("slot", canvas.object).Add<Thumbnail>();
    slot.size = {96, 120};
    slot.LayOut();
    return slot;
  }
  Object& MakeModel() {
    Object& model = world.Create("model");
    model.Add<ModelView>().model = "items/sword";
    return model;
  }
  void Wait(int frames) {
    for (int i = 0; i < frames; ++i) world.Frame(1 / 60.0);
  }
};

TEST_F(ThumbnailTest, APictureIsTakenOnceAndLivesWhileItIsShown) {
  Thumbnail &a = MakeSlot(), &b = MakeSlot();
  // A Ref turns false when its object is destroyed, which shows that both models are gone, even
  // the second one, whose picture wasn't needed.
  Ref<Object> first = MakeModel(), second = MakeModel();
  a.TakeSnapshot("sword", *first, "DEFAULT");
  Wait(6);
  ASSERT_TRUE(a.IsSetted());
  EXPECT_NE(a.Image::Texture(), 0u);
  b.TakeSnapshot("sword", *second, "DEFAULT");
  Wait(6);
  EXPECT_FALSE(first || second) << "models are used up";
  EXPECT_EQ(a.Image::Texture(), b.Image::Texture());
  // After this b still keeps the picture; once b is switched off too, no slot shows it and Find
  // comes back empty.
  a.Hide();
  EXPECT_TRUE(ThumbnailManager::Instance().Find("sword"));
  b.object->SetActive(false);
  EXPECT_FALSE(ThumbnailManager::Instance().Find("sword"));
}

TEST_F(ThumbnailTest, NoPlaceGrowsWithAPictureThatWasTakenForALargerOne) {
  Thumbnail& large = MakeSlot();
  Rect& row = world.Create("row", canvas.object).Add<Rect>();
  row.arrange = Arrange::Row;
  Thumbnail& small = world.Create("small", row.object).Add<Thumbnail>();  // as large as it asks for
  Wait(1);
  vec2 before = small.Size();
  large.TakeSnapshot("sword", MakeModel(), "DEFAULT");
  Wait(6);
  small.SetTexture(ThumbnailManager::Instance().Find("sword"));
  Wait(2);
  EXPECT_EQ(small.Size(), before);
  Image& other = world.Create("other", row.object).Add<Image>();
  // A plain Image without a size of its own does take the size that comes with the texture; the
  // small slot above must not.
  other.SetTexture(small.Image::Texture(), {96, 120});
  Wait(2);
  EXPECT_EQ(other.Size().x, 96) << "as pictures without a place do";
}

TEST_F(ThumbnailTest, ASlotThatGoesTakesItsModelWithIt) {
  Thumbnail& slot = MakeSlot();
  Ref<Object> model = MakeModel();
  slot.TakeSnapshot("sword", *model, "DEFAULT");
  // Switched off before a frame has taken the picture: the model is destroyed all the same. The
  // later request to the hidden slot destroys its model at once, without a frame.
  slot.object->SetActive(false);
  Wait(6);
  EXPECT_FALSE(model);
  Ref<Object> late = MakeModel();
  slot.TakeSnapshot("sword", *late, "DEFAULT");
  EXPECT_FALSE(late);
  EXPECT_FALSE(ThumbnailManager::Instance().Find("sword"));
}

TEST_F(ThumbnailTest, AGladiatorIsDrawnAgainOnlyWhenItLooksDifferent) {
  CurrentGame::userSaveGame = std::make_shared<UserLocalData>();
  auto gladiator =
      FighterManager::Instance().bots.GenerateAIFighterData(FighterTypes::SPEAR, 0, {.value = 300}, nullptr, false);
  gladiator->id = "Livia";
  CurrentGame::gameData = std::make_shared<GameData>();
  CurrentGame::gameData->AddFighter(gladiator);
  auto show = [&] {
    Thumbnail& slot = MakeSlot();
    FighterThumbnailsDrawerHelper::DrawThumbnail(slot, gladiator, "card");
    // Being set before a frame has passed means that nothing had to be drawn.
    bool atOnce = slot.IsSetted();
    Wait(10);
    EXPECT_TRUE(slot.IsSetted());
    // Destroying the slot lets the shared picture go, or the next call could find it in memory and
    // would not test the file.
    slot.object->DestroyNow();
    return atOnce;
  };
  EXPECT_FALSE(show());
  EXPECT_TRUE(show()) << "read from its file";
  int slot = CurrentGame::userSaveGame->GetThumbnailCacheSlotIndex(*gladiator);
  EXPECT_EQ(slot, 0);
  Files::Delete(Files::DataFolder() + "/Thumbnails/FighterThumbnail_0.png");
  EXPECT_FALSE(show()) << "the file has gone";
  // Another level changes the looks, so the picture is drawn again, but into the cache slot the
  // fighter already has.
  ++gladiator->lvlData.metaLvl;
  EXPECT_FALSE(show());
  EXPECT_EQ(CurrentGame::userSaveGame->GetThumbnailCacheSlotIndex(*gladiator), slot);
  CurrentGame::gameVersion += " better";
  EXPECT_FALSE(show()) << "a new version draws better";
  // A fighter who isn't among the player's own is drawn without taking a place in the cache.
  CurrentGame::gameData->RemoveFighter(gladiator);
  CurrentGame::userSaveGame->fighterThumbnailsCache.clear();
  show();
  EXPECT_TRUE(CurrentGame::userSaveGame->fighterThumbnailsCache.empty()) << "there is no room for everybody";
  CurrentGame::gameData = nullptr;
  CurrentGame::userSaveGame = nullptr;
}

// The first model completes the gladiator's looks while the other slots wait for it.
TEST_F(ThumbnailTest, AGladiatorWhoIsShownSeveralTimesAtOnceHasAFaceEachTime) {
  auto gladiator =
      FighterManager::Instance().bots.GenerateAIFighterData(FighterTypes::SPEAR, 0, {.value = 300}, nullptr, false);
  gladiator->savableSkinConfig.reset();
  std::vector<Thumbnail*> slots;
  for (int i = 0; i < 3; ++i) {
    slots.push_back(&MakeSlot());
    FighterThumbnailsDrawerHelper::DrawThumbnail(*slots.back(), gladiator, "row");
  }
  Wait(60);
  for (Thumbnail* slot : slots) EXPECT_TRUE(slot->IsSetted());
}

TEST_F(ThumbnailTest, ASlotThatIsHiddenAndSeenAgainHasItsPictureAgain) {
  const std::string item = Assets::LoadAll<EquipableItemPrefab>("EquipableItems").front()->path;
  Thumbnail& slot = MakeSlot();
  // Asked for while the slot is hidden, so the drawing has to start when it is shown, and again
  // after it has been hidden.
  slot.object->SetActive(false);
  ItemThumbnailsDrawerHelper::DrawThumbnail(slot, item);
  for (int i = 0; i < 2; ++i) {
    slot.object->SetActive(true);
    EXPECT_TRUE(slot.IsBusy());
    Wait(10);
    EXPECT_TRUE(slot.IsSetted());
    EXPECT_FALSE(slot.IsBusy());
    slot.object->SetActive(false);
    EXPECT_FALSE(slot.IsSetted());
  }
}

// As large as the picture allows, and nothing of it cut off.
TEST_F(ThumbnailTest, EveryItemFillsItsPicture) {
  std::set<std::string> seen;
  for (auto* item : Assets::LoadAll<EquipableItemPrefab>("EquipableItems")) {
    if (!seen.insert(item->equipmentInfo.model).second) continue;
    Thumbnail& slot = MakeSlot();
    Picture picture;
    slot.TakeSnapshot(item->path, *ItemThumbnailsDrawerHelper::MakeModel(item->path), "DEFAULT", false, {96, 96},
                      [&](const Thumbnail::Texture&, const Picture& taken) { picture = taken; });
    Wait(1);
    ASSERT_EQ(picture.width, 96) << item->path;
    // The start values lie on the wrong sides, so the first opaque pixel sets both corners.
    // Columns 10 to 85 then give 85 - 10 + 1 = 76; with no opaque pixel the size is -96 and the
    // check below fails.
    glm::ivec2 from(96), to(-1);
    for (int y = 0; y < 96; ++y)
      for (int x = 0; x < 96; ++x)
        if (picture.At(x, y)[3] > 128) from = glm::min(from, {x, y}), to = glm::max(to, {x, y});
    glm::ivec2 size = to - from + 1;
    EXPECT_GE(std::max(size.x, size.y), 60) << item->path;
    EXPECT_GT(std::min(from.x, from.y), 0) << item->path;
    EXPECT_LT(std::max(to.x, to.y), 95) << item->path;
    slot.object->DestroyNow();
  }
}

TEST_F(ThumbnailTest, AModelOnTheStageTurnsUnderTheFingerAndCoasts) {
  Thumbnail& image = MakeSlot();
  Object& model =
      *ItemThumbnailsDrawerHelper::MakeModel(Assets::LoadAll<EquipableItemPrefab>("EquipableItems").front()->path);
  ObjectRenderer::Instance().OpenInstantiated(model, "DEFAULT_3D", image, {});
  EXPECT_NE(image.Image::Texture(), 0u) << "at once, without an empty picture before";

  image.touch = Touch::Solid;
  OrbitalObject& orbital = model.Add<OrbitalObject>();
  orbital.SetBtn(&image.object->Add<DragButton>());
  float before = model.Euler().y;
  vec2 finger = Ui::Get().ToPixel({10, 60});
  Input::Get().Press(finger);
  Wait(2);
  Input::Get().Release(finger);
  Wait(1);
  EXPECT_FALSE(orbital.CanRecord()) << "a tap";
  Input::Get().Press(finger);
  for (int i = 0; i < 10; ++i) {
    Wait(1);
    Input::Get().Move(finger += vec2(10, 0));
  }
  Wait(1);
  float dragged = model.Euler().y;
  EXPECT_GT(std::abs(dragged - before), 1);
  Input::Get().Release(finger);
  // No finger is down any more, so what turns the model now is the speed left from the drag.
  Wait(30);
  EXPECT_GT(std::abs(model.Euler().y - dragged), 1) << "it goes on by itself";

  ObjectRenderer::Instance().Close(true);
  Wait(1);
  EXPECT_EQ(image.Image::Texture(), 0u);
}

// A statue has burst, and whoever steps out of it is still being built.
TEST_F(ThumbnailTest, NothingOfTheSceneStandsOnAnEmptyStage) {
  world.Create("land").Add<SceneryView>().scenery = "city";
  Thumbnail& image = MakeSlot();
  Object& model = MakeModel();
  ObjectRenderer::Instance().OpenInstantiated(model, "DEFAULT_3D", image, {});
  Wait(1);
  renderer->Draw();
  // The slot keeps the stage's texture, so the next drawing has to leave it empty; neither the
  // lost model nor the city may remain.
  model.Destroy();
  Wait(1);
  renderer->Draw();
  EXPECT_EQ(image.Image::Texture(), ObjectRenderer::Instance().Cam().Texture()) << "it shows one that is gone";
  Picture seen = renderer->Read(ObjectRenderer::Instance().Cam());
  // An empty reading would let the loop below pass without looking at a single byte.
  ASSERT_FALSE(seen.rgba.empty());
  for (size_t i = 0; i < seen.rgba.size(); ++i) ASSERT_EQ(seen.rgba[i], 0);
}

TEST_F(ThumbnailTest, AModelOnATurntableIsAsLargeAsItShouldLook) {
  CameraView& eye = world.Create("eye").Add<CameraView>();
  Object& model = MakeModel();
  auto& table = world.Create("table").Add<RotateFormBBCenter>();
  table.object->SetPosition({0, 0, 40});
  table.target = model;
  Wait(2);
  Bounds seen = BoundsOf(model);
  vec3 middle = seen.Middle(), half(0, seen.Size().y / 2, 0);
  // Half the height is added above and below the middle, so the difference is the share of the
  // view that the model fills: 0.8.
  EXPECT_NEAR(eye.WorldToViewport(middle + half).y - eye.WorldToViewport(middle - half).y, 0.8f, 0.02f);
  float before = model.Euler().y;
  Wait(60);
  // Sixty frames are one second, so the table turns by 30 degrees a second.
  EXPECT_NEAR(std::abs(model.Euler().y - before), 30, 1);
  EXPECT_NEAR(eye.WorldToViewport(BoundsOf(model).Middle()).x, 0.5f, 0.05f);
}

TEST(ThumbnailSizeTest, LargePicturesKeepTheirShape) {
  // The longer side is brought to the limit and the other follows: 2000 to 1024 makes 1000 into
  // 512, and 2400 to 512 makes 600 into 128.
  EXPECT_EQ(ThumbnailManager::CapSize({2000, 1000}, 1024), vec2(1024, 512));
  EXPECT_EQ(ThumbnailManager::CapSize({600, 2400}, 512), vec2(128, 512));
}
}  // namespace
