/*
 * Uploads a mesh once and then draws chosen stretches of it. The constructor lays four runs of
 * indices end to end in one buffer, and the Draw calls only work out where to start and how many
 * to take. The shell has a vertex array of its own that shares vertices and indices but reads
 * other normals. GlMeshes keeps uploaded meshes by address, and Sweep drops those whose source has
 * gone.
 */
#include "engine/render/gl_mesh.h"

#include <cstddef>

namespace {
constexpr float JOINED = 0.06f;  // units, which no shadow shows

// Corners are joined by rounding to a grid, not by their distance: x of 0.10 and 0.14 both round
// to 2 and join, while 0.08 rounds to 1 and stays apart. The node is part of the key, so corners
// of different nodes never join.
std::vector<uint32_t> JoinCorners(const Mesh& mesh, const std::vector<uint32_t>& all) {
  std::map<std::array<int, 4>, uint32_t> cells;
  std::vector<uint32_t> joined, out;
  for (const Vertex& v : mesh.vertices) {
    glm::ivec3 at = glm::round(v.at / JOINED);
    // The size of joined is the index of this vertex, and it is kept only if the cell is new. So
    // the first vertex in a cell stands for the later ones.
    joined.push_back(cells.try_emplace({at.x, at.y, at.z, v.node}, uint32_t(joined.size())).first->second);
  }
  for (size_t i = 0; i + 2 < all.size(); i += 3) {
    uint32_t a = joined[all[i]], b = joined[all[i + 1]], c = joined[all[i + 2]];
    // A triangle with two corners in one cell has shrunk to a line or a point.
    if (a != b && b != c && c != a) out.insert(out.end(), {a, b, c});
  }
  return out;
}

// A body hops or sways as a whole, so one corner tells.
std::vector<uint32_t> LivelyOf(const Mesh& mesh, const std::vector<uint32_t>& all) {
  std::vector<uint32_t> lively;
  for (size_t i = 0; i + 2 < all.size(); i += 3)
    if (mesh.vertices[all[i]].lively) lively.insert(lively.end(), {all[i], all[i + 1], all[i + 2]});
  return lively;
}

template <class T>
void Fill(GLenum target, GLuint buffer, const std::vector<T>& list) {
  // The buffer stays bound, as the attribute pointers set next need it. A vertex array remembers
  // its index buffer, so it must be bound before that is filled.
  glBindBuffer(target, buffer);
  glBufferData(target, GLsizeiptr(list.size() * sizeof(T)), list.data(), GL_STATIC_DRAW);
}

// Of the buffer that is bound. What shaders call them stands in shaders.cpp.
void PlaceAndNode() {
  auto place = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
  glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex), place(offsetof(Vertex, at)));
  glVertexAttribPointer(3, 4, GL_UNSIGNED_BYTE, GL_FALSE, sizeof(Vertex), place(offsetof(Vertex, glow)));
}
}  // namespace

GlMesh::GlMesh(const Mesh& mesh)
    : array_(gl::MakeArray()),
      vertices_(gl::MakeBuffer()),
      indices_(gl::MakeBuffer()),
      matte_(mesh.matte.size()),
      shiny_(mesh.shiny.size()) {
  std::vector<uint32_t> all = mesh.matte;
  all.insert(all.end(), mesh.shiny.begin(), mesh.shiny.end());
  std::vector<uint32_t> coarse;
  // A mesh with parts gets no coarse run, and drawing it as Coarse draws nothing.
  if (mesh.parts.empty()) coarse = JoinCorners(mesh, all);
  coarse_ = coarse.size();
  std::vector<uint32_t> lively = mesh.isLively ? LivelyOf(mesh, all) : std::vector<uint32_t>();
  lively_ = lively.size();
  all.insert(all.end(), coarse.begin(), coarse.end());
  all.insert(all.end(), lively.begin(), lively.end());
  glBindVertexArray(array_);
  Fill(GL_ARRAY_BUFFER, vertices_, mesh.vertices);
  Fill(GL_ELEMENT_ARRAY_BUFFER, indices_, all);
  PlaceAndNode();
  auto place = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
  glVertexAttribPointer(1, 4, GL_INT_2_10_10_10_REV, GL_TRUE, sizeof(Vertex), place(offsetof(Vertex, normal)));
  glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), place(offsetof(Vertex, colour)));
  for (GLuint i = 0; i < 4; ++i) glEnableVertexAttribArray(i);
}

