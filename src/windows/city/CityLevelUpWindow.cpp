/*
 * Celebrates a new city level and hands out its chest. Open prepares the rewards and the resting
 * pose, and Celebrate runs a timeline of about three seconds that ends in ShowChest. A touch opens
 * the chest, the chest opens the rewards window, and closing that window closes this one and
 * raises OnLevelUpFinish. If another window lies on top when the chest is due, OpenFromStack makes
 * up for it. Close stops the timeline and restores the pose for the next time.
 */
#include "windows/city/CityLevelUpWindow.h"

#include "core/sound/SoundManager.h"
#include "engine/ui/motion.h"
#include "rules/analytics/EventTracker.h"
#include "rules/city/CityManager.h"
#include "rules/rewards/RewardsRegistry.h"
#include "windows/achievements/QevAchievementUnlocked.h"

DESCRIBE(CityLevelUpWindow) {
  type.Base<QevWindow>();
  FIELDS(cityLevelUpJingle, punchClip, medalAndTitle, medal, medalAnchor, yellowRays, glowParticle, title, levelText,
         touchToClaim, nextStep, areaToClickAndOpenChest, loadChesthelper, chestRewardsWindowInstance);
}

namespace {
constexpr float RAYS = 0.7f;  // how strong they are but for their one flash

// What is accomplished with a new level is told in the same moment: above the headline, not over it.
void LiftNews(bool isLifted) {
  // Reaches just the news that exists at this moment. Open lifts it and Close lets it down again,
  // so the two calls belong together.
  for (auto* news : World::Get().FindAll<QevAchievementUnlocked>()) news->KeepToTheEdge(isLifted);
}
}  // namespace

CityLevelUpWindow::CityLevelUpWindow() {
  // A touch beside the medal must not end the window before the chest has been opened.
  closeIfBackgroundIsClicked = false;
  m_lowFrameRate = false;
}

void CityLevelUpWindow::OnCreate() {
  QevWindow::OnCreate();
  areaToClickAndOpenChest->OnClickEvent.Add(this, &CityLevelUpWindow::AreaToClickAndOpenChest_OnClickEvent);
  chestRewardsWindowInstance->OnClose.Add(this, &CityLevelUpWindow::HandleChestRewardsWindowClosed);
}

void CityLevelUpWindow::Open(int newLevel) {
  CloseAll();
  if (CityManager* city = CityManager::Instance) {
    city->selection.GoIdle();
    // Made before the show starts and kept in a shared pointer, which is handed to the rewards
    // window when the chest opens.
    rewards_ = std::make_shared<RewardsRegistry>(city->totals.GenerateCityLevelUpRewards(newLevel, false));
  }
  level = newLevel;
  QevWindow::Open();
  LiftNews(true);
  // An earlier run may have left the medal small and in its corner. The pose is reset before
  // Celebrate sets its own starting values.
  ResetTweenedElements();
  // Levels count from 0, so this is the number the player had until now: for level 4 it reads 4,
  // and Celebrate changes it to 5.
  levelText->text = std::to_string(level);
  int needed = CityTotals::GetCityLevelForNextHq();
  nextStep->text = Words::Key("CITY_LEVEL_HEADQUARTERS", {std::to_string(needed)});
  nextStep->Parent()->object->SetActive(needed > level);
  // Both stay hidden until ShowChest, so nothing can be touched while there is no chest.
  for (Component* later :
       {static_cast<Component*>(touchToClaim.Get()), static_cast<Component*>(areaToClickAndOpenChest.Get())})
    later->object->SetActive(false);
  SoundManager::Instance()->Play2DSound(cityLevelUpJingle, SoundMangerAudiomixers::JINGLE);
  Celebrate();
}

// The chest may have had its moment while another window lay over this one; nothing else leads on.
void CityLevelUpWindow::OpenFromStack() {
  QevWindow::OpenFromStack();
  // While the timeline still runs, its own last call brings the chest. A chest that is already
  // there must not be loaded twice.
  if (mySequence && !mySequence->IsActive() && !chestRewardInstance) ShowChest();
}

