#include "core/texts/VeltrinLocalization.h"
#include "data/player/GameData.h"
#include "support/running_game.h"

namespace {
class UrgentLetterTest : public RunningGame {};

TEST_F(UrgentLetterTest, TheyOpenByThemselvesInTheQuietCityTheOldestFirstAndOnlyOnce) {
  ASSERT_TRUE(ComesToCity());
  const char* texts[] = {"LETTER_WEEK_TEXT", "FEEDBACK_TITLE"};
  for (int i = 0; i < 2; ++i) {
    auto letter = std::make_shared<OnlineMessage>();
    letter->id = "urgent" + std::to_string(i);
    letter->titleKey = texts[i];
    letter->descriptionKey = "LETTER_WEEK_TEXT";
    letter->hasToShowAutomatically = true;
    letter->deliveryDate = CurrentGame::ServerTime().AddSeconds(i);
    letter->dateOfExpiry = letter->deliveryDate.AddDays(1);
    CurrentGame::gameData->RegisterOnlineMessagesInLog({letter});
  }
  auto isShown = [] { return ScreenReader::Find("letterTitle").has_value(); };
  for (const char* text : texts) {
    ASSERT_TRUE(PassUntil(isShown));
    EXPECT_EQ(ScreenReader::Find("letterTitle")->words, VeltrinLocalization::Get(text));
    Press("close");
    Pass(1);
  }
  Pass(2);
  EXPECT_FALSE(isShown());
}
}  // namespace
