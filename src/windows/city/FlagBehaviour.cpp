#include "windows/city/FlagBehaviour.h"

#include "engine/ui/display.h"
#include "engine/ui/motion.h"

DESCRIBE(FlagBehaviour) {
  type.Base<Component>();
  FIELDS(tweenTime, buttonsGrpTr, xBtn, achievements, xButtonImage, chat);
}

namespace {
constexpr float CLOSED = 0.01f;  // high; 0 would be as high as what is in it
const vec3 CROSS(0, 0, -45);     // which the plus becomes, to fold it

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
  line.Append(Motion::Resize(menu, {menu.size.x, to}, seconds).Easing(shown ? Ease::OutBack : Ease::InBack));
  line.Insert(shown ? seconds * (1 - FADES) : 0, Motion::Fade(menu, shown ? 1 : 0, seconds * FADES));
  if (shown) line.Call([&menu] { menu.size.y = 0; });
}
}  // namespace

void FlagBehaviour::OnCreate() {
  xBtn->OnClickEvent.Add(this, &FlagBehaviour::OnFlagToggleTouch);
  achievements->OnClickEvent.Add(this, &FlagBehaviour::OnFlagToggleTouch);
}

void FlagBehaviour::OnEnable() { Fold(shown, 0); }

void FlagBehaviour::OnFlagToggleTouch(Object&) { Fold(!shown, tweenTime); }
void FlagBehaviour::ShowIfClosed() {
  if (!shown) Fold(true, tweenTime);
}

bool FlagBehaviour::HasFoldedAway(const std::string& door) const {
  return !shown && buttonsGrpTr->object->Find(door, false);
}

void FlagBehaviour::Fold(bool isShown, float seconds) {
  shown = isShown;
  FoldUp(*buttonsGrpTr, shown, seconds);
  Tweens::RotateLocal(*xButtonImage->object, shown ? CROSS : vec3(0), seconds);
  constexpr float GOES = 0.1f, COMES = 0.4f;
  if (seconds <= 0 || !IsActiveAndEnabled()) return chat->SetActive(!shown);  // nobody sees it turn
  After(shown ? GOES : COMES, [this] { chat->SetActive(!shown); });
}
