/*
 * Flies the camera to the boss, lets him speak and waits for a press. InitializeIntro saves the
 * camera's place and starts the tweens, whose end calls CameraAnimationEnds; that opens the screen
 * and the banner and starts Present. Once Present has set canQuit_, a press seen in OnFrame starts
 * End, which closes both, fades out, gives the camera back and destroys the object. With no camera
 * or no boss the intro is reported as initialized and ended at once.
 */
#include "windows/fight/stage/intros/BossIntro.h"

#include "engine/input/input.h"
#include "engine/ui/follow.h"
#include "engine/ui/motion.h"
#include "engine/world/world.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/definitions/BaseMatch.h"
#include "windows/fight/NewCombatHud.h"
#include "windows/fight/banners/BossPresentation.h"
#include "windows/fight/stage/camera/CameraFade.h"

DESCRIBE(BossIntro) {
  type.Base<MatchIntro>();
  FIELDS(dialogKey, dialogPrefab, initialFov, finalFov, introTime, lookAtOffset, initialOffset, targetOffset);
}

namespace {
constexpr float FIRST_FADE = 0.3f, ROLL = -10;
constexpr float BEFORE_SPEAKING = 1.5f, LAST_DELAY = 0.3f, LAST_FADE = 0.3f;
constexpr float TOUCH_FADE = 1.5f;
constexpr float FOLLOW_SPEED = 5;
constexpr Colour BLACK{0, 0, 0, 1}, CLEAR{0, 0, 0, 0};
}  // namespace

// Who is marked in the mission's line-up; enemies enter the snapshot in the same order.
AbstractFighter* BossIntro::FindBoss() const {
  CombatManager& combat = *CombatManager::Instance;
  if (!combat.Match || combat.Match->mode != MatchMode::DEFAULT) return nullptr;
  auto* mode = combat.Match->GetCombatModeSO<DefaultCombatMode>();
  auto& enemies = combat.Arena.MatchSnapshot->enemyInfo;
  if (!mode || !mode->enemiesPreset || !enemies || enemies->rounds.empty()) return nullptr;
  auto& places = mode->enemiesPreset->fighterPositions;
  auto& ids = enemies->rounds[0].fightersIds;
  // Places and ids are matched by index, up to the end of the shorter list, and the first marked
  // place wins. If the second place is the boss's and the ids are 7 and 9, fighter 9 is returned.
  for (size_t i = 0; i < std::min(places.size(), ids.size()); ++i)
    if (places[i].isBoss) return combat.GetFighter(ids[i], false);
  return nullptr;
}

void BossIntro::InitializeIntro() {
  MatchIntro::InitializeIntro();
  camera_ = CombatDebugCamera::Main();
  boss_ = FindBoss();
  if (!camera_ || !boss_) {  // nobody to present
    Initialized();
    // The base version on purpose: the override would move the camera to before_, which has not
    // been filled yet.
    MatchIntro::IntroEnds();
    return object->Destroy();
  }
  Object& eye = *camera_->object;
  // Has to come before Fly, which moves the camera and changes its field of view.
  before_ = {eye.Position(), eye.Rotation(), camera_->View().field};
  fade_ = eye.Get<CameraFade>();
  Fly(eye);
  if (boss_->MyIk) boss_->MyIk->SetTarget(&eye, false);
  Initialized();
}

void BossIntro::Fly(Object& eye) {
  Object& boss = *boss_->object;
  if (cameraAnchor) cameraAnchor->SetPosition(boss.Position());
  lookAtPosition_ = boss_->GetHeadPoint(false) - vec3(0, lookAtOffset, 0);
  targetPosition_ = boss.PointToWorld(targetOffset);
  vec3 start = boss.PointToWorld(initialOffset);
  eye.SetPosition(start);
  // Begins tilted by ROLL. The rotation below aims at a view without it, so the camera levels out
  // on the way.
  eye.SetRotation(LookAlong(lookAtPosition_ - start) * FromEuler({0, 0, ROLL}));
  // All three tweens take introTime, so the end of this one stands for the end of the flight.
  Tweens::Move(eye, targetPosition_, introTime).Easing(Ease::InCubic).OnComplete([this] { CameraAnimationEnds(); });
  Tweens::Rotate(eye, ToEuler(LookAlong(lookAtPosition_ - targetPosition_)), introTime).Easing(Ease::InCubic);
  if (fade_) {
    fade_->SetScreenOverlayColor(BLACK);
    fade_->StartFade(CLEAR, FIRST_FADE);
  }
  CameraView& view = camera_->View();
  view.field = initialFov;
  Tweens::To(
      view, [&view] { return view.field; }, [&view](float v) { view.field = v; }, finalFov, introTime)
      .Easing(Ease::Linear);
}

