/*
 * Checks generated geometry by measuring it: closed bodies by their volume and unmatched edges,
 * roofs by looking down on them from above. The model tests then load the game's real files
 * through LoadMesh and watch the log and the sharing of meshes. The pose tests solve a Pose into
 * bone matrices and measure where the joints end up. Random input comes from fixed seeds, so a
 * failure can be repeated.
 */
#include "engine/render/solid.h"

#include "engine/anim/pose.h"
#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/render/model_builder.h"
#include "engine/render/skeleton.h"

namespace {
// Adds up the signed tetrahedra between the origin and each triangle; a triple product is six
// times such a volume. Parts outside the body cancel, so the origin may lie anywhere. Triangles
// that face inwards count as negative, which is why the volume also proves the winding.
float Volume(const Solid& solid) {
  float six = 0;
  for (size_t i = 0; i < solid.triangles.size(); i += 3) {
    auto at = [&](size_t k) { return solid.corners[solid.triangles[i + k]].at; };
    six += glm::dot(at(0), glm::cross(at(1), at(2)));
  }
  return six / 6;
}

// Every edge of a closed body is walked once in each direction.
int OpenEdges(const Solid& solid) {
  // Corners are compared by place, rounded to 1/2000 of a unit, and not by index, since one place
  // may have several corners with different normals.
  std::map<std::array<int, 6>, int> edges;
  auto key = [](vec3 a, vec3 b) {
    glm::ivec3 p = glm::round(a * 2000.0f), q = glm::round(b * 2000.0f);
    return std::array{p.x, p.y, p.z, q.x, q.y, q.z};
  };
  for (size_t i = 0; i < solid.triangles.size(); i += 3)
    for (size_t k = 0; k < 3; ++k) {
      vec3 a = solid.corners[solid.triangles[i + k]].at, b = solid.corners[solid.triangles[i + (k + 1) % 3]].at;
      // The neighbour walks the same edge the other way and brings both entries back to 0. An edge
      // without a neighbour leaves +1 and -1, and counting only the positive ones reports it once.
      ++edges[key(a, b)];
      --edges[key(b, a)];
    }
  return int(std::count_if(edges.begin(), edges.end(), [](auto& e) { return e.second > 0; }));
}

TEST(SolidTest, BodiesAreClosedAndLookOutwards) {
  std::vector<vec2> star = {{0, 2},  {0.5f, 0.5f},   {2, 0},  {0.5f, -0.5f},
                            {0, -2}, {-0.5f, -0.5f}, {-2, 0}, {-0.5f, 0.5f}};
  struct Case {
    const char* name;
    Solid solid;
    float volume;
  };
  // The volumes follow from plain formulas, less what bevels and flat facets take away. The tent
  // is half of the 24 of its box and the pyramid a third. The wedge narrows from 2 to 1, so 1.5 *
  // 3 * 4 = 18 before its bevel. Four flat sides around radius 1 make a square of area 2. The star
  // covers 4, times 0.4 is 1.6 before its edge is cut.
  for (const Case& c : std::vector<Case>{
           {"box", Make(BoxShape{{2, 3, 4}}), 24},
           {"bevelled box", Make(BoxShape{{2, 3, 4}, {1, 1}, {0, 0}, 0.1f}), 23.5f},
           {"leaning wedge", Make(BoxShape{{2, 3, 4}, {0.5f, 1}, {1, 0}, 0.05f}), 17.8f},
           {"tent", Make(BoxShape{{2, 3, 4}, {0, 1}}), 12},
           {"pyramid", Make(BoxShape{{2, 3, 4}, {0, 0}}), 8},
           {"cylinder", Make(LatheShape{{{1, 0}, {1, 2}}, 48, 0.02f}), 6.26f},
           {"cone", Make(LatheShape{{{1, 0}, {0, 3}}, 48}), 3.13f},
           {"flat sides", Make(LatheShape{{{1, 0}, {1, 1}}, 4, 0, 1, true}), 2},
           {"vase", Make(LatheShape{{{0.5f, 0}, {1, 1}, {0.3f, 1.5f}, {0.5f, 2}}, 32, 0.02f}), 2.77f},
           {"ball", Make(BallShape{{2, 2, 2}, 48}), 4.15f},
           {"dome", Make(BallShape{{2, 2, 2}, 48, {0.5f, 1}}), 2.08f},
           {"slab", Make(SlabShape{{{0, 0}, {0, 2}, {3, 2}, {3, 0}}, 0.5f}), 3},
           {"star with an edge", Make(SlabShape{star, 0.4f, {0.1f, 0.1f}}), 1.48f},
           {"rounded slab", Make(SlabShape{{{0, 0}, {3, 0}, {3, 2}, {0, 2}}, 0.5f, {0.02f, 0.02f}, 0.5f}), 2.87f},
       }) {
    EXPECT_EQ(OpenEdges(c.solid), 0) << c.name;
    EXPECT_NEAR(Volume(c.solid), c.volume, c.volume * 0.02f) << c.name;
    // Roughening has to move all corners of one place alike, or the faces would part there.
    Solid rough = c.solid;
    rough.Roughen(0.03f, 5);
    EXPECT_EQ(OpenEdges(rough), 0) << c.name << " with rough corners";
  }
}

// An outline is such a shell: where it had gaps, the figure would look torn.
TEST(SolidTest, TheShellAroundSharpEdgesIsWhole) {
  Solid box = Make(BoxShape{{2, 3, 4}});
  Mesh mesh;
  for (auto& corner : box.corners) mesh.vertices.push_back({.at = corner.at, .normal = Vertex::Pack(corner.normal)});
  std::vector<uint32_t> ways = mesh.WaysOut();
  // Corners pushed along their own face's normal would tear the box open at its edges. With the
  // shared ways each side moves out by half a unit, so 2 x 3 x 4 grows to 3 x 4 x 5.
  for (size_t i = 0; i < ways.size(); ++i) box.corners[i].at += Vertex::Unpack(ways[i]);
  EXPECT_EQ(OpenEdges(box), 0);
  EXPECT_NEAR(Volume(box), 3 * 4 * 5, 0.5f);
}

TEST(SolidTest, RoofsShowTheirTilesToTheSky) {
  Random random(3);
  for (float ridge : {0.0f, 0.4f, 1.0f}) {
    Solid roof = Make(RoofShape{{5, 4}, 1.5f, ridge}, random);
    // The places lie within the 5 x 4 ground plan, on different slopes and in the very middle.
    for (vec2 at : {vec2(0.1f, 1.2f), vec2(2.3f, 0.1f), vec2(-1, -1.7f), vec2(0, 0)}) {
      // The uppermost triangle over this place.
      float top = -1, up = 0;
      for (size_t i = 0; i < roof.triangles.size(); i += 3) {
        vec3 a = roof.corners[roof.triangles[i]].at, b = roof.corners[roof.triangles[i + 1]].at,
             c = roof.corners[roof.triangles[i + 2]].at;
        vec3 n = glm::cross(b - a, c - a);
        // An upright triangle covers no ground, and the next line would divide by almost 0.
        if (std::abs(n.y) < 1e-6f) continue;
        // The plane through a with normal n, solved for the height at this place.
        float y = a.y - (n.x * (at.x - a.x) + n.z * (at.y - a.z)) / n.y;
        vec3 p(at.x, y, at.y);
        // The point must lie on the inner side of all three edges. Comparing with n makes this
        // work for triangles that face down too, so that those are found and can fail the test.
        auto inside = [&](vec3 from, vec3 to) { return glm::dot(glm::cross(to - from, p - from), n) >= -1e-5f; };
        // Only the highest hit counts. If there is none, top stays at -1 and the first check
        // reports a hole.
        if (inside(a, b) && inside(b, c) && inside(c, a) && y > top) top = y, up = n.y;
      }
      EXPECT_GT(top, 0) << "a hole in a roof with ridge " << ridge;
      EXPECT_GT(up, 0) << "a tile that looks down";
    }
  }
}

TEST(ModelTest, EveryModelOfTheGameCanBeBuilt) {
  Log::Capture log;
  for (const std::string& path : Assets::List("models", "xml")) {
    // The palette lies among the models but is not one.
    if (path == "models/palette") continue;
    // LoadMesh wants the name without the seven letters of "models/".
    std::string name = path.substr(7);
    auto mesh = LoadMesh(name);
    EXPECT_FALSE(mesh->IsEmpty()) << name;
    EXPECT_LT(mesh->Triangles(), 40000) << name;
  }
  // Loading may succeed and still complain, so any line in the log is a failure.
  for (auto& line : log.Lines()) ADD_FAILURE() << line.text;
}

TEST(ModelTest, ColoursAreSwappedThroughAllParts) {
  auto house = LoadMesh("buildings/Forge_1"), snowy = LoadMesh("buildings/Forge_1", "slate:cloud");
  ASSERT_EQ(house->vertices.size(), snowy->vertices.size());
  auto light = [](const Mesh& m) {
    double sum = 0;
    for (auto& v : m.vertices) sum += v.colour[0] + v.colour[1] + v.colour[2];
    return sum;
  };
  // The swap changes colours only: the number of vertices stays, while the sum of their channels
  // must rise by more than 5 %.
  EXPECT_GT(light(*snowy), light(*house) * 1.05);
  EXPECT_EQ(LoadMesh("buildings/Forge_1"), house) << "the same wish gives the same mesh";
}

// A player who never closes the game meets ever more gladiators, and each cape has its wearer's colours.
TEST(ModelTest, ColoursThatNobodyWearsAnyMoreAreForgotten) {
  constexpr int MANY = 900;  // of what is kept, twice as many and some more
  // Weak pointers do not keep a mesh alive, so they show whether the cache still does. The first
  // mesh is never asked for again, the second in each round.
  std::weak_ptr<const Mesh> left = LoadMesh("parts/cape", "tunic:#000001"), worn = LoadMesh("parts/cape");
  for (int i = 0; i < MANY; ++i) {
    // Six digits read as a colour, and each round has another one, so each asks for a new mesh.
    LoadMesh("parts/cape", "tunic:#" + std::to_string(100000 + i));
    LoadMesh("parts/cape");
  }
  EXPECT_TRUE(left.expired());
  EXPECT_FALSE(worn.expired());
}

class PoseSolverTest : public testing::Test {
 protected:
  vec3 At(const Skeleton::Matrices& bones, const char* bone) const {
    int i = Skeleton::Find(bone);
    // The joint's place at rest, carried along by the matrix of its bone.
    return vec3(bones[size_t(i)] * vec4(Skeleton::Bones()[size_t(i)].joint, 1));
  }
};

TEST_F(PoseSolverTest, HandsAndFeetArriveAndBonesKeepTheirLength) {
  Pose pose;
  pose.hip = {0, -0.2f, 0.1f};
  pose.spine = {10, 20, 0};
  pose.rightHand.at = {0.9f, 1.9f, 0.5f};
  // The arm cannot get there, yet its bones must not stretch; the lengths below check that.
  pose.leftHand.at = {-5, 9, 5};  // far out of reach
  pose.rightFoot.at = {0.4f, 0.1f, -0.3f};
  auto bones = Skeleton::Solve(pose);
  // The joint of the foot sits 0.18 above the place asked for: 0.1 + 0.18 = 0.28.
  EXPECT_LT(glm::distance(At(bones, "R_Foot"), vec3(0.4f, 0.28f, -0.3f)), 1e-3f);
  struct Limb {
    const char *from, *to;
    float length;
  };
  for (const Limb& l : {Limb{"R_Arm", "R_Forearm", 0.54f},
                        {"R_Forearm", "R_Hand", 0.52f},
                        {"L_Arm", "L_Forearm", 0.54f},
                        {"L_Forearm", "L_Hand", 0.52f},
                        {"R_Thigh", "R_Shin", 0.64f},
                        {"R_Shin", "R_Foot", 0.64f}})
    EXPECT_NEAR(glm::distance(At(bones, l.from), At(bones, l.to)), l.length, 2e-3f) << l.from;
  // A determinant of 1 means that no bone is scaled or mirrored.
  for (auto& m : bones) EXPECT_NEAR(glm::determinant(glm::mat3(m)), 1, 1e-3f);
}

TEST_F(PoseSolverTest, TheLeftHandTakesHoldOfTheWeapon) {
  Pose pose;
  pose.rightHand = {{0.3f, 1.6f, 0.5f}, {-0.4f, 0.9f, 0.1f}};
  pose.grip = 0.6f;
  pose.hold = 1;
  auto bones = Skeleton::Solve(pose);
  vec3 along = glm::normalize(vec3(-0.4f, 0.9f, 0.1f));
  // The left hand belongs 0.6 along the weapon from the right one. The direction was not given at
  // unit length, hence the normalizing above.
  EXPECT_LT(glm::distance(At(bones, "L_Hand"), At(bones, "R_Hand") + along * 0.6f), 5e-3f);
}

TEST_F(PoseSolverTest, NoPoseBreaksTheBody) {
  Random random(4);
  for (int i = 0; i < 3000; ++i) {
    Pose pose;
    auto any = [&](float by) { return vec3(random.Range(-by, by), random.Range(-by, by), random.Range(-by, by)); };
    pose.hip = any(1), pose.hipTurn = any(180), pose.spine = any(90), pose.head = any(90);
    pose.rightHand = {any(3), any(1), any(1)};
    // Each third pose puts the hand at one fixed place and each fifth gives it a direction of
    // length 0, which cannot be normalized and could turn into NaN.
    pose.leftHand = {i % 3 ? any(3) : vec3(-0.56f, 2.44f, 0), i % 5 ? any(1) : vec3(0), vec3(0)};
    pose.rightFoot = {any(2), 50, 50};
    for (auto& m : Skeleton::Solve(pose))
      for (int k = 0; k < 16; ++k) ASSERT_TRUE(std::isfinite(m[k / 4][k % 4]));
  }
}
}  // namespace
