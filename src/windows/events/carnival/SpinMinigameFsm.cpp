/*
 * Runs the wheel as a state machine: idle waits for a swipe, running prepares the turn, slowing
 * down carries it out, and the end of the round reports a dead piece or a prize. The piece is
 * drawn first, and the turn is then computed to stop on it. After a prize the machine rests until
 * the listener calls GoToNextRound, whose routine closes the awning, changes the wheel behind it
 * and opens it again. The awning is 1 when closed and 0 when open.
 */
#include "windows/events/carnival/SpinMinigameFsm.h"

#include "core/sound/SoundManager.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/figures.h"
#include "engine/sound/source.h"
#include "engine/world/tween.h"
#include "rules/items/QevEquipableItemManager.h"
#include "rules/rewards/ItemReward.h"
#include "rules/rewards/OrbReward.h"
#include "rules/rewards/ResourceReward.h"
#include "rules/rewards/StatueSO.h"

DESCRIBE(SpinMinigameFsm) {
  type.Base<Component>();
  FIELDS(topVelocity, maxTimeRunning, minTimeRunning, InactiveTime, minDistanceToSpinWheel, inertiaMultiplier,
         awningTime, animationCurve, winSound, failSound, awningSound, deathColor, consumableColor, orbsColor,
         normalKeyColor, specialKeyColor, itemColor, statueColor);
}

namespace {
// Brings any angle into 0 to 360: 725 becomes 5, and -90 becomes 270. Rounding down is what makes
// negative angles come out right.
float FullCircle(float degrees) { return degrees - 360 * std::floor(degrees / 360); }
}  // namespace

void SpinMinigameFsm::OnCreate() {
  fsm = FSM::CreateFSM(*this);
  fsm->AddFSMState({&idleState, &runningState, &slowingDown, &endRoundState, &gameOverState});
}

bool SpinMinigameFsm::Init() {
  // Ends an awning movement or a turning sound left from an earlier visit, before the wheel is set
  // up anew.
  Tweens::Kill(*this);
  Get<AudioSource>()->Stop();
  fsm->ResetFSM(false);
  if (!spinController.Init()) return false;
  // Must come before the slices are drawn, so that they belong to the round that is played next.
  if (spinController.IsRoundWon()) spinController.NextRound();  // the last start ended on it
  Wheel().awning = spinController.GetSpinPieces().empty() ? 1 : 0;
  ShowSlices();
  bool goesOn = spinController.HasGame() && !spinController.IsDead() && !spinController.IsFinalRound();
  // The cast gives both branches a common type. A dead game waits in the game-over state until
  // Continue puts it back to idle.
  fsm->ChangeState(goesOn ? static_cast<FSM::FSMState*>(&idleState) : &gameOverState);
  return true;
}

// There is no fsm before OnCreate. The awning counts too, so no swipe is taken on a covered wheel.
bool SpinMinigameFsm::IsWaiting() const { return fsm && fsm->GetCurrentState() == &idleState && Wheel().awning <= 0; }
bool SpinMinigameFsm::IsTurning() const {
  return fsm && (fsm->GetCurrentState() == &runningState || fsm->GetCurrentState() == &slowingDown);
}

// The game.

bool SpinMinigameFsm::StartMinigame() {
  if (!spinController.StartGame()) return false;
  StartRoutine(ShowNextRound(true));
  return true;
}

void SpinMinigameFsm::GoToNextRound() { StartRoutine(ShowNextRound(false)); }

Routine SpinMinigameFsm::ShowNextRound(bool isFirst) {
  auto draw = [this](float to) {
    return Tweens::To(
        *this, [this] { return Wheel().awning; }, [this](float at) { Wheel().awning = at; }, to, awningTime);
  };
  SoundManager::PlayUI(awningSound);
  // A new game usually finds the awning closed already, by Init or EndMinigame, and only has to
  // open it.
  if (Wheel().awning < 1) {
    draw(1).Easing(Ease::InQuad);
    co_await Seconds(awningTime);
  }
  // Done while the awning covers the wheel, so nobody sees the slices change. For a first round
  // StartGame has already done its part.
  if (!isFirst) spinController.NextRound();
  ShowSlices();
  // After the last round the awning stays closed, and the finish is reported instead of a new
  // round.
  if (spinController.IsFinalRound()) {
    fsm->ChangeState(&gameOverState);
    OnMiniGameFinished();
  } else {
    draw(0).Easing(Ease::OutQuad);
    co_await Seconds(awningTime);
    // IsWaiting asks for 0 or less, so a tween that ends slightly above it would block swipes. The
    // state changes before the event, because the window reads the phase on hearing it.
    Wheel().awning = 0;
    fsm->ChangeState(&idleState);
    OnNewRoundGenerated(spinController.GetRound());
  }
}

