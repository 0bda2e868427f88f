/*
 * Holds what the camera does in each state of a match. The state machine enters a state with its
 * parameters, gives it the frames and lets it clean up on leaving. States move the camera either
 * by tweens started in Enter or by covering a share of the remaining way each frame. Some remember
 * the camera's pose in Init, so it must be right by then. Those that add the camera's Offset do so
 * to a stored place, never to the present one.
 */
#include "windows/fight/stage/camera/CameraStates.h"

#include "engine/base/log.h"
#include "engine/world/world.h"
#include "rules/matches/CombatManager.h"
#include "windows/fight/stage/camera/CombatDebugCamera.h"
#include "windows/fight/stage/intros/MatchIntro.h"

DESCRIBE(CameraStates::CameraState) { type.Base<FSM::FSMState>(); }
DESCRIBE(CameraStates::IntroState) {
  type.Base<CameraState>();
  FIELDS(initialPosition, initialRotation, introTime, introTimeForNewRound);
}
DESCRIBE(CameraStates::ChooseFightersState) { type.Base<CameraState>(); }
DESCRIBE(CameraStates::CombatState) {
  type.Base<CameraState>();
  FIELDS(minCameraDistance, maxCameraZoom, minCameraZoom, minZPosition, xRange, minMarginX, maxMarginX, minMarginY,
         maxMarginY, move, rotate, followCurrentStepTarget);
}
DESCRIBE(CameraStates::ApplySkillState) {
  type.Base<CameraState>();
  FIELDS(smooth);
}
DESCRIBE(CameraStates::ShowingResultsState) {
  type.Base<CameraState>();
  FIELDS(animationTime, cameraPositionAnchorTag, cameraLookAtAnchorTag);
}
DESCRIBE(CameraStates::ShowingChestState) {
  type.Base<CameraState>();
  FIELDS(chestCameraPositionAnchorTag, chestCameraLookAtAnchorTag, multiChestsCameraPositionAnchorTag,
         multiChestsCameraLookAtAnchorTag, animationTime, fovForMultiChests);
}

