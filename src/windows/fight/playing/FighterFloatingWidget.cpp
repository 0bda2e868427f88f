/*
 * Projects points of a fighter through the main camera to place a widget above it and to measure
 * its body and head on the canvas. Reposition runs on Init, on enabling and in each late frame,
 * and updates the head position through ShownHead. Body and Head read that position, so they
 * depend on an earlier Reposition; without target, camera or projection they return an empty area.
 */
#include "windows/fight/playing/FighterFloatingWidget.h"

#include "engine/ui/follow.h"
#include "engine/ui/rect.h"
#include "engine/world/world.h"

DESCRIBE(FighterFloatingWidget) {
  type.Base<Component>();
  FIELDS(offset, shift);
}

namespace {
constexpr vec2 OUT_OF_SIGHT{-1e5f, -1e5f};
constexpr float CHEST = 1.2f;     // below the head
constexpr float CREST = 0.8f;     // above the joint of the head
constexpr float BREADTH = 0.55f;  // of a body, by its height
}  // namespace

void FighterFloatingWidget::Init(AbstractFighter& fighter, vec3 from) {
  target_ = fighter;
  offset = from;
  // 0 means no history: ShownHead then starts at the fighter's present head instead of gliding
  // from an old place.
  steps_ = 0;
  Reposition();
}

void FighterFloatingWidget::OnEnable() {
  steps_ = 0;
  Reposition();
}

vec3 FighterFloatingWidget::ShownHead() {
  World& world = World::Get();
  uint64_t passed = world.stage.steps - steps_;
  if (steps_ == 0) {
    before_ = now_ = target_->GetHeadPoint(false);
  } else if (passed > 0) {
    vec3 head = target_->GetHeadPoint(false);
    // Puts before_ one step behind the new head, on the line from the last known one. After 1 step
    // the share is 0, which is the old head itself; after 4 steps it is 0.75.
    before_ = glm::mix(now_, head, 1 - 1 / float(passed));
    now_ = head;
  }
  steps_ = world.stage.steps;
  return glm::mix(before_, now_, world.StageBlend());
}

Area FighterFloatingWidget::Body() const {
  CameraView* camera = CameraView::Main();
  if (!target_ || !camera) return {};
  vec3 feet = target_->object->Position(), crest(0, CREST * target_->object->Scale().y, 0);
  auto low = Follow::OnCanvas(*camera, feet), high = Follow::OnCanvas(*camera, now_ + crest);
  if (!low || !high) return {};
  // Canvas heights grow downwards, so feet minus crest is positive: 200 tall gives 110 wide.
  float tall = low->y - high->y, wide = tall * BREADTH;
  return {low->x - wide / 2, high->y, wide, tall};
}

Area FighterFloatingWidget::Head() const {
  CameraView* camera = CameraView::Main();
  if (!target_ || !camera) return {};
  auto neck = Follow::OnCanvas(*camera, now_),
       crest = Follow::OnCanvas(*camera, now_ + vec3(0, CREST * target_->object->Scale().y, 0));
  if (!neck || !crest) return {};
  float tall = neck->y - crest->y;
  return {neck->x - tall / 2, crest->y, tall, tall};
}

void FighterFloatingWidget::Reposition() {
  if (!target_) return;
  CameraView* camera = CameraView::Main();
  if (!camera) return;
  vec3 head = ShownHead();
  float size = target_->object->Scale().y;
  // Seen from above, a point over the head would stand beside the body.
  auto seen = Follow::OnCanvas(*camera, head + offset * size),
       body = Follow::OnCanvas(*camera, head - vec3(0, CHEST * size, 0));
  // Across it follows the body, in height the point over the head. The way given to others is
  // added afterwards, so Place() stays free of it.
  place_ = seen && body ? vec2(body->x, seen->y) + shift : OUT_OF_SIGHT;
  object->SetLocalPosition(vec3(place_ + away, 0));
}
