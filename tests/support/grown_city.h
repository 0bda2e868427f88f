#pragma once
#include <string>

// Puts somebody who has played for some weeks in the place of the player whose game runs, and saves.
void BecomeGrown(int cityLevel);
// A data folder with such a city, as the game itself leaves it. False when the game doesn't get that far.
bool MakeGrownCity(int cityLevel, const std::string& folder);
