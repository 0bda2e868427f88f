#pragma once
#include "rules/city/gladiators/CityGladiators.h"

struct UserInfo;

// The city that is shown, for as long as its scene is there. Its sides are the classes that it is made of: who is in
// it, sums and experience, selection, construction, gladiators.
class CityManager : public CityGladiators {
 public:
  static inline Ref<CityManager> Instance;
  Event<Building&> OnBuildingLevelUp;
  Event<> OnEndedInitialization;
  DESCRIBED_CLASS(CityManager)

  void Initialize(std::shared_ptr<GameData> city);  // none: the player's own
  void ExitScene();                                 // the camera's place is kept for the next visit
  bool IsInitialized() const { return isInitialized; }

 protected:
  void OnCreate() override;
  void OnDestroy() override;

 private:
  void PlaceObstacles();
  void RemoveClearedObstacles();
  void MakeFirstBuildings();
  void MakeBuildings();
  void HandleOnTaskAdded(Veltrin::TaskManaging::Task&) { Save(); }
  void HandleOnTaskComplete(Veltrin::TaskManaging::Task& task);
  void CheckIntegrity(const UserInfo&);
  std::vector<Ref<Building>> buildingListForItegrityCheck;
  bool isInitialized = false;
};
