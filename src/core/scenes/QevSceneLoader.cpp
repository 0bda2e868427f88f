/*
 * Runs a scene change as a chain of callbacks and routines on one host object. LoadScene makes the
 * host and the transition; when the screen is covered, StartLoading starts the routine that loads
 * the empty scene, unless the change is additive, and then the wanted ones, and Finish tells the
 * transition to leave. Its callback reaches EndLoading, which destroys both. The change number
 * ties each callback to its change, and isRunning_ keeps a second change out until the end or
 * ForceCanLoad.
 */
#include "core/scenes/QevSceneLoader.h"

#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/sound/source.h"
#include "engine/world/tween.h"
#include "engine/world/world.h"

DESCRIBE(QevSceneLoader) { type.Base<Component>(); }

namespace {
constexpr const char* EMPTY_SCENE = "Empty";
constexpr double LONGEST_LOAD = 60;

Ref<QevSceneLoader> host;  // one for each change
std::string nextScene;
double lastSceneLoad = 0;  // on the screen's clock

double Now() { return World::Get().screen.time; }
}  // namespace

Event<>& QevSceneLoader::OnPreSceneLoaded() {
  static Event<> event;
  return event;
}
Event<>& QevSceneLoader::OnSceneLoaded() {
  static Event<> event;
  return event;
}
Event<const std::string&>& QevSceneLoader::OnSceneFailed() {
  static Event<const std::string&> event;
  return event;
}

bool QevSceneLoader::ScemeTransitionRunning() { return host && host->isRunning_; }
bool QevSceneLoader::LoadingScene() { return host && host->isLoading_; }
const std::string& QevSceneLoader::NextScene() { return nextScene; }

void QevSceneLoader::ForceCanLoad() {
  // Only the flag falls: the host, its routine and its transition stay as they are, and the next
  // LoadScene resets the host.
  if (host) host->isRunning_ = false;
}

float QevSceneLoader::TimeSinceLastSceneLoad() {
  // With 500 stored and a clock at 3 it becomes 0, so the answer is 3 and not -497.
  if (lastSceneLoad > Now()) lastSceneLoad = 0;  // of a run before this one
  return float(Now() - lastSceneLoad);
}

QevSceneLoader& QevSceneLoader::Host() {
  if (!host) {
    Object& object = World::Get().Create("LoadingScene");
    // The routine lives on this object and has to outlast the scenes it replaces.
    object.staysAcrossScenes = true;
    World::Get().PutOnScreenClock(object);
    host = object.Add<QevSceneLoader>();
  }
  return *host;
}

bool QevSceneLoader::LoadScene(const std::string& nextLevel, bool additive, const std::string& transitionName) {
  nextScene = nextLevel;
  return LoadScene(std::vector<std::string>{nextLevel}, additive, transitionName);
}

bool QevSceneLoader::LoadScene(std::vector<std::string> nextLevels, bool additive, const std::string& transitionName) {
  lastSceneLoad = Now();
  Tweens::KillAll();
  if (ScemeTransitionRunning()) {
    if (additive)
      host->nextScenes_.insert(host->nextScenes_.end(), nextLevels.begin(), nextLevels.end());
    else
      Log::Warning("Trying to load scene non additively while a current loading is still in progress");
    return additive;
  }
  QevSceneLoader& loader = Host();
  loader.StopRoutines();
  loader.nextScenes_ = std::move(nextLevels);
  loader.additiveLoad_ = additive;
  loader.isRunning_ = true;
  loader.isLoading_ = false;
  loader.startedAt_ = Now();
  // Callbacks of a change that was forced aside still carry the old number, and StartLoading and
  // EndLoading drop them.
  ++loader.change_;
  if (loader.PrepareTransition(transitionName)) return true;
  // Nothing would call StartLoading now; with the host goes isRunning_, so the next change is not
  // refused.
  loader.object->Destroy();
  return false;
}

