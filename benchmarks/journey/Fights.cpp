/*
 * Chooses and plays one fight at a time and hands its result to the diary. FightOne opens the map
 * and tries the kinds of fight in order of preference; each compares the team's power with what is
 * asked and, if that is enough, enters and passes on to Play. Play waits for the arena, lets
 * PlayRounds place the teams and run the combat, records the outcome, claims the rewards and
 * leaves. Power ratios and beaten line-ups are remembered between calls, so that a later attempt
 * needs a stronger or a different team.
 */
#include "Fights.h"

#include <set>

#include "core/scenes/SceneSignals.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/world/world.h"
#include "flow/SceneOperations.h"
#include "rules/city/CityManager.h"
#include "rules/events/LiveEventManager.h"
#include "rules/events/LiveEventRun.h"
#include "rules/league/Defence.h"
#include "rules/league/EventStanding.h"
#include "rules/league/LeagueEvent.h"
#include "rules/league/OnlineMatches.h"
#include "rules/map/MapManager.h"
#include "rules/map/MapMission.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/EntryCost.h"
#include "rules/matches/MatchRewards.h"
#include "rules/matches/MissionFights.h"
#include "rules/matches/ShownPower.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/matches/factory/MatchsFactory.h"
#include "rules/matches/power_ups/CombatPowerUpManager.h"
#include "rules/rewards/RewardsManager.h"
#include "windows/common/QevWindow.h"
#include "windows/matches/multi_chests/MultiChestsController.h"

using enum MatchDifficulties;

namespace {
constexpr float FAIR = 0.95f;   // of the power that is advised, or shown
constexpr float ADVISED = 1;    // that is asked of whoever was beaten
constexpr int MOST_LEAGUE = 2;  // fights a day while there is something else
constexpr int LOSSES = 2;       // then he does something else, and comes back healed and stronger
constexpr float HEALED = 0.9f, STRONGER = 1.03f, MUCH_STRONGER = 1.06f;  // where no road waits for him

// The team's share of the power asked: 950 against 1000 is 0.95, just what FAIR wants. An asked
// power of 0 counts as 1 to keep the division defined.
float Ratio(const School::Team& team, int power) { return float(School::PowerOf(team)) / float(std::max(1, power)); }
School::Team FitTeam(const BaseMatch* match, float health = School::SOUND) { return School::FindTeam(match, health); }
}  // namespace

// Returns whether anything was done; otherwise whyNot_ holds the reason.
bool Fights::FightOne() {
  size_t wanted = std::min<size_t>(3, Mine().fighters.size());
  whyNot_ = "too few are fit";
  if (FitTeam(nullptr).size() < wanted) return false;
  // The first call on a new day clears the count of league fights. FightEvent also uses today_ in
  // its keys, so this must come first.
  if (today_ != int(diary_.Day())) today_ = int(diary_.Day()), leagueToday_ = 0;
  SceneOperations::GoToMapScene();
  if (!game_.Until([] { return PlayedGame::IsIn(GameFSM::Instance->mapState) && MapManager::Instance; }))
    throw std::runtime_error("the map does not open");
  game_.Until([] { return MapManager::Instance->IsIdle(); });
  diary_.Count("chests on the map", [] {
    // Walks over a copy of the list, so that opening a chest can't upset the loop.
    for (auto& chest : std::vector(MapManager::Instance->Chests()))
      if (chest && chest->CanOpen())
        if (auto bundle = chest->Open()) RewardsManager::Claim(*bundle, "Journey", true);
  });
  // The first that returns true ends the row. The league stands in it twice: early for at most two
  // fights a day, and last without that limit, when nothing else was possible.
  bool fought = FightCampaign(NORMAL) || FightEvent() || (leagueToday_ < MOST_LEAGUE && FightLeague()) ||
                FightChallenge() || FightCampaign(HARD) || FightCampaign(EPIC) || FightLeague();
  if (!fought) whyNot_ = "nothing suits them";
  game_.GoHome();
  return fought;
}

