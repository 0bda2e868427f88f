#pragma once
#include "engine/render/mesh.h"
#include "engine/render/model_builder.h"
#include "engine/render/view.h"

// Small things on the ground of the city, each shown while nobody has built on its square.
class FreeGroundView : public View {
 public:
  DESCRIBED_CLASS(FreeGroundView)

 protected:
  void OnStart() override;
  void Draw(DrawList& list) override;
  virtual void Plan() {}  // when it is first drawn: adds all that could stand here
  virtual bool IsShown(glm::ivec2 square) const = 0;
  void Add(const ModelFile& model, const ModelBuilder::Place& place);

 private:
  // How much of everything there was before a thing was added, and after.
  struct Amount {
    size_t matte, shiny, glows;
  };
  struct Thing {
    glm::ivec2 square;
    Amount from, to;
  };
  Amount Added() const { return {all_.matte.size(), all_.shiny.size(), all_.glows.size()}; }
  void HandleOnChanged() { shown_ = nullptr; }
  std::shared_ptr<const Mesh> MakeMesh() const;

  Mesh all_;
  ModelBuilder builder_{all_};
  std::vector<Thing> things_;
  std::shared_ptr<const Mesh> shown_;
};
