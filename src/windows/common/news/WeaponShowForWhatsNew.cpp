/*
 * Puts a model of an item into a picture, tints all its views once at the start and then turns it
 * frame by frame.
 */
#include "windows/common/news/WeaponShowForWhatsNew.h"

#include "engine/render/view.h"
#include "engine/world/world.h"
#include "windows/common/thumbnails/ObjectRenderer.h"
#include "windows/common/thumbnails/Thumbnail.h"

DESCRIBE(WeaponShowForWhatsNew) {
  type.Base<Component>();
  FIELDS(materialToChangeTo, rotate, rotateSpeed);
}

bool WeaponShowForWhatsNew::Show(Image& in, const std::string& itemPath) {
  Object* model = itemPath.empty() ? nullptr : ItemThumbnailsDrawerHelper::MakeModel(itemPath);
  // Lets the caller show something else in the picture, as LastsNewsWindow does with the icon.
  if (!model) return false;
  constexpr ObjectRenderer::Lens LENS{15, 1, 30};
  ObjectRenderer::Instance().OpenInstantiated(*model, "DEFAULT_3D", in, LENS);
  model->Add<WeaponShowForWhatsNew>().materialToChangeTo = Colour(0.08f, 0.07f, 0.04f);
  return true;
}

void WeaponShowForWhatsNew::OnStart() {
  for (View* view : object->GetAllInChildren<View>(true)) view->tint = materialToChangeTo;
}
// Goes by the time passed: at 100 degrees a second a frame of 0.02 seconds adds 2. Multiplied from
// the right, the turn is about the model's own upright axis.
void WeaponShowForWhatsNew::OnFrame() {
  if (rotate)
    object->SetRotation(object->Rotation() * glm::angleAxis(glm::radians(rotateSpeed * Step()), vec3(0, 1, 0)));
}
