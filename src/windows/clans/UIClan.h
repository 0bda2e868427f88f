#pragma once
#include "data/enums/ClanRole.h"
#include "engine/standard.h"

// What clans look like, wherever they are shown.
struct UIClan {
  struct RoleLook {
    const char *icon, *nameKey;
  };
  static RoleLook GetRole(ClanRole role);  // a plain member has no icon
  static std::string GetLevel(int xp);     // counted from 1
  static std::string GetDefaultBanner();   // for somebody who has not made one; the same for the whole run
};
