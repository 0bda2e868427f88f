#pragma once
#include "engine/render/view.h"
#include "rules/fight/AbstractFighter.h"

class LifeBar;

// The rings on the floor under a fighter or under a finger: at rest, may be chosen, is chosen, not here, and the circle
// that a skill reaches. The last call wins.
class FighterWorldMarker : public View {
 public:
  enum class ColorScheme { Friend, Enemy, Neutral, NoChange, Disabled };
  // Scales of the circle by whole cells of reach.
  static constexpr float AREA_SIZES_TABLE[] = {0, 2.3f, 3.844498f, 5.398864f, 6.960582f, 8.532038f, 9.97f};

  Colour friendColor = Colour::Hex(0x5cd6e0), enemyColor = Colour::Hex(0xf2543d), neutralColor = Colour::Hex(0xff8c1a);
  Colour disabledColor{0.5f, 0.5f, 0.5f, 1};
  float defaultRadius = 1.5f;
  float areaRadius = 2.5f;  // of the circle at scale 1
  float minOpacityForlifeBar = 0.7f;
  float yOffset = 0.1f;
  DESCRIBED_CLASS(FighterWorldMarker)

  // Without a fighter it stays where it is put.
  void Initialize(ColorScheme scheme, AbstractFighter* fighter, LifeBar* bar = nullptr);
  AbstractFighter* Fighter() const { return fighter_; }
  LifeBar* GetLifeBar() const { return lifeBar_; }
  void ToggleLifeBar(bool on);
  void SetScheme(ColorScheme scheme);
  void DefaultMarker(float opacity);
  void CanBeSelectedMarker(float area = 0);
  void SelectedMarker(float area);
  void NegativeMarker();
  void SetArea(float cells, ColorScheme color);
  void ToggleOff();
  void ToggleDefaultMarker(bool on);
  void SetOpacity(float opacity);
  void UpdatePosition(vec3 position);
  Colour GetCurrentColor() const { return colour_; }
  Colour GetColor(ColorScheme scheme) const;
  float GetRadius() const;
  float GetAreaScale() const { return areaScale_; }
  void SetCustomManagement() { customManagement_ = true; }
  bool HasCustommanagement() const { return customManagement_; }

 protected:
  void OnLateFrame() override;
  void OnDisable() override;
  void Draw(DrawList& list) override;

 private:
  enum Part { DEFAULT = 1, CAN_BE_SELECTED = 2, SELECTED = 4, NEGATIVE = 8, AREA = 16 };
  bool Shows(Part part) const { return parts_ & part; }
  void ChangeScale(float cells);
  Ref<AbstractFighter> fighter_;
  Ref<LifeBar> lifeBar_;
  ColorScheme scheme_ = ColorScheme::Neutral;
  Colour colour_;
  float shownOpacity_ = 0.5f;
  float areaScale_ = 0;
  int parts_ = 0;
  bool alreadySelected_ = false;
  bool customManagement_ = false;
  bool defaultDisabled_ = false;
};
