/*
 * Fills the city with people and sends them to wherever something is being built. Initialize must
 * run once the city exists: it subscribes to building tasks and to the selection's state, then
 * creates the people and gives them their first goals. Later events only set a flag, which OnFrame
 * turns into one new round of SendToTargets, however many came in a frame.
 */
#include "rules/city/people/CityNPCsManager.h"

#include <algorithm>

#include "core/quality/QualitySettingsConfigurator.h"
#include "engine/base/plain_text.h"
#include "engine/base/random.h"
#include "engine/render/figure_view.h"
#include "engine/world/world.h"
#include "rules/city/CityManager.h"

DESCRIBE(CityNPCsManager) {
  type.Base<Component>();
  FIELDS(npcPrefabs, colours, debugNPCs);
}

namespace {
// Of "cloth:crimson|teal hair:ink|straw", one colour for each.
std::string PickColours(const std::string& colours) {
  std::string picked;
  for (std::string_view word : SplitWords(colours)) {
    // The part up to and including the colon is kept: "cloth:crimson|teal" may give "cloth:teal ".
    // Without a colon, npos + 1 wraps to 0, so the whole word is taken as choices.
    size_t colon = word.find(':') + 1;
    std::string choice(word.substr(colon));
    std::ranges::replace(choice, '|', ' ');
    auto choices = SplitWords(choice);
    if (!choices.empty())
      picked += std::string(word.substr(0, colon)) + std::string(Random::Looks().Pick(choices)) + " ";
  }
  return picked;
}
}  // namespace

void CityNPCsManager::Initialize() {
  CityManager* city = CityManager::Instance;
  if (!city) return;
  Building::onBuildingTask.Add(this, &CityNPCsManager::HandleOnBuildingTask);
  city->selection.Fsm->OnStateChange.Add(this, &CityNPCsManager::HandleOnStateChange);
  int most = QualitySettingsConfigurator::Instance().MaxNumberOfSlavesInCity;
  // One for each building up to the quality setting's limit; debugNPCs come on top of that limit.
  for (int i = std::min(int(city->entities.GetBuildings().size()), most) + debugNPCs; i > 0; --i) CreateNPC();
  SendToTargets();
}

// Where something is built they are there already; else they come out of one of the houses.
void CityNPCsManager::CreateNPC() {
  auto prefabs = SplitWords(npcPrefabs);
  Object* prefab = prefabs.empty() ? nullptr : Assets::Template(std::string(Random::Looks().Pick(prefabs)));
  if (!prefab) return;
  Object& person = World::Get().Instantiate(*prefab, object);
  auto* npc = person.GetInChildren<CityNPC>();
  // A template without a CityNPC is of no use here, so the new object is removed again.
  if (!npc) return person.Destroy();
  auto buildings = FindTargets();
  if (buildings.empty()) buildings = CityManager::Instance->entities.GetBuildings();
  vec3 home = buildings.empty() ? vec3(0) : Random::Looks().Pick(buildings)->object->Position();
  vec2 aside = Random::Looks().InUnitCircle() * 6.0f;
  npc->object->SetPosition({home.x + aside.x, 0, home.z + aside.y});
  if (auto* figure = npc->Get<FigureView>()) figure->swaps = PickColours(colours) + figure->swaps;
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
  // The flag is cleared before the work, so a change reported during it is kept for the next
  // frame.
  if (std::exchange(hasNewTargets_, false)) SendToTargets();
}

std::vector<Building*> CityNPCsManager::FindTargets() const {
  auto buildings = CityManager::Instance->entities.GetBuildings();
  // Works on a copy of the list, so the city's own buildings are untouched.
  std::erase_if(buildings, [](Building* building) { return building->IsMoving() || !building->IsUpgradeActive(); });
  return buildings;
}
void CityNPCsManager::SendToTargets() {
  if (!CityManager::Instance) return;
  std::vector<Building*> targets = FindTargets();
  for (auto& npc : npcInstances) {
    Building* target = targets.empty() ? nullptr : Random::Looks().Pick(targets);
    // With nothing to build, only those who had a building or stand idle are sent off; wanderers
    // already on their way keep their goal. With targets everyone draws anew, even those at work.
    if (npc && (target || npc->BuildingToBuild() || npc->IsIdle())) npc->GoToBuild(target);
  }
}
