#pragma once
#include "engine/files/xml.h"
#include "engine/render/mesh.h"
#include "engine/render/picture.h"

// A line through "x z x z …"; smooth ones run round their corners.
std::vector<vec2> ReadPath(const XmlElement& element);

// The land of a scene: a grid with hills and river beds, and the colours painted on it. It is square, around 0 0.
class Ground {
 public:
  explicit Ground(const XmlElement& element);
  // The paint and the hills of another land, whose middle lies there.
  void Add(const XmlElement& element, vec2 middle);

  float HeightAt(vec2 place) const;  // under water too
  float Size() const { return size_; }
  bool IsFlat() const { return hills_.empty(); }
  std::optional<float> Water() const { return water_; }  // its height

  Mesh MakeMesh() const;
  vec3 ColourAt(vec2 place) const { return ColourAt(place, HeightAt(place)); }
  // Its colours seen from above, rows towards +z. Opacity is the height: 128 at 0, forty steps a unit. The size may be
  // halved once or more.
  Picture Paint(int coarse = 0) const;

  // Ways that people have worn into the land while the game ran.
  struct Way {
    std::vector<vec2> path;
    float radius = 1, soft = 0.4f, wild = 0.5f, strength = 1;
    std::string colour = "sand";
    bool operator==(const Way&) const = default;
  };
  void PaintOver(Picture& paint, const std::vector<Way>& ways) const;

 private:
  struct Hill {
    std::vector<vec2> path;
    float radius, height, flat, wild;
    float bottom;     // a hollow ends there, also where the land lay low before
    vec2 low, high;   // beyond which it does not reach
    vec2 noiseStart;  // so that each has a shape of its own, wherever its land lies
    float HeightAt(vec2 place) const;
  };
  struct Stroke {
    std::vector<vec2> path;
    float radius, soft, wild, strength;
    bool isArea;
    vec3 colour;
    vec2 low, high;
    float DistanceTo(vec2 place) const;
  };
  void ReadStroke(const XmlElement& element, vec2 landsMiddle);
  vec3 ColourAt(vec2 place, float height) const;

  float size_, cell_;
  std::optional<float> water_;
  vec3 colour_;
  std::vector<Hill> hills_;
  std::vector<Stroke> strokes_;
};
