/*
 * Builds the rows with which the staff edits what a chest, a present or an offer contains, and
 * checks or tidies such a recipe. Rows runs through the table PARTS: AddPart makes a headline and
 * the entries of a list, and separate rows follow for plain numbers and forge stones. Buttons keep
 * no pointer to the recipe but look it up through Finds when they are pressed, because it may be
 * gone by then. Judges tell whether a layout takes a part; without them the contents that no
 * layout knows are shown too.
 */
#include "devtools/staff/Recipe.h"

#include "devtools/Cheats.h"
#include "devtools/FighterDeveloperWindow.h"
#include "devtools/RecordForm.h"
#include "engine/base/plain_text.h"
#include "rules/items/ItemLooks.h"
#include "rules/items/consumables/QevConsumableItemManager.h"
#include "rules/rewards/ResourceReward.h"
#include "rules/rewards/StatueSO.h"
#include "windows/common/thumbnails/Thumbnail.h"

namespace {
using Info = ChestReward::ChestRewardInfo;
using Quantity = ChestReward::ItemOrLootTable;

// One list of a recipe. An empty label means that Rows gives it no headline of its own, an empty
// kind that the loop in LeaveOut passes it by.
struct Part {
  const char* name;
  Info::Items Info::*list;
  const char *label = "", *kind = "";  // as layouts of offers call it
  bool isPicked = false;               // from all supplies, by their pictures
};
// The order is that of the rows, and SupplyRows picks entries 2 and 3 by number, so a new part
// must not shift them. The last two have no label: they are here so that Reset, LeaveOutNone and
// FindFaults reach them, while AddOthers and ForgeStonesRow show them.
constexpr Part PARTS[] = {{"guaranteeEquipable", &Info::guaranteeEquipable, "Items", "equipment"},
                          {"guaranteeStatues", &Info::guaranteeStatues, "Statues", "statues"},
                          {"guaranteeConsumables", &Info::guaranteeConsumables, "Consumables", "consumables", true},
                          {"guaranteeBoosters", &Info::guaranteeBoosters, "Boosters", "boosters", true},
                          {"highlightedItem", &Info::highlightedItem, "Highlighted item", "highlighted", true},
                          {"ramdomContent", &Info::ramdomContent},
                          {"guaranteeForgeStone", &Info::guaranteeForgeStone}};
// The kinds of equipment share this path, so only the rarity tells them apart.
constexpr const char* EQUIPMENT = "LootTables/InitialTable/EquipableItemTable";
constexpr const char* FORGE_STONES = "ForgeStone Reward";

// What an entry of equipment or statues can be, in the order of its choice.
struct ItemKind {
  const char* label;
  Quantity entry;
};
// Whatever isn't the list of statues gets the kinds of equipment. The first kind is the one that
// Add puts in: R1 or Equipped.
const std::vector<ItemKind>& KindsOf(Info::Items Info::*list) {
  static const std::vector<ItemKind> equipment{{"R1", {1, EQUIPMENT, Rarity::R1}},
                                               {"R2", {1, EQUIPMENT, Rarity::R2}},
                                               {"R3", {1, EQUIPMENT, Rarity::R3}},
                                               {"R4", {1, EQUIPMENT, Rarity::R4}},
                                               {"R5", {1, EQUIPMENT, Rarity::R5}}};
  static const std::vector<ItemKind> statues{{"Equipped", {1, "Statues/Fighter_Statue_Equiped", Rarity::R5}},
                                             {"Gold", {1, "Statues/Fighter_Statue_Gold", Rarity::R5}},
                                             {"Silver", {1, "Statues/Fighter_Statue_Silver", Rarity::R4}},
                                             {"Marble", {1, "Statues/Fighter_Statue_Marble", Rarity::R3}},
                                             {"Wood", {1, "Statues/Fighter_Statue_Wood", Rarity::R2}}};
  return list == &Info::guaranteeStatues ? statues : equipment;
}

// Holds the statue by reference, so the statue has to outlive the row that shows it.
std::function<void(Thumbnail&)> PictureOf(const StatueSO& statue) {
  return [&statue](Thumbnail& place) {
    place.DrawBy(statue.id, [&statue](Thumbnail& place) {
      if (Object* figure = statue.InstantiateModel()) place.TakeSnapshot(statue.id, *figure, "STATUE");
    });
  };
}

// Without a slash rfind gives npos, and npos + 1 is 0, so the whole text comes back:
// Statues/Fighter_Statue_Gold gives Fighter_Statue_Gold, while Gold stays Gold.
std::string LastOf(const std::string& path) { return path.substr(path.rfind('/') + 1); }

// Statues are known by their path alone, equipment by path and rarity. The equipment table with R3
// is called R3; with no rarity it matches no kind and is called EquipableItemTable, the end of its
// path.
std::string NameOf(Info::Items Info::*list, const Quantity& entry) {
  for (const ItemKind& kind : KindsOf(list))
    if (kind.entry.itemOrPath == entry.itemOrPath &&
        (list == &Info::guaranteeStatues || kind.entry.rarity == entry.rarity))
      return kind.label;
  return LastOf(entry.itemOrPath) + (entry.rarity == Rarity::NONE ? "" : " " + EnumName(entry.rarity));
}

// For buttons and setters that change the recipe: throws instead of following null when it has
// gone since the window was drawn.
Info& At(const Recipe::Finds& find) {
  if (Info* recipe = find()) return *recipe;
  throw Cheats::Fault{"what it belongs to is gone"};
}

Panel::Button Removes(const Place& list, size_t index) { return RecordForm::RemoveButton(list, index, "removeButton"); }

// What it looks like: a supply or a statue by its model, equipment by how rare it is.
void AddLooks(Panel::Row& row, Info::Items Info::*list, const Quantity& entry) {
  if (list == &Info::guaranteeEquipable) {
    row.icon = "helmet";
    row.mark = ItemLooks::GetFillForRarity(entry.rarity);
  } else if (list == &Info::guaranteeStatues) {
    if (auto* statue = Assets::Load<StatueSO>(entry.itemOrPath)) row.picture = PictureOf(*statue);
  } else if (const ConsumableItemPrefab* item =
                 QevConsumableItemManager::Instance().GetItemPrefabObjectData(entry.itemOrPath)) {
    row.picture = ItemsDeveloperWindow::PictureOf(entry.itemOrPath);
    row.mark = ItemLooks::GetFillForRarity(item->GetRarity());
  }
}

// Red where the layout is not content, green where it is.
void AddStanding(Panel::Row& row, const OfferLayouts::Standing& standing) {
  row.mark = standing.isWrong ? "red" : standing.isRight ? "green" : "";
}

// The rows of one list: a headline with its buttons, and how many there are of each.
class RecipeList {
 public:
  RecipeList(const Recipe::Finds& find, const Part& part, const OfferLayouts::Standing& standing)
      : find_(find), part_(part), standing_(standing) {}

