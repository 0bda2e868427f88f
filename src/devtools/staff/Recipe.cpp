#include "devtools/staff/Recipe.h"

#include "devtools/Cheats.h"
#include "devtools/RecordForm.h"
#include "engine/files/assets.h"
#include "rules/items/consumables/QevConsumableItemManager.h"
#include "rules/rewards/ResourceReward.h"
#include "rules/rewards/StatueSO.h"

namespace {
using Info = ChestReward::ChestRewardInfo;
using Quantity = ChestReward::ItemOrLootTable;

struct Part {
  const char* name;
  Info::Items Info::*list;
};
constexpr Part PARTS[] = {
    {"guaranteeEquipable", &Info::guaranteeEquipable},     {"guaranteeStatues", &Info::guaranteeStatues},
    {"guaranteeConsumables", &Info::guaranteeConsumables}, {"guaranteeBoosters", &Info::guaranteeBoosters},
    {"highlightedItem", &Info::highlightedItem},           {"ramdomContent", &Info::ramdomContent},
    {"guaranteeForgeStone", &Info::guaranteeForgeStone}};
constexpr const char* NUMBERS[][2] = {{"hardCoinsContent", "Hard coins"},
                                      {"guaranteeForgeWildCards", "Wildcards of the forge"},
                                      {"guaranteeCustomizationWildCard", "Wildcards of the fitting room"}};
constexpr const char* EQUIPMENT = "LootTables/InitialTable/EquipableItemTable";

// Everything that can be put in, by what it is called here.
struct Thing {
  Info::Items Info::*list;
  Quantity entry;
};
std::map<std::string, Thing> AllThings() {
  std::map<std::string, Thing> all;
  for (Rarity rarity : {Rarity::R1, Rarity::R2, Rarity::R3, Rarity::R4, Rarity::R5})
    all["Equipment " + EnumName(rarity)] = {&Info::guaranteeEquipable, {1, EQUIPMENT, rarity}};
  all["Forge stones"] = {&Info::guaranteeForgeStone, {1, "ForgeStone Reward"}};
  for (const StatueSO* statue : Assets::LoadAll<StatueSO>("Statues"))
    all["Statue " + statue->name] = {&Info::guaranteeStatues, {1, "Statues/" + statue->name}};
  for (const ConsumableItemPrefab* item : QevConsumableItemManager::Instance().ConsumableList()) {
    bool isBooster = item->GetConsumableItemDefinition().IsBooster();
    all[(isBooster ? "Booster " : "Consumable ") + item->name] = {
        isBooster ? &Info::guaranteeBoosters : &Info::guaranteeConsumables, {1, item->path}};
    all["In large: " + item->name] = {&Info::highlightedItem, {1, item->path}};
  }
  return all;
}

std::string LastOf(const std::string& path) { return path.substr(path.rfind('/') + 1); }

Panel::Button Removes(const Place& list, size_t index) {
  return {"Remove", [list, index] {
            if (void* value = list.find(); value && index < list.type->length(value)) list.type->remove(value, index);
          }};
}

void Add(const Recipe::Finds& find, const std::string& name) {
  Info* recipe = find();
  if (!recipe) throw Cheats::Fault{"what it belongs to is gone"};
  if (auto things = AllThings(); things.contains(name))
    (recipe->*things[name].list).push_back(things[name].entry);
  else if (const auto* kind = Assets::Load<ResourceReward>("Rewards/" + name))
    recipe->guaranteeResources.push_back({1, kind->name});
}

void ChooseThing(const Recipe::Finds& recipe) {
  std::vector<std::string> names;
  for (auto& [name, thing] : AllThings()) names.push_back(name);
  for (auto& [name, number] : TypeOf<ResourceTypes>().names)
    if (const ResourceReward* kind = ResourceReward::KindOf(ResourceTypes(number))) names.push_back(kind->name);
  Panel::Choose("Add", names, [recipe](const std::string& name) { Add(recipe, name); });
}
}  // namespace

std::vector<Panel::Row> Recipe::Rows(const Finds& find) {
  const Info* recipe = find();
  if (!recipe) return {{"It is gone"}};
  Place whole = Place::Of(find);
  std::vector<Panel::Row> rows;
  for (auto& [field, label] : NUMBERS) rows.push_back(RecordForm::FieldRow(whole, field, label));
  for (const Part& part : PARTS) {
    Place list = whole.Field(part.name);
    const Info::Items& entries = recipe->*part.list;
    for (size_t i = 0; i < entries.size(); ++i) {
      std::string rarity = entries[i].rarity == Rarity::NONE ? "" : " " + EnumName(entries[i].rarity);
      rows.push_back(RecordForm::FieldRow(list.Item(i), "quantityOrRolls", LastOf(entries[i].itemOrPath) + rarity));
      rows.back().buttons.push_back(Removes(list, i));
    }
  }
  Place resources = whole.Field("guaranteeResources");
  for (size_t i = 0; i < recipe->guaranteeResources.size(); ++i) {
    rows.push_back(RecordForm::FieldRow(resources.Item(i), "quantity", LastOf(recipe->guaranteeResources[i].reward)));
    rows.back().buttons.push_back(Removes(resources, i));
  }
  rows.push_back({"", {}, {{"Add", [find] { ChooseThing(find); }}}});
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
