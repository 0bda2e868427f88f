#pragma once
#include "rules/fight/conditions/ConditionController.h"

// What a fighter's hits try to apply, and the conditions that it suffers from.
class FighterConditions {
 public:
  explicit FighterConditions(AbstractFighter& owner) : owner_(owner) {}

  // Several alike become one that stays, so that its uses are counted.
  void RegisterDamageCondition(const DamageConditionEntry& entry);
  void UnregisterDamageCondition(const DamageConditionEntry& entry);
  std::vector<DamageConditionEntry*> GetAllDamageModifiers();
  DamageConditionEntry* GetAccumulatedDamageModifier(DamageTypes type);  // the likeliest of the type

  void RegisterConditionController(ConditionController& controller);
  void UnregisterConditionControllers(ConditionController& controller);
  std::vector<ConditionController*> GetAllDamageConditionControllers() const;
  ConditionController* GetActiveConditionController(DamageTypes type) const;
  bool IsConditionActive(DamageTypes type) const { return counts_[size_t(type)] > 0; }
  bool IsSomeConditionActive() const;
  void ForgetStun() { counts_[size_t(DamageTypes::STUN)] = 0; }

 private:
  void Show();

  // Walked in order of insertion; a type that comes back takes the place that was freed last.
  template <class T>
  class Slots {
   public:
    std::vector<T>* Find(DamageTypes type) {
      for (auto& s : slots)
        if (s.used && s.type == type) return &s.list;
      return nullptr;
    }
    std::vector<T>& Make(DamageTypes type) {
      if (auto* known = Find(type)) return *known;
      if (free_.empty()) return slots.emplace_back(Slot{type, true, {}}).list;
      Slot& slot = slots[free_.back()];
      free_.pop_back();
      slot = {type, true, {}};
      return slot.list;
    }
    void Clear(DamageTypes type) {
      for (size_t i = 0; i < slots.size(); ++i)
        if (slots[i].used && slots[i].type == type) {
          slots[i] = {type, false, {}};
          free_.push_back(i);
        }
    }
    struct Slot {
      DamageTypes type;
      bool used;
      std::vector<T> list;
    };
    std::vector<Slot> slots;

   private:
    std::vector<size_t> free_;
  };
  AbstractFighter& owner_;
  Slots<DamageConditionEntry> damageModifiers_;
  Slots<Ref<ConditionController>> controllers_;
  std::array<int, CountOf(DamageTypes())> counts_{};
};
