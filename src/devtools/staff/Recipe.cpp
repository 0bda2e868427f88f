#include "devtools/staff/Recipe.h"

#include "devtools/Cheats.h"
#include "devtools/FighterDeveloperWindow.h"
#include "devtools/RecordForm.h"
#include "engine/base/plain_text.h"
#include "rules/items/consumables/QevConsumableItemManager.h"
#include "rules/rewards/ResourceReward.h"

namespace {
using Info = ChestReward::ChestRewardInfo;
using Quantity = ChestReward::ItemOrLootTable;

struct Part {
  const char* name;
  Info::Items Info::*list;
  bool isPicked = false;  // from all supplies, by their pictures
};
constexpr Part PARTS[] = {
    {"guaranteeEquipable", &Info::guaranteeEquipable},           {"guaranteeStatues", &Info::guaranteeStatues},
    {"guaranteeConsumables", &Info::guaranteeConsumables, true}, {"guaranteeBoosters", &Info::guaranteeBoosters, true},
    {"highlightedItem", &Info::highlightedItem, true},           {"ramdomContent", &Info::ramdomContent},
    {"guaranteeForgeStone", &Info::guaranteeForgeStone}};
constexpr const char* EQUIPMENT = "LootTables/InitialTable/EquipableItemTable";
constexpr const char* FORGE_STONES = "ForgeStone Reward";

// What an entry of equipment or statues can be, in the order of its choice.
struct ItemKind {
  const char* label;
  Quantity entry;
};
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

std::string LastOf(const std::string& path) { return path.substr(path.rfind('/') + 1); }

std::string NameOf(Info::Items Info::*list, const Quantity& entry) {
  for (const ItemKind& kind : KindsOf(list))
    if (kind.entry.itemOrPath == entry.itemOrPath &&
        (list == &Info::guaranteeStatues || kind.entry.rarity == entry.rarity))
      return kind.label;
  return LastOf(entry.itemOrPath) + (entry.rarity == Rarity::NONE ? "" : " " + EnumName(entry.rarity));
}

Info& At(const Recipe::Finds& find) {
  if (Info* recipe = find()) return *recipe;
  throw Cheats::Fault{"what it belongs to is gone"};
}

Panel::Button Removes(const Place& list, size_t index) {
  return {"Remove",
          [list, index] {
            if (void* value = list.find(); value && index < list.type->length(value)) list.type->remove(value, index);
          },
          "removeButton"};
}

// The rows of one list: a headline with its buttons, and how many there are of each.
class RecipeList {
 public:
  RecipeList(const Recipe::Finds& find, const Part& part, const char* label, bool isTaken)
      : find_(find), part_(part), label_(label), isTaken_(isTaken) {}

  void AddRows(std::vector<Panel::Row>& rows, Panel::Button add, size_t most = SIZE_MAX) const {
    const Info::Items& entries = At(find_).*part_.list;
    Panel::Row head{label_};
    head.value = [count = entries.size(), isTaken = isTaken_] {
      return isTaken ? Counted(count, "kind") : std::string("not in this layout");
    };
    if (isTaken_ && entries.size() < most) head.buttons.push_back(std::move(add));
    if (!entries.empty())
      head.buttons.push_back({"Clear all", [find = find_, list = part_.list] { (At(find).*list).clear(); },
                              part_.isPicked ? "clearAll" : "clearAllButton"});
    rows.push_back(head);
    Place list = Place::Of(find_).Field(part_.name);
    for (size_t i = 0; i < entries.size(); ++i) {
      rows.push_back(RecordForm::FieldRow(list.Item(i), "quantityOrRolls", "    " + NameOf(part_.list, entries[i])));
      rows.back().name = "quantity";
      if (part_.isPicked)
        rows.back().picture = ItemsDeveloperWindow::PictureOf(entries[i].itemOrPath);
      else
        rows.back().buttons.push_back({"Choose", [self = *this, i] { self.ChooseKind(i); }, "value"});
      rows.back().buttons.push_back(Removes(list, i));
    }
  }

 private:
  void ChooseKind(size_t index) const {
    std::vector<std::string> names;
    for (const ItemKind& kind : KindsOf(part_.list)) names.push_back(kind.label);
    Panel::Choose(label_, names, [find = find_, list = part_.list, index](const std::string& name) {
      Info::Items& entries = At(find).*list;
      for (const ItemKind& kind : KindsOf(list))
        if (kind.label == name && index < entries.size()) {
          int quantity = entries[index].quantityOrRolls;
          entries[index] = kind.entry;
          entries[index].quantityOrRolls = quantity;
        }
    });
  }

