#pragma once
#include "engine/render/mesh.h"
#include "engine/render/view.h"

// What grows in the city on green land where nobody has built.
class CityMeadow : public View {
 public:
  std::string plants;  // models, some more often than others
  float density = 1;   // plants to a square
  DESCRIBED_CLASS(CityMeadow)

 protected:
  void OnStart() override;
  void Draw(DrawList& list) override;

 private:
  struct Plant {
    glm::ivec2 square;
    size_t from, to;  // its triangles
  };
  static bool IsFree(glm::ivec2 square);
  void Plan();  // when it is first drawn
  void HandleOnChanged() { shown_ = nullptr; }
  std::shared_ptr<const Mesh> MakeMesh() const;

  Mesh all_;
  std::vector<Plant> planted_;
  std::shared_ptr<const Mesh> shown_;
};
