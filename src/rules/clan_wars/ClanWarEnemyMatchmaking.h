#pragma once
#include "engine/world/component.h"
#include "rules/clan_wars/server/WarRequests.h"
#include "rules/clans/Clan.h"

class ClanWarsCapturePoint;
class MultiplayerEvent;

// Leads from a place of the war to a fight for it: against a member of the enemy's clan where the place is not the
// player's own, else against anybody of like strength.
class ClanWarEnemyMatchmaking : public Component {
 public:
  static constexpr float MAX_POWER_DELTA_PERCENT = 0.4f;
  DESCRIBED_CLASS(ClanWarEnemyMatchmaking)
  static bool HasFighters();  // that could be sent now
  // Answers when the fight begins, or why it does not. Whoever has gone elsewhere by then stays there.
  void LaunchClanWarMatchmaking(ClanWarsCapturePoint& point, Clan::Done answer);

 private:
  void FindEnemy(const ClanWarsCapturePoint& point, const Clan::Done& answer);
  static void Launch(const std::string& enemy, const Clan::Done& answer);
};
