#pragma once
#include "data/player/PlayersOwn.h"
#include "engine/base/curve.h"
#include "engine/ui/follow.h"

// A widget over a thing of the scene: hidden until it is opened, then it follows its target until it is closed.
class QevUIFloat : public Follow {
 public:
  // On the screen's clock: until then floating widgets ignore presses, so that the press that closes a window opens
  // nothing below.
  static inline PlayersOwn<double> NextClick{0};
  static void IgnoreClicks();
  static bool IgnoresClicks();

  bool floating = true;            // otherwise it only opens and closes
  Curve zoomModifier;              // its scale by the distance from the camera
  bool autoOffsetBuilding = true;  // over something with a footprint, the offset's sides grow with it
  bool isTop = false;              // on its far side
  DESCRIBED_CLASS(QevUIFloat)

  virtual void Open(Object* over);
  virtual void Close() { object->SetActive(false); }

 protected:
  void OnCreate() override;
  void OnEnable() override { Place(); }
  void OnLateFrame() override { Place(); }

 private:
  void Place();
  bool initialized = false;
  vec3 originalScale{1};
};
