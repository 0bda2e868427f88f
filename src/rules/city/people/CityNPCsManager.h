#pragma once
#include "core/FSM.h"
#include "data/tasks/Task.h"
#include "rules/city/people/CityNPC.h"

// Fills the city with people, more of them the more there is in it, and sends them to where something is built.
class CityNPCsManager : public Component {
 public:
  static inline Ref<CityNPCsManager> Instance;
  std::string npcPrefabs;  // templates of people
  std::string colours;     // "cloth:crimson|teal hair:ink|straw", one of each drawn for everyone
  int debugNPCs = 1;       // who are there in any case
  DESCRIBED_CLASS(CityNPCsManager)

  void Initialize();  // once the city stands and its tasks run
  const std::vector<Ref<CityNPC>>& NpcInstances() const { return npcInstances; }

 protected:
  void OnCreate() override { Instance = this; }
  void OnFrame() override;

 private:
  using Task = Veltrin::TaskManaging::Task;
  void CreateNPC();
  void HandleOnBuildingTask(Building& building, Task& task);
  void HandleOnStateChange(FSM::FSMState* before, FSM::FSMState* now);
  std::vector<Building*> FindTargets() const;
  void SendToTargets();
  std::vector<Ref<CityNPC>> npcInstances;
  bool hasNewTargets_ = false;
};
