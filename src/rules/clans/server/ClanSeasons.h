#pragma once
#include "engine/base/type_of.h"
#include "engine/standard.h"

// What each member of a clan gets at the end of a season; the best clan first.
struct ClanSeasonPrize {
  int hardCoins = 0;
  static const std::vector<ClanSeasonPrize>& All();
  DESCRIBED(ClanSeasonPrize)
};
