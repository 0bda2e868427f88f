/*
 * Fills the signs that hang over places of the map and turns presses on them into taps or
 * messages. OnCreate subscribes to the button once, while Setup runs again whenever
 * MapHud::ShowSigns keeps a sign, so Setup must only overwrite and never subscribe. The mission
 * signs call the base Setup first, which stores the mission and ties the sign to its place. Signs
 * of random missions also count down each second and take an expired mission off the map.
 */
#include "windows/map/MissionButtons.h"

#include "data/player/CurrentGame.h"
#include "data/tasks/Task.h"
#include "engine/base/figures.h"
#include "engine/ui/follow.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "engine/world/tween.h"
#include "rules/map/MapManager.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/map/MissionInfoWindow.h"

DESCRIBE(AbstractMissionButton) { type.Base<Component>(); }
DESCRIBE(CaravanUpgradeButton) {
  type.Base<Component>();
  FIELDS(reach);
}
DESCRIBE(NewLevelsComingSoonButton) { type.Base<Component>(); }
DESCRIBE(CampaignMissionButton) {
  type.Base<AbstractMissionButton>();
  FIELDS(levelTxt, lockImg, specialIcon, stars);
}
DESCRIBE(NextMissionButton) {
  type.Base<AbstractMissionButton>();
  FIELDS(levelTxt, missionName, specialIcon);
}

DESCRIBE(RandomMissionButton) {
  type.Base<AbstractMissionButton>();
  FIELDS(power, timeLeftLabel, difficultyIcon, timeLeft);
}

void AbstractMissionButton::OnCreate() {
  if (auto* button = Get<VeltrinButton>())
    button->OnClickEvent.Add(this, [this](Object&) {
      // The sign can outlive its mission, and a press then does nothing.
      if (mapMission) mapMission->Tap();
    });
}

void AbstractMissionButton::Setup(MapMission& mission) {
  mapMission = mission;
  object->name = mission.object->name;
  Follow& follow = *Get<Follow>();
  follow.target = mission.object;
  follow.Now();
}

void CaravanUpgradeButton::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, [this](Object&) {
    // The distance is read at the time of the press, so it follows the latest Setup.
    ErrorMessageManager::Tell({"UPGRADE_CARAVAN_ERROR", {std::to_string(distance_)}});
  });
}

void NewLevelsComingSoonButton::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, [](Object&) { ErrorMessageManager::Tell({"NEW_LEVELS_COMING_SOON"}); });
}

void CaravanUpgradeButton::Setup(const MissionPath& path, const Object& place) {
  distance_ = path.availableAtCaravanDistance;
  // The road's name is optional: a layout without this child just leaves it out.
  if (Object* pathName = object->Find("pathName")) pathName->Get<Text>()->text = Words::Key(path.nameKey);
  reach->text = Words::Key("ROAD_NEEDS_CARAVAN", {std::to_string(distance_)});
  Follow& follow = *Get<Follow>();
  // Follow wants a mutable target; nothing is changed in the place here.
  follow.target = const_cast<Object*>(&place);
  follow.Now();
}

namespace {
void ShowSpecial(Image& icon, const CampaignMapMission& place) {
  // A boss mission shows the skull even if it is also fought in rounds. The icon's name is set in
  // any case, but is seen only when one of the two applies.
  icon.object->SetActive(place.isBoss || place.GetCampaignMatch()->mode == MatchMode::ROUNDS);
  icon.icon = place.isBoss ? "skull" : "rounds";
}
}  // namespace

void CampaignMissionButton::Setup(MapMission& mission) {
  AbstractMissionButton::Setup(mission);
  auto& place = static_cast<CampaignMapMission&>(mission);
  // The index counts from 0, so the first mission shows 1.
  levelTxt->text = std::to_string(place.GlobalMissionIndex + 1);
  levelTxt->object->SetActive(place.isAvailable);
  lockImg->object->SetActive(!place.isAvailable);
  Get<VeltrinButton>()->SetInteractable(place.isAvailable);
  // Touch::None lets the press through to the place under a locked sign, whose tap ends in
  // OpenCampaignMission's error message.
  Get<Rect>()->touch = place.isAvailable ? Touch::Solid : Touch::None;  // the arena below says why it is closed
  ShowSpecial(*specialIcon, place);
  stars->object->SetActive(place.stars > 0);
  stars->Resize(place.stars);
}

void NextMissionButton::Setup(MapMission& mission) {
  AbstractMissionButton::Setup(mission);
  // Availability is not looked at here, because ShowSigns picks this layout only for a mission
  // that is available.
  auto& place = static_cast<CampaignMapMission&>(mission);
  levelTxt->text = std::to_string(place.GlobalMissionIndex + 1);
  missionName->text = Words::Key(place.GetCampaignMatch()->missionTitleKey);
  ShowSpecial(*specialIcon, place);
}

void RandomMissionButton::Setup(MapMission& mission) {
  AbstractMissionButton::Setup(mission);
  // Needs a mission that holds a match; ShowSigns passes over free ones before it gets here.
  const RandomMatchSnapshot& challenge = *static_cast<RandomMapMission&>(mission).RandomMatchSnapshot;
  power->text = Grouped(challenge.totalPower);
  difficultyIcon->icon = MissionInfoWindow::BadgeOf(challenge.difficulty);
  // Hard and epic challenges share one colour, and the badge tells them apart.
  Get<Button>()->fill = challenge.difficulty == MatchDifficulties::NORMAL ? "teal" : "cinnabar";
  timeLeft->SetActive(challenge.HasEndDate());
  // Fills the label at once instead of leaving it until the next one-second tick.
  if (IsActiveAndEnabled()) RefreshTime();
}

void RandomMissionButton::OnEnable() {
  Every(1, [this] { RefreshTime(); });
}

// Whose time is over leaves the map; the next visit takes it out of the saved game.
void RandomMissionButton::RefreshTime() {
  constexpr float GOING = 0.5f;
  auto* place = static_cast<RandomMapMission*>(mapMission.Get());
  // OnEnable can start the ticks before Setup has given a mission, so an empty one is expected
  // here.
  if (!place || place->ItsFree() || !place->RandomMatchSnapshot->HasEndDate()) return;
  double left = (place->RandomMatchSnapshot->GetEndDate() - CurrentGame::ServerTime()).TotalSeconds();
  // The last second already counts as over: with 1.4 seconds left the time is still shown, and a
  // tick later, at 0.4, the mission goes.
  if (left > 1) {
    timeLeftLabel->text = Veltrin::TaskManaging::Task::GetFormatedDate(float(left));
    return;
  }
  object->SetActive(false);
  // The tween runs on the place, and the callback holds its own reference to the mission and not
  // to this sign, which is hidden by now and may be swept away meanwhile.
  Tweens::Scale(*place->object, vec3(0), GOING).Easing(Ease::InBack).OnComplete([place = mapMission] {
    if (!place) return;
    // Reset comes before the event, since its listeners build signs and notifications from the
    // missions as they then are.
    static_cast<RandomMapMission&>(*place).Reset();
    MapManager::Instance->OnPlacesChanged.Raise();
  });
}
