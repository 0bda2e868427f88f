/*
 * Fills a gladiator's card from the FighterTooltipButton on the target object. Fill gives false
 * when there is no such button or it has no fighter; otherwise it writes the heading itself, lets
 * ShowStats and ShowSkills rebuild their rows, and has each FighterDetailSlot show its own place.
 */
#include "windows/gladiators/equipment/FighterTooltip.h"

#include "core/texts/GladiatorName.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/gladiators/FighterData.h"
#include "engine/base/figures.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "rules/fight/stats/FighterStats.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "rules/gladiators/skills/FighterSkills.h"
#include "rules/gladiators/stats/FighterStatsSetUp.h"
#include "rules/items/effects/FighterStatSO.h"
#include "windows/common/tooltips/QevTooltipButton.h"
#include "windows/gladiators/equipment/FighterDetailSlot.h"

DESCRIBE(FighterTooltip) {
  type.Base<QevTooltip>();
  FIELDS(classIcon, nameLabel, rankAndLevel, ascensionLevel, powerLabel, mainStats, skills, skillsContent,
         equipementContent, rightSlot, leftSlot, helmetSlot, util1Slot, util2Slot);
}

namespace {
// The cast gives null for a skill that is not passive, and such a skill is shown; a passive one is
// left out when it is marked silently.
bool IsShown(const SkillScriptableObject& skill) {
  auto* passive = dynamic_cast<const PassiveSkillSO*>(&skill);
  return !passive || !passive->silently;
}

// An enemy that was made stronger or weaker for this player is shown as others of its kind.
std::shared_ptr<FighterStats> StatsOf(const FighterTooltipButton& about) {
  // With a modifier of 1 there is nothing to undo. Missing stats are handed on as null, which
  // ShowStats checks for.
  if (!about.fighterStats || about.fighterData->m_eloModifier == 1) return about.fighterStats;
  // The modifier is set to 1 on a copy and the stats are set up again in a clone, so the fighter
  // and stats that the button holds keep their own values.
  auto plain = about.fighterData->CreateCopy();
  plain->m_eloModifier = 1;
  auto stats = about.fighterStats->Clone();
  FighterStatsSetUp::InitializeFighterStats(*stats, *plain, &about.fighterStatBonus);
  return stats;
}
}  // namespace

bool FighterTooltip::Fill(Object& target) {
  auto* about = target.Get<FighterTooltipButton>();
  if (!about || !about->fighterData) return false;
  const FighterData& data = *about->fighterData;
  bool isHero = data.type == FighterTypes::HERO;
  nameLabel->text = ReadableName(data);
  classIcon->icon = FighterClasses::GetClassSprite(data.type);
  powerLabel->text = Grouped(about->power);
  // An AI fighter shows its metalevelReference if that is not 0; everybody else shows their own
  // level.
  int level = data.isAI && data.metalevelReference ? data.metalevelReference : data.GetMetaLevel(false);
  rankAndLevel->text = FighterLevels::GetReadableRankAndMetaLevel(level);
  bool isAscended = isHero && data.IsMaxLevelReached();
  ascensionLevel->object->SetActive(isAscended);
  if (isAscended) ascensionLevel->text = FighterLevels::GetReadableAscension(data.heroAscensionLevel);
  ShowStats(*about);
  ShowSkills(data);
  // Show hides each place the class lacks. For a HERO that is all five, so the section around them
  // is switched off as well.
  for (auto& slot : {rightSlot, leftSlot, helmetSlot, util1Slot, util2Slot}) slot->Show(data);
  equipementContent->SetActive(!isHero);
  return true;
}

void FighterTooltip::ShowStats(const FighterTooltipButton& about) {
  constexpr const char* MAIN[] = {"HealthStat", "AttackStat", "DefenseStat", "DamageStat", "ArmorStat", "MovementStat"};
  mainStats.Clear();
  auto stats = StatsOf(about);
  for (const char* name : MAIN) {
    FighterStatSO* stat = FighterStatSO::LoadStat(name);
    // A stat that can't be loaded, is not among the stats or comes to 0 gets no row.
    auto* entry = stat && stats ? stats->GetStat(stat->statType) : nullptr;
    int value = entry ? entry->GetTotalIntValue() : 0;
    if (value == 0) continue;
    auto bonus = about.fighterStatBonus.find(stat->statType);
    // The bonus is a share of the value, shown beside it and not added: 80 with 0.25 shows 80 and
    // 20. A share that rounds to 0 leaves the text empty.
    int more = bonus == about.fighterStatBonus.end() ? 0 : int(std::nearbyint(float(value) * bonus->second));
    mainStats.Add().Show({stat->sprite, "", more ? Signed(more) : "", std::to_string(value)});
  }
}

void FighterTooltip::ShowSkills(const FighterData& data) {
  skills.Clear();
  // Active skills come first, then passive ones. Levels are stored from 0, so a stored 0 is shown
  // as 1, while the description is given the stored number.
  for (bool passive : {false, true})
    for (auto& [id, level] : data.GetSkillList(passive))
      if (SkillScriptableObject* skill = FighterSkills::LoadSkill(id, passive); skill && IsShown(*skill))
        skills.Add().Show({skill->spriteIcon, VeltrinLocalization::Get(skill->nameKey),
                           skill->GetLocalizedDescriptionWithValues(level), std::to_string(level + 1)});
  skillsContent->SetActive(skills.Count() > 0);
}
