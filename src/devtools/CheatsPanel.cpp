// The cheats that change the saved game most, on one page.
#include "core/perks/PerksManager.h"
#include "core/trade/OrbManager.h"
#include "devtools/CityCheats.h"
#include "devtools/DeveloperMenu.h"
#include "devtools/RecordForm.h"
#include "devtools/ThePlayer.h"
#include "engine/base/log.h"
#include "rules/map/MapPlan.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "tutorials/TutorialConsumableStage.h"
#include "windows/looks/CustomizationWindow.h"

namespace {
// The button's label spells this number out as text, so the two have to change together.
constexpr int MORE_ARMORY_SLOTS = 5;

// What is chosen on the page, as long as the game runs.
struct CheatChoices {
  int currentCityLevel = 0;  // as the player counts it; 0: none yet
  bool buildDecorations = true;
  int selectedPath = 0, selectedMission = 0;
  OrbColor orbColor = OrbColor::GREEN;
  OrbSize orbSize = OrbSize::SMALL;
  std::string selectedTutorial;
  DESCRIBED(CheatChoices)
};
// The orb rows below pick their fields by these names.
DESCRIBE(CheatChoices) {
  FIELDS(currentCityLevel, buildDecorations, selectedPath, selectedMission, orbColor, orbSize, selectedTutorial);
}
// The page's lambdas read this object when they are called instead of capturing its values, so a
// choice made in one row counts at once for the buttons of another.
CheatChoices& Chosen() {
  static CheatChoices chosen;
  return chosen;
}

// Makes a button that runs a cheat. The words are copied into the action, since it runs long after
// this call has ended. The cheat's name and the confirmation are kept as bare pointers, so pass
// string literals.
Panel::Button Does(const char* label, const char* name, const char* cheat, std::vector<std::string> words = {},
                   const char* confirmation = "") {
  return {label,
          [=] {
            // Throws when the cheat is refused, so the confirmation is not shown for something
            // that didn't happen.
            Cheats::Must(cheat, words);
            DeveloperMenu::ConfirmationMessage(confirmation);
          },
          name};
}

void ChangeCitylevel() {
  // Uses the chosen level before the next line clears it. If building throws, the choice stays as
  // it was.
  CityCheats::CreateCityTolevel(Chosen().currentCityLevel, Chosen().buildDecorations);
  Chosen().currentCityLevel = 0;  // what it has become is shown
}

void AddCity(std::vector<Panel::Row>& rows) {
  // A 0 means that nothing has been chosen, and is replaced by the player's real level. The stored
  // level counts from 0, so a player at level 0 sees 1. Typing can't bring the 0 back, because the
  // setter keeps the choice from 1 to 60; just ChangeCitylevel does, which makes the next build of
  // the page read the level again.
  if (!Chosen().currentCityLevel) Chosen().currentCityLevel = ThePlayer::User().GetLevel() + 1;
  rows.push_back(Panel::Number(
      "City level", "currentCityLevel", [] { return Chosen().currentCityLevel; },
      [](int level) { Chosen().currentCityLevel = std::clamp(level, 1, 60); }));
  // Belongs to the row pushed just before, so no other row may be added between the two
  // statements. The same goes for the other uses of rows.back() on this page.
  rows.back().buttons = {{"Build that city", ChangeCitylevel, "ChangeCitylevel"}};
  rows.push_back(Panel::Switch(
      "Build decorations", "buildDecorations", [] { return Chosen().buildDecorations; },
      [](bool on) { Chosen().buildDecorations = on; }));
  // Unlike the level above, XP, fame and prestige have no stored choice: they are read from the
  // player and written straight to him.
  rows.push_back(Panel::Number(
      "City XP", "cityXP", [] { return ThePlayer::User().GetXp(); }, CityCheats::ModifyCityLevelByXp));
  rows.back().buttons = {{"From buildings", CityCheats::ReconfigureCityXP, "ReconfigureCityXP"}};
  rows.push_back(Panel::Number(
      "Fame", "fame", [] { return ThePlayer::User().GetFame(); },
      [](int fame) { ThePlayer::User().OverrideFame(fame); }));
  rows.push_back(Panel::Number(
      "Prestige", "prestige", [] { return ThePlayer::User().GetPrestige(); },
      [](int prestige) { ThePlayer::User().OverridePrestige(prestige); }));
  rows.push_back({.label = "City Name",
                  .value = [] { return ThePlayer::User().GetUserName(); },
                  .write = [](const std::string& name) { Cheats::Must("City name", {name}); },
                  .hint = "Your city name here",
                  .limit = 60,
                  .name = "writeTextWindow"});
}

std::vector<std::string> PathNames() {
  std::vector<std::string> names;
  for (const MissionPath* path : MissionPath::All()) names.push_back(path->Id());
  return names;
}

// With their numbers over all paths.
std::vector<std::string> MissionNames() {
  std::vector<std::string> names;
  size_t before = 0;
  const auto& paths = MissionPath::All();
  // Counts the missions of the paths before the chosen one. If the first path has 10 missions, the
  // second one's list starts at "(11)", as before is 10 and names is still empty. The number is
  // for reading only; the choice is kept as a position within its own path.
  for (int i = 0; i < Chosen().selectedPath; ++i) before += paths[size_t(i)]->Missions().size();
  for (const auto& mission : paths[size_t(Chosen().selectedPath)]->Missions())
    names.push_back(Log::Fill("({0}) {1}", {std::to_string(before + names.size() + 1), mission->name}));
  return names;
}

// The name must be in the list. For one that isn't, the result is the size of the list, which is
// one past the last valid index for the rows that use it. Of equal names the first is found.
int PositionOf(const std::string& name, const std::vector<std::string>& names) {
  return int(std::find(names.begin(), names.end(), name) - names.begin());
}

void AddMap(std::vector<Panel::Row>& rows) {
  rows.push_back(Panel::Choice(
      "Path", "selectedPath", [] { return PathNames()[size_t(Chosen().selectedPath)]; }, PathNames,
      [](const std::string& name) {
        Chosen().selectedPath = PositionOf(name, PathNames());
        // The new path may have fewer missions than the old one, and the Mission row indexes its
        // list with this number without checking it. Position 0 is the one that fits any path with
        // missions.
        Chosen().selectedMission = 0;
      }));
  rows.push_back(Panel::Choice(
      "Mission", "selectedMission", [] { return MissionNames()[size_t(Chosen().selectedMission)]; }, MissionNames,
      [](const std::string& name) { Chosen().selectedMission = PositionOf(name, MissionNames()); }));
  rows.back().buttons.push_back({"Unlock up to it",
                                 [] {
                                   // Both positions count from 0, unlike the mission numbers shown
                                   // in the list. The call reports failure by returning false,
                                   // which is turned into a Fault here so that the button can tell
                                   // why.
                                   if (!MapProgressRules::UnlockPaths(ThePlayer::Game(), size_t(Chosen().selectedPath),
                                                                      size_t(Chosen().selectedMission)))
                                     throw Cheats::Fault{"You need the caravan built in the city"};
                                 },
                                 "unlockPaths"});
  rows.push_back({"Challenges of the map", {}, {Does("Renew", "renewChallenges", "New challenges")}});
}

// Works out the key from the current choices at each call, so the orb buttons follow a colour or
// size changed after the rows were made.
std::string OrbKey() { return OrbManager::GetKey(Chosen().orbColor, Chosen().orbSize); }

void AddBelongings(std::vector<Panel::Row>& rows) {
  // Presents the shared choices as a described record, which lets the two orb rows be made from a
  // field's name instead of a getter and a setter.
  Place chosen = Place::Of<CheatChoices>([] { return &Chosen(); });
  rows.push_back(
      {"Armory",
       [] { return std::to_string(ThePlayer::Game().armory.GetFreeSlotsCount(SlotType::Generic)) + " free places"; },
       {Does("5 more places", "addArmorySlots", "Armory places", {std::to_string(MORE_ARMORY_SLOTS)}),
        Does("5 random weapons", "addRandomWeapons", "Random weapons")}});
  rows.push_back(RecordForm::FieldRow(chosen, "orbColor", "Orb colour"));
  rows.push_back(RecordForm::FieldRow(chosen, "orbSize", "Orb size"));
  rows.push_back(
      {"Orbs of that kind",
       [] { return std::to_string(OrbManager::GetOrbQuantity(OrbKey())); },
       {{"Add one", [] { OrbManager::Add(OrbKey(), 1); }, "addOrbs"},
        {"Clear", [] { OrbManager::Substract(OrbKey(), OrbManager::GetOrbQuantity(OrbKey())); }, "clearOrbs"}}});
}

// ---- Lessons

void SetTutorialState(bool consumed) {
  Log::Info("Tutorial: {0} Consumed: {1}", Chosen().selectedTutorial, consumed ? "True" : "False");
  // The cheat takes the state first and the tutorial's name second. The two functions for all
  // tutorials send the state without a name.
  Cheats::Must("Tutorials", {consumed ? "done" : "again", Chosen().selectedTutorial});
}
std::vector<std::string> TutorialNames() {
  std::vector<std::string> names;
  for (const TutorialConsumableStage* stage : TutorialConsumableStage::All()) names.push_back(stage->name);
  return names;
}
void ConsumeAllTutorials() {
  // Comes before the message, so a refused cheat throws and nothing is confirmed.
  Cheats::Must("Tutorials", {"done"});
  DeveloperMenu::ConfirmationMessage("Todos los tutoriales consumidos");
}
void RestarAllTutorials() {
  Cheats::Must("Tutorials", {"again"});
  DeveloperMenu::ConfirmationMessage("Todos los tutoriales reiniciados");
}

void AddTutorials(std::vector<Panel::Row>& rows) {
  // Gives the rows below a tutorial to show when none has been chosen yet. The list of tutorials
  // must not be empty, as front() needs an element.
  if (Chosen().selectedTutorial.empty()) Chosen().selectedTutorial = TutorialNames().front();
  rows.push_back(Panel::Choice(
      "Tutorial", "selectedTutorial", [] { return Chosen().selectedTutorial; }, TutorialNames,
      [](const std::string& name) {
        Chosen().selectedTutorial = name;
        Log::Info("Tutorial: {0}", name);
        ThePlayer::Save();
      }));
  rows.push_back(Panel::Switch(
      "Consumed", "consumed", [] { return ThePlayer::Game().IsTutorialCompleted(Chosen().selectedTutorial); },
      SetTutorialState));
  rows.push_back({"All tutorials",
                  {},
                  {{"Consume", ConsumeAllTutorials, "consumeAllTutorials"},
                   {"Restart", RestarAllTutorials, "restartAllTutorials"}}});
}

// ---- Status

// Who is it already stays it for as long as he was.
void BecomeVip(DateTime end, const char* confirmation) {
  // Checked before the end is set, so a VIP time that is still running isn't replaced by a shorter
  // one.
  if (ThePlayer::Game().GetImVIP()) throw Cheats::Fault{"the player is VIP"};
  CityCheats::SetVipUntil(end);
  DeveloperMenu::ConfirmationMessage(confirmation);
}

void OnAddTintsButton() {
  auto& fighters = ThePlayer::Game().fighters;
  // front() on an empty list is undefined, so this check has to stay ahead of it. The window opens
  // with the first fighter in the list.
  if (fighters.empty()) throw Cheats::Fault{"You have no fighters so we cannot open the customization window!"};
  QevWindow::Of<CustomizationWindow>().OpenWithFighter(fighters.front(), false);
}

void AddStatus(std::vector<Panel::Row>& rows) {
  // The two timed buttons work out the end when they are pressed, not when the page is built, so
  // the 300 seconds of the short one are a full five minutes however long the page has been open.
  rows.push_back(
      {"VIP",
       [] { return std::string(ThePlayer::Game().GetImVIP() ? "VIP" : "no VIP"); },
       {{"Switch", CityCheats::OnClickVipPlayer, "OnClickVipPlayer"},
        {"A month", [] { BecomeVip(CurrentGame::ServerTime().AddMonths(1), "Añadido un mes Vip"); }, "addMonthVip"},
        {"5 minutes", [] { BecomeVip(CurrentGame::ServerTime().AddSeconds(300), "Añadidos cinco minutos Vip"); },
         "addMinutesVip"}}});
  rows.push_back({"Timers", {}, {Does("Reset", "resetTimers", "Reset timers", {}, "Todos los Timers Reseteados")}});
  rows.push_back({"Trees and rocks in the city",
                  {},
                  {Does("Remove", "cityObstacles", "Clear the ground", {}, "Borrados los obstaculos de la ciudad")}});
  rows.push_back({"Appearance of a gladiator", {}, {{"Change", OnAddTintsButton, "OnAddTintsButton"}}});
  rows.push_back(Panel::Switch(
      "Perks of a clan level", "forceClanLevel", [] { return bool(PerksManager::ForceClanLevel); },
      [](bool on) { PerksManager::ForceClanLevel = on; }));
  // The level row is there only if the switch was on when the rows were built. The level is stored
  // counting from 0 and shown counting from 1: typing 10 stores 9 and shows 10 again, 0 is raised
  // to 1 and stores 0, and 200 is cut to 100 and stores 99.
  if (PerksManager::ForceClanLevel)
    rows.push_back(Panel::Number(
        "Clan level", "clanLevel", [] { return PerksManager::ClanLevelForced + 1; },
        [](int level) { PerksManager::ClanLevelForced = std::clamp(level, 1, 100) - 1; }));
  rows.push_back(
      {"Report the save to the achievements", {}, {{"Again", CityCheats::AchievementeTEST, "AchievementeTEST"}}});
  rows.push_back({"Resources", {}, {Does("Fill to max", "FillResourcesToMax", "Full stores")}});
}

// Builds the page from top to bottom in the order of these calls. AddCity and AddTutorials also
// fill in choices that are still missing, before their rows read them.
PANEL("Cheats") {
  std::vector<Panel::Row> rows;
  AddCity(rows);
  AddMap(rows);
  AddBelongings(rows);
  // Shows the rows of another panel as part of this page. The result of Find is used without a
  // check, so a panel with exactly this name has to be registered; the same holds for "Targeting"
  // below.
  for (Panel::Row& row : Panel::Find("New gladiator")->rows()) rows.push_back(std::move(row));
  rows.push_back({"All gladiators",
                  {},
                  {Does("Heal", "healAll", "Heal all", {}, "Salud al maximo en todos los gladiadores"),
                   Does("Train", "trainAll", "Train all", {}, "Entrenamiento al maximo en todos los gladiadores"),
                   Does("Reset pending skills", "resetPendingSkills", "Forget skill choices")}});
  AddTutorials(rows);
  AddStatus(rows);
  for (Panel::Row& row : Panel::Find("Targeting")->rows()) rows.push_back(std::move(row));
  return rows;
}
}  // namespace