  void AddRows(std::vector<Panel::Row>& rows, Panel::Button add, size_t most = SIZE_MAX) const {
    const Info::Items& entries = At(find_).*part_.list;
    Panel::Row head{part_.label};
    AddStanding(head, standing_);
    head.value = [count = entries.size(), isTaken = standing_.isTaken] {
      return isTaken ? Counted(count, "kind") : std::string("not in this layout");
    };
    // Add needs a layout that takes this list and room for one more. Clear all asks for neither,
    // so what is left from another layout can be removed.
    if (standing_.isTaken && entries.size() < most) head.buttons.push_back(std::move(add));
    if (!entries.empty())
      head.buttons.push_back({"Clear all", [find = find_, list = part_.list] { (At(find).*list).clear(); },
                              part_.isPicked ? "clearAll" : "clearAllButton"});
    rows.push_back(head);
    Place list = Place::Of(find_).Field(part_.name);
    for (size_t i = 0; i < entries.size(); ++i) {
      rows.push_back(RecordForm::FieldRow(list.Item(i), "quantityOrRolls", "    " + NameOf(part_.list, entries[i])));
      rows.back().name = "quantity";
      AddLooks(rows.back(), part_.list, entries[i]);
      // This object is a temporary in AddPart, so the button takes a copy of it and not the
      // pointer.
      if (!part_.isPicked)
        rows.back().buttons.push_back({"Choose", [self = *this, i] { self.ChooseKind(i); }, "value"});
      rows.back().buttons.push_back(Removes(list, i));
    }
  }

 private:
  void ChooseKind(size_t index) const {
    std::vector<Panel::Row> rows;
    for (const ItemKind& kind : KindsOf(part_.list)) {
      // The index was right when the window was opened, but entries may have been removed since,
      // hence the test. The kinds hold a quantity of 1, so the old quantity is put back: 3 of R1
      // become 3 of R4.
      auto take = [find = find_, list = part_.list, index, entry = kind.entry] {
        Info::Items& entries = At(find).*list;
        if (index >= entries.size()) throw Cheats::Fault{"it is gone"};
        int quantity = entries[index].quantityOrRolls;
        entries[index] = entry;
        entries[index].quantityOrRolls = quantity;
        Panel::Back();
      };
      rows.push_back({kind.label, {}, {{"Take", take}}});
      AddLooks(rows.back(), part_.list, kind.entry);
    }
    Panel::Open({part_.label, [rows] { return rows; }});
  }

