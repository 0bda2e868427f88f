/*
 * Holds the GLSL pieces from which programs are joined; macros such as LOOK, NODES or GROUND
 * choose their variants. Light comes by two ways: SOLID_FRAGMENT fills a Surface and calls Shade
 * at once, or with STORED writes colour and normal to pictures, from which STORED_FRAGMENT makes
 * the Surface again and calls the same Shade. The depth and height pieces serve the pictures that
 * Shade looks up. Pieces meet by name, so a name changed in one must change in the others.
 */
#include "engine/render/shaders.h"

namespace shaders {
// Under std140 the order sets the places, and with only mat4 and vec4 nothing is padded: eye
// begins at byte 128. Whoever fills the block must keep this order.
const char* const FRAME = R"(
layout(std140) uniform Frame {
  mat4 toClip, toShadow;
  vec4 eye;         // and the exposure
  vec4 sunFrom;     // and a texel of the shadow's picture
  vec4 sun, sky, bounce, haze;
  vec4 fog;         // begins, is full, how much, and thins out above that height
  vec4 dark;        // begins, is full, how much, around
  vec4 focus;       // what is looked at
  vec4 land;        // the size of the picture of heights, that of the ground, the water's height, and the time
  vec4 screen;      // one pixel across and up, how dark the corners are, and whether bright light ends in white
  vec4 cover;       // what lies on all that faces up, and how much
};
)";

// Filled by constructor, in the order of its members: a new one must be given in both
// SOLID_FRAGMENT and STORED_FRAGMENT.
const char* const SURFACE = R"(
struct Surface {
  vec3 at, normal, colour;  // the colour squared, as light counts
  float shine, glow;
  float rim;  // 1: light runs around it, as around figures
};
#ifdef LOOK
uniform vec3 tint;
uniform vec2 fade;  // opacity and grey
#endif
)";

// Shade adds up light in squared colours, and Grade's root turns the sum into what is displayed.
// The soft shoulder never passes 1: an input of 1 becomes about 0.84, and 0.92 after the root;
// with screen.w above 0 it is cut at 1 instead. Heights around hide at most 0.42 and 0.30 of the
// sky, so open stays at 0.28 or more. The shadow is looked up 0.06 off the surface, or it would
// shade itself. Four squarings make spark its 16th power.
const char* const SHADE = R"(
uniform sampler2DShadow shadowMap;
uniform sampler2D heightMap;

// Soft shoulder, display curve, and a grade: a little more colour and contrast, plum in the shadows, darker corners.
vec3 Grade(vec3 c) {
  vec3 q = c * c;
  c = sqrt(screen.w > 0.0 ? min(c, vec3(1)) : c * inversesqrt(sqrt(1.0 + q * q)));
  float y = dot(c, vec3(0.3, 0.59, 0.11)), k = 1.0 - y;
  c = mix(vec3(y), c, 1.08);
  c = mix(c, c * c * (3.0 - 2.0 * c), 0.30) + k * k * vec3(0.020, 0.0, 0.035);
  c.b *= 1.0 - 0.05 * y;
  vec2 v = gl_FragCoord.xy * screen.xy - 0.5;
  float corner = dot(v, v);
  return c * (1.0 - screen.z * corner * corner);
}

