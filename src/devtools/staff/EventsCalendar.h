#pragma once
#include "data/pvp_events/MultiplayerEventBoardEntry.h"
#include "devtools/staff/CampaignsManagementScene.h"

using ArenaEvents = ServerList<std::vector<MultiplayerEventBoardEntry>>;
void OpenEventsCalendar(std::shared_ptr<ArenaEvents> board);
