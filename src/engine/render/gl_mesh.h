#pragma once
#include "engine/render/gl.h"
#include "engine/render/mesh.h"

// A mesh on the graphics card.
class GlMesh {
 public:
  // Coarse: all, with near corners joined. Lively: only what hops or sways.
  enum Kind { Matte = 1, Shiny = 2, Both = 3, Coarse = 4, Lively = 8 };
  explicit GlMesh(const Mesh& mesh);
  void Draw(Kind kind) const;
  // Only these of its parts.
  void Draw(Kind kind, const std::vector<const MeshPart*>& parts) const;
  // With the ways out of its mesh in place of normals.
  void DrawShell(const Mesh& mesh) const;

 private:
  gl::Array array_;
  gl::Buffer vertices_, indices_;  // matte triangles, shiny ones, coarse, then lively
  mutable gl::Array shell_;        // made when it is first drawn
  mutable gl::Buffer waysOut_;
  size_t matte_, shiny_, coarse_, lively_;
};

// Meshes that have been drawn; each goes when nobody else holds it any more.
class GlMeshes {
 public:
  const GlMesh& Get(const std::shared_ptr<const Mesh>& mesh);
  void Sweep();

 private:
  struct Entry {
    std::weak_ptr<const Mesh> source;
    GlMesh drawn;
  };
  std::unordered_map<const Mesh*, Entry> meshes_;
};