bool SpinMinigameFsm::Continue() {
  if (!spinController.AddRetry()) return false;
  fsm->ChangeState(&idleState);
  return true;
}

SpinController::Bundle SpinMinigameFsm::EndMinigame() {
  fsm->ChangeState(&gameOverState);
  auto bag = spinController.TakeBag();
  // Closed at once, without a tween, so the next game starts from a covered wheel.
  Wheel().awning = 1;
  ShowSlices();
  return bag;
}

// Swipes.

void SpinMinigameFsm::OnDragBegin(const PointerEvent&) {
  vectorsForInertia.Clear();
  swiped_ = 0;
}

void SpinMinigameFsm::CountSwipe() {
  // Adds up one frame's movement, however many drag events it had. Frames without movement are
  // left out and don't lower the average.
  if (float moved = std::exchange(swiped_, 0.0f); moved != 0) vectorsForInertia.Add(moved * inertiaMultiplier);
}

void SpinMinigameFsm::OnDragEnd(const PointerEvent&) {
  CountSwipe();
  float sum = 0, moments = 0;
  for (float moved : vectorsForInertia) sum += moved, ++moments;
  vectorsForInertia.Clear();
  float inertia = moments > 0 ? sum / moments : 0;
  // With the default values, frames of 30 and 50 count as 21 and 35, which average 28. That is
  // over the minimum of 20 and gives a velocity of 280; from 100 on it is the top of 1000. The
  // state is asked again, since it may have changed during the drag.
  if (std::abs(inertia) < minDistanceToSpinWheel || !IsWaiting()) return;
  StartRunning(std::clamp(inertia / MAX_SWIPE_DIST, -1.0f, 1.0f) * topVelocity);
}

void SpinMinigameFsm::StartRunning(float newVelocity) {
  // Drawn before the wheel moves. Without a piece nothing starts; otherwise angle and velocity
  // must be set before the state changes, as the next states read them on entering.
  desirePiece = spinController.Spin();
  if (!desirePiece) return;
  desireAngle = spinController.GetAngleIn(*desirePiece);
  velocity = newVelocity;
  fsm->ChangeState(&runningState);
}

// The states.

void SpinMinigameFsm::SpinMinigameFsmIdleState::Enter(const FSMParameters&) {
  Counter = 0;
  tutorialShown = false;
}

void SpinMinigameFsm::SpinMinigameFsmIdleState::OnFrame() {
  myOwner->CountSwipe();
  Counter += myOwner->Step();
  // The flag is touched only once the time is up, so the event comes once for each stay in this
  // state.
  if (Counter > myOwner->InactiveTime && !std::exchange(tutorialShown, true)) myOwner->OnInactiveTimeReached();
}

void SpinMinigameFsm::SpinMinigameFsmRunningState::Enter(const FSMParameters&) {
  SpinMinigameFsm& game = *myOwner;
  game.Wheel().glowing = -1;
  game.Wheel().flickers = true;
  game.runningTime = std::max(game.minTimeRunning, game.maxTimeRunning * game.velocity / game.topVelocity);
  game.OnSpinStartRunning();
  ChangeState(&game.slowingDown);
}

// One full turn for each second, and on to the angle.
void SpinMinigameFsm::SpinMinigameFsmSlowingDownState::Enter(const FSMParameters&) {
  float stop = float(myOwner->desireAngle);
  from = FullCircle(myOwner->Wheel().angle);
  myOwner->Wheel().angle = from;
  // Whole seconds give whole turns; a fraction would make the wheel stop off its angle.
  timeToFinish = std::nearbyint(myOwner->runningTime);
  myOwner->Get<AudioSource>()->Play();
  // From 350 to 20 in 3 seconds, a turn to the right is 1080 + 30 and ends at 1460, which is 20
  // again. To the left it is 1080 + 330, and ends at -1060, also 20.
  turn = timeToFinish * 360 + (myOwner->velocity < 0 ? FullCircle(from - stop) : FullCircle(stop - from));
  if (myOwner->velocity < 0) turn = -turn;
  passed = 0;
}

void SpinMinigameFsm::SpinMinigameFsmSlowingDownState::OnFrame() {
  passed += myOwner->Step();
  bool isThere = passed >= timeToFinish;
  // The last step uses exactly 1, so the wheel stops on its angle whatever the curve or a long
  // frame would give.
  myOwner->Wheel().TurnTo(from + turn * (isThere ? 1 : myOwner->animationCurve.At(passed / timeToFinish)));
  if (isThere) ChangeState(&myOwner->endRoundState);
}

