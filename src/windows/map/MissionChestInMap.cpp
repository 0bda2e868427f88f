/*
 * Stands a chest model on its place, with a sign in the HUD if it can be opened, and handles the
 * press on either. Show builds all this once for each chest; presses on model and sign meet in
 * HandleOnChestCkicled. Opening raises OnPlacesChanged so that signs and notifications are
 * rebuilt, and a mission chest with rewards then raises OnMissionChestOpened.
 */
#include "windows/map/MissionChestInMap.h"

#include "engine/render/model_view.h"
#include "engine/ui/follow.h"
#include "engine/world/world.h"
#include "rules/city/view/CameraBehaviour.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/map/MapManager.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/rewards/ChestController.h"

DESCRIBE(MissionChestInMap) { type.Base<Component>(); }

Event<MissionChestInMap&, MapChests::Bundle> MissionChestInMap::OnMissionChestOpened;

namespace {
constexpr const char* LOCKED = "wood:slate timber:slate gold:iron iron:slate+1";
constexpr float UNTIL_IT_STANDS_OPEN = 0.9f, UNTIL_IT_IS_SHOWN = 0.4f;
}  // namespace

void MissionChestInMap::Show(MapChest& place, Object& layer) {
  Object& model = World::Get().Instantiate(*Assets::Template("templates/map_chest"), place.object);
  auto& shown = place.object->Add<MissionChestInMap>();
  shown.place_ = place;
  shown.chest_ = model.GetInChildren<ChestController>(true);
  shown.chest_->OnChestCkicled.Add(&shown, [&shown](ChestController&) { shown.HandleOnChestCkicled(); });
  // A locked chest gets other colours, no animation and no sign, but its press is already
  // connected above and leads to the error message.
  if (!place.CanOpen()) {
    model.GetInChildren<ModelView>(true)->swaps = LOCKED;
    if (Animator* animator = shown.chest_->Animator()) animator->SetEnabled(false);
    return;
  }
  shown.sign_ = World::Get().Instantiate(*Assets::Template("layouts/ChestSign"), &layer);
  shown.sign_->name = place.object->name;
  shown.sign_->Get<Follow>()->target = place.object;
  shown.sign_->Get<VeltrinButton>()->OnClickEvent.Add(&shown, [&shown](Object&) { shown.HandleOnChestCkicled(); });
  MapManager& map = *MapManager::Instance;
  if (!map.IsOpening(place.path->Id())) return;
  shown.sign_->SetActive(false);  // it would tell what is under the clouds
  map.OnMapProgressChange.Add(&shown, [&shown](MapProgress progress) {
    // A free chest can be opened while the map is still busy, so the sign must not come back over
    // one that stands open.
    if (progress == MapProgress::BOSS_PRESENTATION) shown.sign_->SetActive(!shown.chest_->IsAlreadyOpen());
  });
}

void MissionChestInMap::OnDestroy() {
  // The sign hangs in the HUD layer and not under the place, so it would stay behind if it were
  // not destroyed here.
  if (sign_) sign_->Destroy();
}

// A free chest opens at any time, and stands open for the rest of the visit.
void MissionChestInMap::HandleOnChestCkicled() {
  CameraBehaviour* camera = CameraBehaviour::Instance;
  const bool isFree = !place_->missionChest;
  const bool isBusy = !MapManager::Instance->IsIdle() || !FighterSurroundings::ActiveTutorialStage().empty() ||
                      (camera && camera->RtsCamera && camera->RtsCamera->IsTransitionActive);
  // Presses on an open chest, or on a mission chest while the map is busy, are dropped without a
  // message.
  if (chest_->IsAlreadyOpen() || (isBusy && !isFree)) return;
  if (!place_->CanOpen()) return ErrorMessageManager::Tell({"OPEN_MISSION_CHEST_ERROR"});
  chest_->Open();
  if (sign_) sign_->SetActive(false);
  if (isFree) {
    After(UNTIL_IT_STANDS_OPEN, [this] {
      place_->Open();
      MapManager::Instance->OnPlacesChanged.Raise();
    });
    return;
  }
  // The capture calls place_->Open() at once, so the rewards are taken at the press and only their
  // showing waits 0.9 + 0.4 = 1.3 seconds. A free chest calls it after the wait.
  After(UNTIL_IT_STANDS_OPEN + UNTIL_IT_IS_SHOWN, [this, rewards = place_->Open()] {
    // Switched off before the event, because MapNotifications::Collect leaves out inactive chests.
    object->SetActive(false);
    MapManager::Instance->OnPlacesChanged.Raise();
    if (rewards) OnMissionChestOpened.Raise(*this, rewards);
  });
}
