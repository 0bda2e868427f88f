// How gladiators look: by chance, as somebody has settled it, and under helmets of all colours.
#include "data/player/PlayersOwn.h"
#include "devtools/Cheats.h"
#include "devtools/Panel.h"
#include "devtools/RecordForm.h"
#include "devtools/Stand.h"
#include "engine/base/log.h"
#include "engine/files/files.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/gladiators/models/SkinManager.h"
#include "rules/items/QevEquipableItemManager.h"

namespace {
// Dresses a sample gladiator in a chosen body, helmet and skin and shows him on a stand.
// SkinTester holds these choices; the panel's buttons change them, and Show builds a fresh fighter
// from them for each drawing. A skin is either drawn by chance or taken from a named look, and
// helmet presets or the colour page can then alter it in place.
struct HelmetColours {
  std::string name;
  Colour color1, color2, color3, color4;
  DESCRIBED(HelmetColours)
};
DESCRIBE(HelmetColours) { FIELDS(name, color1, color2, color3, color4); }

class SkinTester {
 public:
  // The optional stays empty until somebody asks, because the constructor already builds a fighter
  // to draw his first skin.
  static SkinTester& Get() {
    static PlayersOwn<std::optional<SkinTester>> bench;
    if (!bench) bench = SkinTester();
    return *bench;
  }
  std::string looks = "Normal_Visual_0", helmet;  // the helmet's path, or nothing
  std::string fixedConfig;                        // a name; none: by chance
  // Changes go into this object and the pointer is never replaced, so an open colour page keeps
  // editing the skin that is shown.
  std::shared_ptr<SavableSkinConfig> config = std::make_shared<SavableSkinConfig>();

  void ChangeRandomSkinConfig();
  void UpdateFixedConfig(const std::string& name);
  void ChangeLooks(const std::string& name);
  void ChangeHelmetColours();
  void Show(Image& in) const;