// The light that a surface sends to the eye.
vec3 Shade(Surface s) {
  vec3 n = s.normal, toEye = eye.xyz - s.at;
  float far = length(toEye);
  vec3 V = toEye / far, R = reflect(-V, n);

  // How much sky is hidden by what stands near and far.
  vec2 around = texture(heightMap, (s.at.xz + n.xz * 0.55) / land.x + 0.5).rg;
  float open = 1.0 - min(0.42, max(0.0, around.x - s.at.y) * 0.55) - min(0.30, max(0.0, around.y - s.at.y) * 0.16);
  vec3 S = (toShadow * vec4(s.at + n * 0.06, 1)).xyz * 0.5 + 0.5;
  vec3 beside = vec3(1.1, 0.8, 0) * sunFrom.w;
  float lit = (texture(shadowMap, S - beside) + texture(shadowMap, S + beside)) * 0.5;  // each already mixes four texels
  lit *= max(dot(n, sunFrom.xyz), 0.0);
  vec3 c = s.colour * (sun.rgb * (lit * (0.65 + 0.35 * open)) + mix(bounce.rgb, sky.rgb, 0.5 + 0.5 * n.y) * open);

#ifdef SHINY
  // Metal mirrors in its own colour, what is only wet in that of the light.
  float spark = max(dot(R, sunFrom.xyz), 0.0);
  spark *= spark, spark *= spark, spark *= spark, spark *= spark;
  vec3 mirrored = mix(vec3(1.25, 1.02, 0.78), R.y > 0.0 ? sky.rgb * 1.25 : bounce.rgb * 0.55, smoothstep(0.05, 0.60, abs(R.y)));
  vec3 metal = s.shine < 0.3 ? vec3(1) : s.colour;
  c = mix(c, metal * mirrored * open + c * 0.30, s.shine * 0.75) + metal * sun.rgb * (spark * lit * s.shine * 1.5);
#endif
#if defined FIGURE || defined LIGHTING
  float away = 1.0 - max(dot(n, V), 0.0);
  c += s.rim * away * away * away * (0.35 + 0.65 * max(0.0, n.y + 0.3)) * (0.25 * sky.rgb + vec3(0.46, 0.38, 0.23));
#endif
  c = mix(c, s.colour * 2.6, s.glow);
#ifdef LOOK
  c = mix(c, vec3(dot(c, vec3(0.3, 0.59, 0.11))), fade.y) + tint;
#endif
  float hazy = clamp((far - fog.x) / (fog.y - fog.x), 0.0, 1.0) * fog.z * clamp(1.0 - s.at.y / (fog.w * 4.0), 0.25, 1.0);
  float bright = 1.0 - dark.z * smoothstep(dark.x, dark.y, length(s.at.xz - focus.xz));
  return Grade(mix(c, haze.rgb, hazy) * (bright * eye.w));
}
)";

// In extra, x is the glow, y the node, below 16, z keeps the cover off, and w moves the vertex. A
// w of 0 stands still, 1 to 127 hops with w as its phase, and above 128 it sways by (w - 128) /
// 127: 191 about half as far as 255. STILL throws out what has a w by placing it outside the clip
// space, so it must be drawn by another variant.
const char* const SOLID_VERTEX = R"(
layout(location = 0) in vec3 at;
layout(location = 1) in vec4 normal;
layout(location = 2) in vec4 colour;
layout(location = 3) in vec4 extra;
uniform mat4 place;
#ifdef NODES
uniform mat4 nodes[16];
#endif
out vec3 P, N;
out vec4 C;
out float glow, bare;
#ifdef STORED
flat out vec4 lying, extent;
#endif
void main() {
#ifdef STORED
  lying = cover, extent = land;
#endif
#ifdef NODES
  mat4 own = place * nodes[int(extra.y)];
#else
  mat4 own = place;
#endif
  vec4 world = own * vec4(at, 1);
#ifdef LIVELY
  // Joy goes through the stands in waves, the wind through all cloth.
  float joy = extra.w > 0.0 && extra.w < 128.0 ? 0.32 : 0.0, loose = max(extra.w - 128.0, 0.0) / 127.0, now = land.w;
  world.y += joy * max(0.0, sin(now * 8.0 + extra.w)) * (0.3 + 0.7 * max(0.0, sin(now * 0.8 - world.x * 0.16)));
  world.xz += loose * vec2(0.10, 0.22) * sin(now * vec2(1.7, 2.9) + (world.x + world.y) * 0.3 + world.z * 0.5);
#endif
  P = world.xyz;
  N = mat3(own) * normal.xyz;
  C = colour;
  glow = extra.x / 255.0;
  bare = extra.z;
  gl_Position = toClip * world;
#ifdef STILL
  if (extra.w > 0.0) gl_Position = vec4(2, 2, 2, 1);  // out of sight: what hops or sways is drawn later
#endif
})";

