#include "data/player/GameData.h"
#include "support/running_game.h"

namespace {
class UrgentLetterTest : public RunningGame {};

TEST_F(UrgentLetterTest, ItOpensByItselfInTheQuietCityAndOnlyOnce) {
  ASSERT_TRUE(ComesToCity());
  auto letter = std::make_shared<OnlineMessage>();
  letter->id = "urgent";
  letter->titleKey = "LETTER_WEEK_TITLE";
  letter->descriptionKey = "LETTER_WEEK_TEXT";
  letter->hasToShowAutomatically = true;
  letter->deliveryDate = CurrentGame::ServerTime();
  letter->dateOfExpiry = letter->deliveryDate.AddDays(1);
  CurrentGame::gameData->RegisterOnlineMessagesInLog({letter});
  auto isShown = [] { return ScreenReader::Find("letterTitle").has_value(); };
  ASSERT_TRUE(PassUntil(isShown));
  Press("close");
  Pass(2);
  EXPECT_FALSE(isShown());
}
}  // namespace
