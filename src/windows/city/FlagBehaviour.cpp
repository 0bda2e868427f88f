#include "windows/city/FlagBehaviour.h"

#include "engine/files/preferences.h"
#include "engine/ui/display.h"
#include "engine/ui/motion.h"

DESCRIBE(FlagBehaviour) {
  type.Base<Component>();
  FIELDS(tweenTime, buttonsGrpTr, xBtn, xButtonImage, hiddenNews);
}

namespace {
constexpr const char* IS_FOLDED = "CityMenuIsFolded";
constexpr float CLOSED = 0.01f;  // high; 0 would be as high as what is in it
const vec3 UP(0, 0, -90);        // where the arrow points that would fold it
}  // namespace

void FlagBehaviour::OnCreate() {
  xBtn->OnClickEvent.Add(this, &FlagBehaviour::OnFlagToggleTouch);
  xButtonImage->object->SetLocalEuler(UP);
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
      if (CountNews() > known_) ShowIfClosed();
      known_ = CountNews();
      ShowHiddenNews();
    });
  });
}

// The few doors of a new player are in nobody's way.
void FlagBehaviour::ShowButton() {
  constexpr int FEW = 3;
  auto& doors = buttonsGrpTr->Children();
  auto isOpen = [](Rect* door) { return door->object->IsActiveSelf(); };
  xBtn->object->SetActive(!shown || std::count_if(doors.begin(), doors.end(), isOpen) > FEW);
}

void FlagBehaviour::ShowHiddenNews() {
  int count = shown ? 0 : CountNews();
  hiddenNews->text = count > 0 ? std::to_string(count) : "";
}

int FlagBehaviour::CountNews() const {
  int count = 0;
  for (Badge* badge : buttonsGrpTr->object->GetAllInChildren<Badge>())
    if (!badge->text.empty()) count += std::max(1, std::atoi(badge->text.c_str()));
  return count;
}

void FlagBehaviour::OnFlagToggleTouch(Object&) {
  Fold(!shown, tweenTime);
  Preferences::SetInt(IS_FOLDED, !shown);
  ShowHiddenNews();
}
// As if the player had done it: at the next start the news would be no news, and stay hidden.
void FlagBehaviour::ShowIfClosed() {
  if (!shown) OnFlagToggleTouch(*object);
}

// Folded it is still there, so that its badges go on counting.
void FlagBehaviour::Fold(bool isShown, float seconds) {
  constexpr float FADES = 0.6f;  // of the time
  shown = isShown;
  Rect& menu = *buttonsGrpTr;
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
  Tweens::RotateLocal(*xButtonImage->object, shown ? UP : -UP, seconds);
}
