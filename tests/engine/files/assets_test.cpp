/*
 * Writes definitions and tables into a folder of its own and loads them through Assets.
 * Definitions are JSON files that name a type or another entry they are like; the tests follow how
 * such entries are merged, shared, read anew after a change and reported when faulty. Tables are
 * CSV files whose columns fill the fields of records, and their splitting into cells is checked by
 * itself and with damaged text.
 */
#include "engine/files/assets.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/base/log.h"
#include "engine/files/files.h"
#include "support/fuzz.h"

namespace {
ENUM(Grip, int, ONE, TWO)

struct TestSkill : DataAsset {
  float value = 0;
  DESCRIBED_CLASS(TestSkill)
};
DESCRIBE(TestSkill) {
  type.Base<DataAsset>();
  FIELDS(value);
}
// Described but not a DataAsset, so it can be a member of a definition and never one by itself.
struct TestReach {
  int near = 0;
  int far = 9;
  DESCRIBED(TestReach)
};
DESCRIBE(TestReach) { FIELDS(near, far); }
struct TestItem : DataAsset {
  int price = 1;
  TestReach reach;
  std::vector<int> levels;
  AssetRef<TestSkill> skill;
  bool ready = false;
  // Runs after the fields are read. Since ready is not among the FIELDS, it can only become true
  // here.
  void OnLoaded() override { ready = price > 0; }
  DESCRIBED_CLASS(TestItem)
};
DESCRIBE(TestItem) {
  type.Base<DataAsset>();
  FIELDS(price, reach, levels, skill);
}
struct TestWeapon : TestItem {
  // Has the name of the key that gives the class in a file, which is why the sword's file writes
  // $type for the class and type for this field.
  Grip type = Grip::ONE;
  std::map<std::string, int> COST;
  DESCRIBED_CLASS(TestWeapon)
};
DESCRIBE(TestWeapon) {
  type.Base<TestItem>();
  FIELDS(type, COST);
}

class AssetsTest : public testing::Test {
 protected:
  // The former root is kept in before, which is why it is read ahead of the change.
  AssetsTest() : before(Assets::Root()) { Assets::SetRoot(root); }
  ~AssetsTest() override {
    Assets::SetRoot(before);
    std::filesystem::remove_all(root);
  }
  // Forgets what is loaded, so that the next Load reads the new text.
  void Put(const std::string& path, const std::string& text) {
    Files::Write(root + "/" + path, text);
    Assets::Forget();
  }
  std::string before, root = Files::DataFolder() + "/assets";
  Log::Capture log;
};

TEST_F(AssetsTest, AnEntryIsMadeOnceAndMayBeLikeAnother) {
  Put("Items/Stick.json",
      R"({"type": "TestItem", "price": 3, "levels": [1, 2], "reach": {"near": 1}, "skill": "Skills/Stab"})");
  // Starts from all that Stick has. The record reach is merged member by member, so near stays 1
  // while far becomes 4, but the list levels is replaced as a whole.
  Put("Items/Sword.json",
      R"({"$type": "TestWeapon", "like": "Items/Stick", "type": "TWO", "reach": {"far": 4}, "levels": [5],
      "COST": "GOLD 20; WOOD 5"})");
  // Like something that is itself like another; its class TestWeapon comes from Sword. The key //
  // holds a remark and is no member.
  Put("Items/Long Sword.json", R"({"//": "only dearer", "like": "Items/Sword", "price": 30})");
  Put("Skills/Stab.json", R"({"type": "TestSkill", "value": 0.5})");
  auto* sword = Assets::Load<TestWeapon>("Items/Long Sword");
  ASSERT_TRUE(sword) << log.Lines()[0].text;
  // Asking by the base class finds the same object, as there is one for each path.
  EXPECT_EQ(Assets::Load<TestItem>("Items/Long Sword"), sword) << "the same path gives the same object";
  EXPECT_EQ(sword->name, "Long Sword");
  EXPECT_EQ(sword->price, 30);
  EXPECT_EQ(sword->type, Grip::TWO);
  EXPECT_EQ(sword->levels, std::vector<int>{5});
  EXPECT_EQ(sword->reach.near, 1);
  EXPECT_EQ(sword->reach.far, 4);
  EXPECT_EQ(sword->COST["GOLD"], 20);
  EXPECT_TRUE(sword->ready);
  EXPECT_EQ(sword->skill->value, 0.5f);

  std::string names;
  // Finds the derived weapons too but not the skill, and comes in the order of the names.
  for (TestItem* item : Assets::LoadAll<TestItem>("")) names += item->name + ";";
  EXPECT_EQ(names, "Long Sword;Stick;Sword;");
  EXPECT_TRUE(Assets::Exists("Skills/Stab"));
  EXPECT_FALSE(Assets::Exists("Skills/Sta"));
  EXPECT_EQ(log.Count(LogLevel::Error), 0);

  AssetRef<TestSkill> held = sword->skill;
  // The reference looks its entry up again after Put has made Assets forget it, while the plain
  // pointer sword still leads to the old object.
  Put("Skills/Stab.json", R"({"type": "TestSkill", "value": 0.75})");
  EXPECT_EQ(held->value, 0.75f) << "references follow a changed file";
  EXPECT_EQ(sword->price, 30) << "who holds an old entry can go on reading it";
}

TEST_F(AssetsTest, FaultsAreLoggedOnceAndReadAsNone) {
  struct Case {
    const char* text;
    const char* error;
  };
  for (auto [text, error] : std::initializer_list<Case>{
           {R"({"type": "TestItem", "prise": 3})", "Bad: line 1, prise: TestItem has no member of that name"},
           {"{\"type\": \"TestItem\",\n\"reach\": {\"near\": \"x\"}}", "Bad: line 2, reach.near: \"x\" is no integer"},
           {R"({"price": 3})", "Bad: names no type"},
           {R"({"type": "TestReach"})", "Bad: TestReach is no kind of definition"},
           {R"({"like": "Bad"})", "Bad: is like itself"},
           {R"({"like": "Other"})", "Other: is like itself"},
           {R"({"like": "Gone"})", "Bad: is like Gone, which cannot be read"},
           {R"({"type": "TestSkill"})", "Bad: is a TestSkill, not a TestItem"},
           {"", "Bad: line 1: expected {"},
       }) {
    // Together with the case that is like Other this makes a circle of two, which must end in an
    // error and not in endless loading.
    Put("Other.json", R"({"like": "Bad"})");
    Put("Bad.json", text);
    Log::Capture lines;
    EXPECT_EQ(Assets::Load<TestItem>("Bad"), nullptr);
    EXPECT_TRUE(lines.Has(error)) << error << "\n" << lines.Lines()[0].text;
    size_t count = lines.Lines().size();
    // The failure is remembered: a second Load gives null again without another line in the log.
    EXPECT_EQ(Assets::Load<TestItem>("Bad"), nullptr);
    EXPECT_EQ(lines.Lines().size(), count);
  }
  // The file exists and is valid, but it lies outside the root and must not be reached by a path
  // with dots.
  Files::Write(root + "/../secret.json", R"({"type": "TestItem"})");
  EXPECT_EQ(Assets::Load<TestItem>("../secret"), nullptr);
  EXPECT_EQ(Assets::Load<TestItem>("missing"), nullptr);
}

TEST_F(AssetsTest, TablesFillRecordsByTheirColumns) {
  // Begins with a byte order mark, which must not become part of the first heading. COST_GOLD
  // fills the entry GOLD of COST, the empty COST_STONE makes no entry, and the blank last line is
  // no row.
  Put("Balance.csv", "\xEF\xBB\xBFprice,type,COST_GOLD,COST_STONE,levels\r\n5,TWO,100,,1; 2\r\n,ONE,x\r\n\r\n");
  auto rows = Assets::LoadTable<TestWeapon>("Balance");
  ASSERT_EQ(rows.size(), 2u);
  EXPECT_EQ(rows[0].COST, (std::map<std::string, int>{{"GOLD", 100}}));
  EXPECT_EQ(rows[0].levels, (std::vector<int>{1, 2}));
  EXPECT_EQ(rows[1].price, 1) << "an empty cell keeps the default";
  // Rows are counted from 1 with the headings included, so the second record is row 3. Its bad
  // cell is logged and the rest of the row kept.
  EXPECT_TRUE(log.Has("Balance.csv, row 3, COST_GOLD: \"x\" does not fit"));
  EXPECT_TRUE(Assets::LoadTable<TestWeapon>("Missing").empty());
  EXPECT_TRUE(log.Has("There is no table Missing.csv"));
}

TEST(CsvTest, QuotesSeparatorsAndLineEndsAreUnderstood) {
  using Rows = std::vector<CsvRow>;
  // A table split by semicolons keeps its commas as text, a doubled quote inside quotes is one
  // quote, and a quote never closed takes in all that follows. Bytes that are not UTF-8 become
  // U+FFFD.
  for (auto& [text, rows] : std::initializer_list<std::pair<const char*, Rows>>{
           {"", {}},
           {"a,b", {{"a", "b"}}},
           {"a,b\n", {{"a", "b"}}},
           {"a,,\r\n,b", {{"a", "", ""}, {"", "b"}}},
           {"a;b,c;d\n1,2;3;4", {{"a", "b,c", "d"}, {"1,2", "3", "4"}}},
           {"\"x,\"\"y\"\"\nz\",2", {{"x,\"y\"\nz", "2"}}},
           {"\"open,2\n3", {{"open,2\n3"}}},
           {"a\"b\",\"c\"d", {{"a\"b\"", "cd"}}},
           {"\xFF,b", {{"\xEF\xBF\xBD", "b"}}},
       })
    EXPECT_EQ(SplitCsv(text), rows) << text;
}

TEST(CsvTest, SurvivesDamagedTables) {
  Fuzz({"price,type,COST_GOLD,COST_STONE,levels\r\n5,TWO,100,,1; 2\r\n,\"ON\"\"E\",x\r\n\r\n",
        "price;levels\n\"1\";\"2;3\"\n"},
       [](const std::string& text) {
         CsvTable table(text);
         std::vector<TestWeapon> rows;
         table.ReadAll(TypeOf<std::vector<TestWeapon>>(), &rows);
         // However damaged the text is, each row still gives one record, even when none of its
         // cells fit.
         EXPECT_EQ(rows.size(), table.Rows());
       });
}
}  // namespace