void SpinMinigameFsm::SpinMinigameFsmEndRoundState::Enter(const FSMParameters&) {
  SpinMinigameFsm& game = *myOwner;
  const SpinPiece& piece = *game.desirePiece;
  SpinWheel& wheel = game.Wheel();
  wheel.flickers = false;
  game.Get<AudioSource>()->Stop();
  SoundManager::PlayUI(piece.prize->isDead ? game.failSound : game.winSound);
  if (piece.prize->isDead) {
    // The state changes before the event, as the window reads it back at once.
    ChangeState(&game.gameOverState);
    game.OnDeadCollected();
  } else {
    // The distance from the first piece is its index. This works because desirePiece points into
    // that same list; a copy of the piece would give nonsense.
    wheel.glowing = int(&piece - game.spinController.GetSpinPieces().data());
    wheel.glow = 0.75f;
    wheel.glowSize = 1;
    Timeline(wheel)
        .Append(
            Tweens::To(
                wheel, [&wheel] { return wheel.glowSize; }, [&wheel](float at) { wheel.glowSize = at; }, 2.5f, 0.75f)
                .Easing(Ease::OutBack))
        .Append(Tweens::To(
            wheel, [&wheel] { return wheel.glow; }, [&wheel](float at) { wheel.glow = at; }, 0, 0.5f));
    // The slice is emptied and marked before the event, whose listener takes the icon from it. No
    // state follows here: the machine waits for GoToNextRound.
    wheel.slices[size_t(wheel.glowing)].isEmpty = true;
    game.OnRewardCollected(piece);
  }
}

// Looks.

void SpinMinigameFsm::ShowSlices() {
  SpinWheel& wheel = Wheel();
  wheel.glowing = -1;
  wheel.slices.clear();
  // Slices keep the order of the pieces, so an index into one fits the other.
  for (const SpinPiece& piece : spinController.GetSpinPieces()) wheel.slices.push_back(LookOf(piece));
}

SpinWheel::Slice SpinMinigameFsm::LookOf(const SpinPiece& piece) const {
  // The wheel counts its angles the other way round: a piece from 30 to 90 becomes a slice from
  // 330 to 270.
  SpinWheel::Slice slice{.from = 360 - piece.initRadialPos, .to = 360 - piece.finalRadialPos, .colour = deathColor};
  if (piece.prize->isDead) {
    slice.icon = "skull";
    return slice;
  }
  if (!piece.rewardCollection) {  // the game no longer knows it
    slice.colour = consumableColor;
    slice.icon = "gift";
    return slice;
  }
  const RewardSO* kind = piece.rewardCollection->kind;
  slice.colour = ColourOf(kind);
  slice.icon = IconOf(*kind);
  if (dynamic_cast<const EquipableReward*>(kind))
    slice.tint = QevEquipableItemManager::GetColorForRarity(piece.rewardCollection->rarity);
  // A single thing shows no number.
  if (piece.rewardCollection->quantity > 1) slice.amount = Grouped(piece.rewardCollection->quantity);
  return slice;
}

std::string SpinMinigameFsm::IconOf(const RewardSO& kind) {
  if (dynamic_cast<const EquipableReward*>(&kind)) return "sword";
  return dynamic_cast<const ConsumableReward*>(&kind) ? "potion" : kind.GetSprite();
}

Colour SpinMinigameFsm::ColourOf(const RewardSO* kind) const {
  if (dynamic_cast<const EquipableReward*>(kind)) return itemColor;
  if (dynamic_cast<const StatueSO*>(kind)) return statueColor;
  if (dynamic_cast<const OrbReward*>(kind)) return orbsColor;
  auto* resource = dynamic_cast<const ResourceReward*>(kind);
  // What is no item, statue, orb or resource takes the consumables' colour.
  if (!resource) return consumableColor;
  switch (resource->resourceType) {
    using enum ResourceTypes;
    case FORGESTONE:
    case FORGE_TRANSMUTATION_STONE_R1:
    case FORGE_TRANSMUTATION_STONE_R2:
    case FORGE_TRANSMUTATION_STONE_R3:
    case FORGE_TRANSMUTATION_STONE_R4:
    case FORGE_TRANSMUTATION_STONE_R5:
      return orbsColor;
    case HALLOWEEN_REGULAR_KEY:
    case CHRISTMAS_REGULAR_KEY:
    case VALENTINES_REGULAR_KEY:
      return normalKeyColor;
    case HALLOWEEN_SPECIAL_KEY:
    case CHRISTMAS_SPECIAL_KEY:
    case VALENTINES_SPECIAL_KEY:
      return specialKeyColor;
    default:
      // Other resources bring their own colour; one without a look falls back to the consumables'.
      auto* look = QevResourcesManager::Instance->GetResourceIcon(resource->resourceType);
      return look ? look->color : consumableColor;
  }
}
