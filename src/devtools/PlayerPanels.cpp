// What the player owns: resources, orbs, consumables, chests that wait, and what he has put aside.
#include "core/trade/OrbManager.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveSoon.h"
#include "devtools/FighterDeveloperWindow.h"
#include "devtools/ThePlayer.h"
#include "engine/base/log.h"
#include "rules/gladiators/classes/FighterTypeUnlockSO.h"
#include "rules/items/ItemLooks.h"
#include "rules/items/consumables/QevConsumableItemManager.h"
#include "rules/shop/HardCoinsSavingsController.h"

namespace {
// Draws the pages for what the player owns and changes it through the managers that hold it.
// Resources and orbs share one kind of row: a small struct that knows its type or key supplies the
// quantity, the adding and the reset, and AmountRow wraps these into closures. Typed amounts pass
// through ReadAmount before anything is changed. Work that covers several things at once, such as
// filling the stores or setting the chests, is passed on to cheats by name.
int ReadAmount(const std::string& text) {
  if (text.empty()) throw Cheats::Fault{"The input field is empty"};
  return Cheats::Words({text}).Number("amount", 0, ThePlayer::MOST);
}

// How much there is, and an amount to add.
template <class Stock>
Panel::Row AmountRow(const std::string& label, const Stock& own) {
  // Shared by the write, which fills it, and by "Add", which reads it at the press. Stock itself
  // is copied into each closure, so it has to be cheap to copy and must not own the amount.
  auto words = std::make_shared<std::string>();
  return {
      .label = label,
      .value = [own] { return std::to_string(own.Quantity()); },
      .buttons = {{"Add", [own, words] { own.AddResource(*words); }, "AddResource"},
                  {.label = "Reset", .press = [own] { own.ResetButton(); }, .name = "ResetButton", .empties = true}},
      .write = [words](const std::string& text) { *words = text; },
      .hint = "how many",
      .name = "valueToAddInput",
      .takesWords = true};
}

// Holds nothing but the type; quantities and limits are asked of the manager each time, so copies
// of this struct can't grow stale.
struct DeveloperResourcesAddButtons {
  ResourceTypes type;

  static QevResourcesManager& Resources() { return *QevResourcesManager::Instance; }
  int Quantity() const { return Resources().GetResource(type); }
  int GetMaxCapacity() const { return Resources().GetMaxCapacity(type); }
  // The largest int as capacity means that there is no limit. Such resources are not cut down when
  // added to, get no "Fill" button and are passed over by "Full stores".
  bool NeedWarehouse() const { return GetMaxCapacity() < std::numeric_limits<int>::max(); }
  void AddResource(const std::string& valueToAddInput) const {
    // With 900 of at most 1000 and 250 typed, the room is 100 and only 100 are added. If more is
    // held than fits, max keeps the room at 0 instead of letting it turn negative.
    int amount = ReadAmount(valueToAddInput), room = std::max(0, GetMaxCapacity() - Quantity());
    if (NeedWarehouse() && amount > room) {
      amount = room;
      std::string why = Log::Fill(
          "Can't added the quantity {0} of {1} because exceed the maximum of that resource instead max: {2}, the "
          "resource will be fill at maximum.",
          {std::to_string(amount), EnumName(type), std::to_string(GetMaxCapacity())});
      Log::Warning(why);
      Panel::Tell(why);
    }
    // Those that are paid for leave the piggy bank as it is.
    if (amount > 0) Resources().TryAdd(type, amount, nullptr, type == ResourceTypes::HARD_COIN, false, true);
  }
  void ResetButton() const { Resources().SetResource(type, 0); }
  void FillMaxCapacity() const {
    // Emptied first, so that adding the whole capacity comes out at the capacity, whatever was
    // there before.
    ResetButton();
    Resources().TryAdd(type, GetMaxCapacity(), nullptr, false, false, true);
  }

  Panel::Row Row() const {
    Panel::Row row = AmountRow(EnumName(type), *this);
    if (NeedWarehouse())
      row.buttons.push_back({.label = "Fill",
                             .press = [own = *this] { own.FillMaxCapacity(); },
                             .name = "FillMaxCapacity",
                             .empties = true});
    return row;
  }
};

CHEAT("Full stores", "") {
  ThePlayer::Game();
  // Goes through the names of the enum, so a new resource type is included without a change here.
  // Saved once, after the last one.
  for (auto& [name, value] : TypeOf<ResourceTypes>().names)
    if (DeveloperResourcesAddButtons row{ResourceTypes(value)}; row.NeedWarehouse()) row.FillMaxCapacity();
  SaveSoon();
}

PANEL("Resources") {
  ThePlayer::Game();
  std::vector<Panel::Row> rows{{"All that lie in stores", {}, {{"Fill to max", [] { Cheats::Must("Full stores"); }}}}};
  for (auto& [name, value] : TypeOf<ResourceTypes>().names)
    rows.push_back(DeveloperResourcesAddButtons{ResourceTypes(value)}.Row());
  return rows;
}

// The key names one colour in one size, and each such pair is counted separately.
struct DeveloperOrbsAddButtons {
  std::string key;  // colour and size

