#pragma once
#include "engine/base/type.h"

// What a line of the clan's chat is. Default is what somebody wrote.
ENUM(ClanMessageType, int32_t, Default, System, JoinRequest, OrbRequest, OrbsDonated, ChatDeleted, Dummy)

// What a system line tells; those from the seventh on are about wars.
ENUM(ClanMessageSubType, int32_t, None, Promoted, Demoted, Joined, Left, Kicked, Migrated, ClanWarSearching,
     ClanWarCancelled, ClanWarStarted, ClanWarFinished, Order, UpdateClanData)
