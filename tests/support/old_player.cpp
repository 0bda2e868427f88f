/*
 * Fills described values with random content by walking their Type, and builds a large player's
 * data on top of that. Numbers are set directly, records, containers and pointers by recursion,
 * custom kinds by name or from text. MakeOldPlayer fills everything generically first and then
 * rebuilds the parts that need a certain size or shape. One Random passes through all calls, so an
 * added or moved draw changes what a seed gives from there on.
 */
#include "support/old_player.h"

#include "data/player/GameData.h"
#include "engine/base/guid.h"

namespace {
std::string Word(Random& random) {
  static const char* words[]{"Maximus",
                             "Flamma",
                             "Gladius Iron",
                             "EquipableItems/R3/Sword Gold",
                             "Path 4",
                             "Spartacus",
                             "Campaign_DEFAULT-4_12",
                             "Crixus",
                             "Colosseum_Night",
                             "Whirlwind",
                             "Saturnalia"};
  return random.Pick(words);
}

// False means that the kind is no plain number, and FillEverything goes on with its own switch.
bool FillNumber(const Type& type, void* value, Random& random) {
  switch (type.kind) {
    case Kind::Bool:
      *static_cast<bool*>(value) = random.Chance(0.5f);
      return true;
    case Kind::Integer:
      // From 1 on, so that it differs from zero; up to 100 in one byte, as a signed one ends at
      // 127.
      type.SetInteger(value, random.Range(1, type.size == 1 ? 100 : 5000));
      return true;
    case Kind::Enum:
      type.SetInteger(value, random.Pick(type.names).second);
      return true;
    case Kind::Float:
      if (type.size == 4)
        *static_cast<float*>(value) = random.Value();
      else
        *static_cast<double*>(value) = random.Value() * 100;
      return true;
    case Kind::Vector:
      for (int i = 0; i < type.count; ++i) static_cast<float*>(value)[i] = random.Range(-10.0f, 10.0f);
      return true;
    default:
      return false;
  }
}

// Dates and spans are known by their names alone, on which the casts rely. The rest reads a text:
// "true" is valid JSON, while a bare word such as Crixus is not. A type that refuses its text
// throws, so it can't stay empty unnoticed. The latest date is about 300 days after the first of
// January, near the end of October.
void FillCustom(const Type& type, void* value, Random& random) {
  if (type.name == "date")
    *static_cast<DateTime*>(value) =
        DateTime(2026, 1, 1, 0, 0, 0, DateKind::Utc).AddSeconds(random.Range(0, 300 * 86400) + random.Value());
  else if (type.name == "span")
    *static_cast<TimeSpan*>(value) = TimeSpan::Seconds(random.Range(1, 100000));
  else if (!type.fromText(value, type.isJson ? "true" : Word(random)))
    throw std::logic_error("nothing to fill a " + type.name + " with");
}
}  // namespace

// `entries` goes on through records and pointers, but what a list or map holds gets the default of
// two. With 4, a list of lists has four lists of two, so nested data stays small.
void FillEverything(const Type& type, void* value, Random& random, int entries) {
  if (FillNumber(type, value, random)) return;
  switch (type.kind) {
    case Kind::Text:
      *static_cast<std::string*>(value) = Word(random);
      return;
    case Kind::Record:
      for (const Field& field : type.fields)
        if (!field.transient) FillEverything(field.type(), field.In(value), random, entries);
      return;
    case Kind::List:
    case Kind::Optional:
      // Emptied first, so that appending starts from nothing. Where a type has no append, the
      // place `i` is filled as it stands.
      if (type.clear) type.clear(value);
      for (int i = 0; i < (type.kind == Kind::List ? entries : 1); ++i)
        FillEverything(type.item(), type.append ? type.append(value) : type.at(value, i), random);
      return;
    case Kind::Map:
      type.clear(value);
      for (int i = 0; i < entries; ++i) {
        // Text keys are new guids and don't collide. Numbers and enum values can be drawn twice,
        // so don't count on `entries` different keys there.
        std::string text = NewGuid();
        int64_t number = type.key().kind == Kind::Enum ? random.Pick(type.key().names).second : random.Range(0, 9999);
        const void* key = type.key().kind == Kind::Text ? static_cast<const void*>(&text) : &number;
        FillEverything(type.item(), type.insert(value, key), random);
      }
      return;
    case Kind::Pointer:
      if (type.make)
        FillEverything(type.item(), type.make(value), random, entries);
      else {
        // `made` holds the new value while it is filled; release() then hands it over to the
        // pointer.
        auto made = type.item().create();
        FillEverything(type.item(), made->Start(), random, entries);
        type.own(value, made.release());
      }
      return;
    case Kind::Custom:
      FillCustom(type, value, random);
      return;
    default:
      throw std::logic_error("nothing to fill a " + type.name + " with");
  }
}

namespace {
std::shared_ptr<EquipableItemData> Item(Random& random) {
  auto item = std::make_shared<EquipableItemData>(Word(random));
  item->level = random.Range(0, 60);
  item->xp = random.Range(0, 9000);
  return item;
}

std::shared_ptr<FighterData> Gladiator(Random& random) {
  auto fighter = std::make_shared<FighterData>();
  FillEverything(TypeOf<FighterData>(), fighter.get(), random, 4);
  // The generic fill left slots at random, so the inventory is laid out anew before each slot gets
  // its item.
  fighter->inventory = {};
  fighter->InitializeInventory();
  for (auto& slot : fighter->inventory.standardInventory) slot->itemData = Item(random);
  // Word knows only eleven texts, so sixty fighters would share ids taken from there.
  fighter->id = NewGuid();
  return fighter;
}

template <class Map>
void FillMap(Map& map, int entries, Random& random) {
  FillEverything(TypeOf<Map>(), &map, random, entries);
}
}  // namespace

std::shared_ptr<GameData> MakeOldPlayer(uint32_t seed) {
  Random random(seed);
  auto game = std::make_shared<GameData>();
  // Has to come first, as it would overwrite all that is set below.
  FillEverything(TypeOf<GameData>(), game.get(), random);
  game->fighters.clear();
  while (game->fighters.size() < 60) game->AddFighter(Gladiator(random));
  game->armory = {};
  game->InitArmory(400, true);
  for (auto& slot : game->armory.standardInventory) slot->itemData = Item(random);
  game->resources.clear();
  // Each resource that the enum names gets an amount, in place of the keys the generic fill made
  // up.
  for (auto& [name, value] : TypeOf<ResourceTypes>().names) game->resources[name] = random.Range(0, 900000);
  FillMap(game->buildings, 70, random);
  FillMap(game->removedObstacles, 120, random);
  FillMap(game->tutorialStages, 47, random);
  FillMap(game->achievementsData.achievements, 52, random);
  FillMap(game->matchResultsLog, 60, random);
  FillMap(game->onlineMessagesLog, 40, random);
  FillMap(game->taskSaveGame.activeTasks, 30, random);
  FillMap(game->lootItemsHaveBeenChosen, 12, random);
  FillMap(game->pendingRewards, 20, random);
  // Eighteen paths, "Path 0" to "Path 17", with ten missions each: 180 in all.
  auto& campaign = game->progress.campaignProgress["Default"];
  for (int path = 0; path < 18; ++path)
    FillMap(campaign.pathProgress["Path " + std::to_string(path)].missionsData, 10, random);
  return game;
}
