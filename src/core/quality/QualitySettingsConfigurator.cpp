/*
 * Holds the graphics settings in force and passes them to the renderer. They come either from a
 * preset through SetQuality or from the player's own options through ApplySavedConfig; both end in
 * Apply and OnQualityChange. Apply sets what may change at once, while ApplyToScene sets the rest
 * when a scene has loaded. Saved options count only while hasChangedGraphicOptions is set.
 */
#include "core/quality/QualitySettingsConfigurator.h"

#include "core/Singleton.h"
#include "core/scenes/QevSceneLoader.h"
#include "data/player/CurrentGame.h"
#include "data/player/UserLocalData.h"
#include "engine/base/log.h"
#include "engine/render/renderer.h"
#include "engine/ui/ui.h"

DESCRIBE(QualitySettingsConfigurator) {
  type.Base<Component>();
  FIELDS(unSupported);
}

namespace {
struct Preset {
  int qualityLevel;
  bool rim, rtAntialiasing, fxaa, hdr, dof, beautify;
  int slaves, fighters;
  bool unlit;
  // Without a value SetQuality leaves masterTextureLimit alone, so the result then depends on what
  // was chosen before.
  std::optional<int> textureLimit;  // none: as it was
};
// In the order of QualitySelector.
const Preset PRESETS[] = {
    {2, false, false, false, false, false, false, 2, 2, true, 1},
    {2, false, false, false, true, false, false, 5, 2, true, {}},
    {2, false, false, false, false, false, false, 5, 2, true, 1},
    {3, true, false, false, true, false, false, 7, 4, false, {}},
    {3, true, true, false, true, true, false, 10, 10, false, {}},
    {4, true, true, false, true, true, false, 10, 12, false, {}},
    {4, true, true, true, true, true, true, 10, 12, false, {}},
};
// Stands in for every preset while unSupported is set, whatever quality was asked for.
constexpr Preset UNSUPPORTED = {0, false, false, false, false, false, false, 0, 0, true, {}};
// Above this, the count of fighters is saved as "multiple".
constexpr int MANY_FIGHTERS = 7;

Ref<QualitySettingsConfigurator> configurator;
}  // namespace

QualitySettingsConfigurator& QualitySettingsConfigurator::Instance() {
  return *FindOrMake(configurator, "QualitySettingsConfigurator");
}

// Each scene is drawn as it fits.
void QualitySettingsConfigurator::OnCreate() {
  configurator = this;
  // The object outlives scene changes, so its settings and its subscription carry over to the next
  // scene.
  Scenes::Keep(*object);
  QevSceneLoader::OnSceneLoaded().Add(this, &QualitySettingsConfigurator::ApplyToScene);
}

// The player may fill the whole display at any time, and leave it again.
void QualitySettingsConfigurator::OnLateFrame() {
  // fittedWidth_ is 0 until ApplySavedConfig has run, so nothing is refitted before that. Applying
  // stores the new width, which ends the repetition.
  if (fittedWidth_ && fittedWidth_ != int(Ui::Get().Screen().pixels.x)) ApplySavedConfig();
}

void QualitySettingsConfigurator::Initialize() {
  // Later calls do nothing, so they can't reset a multiplier chosen since.
  if (std::exchange(initialized_, true)) return;
  resolutionMultiplier = 1;
  ApplySavedConfig();
}

void QualitySettingsConfigurator::DetectQuality() {
  resolutionMultiplier = 1;
  // The player's own choice goes before the default preset.
  if (CurrentGame::userSaveGame && CurrentGame::userSaveGame->hasChangedGraphicOptions)
    ApplySavedConfig();
  else
    SetQuality(QualitySelector::QualityAndroidBase, 1);
}

void QualitySettingsConfigurator::SetQuality(QualitySelector quality, float multiplier) {
  Quality = quality;
  resolutionMultiplier = multiplier;
  // The quality is the index, so PRESETS needs a row for each value that is passed, in the order
  // of the enum.
  const Preset& p = unSupported ? UNSUPPORTED : PRESETS[int(quality)];
  if (unSupported) {
    Log::Error("[ERROR] This device is not supported");
    resolutionMultiplier = HALF_RESOLUTION_MULTIPLIER;
  }
  qualityLevel = p.qualityLevel;
  rim = p.rim;
  UseRTAntialiasing = p.rtAntialiasing;
  UseMSAA = false;
  UseFXAA = p.fxaa;
  UseHDR = p.hdr;
  UseDOF = p.dof;
  UseBeautify = p.beautify;
  MaxNumberOfSlavesInCity = p.slaves;
  MaxNumberOfFightersInCity = p.fighters;
  UseUnlitForScenario = p.unlit;
  masterTextureLimit = p.textureLimit.value_or(masterTextureLimit);
  // Until this is set, ApplyToScene leaves the renderer as it is.
  isChosen_ = true;
  SaveGraphicSettings();
  Apply();
  // Raised last, so that listeners find the settings saved and applied.
  OnQualityChange.Raise(*this);
}

