#pragma once
#include "engine/paint/painter.h"
#include "engine/paint/theme.h"

// The components of assets/theme.xml's look, drawn from plain values: a control keeps its state and calls one of these.
// Areas are what the player sees, shadows and halos fall outside. Right to left, components mirror what is inside them.

// Sets a text into an area: one line, or as many as the fit allows, in the middle of its height.
void DrawLabel(Painter& painter, const Area& area, std::string_view text, const TextStyle& style,
               Align align = Align::Middle, TextFit fit = {.lines = 1, .smallest = 0.8f});
// The style of a label on a surface.
TextStyle LabelOn(const Fill& fill, float size, bool disabled = false);

// A window's front. The plan is the same without a painter, for layouts.
struct PanelPlan {
  Area content, ribbon, foot, footButtons, close;
};
PanelPlan PlanPanel(const Area& panel, bool foot);
void DrawPanel(Painter& painter, const Area& panel, std::string_view title, std::string_view icon = {},
               bool foot = true, bool isName = false);
void DrawRibbon(Painter& painter, const Area& ribbon, std::string_view title, std::string_view icon = {},
                bool isName = false);
void DrawFootStrip(Painter& painter, const Area& strip);  // across the whole screen, in fights and for rewards

struct Price {
  std::string_view icon, amount;
  bool lacking = false;
  bool lowered = false;  // by a bonus
};
struct ButtonLook {
  const Fill* fill = nullptr;  // cream
  std::string_view label, icon;
  float size = 24;    // of the label
  float pressed = 0;  // 0 to 1
  bool disabled = false;
  std::string_view note;  // a second, smaller line
  Price price;            // in a tray at the end, where the amount is not empty
};
// The face, where a button holds something else than label and icon.
Area ButtonFace(const Area& button, float pressed = 0);
void DrawButton(Painter& painter, const Area& button, const ButtonLook& look);  // a tall one has its icon on top
void DrawPricedButton(Painter& painter, const Area& button, const ButtonLook& look, std::span<const Price> prices,
                      const Price& time = {});
void DrawTile(Painter& painter, const Area& tile, const ButtonLook& look);  // its icon over its label
void DrawClose(Painter& painter, const Area& button, float pressed = 0, bool disabled = false);

struct TabLook {
  std::string_view label, icon;
  bool chosen = false;
  const Fill* surface = nullptr;  // that it opens: plaster
};
void DrawTab(Painter& painter, const Area& tab, const TabLook& look);

// Surfaces. A card's state also decides its border; the picked one is raised by its layout.
enum class CardState { Plain, New, Locked, Picked, Chosen, Placed };
void DrawCard(Painter& painter, const Area& card, CardState state = CardState::Plain);
void DrawRow(Painter& painter, const Area& row);          // only read: a thin border
void DrawSurface(Painter& painter, const Area& surface);  // a page of its own, under tabs
void DrawWell(Painter& painter, const Area& well);
void DrawPictureFrame(Painter& painter, const Area& frame);  // sky behind; the frame again after the picture
void DrawPictureBorder(Painter& painter, const Area& frame);
void DrawPlate(Painter& painter, const Area& plate);  // dark, over the 3D view
void DrawTag(Painter& painter, vec2 startCorner, std::string_view word, const Fill& fill, float mostWidth);

struct SlotLook {
  enum State { Filled, Empty, Locked } state = Filled;
  int rarity = 1;
  std::string_view icon, level, reason;
  bool better = false;  // a better item is owned
  bool picked = false;
};
void DrawSlot(Painter& painter, const Area& slot, const SlotLook& look);
void DrawSlotMarks(Painter& painter, const Area& slot,
                   const SlotLook& look);  // level and plus, after a model's picture

struct BarLook {
  float value = 0;             // 0 to 1
  float next = 0;              // where the next level would stand
  const Fill* fill = nullptr;  // green
  const Fill* rest = nullptr;  // of what is left: none
  std::string_view text;
  bool bareAtZero = false;  // then only its text is left
};
void DrawBar(Painter& painter, const Area& bar, const BarLook& look);
void DrawSlider(Painter& painter, const Area& slider, float value, int steps = 0, bool disabled = false);
void DrawToggle(Painter& painter, const Area& toggle, float on, std::string_view word, bool waiting = false);
void DrawPearlRing(Painter& painter, vec2 middle, float value, std::string_view level, float scale = 1);

