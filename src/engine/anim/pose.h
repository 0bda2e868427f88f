#pragma once
#include "engine/standard.h"

// Where a gladiator's body is, in the terms in which clips are written. Places count from the standing body, angles are
// degrees (pitch, yaw, roll). Drawing finds the joints between. Other models are posed through the names of their
// nodes.
struct Pose {
  struct Hand {
    vec3 at{0};            // in the space of the chest: hands follow the torso
    vec3 aim{0, 0.3f, 1};  // where the weapon points
    vec3 face{0, 0, 1};    // where its broad side looks
  };
  struct Foot {
    vec3 at{0};  // on the floor
    float yaw = 0;
    float pitch = 0;
  };
  struct Node {
    std::string name;
    vec3 at{0};  // moved by that much
    vec3 turn{0};
    vec3 scale{1};
  };

  vec3 hip{0};  // moved by that much
  vec3 hipTurn{0};
  vec3 spine{0};
  vec3 head{0};
  Hand rightHand{{0.62f, 1.45f, 0.12f}};
  Hand leftHand{{-0.62f, 1.45f, 0.12f}};
  Foot rightFoot{{0.27f, 0, 0}, 12};
  Foot leftFoot{{-0.27f, 0, 0}, -12};
  float grip = 0;  // the left hand is that far up on the right hand's weapon,
  float hold = 0;  // as far as it holds it: 0 not at all, 1 firmly
  std::vector<Node> nodes;

  Node& GetNode(std::string_view name);
};

Pose Blend(const Pose& from, const Pose& to, float share);

// A component that says how the models of its object stand: the animator, or a still pose.
class PoseSource {
 public:
  virtual ~PoseSource() = default;
  virtual const Pose& GetPose() const = 0;
};

// What one key of a clip says. It changes only the numbers that it gives, so a clip's poses are made by applying its
// keys in order, beginning with the stance of whoever plays it.
class PoseKey {
 public:
  // One attribute of the key: hip, spine, head, rhand, lhand, rfoot, lfoot, grip; or Lid.at, Lid.turn, Lid.scale for
  // the node "Lid" of a model. False, with the reason, for anything else.
  bool Read(std::string_view channel, std::string_view numbers, std::string* error = nullptr);
  void ApplyTo(Pose& pose) const;
  bool IsEmpty() const { return changes_.empty(); }

 private:
  struct Change {
    int channel;
    std::string node;
    std::vector<float> numbers;
  };
  std::vector<Change> changes_;
};
