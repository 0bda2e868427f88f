// Cheats for what the player owns.
#include "core/trade/OrbManager.h"
#include "data/enums/OrbColor.h"
#include "data/enums/ResourceTypes.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveSoon.h"
#include "devtools/ThePlayer.h"
#include "engine/base/random.h"
#include "rules/items/QevEquipableItemManager.h"
#include "rules/items/consumables/QevConsumableItemManager.h"
#include "rules/rewards/ChestRewardGenerator.h"
#include "rules/rewards/gifts/GiftManager.h"

namespace {
// How many chests are made when no number is given; it is no upper limit, as up to 1000 may be
// asked for.
constexpr int MOST_CHESTS = 99;

// Any resource; less than 0 takes away. A store may be filled beyond its room.
CHEAT("Give", "RESOURCE NUMBER") {
  ThePlayer::Game();
  auto resource = words.Of<ResourceTypes>("resource");
  int number = words.Number("number", -ThePlayer::MOST, ThePlayer::MOST);
  auto& resources = *QevResourcesManager::Instance;
  // Adds in 64 bits, so a large gift on top of a nearly full int can't overflow before the clamp.
  // Taking 80 from 50 ends at 0, not at -30.
  resources.SetResource(resource,
                        int(std::clamp<int64_t>(int64_t(resources.GetResource(resource)) + number, 0, INT32_MAX)));
  SaveSoon();
}

CHEAT("Orbs", "COLOUR SIZE NUMBER") {
  ThePlayer::Game();
  auto colour = words.Of<OrbColor>("colour");
  auto size = words.Of<OrbSize>("size");
  std::string key = OrbManager::GetKey(colour, size);
  int number = words.Number("number", -ThePlayer::MOST, ThePlayer::MOST);
  // Takes no more than the player has: with 3 orbs, -5 removes 3.
  if (number < 0)
    OrbManager::Substract(key, std::min(-number, OrbManager::GetOrbQuantity(key)));
  else
    OrbManager::Add(key, number);
  SaveSoon();
}

// Of every kind one, as many as there is room for.
CHEAT("Supplies", "") {
  GameData& game = ThePlayer::Game();
  // Asked for before the loop, because the loop returns at the first item that finds no room, and
  // the items added until then have to be saved too.
  SaveSoon();
  for (const ConsumableItemPrefab* item : QevConsumableItemManager::Instance().ConsumableList())
    if (!game.AddConsumableItem(std::make_shared<ConsumableItemData>(item->InfoPrefabPath()), true)) return;
}

CHEAT("Armory places", "NUMBER") {
  ThePlayer::Game().AddArmorySlots(words.Number("number", 1, 1000));
  SaveSoon();
}

// Any weapon, helmet or utility there is.
CHEAT("Random weapons", "[NUMBER]") {
  GameData& game = ThePlayer::Game();
  // Comes before the loop for the same reason as in "Supplies": a full armory ends the loop with a
  // Fault, while the weapons already added stay.
  SaveSoon();
  auto all = QevEquipableItemManager::Instance().GetAllWeaponsAndItems();
  // Draws from the whole list anew in each round, so the same weapon can come up more than once.
  // Without a number it makes 5.
  for (int left = words.Number("number", 1, 1000, 5); left > 0; --left) {
    auto* item = all[size_t(Random::General().Range(0, int(all.size())))];
    if (!game.AddArmoryItem(std::make_shared<EquipableItemData>(item->InfoPrefabPath()), true))
      throw Cheats::Fault{"the armory is full"};
  }
}

// Fills or empties the list of rewards that wait for the player. Saving is left to the caller.
struct PendingRewardsTool {
  static void ClearAllPendingRewards() { ThePlayer::Game().ClearAllPendingRewards(); }
  // More of them than a player may have otherwise.
  static void GenerateRewards(int lootLevel, int number, bool keepsLimit) {
    // The recipe is the same for the whole batch, but each reward is generated on its own. What is
    // stored is the saved form of the bundle, and the change is announced once after the loop
    // instead of once per reward.
    GameData& game = ThePlayer::Game();
    ChestReward::ChestRewardInfo recipe;
    recipe.ramdomContent = {{3, ChestRewardGenerator::DEFAULT_TABLE}};
    for (int i = 0; i < number; ++i) {
      auto bundle = ChestRewardGenerator::GenerateReward(recipe, lootLevel, GiftManager::CHEST, false, false);
      game.StorePendingReward(std::make_shared<SaveableRegistry>(bundle->Save()), keepsLimit);
    }
    game.TriggerRewardsModified();
  }
};

CHEAT("Chests", "[NUMBER] [LOOT LEVEL]") {
  int number = words.Number("number", 0, 1000, MOST_CHESTS);
  int level = words.Number("loot level", 0, ChestRewardGenerator::MAX_BASE_METALEVEL, 10);
  // A number of 0 means clear. "Chests" alone makes 99 at loot level 10, "Chests 5" makes 5 at
  // that level, and "Chests 0" removes the waiting ones. The false lifts the limit on how many may
  // wait.
  number == 0 ? PendingRewardsTool::ClearAllPendingRewards()
              : PendingRewardsTool::GenerateRewards(level, number, false);
  SaveSoon();
}
}  // namespace
