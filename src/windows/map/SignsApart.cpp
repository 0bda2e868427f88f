#include "windows/map/SignsApart.h"

#include "engine/render/view.h"
#include "engine/ui/follow.h"
#include "engine/ui/reader.h"
#include "engine/ui/surface.h"
#include "engine/ui/ui.h"
#include "engine/ui/words.h"
#include "rules/map/MapManager.h"
#include "windows/map/MapHud.h"
#include "windows/map/MissionButtons.h"

DESCRIBE(SignsApart) { type.Base<Component>(); }

namespace {
constexpr float GAP = 4, FURTHEST = 150;
constexpr float FADE = 0.2f;  // seconds

struct PlacedSign {
  Rect* rect;
  int order;
  Area area;
};

int OrderOf(Object& sign) {
  if (sign.Get<NextMissionButton>()) return 0;
  if (sign.Get<RandomMissionButton>()) return 2;
  return sign.Get<AbstractMissionButton>() ? 1 : 3;
}

bool Overlap(const Area& a, const Area& b) {
  return a.x < b.x + b.w + GAP && b.x < a.x + a.w + GAP && a.y < b.y + b.h + GAP && b.y < a.y + a.h + GAP;
}

// Of an area, beyond the edges of the screen.
float Hidden(const Area& area) {
  vec2 screen = Ui::Get().Screen().size;
  Area seen = area.Cut({0, 0, screen.x, screen.y});
  return area.w * area.h - std::max(seen.w, 0.0f) * std::max(seen.h, 0.0f);
}

// The shortest way out, up, down or to a side. Where all others lead off the screen, it goes to the edge, and up or
// down there.
std::optional<vec2> WayOut(const Area& area, const std::vector<PlacedSign>& placed) {
  auto isFree = [&](vec2 way) {
    Area there = area.Moved(way.x, way.y);
    return std::none_of(placed.begin(), placed.end(), [&](auto& other) { return Overlap(there, other.area); });
  };
  std::vector<vec2> ways{vec2(0)};
  for (const PlacedSign& other : placed) {
    if (std::abs(other.area.x - area.x) > 400 || std::abs(other.area.y - area.y) > 200) continue;
    ways.push_back({0, other.area.y - area.h - GAP - area.y});
    ways.push_back({0, other.area.y + other.area.h + GAP - area.y});
    ways.push_back({other.area.x - area.w - GAP - area.x, 0});
    ways.push_back({other.area.x + other.area.w + GAP - area.x, 0});
  }
  std::sort(ways.begin(), ways.end(), [](vec2 a, vec2 b) { return glm::dot(a, a) < glm::dot(b, b); });
  std::optional<vec2> offScreen;
  for (vec2 way : ways) {
    if (glm::length(way) > FURTHEST) break;
    if (!isFree(way)) continue;
    if (Hidden(area.Moved(way.x, way.y)) <= Hidden(area) + 1) return way;
    if (!offScreen) offScreen = way;
  }
  if (!offScreen) return offScreen;
  Area beyond = area.Moved(offScreen->x, offScreen->y);
  float edge = offScreen->x + std::max(0.0f, std::min(beyond.x, Ui::Get().Screen().size.x - area.w)) - beyond.x;
  for (vec2 way : ways) {
    vec2 around(edge, way.y);
    if (way.x == 0 && glm::length(around) <= FURTHEST && isFree(around) &&
        Hidden(area.Moved(around.x, around.y)) <= Hidden(area) + 1)
      return around;
  }
  return offScreen;
}

// Counted from the side where the language begins, as signs are.
Area FromStart(Area seen) {
  if (Language::IsRightToLeft()) seen.x = Ui::Get().Screen().size.x - seen.x - seen.w;
  return seen;
}

// What lies over all signs: the controls at the edges of the screen.
std::vector<PlacedSign> LyingOverSigns() {
  using enum ResourceHud::CanvasLayer;
  std::vector<PlacedSign> over;
  for (auto layer : {HUD, RESOURCES})
    for (Rect* area : MapHud::Instance->GetHudLayerGroup(layer)->Children())
      for (Rect* control : area->Children())
        if (control->object->IsActive()) over.push_back({control, 0, FromStart(control->OnCanvas())});
  return over;
}

// Whom the player looks for, and whose own sign stands below: others leave them in sight where there is room.
struct Landmark {
  const Object* owner;
  Area area;
};
std::vector<Landmark> Landmarks() {
  constexpr float BOSS_WIDTH = 0.45f;  // of his height
  constexpr float FILLED = 0.75f;      // of the place that a mission can be pressed at
  std::vector<Landmark> all;
  MapManager* map = MapManager::Instance;
  CameraView* camera = CameraView::Main();
  if (!map || !camera) return all;
  MapBossInfo* boss = map->Boss();
  if (boss && boss->Model()) {
    vec3 foot = boss->bossAnchor->Position();
    auto from = Follow::OnCanvas(*camera, foot);
    auto to = Follow::OnCanvas(*camera, {foot.x, BoundsOf(*boss->Model()).high.y, foot.z});
    float height = from && to ? from->y - to->y : 0;
    if (height > 0)
      all.push_back({boss->object, FromStart(Area::Around((*from + *to) * 0.5f, height * BOSS_WIDTH, height))});
  }
  if (CampaignMapMission* next = map->LastCampaignMission(); next && next->isAvailable && !next->isBoss)
    if (auto seen = ScreenReader::Where(*next->object))
      all.push_back({next->object, FromStart(Area::Around(seen->Middle(), seen->w * FILLED, seen->h * FILLED))});
  return all;
}
// Plates among the counters at the top, or right beside them, would pass for one more.
bool PassesForCounter(const PlacedSign& sign, const std::vector<PlacedSign>& over) {
  constexpr float BESIDE = 12, TOP = 100;
  auto* plate = dynamic_cast<const SurfaceButton*>(sign.rect);
  if (!plate || plate->look != SurfaceLook::Plate) return false;
  return std::any_of(over.begin(), over.end(), [&](const PlacedSign& counter) {
    const Area& row = counter.area;
    return row.y < TOP && row.x > Ui::Get().Screen().size.x / 2 && sign.area.y < row.Bottom() + BESIDE &&
           sign.area.Right() > row.x - BESIDE;
  });
}
// By the controls, with no room beside them.
bool IsCovered(const PlacedSign& sign, const std::vector<PlacedSign>& over) {
  return std::any_of(over.begin(), over.end(), [&](auto& control) { return Overlap(sign.area, control.area); });
}
}  // namespace

