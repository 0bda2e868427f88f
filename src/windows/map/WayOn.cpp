#include "windows/map/WayOn.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/ui/text.h"
#include "rules/city/Building.h"
#include "rules/map/MapPlan.h"
#include "rules/matches/definitions/CampaignMatch.h"

DESCRIBE(WayOnAtHome) {
  type.Base<Component>();
  FIELDS(nextStep);
}

std::optional<WayOn> WayOn::Of(const MapPlan& plan) {
  if (const MapPlan::Mission* next = plan.Next())
    return WayOn{Words::Key(next->match->missionTitleKey),
                 Words::Key("MISSION_NUMBER", {std::to_string(next->match->totalMissionIndex + 1)})};
  if (!plan.locked) return std::nullopt;
  return WayOn{Words::Key(plan.locked->nameKey),
               Words::Key("ROAD_NEEDS_CARAVAN", {std::to_string(plan.locked->availableAtCaravanDistance)})};
}

Words WayOn::TitleOf(const CampaignMatch& mission) {
  std::string number = std::to_string(mission.totalMissionIndex + 1);
  return mission.missionTitleKey.empty() ? Words::Key("MISSION_NUMBER", {number})
                                         : Words(number + ". " + Words::Key(mission.missionTitleKey).Get());
}

void WayOnAtHome::OnStart() {
  Building::onBuildingTask.Add(this, [this](Building&, Building::Task&) { Show(); });  // the caravan may be one
  Show();
}

// Its words are put together from several, which follow no change of the language.
void WayOnAtHome::OnFrame() {
  if (language_ != Language::Version()) Show();
}

void WayOnAtHome::Show() {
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
  if (road && road->availableAtCaravanDistance <= MapProgressRules::CaravanLevel(game) && !road->Missions().empty())
    return WayOn::TitleOf(*road->Missions().front());
  auto way = WayOn::Of(plan);
  return way ? Words(way->name.Get() + "\n" + way->number.Get()) : Words();
}
