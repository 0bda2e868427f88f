#pragma once
#include "engine/world/component.h"

// From the cheapest to the richest; the order is that of stored files.
ENUM(QualitySelector, int, Quality0, QualityAndroidBase, Quality1, Quality2, Quality3, Quality4, Quality5)

// Decides how much the scenes may cost to draw: by a preset that fits the device, or by the player's own options, which
// are kept in the device record.
class QualitySettingsConfigurator : public Component {
 public:
  static constexpr float HALF_RESOLUTION_MULTIPLIER = 0.5f;
  static constexpr float MID_RESOLUTION_MULTIPLIER = 0.75f;
  static constexpr float MIN_HORIZONTAL_RESOLUTION = 960;  // pixels
  static constexpr float MAX_HORIZONTAL_RESOLUTION = 1920;
  static QualitySettingsConfigurator& Instance();

  Event<QualitySettingsConfigurator&> OnQualityChange;

  QualitySelector Quality = QualitySelector::QualityAndroidBase;  // the last preset
  bool UseRTAntialiasing = false;                                 // smooth edges in pictures of models
  bool UseMSAA = false;                                           // in the city and on the map
  bool UseFXAA = false;                                           // everywhere
  bool UseHDR = false;                                            // bright light keeps its colour
  bool UseDOF = false;                                            // nothing is blurred for being near or far
  bool UseBeautify = false;                                       // darker corners
  bool UseUnlitForScenario = false;                               // the scenery reflects nothing
  int MaxNumberOfSlavesInCity = 5;
  int MaxNumberOfFightersInCity = 2;
  int qualityLevel = 2;  // 2 to 4: without shadows, with coarse or fine ones
  int masterTextureLimit = 0;
  bool rim = true;  // outlines around figures
  float resolutionMultiplier = 1;
  bool unSupported = false;  // the device gets the cheapest of everything
  DESCRIBED_CLASS(QualitySettingsConfigurator)

  void Initialize();        // once: applies what is stored
  void ApplySavedConfig();  // after an option has changed
  void SetQuality(QualitySelector quality, float multiplier);
  void DetectQuality();
  void SaveGraphicSettings();
  float ClampResolutionMultiplier() const;
  float GetSavedResolutionMultiplier() const;
  int ConvertCurrentResolutionMultiplierToSavable() const;

 protected:
  void OnCreate() override;
  void OnLateFrame() override;

 private:
  void Apply();
  void ApplyToScene();
  bool initialized_ = false;
  bool isChosen_ = false;  // until then the renderer draws as it likes
  int fittedWidth_ = 0;    // of the screen that the resolution was chosen for
};
