#pragma once
#include "engine/ui/pressable.h"

// What a button costs; a lacking amount takes another colour, and the button stays active.
struct PriceLabel {
  std::string icon, amount;
  bool lacking = false;
  bool lowered = false;  // by a bonus
  bool operator==(const PriceLabel&) const = default;
  DESCRIBED(PriceLabel)
};

namespace type_detail {
// In layouts "gold 14,500 lacking; wood 5,200".
template <>
struct TextForm<PriceLabel> {
  static bool From(PriceLabel& price, std::string_view text);
};
}  // namespace type_detail

// A button with a face: label and icon, or whatever else it holds.
class Button : public Pressable {
 public:
  std::string fill = "cream";
  Words label;
  std::string icon;
  float textSize = 0;              // 0: as large as its height and its weight ask
  std::vector<PriceLabel> prices;  // in a tray below the label
  Words time;                      // after the prices
  bool timeLowered = false;        // by a bonus
  DESCRIBED_CLASS(Button)
  Button();

  const Fill* GetSurface() const override;
  std::string Says() const override;

 protected:
  void Draw(DrawContext& on) override;
  bool HasChanged() override;
  Area Inside(vec2 size) const override;
  Wish MeasureWidth() override;
  Wish MeasureHeight(float width) override;

 private:
  float LabelSize(float height) const;
  struct Known {
    std::string label, icon, time;
    std::vector<PriceLabel> prices;
    float textSize = 0, depth = 0;
    bool operator==(const Known&) const = default;
  } known_;
};

// The red cross of a window.
class CloseButton : public Pressable {
 public:
  DESCRIBED_CLASS(CloseButton)
  CloseButton();

 protected:
  void Draw(DrawContext& on) override;
};

// An icon above a word, for what the city and the fight offer at the edges of the screen.
class Tile : public Pressable {
 public:
  std::string icon, fill = "foot";
  Words label;
  DESCRIBED_CLASS(Tile)
  Tile();
  std::string Says() const override { return label.Get(); }

 protected:
  void Draw(DrawContext& on) override;
};
