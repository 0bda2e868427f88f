/*
 * Draws a single frame of the two splash objects that prepare letters and icons, on an invisible
 * screen. Their work is seen from outside: texts are counted as the painter receives them, and the
 * log must announce the atlas without a warning or an error.
 */
#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/paint/painter.h"
#include "engine/render/screen.h"
#include "engine/ui/ui.h"
#include "flow/AtlasLoader.h"
#include "windows/common/FontCache.h"

namespace {
TEST(DrawnAheadTest, LettersAndIconsAreDrawnOnceBehindTheSplash) {
  auto screen = Screen::Open({.visible = false});
  ASSERT_TRUE(screen);
  Scope scope;
  World world;
  Painter painter;
  // Opened before anything is made, so that loading is listened to as well.
  Log::Capture log;
  int texts = 0;
  painter.onText = [&](const TextLayout&, const Area&) { ++texts; };
  world.onDraw.Add(&scope, [&] {
    screen->Begin();
    painter.Begin(screen->Width(), screen->Height(), 1);
    Ui::Get().Draw(painter);
    painter.End();
  });
  Canvas& canvas = Canvas::Make("canvas");
  for (const Object* waits : Assets::Template("scenes/Splash")->Children())
    if (waits->Get<AtlasLoader>() || waits->Get<FontCache>()) world.Instantiate(*waits, canvas.object);
  ASSERT_EQ(canvas.object->Children().size(), 2u);
  world.Frame(1.0 / 60);
  EXPECT_GT(texts, 300);
  EXPECT_TRUE(log.Has("ATLAS LOADED"));
  EXPECT_EQ(log.Count(LogLevel::Error) + log.Count(LogLevel::Warning), 0);
  // Both have removed themselves after that one frame, so nothing is left to draw them again.
  EXPECT_TRUE(canvas.object->Children().empty());
}
}  // namespace