// The order counts: paint replaces the mesh's colour, the cover lies on it, and water comes last,
// so it is never covered. The paint's alpha holds the height in fortieths around 128: 168 is 1, 88
// is -1, and what lies below land.z is water. Colours are squared only at the end, so WaterColour
// returns a root. With STORED, a full glow gives 127 without rim and 255 with it, so the two can
// be told apart again.
const char* const SOLID_FRAGMENT = R"(
in vec3 P, N;
in vec4 C;
in float glow, bare;
#ifdef STORED
flat in vec4 lying, extent;  // handed on like those of the lighting
#define cover lying
#define land extent
layout(location = 0) out vec4 storedColour;
layout(location = 1) out vec4 storedNormal;
uniform sampler2D heightMap;
#else
out vec4 result;
#endif
#ifdef GROUND
uniform sampler2D groundMap, noiseMap;

// Foam where it laps, darker where it is deep. Swell and ripples drift against each other.
vec3 WaterColour(float height, out vec3 n) {
  float wide = texture(noiseMap, P.xz * 0.021 + land.w * vec2(0.004, 0.002)).r;
  float fine = texture(noiseMap, P.xz * 0.14 - land.w * vec2(0.012, 0.017)).r;
  float edge = height + 0.10 * (fine - 0.5) + 0.05 * sin(land.w * 0.8985 + wide * 14.0);
  float foam = smoothstep(-0.10, -0.04, edge) + 0.35 * smoothstep(0.03, 0.0, abs(edge + 0.26));
  vec3 c = mix(vec3(0.13, 0.55, 0.53), vec3(0.02, 0.20, 0.33), sqrt(clamp(-height / 1.5, 0.0, 1.0)));
  n = normalize(vec3((wide - 0.5) * 0.2, 1, (fine - 0.5) * 0.2));
  return sqrt(mix(c * (0.85 + 0.3 * wide), vec3(0.86, 0.91, 0.85), clamp(foam, 0.0, 1.0) * 0.8));
}
#endif

void main() {
#ifdef LOOK
  // What is half there is a sieve.
  if (fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))) >= fade.x) discard;
#endif
#ifdef FIGURE
  const float RIM = 1.0;
#else
  const float RIM = 0.0;
#endif
  Surface s = Surface(P, normalize(N), C.rgb, C.a, glow, RIM);
#ifdef GROUND
  vec4 painted = texture(groundMap, P.xz / land.y + 0.5);
  s.colour = painted.rgb;
#endif
#ifdef COVER
#ifdef GROUND
  float lies = cover.a * smoothstep(0.55, 1.0, s.normal.y);
#else
  // It hides roofs up to a wavy line before their eaves, and slides off what is steep. Crowns of trees have no eaves:
  // there the land is low all around.
  vec2 around = texture(heightMap, P.xz / land.x + 0.5).rg, wave = abs(fract(P.xz * vec2(0.9, 0.8) + P.zx * 0.3) - 0.5);
  float falls = P.y - 1.5 * around.x + 0.5 * around.y + 0.4 * (wave.x + wave.y - 0.5);
  float stays = max(smoothstep(0.97, 0.99, s.normal.y), smoothstep(0.46, 0.36, falls));
  float lies = min(1.0, cover.a * 1.3) * smoothstep(0.70, 0.74, s.normal.y) * stays;
#endif
  s.colour = mix(s.colour, cover.rgb, lies * (1.0 - max(s.glow, bare)));
#endif
#ifdef GROUND
#ifdef SHINY
  float height = (painted.a * 255.0 - 128.0) / 40.0 - land.z;
  if (height < 0.0) {
    s.colour = WaterColour(height, s.normal);
    s.shine = 0.14;
  }
#endif
#endif
#ifdef STORED
  storedColour = vec4(s.colour, s.shine);
  storedNormal = vec4(s.normal * 0.5 + 0.5, (s.glow * 127.0 + s.rim * 128.0) / 255.0);  // both in one byte
#else
  s.colour *= s.colour;
  result = vec4(Shade(s), 1);
#endif
})";

