/*
 * Finds the thing a lesson points at by reading the screen, and tells where it is seen. Find sorts
 * the request by its first sign: places in the arena and whole places have their own search, while
 * the rest is ranked by Fits over all that can be pressed. The arena has no controls, so one
 * ArenaPlace object stands in for a cell or a fighter, and Where asks it instead of the
 * ScreenReader. Find and WhereToPress read the screen under TutorialHelper::Lifted, so that what
 * the trainer holds back still counts as pressable.
 */
#include "tutorials/TutorialTarget.h"

#include "engine/render/camera.h"
#include "engine/ui/follow.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "engine/ui/ui.h"
#include "engine/ui/words.h"
#include "engine/world/world.h"
#include "rules/city/Building.h"
#include "rules/fight/AbstractFighter.h"
#include "rules/fight/QevGrid.h"
#include "rules/map/MapMission.h"
#include "rules/matches/CombatManager.h"
#include "tutorials/TutorialHelper.h"
#include "tutorials/TutorialSubjects.h"
#include "windows/city/FlagBehaviour.h"
#include "windows/fight/playing/SkillCombatInfo.h"
#include "windows/gladiators/equipment/FighterDetailItemSelect.h"

namespace {
// 2 for the very thing, 1 for words that only begin so, such as those with a number behind them.
int Fits(const Seen& seen, const std::string& what) {
  // An instance may bear "(Clone)" behind its name, which lessons leave out.
  std::string name = seen.name.substr(0, seen.name.find("(Clone)"));
  if (what.starts_with('#')) {
    std::string words = TutorialSubjects::Named(what);
    if (words.empty() || name == "rename") return 0;  // it bears his name, too
    // Here the words are an item's id, which the row knows; of all that the row holds, only its
    // border counts.
    if (what == "#weapon") {
      auto* row = seen.object->GetInParents<FighterDetailItemSelect>();
      return row && name == "border" && row->Bears(words) ? 2 : 0;
    }
    return name == words || seen.words.starts_with(words) ? 2 : 0;
  }
  if (what.starts_with('%')) {
    auto* skill = seen.object->Get<SkillCombatInfo>();
    return skill && skill->Skill && skill->Skill->name == what.substr(1) ? 2 : 0;
  }
  if (what.ends_with('~')) {  // of several, the one that the camera flies to
    const MapMission* mission = TutorialSubjects::MissionOnMap(what);
    return mission && name == mission->object->name ? 1 : 0;
  }
  // Several icons may have the same name, so the building over which one floats decides.
  if (const size_t slash = what.find('/'); slash != what.npos) {
    const Follow* floating = seen.object->Get<Follow>();
    const Building* below = TutorialSubjects::StandingBuilding(what.substr(slash + 1));
    return name == what.substr(0, slash) && floating && below && floating->target == below->object ? 2 : 0;
  }
  if (!what.starts_with('@')) return name == what ? 2 : 0;
  std::string words = Words::Key(what.substr(1)).Get();
  return seen.words == words ? 2 : seen.words.starts_with(words) ? 1 : 0;
}

bool CanBePressed(const Seen& seen) { return seen.reacts && seen.enabled && !seen.covered; }

int Depth(const Object* o) {
  int depth = 0;
  for (; o; o = o->Parent()) ++depth;
  return depth;
}
// Of what holds them both: the deeper, the nearer are they to each other.
int SharedDepth(const Object& a, const Object& b) {
  // Climbs from a until b lies below as well. With a window at depth 1, a list at 2 and rows at 3,
  // a label and a button of one row share 3, those of different rows only 2. Without a common
  // parent the result is 0.
  const Object* o = &a;
  while (o && !b.IsChildOf(*o)) o = o->Parent();
  return Depth(o);
}

// Something to point at where the arena has no control: a cell, or whoever stands there.
class ArenaPlace : public Component {
 public:
  Ref<Object> follows;
  vec2 size{0};
  DESCRIBED_CLASS(ArenaPlace)

  static Object* At(vec3 place, vec2 size, Object* follows) {
    // One object serves for every place, so a later call also moves what an earlier one returned.
    static Ref<ArenaPlace> shown;
    if (!shown) shown = World::Get().Create("lesson's place").Add<ArenaPlace>();
    shown->object->SetPosition(place);
    shown->size = size;
    shown->follows = follows;
    return shown->object;
  }
  std::optional<Area> Seen() const {
    CameraView* camera = CameraView::Main();
    // A fighter is followed as he moves, at a point 1.4 above his position; a cell stays where At
    // has put it.
    vec3 place = follows ? follows->Position() + vec3(0, 1.4f, 0) : object->Position();
    auto at = camera ? Follow::OnCanvas(*camera, place) : std::nullopt;
    return at ? std::optional(Area::Around(*at, size.x, size.y)) : std::nullopt;
  }
};
DESCRIBE(ArenaPlace) { type.Base<Component>(); }

// The open cell that lies most in the middle of all.
Object* FindCell(const CombatManager& combat) {
  std::vector<vec3> open;
  vec3 middle(0);
  for (const QevGridCell* cell : combat.Arena.Grid->Cells())
    if (combat.placeFighterState.WhyNotHere(cell->hexCoord).empty())
      open.push_back(QevGrid::GetPosition(cell->hexCoord)), middle += open.back();
  // Without an open cell there is no middle, and the division below would be by zero.
  if (open.empty()) return nullptr;
  middle /= float(open.size());
  // For cells at 0, 1 and 5 on a line the middle is 2, so the one at 1 is taken.
  auto best = std::min_element(open.begin(), open.end(),
                               [&](vec3 a, vec3 b) { return glm::distance(a, middle) < glm::distance(b, middle); });
  return ArenaPlace::At(*best, {110, 70}, nullptr);
}

// "*cell" has an answer only while fighters are being placed. Otherwise it is the living fighter
// nearest to the first of the player's own; for "*gladiator" that is the first himself while he
// lives.
Object* FindInArena(const std::string& what) {
  CombatManager* combat = CombatManager::Instance;
  if (!combat || !combat->Arena.Grid) return nullptr;
  if (what == "*cell") return combat->IsIn(combat->placeFighterState) ? FindCell(*combat) : nullptr;
  auto own = combat->GetFighters(true), all = combat->GetFighters(what == "*gladiator");
  // Only the list of candidates loses its dead: the first of own still serves to measure from when
  // he has fallen.
  std::erase_if(all, [](AbstractFighter* f) { return f->IsDead(); });
  if (all.empty() || own.empty()) return nullptr;
  auto away = [&](AbstractFighter* f) { return glm::distance(f->object->Position(), own[0]->object->Position()); };
  AbstractFighter* nearest =
      *std::min_element(all.begin(), all.end(), [&](auto* a, auto* b) { return away(a) < away(b); });
  return ArenaPlace::At(nearest->object->Position(), {110, 150}, nearest->object);
}

// Climbs from each thing that can be pressed to a parent of that name, so a place in which nothing
// can be pressed is not found. The area returned is that of the whole place.
std::optional<Seen> FindPlace(std::string_view name) {
  for (const Seen& seen : ScreenReader::Read())
    for (Object* o = CanBePressed(seen) ? seen.object.Get() : nullptr; o; o = o->Parent())
      if (auto area = o->name == name ? TutorialTarget::Where(*o) : std::nullopt)
        return Seen{"", o->name, "Place", *area, true, true, false, o};
  return {};
}
}  // namespace