// Takes the first suitable mission whose stars equal the number of the difficulty, so each victory
// leads on to the next difficulty.
bool Fights::FightCampaign(MatchDifficulties difficulty) {
  for (auto& planned : MapManager::Instance->Plan().missions) {
    if (!planned.isAvailable || planned.stars != int(difficulty)) continue;
    CampaignMatch& mission = *planned.match;
    size_t level = size_t(difficulty);
    // A mission without a recommendation for this difficulty is measured by its total power.
    int advised =
        level < mission.recommendedPower.size() ? mission.recommendedPower[level] : mission.GetTotalPower(difficulty);
    // The name includes the difficulty, as in "19 HARD", so losses at one difficulty don't count
    // against another.
    std::string name = std::to_string(mission.totalMissionIndex + 1) + " " + EnumName(difficulty);
    bool isBeaten = diary_.LostInARow(name) >= LOSSES;
    float health = isBeaten ? HEALED : School::SOUND;
    School::Team team = FitTeam(&mission, health);
    float asked = FAIR;
    if (isBeaten) {
      // After two losses the team must beat its best earlier ratio: 1.0 becomes 1.03 on the road
      // and 1.06 elsewhere. It never asks for less than the advised power, so 0.95 on the road
      // gives 1, not 0.9785.
      asked = std::max(ADVISED, lastRatio_[name] * (difficulty == NORMAL ? STRONGER : MUCH_STRONGER));
      if (difficulty == NORMAL && Ratio(team, advised) < asked) {  // the road does not wait long: others try
        // A line-up that has lost here is exchanged for one of other classes. One that has not may
        // try as it is, and either needs only the advised power.
        if (beaten_[name].contains(School::ClassesOf(team)))
          team = School::FindOtherTeam(&mission, health, beaten_[name]);
        asked = ADVISED;
      }
    }
    float ratio = Ratio(team, advised);
    if (ratio < asked) {
      // A mission at NORMAL that is too hard blocks those after it, while at the other
      // difficulties the next one is tried.
      if (difficulty == NORMAL) return false;  // the road goes on one by one
      continue;
    }
    auto match = MatchsFactory::GenerateMatchSnapshot(mission, difficulty, true);
    // Payment comes after all tests of power, so nothing is spent on a fight he would not take.
    if (!match || !EntryCost::PayAhead(*match)) return false;
    // Keeps the highest ratio tried, so that a weaker attempt doesn't lower what is asked next
    // time.
    lastRatio_[name] = std::max(lastRatio_[name], ratio);
    SceneOperations::GoToCombatScene(match);
    return Play({"campaign " + EnumName(difficulty), name, ratio}, team, isBeaten);
  }
  return false;
}

bool Fights::FightChallenge() {
  for (auto& place : MapManager::Instance->RandomMissions()) {
    if (!place || place->ItsFree() || place->Kind() != MatchTypes::CHALLENGE || !place->GetMission()) continue;
    // Completed on a copy, which leaves the snapshot on the map as it was.
    auto match = place->RandomMatchSnapshot->Clone<RandomMatchSnapshot>();
    MatchsFactory::CompleteSnapshotWithCombatMode(*place->GetMission(), *match, true);
    School::Team team = FitTeam(place->GetMission());
    float ratio = Ratio(team, ShownPower::Advised(*place->GetMission(), match->totalPower));
    // The date belongs to the key, so the same challenge offered again later starts with fresh
    // tries.
    std::string id = match->id + match->date.ToIso();
    int& tried = tried_[id];
    // From the third try on, the team must be 6 % stronger than at the last one: after 1.0 it
    // needs 1.06.
    float asked = tried < LOSSES ? FAIR : lastRatio_[id] * MUCH_STRONGER;
    // Paying stands last, since the conditions before it must already have passed.
    if (team.empty() || ratio < asked || !EntryCost::PayAhead(*match)) continue;
    ++tried;
    lastRatio_[id] = ratio;
    std::string name = place->GetMission()->name;
    SceneOperations::GoToCombatScene(match);
    return Play({"challenge " + EnumName(match->difficulty), name, ratio}, team);
  }
  return false;
}

bool Fights::FightEvent() {
  constexpr int TRIES = 2;  // of a stage a day
  auto mode = LiveEventRun::GetMode();
  if ((mode != LiveEventRun::Mode::PreJoin && mode != LiveEventRun::Mode::InProgress) ||
      !LiveEventRun::OfferFight().CanBeTaken())
    return false;
  int stage = LiveEventRun::NextStage();
  std::string event = LiveEventManager::Current()->id;
  // Tries are counted by event, stage and day: for stage 2 on day 7 the key ends in "2/7", and the
  // next day begins at 0 again.
  int& tried = tried_[event + std::to_string(stage) + "/" + std::to_string(today_)];
  auto ahead = LiveEventRun::LookAhead(stage);
  if (!ahead || tried >= TRIES) return false;
  School::Team team = FitTeam(BaseMatch::Find(*ahead));
  float ratio = Ratio(team, ahead->totalPower);
  if (ratio < FAIR) return false;
  // Counted before the fight starts, so a start that is refused uses up a try too.
  ++tried;
  return LiveEventRun::Fight() && Play({"event", event, ratio}, team);
}

