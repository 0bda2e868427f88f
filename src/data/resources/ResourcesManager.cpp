/*
 * Holds amounts and capacities in shared tables keyed by resource name and raises events as they
 * change. Adding, spending and resetting an amount all end in SetResource, which writes the table
 * and reports the old and new value; TryAdd and TrySubstract check room or stock before that. Sums
 * that could overflow are made in 64 bits and saturated back to int. Initialize binds tables while
 * Initialized is unset, and ResetAll unsets it.
 */
#include "data/resources/ResourcesManager.h"

#include "engine/base/log.h"

namespace {
// Stops at the limits instead of wrapping: 2147483650 becomes 2147483647.
int Saturate(int64_t value) { return int(std::clamp<int64_t>(value, INT32_MIN, INT32_MAX)); }
// Widened before std::abs, because the magnitude of INT32_MIN doesn't fit in an int.
int Magnitude(int quantity) { return Saturate(std::abs(int64_t(quantity))); }
}  // namespace

void ResourcesManager::Initialize(AmountsPtr resources, AmountsPtr capacities) {
  if (Initialized) return;
  quantities_ = resources ? std::move(resources) : std::make_shared<Amounts>();
  capacities_ = std::move(capacities);
  // Works on the adopted table itself, so its owner gains the missing names too.
  for (auto& [name, value] : TypeOf<ResourceTypes>().names) (*quantities_)[name];
  Initialized = true;
}

void ResourcesManager::ResetAll() {
  // New tables replace the old ones instead of clearing them, since a record may share the old
  // ones and would lose its amounts.
  quantities_ = std::make_shared<Amounts>();
  capacities_ = std::make_shared<Amounts>();
  Initialized = false;
}

// Null both without a table and without an entry. The pointer leads into the table, so use it
// before the table changes.
const int* ResourcesManager::Find(const AmountsPtr& table, ResourceTypes resource) {
  if (!table) return nullptr;
  auto found = table->find(EnumName(resource));
  return found == table->end() ? nullptr : &found->second;
}

int ResourcesManager::GetResource(ResourceTypes resource) const {
  const int* held = Find(quantities_, resource);
  return held ? *held : 0;
}

int ResourcesManager::GetMaxCapacity(ResourceTypes resource) const {
  const int* capacity = Find(capacities_, resource);
  // A capacity of 0 counts as no limit, just like a missing entry.
  return capacity && *capacity ? *capacity : INT32_MAX;
}

float ResourcesManager::GetCapacityDiff(ResourceTypes resource, int quantityToAdd) const {
  // Capacity 100, 80 held and 30 to add give -10. In 64 bits, since the sum may pass the range of
  // int.
  return float(int64_t(GetMaxCapacity(resource)) - (int64_t(GetResource(resource)) + quantityToAdd));
}

int ResourcesManager::GetResourceDiff(ResourceTypes resource, int quantity) const {
  if (quantity < 0) {
    Log::Error("[ERROR] The Quantity cannot be less than 0");
    return INT32_MAX;
  }
  return Saturate(int64_t(GetResource(resource)) - quantity);
}

ResourcesManager::Entries ResourcesManager::GetResourcesDiff(const Entries& resources) const {
  Entries differences;
  for (auto [type, quantity] : resources) differences.push_back({type, GetResourceDiff(type, quantity)});
  return differences;
}

bool ResourcesManager::HasEnoughResources(const Entries& cost) const {
  // Summed by resource first: with 100 held, two entries of 60 would each pass alone, though 120
  // are needed. Signs are dropped, as TrySubstract does.
  std::map<ResourceTypes, int64_t> needed;
  for (auto [type, quantity] : cost) needed[type] += Magnitude(quantity);
  return std::all_of(needed.begin(), needed.end(),
                     [&](const auto& need) { return GetResource(need.first) >= need.second; });
}

const QevResourceOptions* ResourcesManager::GetResourceOption(ResourceTypes type) const {
  for (const QevResourceOptions& option : GetResourceOptions())
    if (option.type == type) return &option;
  return nullptr;
}

