#pragma once
#include "core/FSM.h"
#include "core/utils/FifoBuffer.h"
#include "engine/base/curve.h"
#include "engine/input/pointer.h"
#include "rules/events/carnival/SpinController.h"
#include "windows/events/carnival/SpinWheel.h"

// Plays the carnival's game on the wheel beside it: waits for a swipe, turns the wheel to what was drawn, tells what
// that is, and draws the awning while the next wheel is put up.
class SpinMinigameFsm : public Component, public PointerHandler {
 public:
  static constexpr float MAX_SWIPE_DIST = 100;

  class SpinState : public FSM::FSMState {
   public:
    void Init() override { myOwner = static_cast<SpinMinigameFsm*>(owner); }

   protected:
    SpinMinigameFsm* myOwner = nullptr;
  };
  // The wheel waits for the player.
  class SpinMinigameFsmIdleState : public SpinState {
   public:
    void Enter(const FSMParameters& parameters) override;
    void OnFrame() override;

   private:
    float Counter = 0;
    bool tutorialShown = false;
  };
  class SpinMinigameFsmRunningState : public SpinState {
   public:
    void Enter(const FSMParameters& parameters) override;
  };
  class SpinMinigameFsmSlowingDownState : public SpinState {
   public:
    void Enter(const FSMParameters& parameters) override;
    void OnFrame() override;

   private:
    float from = 0, turn = 0, timeToFinish = 0, passed = 0;
  };
  class SpinMinigameFsmEndRoundState : public SpinState {
   public:
    void Enter(const FSMParameters& parameters) override;
  };
  class SpinMinigameFsmGameOverState : public SpinState {};

  Event<> OnSpinStartRunning, OnInactiveTimeReached, OnDeadCollected, OnMiniGameFinished;
  Event<const SpinPiece&> OnRewardCollected;
  Event<int> OnNewRoundGenerated;  // its index

  float topVelocity = 1000;  // of the strongest swipe
  float maxTimeRunning = 10, minTimeRunning = 3;
  float InactiveTime = 5;  // until the player is shown how to turn it
  float minDistanceToSpinWheel = 20, inertiaMultiplier = 0.7f;
  float awningTime = 0.45f;
  Curve animationCurve;  // how far the wheel has come by when, both 0 to 1
  AssetRef<SoundClip> winSound, failSound, awningSound;
  // Of slices; resources have their own.
  Colour deathColor = Colour::Hex(0x4a3a34), consumableColor = Colour::Hex(0xee7a6a), orbsColor = Colour::Hex(0xf4a45a),
         normalKeyColor = Colour::Hex(0xa9c4d6), specialKeyColor = Colour::Hex(0xffd75f),
         itemColor = Colour::Hex(0x8a7a9c), statueColor = Colour::Hex(0x8fb98a);
  DESCRIBED_CLASS(SpinMinigameFsm)

  // Of the carnival that is on; a game that was left goes on. False when its wheel can't be played.
  bool Init();
  SpinController& GetController() { return spinController; }
  bool StartMinigame();                  // for tickets
  void GoToNextRound();                  // behind the awning
  bool Continue();                       // after a dead slice, for hard coins
  SpinController::Bundle EndMinigame();  // with the bag, if it isn't lost
  bool IsWaiting() const;                // for a swipe
  bool IsTurning() const;
  static std::string IconOf(const RewardSO& kind);  // one for all items, and one for all consumables

  bool TakesDrag(const PointerEvent&) override { return IsWaiting(); }
  void OnDragBegin(const PointerEvent&) override;
  void OnDrag(const PointerEvent& e) override { swiped_ += e.moved.x; }
  void OnDragEnd(const PointerEvent& e) override;

 protected:
  void OnCreate() override;

 private:
  void StartRunning(float newVelocity);
  void CountSwipe();
  Routine ShowNextRound(bool isFirst);
  void ShowSlices();
  SpinWheel::Slice LookOf(const SpinPiece& piece) const;
  Colour ColourOf(const RewardSO* kind) const;
  SpinWheel& Wheel() const { return *Get<SpinWheel>(); }

  SpinController spinController;
  Ref<FSM> fsm;
  SpinMinigameFsmIdleState idleState;
  SpinMinigameFsmRunningState runningState;
  SpinMinigameFsmSlowingDownState slowingDown;
  SpinMinigameFsmEndRoundState endRoundState;
  SpinMinigameFsmGameOverState gameOverState;
  static constexpr size_t SWIPE_MOMENTS = 30;
  FifoBuffer<float> vectorsForInertia{SWIPE_MOMENTS};  // sideways, of the last moments of a swipe
  float swiped_ = 0;                                   // in this picture, however often the mouse has told of it
  float velocity = 0;                                  // below 0 to the left
  float runningTime = 1;
  int desireAngle = 0;
  const SpinPiece* desirePiece = nullptr;
};
