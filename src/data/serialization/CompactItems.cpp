/*
 * Shrinks items to a header byte and a coded path, and inventories to lists of such items.
 * SerializePath tries three forms, and the flags in the header lead DeserializePath to the one
 * that was used. The list templates serve equipment and consumables alike through the overloads of
 * SerializeItem and DeserializeItem. An item whose path comes back empty keeps its place under
 * FAILED, so that the list keeps its length. The compact argument has to be the same for writing
 * and reading.
 */
#include "data/serialization/ByteCodes.h"
#include "data/serialization/CompactSave.h"
#include "engine/base/log.h"

// Items and inventories.

namespace {
constexpr const char* FAILED = "FAILED_TO_BUILD_PATH";
// The low four bits are left for the number of path codes: an item with PROGRESS, LOCKED and 4
// codes has the header 0x94.
constexpr int UNIQUE = 0x40, FULL_PATH = 0x20, LOCKED = 0x10, PROGRESS = 0x80;
constexpr size_t MOST_CODES = 15;
constexpr size_t MOST_ITEMS = 254;  // 255 marks the end of an inventory
constexpr int END = 255;
}  // namespace

// The folder with its last slash is the first code and each word after it another, so "a/b/Iron
// Sword" takes three. There is no result without a slash or when a part has no code.
std::optional<std::string> CompactSave::GetItemByteCodes(const std::string& path) {
  size_t slash = path.rfind('/');
  if (slash == std::string::npos) return std::nullopt;
  std::string codes(1, char(ByteCodes::GetByteCodeForPath(std::string_view(path).substr(0, slash + 1))));
  for (std::string_view rest = std::string_view(path).substr(slash + 1);;) {
    size_t blank = std::min(rest.find(' '), rest.size());
    codes += char(ByteCodes::GetByteCodeForWord(rest.substr(0, blank)));
    if (blank == rest.size()) break;
    rest.remove_prefix(blank + 1);
  }
  bool isCoded = codes.size() <= 253 && codes.find(char(255)) == std::string::npos;
  return isCoded ? std::optional(codes) : std::nullopt;
}

std::string CompactSave::GetItemPath(std::string_view codes) {
  // A path needs the folder and at least one word.
  if (codes.size() < 2) return "";
  std::string path = ByteCodes::GetPathForByteCode(uint8_t(codes[0]));
  for (size_t i = 1; i < codes.size(); ++i)
    path += (i > 1 ? " " : "") + ByteCodes::GetWordForByteCode(uint8_t(codes[i]));
  return path;
}

namespace {
// The header says in which of three forms the path follows.
void SerializePath(ByteWriter& out, const std::string& path, int flags) {
  // 0 means that the path is not in the table of unique items, so the other forms are tried.
  if (uint8_t unique = ByteCodes::GetUniqueItemLookupId(path)) {
    out.Byte(flags | UNIQUE);
    return out.Byte(unique);
  }
  auto codes = CompactSave::GetItemByteCodes(path);
  // GetItemByteCodes allows up to 253 codes, but here their number has to fit into the header.
  if (codes && codes->size() <= MOST_CODES) {
    out.Byte(flags | int(codes->size()));
    return out.Bytes(*codes);
  }
  Log::Warning("Failed to serialize item with byte codes! Writing full path for: {0}", path);
  out.Byte(flags | FULL_PATH);
  out.Text(path);
}

std::string DeserializePath(ByteReader& in, int header) {
  if (header & UNIQUE) return ByteCodes::GetItemPath(in.Byte());
  if (header & FULL_PATH) return in.Text();
  std::string codes;
  for (int left = header & 15; left > 0; --left) codes += char(in.Byte());
  return CompactSave::GetItemPath(codes);
}

std::string OrFailed(std::string path, const char* error) {
  if (!path.empty()) return path;
  Log::Error(error);
  return FAILED;
}
}  // namespace

void CompactSave::SerializeEquipmentItem(ByteWriter& out, const EquipableItemData& item) {
  bool hasProgress = item.level >= 1 || item.xp > 0;
  SerializePath(out, item.objPath, (hasProgress ? PROGRESS : 0) | (item.locked ? LOCKED : 0));
  if (!hasProgress) return;
  // Level 5 with 300 xp gives 133 and four bytes, with 200 xp it gives 5 and one byte. Only the
  // low seven bits of the level are kept.
  out.Byte((item.level & 127) + (item.xp >= 256 ? 128 : 0));
  item.xp < 256 ? out.Byte(item.xp) : out.Int(item.xp);
}

std::shared_ptr<EquipableItemData> CompactSave::DeserializeEquipmentItem(ByteReader& in) {
  int header = in.Byte();
  auto item =
      std::make_shared<EquipableItemData>(OrFailed(DeserializePath(in, header), "Unable to build path for item!"));
  item->locked = header & LOCKED;
  if (!(header & PROGRESS)) return item;
  int level = in.Byte();
  item->level = level & 127;
  item->xp = level & 128 ? in.Int() : in.Byte();
  return item;
}

