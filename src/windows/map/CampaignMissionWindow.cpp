/*
 * Fills the window of a campaign mission and lets the player switch between its difficulties. The
 * stars won so far steer it: they pick the flag, unlock the buttons and choose the difficulty
 * shown first. Setup and the buttons go through the same change of difficulty, which redraws the
 * buttons, the hint and the advised power, so these agree with each other.
 */
#include "windows/map/CampaignMissionWindow.h"

#include "data/player/CurrentGame.h"
#include "engine/base/figures.h"
#include "engine/ui/image.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "engine/world/tween.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/matches/factory/MatchsFactory.h"
#include "rules/season/SeasonPassManager.h"
#include "windows/map/WayOn.h"

DESCRIBE(MissionWindowDifficulty) {
  type.Base<Component>();
  FIELDS(badge, state, difficulty, power, won);
}
DESCRIBE(CampaignMissionWindow) {
  type.Base<MissionInfoWindow>();
  FIELDS(difficultyButtons, stars, hint, flagImage);
}

namespace {
constexpr MatchDifficulties LEVELS[] = {MatchDifficulties::NORMAL, MatchDifficulties::HARD, MatchDifficulties::EPIC};
// One entry for each count from 0 to 3, so a result may not hold more than three stars.
constexpr const char* FLAGS[] = {"flag-open", "flag-won", "flag-won", "flag-all-won"};  // by stars
constexpr const char* STAR_KEYS[] = {"MISSION_FIRST_STAR", "MISSION_SECOND_STAR", "MISSION_THIRD_STAR"};

int StarsOf(const CampaignMatch& mission) {
  auto* result = mission.GetResultsData();
  // A mission without a result yet counts as 0 stars.
  return result ? result->stars : 0;
}
int AdvisedPower(const CampaignMatch& mission, MatchDifficulties difficulty) {
  size_t level = size_t(difficulty);
  // The mission's own list may be shorter than the difficulties: with two entries, level 2 falls
  // back to the total power of the enemies.
  return level < mission.recommendedPower.size() ? mission.recommendedPower[level] : mission.GetTotalPower(difficulty);
}
}  // namespace

void MissionWindowDifficulty::Initialize(const CampaignMatch& match, MatchDifficulties level, bool isChosen) {
  // Each star opens one level more: with 1 star, levels 0 and 1 are open and level 2 is locked.
  bool isOpen = int(level) <= StarsOf(match);
  auto& surface = *Get<SurfaceButton>();
  surface.look = isChosen ? SurfaceLook::Chosen : isOpen ? SurfaceLook::Card : SurfaceLook::Locked;
  surface.interactable = isOpen;
  badge->icon = MissionInfoWindow::BadgeOf(level);
  badge->grey = isOpen ? 0 : 1;
  difficulty->text = Words::Key("DIFFICULTY_" + EnumName(level));
  state->icon = isOpen ? "power" : "lock";
  power->text = Words::Key("MISSION_ENEMIES", {Grouped(match.GetTotalPower(level))});
  won->SetActive(match.IsAlreadyPlayed(level));
}

void CampaignMissionWindow::OnCreate() {
  MissionInfoWindow::OnCreate();
  difficultyButtons.Resize(int(std::size(LEVELS)));
  // Button i stands for LEVELS[i] here and when it is redrawn, so both loops must use the same
  // order.
  for (int i = 0; i < difficultyButtons.Count(); ++i)
    difficultyButtons[i].Get<VeltrinButton>()->OnClickEvent.Add(
        this, [this, i](Object&) { ChangeDifficultyAndRegenerateSnapshot(LEVELS[i]); });
}

CampaignMatch& CampaignMissionWindow::Match() const {
  // The cast is unchecked, so this window may only be given missions that hold a campaign match.
  return *static_cast<CampaignMatch*>(selectedMission->GetMission());
}

// The difficulty that comes after the best one won.
bool CampaignMissionWindow::Setup(MapMission& mission) {
  if (!MissionInfoWindow::Setup(mission)) return false;
  const CampaignMatch& match = Match();
  int won = StarsOf(match);
  Get<Panel>()->title = WayOn::TitleOf(match);
  stars->Resize(won);
  flagImage->icon = FLAGS[won];
  // No stars choose LEVELS[0] and two choose LEVELS[2]; three would point past the end and are
  // held at LEVELS[2].
  ChangeDifficultyAndRegenerateSnapshot(LEVELS[std::min(won, int(std::size(LEVELS)) - 1)]);
  return true;
}

void CampaignMissionWindow::ChangeDifficultyAndRegenerateSnapshot(MatchDifficulties difficulty) {
  MissionInfoWindow::ChangeDifficultyAndRegenerateSnapshot(difficulty);
  const CampaignMatch& match = Match();
  // All are redrawn, since the mark of the chosen one moves from one button to another.
  for (int i = 0; i < difficultyButtons.Count(); ++i)
    difficultyButtons[i].Initialize(match, LEVELS[i], LEVELS[i] == difficulty);
  const char* won = SeasonPassManager::IsOpenToPlayer() ? "MISSION_WON_FOR_SEASON" : "MISSION_ALREADY_WON";
  // A level that was won says so; otherwise the hint is the one for the star of this level.
  hint->text = Words::Key(match.IsAlreadyPlayed(difficulty) ? won : STAR_KEYS[int(difficulty)]);
  ShowAdvice(AdvisedPower(match, difficulty));
}

std::shared_ptr<::MatchSnapshot> CampaignMissionWindow::GenerateMatchSnapshot(MatchDifficulties difficulty) {
  return MatchsFactory::GenerateMatchSnapshot(Match(), difficulty, true);
}
