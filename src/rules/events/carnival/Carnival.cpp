/*
 * Finds the carnival open to this player now, and counts its remaining time by the server's clock.
 */
#include "rules/events/carnival/Carnival.h"

#include "data/player/CurrentGame.h"
#include "rules/events/LiveEventManager.h"

Carnival Carnival::Get() {
  auto event = LiveEventManager::Current();
  std::string whyNot;
  // The private conditions count too, but the reason for a refusal is dropped.
  bool isOn = CurrentGame::gameData && event && event->ThereIsACanival() && event->HasStarted() &&
              !event->HasFinished() && event->MeetPrivatePreRequiremenets(whyNot);
  return isOn ? Carnival{event->m_carnival, event->EndDateTime} : Carnival();
}

double Carnival::GetSecondsLeft() const { return std::max(0.0, (end - CurrentGame::ServerTime()).TotalSeconds()); }
