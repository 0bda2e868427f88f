/*
 * Paints the pieces of a fight: life bars, skill buttons, order lines, name tags, damage figures,
 * the result banner and reward cards. The drawing functions work from their arguments and the
 * theme that T() gives, from back to front, since later shapes cover earlier ones; nothing is kept
 * between calls. Where a size is needed before drawing, a plan struct lays out the text, and the
 * measuring and the drawing function both build it, so that their sizes agree. RewardPicture
 * likewise gives the place of a card's picture to callers and to the cards drawn here.
 */
#include "engine/paint/parts_common.h"

using namespace parts;

// The values in look are shares of the inner width. With reachable 0.8, before 0.6 and life 0.4,
// stone covers 0.8 to 1, cream 0.4 to 0.6 and the life colour 0 to 0.4.
void DrawLifeBar(Painter& painter, const Area& bar, const LifeLook& look) {
  constexpr float LAST_DROP = 5;
  const auto& t = T();
  painter.Box(bar, Plain(t.colours.ink, bar.h / 2));
  Area room = bar.Inset(3);
  auto part = [&](float from, float to, const Fill& fill) {
    // An empty or reversed stretch paints nothing: reachable at 1 shows no stone, and before at or
    // under life shows no cream.
    if (to <= from) return;
    Area shown = In(painter, room, {from * room.w, 0, (to - from) * room.w, room.h});
    // The whole rounded box is painted through a clip, so only the ends of the bar are round and
    // the joints between stretches stay straight.
    painter.PushClip(shown);
    painter.Box(room, Surface(fill, room.h / 2));
    painter.PopClip();
  };
  float reachable = std::clamp(look.reachable, 0.0f, 1.0f);
  part(reachable, 1, t.fills.stone);
  float life = std::clamp(look.life, 0.0f, 1.0f);
  // In a room 200 wide a life of 0.01 would be 2 wide, so it is raised to 5 / 200 = 0.025, while
  // exactly 0 stays empty. This comes before both stretches below, so that cream starts where the
  // raised life ends.
  if (life > 0) life = std::max(life, LAST_DROP / room.w);  // an empty bar is for the dead
  part(life, std::clamp(look.before, 0.0f, reachable), t.fills.cream);
  part(0, life, look.enemy ? t.fills.enemyLife : t.fills.life);
}

void DrawSkill(Painter& painter, const Area& button, const SkillLook& look) {
  const auto& t = T();
  constexpr float PEARL = 38;
  // An empty place shows at most a faint icon; its cost, fill and pressed state are not looked at.
  if (look.state == SkillLook::Empty) {
    DrawWell(painter, button);
    if (look.icon.empty()) return;
    return painter.Icon(look.icon, Square(button.Middle(), std::round(button.h * 0.5f)), {.tint = {1, 1, 1, 0.35f}});
  }
  // Both states lose their colour, but only TooDear also turns the cost to the loss colour further
  // down.
  bool grey = look.state == SkillLook::TooDear || look.state == SkillLook::Off;
  // The halo goes first, so that the button covers its middle.
  if (look.state == SkillLook::Chosen) DrawHalo(painter, button, t.sizes.buttonRadius, 7);
  // Grey wins over the skill's own fill, and teal serves only where none is given.
  const Fill& fill = grey ? t.fills.stone : look.fill ? *look.fill : t.fills.teal;
  DrawButton(painter, button, {.fill = &fill, .pressed = look.pressed});
  // The icon is placed on the face, which depends on pressed; the pearl with the cost is placed on
  // the button itself and stays put.
  Area face = ButtonFace(button, look.pressed);
  IconStyle icon = grey ? IconStyle{.tint = {1, 1, 1, 0.7f}, .grey = 1} : IconStyle{};
  painter.Icon(look.icon, Square(face.Middle(), std::round(face.h * 0.75f)), icon);
  if (look.cost.empty()) return;
  // The pearl hangs 10 over the side and 6 over the lower edge, so a button with a cost needs that
  // much room around it.
  Area pearl = In(painter, button, {button.w - PEARL + 10, button.h - PEARL + 6, PEARL, PEARL});
  painter.Box(pearl, Surface(grey ? t.fills.grey : t.fills.saffron, PEARL / 2, t.sizes.border, t.colours.ink));
  Colour cost = look.state == SkillLook::TooDear ? t.colours.loss : t.colours.label;
  DrawLabel(painter, pearl, look.cost, Sized(t.texts.value, 22, cost));
}

