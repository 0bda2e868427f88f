#pragma once
#include "data/gladiators/FighterData.h"
#include "devtools/Panel.h"

// One gladiator with all that can be changed about him. What is changed is his at once.
class FighterDeveloperWindow : public std::enable_shared_from_this<FighterDeveloperWindow> {
 public:
  using Gladiator = std::shared_ptr<FighterData>;
  explicit FighterDeveloperWindow(Gladiator fighter);
  static void Open(const Gladiator& fighter);
  static Panel::Button OpenButton(const Gladiator& fighter);
  static std::string NameOf(const FighterData& fighter);  // a hero's name is the key of a text
  static std::function<void(Thumbnail&)> PictureOf(const Gladiator& fighter);

  // Experience and unlocks are what the level brings, as if it had been reached by play.
  static void ChangeFighterLevel(FighterData& fighter, int rank, int level);
  // Every slot that is open has a skill of the level that the slot asks for.
  static void FillSkills(FighterData& fighter);

  std::vector<Panel::Row> Rows();

 private:
  void AddText(std::vector<Panel::Row>& rows);
  void ConfigureWeaponsSlotsAndSkills(std::vector<Panel::Row>& rows);
  void AddLevels(std::vector<Panel::Row>& rows);
  void AddBars(std::vector<Panel::Row>& rows);
  Panel::Row ConfigureSlotButton(SlotType slot, bool isOpen) const;
  static void FixSkill(FighterData& fighter, int unlockLevel, int skillIndex, bool passive);
  void ChangeLevel();
  void ClearSkills();
  void FillItems();
  static void Remove(const Gladiator& fighter);
  bool IsHero() const { return MyFighterData->type == FighterTypes::HERO; }

  Gladiator MyFighterData;
  int rankDropdown, levelDropdown, ascensionDropDown;  // what "Change level" would make of him
};

// The skills that he has, and those that he could have.
struct SkillDevelopmentInfo {
  FighterDeveloperWindow::Gladiator fighter;
  UnlockTypes unlockType;  // the slot
  bool canSelect;

  bool IsPassive() const { return unlockType != UnlockTypes::ActiveSkill1 && unlockType != UnlockTypes::ActiveSkill2; }
  int Index() const;  // of the slot, among those of its kind
  Panel::Row Row() const;
};

// What could lie in a slot, the weakest first.
struct ItemsDeveloperWindow {
  FighterDeveloperWindow::Gladiator fighter;
  SlotType slot;

  Panel Page() const;
  std::vector<Panel::Row> Rows() const;
  void Unequip() const;
  static std::function<void(Thumbnail&)> PictureOf(const std::string& itemPath);
};
