#pragma once
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "data/storage/SaveGameManager.h"
#include "online/QevOnlineManager.h"
#include "rules/matches/CombatManager.h"
#include "rules/rivals/GrownPlayer.h"
#include "support/grown_city.h"
#include "support/running_game.h"

// Somebody who has played for some weeks, and knows the way to the Arena.
class GrownGame : public RunningGame {
 protected:
  bool ComesToCityGrown(int cityLevel = 15) {
    if (!ComesToCity()) return false;
    BecomeGrown(cityLevel);
    Pass(2);
    return ComesToCity() && PassUntil([] { return QevOnlineManager::Instance->IsReady(); });
  }
  bool StandsInArena() {
    return PassUntil([] {
      CombatManager* combat = CombatManager::Instance;
      return combat && combat->Arena.Initialized && !SceneOperations::IsTransitionAcitve() &&
             combat->IsIn(combat->idleState);
    });
  }
  // Sends the player's best gladiator into the fight that was prepared.
  void BeginFight() {
    CombatManager& combat = *CombatManager::Instance;
    combat.AddPlayerFighterManually(*CurrentGame::gameData->GetBest3Fighters(false)[0], vec3(-11.587f, 0, 0),
                                    quat(1, 0, 0, 0), true, nullptr, false);
    combat.StartCombat();
    Pass(2);
  }
};