void ResourcesManager::SetResource(ResourceTypes resource, int quantity, Object* source) {
  if (!quantities_) return;
  // A missing entry is inserted first, so its old amount is 0. The event follows the write, so a
  // listener that calls GetResource sees the new amount.
  int old = std::exchange((*quantities_)[EnumName(resource)], quantity);
  OnResourcesModified(resource, old, quantity, source);
}

int ResourcesManager::TryAdd(ResourceTypes resource, int quantityToAdd, Object* source, bool isPayment, bool safeMode) {
  if (quantityToAdd < 0) Log::Error("[ERROR] The Quantity cannot less than 0");
  if (quantityToAdd <= 0) return 0;
  int64_t current = GetResource(resource);
  int64_t limit = safeMode ? GetMaxCapacity(resource) : INT32_MAX;
  // In safe mode, 80 held of 100 and 50 to add give min(130, 100) - 80 = 20.
  int added = Saturate(std::min(current + quantityToAdd, limit) - current);
  // With 120 held of 100 this is -20; returning here keeps the excess from being cut down to the
  // capacity.
  if (added < 1) return added;
  AddSkippingCapacity(resource, int(current + added), source);
  if (resource == ResourceTypes::HARD_COIN && !isPayment) OnHardCoinsMoved(added, true);
  return added;
}

int ResourcesManager::TrySubstract(ResourceTypes resource, int quantity, Object* source) {
  // The sign is dropped, so a cost of -50 takes 50 just as 50 does.
  int asked = Magnitude(quantity);
  int left = GetResourceDiff(resource, asked);
  // 30 held and 50 asked give -20, which goes to the event and to the caller while the amount
  // stays.
  if (left < 0) {
    NoResourcesEvent(resource, left);
    return left;
  }
  SetResource(resource, left, source);
  if (registerPaymentFlag_) LastPayment.push_back({resource, asked});
  if (resource == ResourceTypes::HARD_COIN) OnHardCoinsMoved(asked, false);
  return left;
}

ResourcesManager::Entries ResourcesManager::TrySubstract(const Entries& cost, Object* source) {
  // Cleared here and recorded during the loop, so that LastPayment ends up with just the entries
  // of this cost that were paid; refused ones return before they are recorded.
  LastPayment.clear();
  registerPaymentFlag_ = true;
  Entries differences;
  for (auto [type, quantity] : cost) differences.push_back({type, TrySubstract(type, quantity, source)});
  registerPaymentFlag_ = false;
  return differences;
}

void ResourcesManager::ModifyMaxCapacities(const Entries& newCapacities, const Entries& previousCapacities) {
  if (!capacities_) capacities_ = std::make_shared<Amounts>();
  for (size_t i = 0; i < newCapacities.size(); ++i) {
    auto [type, quantity] = newCapacities[i];
    if (quantity == 0) continue;
    // Paired by position, so both lists must name the resources in the same order. Only the change
    // counts: from 500 to 800 adds 300 to the capacity that is already there.
    int previous = i < previousCapacities.size() ? previousCapacities[i].quantity : 0;
    int& capacity = (*capacities_)[EnumName(type)];
    capacity = Saturate(int64_t(capacity) + quantity - previous);
    int held = GetResource(type);
    // Old and new amount are the same here, so a listener must not take each event for a change of
    // the amount.
    OnResourcesModified(type, held, held, object);
  }
}

int ResourcesManager::ConvertToHardCoin(ResourceTypes type, int quantity) const {
  // A resource without options is priced by an equation without steps, which logs an error and
  // returns 9999 rather than 0.
  static const ResourcesHCStepEquation none;
  const QevResourceOptions* option = GetResourceOption(type);
  return (option ? option->hardCoinConversion : none).GetValue(float(Magnitude(quantity)));
}

int ResourcesManager::ConvertToHardCoin(const Entries& costs) const {
  int64_t sum = 0;
  // Entries of 0 are skipped, since an equation without steps would charge 9999 even for them.
  // Each entry is priced by itself, so two halves can cost something other than the whole.
  for (auto [type, quantity] : costs)
    if (quantity != 0) sum += ConvertToHardCoin(type, quantity);
  return Saturate(sum);
}
