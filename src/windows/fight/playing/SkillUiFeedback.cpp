/*
 * Shows a skill's icon and number and animates each change. Refresh rounds and formats a value,
 * then hands it to Show, or hides the object at 0; Show resets colour and scale before Pop tints
 * and scales them. Initialize has to come first, because it keeps the number's own colour, to
 * which Show and Pop return.
 */
#include "windows/fight/playing/SkillUiFeedback.h"

#include "engine/base/figures.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

DESCRIBE(SkillUiFeedback) {
  type.Base<Component>();
  FIELDS(icon, valueText, positiveTextColor, negativeTextColor, easeType, scaleFactor, scaleDownDelay, appearTweenTime);
}

namespace {
constexpr float SHRINKS_TO = 0.5f, SHRINK_TIME = 0.12f;
}

void SkillUiFeedback::Initialize(const std::string& id, const std::string& sprite) {
  Id = id;
  icon->icon = sprite;
  originalColor_ = valueText->colour.value_or(Colour());
  object->SetActive(false);
}

void SkillUiFeedback::SetColour(Colour colour) { valueText->colour = colour; }

void SkillUiFeedback::Refresh(float newValue, bool positive, bool valueIsPercentage) {
  // Rounded as it will be read: a percentage of 0.004 becomes 0.4 and then 0, so it hides, while
  // 0.006 is shown.
  float shown = std::nearbyint(valueIsPercentage ? newValue * 100 : newValue);
  if (shown == 0) return object->SetActive(false);
  Show(valueIsPercentage ? Percent(newValue) : Decimal(newValue, 0), icon->icon, positive);
}

void SkillUiFeedback::Show(const std::string& text, const std::string& sprite, bool positive) {
  object->SetActive(true);
  valueText->text = text;
  icon->icon = sprite;
  // A pop cut off halfway would leave its tint and scale behind, so both tweens end before the
  // values are reset.
  Tweens::Kill(*this);
  Tweens::Kill(*object);
  object->SetLocalScale(vec3(1));
  SetColour(originalColor_);
  if (object->IsActive()) Pop(positive);
}

void SkillUiFeedback::Pop(bool positive) {
  Colour colour = positive ? positiveTextColor : negativeTextColor;
  Tweens::To(
      *this, [] { return 0.0f; }, [this, colour](float share) { SetColour(originalColor_.Mix(colour, share)); }, 1,
      positive ? appearTweenTime : SHRINK_TIME)
      .Loops(2, true);
  if (positive) {
    object->SetLocalScale(vec3(scaleFactor, scaleFactor, 1));
    Tweens::Scale(*object, vec3(1), appearTweenTime).Easing(easeType).Delay(scaleDownDelay);
  } else {
    Tweens::Scale(*object, vec3(SHRINKS_TO, SHRINKS_TO, 1), SHRINK_TIME).Loops(2, true);
  }
}
