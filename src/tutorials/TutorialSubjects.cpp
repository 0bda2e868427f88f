/*
 * Searches the roster, the armory, the city and the map for what a lesson is about. No result is
 * kept between calls, so an answer can change as soon as the game does. Named turns a subject such
 * as "#trainee" into the text by which TutorialTarget looks for it on the screen, and FlyTo sends
 * the camera to a building or a mission. An empty pointer or string means that nothing fits.
 */
#include "tutorials/TutorialSubjects.h"

#include "core/texts/GladiatorName.h"
#include "data/player/BelongingsRecords.h"
#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "engine/world/world.h"
#include "rules/city/CityManager.h"
#include "rules/city/view/CameraBehaviour.h"
#include "rules/gladiators/FighterSettings.h"
#include "rules/gladiators/classes/FighterItems.h"
#include "rules/gladiators/levels/FighterExperience.h"
#include "rules/items/QevEquipableItemManager.h"
#include "rules/items/consumables/QevConsumableItemManager.h"
#include "rules/map/MapManager.h"
#include "tutorials/TutorialStep.h"
#include "windows/gladiators/GladiatorCity.h"
#include "windows/gladiators/equipment/ConsumableChoice.h"

namespace {
template <class Test>
TutorialSubjects::Gladiator FirstGladiator(Test test) {
  for (auto& gladiator : CurrentGame::Roster().fighters)
    if (gladiator->type != FighterTypes::HERO && test(*gladiator)) return gladiator;
  return nullptr;
}
// Null for a slot other than the two hands, by which FirstToWear passes over such an item.
const char* ControlOf(SlotType slot) {
  return slot == SlotType::LeftWeapon ? "leftItem" : slot == SlotType::RightWeapon ? "rightItem" : nullptr;
}
}  // namespace

// Does not use FirstGladiator, which would leave the heroes out. The limit itself is not included:
// with 0.5, one at exactly 0.5 does not count.
TutorialSubjects::Gladiator TutorialSubjects::Wounded(float health) {
  auto& all = CurrentGame::Roster().fighters;
  auto found = std::ranges::find_if(all, [health](auto& g) {
    return g->normalizedHealth < health && CurrentGame::Roster().GetFighterCurrentTask(*g) == TaskTypes::NONE;
  });
  return found == all.end() ? nullptr : *found;
}

// Nobody after one who has a level already: his owner knows how. From the map, where no yard can be asked, only those
// are sent home whom the first one teaches.
TutorialSubjects::Gladiator TutorialSubjects::ReadyForLevelUp() {
  auto found = FirstGladiator([](FighterData& g) {
    const bool mayHaveYard = CityManager::Instance || g.type == FighterTypes::SWORD_SHIELD;
    return g.GetMetaLevel(false) > 0 ||
           (mayHaveYard && FighterExperience::CanLevelUp(g) && GladiatorCity::Get().CanGrow(g));
  });
  // The search stops at the first who has a level or could get one, and here it is told which.
  // With an unready one at level 0, one at level 1 and a ready one at level 0, it stops at the
  // second and returns nobody.
  return found && found->GetMetaLevel(false) == 0 ? found : nullptr;
}

TutorialSubjects::Gladiator TutorialSubjects::Trainee() {
  auto first = [](float health) {
    return FirstGladiator([health](FighterData& g) {
      return g.type == FighterTypes::SWORD_SHIELD && g.normalizedHealth >= health &&
             g.training < FighterSettings::Get().maxTraining &&
             CurrentGame::Roster().GetFighterCurrentTask(g) == TaskTypes::NONE;
    });
  };
  // With nobody at full health, the second pass takes any health: one at 0.6 is found only then.
  Gladiator sound = first(1);
  return sound ? sound : first(0);
}

TutorialSubjects::Gladiator TutorialSubjects::LosingTraining() {
  return FirstGladiator([](FighterData& g) {
    return g.HasTrainingLost() && g.training < FighterSettings::Get().maxTraining &&
           CurrentGame::Roster().GetFighterCurrentTask(g) == TaskTypes::NONE &&
           GladiatorCity::Get().WhyNotTaught(g).empty();
  });
}

