/*
 * Turns a whole game into Base64 text and back. A short header comes first, then the sections of
 * one table in its order, then a checksum over all of it. Tasks and skills refer to buildings and
 * fighters by index, so a shared Entities list travels through the sections and must be filled
 * before those two are read. Reading works on a copy of the game, which replaces the original only
 * when every step has succeeded.
 */
#include "data/serialization/CompactSave.h"

#include "data/player/CurrentGame.h"
#include "engine/base/log.h"
#include "engine/files/codec/compression.h"
#include "engine/files/codec/text_codes.h"
#include "services/Device.h"
#include "services/Services.h"

namespace {
using namespace CompactSave;

// Plain function pointers, so the lambdas that fill them can't capture anything; all state comes
// in through the arguments.
struct Section {
  const char* group;  // under which the size is logged
  void (*write)(ByteWriter& out, const GameData& game, const Entities& entities);
  void (*read)(ByteReader& in, GameData& game, Entities& entities);
};

// Wraps a pair of functions that don't need the entities. Without a group the section's size is
// not logged by itself.
template <void (*Write)(ByteWriter&, const GameData&), void (*Read)(ByteReader&, GameData&)>
Section Of(const char* group = nullptr) {
  return {group, [](ByteWriter& out, const GameData& game, const Entities&) { Write(out, game); },
          [](ByteReader& in, GameData& game, Entities&) { Read(in, game); }};
}

// The order here is the format: moving or inserting a section makes existing texts unreadable. A
// new one belongs at the end, where older texts simply stop before it.
const std::vector<Section>& Sections() {
  static const std::vector<Section> sections{
      Of<SerializeResources, DeserializeResources>("Resources"),
      Of<SerializeOrbs, DeserializeOrbs>("Resources"),
      {"City", [](ByteWriter& out, const GameData& game, const Entities&) { SerializeBuildings(out, game); },
       &DeserializeBuildings},
      Of<SerializeObstacles, DeserializeObstacles>("City"),
      Of<SerializeFighterStatues, DeserializeFighterStatues>("Statues & Tutorials"),
      Of<SerializeTutorialStages, DeserializeTutorialStages>("Statues & Tutorials"),
      {"Equipment",
       [](ByteWriter& out, const GameData& game, const Entities&) { SerializeEquipment(out, game.armory); },
       [](ByteReader& in, GameData& game, Entities&) { DeserializeEquipment(in, game.armory); }},
      {"Consumables",
       [](ByteWriter& out, const GameData& game, const Entities&) {
         SerializeConsumables(out, game.inventoryConsumable);
       },
       [](ByteReader& in, GameData& game, Entities&) { DeserializeConsumables(in, game.inventoryConsumable); }},
      Of<SerializeProgress, DeserializeProgress>("Progress"),
      {"Fighters", [](ByteWriter& out, const GameData& game, const Entities&) { SerializeGladiators(out, game); },
       [](ByteReader& in, GameData& game, Entities& entities) {
         DeserializeGladiators(in, game);
         // Must follow the reading of the gladiators, whose ids are new, and come before Tasks and
         // Skills, which look ids up by index.
         entities.AddGladiators(game);
       }},
      {"Tasks", &SerializeTaskManager,
       [](ByteReader& in, GameData& game, Entities& entities) { DeserializeTaskManager(in, game, entities); }},
      {"Skills", &SerializePendingSkills,
       [](ByteReader& in, GameData& game, Entities& entities) { DeserializePendingSkills(in, game, entities); }},
      Of<SerializeUnlockedFighters, DeserializeUnlockedFighters>("Unlocks"),
      Of<SerializePurchases, DeserializePurchases>("Purchases"),
      Of<SerializeSpecialOffers, DeserializeSpecialOffers>("Offers"),
      Of<SerializePendingRewards, DeserializePendingRewards>("Rewards"),
      Of<SerializeCustomization, DeserializeCustomization>(),
      Of<SerializeAchievements, DeserializeAchievements>(),
      Of<SerializeForgeWildCards, DeserializeForgeWildCards>(),
      Of<SerializeExtraData, DeserializeExtraData>(),
      Of<SerializeDailyRewardsInfo, DeserializeDailyRewardsInfo>(),
      Of<SerializeSeasonPass, DeserializeSeasonPass>(),
      Of<SerializeGrantedTransactions, DeserializeGrantedTransactions>(),
  };
  return sections;
}
// The index of the special offers, counted from 0. It has to change if a section is ever added or
// removed before them.
constexpr size_t FIRST_TRAILING = 14;

// The last bytes of a text: a mark and the sum of all before it. Older texts end without.
constexpr std::string_view SUM_MARK = "\xC5SUM";

void AddSum(ByteWriter& out) {
  // Taken before the mark is appended, so the sum covers neither the mark nor itself.
  uint32_t sum = Crc32(out.Result());
  out.Bytes(SUM_MARK);
  out.Put(sum);
}

// Takes the sum away; false when it says that the bytes are damaged.
bool TakeSum(std::string_view& bytes) {
  // Four bytes of mark and four of sum: in a text of 100 bytes the mark starts at 92, the sum at
  // 96, and 92 bytes remain.
  constexpr size_t SIZE = SUM_MARK.size() + sizeof(uint32_t);
  if (bytes.size() < SIZE || !bytes.substr(bytes.size() - SIZE).starts_with(SUM_MARK)) return true;
  ByteReader sum(bytes.substr(bytes.size() - sizeof(uint32_t)));
  // The sum must be cut off before the sections are read, or the end of the stream would not be
  // seen where the last section ends.
  bytes.remove_suffix(SIZE);
  return sum.Get<uint32_t>() == Crc32(bytes);
}

// Prefers the id in the current game, then asks the device service if there is one, and otherwise
// gives an empty text.
std::string ThisDevice() {
  if (CurrentGame::gameData) return CurrentGame::gameData->uniqueDeviceId;
  return Services::Exist() ? Services::Get().device.GetFacts().uniqueId : "";
}
}  // namespace

