#pragma once
#include "core/perks/PerksManager.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/rows.h"
#include "engine/ui/text.h"
#include "windows/clans/ClanWindow.h"
#include "windows/common/displays/UIClanBanner.h"

// What the player has of a perk now.
class ClanPerkValue : public Component {
 public:
  DESCRIBED_CLASS(ClanPerkValue)
  void Initialize(const Perk& perk);

 private:
  Ref<Image> perkIcon;
  Ref<Text> perkName, value;
};

// One level of a perk: what it brings, and from which level of the clan on.
class ClanWindowPerkTemplate : public Component {
 public:
  DESCRIBED_CLASS(ClanWindowPerkTemplate)
  void Initialize(const Perk& perk, int level, int clanLevel);

 private:
  Ref<Image> m_perkIcon;
  Ref<Text> m_perkName, m_perkDesc, m_unlockText;
  RowList<Image> m_stars;
};

// What the clan's level brings to every member.
class ClanWindowPerksContent : public ClanWindowBaseContent {
 public:
  DESCRIBED_CLASS(ClanWindowPerksContent)
  void Show() override;

 private:
  Ref<UIClanBanner> m_flag;
  Ref<PearlRing> m_clanLevel;
  Ref<Text> untilNext;
  Ref<Bar> experience;
  RowList<ClanPerkValue> values;
  RowList<ClanWindowPerkTemplate> perks;  // in the order in which they come
};
