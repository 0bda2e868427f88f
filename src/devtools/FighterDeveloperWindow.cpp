/*
 * Builds the page on which a developer changes one gladiator, and carries out what is chosen
 * there. Most controls write straight into the shared record, but rank, level and ascension are
 * first kept in the window and take effect together when "Change level" is pressed. That rebuilds
 * experience and unlocks, and the unlocks in turn decide which slots are open and how far "Fill"
 * raises the skills, so levels come before skills. The rows' callbacks hold the window through
 * shared_from_this, so it has to be owned by a shared pointer, as Open does.
 */
#include "devtools/FighterDeveloperWindow.h"

#include "core/experience/ExperienceModuleGeneric.h"
#include "devtools/RecordForm.h"
#include "devtools/Stand.h"
#include "devtools/ThePlayer.h"
#include "devtools/WeaponInfoPanel.h"
#include "engine/base/log.h"
#include "engine/ui/words.h"
#include "rules/city/CityManager.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/FighterSettings.h"
#include "windows/common/thumbnails/Thumbnail.h"
#include "windows/looks/CustomizationWindow.h"

namespace {
// A count: metalevels start at 0, so the highest is one less.
constexpr int MOST_LEVELS = FighterData::LEVELS_PER_RANK * FighterData::MAX_RANKS_PLAYER;

std::vector<std::string> Numbers(int count) {
  std::vector<std::string> all;
  for (int i = 1; i <= count; ++i) all.push_back(std::to_string(i));
  return all;
}

// As people count, from 1.
Panel::Row Dropdown(const char* label, const char* name, int count, std::function<int()> get,
                    std::function<void(int)> set) {
  // The callbacks work with values from 0 while the list shows them from 1: choosing "3" stores 2,
  // and a stored 2 is shown as "3".
  return Panel::Choice(
      label, name, [get] { return std::to_string(get() + 1); }, [count] { return Numbers(count); },
      [set](const std::string& number) { set(std::stoi(number) - 1); });
}
}  // namespace

// The three choices start from the record, so pressing "Change level" without choosing anything
// applies the level he already has.
FighterDeveloperWindow::FighterDeveloperWindow(Gladiator fighter)
    : MyFighterData(std::move(fighter)),
      rankDropdown(MyFighterData->GetCurrentRank(false)),
      levelDropdown(MyFighterData->GetRelativeLevel(false)),
      ascensionDropDown(MyFighterData->heroAscensionLevel) {}

void FighterDeveloperWindow::Open(const Gladiator& fighter) {
  // The page's callback holds this one window, so choices not yet applied survive each rebuilding
  // of the rows.
  auto window = std::make_shared<FighterDeveloperWindow>(fighter);
  auto showModel = [fighter](Image& in) {
    Stand::Show(in, {&FighterModels::InstantiateFighter(fighter, true, nullptr,
                                                        {FIGHTER_PREFABS::VISUAL, FIGHTER_PREFABS::CITY})});
  };
  Panel::Open({NameOf(*fighter), [window] { return window->Rows(); }, showModel});
}

Panel::Button FighterDeveloperWindow::OpenButton(const Gladiator& fighter) {
  return {"Open", [fighter] { Open(fighter); }, "openFighterDeveloperWindow"};
}

std::string FighterDeveloperWindow::NameOf(const FighterData& fighter) {
  // A hero's name is a key into the words, while other gladiators carry theirs as plain text.
  return fighter.type == FighterTypes::HERO ? Words::Key(fighter.name).Get() : fighter.name;
}

std::function<void(Thumbnail&)> FighterDeveloperWindow::PictureOf(const Gladiator& fighter) {
  return [fighter](Thumbnail& place) { FighterThumbnailsDrawerHelper::DrawThumbnail(place, fighter, "Developer"); };
}

// ---- What is done to him

