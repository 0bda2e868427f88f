/*
 * Runs the gladiator window: a state machine switches between its pages, and one 3D model is built
 * and shown for them. The public Open... methods pack their arguments into a PageEntry and go
 * through Show, which opens the window and changes the state. Models arrive asynchronously, so
 * fighterAsyncId stands for the request under way and fighterGO_ for the finished model. Closing
 * leaves the current state and drops both.
 */
#include "windows/gladiators/fighter/FighterWindow.h"

#include "data/player/CurrentGame.h"
#include "engine/anim/animator.h"
#include "engine/render/camera.h"
#include "engine/render/model_view.h"
#include "engine/ui/image.h"
#include "engine/world/world.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/models/GladiatorGaze.h"
#include "windows/common/popups/TextWindows.h"
#include "windows/common/thumbnails/ObjectRenderer.h"
#include "windows/gladiators/fighter/FighterDetailView.h"
#include "windows/gladiators/fighter/FighterEvolutionView.h"
#include "windows/gladiators/fighter/MoreInfoView.h"
#include "windows/gladiators/growth/FighterPromoteView.h"

DESCRIBE(FighterWindow) {
  type.Base<QevWindow>();
  FIELDS(detailPage, promotePage, moreInfoPage, evolutionPage);
}

void FighterWindow::OnCreate() {
  QevWindow::OnCreate();
  // All pages start hidden. A back button is optional, so each page is asked for one.
  for (Object* page : object->Children()) {
    page->SetActive(false);
    if (Object* back = page->Find("backBtn"))
      back->Get<VeltrinButton>()->OnClickEvent.Add(this, &FighterWindow::OnBackTouch);
  }
  // The pages call back through their parent, so they get it before any state can open them.
  detailPage->Setup(*this);
  promotePage->Setup(*this);
  moreInfoPage->Setup(*this);
  evolutionPage->Setup(*this);
  Fsm = FSM::CreateFSM(*this);
  Fsm->AddFSMState({&fighterView, &promoteView, &moreInfoView, &evolutionState});
}

// Calls the base Open on purpose: the one of this class would first reopen the state that is about
// to be left.
void FighterWindow::Show(FighterDetailState& state, PageEntry entry) {
  QevWindow::Open();
  Fsm->ChangeState(&state, std::move(entry));
}
void FighterWindow::OpenWithOwnedFighter(const Gladiator& fighter) { Show(fighterView, {.fighter = fighter}); }
void FighterWindow::OpenMoreInfo(const Gladiator& fighter) {
  Show(moreInfoView, {.fighter = fighter, .showBackButton = true});
}
void FighterWindow::OpenEvolution(const Gladiator& fighter, bool backButton) {
  Show(evolutionState, {.fighter = fighter, .showBackButton = backButton});
}
void FighterWindow::OpenPromoteFighter(const Gladiator& fighter, bool levelUpAnimation, bool backButton) {
  Show(promoteView, {.fighter = fighter, .showBackButton = backButton, .levelUpAnimation = levelUpAnimation});
}
void FighterWindow::OpenPromoteFighterWithNewFighter(const Gladiator& fighter) {
  Show(promoteView, {.fighter = fighter, .newFighter = true});
}
// The entry names no fighter, so fighterView is entered with a null one.
void FighterWindow::OnBackTouch(Object&) { Show(fighterView, {}); }

// Back from below another window.
void FighterWindow::Open() {
  QevWindow::Open();
  if (auto* state = dynamic_cast<FighterDetailState*>(Fsm->GetCurrentState())) state->ReOpen();
}

// There is no next state, hence the null. The fighter goes last, after the page has been left.
void FighterWindow::Close(bool withAnimation) {
  QevWindow::Close(withAnimation);
  if (FSM::FSMState* state = Fsm->GetCurrentState()) state->Exit(nullptr);
  RemoveFighter();
}

