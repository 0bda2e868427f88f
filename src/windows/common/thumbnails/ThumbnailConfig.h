#pragma once
#include "engine/world/component.h"

class CameraView;

// How a model stands before the camera that takes its picture, by an id such as "DEFAULT", "COMBAT" or
// "FIGHTER_WINDOW_3D". The model carries its configs in one of the components below.
class ThumbnailConfig : public Described {
 public:
  std::string id;
  DESCRIBED_CLASS(ThumbnailConfig)
  // Poses and animations, some frames before the picture.
  virtual void PreApplyConfig(Object& model, CameraView& camera) {}
  virtual void ApplyConfig(Object& model, CameraView& camera) {}
};

class DefaultThumbnailConfig : public ThumbnailConfig {
 public:
  vec3 position{0}, rotation{0}, scale{1};
  DESCRIBED_CLASS(DefaultThumbnailConfig)
  void ApplyConfig(Object& model, CameraView& camera) override;
};

class ConsumableThumbnailConfig : public DefaultThumbnailConfig {
 public:
  DESCRIBED_CLASS(ConsumableThumbnailConfig)
  void ApplyConfig(Object& model, CameraView& camera) override;
};

class FighterThumbnailConfig : public DefaultThumbnailConfig {
 public:
  std::string animationName;
  bool showWeapon = true;
  bool placesHead = false;  // the position is that of the head, whatever the body's height
  float tallest = 0;        // scale of a body that just fits; whoever is taller stands farther back
  DESCRIBED_CLASS(FighterThumbnailConfig)
  void PreApplyConfig(Object& model, CameraView& camera) override;
  void ApplyConfig(Object& model, CameraView& camera) override;
};

// Every weapon and helmet fills its picture alike, however large it is.
class WeaponThumbnailConfig : public ThumbnailConfig {
 public:
  bool isPortrait = false;    // smaller, with air around it
  bool showMannequin = true;  // a head below helmets
  DESCRIBED_CLASS(WeaponThumbnailConfig)
  void ApplyConfig(Object& model, CameraView& camera) override;
};

class ThumbnailConfigsArray : public Component {
 public:
  DESCRIBED_CLASS(ThumbnailConfigsArray)
  ThumbnailConfig* GetConfig(std::string_view id) const;  // the first of that id
  void AddConfig(std::unique_ptr<ThumbnailConfig> config, std::string id);

 protected:
  std::vector<std::unique_ptr<ThumbnailConfig>> configs;
};

// Marks the point of a weapon's model that its picture is centred on.
class WeaponCustomCenterForObjectRenderer : public Component {
 public:
  std::optional<vec3> m_customCenter;  // in the model
  DESCRIBED_CLASS(WeaponCustomCenterForObjectRenderer)
  bool HasCenterAssigned() const { return m_customCenter.has_value(); }
  vec3 GetCustomCenter() const;  // in the world
};