// The signs' own following is done here, so that nothing moves them afterwards.
void SignsApart::OnLateFrame() {
  std::vector<PlacedSign> signs;
  for (Rect* rect : Get<Rect>()->Children()) {
    auto* follow = rect->Get<Follow>();
    if (!follow || !rect->object->IsActive()) continue;
    follow->SetEnabled(false);
    follow->Now();
    const vec2 size = rect->Size(), corner = rect->at - size / 2.0f;
    const Area area{corner.x, corner.y, size.x, size.y};
    if (Hidden(area) < size.x * size.y) signs.push_back({rect, OrderOf(*rect->object), area});
  }
  std::stable_sort(signs.begin(), signs.end(), [](auto& a, auto& b) { return a.order < b.order; });
  std::vector<PlacedSign> placed = LyingOverSigns();
  const std::vector<PlacedSign> over = placed;
  const std::vector<Landmark> landmarks = Landmarks();
  for (PlacedSign& sign : signs) {
    std::vector<PlacedSign> all = placed;
    for (const Landmark& landmark : landmarks)
      if (landmark.owner != sign.rect->Get<Follow>()->target) all.push_back({nullptr, 0, landmark.area});
    auto way = WayOut(sign.area, all);
    if (!way) way = WayOut(sign.area, placed);
    if (way) {
      sign.rect->at += *way;
      sign.area.x += way->x;
      sign.area.y += way->y;
    }
    const bool isSeen = !PassesForCounter(sign, over) && (way || !IsCovered(sign, over));
    const float step = Step() / FADE;
    sign.rect->alpha = std::clamp(sign.rect->alpha + (isSeen ? step : -step), 0.0f, 1.0f);
    if (isSeen) placed.push_back(sign);
  }
}
