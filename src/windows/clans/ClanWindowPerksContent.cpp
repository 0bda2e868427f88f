/*
 * Fills the clan window's page of perks from the perk list and the clan's experience. Show sets
 * the head first (banner, level ring, experience bar), then one cell per perk with what the player
 * has of it now, then one row per level of each perk. The head reads the current clan, while the
 * rows take the clan's level from PerksManager. Levels are counted from 0 in the code and from 1
 * on the screen.
 */
#include "windows/clans/ClanWindowPerksContent.h"

#include "data/clans/OrbRequest.h"
#include "data/tasks/Task.h"
#include "engine/base/figures.h"
#include "rules/clans/ClanHelper.h"
#include "rules/clans/server/ChatRequests.h"
#include "windows/clans/UIClan.h"

DESCRIBE(ClanPerkValue) {
  type.Base<Component>();
  FIELDS(perkIcon, perkName, value);
}
DESCRIBE(ClanWindowPerkTemplate) {
  type.Base<Component>();
  FIELDS(m_perkIcon, m_perkName, m_perkDesc, m_unlockText, m_stars);
}
DESCRIBE(ClanWindowPerksContent) {
  type.Base<ClanWindowBaseContent>();
  FIELDS(m_flag, m_clanLevel, untilNext, experience, values, perks);
}

namespace {
constexpr float SECONDS_OF_AN_HOUR = 3600;

// More orbs are told by their number.
std::string ValueOf(PerkType type, float bonus) {
  // Rounds instead of cutting off: a product of 2.9999 gives 3, where the cast alone would give 2.
  auto more = [bonus](int orbs) { return std::to_string(int(std::nearbyint(bonus * float(orbs)))); };
  return type == PerkType::MAX_DONATION_ORBS   ? more(OrbRequest::MAX_DONATIONS)
         : type == PerkType::MAX_ORBS_PETITION ? more(OrbRequest::MAX_REQUEST_ORB)
                                               : Percent(bonus);
}

// What the player has, with the perks that he keeps.
Words NowOf(PerkType type) {
  auto orbs = [](int number) { return Words::Key("ORBS", {std::to_string(number)}); };
  switch (type) {
    case PerkType::MAX_DONATION_ORBS:
      return orbs(ClanHelper::GetCalculatedMaxDonation());
    case PerkType::MAX_ORBS_PETITION:
      return orbs(PerksManager::Raise(type, OrbRequest::MAX_REQUEST_ORB));
    case PerkType::DONATION_ORBS_TIME:
      // The bonus shortens the wait: at 0.25, three quarters of the hours remain, turned into
      // seconds for the formatter.
      return Veltrin::TaskManaging::Task::GetFormatedDate((1 - PerksManager::GetBonus(type)) *
                                                          ::RequestOrbs::HOURS_TO_REQUEST * SECONDS_OF_AN_HOUR);
    default:
      return Percent(PerksManager::GetBonus(type));
  }
}
}  // namespace

void ClanPerkValue::Initialize(const Perk& perk) {
  perkIcon->icon = perk.icon;
  perkName->text = Words::Key(perk.nameKey);
  value->text = NowOf(perk.boosterType);
  value->tone = PerksManager::ThisPerkIsActive(perk.boosterType) ? Tone::Bonus : Tone::Second;
}

void ClanWindowPerkTemplate::Initialize(const Perk& perk, int level, int clanLevel) {
  const Perk::Data& data = perk.levels[size_t(level)];
  // The clan's level counts from 0 and availableAtLevel from 1: a clan at level 4 has what is
  // available at 5.
  bool isActive = clanLevel + 1 >= data.availableAtLevel;
  Get<Surface>()->look = isActive ? SurfaceLook::Row : SurfaceLook::Plate;
  m_perkIcon->icon = isActive ? perk.icon : "lock";
  m_perkName->text = Words::Key(perk.nameKey);
  std::string value = (isActive ? "<color=#9754ff>" : "<color=#9e9e9e>") + ValueOf(perk.boosterType, data.bonusValue);
  m_perkDesc->text = Words::Key(perk.descKey, {value + "</color>"});
  // The level counts from 0 as well, so level 0 has one star and level 2 has three.
  m_stars.Resize(level + 1);
  for (int i = 0; i <= level; ++i) m_stars[i].grey = isActive ? 0 : 1;
  m_unlockText->text = isActive ? Words() : Words::Key("CLAN_PERKS_UNLOK", {std::to_string(data.availableAtLevel)});
}

void ClanWindowPerksContent::Show() {
  const ClanInfoData* clan = Clan::Current();
  if (!clan) return;
  int level = Clan::GetLevel(), here = Clan::GetCurrentLevelExp(clan->xp), next = Clan::GetNextLevelExp(clan->xp);
  m_flag->RefreshContent(clan->bannerBase64);
  UIClan::ShowLevel(*m_clanLevel, clan->xp);
  bool isHighest = next <= 0;
  // No further level is told by a next of 0 or less. Otherwise a level of 3, shown as 4, names 5
  // as the one to come.
  untilNext->text =
      isHighest ? Words() : Words::Key("CLAN_PERK_NEXT_LEVEL", {Grouped(next - here), std::to_string(level + 2)});
  // Taken from the ring, so ShowLevel has to run before this.
  experience->value = m_clanLevel->value;
  experience->text = isHighest ? Grouped(clan->xp) : Grouped(here) + " / " + Grouped(next);
  experience->Jump();
  const std::vector<Perk*> all = PerksManager::GetAllPerks();
  values.Show(all, [](ClanPerkValue& cell, const Perk* perk) { cell.Initialize(*perk); });
  std::vector<std::pair<const Perk*, int>> elements;
  for (const Perk* perk : all)
    for (int i = 0; i < int(perk->levels.size()); ++i) elements.emplace_back(perk, i);
  // Rows that open at the same clan level stay in the order of the perk list, as the sort is
  // stable.
  std::ranges::stable_sort(elements, {},
                           [](auto& one) { return one.first->levels[size_t(one.second)].availableAtLevel; });
  perks.Show(elements, [](ClanWindowPerkTemplate& row, auto& one) {
    row.Initialize(*one.first, one.second, PerksManager::GetLevelClan());
  });
}
