#pragma once
#include "engine/render/mesh.h"
#include "engine/render/model_file.h"

// Turns the elements of model files into one mesh.
class ModelBuilder {
 public:
  using Colours = std::map<std::string, ColourName, std::less<>>;
  // Where elements are built and with which colours.
  struct Place {
    mat4 at{1};
    Colours colours;
    ColourName colour{"stone"};
    int node = 0;  // a node of the model, or a bone of a figure
    float tone = 0;
    bool isMirrored = false;
    bool isBare = false;
    uint8_t hops = 0;   // another time for each copy
    vec3 heldAt{0};     // cloth that sways
    float looseAt = 0;  // so far from there; 0: it does not sway
  };

  // Figures are made of bones, other models of the nodes that their files name.
  explicit ModelBuilder(Mesh& mesh, bool isFigure = false);
  static constexpr const char* BARE_BODY = "parts/body";
  const ModelFile* bareBody = nullptr;  // that all outfits are worn over, in place of the usual one
  void Add(const ModelFile& file, const Place& place);
  void Add(const ModelElement& element, const Place& place);

  static Colours Resolve(const std::vector<ColourSwap>& swaps, const Colours& around, Random& random);

 private:
  void AddCopy(const ModelElement& element, const Place& around, int copy, bool isMirrored);
  void AddSolid(const ModelElement& element, const Place& place, Random& random);
  void Emit(const Solid& solid, const Finish& shade, float gradient, const Place& place);
  static ColourName Swapped(const Place& place);
  int AddNode(const ModelElement& element, const Place& place);
  void Spend(size_t amount);

  Mesh& mesh_;
  bool isFigure_;
  int depth_ = 0;
  size_t spent_ = 0;
};

// The mesh of a model's file with other colours, "roof:slate cloth:linen|crimson"; made once for each such pair. Empty
// where the file is missing or faulty.
std::shared_ptr<const Mesh> LoadMesh(const std::string& model, const std::string& swaps = "");

// A gladiator's body with what it wears and holds, by paths of models; what is empty is not there. A path may be
// followed by other colours for that thing alone: "items/sabre steel:gold".
struct FigureLook {
  std::string body = "fighters/plain";
  std::string right, left;  // in the hands
  std::string helmet, hair;
  std::string swaps;
  std::string form, beard;         // the bare body below the outfit; what grows in the face
  std::vector<std::string> marks;  // painted on the body: tattoos, wounds
  auto operator<=>(const FigureLook&) const = default;
};
std::shared_ptr<const Mesh> LoadMesh(const FigureLook& look);
