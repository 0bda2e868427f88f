#pragma once
#include "engine/ui/rect.h"

ENUM(Fills, int, Whole, Right, Up, Clock)  // how a partly shown image grows

// An icon by name, or a texture such as a model's picture.
class Image : public Rect {
 public:
  std::string icon;
  Colour tint;
  float grey = 0;   // 1 without any colour
  float shown = 1;  // how much of it
  Fills fills = Fills::Whole;
  bool keepsShape = true;   // of a texture: fits inside, whatever the rectangle's
  bool turnsRound = false;  // in languages that run from right to left: arrows
  float radius = 0;         // of a texture's corners
  DESCRIBED_CLASS(Image)

  void SetTexture(TextureId texture, vec2 size, bool startsBelow = false);
  TextureId Texture() const { return texture_; }

 protected:
  void Draw(DrawContext& on) override;
  Wish MeasureWidth() override;
  Wish MeasureHeight(float width) override;
  virtual bool AsksForTexturesSize() const { return texture_ != 0; }

 private:
  TextureId texture_ = 0;
  vec2 textureSize_{0};
  bool startsBelow_ = false;
};
