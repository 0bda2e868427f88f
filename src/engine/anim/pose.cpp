/*
 * Maps the channel names of clip files to the floats of a pose, writes keys into poses and blends
 * two poses. The List overloads flatten a part into pointers to its floats, in the order in which
 * a file gives its numbers. PoseKey::Read looks a name up in BODY or NODE and stores the index
 * with the numbers; ApplyTo later uses that index to find the same places in the pose at hand.
 */
#include "engine/anim/pose.h"

#include "engine/base/numbers.h"

namespace {
using Places = std::vector<float*>;

void List(Places& to, float& f) { to.push_back(&f); }
void List(Places& to, vec3& v) { to.insert(to.end(), {&v.x, &v.y, &v.z}); }
void List(Places& to, Pose::Hand& h) { List(to, h.at), List(to, h.aim), List(to, h.face); }
void List(Places& to, Pose::Foot& f) { List(to, f.at), List(to, f.yaw), List(to, f.pitch); }
// The pointers lead into the parts given, so they are good only while the pose stays put and its
// nodes do not grow.
template <class... Parts>
Places ListAll(Parts&... parts) {
  Places places;
  (List(places, parts), ...);
  return places;
}

struct BodyChannel {
  const char* name;
  Places (*places)(Pose&);
};
const BodyChannel BODY[] = {
    {"hip", [](Pose& p) { return ListAll(p.hip, p.hipTurn); }}, {"spine", [](Pose& p) { return ListAll(p.spine); }},
    {"head", [](Pose& p) { return ListAll(p.head); }},          {"rhand", [](Pose& p) { return ListAll(p.rightHand); }},
    {"lhand", [](Pose& p) { return ListAll(p.leftHand); }},     {"rfoot", [](Pose& p) { return ListAll(p.rightFoot); }},
    {"lfoot", [](Pose& p) { return ListAll(p.leftFoot); }},     {"grip", [](Pose& p) { return ListAll(p.grip); }},
};
struct NodeChannel {
  const char* name;
  vec3 Pose::Node::*value;
};
const NodeChannel NODE[] = {{"at", &Pose::Node::at}, {"turn", &Pose::Node::turn}, {"scale", &Pose::Node::scale}};

template <class Table>
int Find(const Table& table, std::string_view name) {
  for (size_t i = 0; i < std::size(table); ++i)
    if (name == table[i].name) return int(i);
  return -1;
}

Pose::Hand Blend(const Pose::Hand& a, const Pose::Hand& b, float u) {
  return {glm::mix(a.at, b.at, u), glm::mix(a.aim, b.aim, u), glm::mix(a.face, b.face, u)};
}
Pose::Foot Blend(const Pose::Foot& a, const Pose::Foot& b, float u) {
  return {glm::mix(a.at, b.at, u), glm::mix(a.yaw, b.yaw, u), glm::mix(a.pitch, b.pitch, u)};
}
}  // namespace

// A missing node is added at rest. That may move the others in memory, so a reference from an
// earlier call must not be kept.
Pose::Node& Pose::GetNode(std::string_view name) {
  for (Node& n : nodes)
    if (n.name == name) return n;
  return nodes.emplace_back(Node{std::string(name)});
}

Pose Blend(const Pose& a, const Pose& b, float u) {
  Pose p;
  p.hip = glm::mix(a.hip, b.hip, u);
  // The short way, so that a body may spin and stand as before.
  for (int i = 0; i < 3; ++i) p.hipTurn[i] = a.hipTurn[i] + std::remainder(b.hipTurn[i] - a.hipTurn[i], 360.0f) * u;
  p.spine = glm::mix(a.spine, b.spine, u);
  p.head = glm::mix(a.head, b.head, u);
  p.rightHand = Blend(a.rightHand, b.rightHand, u);
  p.leftHand = Blend(a.leftHand, b.leftHand, u);
  p.rightFoot = Blend(a.rightFoot, b.rightFoot, u);
  p.leftFoot = Blend(a.leftFoot, b.leftFoot, u);
  // A hand that lets go keeps its place on the weapon while the hold fades.
  p.hold = glm::mix(a.hold, b.hold, u);
  // Each grip counts by its hold, so a free hand's 0 does not pull. From grip .4 held to grip 0
  // not held, halfway: .2 / .5 is still .4.
  p.grip = p.hold > 0 ? glm::mix(a.grip * a.hold, b.grip * b.hold, u) / p.hold : 0;
  if (a.nodes.empty() && b.nodes.empty()) return p;
  // Gathers the nodes of both poses: those of b first, then those that only a has, which blend
  // towards rest.
  Pose target = b;
  for (const Pose::Node& n : a.nodes) target.GetNode(n.name);
  for (const Pose::Node& to : target.nodes) {
    auto from = std::find_if(a.nodes.begin(), a.nodes.end(), [&](auto& n) { return n.name == to.name; });
    const Pose::Node rest;
    const Pose::Node& n = from == a.nodes.end() ? rest : *from;
    p.nodes.push_back(
        {to.name, glm::mix(n.at, to.at, u), glm::mix(n.turn, to.turn, u), glm::mix(n.scale, to.scale, u)});
  }
  return p;
}

bool PoseKey::Read(std::string_view channel, std::string_view numbers, std::string* error) {
  auto fail = [&](std::string reason) {
    if (error) *error = std::move(reason);
    return false;
  };
  Change change;
  // A node channel is one vec3. For a body channel the places in a throwaway pose are counted: 6
  // for hip, 9 for a hand, 5 for a foot.
  size_t most = 3;
  if (size_t dot = channel.find('.'); dot != std::string_view::npos) {
    change.node = channel.substr(0, dot);
    change.channel = Find(NODE, channel.substr(dot + 1));
  } else if ((change.channel = Find(BODY, channel)) >= 0) {
    Pose probe;
    most = BODY[change.channel].places(probe).size();
  }
  if (change.channel < 0) return fail("unknown channel \"" + std::string(channel) + "\"");
  auto read = ReadNumbers(numbers);
  if (!read || read->empty() || read->size() > most)
    return fail(std::string(channel) + " needs 1 to " + std::to_string(most) + " numbers, not \"" +
                std::string(numbers) + "\"");
  change.numbers = std::move(*read);
  changes_.push_back(std::move(change));
  return true;
}

void PoseKey::ApplyTo(Pose& pose) const {
  for (const Change& c : changes_) {
    Places places =
        c.node.empty() ? BODY[c.channel].places(pose) : ListAll(pose.GetNode(c.node).*NODE[c.channel].value);
    // Numbers left out keep what the pose had: an rhand of three moves the hand but does not turn
    // the weapon.
    for (size_t i = 0; i < c.numbers.size(); ++i) *places[i] = c.numbers[i];
  }
  pose.hold = pose.grip != 0;
}
