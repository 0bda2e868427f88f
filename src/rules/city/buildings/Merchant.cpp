/*
 * Keeps the stall boarded up until it is open to use and no keeper waits. The lock only ever goes
 * from shut to open: when the model is built, when a building levels up, or when the keeper is
 * removed. Opening swaps model parts and plays the keeper's exit.
 */
#include "rules/city/buildings/Merchant.h"

#include "core/effects/ParticleSystemManager.h"
#include "core/sound/SoundManager.h"
#include "engine/anim/animator.h"
#include "engine/render/model_view.h"
#include "rules/city/CityManager.h"

DESCRIBE(Merchant) {
  type.Base<Building>();
  FIELDS(objectsToEnableWhenLocked, objectsToDisableWhenLocked, keeperName, keeperAnimationName);
}

bool Merchant::IsKept() { return keeperWaits && keeperWaits(); }
bool Merchant::IsShut() const { return !IsOpenToUse() || IsKept(); }

void Merchant::InstantiateModel(int level) {
  // The model has to exist first, since the next steps show and hide its parts.
  Building::InstantiateModel(level);
  isLocked_ = isLocked_ && IsShut();
  ToggleObjectsToEnableWhenLocked(isLocked_);
  // A locked stall without a keeper can still be chosen.
  SetActiveTrigger(!isLocked_ || !IsKept());
}

void Merchant::OnStart() {
  Building::OnStart();
  if (CityManager* city = CityManager::Instance)
    city->OnBuildingLevelUp.Add(this, [this](Building&) {
      if (!IsShut()) Open();
    });
}

void Merchant::Open() {
  // A second call does nothing, so the effects run once.
  if (!std::exchange(isLocked_, false)) return;
  SetActiveTrigger(true);
  ToggleObjectsToEnableWhenLocked(false);
  KeeperAnimation();
  ParticleSystemManager::Instance()->Play(std::string("building-finish"), object->Position());
}

void Merchant::RemoveKeeper(float delay) {
  constexpr float TAKES_OFF = 0.15f;
  // Opens without asking IsShut again.
  After(delay + TAKES_OFF, [this] { Open(); });
}

void Merchant::ToggleObjectsToEnableWhenLocked(bool toggle) {
  auto* model = MeshTransform() ? MeshTransform()->Get<ModelView>() : nullptr;
  if (!model) return;
  for (const std::string& name : objectsToEnableWhenLocked) model->GetPart(name).visible = toggle;
  for (const std::string& name : objectsToDisableWhenLocked) model->GetPart(name).visible = !toggle;
}

void Merchant::KeeperAnimation() {
  auto* model = MeshTransform() ? MeshTransform()->Get<ModelView>() : nullptr;
  auto* animator = model ? model->Get<Animator>() : nullptr;
  if (!animator) return;
  // Toggling may just have hidden the keeper, so he is shown again for his exit.
  model->GetPart(keeperName).visible = true;
  animator->Play(keeperAnimationName);
  // The model may be replaced before the clip ends, hence the guarded reference.
  After(animator->GetClip(keeperAnimationName)->length, [this, shown = Ref(*model)] {
    if (shown) shown->GetPart(keeperName).visible = false;
  });
  SoundManager::PlayUI(unlockBuildingSound);
}