namespace {
void SerializeItem(ByteWriter& out, const EquipableItemData& item) { CompactSave::SerializeEquipmentItem(out, item); }
void SerializeItem(ByteWriter& out, const ConsumableItemData& item) { SerializePath(out, item.objPath, 0); }
void DeserializeItem(ByteReader& in, std::shared_ptr<EquipableItemData>& item) {
  item = CompactSave::DeserializeEquipmentItem(in);
}
void DeserializeItem(ByteReader& in, std::shared_ptr<ConsumableItemData>& item) {
  // Only the path bits of the header matter here; consumables are written without the other flags.
  std::string path = DeserializePath(in, in.Byte());
  item = std::make_shared<ConsumableItemData>(OrFailed(std::move(path), "Unable to build path for armory item!"));
}

template <class T>
size_t ItemsIn(const std::vector<std::shared_ptr<ItemSlot<T>>>& slots) {
  return size_t(std::count_if(slots.begin(), slots.end(), [](auto& slot) { return slot->itemData != nullptr; }));
}

// Gaps are closed: five slots with items in the first and fourth are written as 2, 5 and the two
// items, which are read into the first two slots. The slot count stops at 255.
template <class T>
void SerializeList(ByteWriter& out, const std::vector<std::shared_ptr<ItemSlot<T>>>& slots) {
  size_t left = out.Count(ItemsIn(slots), MOST_ITEMS);
  out.Count(slots.size());
  for (auto& slot : slots) {
    if (left == 0) return;
    if (!slot->itemData) continue;
    SerializeItem(out, *slot->itemData);
    --left;
  }
}

// False at the mark that ends an inventory.
template <class T>
bool DeserializeList(ByteReader& in, std::vector<std::shared_ptr<ItemSlot<T>>>& slots) {
  slots.clear();
  int items = in.Byte();
  // END stands alone, so no slot count may be read after it.
  if (items == END) return false;
  // Makes at least as many slots as there are items, even if the stored slot count is lower,
  // because the next loop fills them by index.
  for (int left = std::max<int>(items, in.Byte()); left > 0; --left) slots.push_back(std::make_shared<ItemSlot<T>>());
  for (int i = 0; i < items; ++i) DeserializeItem(in, slots[size_t(i)]->itemData);
  return true;
}

template <class T>
void SerializeInventory(ByteWriter& out, const Inventory<T>& inventory, bool compact) {
  SerializeList(out, inventory.standardInventory);
  if (compact) return;
  // One END replaces three lists without items; how many empty slots they had is not kept.
  if (ItemsIn(inventory.overflowItems) + ItemsIn(inventory.recoverItems) + ItemsIn(inventory.reservedSlots) == 0)
    return out.Byte(END);
  SerializeList(out, inventory.overflowItems);
  SerializeList(out, inventory.recoverItems);
  SerializeList(out, inventory.reservedSlots);
}

template <class T>
void DeserializeInventory(ByteReader& in, Inventory<T>& inventory, bool compact) {
  // Cleared before anything is read, because the early returns below would otherwise leave old
  // items in these lists.
  inventory.overflowItems.clear();
  inventory.recoverItems.clear();
  inventory.reservedSlots.clear();
  if (!DeserializeList(in, inventory.standardInventory) || compact) return;
  if (!DeserializeList(in, inventory.overflowItems)) return;
  if (DeserializeList(in, inventory.recoverItems)) DeserializeList(in, inventory.reservedSlots);
}
}  // namespace

void CompactSave::SerializeEquipment(ByteWriter& out, const Inventory<EquipableItemData>& inventory, bool compact) {
  SerializeInventory(out, inventory, compact);
}
void CompactSave::DeserializeEquipment(ByteReader& in, Inventory<EquipableItemData>& inventory, bool compact) {
  DeserializeInventory(in, inventory, compact);
}
void CompactSave::SerializeConsumables(ByteWriter& out, const Inventory<ConsumableItemData>& inventory) {
  SerializeInventory(out, inventory, false);
}
void CompactSave::DeserializeConsumables(ByteReader& in, Inventory<ConsumableItemData>& inventory) {
  DeserializeInventory(in, inventory, false);
}

void CompactSave::SerializeForgeWildCards(ByteWriter& out, const GameData& game) {
  // The reader makes all of them from one path, so their number is enough.
  out.Count(ItemsIn(game.forgeWildcards.standardInventory));
}

void CompactSave::DeserializeForgeWildCards(ByteReader& in, GameData& game) {
  game.forgeWildcards = {};
  for (int left = in.Byte(); left > 0; --left)
    game.AddForgeWildcard(std::make_shared<EquipableItemData>(GameData::FORGE_WILD_CARD_PATH), SlotType::Generic,
                          false);
}
