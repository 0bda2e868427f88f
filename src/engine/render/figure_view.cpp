/*
 * Draws a posed figure with its soft shadow, and the ribbon that a blade leaves behind. The pose
 * comes from a PoseSource on the object or above it; Skeleton::Solve turns it into bone matrices,
 * which serve the drawing, the places on bones and the blade alike. Remember keeps what the next
 * pictures need of a step: the figure's pose, from which Draw blends to the present one, and one
 * more edge of the blade's path. The trail takes its bones from the FigureView beside it.
 */
#include "engine/render/figure_view.h"

#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtx/spline.hpp>

#include "engine/anim/clip_pose.h"
#include "engine/base/plain_text.h"
#include "engine/base/random.h"
#include "engine/render/draw_list.h"
#include "engine/render/palette.h"

DESCRIBE(FigureView) {
  type.Base<View>();
  type.MakesObject();
  FIELDS(body, right, left, helmet, hair, swaps, form, beard, marks, blinks);
}
DESCRIBE(BladeTrail) {
  type.Base<View>();
  FIELDS(isOn, inLeftHand, from, to, seconds, colour);
}

namespace {
const vec4 BLOB(0.12f, 0.04f, 0.10f, 0.62f);  // the soft shadow under the feet
constexpr float BLOB_RADIUS = 1.15f;
constexpr int STILL_STEPS = 24;  // of the trail behind a still pose

constexpr double BLINK = 0.22, LIDS_MOVE = 0.06;  // seconds; the latter at each end

// A little darker than the skin that the swaps before give him.
std::string LidColour(std::string_view swaps) {
  constexpr std::string_view SKIN = "skin:";
  constexpr int DARKER = 1;
  ColourName skin{"skin"};
  for (std::string_view swap : SplitWords(swaps))
    if (swap.starts_with(SKIN)) skin = ColourName::Parse(swap.substr(SKIN.size()));
  int step = skin.step - DARKER;
  // A minus comes with the number, a plus has to be added, and step 0 has neither: "skin-1" gives
  // "skin-2", "skin+1" gives "skin".
  return skin.name + (step > 0 ? "+" : "") + (step ? std::to_string(step) : "");
}

// The white goes first, then the eye.
std::string LidsAt(double sinceTheyMove, std::string_view swaps) {
  // Of the 0.22 seconds the eye itself is covered from 0.06 to 0.16; before and after only the
  // white is. The words begin with a space because they are appended to other swaps.
  bool areShut = sinceTheyMove >= LIDS_MOVE && sinceTheyMove < BLINK - LIDS_MOVE;
  std::string lid = LidColour(swaps);
  return (areShut ? " eye:" + lid : "") + " white:" + lid;
}

// Lives as long as the program, so that PoseOf can return a reference even without a source.
const Pose STANDING;
const Pose& PoseOf(const Object& object) {
  auto* source = object.GetInParents<PoseSource>();
  return source ? source->GetPose() : STANDING;
}
}  // namespace

Skeleton::Matrices FigureView::Solve() const { return Skeleton::Solve(PoseOf(*object)); }

// The pose is not taken into account: these are the bounds of the mesh, moved with the object.
Bounds FigureView::GetBounds() const { return LoadMesh(GetFigure())->bounds.Moved(object->ToWorld()); }

mat4 FigureView::BoneToWorld(std::string_view bone) const {
  // A bone for which Find gives a negative index falls back to bone 0. The pose is that of the
  // present step, not blended as in Draw.
  int index = std::max(0, Skeleton::Find(bone));
  return object->ToWorld() * Solve()[size_t(index)] * glm::translate(mat4(1), Skeleton::Bones()[size_t(index)].joint);
}

vec3 FigureView::PlaceOf(std::string_view bone, vec3 offset) const { return vec3(BoneToWorld(bone) * vec4(offset, 1)); }
vec3 FigureView::Ground() const {
  vec3 hip = PlaceOf("Hip");
  return {hip.x, object->Position().y, hip.z};
}

void FigureView::Remember() {
  View::Remember();
  before_ = PoseOf(*object);
}

// Everybody blinks in his own time, and never by the clock.
bool FigureView::HasEyesClosed(double time) {
  constexpr double LONGEST = 6.5, SHORTEST = 1.5;  // seconds
  bool isOver = time > blink_ + BLINK, isElsewhere = blink_ > time + LONGEST;
  // A new moment is drawn when the blink is over, or when it lies too far ahead because the clock
  // was set back: from time 100 to 0, a blink due at 103 would keep the eyes open for long.
  if (isOver || isElsewhere) blink_ = time + double(Random::Looks().Range(float(SHORTEST), float(LONGEST)));
  return blinks && time >= blink_;
}

