/*
 * Checks that the developer menu opens and closes over different scenes and kinds of fight, and
 * that fights begun for development have the right opponents. Fight takes a match snapshot into
 * the arena and tries the menu there, while other fights begin through a command or a signal.
 * Loading and answers take game time, so the tests wait with PassUntil or a helper before they
 * read the arena.
 */
#include "data/enums/MatchDifficulties.h"
#include "devtools/Cheats.h"
#include "devtools/DeveloperMenu.h"
#include "devtools/DevelopmentMatch.h"
#include "devtools/Panel.h"
#include "engine/world/scenes.h"
#include "rules/league/server/LeagueRequests.h"
#include "rules/map/MapSettings.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/matches/definitions/ChallengeMatch.h"
#include "rules/matches/definitions/CombatModeSO.h"
#include "rules/matches/factory/MatchsFactory.h"
#include "services/Backend.h"
#include "services/Services.h"
#include "support/grown_game.h"
#include "windows/common/QevWindow.h"

namespace {
class MenuEverywhereTest : public GrownGame {
 protected:
  // F1 is pressed twice, so the menu ends closed and the next call finds it as this one did.
  void OpenMenu() {
    Press(Key::F1);
    EXPECT_TRUE(Panel::AreOpen());
    Press(Key::F1);
    EXPECT_FALSE(Panel::AreOpen());
  }
  void Fight(const MatchsFactory::Snapshot& match) {
    ASSERT_TRUE(match && SceneOperations::GoToCombatScene(match));
    // The manager may be null while the scene loads, or still belong to the fight before, so the
    // wait is for the arena that holds this very snapshot.
    ASSERT_TRUE(
        PassUntil([&] { return CombatManager::Instance && CombatManager::Instance->Arena.MatchSnapshot == match; }) &&
        StandsInArena());
    // The kept copy must have the same runtime type as the match, or a fight in rounds could come
    // back as an ordinary one.
    auto isKept = [&] {
      auto copy = DeveloperMenu::FightAsItBegan();
      return copy && copy->GetType().name == match->GetType().name;
    };
    EXPECT_TRUE(PassUntil(isKept)) << "a fight can be had again as what it was";
    OpenMenu();
    EXPECT_FALSE(Panel::Find("Fight")->rows().empty());
  }
};

TEST_F(MenuEverywhereTest, APracticeFightIsAgainstCopiesOfTheOwnGladiators) {
  ASSERT_TRUE(ComesToCityGrown());
  auto& own = CurrentGame::gameData->fighters;
  ASSERT_GT(own.size(), 3u);
  const DevelopmentMatch& match = DevelopmentMatch::Find("Default");
  auto made = match.GenerateDummyMatch("Battle_Arena_1", nullptr, {own[0], own[1]});
  // The enemies bear the names of the chosen gladiators but are listed under other ids, so a
  // fighter and his copy can be told apart.
  auto enemies = made->GetFightersCollection(false);
  ASSERT_EQ(enemies.size(), 2u);
  EXPECT_EQ(enemies.begin()->second->name, own[0]->name);
  EXPECT_FALSE(enemies.contains(own[0]->id));
  EXPECT_TRUE(made->costs.empty());
  EXPECT_THROW(match.GenerateDummyMatch("Battle_Arena_1", nullptr, own), Cheats::Fault) << "nobody stands on another";
  EXPECT_FALSE(DevelopmentMatch::Find("Rounds")
                   .GenerateDummyMatch("Battle_Arena_1", nullptr, {})
                   ->GetFightersCollection(false)
                   .empty());

  const Panel& page = *Panel::Find("Dummy battle");
  auto opponents = [&] {
    // The rows are held in a variable because find gives an iterator into them, which must not
    // outlive the list.
    auto rows = page.rows();
    return std::ranges::find(rows, "Battle", &Panel::Row::label)->value();
  };
  auto select = [&] {
    auto rows = page.rows();
    std::ranges::find(rows, "nameText", &Panel::Row::name)->buttons[0].press();
    EXPECT_EQ(opponents(), "1 opponent");
  };
  Panel::Open(page);
  select();
  Panel::Open(page);
  EXPECT_EQ(opponents(), "0 opponents") << "the choice went with its page";
  select();
  // own refers to the game's list itself, so this removes the chosen gladiator from the game, and
  // the page must no longer count him.
  own.clear();
  EXPECT_EQ(opponents(), "0 opponents") << "he has left";
}

TEST_F(MenuEverywhereTest, WhoeverIsAttackedByHisIdIsMetAndNobodyElse) {
  ASSERT_TRUE(ComesToCityGrown());
  std::string id;
  Services::Get().backend.Ask(FindOpponents{CurrentGame::User()->playerPower, 1, {}},
                              [&](const auto& found) { id = found.answer.players.at(0).playerId; });
  // The answer comes later, and the id stays empty until then.
  ASSERT_TRUE(PassUntil([&] { return !id.empty(); }));
  EXPECT_EQ(Cheats::Do("Attack player", {id}), "");
  ASSERT_TRUE(PassUntil([] { return CombatManager::Instance && CombatManager::Instance->Arena.Initialized; }));
  const MatchSnapshot& match = *CombatManager::Instance->Arena.MatchSnapshot;
  EXPECT_EQ(match.enemyInfo->id, id);
  EXPECT_EQ(match.difficulty, MatchDifficulties::NONE);
  EXPECT_TRUE(match.IsRevenge()) << "no other opponent can be had";
}

TEST_F(MenuEverywhereTest, ItOpensInEveryKindOfFightAndOnEveryScene) {
  ASSERT_TRUE(ComesToCityGrown());
  QevWindow::CloseAll();
  OpenMenu();
  ASSERT_TRUE(SceneOperations::GoToMapScene());
  ASSERT_TRUE(PassUntil([] { return Scenes::Active() == "WorldMap" && !SceneOperations::IsTransitionAcitve(); }));
  QevWindow::CloseAll();
  OpenMenu();

  // The list gets the first campaign mission, the first one fought in rounds and a random match of
  // the map.
  std::vector<const BaseMatch*> kinds{CampaignMatch::All().front()};
  for (const CampaignMatch* mission : CampaignMatch::All())
    if (dynamic_cast<const RoundsCombatMode*>(mission->combatModeSO.Get())) {
      kinds.push_back(mission);
      break;
    }
  kinds.push_back(MapSettings::Get().possibleMatchesCollection.front().randomMatches.front().Get());
  for (const BaseMatch* kind : kinds) {
    SCOPED_TRACE(kind->name);
    auto match = MatchsFactory::GenerateMatchSnapshot(*kind, MatchDifficulties::NORMAL, true);
    // A snapshot that names no scene is given an arena before it is fought.
    if (match->scene.empty()) match->scene = "Battle_Arena_1";
    Fight(match);
  }

  ASSERT_TRUE(SceneOperations::GoToCityScene());
  ASSERT_TRUE(ReachesCity());
  // A league fight is begun by a signal from the city, so there is no snapshot to hand to Fight,
  // and its last checks are repeated here.
  SceneSignals::WantsOpponent.Raise({"League", MatchDifficulties::NORMAL, "", "", true});
  ASSERT_TRUE(StandsInArena());
  EXPECT_TRUE(DeveloperMenu::FightAsItBegan());
  OpenMenu();
}
}  // namespace
