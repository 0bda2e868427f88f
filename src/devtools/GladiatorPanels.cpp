// The school: who is there, who could come, and the heroes.
#include "devtools/FighterDeveloperWindow.h"
#include "devtools/RecordForm.h"
#include "devtools/ThePlayer.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/ui/words.h"
#include "rules/analytics/EventTracker.h"
#include "rules/city/CityManager.h"
#include "rules/city/buildings/GladiatorResidence.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/gladiators/heroes/HeroFightersUnlocks.h"
#include "windows/gladiators/hiring/PreviewGladiatorWindow.h"

namespace {
// Builds three panels over the player's fighters: one that makes a new gladiator, one that lists
// those he has, and one with a card per hero. The first keeps its choices in a single shared
// NewGladiator, which the class, looks and rarity controls change and the add buttons read. Adding
// needs a free bed, then generates a fighter, sets his level, fills his skills and saves. The
// other two turn fighters into rows and leave changes to FighterDeveloperWindow. Heroes take no
// bed and are left out of the gladiator list.
struct NewGladiator {
  FighterTypes type = FighterTypes::SWORD_SHIELD;
  std::string looks;  // none: any of that class
  Rarity rarity = Rarity::R1;
  DESCRIBED(NewGladiator)
};
DESCRIBE(NewGladiator) { FIELDS(type, looks, rarity); }

// Keeps the order of AllLooks, so at(0) of the result is the first available look of the class. A
// class without one gives an empty list, on which at(0) throws.
std::vector<std::string> LooksOf(FighterTypes type) {
  std::vector<std::string> names;
  for (const CharacterInfo* look : FighterClasses::AllLooks())
    if (look->gladiatorType == type && !look->notAvailable) names.push_back(look->visualPrefab);
  return names;
}

// Made on the first call, so the looks are not read before a panel or button asks. Callers get a
// pointer to the same object, so a choice made in one button shows in the others.
std::shared_ptr<NewGladiator> TheNewOne() {
  static auto wanted = std::make_shared<NewGladiator>(NewGladiator{.looks = LooksOf(FighterTypes::SWORD_SHIELD).at(0)});
  return wanted;
}

// Levels of a building count from 1 but the residence is asked from 0: one at level 3 asks for
// entry 2. Without the template, or with no residence above level 0, the answer is 0.
int Beds() {
  auto* residence = dynamic_cast<GladiatorResidence*>(CityConstruction::FindTemplate("GladiatorResidence"));
  for (auto& [id, building] : ThePlayer::Game().buildings)
    if (residence && building->originalPrefab == "GladiatorResidence" && building->level > 0)
      return residence->GetMaxGladiatorsAllowed(building->level - 1);
  return 0;
}

// Never negative: with 5 beds and 7 gladiators who are not heroes it gives 0, so callers can
// compare with 0 or count down from it.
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
  // The three prefabs are taken together from one look, so that they fit each other. If no
  // available look bears the wanted name, those that the generator gave him stay.
  for (const CharacterInfo* look : FighterClasses::AllLooks())
    if (!look->notAvailable && look->visualPrefab == wanted.looks) {
      fighter->visualPrefab = look->visualPrefab;
      fighter->cityPrefab = look->cityPrefab;
      fighter->combatPrefab = look->combatPrefab;
    }
  // The level comes before the skills, because FillSkills goes by the slots that are open and the
  // level decides the unlocks.
  FighterDeveloperWindow::ChangeFighterLevel(*fighter, 0, 0);
  FighterDeveloperWindow::FillSkills(*fighter);
  if (EventTracker::Instance) EventTracker::Instance->AnalyticsData.RegisterFighterLevelUpDate(fighter->id);
  game.AddFighter(fighter);
  if (CityManager* city = CityManager::Instance; city && !CurrentGame::isSpectator)
    city->gladiators.AddGladiator(fighter, false);  // the yards list him
  ThePlayer::Save();
}

// One for each bed that is free, of any class but the heaviest.
void AddAllRandomFighers() {
  Log::Info("[AddAllRandomFighers] residences: {0}",
            CityConstruction::FindTemplate("GladiatorResidence") ? "NOT NULL" : "null");
  constexpr FighterTypes ANY[] = {FighterTypes::SWORD_SHIELD, FighterTypes::DUAL_WEAPON, FighterTypes::SPEAR};
  // The free beds are counted once, and each round fills one: 3 free beds make 3 gladiators.
  // Rarity comes from the form, while its class and looks are passed over.
  for (int free = FreeBeds(); free > 0; --free)
    AddFighter({ANY[Random::General().Range(0, 3)], "", TheNewOne()->rarity});
}

