#pragma once
#include "engine/sound/clip.h"
#include "engine/world/component.h"

// Shows a newcomer round: the camera leaves its place, flies over the city and comes back. Meanwhile there is nothing
// on the screen but the city, and no touch changes anything.
class CityIntro : public Component {
 public:
  struct Point {
    vec3 from{0}, at{0};  // where the camera is, and what it looks at
    DESCRIBED(Point)
  };
  std::vector<Point> path;  // between leaving and coming back
  float seconds = 8;
  AssetRef<SoundClip> introSound;
  DESCRIBED_CLASS(CityIntro)

  static void Play(std::function<void()> callback);  // at once without a city
  void Initialize(std::function<void()> callback);
  // Without it nothing lies over the city, and neither touches nor the player's camera do anything there.
  static void SetFree(bool free);

 protected:
  void OnLateFrame() override;

 private:
  Point At(float way) const;
  std::function<void()> callback_;
  vec3 home_{0};
  quat homeLook_{1, 0, 0, 0};
  float age_ = 0;
};
