// Each gladiator, with all that can be changed about it.
#include "core/experience/ExperienceModuleGeneric.h"
#include "core/texts/LocalizationManager.h"
#include "devtools/RecordForm.h"
#include "devtools/ThePlayer.h"
#include "engine/base/plain_text.h"
#include "engine/ui/words.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/items/QevEquipableItemManager.h"

namespace {
using Gladiator = std::shared_ptr<FighterData>;
constexpr int MOST_LEVELS = FighterData::LEVELS_PER_RANK * FighterData::MAX_RANKS_PLAYER;

// Experience and unlocks are what the level brings, as if it had been reached by play.
void SetLevel(FighterData& fighter, int metaLevel) {
  bool isHero = fighter.type == FighterTypes::HERO;
  fighter.lvlData = FighterLevels::GetLevelDataFromMetaLevel(metaLevel);
  fighter.heroNumberOfPackagesPayed = 0;
  auto* curve = isHero ? FighterExperience::ExpModuleHero() : FighterExperience::ExpModule();
  fighter.totalExperience = int(curve->GetLevelTotalExp(metaLevel));
  fighter.unlocks.clear();
  for (int level = 0; level <= metaLevel; ++level)
    for (auto& unlock : FighterUnlockTables::GetUnlocks(fighter.initialRank, level, isHero))
      fighter.AddOrUpgradeUnlock(unlock.unlockType, unlock.value);
  FighterManager::RefreshPower(fighter);
}

// Every slot that is open has a skill of the level that the slot asks for.
void FillSkills(FighterData& fighter) {
  constexpr std::tuple<UnlockTypes, int, bool> SLOTS[] = {{UnlockTypes::ActiveSkill1, 0, false},
                                                          {UnlockTypes::ActiveSkill2, 1, false},
                                                          {UnlockTypes::PassiveSkill1, 0, true},
                                                          {UnlockTypes::PassiveSkill2, 1, true},
                                                          {UnlockTypes::PassiveSkill3, 2, true}};
  for (auto [slot, index, passive] : SLOTS) {
    int level = fighter.GetUnlockLevel(slot);
    if (level < 0) continue;
    if (auto known = fighter.GetSkillAtIndex(index, passive)) {
      if (fighter.GetSkillLevel(*known, passive, false) < level) fighter.LevelUpSkill(*known, passive, level);
      continue;
    }
    auto drawn = FighterManager::Instance().skills.GetRandomSkills(passive, fighter, 2, false);
    if (!drawn.empty()) fighter.AddNewSkill(drawn[0]->name, passive, level);
  }
}

void Dress(FighterData& fighter) {
  fighter.InitializeInventory();
  FighterCustomization::Customization wanted;
  wanted.removeVisualPrefabsBecauseOfRarity = true;
  FighterManager::Instance().customization.RandomCustomizationForFighterData(fighter, wanted);
  FighterManager::RefreshPower(fighter);
}

// What its looks may learn, to put in the place of a skill or beside those it has.
Panel SkillChoice(Gladiator fighter, bool passive, const std::string& old) {
  return {passive ? "Passive skills" : "Active skills", [=] {
            std::vector<Panel::Row> rows;
            const CharacterInfo* look = FighterClasses::GetFighterInfo(*fighter);
            if (!look) return rows;
            for (const std::string& skill : passive ? look->availablePassiveSkills : look->availableActiveSkills)
              rows.push_back({skill, {}, {}, "", {{"Learn", [=] {
                                                     int level = 0;
                                                     if (!old.empty()) {
                                                       level = fighter->GetSkillLevel(old, passive, false);
                                                       fighter->RemoveSkill(old, passive);
                                                     }
                                                     if (fighter->SkillExist(skill, passive))
                                                       fighter->RemoveSkill(skill, passive);
                                                     fighter->AddNewSkill(skill, passive, level);
                                                     Panel::Back();
                                                   }}}});
            return rows;
          }};
}

void AddSkills(std::vector<Panel::Row>& rows, Gladiator fighter, bool passive) {
  for (auto& [skill, level] : fighter->GetSkillList(passive)) {
    Panel::Row row{(passive ? "Passive: " : "Active: ") + skill};
    row.value = [=, skill = skill] { return std::to_string(fighter->GetSkillLevel(skill, passive, true)); };
    row.write = [=, skill = skill](const std::string& text) {
      int level;
      if (!ReadNumber(text, level) || level < 1) throw Cheats::Fault{"levels count from 1"};
      fighter->LevelUpSkill(skill, passive, level - 1);
    };
    row.buttons = {{"Other", [=, skill = skill] { Panel::Open(SkillChoice(fighter, passive, skill)); }},
                   {"Forget", [=, skill = skill] { fighter->RemoveSkill(skill, passive); }}};
    rows.push_back(row);
  }
  rows.push_back({"", {}, {}, "", {{passive ? "New passive skill" : "New active skill", [=] {
                                      Panel::Open(SkillChoice(fighter, passive, ""));
                                    }}}});
}

// All that fits there, the weakest first; into the hand, or into the armory.
Panel ItemChoice(Gladiator fighter, SlotType slot) {
  return {
      EnumName(slot), [=] {
        auto& all = QevEquipableItemManager::Instance();
        bool isWeapon = slot == SlotType::LeftWeapon || slot == SlotType::RightWeapon;
        auto items = isWeapon                 ? all.GetWeapons(fighter->type, slot)
                     : slot == SlotType::Head ? all.GetHelmets(fighter->type)
                                              : all.GetUtils(fighter->type, slot);
        std::stable_sort(items.begin(), items.end(), [](auto* a, auto* b) {
          return std::pair(a->GetLootMetalevel(), a->GetRarity()) < std::pair(b->GetLootMetalevel(), b->GetRarity());
        });
        std::vector<Panel::Row> rows{{"", {}, {}, "", {{"Nothing", [=] {
                                                          if (auto old = fighter->GetItem(slot))
                                                            fighter->RemoveItem(old);
                                                          Panel::Back();
                                                        }}}}};
        for (auto* item : items) {
          std::string about = EnumName(item->GetRarity()) + ", loot level " + std::to_string(item->GetLootMetalevel());
          rows.push_back({item->name,
                          [about] { return about; },
                          {},
                          "",
                          {{"Wear",
                            [=, path = item->InfoPrefabPath()] {
                              if (auto old = fighter->GetItem(slot)) fighter->RemoveItem(old);
                              fighter->AddItem(std::make_shared<EquipableItemData>(path), slot);
                              FighterManager::RefreshPower(*fighter);
                              Panel::Back();
                            }},
                           {"To armory", [path = item->InfoPrefabPath()] {
                              if (!ThePlayer::Game().AddArmoryItem(std::make_shared<EquipableItemData>(path), true))
                                throw Cheats::Fault{"the armory is full"};
                            }}}});
        }
        return rows;
      }};
}

void AddItems(std::vector<Panel::Row>& rows, Gladiator fighter) {
  for (SlotType slot :
       {SlotType::RightWeapon, SlotType::LeftWeapon, SlotType::Head, SlotType::Utility1, SlotType::Utility2}) {
    bool hasShield = fighter->type == FighterTypes::SWORD_SHIELD;
    int utilities = fighter->GetUnlockLevel(UnlockTypes::UtilSlot);
    bool isOpen = slot == SlotType::RightWeapon || (slot == SlotType::LeftWeapon && hasShield) ||
                  (slot == SlotType::Head && fighter->HasUnlock(UnlockTypes::Helmet)) ||
                  (slot == SlotType::Utility1 && utilities >= 0) || (slot == SlotType::Utility2 && utilities >= 1);
    Panel::Row row{EnumName(slot), [=] {
                     auto item = fighter->GetItem(slot);
                     return !isOpen ? "locked" : item ? item->objPath : "nothing";
                   }};
    if (isOpen) row.buttons = {{"Change", [=] { Panel::Open(ItemChoice(fighter, slot)); }}};
    if (auto item = fighter->GetItem(slot))
      row.buttons.push_back({"Forge", [=] { Panel::Open(RecordForm::Page(EnumName(slot), Place::Of(item))); }});
    rows.push_back(row);
  }
}

std::vector<Panel::Row> GladiatorRows(Gladiator fighter) {
  Place place = Place::Of(fighter);
  bool isHero = fighter->type == FighterTypes::HERO;
  std::vector<Panel::Row> rows;
  if (!isHero) rows.push_back(RecordForm::FieldRow(place, "name", "Name"));
  rows.push_back({"Level, " + FighterLevels::GetReadableRankAndMetaLevel(fighter->GetMetaLevel(false)),
                  [=] { return std::to_string(fighter->GetMetaLevel(true)); },
                  [=](const std::string& text) {
                    int level;
                    if (!ReadNumber(text, level) || level < 1 || level > MOST_LEVELS)
                      throw Cheats::Fault{"levels go from 1 to " + std::to_string(MOST_LEVELS)};
                    SetLevel(*fighter, level - 1);
                  }});
  rows.push_back({"Power", [=] { return std::to_string(fighter->power); }});
  rows.push_back(RecordForm::FieldRow(place, "totalExperience", "Experience"));
  rows.push_back(RecordForm::FieldRow(place, "normalizedHealth", "Health, 0 to 1"));
  rows.push_back(RecordForm::FieldRow(place, "training", "Training"));
  if (isHero) {
    rows.push_back(RecordForm::FieldRow(place, "heroAscensionLevel", "Ascension"));
  } else {
    rows.push_back(RecordForm::FieldRow(place, "initialRank", "Rank at the start"));
    rows.push_back(RecordForm::FieldRow(place, "rarity", "Rarity"));
    AddItems(rows, fighter);
  }
  AddSkills(rows, fighter, false);
  AddSkills(rows, fighter, true);
  rows.push_back({"",
                  {},
                  {},
                  "",
                  {{"Fill skills", [=] { FillSkills(*fighter); }},
                   {"Clear skills",
                    [=] {
                      fighter->activeSkills.clear();
                      fighter->passiveSkills.clear();
                    }},
                   {"New equipment", [=] { Dress(*fighter); }},
                   {"Whole record", [=] { Panel::Open(RecordForm::Page(fighter->name, Place::Of(fighter))); }},
                   {"Remove", [=] {
                      ThePlayer::Game().RemoveFighter(fighter);
                      Panel::Back();
                    }}}});
  return rows;
}

PANEL("Gladiators") {
  std::vector<Panel::Row> rows;
  for (auto& fighter : ThePlayer::Game().fighters) {
    std::string name = fighter->type == FighterTypes::HERO ? Words::Key(fighter->name).Get() : fighter->name;
    std::string about = EnumName(fighter->type) + ", " + EnumName(fighter->rarity) + ", " +
                        FighterLevels::GetReadableRankAndMetaLevel(fighter->GetMetaLevel(false)) + ", power " +
                        std::to_string(fighter->power);
    rows.push_back(
        {name, [about] { return about; }, {}, "", {{"Open", [=, fighter = fighter] {
                                                      Panel::Open({name, [=] { return GladiatorRows(fighter); }});
                                                    }}}});
  }
  return rows;
}
}  // namespace
