/*
 * Measures how long pictures take in an invisible window: plain scenes, a fight, the HUD of a
 * fight and the map with its windows. Each benchmark opens the screen, builds a world, lets some
 * pictures go by untimed and then runs one world frame per iteration; where no screen opens, it
 * returns as skipped. The fight and the map are reached through statics such as
 * CombatManager::Instance and CurrentGame, so scenes have to be instantiated and game data set
 * before these are used. World time moves in fixed steps of 1/30 second, however fast the machine
 * draws.
 */
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include <chrono>
#include <ctime>

#include "data/city/BuildingData.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/anim/clip_pose.h"
#include "engine/files/assets.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "engine/ui/ui.h"
#include "engine/world/world.h"
#include "rules/city/view/CameraBehaviour.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/map/MapManager.h"
#include "rules/matches/ArenaFight.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "windows/map/MapHud.h"

namespace {
constexpr int WIDTH = 1280, HEIGHT = 720;
// An index into CampaignMatch::All(), from 0: another order of the missions there changes what the
// fights measure.
constexpr size_t FULL_MISSION = 10;  // five enemies

// Where nobody looks on. None without OpenGL, which the measurement then tells.
std::unique_ptr<Screen> OpenScreen(benchmark::State& state) {
  std::string error;
  auto screen = Screen::Open({.width = WIDTH, .height = HEIGHT, .visible = false}, &error);
  // The callers get null after this and have to return before they build anything that draws.
  if (!screen) state.SkipWithError(error.c_str());
  return screen;
}

// A whole picture without multisampling, finished before the next begins.
void Draw(Renderer& renderer, Painter* windows = nullptr) {
  // The screen that the benchmark has opened and still owns.
  Screen& screen = *Screen::Get();
  renderer.quality.samples = 0;
  screen.Begin();
  renderer.Draw();
  if (windows) {
    windows->Begin(WIDTH, HEIGHT, 1);
    Ui::Get().Draw(*windows);
    windows->End();
  }
  screen.End();
  // OpenGL only queues its work; without this wait the cost of one picture would fall into a later
  // one.
  glFinish();
}

void CountPictures(benchmark::State& state) {
  // The count is divided by the measured time: 400 iterations in 4 seconds show as 100.
  state.counters["pictures"] = benchmark::Counter(double(state.iterations()), benchmark::Counter::kIsRate);
}

// Everybody is in his place; the computer leads both sides.
CombatManager& PrepareFight(World& world) {
  FighterManager::Instance();
  // The fixed seed 1 gives each run the same fight to measure.
  auto match = ArenaFight::Prepare(*CampaignMatch::All()[FULL_MISSION], MatchDifficulties::NORMAL, 1);
  // Comes before the next line, which takes the manager that belongs to this scene.
  world.Instantiate(*Assets::Template("scenes/" + match->scene));
  CombatManager& combat = *CombatManager::Instance;
  // The fight is not under way after this: the frames below lead up to idleState, and the callers
  // start the combat from there.
  combat.Initialize(match);
  while (!combat.IsIn(combat.idleState)) world.Frame(1.0 / 30);
  return combat;
}

// A scene while the camera wanders and everybody moves.
void DrawScene(benchmark::State& state, const char* scene, float wander) {
  auto screen = OpenScreen(state);
  if (!screen) return;
  World world;
  Renderer renderer(world);
  world.Instantiate(*Assets::Template(scene));
  for (ClipPose* pose : world.FindAll<ClipPose>()) pose->speed = 1;
  CameraView& camera = *CameraView::Main();
  // The camera's path is laid around the place that the template gives it.
  vec3 home = camera.object->Position();
  auto draw = [&](float time) {
    // At time 0 both offsets are 0. Later x stays within wander on either side and z between 0 and
    // twice wander: for 10, from -10 to 10 and from 0 to 20. A wander of 0 keeps the camera at
    // home.
    camera.object->SetPosition(home + vec3(std::sin(time), 0, 1 - std::cos(time * 0.7f)) * wander);
    world.Frame(1.0 / 30);
    Draw(renderer);
  };
  for (int i = 0; i < 40; ++i) draw(0);  // programs are compiled, and what stands has settled
  float time = 0;
  // Time grows with the iterations and not with the clock, so a slow machine draws the same
  // pictures in the same order as a fast one.
  for (auto _ : state) draw(time += 1.0f / 30);
  CountPictures(state);
}
void Measured(benchmark::internal::Benchmark* scene) {
  // Real time counts, because waiting for the graphics card is no work of the processor; the
  // processor time shown beside it is that of all threads.
  scene->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime()->MinTime(4);
}
// Each scene is measured twice, and only the wander differs: a pair shows what a moving camera
// costs.
BENCHMARK_CAPTURE(DrawScene, Arena, "templates/arena", 6.0f)->Apply(Measured);
BENCHMARK_CAPTURE(DrawScene, ArenaAtRest, "templates/arena", 0.0f)->Apply(Measured);
BENCHMARK_CAPTURE(DrawScene, City, "templates/city", 10.0f)->Apply(Measured);
BENCHMARK_CAPTURE(DrawScene, CityAtRest, "templates/city", 0.0f)->Apply(Measured);
BENCHMARK_CAPTURE(DrawScene, Map, "templates/map", 6.0f)->Apply(Measured);
BENCHMARK_CAPTURE(DrawScene, MapAtRest, "templates/map", 0.0f)->Apply(Measured);

// A real fight of three against five, with everything that it throws up.
void DrawFight(benchmark::State& state) {
  auto screen = OpenScreen(state);
  if (!screen) return;
  World world;
  Renderer renderer(world);
  CombatManager& combat = PrepareFight(world);
  combat.StartCombat();
  auto draw = [&] {
    world.Frame(1.0 / 30);
    Draw(renderer);
  };
  // These pictures belong to the fight already, which goes on through the measurement: more
  // iterations also see later moments of it.
  for (int i = 0; i < 40; ++i) draw();
  for (auto _ : state) draw();
  CountPictures(state);
  state.counters["fighters"] = double(combat.GetFighters().size());
}
BENCHMARK(DrawFight)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime()->MinTime(6);

// What the HUD adds to each picture of such a fight. The counters: milliseconds of its layout and of its drawing, those
// of all processor cores together, which other programs disturb less, and the calls that it takes.
void HudOfAFight(benchmark::State& state) {
  auto screen = OpenScreen(state);
  if (!screen) return;
  World world;
  // There is no Renderer here: the world moves on, but only its HUD is drawn.
  PrepareFight(world).StartCombat();
  Painter painter;
  Ui& ui = Ui::Get();
  double layout = 0, drawing = 0, cores = 0, calls = 0;
  auto now = [] { return std::chrono::steady_clock::now(); };
  auto since = [&](auto before) { return std::chrono::duration<double>(now() - before).count(); };
  auto draw = [&] {
    world.Frame(1.0 / 30);
    screen->Begin();
    // What was queued before must not be charged to the HUD.
    glFinish();
    // Processor time of the whole process, all threads added up, so it can exceed the time that
    // passes on the wall clock.
    std::clock_t busy = std::clock();
    auto start = now();
    ui.LayOut();
    double laidOut = since(start);
    painter.Begin(WIDTH, HEIGHT, 1);
    ui.Draw(painter);
    painter.End();
    glFinish();
    // Contains the layout too, which is taken off again below: 3 ms in all with 1 ms of layout
    // leave 2 ms of drawing.
    double all = since(start);
    cores += double(std::clock() - busy) / CLOCKS_PER_SEC;
    layout += laidOut, drawing += all - laidOut, calls += painter.DrawCalls();
    screen->End();
    return all;
  };
  for (int i = 0; i < 60; ++i) draw();
  // The 60 pictures before have added to the sums as well; without this they would spoil the
  // averages.
  layout = drawing = cores = calls = 0;
  // The measured time is only what draw returns, in seconds: the frame of the world inside it
  // stays out.
  for (auto _ : state) state.SetIterationTime(draw());
  using benchmark::Counter;
  // Sums of seconds become milliseconds here and are then divided by the number of iterations.
  state.counters["layout"] = Counter(layout * 1000, Counter::kAvgIterations);
  state.counters["drawing"] = Counter(drawing * 1000, Counter::kAvgIterations);
  state.counters["cores"] = Counter(cores * 1000, Counter::kAvgIterations);
  state.counters["calls"] = Counter(calls, Counter::kAvgIterations);
}
BENCHMARK(HudOfAFight)->Unit(benchmark::kMillisecond)->UseManualTime()->MinTime(4);

// The map as the player sees it when every mission is won: with its signs, chests and challenges, while the camera goes
// over all roads.
void MapWithAllPathsOpen(benchmark::State& state) {
  auto screen = OpenScreen(state);
  if (!screen) return;
  World world;
  Renderer renderer(world);
  // The game data has to stand before the resources, the map and its HUD are initialized from it
  // further down.
  CurrentGame::gameData = std::make_shared<GameData>();
  CurrentGame::userSaveGame = std::make_shared<UserLocalData>();
  CurrentGame::userSaveGame->user = std::make_shared<UserInfo>();
  GameData& game = *CurrentGame::gameData;
  game.AddBuilding("caravan", std::make_shared<BuildingData>(0, 0, 0, 99, "Caravan"));
  game.AddFighter(FighterManager::Instance().bots.GenerateAIFighterData(FighterTypes::SPEAR, 0, {.value = 900}));
  for (const CampaignMatch* mission : CampaignMatch::All())
    game.progress.campaignProgress[mission->campaignId]
        .pathProgress[mission->pathId]
        .missionsData[mission->name]
        .stars = 2;
  world.Create("Resources").Add<QevResourcesManager>().Initialize(CurrentGame::gameData);
  world.Instantiate(*Assets::Template("scenes/WorldMap"));
  MapManager::Instance->Initialize();
  MapHud::Instance->Init(*CurrentGame::User());
  Painter painter;
  float seconds = 0;
  auto draw = [&] {
    world.Frame(1.0 / 30);
    // Goes on from the pictures drawn while the map was getting ready, so the camera's path begins
    // wherever that ended.
    seconds += 1.0f / 30;
    Draw(renderer, &painter);
  };
  while (!MapManager::Instance->IsIdle()) draw();
  for (auto _ : state) {
    // The goal stays within 22 to each side and 50 along the map. The two rhythms, 0.7 and 0.3,
    // meet again only after 20 pi, about 63 seconds or 1885 pictures, so the camera sees many
    // different places before it repeats itself.
    CameraBehaviour::Instance->GoTo({std::sin(seconds * 0.7f) * 22, 0, std::sin(seconds * 0.3f) * 50}, 0.6f, false, 0);
    draw();
  }
  CountPictures(state);
}
BENCHMARK(MapWithAllPathsOpen)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime()->MinTime(6);
}  // namespace
