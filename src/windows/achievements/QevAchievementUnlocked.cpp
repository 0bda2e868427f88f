/*
 * Shows a banner for a few seconds when an achievement is unlocked, and lets the badge on the
 * achievements' door answer the same event. OnUnlocked chooses what is worth a banner and Show
 * fills it, also for other callers. HideSoon, held in showing_, takes it away again.
 */
#include "windows/achievements/QevAchievementUnlocked.h"

#include "core/scenes/SceneSignals.h"
#include "core/sound/SoundManager.h"
#include "engine/world/tween.h"
#include "rules/achievements/AchievementsManager.h"
#include "windows/city/FlagBehaviour.h"

DESCRIBE(QevAchievementUnlocked) {
  type.Base<Component>();
  FIELDS(sound, plate, icon, heading, title);
}
DESCRIBE(AchievementsNotificationBadge) { type.Base<CountingBadge>(); }

void QevAchievementUnlocked::OnCreate() {
  // Remembered before anything moves the banner, so KeepToTheEdge(false) can put it back.
  top_ = Get<Rect>()->at.y;
  AchievementsManager::AchievementUnlockedEvent.Add(this, &QevAchievementUnlocked::OnUnlocked);
}

void QevAchievementUnlocked::OnUnlocked(const AchievementMission& mission) {
  auto shown = AchievementsManager::GetListByCategory(GlobalDifficulty::BASIC);
  // Compares addresses, not contents: the mission must be the very object in the BASIC list to get
  // a banner.
  if (std::find(shown.begin(), shown.end(), &mission) == shown.end()) return;
  Show("trophy", "ACHIEVEMENT_REACHED", mission.GetTitle());
}

void QevAchievementUnlocked::Show(const std::string& iconName, const std::string& headingKey,
                                  const std::string& words) {
  icon->icon = iconName;
  heading->text = Words::Key(headingKey);
  title->text = words;
  plate->object->SetActive(true);
  SoundManager::PlayUI(sound);
  // Stops the earlier countdown. News that comes 3 seconds after the last would otherwise vanish
  // after half a second instead of staying its full 3.5.
  showing_.Stop();
  showing_ = StartTask(HideSoon());
}

Routine QevAchievementUnlocked::HideSoon() {
  co_await Seconds(SECONDS);
  plate->object->SetActive(false);
}

void QevAchievementUnlocked::KeepToTheCorner() {
  Rect& place = *Get<Rect>();
  place.at = vec2(0);
  place.size = CORNER;
  icon->object->SetActive(false);
}

void QevAchievementUnlocked::KeepToTheEdge(bool isOn) { Get<Rect>()->at.y = isOn ? 0 : top_; }

// A reward that waits unfolds the menu in which the door stands. One more makes the door call for a look.
void AchievementsNotificationBadge::OnCreate() {
  auto unfold = [this] {
    if (auto* menu = object->GetInParents<FlagBehaviour>()) menu->ShowIfClosed();
  };
  SceneSignals::SceneInitialized.Add(this, [this, unfold](const UserInfo&) {
    // At the start of a scene the menu unfolds only if a reward waits; an unlocked achievement
    // unfolds it without asking the count.
    if (Count() > 0) unfold();
  });
  AchievementsManager::AchievementUnlockedEvent.Add(this, [this, unfold](const AchievementMission&) {
    unfold();
    Object& door = *object->Parent();
    // A door still in motion is left alone, so several unlocks in a row do not pile up their
    // punches.
    if (!Tweens::IsTweening(door)) Tweens::PunchScale(door, vec3(0.18f), 0.6f, 4);
  });
}

int AchievementsNotificationBadge::Count() const { return AchievementsManager::ChekforPendingToClaimAchievements(); }
