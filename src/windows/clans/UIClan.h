#pragma once
#include "data/enums/ClanRole.h"
#include "engine/standard.h"

class PearlRing;
class UIClanBanner;

// What clans look like, wherever they are shown.
struct UIClan {
  struct RoleLook {
    const char *icon, *nameKey;
  };
  static RoleLook GetRole(ClanRole role);          // a plain member has no icon
  static void ShowLevel(PearlRing& ring, int xp);  // counted from 1, and how much of the next one is reached
  static void ShowBanner(UIClanBanner& banner, std::string_view code, int xp);  // with the level in a ring on it
  static std::string GetDefaultBanner();  // for somebody who has not made one; the same for the whole run
};
