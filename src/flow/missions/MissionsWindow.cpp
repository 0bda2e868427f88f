/*
 * Lets the player pick a campaign mission and a difficulty, shows what they ask and give, and
 * starts the fight. OnCreate makes the rows and cards and ties their buttons to Choose; Open picks
 * a mission by itself. Both forms of Choose set mission_ or difficulty_ and end in ShowMission,
 * which redraws the details and passes on to ShowCosts, whose button leads to Attack. The stars
 * won so far decide which missions and difficulties are open.
 */
#include "flow/missions/MissionsWindow.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/figures.h"
#include "engine/ui/button.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "flow/SceneOperations.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/matches/EntryCost.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/matches/factory/MatchsFactory.h"
#include "rules/rewards/RewardSO.h"
#include "windows/common/prices/QevMultiResourceButton.h"

DESCRIBE(MissionRow) {
  type.Base<Component>();
  FIELDS(title, stars, state);
}
DESCRIBE(DifficultyCard) {
  type.Base<Component>();
  FIELDS(stars, difficulty, power, state, won);
}
DESCRIBE(RewardPlace) {
  type.Base<Component>();
  FIELDS(picture, amount);
}
DESCRIBE(MissionsWindow) {
  type.Base<QevWindow>();
  FIELDS(missions, difficulties, rewards, limits, hint, team, advice, attack);
}

namespace {
constexpr const char* DIFFICULTY_KEYS[] = {"DIFFICULTY_NORMAL", "DIFFICULTY_HARD", "DIFFICULTY_EPIC"};
constexpr const char* STAR_KEYS[] = {"MISSION_FIRST_STAR", "MISSION_SECOND_STAR", "MISSION_THIRD_STAR"};
constexpr FighterTypes CLASSES[] = {FighterTypes::SWORD_SHIELD, FighterTypes::SPEAR, FighterTypes::DUAL_WEAPON,
                                    FighterTypes::TWO_HANDED};

// A mission without a result counts as zero stars, which keeps the one after it closed.
int StarsOf(const CampaignMatch& mission) {
  auto* result = mission.GetResultsData();
  return result ? result->stars : 0;
}
// The list may be shorter than the number of difficulties. With two entries, level 2 falls back on
// the total power of the mission.
int AdvisedPower(const CampaignMatch& mission, MatchDifficulties difficulty) {
  size_t level = size_t(difficulty);
  return level < mission.recommendedPower.size() ? mission.recommendedPower[level] : mission.GetTotalPower(difficulty);
}
}  // namespace

void MissionRow::Show(const CampaignMatch& mission, bool isOpen, bool isChosen) {
  auto& surface = *Get<SurfaceButton>();
  surface.look = isChosen ? SurfaceLook::Chosen : isOpen ? SurfaceLook::Card : SurfaceLook::Locked;
  surface.interactable = isOpen;
  // The index counts from 0 and the player from 1: index 4 is shown as "5. " and the title.
  title->text = std::to_string(mission.totalMissionIndex + 1) + ". " + Words::Key(mission.missionTitleKey).Get();
  int won = StarsOf(mission);
  state->icon = !isOpen ? "lock" : "star";
  // An open mission without stars shows no icon at all; a closed one shows the lock.
  state->object->SetActive(!isOpen || won > 0);
  stars->text = won > 0 ? std::to_string(won) : "";
}

void DifficultyCard::Show(const CampaignMatch& mission, MatchDifficulties level, bool isOpen, bool isChosen) {
  auto& surface = *Get<SurfaceButton>();
  surface.look = isChosen ? SurfaceLook::Chosen : isOpen ? SurfaceLook::Card : SurfaceLook::Locked;
  surface.interactable = isOpen;
  bool isWon = mission.IsAlreadyPlayed(level);
  // The card shows the stars its level stands for, one for level 0 and three for level 2. They
  // stay grey until that level is won.
  stars->Resize(int(level) + 1);
  for (int i = 0; i < stars->Count(); ++i) stars->At(i).Get<Image>()->grey = isWon ? 0 : 1;
  difficulty->text = Words::Key(DIFFICULTY_KEYS[int(level)]);
  state->icon = isOpen ? "power" : "lock";
  if (isOpen)
    power->text = Grouped(AdvisedPower(mission, level));
  else
    power->text = Words::Key("MISSION_WIN_BEFORE");
  power->style = isOpen ? "value" : "body";
  won->object->SetActive(isWon);
}

void RewardPlace::Show(const std::string& icon, const std::string& text) {
  picture->icon = icon;
  amount->text = text;
}

void MissionsWindow::OnCreate() {
  QevWindow::OnCreate();
  all_ = CampaignMatch::All();
  for (int i = 0; i < int(all_.size()); ++i) {
    missions.Resize(i + 1);
    // The handler keeps only the index, so row i must go on standing for all_[i].
    missions[i].Get<VeltrinButton>()->OnClickEvent.Add(this, [this, i](Object&) { Choose(i); });
  }
  difficulties.Resize(int(std::size(DIFFICULTY_KEYS)));
  for (int i = 0; i < difficulties.Count(); ++i)
    difficulties[i].Get<VeltrinButton>()->OnClickEvent.Add(this, [this, i](Object&) { Choose(MatchDifficulties(i)); });
}

