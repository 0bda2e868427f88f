#include "rules/events/carnival/Carnival.h"

#include "data/player/CurrentGame.h"

Carnival Carnival::Get() {
  Carnival now = source ? source() : Carnival();
  return now && now.GetSecondsLeft() > 0 ? now : Carnival();
}

double Carnival::GetSecondsLeft() const { return std::max(0.0, (end - CurrentGame::ServerTime()).TotalSeconds()); }
