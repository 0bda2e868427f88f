#pragma once
#include "windows/common/floats/QevUIFloat.h"

// A text that rises from its target and fades out, such as a gain. It closes by itself.
class FloatingText : public QevUIFloat {
 public:
  float lifeTime = 1, fadeTime = 0.2f;  // seconds
  vec2 displacement2D{0, -60};          // on the canvas, in all its time
  DESCRIBED_CLASS(FloatingText)
  void Setup(const std::string& text, Colour colour);
  void Open(Object* over) override;
  void Close() override;
};
