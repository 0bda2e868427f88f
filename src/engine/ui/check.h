#pragma once
#include "engine/ui/canvas.h"

// What a player would complain about: cut or missing texts, controls that overlap, lie outside the screen or are too
// small for a finger. One line for each fault; tests of windows run it at several screen shapes and languages.
std::vector<std::string> CheckLayout(Canvas& canvas);