std::optional<Seen> TutorialTarget::Find(const std::string& what, const std::string& beside) {
  // Must last until the screen has been read; its end puts the trainer's restrictions back.
  TutorialHelper::Lifted lifted;
  if (what.starts_with('*')) {
    Object* place = FindInArena(what);
    auto area = place ? Where(*place) : std::nullopt;
    // Behind a control nobody could press it: the camera is still on its way.
    if (area && !Ui::Get().HitsAt(area->Middle()).empty()) return {};
    return area ? std::optional(Seen{"", what, "Place", *area, true, true, false, place}) : std::nullopt;
  }
  if (what.starts_with('[')) return FindPlace(std::string_view(what).substr(1, what.size() - 2));
  std::vector<Seen> all = ScreenReader::Read();
  const Object* row = nullptr;
  if (!beside.empty()) {
    int best = 0;
    // What marks the row may be a plain label: it has to be uncovered, but need not take a press.
    for (const Seen& seen : all)
      if (int fits = seen.covered ? 0 : Fits(seen, beside); fits > best) best = fits, row = seen.object;
    if (!row) return {};
  }
  const bool wantsLast = what.ends_with('$');
  const std::string name = what.substr(0, what.size() - wantsLast);
  // Equal ranks go to whichever comes first, so turning the list round makes that the last one.
  // The row has been chosen by then and is not affected.
  if (wantsLast) std::reverse(all.begin(), all.end());
  std::optional<Seen> found;
  int best = 0;
  for (Seen& seen : all) {
    constexpr int DEEPEST = 1000;
    int fits = CanBePressed(seen) ? Fits(seen, name) : 0;
    // Without a row, an exact match has 2000 and a mere beginning 1000. With one, only nearness to
    // the row counts, and a thing that shares no parent with it gets 0 and is passed over.
    int rank = fits ? (row ? SharedDepth(*row, *seen.object) : DEEPEST * fits) : 0;
    if (rank <= best) continue;
    best = rank;
    found = std::move(seen);
  }
  return found;
}

// Item rows are tried before cards, which are known by a text that equals the name. The first
// match ends the search, and subjects without "#" scroll nothing.
void TutorialTarget::ScrollTo(const std::string& what) {
  const std::string name = what.starts_with('#') ? TutorialSubjects::Named(what) : "";
  if (name.empty()) return;
  for (auto* row : World::Get().FindAll<FighterDetailItemSelect>())
    if (ScrollView* list = row->Bears(name) ? row->object->GetInParents<ScrollView>() : nullptr)
      return list->Show(*row->Get<Rect>());
  for (ScrollView* list : World::Get().FindAll<ScrollView>())
    for (Text* text : list->object->GetAllInChildren<Text>())
      if (auto* card = text->text.Get() == name ? text->object->GetInParents<Pressable>() : nullptr)
        return list->Show(*card);
}

bool TutorialTarget::IsFoldedAway(const std::string& what) {
  const auto* menu = World::Get().Find<FlagBehaviour>();
  return menu && menu->HasFoldedAway(what);
}
void TutorialTarget::Unfold(const std::string& what) {
  // IsFoldedAway is true only when the menu exists, so the second Find needs no test.
  if (IsFoldedAway(what)) World::Get().Find<FlagBehaviour>()->ShowIfClosed();
}

std::optional<Area> TutorialTarget::WhereToPress(const Object& target) {
  auto at = Where(target);
  // A place in the arena has no Rect, and a thing with its own handler takes the press itself;
  // neither needs a look at what is inside.
  if (!at || !target.Get<Rect>() || target.Get<PointerHandler>()) return at;
  TutorialHelper::Lifted lifted;
  for (const Seen& seen : ScreenReader::Read())
    if (CanBePressed(seen) && seen.object->IsChildOf(target)) return seen.area;
  return at;
}

std::optional<Area> TutorialTarget::Where(const Object& target) {
  if (auto* place = target.Get<ArenaPlace>()) return place->Seen();
  return ScreenReader::Where(target);
}