void FighterDeveloperWindow::ChangeFighterLevel(FighterData& fighter, int rank, int level) {
  // Rank and level both count from 0 here. If a rank had 10 levels, rank 2 and level 3 would give
  // 23. Anything outside the player's range is drawn to its nearest end.
  int metaLevel = std::clamp(level + rank * FighterData::LEVELS_PER_RANK, 0, MOST_LEVELS - 1);
  Log::Info("New Rank: {0} Level: {1} Metalevel: {2}", rank, level, metaLevel);
  bool isHero = fighter.type == FighterTypes::HERO;
  fighter.lvlData = FighterLevels::GetLevelDataFromMetaLevel(metaLevel);
  fighter.heroNumberOfPackagesPayed = 0;
  // Heroes have a curve of their own. The experience is taken from it for the new level, so that
  // the record does not hold a level and a total that contradict each other.
  auto* curve = isHero ? FighterExperience::ExpModuleHero() : FighterExperience::ExpModule();
  fighter.totalExperience = int(curve->GetLevelTotalExp(metaLevel));
  // Starting from nothing is what makes a lower level take unlocks away again; the loop can only
  // add or raise.
  fighter.unlocks.clear();
  // Runs upwards and includes the level reached, so the later value of an unlock is applied over
  // the earlier one.
  for (int reached = 0; reached <= metaLevel; ++reached)
    for (auto& unlock : FighterUnlockTables::GetUnlocks(fighter.initialRank, reached, isHero)) {
      Log::Info("Add Or Upgrade Unlock: {0} Lvl {1}", EnumName(unlock.unlockType), unlock.value);
      fighter.AddOrUpgradeUnlock(unlock.unlockType, unlock.value);
    }
  // Last, when level and unlocks are final.
  FighterManager::RefreshPower(fighter);
}

// Brings one slot up to its unlock: a skill already there is raised if it is too low and never
// lowered, and an empty place gets a random one.
void FighterDeveloperWindow::FixSkill(FighterData& fighter, int unlockLevel, int skillIndex, bool passive) {
  if (auto known = fighter.GetSkillAtIndex(skillIndex, passive)) {
    int level = fighter.GetSkillLevel(*known, passive, false);
    if (level >= unlockLevel) return;
    Log::Info("Fixing skill level for skill: {0} Current Lvl: {1} Correct Lvl: {2}", *known, level, unlockLevel);
    return fighter.LevelUpSkill(*known, passive, unlockLevel);
  }
  Log::Info("The fighter {0} needs a skill of level {1} passive? {2}", fighter.name, unlockLevel, passive);
  // Only the first skill drawn is used. If none is on offer, the slot stays empty and nothing is
  // reported.
  auto drawn = FighterManager::Instance().skills.GetRandomSkills(passive, fighter, 2, false);
  if (drawn.empty()) return;
  // The index is not passed on, so it is AddNewSkill that decides where the skill goes.
  fighter.AddNewSkill(drawn[0]->name, passive, unlockLevel);
  Log::Info("Skill {0} Skill Index: {1}. Lvl: {2} Passive? {3}", drawn[0]->name, skillIndex, unlockLevel, passive);
}

void FighterDeveloperWindow::FillSkills(FighterData& fighter) {
  // Active and passive skills are numbered separately, each from 0. Lower places come first, so
  // that they are filled before the higher ones.
  constexpr std::tuple<UnlockTypes, int, bool> SLOTS[] = {{UnlockTypes::ActiveSkill1, 0, false},
                                                          {UnlockTypes::ActiveSkill2, 1, false},
                                                          {UnlockTypes::PassiveSkill1, 0, true},
                                                          {UnlockTypes::PassiveSkill2, 1, true},
                                                          {UnlockTypes::PassiveSkill3, 2, true}};
  for (auto [slot, index, passive] : SLOTS)
    if (int level = fighter.GetUnlockLevel(slot); level >= 0) FixSkill(fighter, level, index, passive);
}

void FighterDeveloperWindow::ChangeLevel() {
  // Done before the level, because the change of level ends by working out the power, which should
  // see the new ascension.
  if (IsHero()) MyFighterData->ModifyHeroAscensionLevel(ascensionDropDown);  // kept within what heroes can reach
  ChangeFighterLevel(*MyFighterData, rankDropdown, levelDropdown);
}

// The unlocks stay, so "Fill" can draw new skills for the same slots afterwards.
void FighterDeveloperWindow::ClearSkills() {
  MyFighterData->activeSkills.clear();
  MyFighterData->passiveSkills.clear();
}

void FighterDeveloperWindow::FillItems() {
  MyFighterData->InitializeInventory();
  FighterCustomization::Customization wanted;
  wanted.removeVisualPrefabsBecauseOfRarity = true;
  FighterManager::Instance().customization.RandomCustomizationForFighterData(*MyFighterData, wanted);
}

