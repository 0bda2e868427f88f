#include "windows/city/FlagBehaviour.h"

#include "engine/files/preferences.h"
#include "engine/ui/display.h"
#include "engine/ui/motion.h"

DESCRIBE(FlagBehaviour) {
  type.Base<Component>();
  FIELDS(tweenTime, buttonsGrpTr, doors, notices, xBtn, xButtonImage, hiddenNews);
}

namespace {
constexpr const char* IS_FOLDED = "CityMenuIsFolded";
constexpr const char* MOST_DOORS = "CityDoorsKnown";  // that were ever there at once
constexpr float CLOSED = 0.01f;                       // high; 0 would be as high as what is in it
const vec3 UP(0, 0, -90);                             // where the arrow points that would fold it

int CountOpen(Rect& doors) {
  return int(std::ranges::count_if(doors.Children(), [](Rect* door) { return door->object->IsActiveSelf(); }));
}
// One that the player never had: those of events come and go, and late where the server is slow.
bool HasNewDoor(Rect& doors) {
  int open = CountOpen(doors);
  if (open <= Preferences::GetInt(MOST_DOORS)) return false;
  Preferences::SetInt(MOST_DOORS, open);
  return true;
}
int CountOnBadges(const Rect& doors) {
  int count = 0;
  for (Badge* badge : doors.object->GetAllInChildren<Badge>())
    if (!badge->text.empty()) count += std::max(1, std::atoi(badge->text.c_str()));
  return count;
}

// Folded it is still there, so that its badges go on counting.
void FoldUp(Rect& menu, bool shown, float seconds) {
  constexpr float FADES = 0.6f;  // of the time
  Tweens::Kill(menu);
  menu.touch = shown ? Touch::Through : Touch::None;
  float from = menu.size.y == 0 ? menu.Size().y : menu.size.y;
  menu.size.y = 0;
  menu.LayOut();
  float to = shown ? menu.Size().y : CLOSED;
  menu.size.y = from;
  Timeline line(menu);
  line.Append(Motion::Resize(menu, {menu.size.x, to}, seconds).Easing(shown ? Ease::OutCubic : Ease::InCubic));
  line.Insert(shown ? seconds * (1 - FADES) : 0, Motion::Fade(menu, shown ? 1 : 0, seconds * FADES));
  if (shown) line.Call([&menu] { menu.size.y = 0; });
}
}  // namespace

void FlagBehaviour::OnCreate() {
  xBtn->OnClickEvent.Add(this, &FlagBehaviour::OnFlagToggleTouch);
  xButtonImage->object->SetLocalEuler(UP);
  besideDoors_ = notices->at.x;
}

void FlagBehaviour::OnEnable() {
  constexpr float COUNTED = 2;  // seconds until all badges know what they have to say
  if (Preferences::GetInt(IS_FOLDED) != 0) Fold(false, 0);
  ShowButton();
  After(COUNTED, [this] {
    if (known_ < 0) known_ = CountNews();
    ShowHiddenNews();
    Every(1, [this] {
      ShowButton();
      if (HasNewDoor(*doors) || CountNews() > known_) ShowIfClosed();
      known_ = CountNews();
      ShowHiddenNews();
    });
  });
}

// The few doors of a new player are in nobody's way.
void FlagBehaviour::ShowButton() {
  constexpr int FEW = 3;
  xBtn->object->SetActive(!shown || CountOpen(*buttonsGrpTr) > FEW);
}

void FlagBehaviour::ShowHiddenNews() {
  int count = shown ? 0 : CountOnBadges(*buttonsGrpTr) + CountOnBadges(*doors);
  hiddenNews->text = count > 0 ? std::to_string(count) : "";
}

// What waits behind the doors returns every day, and unfolds nothing.
int FlagBehaviour::CountNews() const { return CountOnBadges(*buttonsGrpTr); }

void FlagBehaviour::OnFlagToggleTouch(Object&) {
  Fold(!shown, tweenTime);
  Preferences::SetInt(IS_FOLDED, !shown);
  ShowHiddenNews();
}
// As if the player had done it: at the next start the news would be no news, and stay hidden.
void FlagBehaviour::ShowIfClosed() {
  if (!shown) OnFlagToggleTouch(*object);
}

bool FlagBehaviour::HasFoldedAway(const std::string& door) const {
  return !shown && (doors->object->Find(door, false) || buttonsGrpTr->object->Find(door, false));
}

void FlagBehaviour::Fold(bool isShown, float seconds) {
  shown = isShown;
  FoldUp(*buttonsGrpTr, shown, seconds);
  FoldUp(*doors, shown, seconds);
  Motion::Move(*notices, {shown ? besideDoors_ : 0, notices->at.y}, seconds);
  Tweens::RotateLocal(*xButtonImage->object, shown ? UP : -UP, seconds);
}
