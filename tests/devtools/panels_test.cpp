/*
 * Tests the developer panels on three levels: the record form on plain objects, the rows and
 * buttons of panels called directly, and the real window worked by keys and presses. A panel's
 * rows are a snapshot with functions in them, so the tests mostly ask for them anew after a change
 * and find them by label. The tests of PanelsTest need a started game and wait with Pass or
 * PassUntil for what the game or the server does later.
 */
#include "core/CityCamera.h"
#include "data/player/DeveloperMode.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveGameManager.h"
#include "devtools/Cheats.h"
#include "devtools/DeveloperWindow.h"
#include "devtools/DraggableGUI.h"
#include "devtools/Panel.h"
#include "devtools/RecordForm.h"
#include "devtools/staff/StaffDesk.h"
#include "engine/files/json.h"
#include "engine/input/keyboard.h"
#include "engine/render/figure_view.h"
#include "engine/world/scenes.h"
#include "engine/world/world.h"
#include "rules/clans/Clan.h"
#include "rules/league/server/LeagueRequests.h"
#include "rules/rivals/OtherPlayer.h"
#include "rules/shop/ShopOffersManager.h"
#include "services/Backend.h"
#include "services/Services.h"
#include "support/running_game.h"
#include "windows/common/thumbnails/ObjectRenderer.h"

