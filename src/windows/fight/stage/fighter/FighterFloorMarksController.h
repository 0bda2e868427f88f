#pragma once
#include "engine/render/view.h"
#include "engine/sound/clip.h"

// The floor of a scene on which feet leave their marks, with the dust and the sound of their steps.
class FighterFloorMarksController : public View {
 public:
  std::vector<AssetRef<SoundClip>> footStepClips;
  std::string footSmoke = "footstep";  // an effect
  Colour footPrintColor = Colour::Hex(0x7A4A30, 0.34f);
  Colour pushMarksColor = Colour::Hex(0x7A4A30, 0.3f);
  float footPrintSeconds = 25;
  bool useSound = true;
  DESCRIBED_CLASS(FighterFloorMarksController)

  void SetStep(vec3 position, vec3 forward, float size);

 protected:
  void OnCreate() override;
  void Draw(DrawList& list) override;

 private:
  struct Print {
    vec3 at{0}, along{0};
    double born = 0;
  };
  std::vector<Print> prints_;  // used in turn
  size_t next_ = 0;
};