// One that covers the screen already serves as it is.
bool QevSceneLoader::PrepareTransition(const std::string& name) {
  sceneTransition_ = World::Get().Find<SceneTransition>();
  if (sceneTransition_ && !sceneTransition_->IsLeaving()) {
    Scenes::Keep(*sceneTransition_->object);
    StartLoading(change_);
    return true;
  }
  if (sceneTransition_) sceneTransition_->object->Destroy();
  const Object* original = Assets::Template("transitions/" + name);
  if (!original) {
    Log::Error("Transitions/{0} prefab must exist in a resources directory in order this class works", name);
    return false;
  }
  Object& made = World::Get().Instantiate(*original);
  made.staysAcrossScenes = true;
  sceneTransition_ = made.GetInChildren<SceneTransition>(true);
  if (!sceneTransition_) {
    Log::Error("{0} prefab must have a SceneTransition script attached", name);
    made.Destroy();
    return false;
  }
  Ref<QevSceneLoader> self = this;
  sceneTransition_->Enter(
      [self, change = change_] {
        if (self) self->StartLoading(change);
      },
      nextScenes_);
  return true;
}

void QevSceneLoader::StartLoading(int change) {
  if (change != change_ || isLoading_) return;
  isLoading_ = true;
  StartRoutine(LoadingProcess());
}

Routine QevSceneLoader::LoadingProcess() {
  if (!additiveLoad_) {
    Tweens::KillAll();
    if (Scenes::Active() != EMPTY_SCENE) {
      auto empty = Scenes::Load(EMPTY_SCENE);
      Wait loaded = Until([empty] { return empty->isDone; }, LONGEST_LOAD);
      co_await loaded;
      if (sceneTransition_) sceneTransition_->SetProgress(0.5f);
    }
  }
  co_await Load();
}

Routine QevSceneLoader::Load() {
  OnPreSceneLoaded().Raise();
  std::vector<std::shared_ptr<const SceneLoad>> loads;
  // Unless the change is additive, the first name replaces the scene and other names are added to
  // it: of {A, B}, B is added.
  for (const std::string& name : nextScenes_)
    loads.push_back(Scenes::Load(name, additiveLoad_ || name != nextScenes_.front()));
  auto areDone = [loads] {
    lastSceneLoad = Now();
    return std::all_of(loads.begin(), loads.end(), [](auto& load) { return load->isDone; });
  };
  Wait loaded = Until(areDone, LONGEST_LOAD);
  co_await loaded;
  // The wait also ends at LONGEST_LOAD, so a load that is still not done counts as failed.
  auto failed = std::find_if(loads.begin(), loads.end(), [](auto& load) { return load->hasFailed || !load->isDone; });
  Finish(failed == loads.end() ? nullptr : failed->get());
}

void QevSceneLoader::Finish(const SceneLoad* failed) {
  isLoading_ = false;
  lastSceneLoad = Now();
  if (sceneTransition_) {
    sceneTransition_->SetProgress(1);
    if (auto* ear = sceneTransition_->Get<AudioListener>()) ear->SetEnabled(false);
    Ref<QevSceneLoader> self = this;
    // When the transition has no length for leaving, this may call back at once, and EndLoading
    // has then run before the events below are raised.
    sceneTransition_->Exit([self, change = change_] {
      if (self) self->EndLoading(change);
    });
  } else {
    EndLoading(change_);
  }
  if (!failed) return OnSceneLoaded().Raise();
  Log::Error("Error loading scene {0}", failed->name);
  // Exit has set isLoaded_, so this lets the cover leave without waiting for longestWait.
  if (sceneTransition_) sceneTransition_->EndLoadingScreen();  // nobody else will say so
  OnSceneFailed().Raise(failed->name);
}

void QevSceneLoader::EndLoading(int change) {
  if (change != change_) return;
  isRunning_ = false;
  // The transition may sit on a child of its prefab; the root takes the whole of it.
  if (sceneTransition_) sceneTransition_->object->Root().Destroy();
  Log::Info("Loaded Scene: {0} ms", std::lround((Now() - startedAt_) * 1000));
  object->Destroy();
}
