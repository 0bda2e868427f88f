#pragma once
#include "devtools/Panel.h"

// The staff plays a player's city, or on the server where things are tried out. That game has a folder of its own, so
// that the one of this machine stays as it is, whatever happens meanwhile: whoever closes or kills it comes home.
namespace PlayedElsewhere {
bool IsElsewhere();
// As the server has it now. Whoever may change something keeps the player out meanwhile. Without a connection to the
// game's server: only what is given back reaches the player.
void DoMaintenance(const std::string& playerId, bool mayChange);
void MaintenanceOnlineLogout(bool givesBack);  // or leaves the city as it was; ends the program
void PlayPreview();
void ComeHome();
std::vector<Panel::Row> Rows();  // of the staff's menu, while it lasts
}  // namespace PlayedElsewhere
