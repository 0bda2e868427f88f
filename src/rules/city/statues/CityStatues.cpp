/*
 * Lists the statues among the city's buildings, keeps their bonuses in step with where they stand,
 * and takes a finished one over from the workshop. Each list is gathered afresh from the entities,
 * so there is no second register to maintain.
 */
#include "rules/city/statues/CityStatues.h"

#include "data/player/GameData.h"
#include "engine/base/log.h"
#include "rules/city/statues/SculptorStatue.h"
#include "rules/city/statues/StatueWorkshop.h"

CityStatues::Statues CityStatues::GetAllStatues() const {
  Statues found;
  for (Building* building : entities_.GetBuildings())
    if (auto* statue = dynamic_cast<SculptorStatue*>(building)) found.push_back(statue);
  return found;
}
CityStatues::Statues CityStatues::GetAllSculpturesOfType(OrbColor orbColor) const {
  Statues found = GetAllStatues();
  std::erase_if(found, [&](SculptorStatue* statue) { return statue->orbColor != orbColor; });
  return found;
}
CityStatues::Statues CityStatues::GetAllSculpturesOfType(OrbColor orbColor, OrbSize orbSize) const {
  Statues found = GetAllSculpturesOfType(orbColor);
  std::erase_if(found, [&](SculptorStatue* statue) { return statue->orbSize != orbSize; });
  return found;
}

// The first pass must be complete before the second, because RefreshBonus fills the lists of
// adjacent buildings that the second compares with. A house whose record names two statues, of
// which only one still reaches it, loses the other here.
void CityStatues::RefreshAllStatues() {
  for (SculptorStatue* statue : GetAllStatues()) statue->RefreshBonus();
  // What saved games still hold of statues that stand elsewhere by now.
  for (SculptorStatue* statue : GetAllStatues()) {
    const auto& reached = statue->GetAdjacentBuildings();
    for (Building* building : entities_.GetBuildings()) {
      if (!building->IsPlaced()) continue;
      const auto* ids = building->BuildingData->statuesBonuses.GetBuildingsIds(statue->bonusType);
      bool hasBonus = ids && std::find(ids->begin(), ids->end(), statue->GetId()) != ids->end();
      if (!hasBonus || std::find(reached.begin(), reached.end(), Ref<Building>(*building)) != reached.end()) continue;
      Log::Error("[ERROR] Removing bonus form an statue that isn't adjacent in building: {0}", building->object->name);
      building->ClearBonus(*statue);
    }
  }
}

// The order matters. GetBonus draws the bonus if that is still to be done and gives null while the
// work goes on; UpgradeBuilding then needs that cached bonus and makes the record that is added to
// the city. Leave comes last, since it empties the cache.
bool CityStatues::AddSculptorStatue(SculptorStatue& statue) {
  if (!StatueWorkshop::GetBonus() || !statue.UpgradeBuilding()) return false;
  entities_.GetCityData()->AddBuilding(statue.GetId(), statue.BuildingData);
  entities_.Register(statue);
  statue.RefreshBonus();
  StatueWorkshop::Leave();
  return true;
}
