#pragma once
#include "engine/render/draw_list.h"

// Flat shapes of light on the sand, around one place and of one colour.
class FloorShapes {
 public:
  FloorShapes(DrawList& list, vec3 middle, vec3 colour, float opacity)
      : list_(list), middle_(middle), colour_(colour), opacity_(opacity) {}

  void Ring(float radius, float width, float strength = 1) const;
  void Glow(float radius) const;  // brighter towards its edge
  void Disc(float radius) const;  // an area and its border
  void Cross(float radius, float width) const;
  void Pearl(vec3 offset, float radius) const;  // with a dark edge

 private:
  void Band(float from, float to, float inner, float outer, vec3 colour, vec3 offset, int corners) const;
  DrawList& list_;
  vec3 middle_, colour_;
  float opacity_;
};
