#pragma once
#include "data/clans/ClanMember.h"
#include "engine/base/random.h"
#include "engine/files/database.h"
#include "services/backend/StatisticRequests.h"

// Members of clans whom the server plays beside the rivals of the rankings. Like these they are computed from the time,
// not simulated.
struct ClanMate {
  std::string player, name, country;
  int64_t seed = 0;
  double power = 0;  // when he came
  double diligence = 1;
  DateTime since;

  // Somebody new, about as strong as that.
  static ClanMate Make(Random& chance, double power, DateTime now);
  // Somebody new for a clan of that strength, with the fame that it asks for and a name that nobody there has. He may
  // be stronger than the others; none, where he would have to be far stronger.
  static std::optional<ClanMate> MakeFor(Database& data, const std::string& clan, Random& chance, double strength,
                                         int fame, DateTime now);
  void Keep(Database& data) const;
  static void Forget(Database& data, const std::string& player);
  double PowerAt(DateTime now) const;
  PlayerProfile ProfileAt(DateTime now) const;

  // When somebody whom the server plays was last there: some come often, some stay away for days.
  static TimeSpan AwayFor(int64_t seed, DateTime now);
};
