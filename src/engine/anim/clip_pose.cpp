/*
 * Shows poses straight from the key track of a clip: OnFrame moves the time on, and GetPose
 * samples the track at that time.
 */
#include "engine/anim/clip_pose.h"

#include "engine/anim/pose_track.h"
#include "engine/base/log.h"
#include "engine/files/from_files.h"
#include "engine/files/xml.h"

DESCRIBE(ClipPose) {
  type.Base<Component>();
  FIELDS(clip, stance, time, speed);
}

namespace {
const PoseTrack& LoadTrack(const std::string& clip) {
  static std::map<std::string, PoseTrack> tracks;
  static int generation = Assets::Generation();
  if (std::exchange(generation, Assets::Generation()) != Assets::Generation()) tracks.clear();
  // The empty track is entered before the file is read, so a clip that fails to load is logged
  // once and stays empty until the asset generation changes.
  auto [at, isNew] = tracks.try_emplace(clip);
  if (isNew && !clip.empty()) try {
      at->second = PoseTrack::Read(XmlFile::Load("clips/" + clip + ".xml").Root());
    } catch (const FileFault& fault) {
      Log::Error("[ERROR] {0}", fault.what());
    }
  return at->second;
}
}  // namespace

Pose ClipPose::PoseAt(float at) const {
  if (stance.empty() || stance == clip) return LoadTrack(clip).At(at);
  Pose guard = LoadTrack(stance).At(0);
  return LoadTrack(clip).At(at, &guard);
}

const Pose& ClipPose::GetPose() const { return pose_ = PoseAt(time); }

float ClipPose::LengthOf(const std::string& clip) {
  const PoseTrack& track = LoadTrack(clip);
  return track.IsEmpty() ? -1 : track.Length();
}

void ClipPose::OnFrame() {
  if (speed == 0) return;
  time += speed * Step();
  // With a length of 2, a time of 2.5 wraps to 0.5. Lengths of 0 or below skip this, as fmod by 0
  // gives NaN.
  if (float length = LengthOf(clip); length > 0) time = std::fmod(time, length);
}
