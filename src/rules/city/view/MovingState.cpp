/*
 * Carries a building from being picked up until it is put down. OnFrame follows the finger,
 * Release decides what letting go means, and leaving the state by any way goes through Exit, which
 * gives back what Enter changed and puts the building down. A building already placed returns to
 * its saved position if it does not fit, while a new one waits for its buttons. SelectedBuilding
 * is emptied before the building is put down or after it is removed, so that no building is
 * handled twice.
 */
#include "core/effects/ParticleSystemManager.h"
#include "core/sound/SoundManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/input/input.h"
#include "engine/render/collider.h"
#include "engine/world/world.h"
#include "rules/city/CityManager.h"
#include "rules/city/CityScreen.h"
#include "rules/city/view/CameraBehaviour.h"

namespace CityStates {
namespace {
void TellInvalidPlace() {
  if (CityScreen::current) CityScreen::current->ShowError(VeltrinLocalization::Get("INVALID_BUILDING_POSITION"));
}
vec2 SizeOf(const Building& building) { return vec2(building.Cells()); }
}  // namespace

void MovingState::Enter(const FSMParameters& given) {
  // The same state object serves each move, so what the last one left has to be cleared.
  buttonTouched = wasHeld_ = isCarried_ = false;
  finger_ = 0;
  SelectedBuilding = given.Get<Entry>().building;
  if (!SelectedBuilding) return Log::Error("[ERROR] You must assign a parameter 'building' when chaning to this state");
  // Follow compares with this, so no sound comes until the building reaches another square.
  oldPosition = SelectedBuilding->object->Position();
  myOwner->selection.AttachBuildingArrows(SelectedBuilding);
  myOwner->selection.AttachBuildingGrid(SelectedBuilding);
  myOwner->selection.ShowGridProjector(true);
  // Obstacles would otherwise catch the ray or the finger meant for the building.
  myOwner->selection.ToggleObstaclesColliders(false);
  if (!SelectedBuilding->IsPlaced()) LetOthersRest();
  // A building that does not fit where it appears is moved to free squares. The camera goes there,
  // and the test is repeated to colour the outline for the new place.
  if (!CanBePlacedTest()) {
    // The next tap finds that it fits nowhere, and offers the way back.
    if (!myOwner->selection.GridManager->SearchAndPlaceFreeSpace(*SelectedBuilding->object, SizeOf(*SelectedBuilding),
                                                                 false))
      return Log::Error("[ERROR] NO FREE SPACE FOUND FOR PLACING A BUILDING");
    MoveCameraIfPlacedOutisde(false);
    CanBePlacedTest();
  }
  if (!SelectedBuilding->IsPlaced()) ShowPlaceButtons(true);
}

// A new building is taken up again wherever it was let go, also inside another one or the carnival.
void MovingState::LetOthersRest() {
  for (Collider* shape : World::Get().FindAll<Collider>()) {
    const bool isOther =
        1 << shape->object->layer & CitySelection::BUILDINGS && shape->object != SelectedBuilding->object;
    // Only shapes that were enabled are noted, so Exit does not switch on one that something else
    // had switched off.
    if (isOther && shape->IsEnabled()) resting_.emplace_back(*shape), shape->SetEnabled(false);
  }
}

// Also colours the outlines, so it has to be called after each change of position.
bool MovingState::CanBePlacedTest() {
  if (!SelectedBuilding) return false;
  bool isFree =
      !myOwner->selection.GridManager->CheckIntersection(*SelectedBuilding->object, SizeOf(*SelectedBuilding));
  myOwner->selection.SetAvailablePlace(isFree);
  return isFree;
}

void MovingState::MoveCameraIfPlacedOutisde(bool immediate) {
  if (cityCameraBehaviour)
    cityCameraBehaviour->GoTo(SelectedBuilding->object->Position(), 0.5f, !immediate, immediate ? 1 : 0.5f);
}

void MovingState::ShowPlaceButtons(bool fits) {
  CityScreen* screen = CityScreen::current;
  if (!screen) return;
  // Closed and opened anew, since the answer to whether it fits may have changed. Where it does
  // not fit, ok stays empty and OkButtonClicked cannot be reached from here.
  screen->ClosePlaceButtons();
  std::function<void()> ok;
  if (fits) ok = [this] { OkButtonClicked(); };
  screen->ShowPlaceButtons(*SelectedBuilding, ok, [this] { NoButtonClicked(); });
}

void MovingState::OnFrame() {
  if (!SelectedBuilding) return myOwner->selection.GoIdle();
  Input& input = Input::Get();
  const Clock& clock = myOwner->GetClock();
  // The finger that presses the building becomes the one followed, so a second finger elsewhere
  // does not pull it away.
  if (SelectedBuilding->IsPressed()) finger_ = SelectedBuilding->PressedBy();
  bool isHeld = input.IsHeld(clock, finger_);
  // True in the one frame in which held turns into not held. It is worked out before any return
  // below that depends on it, so wasHeld_ keeps up even in frames given to the interface.
  bool hasEnded = std::exchange(wasHeld_, isHeld) && !isHeld;  // also when another window has interrupted it
  bool wasReleased = input.WasReleased(clock, finger_) || hasEnded;
  // What one finger carries is let go though another lies on a button.
  bool isForBuilding = wasReleased && isCarried_;
  if ((isHeld || wasReleased) && !isForBuilding && CityScreen::current && CityScreen::current->IsInterfacePressed())
    return;
  if (isHeld) {
    // A moving building takes the whole frame. One that is only pressed holds the camera's drag
    // back, as the finger may yet start to move it.
    if (SelectedBuilding->IsMoving()) return Follow();
    if (SelectedBuilding->IsPressed()) return cityCameraBehaviour->ToggleDrag(false);
  }
  // finger_ is set back only afterwards, because Release still asks for the release of that
  // finger.
  if (wasReleased) Release(), finger_ = 0;
  if ((isHeld || wasReleased) && cityCameraBehaviour) {
    cityCameraBehaviour->ToggleCamera(true);
    cityCameraBehaviour->SetFollowOnBorders(false);
  }
}

void MovingState::Follow() {
  if (cityCameraBehaviour) {
    cityCameraBehaviour->ToggleCamera(false);
    cityCameraBehaviour->SetFollowOnBorders(true);
  }
  if (CityScreen::current) CityScreen::current->ClosePlaceButtons();
  // Set even if the ray misses the ground, so that letting go still counts for the building and
  // not for a button.
  isCarried_ = true;
  Object& object = *SelectedBuilding->object;
  auto ground = myOwner->selection.CastGround(Input::Get().Position(finger_));
  if (!ground) return;
  object.SetPosition(*ground);
  // Snapped before comparing: while the finger stays within one square the position is the same,
  // and neither sound nor test follows.
  myOwner->selection.GridManager->SnapToGrid(object, SizeOf(*SelectedBuilding), 0);
  if (object.Position() != oldPosition) {
    SoundManager::PlayUI(myOwner->selection.movedSound, Random::Looks().Range(0.9f, 1.1f));
    CanBePlacedTest();
  }
  oldPosition = object.Position();
}

void MovingState::Release() {
  isCarried_ = false;
  bool fits = CanBePlacedTest();
  // A new building never leaves the state by being let go; only its buttons come back.
  if (!SelectedBuilding->IsPlaced()) return ShowPlaceButtons(fits);
  // The finger has moved the view and not the building, so it stays in the hand.
  if (cityCameraBehaviour && cityCameraBehaviour->ThereWasADrag()) return;
  if (!fits)
    TakeBack();
  else if (Input::Get().WasReleased(myOwner->GetClock(), finger_))
    myOwner->selection.DoSelectionTest(SelectedBuilding->object);
  else
    myOwner->selection.SelectBuildingManually(*SelectedBuilding);
}

void MovingState::TakeBack() {
  SoundManager::PlayUI(myOwner->selection.errorSound);
  TellInvalidPlace();
  Building& building = *SelectedBuilding;
  // Moved back before the state changes, because Exit puts the building down wherever it stands
  // and saves that place.
  building.object->SetPosition(building.GetSavedPosition());
  MoveCameraIfPlacedOutisde(true);
  ChangeState(&myOwner->selection.selectBuildingState, {.building = &building});
}

void MovingState::OkButtonClicked() {
  // Tells Exit that the new building was agreed to and must not be removed, so going idle builds
  // it.
  buttonTouched = true;
  myOwner->selection.GoIdle();
}
void MovingState::NoButtonClicked() {
  buttonTouched = true;
  SoundManager::PlayUI(myOwner->selection.errorSound);
  // Removed before going idle, so that Exit finds no building to put down.
  RemoveBuilding();
  myOwner->selection.GoIdle();
}
void MovingState::RemoveBuilding() {
  if (CityScreen::current) CityScreen::current->ClosePlaceButtons();
  if (!SelectedBuilding) return;
  ParticleSystemManager::Instance()->Play(myOwner->construction.removeBuildingParticles,
                                          SelectedBuilding->object->Position());
  // The markers hang on the building's object and have to leave it before Unload.
  myOwner->selection.AttachBuildingArrows(nullptr);
  myOwner->selection.AttachBuildingGrid(nullptr);
  SelectedBuilding->Unload();
  SelectedBuilding = nullptr;
}

void MovingState::Exit(FSMState*) {
  if (cityCameraBehaviour) {
    cityCameraBehaviour->ToggleCamera(true);
    cityCameraBehaviour->SetFollowOnBorders(false);
  }
  myOwner->selection.AttachBuildingArrows(nullptr);
  myOwner->selection.AttachBuildingGrid(nullptr);
  myOwner->selection.ToggleObstaclesColliders(true);
  // The list is emptied in the same step, so a nested Exit does not switch the shapes on again.
  for (auto& shape : std::exchange(resting_, {}))
    if (shape) shape->SetEnabled(true);
  // A new building left without an answer, for instance because something else was chosen, is
  // given up and not paid for.
  if (SelectedBuilding && !buttonTouched && !SelectedBuilding->IsPlaced()) RemoveBuilding();
  // What is put down may end other things that are chosen, and so come by here again.
  if (Building* building = std::exchange(SelectedBuilding, nullptr)) PutDown(*building);
}

void MovingState::PutDown(Building& building) {
  building.ToggleSelected(false);
  // If the grid refuses the place, nothing is built, and no position is saved.
  if (!myOwner->selection.GridManager->PlaceObjectInGrid(*building.object, SizeOf(building), 0, true)) {
    SoundManager::PlayUI(myOwner->selection.errorSound);
    return TellInvalidPlace();
  }
  bool isNew = !building.IsPlaced();
  SoundManager::PlayUI(myOwner->selection.okSound);
  if (isNew)
    myOwner->construction.PlaceNewBuildingIfMoney(building);
  else
    building.SaveCurrentPosition();
  // Needed for new and moved buildings alike, since which of them a statue reaches depends on
  // where they stand.
  myOwner->statues.RefreshAllStatues();
  SaveSoon("Moving Building");
}
}  // namespace CityStates