void BossIntro::CameraAnimationEnds() {
  if (auto* noise = camera_->noiseAndShake()) noise->SetEnabled(true);
  // From here on OnFrame steers the camera; earlier it would pull against the tweens.
  cameraAnimationEnds_ = true;
  if (const Object* screen = Assets::Template(dialogPrefab)) {
    screen_ = World::Get().Instantiate(*screen);
    // Hidden at first, as Present brings the parts back by name, one after the other.
    for (Object* part : screen_->Children()) part->SetActive(false);
  }
  if (NewCombatHud* hud = NewCombatHud::Instance) banner_ = hud->OpenBossPresentation(boss_->GetFighterName());
  StartRoutine(Present());
}

// Null when the screen, the part or a text in it is missing, so callers have to test the result.
Text* BossIntro::Show(const char* name) {
  Object* part = screen_ ? screen_->Find(name) : nullptr;
  if (!part) return nullptr;
  part->SetActive(true);
  return part->GetInChildren<Text>();
}

Routine BossIntro::Present() {
  boss_->AddedToArenaCelebration();
  co_await Seconds(BEFORE_SPEAKING);
  if (Text* line = Show("speech")) line->text = Words::Key(dialogKey);
  if (screen_)
    if (auto* follow = screen_->GetInChildren<Follow>()) follow->target = boss_->GetHead();
  if (Text* touch = Show("touch")) Motion::Fade(*touch, 0, TOUCH_FADE).From().Loops(-1, true);
  // Set last, so a press while the boss has not spoken yet does not end the intro.
  canQuit_ = true;
}

void BossIntro::OnFrame() {
  if (!AlreadyInitialized() || !cameraAnimationEnds_ || !camera_) return;
  Object& eye = *camera_->object;
  vec3 goal = targetPosition_ + camera_->Offset();
  // At 60 frames a second each step covers a twelfth of the way that is left. The limit of 1 keeps
  // a long frame from overshooting.
  eye.SetPosition(glm::mix(eye.Position(), goal, std::min(1.0f, Step() * FOLLOW_SPEED)));
  if (!canQuit_ || !Input::Get().WasPressed(GetClock())) return;
  // Stops both the steering and the test for presses, so that End is started once.
  cameraAnimationEnds_ = false;
  StartRoutine(End());
}

Routine BossIntro::End() {
  if (screen_) screen_->Destroy();
  if (banner_) banner_->Close();
  co_await Seconds(LAST_DELAY);
  if (fade_) fade_->StartFade(BLACK, LAST_FADE);
  co_await Seconds(LAST_FADE);
  // Tested again, because the boss may have gone during the waits.
  if (boss_ && boss_->MyIk) boss_->MyIk->SetTarget(nullptr, false);
  // The camera jumps back here, while the black overlay hides it.
  IntroEnds();
  if (fade_) fade_->StartFade(CLEAR, LAST_FADE / 2);
  object->Destroy();
}

void BossIntro::IntroEnds() {
  if (camera_) {
    Object& eye = *camera_->object;
    eye.SetPosition(before_.position);
    eye.SetRotation(before_.rotation);
    camera_->View().field = before_.field;
  }
  MatchIntro::IntroEnds();
}

void BossIntro::OnDestroy() {
  // For an object that is destroyed before End has run: the screen was not instantiated under it
  // and would stay behind.
  if (screen_) screen_->Destroy();
}