void DrawOrderLine(Painter& painter, vec2 from, vec2 to, bool given) {
  const auto& t = T();
  constexpr float STEP = 32, GIVEN_STEP = 17;
  float length = glm::distance(from, to);
  int count = std::max(2, int(length / (given ? GIVEN_STEP : STEP)) + 1);
  for (int i = 0; i < count; ++i) {
    // Dots of an order not yet given grow from 12 to 19 towards the target, which shows the
    // direction; given ones are all alike.
    float share = float(i) / float(count - 1), size = given ? 10 : glm::mix(12.0f, 19.0f, share);
    const Fill& fill = given ? t.fills.teal : t.fills.next;
    painter.Box(Square(glm::mix(from, to, share), size), Surface(fill, size / 2, given ? 2 : 2.5f, t.colours.ink));
  }
}

void DrawTargetRing(Painter& painter, vec2 middle, float radius) {
  Colour gold = T().fills.saffron.top;
  painter.Box(Square(middle, radius * 2),
              {.radius = radius, .shadowBlur = 12, .shadow = gold.Faded(0.35f), .onlyShadow = true});
  painter.Ring(middle, radius, 5, gold);
}

void DrawPortraitFrame(Painter& painter, const Area& frame, bool enemy, bool acting) {
  const auto& t = T();
  const Fill& side = enemy ? t.fills.red : t.fills.teal;
  painter.Box(frame, Surface(side, t.sizes.cardRadius, t.sizes.border, acting ? t.fills.saffron.top : t.colours.ink));
}

// Uses the same radius and the same two colours as DrawPortraitFrame but takes no side's fill, so
// for the same frame it matches that border. While acting its line is 4 wide instead of the
// theme's width.
void DrawPortraitBorder(Painter& painter, const Area& frame, bool acting) {
  const auto& t = T();
  painter.Box(frame,
              Frame(t.sizes.cardRadius, acting ? 4 : t.sizes.border, acting ? t.fills.saffron.top : t.colours.ink));
}

void DrawFightCard(Painter& painter, const Area& card, bool chosen) {
  const auto& t = T();
  // A copy, because its colours are mixed below and the theme's own fill must stay as it is.
  Fill fill = t.fills.foot;
  float towards = chosen ? 0.16f : 0.45f;
  Colour other = chosen ? t.colours.cream : t.colours.night;
  fill.top = fill.top.Mix(other, towards), fill.bottom = fill.bottom.Mix(other, towards);
  painter.Box(card, Surface(fill, t.sizes.cardRadius, t.sizes.border, chosen ? t.fills.saffron.top : t.colours.night));
}

namespace {
// Lays out both texts of a name tag and adds up its width. DrawNameTag walks the same row with the
// same constants, so a change to one needs the same change in the other.
struct NameTagPlan {
  static constexpr float HEIGHT = 34, CLASS = 28, BOLT = 24, PAD = 8, GAP = 6;
  static constexpr float LONGEST_NAME = 200;  // players give longer ones, and several tags stand side by side
  NameTagPlan(std::string_view label, std::string_view figure)
      : style(Outlined(Sized(T().texts.name, 20, T().colours.cream))),
        name(label, style, {.width = LONGEST_NAME, .lines = 1, .smallest = 0.8f}),
        power(figure, style) {
    // With a name 100 wide and a figure 30 wide this is 8 + 28 + 6 + 100 + 6 + 24 + 3 + 30 + 8 =
    // 213.
    width = PAD + CLASS + GAP + name.Size().x + GAP + BOLT + GAP / 2 + power.Size().x + PAD;
  }
  // Must stay declared before the layouts: members are initialised in this order, and both layouts
  // read the style.
  TextStyle style;
  TextLayout name, power;
  float width;
};
}  // namespace

float MeasureNameTag(std::string_view name, std::string_view power) { return NameTagPlan(name, power).width; }

