/*
 * Fills two small boxes, one with a clan's progress to its next level and one with the parts of
 * its fame. Both find the clan by going up from the object they are shown at, first to a
 * UIClanOverview and then to the ClanWindow, and return false where there is none.
 */
#include "windows/clans/ClanTooltips.h"

#include "engine/base/figures.h"
#include "windows/clans/ClanWindow.h"
#include "windows/clans/UIClanOverview.h"

DESCRIBE(ClanLevelTooltip) {
  type.Base<QevTooltip>();
  FIELDS(level, currentExp, nextLevelExp);
}
DESCRIBE(ClanFameTooltip) {
  type.Base<QevTooltip>();
  FIELDS(totalFame, BaseFame, clanWarFame);
}

namespace {
const ClanInfoData* ShownAt(const Object& target) {
  if (const auto* clan = target.GetInParents<UIClanOverview>()) return &clan->Shown();
  const auto* window = target.GetInParents<ClanWindow>();
  return window ? window->Shown() : nullptr;
}
}  // namespace

bool ClanLevelTooltip::Fill(Object& target) {
  const ClanInfoData* clan = ShownAt(target);
  if (!clan) return false;
  // The level counts from zero but is shown from one: a 4 from CalculateLevel appears as 5, and
  // the line for the next level names 6.
  int number = Clan::CalculateLevel(clan->xp) + 1, now = Clan::GetCurrentLevelExp(clan->xp),
      all = Clan::GetNextLevelExp(clan->xp);
  level->text = Words::Key("CLAN_PERKS_UNLOK", {std::to_string(number)});
  currentExp->value = Clan::PercentageOfExpOfLevel(clan->xp);
  currentExp->text = all > 0 ? Grouped(now) + " / " + Grouped(all) : Grouped(now);
  // Hidden where all - now would be zero or less.
  nextLevelExp->object->SetActive(all > now);
  nextLevelExp->text = Words::Key("CLAN_PERK_NEXT_LEVEL", {Grouped(all - now), std::to_string(number + 1)});
  return true;
}

bool ClanFameTooltip::Fill(Object& target) {
  const ClanInfoData* clan = ShownAt(target);
  if (!clan) return false;
  totalFame->text = Grouped(clan->totalFame);
  BaseFame->text = Grouped(clan->totalFame - clan->clanWarFame);
  clanWarFame->text = Grouped(clan->clanWarFame);
  return true;
}
