#pragma once
#include "engine/world/component.h"
#include "rules/clan_wars/server/WarRequests.h"
#include "rules/clans/Clan.h"

class ClanWarMultiplayerEvent;
class ClanWarsCapturePoint;
class MultiplayerEvent;

// Leads from a place of the war to a fight for it: against a member of the enemy's clan where that one is ahead, else
// against anybody. It is one of the few whose power is nearest to what the place asks for, so that a harder place is a
// harder fight, and of these the one whom the player has not fought for longest.
class ClanWarEnemyMatchmaking : public Component {
 public:
  static constexpr float MAX_POWER_DELTA_PERCENT = 0.2f;
  DESCRIBED_CLASS(ClanWarEnemyMatchmaking)
  static bool HasFighters();  // that could be sent now
  // Answers when the fight begins, or why it does not. Whoever has gone elsewhere by then stays there.
  void LaunchClanWarMatchmaking(ClanWarMultiplayerEvent& event, ClanWarsCapturePoint& point, Clan::Done answer);
  // Whom the player has not fought lately, and at most that far from the power; nobody: empty.
  static std::string Choose(const MultiplayerEvent& event, const std::vector<PlayerProfile>& players, int power,
                            int mostApart);

 private:
  void FindEnemy(const ClanWarsCapturePoint& point, const Clan::Done& answer);
  void FindAnybody(int power, const Clan::Done& answer);
  void Launch(const std::string& enemy, const Clan::Done& answer) const;
  Ref<ClanWarMultiplayerEvent> event_;
};
