#pragma once
#include "core/trade/Offer.h"
#include "rules/city/CityScreen.h"
#include "rules/city/statues/CityStatues.h"
#include "rules/city/view/CitySelection.h"

// What may be built, what it asks for, and how buildings and obstacles go. Templates are in assets/Buildings/Logic.
class CityConstruction {
 public:
  static constexpr int MAX_NUMBER_OF_CONSTRUCTIONS_AT_THE_SAME_TIME = 1;
  static constexpr int MAX_NUMBER_OF_CONSTRUCTIONS_AT_THE_SAME_TIME_VIP = 2;
  using TaskList = CityScreen::TaskList;
  using Costs = Building::Costs;
  using Callback = CityScreen::Answer;
  CityConstruction(CityEntities& entities, CitySelection& selection, CityStatues& statues)
      : entities_(entities), selection_(selection), statues_(statues) {}

  AssetRef<SoundClip> defaultUpgradeSound, defaultDeleteBuilding, removeObstacleSound;
  std::string removeBuildingParticles, removeObstacleParticles;  // of assets/effects
  DESCRIBED(CityConstruction)

  static std::vector<Building*> LoadTemplates();
  static Building* FindTemplate(const std::string& name);
  // What may be built, as the player's purchases and his city are at this moment.
  static std::vector<Building*> GetAllAvailableBuildings();
  static std::vector<Building*> GetAvailableBuildings(BuildingCategories category);
  static std::vector<Building*> GetUnlockedBuildings(int hqLevel);  // by that level of the headquarters
  // With that name key: another one, or a higher level of one that stands, by this headquarters or a later one.
  static bool CanStillGrow(const std::string& nameKey);
  static int GetMaxNumberOfConstructionAtTheSameTime();

  bool PlaceTempBuilding(const Building& original);
  // Of any kind that there is; turned as it is to stand, since its place on the grid depends on that.
  Building* InstantiateBuilding(const std::string& name, vec3 position, bool avoidGridRegister, int rotation = 0);
  Building& InstantiateBuilding(const Building& original, vec3 position, bool avoidGridRegister, int rotation = 0);
  void PlaceNewBuildingIfMoney(Building& building);
  // What has to end before another building can grow: the shortest work; none while there is room.
  std::shared_ptr<Veltrin::TaskManaging::Task> FindTaskInTheWay() const;
  // A building's next step right now: its time, its resources and the end of what is in the way, for hard coins.
  Offer OfferUpgradeNow(const Building& building) const;
  bool UpgradeNow(Building& building);
  // True when it may begin at once; otherwise the player is asked first. The callback hears either way.
  bool TryToUpgradeBuilding(Building& building, const Costs& costs, const TaskList& activeTasks, Callback callback);
  void AddBuilding(Building& building, bool isNew, bool rightNow, int level);
  void DeleteBuilding(Building& building, bool returnResources);
  static Offer OfferClearing(const CityObstacle& obstacle);
  // Takes that offer; silently it is only gone.
  void RemoveObstacle(CityObstacle& obstacle, int hardCoins, bool silently);

 private:
  CityEntities& entities_;
  CitySelection& selection_;
  CityStatues& statues_;
  void PlaceNewBuildingWithHardCoins(bool paid, int hardCoins);
  void Refuse(Building& building);  // a new one that can't stay
  static TaskList FindBlocking(const TaskList& activeTasks);
  static std::string MessageFor(const Building& building, bool hasAll, const TaskList& blocking, bool hasRoom);
  Ref<Building> tempBuilding;
};
