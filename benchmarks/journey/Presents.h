#pragma once
#include "School.h"

// Takes whatever waits to be taken.
namespace Presents {
void TakeAll(PlayedGame& game, Diary& diary, School& school);
}