  Recipe::Finds find_;
  Part part_;
  std::string label_;
  bool isTaken_;
};

// Every supply with its picture: several are marked, then added at once.
void OpenBoosterSelector(const Recipe::Finds& find, Info::Items Info::*list) {
  bool isForAll = list == &Info::highlightedItem, isForBoosters = list == &Info::guaranteeBoosters;
  auto added = std::make_shared<std::vector<std::string>>();
  auto rows = [=] {
    std::vector<Panel::Row> rows{{"Chosen", [added] { return std::to_string(added->size()); }}};
    auto add = [=] {
      Info::Items& entries = At(find).*list;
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
      rows.back().picture = ItemsDeveloperWindow::PictureOf(item->path);
    }
    return rows;
  };
  Panel::Open({isForAll ? "Boosters & Consumables" : isForBoosters ? "Boosters" : "Consumables", rows});
}

void AddPicked(std::vector<Panel::Row>& rows, const Recipe::Finds& find, const Part& part, const char* label,
               bool isTaken = true, size_t most = SIZE_MAX) {
  auto add = [find, list = part.list] { OpenBoosterSelector(find, list); };
  RecipeList(find, part, label, isTaken).AddRows(rows, {"Add", add, "addConsumables"}, most);
}

Panel::Row CountRow(const Recipe::Finds& find, const char* label, const char* name, int Info::*count) {
  return Panel::Number(
      label, name, [=] { return find() ? find()->*count : 0; }, [=](int number) { At(find).*count = number; });
}

Panel::Row ForgeStonesRow(const Recipe::Finds& find, bool isTaken) {
  return Panel::Number(
      isTaken ? "Forge stones" : "Forge stones: not in this layout", "forgeStoneQuantity",
      [find] {
        const Info* recipe = find();
        return recipe && !recipe->guaranteeForgeStone.empty() ? recipe->guaranteeForgeStone[0].quantityOrRolls : 0;
      },
      [find, isTaken](int number) {
        if (!isTaken && number > 0) throw Cheats::Fault{"this layout takes no forge stones"};
        Info& recipe = At(find);
        recipe.guaranteeForgeStone.clear();
        if (number > 0) recipe.guaranteeForgeStone = {{number, FORGE_STONES}};
      });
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
    for (auto& [name, number] : TypeOf<ResourceTypes>().names)
      if (const ResourceReward* kind = ResourceReward::KindOf(ResourceTypes(number))) names.push_back(kind->name);
    Panel::Choose("Resource", names, [find](const std::string& name) {
      At(find).guaranteeResources.push_back({1, name});
    });
  };
  rows.push_back({"Resources", {}, {{"Add", choose}}});
}
}  // namespace

std::vector<Panel::Row> Recipe::Rows(const Finds& find, const Takes& takes) {
  if (!find()) return {{"It is gone"}};
  auto isTaken = [&](const char* kind) { return !takes || takes(kind); };
  auto reset = [find] {
    Info& recipe = At(find);
    for (const Part& part : PARTS) (recipe.*part.list).clear();
    recipe.guaranteeResources.clear();
    recipe.hardCoinsContent = recipe.guaranteeForgeWildCards = recipe.guaranteeCustomizationWildCard = 0;
  };
  std::vector<Panel::Row> rows{{"What is in it", {}, {{"Reset", reset, "resetButton"}}}};
  auto addChosen = [&](const Part& part, const char* label, const char* kind) {
    auto add = [find, list = part.list] { (At(find).*list).push_back(KindsOf(list)[0].entry); };
    RecipeList(find, part, label, isTaken(kind)).AddRows(rows, {"Add", add, "addButton"});
  };
  addChosen(PARTS[0], "Items", "equipment");
  addChosen(PARTS[1], "Statues", "statues");
  AddPicked(rows, find, PARTS[2], "Consumables", isTaken("consumables"));
  AddPicked(rows, find, PARTS[3], "Boosters", isTaken("boosters"));
  AddPicked(rows, find, PARTS[4], "Highlighted item", isTaken("highlighted"), 1);
  rows.push_back(CountRow(find, "Hard coins", "hardCoinsQuantity", &Info::hardCoinsContent));
  rows.push_back(ForgeStonesRow(find, isTaken("forgeStones")));
  rows.push_back(CountRow(find, "Wildcards of the fitting room", "customizationWildCardQuantity",
                          &Info::guaranteeCustomizationWildCard));
  AddOthers(rows, find);
  return rows;
}

std::vector<Panel::Row> Recipe::SupplyRows(const Finds& find) {
  std::vector<Panel::Row> rows;
  AddPicked(rows, find, PARTS[3], "Boosters");
  AddPicked(rows, find, PARTS[2], "Consumables");
  return rows;
}

std::vector<std::string> Recipe::FindFaults(const Info& recipe) {
  int least =
      std::min({recipe.hardCoinsContent, recipe.guaranteeForgeWildCards, recipe.guaranteeCustomizationWildCard});
  bool isEmpty = recipe.hardCoinsContent + recipe.guaranteeForgeWildCards + recipe.guaranteeCustomizationWildCard == 0;
  for (const Part& part : PARTS)
    for (const Quantity& entry : recipe.*part.list) least = std::min(least, entry.quantityOrRolls - 1), isEmpty = false;
  for (auto& entry : recipe.guaranteeResources) least = std::min(least, entry.quantity - 1), isEmpty = false;
  if (isEmpty) return {"there is nothing in it"};
  if (least < 0) return {"there is less than one of something in it"};
  return {};
}