// One after the other, each opened by a win in the one before.
bool MissionsWindow::IsOpen(const std::vector<CampaignMatch*>& all, size_t mission) {
  return mission == 0 || StarsOf(*all[mission - 1]) > 0;
}
// One star opens levels 0 and 1, two stars open level 2 as well.
bool MissionsWindow::IsOpen(MatchDifficulties difficulty) const { return int(difficulty) <= StarsOf(*mission_); }

// The first that is open and not won yet.
void MissionsWindow::Open() {
  QevWindow::Open();
  // Choose reads an element of all_, so an empty list must end here.
  if (all_.empty()) return;
  if (CurrentGame::gameData)
    for (CampaignMatch* mission : all_)
      CurrentGame::gameData->progress.campaignProgress[mission->campaignId].UnlockPathIfNeeded(mission->pathId);
  // Stops at the last mission even if that is won too. With stars 3, 1, 0 it chooses index 2; with
  // all three won, also index 2.
  size_t next = 0;
  while (next + 1 < all_.size() && StarsOf(*all_[next]) > 0) ++next;
  Choose(int(next));
}

void MissionsWindow::Choose(int mission) {
  mission_ = all_[size_t(mission)];
  // Begins with the level that the stars have just opened: 0 stars give level 0, 2 give level 2.
  // Three stars would point past the last level, so they are held at 2.
  difficulty_ = MatchDifficulties(std::min(StarsOf(*mission_), int(std::size(DIFFICULTY_KEYS)) - 1));
  // All rows are drawn again, because the one chosen before must lose its mark.
  for (int i = 0; i < missions.Count(); ++i) missions[i].Show(*all_[size_t(i)], IsOpen(all_, size_t(i)), i == mission);
  ShowMission();
}
void MissionsWindow::Choose(MatchDifficulties difficulty) {
  difficulty_ = difficulty;
  ShowMission();
}

void MissionsWindow::ShowMission() {
  for (int i = 0; i < difficulties.Count(); ++i) {
    auto level = MatchDifficulties(i);
    difficulties[i].Show(*mission_, level, IsOpen(level), level == difficulty_);
  }
  // Pairs of an icon and the text beside it. Experience is added whether the level is won or not,
  // so the list is never empty.
  std::vector<std::pair<std::string, std::string>> gains;
  if (!mission_->IsAlreadyPlayed(difficulty_)) {  // given for the first win
    if (mission_->HasFixedRewards(difficulty_))
      for (const RewardCollection& reward : mission_->fixedRewards[size_t(difficulty_)].array)
        if (RewardSO* kind = RewardSO::Of(reward)) gains.emplace_back(kind->GetSprite(), Grouped(reward.quantity));
    // Random rewards appear as a single chest, without telling what is in it.
    if (mission_->HasRandomRewards(difficulty_)) gains.emplace_back("chest", "1");
  }
  gains.emplace_back("xp", Words::Key("MISSION_EXPERIENCE").Get());
  rewards.Show(gains, [](RewardPlace& place, auto& gain) { place.Show(gain.first, gain.second); });
  hint->text = Words::Key(mission_->IsAlreadyPlayed(difficulty_) ? "MISSION_ALREADY_WON" : STAR_KEYS[int(difficulty_)]);

  auto all = mission_->GetFighterClassRestriction(FighterTypes::ALL, true);
  // Without a restriction for all classes together, three gladiators may go.
  int most = all ? all->quantity : 3;
  team->text = Words::Key(most == 1 ? "MISSION_ONE_GLADIATOR" : "MISSION_GLADIATORS", {std::to_string(most)});
  limits.Show(CLASSES, [&](RewardPlace& place, FighterTypes type) {
    // Each class starts from the limit of the whole team, and a restriction of its own replaces
    // it. With three in all and one for SPEAR, that class shows "x1" and the others "x3".
    int limit = most;
    for (auto& restriction : mission_->fighterClassRestrictions)
      if (restriction.fighterType == type) limit = restriction.quantity;
    place.Show(FighterClasses::GetClassSprite(type), "x" + std::to_string(limit));
  });
  ShowCosts();
}

void MissionsWindow::ShowCosts() {
  // Without a loaded game the player's power counts as 0. Power equal to the advised one is
  // already shown as enough.
  int own = CurrentGame::gameData ? CurrentGame::gameData->GetBestFightersPower(false) : 0;
  int asked = AdvisedPower(*mission_, difficulty_);
  advice->text = Words::Key("MISSION_YOUR_POWER", {Grouped(own), Grouped(asked)});
  advice->tone = own < asked ? Tone::Loss : Tone::Gain;
  attack->Get<QevMultiResourceButton>()->Initialize(
      EntryCost::OfferMission(mission_->GetCosts(difficulty_)), "MISSION_ATTACK", [this] { Attack(); },
      "BUY_RESOURCES_TO_COMBAT");
}

// Given back to whoever leaves before the fight.
void MissionsWindow::Attack() {
  // The match is made and its scene checked before anything is paid, so a fight that can't start
  // costs nothing. If the payment is refused, the window stays open.
  auto match = MatchsFactory::GenerateMatchSnapshot(*mission_, difficulty_, true);
  if (!match || !SceneOperations::CanGoTo(match->scene)) return;
  if (!EntryCost::PayAhead(EntryCost::OfferMission(mission_->GetCosts(difficulty_)))) return;
  CloseAll();
  SceneOperations::GoToCombatScene(match);
}
