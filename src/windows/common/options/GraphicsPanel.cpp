/*
 * Shows the graphics settings of the device record and writes each change to it at once, while the
 * picture itself waits for ApplyChanges. OnEnable fills the controls from the record without
 * raising their events. A change by the player writes its setting and goes through Changed, which
 * marks, sounds and reports it. ApplyChanges does nothing unless Changed has run.
 */
#include "windows/common/options/GraphicsPanel.h"

#include "core/quality/QualitySettingsConfigurator.h"
#include "core/sound/SoundManager.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/figures.h"
#include "engine/base/log.h"
#include "engine/ui/motion.h"
#include "windows/common/options/OptionRecord.h"

DESCRIBE(GraphicsPanel) {
  type.Base<Component>();
  FIELDS(clickSound, hdTextures, hdr, antialiasingCity, antialiasingCombat, hqShaders, multipleFighters, shadowQuality,
         resolutionMultiplier, shadowQualityLabel, resolutionMultiplierLabel);
}

// Ties a toggle to its setting by pointers to members, so that one loop can wire or fill them all.
// A new toggle needs a row in Switches and a place in FIELDS.
struct GraphicsPanel::Switch {
  Ref<Toggle> GraphicsPanel::*toggle;
  bool UserLocalData::*setting;
  const char* name;  // in reports
};

const std::vector<GraphicsPanel::Switch>& GraphicsPanel::Switches() {
  static const std::vector<Switch> all{
      {&GraphicsPanel::hdTextures, &UserLocalData::hdTextures, "HD Textures"},
      {&GraphicsPanel::hdr, &UserLocalData::hdr, "HDR"},
      {&GraphicsPanel::antialiasingCity, &UserLocalData::antialiasingCity, "CityAliasing"},
      {&GraphicsPanel::antialiasingCombat, &UserLocalData::antialiasingCombat, "CombatAliasing"},
      {&GraphicsPanel::hqShaders, &UserLocalData::hqShaders, "HQShaders"},
      {&GraphicsPanel::multipleFighters, &UserLocalData::multipleGladiatorsCity, "MultipleFightersInCity"},
  };
  return all;
}

void GraphicsPanel::OnCreate() {
  for (const Switch& option : Switches())
    (this->*option.toggle)->onChange.Add(this, [this, option](bool on) {
      OptionRecord::Device().*option.setting = on;
      Changed(option.name, on ? "True" : "False");
    });
  shadowQuality->onChange.Add(this, &GraphicsPanel::ShadowQualityChange);
  resolutionMultiplier->onChange.Add(this, &GraphicsPanel::ResolutionMultiplierChange);
}

void GraphicsPanel::OnEnable() {
  Motion::SlideIn(*Get<Rect>(), {-30, 0}, 0.2f);
  const UserLocalData& device = OptionRecord::Device();
  // Set quietly, since opening the panel would otherwise count as a change, with its sound and
  // report.
  for (const Switch& option : Switches()) (this->*option.toggle)->SetQuietly(device.*option.setting);
  shadowQuality->SetQuietly(float(device.shadowQuality));
  resolutionMultiplier->SetQuietly(float(device.resolutionMultiplier));
  SetShadowQuality(device.shadowQuality);
  SetResolutionMultiplier();
}

void GraphicsPanel::ApplyChanges() {
  if (!hasChangedOption) return;
  SaveSoon();
  QualitySettingsConfigurator::Instance().ApplySavedConfig();
}

void GraphicsPanel::Changed(const char* option, const std::string& value) {
  // One mark goes into the device record, the other lives with this panel and lets ApplyChanges
  // run.
  OptionRecord::Device().hasChangedGraphicOptions = hasChangedOption = true;
  SoundManager::PlayUI(clickSound);
  OptionRecord::Report(option, value);
}
void GraphicsPanel::ShadowQualityChange(float value) {
  // The cast drops fractions: 1.9 becomes 1, which is shown as SHADOW_QUALITY_LOW.
  SetShadowQuality(OptionRecord::Device().shadowQuality = int(value));
  Changed("ShadowQuality", std::to_string(int(value)));
}
void GraphicsPanel::ResolutionMultiplierChange(float value) {
  // Written first, because the label is built from the saved multiplier and not from the slider's
  // value.
  OptionRecord::Device().resolutionMultiplier = int(value);
  SetResolutionMultiplier();
  Changed("ResolutionMultiplier", std::to_string(int(value)));
}

void GraphicsPanel::SetShadowQuality(int level) {
  static constexpr const char* LEVELS[] = {"SHADOW_QUALITY_OFF", "SHADOW_QUALITY_LOW", "SHADOW_QUALITY_HIGH"};
  // A level outside the list, 3 for example, leaves the label empty instead of reading past the
  // end of the array.
  bool isKnown = level >= 0 && level < int(std::size(LEVELS));
  shadowQualityLabel->text = isKnown ? Words::Key(LEVELS[level]) : Words();
}
void GraphicsPanel::SetResolutionMultiplier() {
  resolutionMultiplierLabel->text =
      "x" + Decimal(QualitySettingsConfigurator::Instance().GetSavedResolutionMultiplier(), 2);
}
