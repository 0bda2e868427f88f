#include "core/effects/ParticleSystemManager.h"
#include "core/sound/SoundManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/input/input.h"
#include "engine/ui/ui.h"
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
  buttonTouched = wasHeld_ = false;
  finger_ = 0;
  grip_.reset();
  SelectedBuilding = given.Get<Entry>().building;
  if (!SelectedBuilding) return Log::Error("[ERROR] You must assign a parameter 'building' when chaning to this state");
  oldPosition = SelectedBuilding->object->Position();
  myOwner->selection.AttachBuildingArrows(SelectedBuilding);
  myOwner->selection.AttachBuildingGrid(SelectedBuilding);
  myOwner->selection.ShowGridProjector(true);
  myOwner->selection.ToggleObstaclesColliders(false);
  bool fits = CanBePlacedTest();
  if (!fits) {
    if (myOwner->selection.GridManager->SearchAndPlaceFreeSpace(*SelectedBuilding->object, SizeOf(*SelectedBuilding),
                                                                false)) {
      MoveCameraIfPlacedOutisde(false);
    } else {
      Log::Error("[ERROR] NO FREE SPACE FOUND FOR PLACING A BUILDING");
      TellInvalidPlace();
    }
    fits = CanBePlacedTest();
  }
  if (!SelectedBuilding->IsPlaced()) ShowPlaceButtons(fits);
}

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
  screen->ClosePlaceButtons();
  std::function<void()> ok;
  if (fits) ok = [this] { OkButtonClicked(); };
  screen->ShowPlaceButtons(*SelectedBuilding, ok, [this] { NoButtonClicked(); });
}

void MovingState::OnFrame() {
  if (!SelectedBuilding) return myOwner->selection.GoIdle();
  Input& input = Input::Get();
  const Clock& clock = myOwner->GetClock();
  if (SelectedBuilding->IsPressed()) finger_ = SelectedBuilding->PressedBy();
  bool isHeld = input.IsHeld(clock, finger_);
  bool hasEnded = std::exchange(wasHeld_, isHeld) && !isHeld;  // also when another window has interrupted it
  bool wasReleased = input.WasReleased(clock, finger_) || hasEnded;
  // What one finger carries is let go though another lies on a button.
  bool isForBuilding = wasReleased && grip_;
  if ((isHeld || wasReleased) && !isForBuilding && CityScreen::current && CityScreen::current->IsInterfacePressed())
    return;
  if (isHeld) {
    if (SelectedBuilding->IsMoving()) return Follow();
    if (SelectedBuilding->IsPressed()) return cityCameraBehaviour->ToggleDrag(false);
  }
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
  Object& object = *SelectedBuilding->object;
  auto ground = myOwner->selection.CastGround(Input::Get().Position(finger_));
  if (!ground) return;
  // Where it was taken, not where it came loose: it would lag behind the finger.
  if (!grip_) {
    vec2 taken = Ui::Get().ToPixel(SelectedBuilding->PressedAt());
    grip_ = object.Position() - myOwner->selection.CastGround(taken).value_or(*ground);
  }
  object.SetPosition(*ground + *grip_);
  myOwner->selection.GridManager->SnapToGrid(object, SizeOf(*SelectedBuilding), 0);
  if (object.Position() != oldPosition) {
    SoundManager::PlayUI(myOwner->selection.movedSound, Random::Looks().Range(0.9f, 1.1f));
    CanBePlacedTest();
  }
  oldPosition = object.Position();
}

void MovingState::Release() {
  grip_.reset();
  bool fits = CanBePlacedTest();
  if (!SelectedBuilding->IsPlaced()) return ShowPlaceButtons(fits);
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
  building.object->SetPosition(building.GetSavedPosition());
  MoveCameraIfPlacedOutisde(true);
  ChangeState(&myOwner->selection.selectBuildingState, {.building = &building});
}

void MovingState::OkButtonClicked() {
  buttonTouched = true;
  myOwner->selection.GoIdle();
}
void MovingState::NoButtonClicked() {
  buttonTouched = true;
  SoundManager::PlayUI(myOwner->selection.errorSound);
  RemoveBuilding();
  myOwner->selection.GoIdle();
}
void MovingState::RemoveBuilding() {
  if (CityScreen::current) CityScreen::current->ClosePlaceButtons();
  if (!SelectedBuilding) return;
  ParticleSystemManager::Instance()->Play(myOwner->construction.removeBuildingParticles,
                                          SelectedBuilding->object->Position());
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
  if (SelectedBuilding && !buttonTouched && !SelectedBuilding->IsPlaced()) RemoveBuilding();
  // What is put down may end other things that are chosen, and so come by here again.
  Ref<Building> building = std::exchange(SelectedBuilding, nullptr);
  if (building) PutDown(*building);
  myOwner->statues.EndStepAside(building && building->IsPlaced());
}

void MovingState::PutDown(Building& building) {
  building.ToggleSelected(false);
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
  myOwner->statues.RefreshAllStatues();
  SaveSoon("Moving Building");
}
}  // namespace CityStates
