/*
 * Appends tinted leaf, pine and timber colours to the swaps of the model views below the object,
 * once on creation.
 */
#include "rules/city/view/TreeChangeColor.h"

#include "engine/render/model_view.h"
#include "engine/render/palette.h"

DESCRIBE(TreeChangeColor) {
  type.Base<Component>();
  FIELDS(newColor);
}

void TreeChangeColor::OnCreate() {
  if (newColor == Colour()) return;
  for (ModelView* view : object->GetAllInChildren<ModelView>(true))
    for (const char* part : {"leaf", "pine", "timber"}) {
      vec3 own = Palette::Get().Find(part).colour;
      // Each channel is scaled alone: 0.8 by 0.5 gives 0.4.
      Colour hue(own.r * newColor.r, own.g * newColor.g, own.b * newColor.b);
      view->swaps += std::string(" ") + part + ":" + ValueToText(TypeOf<Colour>(), &hue);
    }
}
