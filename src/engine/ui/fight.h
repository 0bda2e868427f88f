#pragma once
#include "engine/ui/rect.h"
#include "engine/ui/words.h"

// What a fight shows over its figures; none of it is pressed.

class LifeLine : public Rect {
 public:
  float life = 1;
  float reachable = 1;  // the rest can no longer be healed
  bool enemy = false;
  DESCRIBED_CLASS(LifeLine)
  LifeLine();

 protected:
  void Draw(DrawContext& on) override;
};

class NameTag : public Rect {
 public:
  std::string icon, power;
  Words label;
  bool enemy = false;
  DESCRIBED_CLASS(NameTag)
  NameTag();
  std::string Says() const override { return label.Get() + " " + power; }

 protected:
  void Draw(DrawContext& on) override;
};

// Pearls from its own place to another one, and a ring around the target of an order that is not yet given.
class OrderLine : public Rect {
 public:
  vec2 to{0};  // on the canvas
  bool given = false;
  DESCRIBED_CLASS(OrderLine)

 protected:
  void Draw(DrawContext& on) override;
};

// A number that flies up from a figure.
class DamageText : public Rect {
 public:
  std::string text;
  Colour colour = Colour::Hex(0xff7a5e);
  DESCRIBED_CLASS(DamageText)
  std::string Says() const override { return text; }

 protected:
  void Draw(DrawContext& on) override;
};

// How it ended.
class Banner : public Rect {
 public:
  Words title;
  int stars = 0, starsToWin = 0;
  DESCRIBED_CLASS(Banner)
  Banner();
  std::string Says() const override { return title.Get(); }

 protected:
  void Draw(DrawContext& on) override;
};

// Around a picture in the order of turns.
class Portrait : public Rect {
 public:
  bool enemy = false, acting = false;
  DESCRIBED_CLASS(Portrait)

 protected:
  void DrawOver(DrawContext& on) override;
};
