#include "windows/clans/ClanWindowPerksContent.h"

#include "data/clans/OrbRequest.h"
#include "engine/base/figures.h"
#include "rules/clans/ClanHelper.h"
#include "windows/clans/UIClan.h"

DESCRIBE(ClanPerkStep) {
  type.Base<Component>();
  FIELDS(value, unlock, locked);
}
DESCRIBE(ClanWindowPerkTemplate) {
  type.Base<Component>();
  FIELDS(m_perkIcon, m_perkName, m_perkDesc, now, steps);
}
DESCRIBE(ClanWindowPerksContent) {
  type.Base<ClanWindowBaseContent>();
  FIELDS(m_flag, m_clanLevel, untilNext, experience, perks);
}

namespace {
// Times become shorter, everything else more.
std::string SignOf(PerkType type) {
  return type == PerkType::HEALING                                                 ? ""
         : type == PerkType::TRAINING_TIME || type == PerkType::DONATION_ORBS_TIME ? "-"
                                                                                   : "+";
}

// More orbs are told by their number.
std::string ValueOf(PerkType type, float bonus) {
  auto more = [bonus](int orbs) { return std::to_string(int(std::nearbyint(bonus * float(orbs)))); };
  return SignOf(type) + (type == PerkType::MAX_DONATION_ORBS   ? more(OrbRequest::MAX_DONATIONS)
                         : type == PerkType::MAX_ORBS_PETITION ? more(OrbRequest::MAX_REQUEST_ORB)
                                                               : Percent(bonus));
}

// What the player has, with the perks that he keeps.
std::string NowOf(PerkType type) {
  switch (type) {
    case PerkType::MAX_DONATION_ORBS:
      return std::to_string(ClanHelper::GetCalculatedMaxDonation());
    case PerkType::MAX_ORBS_PETITION:
      return std::to_string(PerksManager::Raise(type, OrbRequest::MAX_REQUEST_ORB));
    case PerkType::DONATION_ORBS_TIME:
      return Hours(ClanHelper::GetHoursBetweenRequests());
    default:
      return PerksManager::ThisPerkIsActive(type) ? ValueOf(type, PerksManager::GetBonus(type)) : Percent(0);
  }
}
}  // namespace

void ClanPerkStep::Initialize(const Perk& perk, const Perk::Data& data, int clanLevel) {
  int shownLevel = clanLevel + 1;
  bool isOpen = shownLevel >= data.availableAtLevel, isNext = shownLevel + 1 == data.availableAtLevel;
  Get<Surface>()->look = isOpen ? SurfaceLook::Placed : isNext ? SurfaceLook::New : SurfaceLook::Locked;
  value->text = ValueOf(perk.boosterType, data.bonusValue);
  value->tone = isOpen || isNext ? Tone::Plain : Tone::Second;
  unlock->text = Words::Key("CLAN_PERK_LEVEL", {std::to_string(data.availableAtLevel)});
  unlock->object->SetActive(!isOpen);
  locked->SetActive(!isOpen && !isNext);
}

void ClanWindowPerkTemplate::Initialize(const Perk& perk, int clanLevel) {
  m_perkIcon->icon = perk.icon;
  m_perkName->text = Words::Key(perk.nameKey);
  m_perkDesc->text = Words::Key(perk.descKey);
  now->text = Words::Key("CLAN_PERK_NOW", {NowOf(perk.boosterType)});
  steps.Show(perk.levels, [&](ClanPerkStep& step, const Perk::Data& data) { step.Initialize(perk, data, clanLevel); });
}

void ClanWindowPerksContent::Show() {
  const ClanInfoData* clan = Clan::Current();
  if (!clan) return;
  int level = Clan::GetLevel(), here = Clan::GetCurrentLevelExp(clan->xp), next = Clan::GetNextLevelExp(clan->xp);
  m_flag->RefreshContent(clan->bannerBase64);
  UIClan::ShowLevel(*m_clanLevel, clan->xp);
  bool isHighest = next <= 0;
  untilNext->text =
      isHighest ? Words() : Words::Key("CLAN_PERK_NEXT_LEVEL", {Grouped(next - here), std::to_string(level + 2)});
  experience->value = m_clanLevel->value;
  experience->text = isHighest ? Grouped(clan->xp) : Grouped(here) + " / " + Grouped(next);
  experience->Jump();
  perks.Show(PerksManager::GetAllPerks(), [](ClanWindowPerkTemplate& row, const Perk* perk) {
    row.Initialize(*perk, PerksManager::GetLevelClan());
  });
}