namespace CameraStates {

namespace {
constexpr float REFERENCE_HEIGHT = 720;  // all measures in points of the picture count on one that high
constexpr float LOOK_SPEED = 5;
constexpr float LONGEST_SHOT = 4;  // seconds, should the blow never land

// Clamped so that a long frame lands on the goal instead of passing it.
float Share(float seconds) { return std::clamp(seconds, 0.0f, 1.0f); }
}  // namespace

// The cast is unchecked, so the owner must be a CombatDebugCamera. States with an Init of their
// own call this first, as they need camera_.
void CameraState::Init() { camera_ = static_cast<CombatDebugCamera*>(owner); }

// Covers a share of the angle that is left, so the turn slows down as it nears its end; a share of
// 1 turns at once.
void CameraState::TurnTowards(vec3 point, float share) {
  Object& eye = *camera_->object;
  // From a point to itself there is no direction to look along.
  if (point == eye.Position()) return;
  eye.SetRotation(glm::slerp(eye.Rotation(), LookAlong(point - eye.Position()), Share(share)));
}

void IntroState::Init() {
  CameraState::Init();
  // The pose to which a new round and the end of a film return.
  originalPosition_ = camera_->object->Position();
  originalRotation_ = camera_->object->Euler();
}

void IntroState::Fly(vec3 position, vec3 rotation, float seconds) {
  Object& eye = *camera_->object;
  Tweens::Move(eye, position, seconds).Easing(Ease::OutQuart);
  Tweens::Rotate(eye, rotation, seconds).Easing(Ease::OutQuart).OnComplete([this] {
    // Exit leaves these tweens running, so another state may have taken over before they complete.
    if (fsm->GetCurrentState() == this) ChangeState(&camera_->chooseFightersState);
  });
}

// There are three ways in: a new round flies back to the original pose, a match without a film
// drops from above, and a film takes the camera over. The first two go on to chooseFightersState
// by themselves; with a film, the change has to come from outside.
void IntroState::Enter(const FSMParameters& parameters) {
  CameraState::Enter(parameters);
  Object& eye = *camera_->object;
  Tweens::Kill(eye);
  auto [intro, resetForNewRound] = parameters.Get<Entry>();
  hasIntro_ = intro;
  if (resetForNewRound) return Fly(originalPosition_, originalRotation_, introTimeForNewRound);
  if (!intro) {
    // The present pose is the goal of the flight, so it is read before the starting pose replaces
    // it.
    vec3 position = eye.Position(), rotation = eye.Euler();
    eye.SetPosition(initialPosition);
    eye.SetEuler(initialRotation);
    return Fly(position, rotation, introTime);
  }
  Object& anchor = World::Get().Create("Camera Intro Anchor");
  anchor.tag = CombatDebugCamera::INTRO_CAMERA_ANCHOR_NAME;
  eye.SetParent(&anchor, false);
  if (!intro->cameraController.empty()) eye.Add<Animator>().SetController(intro->cameraController);
  if (auto* noise = camera_->noiseAndShake()) noise->SetEnabled(false);
}

void IntroState::Exit(FSMState* nextState) {
  CameraState::Exit(nextState);
  // Only a film leaves something to undo, and the flag is cleared so that it is undone once.
  if (!std::exchange(hasIntro_, false)) return;
  Object& eye = *camera_->object;
  if (auto* noise = camera_->noiseAndShake()) noise->SetEnabled(true);
  // Removed before the pose is restored, so that it cannot move the camera again.
  if (auto* player = eye.Get<Animator>()) player->Remove();
  eye.SetParent(nullptr);
  eye.SetPosition(originalPosition_);  // wherever the film has left it
  eye.SetEuler(originalRotation_);
}

void ChooseFightersState::Enter(const FSMParameters& parameters) {
  CameraState::Enter(parameters);
  originalPosition_ = camera_->object->Position();
}

// Added to the stored place; on the present one the offsets would pile up frame by frame.
void ChooseFightersState::OnLateFrame() { camera_->object->SetPosition(originalPosition_ + camera_->Offset()); }

void CombatState::Init() {
  CameraState::Init();
  // The framing keeps backing away along this direction, even if the camera has been turned since.
  initialForward_ = camera_->object->Forward();
}

void CombatState::Enter(const FSMParameters& parameters) {
  CameraState::Enter(parameters);
  // This sets the drift's range to zero as well, so it does not return by itself while the fight
  // is framed.
  if (auto* noise = camera_->noiseAndShake()) noise->StopNoise(false);
  framed_ = camera_->object->Position();
  shotEnds_.reset();
}

float CombatState::ZoomForAspectRatio() const {
  vec2 pixels = camera_->View().Pixels();
  // A picture of 4:3 or narrower gives 55, one of 16:9 or wider 37.66, and 3:2 about 48.4.
  return glm::mix(maxCameraZoom, minCameraZoom, Share((pixels.x / pixels.y - 1.33f) / (1.777f - 1.33f)));
}

void CombatState::NoteWhoFell() {
  // Who is gone or alive again is forgotten, so that a later death gets a time of its own.
  std::erase_if(deadFighters_, [](auto& dead) { return !dead.fighter || !dead.fighter->IsDead(); });
  for (AbstractFighter* f : CombatManager::Instance->GetFighters()) {
    bool isKnown =
        std::any_of(deadFighters_.begin(), deadFighters_.end(), [&](auto& dead) { return dead.fighter == f; });
    if (f->IsDead() && !isKnown) deadFighters_.push_back({f, World::Get().screen.time});
  }
}

bool CombatState::IsIncluded(const AbstractFighter& fighter) const {
  for (auto& dead : deadFighters_)
    if (dead.fighter == &fighter) return World::Get().screen.time - dead.diedAt < CombatDebugCamera::DEATH_DELAY;
  return true;
}

// Boxes all points to be shown on the picture, adds the margins, and follows the ray through the
// middle of the box down to the floor at height 0. It also stores the squared diagonal of the box,
// from which OnLateFrame then takes the distance.
vec3 CombatState::GetFightersCenter() {
  const CameraView& view = camera_->View();
  // 1920 by 1080 pixels count as 1280 by 720, so margins and zoom do not depend on the resolution.
  vec2 pixels = view.Pixels(), size(REFERENCE_HEIGHT * pixels.x / pixels.y, REFERENCE_HEIGHT);
  positionsToIncludeInCamera_.clear();
  auto include = [&](vec3 place) { positionsToIncludeInCamera_.push_back(vec2(view.WorldToViewport(place)) * size); };
  for (AbstractFighter* f : CombatManager::Instance->GetFighters())
    if (f->IsAlive() && IsIncluded(*f)) include(f->object->Position());
  if (extraPositionToIncludeInCamera_) include(*extraPositionToIncludeInCamera_);
  if (positionsToIncludeInCamera_.empty()) return vec3(0);
  vec2 low = positionsToIncludeInCamera_[0], high = low;
  for (vec2 p : positionsToIncludeInCamera_) low = glm::min(low, p), high = glm::max(high, p);
  low -= vec2(minMarginX, minMarginY);
  high += vec2(maxMarginX, maxMarginY);
  // Left squared, as the value it is compared with is: a box of 400 by 300 gives 250000.
  maxDistanceBetweenFighters_ = glm::dot(high - low, high - low);
  Ray ray = view.RayThrough(view.ViewportToPixel((low + high) / 2.0f / size));
  // From a height of 30 with a slope of -0.6 the floor is 50 away. A level or rising ray never
  // meets it.
  if (ray.direction.y < -1e-3f) return ray.from - ray.direction * (ray.from.y / ray.direction.y);
  Log::Error("[ERROR] Cant' find floor");
  return vec3(0);
}

void CombatState::OnLateFrame() {
  Object& eye = *camera_->object;
  float step = camera_->Step();
  // A killing blow's shot holds the camera until the hit lands or the time is up.
  if (shotEnds_ && World::Get().stage.time < *shotEnds_) return;
  shotEnds_.reset();
  if (!CombatManager::Instance || (followCurrentStepTarget && !target)) return;
  NoteWhoFell();
  vec3 focus = followCurrentStepTarget ? target->Position() : GetFightersCenter();
  if (move) {
    // 250000 gives a share of 0.28, on a wide screen a distance of about 28.6 between 25 and
    // 37.66.
    float far = Share(maxDistanceBetweenFighters_ / CAMERA_ZOOM_EMPIRIC_VALUE);
    vec3 goal = focus - initialForward_ * glm::mix(minCameraDistance, ZoomForAspectRatio(), far);
    goal.x = std::clamp(goal.x, -xRange, xRange);
    goal.z = std::max(goal.z, minZPosition);
    // Eased without the offset, so that shakes do not feed back into the framing; a step of 0.02 s
    // covers 2% of the rest.
    framed_ += (goal - framed_) * Share(step);
    eye.SetPosition(framed_ + camera_->Offset());
  }
  if (rotate) TurnTowards(focus, step);
}

void CombatState::MemorableDeathCamera(AbstractFighter& attacker, AbstractFighter& target) {
  Object& eye = *camera_->object;
  vec3 middle = (attacker.object->Position() + target.object->Position()) / 2.0f;
  // Stored in framed_ too, so that the framing later eases away from this shot instead of jumping.
  framed_ = middle + vec3(0, 10, -11);
  eye.SetPosition(framed_);
  eye.SetRotation(LookAlong(middle + vec3(0, 2, 0) - framed_));
  // Counted on the stage's clock, unlike the deaths, which go by the screen's.
  shotEnds_ = World::Get().stage.time + LONGEST_SHOT;
  attacker.AnimationNotifier->RegistreHitCallback(*this, [this] { shotEnds_.reset(); });
}

void CombatState::SetPointToIncludeInCamera(vec3 point, bool toggle) {
  extraPositionToIncludeInCamera_ = toggle ? std::optional(point) : std::nullopt;
}

void ApplySkillState::Init() {
  CameraState::Init();
  position_ = camera_->object->Position();
  rotation_ = camera_->object->Rotation();
}

void ApplySkillState::OnFrame() {
  Object& eye = *camera_->object;
  // With smooth at 10, a step of 0.02 s covers a fifth of what is left.
  float share = Share(camera_->Step() * smooth);
  eye.SetPosition(glm::mix(eye.Position(), position_, share));
  eye.SetRotation(glm::slerp(eye.Rotation(), rotation_, share));
}

void ShowingResultsState::Enter(const FSMParameters& parameters) {
  CameraState::Enter(parameters);
  Object& eye = *camera_->object;
  Tweens::Kill(eye);
  Object* place = World::Get().FindByTag(cameraPositionAnchorTag);
  lookAt_ = World::Get().FindByTag(cameraLookAtAnchorTag);
  // Both anchors are needed; if one is missing the camera stays put, and clearing lookAt_ keeps
  // OnFrame from turning it.
  if (!place || !lookAt_) {
    lookAt_ = nullptr;
    return;
  }
  // While the tween moves the camera, OnFrame turns it; without animation time both happen here at
  // once.
  if (animationTime > 0) {
    Tweens::Move(eye, place->Position(), animationTime);
    return;
  }
  eye.SetPosition(place->Position());
  TurnTowards(lookAt_->Position(), 1);
}

void ShowingResultsState::OnFrame() {
  if (lookAt_ && animationTime > 0) TurnTowards(lookAt_->Position(), camera_->Step() * LOOK_SPEED);
}

void ShowingResultsState::Exit(FSMState* nextState) {
  CameraState::Exit(nextState);
  lookAt_ = nullptr;
}

void ShowingChestState::Enter(const FSMParameters& parameters) {
  CameraState::Enter(parameters);
  Object& eye = *camera_->object;
  Tweens::Kill(eye);
  bool many = parameters.Get<Entry>().multiChests;
  Object* place = World::Get().FindByTag(many ? multiChestsCameraPositionAnchorTag : chestCameraPositionAnchorTag);
  lookAt_ = World::Get().FindByTag(many ? multiChestsCameraLookAtAnchorTag : chestCameraLookAtAnchorTag);
  // Without a place the camera stays but still turns, if there is something to look at.
  if (!place) return;
  Timeline way(eye);
  way.Append(Tweens::Move(eye, place->Position(), animationTime));
  CameraView& view = camera_->View();
  if (many)
    way.Append(Tweens::To(
        view, [&view] { return view.field; }, [&view](float v) { view.field = v; }, fovForMultiChests, animationTime));
}

void ShowingChestState::OnLateFrame() {
  // Aimed anew each frame, because the camera may still be on its way.
  if (lookAt_) TurnTowards(lookAt_->Position(), camera_->Step() * LOOK_SPEED);
}

}  // namespace CameraStates
