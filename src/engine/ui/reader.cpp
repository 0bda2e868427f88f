/*
 * Lists what a person could read or press at this moment, with words, place and state, and finds
 * entries in that list by their words or name. Read lays the canvases out, walks each from its
 * root, sorts what it found into reading order and adds the pressable things of the scene. Find
 * and Describe both work on a fresh Read. Where looks at a single object and skips the walk.
 */
#include "engine/ui/reader.h"

#include <set>

#include "engine/render/camera.h"
#include "engine/render/collider.h"
#include "engine/ui/pressable.h"
#include "engine/ui/text_field.h"
#include "engine/ui/ui.h"
#include "engine/ui/words.h"
#include "engine/world/world.h"

namespace {
constexpr float TOO_LITTLE = 4;  // units of a control that must peep out to be seen

// What clips leave of it.
Area SeenPart(const Rect& rect) {
  // Starts with the part on the screen and cuts it by each ancestor that clips. Its own clips flag
  // does not matter, as that only limits its children.
  Ui& ui = Ui::Get();
  Area seen = rect.OnCanvas().Cut({0, 0, ui.Screen().size.x, ui.Screen().size.y});
  for (const Rect* r = rect.Parent(); r; r = r->Parent())
    if (r->clips) seen = seen.Cut(r->OnCanvas());
  return seen;
}

// Its own words first, then those of its active children in order, joined by blanks: a button with
// the labels "Buy" and "20" gives "Buy 20".
std::string WordsBelow(Rect& rect) {
  std::string words = rect.Says();
  for (Rect* child : rect.Children())
    if (child->object->IsActiveSelf())
      if (std::string more = WordsBelow(*child); !more.empty()) words += (words.empty() ? "" : " ") + more;
  return words;
}

bool Reacts(const Rect& rect) { return dynamic_cast<const PointerHandler*>(&rect) || rect.Get<PointerHandler>(); }

class Reading {
 public:
  std::vector<Seen> found;

  void Walk(Rect& rect, bool enabled) {
    // Returning here leaves out everything below as well. A component that is switched off hides
    // its branch only if it is a canvas.
    if (!rect.object->IsActiveSelf() || rect.alpha <= 0 || (!rect.IsEnabled() && dynamic_cast<Canvas*>(&rect))) return;
    // Handed down, so one ancestor that is not interactable turns off all controls beneath it.
    enabled = enabled && rect.interactable;
    Note(rect, enabled);
    for (Rect* child : rect.Children()) Walk(*child, enabled);
  }

