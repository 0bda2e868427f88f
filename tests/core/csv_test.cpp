/*
 * Fixes the rules by which tables are read, from the single line through rows found by key to
 * typed cells found by column and row. The cases for one line include the odd ones, such as stray
 * quotes and empty ends, because files in use depend on them. The last test feeds in damaged text
 * and compares nothing: it is enough that the reader comes through.
 */
#include "core/tables/CSVDictionary.h"
#include "data/enums/EquipableType.h"
#include "engine/base/log.h"
#include "support/fuzz.h"

namespace {
using Fields = std::vector<std::string>;

TEST(CSVReaderTest, LinesAreSplitAsTheToolsThatWriteThemExpect) {
  // An empty field at the very end is dropped, so "a," gives one field, yet a closing "\r" leaves
  // an empty one behind.
  struct {
    const char* line;
    Fields fields;
    // '\0' lets the reader choose by count: "a,b,c;d" has two commas against one semicolon and is
    // split at commas, while the tie in "a,b;c" goes to the semicolon.
    char separator = ',';
  } cases[] = {
      {"a,b", {"a", "b"}},
      {"a,,b", {"a", "", "b"}},
      {",a", {"", "a"}},
      {"a,", {"a"}},
      {",", {""}},
      {"", {}},
      {"a,b\r", {"a", "b", ""}},
      {"\"x,y\",z", {"x,y", "z"}},
      {"\"\"", {"\"\""}},
      {"\"ab\"cd,e", {"ab", "cd", "e"}},
      {"\"abc,d", {"\"abc", "d"}},
      {"\"a\"\"b\"", {"a\"\"b"}},
      {"\"a\"\"b", {"a", "\"b"}},
      {"a;b;c,d", {"a", "b", "c,d"}, '\0'},
      {"a,b;c", {"a,b", "c"}, '\0'},
      {"a,b,c;d", {"a", "b", "c;d"}, '\0'},
  };
  for (auto& c : cases) EXPECT_EQ(CSVReader::SplitCsvLine(c.line, c.separator), c.fields) << c.line;
}

TEST(CSVReaderTest, RowsThatAreShortLackCells) {
  auto table = CSVReader::SplitCsvDictionary("KEY,EN,ES\nhi,Hi,Hola\nok,OK\nhi,again\n", 0, true, ',');
  // The heading counts as a row, under KEY. Keys are put in capitals, and of the two rows "hi" the
  // first stays. A cell that the row lacks is nullopt, not an empty text.
  EXPECT_EQ(table.size(), 3u);
  EXPECT_EQ(table.at("HI"), (CSVReader::Cells{"Hi", "Hola"}));
  EXPECT_EQ(table.at("OK"), (CSVReader::Cells{"OK", std::nullopt}));
  EXPECT_EQ(CSVReader::FindRow("a,1\nb,2", "table", 0, "b"), (Fields{"b", "2"}));
}

TEST(CSVDictionaryTest, CellsAreReadByColumnAndRow) {
  CSVDictionary items("Name,TYPE,cost,weight,sold\nsword,ONEHAND,12x,\"1,5\",true\nshield,shield,,2.5,no", "items", 0,
                      ',');
  Log::Capture log;
  EXPECT_EQ(items.valuesLength(), 2);
  EXPECT_EQ(items.GetString("name", 1), "shield");
  EXPECT_EQ(items.GetEnum<EquipableType>("type", 1), EquipableType::SHIELD);
  EXPECT_THROW(items.GetEnum<EquipableType>("name", 0), std::invalid_argument);
  // The quoted "1,5" is one cell, and its comma is read as a decimal point.
  EXPECT_FLOAT_EQ(items.GetFloat("weight", 0), 1.5f);
  EXPECT_TRUE(items.GetBool("sold", 0));
  // An empty cell is a silent 0, whereas "12x" below is also 0 but logged; hence the look at the
  // log in between.
  EXPECT_EQ(items.GetInt("cost", 1), 0);
  EXPECT_TRUE(log.Lines().empty());
  EXPECT_EQ(items.GetInt("cost", 0), 0);
  EXPECT_TRUE(log.Has("ERROR PARSING INT 'cost': 12x in items [index 0]"));
  EXPECT_EQ(items.GetString("colour", 0), "");
  EXPECT_TRUE(log.Has("ERROR PARSING STRING  'COLOUR': doesn't exist in file items"));
}

TEST(CSVReaderTest, SurvivesDamagedTables) {
  Log::Silence silence;
  Fuzz({"KEY,EN,ES\nhi,\"Hi, \"\"you\"\"\",Hola\r\nok;OK;;\n", "a,b\n\"c"}, [](const std::string& text) {
    CSVReader::SplitCsvDictionary(text, 0, true, ',');
    CSVReader::SplitCsvDictionary(text, 1, false, '\0');
  });
}
}  // namespace
