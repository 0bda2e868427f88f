#pragma once
#include "engine/world/component.h"
#include "rules/clan_wars/server/WarRequests.h"
#include "rules/clans/Clan.h"

class ClanWarMultiplayerEvent;
class ClanWarsCapturePoint;
class MultiplayerEvent;

// Leads from a place of the war to a fight for it: against a member of the enemy's clan where that one is ahead, whose
// power is near to what the place asks for; else against whomever the search of all matches between players finds.
class ClanWarEnemyMatchmaking : public Component {
 public:
  static constexpr float MAX_POWER_DELTA_PERCENT = 0.2f;
  DESCRIBED_CLASS(ClanWarEnemyMatchmaking)
  static bool HasFighters();  // that could be sent now
  // Answers when the fight begins, or why it does not. Whoever has gone elsewhere by then stays there.
  void LaunchClanWarMatchmaking(ClanWarMultiplayerEvent& event, ClanWarsCapturePoint& point, Clan::Done answer);
  // The first whom the player has not fought lately; nobody: empty.
  static std::string Choose(const MultiplayerEvent& event, const std::vector<PlayerProfile>& players);

 private:
  void FindEnemy(const ClanWarsCapturePoint& point, const Clan::Done& answer);
  void Launch(const std::string& enemy, const Clan::Done& answer) const;  // empty: whoever is found
  Ref<ClanWarMultiplayerEvent> event_;
};
