#pragma once
#include <cstring>

#include "engine/base/ref.h"

// Ends the subscriptions made through it when it is cleared or destroyed: for a window, a state or a stage.
class Scope : public Mortal {};

void LogHandlerFailure(const std::exception& error);

// What all events do alike, whatever they hand over: a list of handlers that a raise walks as it was when the raise
// began. Nothing in here is a template, since hundreds of events would each compile it anew.
class HandlerList {
 public:
  void RemoveAll(const Mortal* owner);
  void Clear() { list_ = nullptr; }
  bool HasHandlers() const;
  constexpr HandlerList() = default;  // ready before any code runs, so that statics may subscribe to each other
  HandlerList(const HandlerList&) {}  // a copied object starts without listeners
  HandlerList& operator=(const HandlerList&) { return *this; }

 protected:
  using Key = std::array<char, 16>;  // the member function; all zero for a free-form handler
  struct Handler {
    Ref<const Mortal> owner;
    Key key;
    void* target;                // of the member function, or the free-form handler
    std::shared_ptr<void> life;  // of a free-form handler
    void (*call)();              // takes this record and what the event hands over
  };
  void Append(Handler handler);
  void AppendOnce(Handler handler);
  void Remove(const Mortal* owner, const Key& key);
  void Each(void* context, void (*visit)(void* context, const Handler&)) const;

 private:
  using List = std::vector<Handler>;
  List& Writable();
  std::shared_ptr<List> list_;
};

// Handlers with the event's types.
template <class Result, class... Args>
class Handlers : public HandlerList {
 public:
  // Subscribing the same member function of the same owner twice leaves it once.
  template <class Owner, class Target>
  void Add(Owner* owner, Result (Target::*method)(Args...)) {
    Target* target = owner;
    AppendOnce({Ref<const Mortal>(owner), KeyOf(method), target, nullptr, Erased(&CallMethod<Target>)});
  }
  template <class Owner, class Target>
  void Remove(Owner* owner, Result (Target::*method)(Args...)) {
    HandlerList::Remove(owner, KeyOf(method));
  }
  // A free-form handler; it ends with its owner or with RemoveAll.
  template <class F>
  requires std::is_invocable_r_v<Result, F&, Args...>
  void Add(const Mortal* owner, F handler) {
    void* kept = new F(std::move(handler));
    std::shared_ptr<void> life(kept, &Delete<F>);
    Append({Ref<const Mortal>(owner), {}, kept, std::move(life), Erased(&CallFree<F>)});
  }

 protected:
  using Call = Result (*)(const Handler&, Args...);
  static Call CallOf(const Handler& handler) { return reinterpret_cast<Call>(handler.call); }
  template <class Visit>
  void Each(Visit visit) const {
    HandlerList::Each(&visit, [](void* context, const Handler& h) { (*static_cast<Visit*>(context))(h); });
  }

 private:
  static auto Erased(Call call) -> void (*)() { return reinterpret_cast<void (*)()>(call); }
  template <class Method>
  static Key KeyOf(Method method) {
    Key key{};
    static_assert(sizeof(method) <= sizeof(key));
    std::memcpy(key.data(), &method, sizeof(method));
    return key;
  }
  template <class Target>
  static Result CallMethod(const Handler& handler, Args... args) {
    Result (Target::*method)(Args...);
    std::memcpy(&method, handler.key.data(), sizeof(method));
    return (static_cast<Target*>(handler.target)->*method)(std::forward<Args>(args)...);
  }
  template <class F>
  static Result CallFree(const Handler& handler, Args... args) {
    F& call = *static_cast<F*>(handler.target);
    if constexpr (std::is_void_v<Result>)
      call(std::forward<Args>(args)...);
    else
      return call(std::forward<Args>(args)...);
  }
  template <class F>
  static void Delete(void* handler) {
    delete static_cast<F*>(handler);
  }
};

// Handlers run at once, in order of subscription.
template <class... Args>
class Event : public Handlers<void, Args...> {
 public:
  void Raise(Args... args) {
    this->Each([&](const auto& h) { this->CallOf(h)(h, args...); });
  }
  void operator()(Args... args) { Raise(args...); }
};

// Hands a value from handler to handler; each returns it, changed or not.
template <class Value, class... Args>
class ValueEvent : public Handlers<Value, Value, Args...> {
 public:
  Value Raise(Value value, Args... args) {
    this->Each([&](const auto& h) { value = this->CallOf(h)(h, value, args...); });
    return value;
  }
};
