/*
 * Swaps the model in one hand of a fighter's figure for a substitute or nothing, and puts it back
 * later.
 */
#include "rules/fight/skills/HeldItem.h"

#include "engine/render/figure_view.h"
#include "engine/render/model_view.h"

std::string& HeldItem::Model() const { return isLeft_ ? figure_->left : figure_->right; }

void HeldItem::Hide(const AbstractFighter& who, bool inLeftHand, const std::string& instead) {
  // A second call must not store the substitute as the weapon.
  if (figure_) return;
  isLeft_ = inLeftHand;
  figure_ = who.object->GetInChildren<FigureView>();
  if (figure_) model_ = std::exchange(Model(), instead_ = instead);
}

void HeldItem::LetGo() {
  if (figure_ && Model() == instead_) Model() = instead_ = "";
}

void HeldItem::Show() {
  // If something else has changed the hand meanwhile, that change stays.
  if (figure_ && Model() == instead_) Model() = model_;
  figure_ = nullptr;
}

void HeldItem::GiveLooksTo(Object& copy) const {
  auto* view = model_.empty() ? nullptr : copy.GetInChildren<ModelView>();
  if (!view) return;
  size_t end = std::min(model_.find(' '), model_.size());  // its own colours follow
  // "axe red" splits into "axe" and " red"; without a space the swaps are empty.
  view->model = model_.substr(0, end);
  view->swaps = model_.substr(end);
}

vec3 RaisedHand(const AbstractFighter& who, bool isLeft) {
  return who.object->PointToWorld(vec3(isLeft ? -0.6f : 0.6f, 2.6f, 0.6f));
}
