/*
 * Drives the staff pages of the developer window inside a running game and checks that what is
 * sent there holds from the next start on. A test signs in with StaffIsThere, reaches a page with
 * Opens, edits and sends through Row, Press and Corrects, and starts anew to read the result.
 * StaffIsThere starts the game itself, so it comes before Opens, and in the middle of a test it
 * also counts as the next start.
 */
#include "core/texts/LocalizationDelta.h"
#include "core/texts/LocalizationManager.h"
#include "devtools/Cheats.h"
#include "devtools/DeveloperWindow.h"
#include "devtools/staff/StaffDesk.h"
#include "online/PlayFabCore.h"
#include "rules/clan_wars/ClanWarsConfig.h"
#include "rules/clans/Clan.h"
#include "support/running_game.h"

namespace {
class ForAllPlayersTest : public RunningGame {
 protected:
  bool StaffIsThere() {
    if (!ComesToCity()) return false;
    StaffDesk::Get().SetPreviewMode(false);
    // The first call in a test employs the key, later ones sign in with it. The fixture object is
    // new for each test, so isKnown_ begins as false there.
    isKnown_ ? StaffDesk::Get().SignIn("a long key") : StaffDesk::Get().Employ("a long key");
    isKnown_ = true;
    return PassUntil([] { return StaffDesk::Get().IsSignedIn(); });
  }
  // The name serves twice: as the beginning of a row's label in the menu and as the exact title
  // that is waited for.
  bool Opens(const char* page) {
    Cheats::Do("Menu", {"For all players"});
    Pass(0.5);
    Press(page, "Open");
    return PassUntil([&] { return Page().title == page; });
  }
  static const Panel& Page() { return *QevWindow::Of<DeveloperWindow>().Current(); }
  // The first row whose label begins with the text is taken, so a short text such as "0" depends
  // on the order of the rows. The row is a copy and stays usable when the list it came from is
  // gone.
  static Panel::Row Row(const std::string& label) {
    for (auto& row : Page().rows())
      if (row.label.starts_with(label)) return row;
    throw std::runtime_error("no row " + label + " on the page " + Page().title);
  }
  // Only the first matching row is searched, and the button's label must match exactly. What
  // press() throws goes on to the test, which counts on it in EXPECT_THROW.
  void Press(const std::string& row, const std::string& button) {
    for (auto& b : Row(row).buttons)
      if (b.label == button) {
        b.press();
        return Pass(0.5);
      }
    throw std::runtime_error("no button " + button + " in the row " + row);
  }
  static void Corrects(const std::string& key) {
    Panel::Row another = Row("Another text");
    another.write(key);
    another.buttons[0].press();
  }

