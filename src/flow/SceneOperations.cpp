#include "flow/SceneOperations.h"

#include "core/scenes/QevSceneLoader.h"
#include "engine/base/log.h"
#include "engine/world/world.h"
#include "matches/CombatManager.h"

namespace {
std::unique_ptr<Scope> waiting;

// Once, when the scene is there.
void OnArrival(std::function<void()> act) {
  waiting = std::make_unique<Scope>();
  QevSceneLoader::OnSceneLoaded().Add(waiting.get(), [act = std::move(act)] {
    auto arrived = act;  // the handler goes with its scope
    waiting = nullptr;
    arrived();
    if (auto* cover = World::Get().Find<SceneTransition>()) cover->EndLoadingScreen();
  });
}

void GoToArena(const std::string& scene, std::function<void(CombatManager&)> begin) {
  CombatManager::Leave = [](EXIT_REASON, bool) { SceneOperations::GoToCityScene(); };
  if (!QevSceneLoader::LoadScene(scene)) return;
  OnArrival([scene, begin = std::move(begin)] {
    if (CombatManager::Instance) return begin(*CombatManager::Instance);
    Log::Error("[ERROR] Nobody directs fights in {0}", scene);
  });
}
}  // namespace

void SceneOperations::GoToCityScene() {
  if (!QevSceneLoader::CanLoad())
    return Log::Warning("[WARNING] Go to city cancelled because there is a loading active");
  if (QevSceneLoader::LoadScene("City")) OnArrival([] {});
}

void SceneOperations::GoToCombatScene(std::shared_ptr<MatchSnapshot> match) {
  std::string scene = match->scene;
  GoToArena(scene, [match = std::move(match)](CombatManager& combat) { combat.Initialize(match); });
}

void SceneOperations::GoToCombatReplay(std::shared_ptr<MatchResult> result) {
  std::string scene = result->matchSnapshot->scene;
  GoToArena(scene, [result = std::move(result)](CombatManager& combat) { combat.InitializeForReplay(result); });
}
