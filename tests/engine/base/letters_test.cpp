/*
 * Sorts names by ToSortKey and expects marked letters beside their plain ones, capitals level with
 * small letters, and Hangul syllables left undivided.
 */
#include "engine/base/letters.h"

#include <gtest/gtest.h>

namespace {
TEST(LettersTest, NamesStandWhereTheirLettersDoWithoutMarks) {
  std::vector<std::string> names{"Zoe", "Özgür", "anna", "İlkay", "Paul", "Şahin", "Élodie", "Titus"};
  std::ranges::sort(names, {}, ToSortKey);
  EXPECT_EQ(names, (std::vector<std::string>{"anna", "Élodie", "İlkay", "Özgür", "Paul", "Şahin", "Titus", "Zoe"}));
  EXPECT_EQ(ToSortKey("강민 Ёж"), "강민 еж") << "syllables stay whole";
}
}  // namespace
