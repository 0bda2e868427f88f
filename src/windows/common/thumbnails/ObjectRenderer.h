#pragma once
#include "windows/common/VeltrinButton.h"

class CameraView;
class Image;
class DragButton;

// The stage for one large model that a window shows alive: a gladiator that can be turned, a chest, a building.
class ObjectRenderer : public Component {
 public:
  // Sharper than the picture is large, where edges are smoothed.
  static constexpr float RT_RES_MULTIPLIER_HIGHEND_DEVICES_LOW_RES = 2;
  static constexpr float RT_RES_MULTIPLIER_HIGHEND_DEVICES_HIGH_RES = 1.25f;
  static constexpr int SCREEN_WIDTH_IS_LOW_RES = 1280;
  static ObjectRenderer& Instance();
  DESCRIBED_CLASS(ObjectRenderer)

  struct Lens {
    float field = 15, nearest = 1, farthest = 50;
  };
  // Puts the model on the stage by its config of that id and shows it in the image until Close.
  void OpenInstantiated(Object& go, const std::string& configId, Image& in, const Lens& lens,
                        bool autoIncreaseSharpeness = true);
  // By its place before the camera instead; no size leaves the model's own scale.
  void OpenInstantiated(Object& go, vec3 offsetPos, vec3 offsetRot, Image& in, const Lens& lens, vec3 size = vec3(0));
  void Close(bool destroyInstantiatedObject);
  void CloseIn(const Object& window);  // whoever closes below another one leaves that one's picture alone
  void DestroyInstantiatedObject();
  CameraView& Cam();
  static glm::ivec2 TextureSize(vec2 shown, float screenWidth, bool sharper);

 protected:
  void OnLateFrame() override;

 private:
  void Open(Object& go, Image& in, const Lens& lens, bool autoIncreaseSharpeness);
  Ref<Object> instantiatedObject;
  Ref<CameraView> cam_;
  Ref<Image> image_;
  bool sharper_ = false;
};

ENUM(ObjectRotatePivot, int, PIVOT, BOUNDS, CENTER_OF_MASS)

// Turns its object under the finger; it coasts when let go.
class OrbitalObject : public Component {
 public:
  static constexpr int FRAMES_TO_RECORD = 3;  // that a press must last before it turns the object
  bool autoRotation = false;
  float rotationSpeed = 60;  // degrees a second at speed 1
  float lerpSpeed = 1;
  bool reverseAxis = true;
  DESCRIBED_CLASS(OrbitalObject)

  void SetBtn(DragButton* button);  // none: stands still
  void ToggleRotateAroundPivot() { Rotate(ObjectRotatePivot::PIVOT); }
  void ToggleRotateAroundCenter() { Rotate(ObjectRotatePivot::BOUNDS); }
  void ToggleRotateArroundCenterOfMass() { Rotate(ObjectRotatePivot::CENTER_OF_MASS); }  // of a gladiator
  bool CanRecord() const { return holdTimer > FRAMES_TO_RECORD; }                        // a drag rather than a tap

 protected:
  void OnFrame() override;

 private:
  void Rotate(ObjectRotatePivot around);
  void OnPress(Object&, bool isPressing);
  void OnDrag(Object&, vec2 delta) { touchAxis = delta * 0.05f; }
  vec3 Centre() const;
  Ref<DragButton> _btn;
  ObjectRotatePivot rotateCenter = ObjectRotatePivot::PIVOT;
  vec3 cachedCenter{0};
  vec2 touchAxis{0};
  float currentSpeed = 0;
  int holdTimer = 0;
  bool canRotate = false, isTouching = false;
};
