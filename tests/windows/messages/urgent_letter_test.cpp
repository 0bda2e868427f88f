/*
 * Brings the running game to its city and checks how letters appear, expire and give their
 * presents. Most tests put letters straight into the player's log, while one fetches its letter
 * through OnlineMessagesController. Pass and PassUntil let the game run on, which it needs before
 * a change can be seen on the screen.
 */
#include "core/TimeManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/GameData.h"
#include "data/social/Gift.h"
#include "engine/files/json.h"
#include "engine/ui/scroll_view.h"
#include "rules/messages/OnlineMessagesController.h"
#include "services/standins/StandIns.h"
#include "support/running_game.h"
#include "windows/messages/OnlineMessagesWindow.h"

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
    // Delivery one second apart settles which is older. Adding 0 days makes the first letter
    // expire at the moment of its delivery, and it must be shown all the same.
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
  // The answer comes later through the callback, and a null gift means that nothing was given, so
  // the test waits for a real one.
  OnlineMessagesController::TakeGift(letters[0]->id, [&](const auto& gift) { isTaken = gift != nullptr; });
  ASSERT_TRUE(PassUntil([&] { return isTaken; }));
  // By this clock the device is 60 days ahead. If the letter were dropped as expired on the
  // device's word, the next look could bring it back as new, together with its present.
  game->Outside().TurnDeviceClock(TimeSpan::Days(60).TotalSeconds());
  TimeManager::Instance->Initialize();  // as on every return
  Pass(1);
  CurrentGame::gameData->RemoveExpiredMessages();
  look();
  EXPECT_EQ(OnlineMessagesController::CountNew(), 0);
}

TEST_F(UrgentLetterTest, ALetterNeverPromisesMoreTimeForItsPresentThanThereIs) {
  ASSERT_TRUE(ComesToCity());
  auto letter = std::make_shared<OnlineMessage>();
  letter->id = "present";
  letter->titleKey = "LETTER_WEEK_TITLE";
  letter->messageType = OnlineMessageType::TYPE_GIFT;
  letter->body = ToJson(GiftContent{{{"ResourceGift", "Hard Reward", 20}}, {}, {}});
  letter->deliveryDate = CurrentGame::ServerTime();
  // 25.5 hours read as 1d1h, and the spare half hour keeps that text steady while the window
  // opens.
  letter->dateOfExpiry = letter->deliveryDate + TimeSpan::Hours(25.5);
  CurrentGame::gameData->RegisterOnlineMessagesInLog({letter});
  OnlineMessagesController::OnMessagesChanged.Raise();
  Pass(1);
  Press("messages");
  Pass(1);
  auto says = [](const char* words) { return ScreenReader::Find(words).has_value(); };
  EXPECT_TRUE(says("Time left 1d1h")) << ScreenReader::Describe();
  // The log shares this letter object, so a new expiry reaches the open window. 90 seconds less
  // the 2 that pass is about 1m28, and the text looked for leaves out the last digit to allow for
  // small delays.
  letter->dateOfExpiry = CurrentGame::ServerTime().AddSeconds(90);
  Pass(2);
  EXPECT_TRUE(says("Time left 1m2")) << ScreenReader::Describe();
  letter->dateOfExpiry = CurrentGame::ServerTime().AddSeconds(1);
  Pass(3);
  EXPECT_TRUE(says("This gift has expired.")) << ScreenReader::Describe();
  EXPECT_FALSE(says("openGift"));
  Press("close");
  Pass(1);
  EXPECT_FALSE(says("Mail 1")) << "nothing is left to open";
  Press("messages");
  EXPECT_TRUE(OnlineMessagesController::GetMessages().empty()) << "he has seen that it is too late";
}

TEST_F(UrgentLetterTest, TheLetterThatIsReadStaysOpenWhileItsReaderWritesToUsAndTheNextBeginsAtItsFirstLine) {
  ASSERT_TRUE(ComesToCity());
  for (int i = 0; i < 3; ++i) {
    auto letter = std::make_shared<OnlineMessage>();
    letter->id = letter->titleKey = "Letter " + std::to_string(i);
    // Thirty lines are there to make the text long enough to scroll, otherwise an offset of 100
    // would prove nothing.
    for (int line = 0; line < 30; ++line) letter->body += "A line\n";
    letter->deliveryDate = CurrentGame::ServerTime().AddSeconds(-i);
    letter->dateOfExpiry = letter->deliveryDate.AddDays(1);
    CurrentGame::gameData->RegisterOnlineMessagesInLog({letter});
  }
  auto& window = QevWindow::Of<OnlineMessagesAndSocialWindow>();
  window.Open();
  Pass(0.5);
  auto* text = window.object->Find("body")->GetInParents<ScrollView>();
  text->SetOffset(100);
  Press("Letter 1");
  EXPECT_EQ(text->Offset(), 0);
  // Scrolled once more so that the return can be judged: an offset of 0 after Back would mean that
  // the letter had been opened anew.
  text->SetOffset(100);
  Press("writeToUs");
  Pass(0.5);
  EXPECT_FALSE(window.IsSeen());
  Press(Key::Back);
  EXPECT_EQ(ScreenReader::Find("letterTitle")->words, "Letter 1");
  EXPECT_EQ(text->Offset(), 100);
}
}  // namespace