TutorialSubjects::Gladiator TutorialSubjects::WhomSuppliesHelp() {
  constexpr float WORTH_IT = 0.2f;  // a potion for a scratch is no lesson
  // A choice counts when nothing speaks against it; healing also needs a fifth of the health gone,
  // so it helps at 0.75 but not at 0.9.
  auto helps = [](FighterData& g, const ConsumableChoice& choice) {
    ConsumableType type = choice.kind->GetConsumableItemDefinition().type;
    return choice.refusal.empty() && (type != ConsumableType::HEALING || g.normalizedHealth <= 1 - WORTH_IT);
  };
  return FirstGladiator([&](FighterData& g) {
    return std::ranges::any_of(ConsumableChoice::GetAll(g), [&](auto& choice) { return helps(g, choice); });
  });
}

// The armory's order comes before the roster's: the first item that fits anybody wins, with the
// first gladiator who can take it.
TutorialSubjects::Fitting TutorialSubjects::FirstToWear() {
  for (auto& item : CurrentGame::Belongings().armory.GetAllItems()) {
    auto* prefab = QevEquipableItemManager::Instance().GetItemPrefabObjectData(item->objPath);
    const char* control = prefab ? ControlOf(prefab->equipmentInfo.slotType) : nullptr;
    // Without a prefab there is no control either, so that test must come before the prefab is
    // read.
    if (!control || prefab->equipmentInfo.type == EquipableType::SHIELD) continue;
    auto found = FirstGladiator([&](FighterData& g) { return FighterItems::CanEquip(g, prefab); });
    if (found) return {found, control, item->id};
  }
  return {};
}

Building* TutorialSubjects::StandingBuilding(const std::string& kind) {
  if (!CityManager::Instance) return nullptr;
  if (Building* built = CityManager::Instance->entities.FindBuilding(kind)) return built;
  // What the city's entities do not find is sought among all buildings of the scene, by the id of
  // their data or, without data, by the object's name.
  for (Building* building : World::Get().FindAll<Building>())
    if (building->BuildingData ? building->BuildingData->id == kind : building->object->name == kind) return building;
  return nullptr;
}

MapMission* TutorialSubjects::MissionOnMap(const std::string& name) {
  MapManager* map = MapManager::Instance;
  if (!map) return nullptr;
  bool isBeginning = name.ends_with('~');
  // Leaves out the closing mark: "RandomMatch~" becomes "RandomMatch", which "RandomMatch2" fits.
  std::string_view known(name.data(), name.size() - isBeginning);
  auto fits = [&](const MapMission* mission) {
    return mission && (isBeginning ? mission->object->name.starts_with(known) : mission->object->name == known);
  };
  for (auto& mission : map->CampaignMissions())
    if (fits(mission)) return mission;
  for (auto& challenge : map->RandomMissions())
    if (fits(challenge) && !challenge->ItsFree()) return challenge;
  return nullptr;
}

// A building goes before a mission of the same name; with neither, or without a camera, nothing
// moves.
void TutorialSubjects::FlyTo(const TutorialStep& step) {
  const Component* there = StandingBuilding(step.what);
  if (!there) there = MissionOnMap(step.what);
  if (there && CameraBehaviour::Instance)
    CameraBehaviour::Instance->GoTo(there->object->Position(), step.zoom, true, step.flight);
}

// "#slot", "#weapon" and "#wearer" are separate searches that agree as long as armory and roster
// stay the same. "#wearer" is what remains at the end of the chain.
std::string TutorialSubjects::Named(const std::string& subject) {
  if (subject == "#slot") return FirstToWear().slot;
  if (subject == "#weapon") return FirstToWear().weapon;
  Gladiator who = subject == "#wounded"    ? Wounded()
                  : subject == "#ready"    ? ReadyForLevelUp()
                  : subject == "#trainee"  ? Trainee()
                  : subject == "#fading"   ? LosingTraining()
                  : subject == "#supplied" ? WhomSuppliesHelp()
                                           : FirstToWear().who;
  return who ? ReadableName(*who) : "";
}