void CityLevelUpWindow::Celebrate() {
  Object& number = *levelText->object;
  medalAndTitle->alpha = 0;
  medal->object->SetLocalScale(vec3(2));
  title->object->SetLocalScale(vec3(2));
  constexpr float TURN = 20;  // seconds
  // Half a turn in 10 seconds, relative and linear, repeats without a visible seam. It is not part
  // of the timeline, so ResetTweenedElements has to stop it separately.
  Tweens::RotateLocal(*yellowRays->object, vec3(0, 0, 180), TURN / 2).By().Easing(Ease::Linear).Loops(-1);
  Timeline line(*this);
  line.Insert(0, Motion::Fade(*medalAndTitle, 1, 0.8f));
  line.Insert(0, Tweens::Scale(*medal->object, vec3(1), 0.8f).Easing(Ease::OutCubic));
  line.Insert(0, Tweens::Scale(*title->object, vec3(1), 0.8f).Easing(Ease::OutCubic));
  line.Insert(0.8f, Motion::Fade(*levelText, 0, 0.5f));
  // The old number has just faded out, 0.8 + 0.5 = 1.3, so the change of text is not seen. The new
  // one starts at 3.3 times its size and drops into place.
  line.CallAt(1.3f, [this, &number] {
    levelText->text = std::to_string(level + 1);
    number.SetLocalScale(vec3(3.3f));
  });
  line.Insert(1.3f, Motion::Fade(*levelText, 1, 0.2f).Easing(Ease::OutExpo));
  line.Insert(1.3f, Tweens::Scale(number, vec3(1), 0.2f).Easing(Ease::OutExpo));
  // Halfway through the number's 0.2 seconds of falling, so that sound, glow and the medal's
  // recoil come with the impact.
  line.CallAt(1.4f, [this] {
    SoundManager::PlayUI(punchClip);
    glowParticle->object->SetActive(true);
  });
  line.Insert(1.4f, Tweens::Scale(*medal->object, vec3(0.8f), 0.65f).Easing(Ease::OutElastic));
  // The flash rises from 1.95 to 2.275 and sinks back to RAYS by 2.6, just when the medal leaves.
  line.Insert(1.95f, Motion::Fade(*yellowRays, 1, 0.325f));
  line.Insert(2.275f, Motion::Fade(*yellowRays, RAYS, 0.325f));
  // A call and not a ready tween: the anchor's place is read when the medal sets off, so a resize
  // before that does no harm.
  line.CallAt(2.6f, [this] { Motion::SlideTo(*medal, medalAnchor->OnCanvas().Middle(), 0.3f); });
  line.Insert(2.6f, Tweens::Scale(*medal->object, vec3(0.5f), 0.3f));
  line.Insert(2.6f, Motion::Fade(*title, 0, 0.3f));
  line.Insert(2.6f, Tweens::Scale(*title->object, vec3(0.3f), 0.3f));
  line.CallAt(2.9f, [this] { ShowChest(); });
  // Kept so that Close can stop it and OpenFromStack can tell whether it has run out.
  mySequence = line;
}

// The medal has gone to a corner that is now elsewhere.
void CityLevelUpWindow::OnResize() {
  // ResetTweenedElements puts the medal at 0, so any other place means that it has set off. A
  // slide of 0 seconds moves it without a show.
  if (medal->object->LocalPosition() != vec3(0)) Motion::SlideTo(*medal, medalAnchor->OnCanvas().Middle(), 0);
}

void CityLevelUpWindow::ShowChest() {
  // Under another window no chest is loaded; OpenFromStack calls again when this one is back on
  // top.
  if (!IsSeen()) return;
  ChestController& chest = loadChesthelper->Initialize("");
  // The chest waits for the player's touch on the area below.
  chest.openAutomatically = false;
  chest.OnChestOpened.Add(this, &CityLevelUpWindow::HandleOnChestOpened);
  chestRewardInstance = chest;
  areaToClickAndOpenChest->object->SetActive(true);
  touchToClaim->object->SetActive(true);
  touchToClaim->alpha = 0;
  touchToClaim->object->SetLocalScale(vec3(2));
  Motion::Fade(*touchToClaim, 1, 0.3f);
  Tweens::Scale(*touchToClaim->object, vec3(1), 0.3f);
}

void CityLevelUpWindow::AreaToClickAndOpenChest_OnClickEvent(Object&) {
  // Touches before the chest is ready, or after it has opened, do nothing.
  if (!chestRewardInstance || !chestRewardInstance->ReadyToBeOpened() || chestRewardInstance->IsAlreadyOpen()) return;
  chestRewardInstance->Open();
  areaToClickAndOpenChest->object->SetActive(false);
}
void CityLevelUpWindow::HandleOnChestOpened(ChestController&) {
  EventTracker::CityLevelUpRewardClaim();
  touchToClaim->object->SetActive(false);
  nextStep->Parent()->object->SetActive(false);
  chestRewardsWindowInstance->OpenAndShowAll(rewards_, GetType().name, 0.4f, true);
}
void CityLevelUpWindow::HandleChestRewardsWindowClosed() {
  // Close also closes the rewards window, which can lead back here. The test keeps OnLevelUpFinish
  // from being raised for a window that is no longer open.
  if (!IsOpened()) return;
  Close(false);
  OnLevelUpFinish.Raise();
}

void CityLevelUpWindow::Close(bool withAnimation) {
  if (!IsOpened()) return;
  QevWindow::Close(withAnimation);
  LiftNews(false);
  // Stopped before the pose is reset; otherwise its tweens would go on moving what has just been
  // put back, and its last call could still load a chest.
  if (mySequence) mySequence->Kill();
  mySequence.reset();
  ResetTweenedElements();
  chestRewardsWindowInstance->Close();
  loadChesthelper->Close();
}
void CityLevelUpWindow::ResetTweenedElements() {
  Tweens::Kill(*yellowRays->object);
  yellowRays->alpha = RAYS;
  glowParticle->object->SetActive(false);
  for (Rect* moved : {medal.Get(), static_cast<Rect*>(title.Get()), static_cast<Rect*>(levelText.Get())}) {
    moved->object->SetLocalScale(vec3(1));
    moved->object->SetLocalPosition(vec3(0));
    moved->alpha = 1;
  }
}