void DrawNameTag(Painter& painter, vec2 middle, std::string_view icon, std::string_view name, std::string_view power,
                 bool enemy) {
  const auto& t = T();
  using Plan = NameTagPlan;
  Plan plan(name, power);
  Area tag = Area::Around(middle, plan.width, Plan::HEIGHT);
  painter.Box(
      tag, Under(Surface(enemy ? t.fills.red : t.fills.teal, 10, t.sizes.thinBorder, t.colours.ink), t.shadows.plate));
  float x = Plan::PAD;
  // Each call takes the next place in the row and moves x past it and a gap, so the calls below
  // must come in the order of the row.
  auto put = [&](float w, float h) {
    Area place = In(painter, tag, {x, (Plan::HEIGHT - h) / 2, w, h});
    x += w + Plan::GAP;
    return place;
  };
  auto write = [&](const TextLayout& text) {
    Area at = put(text.Size().x, text.Size().y);
    painter.Text(text, {at.x, at.y}, plan.style);
  };
  painter.Icon(icon, put(Plan::CLASS, Plan::CLASS));
  write(plan.name);
  painter.Icon("power", put(Plan::BOLT, Plan::BOLT));
  // The figure stands closer to its bolt than the other parts do to each other; the GAP / 2 in the
  // plan's width accounts for this.
  x -= Plan::GAP / 2;
  write(plan.power);
}

namespace {
constexpr float DAMAGE_ICON = 34, DAMAGE_GAP = 4;
// The number with its icons in one row, the word above it; a word alone is larger.
struct DamagePlan {
  explicit DamagePlan(const DamageLook& look)
      : numberStyle(Outlined(Sized(T().texts.figure, 40, look.colour), 3)),
        wordStyle(Outlined(Sized(T().texts.value, look.number.empty() ? 27 : 22, look.colour), 3)),
        number(look.number, numberStyle),
        word(look.word, wordStyle, {.rightToLeft = true}) {  // where its letters do; else "!" stood before them
    // Every icon brings its gap, the last one too, which parts it from the text: two icons take 2
    // * (34 + 4) = 76.
    icons = float(look.icons.size()) * (DAMAGE_ICON + DAMAGE_GAP);
    // Without a number the word takes its place in the row, after the icons.
    const TextLayout& first = look.number.empty() ? word : number;
    row = {icons + first.Size().x, std::max(first.Size().y, icons > 0 ? DAMAGE_ICON : 0)};
    // Zero unless there are both a number and a word. The 0.95 lets the word sink slightly into
    // the row: a word 24 high adds only 22.8.
    above = look.number.empty() || look.word.empty() ? 0 : word.Size().y * 0.95f;
  }
  // The styles come before the layouts that are built from them, as members are initialised in
  // this order.
  TextStyle numberStyle, wordStyle;
  TextLayout number, word;
  float icons = 0, above = 0;
  vec2 row{0};
};
}  // namespace

vec2 MeasureDamage(const DamageLook& look) {
  DamagePlan plan(look);
  // A word above the number may be wider than the row; a word alone is already counted in it.
  return {std::max(plan.row.x, plan.above > 0 ? plan.word.Size().x : 0), plan.row.y + plan.above};
}

void DrawDamage(Painter& painter, vec2 middle, const DamageLook& look) {
  DamagePlan plan(look);
  // Row and word are centred together. With a row 44 high and above at 22.8, the row's middle lies
  // 11.4 below the given middle, and the whole reaches 33.4 up and down.
  vec2 at = middle + vec2(-plan.row.x, plan.above) / 2.0f;  // the row's start, halfway down
  for (const std::string& icon : look.icons) {
    painter.Icon(icon, Area{at.x, at.y - DAMAGE_ICON / 2, DAMAGE_ICON, DAMAGE_ICON});
    at.x += DAMAGE_ICON + DAMAGE_GAP;
  }
  auto put = [&](const TextLayout& text, vec2 corner, const TextStyle& style) { painter.Text(text, corner, style); };
  if (look.number.empty()) return put(plan.word, at - vec2(0, plan.word.Size().y / 2), plan.wordStyle);
  put(plan.number, at - vec2(0, plan.number.Size().y / 2), plan.numberStyle);
  // The word is centred on the middle by its own width, whatever the width of the row, and its top
  // is the top of the whole.
  if (plan.above > 0)
    put(plan.word, {middle.x - plan.word.Size().x / 2, middle.y - (plan.row.y + plan.above) / 2}, plan.wordStyle);
}

