/*
 * Turns convex shapes into vertices and triangles and draws them blended, in the order they were
 * added wherever they overlap. Put drops shapes off the screen, lets Find choose a batch and
 * appends the corners to the stream of their kind, while the batch keeps just indices. Draw
 * uploads the streams and the joined indices, makes one call for each batch and then empties
 * everything for the next frame. The size has to be set before shapes are added, since both the
 * screen test and the grid in Find rest on it.
 */
#include "engine/paint/batch.h"

#include <cstring>

namespace {
// How many batches Find looks back through, which bounds the cost of adding a shape.
constexpr size_t LOOK_BACK = 24;

// Colours are multiplied by their opacity here, as the blending in Draw expects. For a box, top is
// the middle colour and slope its change per pixel: from 0.2 above to 0.6 below with half height
// 10 they are 0.4 and 0.02, so y = -10 gives 0.2 again. The last line turns pixels counted down
// from the top left into clip space.
const char* VERTEX = R"(
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 place;
uniform vec2 screen;
out vec2 at;
#ifdef ROUND
out vec2 pixel;
#endif
#if defined BOX
layout(location = 2) in vec4 form;       // half size, radius, border
layout(location = 3) in vec2 lowered;    // shadow: down, blur
layout(location = 4) in vec4 topColour;
layout(location = 5) in vec4 bottomColour;
layout(location = 6) in vec4 rimColour;
layout(location = 7) in vec4 shadowColour;
flat out vec4 box;
flat out vec2 down;
flat out vec4 top, slope, rim, shade;
vec4 thick(vec4 c) { return vec4(c.rgb * c.a, c.a); }
void pass() {
  box = form;
  down = vec2(lowered.x, 1.0 / max(lowered.y, 0.5));
  vec4 upper = thick(topColour), lower = thick(bottomColour);
  top = 0.5 * (upper + lower);
  slope = (lower - upper) / (2.0 * max(form.y, 0.5));
  rim = thick(rimColour);
  shade = thick(shadowColour);
}
#elif defined SPRITE
layout(location = 2) in vec4 colour;
layout(location = 3) in vec4 greyed;
flat out vec4 tint;
flat out float grey;
void pass() { tint = vec4(colour.rgb * colour.a, colour.a); grey = greyed.x; }
#else
layout(location = 2) in vec2 halfSize;
layout(location = 3) in vec4 source;
layout(location = 4) in float radius;
layout(location = 5) in vec4 colour;
layout(location = 6) in vec4 greyed;
flat out vec3 box;
flat out vec4 part, tint;
flat out float grey;
void pass() {
  box = vec3(halfSize, radius);
  part = source;
  tint = vec4(colour.rgb * colour.a, colour.a);
  grey = greyed.x;
}
#endif
void main() {
  pass();
  at = place;
#ifdef ROUND
  pixel = position;
#endif
  gl_Position = vec4(position / screen * vec2(2, -2) + vec2(-1, 1), 0, 1);
})";

