/*
 * Makes a canvas with the game's name on it, anchored at the middle in the style of a banner.
 */
#include "app/FirstScene.h"

#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "engine/world/world.h"

void StartFirstScene(World& world) {
  Canvas& canvas = Canvas::Make("Splash");
  auto& title = world.Create("title", canvas.object).Add<Text>();
  title.text = "Carvalon";
  title.style = "banner";
  title.anchor = {{0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}};
}
