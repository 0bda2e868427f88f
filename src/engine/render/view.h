#pragma once
#include "engine/base/colour.h"
#include "engine/render/space.h"
#include "engine/world/component.h"

struct DrawList;
struct Look;

// A component that shows something of its object in the scene. Cameras draw those of the layers that they see.
class View : public Component {
 public:
  Colour tint{0, 0, 0, 0};  // light added to all it shows; black is none
  float opacity = 1;
  float grey = 0;
  int order = 0;  // among what is flat: higher ones lie over lower ones
  DESCRIBED_CLASS(View)

  // The space that it takes up in the world; empty for lights, smoke and marks.
  virtual Bounds GetBounds() const { return {}; }

 protected:
  friend class Renderer;
  // Called at the start of each step of the stage, so that pictures can show what lies between two steps.
  virtual void Remember() { before_ = object->ToWorld(); }
  virtual void Draw(DrawList& list) = 0;
  mat4 ShownPlace(const DrawList& list) const;
  Look GetLook() const;

 private:
  std::optional<mat4> before_;
};

// The space of all that an object and what is below it show.
Bounds BoundsOf(const Object& object);
