#pragma once
#include "engine/standard.h"

// A phone's keyboard appears; what the system suggests stands below that place, in pixels.
void ShowKeyboard(bool on, vec2 at = vec2(0), vec2 size = vec2(0));

// The system's, or without a display one of our own.
namespace Clipboard {
void Set(const std::string& text);
std::string Get();
}  // namespace Clipboard
