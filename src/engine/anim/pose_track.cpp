/*
 * Reads a clip's keys and works out the pose at a moment. Faults end the reading through Fail, and
 * the lines after it rely on its not returning. Whole poses are not stored: At replays the keys'
 * changes from the first one on each call.
 */
#include "engine/anim/pose_track.h"

#include "engine/anim/key_ease.h"
#include "engine/files/xml.h"

namespace {
constexpr size_t MOST_KEYS = 1000;

PoseKey ReadChannels(const XmlElement& e) {
  PoseKey pose;
  for (const std::string& channel : e.Attributes()) {
    std::string fault;
    if (channel == "at" || channel == "ease" || channel == "pose") continue;
    if (!pose.Read(channel, e.Text(channel.c_str()), &fault)) e.Fail(fault);
  }
  return pose;
}

PoseKey FirstPoseOf(const std::string& clip, const XmlElement& asks) {
  XmlFile file = XmlFile::Load("clips/" + clip + ".xml");
  // Only a key that rests on no other clip will do, so loading goes one clip deep and cannot run
  // in a circle.
  for (const XmlElement& e : file.Root().Children())
    if (e.Name() == "key" && (!e.Has("pose") || e.Text("pose") == "guard")) return ReadChannels(e);
  asks.Fail(clip + " does not begin with a pose of its own");
}
}  // namespace

PoseTrack PoseTrack::Read(const XmlElement& clip) {
  PoseTrack track;
  for (const XmlElement& e : clip.Children()) {
    if (e.Name() != "key") continue;
    Key key;
    key.time = e.Number("at", 0, 0, 1000);
    if (!track.keys_.empty() && key.time < track.keys_.back().time) e.Fail("comes before the key above it");
    if (track.keys_.size() == MOST_KEYS) e.Fail("too many keys");
    const KeyEase* ease = KeyEase::Find(e.Text("ease"));
    if (!ease) e.Fail("ease is in, out or line");
    key.ease = ease->shape;
    std::string pose = e.Text("pose");
    key.fromStance = !pose.empty();
    if (key.fromStance && pose != "guard") key.base = FirstPoseOf(pose, e);
    key.pose = ReadChannels(e);
    track.keys_.push_back(std::move(key));
  }
  return track;
}

Pose PoseTrack::At(float time, const Pose* stance) const {
  Pose before = stance ? *stance : Pose(), first;
  for (size_t i = 0; i < keys_.size(); ++i) {
    const Key& key = keys_[i];
    Pose pose = !key.fromStance ? before : stance ? *stance : first;
    if (key.fromStance) key.base.ApplyTo(pose);
    key.pose.ApplyTo(pose);
    if (i == 0) first = pose;
    if (key.time >= time) {
      // Time .3 between keys at .2 and .6 is a share of .25, which "in" bends to .0625. The first
      // key has no way leading to it: length 0 returns its pose and keeps i - 1 from being used.
      float length = i ? key.time - keys_[i - 1].time : 0;
      return length <= 0 ? pose : Blend(before, pose, key.ease((time - keys_[i - 1].time) / length));
    }
    before = std::move(pose);
  }
  return before;
}
