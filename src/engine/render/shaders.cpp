#include "engine/render/shaders.h"

namespace shaders {
const char* const FRAME = R"(
layout(std140) uniform Frame {
  mat4 toClip, toShadow;
  vec4 eye;         // and the exposure
  vec4 sunFrom;     // and a texel of the shadow's picture
  vec4 sun, sky, bounce, haze;
  vec4 fog;         // begins, is full, how much, and thins out above that height
  vec4 dark;        // begins, is full, how much, around
  vec4 focus;       // what is looked at
  vec4 land;        // the size of the picture of heights, that of the ground, and the water's height
  vec4 screen;      // one pixel across and up
};
)";

const char* const SOLID_VERTEX = R"(
layout(location = 0) in vec3 at;
layout(location = 1) in vec4 normal;
layout(location = 2) in vec4 colour;
layout(location = 3) in vec4 extra;
uniform mat4 place;
#ifdef NODES
uniform mat4 nodes[16];
#endif
out vec3 P, N, S;
out vec4 C;
out vec3 E;         // glow, haze, and how bright it is so far from the middle
void main() {
#ifdef NODES
  mat4 own = place * nodes[int(extra.y)];
#else
  mat4 own = place;
#endif
  vec4 world = own * vec4(at, 1);
  P = world.xyz;
  N = mat3(own) * normal.xyz;
  C = vec4(colour.rgb * colour.rgb, colour.a);
  gl_Position = toClip * world;
  S = (toShadow * vec4(P + normalize(N) * 0.06, 1)).xyz * 0.5 + 0.5;
  float far = length(P - eye.xyz);
  E.x = extra.x / 255.0;
  E.y = clamp((far - fog.x) / (fog.y - fog.x), 0.0, 1.0) * fog.z * clamp(1.0 - P.y / (fog.w * 4.0), 0.25, 1.0);
  E.z = 1.0 - dark.z * smoothstep(dark.x, dark.y, length(P.xz - focus.xz));
})";

const char* const SOLID_FRAGMENT = R"(
in vec3 P, N, S;
in vec4 C;
in vec3 E;
out vec4 result;
uniform vec3 rim;
uniform sampler2DShadow shadowMap;
uniform sampler2D heightMap, groundMap, noiseMap;
#ifdef LOOK
uniform vec3 tint;
uniform vec2 fade;  // opacity and grey
#endif

vec3 GroundColour(out float height) {
  vec4 painted = texture(groundMap, P.xz / land.y + 0.5);
  height = (painted.a * 255.0 - 128.0) / 40.0 - land.z;
  return painted.rgb * painted.rgb * (0.93 + 0.14 * texture(noiseMap, P.zx * 0.61).r);
}

// Foam where it laps, darker where it is deep.
vec3 WaterColour(float height, out vec3 n) {
  float wide = texture(noiseMap, P.xz * 0.021).r, fine = texture(noiseMap, P.xz * 0.14).r;
  float edge = height + 0.10 * (fine - 0.5);
  float foam = smoothstep(-0.10, -0.04, edge) + 0.35 * smoothstep(0.03, 0.0, abs(edge + 0.26));
  vec3 c = mix(vec3(0.13, 0.55, 0.53), vec3(0.02, 0.20, 0.33), sqrt(clamp(-height / 1.5, 0.0, 1.0)));
  n = normalize(vec3((wide - 0.5) * 0.2, 1, (fine - 0.5) * 0.2));
  return mix(c * (0.85 + 0.3 * wide), vec3(0.86, 0.91, 0.85), clamp(foam, 0.0, 1.0) * 0.8);
}

// Soft shoulder, display curve, and a grade: a little more colour and contrast, plum in the shadows, darker corners.
vec3 Grade(vec3 c) {
  vec3 q = c * c;
  c = sqrt(c * inversesqrt(sqrt(1.0 + q * q)));
  float y = dot(c, vec3(0.3, 0.59, 0.11)), k = 1.0 - y;
  c = mix(vec3(y), c, 1.08);
  c = mix(c, c * c * (3.0 - 2.0 * c), 0.30) + k * k * vec3(0.020, 0.0, 0.035);
  c.b *= 1.0 - 0.05 * y;
  vec2 v = gl_FragCoord.xy * screen.xy - 0.5;
  float corner = dot(v, v);
  return c * (1.0 - screen.z * corner * corner);
}

