#pragma once
#include "engine/render/space.h"
#include "engine/world/component.h"

// A shape that rays, the pointer and other shapes can meet. It moves, turns and grows with its object.
class Collider : public Component {
 public:
  vec3 middle{0};         // from the object's place
  bool isSensor = false;  // casts go through it; its object and what it touches hear of it in OnContact
  DESCRIBED_CLASS(Collider)

  // A point, a line or a box, and how far around it the shape goes; in the world.
  struct Shape {
    vec3 at{0};
    quat turn{1, 0, 0, 0};
    vec3 half{0};
    float radius = 0;
    vec3 Nearest(vec3 point) const;  // of the inner shape
  };
  virtual Shape GetShape() const = 0;

 protected:
  void OnEnable() final;
  void OnDisable() final;
  vec3 GetMiddle() const { return object->PointToWorld(middle); }
};

class BoxCollider : public Collider {
 public:
  vec3 size{1};
  DESCRIBED_CLASS(BoxCollider)
  Shape GetShape() const override;
};

class SphereCollider : public Collider {
 public:
  float radius = 0.5f;
  DESCRIBED_CLASS(SphereCollider)
  Shape GetShape() const override;
};

class CapsuleCollider : public Collider {
 public:
  float radius = 0.5f;
  float height = 2;  // along y, with both ends
  DESCRIBED_CLASS(CapsuleCollider)
  Shape GetShape() const override;
};

struct CastHit {
  Collider* collider = nullptr;
  vec3 point{0};
  vec3 normal{0, 1, 0};
  float distance = 0;
  Object& GetObject() const { return *collider->object; }
};

// Casts through the colliders of the running world: those of the layers in the mask (1 << layer), nearest first.
// A shape in which a cast begins is not met.
namespace Casts {
constexpr int ALL_LAYERS = -1;
constexpr float FAR = 10000;
std::optional<CastHit> Along(const Ray& ray, float distance = FAR, int layers = ALL_LAYERS);
std::optional<CastHit> WithSphere(const Ray& ray, float radius, float distance = FAR, int layers = ALL_LAYERS);
std::vector<CastHit> All(const Ray& ray, float radius = 0, float distance = FAR, int layers = ALL_LAYERS);
bool Touch(const Collider& a, const Collider& b);
}  // namespace Casts
