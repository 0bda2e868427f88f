/*
 * Makes four arrows once and hangs them around whichever building can be moved, swinging in and
 * out until Detach stops them, hides them and brings them home.
 */
#include "rules/city/view/MovingBuildingArrows.h"

#include "engine/render/model_view.h"
#include "engine/world/tween.h"
#include "engine/world/world.h"
#include "rules/city/view/BuildingModel.h"

DESCRIBE(MovingBuildingArrows) {
  type.Base<Component>();
  FIELDS(arrowSize, offset);
}

namespace {
const std::array<vec3, 4> WAYS{vec3(-1, 0, 0), vec3(0, 0, 1), vec3(1, 0, 0), vec3(0, 0, -1)};
}

void MovingBuildingArrows::Setup(Object& home, float side) {
  if (originalTr) return;
  originalTr = home;
  squareSize = side;
  for (size_t i = 0; i < arrows.size(); ++i) {
    Object& arrow = World::Get().Create("arrow", object);
    // The arrow holds place and direction while its child model swings, so moving the model along
    // its local z leads away from the building.
    arrow.SetLocalRotation(LookAlong(WAYS[i]));
    World::Get().Create("model", &arrow).Add<ModelView>().model = "city/Arrow";
    arrows[i] = arrow;
  }
  Detach();
}

void MovingBuildingArrows::Attach(const BuildingModel& building) {
  object->SetParent(building.object, false);
  object->SetLocalPosition(vec3(0));
  object->SetActive(true);
  for (size_t i = 0; i < arrows.size(); ++i) {
    // Odd entries of WAYS lie along z and take ySize, even ones along x take xSize. With squares
    // of 2, a size of 3 and the default arrowSize, an arrow stands 2 * 3 / 5 + 3 = 4.2 from the
    // middle.
    int size = i % 2 ? building.ySize : building.xSize;
    arrows[i]->SetLocalPosition(WAYS[i] * (squareSize * float(size) / 5 + arrowSize) + offset);
  }
  Pulse();
}

// In and out, as long as they are seen.
void MovingBuildingArrows::Pulse() {
  constexpr float SECONDS = 0.7f, WAY = 1;
  for (auto& arrow : arrows) {
    Object& model = *arrow->Children().front();
    // Stopped and set back first, or attaching again would add a second swing starting from
    // wherever the model was.
    Tweens::Kill(model);
    model.SetLocalPosition(vec3(0));
    Tweens::MoveLocal(model, {0, 0, WAY}, SECONDS).Easing(Ease::InOutSine).Loops(-1, true);
  }
}

void MovingBuildingArrows::Detach() {
  for (auto& arrow : arrows)
    if (arrow) Tweens::Kill(*arrow->Children().front());
  // Taken off the building before it may be unloaded.
  object->SetParent(originalTr, false);
  object->SetActive(false);
}
