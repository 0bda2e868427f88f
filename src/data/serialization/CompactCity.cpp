/*
 * Packs a town's holdings and progress into counted lists and rebuilds them from the same bytes.
 * The methods come in pairs: a count goes first, then the entries, and spare bits of a code often
 * tell how wide the number after it is. The reading half empties its part of the GameData before
 * it fills it. Statue bonuses travel inside their building, because they are tied to its id and
 * the id is not stored. An unknown resource or orb is logged and skipped, while a tutorial stage
 * without a name throws.
 */
#include "data/items/OrbCollection.h"
#include "data/serialization/ByteCodes.h"
#include "data/serialization/CompactSave.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/base/plain_text.h"

// Resources, orbs, the city, statues and tutorial stages.

void CompactSave::SerializeResources(ByteWriter& out, const GameData& game) {
  // Gathered first, because the count precedes the entries and only amounts above zero are
  // written.
  std::vector<std::pair<int, int>> amounts;
  for (auto& [name, type] : TypeOf<ResourceTypes>().names) {
    auto held = game.resources.find(name);
    if (held != game.resources.end() && held->second > 0) amounts.emplace_back(int(type), held->second);
  }
  out.Count(amounts.size());
  for (auto [code, amount] : amounts) {
    // The two top bits give the width, which leaves six for the code: with code 5, an amount of
    // 200 has the tag 5 and one byte, 300 has 133 and two bytes, 70000 has 197 and four.
    out.Byte(amount < 256 ? code : amount < 65536 ? code | 0x80 : code | 0xC0);
    if (amount < 256)
      out.Byte(amount);
    else if (amount < 65536)
      out.UShort(amount);
    else
      out.Int(amount);
  }
}

void CompactSave::DeserializeResources(ByteReader& in, GameData& game) {
  game.resources.clear();
  for (int left = in.Byte(); left > 0; --left) {
    int tag = in.Byte();
    // Read before the code is checked, so that an unknown code costs one entry and not the rest of
    // the stream.
    int amount = !(tag & 0x80) ? in.Byte() : tag & 0x40 ? in.Int() : in.UShort();
    int code = tag & 0x3F;
    if (code >= int(TypeOf<ResourceTypes>().names.size()))
      Log::Error("Resource Type Code not recognised! {0}", code);
    else if (amount > 0)
      game.resources[EnumName(ResourceTypes(code))] = amount;
  }
}

namespace {
std::string OrbKey(int colour, int size) { return OrbCollection{OrbColor(colour), OrbSize(size)}.GetKey(); }
// The reader checks both parts of a tag against these; below the width bit a tag has room for 8
// colours and 16 sizes.
constexpr int COLOURS = 5, SIZES = 4;
}  // namespace

void CompactSave::SerializeOrbs(ByteWriter& out, const GameData& game) {
  std::vector<std::pair<int, int>> counts;
  for (int colour = 0; colour < COLOURS; ++colour)
    for (int size = 0; size < SIZES; ++size) {
      // Colour 3 and size 2 make the tag 50, or 178 when the count needs four bytes.
      auto held = game.orbs.find(OrbKey(colour, size));
      if (held != game.orbs.end() && held->second > 0) counts.emplace_back(colour * 16 + size, held->second);
    }
  out.Count(counts.size());
  for (auto [tag, count] : counts) {
    out.Byte(count < 256 ? tag : tag + 0x80);
    count < 256 ? out.Byte(count) : out.Int(count);
  }
}

void CompactSave::DeserializeOrbs(ByteReader& in, GameData& game) {
  game.orbs.clear();
  for (int left = in.Byte(); left > 0; --left) {
    int tag = in.Byte(), count = tag & 0x80 ? in.Int() : in.Byte();
    int colour = (tag & 0x7F) / 16, size = tag & 15;
    if (colour >= COLOURS || size >= SIZES)
      Log::Error("Orb Type Codes not recognised! {0}, {1}", colour, size);
    else if (count > 0)
      game.orbs[OrbKey(colour, size)] = count;
  }
}

