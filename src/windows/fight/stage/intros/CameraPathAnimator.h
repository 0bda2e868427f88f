#pragma once
#include "engine/world/component.h"

// Carries an object, such as a camera, along a smooth line through points, and tells of moments on the way.
class CameraPathAnimator : public Component {
 public:
  struct Point {
    vec3 at{0}, lookAt{0};
    float seconds = 1;  // from the point before
    DESCRIBED(Point)
  };
  struct Moment {
    float at = 0;  // seconds from the start
    std::string name;
    DESCRIBED(Moment)
  };
  std::vector<Point> points;
  std::vector<Moment> moments;
  Ref<CameraPathAnimator> next;  // goes on by itself where this one ends
  Ref<Object> animationObject;
  Event<const std::string&> AnimationCustomEvent;
  Event<> AnimationFinishedEvent;
  DESCRIBED_CLASS(CameraPathAnimator)

  void Play();
  bool IsPlaying() const { return isPlaying_; }

 protected:
  void OnFrame() override;

 private:
  void Place(float time);
  bool isPlaying_ = false;
  float time_ = 0;
};
