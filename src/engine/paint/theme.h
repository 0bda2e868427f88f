#pragma once
#include "engine/paint/text.h"

// The look of all windows: colours, type and measures, set in assets/theme.xml. Layouts name them; code reads them as
// fields: Theme::Get().fills.saffron.

// A surface, lit from top to bottom, and how labels stand on it.
struct Fill {
  Colour top, bottom;
  Colour lip;  // under the face of a button
  Colour text;
  float outline = 0;   // of labels
  float shine = 0.5f;  // how white a button's rim is
  Colour Rim() const { return top.Mix({1, 1, 1}, shine); }
  DESCRIBED(Fill)
};

struct Shadow {
  float down = 0, blur = 0;
  Colour colour{0, 0, 0, 0};
  DESCRIBED(Shadow)
};

class Theme {
 public:
  static const Theme& Get();
  // By name, for layouts and rich text; none is logged once and gives a colour that nobody overlooks.
  static Colour FindColour(std::string_view name);
  static const Fill& FindFill(std::string_view name);
  static const TextStyle& FindText(std::string_view name);
  const Fill& Rarity(int rarity) const;  // 1 to 5

  struct Colours {
    Colour ink, night, cream, sand, muted, label;
    Colour gain, gainOnDark, loss, lossOnDark, bonus, bonusOnDark;
    Colour cardBorder, wellBorder, pictureBorder, fieldBorder, plateBorder, toastBorder, newBorder;
    Colour frameLine, ribbonLine, footLine;  // of panels
    Colour behindWindow, behindPopup;        // over the blurred backdrop
    Colour track, halo, pearlOff;
    DESCRIBED(Colours)
  } colours;
  struct Fills {
    Fill plaster, cream, well, foot, cinnabar, saffron, purple, red, teal, green, stone, grey, bronze, sky, locked;
    Fill on, thumb, next, life, enemyLife;  // of toggles, sliders and bars
    Fill rarity1, rarity2, rarity3, rarity4, rarity5;
    DESCRIBED(Fills)
  } fills;
  struct Texts {
    TextStyle small, second, body, name, value, action, figure, title, banner;
    TextStyle inScene;  // on nothing but the 3D view
    DESCRIBED(Texts)
  } texts;
  struct Shadows {
    Shadow button, plate, window;
    DESCRIBED(Shadows)
  } shadows;
  struct Sizes {
    float cardRadius = 14, buttonRadius = 16, mainRadius = 18;
    float border = 3, thinBorder = 2.5f;
    float inside = 8, between = 12, group = 16, edge = 24;  // gaps
    float touch = 64;                                       // the least height of what can be pressed
    DESCRIBED(Sizes)
  } sizes;
  struct Motion {  // seconds
    float press = 0.06f, release = 0.12f, open = 0.22f, openFrom = 0.94f, close = 0.14f, bar = 0.3f;
    DESCRIBED(Motion)
  } motion;
  DESCRIBED(Theme)
};