// With z equal to w the sky lies at the farthest depth, 1, so whatever is drawn can stand before
// it.
const char* const SKY_VERTEX = R"(
void main() { gl_Position = vec4(gl_VertexID == 1 ? 3 : -1, gl_VertexID == 2 ? 3 : -1, 1, 1); })";

// From the haze of the horizon up to the sky's own colour, with long clouds that the sun warms.
const char* const SKY_FRAGMENT = R"(
out vec4 result;
uniform mat4 fromClip;
uniform sampler2D noiseMap;
void main() {
  vec4 far = fromClip * vec4(gl_FragCoord.xy * screen.xy * 2.0 - 1.0, 0.9999, 1);
  vec3 way = normalize(far.xyz / far.w - eye.xyz), horizon = sqrt(haze.rgb), c = horizon;
  // What is looked down upon ends before the true horizon. Far below it there is haze over the land.
  float seen = way.y + 0.14, up = max(seen, 0.08), toSun = max(dot(way, sunFrom.xyz), 0.0);
  const vec3 PALE = vec3(1.0, 0.95, 0.86);  // between both, so that peach and blue don't meet in grey
  float high = smoothstep(0.0, 0.26, up);
  c = mix(mix(c, PALE, high), mix(PALE, min(sqrt(sky.rgb) * vec3(1.00, 1.14, 1.08), vec3(1)), high), high);
  // Clouds go round the sky a whole number of times, and by no smaller pictures of the noise: else a seam shows behind.
  vec2 at = vec2(atan(way.x, way.z) / 6.2831853, sqrt(up) * 1.3 + (min(seen, up) - up) * 2.3);
  float puffs = textureLod(noiseMap, at * vec2(1.0, 1.1), 0.0).r * 0.75 +
                textureLod(noiseMap, at * vec2(4.0, 2.9), 0.0).r * 0.25;
  float cloud = smoothstep(0.40, 0.66, puffs) * smoothstep(0.0, 0.16, up);
  c = mix(c, mix(horizon, vec3(1.0, 0.98, 0.92), 0.8), cloud * 0.7);  // soft: the fight is below
  result = vec4(c + vec3(0.30, 0.20, 0.08) * pow(toSun, 6.0), 1);
})";

// One triangle over the whole picture. It hands the frame's values to its points: where the processor draws, each point
// looks up every number of a uniform by itself, which takes as long as the light.
const char* const LIGHTING_VERTEX = R"(
uniform mat4 fromClip;
flat out vec4 carried[13], farther;
noperspective out vec4 nearest;
void main() {
  gl_Position = vec4(gl_VertexID == 1 ? 3 : -1, gl_VertexID == 2 ? 3 : -1, 0, 1);
  nearest = fromClip * vec4(gl_Position.xy, -1, 1);
  farther = fromClip[2] * 2.0;
  mat4 t = transpose(toShadow);
  carried = vec4[](t[0], t[1], t[2], eye, sunFrom, sun, sky, bounce, haze, fog, dark, vec4(focus.xyz, land.x), screen);
})";

// Gives what LIGHTING_VERTEX hands on the names of the Frame block, so Shade works unchanged. The
// numbers must match the order in which carried is filled there. The last row of toShadow is taken
// as 0 0 0 1, so it must be a matrix without perspective. Of land only x is true here; it rides in
// the fourth place of focus.
const char* const CARRIED_FRAME = R"(
flat in vec4 carried[13], farther;
#define toShadow transpose(mat4(carried[0], carried[1], carried[2], vec4(0, 0, 0, 1)))
#define eye carried[3]
#define sunFrom carried[4]
#define sun carried[5]
#define sky carried[6]
#define bounce carried[7]
#define haze carried[8]
#define fog carried[9]
#define dark carried[10]
#define focus carried[11]
#define land carried[11].wwww
#define screen carried[12]
)";

