#pragma once
#include "data/enums/ClanRole.h"
#include "engine/base/date.h"

// One member of a clan.
struct ClanMember {
  static constexpr float SLACKING = 3;  // days away that the member list marks
  static constexpr float INACTIVE = 7;

  std::string id;
  std::string playFabPlayerId;  // for statistics, visits and roles
  std::string playFabEntityId;  // for group calls
  std::string name;
  int fame = 0;
  int level = 0;
  int power = 0;
  int icon = 0;
  float inactivity = 0;
  DateTime since;  // in the clan, or among those who want to join
  ClanRole role = ClanRole::None;
  bool online = false;
  bool quarantine = false;
  // What a visit to the city of somebody whom the server plays is made from; 0 for everybody else.
  int64_t seed = 0;
  int hqLevel = 0;
  int division = 0;
  std::string country;

  std::string ToString() const;
  DESCRIBED(ClanMember)
};