// outside() is the distance to a rounded rectangle, negative within it, so 0.5 minus it fades an
// edge over one pixel. With a border of 2, a point 3 pixels inside has edge 3.5 and shows the full
// fill. A shadow blurred by 8 fades from 8 pixels inside its shape to 8 outside, and is added just
// where the box leaves room.
const char* FRAGMENT = R"(
in vec2 at;
out vec4 result;
float outside(vec2 p, vec2 size, float radius) {
  vec2 d = abs(p) - size + radius;
  return length(max(d, 0.0)) + min(max(d.x, d.y), 0.0) - radius;
}
#ifdef ROUND
in vec2 pixel;
uniform vec4 clip;
uniform float clipRadius;
#endif
#if defined BOX
flat in vec4 box;
flat in vec2 down;
flat in vec4 top, slope, rim, shade;
void main() {
  float edge = 0.5 - outside(at, box.xy, box.z);
  result = mix(rim, top + slope * at.y, clamp(edge - box.w, 0.0, 1.0)) * clamp(edge, 0.0, 1.0);
  float s = clamp(0.5 - 0.5 * down.y * outside(at - vec2(0, down.x), box.xy, box.z), 0.0, 1.0);
  result += shade * (s * s * (3.0 - 2.0 * s) * (1.0 - result.a));
#else
uniform sampler2D picture;
flat in vec4 tint;
flat in float grey;
#ifdef SPRITE
void main() {
  result = texture(picture, at) * tint;
#else
flat in vec3 box;
flat in vec4 part;
void main() {
  result = texture(picture, at * part.xy + part.zw) * tint * clamp(0.5 - outside(at, box.xy, box.z), 0.0, 1.0);
#endif
  result.rgb = mix(result.rgb, vec3(dot(result.rgb, vec3(0.299, 0.587, 0.114))), grey);
#endif
#ifdef ROUND
  result *= clamp(0.5 - outside(pixel - clip.xy, clip.zw, clipRadius), 0.0, 1.0);
#endif
})";

// One vertex attribute: its number of components, their type and its byte offset within a vertex.
struct Part {
  int count;
  GLenum type;
  size_t at;
};
using Vertex = Batches::Corner;
// Each vertex is a corner followed by the data of its shape, so that data begins here.
constexpr size_t HEAD = sizeof(Vertex);
template <class T, class M>
size_t Place(M T::*member) {
  // The offset is measured between addresses in a real object, hence the probe.
  static const T probe{};
  return HEAD + size_t(reinterpret_cast<const char*>(&(probe.*member)) - reinterpret_cast<const char*>(&probe));
}
// The stride of a vertex; it must equal the step by which Put writes.
size_t SizeOf(Batches::Kind kind) {
  return HEAD + (kind == Batches::BOX      ? sizeof(Batches::Box)
                 : kind == Batches::SPRITE ? sizeof(Batches::Sprite)
                                           : sizeof(Batches::Picture));
}
std::vector<Part> PartsOf(Batches::Kind kind) {
  using B = Batches::Box;
  using S = Batches::Sprite;
  using P = Batches::Picture;
  // The position in this list is the attribute location, so the order must match the layout lines
  // in VERTEX.
  std::vector<Part> parts = {{2, GL_FLOAT, 0}, {2, GL_FLOAT, sizeof(vec2)}};
  auto add = [&](std::initializer_list<Part> more) { parts.insert(parts.end(), more); };
  // Four floats from half also take in radius and border, and two from shadowDown take in
  // shadowBlur. These fields must stay next to each other in Box.
  if (kind == Batches::BOX)
    add({{4, GL_FLOAT, Place(&B::half)},
         {2, GL_FLOAT, Place(&B::shadowDown)},
         {4, GL_UNSIGNED_BYTE, Place(&B::top)},
         {4, GL_UNSIGNED_BYTE, Place(&B::bottom)},
         {4, GL_UNSIGNED_BYTE, Place(&B::borderColour)},
         {4, GL_UNSIGNED_BYTE, Place(&B::shadow)}});
  else if (kind == Batches::SPRITE)
    add({{4, GL_UNSIGNED_BYTE, Place(&S::colour)}, {4, GL_UNSIGNED_BYTE, Place(&S::grey)}});
  else
    add({{2, GL_FLOAT, Place(&P::half)},
         {4, GL_FLOAT, Place(&P::source)},
         {1, GL_FLOAT, Place(&P::radius)},
         {4, GL_UNSIGNED_BYTE, Place(&P::colour)},
         {4, GL_UNSIGNED_BYTE, Place(&P::grey)}});
  return parts;
}
}  // namespace

// Needs a current GL context. The programs without rounded clipping are built here, the others
// when Draw first needs them.
Batches::Batches() {
  static const char* names[] = {"BOX", "SPRITE", "PICTURE"};
  indexBuffer_ = gl::MakeBuffer();
  for (int k = 0; k < KINDS; ++k) {
    Stream& s = streams_[k];
    s.buffer = gl::MakeBuffer();
    s.array = gl::MakeArray();
    s.program[0] = gl::Program(names[k], VERTEX, FRAGMENT, names[k]);
    glBindVertexArray(s.array);
    glBindBuffer(GL_ARRAY_BUFFER, s.buffer);
    // The vertex array remembers this binding, so it must be bound first. All kinds share one
    // index buffer.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer_);
    GLuint place = 0;
    for (const Part& p : PartsOf(Kind(k))) {
      glEnableVertexAttribArray(place);
      // Bytes are normalised, so 255 arrives in the shader as 1.0.
      glVertexAttribPointer(place++, p.count, p.type, p.type == GL_UNSIGNED_BYTE, GLsizei(SizeOf(Kind(k))),
                            reinterpret_cast<const void*>(p.at));
    }
  }
  glBindVertexArray(0);
}

// At least 1, as positions are divided by the size.
void Batches::SetSize(int width, int height) { size_ = vec2(std::max(width, 1), std::max(height, 1)); }

// Equal clips get the same index, so that Find can compare batches by number; null gives -1, no
// clipping.
void Batches::SetRoundClip(const RoundClip* clip) {
  clip_ = -1;
  if (!clip) return;
  auto known = std::find(clips_.begin(), clips_.end(), *clip);
  // Taken before push_back, which may invalidate the iterator. For a new clip this is the old
  // size, the very place it is then put in.
  clip_ = int(known - clips_.begin());
  if (known == clips_.end()) clips_.push_back(*clip);
}

