#pragma once
#include "data/player/UserLocalData.h"

// Until the gates open again; less than nothing when they have. Only for bans that have an end.
TimeSpan TimeLeft(const BanInfo& ban, DateTime now);
bool IsBanned(const BanInfo& ban, DateTime now);