 private:
  SkinTester() { ChangeRandomSkinConfig(); }
  std::shared_ptr<FighterData> MakeFighter() const;
  // The preset that the next press applies, not the one applied before.
  size_t lastHelmetColor_ = 0;
};

// Needs looks to be the visualPrefab of a known look, as the class and the other prefabs are read
// from it. The helmet goes on after the inventory has been set up.
std::shared_ptr<FighterData> SkinTester::MakeFighter() const {
  auto& all = FighterClasses::AllLooks();
  auto look = std::find_if(all.begin(), all.end(), [&](auto* known) { return known->visualPrefab == looks; });
  auto fighter = FighterManager::Instance().bots.GenerateAIFighterData((*look)->gladiatorType, 0, {1});
  fighter->visualPrefab = (*look)->visualPrefab;
  fighter->cityPrefab = (*look)->cityPrefab;
  fighter->combatPrefab = (*look)->combatPrefab;
  fighter->InitializeInventory();
  if (!helmet.empty()) fighter->AddItem(std::make_shared<EquipableItemData>(helmet), SlotType::Head);
  return fighter;
}

void SkinTester::ChangeRandomSkinConfig() {
  fixedConfig.clear();
  auto fighter = MakeFighter();
  // Emptied first, so that whatever is there afterwards was drawn by the models. The model itself
  // is not needed and goes at once; if nothing was drawn, the former skin stays.
  fighter->savableSkinConfig.reset();
  FighterModels::InstantiateFighter(fighter, true, nullptr, {FIGHTER_PREFABS::VISUAL}).DestroyNow();  // who draws one
  if (fighter->savableSkinConfig) *config = *fighter->savableSkinConfig;
}

// What it leaves open stays by chance.
void SkinTester::UpdateFixedConfig(const std::string& name) {
  // Loaded and checked before anything changes, so an unknown name leaves the skin and its label
  // alone.
  auto* wanted = Assets::Load<SkinConfigScriptableObject>("Fighters/Skins/" + name);
  if (!wanted) throw Cheats::Fault{"there is no look \"" + name + "\""};
  // A copy, because the next line overwrites the skin from which the open parts are to be filled.
  SavableSkinConfig own = *config;
  *config = wanted->skinConfig;
  config->EndConfiguration(own);
  fixedConfig = name;
}

void SkinTester::ChangeLooks(const std::string& name) {
  looks = name;
  // Remembered here because ChangeRandomSkinConfig clears the name. The fixed look is then laid
  // over a skin drawn for the new body.
  std::string fixed = fixedConfig;
  ChangeRandomSkinConfig();
  if (!fixed.empty()) UpdateFixedConfig(fixed);
}

void SkinTester::ChangeHelmetColours() {
  static const auto helmetColorToTest = Assets::LoadTable<HelmetColours>("Developer/HelmetColours");
  if (helmet.empty()) throw Cheats::Fault{"choose a helmet"};
  const HelmetColours& preset = helmetColorToTest.at(lastHelmetColor_);
  Log::Info("Current helmet color preset{0}", preset.name);
  config->helmetColor1 = preset.color1.Vec();
  config->helmetColor2 = preset.color2.Vec();
  config->helmetColor3 = preset.color3.Vec();
  config->helmetColor4 = preset.color4.Vec();
  // Goes round: with 3 presets the presses apply 0, 1, 2 and then 0 again. A press without a
  // helmet throws earlier and does not use up a preset.
  lastHelmetColor_ = (lastHelmetColor_ + 1) % helmetColorToTest.size();
}

void SkinTester::Show(Image& in) const {
  auto fighter = MakeFighter();
  // The fighter gets a copy, so drawing him cannot alter the settled skin.
  fighter->savableSkinConfig = *config;
  Stand::Show(in, {&FighterModels::InstantiateFighter(fighter, true, nullptr,
                                                      {FIGHTER_PREFABS::VISUAL, FIGHTER_PREFABS::CITY})});
}

// Looks marked notAvailable are listed too, unlike in the choice for a new gladiator.
void ChooseLook() {
  std::vector<std::string> names;
  for (auto* look : FighterClasses::AllLooks()) names.push_back(look->visualPrefab);
  Panel::Choose("Body", names, [](const std::string& name) { SkinTester::Get().ChangeLooks(name); });
}

void ChooseFixedConfig() {
  std::vector<std::string> names;
  for (auto* config : Assets::LoadAll<SkinConfigScriptableObject>("Fighters/Skins")) names.push_back(config->name);
  Panel::Choose("Look", names, [](const std::string& name) { SkinTester::Get().UpdateFixedConfig(name); });
}

// Passes on the whole path, since MakeFighter creates the item from it. The list is not narrowed
// to the class of the body.
void ChooseHelmet() {
  std::vector<std::string> names;
  for (auto* item : QevEquipableItemManager::Instance().HelmetsList()) names.push_back(item->InfoPrefabPath());
  Panel::Choose("Helmet", names, [](const std::string& path) { SkinTester::Get().helmet = path; });
}

// Who stands there, in a fixed look or one by chance, as advertising needs him.
void GladitorSkinConfigForMarketing() {
  // The name tells body and look: body A gives A.png by chance and A_B.png in the fixed look B.
  // The helmet is not part of it, so pictures that differ only there share a path.
  const std::string& look = SkinTester::Get().fixedConfig;
  std::string path = Files::DataFolder() + "/" + SkinTester::Get().looks + (look.empty() ? "" : "_" + look) + ".png";
  Stand::WritePicture(path);
  Panel::Tell("Written to " + path);
}

// The helmet's value shows what follows the last slash, so "a/b/c" reads "c"; a path without a
// slash is shown whole, as npos + 1 is 0.
std::vector<Panel::Row> LookRows() {
  SkinTester& bench = SkinTester::Get();
  return {{"Body", [&bench] { return bench.looks; }, {{"Other", ChooseLook}}},
          {"Look",
           [&bench] { return bench.fixedConfig.empty() ? "by chance" : bench.fixedConfig; },
           {{"By chance", [&bench] { bench.ChangeRandomSkinConfig(); }}, {"Fixed", ChooseFixedConfig}}},
          {"Helmet",
           [&bench] { return bench.helmet.empty() ? "none" : bench.helmet.substr(bench.helmet.rfind('/') + 1); },
           {{"Other", ChooseHelmet},
            {"None", [&bench] { bench.helmet.clear(); }},
            {"Next colours", [&bench] { bench.ChangeHelmetColours(); }}}},
          {"All of its colours",
           {},
           {{"Open",
             [&bench] {
               Panel page = RecordForm::Page("Colours", Place::Of(bench.config));
               // Draws from the bench at each call, so the figure beside the form follows the
               // colours being edited.
               page.beside = [&bench](Image& in) { bench.Show(in); };
               Panel::Open(page);
             }}}},
          {"For marketing", {}, {{"Write a picture", GladitorSkinConfigForMarketing}}}};
}

const Panel::Entry looks{"Looks", LookRows, [](Image& in) { SkinTester::Get().Show(in); }};
}  // namespace
