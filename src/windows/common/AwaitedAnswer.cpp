/*
 * Covers a pressed button from the moment of the press, but draws its veil and turning ring only
 * once the wait has lasted a while. It goes when the answer comes, when time runs out or when its
 * page is left.
 */
#include "windows/common/AwaitedAnswer.h"

#include "engine/paint/theme.h"
#include "engine/world/world.h"
#include "windows/common/popups/ErrorMessageManager.h"

DESCRIBE(AwaitedAnswer) { type.Base<Pressable>(); }

AwaitedAnswer& AwaitedAnswer::LieOver(Object& pressed) {
  return World::Get().Create("AwaitedAnswer", &pressed).Add<AwaitedAnswer>();
}

AwaitedAnswer::Taker<std::function<void()>> AwaitedAnswer::To(Object& pressed) {
  return To(pressed, std::function<void()>([] {}));
}

void AwaitedAnswer::OnCreate() {
  Pressable::OnCreate();
  anchor = {{0, 0}, {1, 1}, {0.5f, 0.5f}};
  floats = inFront = true;
  since_ = GetClock().time;
}

// Not at once: the answer itself may have turned the page, and is heard after that.
void AwaitedAnswer::OnDisable() {
  constexpr float A_MOMENT = 0.01f;
  Pressable::OnDisable();
  object->Destroy(A_MOMENT);
}

void AwaitedAnswer::Draw(DrawContext& on) {
  if (!IsSeen()) return;
  constexpr float RADIUS = 18, WIDTH = 5, SWEEP = 270, A_SECOND = 360;  // degrees
  Colour veil = on.surface->top.Faded(0.85f);
  on.painter.Box(on.area, {.radius = Theme::Get().sizes.buttonRadius, .top = veil, .bottom = veil});
  // One turn a second: at 2.25 seconds 810 degrees become 90. The remainder is taken before the
  // cast, so a long-running clock costs no precision.
  float from = float(std::fmod(GetClock().time * A_SECOND, 360));
  on.painter.Ring(on.area.Middle(), std::min(RADIUS, on.area.h * 0.3f), WIDTH, on.surface->text, from, from + SWEEP);
}

bool AwaitedAnswer::IsDone(bool works, const std::string& why) {
  // An answer that never came arrives as false with no reason, and is told as a connection error.
  ErrorMessageManager::ShowRefusal(works, why.empty() ? "GENERAL_CONNECTION_ERROR" : why);
  return works;
}
