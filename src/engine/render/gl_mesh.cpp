#include "engine/render/gl_mesh.h"

#include <cstddef>

GlMesh::GlMesh(const Mesh& mesh)
    : array_(gl::MakeArray()),
      vertices_(gl::MakeBuffer()),
      indices_(gl::MakeBuffer()),
      matte_(mesh.matte.size()),
      shiny_(mesh.shiny.size()) {
  std::vector<uint32_t> all = mesh.matte;
  all.insert(all.end(), mesh.shiny.begin(), mesh.shiny.end());
  auto size = [](const auto& list) { return GLsizeiptr(list.size() * sizeof list[0]); };
  glBindVertexArray(array_);
  glBindBuffer(GL_ARRAY_BUFFER, vertices_);
  glBufferData(GL_ARRAY_BUFFER, size(mesh.vertices), mesh.vertices.data(), GL_STATIC_DRAW);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, size(all), all.data(), GL_STATIC_DRAW);
  auto place = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
  glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex), place(offsetof(Vertex, at)));
  glVertexAttribPointer(1, 4, GL_INT_2_10_10_10_REV, GL_TRUE, sizeof(Vertex), place(offsetof(Vertex, normal)));
  glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), place(offsetof(Vertex, colour)));
  glVertexAttribPointer(3, 4, GL_UNSIGNED_BYTE, GL_FALSE, sizeof(Vertex), place(offsetof(Vertex, glow)));
  for (GLuint i = 0; i < 4; ++i) glEnableVertexAttribArray(i);
}

void GlMesh::Draw(Kind kind) const {
  size_t from = kind == Shiny ? matte_ : 0, count = (kind & Matte ? matte_ : 0) + (kind & Shiny ? shiny_ : 0);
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
    if (kind & Shiny) add(matte_ + p->shinyFrom, p->shinyCount);
  }
  if (counts.empty()) return;
  glBindVertexArray(array_);
  glMultiDrawElements(GL_TRIANGLES, counts.data(), GL_UNSIGNED_INT, starts.data(), GLsizei(counts.size()));
}

const GlMesh& GlMeshes::Get(const std::shared_ptr<const Mesh>& mesh) {
  auto known = meshes_.find(mesh.get());
  if (known != meshes_.end() && !known->second.source.expired()) return known->second.drawn;
  if (known != meshes_.end()) meshes_.erase(known);  // another mesh stood at the same place in memory
  return meshes_.emplace(mesh.get(), Entry{mesh, GlMesh(*mesh)}).first->second.drawn;
}

void GlMeshes::Sweep() {
  std::erase_if(meshes_, [](const auto& entry) { return entry.second.source.expired(); });
}
