/*
 * Paints each icon of a table once at its listed size, with a separate table for screens that draw
 * in software.
 */
#include "flow/AtlasLoader.h"

#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/paint/painter.h"
#include "engine/render/screen.h"

namespace {
struct AtlasIcon {
  std::string icon;
  float size = 0;  // on the canvas
  DESCRIBED(AtlasIcon)
};
}  // namespace
DESCRIBE(AtlasIcon) { FIELDS(icon, size); }
DESCRIBE(AtlasLoader) {
  type.Base<DrawnAhead>();
  type.MakesObject();
}

void AtlasLoader::Draw(DrawContext& on) {
  const Screen* screen = Screen::Get();
  // Without a screen there is nothing to choose the table by, so nothing is painted or logged.
  if (!screen) return;
  const char* path = screen->IsSoftware() ? MAIN_ATLAS_VARIANT_PATH : MAIN_ATLAS_PATH;
  for (const AtlasIcon& drawn : Assets::LoadTable<AtlasIcon>(path))
    on.painter.Icon(drawn.icon, {0, 0, drawn.size, drawn.size});
  Log::Info("ATLAS LOADED: {0}", path);
}
