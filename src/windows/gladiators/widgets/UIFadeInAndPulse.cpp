/*
 * Fades its rectangle in after a delay and makes its scale swing for as long as it is enabled.
 * OnEnable sets the start time that OnFrame measures from, and a start in the future is the delay.
 */
#include "windows/gladiators/widgets/UIFadeInAndPulse.h"

#include "engine/ui/rect.h"

DESCRIBE(UIFadeInAndPulse) {
  type.Base<Component>();
  FIELDS(m_delay, m_fadeTime, m_frequency, m_amplitude, m_wobble);
}

void UIFadeInAndPulse::OnEnable() {
  m_startTime = GetClock().time + m_delay;
  Get<Rect>()->alpha = 0;
}

void UIFadeInAndPulse::OnFrame() {
  float seconds = float(GetClock().time - m_startTime);
  if (seconds < 0) return;
  float shown = m_fadeTime > 0 ? std::min(seconds / m_fadeTime, 1.0f) : 1;
  // Half a cosine wave makes the fade start and end softly: a quarter of the way gives about 0.15,
  // half gives 0.5.
  Get<Rect>()->alpha = (1 - std::cos(glm::pi<float>() * shown)) / 2;
  float width = 1 + m_amplitude * std::sin(seconds * m_frequency);
  // With the wobble, height runs a quarter turn apart from width, so one is at its middle size
  // when the other is at an extreme.
  float height = m_wobble ? 1 + m_amplitude * std::cos(seconds * m_frequency) : width;
  object->SetLocalScale(vec3(width, height, 1));
}
