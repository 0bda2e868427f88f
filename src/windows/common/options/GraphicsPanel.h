/*
 * Declares the panel that edits the device's graphics settings and puts them into effect on
 * ApplyChanges.
 */
#pragma once
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "windows/common/VeltrinButton.h"

// How richly scenes are drawn. Nothing changes before its window closes.
class GraphicsPanel : public Component {
 public:
  AssetRef<SoundClip> clickSound = AssetRef<SoundClip>(std::string(DefaultButtonSound::DEFAULT_CLIP));
  DESCRIBED_CLASS(GraphicsPanel)
  void ApplyChanges();

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  // Defined in the source file; a reference to a vector of it needs no more here.
  struct Switch;
  static const std::vector<Switch>& Switches();
  void ShadowQualityChange(float value);
  void ResolutionMultiplierChange(float value);
  void Changed(const char* option, const std::string& value);
  void SetShadowQuality(int level);
  // Takes no value, unlike SetShadowQuality: it reads the saved one.
  void SetResolutionMultiplier();

  Ref<Toggle> hdTextures, hdr, antialiasingCity, antialiasingCombat, hqShaders, multipleFighters;
  Ref<Slider> shadowQuality, resolutionMultiplier;
  Ref<Text> shadowQualityLabel, resolutionMultiplierLabel;
  // Set by the first change; without it ApplyChanges neither saves nor applies.
  bool hasChangedOption = false;
};
