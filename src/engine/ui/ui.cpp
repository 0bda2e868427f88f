/*
 * Lays out the canvases, draws them and finds what lies under a point, all in canvas units.
 * Drawing and hit tests start with a layout, which alternates with resize hooks until a round
 * changes nothing or the rounds run out. Both then walk the same tree with the same poses, drawing
 * from the bottom up and collecting hits from the top down.
 */
#include "engine/ui/ui.h"

#include "engine/input/pointer.h"
#include "engine/paint/theme.h"
#include "engine/render/screen.h"
#include "engine/ui/pose.h"
#include "engine/ui/words.h"

namespace {
constexpr vec2 SMALLEST{1280, 720};
constexpr Margins EDGES{24, 14, 24, 16};
// Resize hooks may ask for another layout; a pair that never agrees must not stop the game.
constexpr int MOST_ROUNDS = 4;
// Shadows, badges and halos jut out of their rectangle by less than this.
constexpr float OVERHANG = 48;
}  // namespace

Ui& Ui::Get() { return World::Get().System<Ui>(); }

Ui::Ui(World& world) {
  world.onLayout.Add(this, &Ui::LayOut);
  world.System<Pointers>();  // canvases react to hands
  SetScreen(int(SMALLEST.x), int(SMALLEST.y));
}

void Ui::SetScreen(int width, int height, const Margins& cutOuts) {
  Screen::Assume(width, height);
  // At least 1 pixel each way, or a size of 0 would make the scale 0 and the next line divide by
  // it.
  screen_.pixels = glm::max(vec2(width, height), vec2(1));
  // The smaller ratio wins, so that both sides fit: 1920 x 1200 gives min(1.5, 1.67) = 1.5 and a
  // canvas of 1280 x 800.
  screen_.scale = std::min(screen_.pixels.x / SMALLEST.x, screen_.pixels.y / SMALLEST.y);
  screen_.size = screen_.pixels / screen_.scale;
  // Cut-outs come in pixels, the least margins in canvas units. At scale 1.5 a cut-out of 60
  // becomes 40 and beats 24; one of 30 becomes 20 and yields to it.
  auto edge = [&](float cutOut, float least) { return std::max(cutOut / screen_.scale, least); };
  float left = edge(cutOuts.start, EDGES.start), top = edge(cutOuts.top, EDGES.top);
  screen_.safe = {left, top, screen_.size.x - left - edge(cutOuts.end, EDGES.end),
                  screen_.size.y - top - edge(cutOuts.bottom, EDGES.bottom)};
}

const std::vector<Canvas*>& Ui::Canvases() {
  // Stable, so that canvases of equal order keep their places among each other instead of
  // flickering.
  std::stable_sort(canvases_.begin(), canvases_.end(), [](Canvas* a, Canvas* b) { return a->order < b->order; });
  return canvases_;
}

namespace {
bool IsShownRoot(const Canvas& canvas) { return canvas.IsAlive() && canvas.IsActiveAndEnabled() && !canvas.Parent(); }
}  // namespace

bool Ui::LayOutOnce() {
  bool anew = language_ != Language::Version();
  language_ = Language::Version();
  bool changed = false;
  for (Canvas* canvas : canvases_) {
    // Hidden canvases too: the new version is already stored, so no later pass would notice the
    // change for them.
    if (anew && canvas->IsAlive()) canvas->Forget();
    if (!IsShownRoot(*canvas)) continue;
    canvas->shown_ = true;
    Area whole{0, 0, screen_.size.x, screen_.size.y};
    if (!canvas->Refresh() && canvas->place_ == whole) continue;
    canvas->Settle(whole);
    changed = true;
  }
  return changed;
}

void Ui::LayOut() {
  // A hook that asks for a layout comes back here at once; the running loop takes up its changes
  // in the next round.
  if (layingOut_) return;
  layingOut_ = true;
  for (int round = 0; round < MOST_ROUNDS && LayOutOnce(); ++round) RunResizeHooks();
  layingOut_ = false;
}

void Ui::RunResizeHooks() {
  // The list is emptied first, so that what is resized by a hook goes into a new one and waits for
  // the next round.
  for (auto& rect : std::exchange(resized_, {})) {
    if (!rect) continue;
    Ref<Object> object = rect->object;
    // A hook may destroy the object or add components, hence the check of the reference at each
    // turn and the index instead of an iterator.
    for (size_t i = 0; object && i < object->Components().size(); ++i) {
      Component& c = *object->Components()[i];
      if (c.created_ && c.IsAlive()) c.Guard("OnResize", [&] { c.OnResize(); });
    }
  }
}

