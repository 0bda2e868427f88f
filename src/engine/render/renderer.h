#pragma once
#include "engine/render/camera.h"
#include "engine/render/picture.h"
#include "engine/render/view.h"

struct DrawList;

// Draws the scenes of a world through its cameras. Needs the screen; made after it and gone before it.
class Renderer : public Mortal {
 public:
  struct Quality {
    int samples = 4;       // a point, for smooth edges; 0 where the processor draws
    float resolution = 1;  // share of the screen's
    bool shadows = true;
    int shadowTexels = 2048;
    bool smoothPictures = true;  // of models that stand in windows
    bool outlines = true;        // around figures
    bool softLight = true;       // what is very bright keeps its colour, instead of ending in white
    bool mirrors = true;         // metal and wet stone of the scenery reflect the sky
    bool corners = true;         // the picture grows darker towards them
    int coarsePaint = 0;         // how often the size of the land's painting is halved
  };

  explicit Renderer(World& world);
  ~Renderer() override;
  static Renderer* Get();  // none without a display
  Quality quality;         // made to suit the machine

  // All cameras that are on: those with pictures of their own, then the others into the screen's frame.
  void Draw();
  // One camera now, whether it is on or not.
  void Draw(CameraView& camera);
  // What a camera with a picture of its own has drawn, with its opacity.
  Picture Read(const CameraView& camera);

 private:
  void Remember();
  DrawList Collect(const CameraView& camera) const;
  struct Inner;
  World& world_;
  std::unique_ptr<Inner> inner_;
};
