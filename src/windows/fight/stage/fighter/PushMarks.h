#pragma once
#include "engine/base/colour.h"
#include "engine/render/view.h"

class AbstractFighter;

// The track that a pushed fighter draws through the sand. It stretches as long as the push lasts and then stays.
class PushMarks : public View {
 public:
  DESCRIBED_CLASS(PushMarks)
  void Initialize(AbstractFighter& fighter);

 protected:
  void OnFrame() override;
  void Draw(DrawList& list) override;

 private:
  Ref<AbstractFighter> fighter_;
  bool moving_ = false;
  vec3 from_{0}, to_{0};
  Colour colour_;
};
