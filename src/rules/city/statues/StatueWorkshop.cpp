/*
 * Takes one statue at a time from the order to the moment it leaves. Nothing is stored in here:
 * the state lies in the city's cached statue record, its cached bonus and the active building
 * task. Build sets up task and record, GetBonus draws the bonus once the work is done, and
 * placing, claiming or cancelling all end in Empty, which clears everything for the next statue.
 */
#include "rules/city/statues/StatueWorkshop.h"

#include "core/trade/OrbManager.h"
#include "data/player/CityRecords.h"
#include "data/player/CurrentGame.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "rules/city/CityManager.h"
#include "rules/city/buildings/Sculptor.h"
#include "rules/city/statues/SculptorStatue.h"

using Veltrin::TaskManaging::Status;
using Veltrin::TaskManaging::TaskManager;

Event<const SculptorStatue&> StatueWorkshop::OnBegun;

// Gives the template named in the record and not a building of the city. Null when nothing is in
// work or the name no longer leads to a statue.
SculptorStatue* StatueWorkshop::GetSculptorStatue() {
  const auto& record = CurrentGame::City().GetCacheStatueBuilding();
  return record ? dynamic_cast<SculptorStatue*>(CityConstruction::FindTemplate(record->originalPrefab)) : nullptr;
}
std::shared_ptr<StatueWorkshop::Task> StatueWorkshop::GetTask() {
  auto all = TaskManager::Instance ? TaskManager::Instance->GetActiveTasks(TaskTypes::BUILDING_STATUE)
                                   : std::vector<std::shared_ptr<Task>>();
  return all.empty() ? nullptr : all.front();
}
bool StatueWorkshop::IsStatueReady() {
  auto task = GetTask();
  // A record without a task counts as ready too: the work is over and the statue still waits to be
  // fetched.
  return GetSculptorStatue() && (!task || task->GetProgress() >= 1);
}

Offer StatueWorkshop::OfferStatue(Sculptor& sculptor, const SculptorStatue& statue) {
  std::string reason;
  if (!statue.statueTaskProperty->CanCreateTask(sculptor, 0, reason)) return {.refusal = {reason}};
  TaskManager* tasks = TaskManager::Instance;
  // Both are asked, because a finished statue can occupy the workshop when its task is no longer
  // active.
  if (GetTask() || GetSculptorStatue() || !tasks || !tasks->HasRoomFor(sculptor))
    return {.refusal = {"NO_LONGER_AVAILABLE"}};
  const SculptorStatueTaskProperty& kind = *statue.statueTaskProperty;
  return {.orbs = {kind.orbCost}, .seconds = kind.timeInSeconds, .place = *sculptor.object};
}

bool StatueWorkshop::Build(Sculptor& sculptor, SculptorStatue& statue) {
  // Worked out anew, so that anything that has changed since the player saw the offer counts.
  Offer offer = OfferStatue(sculptor, statue);
  return offer.Take("Build Statue", [&] {
    SculptorStatueTaskProperty& kind = *statue.statueTaskProperty;
    TaskManager::Instance->CreateTask(sculptor, offer.seconds, TaskTypes::BUILDING_STATUE, false, &kind, false,
                                      &sculptor);
    vec3 at = sculptor.object->Position();
    auto record = std::make_shared<BuildingData>(at.x, at.y, at.z, 0, statue.GetOriginalPrefabName());
    record->upgrading = true;
    CurrentGame::City().AddCacheStatueBuilding(record);
    // Raised when the record is in place, so listeners already find the statue through
    // GetSculptorStatue.
    OnBegun.Raise(statue);
  });
}

std::shared_ptr<BonusData> StatueWorkshop::GetBonus() {
  // Has to refer to the city's own pointer: DoAction fills the cache further down, and a copy
  // taken here would still be null at the end. A bonus that is already there is returned as it is,
  // so there is one draw for each statue.
  const auto& drawn = CurrentGame::City().GetCacheBonusData();
  if (drawn || !IsStatueReady()) return drawn;
  SculptorStatue& statue = *GetSculptorStatue();
  statue.statueTaskProperty->DoAction(TaskTypes::PRECONFIGURE_STATUE, statue);
  SaveSoon();
  return drawn;
}

// An empty text means that it may be placed. The limit for its own kind applies to big ones alone,
// and a negative number lifts it: with 1 allowed and 1 standing, the second is refused. The colour
// limit counts all sizes together.
std::string StatueWorkshop::WhyNotPlace() {
  CityManager& city = *CityManager::Instance;
  const SculptorStatue* statue = GetSculptorStatue();
  auto* sculptor = dynamic_cast<Sculptor*>(city.entities.FindBuilding(UniqueBuildingTypes::SCULPTOR));
  if (!statue || !sculptor) return "NO SCULPTOR BUILDING FOUND IN CITY ENTITIES";
  int most = statue->statueTaskProperty->maxOfSameType;
  int alike = int(city.statues.GetAllSculpturesOfType(statue->orbColor, statue->orbSize).size());
  if (statue->orbSize == OrbSize::BIG && most >= 0 && alike >= most) return "SCULPTOR_STATUE_COLOR_BIG_LIMIT";
  if (int(city.statues.GetAllStatues().size()) >= sculptor->GetMaxStatues()) return "SCULPTOR_STATUE_GLOBAL_LIMIT";
  int sameGod = int(city.statues.GetAllSculpturesOfType(statue->orbColor).size());
  return sameGod >= sculptor->GetMaxColorStatues() ? "SCULPTOR_STATUE_COLOR_LIMIT" : "";
}

// The price is read from the task and not from the record, so it can be paid back even when the
// statue can't be found. This has to happen before Empty ends the task.
void StatueWorkshop::Cancel() {
  auto task = GetTask();
  auto* work = task ? dynamic_cast<SculptorStatueTaskProperty*>(task->taskProperties) : nullptr;
  if (work) Offer{.orbs = {work->orbCost}}.PayOut();
  Empty(Status::CANCELLED);
}
void StatueWorkshop::ForgetLost() {
  // A task whose statue is lost would keep the workshop occupied, since OfferStatue refuses as
  // long as there is one.
  if (!GetTask() || GetSculptorStatue()) return;
  Log::Error("Sculptor Statue can not be null. Resetting Task!. Task Cancelled. Orbs returned to user.");
  Cancel();
}
void StatueWorkshop::ClaimStatueWorkshop() {
  if (!IsStatueReady()) return;
  // The statue is found through the record, so the orb must be added before Empty removes that.
  OrbManager::Add(GetSculptorStatue()->GetClaimOrbs());
  Empty(Status::CANCELLED);
}
void StatueWorkshop::Leave() { Empty(Status::COMPLETED); }

void StatueWorkshop::Empty(Status end) {
  // The task ends first, while record and bonus can still be looked up by whoever responds to it.
  // Without a task the cache is cleared all the same.
  if (auto task = GetTask()) task->ChangeStatus(end, true);
  CurrentGame::City().RemoveCacheStatueBuilding();
  CurrentGame::City().RemoveCacheBonusData();
  SaveSoon();
}
