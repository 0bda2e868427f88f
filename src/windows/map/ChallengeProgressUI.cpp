/*
 * Keeps a row of helmets that fills up as challenges are won and empties when a new one comes. The
 * counter changes at once while the pictures follow later, through routines and flights, so the
 * two differ as long as a helmet is in the air. Both public animations return their length in
 * seconds, by which a caller can time what comes next. Initialize has to come first, as it sets
 * the length of the row.
 */
#include "windows/map/ChallengeProgressUI.h"

#include "core/effects/ParticleSystemManager.h"
#include "core/sound/SoundManager.h"
#include "engine/base/log.h"
#include "engine/ui/follow.h"
#include "windows/common/displays/Lights.h"
#include "windows/common/floats/FlyingIcon.h"
#include "windows/common/tooltips/QevTooltipButton.h"

DESCRIBE(ChallengeProgressUI) {
  type.Base<Component>();
  FIELDS(helmetsIcons);
}

namespace {
constexpr const char* HELMET = "helmet";
constexpr float HELMET_SIZE = 64, RISE = 90;
constexpr float FLIP = 0.34f, PAUSE = 0.2f, FLIGHT = 0.5f, SWELL = 0.28f;
constexpr float FLIGHT_TO_CHALLENGE = 0.2f;

// A place that has no point on the canvas becomes its origin.
vec2 OnScreen(vec3 place) { return Follow::OnCanvas(*CameraView::Main(), place).value_or(vec2(0)); }
void Sound(const char* name) { SoundManager::PlayUI(name); }
}  // namespace

void ChallengeProgressUI::Initialize(int maxIcons, int enabledIcons) {
  enabledIconsCounter = enabledIcons;
  helmetsIcons.Resize(maxIcons);
  if (auto* about = object->GetInChildren<ChallengeTooltipButton>(true)) about->quantity = maxIcons;
  // Compares with the length of the row, so it must follow Resize.
  CheckSize();
  ConfigureIcons(enabledIconsCounter);
}

bool ChallengeProgressUI::CheckSize() {
  if (enabledIconsCounter <= helmetsIcons.Count()) return true;
  Log::Error(
      "[ERROR] Current counter {0} is major than the maximum allowed {1}. Fixing it reducing counter to max allowed "
      "size",
      enabledIconsCounter, helmetsIcons.Count());
  enabledIconsCounter = helmetsIcons.Count();
  return false;
}

void ChallengeProgressUI::ConfigureIcons(int quantity) {
  for (int i = 0; i < helmetsIcons.Count(); ++i) {
    helmetsIcons[i].grey = i < quantity ? 0 : 1;
    helmetsIcons[i].alpha = i < quantity ? 1 : 0.35f;
  }
}

vec2 ChallengeProgressUI::PlaceOf(int slot) const { return helmetsIcons[slot].OnCanvas().Middle(); }

float ChallengeProgressUI::IncreaseProgress(vec3 challengePosition, float delay) {
  // Counted now, but the icon lights up only when the helmet lands. In a full row the counter is
  // cut back, nothing flies and the answer is 0.
  ++enabledIconsCounter;
  if (!CheckSize()) return 0;
  coming_ = StartTask(BringHelmet(challengePosition, delay, enabledIconsCounter - 1));
  // With a delay of 1 this is 1 + 0.34 + 0.2 + 0.5 + 0.28 = 2.32 seconds.
  return delay + FLIP + PAUSE + FLIGHT + SWELL;
}

Routine ChallengeProgressUI::BringHelmet(vec3 place, float delay, int slot) {
  co_await Seconds(delay);
  // Checked after the wait, because the camera may have gone by then and OnScreen needs it.
  if (!CameraView::Main()) co_return;
  vec2 from = OnScreen(place);
  Image& helmet = FlyingIcon::Make(*Get<Rect>(), HELMET, HELMET_SIZE, from);
  Object& object = *helmet.object;
  Timeline way(helmet);
  way.Append(FlyingIcon::Fly(helmet, from - vec2(0, RISE), FLIP).Easing(Ease::OutCirc));
  // Two loops of 0.17 seconds fill the 0.34 of the rise, so the turn and the rise end together.
  way.Join(Tweens::Scale(object, vec3(-1, 1, 1), FLIP / 2).Loops(2, true).Easing(Ease::Linear));
  way.Interval(PAUSE);
  way.Append(FlyingIcon::Fly(helmet, PlaceOf(slot), FLIGHT).Easing(Ease::InSine));
  way.Call([self = Ref<ChallengeProgressUI>(this), slot] {
    Sound("button");
    if (self) SparkBurst::Over(*self->helmetsIcons[slot].object);
  });
  way.Append(Tweens::Scale(object, vec3(1.5f), SWELL / 2).Loops(2, true));
  way.OnComplete([self = Ref<ChallengeProgressUI>(this), &object, slot] {
    // ResetProgress sets the counter to 0, so a helmet that lands after it can't light the row
    // again.
    if (self && slot < self->enabledIconsCounter) self->ConfigureIcons(slot + 1);  // else they have gone already
    object.Destroy();
  });
}

float ChallengeProgressUI::ResetProgress(vec3 challengePosition, float cameraAnimationTime) {
  int count = std::exchange(enabledIconsCounter, 0);
  // Holds back a helmet that is still waiting out its delay; ConfigureIcons then lights its icon
  // anyway, so that it can leave with the others.
  coming_.Stop();
  ConfigureIcons(count);
  StartRoutine(SendHelmets(challengePosition, cameraAnimationTime, count));
  return cameraAnimationTime + float(count) * FLIGHT_TO_CHALLENGE + PAUSE;
}

Routine ChallengeProgressUI::SendHelmets(vec3 to, float delay, int count) {
  co_await Seconds(delay);
  // A count of 3 sends slots 2, 1 and 0; a count of 0 sends none.
  for (int slot = count; slot-- > 0;) {
    SendHelmet(to, slot);
    co_await Seconds(FLIGHT_TO_CHALLENGE);
  }
}

void ChallengeProgressUI::SendHelmet(vec3 to, int slot) {
  if (!CameraView::Main()) return;
  Image& helmet = FlyingIcon::Make(*Get<Rect>(), HELMET, HELMET_SIZE / 2, PlaceOf(slot));
  // Greys this slot and those after it, as the icon has just turned into the flying helmet.
  ConfigureIcons(slot);
  SparkBurst::Over(*helmetsIcons[slot].object);
  FlyingIcon::Fly(helmet, OnScreen(to), FLIGHT_TO_CHALLENGE).Easing(Ease::InSine).OnComplete([&helmet, to] {
    ParticleSystemManager::Instance()->Emit("sparks", to + vec3(0, 1, 0));
    Sound("button");
    helmet.object->Destroy();
  });
}
