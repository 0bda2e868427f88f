#pragma once
#include "engine/anim/pose.h"

class XmlElement;

// The poses of a clip along its time: the <key> elements of its file.
//   <key at=".2" ease="out" hip="0 -.1 0" rhand="1 2.8 0  .6 .7 -.4"/>
// A key goes on from the one before it and changes what it names; pose="guard" first returns to the stance of whoever
// plays the clip, pose="ground" to the first pose of the clip of that name. So one walk and one fall serve every class
// of fighter. ease (in, out, line) shapes the way to the key.
class PoseTrack {
 public:
  static PoseTrack Read(const XmlElement& clip);  // throws a FileFault
  bool IsEmpty() const { return keys_.empty(); }
  float Length() const { return keys_.empty() ? 0 : keys_.back().time; }
  // Without a stance the clip's own first key is one.
  Pose At(float time, const Pose* stance = nullptr) const;

 private:
  struct Key {
    float time = 0;
    float (*ease)(float) = nullptr;
    bool fromStance = false;
    PoseKey base;  // of another clip
    PoseKey pose;
  };
  std::vector<Key> keys_;
};
