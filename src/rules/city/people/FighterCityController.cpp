/*
 * Shows who trains at a building, either as a model that strikes now and then or as a portrait
 * once the limit of models is reached. Task events lead to Refresh, which compares the trainee
 * with the one shown and, on a change, takes down the old before it asks for the new. The model
 * arrives later through a callback that hooks up its hit event and starts the training routine.
 * The number of models is shared by all these controllers, so whoever raises it has to lower it
 * again.
 */
#include "rules/city/people/FighterCityController.h"

#include "core/effects/ParticleSystemManager.h"
#include "core/quality/QualitySettingsConfigurator.h"
#include "core/sound/SoundManager.h"
#include "core/tasks/TaskManager.h"
#include "engine/anim/animator.h"
#include "engine/base/random.h"
#include "engine/render/camera.h"
#include "rules/city/Building.h"
#include "rules/city/CityScreen.h"
#include "rules/city/gladiators/CityFighter.h"
#include "rules/fight/AnimationNotifier.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/models/FighterFigure.h"
#include "rules/gladiators/models/GladiatorGaze.h"
#include "rules/looks/FittingRoom.h"

DESCRIBE(FighterCityController) {
  type.Base<Component>();
  FIELDS(place, turn, size, hitAudioClip, cry, hitParticles);
}

using Veltrin::TaskManaging::Status;
using Veltrin::TaskManaging::TaskManager;

void FighterCityController::OnStart() {
  if (TaskManager* tasks = TaskManager::Instance)
    for (auto* event : {&tasks->OnTaskAdded, &tasks->OnTaskComplete, &tasks->OnTaskCancel})
      event->Add(this, &FighterCityController::HandleOnTask);
  FittingRoom::OnApplied.Add(this, &FighterCityController::HandleOnNewLooks);
  Get<Building>()->onSelectBuilding.Add(this, &FighterCityController::HandleOnSelect);
  // Catches a task that was already there before the listeners were added.
  Refresh();
}
void FighterCityController::HandleOnTask(Task& task) {
  if (task.source && task.source->object == object) Refresh();
}

void FighterCityController::HandleOnNewLooks(const FighterData& fighter) {
  // Fighters are told apart by address. While the model is still on its way there is no figure to
  // dress, and nothing happens.
  auto* figure = model_ && shown_.get() == &fighter ? model_->GetInChildren<FighterFigure>() : nullptr;
  if (figure) figure->InitializeFighter(shown_, true);
}

// If several tasks of this building have a fighter as target, the last one wins. The cast in
// Refresh relies on the check made here.
std::shared_ptr<FighterCityController::Task> FighterCityController::FindTask() const {
  std::shared_ptr<Task> found;
  if (TaskManager* tasks = TaskManager::Instance)
    for (auto& task : tasks->GetActiveTasksFromSource(Get<Building>()))
      if (dynamic_cast<CityFighter*>(task->target.Get())) found = task;
  return found;
}

void FighterCityController::Refresh() {
  auto task = FindTask();
  std::shared_ptr<FighterData> trainee = task ? static_cast<CityFighter*>(task->target.Get())->Data : nullptr;
  // Many task events change nothing about who trains; without this the model would be torn down
  // and loaded again each time.
  if (trainee == shown_) return;
  // Has to come before shown_ is set, as it clears that field. It also gives back this house's
  // place in the count before the limit is checked.
  DettachFighter();
  shown_ = trainee;
  if (!trainee) return;
  if (gladiatorsAlive >= QualitySettingsConfigurator::Instance().MaxNumberOfFightersInCity) {
    hasPortrait_ = CityScreen::current;
    if (hasPortrait_) CityScreen::current->ShowTrainee(*Get<Building>(), trainee);
    return;
  }
  // Counted when asked for and not on arrival, so that several houses loading at once can't go
  // over the limit together.
  ++gladiatorsAlive;
  isCounted_ = true;
  FighterModels::Kinds kinds{FIGHTER_PREFABS::VISUAL, FIGHTER_PREFABS::CITY};
  asyncId = "training " + FighterModels::GetAsyncId(trainee->id, kinds);
  auto ready = [this, self = Ref<Component>(this)](Object& model, const std::shared_ptr<FighterData>&) {
    // The controller may be gone by the time the model arrives. Then nobody would own the model,
    // so it is destroyed.
    self ? AttachFighter(model) : model.Destroy();
  };
  FighterManager::Instance().models.InstantiateAsyncFighter(asyncId, trainee, true, ready, {}, kinds);
}

