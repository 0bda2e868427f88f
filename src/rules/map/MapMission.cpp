/*
 * Turns what is known about a fight on the map into what the player sees and can tap there. Taps
 * go out through one static event that campaign flags and random places share. Colours are set
 * only in Refresh, so whoever changes the stars, the availability or the match has to call it
 * afterwards.
 */
#include "rules/map/MapMission.h"

#include "core/LandDrag.h"
#include "rules/map/MapManager.h"
#include "rules/matches/definitions/CampaignMatch.h"

DESCRIBE(MapMission) { type.Base<Component>(); }
DESCRIBE(CampaignMapMission) { type.Base<MapMission>(); }
DESCRIBE(RandomMapMission) { type.Base<MapMission>(); }

Event<MapMission&> MapMission::OnTapped;

namespace {
constexpr const char* WON = "team:gold-1";
constexpr const char* WON_ALL = "team:gold-1 mark:marble linen:gold+2";
constexpr const char* OPEN = "team:azure";
constexpr const char* CLOSED = "team:slate gold:iron mark:slate+2 linen:stone";
constexpr float SMALL = 1.32f, LARGE = 1.7f;  // the eye finds the open one first
}  // namespace

void MapMission::OnPointerClick(const PointerEvent&) {
  if (!LandDrag::WasLastPress()) Tap();
}
// Checks the map but not the drag, so a direct call is dropped only when there is no map or while
// news are being shown.
void MapMission::Tap() {
  if (MapManager* map = MapManager::Instance; map && map->IsIdle()) OnTapped.Raise(*this);
}

CampaignMatch* CampaignMapMission::GetCampaignMatch() const { return dynamic_cast<CampaignMatch*>(mission); }

void CampaignMapMission::Refresh() {
  auto* flag = Get<ModelView>();
  if (!flag) return;
  // Stars decide here: a mission that was played without earning one keeps the large open flag.
  bool isNext = isAvailable && stars == 0;
  flag->swaps = !isAvailable ? CLOSED : stars == 0 ? OPEN : stars < 3 ? WON : WON_ALL;
  object->SetLocalScale(vec3(isNext ? LARGE : SMALL));
}

// A null match frees the place, which clears mission and hides the object.
void RandomMapMission::SetRandomMatchSnapshot(std::shared_ptr<::RandomMatchSnapshot> match, int missionIndex) {
  RandomMatchSnapshot = std::move(match);
  MissionIndex = missionIndex;
  mission = RandomMatchSnapshot ? BaseMatch::Find(*RandomMatchSnapshot) : nullptr;  // an event has several, or none yet
  object->SetActive(!ItsFree());
}

void RandomMapMission::Refresh() {
  if (auto* view = Get<ModelView>(); view && RandomMatchSnapshot)
    view->swaps = RandomMatchSnapshot->difficulty == MatchDifficulties::EPIC   ? "team:violet"
                  : RandomMatchSnapshot->difficulty == MatchDifficulties::HARD ? "team:crimson"
                                                                               : "team:teal";
}

void RandomMapMission::Reset() {
  SetRandomMatchSnapshot(nullptr, 0);
  object->SetLocalScale(vec3(1));
}
