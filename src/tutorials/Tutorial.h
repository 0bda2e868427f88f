#pragma once
#include <set>

#include "engine/world/component.h"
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
  bool IsFreeForLessons() const;  // nothing else wants the player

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
  void LeadTo(size_t step);
  void EndModule();
  void BreakOff();  // until its moment comes again
  void GiveFree();  // until the next visit
  void Play(const TutorialStep& step);
  void Point(const TutorialStep& step);
  void Sink(const TutorialStep& step);
  static void FlyTo(const std::string& what);
  void Resume() {
    if (stage_) GoTo(step_ + 1);  // none once the player leaves the scene, where he may still end a film or a talk
  }
  void GoTo(size_t step);
  size_t AfterLastMilestone() const;
  bool CatchUp();  // with a player who is further than the lesson
  bool IsUndone() const;
  bool IsReading();
  static bool IsWanted(const TutorialStep& step);
  bool TakeAnotherWay();
  void HandleOnPress(Object& target);
  void Wait(const TutorialStep& step, bool hasWaited);
  bool IsLeading() const;
  bool IsWaiting() const;
  bool IsPressAtWork() const;
  void PlayFilm(const std::string& name);

  std::vector<TutorialConsumableStage*> stages_;  // of this scene
  std::set<const TutorialConsumableStage*> freed_;
  std::map<std::pair<const TutorialConsumableStage*, size_t>, int> led_;  // how often, since which milestone
  Ref<TutorialConsumableStage> stage_;
  size_t step_ = 0;
  bool begun_ = false;   // the step has done what it does once
  bool sinks_ = false;   // what it shows has begun
  bool wasFree_ = true;  // until this step the player did as he liked
  int tries_ = 0;        // presses of the player on what this step points at
  float quiet_ = 0;      // seconds in which a lesson could have begun
  float sinceLook_ = 0;  // seconds since the screen was searched
  Ref<Object> found_;    // by the last search
  vec2 foundAt_{0};
  float age_ = 0;      // seconds of this step
  float missing_ = 0;  // seconds without the thing to point at
  float reads_ = 0;    // seconds for which an explanation is open
};