  Recipe::Finds find_;
  Part part_;
  OfferLayouts::Standing standing_;
};

// All supplies with their pictures: several are marked, then added at once.
void OpenBoosterSelector(const Recipe::Finds& find, Info::Items Info::*list) {
  // For the highlighted item boosters and consumables are offered alike, for the two other lists
  // just their own sort.
  bool isForAll = list == &Info::highlightedItem, isForBoosters = list == &Info::guaranteeBoosters;
  // Shared by the rows and their buttons, which outlive this call, so that what one button marks
  // is there when the rows are built again.
  auto added = std::make_shared<std::vector<std::string>>();
  auto rows = [=] {
    std::vector<Panel::Row> rows{{"Chosen", [added] { return std::to_string(added->size()); }}};
    auto add = [=] {
      Info::Items& entries = At(find).*list;
      // A highlighted item stands alone: of three chosen for an empty list only the first is
      // added, and if the list has one already, none.
      for (const std::string& path : *added)
        if (!isForAll || entries.empty()) entries.push_back({1, path});
      Panel::Back();
    };
    if (!added->empty()) rows[0].buttons = {{"Add", add, "addConsumablesButton"}};
    for (const ConsumableItemPrefab* item : QevConsumableItemManager::Instance().ConsumableList()) {
      const ConsumableItemDefinition& kind = item->GetConsumableItemDefinition();
      if (!isForAll && kind.IsBooster() != isForBoosters) continue;
      bool isAdded = std::find(added->begin(), added->end(), item->path) != added->end();
      rows.push_back({item->name + "\n" + kind.GetLocalizedDescription(),
                      [isAdded] { return std::string(isAdded ? "chosen" : ""); },
                      {{isAdded ? "Leave out" : "Choose",
                        [added, isAdded, path = item->path] {
                          if (isAdded)
                            std::erase(*added, path);
                          else
                            added->push_back(path);
                        },
                        "addConsumable"}}});
      AddLooks(rows.back(), list, {1, item->path});
    }
    return rows;
  };
  Panel::Open({isForAll ? "Boosters & Consumables" : isForBoosters ? "Boosters" : "Consumables", rows});
}

void AddPart(std::vector<Panel::Row>& rows, const Recipe::Finds& find, const Part& part,
             const OfferLayouts::Standing& standing = {}) {
  bool isInLarge = part.list == &Info::highlightedItem;
  // A layout without a highlighted item doesn't show this part, unless one is still in the recipe:
  // it has to be seen to be removed.
  if (isInLarge && !standing.isTaken && (At(find).*part.list).empty()) return;
  // Supplies are chosen in a window of their own; the other lists get their first kind at once,
  // which Choose can change afterwards.
  auto add = [find, list = part.list, isPicked = part.isPicked] {
    isPicked ? OpenBoosterSelector(find, list) : (At(find).*list).push_back(KindsOf(list)[0].entry);
  };
  RecipeList(find, part, standing)
      .AddRows(rows, {"Add", add, part.isPicked ? "addConsumables" : "addButton"}, isInLarge ? 1 : SIZE_MAX);
}

Panel::Row CountRow(const Recipe::Finds& find, const char* label, const char* name, int Info::*count,
                    const OfferLayouts::Standing& standing = {}) {
  // Reading a recipe that is gone gives 0, so that drawing the row doesn't fail; writing to it
  // throws through At.
  Panel::Row row = Panel::Number(
      label, name, [=] { return find() ? find()->*count : 0; }, [=](int number) { At(find).*count = number; });
  AddStanding(row, standing);
  return row;
}

// Shows the list as one number, that of its first entry. Setting 5 leaves a single entry of 5,
// setting 0 an empty list.
Panel::Row ForgeStonesRow(const Recipe::Finds& find, const OfferLayouts::Standing& standing) {
  bool isTaken = standing.isTaken;
  Panel::Row row = Panel::Number(
      isTaken ? "Forge stones" : "Forge stones: not in this layout", "forgeStoneQuantity",
      [find] {
        const Info* recipe = find();
        return recipe && !recipe->guaranteeForgeStone.empty() ? recipe->guaranteeForgeStone[0].quantityOrRolls : 0;
      },
      [find, isTaken](int number) {
        // Zero is let through even if the layout takes none, so that leftover stones can be
        // removed.
        if (!isTaken && number > 0) throw Cheats::Fault{"this layout takes no forge stones"};
        Info& recipe = At(find);
        recipe.guaranteeForgeStone.clear();
        if (number > 0) recipe.guaranteeForgeStone = {{number, FORGE_STONES}};
      });
  AddStanding(row, standing);
  return row;
}

// What only chests and presents hold.
void AddOthers(std::vector<Panel::Row>& rows, const Recipe::Finds& find) {
  const Info& recipe = At(find);
  Place whole = Place::Of(find), tables = whole.Field("ramdomContent"), resources = whole.Field("guaranteeResources");
  rows.push_back(CountRow(find, "Wildcards of the forge", "", &Info::guaranteeForgeWildCards));
  for (size_t i = 0; i < recipe.ramdomContent.size(); ++i) {
    rows.push_back(RecordForm::FieldRow(tables.Item(i), "quantityOrRolls",
                                        "By chance: " + NameOf(&Info::ramdomContent, recipe.ramdomContent[i])));
    rows.back().buttons.push_back(Removes(tables, i));
  }
  for (size_t i = 0; i < recipe.guaranteeResources.size(); ++i) {
    rows.push_back(RecordForm::FieldRow(resources.Item(i), "quantity", LastOf(recipe.guaranteeResources[i].reward)));
    rows.back().buttons.push_back(Removes(resources, i));
  }
  auto choose = [find] {
    std::vector<std::string> names;
    // Types without a ResourceReward aren't offered; the one that is chosen starts with a quantity
    // of 1.
    for (auto& [name, number] : TypeOf<ResourceTypes>().names)
      if (const ResourceReward* kind = ResourceReward::KindOf(ResourceTypes(number))) names.push_back(kind->name);
    Panel::Choose("Resource", names, [find](const std::string& name) {
      At(find).guaranteeResources.push_back({1, name});
    });
  };
  rows.push_back({"Resources", {}, {{"Add", choose}}});
}
}  // namespace

