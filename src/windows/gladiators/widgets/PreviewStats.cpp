/*
 * Two small displays for previews: a bar with an icon, and a picture with a translated stat name.
 * Each only copies what it is given into its widgets, and the bar's value is passed on unscaled.
 */
#include "windows/gladiators/widgets/PreviewStats.h"

#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

DESCRIBE(IconAndBarStats) {
  type.Base<Component>();
  FIELDS(icon, barSlider);
}
DESCRIBE(HighLightsStats) {
  type.Base<Component>();
  FIELDS(statImage, statDesc);
}

void IconAndBarStats::SetData(float sliderValue, const std::string& newIcon) {
  barSlider->value = sliderValue;
  if (!newIcon.empty()) icon->icon = newIcon;
}
void HighLightsStats::Show(const std::string& sprite, const std::string& key) {
  statImage->icon = sprite;
  statDesc->text = Words::Key(key);
}
