#pragma once
#include "engine/standard.h"

class SaveGameManager;

// What to do when the device takes no more saves, because its disk is full or write-protected: the player hears of it
// at once, and once more before he leaves.
namespace SavingTrouble {
void Watch(SaveGameManager& saves);
// False when nothing would be lost, or when he means it and leaves instead of an answer. Otherwise he is asked.
bool AsksBeforeLeaving(std::function<void(bool leaves)> answer);
}  // namespace SavingTrouble