struct FieldLook {
  std::string_view text, placeholder, error;
  bool focused = false;
  int caret = -1;  // byte, -1 while it blinks
  int selectedFrom = 0, selectedTo = 0;
  float scrolled = 0;  // what has left the field at its start
};
void DrawField(Painter& painter, const Area& field, const FieldLook& look);
Area FieldText(const Area& field);  // where its text stands, for a finger that sets the caret

void DrawBadge(Painter& painter, vec2 corner, std::string_view text);
struct CounterLook {
  std::string_view icon, amount;
  float filled = -1;  // of the capacity; none below 0
  bool plus = false;
};
void DrawCounter(Painter& painter, const Area& counter, const CounterLook& look);
void DrawTooltip(Painter& painter, const Area& tooltip);
void DrawChip(Painter& painter, const Area& chip, std::string_view icon, std::string_view text = {});  // small and dark
// A round mark on a corner, such as "placed", and the one over a building that waits for its owner.
void DrawMark(Painter& painter, vec2 middle, float size, std::string_view icon, const Fill& fill);
void DrawBubble(Painter& painter, vec2 middle, std::string_view icon, float size, const Fill& fill);
void DrawToast(Painter& painter, vec2 middle, std::string_view text, std::string_view icon = "info");
void DrawHint(Painter& painter, vec2 middle, std::string_view text, const Fill* edge = nullptr);  // saffron

// Fights.
struct LifeLook {
  float life = 1;
  float reachable = 1;  // the rest can no longer be healed
  bool enemy = false;
  float before = 0;  // what it was until just now, where that was more
};
void DrawLifeBar(Painter& painter, const Area& bar, const LifeLook& look);
struct SkillLook {
  std::string_view icon, cost;
  const Fill* fill = nullptr;  // teal
  enum State { Ready, Chosen, TooDear, Off, Empty } state = Ready;
  float pressed = 0;
};
void DrawSkill(Painter& painter, const Area& button, const SkillLook& look);
void DrawOrderLine(Painter& painter, vec2 from, vec2 to, bool given);  // pearls from a fighter to its target
void DrawTargetRing(Painter& painter, vec2 middle, float radius = 42);
void DrawPortraitFrame(Painter& painter, const Area& frame, bool enemy, bool acting);  // behind the picture
void DrawPortraitBorder(Painter& painter, const Area& frame, bool acting);             // over it
void DrawFightCard(Painter& painter, const Area& card, bool chosen);  // a gladiator's place in the foot
void DrawNameTag(Painter& painter, vec2 middle, std::string_view icon, std::string_view name, std::string_view power,
                 bool enemy);
float MeasureNameTag(std::string_view name, std::string_view power);  // its width
struct DamageLook {
  std::string_view number, word;
  std::span<const std::string> icons;
  Colour colour;
};
void DrawDamage(Painter& painter, vec2 middle, const DamageLook& look);
vec2 MeasureDamage(const DamageLook& look);

// How a fight ended, with as many stars lit as were won; none where there are none to win.
struct BannerLook {
  std::string_view title;
  int stars = 0, starsToWin = 0;
  bool lost = false;  // grey, and without swords
  float swords = 1;   // how far they have come from below, the right one first
};
void DrawBanner(Painter& painter, const Area& ribbon, const BannerLook& look);

struct RewardLook {
  int rarity = 1;
  std::string_view icon, name, amount, rarityName;  // face down, only the icon shows
  bool faceUp = true;
  bool brief = false;  // small among others: the picture, its name and how much
};
void DrawReward(Painter& painter, const Area& card, const RewardLook& look);
void DrawRewardGlow(Painter& painter, const Area& card, int rarity, float strength = 1);  // before all cards
Area RewardPicture(const Area& card, bool brief = false);