// First sees to the defence, then fights. Placing the defence also returns true, though no fight
// is recorded for it.
bool Fights::FightLeague() {
  constexpr int CITY_LEVEL = 6;
  LeagueEvent& league = LeagueEvent::Get();
  EventStanding standing = EventStanding::Of(league, CurrentGame::ServerTime());
  // A health of 0 lets wounded fighters stand in the defence as well.
  School::Team defenders = School::FindTeam(&league, 0);
  auto placed = CurrentGame::Multiplayer().SearchMultiplayerEvent(league.GetName());
  bool hasGap = placed && Defence::Of(*placed).size() < defenders.size();  // one has left the school
  if (standing.phase == EventStanding::Phase::ConfigureDefense || hasGap) {
    SceneOperations::GoToCombatScene(
        OnlineMatches::GenerateMultiplayerEventConfigMatch(league, CurrentGame::ServerTime()));
    if (!StandsInArena()) return true;
    CombatManager& combat = *CombatManager::Instance;
    // The old defenders make way first, so that the whole line-up is set anew.
    for (AbstractFighter* old : combat.GetFighters(true)) combat.RemoveFighterFromTempList(old->GetFighterId());
    Place(defenders);
    combat.UploadDefensiveConfigurationAndExit();
    game_.Until([] { return PlayedGame::IsHome() || PlayedGame::IsIn(GameFSM::Instance->mapState); });
    return true;
  }
  // Opponents are as strong as his best three.
  School::Team team = FitTeam(&league);
  if (standing.phase != EventStanding::Phase::ReadyToFight || !standing.reason.empty() ||
      CityTotals::GetCityLevel() < CITY_LEVEL || !Offer{.cost = league.GetCosts(NORMAL)}.CanBeTaken() ||
      Ratio(team, Mine().GetBestFightersPower(false)) < FAIR)
    return false;
  ++leagueToday_;
  SceneSignals::WantsOpponent.Raise({league.GetName(), NORMAL, "", "", true});
  // No ratio is given, so the default of 1 puts league fights under "even" in the diary.
  return Play({"league", "league"}, team);
}

// Waits until the arena is built, the transition is over and the combat is idle; placing fighters
// has to wait for that.
bool Fights::StandsInArena() {
  int frame = 0;
  return game_.Until([&] {
    CombatManager* combat = CombatManager::Instance;
    // Frames are counted only during the introduction, and every 60th brings a tap.
    if (combat && combat->IsIn(combat->introState) && ++frame % 60 == 0) game_.Tap();  // a boss speaks until he is told
    return combat && combat->Arena.Initialized && !SceneOperations::IsTransitionAcitve() &&
           combat->IsIn(combat->idleState);
  });
}

// Side by side before the enemy, as a person would.
void Fights::Place(const School::Team& team) {
  constexpr vec3 FRONT{-8, 0, 0};
  CombatManager& combat = *CombatManager::Instance;
  auto isFree = [&](HexCoord at) { return combat.placeFighterState.WhyNotHere(at).empty(); };
  // Each fighter takes the free cell nearest to FRONT. Cells are asked anew for each one, so those
  // already placed push the next to the side; when no cell is left, the rest stay out.
  for (auto& one : team) {
    std::optional<vec3> best;
    for (const QevGridCell* cell : combat.Arena.Grid->Cells())
      if (isFree(cell->hexCoord) && (!best || glm::distance(cell->Position(), FRONT) < glm::distance(*best, FRONT)))
        best = cell->Position();
    if (!best) return;
    combat.AddPlayerFighterManually(*one, *best, LookAlong({1, 0, 0}), true, nullptr, true);
    game_.Until([&] { return combat.CanStartCombat(); });  // his passive skills count once he has landed
  }
}