void FighterCityController::AttachFighter(Object& model) {
  // The request is fulfilled; with the id left in place DettachFighter would try to withdraw it.
  asyncId.clear();
  model_ = model;
  model.SetParent(object, false);
  model.SetLocalPosition(place);
  model.SetLocalEuler({0, turn, 0});
  model.SetLocalScale(vec3(size));
  if (auto* animator = model.GetInChildren<Animator>()) {
    notifier_ = animator->object->GetOrAdd<AnimationNotifier>();
    notifier_->OnHit.Add(this, &FighterCityController::HandleOnHit);
    animator->Play("Idle");
  }
  training_ = StartTask(Train());
}

// Works from any state: request pending, model standing, portrait shown or nothing at all. The
// flags are reset as they are read, so a second call can't lower the count twice.
void FighterCityController::DettachFighter() {
  if (!asyncId.empty()) FighterManager::Instance().models.RemoveAsyncRequest(asyncId);
  asyncId.clear();
  training_.Stop();
  if (model_) model_->Destroy();
  model_ = nullptr;
  if (std::exchange(isCounted_, false)) --gladiatorsAlive;
  if (std::exchange(hasPortrait_, false) && CityScreen::current)
    CityScreen::current->ShowTrainee(*Get<Building>(), nullptr);
  shown_ = nullptr;
}

Routine FighterCityController::Train() {
  constexpr int KINDS = 3;  // of blows
  constexpr float LOUD = 0.3f;
  for (;;) {
    co_await Seconds(Random::Looks().Range(2.0f, 7.0f));
    // Looked up again after each wait, since the model can vanish meanwhile; the routine then
    // ends.
    Animator* animator = model_ ? model_->GetInChildren<Animator>() : nullptr;
    if (!animator) co_return;
    auto task = FindTask();
    if (!task || task->status != Status::PROGRESS) continue;  // waits to be fetched
    animator->SetInteger("randomAnimation", Random::Looks().Range(0, KINDS));
    animator->SetTrigger("attack");
    auto* figure = model_->GetInChildren<FighterFigure>(true);
    // About three blows in ten come with a cry. The figure's voice scales the random factor: a
    // voice of 1.2 makes 0.8 to 1.15 into 0.96 to 1.38.
    if (Random::Looks().Value() < LOUD)
      SoundManager::Instance()->Play3DSound(cry, model_->Position(), SoundMangerAudiomixers::NORMAL,
                                            Random::Looks().Range(0.8f, 1.15f) * (figure ? figure->voice : 1));
  }
}

void FighterCityController::HandleOnHit() {
  if (!model_) return;
  if (auto* building = Get<Building>()) building->DoAnimationAction();
  // Given in the model's own space, so the spot follows its turn and size.
  vec3 dummy = model_->PointToWorld({0, 2, 2});
  SoundManager::Instance()->Play3DSound(hitAudioClip, dummy, SoundMangerAudiomixers::NORMAL,
                                        Random::Looks().Range(0.9f, 1.1f));
  if (!hitParticles.empty()) ParticleSystemManager::Instance()->Emit(hitParticles, dummy);
}

void FighterCityController::HandleOnSelect(Building&, bool isSelected) {
  Animator* animator = model_ ? model_->GetInChildren<Animator>() : nullptr;
  CameraView* player = CameraView::Main();
  if (animator)
    animator->object->GetOrAdd<GladiatorGaze>().ToogleLookAt(isSelected && player ? player->object : nullptr);
}