namespace {
constexpr int NO_BONUS = 255;
constexpr float POSSIBLE_VALUES_COUNT = 6;  // steps of a statue's bonus

// The code decides which fields follow, and the reader asks ByteCodes the same questions about it.
// Coordinates are read back as signed bytes, so only -128 to 127 survive: -5 is written as 251.
void SerializeBuilding(ByteWriter& out, const BuildingData& building, const GameData& game) {
  uint8_t code = ByteCodes::BuildingPrefabToByte(building.originalPrefab);
  out.Byte(code);
  out.Byte(int64_t(building.positionX));
  out.Byte(int64_t(building.positionZ));
  if (ByteCodes::BuildingHasLevel(code)) out.Byte(building.level);
  if (ByteCodes::IsDecoration(code)) out.Byte(building.rotation);
  if (!ByteCodes::IsSculptorStatue(code)) return;
  auto& bonuses = game.sculptorStatuesBonuses;
  auto bonus = std::find_if(bonuses.begin(), bonuses.end(), [&](auto& b) { return b->buildingId == building.id; });
  if (bonus == bonuses.end()) return out.Byte(NO_BONUS);
  // Index 4 with bonus type 2 gives 66; the reader divides by 16 for the index and takes the low
  // four bits for the type.
  out.Byte((*bonus)->randomIndex * 16 + (int((*bonus)->bonusType) & 15));
  out.Coded((*bonus)->randomProperty, &ByteCodes::GetByteCodeForStat);
}

void DeserializeStatueBonus(ByteReader& in, GameData& game, const std::string& statueId) {
  int head = in.Byte();
  if (head == NO_BONUS) return;
  std::string property = in.Coded(&ByteCodes::GetStatForByteCode, true);
  auto bonus = std::make_shared<BonusData>(statueId, BonusTypes(head & 15), head / 16, "");
  // Not stored but derived from the index: 4 of 6 gives about 0.67.
  bonus->cachedValue = bonus->randomIndex / POSSIBLE_VALUES_COUNT;
  bonus->randomProperty = property;
  game.AddSculptorStatueBonus(bonus);
  if (bonus->bonusType == BonusTypes::FIGHTER_STATS) game.RegisterGlobalStatueBonus(*bonus);
}

std::shared_ptr<BuildingData> DeserializeBuilding(ByteReader& in, GameData& game) {
  uint8_t code = in.Byte();
  int x = in.SByte(), z = in.SByte();
  int level = ByteCodes::BuildingHasLevel(code) ? in.Byte() : 0;
  auto building = std::make_shared<BuildingData>(x, 0, z, level, ByteCodes::BuildingByteToPrefab(code));
  if (ByteCodes::IsSculptorStatue(code)) DeserializeStatueBonus(in, game, building->id);
  if (ByteCodes::IsDecoration(code)) building->rotation = in.Byte();
  return building;
}
}  // namespace

// Upgrading is stored as a mere number, and the reader marks that many buildings from the front,
// so BuildingsInOrder has to put those first. They are counted after the list is cut to 65535, so
// that the number covers only what is written.
void CompactSave::SerializeBuildings(ByteWriter& out, const GameData& game) {
  auto buildings = BuildingsInOrder(game);
  buildings.resize(std::min<size_t>(buildings.size(), UINT16_MAX));
  auto upgrading = std::count_if(buildings.begin(), buildings.end(), [](auto& b) { return b->upgrading; });
  out.UShort(int64_t(buildings.size()));
  out.Byte(std::min<int64_t>(upgrading, 255));
  for (auto& building : buildings) SerializeBuilding(out, *building, game);
}

void CompactSave::DeserializeBuildings(ByteReader& in, GameData& game, Entities& entities) {
  game.buildings.clear();
  // Emptied before the loop, because reading a statue adds its bonus at once.
  game.sculptorStatuesBonuses.clear();
  game.globalStatueBonuses = {};
  int count = in.UShort(), upgrading = in.Byte();
  for (int i = 0; i < count; ++i) {
    auto building = DeserializeBuilding(in, game);
    building->upgrading = i < upgrading;
    // Level 0 stays only with a building that is upgrading; kinds without a stored level also
    // arrive with 0 and become 1.
    if (building->level == 0 && !building->upgrading) building->level = 1;
    bool isKnown = !building->originalPrefab.empty();
    // A building of unknown prefab still takes a place here, with an empty id, so that those after
    // it keep their positions.
    entities.buildings.push_back(isKnown ? building->id : "");
    if (isKnown) game.AddBuilding(building->id, building);
  }
}

