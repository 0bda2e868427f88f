#pragma once
#include "engine/base/date.h"

struct GameData;

// What the menu changes about the player's city and profile.
namespace CityCheats {
void CreateCityTolevel(int level, bool buildDecorations = true);  // level as the player counts it, from 1
void ReconfigureCityXP();
int XpOfBuildings(const GameData& game);
void ModifyCityLevelByXp(int xp);
void RemoveObstacles();
void SetVipUntil(DateTime end);
void OnClickVipPlayer();
void AchievementeTEST();
}  // namespace CityCheats
