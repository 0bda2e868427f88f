#pragma once
#include "engine/base/event.h"
#include "engine/world/object.h"
#include "engine/world/routine.h"

// Behaviour of one object. Hooks are called by the world and never call their own base version.
//
// OnCreate runs inside the call that makes the object, whether or not it is active. OnEnable and OnDisable follow the
// effective state: the component's own switch, its object and all parents. OnStart runs once, before the first frame,
// never inside the call that made the component.
class Component : public Described, public Mortal {
 public:
  Object* object = nullptr;  // always set before OnCreate

  bool IsEnabled() const { return enabled_; }
  void SetEnabled(bool on);
  bool IsActiveAndEnabled() const { return on_; }
  void Remove();  // from its object, at the end of the frame

  // Runs up to its first wait now. A routine ends when the object is deactivated or destroyed,
  // a task only when it is destroyed.
  RoutineHandle StartRoutine(Routine routine);
  RoutineHandle StartTask(Routine task);
  void StopRoutines();
  RoutineHandle After(float seconds, std::function<void()> action);
  RoutineHandle Every(float seconds, std::function<void()> action);  // first at once

  // The clock that this component lives on: the stage's or the screen's.
  const Clock& GetClock() const;
  float Step() const { return GetClock().step; }

  template <class T>
  T* Get() const {
    return object->Get<T>();
  }

  static const Type& StaticType();
  static void Describe(TypeBuilder<Component>& type);

 protected:
  virtual void OnCreate() {}
  virtual void OnEnable() {}
  virtual void OnStart() {}
  virtual void OnFrame();
  virtual void OnClips();  // after tweens: what plays clips advances
  virtual void OnLateFrame();
  virtual void OnDisable() {}
  virtual void OnDestroy() {}
  virtual void OnPause(bool paused) {}
  virtual void OnQuit() {}
  virtual void OnResize() {}
  virtual void OnContact(Object& other, bool entered) {}

 private:
  friend class Object;
  friend class World;
  friend class Ui;
  void Refresh();
  void RunEnd();
  // A hook that fails is logged and stops nobody else.
  template <class Call>
  void Guard(const char* hook, Call call) {
    try {
      call();
    } catch (const std::exception& e) {
      LogFailure(hook, e);
    }
  }
  void LogFailure(const char* hook, const std::exception& error) const;

  bool enabled_ = true;
  bool on_ = false;
  bool created_ = false;
  bool started_ = false;
  bool hasRoutines_ = false;
  bool ended_ = false;  // its destroy hook has run
  bool frames_ = true;
  bool clips_ = true;
  bool lateFrames_ = true;
};
