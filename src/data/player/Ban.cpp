/*
 * Works out whether a ban still holds; one of undefined type does so without regard to time.
 */
#include "data/player/Ban.h"

TimeSpan TimeLeft(const BanInfo& ban, DateTime now) {
  if (!ban.banStart.IsSet()) return ban.remainingTime;
  return ban.banStart.AddSeconds(ban.banMinutes * 60.0) - now;
}

bool IsBanned(const BanInfo& ban, DateTime now) {
  return ban.banned && (ban.banType == BanType::BAN_TYPE_UNDEFINED || TimeLeft(ban, now).ticks > 0);
}