// The mesh must be the one this was made from, since its ways out are matched to the vertices by
// index. It is read on the first call only.
void GlMesh::DrawShell(const Mesh& mesh) const {
  if (!shell_) {
    shell_ = gl::MakeArray();
    waysOut_ = gl::MakeBuffer();
    glBindVertexArray(shell_);
    glBindBuffer(GL_ARRAY_BUFFER, vertices_);
    // An attribute keeps the buffer that is bound when its pointer is set, so this must come
    // before waysOut_ is bound.
    PlaceAndNode();
    Fill(GL_ARRAY_BUFFER, waysOut_, mesh.WaysOut());
    glVertexAttribPointer(1, 4, GL_INT_2_10_10_10_REV, GL_TRUE, 0, nullptr);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_);
    for (GLuint i : {0, 1, 3}) glEnableVertexAttribArray(i);
  }
  glBindVertexArray(shell_);
  glDrawElements(GL_TRIANGLES, GLsizei(matte_ + shiny_), GL_UNSIGNED_INT, nullptr);
}

void GlMesh::Draw(Kind kind) const {
  // With 300 matte and 60 shiny indices, Shiny starts at 300, which is byte 1200, and Both takes
  // 360 from 0. Coarse and Lively share no bit with these, so their count is 0 until set below.
  size_t from = kind == Shiny ? matte_ : 0, count = (kind & Matte ? matte_ : 0) + (kind & Shiny ? shiny_ : 0);
  if (kind == Coarse) from = matte_ + shiny_, count = coarse_;
  if (kind == Lively) from = matte_ + shiny_ + coarse_, count = lively_;
  if (count == 0) return;
  glBindVertexArray(array_);
  glDrawElements(GL_TRIANGLES, GLsizei(count), GL_UNSIGNED_INT, reinterpret_cast<const void*>(from * 4));
}

void GlMesh::Draw(Kind kind, const std::vector<const MeshPart*>& parts) const {
  std::vector<GLsizei> counts;
  std::vector<const void*> starts;
  auto add = [&](size_t from, size_t count) {
    if (count == 0) return;
    counts.push_back(GLsizei(count));
    starts.push_back(reinterpret_cast<const void*>(from * 4));
  };
  for (const MeshPart* p : parts) {
    if (kind & Matte) add(p->matteFrom, p->matteCount);
    // Parts count their shiny indices from the start of the shiny run. Coarse and Lively add
    // nothing here.
    if (kind & Shiny) add(matte_ + p->shinyFrom, p->shinyCount);
  }
  if (counts.empty()) return;
  glBindVertexArray(array_);
  glMultiDrawElements(GL_TRIANGLES, counts.data(), GL_UNSIGNED_INT, starts.data(), GLsizei(counts.size()));
}

// Uploads on first use, so a context must be current. The reference holds until its entry is
// erased; other meshes coming in do not move it.
const GlMesh& GlMeshes::Get(const std::shared_ptr<const Mesh>& mesh) {
  auto known = meshes_.find(mesh.get());
  if (known != meshes_.end() && !known->second.source.expired()) return known->second.drawn;
  if (known != meshes_.end()) meshes_.erase(known);  // another mesh stood at the same place in memory
  return meshes_.emplace(mesh.get(), Entry{mesh, GlMesh(*mesh)}).first->second.drawn;
}

void GlMeshes::Sweep() {
  std::erase_if(meshes_, [](const auto& entry) { return entry.second.source.expired(); });
}
