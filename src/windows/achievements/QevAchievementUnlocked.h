#pragma once
#include "engine/sound/clip.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "windows/common/displays/CountingBadge.h"

struct AchievementMission;

// The banner that comes for a moment when an achievement reaches a level, in the city and in a fight. Others may show
// their news on it; what is new takes the place of what it still shows.
class QevAchievementUnlocked : public Component {
 public:
  static constexpr float SECONDS = 3.5f;
  static constexpr vec2 CORNER{226, 98};  // beside the banner of a victory
  AssetRef<SoundClip> sound;
  DESCRIBED_CLASS(QevAchievementUnlocked)

  void Show(const std::string& iconName, const std::string& headingKey, const std::string& words);
  void KeepToTheCorner();         // small: a result has the middle, and faces below it
  void KeepToTheEdge(bool isOn);  // as high as it can be, until the headline below is gone

 protected:
  void OnCreate() override;

 private:
  void OnUnlocked(const AchievementMission& mission);
  Routine HideSoon();
  float top_ = 0;  // its own place
  Ref<Rect> plate;
  Ref<Image> icon;
  Ref<Text> heading, title;
  RoutineHandle showing_;
};

// On the door of the achievements: how many rewards wait. They unfold the menu in which it is.
class AchievementsNotificationBadge : public CountingBadge {
 public:
  DESCRIBED_CLASS(AchievementsNotificationBadge)

 protected:
  void OnCreate() override;
  int Count() const override;
};
