#pragma once
#include <any>

#include "engine/base/ref.h"

// What a change of state hands to the state that it enters: values under names.
//
//   fsm->ChangeState(&selected, {{"building", mine}, {"moved", true}});
//   Building* building = parameters.Get<Building*>("building");
//
// A pointer to something that can end reads as none once it has ended, and comes back as any of its classes. Numbers
// convert into each other; everything else comes back as the type that went in.
class FSMParameters {
 public:
  class Value {
   public:
    template <class T>
    requires(!std::is_same_v<std::decay_t<T>, Value>) Value(T&& value) {
      using Plain = std::decay_t<T>;
      if constexpr (std::is_pointer_v<Plain> && std::is_convertible_v<Plain, const Mortal*>)
        held_ = Ref<Mortal>(const_cast<Mortal*>(static_cast<const Mortal*>(value)));
      else if constexpr (std::is_arithmetic_v<Plain>)
        held_ = static_cast<double>(value);
      else if constexpr (std::is_convertible_v<Plain, std::string>)
        held_ = std::string(value);
      else
        held_ = std::forward<T>(value);
    }
    template <class T>
    std::optional<T> As() const {
      if constexpr (std::is_pointer_v<T> && std::is_convertible_v<T, const Mortal*>) {
        auto* mortal = std::any_cast<Ref<Mortal>>(&held_);
        return mortal ? std::optional<T>(dynamic_cast<T>(mortal->Get())) : std::nullopt;
      } else if constexpr (std::is_arithmetic_v<T>) {
        auto* number = std::any_cast<double>(&held_);
        return number ? std::optional<T>(static_cast<T>(*number)) : std::nullopt;
      } else {
        auto* value = std::any_cast<T>(&held_);
        return value ? std::optional<T>(*value) : std::nullopt;
      }
    }

   private:
    std::any held_;
  };

  FSMParameters() = default;
  FSMParameters(std::initializer_list<std::pair<const std::string, Value>> values) : values_(values) {}

  bool Has(const std::string& name) const { return values_.contains(name); }
  bool IsEmpty() const { return values_.empty(); }
  // The value, or the other one where it is missing or of another kind.
  template <class T>
  T Get(const std::string& name, T otherwise = T()) const {
    auto found = values_.find(name);
    if (found == values_.end()) return otherwise;
    return found->second.template As<T>().value_or(otherwise);
  }
  void Set(const std::string& name, Value value) { values_.insert_or_assign(name, std::move(value)); }
  void Remove(const std::string& name) { values_.erase(name); }

 private:
  std::map<std::string, Value> values_;
};
