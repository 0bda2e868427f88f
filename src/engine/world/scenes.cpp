/*
 * Changes scenes by instantiating their templates. Load only queues the request and returns a
 * record, which Change fills in later on the main thread.
 */
#include "engine/world/scenes.h"

#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/files/background.h"
#include "engine/world/world.h"

namespace {
Ref<Object> active;
std::string arriving;  // its objects' first hooks run already

void Change(SceneLoad& load, bool additive) {
  load.isDone = true;
  // Looked up before the world is cleared, so a missing scene leaves the old one standing.
  const Object* scene = World::Exists() ? Assets::Template("scenes/" + load.name) : nullptr;
  load.hasFailed = !scene;
  if (!scene) return Log::Error("[ERROR] The scene {0} cannot be loaded", load.name);
  World& world = World::Get();
  if (!additive) {
    world.Clear();
    arriving = load.name;
  }
  Object& made = world.Instantiate(*scene);
  arriving.clear();
  made.name = load.name;
  load.scene = made;
  if (!additive) active = made;
}
}  // namespace

std::shared_ptr<const SceneLoad> Scenes::Load(std::string name, bool additive) {
  auto load = std::make_shared<SceneLoad>();
  load->name = std::move(name);
  Background::OnMainThread([load, additive] { Change(*load, additive); });
  return load;
}

// While the first hooks run, active is not set yet, so the arriving name goes first.
std::string Scenes::Active() { return !arriving.empty() ? arriving : active ? active->name : ""; }

void Scenes::Keep(Object& object) {
  // The mark counts on roots, hence the detaching; below a kept root nothing needs doing.
  if (object.Root().staysAcrossScenes) return;
  object.SetParent(nullptr);
  object.staysAcrossScenes = true;
}
