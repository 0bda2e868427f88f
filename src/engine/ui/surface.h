#pragma once
#include "engine/ui/pressable.h"

// The front of a window. What it holds lies on its field; a Foot and a CloseButton have places of their own.
class Panel : public Rect {
 public:
  Words title;
  std::string icon;
  DESCRIBED_CLASS(Panel)
  Panel();
  const Fill* GetSurface() const override;
  std::string Says() const override { return title.Get(); }
  void Close();  // for layouts whose window has no class with a Close of its own

 protected:
  void Draw(DrawContext& on) override;
  bool HasChanged() override;
  Area Inside(vec2 size) const override;

 private:
  bool hasFoot_ = false;
};

// The dark row of actions below a window's field.
class Foot : public Rect {
 public:
  DESCRIBED_CLASS(Foot)
  Foot();
  const Fill* GetSurface() const override;
};

ENUM(SurfaceLook, int, Card, New, Locked, Picked, Chosen, Placed,  // cards, by their state
     Row, Page, Well, Frame, Plate, Strip, Tip)

// What other things lie on.
class Surface : public Rect {
 public:
  SurfaceLook look = SurfaceLook::Card;
  DESCRIBED_CLASS(Surface)
  Surface();
  const Fill* GetSurface() const override;

 protected:
  void Draw(DrawContext& on) override;
  void DrawOver(DrawContext& on) override;
};

// The same where it reacts as a whole: cards to choose from, rows of a list.
class SurfaceButton : public Pressable {
 public:
  SurfaceLook look = SurfaceLook::Card;
  DESCRIBED_CLASS(SurfaceButton)
  const Fill* GetSurface() const override;

 protected:
  void Draw(DrawContext& on) override;
  void DrawOver(DrawContext& on) override;
};

// Darkens everything behind it, blurred or not, and keeps presses from it.
class Backdrop : public Pressable {
 public:
  bool blurred = true;
  DESCRIBED_CLASS(Backdrop)
  Backdrop();
  void ShowScene() { blurred = true, texture_ = 0; }  // as it is at the next picture
  bool IsTaken() const;                               // its picture; where nothing is drawn, at once
  void ShowLike(const Backdrop& other) { blurred = other.blurred, texture_ = other.texture_; }

 protected:
  void Draw(DrawContext& on) override;

 private:
  TextureId texture_ = 0;
};
