/*
 * Uses consumables on one gladiator and checks what changes: health, training, experience or a
 * running booster. Own puts an item into the game's inventory, while Use does the same, spends it
 * at once and returns the message for the player. Boosters are timed by moving DeviceClock, with
 * no waiting. The upper limits matter throughout, since an item that would do nothing is refused
 * with a message.
 */
#include "core/experience/ExperienceModuleGeneric.h"
#include "rules/gladiators/FighterSettings.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "rules/items/consumables/BoosterManager.h"
#include "rules/items/consumables/QevConsumableItemManager.h"
#include "rules/rewards/rewards_fixture.h"
#include "windows/common/tooltips/TooltipWords.h"

namespace {
class ConsumablesTest : public RewardsFixture {
 protected:
  // fighter already exists here, because member initialisers run before the constructor's body.
  ConsumablesTest() { game->AddFighter(fighter); }
  QevConsumableItemManager::Owned Own(const std::string& name) {
    const ConsumableItemPrefab* kind = QevConsumableItemManager::Instance().GetItemPrefabObjectData(name);
    // An unknown name gives an item with an empty path instead of reading through null.
    auto item = std::make_shared<ConsumableItemData>(kind ? kind->path : "");
    game->AddConsumableItem(item, false);
    return item;
  }
  // What the player is told; empty when it was used.
  std::string Use(const std::string& name) {
    return QevConsumableItemManager::Instance().UseConsumable(Own(name), fighter.get());
  }
  std::shared_ptr<FighterData> fighter = std::make_shared<FighterData>();
};

TEST_F(ConsumablesTest, AGladiatorIsHealedUpToFullHealth) {
  fighter->normalizedHealth = 0.9f;
  auto draught = Own("Consumable Health Small");
  // The small draught heals 25%, so 0.9 would become 1.15 and is cut to 1.
  EXPECT_EQ(QevConsumableItemManager::Instance().UseConsumable(draught, fighter.get()), "");
  EXPECT_EQ(fighter->normalizedHealth, 1);
  EXPECT_TRUE(game->inventoryConsumable.GetAllItems().empty());
  fighter->normalizedHealth = 0.5f;
  // The same item again: it has left the inventory, so the health stays at one half.
  QevConsumableItemManager::Instance().UseConsumable(draught, fighter.get());
  EXPECT_EQ(fighter->normalizedHealth, 0.5f) << "one draught heals once";
  resources.SetResource(ResourceTypes::HARD_COIN, 100);
  EXPECT_FALSE(QevConsumableItemManager::Instance().Recover(draught)) << "nor is it sold back to whoever drank it";

  fighter->normalizedHealth = 1;
  EXPECT_EQ(Use("Consumable Health Small"), "MAX_HEALTH_ERROR");
  EXPECT_EQ(game->inventoryConsumable.GetAllItems().size(), 1u) << "what does nothing is kept";
}

TEST_F(ConsumablesTest, TheLastPointOfTrainingEndsTheTraining) {
  auto task = std::make_shared<Veltrin::TaskManaging::Task>();
  task->id = "t";
  task->targetId = fighter->id;
  task->type = TaskTypes::TRAINING;
  game->taskSaveGame.activeTasks["t"] = task;
  // Two points short: the first use gives one less than the maximum and the task goes on, the
  // second reaches it and ends the task, the third is refused.
  fighter->training = FighterSettings::Get().maxTraining - 2;
  EXPECT_EQ(Use("Consumable Training"), "");
  EXPECT_TRUE(task->IsActive());
  EXPECT_EQ(Use("Consumable Training"), "");
  EXPECT_FALSE(task->IsActive());
  EXPECT_EQ(Use("Consumable Training"), "GLADIATOR_MAX_TRAINED");
  fighter->type = FighterTypes::HERO;
  EXPECT_EQ(Use("Consumable Training"), "GLADIATOR_MAX_TRAINED");
  fighter->training = 0;
  EXPECT_EQ(Use("Consumable Training"), "") << "it helps whoever can learn";
  EXPECT_EQ(fighter->training, 1);
}

TEST_F(ConsumablesTest, ExperienceEndsExactlyAtTheHighestLevel) {
  constexpr int LEVELS = FighterData::LEVELS_PER_RANK * FighterData::MAX_RANKS_PLAYER;
  // Levels count from 0, so LEVELS - 1 is the highest; the fighter stands one below it, 30 points
  // from the limit.
  fighter->lvlData = FighterLevels::GetLevelDataFromMetaLevel(LEVELS - 2);
  int full = int(FighterLevels::ExpModule()->GetLevelTotalExp(LEVELS - 1));
  fighter->totalExperience = full - 30;
  EXPECT_EQ(Use("Consumable XP Low"), "");
  EXPECT_EQ(fighter->totalExperience, full);
  EXPECT_EQ(Use("Consumable XP Low"), "ERROR_XP");
}

TEST_F(ConsumablesTest, ABoosterWorksForItsHours) {
  // A booster isn't tied to a gladiator, so none is passed.
  EXPECT_EQ(QevConsumableItemManager::Instance().UseConsumable(Own("Boost XP Low"), nullptr), "");
  EXPECT_EQ(BoosterManager::GetValue(BoosterType::XP), 1.25f);
  EXPECT_EQ(TooltipContent::Find("ActiveBoosterTooltip")->tell(*resources.object)->facts.at(0).text, "+25% experience");
  EXPECT_FALSE(BoosterManager::GetValue(BoosterType::HEALING));
  // Eight hours less a second leaves 1; two seconds more put the clock one second past the end.
  DeviceClock::Advance(TimeSpan::Hours(8) - TimeSpan::Seconds(1));
  EXPECT_EQ(BoosterManager::GetPendingTime(BoosterType::XP), 1);
  DeviceClock::Advance(TimeSpan::Seconds(2));
  EXPECT_FALSE(BoosterManager::GetValue(BoosterType::XP));
  // An ended booster is left out here even before ForgetEnded has cleared game->activeBoosters.
  EXPECT_TRUE(BoosterManager::GetActiveBoosters().empty());
  BoosterManager::ForgetEnded();
  EXPECT_TRUE(game->activeBoosters.empty());
}

TEST_F(ConsumablesTest, ABoosterWorksAtOnceAfterAnotherHasEnded) {
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(QevConsumableItemManager::Instance().UseConsumable(Own("Boost XP Low"), nullptr), "");
    EXPECT_EQ(BoosterManager::GetValue(BoosterType::XP), 1.25f);
    // Nine hours outlast the eight of the booster, and ForgetEnded isn't called, so the second
    // round meets whatever the first left behind.
    DeviceClock::Advance(TimeSpan::Hours(9));
  }
}

TEST_F(ConsumablesTest, EveryOneTellsWhatItDoes) {
  std::map<std::string, std::string> values = {{"Consumable Health Small", "25%"}, {"Consumable Training", "+1"},
                                               {"Consumable XP High", "500"},      {"Boost Healing Low", "15%"},
                                               {"Boost XP High", "50%"},           {"Boost Training Low", ""}};
  for (const ConsumableItemPrefab* item : QevConsumableItemManager::Instance().ConsumableList()) {
    auto& kind = item->GetConsumableItemDefinition();
    // The exact value is compared just for the names listed above; description and model are
    // checked for the whole list.
    if (values.contains(item->name)) EXPECT_EQ(kind.GetFormattedValue(), values[item->name]) << item->name;
    std::string says = kind.GetLocalizedDescription();
    EXPECT_TRUE(says.size() > 10 && says.find('[') == std::string::npos) << item->name << ": " << says;
    EXPECT_TRUE(Assets::Exists("models/" + kind.model)) << item->name;
  }
}
}  // namespace
