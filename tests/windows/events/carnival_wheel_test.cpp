/*
 * Plays the carnival's wheel through its windows: spinning, meeting the skull, trying again,
 * saving the bag, and standing there when the next carnival takes over. The constructor keeps an
 * order: game data and clock, then the managers, then a carnival with its tickets, and the window
 * last. Tests press buttons by name or swipe, and read the outcome from spinGame in the shared
 * game data, from the pending rewards or from the words on the screen. Where chance would decide,
 * they write into spinGame and open the window again to show it.
 */
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/files/json.h"
#include "engine/sound/source.h"
#include "engine/ui/check.h"
#include "rules/events/LiveEventManager.h"
#include "rules/rewards/RewardsManager.h"
#include "support/at_windows.h"
#include "windows/events/carnival/SeasonEventMerchantWindow.h"
#include "windows/events/carnival/SeasonEventSpinWindow.h"

namespace {
// A player with tickets for three games, before the wheel of the first shipped carnival.
class CarnivalWheelTest : public AtWindows {
 protected:
  CarnivalWheelTest() {
    CurrentGame::gameData = std::make_shared<GameData>();
    // The clock stands still within the dates that Begin sets, which run from 30 April to 3 May
    // for the first carnival.
    CurrentGame::serverClock = [] { return DateTime(2026, 5, 1); };
    world.Create("Events").Add<LiveEventManager>();
    world.Create("Resources").Add<QevResourcesManager>().Initialize(CurrentGame::gameData);
    Begin(0, 3);
    QevWindow::Of<SeasonEventSpinWindow>().Open();
    Wait(1);
  }
  // Both are static and outlive the test, so the next one must not find them.
  ~CarnivalWheelTest() override {
    CurrentGame::gameData = nullptr;
    CurrentGame::serverClock = nullptr;
  }
  // Replaces the running event with the carnival at this index of the shipped list and sets, not
  // adds, the tickets for so many games. Three games of the first show as "x 9" and two of the
  // second as "x 6", so a game costs 3 in both.
  void Begin(size_t carnival, int games) {
    std::vector<SerializableCarnival> carnivals;
    EXPECT_TRUE(FromJson(*Assets::ReadText("backend/title/liveEventsCarnival.json"), carnivals));
    auto event = std::make_shared<SerializableLiveEvent>();
    event->m_carnival = std::make_shared<SerializableCarnival>(carnivals.at(carnival));
    event->SetDates(DateTime(2026, 4, 30), DateTime(2026, 4, 30), DateTime(2026, 5, 3 + int(carnival)));
    auto [type, price] = event->m_carnival->m_carnivalSpinCost;
    QevResourcesManager::Instance->SetResource(type, price * games);
    world.Find<LiveEventManager>()->ConfigureEvent(event);
  }
  SpinMinigameFsm& Game() { return *world.Find<SpinMinigameFsm>(); }
  // As a slow mouse does it, which tells of each step by itself.
  void Swipe() {
    vec2 at = Ui::Get().ToPixel(Game().Get<Rect>()->OnCanvas().Middle());
    Input::Get().Press(at);
    // Twelve pictures with four moves of 2 pixels each: 96 pixels to the right within a fifth of a
    // second.
    for (int picture = 0; picture < 12; ++picture) {
      for (int step = 0; step < 4; ++step) Input::Get().Move(at += vec2(2, 0));
      Wait(1 / 60.0f);
    }
    Input::Get().Release(at);
    Wait(0.5f);
  }
  // Writes the bad end into the data instead of spinning until it comes. The bag gets all that is
  // on the wheel, so there is something to lose. The window has to be opened again to show it.
  void MeetTheSkull() {
    Press("startSpinButton");
    Wait(2);
    SpinGameData& game = *CurrentGame::gameData->spinGame;
    game.bag = game.wheel;
    game.isDead = true;
  }
};

TEST_F(CarnivalWheelTest, ThePointerStandsOnWhatWasDrawnAndTheBagGoesHome) {
  Press("startSpinButton");
  Wait(2);
  int won = 0, lost = 0;
  auto look = [&](const SpinPiece* piece) {
    auto& wheel = *Game().Get<SpinWheel>();
    // The slice under the pointer lies at minus the wheel's angle, brought into one turn: at 400
    // it is 3600 - 400 = 3200, and 3200 mod 360 = 320. The angle has to stay within 3600, since
    // fmod keeps the sign and a negative result fits no slice.
    float under = std::fmod(3600 - wheel.angle, 360.0f);
    for (const SpinWheel::Slice& slice : wheel.slices)
      if (slice.from <= under && under < slice.to)
        EXPECT_EQ(slice.icon, piece ? SpinMinigameFsm::IconOf(*piece->rewardCollection->kind) : "skull");
  };
  // The pointer is compared at the moment when a result is handed over, not after the wait.
  Game().OnRewardCollected.Add(&Game(), [&](const SpinPiece& piece) { look(&piece), ++won; });
  Game().OnDeadCollected.Add(&Game(), [&] { look(nullptr), ++lost; });
  for (int i = 0; i < 3 && !lost; ++i) {
    auto kept = CurrentGame::gameData->spinGame->bag.size();
    Swipe();
    const SpinGameData& game = *CurrentGame::gameData->spinGame;
    // The result is in the data half a second after the swipe, while the wheel is given nine more
    // seconds to come to rest on it.
    EXPECT_TRUE(game.isDead || game.bag.size() == kept + 1) << "before the wheel stands";
    Wait(9);
  }
  // Without a skull three swipes make three wins. With one the sum must be won + 1, so the skull
  // is told exactly once.
  EXPECT_EQ(won + lost, lost ? won + 1 : 3);
  if (lost) return;
  Press("Take the bag");
  Wait(1);
  EXPECT_EQ(RewardsManager::CountPendingRewards(), 1);
  EXPECT_FALSE(CurrentGame::gameData->spinGame);
}

TEST_F(CarnivalWheelTest, WhoPlaysOnWithTwoTapsDoesNotSpinAtOnce) {
  Press("startSpinButton");
  Wait(2);
  EXPECT_FALSE(ScreenReader::Find("closeButton")->enabled) << "whoever has paid turns the wheel";
  EXPECT_FALSE(ScreenReader::Find("Take the bag")->enabled) << "it is empty";
  QevResourcesManager::Instance->SetResource(ResourceTypes::HARD_COIN, 100);
  CurrentGame::gameData->spinGame->isDead = true;
  QevWindow::Of<SeasonEventSpinWindow>().Open();
  Wait(1);
  EXPECT_FALSE(ScreenReader::Find("Save the bag")) << "it is empty";
  // The place is remembered before the press, because the second tap must fall on the same spot
  // whatever is there by then.
  vec2 finger = ScreenReader::Find("Try again")->area.Middle();
  Press("Try again");
  Tap(finger);
  EXPECT_FALSE(CurrentGame::gameData->spinGame->isDead);
  EXPECT_FALSE(Game().IsTurning());
  Swipe();
  EXPECT_TRUE(Game().IsTurning());
}

TEST_F(CarnivalWheelTest, WhoLeavesAfterATryThatHeBoughtHasEndedTheGame) {
  Press("startSpinButton");
  Wait(2);
  // A game with a try already bought and an empty bag. The cross works here, while it is disabled
  // in a game that has only just been paid for.
  CurrentGame::gameData->spinGame->roundRetries = 1;
  QevWindow::Of<SeasonEventSpinWindow>().Open();
  Wait(1);
  Press("Take the bag");
  EXPECT_TRUE(CurrentGame::gameData->spinGame) << "there is nothing in it";
  Press("closeButton");
  EXPECT_FALSE(CurrentGame::gameData->spinGame);
}

TEST_F(CarnivalWheelTest, WhoeverMetTheSkullHasRoomForAllHisButtons) {
  MeetTheSkull();
  for (const char* language : {"EN", "DE", "RU", "AR"}) {
    LocalizationManager::getInstance().LoadLanguageV2(language);
    QevWindow::Of<SeasonEventSpinWindow>().Open();
    for (glm::ivec2 screen : {glm::ivec2(1280, 720), {1024, 768}}) {
      Ui::Get().SetScreen(screen.x, screen.y);
      Wait(1);
      for (const std::string& fault : CheckLayout(*world.Find<Canvas>())) ADD_FAILURE() << language << ": " << fault;
    }
  }
  // The size belongs to the shared Ui and would otherwise reach the next test.
  Ui::Get().SetScreen(1280, 720);
}

TEST_F(CarnivalWheelTest, WhoStandsThereWhenTheNextCarnivalBeginsSeesItsTickets) {
  EXPECT_TRUE(ScreenReader::Find("x 9")) << ScreenReader::Describe();
  Begin(1, 2);
  Wait(1.5f);
  EXPECT_TRUE(ScreenReader::Find("x 6")) << ScreenReader::Describe();
}

TEST_F(CarnivalWheelTest, WhoThinksAboutHisBagWhenTheNextCarnivalBeginsCanStillSaveIt) {
  MeetTheSkull();
  QevWindow::Of<SeasonEventSpinWindow>().Open();
  Wait(1);
  // The new carnival comes while the question about the old bag is open. The bag has to outlast
  // this, and the window being covered and shown again as well.
  Begin(1, 2);
  Wait(1.5f);
  auto& shop = QevWindow::Of<SeasonEventMerchantWindow>();  // or any other that covers the wheel
  shop.Open();
  shop.Close(false);
  Wait(1);
  QevResourcesManager::Instance->SetResource(ResourceTypes::HARD_COIN, 100);
  Press("Save the bag");
  Wait(1.5f);
  EXPECT_EQ(RewardsManager::CountPendingRewards(), 1);
  EXPECT_TRUE(ScreenReader::Find("What you won is kept for you.")) << ScreenReader::Describe();
  EXPECT_TRUE(ScreenReader::Find("x 6")) << ScreenReader::Describe();
}

TEST_F(CarnivalWheelTest, WhoStandsAtTheMerchantWhenTheNextCarnivalBeginsBuysItsKeys) {
  QevWindow::Of<SeasonEventMerchantWindow>().Open();
  Wait(0.5f);
  // These keys belong to the second carnival, so the merchant of the first doesn't show the seven,
  // and shows them as soon as the second begins.
  QevResourcesManager::Instance->SetResource(ResourceTypes::CHRISTMAS_REGULAR_KEY, 7);
  EXPECT_FALSE(ScreenReader::Find("x 7")) << ScreenReader::Describe();
  Begin(1, 2);
  Wait(1.5f);
  EXPECT_TRUE(ScreenReader::Find("x 7")) << ScreenReader::Describe();
}

TEST_F(CarnivalWheelTest, WhoIsAskedWhetherHeBuysKeysComesBackToTheMerchant) {
  auto& merchant = QevWindow::Of<SeasonEventMerchantWindow>();
  QevResourcesCollection pack = CarnivalChest(CarnivalChestType::REGULAR).GetKeys();
  QevResourcesManager& resources = *QevResourcesManager::Instance;
  resources.SetResource(ResourceTypes::HARD_COIN, 1000);
  resources.SetResource(pack.type, 0);
  auto plays = [](const char* piece) {
    return std::ranges::any_of(AudioSource::All(), [piece](auto& source) { return source->clip.Path() == piece; });
  };
  merchant.Open();
  // The refusal has to come first: each round expects no keys before its answer, and the second
  // answer buys them.
  for (const char* answer : {"Cancel", "hardButton"}) {
    Wait(1);
    Press("buyButton");
    EXPECT_FALSE(merchant.IsOpened());
    EXPECT_EQ(resources.GetResource(pack.type), 0);
    Wait(1);
    EXPECT_TRUE(plays("sounds/music/carnival")) << "it would begin anew after each question";
    Press(answer);
    EXPECT_TRUE(merchant.IsOpened()) << answer;
  }
  EXPECT_EQ(resources.GetResource(pack.type), pack.quantity);
  EXPECT_LT(resources.GetResource(ResourceTypes::HARD_COIN), 1000);
  QevWindow::CloseAll();
  Wait(0.1f);
  EXPECT_TRUE(plays("sounds/music/city"));
}
}  // namespace