// In his city neither a house nor a defence of the league goes on with him.
void FighterDeveloperWindow::Remove(const Gladiator& fighter) {
  // A spectator looks at somebody else's city, so it is left out then.
  CityManager* city = CurrentGame::isSpectator ? nullptr : CityManager::Instance;
  // A gladiator found in the city leaves by way of its own sale and the line below is not reached;
  // without a city, or if he is not in it, he is taken from the game directly.
  if (CityFighter* atHome = city ? city->gladiators.FindGladiator(fighter->id) : nullptr)
    return city->gladiators.SellGladiator(*atHome, true);
  ThePlayer::Game().RemoveFighter(fighter);
}

// ---- The page

void FighterDeveloperWindow::AddText(std::vector<Panel::Row>& rows) {
  Gladiator fighter = MyFighterData;
  // Runs each time the rows are built, which is why setters such as those for rarity and training
  // need not do it themselves.
  FighterManager::RefreshPower(*fighter);  // whatever has been done to him
  rows.push_back(
      {.label = FighterLevels::GetReadableRankAndMetaLevel(fighter->GetMetaLevel(false)),
       .value = [fighter] { return "Power " + std::to_string(fighter->power); },
       .buttons = {{"Looks", [fighter] { QevWindow::Of<CustomizationWindow>().OpenWithFighter(fighter, false); }},
                   {"Whole record", [fighter] { Panel::Open(RecordForm::Page(fighter->name, Place::Of(fighter))); }}},
       .name = "powerLabel"});
  if (IsHero()) return;
  std::string pending = "Pending: NO";
  const auto* skills = ThePlayer::Game().GetPendingSkills(fighter->id);
  // The list may be missing or empty, and both read "NO". All pending skills share one level,
  // which is therefore repeated after each name.
  if (skills && !skills->empty()) {
    pending = "Pending: ";
    for (const std::string& skill : *skills)
      pending += " " + skill + " " + std::to_string(ThePlayer::Game().pendingSkillsLevel);
  }
  rows.push_back({.label = "Rarity " + std::to_string(int(fighter->rarity) + 1),
                  .value = [pending] { return pending; },
                  .name = "pendingSkills"});
  rows.push_back(RecordForm::FieldRow(Place::Of(fighter), "name", "Name"));
  rows.back().name = "fighterName";
}

// The row grows with the slot: a locked one has only its label, an open one gets "Items", and one
// that holds something gets a picture and the item's own button too.
Panel::Row FighterDeveloperWindow::ConfigureSlotButton(SlotType slot, bool isOpen) const {
  Gladiator fighter = MyFighterData;
  auto item = fighter->GetItem(slot);
  Panel::Row row{EnumName(slot), [=] {
                   // Shows the part after the last slash: "a/b/Sword" reads "Sword". Without a
                   // slash, rfind gives npos, adding 1 wraps to 0, and the whole path is shown.
                   return !isOpen ? "locked" : item ? item->objPath.substr(item->objPath.rfind('/') + 1) : "nothing";
                 }};
  if (!isOpen) return row;
  row.buttons = {{"Items", [=] { Panel::Open(ItemsDeveloperWindow{fighter, slot}.Page()); }}};
  if (!item) return row;
  row.picture = ItemsDeveloperWindow::PictureOf(item->objPath);
  row.buttons.push_back(WeaponsDeveloper{item}.Button());
  return row;
}

void FighterDeveloperWindow::ConfigureWeaponsSlotsAndSkills(std::vector<Panel::Row>& rows) {
  const FighterData& fighter = *MyFighterData;
  // One unlock covers both utility slots: level 0 opens the first, level 1 the second as well, and
  // a negative level neither.
  int utilities = fighter.GetUnlockLevel(UnlockTypes::UtilSlot);
  const std::pair<SlotType, bool> SLOTS[] = {{SlotType::RightWeapon, true},
                                             {SlotType::LeftWeapon, fighter.type == FighterTypes::SWORD_SHIELD},
                                             {SlotType::Head, fighter.HasUnlock(UnlockTypes::Helmet)},
                                             {SlotType::Utility1, utilities >= 0},
                                             {SlotType::Utility2, utilities >= 1}};
  if (!IsHero())
    for (auto [slot, isOpen] : SLOTS) rows.push_back(ConfigureSlotButton(slot, isOpen));
  for (UnlockTypes slot : {UnlockTypes::ActiveSkill1, UnlockTypes::ActiveSkill2, UnlockTypes::PassiveSkill1,
                           UnlockTypes::PassiveSkill2, UnlockTypes::PassiveSkill3})
    rows.push_back(SkillDevelopmentInfo{MyFighterData, slot, !IsHero()}.Row());
  auto self = shared_from_this();
  // Heroes can have their skills raised but not cleared, and their button goes by another name.
  Panel::Row all{"All skills", {}, {{"Fill", [self] { FillSkills(*self->MyFighterData); }, "fillSkills"}}};
  if (IsHero())
    all.buttons[0].name = "setSkillsLevel";
  else
    all.buttons.push_back({"Clear", [self] { self->ClearSkills(); }, "clearSkills"});
  rows.push_back(all);
  if (!IsHero()) rows.push_back({"All items", {}, {{"Fill", [self] { self->FillItems(); }, "fillItems"}}});
}

