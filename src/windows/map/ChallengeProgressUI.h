#pragma once
#include "engine/ui/rows.h"

class Image;

// Helmets for challenges won, as many as it takes for a harder one.
class ChallengeProgressUI : public Component {
 public:
  DESCRIBED_CLASS(ChallengeProgressUI)
  void Initialize(int maxIcons, int enabledIcons);
  // After so many seconds a helmet rises from the place of the challenge that was won and flies into the row. Both
  // answer with the seconds that they take.
  float IncreaseProgress(vec3 challengePosition, float delay);
  // After so many seconds all helmets fly to the place of the new challenge, the last one first; one that is still on
  // its way into the row goes with them.
  float ResetProgress(vec3 challengePosition, float cameraAnimationTime);

 private:
  bool CheckSize();
  void ConfigureIcons(int quantity);
  Routine BringHelmet(vec3 place, float delay, int slot);
  Routine SendHelmets(vec3 to, float delay, int count);
  void SendHelmet(vec3 to, int slot);
  vec2 PlaceOf(int slot) const;  // on the canvas

  RowList<Image> helmetsIcons;
  int enabledIconsCounter = 0;
  RoutineHandle coming_;
};