namespace {
// The lowest value of a signed byte; a pair with both parts at this value is passed over on
// reading.
constexpr int NOWHERE = -128;

// "(12.0, 0.0, -5.0)"; the height is not kept.
std::pair<int, int> PlaceOf(const std::string& key) {
  std::vector<float> numbers;
  std::string plain = key;
  std::erase_if(plain, [](char c) { return c == '(' || c == ')'; });
  for (std::string_view rest = plain;;) {
    size_t comma = std::min(rest.find(','), rest.size());
    float number = 0;
    // A part that is no number counts as 0, so one bad part does not shift the others; a key with
    // fewer than three parts gives NOWHERE twice.
    numbers.push_back(ReadNumber(Trim(rest.substr(0, comma)), number) ? number : 0);
    if (comma == rest.size()) break;
    rest.remove_prefix(comma + 1);
  }
  return numbers.size() < 3 ? std::pair(NOWHERE, NOWHERE) : std::pair(RoundToEven(numbers[0]), RoundToEven(numbers[2]));
}
}  // namespace

void CompactSave::SerializeObstacles(ByteWriter& out, const GameData& game) {
  size_t left = out.Count(game.removedObstacles.size());
  for (auto& [key, unused] : game.removedObstacles) {
    // Ends with the number that Count returned, as there may be more than 255 obstacles.
    if (left-- == 0) break;
    auto [x, z] = PlaceOf(key);
    out.Byte(x);
    out.Byte(z);
  }
}

void CompactSave::DeserializeObstacles(ByteReader& in, GameData& game) {
  game.removedObstacles.clear();
  for (int left = in.Byte(); left > 0; --left) {
    int x = in.SByte(), z = in.SByte();
    // The key is rebuilt in the form that PlaceOf takes apart, with 0.0 for the height: 3 and -7
    // give "(3.0, 0.0, -7.0)".
    if (x != NOWHERE || z != NOWHERE)
      game.RemoveObstacle("(" + std::to_string(x) + ".0, 0.0, " + std::to_string(z) + ".0)");
  }
}

void CompactSave::SerializeFighterStatues(ByteWriter& out, const GameData& game) {
  size_t left = out.Count(game.statuesOwned.size());
  for (auto& [key, count] : game.statuesOwned) {
    if (left-- == 0) break;
    // The top bit marks a count of two bytes, so the code of a key has to stay below 128. Counts
    // above 65535 are stored as 65535.
    out.Byte(ByteCodes::StatueKeyToByte(key) + (count < 256 ? 0 : 0x80));
    count < 256 ? out.Byte(count) : out.UShort(std::min<uint32_t>(count, UINT16_MAX));
  }
}

// Several kinds may share the code of the bronze one: they are added up.
void CompactSave::DeserializeFighterStatues(ByteReader& in, GameData& game) {
  game.statuesOwned.clear();
  for (int left = in.Byte(); left > 0; --left) {
    uint8_t code = in.Byte();
    uint32_t count = code & 0x80 ? in.UShort() : in.Byte();
    game.AddStatue(ByteCodes::StatueByteToKey(code & 0x7F), count);
  }
}

// A code shares its byte with two marks, and all six bits with both are the sign for a text: lessons from there on are
// written out.
void CompactSave::SerializeTutorialStages(ByteWriter& out, const GameData& game) {
  // With both marks, 62 gives 254 and still fits, while 63 would give 255.
  constexpr uint8_t FIRST_WITHOUT_ROOM = 63;
  size_t left = out.Count(game.tutorialStages.size());
  for (auto& [stage, info] : game.tutorialStages) {
    if (left-- == 0) break;
    int flags = info.consumed << 7 | info.hasAddedResources << 6;
    uint8_t code = ByteCodes::TutorialTypeToByte(stage);
    if (code >= FIRST_WITHOUT_ROOM) {
      out.Byte(255);
      out.Text(stage);
      // After a name that is written out, the next byte holds the two marks alone.
      code = 0;
    }
    out.Byte(flags | code);
  }
}

void CompactSave::DeserializeTutorialStages(ByteReader& in, GameData& game) {
  game.tutorialStages.clear();
  for (int left = in.Byte(); left > 0; --left) {
    int flags = in.Byte();
    std::string stage;
    if (flags == 255) {
      stage = in.Text();
      flags = in.Byte();
    } else {
      stage = ByteCodes::TutorialByteToString(flags & 63);
    }
    // A code that the table does not know ends here, as does an empty name in the stream.
    if (stage.empty()) throw std::runtime_error("a tutorial stage has no name");
    game.AddTutorialStage(stage, {(flags & 0x80) != 0, (flags & 0x40) != 0});
  }
}
