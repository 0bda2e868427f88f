/*
 * Drives the season pass through its windows in a grown city. One test asks when the season is set
 * up, the other how a reward slot of the premium row answers a finger. Time moves only as the
 * tests pass it, so a press lasts exactly as long as the step between Press and Release.
 */
#include "rules/season/SeasonPassManager.h"
#include "support/grown_game.h"
#include "windows/common/tooltips/QevTooltip.h"
#include "windows/season/SeasonPassGetPassWindow.h"
#include "windows/season/SeasonPassRows.h"
#include "windows/season/SeasonPassWindow.h"

namespace {
class SeasonWindowTest : public GrownGame {};

TEST_F(SeasonWindowTest, TheFirstSeasonBeginsWhenThePlayerLooksAtItOrWithTheNextStart) {
  ASSERT_TRUE(ComesToCity());
  BecomeGrown(15);
  // Two seconds in the city alone do not start the season; opening its window does, at once.
  Pass(2);
  EXPECT_FALSE(SeasonPassManager::IsInitialized());
  QevWindow::Of<SeasonPassWindow>().Open();
  EXPECT_TRUE(SeasonPassManager::IsInitialized());
  ASSERT_TRUE(ComesToCity());
  EXPECT_TRUE(SeasonPassManager::IsInitialized()) << "what was won before the game died is written down now";
}

TEST_F(SeasonWindowTest, ASecondRewardSellsThePassToASlowFingerAndExplainsItselfToo) {
  ASSERT_TRUE(ComesToCityGrown());
  QevWindow::CloseAll();
  ASSERT_TRUE(PassUntil([] { return SeasonPassManager::IsInitialized(); }));
  SeasonPassManager::Instance->CompleteStage(0);
  auto& shop = QevWindow::Of<SeasonPassGetPassWindow>();
  for (bool stays : {true, false}) {
    QevWindow::Of<SeasonPassWindow>().Open();
    Pass(1);
    // The list is kept in a variable because the iterator found below points into it.
    const auto all = ScreenReader::Read();
    auto reward = std::ranges::find_if(all, [](const Seen& seen) {
      auto* slot = seen.object->GetInParents<SeasonPassRewardsSlotUI>();
      // Only something that reacts to touch and sits in a slot of the premium row will do.
      return slot && seen.reacts && slot->object->Parent()->name == "m_premiumRewardsSlots";
    });
    ASSERT_NE(reward, all.end()) << ScreenReader::Describe();
    const vec2 at = Ui::Get().ToPixel(reward->area.Middle());
    Input::Get().Press(at);
    // Held for 0.7 seconds the slot shows its tooltip, after 0.3 seconds there is none yet; the
    // release leads to the shop in both cases.
    Pass(stays ? 0.7 : 0.3);
    EXPECT_EQ(QevTooltip::Opened() != nullptr, stays);
    Input::Get().Release(at);
    Pass(1);
    EXPECT_TRUE(shop.IsOpened());
    QevWindow::CloseAll();
  }
}
}  // namespace
