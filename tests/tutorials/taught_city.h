/*
 * Brings a game into the state in which a lesson should come, then plays that lesson as a docile
 * player would. The free functions change CurrentGame::gameData directly, so a game must be loaded
 * before they run. TaughtCity adds the way through the scenes: a test comes to the city, changes
 * what the player has, leaves one lesson open and loads the city again. FollowsToTheEndOf then
 * presses what is asked for until the lesson is done or gives up.
 */
#pragma once
#include "data/player/GameData.h"
#include "devtools/Cheats.h"
#include "rules/gladiators/levels/FighterExperience.h"
#include "rules/league/LeagueEvent.h"
#include "rules/map/MapPlan.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/matches/factory/MatchResults.h"
#include "rules/matches/factory/MatchsFactory.h"
#include "support/taught_game.h"
#include "tutorials/TutorialConditions.h"
#include "windows/common/QevWindow.h"

// What a player has, and may have done, before a lesson comes.
inline GameData& Player() { return *CurrentGame::gameData; }
// An empty answer means that the cheat worked. A failed ASSERT leaves this function but not its
// caller, which goes on with a test already marked as failed.
inline void Do(const char* cheat, const std::vector<std::string>& words = {}) {
  ASSERT_EQ(Cheats::Do(cheat, words), "") << cheat;
}
// The ids are gathered first, since removing a building while walking through the same map could
// break the walk.
inline void Raze(const std::string& kind) {
  std::vector<std::string> ids;
  for (auto& [id, building] : Player().buildings)
    if (building->originalPrefab == kind) ids.push_back(id);
  for (auto& id : ids) Player().RemoveBuilding(id);
}
inline void WinNothing() { MapProgressRules::CampaignOf(Player().progress) = {}; }
// Gives the first missions one star, with their path opened before. The count must not exceed the
// number of missions, as the index isn't checked.
inline void WinMissions(int count) {
  for (int i = 0; i < count; ++i) {
    CampaignMatch& mission = *CampaignMatch::All()[size_t(i)];
    MapProgressRules::CampaignOf(Player().progress).UnlockPathIfNeeded(mission.pathId);
    Player().progress.SetCampaignResultStars(mission.campaignId, mission.pathId, mission.name, 1);
  }
}
// Other resources, such as iron, keep their amounts.
inline void LoseAll() {
  for (const char* resource : {"GOLD", "WOOD", "HARD_COIN"}) Player().resources[resource] = 0;
}
// Can shrink the troop but not enlarge it: a greater count would fill the list with null pointers,
// so the present size is the limit.
inline void KeepGladiators(size_t count) { Player().fighters.resize(std::min(count, Player().fighters.size())); }
// Makes the least that a finished match leaves behind: its type, and the player as winner or
// loser, with the other side empty. A multiplayer match also gets the league event as its match.
inline void Ended(MatchTypes type, bool isWon) {
  auto result = std::make_shared<MatchResult>();
  result->matchSnapshot = std::make_shared<MatchSnapshot>();
  result->matchSnapshot->type = type;
  if (type == MatchTypes::MULTIPLAYER) result->matchSnapshot->match = &LeagueEvent::Get();
  (isWon ? result->winner : result->loser).emplace().id = CurrentGame::UserId();
  MatchResults::LastMatchResult = result;
}
inline void Hurt() { Player().fighters[0]->normalizedHealth = 0.5f; }
// The armory grows by ten places before the first gladiator's things are moved there, to have room
// for them.
inline void Disarm() {
  FighterData& first = *Player().fighters[0];
  Player().AddArmorySlots(10);
  for (auto& item : first.GetAllItems()) {
    first.RemoveItem(item);
    Player().AddArmoryItem(item, false);
  }
}
// Gives exactly the experience that is lacking, enough for one level.
inline void Learn() {
  FighterData& first = *Player().fighters[0];
  first.ModifyXp(FighterExperience::GetTotalExpToNextLevel(first));
}
// Changes nothing until the returned function is called. The level is copied into it, so it can be
// kept and run later, when the city has its buildings.
inline std::function<void()> Headquarters(int level) {
  return [level] {
    for (auto& [id, building] : Player().buildings)
      if (building->originalPrefab == "Headquarters") building->level = level;
    Do("Full stores");
  };
}
// Goes straight into the first campaign mission, past the window in which a player would have
// paid, and so marks it as paid before the scene begins.
inline bool BeginMission() {
  auto match = MatchsFactory::GenerateMatchSnapshot(*CampaignMatch::All().front(), MatchDifficulties::NORMAL, true);
  match->isPaid = true;  // in the window on the map
  return SceneOperations::GoToCombatScene(match);
}

class TaughtCity : public TaughtGame {
 protected:
  // As the cheat "City" makes it.
  bool ComesToCityOf(const std::vector<std::string>& levels) {
    if (!ComesToCity()) return false;
    Do("City", levels);
    Pass(1);
    return ReachesCity();
  }
  // Where what has been changed is seen.
  bool ComesHomeAgain() {
    if (!SceneOperations::GoToCityScene()) return false;
    Pass(1);
    return ReachesCity();
  }
  // All others are behind him.
  static void KeepLesson(const std::string& name) {
    // Overwrites the state of all lessons: the named one becomes open, the others done. A name
    // that fits none leaves them all done.
    for (auto* lesson : TutorialConsumableStage::All())
      Player().tutorialStages[lesson->name] = {lesson->name != name, false};
    GameFSM::Instance->enableTutorial = true;
  }
  // The lesson is chosen before the scene is loaded, so that the city starts with it. Unlike
  // ComesHomeAgain, this doesn't wait until the city is reached.
  static bool ComesHomeTo(const std::string& lesson) {
    KeepLesson(lesson);
    return SceneOperations::GoToCityScene();
  }
  // Does as he is told. False when the lesson gives up.
  bool FollowsToTheEndOf(const std::string& lesson) {
    const auto& freed = Tutorial::Instance->Freed();
    // Windows are closed only while no lesson is active, because a running lesson may need the one
    // that is open. Each round lets half a second pass before pressing. A lesson that is done but
    // also stands among the freed ones counts as given up.
    return PassUntil([&] {
             if (!Tutorial::Instance->ActiveStage()) QevWindow::CloseAll();  // what greets the player first
             Pass(0.5);
             PressWhatIsAskedFor();
             return Tutorial::isTutorialDone(lesson) || !freed.empty();
           }) &&
           freed.empty();
  }
  // Of his own choice, where a lesson waits for it.
  static void PlaceOne() {
    // Places the next gladiator by number: with two already there, the third goes to cell {-3, 2}
    // and looks along x. Outside the idle state, or when the whole troop stands, nothing happens.
    CombatManager& combat = *CombatManager::Instance;
    if (!combat.IsIn(combat.idleState)) return;
    size_t placed = combat.GetFighters(true).size();
    if (placed < Player().fighters.size())
      combat.AddPlayerFighterManually(*Player().fighters[placed], QevGrid::GetPosition({-3, int(placed)}),
                                      LookAlong({1, 0, 0}), true, nullptr, true);
  }
  // Asks for the conditions alone, not whether the lesson is already behind him. An unknown name
  // gives false.
  static bool IsDue(const std::string& lesson) {
    auto all = TutorialConsumableStage::All();
    auto found = std::ranges::find(all, lesson, &TutorialConsumableStage::name);
    return found != all.end() && TutorialConditions::AllHold((*found)->when);
  }
};
