#pragma once
#include "data/clan_wars/ClanWarHistory.h"
#include "data/clan_wars/ClanWarsData.h"
#include "engine/base/guid.h"
#include "services/backend/InventoryRequests.h"
#include "services/backend/StatisticRequests.h"

// What a game asks of the server about the wars of the caller's clan. A refusal (FunctionFailed) has the key of its
// reason's text as message.

namespace WarRefusals {
constexpr const char* NOT_ALLOWED = "CLAN_NOT_ALLOWED";  // that takes a higher role
constexpr const char* NO_CLAN = "CLAN_WARS_MUST_HAVE_CLAN_ERROR";
constexpr const char* AT_WAR = "CLAN_WARS_ALREADY_IN_A_WAR";
constexpr const char* SEARCHES = "CLAN_CHAT_WAR_SEARCHING";  // another officer was first
constexpr const char* RESTS = "CLAN_WARS_COOLDOWN";  // so soon after the last one
constexpr const char* NO_WAR = "CANT_COMBAT_ERROR_WHEN_WAR_END";
constexpr const char* IN_PREVIEW = "CAN_COMBAT_ERROR_WAR_IN_PREVIEW";
constexpr const char* SPECTATOR = "ERROR_SPECTATOR";  // came to the clan after the war had begun
constexpr const char* OUT_OF_REACH = "CANT_COMBAT_NO_CONNECT";
constexpr const char* MOST_POINTS = "CANT_COMBAT_ERROR_REACH_MAX_POINTS";
constexpr const char* TOO_SOON = "CAN_COMBAT_ERROR_WAIT_UNTIL_COOLDONW";
constexpr const char* ORDERED_LATELY = "GIVE_ORDERS_ERROR_COOLDOWN";
constexpr const char* MOST_ORDERS = "GIVE_ORDERS_ERROR_MAX_ORDERS_GIVEN";
constexpr const char* HAS_ORDERS = "GIVE_ORDERS_ERROR_HAS_ORDERS";
constexpr const char* NO_OFFICER = "GIVE_ORDERS_ERROR_NOT_MINIMUM_ROLE";
}  // namespace WarRefusals

// How things stand, as the caller sees them: the war that runs, or how the last one ended.
struct ClanWarAnswer {
  ClanWarState state = ClanWarState::None;
  std::optional<ClanWarDetails> war;       // while there is one
  std::optional<ClanWarDetails> previous;  // the last that is over
  DateTime searchingSince;
  DateTime nextWar;                   // before which the clan starts none; unset: at once
  DateTime nextOrder;                 // of the caller
  std::vector<InventoryItem> prizes;  // rewards of the caller that wait; each holds a ClanRankEntryPoints
  DESCRIBED(ClanWarAnswer)
};

struct GetClanWar {
  using Answer = ClanWarAnswer;
  DESCRIBED(GetClanWar)
};

// Looks for a clan of about the same size, which takes some seconds.
struct StartClanWar {
  std::string requestId = NewGuid();
  using Answer = ClanWarAnswer;
  DESCRIBED(StartClanWar)
};

// Ends the search; a war that has begun goes on.
struct CancelClanWar {
  using Answer = ClanWarAnswer;
  DESCRIBED(CancelClanWar)
};

// The caller begins a fight for that point.
struct ClanWarsAttackStarted {
  int arenaIndex = 0;
  std::string requestId = NewGuid();
  using Answer = ClanWarAnswer;
  DESCRIBED(ClanWarsAttackStarted)
};

// The fight has ended: 0 for a loss, else 1 to 3. It must have been begun, and counts while the war lasts.
struct ClanWarsPostAttackResult {
  int arenaIndex = 0;
  int points = 0;
  std::string requestId = NewGuid();
  struct Answer {
    int Score = 0;  // what the point's score has moved by: above 0 towards the first team
    bool WasClamped = false;
    ClanWarAnswer now;
    DESCRIBED(Answer)
  };
  DESCRIBED(ClanWarsPostAttackResult)
};

// Tells the clan where to attack, or takes the caller's order back.
struct ClanWarsGiveOrder {
  static constexpr int CANCEL = 0, ATTACK = 1;
  int targetIndex = 0;
  int orderType = ATTACK;
  std::string requestId = NewGuid();
  using Answer = ClanWarAnswer;
  DESCRIBED(ClanWarsGiveOrder)
};

// Members of the enemy's clan whose power is at most that far from the caller's, the nearest first.
struct ClanWarsFindEnemyPlayers {
  int playerPower = 0;
  int maxPowerDelta = 0;
  struct Answer {
    std::vector<PlayerProfile> players;
    DESCRIBED(Answer)
  };
  DESCRIBED(ClanWarsFindEnemyPlayers)
};

// Wars that are over, the newest first.
struct ClanWarsGetMatchHistory {
  int count = 1;
  struct Answer {
    std::vector<ClanWarHistory> wars;
    DESCRIBED(Answer)
  };
  DESCRIBED(ClanWarsGetMatchHistory)
};
