// Each gladiator, with all that can be changed about it.
#include "core/experience/ExperienceModuleGeneric.h"
#include "core/texts/LocalizationManager.h"
#include "devtools/RecordForm.h"
#include "devtools/Stand.h"
#include "devtools/ThePlayer.h"
#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "engine/base/random.h"
#include "engine/ui/words.h"
#include "rules/analytics/EventTracker.h"
#include "rules/city/CityConstruction.h"
#include "rules/city/buildings/GladiatorResidence.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/FighterSettings.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/gladiators/classes/FighterTypeUnlockSO.h"
#include "rules/gladiators/heroes/HeroFightersUnlocks.h"
#include "rules/items/QevEquipableItemManager.h"
#include "windows/common/thumbnails/Thumbnail.h"
#include "windows/looks/CustomizationWindow.h"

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
            for (const std::string& skill : passive ? look->availablePassiveSkills : look->availableActiveSkills) {
              const auto* known = FighterSkills::LoadSkill(skill, passive);
              if (!known || skill.find('_') != std::string::npos) continue;  // those are parts of others
              std::string about = known->GetLocalizedDescriptionWithValues(0);
              rows.push_back({Words::Key(known->nameKey).Get(),
                              [about] { return about; },
                              {{"Learn", [=] {
                                  int level = 0;
                                  if (!old.empty()) {
                                    level = fighter->GetSkillLevel(old, passive, false);
                                    fighter->RemoveSkill(old, passive);
                                  }
                                  if (fighter->SkillExist(skill, passive)) fighter->RemoveSkill(skill, passive);
                                  fighter->AddNewSkill(skill, passive, level);
                                  Panel::Back();
                                }}}});
              rows.back().icon = known->spriteIcon;
            }
            return rows;
          }};
}

