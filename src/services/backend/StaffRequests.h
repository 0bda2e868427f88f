#pragma once
#include "services/backend/PlayerRequests.h"

// What only the staff may ask (BackendServer::Employ).

// From now on this is what holds for the player: bans, and whether somebody works on his city. What was so already when
// it was read stays as the server has it by now.
struct SetPlayerStanding {
  std::string playerId;
  PlayerStanding standing, read;
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(SetPlayerStanding)
};

// Everything that the server knows of a player's account.
struct GetPlayerAccount {
  std::string playerId;
  struct Device {
    std::string name;
    DateTime first, last;  // that his city came from it
    DESCRIBED(Device)
  };
  struct Answer {
    std::string name;
    std::string kind;  // "player", "rival" or "staff"
    DateTime created, lastLogin;
    PlayerStanding standing;
    std::vector<Device> devices;  // the latest first
    DESCRIBED(Answer)
  };
  DESCRIBED(GetPlayerAccount)
};

// Accounts whose name or id holds this text: players first, at most a page of them.
struct FindPlayers {
  std::string text;
  struct Found {
    std::string playerId, name, kind;
    DateTime lastLogin;
    DESCRIBED(Found)
  };
  struct Answer {
    std::vector<Found> players;
    DESCRIBED(Answer)
  };
  DESCRIBED(FindPlayers)
};
