#pragma once
#include "engine/standard.h"

// The people behind the game. They learn by itself who writes to them.
namespace SupportDesk {
void TellWhoPlays();
void Write(const std::string& mail);  // opens their conversation, and a letter to that address
}  // namespace SupportDesk
