#pragma once
#include "engine/base/type.h"

// Kinds of campaigns; each is also the id of a feature that can be switched for a part of the players.
ENUM(CampaignTypes, int32_t, None, Offer, LiveEvent, Targeting, PiggyBank, FtueTimes, FtueTwoStatues, Customization,
     NewStore, FreeButton, RentHeroes, UnlockAllFighters, DailyReward, SeasonPassSkip)
