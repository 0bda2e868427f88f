// A gladiator's skills, slot by slot, and what his looks may learn instead.
#include "devtools/Cheats.h"
#include "devtools/FighterDeveloperWindow.h"
#include "engine/ui/words.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/classes/FighterClasses.h"

namespace {
// Each button holds a copy of the whole struct, so the slot's state is that of the moment when the
// page was opened.
struct SkillSelectionDevelopmentWindow {
  FighterDeveloperWindow::Gladiator fighter;
  std::string currentSkill;  // none: the slot is empty
  int currentSkillLevel = 0;
  bool passive = false;

  void Forget(const std::string& skill) const {
    if (!skill.empty() && fighter->SkillExist(skill, passive)) fighter->RemoveSkill(skill, passive);
  }
  // Both are taken away before the new one is added: the old to make room, the chosen one in case
  // he already has it in another slot. Forget passes over an empty name and a skill that is gone,
  // so the two may be the same. The new skill takes over the old one's level, or 0 from an empty
  // slot.
  void Select(const std::string& selectedSkill) const {
    Forget(currentSkill);
    Forget(selectedSkill);
    fighter->AddNewSkill(selectedSkill, passive, currentSkillLevel);
    Panel::Back();
  }
  void Unselect() const {
    Forget(currentSkill);
    Panel::Back();
  }
  // LoadSkill is used without a test for null, so Rows lets only skills through that load. The
  // description has the values of the first level, whatever the slot's level is.
  Panel::Row SkillRow(const std::string& skill) const {
    const SkillScriptableObject& known = *FighterSkills::LoadSkill(skill, passive);
    std::string about = known.GetLocalizedDescriptionWithValues(0);
    Panel::Row row{Words::Key(known.nameKey).Get(),
                   [about] { return about; },
                   {{"Select", [own = *this, skill] { own.Select(skill); }, "selectButton"}}};
    row.icon = known.spriteIcon;
    if (skill == currentSkill) row.progress = [] { return 1.0f; }, row.fill = "saffron";
    return row;
  }
  std::vector<Panel::Row> Rows() const {
    std::vector<Panel::Row> rows{{"No skill", {}, {{"Unselect", [own = *this] { own.Unselect(); }, "unselectButton"}}}};
    const CharacterInfo* look = FighterClasses::GetFighterInfo(*fighter);
    if (!look) return rows;
    for (const std::string& skill : passive ? look->availablePassiveSkills : look->availableActiveSkills)
      if (skill.find('_') == std::string::npos && FighterSkills::LoadSkill(skill, passive))  // others are parts of one
        rows.push_back(SkillRow(skill));
    return rows;
  }
};
}  // namespace

// Active and passive slots are counted apart, both from zero, so ActiveSkill2 and PassiveSkill2
// are both 1. Whatever is not named here is 0.
int SkillDevelopmentInfo::Index() const {
  return unlockType == UnlockTypes::ActiveSkill2 || unlockType == UnlockTypes::PassiveSkill2 ? 1
         : unlockType == UnlockTypes::PassiveSkill3                                          ? 2
                                                                                             : 0;
}

// There are three cases: a skill that loads gets its level to choose, a name that does not load
// gets an error row, and an empty slot keeps the plain row.
Panel::Row SkillDevelopmentInfo::Row() const {
  bool passive = IsPassive();
  std::string skill = fighter->GetSkillAtIndex(Index(), passive).value_or(""), slot = EnumName(unlockType);
  const auto* known = skill.empty() ? nullptr : FighterSkills::LoadSkill(skill, passive);
  int level = skill.empty() ? 0 : fighter->GetSkillLevel(skill, passive, false);
  Panel::Row row{slot, [slot] { return slot + " Description"; }};
  if (known) {
    std::string about = known->GetLocalizedDescriptionWithValues(level);
    row = Panel::Choice(
        Words::Key(known->nameKey).Get(), "levelDropdown",
        [about, level] { return "Level " + std::to_string(level + 1) + ": " + about; },
        [] {
          return std::vector<std::string>{"1", "2", "3", "4", "5"};
        },
        [fighter = fighter, skill, passive](const std::string& chosen) {
          // Levels count from zero inside and from one on the screen: a chosen 3 is handed on as
          // 2.
          fighter->LevelUpSkill(skill, passive, std::stoi(chosen) - 1);
        });
    row.buttons[0].label = "Level";
    row.icon = known->spriteIcon;
  } else if (!skill.empty()) {
    row = {"<color=red>ERROR LOADING SKILL: " + skill + "</color>"};
    if (canSelect)
      row.buttons = {{"Clean",
                      [fighter = fighter, skill] {
                        // Both kinds are tried, not only that of this slot.
                        for (bool kind : {false, true})
                          if (fighter->SkillExist(skill, kind)) fighter->RemoveSkill(skill, kind);
                      },
                      "cleanSkill"}};
  }
  // Added last, because the cases above replace the whole row and would drop it.
  if (canSelect)
    row.buttons.push_back(
        {"Select",
         [=, fighter = fighter] {
           SkillSelectionDevelopmentWindow window{fighter, skill, level, passive};
           Panel::Open({passive ? "Passive skills" : "Active skills", [window] { return window.Rows(); }});
         },
         "selectSkillButton"});
  return row;
}