namespace {
// A record with one field of each kind the form is tried on: a switch, a text, an enum, a list, a
// map and a pointer that begins as null.
struct Stable {
  struct Horse {
    std::string name;
    int speed = 0;
    DESCRIBED(Horse)
  };
  bool isOpen = false;
  std::string owner = "Livia";
  ResourceTypes pays = ResourceTypes::GOLD;
  std::vector<Horse> horses;
  OrderedMap<std::string, int> food;
  std::shared_ptr<Horse> best;
  DESCRIBED(Stable)
};
// The names listed here are those by which Place::Field and the form's rows reach the members.
DESCRIBE(Stable::Horse) { FIELDS(name, speed); }
DESCRIBE(Stable) { FIELDS(isOpen, owner, pays, horses, food, best); }

// The result refers into the list that was passed. With a temporary such as panel.rows() it lasts
// until the end of that statement, so whoever needs the row longer has to copy it.
const Panel::Row& Find(const std::vector<Panel::Row>& rows, const std::string& label) {
  for (const Panel::Row& row : rows)
    if (row.label == label) return row;
  throw std::runtime_error("no row " + label);
}
// Tests of PanelsTest must call this as ::Press, because the Press of their fixture hides it.
void Press(const Panel::Row& row, const std::string& label) {
  for (const Panel::Button& button : row.buttons)
    if (button.label == label) return button.press();
  throw std::runtime_error("no button " + label);
}

TEST(PanelTest, BytesAreWrittenInThreeWays) {
  const Panel& panel = *Panel::Find("Bytes");
  // The button is looked for in all rows, since it need not stand in the row that was written.
  auto turn = [&](const char* row, const char* written, const char* button) {
    Find(panel.rows(), row).write(written);
    for (const Panel::Row& each : panel.rows())
      for (const Panel::Button& known : each.buttons)
        if (known.label == button) return known.press();
    FAIL() << button;
  };
  // 300 does not fit into a byte and counts as 0, so the result ends in 00, not in 2c as it would
  // if the number were cut to its low byte.
  turn("Bytes", "1, 2, 300", "Bytes → Hex");
  EXPECT_EQ(Find(panel.rows(), "Hex").value(), "010200");
  // ff gives 255, the pair 0z can't be read as a whole and gives 0, and the single 7 at the end is
  // left out.
  turn("Hex", "ff0z7", "Hex → Bytes");
  EXPECT_EQ(Find(panel.rows(), "Bytes").value(), "255, 0");
  turn("Base64", "AQI=", "Base64 → Bytes");
  EXPECT_EQ(Find(panel.rows(), "Bytes").value(), "1, 2");
  EXPECT_THROW(turn("Base64", "?", "Base64 → Bytes"), Cheats::Fault);
  EXPECT_EQ(Find(panel.rows(), "Bytes").value(), "1, 2") << "what can't be read changes nothing";
}

TEST(RecordFormTest, AnEntryThatIsGoneMovesNoOther) {
  // Entries are matched by id, not by position. b stands second before and first after, yet only
  // its hours are reported, while a is gone and c is new.
  std::vector<ShopOfferRule> before{{.id = "a"}, {.id = "b", .hours = 24}}, after{{.id = "b", .hours = 5}, {.id = "c"}};
  EXPECT_EQ(RecordForm::Changes(before, after),
            (std::vector<std::string>{"a: is gone", "b / hours: 24 becomes 5", "c: is new"}));
  // after is now c, b and is compared with b, c. No entry differs in itself, so the order is the
  // only thing reported.
  std::swap(after[0], after[1]);
  EXPECT_EQ(RecordForm::Changes({after[1], after[0]}, after), std::vector<std::string>{"The order is another"});
}

TEST(RecordFormTest, TakesOutOnlyWhatTheButtonStoodBeside) {
  auto list = std::make_shared<std::vector<ShopOfferRule>>(std::vector<ShopOfferRule>{{.id = "a"}, {.id = "b"}});
  // The button remembers which entry stood at index 0. After the swap b is there and the press is
  // refused; swapped back, a is removed. Then b moves up to index 0, and a second press must not
  // take it too.
  Panel::Button removes = RecordForm::RemoveButton(Place::Of(list), 0);
  std::swap(list->at(0), list->at(1));
  EXPECT_THROW(removes.press(), Cheats::Fault);
  std::swap(list->at(0), list->at(1));
  removes.press();
  ASSERT_EQ(list->size(), 1u);
  EXPECT_EQ(list->at(0).id, "b");
  EXPECT_THROW(removes.press(), Cheats::Fault) << "pressed twice";
}

TEST(RecordFormTest, ADamagedTextIsShownAsItIs) {
  // The text has one closing brace too many and can't be parsed. It is still broken into lines at
  // braces and commas: the opening brace, "a":1, a closing brace, the surplus one with its comma,
  // and "b".
  auto rows = RecordForm::JsonPage("", R"({"a": 1}}, "b")").rows();
  ASSERT_EQ(rows.size(), 5u);
  EXPECT_EQ(rows[1].label, "  \"a\":1");
  EXPECT_EQ(rows[3].label, "},");
}

TEST(RecordFormTest, ShowsAndChangesWhateverARecordHolds) {
  auto stable = std::make_shared<Stable>();
  // The place shares the record, so what is written through the rows shows in stable at once.
  Place place = Place::Of(stable);
  auto rows = RecordForm::Rows(place);
  Find(rows, "owner").write("Gaius; Seius");
  EXPECT_EQ(stable->owner, "Gaius; Seius") << "a text is taken as it is";
  // A name the enum does not have is refused before anything is changed.
  EXPECT_THROW(Find(rows, "pays").write("GLASS"), Cheats::Fault);
  EXPECT_EQ(stable->pays, ResourceTypes::GOLD);
  Press(Find(rows, "isOpen"), "Switch");
  EXPECT_TRUE(stable->isOpen);

  Panel horses = RecordForm::Page("horses", place.Field("horses"));
  // The rows are asked for again in each round, because the row with Add is the last one and moves
  // down as the list grows.
  for (int i = 0; i < 2; ++i) Press(horses.rows().back(), "Add");
  ASSERT_EQ(stable->horses.size(), 2u);
  Panel second = RecordForm::Page("1", place.Field("horses").Item(1));
  auto fields = second.rows();
  Find(fields, "speed").write("7");
  EXPECT_EQ(stable->horses[1].speed, 7);
  // Removing the first horse moves the second to index 0. The open page was made for index 1, so
  // it reports its entry as gone and refuses to write, even though that horse still exists.
  Press(horses.rows()[0], "Remove");
  EXPECT_EQ(stable->horses.size(), 1u);
  EXPECT_EQ(Find(fields, "speed").value(), "gone") << "the page was of the second one";
  EXPECT_THROW(Find(fields, "speed").write("8"), Cheats::Fault);

  Panel food = RecordForm::Page("food", place.Field("food"));
  // One copy of the row is used for both steps, since Add needs the key that was written just
  // before.
  Panel::Row add = food.rows().back();
  add.write("hay");
  Press(add, "Add");
  Find(food.rows(), "hay").write("12");
  EXPECT_EQ(stable->food["hay"], 12);

  Panel best = RecordForm::Page("best", place.Field("best"));
  // The pointer is null, so the page offers to make an object first; the fields of the horse
  // appear when the rows are asked for again.
  Press(best.rows()[0], "Make one");
  Find(best.rows(), "name").write("Celer");
  EXPECT_EQ(stable->best->name, "Celer");

  Press(best.rows().back(), "Copy");
  EXPECT_NE(Clipboard::Get().find("Celer"), std::string::npos);
}

class PanelsTest : public RunningGame {};

TEST_F(PanelsTest, TestUsersPlayBesideThePlayer) {
  ASSERT_TRUE(ComesToCity());
  std::string player = Services::Get().backend.PlayerId();
  auto rows = [] { return Panel::Find("Test users")->rows(); };
  // The button turns the whole choice on or off. Letting Test 2 go leaves it on, so the second
  // press lets all go, and Test 5 ends without a mark.
  auto pressAll = [&] { ::Press(rows()[0], "ALL"); };
  pressAll();
  ::Press(Find(rows(), "Test 2"), "Choose");
  EXPECT_TRUE(rows()[0].buttons[0].isOn) << "one that is let go leaves it on";
  pressAll();
  EXPECT_EQ(Find(rows(), "Test 5").value(), "");
  ::Press(Find(rows(), "Test 1"), "Choose");
  ::Press(Find(rows(), "Test 3"), "Choose");
  ::Press(Find(rows(), "Fame"), "Set Fame");
  // Fame is still being sent for Test 1 and Test 3 at this point, and a second order is refused
  // until that is done.
  EXPECT_THROW(::Press(Find(rows(), "Power"), "Set Power"), Cheats::Fault) << "one thing after the other";
  auto said = [&](const char* who) { return Find(rows(), who).value(); };
  EXPECT_TRUE(PassUntil([&] { return said("Test 3") == "Fame 1000  chosen"; })) << said("Test 3");
  EXPECT_EQ(said("Test 1"), "Fame 1000  chosen");
  EXPECT_EQ(said("Test 2"), "");
  EXPECT_EQ(Services::Get().backend.PlayerId(), player) << "who plays here stays who he is";
  std::shared_ptr<GrownPlayer> tester;
  // The test user has a way to the server and a player id of his own, so his game is loaded as
  // that of any other player.
  OtherPlayer::Load(StaffDesk::ServerHere().WayOf("TestUser1").PlayerId(), [&](const auto& one) { tester = one; });
  ASSERT_TRUE(PassUntil([&] { return bool(tester); })) << "he can be visited";
  auto &copies = tester->game->fighters, &own = CurrentGame::gameData->fighters;
  ASSERT_EQ(copies.size(), own.size());
  EXPECT_NE(copies[0]->id, own[0]->id) << "whoever fights a copy fights somebody else";
  EXPECT_EQ(tester->game->m_extraData.value().cityName, "TestUser1") << "who plays there first has his name";

  // A game travels as a text.
  int coins = CurrentGame::gameData->resources["HARD_COIN"];
  // An empty answer means that a command went well, and any other text says why it did not. A
  // paste that fails must leave the copied game usable, as the next one without an argument takes
  // it.
  EXPECT_EQ(Cheats::Do("Copy game"), "");
  EXPECT_EQ(Cheats::Do("Give", {"HardCoins", "77"}), "");
  EXPECT_NE(Cheats::Do("Paste game", {"no game"}), "");
  EXPECT_EQ(Cheats::Do("Paste game"), "");
  // Leaving the city is waited for first, or ReachesCity could be content with the city that was
  // there before the paste.
  ASSERT_TRUE(PassUntil([] { return !IsInCity(); }) && ReachesCity());
  EXPECT_EQ(CurrentGame::gameData->resources["HARD_COIN"], coins);
}

TEST_F(PanelsTest, AStarIsReachedAndTakenBackUntilAllAre) {
  ASSERT_TRUE(ComesToCity());
  // The button is fetched anew on each call, because its label tells the state at the time the
  // rows were made.
  auto star = [](size_t level) { return Panel::Find("Achievements")->rows()[0].buttons[level]; };
  // Reaching the star at index 1 reaches the one at 0 with it, while taking it back leaves 0
  // reached. The stars are therefore taken back one by one from the top.
  star(1).press();
  EXPECT_EQ(star(1).label, "★");
  star(1).press();
  EXPECT_EQ(star(1).label, "☆");
  EXPECT_EQ(star(0).label, "★");
  star(0).press();
  EXPECT_EQ(star(0).label, "☆");
  star(2).press();
  EXPECT_THROW(star(2).press(), Cheats::Fault) << "what is complete stays so";
  EXPECT_EQ(star(2).label, "★");
}

TEST_F(PanelsTest, PointsCanBePostedToTheLeague) {
  ASSERT_TRUE(ComesToCity());
  // -1 stands for no answer yet, so a score of 0 also ends the wait. Each call asks the server
  // again.
  auto scoreOnServer = [&] {
    int score = -1;
    Services::Get().backend.Ask(GetLeague{}, [&](const auto& result) { score = result.answer.score; });
    PassUntil([&] { return score >= 0; });
    return score;
  };
  int before = scoreOnServer();
  Panel::Row points = Find(Panel::Find("League shard")->rows(), "Points");
  points.write("40");
  ::Press(points, "Post");
  // Posting takes time, so the score is asked for until it has grown. The points are added to the
  // old score and do not replace it.
  EXPECT_TRUE(PassUntil([&] { return scoreOnServer() == before + 40; }));
}

TEST_F(PanelsTest, WhoeverAsksForOrbsAgainReadsHowLongHeWaits) {
  ASSERT_TRUE(ComesToCity());
  Cheats::Do("Clan", {"Falcons"});
  ASSERT_TRUE(PassUntil(Clan::HasClan));
  Panel::Open(*Panel::Find("Clan chat"));
  Pass(1);
  Press("Request");
  ASSERT_TRUE(PassUntil([] { return ScreenReader::Find("The clan is asked").has_value(); }));
  Press("Request");
  EXPECT_TRUE(PassUntil([] { return ScreenReader::Find("Full hours until").has_value(); })) << ScreenReader::Describe();
}

TEST_F(PanelsTest, WeaponsAreHeldByTheHandsThatFightWithThem) {
  ASSERT_TRUE(ComesToCity());
  EXPECT_EQ(Cheats::Do("Menu", {"Weapons"}), "");
  auto rows = [] { return Panel::Find("Weapons")->rows(); };
  // The label of the weapon's row is the name of the weapon shown, so it changes with each step
  // and has to be read again before the next press.
  auto press = [&](const char* row, const char* button) {
    QevWindow::Of<DeveloperWindow>().Do(row, [&] { ::Press(Find(rows(), row), button); });
    Pass(0.2f);
  };
  std::string first = rows()[1].label;
  press(first.c_str(), "Previous");
  std::string last = rows()[1].label;
  EXPECT_NE(last, first);
  press(last.c_str(), "Next");
  EXPECT_EQ(rows()[1].label, first) << "after the last one comes the first";
  EXPECT_THROW(::Press(Find(rows(), "Gladiator"), "Equip"), Cheats::Fault) << "nobody is there to hold it";

  press("Gladiator", "Place");
  // Each entry tells whether something is held in the right and in the left hand. A shield alone
  // is in the left, a spear in the right, and a pair fills both.
  for (auto& [kind, right, left] : {std::tuple{"Dual", true, true}, {"Shield", false, true}, {"Spear", true, false}}) {
    press("Kind", kind);
    EXPECT_TRUE(PassUntil([&] {
      // The figure may not be there yet after a change of kind, so null counts as not ready and
      // the wait goes on.
      auto* figure = ObjectRenderer::Instance().object->GetInChildren<FigureView>();
      return figure && !figure->right.empty() == right && !figure->left.empty() == left;
    })) << kind;
  }
}

TEST_F(PanelsTest, WhoeverPlaysNextFindsTheStandOfLooksAsItWasAtFirst) {
  ASSERT_TRUE(ComesToCity());
  EXPECT_EQ(Cheats::Do("Menu", {"Looks"}), "");
  auto body = [] { return Find(Panel::Find("Looks")->rows(), "Body"); };
  std::string first = body().value();
  ::Press(body(), "Other");
  ::Press(QevWindow::Of<DeveloperWindow>().Current()->rows().back(), "Take");
  EXPECT_NE(body().value(), first);
  // The program is not ended between two starts, so the panel has to forget the choice by itself.
  ASSERT_TRUE(ComesToCity());
  EXPECT_EQ(body().value(), first);
}

TEST_F(PanelsTest, HaveASceneOfTheirOwnThatLeadsToTheCity) {
  ASSERT_TRUE(ComesToCity());
  auto room = [] { return QevResourcesManager::Instance->GetMaxCapacity(ResourceTypes::GOLD); };
  // A reference is returned, so the same helper reads the power and sets it.
  auto power = []() -> int& { return CurrentGame::gameData->fighters.at(0)->power; };
  // The right power is kept and a wrong one put in its place and saved. The scene has to work it
  // out again instead of showing the 1 from the save.
  int roomInCity = room(), powerInCity = std::exchange(power(), 1);
  SaveGameManager::Instance->ForceLocalSave();
  EXPECT_EQ(Cheats::Do("Developer scene"), "");
  ASSERT_TRUE(PassUntil([] { return Scenes::Active() == "DeveloperScene" && ScreenReader::Find("Dummy battle"); }));
  EXPECT_EQ(room(), roomInCity);
  EXPECT_EQ(power(), powerInCity);
  power() = 1;
  // Asking for the rows is enough to bring the power up to date; no page has to be opened.
  ASSERT_FALSE(Panel::Find("Gladiators")->rows().empty());
  EXPECT_EQ(power(), powerInCity) << "as he is now, whatever has been done to him there";
  Press(Key::F1);
  EXPECT_TRUE(ReachesCity());
  // The choice of scene is emptied so that later tests are not led to it.
  DeveloperMode::HomeScene().clear();
}

TEST_F(PanelsTest, WhoeverWritesGoesOnInHisRowWhenOthersComeAndGo) {
  ASSERT_TRUE(ComesToCity());
  auto horse = std::make_shared<Stable::Horse>();
  auto town = std::make_shared<std::string>();
  auto field = [](const char* name, std::string& value) {
    return Panel::Row{.label = name,
                      .value = [&value] { return value; },
                      .write = [&value](const std::string& text) { value = text; },
                      .name = name};
  };
  bool hasSent = false;
  // The page holds its own shares of horse and town, so the texts its fields refer to live as long
  // as it does.
  Panel::Open({"Horse", [&, horse, town] {
                 std::vector<Panel::Row> rows;
                 // The hints vanish once their field is filled, so the rows below move up. At
                 // first itsName, itsTown and Send are at 1, 3 and 4; with the name given they are
                 // at 0, 2 and 3, and with both at 0, 1 and 2. Typing and pressing must still
                 // reach the row that was meant.
                 if (horse->name.empty()) rows.push_back({"It needs a name"});
                 rows.push_back(field("itsName", horse->name));
                 if (town->empty()) rows.push_back({"It needs a town"});
                 rows.push_back(field("itsTown", *town));
                 rows.push_back({"", {}, {{"Send", [&] { hasSent = true; }}}});
                 return rows;
               }});
  Pass(1);
  Press("itsName");
  Input::Get().Type("Celer");
  Press("itsTown");
  Pass(1);
  Input::Get().Type("Capua");
  Press("Send");
  EXPECT_EQ(horse->name, "Celer");
  EXPECT_EQ(*town, "Capua");
  EXPECT_TRUE(hasSent) << "it was pressed where it stood";
}

TEST_F(PanelsTest, ASecondPressCountsForNoPageThatNobodyHasRead) {
  ASSERT_TRUE(ComesToCity());
  bool isDeleted = false;
  int sent = 0;
  auto rows = [&] {
    return std::vector<Panel::Row>{
        {"Letters", {}, {{"Delete all of them", [&] { Panel::Confirm("Really?", [&] { isDeleted = true; }); }}}},
        {"A present for everybody", {}, {{"Send", [&] { ++sent; }}}}};
  };
  // This page lies underneath so that Back has somewhere to lead.
  Panel::Open({"Below", [] { return std::vector<Panel::Row>(); }});
  Panel::Open({.title = "List", .rows = rows, .unsent = [] { return "A letter is"; }});
  Pass(1);
  auto title = [] { return QevWindow::Of<DeveloperWindow>().Current()->title; };
  // The place is worked out once, so the second press lands on the same spot even if another page
  // has come up there meanwhile.
  auto pressTwice = [&](const char* name) {
    Area area = ScreenReader::Find(name)->area;
    vec2 at = Ui::Get().ToPixel({area.Right() - 20, area.Middle().y});
    for (int i = 0; i < 2; ++i) {
      Input::Get().Press(at);
      Pass(0.07);
      Input::Get().Release(at);
      Pass(0.1);
    }
    Pass(0.5);
  };
  pressTwice("Delete all of them");
  // The first press brought up the question, and the second came before anyone could have read it,
  // so it must not count as a yes.
  EXPECT_FALSE(isDeleted);
  Press("Yes");
  EXPECT_TRUE(isDeleted);
  Pass(1);
  pressTwice("Send");
  EXPECT_EQ(sent, 1);
  // The first press is answered with a warning because unsent always names something here; the
  // second comes too soon to confirm it.
  pressTwice("Back");
  EXPECT_EQ(title(), "List") << "he is told first what he would lose";
  Press("Delete all of them");
  Press("Yes");
  // The presses in between have used up the earlier warning, so this Back warns again and only the
  // next one leaves.
  Press("Back");
  EXPECT_EQ(title(), "List") << "whoever goes on is told anew";
  Press("Back");
  EXPECT_EQ(title(), "Below");
}

TEST_F(PanelsTest, AreOpenedByAKeyAndChangeTheGame) {
  ASSERT_TRUE(ComesToCity());
  Cheats::Do("City", {"8"});
  ASSERT_TRUE(PassUntil([] { return !IsInCity(); }) && ReachesCity());
  Press(Key::F1);
  Press("Gladiators");
  ASSERT_TRUE(ScreenReader::Find(CurrentGame::gameData->fighters[0]->name));
  Press("Open");
  ASSERT_TRUE(ScreenReader::Find("Rarity")) << ScreenReader::Describe();
  Press(Key::F1);
  Pass(1);
  EXPECT_FALSE(QevWindow::Of<DeveloperWindow>().IsOpened());

  // This is a copy, compared as JSON after 200 draws to see that they left nothing behind in the
  // game.
  auto remembered = CurrentGame::gameData->lootItemsHaveBeenChosen;
  EXPECT_EQ(Cheats::Do("Draw", {"InitialTable/StartTable", "200"}), "");
  EXPECT_GT(QevWindow::Of<DeveloperWindow>().Current()->rows().size(), 3u);
  EXPECT_EQ(ToJson(CurrentGame::gameData->lootItemsHaveBeenChosen), ToJson(remembered)) << "it was only a trial";
  // A path that leads out of the folder of tables is answered with a message.
  EXPECT_NE(Cheats::Do("Draw", {"../Gifts"}), "");

  Pass(1);
  Press("Keep in sight");
  EXPECT_FALSE(Panel::AreOpen());
  auto* pane = World::Get().Find<DraggableGUI>();
  ASSERT_TRUE(pane) << "the page stays, in small";
  // The camera is free to move at first, so the press on the pane is what holds it until the
  // release.
  CityCamera::current->ToggleCamera(true);
  const vec2 title = Ui::Get().ToPixel(pane->object->Find("title")->Get<Rect>()->OnCanvas().Middle());
  Input::Get().Press(title);
  Pass(0.1);
  EXPECT_FALSE(CityCamera::current->CanMove()) << "the city would be dragged along";
  Input::Get().Release(title);
  Pass(0.1);
  EXPECT_TRUE(CityCamera::current->CanMove());
  const vec2 begins = pane->Get<Rect>()->at;
  auto isAt = [](const char* panel, vec2 at) {
    return DraggableGUI::FindAndEnable(*Panel::Find(panel)).Get<Rect>()->at == at;
  };
  // The first pane is still in its place, so the next one is put one STEP further in both
  // directions.
  EXPECT_TRUE(isAt("Orbs", begins + vec2(DraggableGUI::STEP)));
  // Moved down by 300, the first pane frees the spot where it began, and the next new one is put
  // there.
  pane->Get<Rect>()->at.y += 300;
  EXPECT_TRUE(isAt("Heroes", begins)) << "nothing lies there any more";

  for (const Panel& panel : Panel::All()) {
    SCOPED_TRACE(panel.title);
    // This panel needs a fight, and in the city asking for its rows is refused. The others must
    // give their rows and values here without a fault.
    if (panel.title == "Fight") {
      EXPECT_THROW(panel.rows(), Cheats::Fault);
      continue;
    }
    for (const Panel::Row& row : panel.rows())
      if (row.value) EXPECT_NO_THROW(row.value()) << row.label;
  }
}
}  // namespace
