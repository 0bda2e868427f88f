#include "windows/fight/playing/NamePlaces.h"

namespace {
using Side = NamePlace::Side;
constexpr float HEAD = 0.45f;  // of a body's height
constexpr float BESIDE = 4;    // beside a body
constexpr float EDGE = 6;      // of the screen, kept free
constexpr int ROUNDS = 3;      // in which all may make room for the others
constexpr Side SIDES[] = {Side::Above, Side::Below, Side::Left, Side::Right};
// What a covered spot costs, by what is covered; and what each side costs by itself, in spots.
constexpr float ON_BODY = 1, ON_NAME = 3, ON_HEAD = 8, ON_HUD = 8;
constexpr float BY_SIDE[] = {0, 250, 500, 500}, MOVES = 150;
constexpr float MOST_FREE = BY_SIDE[Side::Right] + MOVES;  // where nothing is covered

float Common(const Area& a, const Area& b) {
  Area common = a.Cut(b);
  return std::max(common.w, 0.0f) * std::max(common.h, 0.0f);
}

vec2 MiddleAt(const NamePlace& name, Side side, vec2 screen) {
  const Area& body = name.body;
  vec2 half = name.size * 0.5f, middle = body.Middle();
  // All of it can be read while its owner is in sight.
  bool isSeen = middle.x > 0 && middle.x < screen.x && name.size.x + 2 * EDGE < screen.x;
  if (side == Side::Above) middle.y = name.above;
  if (side == Side::Below) middle.y = body.Bottom() + half.y;
  if (side == Side::Left) middle.x = body.x - BESIDE - half.x;
  if (side == Side::Right) middle.x = body.Right() + BESIDE + half.x;
  if (isSeen) middle.x = std::clamp(middle.x, EDGE + half.x, screen.x - EDGE - half.x);
  return middle;
}

// Steps in which a life bar looks for room, and what one costs by itself, in covered spots.
constexpr vec2 BAR_STEP{14, -11};
constexpr int ASIDE = 5, UP = 9;
constexpr float STAYS = 1;                  // seconds, where it covers nothing
constexpr float BY_WAY = 9, BAR_MOVES = 3;  // a unit away from its wish, and from where it stood

Area TagOf(const NamePlace& name) { return Area::Around(name.middle, name.size.x, name.size.y); }
}  // namespace

void PlaceNames(std::vector<NamePlace>& names, vec2 screen, const std::vector<Area>& covered) {
  std::vector<Side> before;
  for (NamePlace& name : names) {
    before.push_back(name.side);
    name.middle = MiddleAt(name, name.side, screen);
  }
  auto cost = [&](size_t i, Side side) {
    Area tag = Area::Around(MiddleAt(names[i], side, screen), names[i].size.x, names[i].size.y);
    float sum = BY_SIDE[side] + (side == before[i] ? 0 : MOVES);
    sum += ON_HUD * (tag.w * tag.h - Common(tag, {0, 0, screen.x, screen.y}));
    for (const Area& area : covered) sum += ON_HUD * Common(tag, area);
    for (size_t k = 0; k < names.size(); ++k) {
      const Area& body = names[k].body;
      sum += ON_BODY * Common(tag, body) + (ON_HEAD - ON_BODY) * Common(tag, {body.x, body.y, body.w, body.h * HEAD});
      if (k != i) sum += ON_NAME * Common(tag, TagOf(names[k]));
    }
    return sum;
  };
  auto hang = [&](size_t i, Side side) {
    names[i].side = side;
    names[i].middle = MiddleAt(names[i], side, screen);
  };
  for (int round = 0; round < ROUNDS; ++round)
    for (size_t i = 0; i < names.size(); ++i)
      hang(i, *std::ranges::min_element(SIDES, {}, [&](Side side) { return cost(i, side); }));

  // Whoever still covers somebody asks each of the others to move with him.
  auto bothCost = [&](size_t i, size_t k) { return cost(i, names[i].side) + cost(k, names[k].side); };
  for (size_t i = 0; i < names.size(); ++i)
    for (size_t k = 0; k < names.size() && cost(i, names[i].side) > MOST_FREE; ++k) {
      if (k == i) continue;
      Side mine = names[i].side, others = names[k].side;
      float least = bothCost(i, k);
      for (Side side : SIDES)
        for (Side other : SIDES) {
          hang(i, side), hang(k, other);
          if (float sum = bothCost(i, k); sum < least) least = sum, mine = side, others = other;
        }
      hang(i, mine), hang(k, others);
    }
}

void PlaceBars(std::vector<BarPlace>& bars, const std::vector<Area>& covered, float seconds) {
  struct Wanted {
    BarPlace* bar;
    Area place;
    float lowered;  // whoever looks out from below the HUD shows his life there
  };
  std::vector<Wanted> order;
  for (BarPlace& bar : bars) {
    float top = bar.wish.y;
    for (const Area& area : covered)
      if (bar.wish.x < area.Right() && bar.wish.Right() > area.x && bar.head.Bottom() > area.Bottom())
        top = std::max(top, area.Bottom());
    float lowered = top - bar.wish.y;
    order.push_back({&bar, bar.wish.Moved(0, lowered), lowered});
  }
  // Those in front stay near their fighters.
  std::ranges::stable_sort(order, [](auto& a, auto& b) { return a.place.y > b.place.y; });
  std::vector<Area> taken;
  for (auto& [bar, wish, lowered] : order) {
    auto covers = [&](vec2 shift) {
      Area place = wish.Moved(shift.x, shift.y);
      float sum = 0;
      for (const BarPlace& other : bars) sum += ON_HEAD * Common(place, other.head);
      for (const Area& other : taken) sum += ON_HEAD * Common(place, other);
      for (const Area& area : covered) sum += 2 * ON_HUD * Common(place, area);
      return sum;
    };
    vec2 before = bar->shift - vec2(0, lowered), best{0};
    float least = covers(best);
    if (least > 0) {
      least += BAR_MOVES * glm::length(before);
      for (int up = 0; up <= UP; ++up)
        for (int aside = -ASIDE; aside <= ASIDE; ++aside) {
          vec2 shift = BAR_STEP * vec2(aside, up);
          float way = BY_WAY * glm::length(shift) + BAR_MOVES * glm::distance(shift, before);
          if (way >= least) continue;
          float sum = way + covers(shift);
          if (sum < least) least = sum, best = shift;
        }
    }
    // Whoever steps in and out of the way does not make it jump.
    bar->waited = best == before ? 0 : bar->waited + seconds;
    if (bar->waited < STAYS && covers(before) == 0) best = before;
    bar->shift = best + vec2(0, lowered);
    taken.push_back(wish.Moved(best.x, best.y));
  }
}
