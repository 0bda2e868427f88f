#pragma once
#include "engine/anim/pose.h"
#include "engine/render/view.h"

struct Mesh;

// A model of assets/models. Its parts with names follow the animator of its object or above it, and whoever sets them
// here.
class ModelView : public View {
 public:
  std::string model;    // "buildings/Forge_1"
  std::string swaps;    // "roof:cloud team:crimson"
  bool isWorn = false;  // by a figure, and outlined like it; it has parts that move
  DESCRIBED_CLASS(ModelView)

  // A named part of the model, as it stands to its own place in it.
  struct Part {
    std::string name;
    vec3 at{0}, turn{0}, scale{1};
    bool visible = true;
  };
  Part& GetPart(std::string_view name);
  bool HasPart(std::string_view name) const;
  Bounds GetBounds() const override;

 protected:
  void Remember() override;
  void Draw(DrawList& list) override;

 private:
  std::vector<mat4> SolveNodes(const Mesh& mesh, const DrawList& list) const;
  std::vector<Part> parts_;
  std::optional<Pose> before_;  // a step ago
};

// Turns the parts of a mesh: those that always spin by the time, the others by what the call says of them.
std::vector<mat4> TurnNodes(const Mesh& mesh, double time,
                            const std::function<mat4(std::string_view node)>& pose = nullptr);