// Reduces the settings to the coarser options that the player sees. hasChangedGraphicOptions is
// left alone, so saving a preset doesn't make it the player's choice.
void QualitySettingsConfigurator::SaveGraphicSettings() {
  if (!CurrentGame::userSaveGame) return;
  UserLocalData& device = *CurrentGame::userSaveGame;
  device.hdTextures = masterTextureLimit == 0;
  device.antialiasingCity = UseMSAA;
  device.antialiasingCombat = UseFXAA;
  device.beautify = UseBeautify;
  device.hqShaders = !UseUnlitForScenario;
  device.hdr = UseHDR;
  device.multipleGladiatorsCity = MaxNumberOfFightersInCity > MANY_FIGHTERS;
  // Levels 0 to 2 become 0, 3 becomes 1 and 4 becomes 2. On the way back 2 is added, so level 0
  // returns as 2.
  device.shadowQuality = std::clamp(qualityLevel - 2, 0, 2);
  device.resolutionMultiplier = ConvertCurrentResolutionMultiplierToSavable();
}

// Rebuilds the full settings from the saved options. Several follow from one option: hqShaders
// decides rim, UseRTAntialiasing and UseUnlitForScenario together. Counts don't survive exactly:
// 12 fighters are saved as "multiple" and come back as 10.
void QualitySettingsConfigurator::ApplySavedConfig() {
  if (!CurrentGame::userSaveGame || !CurrentGame::userSaveGame->hasChangedGraphicOptions) return;
  const UserLocalData& device = *CurrentGame::userSaveGame;
  UseRTAntialiasing = device.hqShaders;
  UseUnlitForScenario = !device.hqShaders;
  UseDOF = device.antialiasingCity && device.antialiasingCombat;
  UseMSAA = device.antialiasingCity;
  UseFXAA = device.antialiasingCombat;
  UseBeautify = device.beautify;
  UseHDR = device.hdr;
  rim = device.hqShaders;
  MaxNumberOfSlavesInCity = device.multipleGladiatorsCity ? 10 : 5;
  MaxNumberOfFightersInCity = device.multipleGladiatorsCity ? 10 : 2;
  // A value outside 0 to 2 keeps the present level.
  if (device.shadowQuality >= 0 && device.shadowQuality <= 2) qualityLevel = 2 + device.shadowQuality;
  masterTextureLimit = device.hdTextures ? 0 : 1;
  resolutionMultiplier = GetSavedResolutionMultiplier();
  // The clamp reads the member, so the saved multiplier has to be stored first.
  resolutionMultiplier = ClampResolutionMultiplier();
  fittedWidth_ = int(Ui::Get().Screen().pixels.x);
  isChosen_ = true;
  Apply();
  OnQualityChange.Raise(*this);
}

void QualitySettingsConfigurator::Apply() {
  Renderer* renderer = Renderer::Get();
  // Without a renderer the settings are still kept in the members.
  if (!renderer) return;
  renderer->quality.resolution = resolutionMultiplier;
  renderer->quality.outlines = rim;
  renderer->quality.coarsePaint = masterTextureLimit;
  renderer->quality.shadows = qualityLevel > 2;
  // Levels below 2 use the same size as 2.
  renderer->quality.shadowTexels = 256 << std::max(qualityLevel, 2);  // 1024, 2048, 4096
}

// What a scene has begun with stays until the next one.
void QualitySettingsConfigurator::ApplyToScene() {
  Renderer* renderer = Renderer::Get();
  if (!renderer || !isChosen_) return;
  std::string scene = Scenes::Active();
  // The wide views, where UseMSAA counts; in other scenes it adds no samples.
  bool isLandscape = scene == "City" || scene == "WorldMap";
  // What smooths everything and what smooths wide views add up.
  renderer->quality.samples = 4 * int(UseFXAA) + 2 * int(isLandscape && UseMSAA);
  renderer->quality.smoothPictures = UseRTAntialiasing;
  renderer->quality.softLight = UseHDR;
  renderer->quality.mirrors = !UseUnlitForScenario;
  renderer->quality.corners = UseBeautify;
}

float QualitySettingsConfigurator::ClampResolutionMultiplier() const {
  float width = float(Ui::Get().Screen().pixels.x);
  // Limits the width in pixels and turns it back into a share of the display. On a display
  // narrower than the minimum the result is above 1.
  return std::clamp(resolutionMultiplier * width, MIN_HORIZONTAL_RESOLUTION, MAX_HORIZONTAL_RESOLUTION) / width;
}

float QualitySettingsConfigurator::GetSavedResolutionMultiplier() const {
  // Without a save, 2 stands for full resolution.
  int stored = CurrentGame::userSaveGame ? CurrentGame::userSaveGame->resolutionMultiplier : 2;
  return stored == 0 ? HALF_RESOLUTION_MULTIPLIER : stored == 1 ? MID_RESOLUTION_MULTIPLIER : 1;
}

int QualitySettingsConfigurator::ConvertCurrentResolutionMultiplierToSavable() const {
  // Thresholds rather than equality, because the multiplier may have been clamped: 0.5 is saved as
  // 0, 0.75 as 1 and 1 as 2.
  return resolutionMultiplier < 0.6f ? 0 : resolutionMultiplier > 0.8f ? 2 : 1;
}