// Undoes the packing of SOLID_FRAGMENT. The point is linear in depth until the division by w:
// depth 0 gives nearest, and 1 adds all of farther. An alpha byte of 191 is over 127.5, so rim is
// 1 and glow is 63 / 127, about 0.5. A depth of 1 means that nothing was drawn, and haze is shown.
const char* const STORED_FRAGMENT = R"(
noperspective in vec4 nearest;
out vec4 result;
uniform sampler2D storedColour, storedNormal, storedDepth;
void main() {
  vec2 here = gl_FragCoord.xy * screen.xy;
  vec4 colour = texture(storedColour, here), normal = texture(storedNormal, here);
  float depth = texture(storedDepth, here).r;
  vec4 at = nearest + farther * depth;
  float both = normal.a * 255.0, rim = step(127.5, both);
  Surface s = Surface(at.xyz / at.w, normalize(normal.xyz * 2.0 - 1.0), colour.rgb * colour.rgb, colour.a,
                      (both - rim * 128.0) / 127.0, rim);
  result = vec4(depth < 1.0 ? Shade(s) : sqrt(haze.rgb), 1);
})";

// What lies as far as the focus gets 0.5, at two thirds of that or nearer 1, and from 1.3 times on
// 0.05. That floor tells far things from nothing at all, which is 0.
const char* const DISTANCE_FRAGMENT = R"(
out vec4 result;
uniform mat4 fromClip;
uniform sampler2D storedDepth;
void main() {
  vec2 here = gl_FragCoord.xy * screen.xy;
  float depth = texture(storedDepth, here).r;
  vec4 at = fromClip * vec4(vec3(here, depth) * 2.0 - 1.0, 1);
  // Bright is near. What the camera looks at is grey, so that what stands around it differs most.
  float away = distance(at.xyz / at.w, eye.xyz) / max(distance(focus.xyz, eye.xyz), 1.0);
  result = vec4(vec3(depth < 1.0 ? clamp(2.0 - 1.5 * away, 0.05, 1.0) : 0.0), 1);
})";

// Places vertices as SOLID_VERTEX does, but without hopping or swaying. height is taken before
// toPicture, so it is a height in the world and not a depth.
const char* const DEPTH_VERTEX = R"(
layout(location = 0) in vec3 at;
layout(location = 3) in vec4 extra;
uniform mat4 toPicture, place;
#ifdef NODES
uniform mat4 nodes[16];
#endif
out float height;
void main() {
  vec4 world = vec4(at, 1);
#ifdef NODES
  world = nodes[int(extra.y)] * world;
#endif
  world = place * world;
  height = world.y;
  gl_Position = toPicture * world;
})";

const char* const DEPTH_FRAGMENT = "void main() {}";

// Both channels begin with the same height. SOFTEN_FRAGMENT can then blur each by its own radius,
// as Shade reads r for what stands near and g for what stands farther off.
const char* const HEIGHT_FRAGMENT = R"(
in float height;
out vec2 result;
void main() { result = vec2(height); })";

const char* const COVER_VERTEX = R"(
out vec2 at;
void main() {
  at = vec2(gl_VertexID == 1 ? 2 : 0, gl_VertexID == 2 ? 2 : 0);
  gl_Position = vec4(at * 2.0 - 1.0, 0, 1);
})";

// Softens two pictures in one, each by its own radius.
const char* const SOFTEN_FRAGMENT = R"(
in vec2 at;
out vec2 result;
uniform sampler2D picture;
uniform vec2 direction, radius;
void main() {
  vec2 sum = vec2(0), texel = direction / vec2(textureSize(picture, 0));
  float weights = 0.0;
  for (int k = -8; k <= 8; ++k) {
    float x = float(k) / 4.0, weight = exp(-0.5 * x * x);
    sum += weight * vec2(texture(picture, at + texel * x * radius.x).r, texture(picture, at + texel * x * radius.y).g);
    weights += weight;
  }
  result = sum / weights;
})";

// No place matrix here: at must already be in the world. What uv means depends on the variant of
// FLAT_FRAGMENT.
const char* const FLAT_VERTEX = R"(
layout(location = 0) in vec3 at;
layout(location = 1) in vec4 colour;
layout(location = 2) in vec2 uv;
out vec4 C;
out vec2 Q;
out vec3 P;
void main() {
  C = colour;
  Q = uv;
  P = at;
  gl_Position = toClip * vec4(at, 1);
})";

