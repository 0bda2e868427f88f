#pragma once
#include "engine/ui/rect.h"
#include "engine/world/component.h"

class CameraPathAnimator;
class Text;
class VeltrinButton;

// A short film in the scene that runs, seen through its camera: a template below "films/" with its cast, its shots and
// its words. It hides what the player could press, may be left at any time, and puts everything back.
class TutorialFilm : public Component {
 public:
  static TutorialFilm* Play(const std::string& name);  // none without such a film, or without a camera
  DESCRIBED_CLASS(TutorialFilm)

 protected:
  void OnCreate() override;
  void OnFrame() override;
  void OnDestroy() override;

 private:
  void Begin();
  void End();
  void PutBack();
  void Say(const std::string& key);

  Ref<Object> shots, cast;  // each with a path a child: the camera takes the shots one after the other
  Ref<Rect> above, below;
  Ref<Text> caption;
  Ref<VeltrinButton> skipButton;
  Ref<Object> eye_;
  vec3 position_{0};
  quat rotation_{1, 0, 0, 0};
  float age_ = 0;
  bool hasEnded_ = false;
};
