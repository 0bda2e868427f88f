/*
 * Holds the choice for one forging: a main item and the items to be melted into it. GetMainItems
 * and GetSecondaryItems list the candidates with a status and order them, while SetMain and Toggle
 * change the choice and keep the main item out of the melted ones. GetOffer, GetNextLevel and
 * ForgeNow hand that choice to the forging rules. Items are compared by id throughout.
 */
#include "windows/items/forge/ForgeChoice.h"

#include "core/texts/GladiatorName.h"
#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/items/QevEquipableItemManager.h"

namespace {
const EquipableItemDefinition* KindOf(const Forge::Item& item) {
  auto* prefab = QevEquipableItemManager::Instance().GetItemPrefabObjectData(item->objPath);
  return prefab ? &prefab->equipmentInfo : nullptr;
}
bool Holds(const Forge::Items& items, const Forge::Item& item) {
  return std::any_of(items.begin(), items.end(), [&](auto& held) { return held->id == item->id; });
}
}  // namespace

bool ForgeChoice::IsMelted(const Item& item) const { return Holds(melted_, item); }
// False without a main item or when its kind is unknown.
bool ForgeChoice::IsMainFinished() const {
  const EquipableItemDefinition* kind = main_ ? KindOf(main_) : nullptr;
  return kind && main_->level >= kind->maxForgeLevel;
}

ForgeChoice::Candidate ForgeChoice::Judge(const Item& item, const std::string& owner) const {
  const EquipableItemDefinition* kind = KindOf(item);
  using S = ItemForgeStatus;
  // The order matters: the missing kind is ruled out before the other tests read it, and a
  // wildcard stays one whatever its level or the forge's.
  S status = !kind                                ? S::DISCARD
             : kind->isForgeWildCard              ? S::WILDCARD
             : !forge_->CanForge(*item)           ? S::NOT_ENOUGH_FORGE_LEVEL
             : item->level >= kind->maxForgeLevel ? S::ITEM_MAX_LEVEL
                                                  : S::CAN_BE_FORGED;
  // An item at its highest level can still be chosen; only an unknown kind or too low a forge
  // stands against it here.
  return {item, status, owner, status != S::DISCARD && status != S::NOT_ENOUGH_FORGE_LEVEL};
}

std::vector<ForgeChoice::Candidate> ForgeChoice::InOrder(std::vector<Candidate> all) {
  // This has to come before sorting, because the ranking reads the kind of each item and discarded
  // ones have none.
  std::erase_if(all, [](const Candidate& c) { return c.status == ItemForgeStatus::DISCARD; });
  auto rank = [](const Candidate& c) {
    int group = c.status == ItemForgeStatus::WILDCARD ? 0
                : c.canBeChosen                       ? 1
                : !c.owner.empty()                    ? 2
                : c.status == ItemForgeStatus::LOCKED ? 3
                                                      : 4;
    // Quality is negated so that the better item comes first within its group. Equal ones keep the
    // order in which they were added.
    return std::pair(group, -KindOf(c.item)->GetWeaponQuality(c.item->level));
  };
  std::stable_sort(all.begin(), all.end(), [&](auto& a, auto& b) { return rank(a) < rank(b); });
  return all;
}

std::vector<ForgeChoice::Candidate> ForgeChoice::GetMainItems() const {
  std::vector<Candidate> all;
  auto add = [&](const Item& item, const std::string& owner) {
    const EquipableItemDefinition* kind = KindOf(item);
    if (!kind || kind->isForgeWildCard || kind->type == EquipableType::SCRAP || IsMelted(item)) return;
    Candidate& candidate = all.emplace_back(Judge(item, owner));
    // With the owner cleared, it sorts into the last group instead of among the worn items.
    if (!candidate.canBeChosen) candidate.owner.clear();  // who wears it is not what stands against it
  };
  for (auto& item : Forge::GetItemListForForgeItems(true)) add(item, "");
  for (auto& fighter : CurrentGame::Roster().fighters)
    for (auto& item : fighter->GetAllItems()) add(item, ReadableName(*fighter));
  return InOrder(std::move(all));
}

