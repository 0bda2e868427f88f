#pragma once
#include "engine/render/draw_list.h"
#include "engine/render/gl_mesh.h"

// What stands in the light: the sun's shadows, and how much of the sky is hidden from above. What does not move is
// drawn once, and again when something is built, taken away, or the view leaves the ground that was drawn.
class Shadows {
 public:
  // The same for all of them.
  struct Programs {
    gl::Program depth, depthNodes, height, heightNodes, soften;
    Programs();
  };
  Shadows(int texels, const Programs& programs);

  // Also tells which bodies stand. Seen are corners of the space in which shadows can be seen; heights are known on a
  // square of that size around 0 0.
  void Update(DrawList& list, GlMeshes& meshes, vec3 sunFrom, const std::vector<vec3>& seen, float landSize,
              bool throws);

  int Texels() const { return texels_; }
  const mat4& ToSun() const { return toSun_; }
  float Texel() const { return 1.0f / float(texels_); }
  GLuint SunMap() const { return full_.depth; }
  GLuint HeightMap() const { return heights_[2]; }
  float HeightMapSize() const { return landSize_; }
  uint64_t HeightMapContent() const { return rooted_; }   // another number for others
  uint64_t StandingContent() const { return standing_; }  // the same for what stands and its shadows
  // Closed spaces that hold what moves, and all places where its shadow can fall.
  const Flats& Reach() const { return reach_; }

 private:
  struct Map {
    gl::Texture depth;
    gl::Frame frame;
  };
  struct Rectangle {
    int left, low, right, high;
  };
  struct Track {
    const void* mesh = nullptr;
    mat4 place{1};
    int pictures = 0;  // since it last moved
    uint64_t seen = 0;
    bool stands = false;
    bool isRooted = false;  // it has stood there, though it may sway now
    mat4 root{1};           // how it stood
  };
  Map MakeMap(bool compares) const;
  // Bodies stand or move by what they did in the last pictures.
  void Follow(const std::vector<DrawList::Body>& bodies);
  // Whether anything changed. Across is the picture's right.
  bool FitTo(const std::vector<vec3>& seen, vec3 sunFrom, vec3 across);
  void DrawBodies(const std::vector<const DrawList::Body*>& bodies, GlMeshes& meshes, const mat4& toPicture,
                  bool heights);
  void DrawHeights(const std::vector<const DrawList::Body*>& rooted, const DrawList& list, GlMeshes& meshes);
  void Restore(const Rectangle& part);
  std::optional<Rectangle> PartOf(const DrawList::Body& body) const;
  void AddReach(const DrawList::Body& body);

  int texels_;
  const Programs& programs_;
  Map still_, full_;
  gl::Texture heights_[3];
  gl::Renderbuffer heightDepth_;
  gl::Frame heightFrame_;
  gl::Array none_ = gl::MakeArray();

  Flats reach_;
  mat4 turn_{1}, toSun_{1};
  Bounds fitted_;  // in the sun's space
  vec3 sunFrom_{0};
  float landSize_ = 0;
  uint64_t standing_ = 0, rooted_ = 0, pictures_ = 0;
  std::unordered_map<const void*, Track> tracks_;
  std::vector<Rectangle> covered_;  // by what moved in the last picture
};
