#include "rules/city/people/CityNPCsManager.h"

#include <iterator>
#include <sstream>

#include "core/quality/QualitySettingsConfigurator.h"
#include "engine/base/random.h"
#include "engine/render/figure_view.h"
#include "engine/world/world.h"
#include "rules/city/CityManager.h"

DESCRIBE(CityNPCsManager) {
  type.Base<Component>();
  FIELDS(npcPrefabs, colours, debugNPCs);
}

namespace {
std::string PickWord(const std::string& list) {
  std::istringstream words(list);
  std::vector<std::string> all{std::istream_iterator<std::string>(words), {}};
  return all.empty() ? "" : Random::Looks().Pick(all);
}
}  // namespace

void CityNPCsManager::Initialize() {
  CityManager* city = CityManager::Instance;
  if (!city) return;
  Building::onBuildingTask.Add(this, &CityNPCsManager::HandleOnBuildingTask);
  city->selection.Fsm->OnStateChange.Add(this, &CityNPCsManager::HandleOnStateChange);
  int most = QualitySettingsConfigurator::Instance().MaxNumberOfSlavesInCity;
  for (int i = std::min(int(city->entities.GetBuildings().size()), most) + debugNPCs; i > 0; --i) CreateNPC();
  SendToTargets();
}

// They come out of one of the houses.
void CityNPCsManager::CreateNPC() {
  Object* prefab = Assets::Template(PickWord(npcPrefabs));
  if (!prefab) return;
  Object& person = World::Get().Instantiate(*prefab, object);
  auto* npc = person.GetInChildren<CityNPC>();
  if (!npc) return person.Destroy();
  auto buildings = CityManager::Instance->entities.GetBuildings();
  vec3 home = buildings.empty() ? vec3(0) : Random::Looks().Pick(buildings)->object->Position();
  vec2 aside = Random::Looks().InUnitCircle() * 6.0f;
  npc->object->SetPosition({home.x + aside.x, 0, home.z + aside.y});
  if (auto* figure = npc->Get<FigureView>()) figure->swaps = "cloth:" + PickWord(colours);
  npcInstances.emplace_back(npc);
}

void CityNPCsManager::HandleOnBuildingTask(Building&, Task& task) {
  if (task.type == TaskTypes::UPGRADE) hasNewTargets_ = true;
}
// What is carried about can't be built on.
void CityNPCsManager::HandleOnStateChange(FSM::FSMState* before, FSM::FSMState* now) {
  FSM::FSMState* moving = &CityManager::Instance->selection.movingState;
  if (before == moving || now == moving) hasNewTargets_ = true;
}
// A frame later, when what is new has its place.
void CityNPCsManager::OnFrame() {
  if (std::exchange(hasNewTargets_, false)) SendToTargets();
}

std::vector<Building*> CityNPCsManager::FindTargets() const {
  auto buildings = CityManager::Instance->entities.GetBuildings();
  std::erase_if(buildings, [](Building* building) { return building->IsMoving() || !building->IsUpgradeActive(); });
  return buildings;
}
void CityNPCsManager::SendToTargets() {
  if (!CityManager::Instance) return;
  std::vector<Building*> targets = FindTargets();
  for (auto& npc : npcInstances) {
    Building* target = targets.empty() ? nullptr : Random::Looks().Pick(targets);
    if (npc && (target || npc->BuildingToBuild() || npc->IsIdle())) npc->GoToBuild(target);
  }
}
