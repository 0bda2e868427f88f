#include "engine/render/mesh.h"

uint32_t Vertex::Pack(vec3 normal) {
  uint32_t packed = 0;
  for (int axis = 0; axis < 3; ++axis)
    packed |= (uint32_t(int(std::round(glm::clamp(normal[axis], -1.0f, 1.0f) * 511))) & 1023) << axis * 10;
  return packed;
}

int Mesh::FindNode(std::string_view name) const {
  for (size_t i = 0; i < nodes.size(); ++i)
    if (nodes[i].name == name) return int(i);
  return -1;
}
