#pragma once
#include <set>

#include "engine/world/component.h"
#include "tutorials/PlayedStep.h"
#include "tutorials/TutorialConsumableStage.h"

// Plays the lessons, one at a time: whenever nothing else wants the player, the first whose moment has come. Stands
// beside the root of the game. A lesson that ends is kept in the saved game and never comes again.
class Tutorial : public Component {
 public:
  static inline Ref<Tutorial> Instance;
  Event<const std::string&> OnTutorialComplete;  // which lesson
  DESCRIBED_CLASS(Tutorial)

  bool IsSomeTutorialActive() const { return stage_; }
  const TutorialConsumableStage* ActiveStage() const { return stage_; }
  size_t ActiveStep() const { return step_; }
  // Those that could not go on in this scene.
  const std::set<const TutorialConsumableStage*>& Freed() const { return freed_; }
  static bool isTutorialDone(const std::string& stage);
  const std::string& FirstGrown() const { return firstGrown_; }  // the kind of building, in this visit; none yet
  bool IsFreeForLessons() const;                                 // nothing else wants the player

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  void Init();
  void LeaveScene();
  void LookForStage();
  TutorialConsumableStage* FindDueStage() const;  // the first whose time has come, or none
  bool HasLostServer() const;
  void StartNextModule(TutorialConsumableStage& stage);
  void EndModule();
  void BreakOff();  // until its moment comes again
  void GiveFree();  // until the next visit
  const TutorialStep* Now() const;
  size_t AfterLastMilestone() const;
  void GoTo(size_t step);
  void Resume() { GoTo(step_ + 1); }
  void Begin(const TutorialStep& step);
  void TakeTurn(PlayedStep::Turn turn);
  void HandleOnPress(Object& target);

  std::vector<TutorialConsumableStage*> stages_;  // of this scene
  std::set<const TutorialConsumableStage*> freed_;
  std::map<std::pair<const TutorialConsumableStage*, size_t>, int> begun_;  // how often, after which milestone
  Ref<TutorialConsumableStage> stage_;
  size_t step_ = 0;
  std::string firstGrown_;
  std::shared_ptr<PlayedStep> played_;  // none between two steps
  float quiet_ = 0;                     // seconds in which a lesson could have begun
};
