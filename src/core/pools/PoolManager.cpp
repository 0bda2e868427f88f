/*
 * Maps template objects to their pools and hands out active copies. Get finds or registers the
 * pool, takes an element from it and activates that; the copy returns to the pool when its user
 * deactivates it.
 */
#include "core/pools/PoolManager.h"

#include "core/Singleton.h"

DESCRIBE(PoolManager) { type.Base<Component>(); }

PoolManager* PoolManager::Instance() {
  static Ref<PoolManager> instance;
  return FindOrMake(instance, "Pool Manager");
}

Object* PoolManager::Get(const Object& copied, vec3 position, quat rotation) {
  Poolable* element = Instance()->GetPool(copied)->GetElement(position, rotation);
  if (!element) return nullptr;
  // Activated after it has been placed, so it never becomes active at its old position.
  element->object->SetActive(true);
  return element->object;
}

Pool& PoolManager::Register(const Object& copied) {
  Pool& pool = World::Get().Create("Pool " + copied.name, object).Add<Pool>();
  // A template without Poolable gets a pool that starts empty and grows on demand.
  auto* settings = copied.Get<Poolable>();
  pool.Init(copied, settings ? settings->poolSize : 0,
            settings ? settings->actionWhenEmpty : ACTION_WHEN_EMPTY::CREATE_NEW);
  pools_.push_back(pool);
  return pool;
}

Pool* PoolManager::GetPool(const Object& copied, bool registerIfNotYetRegistered) {
  // Runs from the newest pool back, so that a template registered again uses its latest one.
  for (size_t i = pools_.size(); i-- > 0;)
    if (pools_[i] && pools_[i]->Template() == &copied) return pools_[i];
  return registerIfNotYetRegistered ? &Register(copied) : nullptr;
}
