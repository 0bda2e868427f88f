#pragma once
#include "core/FSM.h"
#include "engine/anim/pose.h"
#include "engine/render/figure_view.h"
#include "rules/fight/CombatFeedback.h"
#include "windows/fight/stage/fighter/FighterFloorMarksController.h"

// What a gladiator leaves on the floor: footprints, the track of a push, and soft shadows under feet and hips.
class FloorMarksAndShadows : public View, public FighterShadow {
 public:
  static constexpr float MINIMUM_TIME_BETWEEN_FOOTSTEPS = 0.35f;  // of both feet together
  static constexpr float VERTICAL_LIMIT = 0.1f;                   // below it a foot is on the floor
  static constexpr float VERTICAL_LIMIT_CITY = 0.05f;             // of walkers in the city, who are smaller
  float footStepSize = 1;
  float verticalAnlgeRange = 10;  // by how many degrees a foot that lands may be off level
  float blobshadowScale = 1;      // of the feet
  Event<> OnStep;                 // also when a push begins
  DESCRIBED_CLASS(FloorMarksAndShadows)

  void Initialize() override;
  void Toggle(bool on) override;
  void FadeInShadows() override { FadeShadows(0, 1); }
  void FadeOutShadows() override { FadeShadows(shadows_, 0); }

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnLateFrame() override;
  void Draw(DrawList& list) override;

 private:
  struct Foot {
    bool hasLanded = false;
  };
  void FadeShadows(float from, float to);
  void SetShadows(float strength);
  void Watch(Foot& foot, const Pose::Foot& now);
  void FootStep(vec3 point, vec3 direction);
  void StateChanged(FSM::FSMState* old, FSM::FSMState* now);
  const Pose* GetPose() const;

  Ref<FigureView> figure_;
  Ref<AbstractFighter> fighter_;  // none for a walker of the city
  Ref<FighterFloorMarksController> marksController_;
  Foot left_, right_;
  double lastStep_ = -1;
  double watchesFrom_ = 0;
  float verticalLimitToUse_ = VERTICAL_LIMIT;
  float shadows_ = 1, fadesTo_ = 1;
};
