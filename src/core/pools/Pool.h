#pragma once
#include "core/pools/Poolable.h"

// Copies of one template that are used again and again. Whoever has taken one gives it back by deactivating it.
class Pool : public Component {
 public:
  void Init(const Object& copied, int maxSize, ACTION_WHEN_EMPTY whenEmpty);
  void Initialize(const std::function<void(Poolable&)>& initMethod);  // for every copy that is there

  // Inactive, or the oldest one in use where the pool may take that; none when no more may be made.
  Poolable* GetElement();
  Poolable* GetElement(vec3 position, quat rotation);
  const Object* Template() const { return template_; }
  DESCRIBED_CLASS(Pool)

 private:
  Poolable& AddNewInstance();

  Ref<const Object> template_;
  ACTION_WHEN_EMPTY actionWhenEmpty_ = ACTION_WHEN_EMPTY::CREATE_NEW;
  std::vector<Ref<Poolable>> pooledElements_;  // the one taken longest ago first
};
