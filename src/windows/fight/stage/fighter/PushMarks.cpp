/*
 * Draws two soft-edged tracks on the floor, from where a push began to where the fighter is now.
 * Initialize fixes the start, OnFrame moves the end along with the fighter, and the state
 * machine's callback clears moving_ when the pushed state is left, which freezes the track.
 */
#include "windows/fight/stage/fighter/PushMarks.h"

#include "engine/render/draw_list.h"
#include "rules/fight/AbstractFighter.h"
#include "windows/fight/stage/fighter/FighterFloorMarksController.h"

DESCRIBE(PushMarks) { type.Base<View>(); }

namespace {
constexpr float HEEL_ABOVE = 0.03f, APART = 0.27f, HEEL_WIDTH = 0.16f;  // two heels
}

void PushMarks::Initialize(AbstractFighter& fighter) {
  fighter_ = fighter;
  moving_ = true;
  from_ = to_ = fighter.object->Position();
  if (auto* controller = object->GetInParents<FighterFloorMarksController>()) colour_ = controller->pushMarksColor;
  fighter.Fsm->OnceOutOf({&fighter.pushedState}, *this, [this] { moving_ = false; });
}

void PushMarks::OnFrame() {
  if (moving_ && fighter_) to_ = fighter_->object->Position();
}

void PushMarks::Draw(DrawList& list) {
  vec3 way = to_ - from_;
  way.y = 0;
  float length = glm::length(way);
  // Keeps a zero length out of the division below, too.
  if (length < 0.1f) return;
  // The way turned by a quarter on the floor: (0, 0, 2) gives (1, 0, 0), so the heels run 0.27 to
  // either side.
  vec3 aside = vec3(way.z, 0, -way.x) / length, up(0, HEEL_ABOVE, 0);
  vec4 deep = colour_.Vec(), none = colour_.Faded(0).Vec();
  for (float side : {-APART, APART}) {
    vec3 a = from_ + aside * side + up, b = to_ + aside * side + up;
    // Two strips to a heel share the coloured middle line and fade out 0.16 away from it.
    list.marks.Strip(a, b, deep, a - aside * HEEL_WIDTH, b - aside * HEEL_WIDTH, none);
    list.marks.Strip(a, b, deep, a + aside * HEEL_WIDTH, b + aside * HEEL_WIDTH, none);
  }
}
