/*
 * Puts the game's layouts before CheckLayout and turns the faults it returns into test failures.
 * The tests that measure build a World and a canvas, instantiate a template there and change the
 * language, the screen or the texts before they check. The others read the templates alone and
 * look at which components stand together, or at what the log says while they load. The language
 * belongs to a singleton that outlives a World, so the tests that go through several languages
 * load each one themselves.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <set>

#include "core/texts/LocalizationManager.h"
#include "engine/base/log.h"
#include "engine/render/screen.h"
#include "engine/ui/button.h"
#include "engine/ui/check.h"
#include "engine/ui/rows.h"
#include "engine/ui/text.h"
#include "engine/ui/ui.h"
#include "engine/world/world.h"
#include "rules/season/SeasonPassMission.h"
#include "windows/common/QevWindow.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/tooltips/QevTooltipButton.h"

namespace {
// Every layout of a window as it stands in its file, at the three common shapes of screens, in a short, a long and a
// mirrored language: no text is cut or missing, nothing overlaps, and fingers find every control.
TEST(EveryWindowTest, HoldsAtAllShapesAndLanguages) {
  // Goes through the folder itself and not a list of names, so a new layout is tested as soon as
  // its file is there.
  for (auto& file : std::filesystem::directory_iterator(std::filesystem::path(Assets::Root()) / "layouts")) {
    if (file.path().extension() != ".xml") continue;
    std::string name = file.path().stem();
    Object* layout = Assets::Template("layouts/" + name);
    // ASSERT_NE leaves the whole test, files still to come included, because the next line
    // dereferences the template.
    ASSERT_NE(layout, nullptr) << name;
    if (!layout->Get<QevWindow>()) continue;
    for (const char* language : {"EN", "DE", "AR"}) {
      // Lives for one language and is destroyed with its window before the next begins. The
      // language is loaded before the window is instantiated, so the window never has to change
      // from one to another here.
      World world;
      QevWindow::Reset();
      LocalizationManager::getInstance().LoadLanguageV2(language);
      Canvas& canvas = Canvas::Make("Windows");
      auto& window = *world.Instantiate(*layout, canvas.object).Get<QevWindow>();
      // The qualified name runs the base class's Open even where the window's own class has
      // another. So the layout is judged as its file has it, and not as the class would fill it.
      window.QevWindow::Open();
      // The same open window goes through the three shapes, so it also has to adapt to a screen
      // that changes under it.
      for (glm::ivec2 screen : {glm::ivec2(1280, 720), {1024, 768}, {1680, 720}}) {
        Ui::Get().SetScreen(screen.x, screen.y);
        // Forty frames of a sixtieth are two thirds of a second, time for what moves after opening
        // or resizing to come to rest.
        for (int i = 0; i < 40; ++i) world.Frame(1 / 60.0);
        // ADD_FAILURE doesn't stop the test, so one run lists the faults of many windows, each
        // with its language and screen.
        for (const std::string& fault : CheckLayout(canvas))
          ADD_FAILURE() << name << " " << language << " " << screen.x << "x" << screen.y << ": " << fault;
      }
    }
  }
}

// Loading is the whole trial: the templates are dropped at once, and what counts is the log
// written meanwhile. Forget comes first, so that templates known from earlier tests are loaded
// anew while the log is captured.
TEST(EveryWindowTest, WhateverAClassAsksForStandsInItsLayout) {
  Assets::Forget();
  Log::Capture log;
  for (const char* folder : {"layouts", "templates", "scenes", "managers"})
    for (const std::string& path : Assets::List(folder, "xml")) Assets::Template(path);
  // A warning fails as much as an error does, since no level but Info passes.
  for (const auto& line : log.Lines()) EXPECT_TRUE(line.level == LogLevel::Info) << line.text;
}

// Any of them may be drawn.
TEST(EveryWindowTest, EachMissionOfTheSeasonFitsIntoItsCard) {
  World world;
  QevWindow::Reset();
  Canvas& canvas = Canvas::Make("Windows");
  auto& window = *world.Instantiate(*Assets::Template("layouts/SeasonPassWindow"), canvas.object).Get<QevWindow>();
  window.QevWindow::Open();
  auto& cards = *window.object->Find("m_missions")->Get<Rows>();
  // Three cards get the same text, so each mission is tried at each of the three places.
  cards.Resize(3);
  for (const std::string& language : LocalizationManager::GetAllAvailableLanguages()) {
    // The list holds names of languages, which GetLanguageCode turns into the codes that are
    // loaded.
    LocalizationManager::getInstance().LoadLanguageV2(LocalizationManager::GetLanguageCode(language));
    for (auto& mission : SeasonPassMission::GetAll()) {
      for (int i = 0; i < cards.Count(); ++i)
        cards.At(i).Find("m_missionName")->Get<Text>()->text = mission->GetLocalizedText();
      // No frame runs after the texts were set, so the check has to work with them as they stand
      // now. Faults that don't mention m_missions belong to other parts of the window and are
      // passed over.
      for (const std::string& fault : CheckLayout(canvas))
        if (fault.find("m_missions") != std::string::npos) ADD_FAILURE() << language << ": " << fault;
    }
  }
}

// The last fight of an event brings the most.
TEST(EveryWindowTest, ThreePrizesOfAFightFitIntoItsCard) {
  for (const char* name : {"SinglePlayerEventWindow", "SinglePlayerEventWithLivesWindow"}) {
    World world;
    QevWindow::Reset();
    Canvas& canvas = Canvas::Make("Windows");
    auto& window =
        *world.Instantiate(*Assets::Template(std::string("layouts/") + name), canvas.object).Get<QevWindow>();
    window.QevWindow::Open();
    // The rows get their three prizes before the frames run, so that these can put them in their
    // places.
    window.object->Find("prizes")->Get<Rows>()->Resize(3);
    for (int i = 0; i < 40; ++i) world.Frame(1 / 60.0);
    for (const std::string& fault : CheckLayout(canvas)) ADD_FAILURE() << name << ": " << fault;
  }
}

// Names that players choose may be long and wide: they are cut, and push nothing out of its place.
TEST(EveryWindowTest, HoldsTheLongestNames) {
  // These are names of objects, not of players. A text whose object is called otherwise keeps what
  // its layout says, so a new field for a player's name has to be added here to be tried.
  const std::set<std::string> NAMES = {"cityName",         "playerName",    "m_playerName",  "playerNameTxt",
                                       "fighterName",      "userNameLabel", "notSelectable", "nameTxt",
                                       "gladiatorNameTxt", "teamName",      "myTeamName",    "enemyName"};
  for (auto& file : std::filesystem::directory_iterator(std::filesystem::path(Assets::Root()) / "layouts")) {
    if (file.path().extension() != ".xml") continue;
    std::string name = file.path().stem();
    Object* layout = Assets::Template("layouts/" + name);
    if (!layout->Get<QevWindow>()) continue;
    World world;
    QevWindow::Reset();
    LocalizationManager::getInstance().LoadLanguageV2("EN");
    Canvas& canvas = Canvas::Make("Windows");
    auto& window = *world.Instantiate(*layout, canvas.object).Get<QevWindow>();
    window.QevWindow::Open();
    // Empty rows get one entry, or a name inside them would not be there to test: a count of 0
    // becomes 1, while 3 stays 3.
    for (auto* rows : window.object->GetAllInChildren<Rows>(true)) rows->Resize(std::max(rows->Count(), 1));
    // Holds what jutted out already with the short name, so that the long one answers only for
    // what it adds.
    std::set<std::string> before;
    // The order matters. With "M" a fault is put into the set but not reported, as the size is 1.
    // With thirty letters the same fault is no longer new and stays silent, while one that insert
    // has not seen yet is reported.
    for (const std::string& chosen : {std::string("M"), std::string(30, 'M')}) {
      for (auto* text : window.object->GetAllInChildren<Text>(true))
        if (NAMES.count(text->object->name)) text->text = Words(chosen);
      for (int i = 0; i < 40; ++i) world.Frame(1 / 60.0);
      for (const std::string& fault : CheckLayout(canvas))
        if (fault.find("juts out") != std::string::npos && before.insert(fault).second && chosen.size() > 1)
          ADD_FAILURE() << name << ": " << fault;
    }
  }
}

// Tiles are narrow, and most of them lie over city, map and arena, in no window.
TEST(EveryWindowTest, TilesCanBeReadInAllLanguages) {
  World world;
  Canvas& canvas = Canvas::Make("HUD");
  for (const std::string& language : LocalizationManager::GetAllAvailableLanguages()) {
    LocalizationManager::getInstance().LoadLanguageV2(LocalizationManager::GetLanguageCode(language));
    for (auto& file : std::filesystem::directory_iterator(std::filesystem::path(Assets::Root()) / "layouts")) {
      if (file.path().extension() != ".xml") continue;
      for (auto* tile : Assets::Template("layouts/" + file.path().stem().string())->GetAllInChildren<Tile>(true)) {
        // A tile without a positive width of its own gives no measure for standing alone, so it is
        // left out.
        if (tile->size.x <= 0) continue;
        Tile& alone = world.Create(tile->object->name, canvas.object).Add<Tile>();
        // All three points lie in the middle, so the tile's place follows from its size alone and
        // not from the parent it has in its layout.
        alone.anchor = {vec2(0.5f), vec2(0.5f), vec2(0.5f)};
        alone.size = tile->size;
        alone.icon = tile->icon;
        alone.label = tile->label;
        world.Frame(1 / 60.0);
        for (const std::string& fault : CheckLayout(canvas)) ADD_FAILURE() << language << ": " << fault;
        // It has to go before the next tile comes to the same spot, or the two would be reported
        // as overlapping.
        alone.object->DestroyNow();
      }
    }
  }
}

// At the end of a road three lines say what the caravan waits for.
TEST(EveryWindowTest, TheWayOnStaysOnItsButtonInAllLanguages) {
  World world;
  Canvas& canvas = Canvas::Make("HUD");
  // Takes one branch out of the layout, so faults elsewhere in the HUD don't show up here.
  Object& button = world.Instantiate(*Assets::Template("layouts/CityHud")->Find("missions"), canvas.object);
  Text& nextStep = *button.Find("nextStep")->Get<Text>();
  nextStep.object->SetActive(true);  // hidden without a city
  for (const std::string& language : LocalizationManager::GetAllAvailableLanguages()) {
    auto& texts = LocalizationManager::getInstance();
    texts.LoadLanguageV2(LocalizationManager::GetLanguageCode(language));
    // A road's name may be short in one language and long in another, so each road is tried in
    // each language.
    for (const char* road : {"ROAD_FOREST", "ROAD_SALT_COAST", "ROAD_QUARRY", "ROAD_HARBOUR", "ROAD_WINTER_HILLS",
                             "ROAD_LEGION", "ROAD_CAPITAL"}) {
      nextStep.text = texts.GetText(road) + "\n" + Words::Key("BUILDING_IS_DONE", {texts.GetText("CARAVAN")}).Get();
      // The room for three high lines does, the words in it don't.
      for (const std::string& fault : CheckLayout(canvas))
        if (fault.find("juts out") == std::string::npos) ADD_FAILURE() << fault;
    }
  }
}

// A finger finds what is solid; pictures and texts let it through.
TEST(EveryWindowTest, WhateverReactsIsFoundByAFinger) {
  for (const char* folder : {"layouts", "templates", "scenes", "films"})
    for (const std::string& path : Assets::List(folder, "xml"))
      for (Rect* rect : Assets::Template(path)->GetAllInChildren<Rect>(true)) {
        // Whoever has Touch::None is not meant to be found, so a handler there needs nothing
        // solid.
        if (!rect->Get<PointerHandler>() || rect->touch == Touch::None) continue;
        auto inside = rect->object->GetAllInChildren<Rect>(true);
        // One solid rect is enough: a button may leave the finger to its background and let its
        // label and icon be passed through.
        EXPECT_TRUE(std::any_of(inside.begin(), inside.end(), [](Rect* r) { return r->touch == Touch::Solid; }))
            << path << ": " << rect->object->name;
      }
}

// Needs no World, as the question is only whether two components stand together: where a
// QevTooltipButton is, a VeltrinButton has to be found from it too.
TEST(EveryWindowTest, WhatTellsMoreCanBePressed) {
  for (auto& file : std::filesystem::directory_iterator(std::filesystem::path(Assets::Root()) / "layouts")) {
    if (file.path().extension() != ".xml") continue;
    std::string name = file.path().stem();
    for (auto* tells : Assets::Template("layouts/" + name)->GetAllInChildren<QevTooltipButton>(true))
      EXPECT_TRUE(tells->Get<VeltrinButton>()) << name << ": " << tells->object->name;
  }
}
}  // namespace
