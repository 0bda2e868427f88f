/*
 * Scripts the ways through battles in the league, a live event and clan wars. Defining a Road here
 * is enough to register it, because its constructor puts it into Road::All(). Walks may be started
 * again after a death, so several look first for the trace of an earlier success, such as a score
 * above zero, and return if they find it. The battles themselves run through Fight, which gets the
 * way into the arena as a function, and a win counts only when its result shows up in the game's
 * own state afterwards.
 */
#include "Road.h"
#include "core/scenes/SceneSignals.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/MultiplayerRecords.h"
#include "flow/GameFSM.h"
#include "flow/SceneOperations.h"
#include "rules/clan_wars/ClanWarMultiplayerEvent.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "rules/clans/Clan.h"
#include "rules/clans/ClanChestChallengeController.h"
#include "rules/events/LiveEventRun.h"
#include "rules/league/MultiplayerEventsController.h"
#include "rules/league/MultiplayerManager.h"
#include "rules/league/server/LeagueRequests.h"
#include "rules/matches/CombatManager.h"
#include "windows/clan_wars/ClanWarsPreviousInfoWindows.h"
#include "windows/common/QevWindow.h"

namespace {
using Player = PatientPlayer;

// The manager's Instance may be null, so it is tested before its fields are read. Being in the
// arena means more than having one: it is initialized, no scene change is running and the fight is
// in its idle state.
bool IsInArena() {
  CombatManager* fight = CombatManager::Instance;
  return fight && fight->Arena.Initialized && !SceneOperations::IsTransitionAcitve() && fight->IsIn(fight->idleState);
}

// Whoever is sent home, or finds nobody, presses again.
void Fight(Player& player, const Player::Deed& begin) {
  constexpr int MOST = 5;
  for (int tries = 0; tries < MOST; ++tries) {
    begin();
    // Two waits with opposite meaning. He has 45 seconds to reach the arena, and must then stay
    // there for 10: the inner Until returns true as soon as he is out, so its negation holds only
    // if all ten seconds pass. Thrown out after four, he goes home and begins again.
    if (player.Until(IsInArena, 45) && !player.Until([] { return !IsInArena(); }, 10)) {
      player.Cheat("Send the best");
      player.Pass(2);
      player.Press("Fight");
      player.Pass(3);
      if (CombatManager::Instance) {  // else the lost answers have cost him the connection, and he is home
        player.Cheat("Win");
        player.Pass(8);
        return player.GoHome();
      }
    }
    // Each try has to start from the city, since `begin` presses buttons that are found there.
    player.GoHome();
  }
  throw Player::Stuck("he never fights");
}

// ---- The league

// While the league is asked for its state, the button only says that it can't be reached.
void OpenLeague(Player& player) {
  constexpr int MOST = 10;
  player.Close();
  // Close comes first because the loop ends at any open window, and an old one would end it at
  // once. When ten tries open nothing it returns without a word, and the caller's next Press gets
  // stuck instead.
  for (int tries = 0; tries < MOST && QevWindow::GetOpenedWindows() == 0; ++tries) {
    if (tries > 0) player.Pass(5);
    player.Press("arena");
    player.Pass(1);
  }
}

// With the gladiators that were there, or others.
void PlaceDefence(Player& player) {
  OpenLeague(player);
  // The button for a first defence may be in sight already or only behind infoButton. So the
  // screen is read again on the next line, and "changeTeam" is the choice when no first defence is
  // offered even there.
  if (!Player::Sees("placeDefenceButton")) player.Press("infoButton");
  player.Press(Player::Sees("placeDefenceButton") ? "placeDefenceButton" : "changeTeam");
  player.Need("the arena", IsInArena);
  player.Pass(1);
  player.Cheat("Send the best");
  player.Pass(2);
  // Being home is the sign that saving has worked; until then the button is pressed again.
  player.Ask("saveConfigButton", WhatMustHold::IsHome);
  player.GoHome();
}
bool HasDefence() {
  auto mine = CurrentGame::Multiplayer().SearchMultiplayerEvent("League");
  return mine && mine->uploadedDate.IsSet();
}
const Road defending("places his first defence", Road::GROWN, [](Player& player) {
  // After a death the defence may have been uploaded already, and then there is nothing left to
  // do.
  if (!HasDefence()) PlaceDefence(player);
});
// The same function serves twice: as `prepare` it places a defence while answers still arrive, so
// that the walk has one to change.
const Road defendingAgain("changes his defence", Road::GROWN, PlaceDefence, PlaceDefence);

const Road attacking("attacks somebody of the league", Road::GROWN, [](Player& player) {
  if (MultiplayerManager::Instance->Score() > 0) return;
  Fight(player, [&] { SceneSignals::WantsOpponent.Raise({"League", MatchDifficulties::NORMAL, "", "", true}); });
  // Winning is not enough: the score has to rise above zero, and he waits up to 90 seconds for
  // that.
  player.Need(
      "his points", [] { return MultiplayerManager::Instance->Score() > 0; }, 90);
});

int CountAvenged() {
  int all = 0;
  // Each flag adds 0 or 1, so a log of three results with one avenged gives 1.
  for (auto& one : CurrentGame::gameData->GetMatchResultsLog()) all += one->IsAvenged();
  return all;
}
const Road avenging(
    "takes revenge", Road::GROWN,
    [](Player& player) {
      if (CountAvenged() > 0) return;
      Fight(player, [&] {
        OpenLeague(player);
        player.Press("resultsButton");
        player.Need("those who attacked him", [] { return Player::Sees("revengeButton"); });
        player.Press("revengeButton");
      });
      player.Need("his revenge in the log", [] { return CountAvenged() > 0; });
    },
    [](Player& player) {
      PlaceDefence(player);
      auto& events = *MultiplayerEventsController::Instance;
      constexpr int SOME = 3;  // he loses one of them
      // At most 60 rounds of three hours, which is seven and a half days, and fewer once three new
      // results are there. The defence has to be placed before, and the results are asked for
      // after each jump of the clock.
      for (int i = 0; i < 60 && events.CountNewMatchResults() < SOME; ++i) {
        DeviceClock::Advance(TimeSpan::Hours(3));
        events.CheckForNewMultiplayerResults();
        player.Pass(1);
      }
    });

const Road prize(
    "claims the league's prize", Road::GROWN,
    [](Player& player) {
      auto& league = *MultiplayerManager::Instance;
      // The outcome is ignored on purpose: if the prize was claimed before a death, the season no
      // longer counts as ended, the 60 seconds run out, and Ask returns without pressing.
      player.Until([&] { return league.SeasonHasEnded(); }, 60);
      player.Ask(
          "Claim", [&] { return !league.SeasonHasEnded(); }, [&] { OpenLeague(player); });
      player.Pass(5);
    },
    [](Player& player) {
      for (int i = 0; i < 5; ++i) {
        player.AskServer(BeginMatch{"somebody"});
        // The clock moves one second past SHORTEST between beginning and reporting, so the report
        // never comes sooner than that.
        DeviceClock::Advance(TimeSpan::Seconds(BeginMatch::SHORTEST + 1));
        player.AskServer(ReportMatch{"somebody", "", 200});
      }
      DeviceClock::Advance(TimeSpan::Days(7));
    });

const Road chest(
    "opens his clan's chest", Road::AT_WAR,
    [](Player& player) {
      auto waits = [] {
        return ClanChestChallengeController::Instance->GetState() == ClanChestChallengeState::WaitingForConsume;
      };
      // This test also acts. Need repeats it after each frame, and whenever no chest waits it
      // opens the league, which lets further frames pass, before it looks again.
      player.Need("his clan's chest", [&] {
        if (!waits()) OpenLeague(player);  // which asks for it
        return waits();
      });
      player.Ask(
          "m_getRewardButton", [&] { return !waits(); }, [&] { OpenLeague(player); });
    },
    [](Player& player) {
      player.Cheat("Create clan chest", {"10", "20", "30"});
      player.Pass(2);
      player.Cheat("Clan chest points", {"40"});
      player.Pass(3);
      // The chest and its points have to be there before the clock jumps eight days ahead.
      DeviceClock::Advance(TimeSpan::Days(8));
    });

// ---- An event of some days

const Road event("fights in an event", Road::GROWN, [](Player& player) {
  if (LiveEventRun::NextStage() > 0) return;
  Fight(player, [&] {
    player.Press("liveEvent");
    player.Press("nextButton");
    // Running out of time is no failure here; if the boss stays out of sight, the Ask below gets
    // stuck.
    player.Until([] { return Player::Sees("WinterFeast"); }, 45);  // a boss whom he has not met speaks first
    player.Ask("WinterFeast", [] { return Player::Sees("combatButton"); });
    player.Press("combatButton");
  });
});

// ---- Wars of clans

ClanWarsManager& Wars() { return *ClanWarsManager::Instance; }

void OpenWar(Player& player) {
  player.Close();
  player.Press("arena");
  player.Press("Clan War");
  player.Press("infoButton");
  player.Pass(1);
}

const Road seekingWar(
    "looks for a war", Road::GROWN,
    [](Player& player) {
      // Both states count as success, because an enemy may be found before he looks again, and
      // another press would then hit a different state.
      player.Ask(
          "mainButton", [] { return Wars().IsAtWar() || Wars().GetState() == ClanWarState::Searching; },
          [&] { OpenWar(player); });
      DeviceClock::Advance(TimeSpan::Minutes(1));
      player.Need(
          "an enemy", [] { return Wars().GetState() == ClanWarState::InPreview; }, 90);
    },
    [](Player& player) {
      player.Cheat("Clan");
      player.Need("a clan", Clan::HasClan);
    });

const Road callingOff(
    "calls the search for a war off", Road::GROWN,
    [](Player& player) {
      // Else an enemy is found before he can.
      player.Ask(
          "mainButton", [] { return Wars().GetState() != ClanWarState::Searching; }, [&] { OpenWar(player); });
    },
    [](Player& player) {
      player.Cheat("Clan");
      player.Need("a clan", Clan::HasClan);
      player.Cheat("War");
      // The search must have begun before the walk: its Ask takes any state but Searching as done,
      // and would end without pressing once.
      player.Need("the search", [] { return Wars().GetState() == ClanWarState::Searching; });
    });

void GoToWar(Player& player) {
  OpenWar(player);
  player.Press("mainButton");
  player.Need("the war's map", [] { return Player::Sees("+3"); });
  player.Pass(1);
}
const Road ordering("gives orders in a war", Road::AT_WAR, [](Player& player) {
  player.Ask(
      "giveOrdersButton", [] { return Wars().GetUserGivenOrder() != nullptr; },
      [&] {
        // Going home first gives GoToWar the same starting point on each try, whatever the last
        // one left open.
        player.GoHome();
        GoToWar(player);
        player.Press("+3");
        player.Pass(1);
      });
});

const Road remembering("reads of earlier wars", Road::AT_WAR, [](Player& player) {
  player.Close();
  QevWindow::Of<ClanWarsPreviousInfoWindows>().Open();  // the button needs one that is over
  // The window gets a second to show itself; otherwise the test below could hold before any "..."
  // had appeared.
  player.Pass(1);
  player.Need("them", [] { return !Player::Sees("..."); });
});

int Tokens() { return Wars().GetWinningResources(ResourceTypes::TOKEN_MULTIPLAYER_WOOD); }
// Serves as a walk and as the preparation of warPrize. Tokens above zero prove an earlier win, so
// a second go ends before another attack.
void FightInWar(Player& player) {
  player.Need("the war", [] { return Wars().GetState() == ClanWarState::InWar; });
  if (Tokens() > 0) return;
  Fight(player, [&] {
    DeviceClock::Advance(TimeSpan::Minutes(4));  // between two attacks
    player.Pass(1);
    Wars().StartClanWarMultiplayerMatch(*Wars().ClanWarGraph().GetCapturePointSeenAt(0));
  });
  player.Need(
      "what he has won", [] { return Tokens() > 0; }, 90);
}
const Road warring("fights in a war", Road::AT_WAR, FightInWar);

const Road warPrize(
    "claims what a war has brought", Road::AT_WAR,
    [](Player& player) {
      // As with the league's prize, this wait may run out: if the rewards were claimed before a
      // death, Ask finds nothing to do.
      player.Until([] { return Wars().HasRewards(); }, 120);
      player.Ask(
          "claimButton", [] { return !Wars().HasRewards(); },
          [&] {
            constexpr int MOST = 10;
            player.Leave(60);  // whoever comes home hears of it, after other news
            // The button is looked for before anything is closed, so the window that holds it
            // stays open while other news is cleared away.
            for (int i = 0; i < MOST && !player.Until([] { return Player::Sees("claimButton"); }, 5); ++i)
              player.Close();
          });
      player.Pass(5);
    },
    [](Player& player) {
      FightInWar(player);
      // The fight comes before the jump of three days, since it needs the war to be in the state
      // InWar.
      DeviceClock::Advance(TimeSpan::Days(3));
    });
}  // namespace
