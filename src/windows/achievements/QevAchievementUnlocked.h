#pragma once
#include "engine/sound/clip.h"
#include "engine/ui/display.h"
#include "engine/ui/text.h"

struct AchievementMission;

// The banner that comes for a moment when an achievement reaches a level, in the city and in a fight.
class QevAchievementUnlocked : public Component {
 public:
  static constexpr float SECONDS = 3.5f;
  AssetRef<SoundClip> sound;
  DESCRIBED_CLASS(QevAchievementUnlocked)

 protected:
  void OnCreate() override;

 private:
  void OnUnlocked(const AchievementMission& mission);
  Ref<Rect> plate;
  Ref<Text> title;
  RoutineHandle hides_;
};

// On the door of the achievements: how many rewards wait.
class AchievementsNotificationBadge : public Component {
 public:
  DESCRIBED_CLASS(AchievementsNotificationBadge)

 protected:
  void OnEnable() override;
};
