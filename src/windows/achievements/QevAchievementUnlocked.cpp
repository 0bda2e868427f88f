#include "windows/achievements/QevAchievementUnlocked.h"

#include "core/sound/SoundManager.h"
#include "rules/achievements/AchievementsManager.h"

DESCRIBE(QevAchievementUnlocked) {
  type.Base<Component>();
  FIELDS(sound, plate, title);
}
DESCRIBE(AchievementsNotificationBadge) { type.Base<Component>(); }

void QevAchievementUnlocked::OnCreate() {
  AchievementsManager::AchievementUnlockedEvent.Add(this, &QevAchievementUnlocked::OnUnlocked);
}

void QevAchievementUnlocked::OnUnlocked(const AchievementMission& mission) {
  auto shown = AchievementsManager::GetListByCategory(GlobalDifficulty::BASIC);
  if (std::find(shown.begin(), shown.end(), &mission) == shown.end()) return;
  title->text = mission.GetTitle();
  plate->object->SetActive(true);
  if (SoundManager* sounds = SoundManager::Instance()) sounds->Play2DSound(sound, SoundMangerAudiomixers::UI);
  hides_.Stop();
  hides_ = After(SECONDS, [this] { plate->object->SetActive(false); });
}

void AchievementsNotificationBadge::OnEnable() {
  Every(1, [this] {
    int count = AchievementsManager::ChekforPendingToClaimAchievements();
    Get<Badge>()->text = count > 0 ? std::to_string(count) : "";
  });
}
