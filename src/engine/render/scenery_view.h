#pragma once
#include "engine/render/scenery.h"
#include "engine/render/view.h"

// The land and all that stands still on it. Its light counts where the scene has no LightRig.
class SceneryView : public View {
 public:
  std::string scenery;     // a file of assets/scenery
  Ref<CameraView> camera;  // put where the scenery is looked at from
  DESCRIBED_CLASS(SceneryView)

  const Scenery* GetScenery() const;  // none where the file is missing
  float HeightAt(vec2 place) const;
  Bounds GetBounds() const override;
  // Worn into the land as it is shown here. Until they are painted, the earlier ones are seen.
  void SetWays(std::vector<Ground::Way> ways);

 protected:
  void OnCreate() override;
  void Draw(DrawList& list) override;

 private:
  std::vector<Ground::Way> ways_;
  std::shared_ptr<const LandPaint> paint_, next_;  // as it is seen, and with new ways
};

// Stands its object on the ground of the scene when it is made.
class OnGround : public Component {
 public:
  float above = 0;
  DESCRIBED_CLASS(OnGround)

 protected:
  void OnCreate() override;
};