std::function<int(SeasonPassIds)> CompactSave::totalScoreOf;

std::vector<std::shared_ptr<BuildingData>> CompactSave::BuildingsInOrder(const GameData& game) {
  std::vector<std::shared_ptr<BuildingData>> buildings;
  // Two passes, each in the order of the map: of A, B and C with only B upgrading, the result is
  // B, A, C. Written indexes depend on this order.
  for (bool upgrading : {true, false})
    for (auto& [id, building] : game.buildings)
      if (building->upgrading == upgrading) buildings.push_back(building);
  return buildings;
}

void CompactSave::Entities::AddGladiators(const GameData& game) {
  // Starts over from the buildings, so a second call does not add the fighters twice. The
  // buildings must be filled in before.
  all = buildings;
  for (auto& fighter : game.fighters) all.push_back(fighter->id);
  for (auto& fighter : game.fightersToHire) all.push_back(fighter->id);
}

// 255 is the mark of what was left out.
std::optional<uint8_t> CompactSave::Entities::IndexOf(const std::string& id) const {
  size_t index = size_t(std::find(all.begin(), all.end(), id) - all.begin());
  // An id that isn't found gives an index equal to the size and so no result; the last usable
  // place is 254.
  return index < all.size() && index < 255 ? std::optional(uint8_t(index)) : std::nullopt;
}

std::string CompactSave::Serialize(const GameData& game) {
  Entities entities;
  for (auto& building : BuildingsInOrder(game)) entities.buildings.push_back(building->id);
  entities.AddGladiators(game);
  ByteWriter out;
  out.UShort(VERSION);
  out.Text(game.gameVersion);
  out.Bool(game.imVIP);
  std::string_view group = "Header";
  size_t start = 0;
  for (const Section& section : Sections()) {
    std::string_view next = section.group ? section.group : "";
    // Neighbouring sections of one group are logged as one sum, when the next group begins.
    // Sections without a group stand last, so start need not move past them.
    if (GameData::VerboseLogging && !group.empty() && group != next) {
      Log::Info("<color=orange>{0}: {1} bytes</color>", group, out.Size() - start);
      start = out.Size();
    }
    group = next;
    section.write(out, game, entities);
  }
  AddSum(out);
  Log::Info("<color=orange>GameData: {0} bytes</color>", out.Size());
  return ToBase64(out.Result());
}

bool CompactSave::Deserialize(const std::string& base64, GameData& game, std::string* error) {
  // The caller may pass no place for the reason; the result is false either way.
  auto fail = [&](const std::string& why) {
    if (error) *error = why;
    return false;
  };
  auto bytes = FromBase64(base64);
  if (!bytes || bytes->empty()) return fail("the text holds no bytes");
  std::string_view sections = *bytes;
  if (!TakeSum(sections)) return fail("the text is damaged");
  GameData read = game;  // sections replace what they hold, and change nothing that is shared
  try {
    ByteReader in(sections);
    // Checked before anything else is read, since the layout of the rest depends on it.
    if (uint16_t version = in.UShort(); version != VERSION) {
      Log::Error("Unknown version type: {0}", version);
      return fail("unknown version");
    }
    read.gameVersion = in.Text();
    read.imVIP = in.Bool();
    Entities entities;
    // The first 14 sections are read even at the end of the stream; from index 14 on, reading
    // stops where the text ends, and later sections keep the values copied from the game.
    for (size_t i = 0; i < Sections().size() && !(i >= FIRST_TRAILING && in.IsEndOfFile()); ++i)
      Sections()[i].read(in, read, entities);
  } catch (const std::exception& fault) {
    // Anything a section throws, such as for an unknown season, becomes a reason here, and only
    // the copy has been changed.
    return fail(fault.what());
  }
  // The text carries no device id, so the game that was read is given that of the device it is
  // loaded on.
  read.uniqueDeviceId = ThisDevice();
  game = std::move(read);
  return true;
}
