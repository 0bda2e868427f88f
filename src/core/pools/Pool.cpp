/*
 * Hands out copies of a template and takes back those that have become inactive. Init must come
 * first, as it sets the template and makes the first copies. The order of pooledElements_ carries
 * the age: taken and new copies go to the back, so the front is the oldest.
 */
#include "core/pools/Pool.h"

#include "engine/world/world.h"

DESCRIBE(Poolable) {
  type.Base<Component>();
  FIELDS(poolSize, actionWhenEmpty);
}
DESCRIBE(Pool) { type.Base<Component>(); }

void Pool::Init(const Object& copied, int maxSize, ACTION_WHEN_EMPTY whenEmpty) {
  template_ = copied;
  actionWhenEmpty_ = whenEmpty;
  pooledElements_.clear();
  for (int i = 0; i < maxSize; ++i) AddNewInstance();
}

Poolable& Pool::AddNewInstance() {
  Object& copy = World::Get().Instantiate(*template_, object);
  copy.SetLocalPosition(vec3(0));
  copy.SetLocalRotation(quat(1, 0, 0, 0));
  // Inactive means free, so the copy can be handed out at once.
  copy.SetActive(false);
  return *pooledElements_.emplace_back(copy.GetOrAdd<Poolable>());
}

void Pool::Initialize(const std::function<void(Poolable&)>& initMethod) {
  // Walks a copy of the list, since initMethod may itself take elements and so reorder it.
  for (const Ref<Poolable>& element : std::vector<Ref<Poolable>>(pooledElements_))
    if (element) initMethod(*element);
}

Poolable* Pool::GetElement() {
  // Copies destroyed elsewhere must go first, because the search below dereferences each element.
  std::erase_if(pooledElements_, [](const Ref<Poolable>& element) { return !element; });
  auto chosen = std::find_if(pooledElements_.begin(), pooledElements_.end(),
                             [](const Ref<Poolable>& element) { return element->IsAvailable(); });
  if (chosen == pooledElements_.end()) {
    if (actionWhenEmpty_ == ACTION_WHEN_EMPTY::CREATE_NEW && template_) return &AddNewInstance();
    if (actionWhenEmpty_ != ACTION_WHEN_EMPTY::RETURN_OLDEST || pooledElements_.empty()) return nullptr;
    chosen = pooledElements_.begin();
  }
  // Taking B from A, B, C leaves A, C, B. The element still counts as free until the caller
  // activates it.
  std::rotate(chosen, chosen + 1, pooledElements_.end());
  return pooledElements_.back();
}

Poolable* Pool::GetElement(vec3 position, quat rotation) {
  Poolable* element = GetElement();
  if (element) {
    element->object->SetPosition(position);
    element->object->SetRotation(rotation);
  }
  return element;
}
