/*
 * Puts the next step on the player's road into words. WayOn::Of gives it in two parts for a plan,
 * while WayOnAtHome shows it in the city, renewed by a timer and after a change of language. Where
 * the road waits for the caravan, the helpers look for what holds the caravan back: work that
 * runs, then the headquarters, then room in a store. An empty string from them means that there is
 * nothing to name, and Find falls back on the distance.
 */
#include "windows/map/WayOn.h"

#include "core/tasks/TaskManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "core/trade/NoRoom.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/ui/text.h"
#include "rules/city/CityManager.h"
#include "rules/map/MapPlan.h"
#include "rules/matches/definitions/CampaignMatch.h"

DESCRIBE(WayOnAtHome) {
  type.Base<Component>();
  FIELDS(nextStep);
}

// A next mission comes first, then a locked road with its distance, then the mission played last.
// Were the last two exchanged, a player at a locked road would be shown an old mission instead of
// what the road needs. With none of the three, both texts stay empty.
WayOn WayOn::Of(const MapPlan& plan) {
  const MapPlan::Mission* mission = plan.Next();
  if (!mission && plan.locked)
    return {Words::Key(plan.locked->nameKey),
            Words::Key("ROAD_NEEDS_CARAVAN", {std::to_string(plan.locked->availableAtCaravanDistance)})};
  if (!mission) mission = plan.LastPlayed();
  if (!mission) return {};
  return {Words::Key(mission->match->missionTitleKey),
          Words::Key("_MISSION", {std::to_string(mission->match->totalMissionIndex + 1)})};
}

Words WayOn::TitleOf(const CampaignMatch& mission) {
  // Index 4 is shown as 5: before the title if there is one, otherwise inside the general mission
  // text.
  std::string number = std::to_string(mission.totalMissionIndex + 1);
  return mission.missionTitleKey.empty() ? Words::Key("_MISSION", {number})
                                         : Words(number + ". " + Words::Key(mission.missionTitleKey).Get());
}

namespace {
// What builders do to a building of that name, or have done; of several, to the one that is ready first.
std::string WorkOn(const std::string& nameKey) {
  using Veltrin::TaskManaging::TaskManager;
  std::shared_ptr<Veltrin::TaskManaging::Task> first;
  // Of two tasks with 40 and 90 seconds left, the one with 40 is kept; on a tie the one found
  // first stays.
  for (auto& task : TaskManager::Instance->GetActiveTasks(TaskTypes::UPGRADE))
    if (task->IsActive() && task->target && task->target->GetNameKey() == nameKey &&
        (!first || task->GetRemainingTime() < first->GetRemainingTime()))
      first = task;
  if (!first) return "";
  const std::string name = VeltrinLocalization::Get(nameKey);
  return first->status == Veltrin::TaskManaging::Status::WAITING_MANUAL_COMPLETE
             ? VeltrinLocalization::Get("BUILDING_IS_DONE", {name})
             : VeltrinLocalization::Get("BUILDING_AND_TIME", {name, first->GetAutoFormatedDate()});
}

// Before a building can grow: work that runs, a headquarters or a city that is too small, or a store that can't hold
// the price.
std::string StepBefore(const Building& building) {
  // Running work is named before any refusal, as it is what the player is already waiting for.
  if (std::string work = WorkOn(building.nameKey); !work.empty()) return work;
  const int level = building.GetLevel();
  std::string refusal;
  if (!building.GetBuildTaskProperty()->CanCreateTask(building, level, refusal)) {
    // The headquarters answers for itself here. Any other building that is refused asks StepBefore
    // about the headquarters, and gives its own refusal only if that finds nothing.
    if (building.isHeadQuarter)
      return Words::Key("CITY_LEVEL", {std::to_string(CityTotals::GetCityLevelForNextHq())}).Get();
    const Building* headquarters = CityManager::Instance->entities.FindBuilding(UniqueBuildingTypes::HQ);
    if (!headquarters) return refusal;
    std::string first = StepBefore(*headquarters);
    return first.empty() ? refusal : first;
  }
  // Reached only when the task may be created, so the price is all that is left to check. Work on
  // the store concerned is named rather than the store itself.
  auto tooMuch = BeyondRoom(building.GetLevelCosts(level));
  const QevResourceOptions* option = tooMuch ? QevResourcesManager::Instance->GetResourceOption(*tooMuch) : nullptr;
  if (!option) return "";
  std::string work = WorkOn(option->storeKey);
  return work.empty() ? VeltrinLocalization::Get(option->storeKey) : work;
}

std::string StepBeforeTheCaravanGrows() {
  const CityManager* city = CityManager::Instance;
  const Building* caravan = city ? city->entities.FindBuilding("Caravan") : nullptr;
  // With no caravan in the city, the template stands in for it, so that what it takes to build one
  // can still be told.
  if (!caravan) caravan = CityConstruction::FindTemplate("Caravan");
  return city && caravan ? StepBefore(*caravan) : "";
}
}  // namespace

void WayOnAtHome::OnEnable() {
  Every(1, [this] { Show(); });  // work goes on
}

// Its words are put together from several, which follow no change of the language.
void WayOnAtHome::OnFrame() {
  if (language_ != Language::Version()) Show();
}

void WayOnAtHome::Show() {
  // OnFrame compares with this version, so it must be stored with each new text, or the text would
  // be rebuilt on every frame.
  language_ = Language::Version();
  nextStep->text = Find();
  nextStep->object->SetActive(!nextStep->text.IsEmpty());
}

Words WayOnAtHome::Find() {
  if (!CurrentGame::gameData) return {};
  const GameData& game = *CurrentGame::gameData;
  MapPlan plan = MapPlan::Of(game.progress);
  if (const MapPlan::Mission* next = plan.Next()) return WayOn::TitleOf(*next->match);
  // A road that the caravan has reached opens with the next visit to the map.
  const MissionPath* road = plan.locked;
  if (!road) return {};
  // A road at distance 3 counts as reached from caravan level 3 on. A road without missions has no
  // first one to name and goes on to the general text.
  if (road->availableAtCaravanDistance <= MapProgressRules::CaravanLevel(game) && !road->Missions().empty())
    return WayOn::TitleOf(*road->Missions().front());
  WayOn way = WayOn::Of(plan);
  std::string first = StepBeforeTheCaravanGrows();
  return Words(way.name.Get() + "\n" + (first.empty() ? way.number.Get() : first));
}
