#pragma once
#include "engine/world/component.h"

// All objects of a run, its clocks, and the order of a frame:
// started hooks, contacts, frame hooks, routines, tweens, clips, late hooks - for each step of the stage, then once for
// the screen; layout, drawing, end-of-frame routines, answers from outside, destructions.
class World {
 public:
  World();
  ~World();
  World(const World&) = delete;
  // The one that runs; a test makes its own.
  static World& Get();
  static bool Exists();

  Object& Create(std::string name, Object* parent = nullptr);
  // Copies a template or a living object with all below it; the copy's name ends in "(Clone)".
  Object& Instantiate(const Object& original, Object* parent = nullptr, bool keepWorldPose = false);
  Object& Instantiate(const Object& original, vec3 position, quat rotation, Object* parent = nullptr);
  template <class T>
  T& Instantiate(const T& original, Object* parent = nullptr) {
    return *Instantiate(*original.object, parent).template Get<T>();
  }

  const std::vector<Object*>& Roots() const { return rootList_; }
  // In the order of creation. Only what is active counts.
  template <class T>
  T* Find() const {
    for (Component* c : AllOfKind<T>())
      if (IsFound(*c)) return dynamic_cast<T*>(c);
    return nullptr;
  }
  template <class T>
  std::vector<T*> FindAll() const {
    std::vector<T*> all;
    for (Component* c : AllOfKind<T>())
      if (IsFound(*c)) all.push_back(dynamic_cast<T*>(c));
    return all;
  }
  Object* FindByTag(std::string_view tag) const;
  std::vector<Object*> FindAllByTag(std::string_view tag) const;
  Object* FindByName(std::string_view name) const;

  // Everything under a root belongs to one clock; new roots live on the stage.
  void PutOnScreenClock(Object& root);
  Clock stage;
  Clock screen;
  // 1 is real time, 2 doubles the steps, 0 stops the stage. Pictures between two steps are blended.
  float stageSpeed = 1;
  float StageBlend() const { return float(stageDebt_ / STAGE_STEP); }
  int pictureRate = 60;  // pictures a second that the game asks for

  // One picture after that many seconds of screen time. Headless runs pass 1/60.
  void Frame(double seconds);
  // Plugs into the fixed places of a frame; in order of registration.
  Event<> onInput;         // first of all, once a picture
  Event<Clock&> onTweens;  // raised for each clock's step
  Event<> onContacts;      // stage only
  Event<> onLayout;
  Event<> onDraw;
  Event<> onAnswers;        // results from other threads and services
  void Pause(bool paused);  // the app goes to the background or comes back
  void Quit();

  // A part of the engine that belongs to this run, such as its tweens; made when first asked for.
  template <class T>
  T& System() {
    static char key;
    for (auto& [known, system] : systems_)
      if (known == &key) return static_cast<T&>(*system);
    auto made = std::make_unique<T>(*this);
    T& system = *made;
    systems_.emplace_back(&key, std::move(made));
    return system;
  }

  // Destroys every root that does not stay across scenes.
  void Clear();
  void DestroyEverything();

 private:
  friend class Object;
  friend class Component;
  friend class RoutineHandle;
  friend class Wait;
  struct Later {
    double due;
    Ref<Object> object;
  };
  struct OfKind {
    std::vector<Component*> all;
    size_t asked = 0;  // how many of the components are known to be of it or not
  };
  // Some kinds are looked for in every picture, and closed windows stay: each component is asked only once what it is.
  template <class T>
  const std::vector<Component*>& AllOfKind() const {
    static char key;
    OfKind& kind = kinds_[&key];
    for (; kind.asked < components_.size(); ++kind.asked)
      if (Component* c = components_[kind.asked]; dynamic_cast<T*>(c)) kind.all.push_back(c);
    return kind.all;
  }
  static bool IsFound(const Component& c);
  std::unique_ptr<Object> Copy(const Object& original);
  Object& Adopt(std::unique_ptr<Object> object, Object* parent);
  void Join(Object& tree);
  void Step(Clock& clock, bool isStage);
  void RunRoutines(bool isStage, bool endOfFrame);
  void StopRoutinesOf(const Component& owner, bool tasksToo);
  void EndStep(bool isStage);
  void Sweep();
  void Follow(const std::vector<Component*>& made);
  template <class Call>
  void Each(const std::vector<Component*>& list, Call call);
  template <class Call>
  void EachWith(bool Component::*hook, std::vector<Component*>& list, bool isStage, Call call);

  std::vector<std::unique_ptr<Object>> roots_;
  std::vector<Object*> rootList_;
  std::vector<Component*> components_;                               // in order of creation
  mutable std::map<const void*, OfKind> kinds_;                      // that were looked for
  std::vector<Component*> withFrames_, withClips_, withLateFrames_;  // those of them that have the hook, or may have it
  std::vector<Component*> toStart_;
  std::vector<std::shared_ptr<RoutineRun>> routines_;
  std::vector<Object*> ended_;           // waiting for their last hooks
  std::vector<Ref<Component>> removed_;  // components taken off a living object
  std::vector<Later> later_;
  std::vector<std::pair<const void*, std::unique_ptr<Mortal>>> systems_;
  double stageDebt_ = 0;
  const Clock* endPass_ = nullptr;  // whose end-of-frame routines run
  World* before_ = nullptr;
};
