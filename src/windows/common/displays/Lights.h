#pragma once
#include "engine/ui/rect.h"

// A soft light behind other things.
class Glow : public Rect {
 public:
  Colour colour = Colour::Hex(0xffd75f);
  float blur = 60;
  bool twinkles = false;  // with a bright point in its middle that comes and goes
  DESCRIBED_CLASS(Glow)

 protected:
  void Draw(DrawContext& on) override;
};

// Sparks that fly out from the middle when they are told to.
class SparkBurst : public Rect {
 public:
  Colour colour = Colour::Hex(0xffd75f);
  int count = 16;
  float seconds = 0.7f;
  DESCRIBED_CLASS(SparkBurst)
  void Play();
  static void Over(Object& thing, Colour colour = Colour::Hex(0xffd75f));  // once

 protected:
  void Draw(DrawContext& on) override;

 private:
  float passed_ = 1;  // 0 to 1
};

// A plain ground that changes from one colour to another.
class Shade : public Rect {
 public:
  Colour top, bottom;
  DESCRIBED_CLASS(Shade)

 protected:
  void Draw(DrawContext& on) override { on.painter.Box(on.area, {.top = top, .bottom = bottom}); }
};

// All the screen lies in the dark but this place, in its frame.
class Spotlight : public Rect {
 public:
  Colour dark, frame;
  DESCRIBED_CLASS(Spotlight)

 protected:
  void Draw(DrawContext& on) override;
};
