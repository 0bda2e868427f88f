/*
 * Turns flat shapes into triangles and adds the glows and lasting effects of a body to the list.
 * Strip, Sprite and Blob all end in Quad, which appends six corners; DrawLights uses Sprite for
 * glows and hands effects on to DrawEndless.
 */
#include "engine/render/draw_list.h"

#include "engine/render/particles.h"

// The corners must go round the shape in order, since both triangles share the diagonal from a to
// c.
void Flats::Quad(const Corner& a, const Corner& b, const Corner& c, const Corner& d) {
  corners.insert(corners.end(), {a, b, c, a, c, d});
}

// The uv stays at PLAIN, outside the -1 to 1 of round sprites.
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

void DrawLights(DrawList& list, const DrawList::Body& body) {
  auto placeOf = [&](int node) { return body.nodes.empty() ? body.place : body.place * body.nodes[size_t(node)]; };
  for (const MeshGlow& glow : body.mesh->glows) {
    mat4 place = placeOf(glow.node);
    vec3 at = vec3(place * vec4(glow.at, 1));
    // The time is cut while still a double, as a large float would lose the fine steps. The place
    // shifts the beat, so that neighbouring lights flicker apart, by at most 12 percent.
    float beat = float(std::fmod(list.time, 1000.0)), own = at.x * 3.1f + at.z * 1.7f;
    vec4 colour = glow.colour;
    colour.a *=
        list.halos * body.look.opacity * (1 + 0.07f * std::sin(beat * 9 + own) + 0.05f * std::sin(beat * 23 + own * 2));
    list.lights.Sprite(list.eye, at, glow.radius * glm::length(vec3(place[0])), colour);
  }
  for (const MeshEffect& effect : body.mesh->effects)
    DrawEndless(list, effect.name, placeOf(effect.node) * effect.place, body.look.opacity);
}