void DrawBanner(Painter& painter, const Area& ribbon, const BannerLook& look) {
  const auto& t = T();
  constexpr float SHIELD = 98, SWORD = 122, UNDER = 11;
  vec2 middle = ribbon.Middle();
  for (float side : {-1.0f, 1.0f}) {
    constexpr float WAY = 0.6f;  // of the time for each of them
    // The right sword moves while swords goes from 0 to 0.6, the left one from 0.4 to 1. At 0.5
    // the right one has come 0.83 of its way and the left one 0.17. A lost fight has none.
    float come = look.lost ? 0 : std::clamp((look.swords - (side < 0 ? 1 - WAY : 0)) / WAY, 0.0f, 1.0f);
    if (come <= 0) continue;
    // Each sword comes from below and outside, and the offset shrinks to nothing as come reaches
    // 1. They are painted before the cloth, so the ribbon and shields cover them.
    vec2 end{middle.x + side * ribbon.w / 2, middle.y}, away = vec2(side * 260, 380) * (1 - come);
    painter.Icon("sword", Square(end + away + vec2(side * SWORD * 0.32f, -SWORD * 0.16f), SWORD),
                 {.tint = Colour(1, 1, 1, come), .mirrored = side < 0});
  }
  const Fill& cloth = look.lost ? t.fills.stone : t.fills.cinnabar;
  Fill fold = cloth;
  fold.top = fold.bottom = cloth.lip;
  // The fold is 16 narrower on each side and ends 11 below the ribbon, which is painted over it
  // and leaves just that strip in sight.
  painter.Box({ribbon.x + 16, ribbon.y + 20, ribbon.w - 32, ribbon.h - 20 + UNDER},
              Under(Surface(fold, 10, t.sizes.border, t.colours.ink), t.shadows.window, 0.6f));
  painter.Box(ribbon, Surface(cloth, 0, t.sizes.border, t.colours.ink));
  for (float y : {ribbon.y + 7, ribbon.Bottom() - 9})
    painter.Box({ribbon.x, y, ribbon.w, 2}, Plain(t.colours.ribbonLine, 0));
  for (float end : {ribbon.x, ribbon.Right()})
    painter.Icon("shield", Square({end, middle.y}, SHIELD), {.grey = look.lost ? 0.8f : 0.0f});
  // Half a shield, 49, lies over each end of the ribbon; the title keeps 8 more away from it.
  DrawLabel(painter, ribbon.Inset(SHIELD / 2 + 8, 0), look.title, t.texts.banner, Align::Middle,
            {.lines = 1, .smallest = 0.5f});
  for (int i = 0; i < look.starsToWin; ++i) {
    // The middle one stands out.
    float offset = float(i) - float(look.starsToWin - 1) / 2, size = offset == 0 ? 74 : 58;
    IconStyle style{.grey = i < look.stars ? 0.0f : 1.0f};
    if (i >= look.stars) style.tint = {0.6f, 0.6f, 0.6f, 1};
    // The earned stars come first in reading order, so the row is mirrored for right-to-left
    // languages.
    float x = painter.RightToLeft() ? -offset : offset;
    painter.Icon("star", Square({middle.x + x * 70, ribbon.Bottom() + (offset == 0 ? 20.0f : 14.0f)}, size), style);
  }
}

// Rewards.

Area RewardPicture(const Area& card, bool brief) {
  constexpr float BELOW = 52;  // room for two lines of a name
  // A brief picture takes the height that the name leaves, 200 - 14 - 52 = 134 on a card 200 high;
  // a full one is always 127 high.
  return brief ? Area{card.x + 7, card.y + 7, card.w - 14, card.h - 14 - BELOW}
               : Area{card.x + 13, card.y + 13, card.w - 26, 127};
}

namespace {
// Takes no rarity, so the back of a card looks the same whatever lies on its face.
void DrawRewardBack(Painter& painter, const Area& card, std::string_view icon) {
  const auto& t = T();
  Fill shade = t.fills.cinnabar;
  shade.top = shade.top.Mix(t.colours.ink, 0.38f), shade.bottom = shade.bottom.Mix(t.colours.ink, 0.45f);
  painter.Box(card, Under(Surface(shade, t.sizes.buttonRadius, t.sizes.border, t.colours.ink), t.shadows.button));
  painter.Box(card.Inset(10), Frame(10, 3, t.colours.footLine));
  painter.Box(card.Inset(18), Frame(7, 1, t.colours.footLine.Faded(0.7f)));
  painter.Box(Square(card.Middle(), 92), Surface(t.fills.bronze, 46, t.sizes.border, t.colours.ink));
  painter.Box(Square(card.Middle(), 74), Surface(shade, 37, t.sizes.border, t.colours.ink));
  painter.Icon(icon, Square(card.Middle(), 50));
}
}  // namespace

