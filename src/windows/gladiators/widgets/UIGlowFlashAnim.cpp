/*
 * Plays one flash on a separate target: it grows to full size while fading in, stays, fades out
 * and is switched off. OnEnable resets and shows the target, and OnFrame does nothing once it is
 * off, until the next enabling.
 */
#include "windows/gladiators/widgets/UIGlowFlashAnim.h"

#include "engine/ui/rect.h"

DESCRIBE(UIGlowFlashAnim) {
  type.Base<Component>();
  FIELDS(m_duration, m_fade, m_scale, m_targetGroup);
}

void UIGlowFlashAnim::OnEnable() {
  m_startTime = GetClock().time;
  m_targetGroup->alpha = 0;
  m_targetGroup->object->SetLocalScale(vec3(m_scale, m_scale, 1));
  m_targetGroup->object->SetActive(true);
}

void UIGlowFlashAnim::OnFrame() {
  constexpr float GROWS = 0.285f;  // of the duration
  if (!m_targetGroup->object->IsActiveSelf()) return;
  float progress = float(GetClock().time - m_startTime) / m_duration;
  if (progress > 1) return m_targetGroup->object->SetActive(false);
  float size = glm::mix(m_scale, 1.0f, std::min(progress / GROWS, 1.0f));
  m_targetGroup->object->SetLocalScale(vec3(size, size, 1));
  // The distance to the nearer end of the flash. With m_fade 0.2, progress 0.1 and 0.9 both give
  // an alpha of 0.5, and from 0.2 to 0.8 it is 1.
  float left = progress < 0.5f ? progress : 1 - progress;
  m_targetGroup->alpha = std::clamp(left / m_fade, 0.0f, 1.0f);
}
