#pragma once
#include <variant>

#include "engine/files/xml.h"
#include "engine/render/palette.h"
#include "engine/render/solid.h"

class ModelFile;

// "roof:slate cloth:linen|crimson": colours put in the place of others, one of several drawn for each copy.
struct ColourSwap {
  std::string from;
  std::vector<ColourName> to;
};
std::vector<ColourSwap> ReadSwaps(const std::vector<std::string>& words, std::string* fault);

struct GroupShape {};
struct PartShape {
  std::vector<const ModelFile*> files;  // one drawn for each copy
  std::vector<ColourSwap> swaps;
};
struct GlowShape {
  float radius = 1, strength = 0.5f;
};
struct EffectShape {
  std::string name;  // a file of assets/effects
};

// One element of a model as its file says it.
struct ModelElement {
  int seed = 0;
  std::variant<GroupShape, PartShape, GlowShape, EffectShape, BoxShape, LatheShape, BallShape, SlabShape, RoofShape>
      shape;
  std::vector<ModelElement> children;

  vec3 at{0}, turn{0}, scale{1};
  mat4 beam{1};  // from where to where it reaches, if it is a beam
  std::optional<ColourName> colour;
  std::string bone, node;
  vec3 spin{0};
  bool isBare = false;  // no snow stays on it: an animal, or a sign that must be seen
  bool hops = false;    // somebody who cheers
  float sways = 0;      // cloth: in the wind, fully at that distance from its origin

  int copies = 1;
  vec3 step{0};
  bool isRing = false;
  float ringRadius = 1, ringStart = 0, ringArc = 360;
  char mirror = 0;  // the axis
  float varySize = 0, varyTurn = 0;

  float shade = 0.16f;  // how much darker the foot is than the head
  float rough = 0;
  bool facets = false;

  // Throws a FileFault for whatever a model cannot be made of.
  static ModelElement Read(const XmlElement& element);
};

// A model's file, read once. What is missing or faulty is logged once and reads as none.
class ModelFile {
 public:
  static const ModelFile* Load(const std::string& path);  // "parts/door", below assets/models
  std::string path;
  std::vector<ModelElement> elements;

 private:
  static const ModelFile* LoadFor(const std::string& path, const XmlElement& user);
  friend struct ModelElement;
  friend class ModelStore;
};
