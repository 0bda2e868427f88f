/*
 * Fills the tooltips from the control they were opened for. Each Fill looks on the target for the
 * button kind that belongs to it, and returns false before touching a label if that is missing or
 * lacks the skill or fighter it needs. The tooltips made of a title and a description write
 * through Tell, while the fighter's card clears its rows and builds them anew.
 */
#include "ui/tooltips/TooltipContents.h"

#include "combat/stats/FighterStatSO.h"
#include "combat/stats/FighterStats.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/gladiators/FighterData.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "gladiators/FighterManager.h"
#include "skills/SkillScriptableObject.h"
#include "ui/thumbnails/Thumbnail.h"
#include "ui/tooltips/QevTooltipButton.h"

DESCRIBE(GeneralDescriptionTooltip) {
  type.Base<QevTooltip>();
  FIELDS(title, descr);
}
DESCRIBE(SpecialResouerceTooltip) { type.Base<GeneralDescriptionTooltip>(); }
DESCRIBE(SkillTooltip) { type.Base<GeneralDescriptionTooltip>(); }
DESCRIBE(TooltipFact) {
  type.Base<Component>();
  FIELDS(icon, value);
}
DESCRIBE(FighterTooltip) {
  type.Base<QevTooltip>();
  FIELDS(classIcon, nameLabel, rankAndLevel, powerLabel, stats, skills, equipment);
}

namespace {
// Only passive skills can be silent. An active one fails the cast and is shown.
bool IsShown(const SkillScriptableObject& skill) {
  auto* passive = dynamic_cast<const PassiveSkillSO*>(&skill);
  return !passive || !passive->silently;
}
}  // namespace

void GeneralDescriptionTooltip::Tell(const std::string& heading, const std::string& words) {
  title->text = heading;
  // Set both ways, so a label hidden by an earlier empty text comes back with the next one.
  title->object->SetActive(!heading.empty());
  descr->text = words;
  descr->object->SetActive(!words.empty());
}

bool GeneralDescriptionTooltip::Fill(Object& target) {
  auto* about = target.Get<GeneralTitleAndDescriptionTooltipButton>();
  if (!about) return false;
  // An empty key is not looked up but stays empty, which makes Tell hide that label.
  auto text = [](const std::string& key) { return key.empty() ? "" : VeltrinLocalization::Get(key); };
  Tell(text(about->titleKey), text(about->descriptionKey));
  return true;
}

bool SpecialResouerceTooltip::Fill(Object& target) {
  auto* about = target.Get<SpecialResourceTooltipButton>();
  if (!about) return false;
  // The key is the name of the enum value after an underscore. The translated name is the title
  // and is also passed into the description.
  std::string name = VeltrinLocalization::Get("_" + ValueToText(TypeOf<ResourceTypes>(), &about->resourceType));
  Tell(name, about->descriptionKey.empty() ? "" : VeltrinLocalization::Get(about->descriptionKey, {name}));
  return true;
}

bool SkillTooltip::Fill(Object& target) {
  auto* about = target.Get<SkillTooltipButton>();
  SkillScriptableObject* skill = about ? about->skill.Get() : nullptr;
  if (!skill) return false;
  Tell(VeltrinLocalization::Get(skill->nameKey),
       VeltrinLocalization::Get(skill->descriptionKey) + "\n" +
           VeltrinLocalization::Get(skill->IsActive() ? "ACTIVE_SKILL_TOOLTIP" : "PASSIVE_SKILL_TOOLTIP"));
  return true;
}

bool FighterTooltip::Fill(Object& target) {
  auto* about = target.Get<FighterTooltipButton>();
  if (!about || !about->fighterData) return false;
  const FighterData& data = *about->fighterData;
  bool isHero = data.type == FighterTypes::HERO;
  // A hero's name is a key to translate; other fighters' names are shown as they are.
  nameLabel->text = isHero ? VeltrinLocalization::Get(data.name) : data.name;
  classIcon->icon = FighterManager::GetClassSprite(data.type);
  powerLabel->text = std::to_string(about->power);
  // A reference level counts only for an AI fighter and only if it is not 0; otherwise the
  // fighter's own meta level is used.
  int level = data.isAI && data.metalevelReference ? data.metalevelReference : data.GetMetaLevel(false);
  rankAndLevel->text = FighterManager::GetReadableRankAndMetaLevel(level);

  stats.Clear();
  constexpr const char* MAIN[] = {"HealthStat", "AttackStat", "DefenseStat",
                                  "DamageStat", "ArmorStat",  "InitiativeStat"};
  for (const char* name : MAIN) {
    FighterStatSO* stat = FighterStatSO::LoadStat(name);
    auto* entry = stat && about->fighterStats ? about->fighterStats->GetStat(stat->statType) : nullptr;
    // Checked before a row is added, so a stat that is unknown, absent or 0 leaves no empty row.
    if (!entry || entry->GetTotalIntValue() == 0) continue;
    TooltipFact& fact = stats.Add();
    fact.icon->icon = stat->sprite;
    fact.value->text = std::to_string(entry->GetTotalIntValue());
  }
  skills.Clear();
  // Active skills come first, then passive ones. Those that can't be loaded or are silent get no
  // row.
  for (bool passive : {false, true})
    for (auto& [id, skillLevel] : data.GetSkillList(passive))
      if (SkillScriptableObject* skill = FighterManager::LoadSkill(id, passive); skill && IsShown(*skill)) {
        TooltipFact& fact = skills.Add();
        fact.icon->icon = skill->spriteIcon;
        fact.value->text = VeltrinLocalization::Get(skill->nameKey);
      }
  equipment.Clear();
  // This order is the order of the pictures. Heroes get none, and an empty slot adds no row.
  for (SlotType slot :
       {SlotType::RightWeapon, SlotType::LeftWeapon, SlotType::Head, SlotType::Utility1, SlotType::Utility2})
    if (auto worn = isHero ? nullptr : data.GetItem(slot))
      ItemThumbnailsDrawerHelper::DrawThumbnail(equipment.Add(), worn->objPath);
  return true;
}
