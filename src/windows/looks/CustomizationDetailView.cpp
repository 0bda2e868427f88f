/*
 * Loads a gladiator's model, has it rendered into the picture and glides it between a view of the
 * whole figure and one of the head. ShowGladiator makes the request, with asyncId_ as its mark,
 * and OnFighterReady takes the model in. From then on OnFrame draws it towards the place that the
 * chosen body part asks for.
 */
#include "windows/looks/CustomizationDetailView.h"

#include "engine/render/figure_view.h"
#include "engine/render/model_view.h"
#include "engine/ui/image.h"
#include "engine/world/world.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/models/FighterFigure.h"
#include "windows/common/thumbnails/ObjectRenderer.h"
#include "windows/gladiators/fighter/FighterWindow.h"

DESCRIBE(CustomizationDetailView) { type.Base<Component>(); }

namespace {
constexpr ObjectRenderer::Lens LENS{15, 1, 30};
const vec3 ABOVE_NAME(0, 0.3f, 2.6f);                    // so that his feet stand over it
constexpr float HEAD_DISTANCE = 8, HEAD_HEIGHT = 0.42f;  // from the camera; of its middle, above the neck
constexpr float SPEED = 9;                               // of the way there, a share a second
}  // namespace

void CustomizationDetailView::ShowGladiator(const Gladiator& fighter) {
  DropRequest();
  model_ = nullptr;
  fighter_ = fighter;
  asyncId_ = "CUSTOMIZATION_" + fighter->id;
  auto ready = [self = Ref(this)](Object& model, const Gladiator&) {
    // The view may be gone or hidden when the model arrives; nobody would keep the model then, so
    // it is destroyed.
    self && self->IsActiveAndEnabled() ? self->OnFighterReady(model) : model.Destroy();
  };
  FighterManager::Instance().models.InstantiateAsyncFighter(asyncId_, fighter, true, ready, {},
                                                            {FIGHTER_PREFABS::VISUAL, FIGHTER_PREFABS::CITY});
}

void CustomizationDetailView::OnFighterReady(Object& model) {
  asyncId_.clear();
  model_ = model;
  World::Get().Create("stand", &model).Add<ModelView>().model = "parts/dais";
  ObjectRenderer::Instance().OpenInstantiated(model, FighterWindow::FIGHTER_THUMBNAIL_CONFIG_ID, *Get<Image>(), LENS);
  // Builds on the place that the model has after OpenInstantiated, so it can't be moved above that
  // call.
  wholePlace_ = model.LocalPosition() + ABOVE_NAME;
  model.SetLocalPosition(wholePlace_);
  auto& orbit = model.Add<OrbitalObject>();
  orbit.SetBtn(Get<DragButton>());
  orbit.ToggleRotateAroundPivot();
  RefreshFighterSkin();
  // Set at once, so that a new model begins where it belongs and doesn't glide there.
  model.SetLocalPosition(PlaceOfFocus());
}

void CustomizationDetailView::RefreshFighterSkin() {
  auto* figure = model_ ? model_->GetInChildren<FighterFigure>() : nullptr;
  if (!figure) return;
  figure->showsHelmet = !IsHead();
  figure->InitializeFighter(fighter_, true);
}

vec3 CustomizationDetailView::PlaceOfFocus() const { return IsHead() ? PlaceOfHead() : wholePlace_; }

vec3 CustomizationDetailView::PlaceOfHead() const {
  auto* figure = model_->GetInChildren<FigureView>();
  if (!figure) return wholePlace_;
  // How far the head is above the model's origin. With 1.7 the model is put at -1.7, which brings
  // the head to height 0.
  float height = figure->PlaceOf("Head", {0, HEAD_HEIGHT, 0}).y - model_->Position().y;
  return {wholePlace_.x, -height, HEAD_DISTANCE};
}

void CustomizationDetailView::OnFrame() {
  if (!model_) return;
  // A frame of 0.02 seconds covers 0.18 of the way left; the limit of 1 keeps a long frame from
  // overshooting.
  float share = std::min(1.0f, SPEED * Step());
  model_->SetLocalPosition(glm::mix(model_->LocalPosition(), PlaceOfFocus(), share));
}

void CustomizationDetailView::DropRequest() {
  // The id is emptied in the same step, so a second call finds nothing to remove.
  if (!asyncId_.empty()) FighterManager::Instance().models.RemoveAsyncRequest(std::exchange(asyncId_, ""));
}

void CustomizationDetailView::OnWindowClose() {
  DropRequest();
  ObjectRenderer::Instance().CloseIn(*object);
  model_ = nullptr;
}
