/*
 * Puts a model into the draw list with its named parts moved. Draw fetches the mesh for model and
 * swaps, SolveNodes joins the animator's pose with the parts set here, and TurnNodes makes one
 * matrix for each node from that. Remember keeps the pose of the last step, which SolveNodes
 * blends with the present one.
 */
#include "engine/render/model_view.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/draw_list.h"
#include "engine/render/model_builder.h"

DESCRIBE(ModelView) {
  type.Base<View>();
  type.MakesObject();
  FIELDS(model, swaps, isWorn);
}

namespace {
mat4 MatrixOf(vec3 at, vec3 turn, vec3 scale) {
  return glm::translate(mat4(1), at) * glm::mat4_cast(FromEuler(turn)) * glm::scale(mat4(1), scale);
}
}  // namespace

std::vector<mat4> TurnNodes(const Mesh& mesh, double time, const std::function<mat4(std::string_view)>& pose) {
  if (mesh.nodes.size() < 2) return {};
  std::vector<mat4> nodes(mesh.nodes.size(), mat4(1));
  // A node turns about its own place and then follows its parent, so parents must stand before
  // their children in the mesh. Node 0 stays unturned.
  for (size_t i = 1; i < nodes.size(); ++i) {
    const MeshNode& node = mesh.nodes[i];
    // Wrapped in doubles, as a float would lose the small angles after a long time: 90 degrees a
    // second at 5 s is 450, hence 90.
    vec3 spun = vec3(glm::mod(glm::dvec3(node.spin) * time, glm::dvec3(360)));
    mat4 turned = glm::mat4_cast(FromEuler(spun));
    if (pose) turned = pose(node.name) * turned;
    nodes[i] = nodes[size_t(node.parent)] * node.place * turned * glm::inverse(node.place);
  }
  return nodes;
}

ModelView::Part& ModelView::GetPart(std::string_view name) {
  for (Part& p : parts_)
    if (p.name == name) return p;
  // A new part may move the vector's memory, so references got earlier don't outlive this.
  return parts_.emplace_back(Part{std::string(name)});
}

bool ModelView::HasPart(std::string_view name) const { return LoadMesh(model, swaps)->FindNode(name) > 0; }

Bounds ModelView::GetBounds() const { return LoadMesh(model, swaps)->bounds.Moved(object->ToWorld()); }

void ModelView::Remember() {
  View::Remember();
  before_.reset();
  if (auto* source = object->GetInParents<PoseSource>()) before_ = source->GetPose();
}

std::vector<mat4> ModelView::SolveNodes(const Mesh& mesh, const DrawList& list) const {
  Pose pose;
  if (auto* source = mesh.nodes.size() > 1 ? object->GetInParents<PoseSource>() : nullptr)
    pose = before_ ? Blend(*before_, source->GetPose(), list.blend) : source->GetPose();
  return TurnNodes(mesh, list.time, [&](std::string_view name) {
    mat4 turned(1);
    for (const Pose::Node& n : pose.nodes)
      if (n.name == name) turned = MatrixOf(n.at, n.turn, n.scale);
    // These come on top of the pose. Scale 0 hides a part together with its children, whose
    // matrices build on its own.
    for (const Part& p : parts_)
      if (p.name == name) turned = turned * MatrixOf(p.at, p.turn, p.visible ? p.scale : vec3(0));
    return turned;
  });
}

void ModelView::Draw(DrawList& list) {
  DrawList::Body body;
  body.mesh = LoadMesh(model, swaps);
  if (body.mesh->IsEmpty()) return;
  body.place = ShownPlace(list);
  body.nodes = SolveNodes(*body.mesh, list);
  body.look = GetLook();
  body.owner = this;
  body.isFigure = isWorn && !body.nodes.empty();
  DrawLights(list, body);
  list.bodies.push_back(std::move(body));
}
