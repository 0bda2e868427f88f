/*
 * Turns the XML of a clip into a Clip that is shared by its path. Load fills the public fields
 * and, beside them, a Data block, which is attached only when the whole file has been read. The
 * lookups accept a Clip that has no Data and then answer with zero, an empty list or the guard
 * pose.
 */
#include "engine/anim/clip.h"

#include "engine/anim/field_track.h"
#include "engine/anim/pose_track.h"
#include "engine/base/curve.h"
#include "engine/files/from_files.h"

DESCRIBE(ClipEvent) { FIELDS(name, time, number, text); }

struct Clip::Data {
  PoseTrack poses;
  std::map<std::string, Curve, std::less<>> curves;
  std::vector<FieldTrack> tracks;
};

namespace {
ClipEvent ReadEvent(const XmlElement& e, float length) {
  std::string call = e.Text("call");
  if (call.empty()) e.Fail("calls nothing");
  return {call, e.Number("at", 0, 0, length), e.Number("number", 0), e.Text("text")};
}

Curve ReadCurve(const XmlElement& e) {
  std::vector<vec2> points = e.Points("keys");
  // Only a step back in time fails; two keys at the same time pass.
  for (size_t i = 1; i < points.size(); ++i)
    if (points[i].x < points[i - 1].x) e.Fail("keys stand in order of time");
  return Curve::Through(std::move(points));
}

void Read(const XmlElement& root, Clip& clip, Clip::Data& data) {
  if (root.Name() != "clip") root.Fail("not a clip");
  // Must be read before the children, since ReadEvent uses it as the upper limit for the time of
  // an event.
  clip.length = root.Number("length", 1, 0.001f, 1000);
  clip.loops = root.Flag("loop");
  clip.rootVelocity = root.Triple("velocity", vec3(0));
  data.poses = PoseTrack::Read(root);
  // Keys pass without work here because PoseTrack::Read was given the whole root. Of two curves
  // with one name the later stays.
  for (const XmlElement& e : root.Children()) {
    if (e.Name() == "event")
      clip.events.push_back(ReadEvent(e, clip.length));
    else if (e.Name() == "curve")
      data.curves[e.Text("name")] = ReadCurve(e);
    else if (e.Name() == "track")
      data.tracks.push_back(FieldTrack::Read(e));
    else if (e.Name() != "key")
      e.Fail("a clip has keys, events, curves and tracks");
  }
  // A stable sort, so events at the same time keep their order in the file.
  std::stable_sort(clip.events.begin(), clip.events.end(), [](auto& a, auto& b) { return a.time < b.time; });
}
}  // namespace

const Clip* Clip::Load(std::string_view path) {
  static FileShelf<Clip> clips;
  return clips.Get(path, [](const XmlFile& file, Clip& clip, const std::string& name) {
    auto data = std::make_shared<Data>();
    // "clips/walk" becomes "walk". Without a slash npos + 1 wraps to 0 and the whole name stays.
    clip.name = name.substr(name.rfind('/') + 1);
    Read(file.Root(), clip, *data);
    file.CheckAllWasRead();
    clip.data = std::move(data);
  });
}

const ClipEvent* Clip::FindEvent(std::string_view wanted) const {
  for (const ClipEvent& e : events)
    if (e.name == wanted) return &e;
  return nullptr;
}

bool Clip::HasCurve(std::string_view curve) const { return data && data->curves.contains(curve); }
float Clip::CurveAt(std::string_view curve, float time) const {
  if (!data) return 0;
  auto found = data->curves.find(curve);
  return found == data->curves.end() ? 0 : found->second.At(time);
}

const std::vector<FieldTrack>& Clip::Tracks() const {
  // Static because a reference to it leaves the method.
  static const std::vector<FieldTrack> none;
  return data ? data->tracks : none;
}

Pose Clip::PoseAt(float time, const Pose& guard) const {
  return data && !data->poses.IsEmpty() ? data->poses.At(time, &guard) : guard;
}