// What a batch covers is kept as a grid of bits over the screen, one word for each row. Overlap is
// judged by whole cells, so near misses may count as overlap, which costs a batch but keeps the
// order right.
Batches::Batch& Batches::Find(Kind kind, GLuint texture, vec2 low, vec2 high) {
  auto column = [&](float x) { return std::clamp(int(x / size_.x * COLUMNS), 0, COLUMNS - 1); };
  auto row = [&](float y) { return std::clamp(int(y / size_.y * ROWS), 0, ROWS - 1); };
  int left = column(low.x), right = column(high.x), top = row(low.y), bottom = row(high.y);
  // Sets the bits from left to right. For columns 5 to 12 the shift is 63 - 12 + 5 = 56, which
  // leaves 8 bits, then moved up by 5.
  uint64_t mask = (~uint64_t(0) >> (COLUMNS - 1 - right + left)) << left;
  // The earliest batch of its kind that nothing drawn since would hide or show wrongly.
  Batch* found = nullptr;
  for (size_t i = used_; i > 0 && used_ - i < LOOK_BACK; --i) {
    Batch& b = batches_[i - 1];
    // Checked before the overlap: a shape may join a batch that it covers, as it is drawn after
    // what is already in there, but it may not pass beyond it.
    if (b.kind == kind && b.texture == texture && b.clip == clip_) found = &b;
    bool under = false;
    for (int y = top; y <= bottom && !under; ++y) under = b.covered[y] & mask;
    if (under) break;
  }
  if (!found) {
    // Batches past used_ are left from earlier frames and are reused with the memory of their
    // indices.
    if (used_ == batches_.size()) batches_.emplace_back();
    found = &batches_[used_++];
    found->kind = kind, found->texture = texture, found->clip = clip_;
    found->covered = {};
    found->indices.clear();
  }
  for (int y = top; y <= bottom; ++y) found->covered[y] |= mask;
  return *found;
}

// Needs at least one corner. What a shader paints beyond the corners is lost, so a box with a
// shadow needs corners that reach around it.
void Batches::Put(Kind kind, GLuint texture, std::span<const Corner> corners, const void* data, size_t size) {
  vec2 low = corners[0].at, high = low;
  for (const Corner& c : corners) low = glm::min(low, c.at), high = glm::max(high, c.at);
  if (high.x <= 0 || high.y <= 0 || low.x >= size_.x || low.y >= size_.y) return;
  Batch& batch = Find(kind, texture, low, high);
  Stream& stream = streams_[kind];
  size_t at = stream.bytes.size(), step = HEAD + size;
  stream.bytes.resize(at + corners.size() * step);
  for (const Corner& c : corners) {
    std::memcpy(&stream.bytes[at], &c, HEAD);
    // Every corner carries the same data, which the shaders read as flat values.
    std::memcpy(&stream.bytes[at + HEAD], data, size);
    at += step;
  }
  // Indices count within the stream of the kind, as each kind has its own vertex buffer.
  uint32_t first = stream.count;
  stream.count += uint32_t(corners.size());
  // A fan around the first corner: five corners give 0 1 2, 0 2 3 and 0 3 4.
  for (uint32_t i = 2; i < corners.size(); ++i)
    batch.indices.insert(batch.indices.end(), {first, first + i - 1, first + i});
}

int Batches::Draw(GLuint atlas) {
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glDisable(GL_SCISSOR_TEST);
  glDepthMask(0);
  glEnable(GL_BLEND);
  glBlendEquation(GL_FUNC_ADD);
  // For colours already multiplied by their opacity.
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  glActiveTexture(GL_TEXTURE0);
  for (Stream& s : streams_) {
    glBindBuffer(GL_ARRAY_BUFFER, s.buffer);
    if (s.count) glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(s.bytes.size()), s.bytes.data(), GL_STREAM_DRAW);
  }
  std::vector<uint32_t> indices;
  for (size_t i = 0; i < used_; ++i)
    indices.insert(indices.end(), batches_[i].indices.begin(), batches_[i].indices.end());
  // The index buffer binding belongs to the bound vertex array; any of the three would do, as they
  // share the buffer.
  glBindVertexArray(streams_[0].array);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 4), indices.data(), GL_STREAM_DRAW);
  size_t first = 0;
  for (size_t i = 0; i < used_; ++i) {
    const Batch& b = batches_[i];
    Stream& stream = streams_[b.kind];
    // The index is 1 with a rounded clip, 0 without.
    gl::Program& program = stream.program[b.clip >= 0];
    static const char* defines[] = {"BOX ROUND", "SPRITE ROUND", "PICTURE ROUND"};
    if (!program) program = gl::Program(defines[b.kind], VERTEX, FRAGMENT, defines[b.kind]);
    program.Use();
    program.Set("screen", size_);
    if (b.clip >= 0) {
      const RoundClip& clip = clips_[size_t(b.clip)];
      program.Set("clip", vec4(clip.middle, clip.half));
      program.Set("clipRadius", clip.radius);
    }
    if (b.kind != BOX) {
      program.Set("picture", 0);
      // Sprites were added with texture 0, so they can share batches, and get the atlas just now.
      glBindTexture(GL_TEXTURE_2D, b.kind == SPRITE ? atlas : b.texture);
    }
    glBindVertexArray(stream.array);
    // The offset is in bytes, four for each index.
    glDrawElements(GL_TRIANGLES, GLsizei(b.indices.size()), GL_UNSIGNED_INT, reinterpret_cast<const void*>(first * 4));
    first += b.indices.size();
  }
  glBindVertexArray(0);
  int calls = int(used_);
  // The batches themselves stay for reuse. The clip must be reset along with the list it points
  // into, so callers set it anew for the next frame.
  used_ = 0;
  clips_.clear();
  clip_ = -1;
  for (Stream& s : streams_) s.bytes.clear(), s.count = 0;
  return calls;
}