void FighterDeveloperWindow::AddLevels(std::vector<Panel::Row>& rows) {
  auto self = shared_from_this();
  // Sets only the window's field named by the member pointer; the record is untouched until
  // "Change level".
  auto choice = [&](const char* label, const char* name, int count, int FighterDeveloperWindow::*field) {
    rows.push_back(Dropdown(
        label, name, count, [self, field] { return (*self).*field; },
        [self, field](int value) { (*self).*field = value; }));
  };
  choice("Rank", "rankDropdown", FighterData::MAX_RANKS_PLAYER, &FighterDeveloperWindow::rankDropdown);
  choice("Level", "levelDropdown", FighterData::LEVELS_PER_RANK, &FighterDeveloperWindow::levelDropdown);
  if (IsHero())
    choice("Ascension", "ascensionDropDown", FighterData::MAX_HERO_ASCENSION_LEVEL,
           &FighterDeveloperWindow::ascensionDropDown);
  // Goes on whichever row was added last, Ascension for heroes and Level for the others, so no row
  // may be put in between.
  rows.back().buttons.push_back({"Change level", [self] { self->ChangeLevel(); }, "changeLevelButton"});
  // Written to the record at once. The unlocks depend on it, however, and follow only with the
  // next change of level.
  rows.push_back(Dropdown(
      "Initial rank", "initialRankDropDown", FighterData::MAX_RANKS_PLAYER,
      [self] { return self->MyFighterData->initialRank; },
      [self](int rank) { self->MyFighterData->initialRank = rank; }));
  if (IsHero()) return;
  // The choices 1 to 5 stand for the stored values 0 to 4.
  rows.push_back(Dropdown(
      "Rarity", "rarityDropdown", 5, [self] { return int(self->MyFighterData->rarity); },
      [self](int rarity) { self->MyFighterData->rarity = Rarity(rarity); }));
}

void FighterDeveloperWindow::AddBars(std::vector<Panel::Row>& rows) {
  Gladiator fighter = MyFighterData;
  auto percent = [](float share) { return std::to_string(int(std::lround(share * 100))) + "%"; };
  int most = FighterSettings::Get().maxTraining;
  rows.push_back({.label = "Health",
                  .value = [=] { return percent(fighter->normalizedHealth); },
                  .name = "healthBar",
                  .range = {.get = [fighter] { return fighter->normalizedHealth; },
                            .set = [fighter](float health) { fighter->normalizedHealth = health; }}});
  rows.push_back({.label = "Training",
                  .value = [fighter] { return std::to_string(fighter->training); },
                  .name = "trainingBar",
                  .range = {0, float(most), most + 1, [fighter] { return float(fighter->training); },
                            [fighter](float training) {
                              fighter->training = int(training);
                              FighterLevels::ResetTrainingLost(*fighter);
                            }}});
  rows.push_back({.label = "Experience within the level",
                  .value = [=] { return percent(FighterExperience::GetExpProgress(*fighter)); },
                  .name = "xpBar",
                  .range = {.get = [fighter] { return FighterExperience::GetExpProgress(*fighter); },
                            .set =
                                [fighter](float share) {
                                  // Sets the share of the present metalevel and not the total, so
                                  // 0.5 reads back as 50%.
                                  FighterExperience::SetCurrentMetalevelXPToLevelPercentaje(*fighter, share);
                                }}});
}

std::vector<Panel::Row> FighterDeveloperWindow::Rows() {
  std::vector<Panel::Row> rows;
  // First, because it refreshes the power for everything shown below.
  AddText(rows);
  ConfigureWeaponsSlotsAndSkills(rows);
  AddLevels(rows);
  AddBars(rows);
  rows.push_back({"This gladiator",
                  {},
                  {{"Remove",
                    [fighter = MyFighterData] {
                      Remove(fighter);
                      // The page would otherwise go on showing somebody who has left the game. The
                      // button's own handle keeps his record alive until then.
                      Panel::Back();
                    },
                    "removeFighterButton"}}});
  return rows;
}
