#pragma once
#include "rules/city/CityConstruction.h"
#include "rules/city/CityTotals.h"
#include "rules/city/gladiators/CityGladiators.h"
#include "rules/city/view/CitySkins.h"

struct UserInfo;

// A building that stands in every city of the scene and is not saved.
struct SpecialsBuildingToBuildAutomactlyAtTheBeginning {
  std::string building;  // its template below "Buildings/Special/"
  vec3 positioToBuild{0};
  DESCRIBED(SpecialsBuildingToBuildAutomactlyAtTheBeginning)
};

// The city that is shown, for as long as its scene is there. Its parts know what they need of each other, and nothing
// of the whole.
class CityManager : public Component {
 public:
  static inline Ref<CityManager> Instance;
  CityEntities entities;
  CityTotals totals{entities};
  CitySelection selection{*this};
  CityStatues statues{entities};
  CityConstruction construction{entities, selection, statues};
  CityGladiators gladiators{entities, *this};
  CitySkins skins;

  std::vector<SpecialsBuildingToBuildAutomactlyAtTheBeginning> specialBuildings;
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
  void MakeSpecialBuildings();
  void HandleOnTaskComplete(Veltrin::TaskManaging::Task& task);
  void CheckIntegrity(const UserInfo&);
  std::vector<Ref<Building>> buildingListForItegrityCheck;
  bool isInitialized = false;
};
