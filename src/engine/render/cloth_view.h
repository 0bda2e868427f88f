#pragma once
#include "engine/render/mesh.h"
#include "engine/render/picture.h"
#include "engine/render/view.h"

// A picture as a thin cloth that hangs in the scene: one unit high and as wide as the picture asks, its upper edge in
// the middle at the origin, its front to -z. What is transparent is no cloth.
class ClothView : public View {
 public:
  DESCRIBED_CLASS(ClothView)
  void Show(const Picture& picture);  // drawn small: each point becomes a square of the cloth
  Bounds GetBounds() const override;
  static Mesh Woven(const Picture& picture);

 protected:
  void Draw(DrawList& list) override;

 private:
  std::shared_ptr<const Mesh> cloth_;
};
