#pragma once
#include "engine/standard.h"

void AppendUtf8(std::string& text, char32_t character);
bool IsUtf8(std::string_view text);
// Every broken sequence becomes U+FFFD.
std::string RepairUtf8(std::string_view text);
