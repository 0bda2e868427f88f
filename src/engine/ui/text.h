#pragma once
#include "engine/ui/rect.h"
#include "engine/ui/words.h"

// What a text means; its colour follows the surface that it lies on.
ENUM(Tone, int, Plain, Second, Gain, Loss, Bonus)

// A text. Too long, it shrinks to four fifths, then takes as many lines as it may, then ends in an ellipsis.
class Text : public Rect {
 public:
  Words text;
  std::string style = "body";  // of the theme
  float textSize = 0;          // 0: the style's
  Tone tone = Tone::Plain;
  std::optional<Colour> colour;  // instead of the style's and the tone's
  Align align = Align::Start;
  Align down = Align::Middle;  // from the top, when there is more room than text
  int lines = 2;               // 0: as many as it takes
  bool rich = false;
  DESCRIBED_CLASS(Text)

  // As drawn: a subclass may show another form of the text.
  virtual const std::string& Shown() const { return text.Get(); }
  std::string Says() const override { return Shown(); }
  const TextLayout& Lines() const { return set_; }  // as last laid out
  TextStyle Style() const;
  Colour ColourOn(const Fill* surface) const;

 protected:
  virtual bool RunsRightToLeft() const;  // as the language does
  void Draw(DrawContext& on) override;
  bool HasChanged() override;
  Wish MeasureWidth() override;
  Wish MeasureHeight(float width) override;
  void PlaceChildren() override;

 private:
  TextLayout Set(vec2 room) const;
  TextLayout Set(vec2 room, float smallest) const;
  struct Known {
    std::string text, style;
    float size = 0;
    int lines = 0;
    Align align = Align::Start;
    bool rich = false;
    uint32_t language = 0;
  } known_;
  TextLayout set_;
};