std::vector<Panel::Row> Recipe::Rows(const Finds& find, const std::string& title, const Judges& judges) {
  if (!find()) return {{"It is gone"}};
  auto judge = [&](const char* kind) { return judges ? judges(kind) : OfferLayouts::Standing(); };
  auto reset = [find] {
    Info& recipe = At(find);
    for (const Part& part : PARTS) (recipe.*part.list).clear();
    recipe.guaranteeResources.clear();
    recipe.hardCoinsContent = recipe.guaranteeForgeWildCards = recipe.guaranteeCustomizationWildCard = 0;
  };
  std::vector<Panel::Row> rows{{title, {}, {{"Reset", reset, "resetButton"}}}};
  for (const Part& part : PARTS)
    if (*part.label) AddPart(rows, find, part, judge(part.kind));
  rows.push_back(CountRow(find, "Hard coins", "hardCoinsQuantity", &Info::hardCoinsContent, judge("hardCoins")));
  rows.push_back(ForgeStonesRow(find, judge("forgeStones")));
  rows.push_back(CountRow(find, "Wildcards of the fitting room", "customizationWildCardQuantity",
                          &Info::guaranteeCustomizationWildCard, judge("wildcards")));
  if (!judges) AddOthers(rows, find);
  return rows;
}

// Empties the lists that the layout doesn't take. The judges must be set here: unlike Rows, this
// calls them without a test.
void Recipe::LeaveOut(ChestReward::ChestRewardInfo& recipe, const Judges& judges) {
  for (const Part& part : PARTS)
    if (*part.kind && !judges(part.kind).isTaken) (recipe.*part.list).clear();
  if (!judges("forgeStones").isTaken) recipe.guaranteeForgeStone.clear();
}

// Drops entries below one from the lists: of the quantities 2, 0 and 1 it leaves 2 and 1.
// Resources aren't in PARTS and stay as they are.
void Recipe::LeaveOutNone(ChestReward::ChestRewardInfo& recipe) {
  for (const Part& part : PARTS)
    std::erase_if(recipe.*part.list, [](const Quantity& entry) { return entry.quantityOrRolls < 1; });
}

std::vector<Panel::Row> Recipe::SupplyRows(const Finds& find) {
  std::vector<Panel::Row> rows;
  AddPart(rows, find, PARTS[3]);
  AddPart(rows, find, PARTS[2]);
  return rows;
}

std::vector<std::string> Recipe::FindFaults(const Info& recipe) {
  // The plain numbers may be 0 but entries must be at least 1, so 1 is taken off each entry and
  // both are held against 0. With 5 hard coins and one entry of 0, least goes from 0 to -1, and
  // the second fault is told.
  int least =
      std::min({recipe.hardCoinsContent, recipe.guaranteeForgeWildCards, recipe.guaranteeCustomizationWildCard});
  // An entry makes the recipe count as not empty even if its quantity is 0; that is then told as
  // less than one.
  bool isEmpty = recipe.hardCoinsContent + recipe.guaranteeForgeWildCards + recipe.guaranteeCustomizationWildCard == 0;
  for (const Part& part : PARTS)
    for (const Quantity& entry : recipe.*part.list) least = std::min(least, entry.quantityOrRolls - 1), isEmpty = false;
  for (auto& entry : recipe.guaranteeResources) least = std::min(least, entry.quantity - 1), isEmpty = false;
  if (isEmpty) return {"there is nothing in it"};
  if (least < 0) return {"there is less than one of something in it"};
  return {};
}
