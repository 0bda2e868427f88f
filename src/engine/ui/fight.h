#pragma once
#include "engine/ui/rect.h"
#include "engine/ui/words.h"

// What a fight shows over its figures; none of it is pressed.

class LifeLine : public Rect {
 public:
  float life = 1;
  float reachable = 1;  // the rest can no longer be healed
  float before = 0;     // what it was until just now, where that was more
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
  bool HasChanged() override;
  Wish MeasureWidth() override { return {wanted_, wanted_}; }

 private:
  float wanted_ = 0;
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

// A number that flies up from a figure, with what led to it; either may stand alone.
class DamageText : public Rect {
 public:
  std::string text;
  std::string word;                // smaller, above the number
  std::vector<std::string> icons;  // before it
  Colour colour = Colour::Hex(0xff7a5e);
  DESCRIBED_CLASS(DamageText)
  std::string Says() const override { return text.empty() || word.empty() ? text + word : text + " " + word; }
  vec2 Needs() const;  // its size, before it has been laid out

 protected:
  void Draw(DrawContext& on) override;
  bool HasChanged() override;
  Wish MeasureWidth() override;
  Wish MeasureHeight(float width) override;

 private:
  vec2 wanted_{0};
};

// How it ended.
class Banner : public Rect {
 public:
  Words title;
  int stars = 0, starsToWin = 0;
  bool lost = false;
  float swords = 1;  // how far they have come to cross behind it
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
  void Draw(DrawContext& on) override;
  void DrawOver(DrawContext& on) override;
};

// A gladiator's place in the foot of a fight, with what it can do.
class FightCard : public Rect {
 public:
  bool chosen = false;
  DESCRIBED_CLASS(FightCard)
  const Fill* GetSurface() const override;

 protected:
  void Draw(DrawContext& on) override;
};
