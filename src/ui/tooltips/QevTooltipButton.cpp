/*
 * Opens a tooltip when the button on the same object is held long enough. OnEnable and OnDisable
 * add and remove the press listener, OnPressButton runs the delay, and ShowToolTip asks
 * ToolTipManager for the tooltip. Other code may call ShowToolTip directly and skips the delay by
 * doing so.
 */
#include "ui/tooltips/QevTooltipButton.h"

#include "core/sound/SoundManager.h"
#include "engine/base/log.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "skills/SkillScriptableObject.h"
#include "ui/VeltrinButton.h"

DESCRIBE(QevTooltipButton) {
  type.Base<Component>();
  FIELDS(tooltip, tooltipAnchor, offset, tooltipSound, tooltipEnabled, secondsToEnable);
}
DESCRIBE(GeneralTitleAndDescriptionTooltipButton) {
  type.Base<QevTooltipButton>();
  FIELDS(titleKey, descriptionKey);
}
DESCRIBE(SpecialResourceTooltipButton) {
  type.Base<QevTooltipButton>();
  FIELDS(resourceType, descriptionKey);
}
DESCRIBE(SkillTooltipButton) {
  type.Base<QevTooltipButton>();
  FIELDS(skill, skillLvl);
}
DESCRIBE(FighterTooltipButton) { type.Base<QevTooltipButton>(); }

void QevTooltipButton::OnEnable() {
  if (auto* btn = Get<VeltrinButton>())
    btn->OnPointerPressEvent.Add(this, &QevTooltipButton::OnPressButton);
  else
    Log::Error("[ERROR] Tooltips need a button component: {0}", object->name);
}
void QevTooltipButton::OnDisable() {
  if (auto* btn = Get<VeltrinButton>()) btn->OnPointerPressEvent.Remove(this, &QevTooltipButton::OnPressButton);
}

void QevTooltipButton::OnPressButton(Object&, bool isPressed) {
  if (!tooltipEnabled) return;
  if (tooltip.empty()) return Log::Error("[ERROR] No tooltip prefab assigned in this tooltip {0} ", object->name);
  // Both press and release stop the running delay. With 0.15 seconds to wait, letting go after 0.1
  // shows nothing.
  waiting_.Stop();
  if (isPressed) waiting_ = After(secondsToEnable, [this] { ShowToolTip(); });
}

QevTooltip* QevTooltipButton::ShowToolTip() {
  QevTooltip* shown = ToolTipManager::ShowToolTip(tooltip, *Get<Rect>(), offset, tooltipAnchor);
  // Stays silent when no tooltip came up.
  if (shown && tooltipSound) SoundManager::Instance()->Play2DSound(tooltipSound, SoundMangerAudiomixers::UI);
  return shown;
}

// Levels count from 0, so level 0 is written as "1". Without a skill the icon stays as it was.
void SkillTooltipButton::Initialize(SkillScriptableObject* shown, int level) {
  skill = shown;
  skillLvl = level;
  if (Image* icon = object->GetInChildren<Image>(true); icon && shown) icon->icon = shown->spriteIcon;
  if (Object* label = object->Find("level"))
    if (Text* text = label->Get<Text>()) text->text = std::to_string(level + 1);
}
