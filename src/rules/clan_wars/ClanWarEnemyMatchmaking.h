#pragma once
#include "engine/world/component.h"
#include "rules/clan_wars/server/WarRequests.h"
#include "services/Reply.h"

class ClanWarsCapturePoint;
class MultiplayerEvent;

// Leads from a place of the war to a fight for it: against a member of the enemy's clan where the place is not the
// player's own, else against anybody of like strength.
class ClanWarEnemyMatchmaking : public Component {
 public:
  static constexpr float MAX_POWER_DELTA_PERCENT = 0.4f;
  DESCRIBED_CLASS(ClanWarEnemyMatchmaking)
  static bool HasFighters();  // that could be sent now
  // Answers only when the server refuses, with the key of why.
  void LaunchClanWarMatchmaking(ClanWarsCapturePoint& point, Reply<const std::string&> refused);
  bool IsRunning() const { return matchmakingRunning; }

 protected:
  void OnCreate() override;

 private:
  void FindEnemy(const ClanWarsCapturePoint& point);
  void Launch(const std::string& enemy);
  bool matchmakingRunning = false;
};
