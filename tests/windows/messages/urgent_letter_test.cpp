#include "core/TimeManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/GameData.h"
#include "rules/messages/OnlineMessagesController.h"
#include "services/standins/StandIns.h"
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
    letter->dateOfExpiry = letter->deliveryDate.AddDays(i);  // the first one's time is over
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

TEST_F(UrgentLetterTest, APresentIsThePlayersOnceThoughHisDeviceIsAheadOfTheServer) {
  ASSERT_TRUE(ComesToCity());
  DeviceClock::Advance(TimeSpan::Hours(1));  // the first letter has been written
  auto look = [this] {
    OnlineMessagesController::Instance->ForceCheckForNewOnlineMessages();
    Pass(1);
  };
  look();
  auto letters = OnlineMessagesController::GetMessages();
  ASSERT_EQ(letters.size(), 1u);
  bool isTaken = false;
  OnlineMessagesController::TakeGift(letters[0]->id, [&](const auto& gift) { isTaken = gift != nullptr; });
  ASSERT_TRUE(PassUntil([&] { return isTaken; }));
  game->Outside().TurnDeviceClock(TimeSpan::Days(60).TotalSeconds());
  TimeManager::Instance->Initialize();  // as on every return
  Pass(1);
  CurrentGame::gameData->RemoveExpiredMessages();
  look();
  EXPECT_EQ(OnlineMessagesController::CountNew(), 0);
}
}  // namespace
