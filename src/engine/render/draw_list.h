#pragma once
#include "engine/base/colour.h"
#include "engine/render/mesh.h"
#include "engine/render/picture.h"

struct LandPaint;

// From where a picture is drawn.
struct Eye {
  vec3 at{0}, right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1};
};

// Flat coloured shapes that are drawn after the solids: marks, smoke, lights.
class Flats {
 public:
  struct Corner {
    vec3 at{0};
    vec4 colour{1};
    vec2 uv{PLAIN, 0};  // from -1 to 1 across a round sprite
  };
  static constexpr float PLAIN = 9;
  std::vector<Corner> corners;  // three a triangle

  void Quad(const Corner& a, const Corner& b, const Corner& c, const Corner& d);
  // A strip between two lines, each of one colour.
  void Strip(vec3 a0, vec3 a1, vec4 a, vec3 b0, vec3 b1, vec4 b);
  // Round and fading towards its edge, turned to the eye and drawn towards it, so that it does not cut into solids.
  void Sprite(const Eye& eye, vec3 at, float radius, vec4 colour);
  void Blob(vec3 at, float radius, vec4 colour);  // lying on the floor
};

// What a view changes about all that it shows.
struct Look {
  vec3 tint{0};       // light that is added
  float opacity = 1;  // less is drawn as a fine sieve
  float grey = 0;
};

// What the views of a scene want drawn in one picture.
struct DrawList {
  struct Body {
    std::shared_ptr<const Mesh> mesh;
    mat4 place{1};
    std::vector<mat4> nodes;  // of its parts or bones; none: it moves as one
    Look look;
    bool isFigure = false;
    bool onlyShadow = false;  // is not seen itself
    bool stands = false;      // it has not moved for a while; found by the shadows
    const void* owner = nullptr;
    Bounds bounds;  // in the world; found when all views have drawn
  };
  struct Land {
    std::shared_ptr<const Mesh> mesh;
    std::shared_ptr<const LandPaint> paint;
    float size = 1;
    std::optional<float> water;
    bool isFlat = true;
  };

  Eye eye;
  double time = 0;  // of the stage
  float blend = 1;  // between its last two steps
  float halos = 1;  // how strong lights shine in the air; over snow they would glare
  std::vector<Body> bodies;
  std::optional<Land> land;
  Flats grid;  // cells of a floor, below all marks; their uv are the share of the radius, and a tone from -1 to 1
  Flats marks, smoke, lights, clouds;
};

// What belongs to a body and is no solid: its glows, which flicker, and the effects that go on all the time.
void DrawLights(DrawList& list, const DrawList::Body& body);
