#pragma once
#include "data/city/BuildingData.h"
#include "data/enums/BonusTypes.h"
#include "engine/input/pointer.h"
#include "rules/city/levels/BuildingTaskProperty.h"
#include "rules/city/view/BuildingModel.h"

class ProductionBuilding;
class SculptorStatue;
class Warehouse;

ENUM(BuildingCategories, int32_t, RESOURCES, GLADIATORS, GENERAL, SCULPTOR_STATUE, NO_CONSTRUIBLE, NONE, DECORATION)

// The base of every building of the city: its saved record, its growth through timed tasks, and whether a finger chose
// or drags it. Templates stand in assets/Buildings/Logic.
class Building : public BuildingModel, public PointerHandler {
 public:
  using Task = Veltrin::TaskManaging::Task;
  using TaskList = std::vector<std::shared_ptr<Task>>;
  using Costs = std::vector<QevResourcesCollection>;
  static constexpr float SQR_DRAG_THRESHOLD = 70;  // pixels that a finger wanders before the building moves

  bool isHeadQuarter = false;
  BuildingCategories category = BuildingCategories::RESOURCES;
  std::string nameKey, descriptionKey;
  bool canMove = true;
  bool isSpecial = false;                  // it has a window of its own
  bool canDoActionsWhileUpgrading = true;  // its work goes on while it grows
  bool showOnlyWindowButton = false;
  int minHQLevelToUse = 0;
  vec3 selectedButtonsTopOffset{0, 8, 0}, selectedButtonsBottomOffset{-4, 0, -4};
  bool autoFinish = false;  // a step that takes no time is done at once
  AssetRef<SoundClip> selectedSound, unlockBuildingSound;
  AssetRef<BuildingTaskProperty> buildTaskPropertyDefault, buildTaskPropertyTestB;

  Event<Building&, bool> onSelectBuilding;
  static Event<Building&, SculptorStatue&> BonusRegistered;
  static Event<Building&, Task&> onBuildingTask;  // one that works on it was added, is done or was cancelled
  DESCRIBED_CLASS(Building)

  std::shared_ptr<::BuildingData> BuildingData;  // none until it is placed

  int GetMaxActivesTasks() const override { return 3; }
  std::string GetId() const override { return BuildingData ? BuildingData->id : object->name; }
  std::string GetNameKey() const override { return nameKey; }
  std::string GetLocalizedName() const;
  int GetLevel() const { return BuildingData ? BuildingData->level : 0; }
  bool IsPlaced() const { return BuildingData != nullptr; }
  bool IsAtMaxLevel() const;
  bool IsOpenToUse() const;  // its own work, by the level of its city's headquarters
  bool IsUpgradeActive() const { return !GetActiveTask(TaskTypes::UPGRADE).empty(); }
  TaskList GetActiveTask(TaskTypes type) const;
  BuildingTaskProperty* GetBuildTaskProperty() const;
  Costs GetLevelCosts(int level) const;
  float GetTimeCostInSeconds(int level) const;
  int GetMaxBuildings() const;
  int GetMaxBuildings(int hqLevel) const;
  bool CheckIfCanUpgrade() const;
  virtual bool GivesExperience() const { return true; }
  Warehouse* GetWarehouse() const;  // itself, if it is one
  ProductionBuilding* GetProduction() const;
  vec3 GetSavedPosition() const { return BuildingData ? BuildingData->GetPosition() : object->Position(); }

  bool IsSelected() const { return isSelected; }
  bool IsMoving() const { return isMoving; }
  bool IsMouseOver() const { return isDragging; }
  bool IsPressed() const { return isPressed; }
  int PressedBy() const { return finger_; }
  void ToggleSelected(bool selected);
  void ForceMoving() { isSelected = isMoving = true; }
  void SaveCurrentPosition();
  void SetActiveTrigger(bool enable);

  virtual void InitializeBuilding(std::shared_ptr<::BuildingData> record);
  void ManuallyInitializeBuilding(const std::string& manualId);  // stands there from the start and is not saved
  void CreateNewBuilding() { InstantiateModel(0); }
  // The next step from that level; 0 is the construction. Whoever wants it right now has paid already. False when it
  // can't begin: nothing is paid then.
  bool UpgradeBuilding(int level, bool rightNow);
  virtual bool UpgradeBuildingWithOutPay(int level, bool rightNow);
  void IncreaseBuildingLevel();
  void IntegrityCheck();
  virtual void Turn(int rotation) {}  // by quarters, itself and its footprint, wherever it stands
  virtual void Unload() { object->Destroy(); }
  virtual void RefreshActions() {}
  // What a statue beside it gives. False when it has that already, or is not placed.
  virtual bool RegisterBonus(SculptorStatue& statue);
  virtual void ClearBonus(SculptorStatue& statue);
  virtual void RemoveBonus() {}  // what it gives itself, before it goes
  virtual void GiveBackCosts();  // of the construction
  // Of the statues that reach it, and of the clan's presents; false when there are none.
  virtual bool GetBonus(BonusTypes type, bool includeDonations, bool additive, float& value) const;

  void OnPointerDown(const PointerEvent& e) override;
  void OnPointerUp(const PointerEvent& e) override;
  bool TakesDrag(const PointerEvent& e) override { return isSelected || !IsPlaced(); }
  void OnDrag(const PointerEvent& e) override;
  void OnDragEnd(const PointerEvent& e) override { OnPointerUp(e); }

 protected:
  void OnStart() override;
  void RefreshSignboard() { ToggleUpdateSignboard(CheckIfCanUpgrade()); }
  virtual void HandleTask(Task& task);

 private:
  bool StartStep(int level, bool rightNow, const Costs& costs);
  void HandleOnTaskCancel(Task& task);
  void HandleOnManualTask(Task& task);
  void HandleOnAddXp(int, int, float, bool newLevel, Object*);
  bool isSelected = false, isMoving = false, isDragging = false, isPressed = false;
  vec2 originalPosWhenDragging{0};
  int finger_ = 0;
};
