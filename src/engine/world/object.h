#pragma once
#include "engine/base/type.h"

class World;

// A named thing of a scene: a place in the tree, a pose, and components that give it behaviour.
// y up, x right, z forward; angles in degrees, yaw 0 looks along +z and grows towards +x.
class Object final : public Mortal {
 public:
  std::string name;
  std::string tag;
  int layer = 0;
  // A root with this set survives scene changes.
  bool staysAcrossScenes = false;

  Object* Parent() const { return parent_; }
  const std::vector<Object*>& Children() const { return childList_; }
  uint32_t ChildrenVersion() const { return childrenVersion_; }  // changes with the list of children and its order
  Object& Root();
  // Keeps the place in the world, or the place relative to the parent.
  void SetParent(Object* parent, bool keepWorldPose = true);
  int SiblingIndex() const;
  void SetSiblingIndex(int index);            // clamped; the last is drawn on top
  bool IsChildOf(const Object& other) const;  // or the other itself

  bool IsActiveSelf() const { return activeSelf_; }
  bool IsActive() const { return active_; }  // with all its parents
  void SetActive(bool on);
  // Templates are trees whose hooks have never run.
  bool IsTemplate() const { return !inWorld_; }
  bool LivesOnScreen() const { return onScreenClock_; }  // its time goes on while the game is paused

  // References end now, hooks run at the end of the frame. With a delay it lives on until then.
  void Destroy(float afterSeconds = 0);
  void DestroyNow();

  template <class T>
  T& Add() {
    T* made = new T();
    AddComponent(std::unique_ptr<Component>(made));
    return *made;
  }
  Component& AddComponent(std::unique_ptr<Component> component);
  // The first component of that type or interface; on this object, or found outwards. Destroyed ones do not count.
  template <class T>
  T* Get() const {
    return static_cast<T*>(First(&As<T>));
  }
  template <class T>
  T& GetOrAdd() {
    T* found = Get<T>();
    return found ? *found : Add<T>();
  }
  template <class T>
  T* GetInParents() const {
    return static_cast<T*>(FirstInParents(&As<T>));
  }
  template <class T>
  T* GetInChildren(bool inactiveToo = false) const {
    return static_cast<T*>(FirstInChildren(&As<T>, inactiveToo));
  }
  template <class T>
  std::vector<T*> GetAllInChildren(bool inactiveToo = false) const {
    std::vector<T*> found;
    Collect(&As<T>, inactiveToo, &found,
            [](void* list, void* part) { static_cast<std::vector<T*>*>(list)->push_back(static_cast<T*>(part)); });
    return found;
  }
  // A descendant by name, parents before children; or by a path such as "Body/Head" from here.
  Object* Find(std::string_view nameOrPath, bool inactiveToo = true) const;
  const std::vector<std::unique_ptr<Component>>& Components() const { return components_; }
  // Runs the contact hook of all active components.
  void TellContact(Object& other, bool entered);

  vec3 LocalPosition() const { return position_; }
  quat LocalRotation() const { return rotation_; }
  vec3 LocalScale() const { return scale_; }
  void SetLocalPosition(vec3 v);
  void SetLocalRotation(quat q);
  void SetLocalScale(vec3 v);
  vec3 LocalEuler() const;
  void SetLocalEuler(vec3 degrees);

  const mat4& ToWorld() const;
  vec3 Position() const { return vec3(ToWorld()[3]); }
  quat Rotation() const;
  vec3 Scale() const;
  vec3 Euler() const;
  void SetPosition(vec3 v);
  void SetRotation(quat q);
  void SetEuler(vec3 degrees);
  vec3 Forward() const { return Rotation() * vec3(0, 0, 1); }
  vec3 Right() const { return Rotation() * vec3(1, 0, 0); }
  vec3 Up() const { return Rotation() * vec3(0, 1, 0); }
  vec3 PointToWorld(vec3 local) const;
  vec3 PointToLocal(vec3 world) const;

  // Outside the world: of a template.
  Object& MakeChild(std::string name);

  explicit Object(std::string name);
  ~Object() override;

 private:
  friend class World;
  friend class Component;
  // The component as what is looked for, or none. The searches themselves are compiled once, not for each type.
  using Cast = void* (*)(Component&);
  template <class T>
  static void* As(Component& component) {
    return dynamic_cast<T*>(&component);
  }
  void* First(Cast cast) const;
  void* FirstInParents(Cast cast) const;
  void* FirstInChildren(Cast cast, bool inactiveToo) const;
  void Collect(Cast cast, bool inactiveToo, void* list, void (*add)(void* list, void* part)) const;
  void RefreshActive();
  void Moved();
  // Of the parent, or of the world's roots; for a change.
  std::vector<Object*>& SiblingList();
  void Leave();  // out of the parent's list, references end
  void EndLives();
  void RunEnd();  // the last hooks of the whole subtree
  void SetClock(bool screen);
  Object* FindByName(std::string_view wanted, bool inactiveToo) const;

  Object* parent_ = nullptr;
  std::vector<std::unique_ptr<Object>> children_;  // with destroyed ones until the frame ends
  std::vector<Object*> childList_;                 // without them, in drawing order
  std::vector<std::unique_ptr<Component>> components_;
  uint32_t childrenVersion_ = 0;
  bool activeSelf_ = true;
  bool active_ = false;
  bool inWorld_ = false;
  bool ended_ = false;
  bool onScreenClock_ = false;

  vec3 position_{0};
  quat rotation_{1, 0, 0, 0};
  vec3 scale_{1};
  mutable mat4 toWorld_{1};
  mutable bool moved_ = false;
};

// Angles in degrees, applied as yaw, then pitch, then roll.
quat FromEuler(vec3 degrees);
vec3 ToEuler(quat rotation);
quat LookAlong(vec3 forward, vec3 up = vec3(0, 1, 0));