  void AddResource(const std::string& valueToAddInput) const { OrbManager::Add(key, ReadAmount(valueToAddInput)); }
  // There is no setter used here: the whole present quantity is taken away, which leaves zero.
  void ResetButton() const { OrbManager::Substract(key, Quantity()); }
  int Quantity() const { return OrbManager::GetOrbQuantity(key); }
  Panel::Row Row() const { return AmountRow(key, *this); }
};

PANEL("Orbs") {
  ThePlayer::Game();
  std::vector<Panel::Row> rows;
  // Four colours in three sizes make twelve rows, grouped by colour.
  for (OrbColor color : {OrbColor::GREEN, OrbColor::ORANGE, OrbColor::BLUE, OrbColor::PINK})
    for (OrbSize size : {OrbSize::SMALL, OrbSize::MEDIUM, OrbSize::BIG})
      rows.push_back(DeveloperOrbsAddButtons{OrbManager::GetKey(color, size)}.Row());
  return rows;
}

// Every kind of consumable; each press puts one into the storehouse.
struct ConsumableDeveloperInfo {
  // A reference, which the copies made for the buttons keep as well, so the prefab has to outlive
  // the page.
  const ConsumableItemPrefab& consumable;

  void AddConsumable_OnClickEvent() const {
    // A new item is made for each press. AddConsumableItem returns false if it did not take the
    // item, which is shown as a fault instead of passing unnoticed.
    if (!ThePlayer::Game().AddConsumableItem(std::make_shared<ConsumableItemData>(consumable.InfoPrefabPath()), true))
      throw Cheats::Fault{"the storehouse is full"};
  }
  Panel::Row Row() const {
    const ConsumableItemDefinition& info = consumable.GetConsumableItemDefinition();
    std::string about = EnumName(consumable.GetRarity()) + ", " + info.GetLocalizedDescription();
    // Told by exclusion: a type added to the enum later will be called a booster unless it is
    // named here.
    bool isBooster = info.type != ConsumableType::HEALING && info.type != ConsumableType::TRAINING &&
                     info.type != ConsumableType::XP;
    return {.label = consumable.name + (isBooster ? ", a booster" : ""),
            .value = [about] { return about; },
            .buttons = {{"Add", [own = *this] { own.AddConsumable_OnClickEvent(); }, "addConsumable"}},
            .picture = ItemsDeveloperWindow::PictureOf(consumable.InfoPrefabPath()),
            .mark = ItemLooks::GetFillForRarity(consumable.GetRarity())};
  }
};

std::vector<Panel::Row> ConsumableDeveloperWindow() {
  std::vector<Panel::Row> rows;
  for (const ConsumableItemPrefab* item : QevConsumableItemManager::Instance().ConsumableList())
    rows.push_back(ConsumableDeveloperInfo{*item}.Row());
  return rows;
}
const Panel::Entry consumables{"Consumables", ConsumableDeveloperWindow};

// Which looks recruits may have by now; and the piggy bank, which becomes a present.
struct DeveloperUnlockClassesPanel {
  static void GetSavings() {
    auto& savings = *HardCoinsSavingsController::Instance;
    // Tested again at the press, because the button was decided on when the page was drawn and the
    // savings may have been taken since.
    if (savings.GetSavings() <= 0) throw Cheats::Fault{"nothing is saved"};
    // The reward is stored before the savings are used up, so that it is made while they are still
    // there.
    savings.GetSavingsRegistry(true)->StoreInPendingRewards(true);
    savings.ConsumeTheHardCoinsSavings();
  }
  static Panel::Row UnlockRow(const FighterTypeUnlockSO::Group& group) {
    const auto& fighterTypesUnlocks = FighterTypeUnlockSO::Get();
    bool isUnlocked = fighterTypesUnlocks.IsTypeUnlock(group.unlockGroup);
    // The first match wins: a group that is coming soon says so even if it is unlocked, and NEVER
    // is caught before it could be printed as a level. A locked group with hqLevel 5 reads
    // "headquarters 5".
    std::string state = group.comingSoon                              ? "coming soon"
                        : isUnlocked                                  ? "unlocked"
                        : group.hqLevel == FighterTypeUnlockSO::NEVER ? "for sale"
                                                                      : "headquarters " + std::to_string(group.hqLevel);
    Panel::Row row{EnumName(group.unlockGroup), [state] { return state; }};
    // Offered only where it would change something; the level of the headquarters is not asked.
    if (!isUnlocked && !group.comingSoon)
      row.buttons = {{"Unlock", [group = group.unlockGroup] { FighterTypeUnlockSO::Get().UnlockByInApp(group); }}};
    return row;
  }
  static std::vector<Panel::Row> Open() {
    ThePlayer::Game();
    std::vector<Panel::Row> rows{
        {.label = "Savings",
         .value = [] { return std::to_string(HardCoinsSavingsController::Instance->GetSavings()); },
         .name = "savingsQuantity"}};
    // rows[0] is the savings row from just above, so that row has to stay first.
    if (HardCoinsSavingsController::Instance->GetSavings() > 0)
      rows[0].buttons = {{"Take as a reward", GetSavings, "getSavings"}};
    for (auto& group : FighterTypeUnlockSO::Get().unlockGroups) rows.push_back(UnlockRow(group));
    return rows;
  }
};
const Panel::Entry classUnlocks{"Class unlocks", DeveloperUnlockClassesPanel::Open};

PANEL("Pending chests") {
  ThePlayer::Game();
  // Both buttons use the same cheat: "Reset" passes 0, while "Add 99" passes no number and leaves
  // it to the cheat.
  return {{.label = "Pending chests",
           .value = [] { return std::to_string(ThePlayer::Game().pendingRewards.size()); },
           .buttons = {{"Reset", [] { Cheats::Must("Chests", {"0"}); }, "m_resetChestButton"},
                       {"Add 99", [] { Cheats::Must("Chests"); }, "m_fillChestToMax"}},
           .name = "m_chestQuantityLabel"}};
}
}  // namespace
