/*
 * Turns a clan's role, experience and banner code into what the screens show. ShowBanner builds on
 * ShowLevel and needs a ring somewhere below the banner.
 */
#include "windows/clans/UIClan.h"

#include "engine/base/random.h"
#include "engine/files/csv.h"
#include "engine/ui/display.h"
#include "rules/clans/Clan.h"
#include "windows/common/displays/UIClanBanner.h"

UIClan::RoleLook UIClan::GetRole(ClanRole role) {
  return role == ClanRole::ClanMaster ? RoleLook{"crown", "_CLAN_MASTER_PLAYER"}
         : role == ClanRole::General  ? RoleLook{"star", "_CLAN_GENERAL_PLAYER"}
                                      : RoleLook{"", "_CLAN_REGULAR_PLAYER"};
}

void UIClan::ShowLevel(PearlRing& ring, int xp) {
  // Levels are calculated from 0, so a result of 0 is shown as 1.
  ring.level = std::to_string(Clan::CalculateLevel(xp) + 1);
  ring.value = Clan::PercentageOfExpOfLevel(xp);
}

void UIClan::ShowBanner(UIClanBanner& banner, std::string_view code, int xp) {
  banner.RefreshContent(code);
  ShowLevel(*banner.object->GetInChildren<PearlRing>(true), xp);
}

std::string UIClan::GetDefaultBanner() {
  // The draw is made at the first call only. A table without rows gives an empty code.
  static const std::string banner = [] {
    CsvTable codes = CsvTable::Load("banners/defaults");
    return codes.Rows() ? codes.At(size_t(Random::Looks().Range(0, int(codes.Rows()))), "code") : "";
  }();
  return banner;
}