void main() {
#ifdef LOOK
  // What is half there is a sieve.
  if (fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))) >= fade.x) discard;
#endif
  vec3 n = normalize(N), base = C.rgb;
  float shine = C.a;
#ifdef GROUND
  float height;
  base = GroundColour(height);
#ifdef SHINY
  shine = 0.0;
  if (height < 0.0) {
    base = WaterColour(height, n);
    shine = 0.14;
  }
#endif
#endif
  // How much sky is hidden by what stands near and far.
  vec2 around = texture(heightMap, (P.xz + n.xz * 0.55) / land.x + 0.5).rg;
  float open = 1.0 - min(0.42, max(0.0, around.x - P.y) * 0.55) - min(0.30, max(0.0, around.y - P.y) * 0.16);
  float texel = sunFrom.w;
  float lit = 0.25 * (texture(shadowMap, S + vec3(-0.6, -1.5, 0) * texel) + texture(shadowMap, S + vec3(1.5, -0.6, 0) * texel) +
                      texture(shadowMap, S + vec3(0.6, 1.5, 0) * texel) + texture(shadowMap, S + vec3(-1.5, 0.6, 0) * texel));
  lit *= max(dot(n, sunFrom.xyz), 0.0);
  vec3 c = base * (sun.rgb * (lit * (0.65 + 0.35 * open)) + mix(bounce.rgb, sky.rgb, 0.5 + 0.5 * n.y) * open);
#ifdef SHINY
  vec3 V = normalize(eye.xyz - P), R = reflect(-V, n);
  float spark = max(dot(R, sunFrom.xyz), 0.0);
  spark *= spark, spark *= spark, spark *= spark, spark *= spark;
  vec3 mirrored = mix(vec3(1.25, 1.02, 0.78), R.y > 0.0 ? sky.rgb * 1.25 : bounce.rgb * 0.55, smoothstep(0.05, 0.60, abs(R.y)));
#ifdef GROUND
  vec3 metal = vec3(1);
#else
  vec3 metal = base;
#endif
  c = mix(c, metal * mirrored * open + c * 0.30, shine * 0.75) + metal * sun.rgb * (spark * lit * shine * 1.5);
#endif
#ifdef FIGURE
  float away = 1.0 - max(dot(n, V), 0.0);
  c += away * away * away * (0.35 + 0.65 * max(0.0, n.y + 0.3)) * (0.25 * sky.rgb + 0.55 * rim * rim);
#endif
#ifndef GROUND
  c = mix(c, base * 2.6, E.x);
#endif
#ifdef LOOK
  c = mix(c, vec3(dot(c, vec3(0.3, 0.59, 0.11))), fade.y) + tint;
#endif
  c = mix(c, haze.rgb, E.y) * E.z * eye.w;
  result = vec4(Grade(c), 1);
})";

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

const char* const FLAT_FRAGMENT = R"(
in vec4 C;
in vec2 Q;
in vec3 P;
out vec4 result;
uniform sampler2D noiseMap;
void main() {
  float r = dot(Q, Q);
#ifdef CLOUD
  float n = texture(noiseMap, P.xz * 0.045 + P.y * 0.03).r;
  float there = smoothstep(0.0, 0.42, 1.0 - r - (1.0 - n) * 0.62);
  vec2 v = gl_FragCoord.xy * screen.xy - 0.5;
  result = vec4(C.rgb * (0.93 + 0.14 * n) * (1.0 - 0.25 * dot(v, v)), C.a * there * 0.95);
#else
  result = vec4(C.rgb, C.a * (Q.x > 5.0 ? 1.0 : pow(max(0.0, 1.0 - r), 1.6)));
#endif
})";

const char* const OUTLINE_VERTEX = R"(
layout(location = 0) in vec3 at;
layout(location = 1) in vec4 normal;
layout(location = 3) in vec4 extra;
uniform mat4 place, nodes[16];
void main() {
  mat4 own = place * nodes[int(extra.y)];
  vec4 world = own * vec4(at, 1);
  float small = clamp(length(place[0].xyz) * 1.1, 0.55, 1.0);
  world.xyz += normalize(mat3(own) * normal.xyz) * 0.0011 * length(world.xyz - eye.xyz) * small;
  gl_Position = toClip * world;
})";

const char* const OUTLINE_FRAGMENT = R"(
out vec4 result;
void main() { result = vec4(0.16, 0.07, 0.12, 1); })";
}  // namespace shaders