void FigureView::Draw(DrawList& list) {
  DrawList::Body figure;
  FigureLook look = GetFigure();
  // The lids are colour swaps, so they must be added before the mesh is loaded.
  if (HasEyesClosed(list.time)) look.swaps += LidsAt(list.time - blink_, look.swaps);
  figure.mesh = LoadMesh(look);
  if (figure.mesh->IsEmpty()) return;
  figure.place = ShownPlace(list);
  const Pose& now = PoseOf(*object);
  // Before the first Remember there is nothing to blend from.
  Skeleton::Matrices bones = Skeleton::Solve(before_ ? Blend(*before_, now, list.blend) : now);
  figure.nodes.assign(bones.begin(), bones.end());
  figure.look = GetLook();
  figure.isFigure = true;
  figure.owner = this;

  // Taken from the blended bones, not from Ground, so that the shadow stays under the figure as it
  // is drawn.
  vec3 hip = vec3(figure.place * bones[0] * vec4(Skeleton::Bones()[0].joint, 1));
  float scale = glm::length(vec3(figure.place[0]));
  vec4 blob = BLOB;
  blob.a *= opacity * shadow;
  list.marks.Blob({hip.x, figure.place[3].y + 0.05f, hip.z}, BLOB_RADIUS * scale, blob);
  list.bodies.push_back(std::move(figure));
}

BladeTrail::Edge BladeTrail::EdgeOf(const Skeleton::Matrices& bones, const mat4& place) const {
  size_t hand = size_t(Skeleton::Find(inLeftHand ? "L_Hand" : "R_Hand"));
  // In the frame of the hand's joint the weapon runs along y; from and to are measured on it.
  mat4 weapon = place * bones[hand] * glm::translate(mat4(1), Skeleton::Bones()[hand].joint);
  return {vec3(weapon * vec4(0, from, 0, 1)), vec3(weapon * vec4(0, to, 0, 1))};
}

void BladeTrail::Remember() {
  auto* figure = Get<FigureView>();
  if (!figure) return;
  if (isOn) path_.push_back(EdgeOf(figure->Solve(), object->ToWorld()));
  // While on, the path keeps as many steps as fit into seconds, but at least the two that Draw
  // needs. Once off, it loses its oldest edge at each step, five becoming four, until it is gone.
  size_t most = isOn ? size_t(std::max(2.0f, seconds / STAGE_STEP)) : path_.empty() ? 0 : path_.size() - 1;
  if (path_.size() > most) path_.erase(path_.begin(), path_.end() - std::ptrdiff_t(most));
}

// The moments before the one in which a clip is held.
std::vector<BladeTrail::Edge> BladeTrail::PathOf(ClipPose& still, const FigureView& figure) const {
  std::vector<Edge> path;
  for (int i = STILL_STEPS; i >= 0; --i) {
    // Runs from seconds before the held time up to that time itself, which gives 25 edges.
    float time = still.time - seconds * float(i) / float(STILL_STEPS);
    path.push_back(EdgeOf(Skeleton::Solve(still.PoseAt(time)), figure.object->ToWorld()));
  }
  return path;
}

// A blow is over in few steps: the corners between them are rounded.
std::vector<BladeTrail::Edge> BladeTrail::Rounded(const std::vector<Edge>& path) {
  constexpr int PARTS = 5;  // of the way between two steps
  std::vector<Edge> round;
  for (size_t i = 0; i + 1 < path.size(); ++i) {
    // At both ends the missing neighbour is replaced by the end itself.
    const Edge &a = path[i ? i - 1 : 0], &b = path[i], &c = path[i + 1], &d = path[std::min(i + 2, path.size() - 1)];
    for (int part = 0; part < PARTS; ++part) {
      float share = float(part) / float(PARTS);
      round.push_back(
          {glm::catmullRom(a.from, b.from, c.from, d.from, share), glm::catmullRom(a.to, b.to, c.to, d.to, share)});
    }
  }
  // The loop stops short of the last edge, so it is added here: four edges become 3 * 5 + 1 = 16.
  if (!path.empty()) round.push_back(path.back());
  return round;
}

void BladeTrail::Draw(DrawList& list) {
  auto* figure = Get<FigureView>();
  auto* still = object->GetInParents<ClipPose>();
  // A held clip takes no steps that could fill path_, so its path is worked out from the clip for
  // each picture.
  std::vector<Edge> path = still && figure && isOn ? PathOf(*still, *figure) : Rounded(path_);
  if (path.size() < 2) return;
  vec3 shade = Palette::Get().Find(colour).colour;
  auto alphaAt = [&](size_t i) {
    float share = float(i) / float(path.size() - 1);
    // Squared, so that the tail thins out quickly: 0.2 halfway and 0.8 at the blade, before
    // opacity.
    return share * share * 0.8f * opacity;
  };
  for (size_t i = 0; i + 1 < path.size(); ++i) {
    // The side towards the fist is clear, and the colour grows towards the tip.
    vec4 none(shade, 0), older(shade, alphaAt(i)), newer(shade, alphaAt(i + 1));
    list.lights.Quad({path[i].from, none}, {path[i].to, older}, {path[i + 1].to, newer}, {path[i + 1].from, none});
  }
}
