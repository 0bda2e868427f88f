#pragma once
#include "data/gladiators/FighterData.h"
#include "data/tasks/Task.h"
#include "engine/files/assets.h"
#include "engine/sound/clip.h"
#include "engine/world/component.h"

class AnimationNotifier;
class Building;

// Beside a house that trains: shows who trains there, striking the dummy from time to time. With more gladiators in the
// city than the device can show, their portrait hangs over the house instead. Who is called looks up to the player.
class FighterCityController : public Component {
 public:
  vec3 place{-0.2f, 0.2f, -1.95f};  // before the dummy, from the building
  float turn = 30, size = 0.5f;
  AssetRef<SoundClip> hitAudioClip, cry{std::string("sounds/training-cry")};
  std::string hitParticles;  // an effect
  DESCRIBED_CLASS(FighterCityController)
  const std::shared_ptr<FighterData>& GetShown() const { return shown_; }

 protected:
  void OnStart() override;
  void OnDestroy() override { DettachFighter(); }

 private:
  using Task = Veltrin::TaskManaging::Task;
  void HandleOnTask(Task& task);
  void HandleOnNewLooks(const FighterData& fighter);
  std::shared_ptr<Task> FindTask() const;
  void Refresh();
  void AttachFighter(Object& model);
  void DettachFighter();
  Routine Train();
  void HandleOnHit();
  void HandleOnSelect(Building&, bool isSelected);

  static inline int gladiatorsAlive = 0;  // of all houses
  std::shared_ptr<FighterData> shown_;
  Ref<Object> model_;
  Ref<AnimationNotifier> notifier_;
  RoutineHandle training_;
  std::string asyncId;
  bool isCounted_ = false, hasPortrait_ = false;
};