// The cross and the click beside the window are switched together, so neither way out stays open
// alone.
void FighterWindow::ToggleClosing(bool canClose) {
  ToggleCloseIfBackgroundClicked(canClose);
  for (Object* page : object->Children())
    if (Object* cross = page->Find("close")) cross->SetActive(canClose);
}

// The answer brings only the text, so renamed_ remembers whom it is for.
void FighterWindow::OpenFighterWriteNameView(const Gladiator& fighter) {
  renamed_ = fighter;
  auto& entry = Of<WriteTextWindow>();
  entry.Open(fighter->name, "NAME_FIGHTER_TITLE", FighterLevels::FIGHTER_NAME_MAX_LENGH);
  entry.OnWriteNameEnd.Add(this, &FighterWindow::OnNameWritten);
}

// Listens for one answer only: the text window is shared, and a listener left on it would also get
// names written for something else. renamed_ is emptied at the same time.
void FighterWindow::OnNameWritten(const std::string& name) {
  Of<WriteTextWindow>().OnWriteNameEnd.Remove(this, &FighterWindow::OnNameWritten);
  Gladiator fighter = std::exchange(renamed_, nullptr);
  if (!fighter || !FighterDetailView::Rename(*fighter, name)) return;
  // Reopening the current page shows the new name; a window no longer seen is not brought back for
  // it.
  if (IsSeen()) Open();
}

void FighterWindow::InstantiateAndRenderFighter(const Gladiator& fighter, Image& picture,
                                                std::function<void(Object& model)> ready) {
  FighterManager& fighters = FighterManager::Instance();
  // A request still running is withdrawn, so a gladiator left behind by quick browsing does not
  // turn up later.
  if (!fighterAsyncId.empty()) fighters.models.RemoveAsyncRequest(fighterAsyncId);
  fighterAsyncId = fighter->id + "_DETAIL";
  auto built = [self = Ref(this), shown = Ref(picture), ready](Object& model, const Gladiator&) {
    // By now the window or the picture may be gone or closed. Nobody else would take the model
    // then, so it is destroyed here.
    if (!self || !shown || !self->IsSeen()) return model.Destroy();
    self->OnFighterReady(model, *shown);
    if (ready) ready(model);
  };
  fighters.models.InstantiateAsyncFighter(fighterAsyncId, fighter, fighter->type != FighterTypes::HERO, built, {},
                                          {FIGHTER_PREFABS::VISUAL, FIGHTER_PREFABS::CITY});
}

void FighterWindow::OnFighterReady(Object& model, Image& picture) {
  constexpr ObjectRenderer::Lens LENS{15, 10, 30};
  // The request is done, so there is nothing left to withdraw. The former model is destroyed
  // before its reference is overwritten.
  fighterAsyncId.clear();
  if (fighterGO_) fighterGO_->Destroy();
  fighterGO_ = model;
  // Created below the model, so the stand moves and disappears with it.
  Object& stand = World::Get().Create("stand", &model);
  stand.Add<ModelView>().model = "parts/dais";
  ObjectRenderer::Instance().OpenInstantiated(model, FIGHTER_THUMBNAIL_CONFIG_ID, picture, LENS);
  if (auto* animator = model.GetInChildren<Animator>())
    animator->object->GetOrAdd<GladiatorGaze>().ToogleLookAt(ObjectRenderer::Instance().Cam().object);
  // Dragging on the picture turns the model.
  auto& orbit = model.Add<OrbitalObject>();
  orbit.SetBtn(picture.Get<DragButton>());
  orbit.ToggleRotateAroundPivot();
}

// The request is withdrawn before the early return, as it can be under way while no model is there
// yet. The exchange empties the id in the same step, so a second call does nothing more.
void FighterWindow::RemoveFighter() {
  if (!fighterAsyncId.empty()) FighterManager::Instance().models.RemoveAsyncRequest(std::exchange(fighterAsyncId, ""));
  if (!fighterGO_) return;
  ObjectRenderer::Instance().Close(true);
  fighterGO_ = nullptr;
}