// Others take the places of those who have fallen in a round.
void Fights::PlayRounds(const School::Team& first) {
  constexpr double LONGEST = 20 * 60;
  constexpr float FAST = 10;
  CombatManager& combat = *CombatManager::Instance;
  double began = World::Get().stage.time;
  std::set<std::string> sent;
  // Each pass plays one frame. The limit is measured in stage time, and a fight that exceeds it is
  // left running for Play to end.
  for (int round = 0; !combat.IsIn(combat.showingResultsState) && World::Get().stage.time < began + LONGEST;) {
    if (combat.IsIn(combat.idleState)) {
      // Later rounds draw only on fit fighters who have not been sent yet, so nobody is placed
      // twice.
      School::Team team = round == 0 ? first : School::FindTeam(combat.Match, School::SOUND, sent);
      auto most = combat.Match ? combat.Match->GetFighterClassRestriction(FighterTypes::ALL, true) : std::nullopt;
      size_t room = size_t(most ? most->quantity : 3), there = combat.GetFighters(true).size();
      // With room for 3 and one survivor, at most 2 are added. The comparison before subtracting
      // keeps the unsigned difference from wrapping around.
      team.resize(std::min(team.size(), room > there ? room - there : 0));
      // Marked only after trimming, so those who found no room remain for a later round.
      for (auto& one : team) sent.insert(one->id);
      Place(team);
      // Neither survivors nor newcomers are left, so the fight is given up.
      if (combat.GetFighters(true).empty()) {
        combat.Surrender();
      } else {
        combat.StartCombat();
        combat.ToggleAutoMode(true);
        auto* help = combat.Get<CombatPowerUpManager>();
        // Takes a free power-up from the second round on, but not when a round is repeated. The
        // round counter rises here in any case, because the increment stands first in the
        // condition.
        if (round++ > 0 && !combat.IsRoundRetry && help && help->IsPowerUpFree(combat.Arena.RoundIndex))
          help->ApplyPowerUp(combat.Arena.RoundIndex, *help->fixedPowerUps.front());
      }
    }
    // Set again in each frame of combat, so that the fast pace also holds in the rounds that
    // follow.
    if (combat.IsInCombat()) combat.CombatTimeController->SetTimeScale(FAST, true);
    game_.Frame();
  }
}

// Returns true even for a lost fight or an arena that never opened, because the attempt has been
// made; failures of that sort go into the diary as complaints.
bool Fights::Play(Diary::Fight fight, const School::Team& team, bool leads) {
  constexpr double READING = 15;  // seconds, after a fight
  constexpr float WATCHED_AT = 2;
  if (!StandsInArena()) {
    diary_.Complain("no arena for " + fight.kind + " " + fight.name);
    game_.Until(PlayedGame::IsHome, 90);
    return true;
  }
  CombatManager& combat = *CombatManager::Instance;
  combat.autoMode = AUTO_MODE::FULL_AUTO;
  if (leads || leadsAll_) {
    // The ending keeps led fights apart in the tally of kinds, while the beginning, by which the
    // diary recognises campaigns, stays the same.
    fight.kind += ", led";
    MissionFights::Lead(combat);
  }
  double began = World::Get().stage.time;
  PlayRounds(team);
  fight.seconds = World::Get().stage.time - began;
  if (!combat.IsIn(combat.showingResultsState)) {
    diary_.Complain("a fight without an end, " + fight.kind + " " + fight.name);
    // Surrendering brings up the results, which have to be showing before HasWon is read below.
    combat.Surrender();
    game_.Until([&] { return combat.IsIn(combat.showingResultsState); });
  }
  fight.won = combat.showingResultsState.HasWon();
  // Only the first round's classes are remembered; FightCampaign looks here for line-ups it should
  // not repeat.
  if (!fight.won) beaten_[fight.name].insert(School::ClassesOf(team));
  diary_.Add(fight);
  game_.Pass(1);
  diary_.Count("fights", [&] {
    if (!combat.MatchResults) return;
    if (combat.MatchResults->multiChests) {
      auto& field = MultiChestsController::Instance();
      // The work is done in the condition: each call opens a chest, until the keys run out or no
      // reward comes.
      while (field.AvailableKeys > 0 && field.GetNextChestReward()) {
      }
      field.TryToClaimRewards();
    } else if (auto chest = MatchRewards::GetLoadedRandomRewards(*combat.MatchResults); chest && chest->HasRewards()) {
      RewardsManager::Claim(*chest, "Journey", true);
    }
  });
  QevWindow::CloseAll();
  if (CombatManager::Instance) CombatManager::Instance->Exit(EXIT_REASON::MATCH_ENDED);
  game_.Until([] { return PlayedGame::IsHome() || PlayedGame::IsIn(GameFSM::Instance->mapState); });
  // The device clock moves on by what a person would have spent at double speed, plus reading
  // time: a fight of 120 seconds costs 120 / 2 + 15 = 75.
  DeviceClock::Advance(TimeSpan::Seconds(fight.seconds / WATCHED_AT + READING));
  return true;
}
