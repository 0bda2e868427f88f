/*
 * Fills the rows that show a step up: a stat with its old and new value, and an unlock with its
 * icon and caption. A stat row is filled first and can then play its animation over the texts that
 * already stand there. The icon and the name of an unlock go through the same lookup, which
 * prefers the skill that the fighter has in that place and falls back to what stands for the
 * unlock type in general.
 */
#include "windows/gladiators/growth/PromoteRows.h"

#include "core/sound/SoundManager.h"
#include "engine/base/figures.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "rules/gladiators/skills/FighterSkills.h"
#include "windows/common/displays/Lights.h"
#include "windows/gladiators/skills/GladiatorSkillChoice.h"
#include "windows/gladiators/widgets/StatDetail.h"

DESCRIBE(PromoteStatRow) {
  type.Base<Component>();
  FIELDS(clip, backgroundImg, statImg, statNameTxt, currentValueTxt, nextValueTxt);
}
DESCRIBE(PromoteUnlockInfo) {
  type.Base<Component>();
  FIELDS(unlockImage, newText, levelText);
}

void PromoteStatRow::Initialize(const GrowthStep::Stat& stat, bool isCounted, bool showBg) {
  backgroundImg->SetActive(showBg);
  statImg->icon = stat.icon;
  statNameTxt->text = Words::Key(StatDetail::NameKey(stat.type));
  currentValueTxt->text = Grouped(stat.from);
  nextValueTxt->text = Grouped(stat.to);
  // A value that is not counted yet stays plain until RowAnimation() changes its tone.
  nextValueTxt->tone = isCounted ? Tone::Gain : Tone::Plain;
}

// Grows the whole row to 1.3 and back in 2 x 0.14 = 0.28 seconds, with the tone changing at the
// peak. The timeline is returned so that the caller can line up several rows.
Timeline PromoteStatRow::RowAnimation() {
  constexpr float GROWN = 1.3f, SECONDS = 0.14f;
  Timeline line(*this);
  line.Call([this] {
    SoundManager::PlayUI(clip);
    SparkBurst::Over(*nextValueTxt->object);
  });
  line.Append(Tweens::Scale(*object, vec3(GROWN, GROWN, 1), SECONDS));
  line.Call([this] { nextValueTxt->tone = Tone::Gain; });
  line.Append(Tweens::Scale(*object, vec3(1), SECONDS));
  return line;
}

// Gives null for an unlock that is no skill and for a place where the fighter has no skill yet.
const SkillScriptableObject* PromoteUnlockInfo::KnownSkill(const FighterData& fighter, UnlockTypes type) {
  if (!FighterLevels::IsSkill(type)) return nullptr;
  bool passive = GladiatorSkillChoice::IsPassive(type);
  auto name = fighter.GetSkillAtIndex(GladiatorSkillChoice::PlaceOf(type), passive);
  return name ? FighterSkills::LoadSkill(*name, passive) : nullptr;
}

std::string PromoteUnlockInfo::GetIcon(const FighterData& fighter, UnlockTypes type) {
  const SkillScriptableObject* known = KnownSkill(fighter, type);
  return known ? known->spriteIcon : FighterLevels::GetUnlockTypeIcon(type);
}

std::string PromoteUnlockInfo::NameKey(const FighterData& fighter, UnlockTypes type) {
  if (const SkillScriptableObject* known = KnownSkill(fighter, type)) return known->nameKey;
  if (FighterLevels::IsSkill(type))
    return GladiatorSkillChoice::IsPassive(type) ? "UNLOCK_PASSIVE_SKILL" : "UNLOCK_ACTIVE_SKILL";
  // Other types get their key from the enum's own name, without a separator between its words:
  // RankUp becomes UNLOCK_RANKUP. Renaming an enumerator therefore changes the key that is looked
  // up.
  std::string name = EnumName(type);
  for (char& c : name) c = char(std::toupper(c));
  return "UNLOCK_" + name;
}

void PromoteUnlockInfo::Initialize(const FighterData& fighter, const FighterUnlockTables::UnlockEntry& entry) {
  unlockImage->icon = GetIcon(fighter, entry.unlockType);
  std::string name = Words::Key(NameKey(fighter, entry.unlockType)).Get();
  const bool isNew = !fighter.HasUnlock(entry.unlockType);
  newText->SetActive(isNew);
  // The value counts from zero, so 2 is shown as 3. An unlock that is new to the fighter gets the
  // mark instead of a number.
  const std::string level = std::to_string(entry.value + 1);
  if (!isNew && entry.unlockType == UnlockTypes::RankUp)
    name += "\n" + Words::Key("_RANK").Get() + " " + level;
  else if (!isNew && (FighterLevels::IsSkill(entry.unlockType) || entry.unlockType == UnlockTypes::ArmorPart))
    name += "\n" + Words::Key("ITEM_LEVEL", {level}).Get();
  levelText->text = name;
}