std::vector<ForgeChoice::Candidate> ForgeChoice::GetSecondaryItems() const {
  std::vector<Candidate> all;
  for (auto& item : Forge::GetItemListForForgeItems(false)) {
    if (main_ && item->id == main_->id) continue;
    Candidate& candidate = all.emplace_back(Judge(item, ""));
    // A discarded item keeps its status even when locked, so that InOrder still drops it.
    if (!item->locked || candidate.status == ItemForgeStatus::DISCARD) continue;
    candidate.status = ItemForgeStatus::LOCKED;
    candidate.canBeChosen = false;
  }
  for (auto& fighter : CurrentGame::Roster().fighters)
    for (auto& item : fighter->GetAllItems()) {
      if (main_ && item->id == main_->id) continue;
      all.push_back(Judge(item, ReadableName(*fighter)));
      // Worn items are listed with their owner but cannot be melted.
      all.back().canBeChosen = false;
    }
  return InOrder(std::move(all));
}

// An empty item clears the main one and leaves the melted ones. A main item that is already
// finished empties them, as nothing more can go into it.
void ForgeChoice::SetMain(const Item& item) {
  main_ = item;
  if (item) std::erase_if(melted_, [&](auto& held) { return held->id == item->id; });
  if (IsMainFinished()) melted_.clear();
}
void ForgeChoice::LeaveOutKeptSafe() {
  std::erase_if(melted_, [](auto& held) { return held->locked; });
}

// Answers a text key for the reason of a refusal, or an empty string. That is also the answer when
// MOST_MELTED is reached and nothing is added, so IsMelted tells whether the item is in. Taking an
// item out comes first and works whatever the main item is.
std::string ForgeChoice::Toggle(const Item& item) {
  if (IsMelted(item)) {
    std::erase_if(melted_, [&](auto& held) { return held->id == item->id; });
    return "";
  }
  if (!main_) return "FORGE_CHOOSE_MAIN";
  if (IsMainFinished()) return "FORGE_MAX_LEVEL";
  if (!Holds(Forge::GetItemListForForgeItems(false), item)) return "FORGE_CHOOSE_SECONDARY";
  if (item->locked || item->id == main_->id) return "FORGE_CHOOSE_SECONDARY";
  if (!forge_->CanForge(*item)) return "FORGE_LEVEL_ERROR";
  if (melted_.size() >= MOST_MELTED) return "";
  Items wanted = melted_;
  wanted.push_back(item);
  // Tried on a copy, so a refusal leaves melted_ as it was. The first item is exempt: a single one
  // may be added even if it takes the main item to the top.
  if (wanted.size() > 1 && Forge::WillForgeAtMaxLevel(*main_, wanted)) return "FORGE_MAX_LEVEL_WITH_SELECTED_WEAPONS";
  melted_ = std::move(wanted);
  return "";
}

Offer ForgeChoice::GetOffer() const { return forge_->OfferForging(main_, melted_); }
// Needs a main item: the experience of the melted items is summed up for it and turned into the
// level it would reach.
int ForgeChoice::GetNextLevel() const {
  int exp = ForgeWeaponSO::Load()->GetExpToSumFromWeapon(melted_, *main_);
  return Forge::GetNewLevelFromExp(exp, *main_);
}

// On failure the choice stays as it was. On success the main item remains chosen, and whoever
// wears it has their power worked out again.
bool ForgeChoice::ForgeNow() {
  if (!forge_ || !forge_->ForgeWeapon(main_, melted_)) return false;
  melted_.clear();
  for (auto& fighter : CurrentGame::Roster().fighters)
    if (Holds(fighter->GetAllItems(), main_)) FighterManager::RefreshPower(*fighter);
  return true;
}
