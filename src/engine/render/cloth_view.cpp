/*
 * Builds a flat, two-sided mesh from a picture's pixels and hands it to the draw list. Show weaves
 * the mesh once, and Draw passes on the same shared mesh until another picture is shown. Before
 * the first picture the bounds are empty and nothing is drawn.
 */
#include "engine/render/cloth_view.h"

#include "engine/render/draw_list.h"

DESCRIBE(ClothView) {
  type.Base<View>();
  type.MakesObject();
}

// The cloth is 1 high, hangs down from y = 0 and is centred sideways: 40 x 20 pixels reach from -1
// to 1 across and from 0 to -1 down.
Mesh ClothView::Woven(const Picture& picture) {
  constexpr uint8_t SEEN = 128;  // from that opacity on
  constexpr float THICK = 0.01f;
  Mesh mesh;
  mesh.nodes.push_back({});
  float unit = picture.height ? 1 / float(picture.height) : 0, middle = float(picture.width) / 2;
  auto side = [&](float left, float right, float top, std::array<uint8_t, 4> colour, float z) {
    auto from = uint32_t(mesh.vertices.size());
    for (vec2 at : {vec2(left, top), vec2(right, top), vec2(right, top + 1), vec2(left, top + 1)}) {
      Vertex corner;
      corner.at = {(at.x - middle) * unit, -at.y * unit, z};
      corner.normal = Vertex::Pack({0, 0, z > 0 ? 1 : -1});
      corner.colour = colour;
      mesh.vertices.push_back(corner);
    }
    // The two sides face opposite ways, so their triangles run in opposite order.
    for (uint32_t i : z > 0 ? std::array{0u, 2u, 1u, 0u, 3u, 2u} : std::array{0u, 1u, 2u, 0u, 2u, 3u})
      mesh.matte.push_back(from + i);
  };
  for (int y = 0; y < picture.height; ++y)
    for (int x = 0, end = 0; x < picture.width; x = end) {
      const uint8_t* point = picture.At(x, y);
      // Equal neighbours in a row become one piece: 30 alike need two quads instead of 60.
      for (end = x + 1; end < picture.width && std::equal(point, point + 4, picture.At(end, y));) ++end;
      if (point[3] < SEEN) continue;
      std::array<uint8_t, 4> colour{};
      // Divides the opacity out of the colour: 64 at opacity 128 becomes 127. The check above
      // rules out a division by 0.
      for (size_t i = 0; i < 3; ++i) colour[i] = uint8_t(std::min(255, point[i] * 255 / point[3]));
      side(float(x), float(end), float(y), colour, THICK);
      side(float(x), float(end), float(y), colour, -THICK);
    }
  mesh.Measure();
  return mesh;
}

// Makes a new mesh instead of changing the old one, which draw lists may still share.
void ClothView::Show(const Picture& picture) { cloth_ = std::make_shared<const Mesh>(Woven(picture)); }

Bounds ClothView::GetBounds() const { return cloth_ ? cloth_->bounds.Moved(object->ToWorld()) : Bounds{}; }

void ClothView::Draw(DrawList& list) {
  if (!cloth_ || cloth_->IsEmpty()) return;
  DrawList::Body body;
  body.mesh = cloth_;
  body.place = ShownPlace(list);
  body.look = GetLook();
  body.owner = this;
  list.bodies.push_back(std::move(body));
}
