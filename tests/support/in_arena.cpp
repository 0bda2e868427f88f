/*
 * Plays the arena through lines of script: the helpers turn a name or a cell into a press, have
 * ScriptPlayer do it and expect an empty answer.
 */
#include "support/in_arena.h"

#include "app/ScriptPlayer.h"
#include "data/player/CurrentGame.h"
#include "engine/render/camera.h"
#include "rules/matches/CombatManager.h"

namespace {
Options BeforeTheFight() {
  Options options;
  options.headless = true;
  options.arena = "4";
  return options;
}
}  // namespace

InArena::InArena() : game(BeforeTheFight()) {
  CurrentGame::gameData = nullptr;
  game.Begin();
  Pass(3);
}
InArena::~InArena() { CurrentGame::gameData = nullptr; }

CombatManager& InArena::Combat() { return *CombatManager::Instance; }

void InArena::Pass(float seconds) {
  // The end is measured by the game's own age, so the last frame may run a little past it.
  for (double end = game.Age() + seconds; game.Age() < end;) game.Frame();
}

std::string InArena::Do(const std::string& line) {
  std::string fault;
  auto step = ScriptStep::Read(line, fault);
  return step ? ScriptPlayer(game).Do(*step) : fault;
}

std::string InArena::PlaceOf(HexCoord cell, float height) {
  vec3 pixel = CameraView::Main()->WorldToPixel(QevGrid::GetPosition(cell) + vec3(0, height, 0));
  // Goes from the world to pixels and on to the canvas; the text then reads like
  // "320.000000,180.500000".
  vec2 at = Ui::Get().ToCanvas(vec2(pixel));
  return std::to_string(at.x) + "," + std::to_string(at.y);
}

void InArena::GoToFight() { EXPECT_EQ(Do("press toCombatButton"), ""); }

void InArena::Place(const std::string& name, HexCoord cell) {
  EXPECT_EQ(Do("press \"" + name + "\""), "");
  EXPECT_EQ(Do("press " + PlaceOf(cell)), "");
  Pass(3);
}
