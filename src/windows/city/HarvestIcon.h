#pragma once
#include "engine/ui/token.h"
#include "rules/city/buildings/ProductionBuilding.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/floats/QevUIFloat.h"

// Over a workshop from which enough can be collected; while it is chosen, among its buttons.
class HarvestIcon : public QevUIFloat {
 public:
  bool disableIfNoMinimum = true;
  DESCRIBED_CLASS(HarvestIcon)
  void Setup(ProductionBuilding* production);
  bool MatchBuildings(const Building& building) const { return productionBuilding.Get() == &building; }

 protected:
  void OnCreate() override;

 private:
  using Task = Veltrin::TaskManaging::Task;
  void Open();
  void CheckState();
  void HarvestIconClicked(Object&);
  void HandleOnProduction(ProductionBuilding&) { Open(); }
  void HandleOnResourcesModified(ResourceTypes type, int, int, Object*);
  void OnSelectBuilding(Building& building, bool isSelected);
  void HandleOnTask(Task& task);
  Ref<ProductionBuilding> productionBuilding;
  Ref<Bubble> icon;
};

// Over a building whose work is done and waits for the player. One for each building.
class ManualTaskIcon : public QevUIFloat {
 public:
  DESCRIBED_CLASS(ManualTaskIcon)
  static ManualTaskIcon* GetManualTaskIcon(const Building& building);
  static void ClearCache() { buildingsids.clear(); }
  void Setup(Building& building);

 protected:
  void OnCreate() override;
  void OnDestroy() override;
  void OnLateFrame() override;

 private:
  using Task = Veltrin::TaskManaging::Task;
  Building::TaskList GetManualCompletedTask() const;
  void CheckState();
  void CompleteTasks(TaskTypes type);  // one of them; NONE: whichever is first
  void HandleOnClick(Object&);
  void HandleOnClickSculptorTask(Object&);
  void HandleOnTask(Task& task);
  void OnSelectBuilding(Building&, bool isSelected);
  static inline std::map<std::string, Ref<ManualTaskIcon>> buildingsids;
  Ref<Building> building;
  Ref<Bubble> icon;
  Ref<VeltrinButton> m_button_Sculptor;  // beside another task that waits
  TaskTypes shown_ = TaskTypes::NONE;
};
