#pragma once
#include "engine/ui/rect.h"
#include "engine/ui/words.h"

// What windows show and nobody presses.

// A value that moves to its new length by itself.
class Bar : public Rect {
 public:
  float value = 0;  // 0 to 1
  float next = 0;   // where the next level would stand
  std::string fill = "green";
  std::string rest;  // fills what is left, where two share the bar
  Words text;
  bool bareAtZero = false;  // then only its text is left
  DESCRIBED_CLASS(Bar)

  void Jump() { known_ = shown_ = value; }  // there without moving
  std::string Says() const override { return text.Get(); }

 protected:
  void Draw(DrawContext& on) override;
  bool HasChanged() override;
  Wish MeasureWidth() override;
  Wish MeasureHeight(float width) override;

 private:
  std::optional<float> known_;
  float shown_ = 0;
};

// Experience around a level.
class PearlRing : public Rect {
 public:
  float value = 0;
  std::string level;
  DESCRIBED_CLASS(PearlRing)
  PearlRing();
  std::string Says() const override { return level; }

 protected:
  void Draw(DrawContext& on) override;
};

// A number on the upper end corner of what it is a child of; empty, it is not there.
class Badge : public Rect {
 public:
  std::string text;
  DESCRIBED_CLASS(Badge)
  Badge();
  std::string Says() const override { return text; }

 protected:
  void Draw(DrawContext& on) override;
};

// A word on a coloured tag: NEW, WON.
class Sign : public Rect {
 public:
  Words text;
  std::string fill = "cinnabar";
  DESCRIBED_CLASS(Sign)
  std::string Says() const override { return text.Get(); }

 protected:
  void Draw(DrawContext& on) override;
  bool HasChanged() override;
  Wish MeasureWidth() override;
  Wish MeasureHeight(float width) override;

 private:
  std::string known_;
};

// A round mark on a corner, such as "placed".
class Mark : public Rect {
 public:
  std::string icon = "plus", fill = "green";
  DESCRIBED_CLASS(Mark)
  Mark();

 protected:
  void Draw(DrawContext& on) override;
};

// An icon with a figure on a small dark plate.
class Chip : public Rect {
 public:
  std::string icon, text;
  DESCRIBED_CLASS(Chip)
  std::string Says() const override { return text; }

 protected:
  void Draw(DrawContext& on) override;
  bool HasChanged() override;
  Wish MeasureWidth() override;
  Wish MeasureHeight(float width) override;

 private:
  std::string known_;
};

// A line between groups.
class Divider : public Rect {
 public:
  DESCRIBED_CLASS(Divider)
  Divider();

 protected:
  void Draw(DrawContext& on) override;
};

ENUM(NoticeKind, int, Hint, Toast)
// Words over the scene or over a window, around the middle of their rectangle.
class Notice : public Rect {
 public:
  NoticeKind kind = NoticeKind::Hint;
  Words text;
  std::string icon = "info";
  DESCRIBED_CLASS(Notice)
  Notice();
  std::string Says() const override { return text.Get(); }

 protected:
  void Draw(DrawContext& on) override;
};