 private:
  void Note(Rect& rect, bool enabled) {
    bool reacts = Reacts(rect);
    // A control speaks for the labels inside it. These are still walked afterwards, so a label
    // with words also gets an entry of its own.
    std::string words = dynamic_cast<Pressable*>(&rect) ? WordsBelow(rect) : rect.Says();
    if (words.empty() && !reacts) return;
    Area area = SeenPart(rect);
    if (area.w < TOO_LITTLE || area.h < TOO_LITTLE) return;
    found.push_back({std::move(words), rect.object->name, rect.GetType().name, area, reacts, enabled,
                     IsCovered(rect, area.Middle()), rect.object});
  }
  // A press there must reach the control itself, a part of it, or what it is a part of.
  static bool IsCovered(const Rect& rect, vec2 at) {
    auto hits = Ui::Get().HitsAt(at);
    // Where nothing takes a press, nothing lies in the way either.
    if (hits.empty()) return false;
    const Object& top = *hits.front()->object;
    return !top.IsChildOf(*rect.object) && !rect.object->IsChildOf(top);
  }
};

// The box around what the camera sees of it; none when it is behind the camera or beside the screen.
std::optional<Area> SeenPart(const Collider& collider, const CameraView& camera) {
  const vec2 screen = Ui::Get().Screen().size;
  Collider::Shape shape = collider.GetShape();
  // Starts the wrong way round, so that the first corner sets both ends.
  vec2 low = screen * 1e6f, high = -low;
  for (int corner = 0; corner < 8; ++corner) {
    // The three bits of the number choose the signs: corner 5 is 101 in binary, which gives x and
    // z the positive side and y the negative.
    vec3 half = shape.half + shape.radius, side(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
    vec3 seen = camera.WorldToViewport(shape.at + shape.turn * (half * side));
    // A single corner behind the camera is enough to give up, since its projection would spoil the
    // box.
    if (seen.z <= 0) return {};
    vec2 at = vec2(seen.x, 1 - seen.y) * screen;
    low = glm::min(low, at), high = glm::max(high, at);
  }
  Area area = Area{low.x, low.y, high.x - low.x, high.y - low.y}.Cut({0, 0, screen.x, screen.y});
  return area.w < TOO_LITTLE || area.h < TOO_LITTLE ? std::nullopt : std::optional(area);
}

// What a person can press in the scene itself.
void ReadScene(std::vector<Seen>& all) {
  CameraView* camera = CameraView::Main();
  if (!camera) return;
  std::set<const Object*> known;
  for (Collider* collider : World::Get().FindAll<Collider>()) {
    Object* o = collider->object;
    while (o && !o->Get<PointerHandler>()) o = o->Parent();
    // The handler may sit on an ancestor of several colliders; the set lets it be listed only
    // once.
    if (!o || !known.insert(o).second) continue;
    auto area = SeenPart(*collider, *camera);
    if (!area) continue;
    // Copies made at run time carry this ending: "Forge(Clone)" is listed as "Forge". Without it
    // find gives npos and the name stays whole.
    std::string name = o->name.substr(0, o->name.find("(Clone)"));
    // Asks who would really get a press at the middle of the box; interface above it or another
    // thing in front makes it covered.
    bool covered = Pointers::Get().TargetAt(Ui::Get().ToPixel(area->Middle())) != o;
    all.push_back({"", std::move(name), "Thing", *area, true, true, covered, o});
  }
}

// Changes only the letters A to Z, so the bytes of other UTF-8 characters stay intact.
std::string Folded(std::string_view text) {
  std::string folded(text);
  for (char& c : folded) c = char(c >= 'A' && c <= 'Z' ? c + 32 : c);
  return folded;
}
}  // namespace

std::vector<Seen> ScreenReader::Read() {
  // The areas are read from the layout, so it has to be up to date first.
  Ui::Get().LayOut();
  auto canvases = Ui::Get().Canvases();
  std::vector<Seen> all;
  for (size_t i = canvases.size(); i-- > 0;) {
    // A canvas inside another is reached by the walk through its parent and would otherwise be
    // listed twice.
    if (canvases[i]->Parent() || !canvases[i]->object->IsActive()) continue;
    Reading reading;
    reading.Walk(*canvases[i], true);
    // By lines of about a text's height, each from its start.
    std::stable_sort(reading.found.begin(), reading.found.end(), [](const Seen& a, const Seen& b) {
      int lineA = int(a.area.Middle().y / 24), lineB = int(b.area.Middle().y / 24);
      return lineA != lineB              ? lineA < lineB
             : Language::IsRightToLeft() ? a.area.Right() > b.area.Right()
                                         : a.area.x < b.area.x;
    });
    std::move(reading.found.begin(), reading.found.end(), std::back_inserter(all));
  }
  ReadScene(all);
  return all;
}

std::optional<Seen> ScreenReader::Find(std::string_view wanted) {
  std::string folded = Folded(wanted);
  std::optional<Seen> best;
  int bestRank = 0;
  for (Seen& seen : Read()) {
    std::string words = Folded(seen.words);
    int rank = seen.words == wanted || seen.name == wanted      ? 4
               : words == folded || Folded(seen.name) == folded ? 3
               : words.starts_with(folded)                      ? 2
               : words.find(folded) != std::string::npos        ? 1
                                                                : 0;
    if (rank == 0) continue;
    // The kind of match outweighs the three flags, which add up to 7 at most: a mere beginning
    // with all of them reaches 23, an equal word with none still has 24. The flags decide between
    // equal matches, being uncovered first.
    rank = rank * 8 + (seen.covered ? 0 : 4) + (seen.reacts ? 2 : 0) + (seen.enabled ? 1 : 0);
    // On a tie the earlier one in reading order stays.
    if (rank <= bestRank) continue;
    bestRank = rank;
    best = std::move(seen);
  }
  return best;
}

// A rectangle is measured by what clips leave of it, anything else by the box of its own collider
// or one among its children. None means inactive, out of sight or too small to be seen.
std::optional<Area> ScreenReader::Where(const Object& thing) {
  if (!thing.IsActive()) return {};
  if (Rect* rect = thing.Get<Rect>()) {
    Ui::Get().LayOut();
    Area area = SeenPart(*rect);
    return area.w < TOO_LITTLE || area.h < TOO_LITTLE ? std::nullopt : std::optional(area);
  }
  CameraView* camera = CameraView::Main();
  Collider* collider = thing.Get<Collider>();
  if (!collider) collider = thing.GetInChildren<Collider>();
  return camera && collider ? SeenPart(*collider, *camera) : std::nullopt;
}

// One line for each entry, such as: Thing Forge at 400,300, covered. The numbers are the middle of
// the seen part on the canvas, with fractions cut off.
std::string ScreenReader::Describe() {
  std::string text;
  for (const Seen& seen : Read()) {
    text += seen.kind + " " + seen.name;
    if (!seen.words.empty()) text += " \"" + seen.words + "\"";
    text += " at " + std::to_string(int(seen.area.Middle().x)) + "," + std::to_string(int(seen.area.Middle().y));
    if (!seen.enabled) text += ", off";
    if (seen.covered) text += ", covered";
    text += "\n";
  }
  return text;
}