void AddSkills(std::vector<Panel::Row>& rows, Gladiator fighter, bool passive) {
  for (auto& [skill, level] : fighter->GetSkillList(passive)) {
    const auto* known = FighterSkills::LoadSkill(skill, passive);
    Panel::Row row{(passive ? "Passive: " : "Active: ") +
                   (known ? Words::Key(known->nameKey).Get() : "ERROR LOADING SKILL: " + skill)};
    if (known) row.icon = known->spriteIcon;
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
  rows.push_back({"", {}, {{passive ? "New passive skill" : "New active skill", [=] {
                              Panel::Open(SkillChoice(fighter, passive, ""));
                            }}}});
}

std::function<void(Thumbnail&)> PictureOf(const std::string& itemPath) {
  return [itemPath](Thumbnail& place) { ItemThumbnailsDrawerHelper::DrawThumbnail(place, itemPath); };
}
std::function<void(Thumbnail&)> PictureOf(const Gladiator& fighter) {
  return [fighter](Thumbnail& place) { FighterThumbnailsDrawerHelper::DrawThumbnail(place, fighter, "Developer"); };
}

// All that fits there, the weakest first; into the hand, or into the armory.
Panel ItemChoice(Gladiator fighter, SlotType slot) {
  return {EnumName(slot), [=] {
            auto& all = QevEquipableItemManager::Instance();
            bool isWeapon = slot == SlotType::LeftWeapon || slot == SlotType::RightWeapon;
            auto items = isWeapon                 ? all.GetWeapons(fighter->type, slot)
                         : slot == SlotType::Head ? all.GetHelmets(fighter->type)
                                                  : all.GetUtils(fighter->type, slot);
            std::stable_sort(items.begin(), items.end(), [](auto* a, auto* b) {
              return std::pair(a->GetLootMetalevel(), a->GetRarity()) <
                     std::pair(b->GetLootMetalevel(), b->GetRarity());
            });
            std::vector<Panel::Row> rows{{"", {}, {{"Nothing", [=] {
                                                      if (auto old = fighter->GetItem(slot)) fighter->RemoveItem(old);
                                                      Panel::Back();
                                                    }}}}};
            for (auto* item : items) {
              const EquipableItemDefinition& info = item->equipmentInfo;
              std::string about =
                  Log::Fill("{0} LootLevel: {1} {2}", {FighterLevels::GetReadableRankAndMetaLevel(info.metalevel),
                                                       std::to_string(info.lootMetalevel), EnumName(info.rarity)});
              for (const std::string& stat : SerializableFighterStatModifier::ToTexts(info.stats)) about += ", " + stat;
              rows.push_back({info.GetLocalizedName() + " --- " + item->name,
                              [about] { return about; },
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
              rows.back().picture = PictureOf(item->InfoPrefabPath());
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
    if (auto item = fighter->GetItem(slot)) {
      row.picture = PictureOf(item->objPath);
      row.buttons.push_back({"Forge", [=] { Panel::Open(RecordForm::Page(EnumName(slot), Place::Of(item))); }});
    }
    rows.push_back(row);
  }
}

// A hero's name is the key of a text.
std::string NameOf(const FighterData& fighter) {
  return fighter.type == FighterTypes::HERO ? Words::Key(fighter.name).Get() : fighter.name;
}

std::string SkillChoicesOf(const FighterData& fighter) {
  const auto* skills = ThePlayer::Game().GetPendingSkills(fighter.id);
  if (!skills || skills->empty()) return "Pending: NO";
  std::string all = "Pending:";
  for (const std::string& skill : *skills) all += " " + skill;
  return all;
}

std::vector<Panel::Row> GladiatorRows(Gladiator fighter) {
  Place place = Place::Of(fighter);
  bool isHero = fighter->type == FighterTypes::HERO;
  std::vector<Panel::Row> rows{{NameOf(*fighter), [=] { return SkillChoicesOf(*fighter); }}};
  rows[0].buttons = {{"Looks", [=] { QevWindow::Of<CustomizationWindow>().OpenWithFighter(fighter, false); }},
                     {"Whole record", [=] { Panel::Open(RecordForm::Page(fighter->name, Place::Of(fighter))); }}};
  if (!isHero) rows.push_back(RecordForm::FieldRow(place, "name", "Name"));
  rows.push_back({"Level, " + FighterLevels::GetReadableRankAndMetaLevel(fighter->GetMetaLevel(false)),
                  [=] { return std::to_string(fighter->GetMetaLevel(true)); },
                  {},
                  [=](const std::string& text) {
                    int level;
                    if (!ReadNumber(text, level) || level < 1 || level > MOST_LEVELS)
                      throw Cheats::Fault{"levels go from 1 to " + std::to_string(MOST_LEVELS)};
                    SetLevel(*fighter, level - 1);
                  }});
  rows.push_back({"Power", [=] { return std::to_string(fighter->power); }});
  rows.push_back(RecordForm::FieldRow(place, "totalExperience", "Experience"));
  rows.push_back(RecordForm::FieldRow(place, "normalizedHealth", "Health, 0 to 1"));
  rows.push_back({"Training",
                  [=] { return std::to_string(fighter->training); },
                  {},
                  [=](const std::string& text) {
                    int training, most = FighterSettings::Get().maxTraining;
                    if (!ReadNumber(text, training) || training < 0 || training > most)
                      throw Cheats::Fault{"training goes from 0 to " + std::to_string(most)};
                    fighter->training = training;
                    FighterLevels::ResetTrainingLost(*fighter);
                  }});
  if (isHero) {
    rows.push_back({"Ascension",
                    [=] { return std::to_string(fighter->heroAscensionLevel); },
                    {},
                    [=](const std::string& text) {
                      int level;
                      if (!ReadNumber(text, level)) throw Cheats::Fault{"that is no number"};
                      fighter->ModifyHeroAscensionLevel(level);  // kept within what heroes can reach
                      FighterManager::RefreshPower(*fighter);
                    }});
  } else {
    rows.push_back(RecordForm::FieldRow(place, "initialRank", "Rank at the start"));
    rows.push_back(RecordForm::FieldRow(place, "rarity", "Rarity"));
    AddItems(rows, fighter);
  }
  AddSkills(rows, fighter, false);
  AddSkills(rows, fighter, true);
  rows.push_back({"",
                  {},
                  {{"Fill skills", [=] { FillSkills(*fighter); }},
                   {"Clear skills",
                    [=] {
                      fighter->activeSkills.clear();
                      fighter->passiveSkills.clear();
                    }},
                   {"New equipment", [=] { Dress(*fighter); }},
                   {"Remove", [=] {
                      ThePlayer::Game().RemoveFighter(fighter);
                      Panel::Back();
                    }}}});
  return rows;
}

Panel::Button OpensGladiator(const Gladiator& fighter) {
  auto model = [=](Image& in) {
    Stand::Show(in, {&FighterModels::InstantiateFighter(fighter, true, nullptr,
                                                        {FIGHTER_PREFABS::VISUAL, FIGHTER_PREFABS::CITY})});
  };
  return {"Open", [=] { Panel::Open({NameOf(*fighter), [=] { return GladiatorRows(fighter); }, model}); }};
}

struct NewGladiator {
  FighterTypes type = FighterTypes::SWORD_SHIELD;
  std::string looks;  // none: any of that class
  Rarity rarity = Rarity::R1;
  DESCRIBED(NewGladiator)
};
DESCRIBE(NewGladiator) { FIELDS(type, looks, rarity); }
std::shared_ptr<NewGladiator> TheNewOne() {
  static auto wanted = std::make_shared<NewGladiator>();
  return wanted;
}

int Beds() {
  auto* residence = dynamic_cast<GladiatorResidence*>(CityConstruction::FindTemplate("GladiatorResidence"));
  for (auto& [id, building] : ThePlayer::Game().buildings)
    if (residence && building->originalPrefab == "GladiatorResidence" && building->level > 0)
      return residence->GetMaxGladiatorsAllowed(building->level - 1);
  return 0;
}

int FreeBeds() {
  auto& own = ThePlayer::Game().fighters;
  auto needsBed = [](auto& fighter) { return fighter->type != FighterTypes::HERO; };
  return std::max(0, Beds() - int(std::count_if(own.begin(), own.end(), needsBed)));
}

// A beginner, as his statue would have given him, if there is a bed.
void AddFighter(const NewGladiator& wanted) {
  GameData& game = ThePlayer::Game();
  if (FreeBeds() == 0) throw Cheats::Fault{"[ERROR] Not enough space in Residence for add new gladiator"};
  auto fighter = FighterManager::Instance().bots.GenerateAIFighterData(wanted.type, 0, {100}, nullptr, false);
  fighter->initialRank = 0;
  fighter->rarity = wanted.rarity;
  for (const CharacterInfo* look : FighterClasses::AllLooks())
    if (look->visualPrefab == wanted.looks) {
      fighter->visualPrefab = look->visualPrefab;
      fighter->cityPrefab = look->cityPrefab;
      fighter->combatPrefab = look->combatPrefab;
    }
  SetLevel(*fighter, 0);
  FillSkills(*fighter);
  if (EventTracker::Instance) EventTracker::Instance->AnalyticsData.RegisterFighterLevelUpDate(fighter->id);
  game.AddFighter(fighter);
  ThePlayer::Save();
}

void ChooseClass(FighterTypes type) {
  TheNewOne()->type = type;
  TheNewOne()->looks.clear();
}

void ChooseLooks() {
  std::vector<std::string> names;
  for (const CharacterInfo* look : FighterClasses::AllLooks())
    if (look->gladiatorType == TheNewOne()->type && !look->notAvailable) names.push_back(look->visualPrefab);
  Panel::Choose("Looks", names, [](const std::string& name) { TheNewOne()->looks = name; });
}

PANEL("New gladiator") {
  Panel::Row classes{"Class", [] { return EnumName(TheNewOne()->type); }};
  for (auto [label, type] :
       {std::pair("Shield", FighterTypes::SWORD_SHIELD), std::pair("Dual", FighterTypes::DUAL_WEAPON),
        std::pair("Spear", FighterTypes::SPEAR), std::pair("Two hands", FighterTypes::TWO_HANDED)})
    classes.buttons.push_back({label, [type = type] { ChooseClass(type); }});
  return {
      classes,
      {"Looks", [] { return TheNewOne()->looks.empty() ? "any" : TheNewOne()->looks; }, {{"Other", ChooseLooks}}},
      RecordForm::FieldRow(Place::Of(TheNewOne()), "rarity", "Rarity"),
      {"Free beds",
       [] { return std::to_string(FreeBeds()) + " of " + std::to_string(Beds()); },
       {{"Add", [] { AddFighter(*TheNewOne()); }},
        {"Fill all", [] {
           constexpr FighterTypes ANY[] = {FighterTypes::SWORD_SHIELD, FighterTypes::DUAL_WEAPON, FighterTypes::SPEAR};
           for (int free = FreeBeds(); free > 0; --free) AddFighter({ANY[Random::General().Range(0, 3)]});
         }}}}};
}

PANEL("Gladiators") {
  std::vector<Panel::Row> rows;
  for (auto& fighter : ThePlayer::Game().fighters) {
    std::string about =
        Log::Fill("Rk: {0}  Lvl: {1}  {2}, {3}, power {4}",
                  {std::to_string(fighter->GetCurrentRank(true)), std::to_string(fighter->GetRelativeLevel(true)),
                   EnumName(fighter->type), EnumName(fighter->rarity), std::to_string(fighter->power)});
    rows.push_back({NameOf(*fighter), [about] { return about; }, {OpensGladiator(fighter)}});
    rows.back().picture = PictureOf(fighter);
  }
  return rows;
}

// Which looks recruits may have by now, and the heroes.
PANEL("Classes and heroes") {
  std::vector<Panel::Row> rows;
  const auto& table = FighterTypeUnlockSO::Get();
  for (auto& group : table.unlockGroups) {
    std::string state = group.comingSoon                        ? "coming soon"
                        : table.IsTypeUnlock(group.unlockGroup) ? "unlocked"
                        : group.hqLevel == table.NEVER          ? "for sale"
                                                                : "headquarters " + std::to_string(group.hqLevel);
    Panel::Row row{EnumName(group.unlockGroup), [state] { return state; }};
    if (!table.IsTypeUnlock(group.unlockGroup))
      row.buttons = {{"Unlock", [group = group.unlockGroup] { FighterTypeUnlockSO::Get().UnlockByInApp(group); }}};
    rows.push_back(row);
  }
  for (const HeroFigtherSO* hero : HeroFightersUnlocks::Get().heroes) {
    Panel::Row row{Words::Key(hero->GetName()).Get(),
                   [hero] { return std::string(hero->isUnlocked() ? "yours" : "hero"); }};
    for (auto& fighter : ThePlayer::Game().fighters)
      if (fighter->type == FighterTypes::HERO && fighter->name == hero->GetName())
        row.buttons = {OpensGladiator(fighter)};
    if (row.buttons.empty()) row.buttons = {{"Unlock", [hero] { hero->Unlock(); }}};
    rows.push_back(row);
  }
  return rows;
}
}  // namespace
