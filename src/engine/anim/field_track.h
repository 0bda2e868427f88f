#pragma once
#include "engine/anim/key_ease.h"
#include "engine/world/component.h"

class XmlElement;

// One field of an object or of its components along the time of a clip: any number, vector, colour or flag.
//   <track of="Panel/Title" field="alpha" keys="0 0; .3 1; 2 1"/>
// of: the object's name or path below the one that plays the clip; none is that one itself. Objects have the fields
// position, rotation, scale and active.
class FieldTrack {
 public:
  static FieldTrack Read(const XmlElement& e);  // throws a FileFault
  // Where the value goes.
  class Target {
   public:
    void Set(vec4 value, float share) const;  // how far from the value that is there
    explicit operator bool() const { return object_ && (!field_ || component_); }

   private:
    friend class FieldTrack;
    Ref<Object> object_;
    Ref<Component> component_;  // none for the object's own fields
    const Type* type_ = nullptr;
    void* field_ = nullptr;
    char own_ = 0;
  };
  // Complains where there is no such field.
  Target Bind(Object& player) const;
  vec4 At(float time) const;

 private:
  struct Key {
    float time;
    vec4 value;
  };
  std::string of_, field_, where_;
  std::vector<Key> keys_;
  float (*ease_)(float) = nullptr;
};