// What a rect hands down. DrawTree changes its own copy, so siblings and parents are not affected.
struct Ui::Drawing {
  Painter& painter;
  const Fill* surface;
  bool disabled;
  std::optional<Area> clip;  // while nothing is turned or scaled
};

void Ui::Draw(Painter& painter, const Canvas* only) {
  LayOut();
  painter.SetRightToLeft(Language::IsRightToLeft());
  for (Canvas* canvas : Canvases())
    if (IsShownRoot(*canvas) && (!only || canvas == only))
      DrawTree(*canvas, {0, 0}, {painter, &Theme::Get().fills.foot, false, {}});
}

void Ui::DrawTree(Rect& rect, vec2 origin, const Drawing& around) {
  if (!rect.shown_) return;
  // A disabled canvas hides its whole tree; another disabled rect only skips its own drawing, and
  // its children still appear.
  if (rect.alpha <= 0 || (!rect.IsEnabled() && dynamic_cast<Canvas*>(&rect))) return;
  Area area = rect.place_.Moved(origin.x, origin.y);
  Rect::Pose pose = rect.GetPose();
  Drawing on = around;
  if (!pose.IsPlain()) {
    // Below a pose, areas and the outer clip no longer share coordinates, so nothing is skipped
    // until a rect further down sets a clip of its own.
    on.clip.reset();
    on.painter.PushPose(area.Middle(), pose.scale, pose.degrees, pose.shift);
  } else if (on.clip && area.w > 0 && area.h > 0) {
    // With a clip that ends at x = 500, a rect at 540 is still drawn, as its reach starts at 492;
    // one at 560 is skipped with all its children. Nothing has been pushed yet, so returning needs
    // no pop.
    Area reach = area.Inset(-OVERHANG);
    if (reach.Right() < on.clip->x || reach.x > on.clip->Right() || reach.Bottom() < on.clip->y ||
        reach.y > on.clip->Bottom())
      return;
  }
  if (rect.alpha < 1) on.painter.PushFade(rect.alpha);
  on.disabled = on.disabled || !rect.interactable;

  // Made before the own surface is set: a rect is drawn on the surface around it, its children on
  // its own.
  DrawContext context{on.painter, area, on.surface, on.disabled};
  bool drawsItself = rect.IsEnabled();
  drawn_ = &rect;
  if (drawsItself) rect.Draw(context);
  if (const Fill* own = rect.GetSurface()) on.surface = own;
  if (rect.clips) {
    // Only the children are clipped; Draw comes before the push and DrawOver after the pop.
    on.painter.PushClip(area, rect.clipRadius);
    on.clip = area;
  }
  for (bool front : {false, true})
    for (Rect* child : rect.children_)
      if (child->inFront == front) DrawTree(*child, {area.x, area.y}, on);
  if (rect.clips) on.painter.PopClip();
  // Set again, because drawing the children has cleared it.
  drawn_ = &rect;
  if (drawsItself) rect.DrawOver(context);
  drawn_ = nullptr;

  // The pops must mirror the pushes: clip, fade, pose.
  if (rect.alpha < 1) on.painter.PopFade();
  if (!pose.IsPlain()) on.painter.PopPose();
}

std::vector<Rect*> Ui::HitsAt(vec2 point) {
  LayOut();
  std::vector<Rect*> found;
  auto& canvases = Canvases();
  for (size_t i = canvases.size(); i-- > 0;)
    if (IsShownRoot(*canvases[i])) Hits(*canvases[i], point, {0, 0}, found);
  return found;
}

// Visits in the reverse of the drawing order: front children, then the others, the last sibling
// first, and the rect itself after them. So the uppermost hit comes first in the list.
void Ui::Hits(Rect& rect, vec2 point, vec2 origin, std::vector<Rect*>& found) {
  if (!rect.shown_) return;
  if (rect.touch == Touch::None || rect.alpha <= 0 || (!rect.IsEnabled() && dynamic_cast<Canvas*>(&rect))) return;
  Area area = rect.place_.Moved(origin.x, origin.y);
  Rect::Pose pose = rect.GetPose();
  pose.middle = area.Middle();
  // Takes the pose back from the point instead of applying it to the areas. The children get the
  // changed point, so nested poses are undone one by one.
  point = pose.Undo(point);
  // Outside a clipping rect its children cannot be hit, but the rect itself is still tested below
  // with its touch area.
  if (!rect.clips || area.Contains(point)) {
    auto& children = rect.children_;
    for (bool front : {true, false})
      for (size_t i = children.size(); i-- > 0;)
        if (children[i]->inFront == front) Hits(*children[i], point, {area.x, area.y}, found);
  }
  if (rect.touch == Touch::Solid && rect.IsEnabled() && rect.TouchArea(area).Contains(point)) found.push_back(&rect);
}
