#pragma once
#include "engine/standard.h"

// A phone's keyboard appears.
void ShowKeyboard(bool on);
// What the system suggests, or composes, stands below that place, in pixels.
void PlaceSuggestions(vec2 at, vec2 size);

// The system's, or without a display one of our own.
namespace Clipboard {
void Set(const std::string& text);
std::string Get();
}  // namespace Clipboard
