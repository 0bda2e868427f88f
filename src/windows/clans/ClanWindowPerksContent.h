#pragma once
#include "core/perks/PerksManager.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/rows.h"
#include "engine/ui/text.h"
#include "windows/clans/ClanWindow.h"
#include "windows/common/displays/UIClanBanner.h"

// One step of a perk: what the clan has, what its next level brings, or when it comes.
class ClanPerkStep : public Component {
 public:
  DESCRIBED_CLASS(ClanPerkStep)
  void Initialize(const Perk& perk, const Perk::Data& data, int clanLevel);

 private:
  Ref<Text> value, unlock;
  Ref<Object> locked;
};

class ClanWindowPerkTemplate : public Component {
 public:
  DESCRIBED_CLASS(ClanWindowPerkTemplate)
  void Initialize(const Perk& perk, int clanLevel);

 private:
  Ref<Image> m_perkIcon;
  Ref<Text> m_perkName, m_perkDesc, now;
  RowList<ClanPerkStep> steps;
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
  RowList<ClanWindowPerkTemplate> perks;
};
