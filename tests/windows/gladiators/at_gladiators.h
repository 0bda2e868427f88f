/*
 * Gives the tests of the gladiators' windows a running game that has reached the city, with
 * helpers that set up the player's data and others that press and read the screen. The setting up
 * goes straight into the data or the city, while Do and Press act as a player would.
 * RaiseHeadquarters empties the list of buildings, so it has to come before BuildHouse.
 */
#pragma once
#include <filesystem>

#include "app/ScriptPlayer.h"
#include "core/texts/LocalizationManager.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/ui/check.h"
#include "rules/city/CityManager.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/items/QevEquipableItemManager.h"
#include "support/running_game.h"
#include "windows/common/QevWindow.h"
#include "windows/gladiators/fighter/FighterWindow.h"

// A player in the city with some gladiators; everything is done on the screen.
class AtGladiators : public RunningGame {
 protected:
  using Gladiator = std::shared_ptr<FighterData>;
  // The folder is removed before the game starts, so nothing saved by an earlier test is loaded.
  // The gladiators can only be cleared once the city is reached, as the player's data is there by
  // then, and afterwards a test has just those that it makes itself.
  void SetUp() override {
    std::filesystem::remove_all(folder);
    ASSERT_TRUE(ComesToCity());
    LocalizationManager::getInstance().LoadLanguageV2("EN");
    Data().fighters.clear();
  }
  static GameData& Data() { return *CurrentGame::gameData; }
  static int Held(ResourceTypes type) { return QevResourcesManager::Instance->GetResource(type); }
  static void Give(ResourceTypes type, int quantity) { QevResourcesManager::Instance->SetResource(type, quantity); }
  // Replaces all the player's buildings in the data by a headquarters of this level. Nothing is
  // put up in the city itself.
  static void RaiseHeadquarters(int level) {
    Data().buildings.clear();
    auto built = std::make_shared<BuildingData>(0.0f, 0.0f, 0.0f, level, GameData::HEADQUARTER_NAME);
    Data().AddBuilding(built->id, built);
  }

  // One that has earned its level and wears nothing.
  static Gladiator Own(FighterTypes type, const std::string& name, int metaLevel = 0) {
    auto fighter = FighterManager::Instance().bots.GenerateAIFighterData(
        type, 0, {.value = metaLevel, .isMetaLevel = true}, nullptr, false);
    fighter->name = name;
    // Experience is set to match the level that was asked for, so that the two agree and the
    // gladiator isn't due for a level at once.
    fighter->totalExperience = FighterLevels::GetAccumulatedExpInSpecificLevel(*fighter, metaLevel);
    for (auto& item : fighter->GetAllItems()) fighter->RemoveItem(item);
    Data().AddFighter(fighter);
    return fighter;
  }
  static void ReadyForNextLevel(FighterData& fighter) {
    fighter.totalExperience = FighterLevels::GetTotalExpToNextLevel(fighter);
  }
  static std::shared_ptr<EquipableItemData> Store(const std::string& path) {
    auto item = std::make_shared<EquipableItemData>(path);
    Data().AddArmoryItem(item, false);
    return item;
  }

  // Stands at once and costs nothing.
  static Building& BuildHouse(const std::string& name, int level = 1) {
    CityManager& city = *CityManager::Instance;
    // The house is put up first because its place goes into the record, and the record is among
    // the player's buildings before the house is initialized with it.
    Building& house =
        city.construction.InstantiateBuilding(*CityConstruction::FindTemplate(name), vec3(10, 0, 10), false);
    vec3 at = house.object->Position();
    auto record = std::make_shared<BuildingData>(at.x, at.y, at.z, level, name);
    Data().AddBuilding(record->id, record);
    house.InitializeBuilding(record);
    city.construction.AddBuilding(house, false, false, 0);
    return house;
  }

  static void FinishWork(const FighterData& fighter) {
    // A copy, not a reference: a task that is completed may leave the list of active ones, which
    // would upset a loop over the list itself.
    auto tasks = Data().taskSaveGame.activeTasks;
    for (auto& [id, task] : tasks)
      if (task->targetId == fighter.id) task->ChangeStatus(Veltrin::TaskManaging::Status::QUICK_COMPLETED, true);
  }

  std::string Do(const std::string& line) {  // a step of a script; empty when it went well
    // A line that can't be read gives its fault in the same way as a step that fails, so comparing
    // with an empty text covers both.
    std::string fault;
    auto step = ScriptStep::Read(line, fault);
    return step ? ScriptPlayer(*game).Do(*step) : fault;
  }
  // The quotes keep a name with spaces together, and the 0.6 s let windows open or close before
  // the next step.
  void Press(const std::string& what) {
    EXPECT_EQ(Do("press \"" + what + "\""), "");
    Pass(0.6);
  }
  // Each page at every shape of the screen, in languages that are short, long and run from right to left.
  using Pages = std::vector<std::pair<const char*, std::function<void()>>>;
  // Pages are opened in the given order, so one may build on the page before it. The shape is
  // changed only after a page is open, which makes it adapt in place. The last language and shape
  // stay set when this returns.
  void HoldsEverywhere(const Pages& pages) {
    const std::pair<const char*, glm::ivec2> screens[] = {
        {"EN", {1280, 720}}, {"DE", {1024, 768}}, {"AR", {1680, 720}}};
    for (auto& [language, screen] : screens) {
      LocalizationManager::getInstance().LoadLanguageV2(language);
      for (auto& [name, open] : pages) {
        open();
        Pass(0.6);
        Ui::Get().SetScreen(screen.x, screen.y);
        for (const std::string& fault : CheckLayout(*QevWindow::Of<FighterWindow>().Get<Rect>()->GetCanvas()))
          ADD_FAILURE() << name << " " << language << ": " << fault;
      }
    }
  }
  static bool Sees(const std::string& what) { return ScreenReader::Find(what).has_value(); }
  // False also when nothing of that name is on the screen, so a test for false doesn't prove that
  // the button is there.
  static bool CanPress(const std::string& what) {
    auto seen = ScreenReader::Find(what);
    return seen && seen->reacts && seen->enabled && !seen->covered;
  }
};