// Without CLOUD or GRID this is a soft round spot: opacity falls as 1 - r to the power 1.5, about
// 0.65 halfway out and 0 from the rim on. A Q.x above 5 leaves C.a as it is. GRID lays a line over
// a field in one pass: 0.4 over 0.1 gives 0.4 + 0.1 * 0.6 = 0.46, and 0.001 keeps the division
// from zero. ADDS dims colour where opacity is below 0.625.
const char* const FLAT_FRAGMENT = R"(
in vec4 C;
in vec2 Q;
in vec3 P;
out vec4 result;
uniform sampler2D noiseMap;
void main() {
  float r = dot(Q, Q);
#ifdef CLOUD
  if (r >= 1.0) discard;
  float n = texture(noiseMap, P.xz * 0.045 + P.y * 0.03).r;
  float depth = 1.0 - r - (1.0 - n) * 0.62;
  // Each heap turns one side from the light.
  float shaded = clamp(1.1 - 1.8 * depth, 0.0, 1.0) * clamp(0.45 + 0.6 * (Q.x - Q.y), 0.0, 1.0);
  vec2 v = gl_FragCoord.xy * screen.xy - 0.5;
  result = vec4(C.rgb * (vec3(1.05) - shaded * vec3(0.29, 0.31, 0.18)) * ((0.93 + 0.14 * n) * (1.0 - 0.25 * dot(v, v))),
                C.a * smoothstep(0.0, 0.30, depth) * 0.95);
#elif defined GRID
  // From within: the cell's own tone, a warm edge that rises to the line, and the line.
  const vec3 WARM = vec3(1.0, 0.95, 0.8);
  float outside = clamp((Q.x - 0.91) / fwidth(Q.x) + 0.2, 0.0, 1.0), field = Q.x < 0.90 ? abs(Q.y) * 0.13 * C.a : 0.0;
  float line = C.a * mix(clamp((Q.x - 0.87) * 7.5, 0.0, 0.30), 0.42 - abs(Q.x - 0.942) * 10.2, outside);
  float below = field * (1.0 - line), all = max(line + below, 0.001);
  result = vec4((mix(WARM, C.rgb, outside) * line + (Q.y > 0.0 ? WARM : C.rgb) * below) / all, all);
#else
  float edge = max(0.0, 1.0 - r);
  result = vec4(C.rgb, C.a * (Q.x > 5.0 ? 1.0 : edge * sqrt(edge)));
#endif
#ifdef ADDS
  result.rgb *= min(1.0, result.a * 1.6);
#endif
})";

// Pushes vertices outwards by a width that grows with the distance from the eye, so the line looks
// equally wide near and far: with wayOut 0.5 long and a share of 0.002, by 0.02 at a distance of
// 10. A scale of 0.8 thins the share to 0.88 of itself, at most to 0.55, and line.y is the least.
// The nodes must be set even for a mesh with one.
const char* const OUTLINE_VERTEX = R"(
layout(location = 0) in vec3 at;
layout(location = 1) in vec4 wayOut;  // of a line one unit wide, half as long
layout(location = 3) in vec4 extra;
uniform mat4 place, nodes[16];
uniform vec2 line;  // share of the distance, and the least
void main() {
  mat4 own = place * nodes[int(extra.y)];
  vec4 world = own * vec4(at, 1);
  float small = clamp(length(place[0].xyz) * 1.1, 0.55, 1.0);
  float wide = 2.0 * length(wayOut.xyz) * max(line.x * small, line.y) * length(world.xyz - eye.xyz);
  world.xyz += normalize(mat3(own) * wayOut.xyz) * wide;
  gl_Position = toClip * world;
})";

// Goes to the picture as it is, past Shade and Grade, so neither light nor haze changes the line.
const char* const OUTLINE_FRAGMENT = R"(
out vec4 result;
void main() { result = vec4(0.16, 0.07, 0.12, 1); })";
}  // namespace shaders
