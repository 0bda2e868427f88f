/*
 * Drives the gallery layout as a player would, by tapping, and checks both that a button's signal
 * reaches its target and that nothing overflows. The fixture takes its texts from the real
 * language tables, so translated lengths count in the layout. The second test goes through
 * languages, screen shapes and tabs.
 */
#include "core/texts/LocalizationManager.h"
#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/ui/check.h"
#include "engine/ui/tab.h"
#include "engine/ui/ui.h"

namespace {
class GalleryTest : public testing::Test {
 protected:
  GalleryTest() {
    Language::SetSource([this](std::string_view key) -> std::optional<std::string> {
      // A missing key gives a null pointer, which is passed on as no text.
      const std::string* text = texts.Find(std::string(key));
      return text ? std::optional(*text) : std::nullopt;
    });
  }
  ~GalleryTest() override {
    LocalizationManager::getInstance().Reload();
    texts.LoadLanguageV2("EN");
  }
  void Tap(const Rect& rect) {
    vec2 at = Ui::Get().ToPixel(rect.OnCanvas().Middle());
    Input::Get().Press(at);
    // Press and release each get a frame of their own, so the interface sees one after the other.
    world.Frame(1.0 / 60);
    Input::Get().Release(at);
    world.Frame(1.0 / 60);
  }
  LocalizationManager& texts = LocalizationManager::getInstance();
  World world;
  Canvas& canvas = Canvas::Make("canvas");
};

TEST_F(GalleryTest, AButtonsSignalShowsWhatWaitsForIt) {
  world.Instantiate(*Assets::Template("layouts/gallery"), canvas.object);
  world.Frame(1.0 / 60);
  // The button stands on the second tab, which has to be opened before it can be found by name.
  Tap(*canvas.object->GetAllInChildren<Tab>()[1]);
  Object* sign = world.FindByName("built");
  Object* build = world.FindByName("build");
  ASSERT_TRUE(build);
  EXPECT_FALSE(sign);  // nothing that is hidden is found
  Tap(*build->Get<Rect>());
  EXPECT_TRUE(world.FindByName("built"));
}

TEST_F(GalleryTest, EveryControlFitsInEveryShapeAndLanguage) {
  Log::Capture log;
  world.Instantiate(*Assets::Template("layouts/gallery"), canvas.object);
  auto tabs = canvas.object->GetAllInChildren<Tab>();
  // Without tabs the loops below would check nothing and still pass.
  ASSERT_GT(tabs.size(), 2u);
  for (const char* language : {"EN", "DE", "AR"}) {
    texts.LoadLanguageV2(language);
    Language::Set(language, texts.ItsArabic());
    // The shapes are 16:9, 4:3 and a wide 21:9.
    for (glm::ivec2 size : {glm::ivec2(1280, 720), glm::ivec2(1024, 768), glm::ivec2(2520, 1080)}) {
      Ui::Get().SetScreen(size.x, size.y);
      world.Frame(1.0 / 60);
      for (Tab* tab : tabs) {
        Tap(*tab);
        EXPECT_TRUE(tab->chosen);
        for (const std::string& fault : CheckLayout(canvas))
          ADD_FAILURE() << language << " " << size.x << " x " << size.y << ", " << tab->Says() << ": " << fault;
      }
    }
  }
  // Anything logged along the way counts as a failure too.
  for (auto& line : log.Lines()) ADD_FAILURE() << line.text;
}
}  // namespace
