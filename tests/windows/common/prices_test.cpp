/*
 * Checks how a player pays: hard coins for what is missing, offers that are confirmed first, and
 * buttons that show a price. The fixture gives its resource manager 100 gold and 1000 hard coins;
 * a test then opens a window or sets up a button, presses it by name or taps its place, and
 * compares what is held afterwards. Outcomes arrive through callbacks that append to answers, so
 * their number and their order are both tested. Time is part of the rules, since a button may
 * refuse a press that comes too soon after its price or goods have changed.
 */
#include "core/scenes/QevSceneLoader.h"
#include "core/tasks/TaskManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/figures.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/sound/source.h"
#include "engine/ui/reader.h"
#include "engine/ui/ui.h"
#include "engine/world/binding.h"
#include "engine/world/world.h"
#include "rules/shop/ShopManager.h"
#include "support/at_windows.h"
#include "windows/common/prices/QevBuyHardWindow.h"
#include "windows/common/prices/QevBuySellWindow.h"
#include "windows/common/prices/QevMultiResourceButton.h"
#include "windows/common/prices/QevOrbIconPair.h"
#include "windows/common/prices/QevResourcesBar.h"

namespace {
using R = ResourceTypes;
using CostList = ResourceFollower::CostList;
using namespace Veltrin::TaskManaging;

struct PricesMill : AbstractEntity {
  int GetMaxActivesTasks() const override { return 1; }
  std::string GetId() const override { return "Mill"; }
  DESCRIBED_CLASS(PricesMill)
};
DESCRIBE(PricesMill) { type.Base<AbstractEntity>(); }

class PricesTest : public AtWindows {
 protected:
  PricesTest() {
    Hold(R::GOLD, 100);
    Hold(R::HARD_COIN, 1000);
    ShopManager::OnOpenAsked.Add(&scope, [&](ShopOpenModes, const std::string&, const std::string&) { ++storeOpened; });
  }
  void Hold(R type, int quantity) { manager.SetResource(type, quantity); }
  int Held(R type) { return manager.GetResource(type); }
  // Hides the inherited Press and lets half a second pass first, so that what has just been opened
  // or given a new price is ready to be pressed.
  void Press(const char* name) {
    Wait(0.5f);
    AtWindows::Press(name);
  }
  std::shared_ptr<Task> MakeTask(int seconds) {
    auto task = std::make_shared<Task>();
    task->lengthInSeconds = seconds;
    task->SetStartDate(0);
    return task;
  }
  // A button on a canvas of its own, with one of the components beside it.
  template <class T>
  T& Beside() {
    Button& button = world.Create("button", Canvas::Make("HUD").object).Add<Button>();
    button.Get<Button>()->size = {300, 84};
    button.object->Add<VeltrinButton>();
    return button.object->Add<T>();
  }
  std::shared_ptr<GameData> game = std::make_shared<GameData>();
  // The lambda is called on the spot and needs game, which is therefore declared before it; the
  // constructor body can then already call Hold.
  QevResourcesManager& manager = [this]() -> QevResourcesManager& {
    auto& made = world.Create("Resources").Add<QevResourcesManager>();
    made.Initialize(game);
    return made;
  }();
  Scope scope;
  int storeOpened = 0;
  // answers collects what the callbacks were told, heard what OnYesNoEvent announced; one opening
  // should give one of each.
  std::vector<bool> answers, heard;
  QevBuyHardWindow::BuyCallback answer = [this](bool paid) { answers.push_back(paid); };
  static Offer For(int hardCoins) { return {.cost = {{R::HARD_COIN, hardCoins}}}; }
  static QevBuyHardButton::Ask Always(int hardCoins) {
    return [hardCoins] { return For(hardCoins); };
  }
  // Keeps a copy of the offer, because the argument is often a temporary that is gone when the
  // button calls back.
  std::function<void()> Taking(const Offer& offer) {
    return [this, offer] { answers.push_back(offer.Take("Test", [] {})); };
  }
  void Listen(QevBuyHardWindow& window) {
    window.OnYesNoEvent.Add(&scope, [this](bool paid) { heard.push_back(paid); });
  }
};

TEST_F(PricesTest, WhatIsMissingIsPaidForAndGrantedWhole) {
  manager.ModifyMaxCapacities({{R::GOLD, 150}});
  auto& window = QevBuyHardWindow::Instance();
  Listen(window);
  auto work = MakeTask(1200);
  // Negative amounts are missing, positive ones are not: the 20 wood are neither priced nor
  // granted. Of the two tasks the one of 1200 seconds counts, not the one of 3600, as the expected
  // price shows.
  window.Open("Missing", answer, {MakeTask(3600), work}, {{R::GOLD, -300}, {R::WOOD, 20}, {R::IRON, -5}});
  int price = manager.ConvertToHardCoin(R::GOLD, 300) + manager.ConvertToHardCoin(R::IRON, 5) +
              manager.ConvertToHardCoin(1200.0f);
  EXPECT_EQ(window.TotalHardCost(), price);
  EXPECT_TRUE(answers.empty());
  work->lengthInSeconds = 60;  // the price stands while less and less is left
  // Without this the unchanged price would prove nothing, as both times might cost the same.
  ASSERT_LT(manager.ConvertToHardCoin(60.0f), manager.ConvertToHardCoin(1200.0f));
  Press("hardButton");
  EXPECT_EQ(Held(R::GOLD), 400) << "above the capacity, or the price could not be paid";
  EXPECT_EQ(Held(R::IRON), 5);
  EXPECT_EQ(Held(R::WOOD), 0);
  EXPECT_EQ(Held(R::HARD_COIN), 1000 - price);
  EXPECT_FALSE(window.IsOpened());
  window.Close(true);
  EXPECT_EQ(answers, std::vector<bool>{true});
  EXPECT_EQ(heard, std::vector<bool>{true});
}

TEST_F(PricesTest, TooFewHardCoinsLeadToTheStoreAndNothingIsTaken) {
  Hold(R::HARD_COIN, 3);
  auto& window = QevBuyHardWindow::Instance();
  window.Open("Missing", answer, {}, CostList{{R::GOLD, -300}});
  Press("hardButton");
  EXPECT_EQ(storeOpened, 1);
  EXPECT_EQ(answers, std::vector<bool>{false});
  EXPECT_EQ(Held(R::GOLD), 100);
  EXPECT_EQ(Held(R::HARD_COIN), 3);

  // Opened for a single resource, the window stays open and gives no answer yet when the coins
  // fall short; opened for a list, as above, it answers false and is done.
  window.Open("Missing", answer, {R::GOLD, -300});
  Press("hardButton");
  EXPECT_TRUE(window.IsOpened()) << "waits for the player to come back from the store";
  Hold(R::HARD_COIN, 500);
  Press("hardButton");
  EXPECT_EQ(answers, (std::vector<bool>{false, true}));
}

// Hard coins can't be bought with hard coins: whoever lacks them would pay and still not have the price.
TEST_F(PricesTest, MissingHardCoinsAreNeverPaidFor) {
  Hold(R::HARD_COIN, 30);
  auto& window = QevBuyHardWindow::Instance();
  // Both totals must lie above the 30 held, so that the press fails and takes nothing, even in the
  // second case, where a single hard coin is missing.
  for (const CostList& missing : {CostList{{R::HARD_COIN, -50}}, CostList{{R::HARD_COIN, -1}, {R::GOLD, -20}}}) {
    window.Open("Missing", answer, {}, missing);
    EXPECT_GT(window.TotalHardCost(), 30);
    Press("hardButton");
    EXPECT_EQ(Held(R::HARD_COIN), 30);
  }
  EXPECT_EQ(answers, (std::vector<bool>{false, false}));
  // Nothing is missing.
  window.Open("Missing", answer, {}, CostList{{R::HARD_COIN, 10}});
  EXPECT_EQ(answers.back(), true);
  EXPECT_EQ(Held(R::HARD_COIN), 30);
}

TEST_F(PricesTest, EveryOpeningIsAnsweredOnce) {
  auto& window = QevBuyHardWindow::Instance();
  window.Open("Missing", answer, {}, {{R::GOLD, -1}});
  Press("closeButton");
  EXPECT_EQ(answers, std::vector<bool>{false});

  // One resource that can't be bought spoils the whole opening, although the gold alone could be
  // paid for.
  window.Open("Missing", answer, {}, {{R::GOLD, -1}, {R::XP, -1}});
  EXPECT_FALSE(window.IsOpened()) << "experience is not for sale";
  window.Open("Missing", answer, {}, CostList{});
  EXPECT_EQ(answers, (std::vector<bool>{false, false, true}));

  // One that is opened from the answer of another stays open.
  answers.clear();
  // The callback of First opens the same window again during the payment; whatever follows it
  // there must leave Second open and unanswered.
  window.Open(
      "First",
      [&](bool) {
        window.Open("Second", answer, {}, CostList{{R::GOLD, -1}});
      },
      {}, CostList{{R::GOLD, -1}});
  Press("hardButton");
  EXPECT_TRUE(window.IsOpened());
  EXPECT_TRUE(answers.empty());
  // Opening over an unanswered window turns that one down, so Second gets its false. Third passes
  // no callback, which is allowed.
  window.Open("Third", nullptr, {}, CostList{{R::GOLD, -1}});
  EXPECT_EQ(answers, std::vector<bool>{false});
}

TEST_F(PricesTest, WhoeverAgreesPaysForWhatHeWasAskedAbout) {
  auto& button = Beside<QevBuyHardButton>();
  button.launchConfirmationWindow = true;
  // Name and price are set anew while the question is open; agreeing then has to compare what was
  // asked with what is sold now.
  auto sell = [&](const char* what, int price) { button.Initialize(what, Always(price), Taking(For(price))); };
  sell("a statue", 300);
  Press("button");
  sell("a larger one", 300);  // the page behind the question has turned
  Press("resourcesButton");
  EXPECT_TRUE(answers.empty());
  sell("a statue", 300);
  Press("button");
  sell("a statue", 400);
  Press("resourcesButton");
  EXPECT_TRUE(answers.empty()) << "it has become dearer";
  sell("a statue", 300);
  Press("button");
  // A lower price is covered by the agreement, and the new one is charged: 1000 - 290 = 710.
  sell("a statue", 290);
  Press("resourcesButton");
  EXPECT_EQ(Held(R::HARD_COIN), 1000 - 290);
}

// The price rises or falls by itself under the open window, as when a patronage ends.
TEST_F(PricesTest, NobodyPaysMoreThanTheButtonShows) {
  auto& button = Beside<QevBuyHardButton>();
  int price = 44;
  button.Initialize(
      "a mill", [&] { return For(price); }, [&] { answers.push_back(For(price).Take("Test", [] {})); });
  auto shown = [&] { return button.Get<Button>()->prices.at(0).amount; };
  Wait(VeltrinButton::FIRST_LOOK);
  vec2 place = button.Get<Rect>()->OnCanvas().Middle();
  price = 127;  // and pressed before the next frame could show it
  // Raised directly, with no frame in between, while the button still shows 44: the click must
  // take nothing and let the new price appear.
  button.Get<VeltrinButton>()->OnClickEvent.Raise(*button.object);
  Wait(0.5f);
  EXPECT_EQ(Held(R::HARD_COIN), 1000);
  EXPECT_EQ(shown(), "127");
  Wait(VeltrinButton::FIRST_LOOK);
  Tap(place);
  EXPECT_EQ(Held(R::HARD_COIN), 1000 - 127) << "now he has seen it";
  price = 60;
  Wait(0.1f);
  EXPECT_EQ(shown(), "60");
  // A dearer price needs its FIRST_LOOK again, so the first tap is lost and the second one pays:
  // 1000 - 127 - 400 = 473.
  price = 400;
  Wait(0.1f);
  Tap(place);
  Wait(VeltrinButton::FIRST_LOOK);
  EXPECT_EQ(Held(R::HARD_COIN), 1000 - 127) << "it has just become dearer";
  Tap(place);
  EXPECT_EQ(Held(R::HARD_COIN), 1000 - 127 - 400);
}

TEST_F(PricesTest, AQuickSecondTapPaysForNothing) {
  auto& button = Beside<QevBuyHardButton>();
  // Equal lengths, so the id alone tells them apart and no change of price can hold a tap back.
  std::vector<std::shared_ptr<Task>> tasks{MakeTask(600), MakeTask(600)};
  auto show = [&](int which) {
    tasks[size_t(which)]->id = std::to_string(which);
    button.Initialize(tasks[size_t(which)], "", "Test", [this] { answers.push_back(true); });
  };
  Wait(0.1f);
  vec2 place = button.Get<Rect>()->OnCanvas().Middle();
  auto isPaidBy = [&](float after) {
    Wait(after);
    size_t before = answers.size();
    Tap(place);
    return answers.size() > before;
  };
  constexpr float READ = VeltrinButton::FIRST_LOOK;
  show(0);
  EXPECT_FALSE(isPaidBy(0.2f)) << "the finger meant what stood there before";
  EXPECT_TRUE(isPaidBy(READ));
  EXPECT_FALSE(isPaidBy(0)) << "the second tap of two";
  Wait(READ);
  show(0);
  EXPECT_TRUE(isPaidBy(0)) << "it sells the same as before";
  Wait(READ);
  show(1);
  EXPECT_FALSE(isPaidBy(0)) << "another task has moved under the finger";
  Wait(READ);
  // Pressed and released by hand, so that the task is replaced after the release but before the
  // click is reported. That click has to be dropped.
  Input::Get().Press(Ui::Get().ToPixel(place));
  Wait(0.05f);
  Input::Get().Release(Ui::Get().ToPixel(place));
  Wait(0.05f);  // the button springs back first
  show(0);
  size_t before = answers.size();
  Wait(0.5f);
  EXPECT_EQ(answers.size(), before) << "the press was for the other one";
  button.object->SetActive(false);
  button.object->SetActive(true);
  EXPECT_FALSE(isPaidBy(0.1f)) << "it has come back";
  EXPECT_TRUE(isPaidBy(READ));
  for (int i = 0; i < 4; ++i) EXPECT_FALSE(isPaidBy(0)) << "who taps on has not looked";
  EXPECT_TRUE(isPaidBy(READ));
  Wait(READ);
  show(1);
  // No tap came for a while before this change, so one refused tap is enough here, unlike in the
  // run of four above.
  Wait(READ / 2);
  EXPECT_FALSE(isPaidBy(0));
  EXPECT_TRUE(isPaidBy(0)) << "who has come here since then means it";
}

TEST_F(PricesTest, WhatIsFreeNeedsNoSecondLookWhereSomethingDearStood) {
  auto& button = Beside<QevMultiResourceButton>();
  // A price is set first and the button reappears, which would call for a fresh look; being free
  // lifts that, and 0.1 seconds are enough.
  button.Initialize({{R::HARD_COIN, 360}}, 0, answer, "BUY");
  button.object->SetActive(false);
  button.object->SetActive(true);
  button.InitializeAsFree(answer, "BUY");
  Wait(0.1f);
  Tap(button.Get<Rect>()->OnCanvas().Middle());
  EXPECT_EQ(answers, std::vector<bool>{true});
}

TEST_F(PricesTest, OnlyWhatWindowsAskForIsCountedOverThem) {
  auto& behind = Beside<QevBuyHardButton>();
  // This button asks for hard coins, but the window over it asks for gold, so gold alone is
  // listed.
  behind.Initialize("Test", Always(10), nullptr);
  QevBuySellWindow::Instance().Open("Buy it?", "", {.cost = {{R::GOLD, 150}}}, nullptr);
  EXPECT_EQ(ResourceFollower::GetSeenCurrencies(), std::vector<R>{R::GOLD});
}

TEST_F(PricesTest, WorkThatEndsMeanwhileCostsNothingMore) {
  auto& tasks = world.Create("Tasks").Add<TaskManager>();
  auto& window = QevBuyHardWindow::Instance();
  auto work = MakeTask(3600);
  window.Open("Missing", answer, {work}, CostList{{R::GOLD, -300}});
  // The status changes first, then the event tells the window. The time drops out of the price and
  // the 300 gold remain.
  work->status = Status::COMPLETED;
  tasks.OnTaskComplete.Raise(*work);
  EXPECT_TRUE(window.IsOpened());
  EXPECT_EQ(window.TotalHardCost(), manager.ConvertToHardCoin(R::GOLD, 300));
  EXPECT_TRUE(answers.empty());
  window.Close(true);

  auto other = MakeTask(3600);
  // No resources are missing, so the task is the sole obstacle and its end answers true without a
  // payment.
  window.Open("In the way", answer, {other}, CostList{});
  other->status = Status::COMPLETED;
  tasks.OnTaskComplete.Raise(*other);
  EXPECT_EQ(answers, (std::vector<bool>{false, true})) << "nothing is in the way any longer";
}

TEST_F(PricesTest, APriceButtonShowsAndTellsWhatThePlayerCanPay) {
  auto& button = Beside<QevMultiResourceButton>();
  // Wood at zero gets no price of its own, which leaves two. 100 gold held against 120 marks the
  // first as lacking.
  button.Initialize({{R::GOLD, 120}, {R::WOOD, 0}, {R::HARD_COIN, 50}}, 16200, answer, "BUY");
  auto& face = *button.Get<Button>();
  ASSERT_EQ(face.prices.size(), 2u);
  EXPECT_TRUE(face.prices[0].lacking);
  EXPECT_FALSE(face.time.IsEmpty());
  Press("button");
  Hold(R::GOLD, 120);
  EXPECT_FALSE(face.prices[0].lacking) << "without a new call";
  for (int gold : {0, 120}) {
    // The amount changes while the button is inactive; when it comes back, it must look again.
    button.object->SetActive(false);
    Hold(R::GOLD, gold);
    button.object->SetActive(true);
    EXPECT_EQ(face.prices[0].lacking, gold == 0) << "after another window has covered it";
  }
  Press("button");
  EXPECT_EQ(Held(R::GOLD), 120) << "the owner takes it";
  button.InitializeAsFree(answer, "BUY");
  Hold(R::GOLD, 0);
  ASSERT_EQ(face.prices.size(), 1u);
  EXPECT_EQ(face.prices[0].amount, "Free") << "a word in place of a price";
  EXPECT_TRUE(face.time.IsEmpty());
  Press("button");
  EXPECT_EQ(answers, (std::vector<bool>{false, true, true}));
}

TEST_F(PricesTest, WhatIsAgreedToIsTakenOnceThePlayerCan) {
  manager.ModifyMaxCapacities({{R::GOLD, 500}});
  auto& tasks = world.Create("Tasks").Add<TaskManager>();
  // The pointer leads to taskSaveGame inside the game data but shares ownership of the whole,
  // which keeps both alive.
  tasks.Load(std::shared_ptr<TaskManagerData>(game, &game->taskSaveGame), {});
  auto& window = QevBuySellWindow::Instance();
  Offer sale{.gain = {{R::GOLD, 450}}}, purchase{.cost = {{R::GOLD, 150}}};
  auto take = [&](const Offer& offer) {
    return [&] {
      EXPECT_FALSE(window.IsOpened());
      answers.push_back(offer.Take("Test", [] {}));
    };
  };
  window.Open("Sell him?", "For good", sale, take(sale));
  Wait(0.5f);
  EXPECT_TRUE(ScreenReader::Find("+450"));
  // 100 held plus 450 would be 550, above the capacity of 500, so the sale waits. From 0 the whole
  // 450 fits.
  Press("resourcesButton");
  EXPECT_TRUE(window.IsOpened() && answers.empty()) << "it would bring only 400";
  Hold(R::GOLD, 0);
  Press("resourcesButton");
  EXPECT_EQ(Held(R::GOLD), 450);

  // What is missing costs hard coins, and nothing else does: work that runs elsewhere has nothing to do with it.
  tasks.CreateTask(world.Create("Mill").Add<PricesMill>(), 36000, TaskTypes::UPGRADE, false);
  Hold(R::GOLD, 100);
  // 150 asked and 100 held leave 50 gold to buy; the upgrade of 36000 seconds must not raise that
  // price.
  int price = manager.ConvertToHardCoin(R::GOLD, 50);
  window.Open("Buy it?", "", purchase, take(purchase));
  Press("resourcesButton");
  EXPECT_EQ(QevBuyHardWindow::Instance().TotalHardCost(), price);
  // Paying grants the 50 and then carries out the purchase that was waiting, so gold ends at 0.
  Press("hardButton");
  EXPECT_EQ(Held(R::GOLD), 0);
  EXPECT_EQ(Held(R::HARD_COIN), 1000 - price);
  EXPECT_EQ(answers, (std::vector<bool>{true, true}));
}

TEST_F(PricesTest, WhatCantBeAffordedIsSeen) {
  auto& window = QevBuySellWindow::Instance();
  auto fill = [&] { return window.object->Find("resourcesButton")->Get<Button>()->fill; };
  window.Open("Buy it?", "", {.cost = {{R::GOLD, 150}}}, nullptr);
  EXPECT_EQ(fill(), "stone");
  Hold(R::GOLD, 150);
  EXPECT_EQ(fill(), "saffron") << "without a new call";

  // The orbs that are held are looked up in this global, which is cleared at the end for the tests
  // that follow.
  CurrentGame::gameData = game;
  Object& line = world.Create("line", Canvas::Make("HUD").object);
  line.Add<Rect>();
  Image& icon = world.Create("icon", &line).Add<Image>();
  Text& label = world.Create("label", &line).Add<Text>();
  auto& orbs = line.Add<QevOrbIconPair>();
  BindByName(orbs);
  orbs.checkEnoughOrbs = true;
  game->orbs["BLUE_BIG"] = 2;
  for (int wanted : {2, 3}) {
    orbs.Set(OrbColor::BLUE, OrbSize::BIG, wanted);
    EXPECT_EQ(label.text.Get(), "x" + std::to_string(wanted));
    EXPECT_EQ(label.tone, wanted > 2 ? Tone::Loss : Tone::Plain);
  }
  EXPECT_EQ(icon.icon, "orb-blue-big");
  CurrentGame::gameData = nullptr;
}

TEST_F(PricesTest, AConfirmedPriceIsPaidToo) {
  auto& button = Beside<QevBuyHardButton>();
  button.launchConfirmationWindow = true;
  button.buyHardTitleKey = "Finish?";
  button.buyHardMessageKey = "[VALUE] for [VALUE1]";
  // The price equals the whole holding: having exactly enough must do.
  button.Initialize("Wall", Always(1000), Taking(For(1000)));
  Press("button");
  EXPECT_TRUE(ScreenReader::Find("Wall for 1,000")) << ScreenReader::Describe();
  EXPECT_TRUE(answers.empty());
  Press("resourcesButton");
  EXPECT_EQ(answers, std::vector<bool>{true});
  EXPECT_EQ(Held(R::HARD_COIN), 0);
}

TEST_F(PricesTest, ACounterCountsDownToALowerAmount) {
  auto& counter = world.Create("gold", Canvas::Make("HUD").object).Add<Counter>();
  auto& bar = counter.object->Add<QevResourcesBar>();
  // Just after a scene has come counters are silent; it may have been another test's.
  while (QevSceneLoader::TimeSinceLastSceneLoad() < 1) Wait(0.1f);
  // With true the amount is set without a sound; with false it runs down through the amounts in
  // between.
  bar.ManualUpdate(500, true);
  EXPECT_TRUE(AudioSource::All().empty());
  bar.ManualUpdate(400, false);
  EXPECT_FALSE(AudioSource::All().empty()) << "each step is heard";
  Wait(0.08f);
  EXPECT_GT(bar.CurrentQuantity(), 400);
  EXPECT_LT(bar.CurrentQuantity(), 500);
  Wait(0.2f);
  EXPECT_EQ(counter.amount, "400");
  // Going up, the new amount is written at once, before a frame has passed.
  bar.ManualUpdate(1234567, false);
  EXPECT_EQ(counter.amount, "1,234,567");
  Wait(0.5f);
  EXPECT_NEAR(counter.object->LocalScale().x, 1, 0.001f);
}
}  // namespace