// The looks change along with the class, since a look of the former class would not fit a fighter
// of the new one.
void ChooseClass(FighterTypes type) {
  TheNewOne()->type = type;
  TheNewOne()->looks = LooksOf(type).at(0);
}

void ChooseLooks() {
  Panel::Choose("Looks", LooksOf(TheNewOne()->type), [](const std::string& name) { TheNewOne()->looks = name; });
}

// Values are given as functions that read the shared choice when called, so they follow what the
// buttons change. The class buttons copy their type, as they outlive the loop that makes them.
PANEL("New gladiator") {
  Panel::Row classes{"Class", [] { return EnumName(TheNewOne()->type); }};
  for (auto [label, type] :
       {std::pair("Sword and shield", FighterTypes::SWORD_SHIELD), std::pair("Dual weapon", FighterTypes::DUAL_WEAPON),
        std::pair("Spear", FighterTypes::SPEAR), std::pair("Two-handed", FighterTypes::TWO_HANDED)})
    classes.buttons.push_back({label, [type = type] { ChooseClass(type); }});
  Panel::Row rarity = RecordForm::FieldRow(Place::Of(TheNewOne()), "rarity", "Rarity");
  return {classes,
          {"Looks", [] { return TheNewOne()->looks; }, {{"Choose", ChooseLooks, "visualAspects"}}},
          rarity,
          {"Free beds",
           [] { return std::to_string(FreeBeds()) + " of " + std::to_string(Beds()); },
           {{"Add gladiator", [] { AddFighter(*TheNewOne()); }, "AddFighter"},
            {"Fill all", AddAllRandomFighers, "AddAllRandomFighers"}}}};
}

// Power is refreshed before the text is put together, since the text quotes it. The text is then
// fixed in the row and changes only when the row is built again.
struct FighterDeveloperInfo {
  std::shared_ptr<FighterData> fighter;
  Panel::Row Row() const {
    FighterManager::RefreshPower(*fighter);
    std::string about = Log::Fill("{0}  {1}, {2}, power {3}",
                                  {FighterLevels::GetReadableRankAndMetaLevel(fighter->GetMetaLevel(false)),
                                   EnumName(fighter->type), EnumName(fighter->rarity), std::to_string(fighter->power)});
    return {.label = FighterDeveloperWindow::NameOf(*fighter),
            .value = [about] { return about; },
            .buttons = {FighterDeveloperWindow::OpenButton(fighter)},
            .picture = FighterDeveloperWindow::PictureOf(fighter),
            .name = "levelAndRank"};
  }
};

PANEL("Gladiators") {
  std::vector<Panel::Row> rows;
  for (auto& fighter : ThePlayer::Game().fighters)
    if (fighter->type != FighterTypes::HERO) rows.push_back(FighterDeveloperInfo{fighter}.Row());
  if (rows.empty()) rows.push_back({"The school is empty"});
  return rows;
}

// A card for each; those of the player can be changed like any gladiator.
struct DeveloperHeroesPanel {
  static std::vector<Panel::Row> Initialize() {
    std::vector<Panel::Row> rows;
    for (const HeroFigtherSO* hero : HeroFightersUnlocks::Get().heroes) {
      Panel::Row row{Words::Key(hero->GetName()).Get(),
                     [hero] { return std::string(hero->isUnlocked() ? "unlocked" : "locked"); }};
      row.picture = [hero](Thumbnail& place) {
        PreviewGladiatorWindow::DrawExample(place, PreviewGladiatorWindow::MakeExample(*hero), "HERO");
      };
      // A hero is the player's own if a fighter of type HERO bears the same name key. His row then
      // gets the button to open him and his real picture in place of the example.
      for (auto& fighter : ThePlayer::Game().fighters)
        if (fighter->type == FighterTypes::HERO && fighter->name == hero->GetName()) {
          row.buttons = {FighterDeveloperWindow::OpenButton(fighter)};
          row.picture = FighterDeveloperWindow::PictureOf(fighter);
        }
      // No buttons so far means that the loop found no such fighter, so unlocking is offered
      // instead.
      if (row.buttons.empty()) row.buttons = {{"Unlock", [hero] { hero->Unlock(); }}};
      rows.push_back(row);
    }
    return rows;
  }
};
const Panel::Entry heroes{"Heroes", DeveloperHeroesPanel::Initialize};
}  // namespace