void DrawRewardGlow(Painter& painter, const Area& card, int rarity, float strength) {
  constexpr int GLOWS_FROM = 4;
  // Lower rarities get no glow at all, whatever the strength.
  if (rarity < GLOWS_FROM) return;
  const Fill& fill = T().Rarity(rarity);
  Colour glow = fill.bottom.Mix(fill.top, 0.3f).Faded(0.9f * strength);
  painter.Box(card, {.radius = 16, .shadowBlur = 44, .shadow = glow, .onlyShadow = true});
}

namespace {
void DrawBriefReward(Painter& painter, const Area& card, const RewardLook& look) {
  const auto& t = T();
  const Fill& rarity = t.Rarity(look.rarity);
  float radius = t.sizes.buttonRadius;
  painter.Box(card, Under(Surface(rarity, radius, t.sizes.border, t.colours.ink), t.shadows.button));
  painter.Box(card.Inset(6), Surface(t.fills.cream, radius - 4));
  Area picture = RewardPicture(card, true);
  painter.Box(picture, Surface({rarity.top.Mix(t.fills.cream.top, 0.15f), t.fills.cream.top}, 8));
  painter.Icon(look.icon, Square(picture.Middle(), std::min(picture.w, picture.h) - 6));
  // The picture ends 59 above the card's lower edge, so the name gets 50 in height and stops 8
  // above that edge.
  Area name{picture.x + 5, picture.Bottom() + 1, picture.w - 10, card.Bottom() - picture.Bottom() - 9};
  std::string words(look.name);
  // Brief cards have no line for the amount: "+5" goes before the name, and an amount without a
  // plus is left out.
  if (look.amount.starts_with('+')) words = std::string(look.amount) + " " + words;
  DrawLabel(painter, name, words, Sized(t.texts.value, 20, t.colours.ink), Align::Middle,
            {.lines = 2, .smallest = 0.8f, .wraps = 0.92f});
}
}  // namespace

void DrawReward(Painter& painter, const Area& card, const RewardLook& look) {
  const auto& t = T();
  // Comes before the check for brief, so both kinds of card share one back.
  if (!look.faceUp) return DrawRewardBack(painter, card, look.icon);
  if (look.brief) return DrawBriefReward(painter, card, look);
  const Fill& rarity = t.Rarity(look.rarity);
  float radius = t.sizes.buttonRadius;
  painter.Box(card, Under(Surface(rarity, radius, t.sizes.border, t.colours.ink), t.shadows.button));
  painter.Box(card.Inset(8), Surface(t.fills.cream, radius - 5, 2, t.colours.ink.Faded(0.5f)));
  Fill sky{rarity.top.Mix(t.fills.cream.top, 0.15f), t.fills.cream.top.Mix(t.fills.cream.bottom, 0.5f)};
  Area picture = RewardPicture(card);
  painter.Box(picture, Surface(sky, 8));
  painter.Icon(look.icon, Square(picture.Middle(), 108));
  DrawLabel(painter, {card.x + 17, card.y + 140, card.w - 34, 47}, look.name, Sized(t.texts.value, 21, t.colours.ink),
            Align::Middle, {.lines = 2, .smallest = 0.75f, .wraps = 0.92f});
  bool gained = look.amount.starts_with('+');
  DrawLabel(painter, {card.x + 14, card.y + 187, card.w - 28, 26}, look.amount,
            Sized(t.texts.value, 22, gained ? t.colours.gain : t.colours.muted));
  // Measured from the lower edge, while all above it is measured from the top. The amount ends 213
  // down, so a card needs a height of at least 213 + 39 = 252 to keep the two apart.
  Area bar{card.x + 13, card.Bottom() - 39, card.w - 26, 26};
  painter.Box(bar, Plain(rarity.lip, 8));
  DrawLabel(painter, bar, look.rarityName, Sized(t.texts.small, 18, {1, 1, 1}));
}
