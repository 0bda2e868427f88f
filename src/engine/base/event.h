#pragma once
#include <cstring>

#include "engine/base/ref.h"

// Ends the subscriptions made through it when it is cleared or destroyed: for a window, a state or a stage.
class Scope : public Mortal {};

void LogHandlerFailure(const std::exception* error);

// What the two kinds of event share: a list of handlers that a raise walks as it was when the raise began.
template <class Result, class... Args>
class Handlers {
 public:
  // Subscribing the same member function of the same owner twice leaves it once.
  template <class Owner, class Target>
  void Add(Owner* owner, Result (Target::*handler)(Args...)) {
    Target* target = owner;
    Key key = MakeKey(handler);
    if (!Has(owner, key))
      Append({Ref<const Mortal>(owner), key,
              [target, handler](Args... args) -> Result { return (target->*handler)(std::forward<Args>(args)...); }});
  }
  template <class Owner, class Target>
  void Remove(Owner* owner, Result (Target::*handler)(Args...)) {
    Key key = MakeKey(handler);
    EraseIf([&](const Handler& h) { return h.owner.GetEvenIfEnded() == owner && h.key == key; });
  }
  // A free-form handler; it ends with its owner or with RemoveAll.
  void Add(const Mortal* owner, std::function<Result(Args...)> handler) {
    Append({Ref<const Mortal>(owner), {}, std::move(handler)});
  }
  void RemoveAll(const Mortal* owner) {
    EraseIf([&](const Handler& h) { return h.owner.GetEvenIfEnded() == owner; });
  }
  void Clear() { list_ = nullptr; }
  bool HasHandlers() const {
    return list_ && std::any_of(list_->begin(), list_->end(), [](const Handler& h) { return bool(h.owner); });
  }
  constexpr Handlers() = default;  // ready before any code runs, so that statics may subscribe to each other
  Handlers(const Handlers&) {}     // a copied object starts without listeners
  Handlers& operator=(const Handlers&) { return *this; }

 protected:
  using Key = std::array<char, 16>;
  struct Handler {
    Ref<const Mortal> owner;
    Key key;
    std::function<Result(Args...)> call;
  };
  using List = std::vector<Handler>;

  template <class Call>
  void Each(Call call) {
    if (!list_) return;
    auto walked = list_;
    for (const Handler& h : *walked) {
      if (!h.owner) continue;
      try {
        call(h);
      } catch (const std::exception& e) {
        LogHandlerFailure(&e);
      }
    }
  }

 private:
  template <class Method>
  static Key MakeKey(Method method) {
    Key key{};
    static_assert(sizeof(method) <= sizeof(key));
    std::memcpy(key.data(), &method, sizeof(method));
    return key;
  }
  bool Has(const Mortal* owner, const Key& key) const {
    return list_ && std::any_of(list_->begin(), list_->end(),
                                [&](const Handler& h) { return h.key == key && h.owner.Get() == owner; });
  }
  // Made by the first subscription; only a list that a raise is walking is copied.
  List& Writable() {
    if (!list_) list_ = std::make_shared<List>();
    if (list_.use_count() > 1) list_ = std::make_shared<List>(*list_);
    return *list_;
  }
  void Append(Handler handler) {
    List& list = Writable();
    if (list.size() == list.capacity()) std::erase_if(list, [](const Handler& h) { return !h.owner; });
    list.push_back(std::move(handler));
  }
  template <class Test>
  void EraseIf(Test test) {
    if (list_ && std::any_of(list_->begin(), list_->end(), test)) std::erase_if(Writable(), test);
  }
  std::shared_ptr<List> list_;
};

// Handlers run at once, in order of subscription.
template <class... Args>
class Event : public Handlers<void, Args...> {
 public:
  void Raise(Args... args) {
    this->Each([&](const auto& h) { h.call(args...); });
  }
  void operator()(Args... args) { Raise(args...); }
};

// Hands a value from handler to handler; each returns it, changed or not.
template <class Value, class... Args>
class ValueEvent : public Handlers<Value, Value, Args...> {
 public:
  Value Raise(Value value, Args... args) {
    this->Each([&](const auto& h) { value = h.call(value, args...); });
    return value;
  }
};
