#pragma once
#include <string>

// Goes with every login until the player has been greeted. The server may have let him in unheard, and would take the
// next login for somebody who comes back a moment later.
namespace Visit {
inline std::string id;  // empty: the next login begins another visit
}
