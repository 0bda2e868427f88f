#pragma once
#include "engine/standard.h"

// Whoever can be referred to across frames. From the moment it ends, every Ref to it reads as none.
class Mortal {
 public:
  Mortal() : life_(new Life) {}
  Mortal(const Mortal&) : Mortal() {}
  Mortal& operator=(const Mortal&) { return *this; }
  virtual ~Mortal() {
    EndLife();
    Release(life_);
  }
  bool IsAlive() const { return life_->alive; }

 protected:
  void EndLife() { life_->alive = false; }

 private:
  template <class>
  friend class Ref;
  friend class Owner;
  struct Life {
    uint32_t holders = 1;
    bool alive = true;
  };
  static void Release(Life* life) {
    if (life && --life->holders == 0) delete life;
  }
  Life* life_;
};

// A reference that knows whether its target still exists. Main thread only.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) { Set(target); }
  Ref(T& target) { Set(&target); }
  Ref(const Ref& other) { Set(other.target_, other.life_); }
  template <class U>
  requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other) { Set(other.target_, other.life_); }
  Ref& operator=(const Ref& other) {
    if (this != &other) {
      auto* old = life_;
      Set(other.target_, other.life_);
      Mortal::Release(old);
    }
    return *this;
  }
  ~Ref() { Mortal::Release(life_); }

  T* Get() const { return life_ && life_->alive ? target_ : nullptr; }
  T* operator->() const { return Get(); }
  T& operator*() const { return *Get(); }
  explicit operator bool() const { return Get() != nullptr; }
  operator T*() const { return Get(); }
  bool operator==(const Ref& other) const { return Get() == other.Get(); }
  template <class U>  // as given, so that no conversion competes
  requires(std::is_pointer_v<U> || std::is_null_pointer_v<U>) bool operator==(U other) const { return Get() == other; }
  // The target even if it has ended in this frame; never keep it.
  T* GetEvenIfEnded() const { return target_; }

 private:
  template <class>
  friend class Ref;
  void Set(T* target) { Set(target, target ? static_cast<const Mortal*>(target)->life_ : nullptr); }
  void Set(T* target, Mortal::Life* life) {
    target_ = target;
    life_ = life;
    if (life_) ++life_->holders;
  }
  T* target_ = nullptr;
  Mortal::Life* life_ = nullptr;
};
