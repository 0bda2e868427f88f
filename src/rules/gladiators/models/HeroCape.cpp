#include "rules/gladiators/models/HeroCape.h"

#include "engine/render/figure_view.h"
#include "engine/render/model_view.h"
#include "engine/render/renderer.h"

DESCRIBE(HeroCape) {
  type.Base<Component>();
  FIELDS(shoulders, rest);
}

namespace {
constexpr float STILL = 0.1f;              // seconds in which a new one doesn't move yet
constexpr float LIFT = 5, MOST_LIFT = 44;  // degrees for each unit a second
constexpr float STIFFNESS = 70, DAMPING = 7;
constexpr float LATER = 0.62f;  // each fold bends so much less than the one above
constexpr float JUMP = 2;       // units in a frame: it was put there
constexpr float BREEZE = 2.5f;
}  // namespace

void HeroCape::OnEnable() {
  figure_ = object->GetInParents<FigureView>();
  cloth_ = Get<ModelView>();
  last_.reset();
  if (figure_ && cloth_) Hang();
}

void HeroCape::OnStart() {
  while (cloth_ && cloth_->HasPart("Fold" + std::to_string(folds_.size() + 1))) folds_.push_back({rest, 0});
  After(STILL, [this] { ActivateCape(); });
}

void HeroCape::Hang() {
  cloth_->swaps = figure_->swaps;
  mat4 spine = figure_->BoneToWorld("Spine");
  object->SetPosition(vec3(spine * vec4(shoulders, 1)));
  object->SetRotation(glm::quat_cast(
      glm::mat3(glm::normalize(vec3(spine[0])), glm::normalize(vec3(spine[1])), glm::normalize(vec3(spine[2])))));
}

void HeroCape::OnLateFrame() {
  if (!figure_ || !cloth_ || !Renderer::Get()) return;  // a fight that nobody sees needs no cloth
  Hang();
  vec3 at = object->Position(), moved = last_ ? at - *last_ : vec3(0);
  last_ = at;
  if (isActive_ && Step() > 0 && glm::length(moved) < JUMP) Swing(moved / Step());
}

// The cloth hangs by its weight over the skirt, and is pressed back by the air that its wearer runs against.
void HeroCape::Swing(vec3 speed) {
  vec3 own = glm::inverse(object->Rotation()) * speed;
  float lean = glm::degrees(std::asin(std::clamp((object->Rotation() * vec3(0, 0, 1)).y, -1.0f, 1.0f)));
  float wind = BREEZE * float(std::sin(GetClock().time * 2.1));
  float wanted = std::clamp(rest + lean + own.z * LIFT - own.y * LIFT * 0.6f + wind, rest, MOST_LIFT);
  for (size_t i = 0; i < folds_.size(); ++i) {
    Fold& fold = folds_[i];
    fold.speed += ((wanted - fold.angle) * STIFFNESS - fold.speed * DAMPING) * Step();
    fold.angle = std::clamp(fold.angle + fold.speed * Step(), -4.0f, MOST_LIFT);
    wanted = (fold.angle - rest) * LATER + wind * 0.5f;
    aside_ += (std::clamp(-own.x * 4, -18.0f, 18.0f) - aside_) * std::min(1.0f, Step() * 5);
    cloth_->GetPart("Fold" + std::to_string(i + 1)).turn = {fold.angle, 0, i ? 0 : aside_};
  }
}