 private:
  bool isKnown_ = false;
};

TEST_F(ForAllPlayersTest, ACorrectedTextIsReadFromTheNextStartOnUntilItIsTakenBack) {
  ASSERT_TRUE(StaffIsThere() && Opens("Corrected texts"));
  auto& texts = LocalizationManager::getInstance();
  std::string own = texts.GetText("MISSIONS");
  EXPECT_THROW(Corrects("NO_SUCH_TEXT"), Cheats::Fault);
  Corrects("missions");
  Press("MISSIONS", "Open");
  EXPECT_EQ(Row("ENGLISH").value(), own);
  Row("ENGLISH").write("Quests, \"great\" ones");
  Row("GERMAN").write("Große Taten");
  Panel::Back();
  EXPECT_NE(Page().unsent(), "") << "nobody leaves without a word";
  Press("Corrected texts", "Send");
  EXPECT_EQ(Page().unsent(), "");
  EXPECT_EQ(texts.GetText("MISSIONS"), own);
  ASSERT_TRUE(ComesToCity());
  EXPECT_EQ(texts.GetText("MISSIONS"), "Quests, \"great\" ones");
  // English and German were corrected but Spanish was not, so its own text must show even with the
  // corrections laid over it.
  texts.LoadLanguageV2("spanish");
  LocalizationDelta::LoadRecentEntriesIntoLocalizationManager();
  EXPECT_EQ(texts.GetText("MISSIONS"), "Misiones") << "nobody has corrected that";
  texts.LoadLanguageV2("english");

  // The program lives on between two starts in a test, so texts once corrected would stay in
  // memory. Loading the languages again brings back the game's own, then the corrections are laid
  // over them. English comes last because it is read next.
  auto comesAnew = [&] {
    if (!ComesToCity()) return false;
    for (const char* language : {"german", "english"}) texts.LoadLanguageV2(language);  // as a new program does
    LocalizationDelta::LoadRecentEntriesIntoLocalizationManager();
    return true;
  };
  ASSERT_TRUE(StaffIsThere() && Opens("Corrected texts"));
  Press("MISSIONS", "Open");
  EXPECT_EQ(Row("GERMAN").value(), "Große Taten");
  Panel::Back();
  Press("MISSIONS", "Remove");
  Press("Corrected texts", "Send");
  ASSERT_TRUE(comesAnew());
  EXPECT_EQ(texts.GetText("MISSIONS"), own);

  ASSERT_TRUE(StaffIsThere() && Opens("Corrected texts"));
  // The key is sent without a new text first and filled in on a second visit, so this changes an
  // entry that was already sent.
  Corrects("missions");
  Press("Corrected texts", "Send");
  ASSERT_TRUE(Opens("Corrected texts"));
  Press("MISSIONS", "Open");
  Row("ENGLISH").write("Quests");
  Row("SPANISH").write("Encargos");
  Panel::Back();
  Press("Corrected texts", "Send");
  ASSERT_TRUE(comesAnew());
  EXPECT_EQ(texts.GetText("MISSIONS"), "Quests");
  ASSERT_TRUE(StaffIsThere() && Opens("Corrected texts"));
  Press("Corrected texts", "The game's own");
  Press("All of it goes", "Yes");
  ASSERT_TRUE(comesAnew());
  EXPECT_EQ(texts.GetText("MISSIONS"), own);
}

TEST_F(ForAllPlayersTest, SwitchesAndRulesOfWarsHoldFromTheNextStartOn) {
  ASSERT_TRUE(StaffIsThere() && Opens("Switches"));
  auto choose = [&](const char* name, const char* choice) {
    Press(name, "Choose");
    Press(choice, "Take");
  };
  EXPECT_FALSE(PlayFabCore::Instance->enableEventTracker);
  choose("EnableEventTracker", "On");
  choose("SummerSkin", "On");
  choose("SummerSkin", "As it comes");
  EXPECT_THROW(choose("EnableClanWars", "Off"), std::runtime_error) << "that would change nothing";
  // The refused choice has left its page of choices open, and Send is one page below.
  Panel::Back();
  Press("Switches", "Send");
  ASSERT_TRUE(Opens("Rules of clan wars"));
  int before = ClanWarsRemoteProperties::Get().xpForWin;
  Row("xpForWin").write(std::to_string(before + 7));
  Press("Rules of clan wars", "Send");
  ASSERT_TRUE(ComesToCity());
  EXPECT_TRUE(PlayFabCore::Instance->enableEventTracker);
  EXPECT_FALSE(PlayFabCore::Instance->summerSkinEnabled);
  EXPECT_EQ(ClanWarsRemoteProperties::Get().xpForWin, before + 7);
  // The text counts rewards from 1 and MaxReward from 0, so maxReward1 is read as MaxReward(0).
  ClanWarsRemoteProperties::Take({{ClanWarsRemoteProperties::KEY, R"({"maxReward1": 80, "fameForWin": 650})"}});
  EXPECT_EQ(ClanWarsRemoteProperties::Get().MaxReward(0), 80);
  // Without the key, the rules in force stay. An empty object under the key is different: it
  // brings back the values from the beginning, such as xpForWin.
  ClanWarsRemoteProperties::Take({});
  EXPECT_EQ(ClanWarsRemoteProperties::Get().MaxReward(0), 80) << "until the next start";
  ClanWarsRemoteProperties::Take({{ClanWarsRemoteProperties::KEY, "{}"}});
  EXPECT_EQ(ClanWarsRemoteProperties::Get().xpForWin, before);
}

TEST_F(ForAllPlayersTest, NobodyIsLockedOutForAVersionThatThereIsNot) {
  ASSERT_TRUE(StaffIsThere() && Opens("Oldest version that plays"));
  Row("minPlayFabVersionAndroid").write("v.99.0.0");
  Press("forcedUpdateAndroid", "Switch");
  EXPECT_THROW(Press("Oldest version that plays", "Send"), Cheats::Fault);
  EXPECT_TRUE(ComesToCity());
}

TEST_F(ForAllPlayersTest, AClanIsToBeFoundByTheIdThatPlayersSee) {
  ASSERT_TRUE(StaffIsThere());
  std::vector<ClanInfoData> found;
  // The old result is emptied first, or the wait would end with it at once. Finding no clan and
  // getting no answer both end as false.
  auto find = [&](const std::string& name) {
    found.clear();
    Clan::FindClans(name, [&](bool, const auto& clans) { found = clans; });
    return PassUntil([&] { return !found.empty(); });
  };
  ASSERT_TRUE(find("Two Rivers") && Opens("Clans to be found"));
  Page().rows().back().buttons.at(0).press();
  Press("0", "Open");
  Row("teamName").write("Two Rivers");
  Panel::Back();
  EXPECT_THROW(Press("Clans to be found", "Send"), Cheats::Fault) << "nobody would find it";
  Press("0", "Open");
  Row("teamId").write("#" + found[0].teamId);
  Panel::Back();
  Press("Clans to be found", "Send");
  // An empty name brings the clans to be found, here the single entry just sent.
  ASSERT_TRUE(find(""));
  ASSERT_EQ(found.size(), 1u);
  EXPECT_EQ(found[0].teamName, "Two Rivers");
}

TEST_F(ForAllPlayersTest, CorrectedTextsWhoseAnswerGotLostCanBeSentOnOrTakenBack) {
  ASSERT_TRUE(StaffIsThere() && Opens("Corrected texts"));
  BackendStandIn& way = StaffDesk::ServerHere().WayOf("staff");
  // Press lets 0.5 pass, less than the delay of 1, so the network goes down when the request has
  // left but its answer is not back.
  auto losesAnswer = [&] {
    way.delay = 1;
    Press("Corrected texts", "Send");
    game->Outside().network.SetUp(false);
    Pass(3);
    game->Outside().network.SetUp(true);
    way.delay = 0;
  };
  Corrects("MISSIONS");
  losesAnswer();
  Corrects("LETTER_SORRY_TITLE");
  Press("Corrected texts", "Send");
  EXPECT_EQ(Page().unsent(), "") << "nobody else has changed them";
  Corrects("LETTER_PRESENT_TITLE");
  losesAnswer();
  Press("LETTER_PRESENT_TITLE", "Remove");
  EXPECT_NE(Page().unsent(), "") << "players may have it";
  Press("Corrected texts", "Send");
  Panel::Back();
  ASSERT_TRUE(Opens("Corrected texts"));
  // MISSIONS and LETTER_SORRY_TITLE remain; with the row that sends and the row for another text
  // that makes 4.
  EXPECT_EQ(Page().rows().size(), 4u);
}
}  // namespace
