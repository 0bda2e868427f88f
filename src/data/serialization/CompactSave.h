#pragma once
#include "data/player/GameData.h"
#include "data/serialization/ByteStream.h"

// A whole game as one short text, for support: fixed sections of bytes in which most names are codes. What a section
// leaves out keeps its value; ids are made new.
namespace CompactSave {
constexpr uint16_t VERSION = 1;
constexpr size_t MAX_PENDING_REWARDS_SNAPSHOT = 25;  // of each list, the last

std::string Serialize(const GameData& game);
// Changes nothing when the text can't be read whole.
bool Deserialize(const std::string& base64, GameData& game, std::string* error = nullptr);

// What a season's definition says; plugged in by whoever knows the definitions. Without it the score stands as written.
extern std::function<int(SeasonPassIds season)> totalScoreOf;

// Tasks and pending skills name buildings and gladiators by their place in one list: the buildings, those being
// upgraded first, then the gladiators, then the recruits. A building that could not be read keeps its place without an
// id.
struct Entities {
  std::vector<std::string> buildings;
  std::vector<std::string> all;
  void AddGladiators(const GameData& game);
  std::optional<uint8_t> IndexOf(const std::string& id) const;
  std::string GetEntityIDFromIndex(size_t index) const { return index < all.size() ? all[index] : ""; }
};
std::vector<std::shared_ptr<BuildingData>> BuildingsInOrder(const GameData& game);

// The sections, in the order of the stream.
void SerializeResources(ByteWriter& out, const GameData& game);
void DeserializeResources(ByteReader& in, GameData& game);
void SerializeOrbs(ByteWriter& out, const GameData& game);
void DeserializeOrbs(ByteReader& in, GameData& game);
void SerializeBuildings(ByteWriter& out, const GameData& game);
void DeserializeBuildings(ByteReader& in, GameData& game, Entities& entities);
void SerializeObstacles(ByteWriter& out, const GameData& game);
void DeserializeObstacles(ByteReader& in, GameData& game);
void SerializeFighterStatues(ByteWriter& out, const GameData& game);
void DeserializeFighterStatues(ByteReader& in, GameData& game);
void SerializeTutorialStages(ByteWriter& out, const GameData& game);
void DeserializeTutorialStages(ByteReader& in, GameData& game);
void SerializeEquipment(ByteWriter& out, const Inventory<EquipableItemData>& inventory, bool compact = false);
void DeserializeEquipment(ByteReader& in, Inventory<EquipableItemData>& inventory, bool compact = false);
void SerializeConsumables(ByteWriter& out, const Inventory<ConsumableItemData>& inventory);
void DeserializeConsumables(ByteReader& in, Inventory<ConsumableItemData>& inventory);
void SerializeProgress(ByteWriter& out, const GameData& game);
void DeserializeProgress(ByteReader& in, GameData& game);
void SerializeGladiators(ByteWriter& out, const GameData& game);
void DeserializeGladiators(ByteReader& in, GameData& game);
void SerializeTaskManager(ByteWriter& out, const GameData& game, const Entities& entities);
void DeserializeTaskManager(ByteReader& in, GameData& game, const Entities& entities);
void SerializePendingSkills(ByteWriter& out, const GameData& game, const Entities& entities);
void DeserializePendingSkills(ByteReader& in, GameData& game, const Entities& entities);
void SerializeUnlockedFighters(ByteWriter& out, const GameData& game);
void DeserializeUnlockedFighters(ByteReader& in, GameData& game);
void SerializePurchases(ByteWriter& out, const GameData& game);
void DeserializePurchases(ByteReader& in, GameData& game);
// From here on a stream may end before any section.
void SerializeSpecialOffers(ByteWriter& out, const GameData& game);
void DeserializeSpecialOffers(ByteReader& in, GameData& game);
void SerializePendingRewards(ByteWriter& out, const GameData& game);
void DeserializePendingRewards(ByteReader& in, GameData& game);
void SerializeCustomization(ByteWriter& out, const GameData& game);
void DeserializeCustomization(ByteReader& in, GameData& game);
void SerializeAchievements(ByteWriter& out, const GameData& game);
void DeserializeAchievements(ByteReader& in, GameData& game);
void SerializeForgeWildCards(ByteWriter& out, const GameData& game);
void DeserializeForgeWildCards(ByteReader& in, GameData& game);
void SerializeExtraData(ByteWriter& out, const GameData& game);
void DeserializeExtraData(ByteReader& in, GameData& game);
void SerializeDailyRewardsInfo(ByteWriter& out, const GameData& game);
void DeserializeDailyRewardsInfo(ByteReader& in, GameData& game);
void SerializeSeasonPass(ByteWriter& out, const GameData& game);
void DeserializeSeasonPass(ByteReader& in, GameData& game);
// What was paid since then is not in the game that comes back, and is given again.
void SerializeGrantedTransactions(ByteWriter& out, const GameData& game);
void DeserializeGrantedTransactions(ByteReader& in, GameData& game);

// One item, for gladiators too; and the codes of an item's path, none where a word has no code.
void SerializeEquipmentItem(ByteWriter& out, const EquipableItemData& item);
std::shared_ptr<EquipableItemData> DeserializeEquipmentItem(ByteReader& in);
std::optional<std::string> GetItemByteCodes(const std::string& path);
std::string GetItemPath(std::string_view codes);
void SerializeGladiator(ByteWriter& out, const FighterData& fighter);
std::shared_ptr<FighterData> DeserializeGladiator(ByteReader& in);
void SerializeGift(ByteWriter& out, const SaveableRegistry& bundle);
std::shared_ptr<SaveableRegistry> DeserializeGift(ByteReader& in);
}  // namespace CompactSave
