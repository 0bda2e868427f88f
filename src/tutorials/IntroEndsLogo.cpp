/*
 * Fades in a background and a logo, then shows a sentence and, after a pause, a blinking line that
 * asks for a touch. Make gives a hidden object and Open starts it; from then on OnFrame derives
 * the fading from age_. Touches count only once HasEnded is set.
 */
#include "tutorials/IntroEndsLogo.h"

#include "engine/files/assets.h"
#include "engine/ui/text.h"
#include "engine/world/world.h"

DESCRIBE(IntroEndsLogo) {
  type.Base<Component>();
  FIELDS(background, logo, victory, introSentence, touchToContinue);
}

namespace {
constexpr float FADE = 1, LOGO_DELAY = 0.2f, BEFORE_TOUCH = 0.6f, BLINK = 1.5f;  // seconds
}

IntroEndsLogo& IntroEndsLogo::Make() {
  return *World::Get().Instantiate(*Assets::Template("layouts/IntroEndsLogo")).GetInChildren<IntroEndsLogo>(true);
}

void IntroEndsLogo::OnCreate() {
  for (Rect* part : {static_cast<Rect*>(introSentence), static_cast<Rect*>(touchToContinue)})
    part->object->SetActive(false);
  Get<Pressable>()->onPress.Add(this, [this](Pressable&) {
    if (HasEnded) OnTouched.Raise();
  });
  object->SetActive(false);
}

void IntroEndsLogo::Open(bool hasWon) {
  victory->object->SetActive(hasWon);
  age_ = 0;
  background->alpha = logo->alpha = 0;
  object->SetActive(true);
}

void IntroEndsLogo::OnFrame() {
  age_ += Step();
  background->alpha = std::min(1.f, age_ / FADE);
  // Starts 0.2 seconds late: at 0.7 it is half visible, at 1.2 fully. The line that asks for a
  // touch follows at about 1.8.
  logo->alpha = std::clamp((age_ - LOGO_DELAY) / FADE, 0.f, 1.f);
  // HasEnded also sees to it that the delayed call is made once and not in each frame.
  if (!HasEnded && logo->alpha >= 1) {
    HasEnded = true;
    introSentence->object->SetActive(true);
    After(BEFORE_TOUCH, [this] { TouchToContinue(); });
  }
  // The remainder runs from -1.5 to 1.5, which makes the line fade evenly out and in: at 3 seconds
  // it is fully visible, at 3.75 half and at 4.5 not at all.
  touchToContinue->alpha = 1 - std::abs(std::remainder(age_, 2 * BLINK)) / BLINK;
}

void IntroEndsLogo::TouchToContinue() { touchToContinue->object->SetActive(true); }
