#pragma once
#include "engine/world/object.h"

// Linear, then for each curve its three forms. OutQuad serves where nothing else is asked.
ENUM(Ease, int, Linear,                    //
     InSine, OutSine, InOutSine,           //
     InQuad, OutQuad, InOutQuad,           //
     InCubic, OutCubic, InOutCubic,        //
     InQuart, OutQuart, InOutQuart,        //
     InQuint, OutQuint, InOutQuint,        //
     InExpo, OutExpo, InOutExpo,           //
     InBack, OutBack, InOutBack,           //
     InElastic, OutElastic, InOutElastic,  //
     InBounce, OutBounce, InOutBounce,     //
     InCirc, OutCirc, InOutCirc)
float Eased(Ease ease, float t);

class TweenNode;

// A change over time of something that an object has. It starts by itself in the next tween phase, lives on its
// target's clock and ends silently with its target. A long step runs every callback that it passes, in order.
class Tween {
 public:
  Tween() = default;
  explicit Tween(std::shared_ptr<TweenNode> node) : node_(std::move(node)) {}

  Tween& Delay(float seconds);
  Tween& Easing(Ease ease);
  // How often it runs in all, -1 without end; there and back when yoyo.
  Tween& Loops(int count, bool yoyo = false);
  // Jumps to the given value now and returns to the value held now.
  Tween& From();
  Tween& By();                                 // the end value counts from the start value
  Tween& Named(std::string id);                // for Tweens::Kill by name
  Tween& OnStart(std::function<void()> call);  // after the delay
  Tween& OnLoop(std::function<void()> call);
  Tween& OnComplete(std::function<void()> call);
  Tween& OnKill(std::function<void()> call);  // killed or completed, but not when its target has gone

  bool IsActive() const;
  void Pause();
  void Play();
  void Kill();                              // stops where it is; only OnKill runs
  void Complete(bool withInserted = true);  // jumps to the end; callbacks inserted in a timeline may be left out
  float Length() const;
  const std::shared_ptr<TweenNode>& Node() const { return node_; }

 protected:
  std::shared_ptr<TweenNode> node_;
};

// Several tweens and callbacks along one time line. What is added no longer runs by itself; set it up before.
class Timeline : public Tween {
 public:
  explicit Timeline(const Mortal& owner);
  Timeline& Append(Tween tween);
  Timeline& Join(Tween tween);  // together with the one placed last, after that one's delay
  Timeline& Insert(float at, Tween tween);
  Timeline& Interval(float seconds);
  Timeline& Call(std::function<void()> call);  // at the present end
  Timeline& CallAt(float at, std::function<void()> call);
};

namespace Tweens {
Tween To(const Mortal& target, std::function<float()> get, std::function<void(float)> set, float to, float seconds);
Tween To(const Mortal& target, std::function<vec2()> get, std::function<void(vec2)> set, vec2 to, float seconds);
Tween To(const Mortal& target, std::function<vec3()> get, std::function<void(vec3)> set, vec3 to, float seconds);
Tween To(const Mortal& target, std::function<vec4()> get, std::function<void(vec4)> set, vec4 to, float seconds);

Tween Move(Object& object, vec3 to, float seconds);
Tween MoveLocal(Object& object, vec3 to, float seconds);
Tween Rotate(Object& object, vec3 toEuler, float seconds);  // the short way
Tween RotateLocal(Object& object, vec3 toEuler, float seconds);
Tween Scale(Object& object, vec3 to, float seconds);
Tween PunchScale(Object& object, vec3 by, float seconds, int vibrations = 10, float elasticity = 1);
Tween Shake(Object& object, vec3 strength, float seconds, int vibrations = 10, bool fades = true);
Tween Wait(const Mortal& target, float seconds, std::function<void()> then);

// All that run on the target, or that carry the name. Returns how many.
int Kill(const Mortal& target, bool complete = false);
int Kill(std::string_view id, bool complete = false);
void KillAll();
bool IsTweening(const Mortal& target);
}  // namespace Tweens
