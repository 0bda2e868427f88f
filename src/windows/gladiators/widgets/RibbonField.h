#pragma once
#include "engine/ui/rect.h"

// What matters most on a page lies on the colours of the window's cornice.
class RibbonField : public Rect {
 public:
  DESCRIBED_CLASS(RibbonField)
  const Fill* GetSurface() const override;

 protected:
  void Draw(DrawContext& on) override;
};
