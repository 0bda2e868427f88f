#pragma once
#include <string>

// Puts somebody who has played for some weeks in the place of the player whose game runs, and saves.
void BecomeGrown(int cityLevel);
// A data folder with such a city, as the game itself leaves it. False when the game doesn't get that far. A city at war
// has a clan whose fights have just begun, DAYS_TO_WAR after the device's time at the call.
constexpr double DAYS_TO_FIND_MEMBERS = 3, DAYS_TO_WAR = DAYS_TO_FIND_MEMBERS + 1;
bool MakeGrownCity(int cityLevel, const std::string& folder, bool isAtWar = false);
