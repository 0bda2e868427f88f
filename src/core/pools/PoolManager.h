#pragma once
#include "core/pools/Pool.h"

// One pool for each template, made when first asked for. All of them end with their scene.
class PoolManager : public Component {
 public:
  static PoolManager* Instance();

  // An active copy at that place; none when the pool is empty and makes no more.
  static Object* Get(const Object& copied, vec3 position = vec3(0), quat rotation = quat(1, 0, 0, 0));
  template <class T>
  static T* Get(const Object& copied, vec3 position = vec3(0), quat rotation = quat(1, 0, 0, 0)) {
    Object* copy = Get(copied, position, rotation);
    return copy ? copy->Get<T>() : nullptr;
  }

  Pool& Register(const Object& copied);  // later requests use this new one
  Pool* GetPool(const Object& copied, bool registerIfNotYetRegistered = true);
  DESCRIBED_CLASS(PoolManager)

 private:
  std::vector<Ref<Pool>> pools_;
};
