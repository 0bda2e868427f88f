#include "engine/render/draw_list.h"

void Flats::Quad(const Corner& a, const Corner& b, const Corner& c, const Corner& d) {
  corners.insert(corners.end(), {a, b, c, a, c, d});
}

void Flats::Strip(vec3 a0, vec3 a1, vec4 a, vec3 b0, vec3 b1, vec4 b) { Quad({a0, a}, {a1, a}, {b1, b}, {b0, b}); }

void Flats::Sprite(const Eye& eye, vec3 at, float radius, vec4 colour) {
  vec3 middle = at - eye.forward * radius, right = eye.right * radius, up = eye.up * radius;
  Quad({middle - right - up, colour, {-1, -1}}, {middle + right - up, colour, {1, -1}},
       {middle + right + up, colour, {1, 1}}, {middle - right + up, colour, {-1, 1}});
}

void Flats::Blob(vec3 at, float radius, vec4 colour) {
  Quad({at + vec3(-radius, 0, -radius), colour, {-1, -1}}, {at + vec3(radius, 0, -radius), colour, {1, -1}},
       {at + vec3(radius, 0, radius), colour, {1, 1}}, {at + vec3(-radius, 0, radius), colour, {-1, 1}});
}
