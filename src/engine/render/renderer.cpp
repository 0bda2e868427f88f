#include "engine/render/renderer.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/gl_mesh.h"
#include "engine/render/light.h"
#include "engine/render/noise.h"
#include "engine/render/scenery_view.h"
#include "engine/render/screen.h"
#include "engine/render/shaders.h"
#include "engine/render/shadows.h"
#include "engine/world/world.h"

namespace {
constexpr int PICTURE_SAMPLES = 4, PICTURE_SHADOW = 1024;
constexpr float PICTURE_GROUND = 16;  // units around a model that stands alone
constexpr int NOISE_TEXELS = 256;
constexpr float FARTHEST_SHADOW = 120;
constexpr float CORNERS = 1.6f;  // how dark they are

// The block that all programs share, in the layout of its source.
struct Frame {
  mat4 toClip, toShadow;
  vec4 eye, sunFrom, sun, sky, bounce, haze, fog, dark, focus, land, screen;
};

// What one camera draws into.
struct Target {
  gl::Texture texture;  // the finished picture
  gl::Frame frame, smooth;
  gl::Renderbuffer colour, depth;
  glm::ivec2 size{0};
  int samples = 0;
};

vec4 Squared(Colour c) { return {c.r * c.r, c.g * c.g, c.b * c.b, c.a}; }

Frame FrameOf(const DrawList& list, const Light& light, const mat4& toClip, const Shadows& shadows, float landSize,
              vec2 pixels, float corners) {
  Frame frame{};
  frame.toClip = toClip;
  frame.toShadow = shadows.ToSun();
  frame.eye = vec4(list.eye.at, light.exposure);
  frame.sunFrom = vec4(glm::normalize(light.from), shadows.Texel());
  frame.sun = vec4(light.sun, 0), frame.sky = vec4(light.sky, 0), frame.bounce = vec4(light.bounce, 0);
  frame.haze = Squared(light.haze);
  frame.fog = list.land ? light.fog : vec4(1e6f, 2e6f, 0, 1);
  frame.dark = list.land ? vec4(light.dark, 0) : vec4(1e6f, 2e6f, 0, 0);
  frame.focus = vec4(Ray{list.eye.at, list.eye.forward}.AtHeight(0).value_or(list.eye.at), 0);
  frame.land = vec4(shadows.HeightMapSize(), landSize, list.land ? list.land->water.value_or(-1e3f) : 0, 0);
  frame.screen = vec4(1.0f / pixels, corners, 0);
  return frame;
}

void Copy(GLuint from, glm::ivec2 size, GLuint to, glm::ivec2 toSize) {
  glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
  glBlitFramebuffer(0, 0, size.x, size.y, 0, 0, toSize.x, toSize.y, GL_COLOR_BUFFER_BIT,
                    size == toSize ? GL_NEAREST : GL_LINEAR);
}

gl::Texture MakeNoise() {
  std::vector<uint8_t> texels(size_t(NOISE_TEXELS) * NOISE_TEXELS);
  for (int y = 0; y < NOISE_TEXELS; ++y)
    for (int x = 0; x < NOISE_TEXELS; ++x) {
      float sum = 0, share = 0.5f;
      for (int octave = 0; octave < 5; ++octave, share *= 0.55f)
        sum += share * TilingNoise(vec2(x, y) / float(NOISE_TEXELS), 8 << octave, uint32_t(octave));
      texels[size_t(y) * NOISE_TEXELS + size_t(x)] = uint8_t(std::clamp(sum / 1.05f, 0.0f, 1.0f) * 255);
    }
  return gl::MakeTexture(NOISE_TEXELS, NOISE_TEXELS, {GL_R8, GL_RED, GL_UNSIGNED_BYTE, GL_LINEAR, GL_REPEAT, true},
                         texels.data());
}

// Corners of the space in which shadows can be seen: what the camera sees between the floor and the height of what
// stands there, or without a land all that is drawn.
std::vector<vec3> ShadowSpace(const DrawList& list, const mat4& toClip, float tallest) {
  std::vector<vec3> corners;
  if (!list.land) {
    Bounds all;
    for (const DrawList::Body& b : list.bodies) all.Add(b.mesh->bounds.Moved(b.place));
    for (int i = 0; i < 8; ++i) corners.push_back(all.IsEmpty() ? vec3(float(i)) : all.Corner(i));
    return corners;
  }
  vec3 eye = list.eye.at;
  mat4 back = glm::inverse(toClip);
  for (int i = 0; i < 4; ++i) {
    vec4 far = back * vec4(i & 1 ? 1 : -1, i & 2 ? 1 : -1, 1, 1);
    vec3 along = glm::normalize(vec3(far) / far.w - eye);
    for (float y : {-0.5f, tallest}) {
      float reach = along.y < -0.05f ? (y - eye.y) / along.y : FARTHEST_SHADOW;
      corners.push_back(eye + along * std::clamp(reach, 0.0f, FARTHEST_SHADOW));
    }
  }
  return corners;
}
}  // namespace

struct Renderer::Inner {
  explicit Inner(const Quality& quality) : shadows(quality.shadowTexels), pictureShadows(PICTURE_SHADOW) {
    glBindBuffer(GL_UNIFORM_BUFFER, block);
    glBufferData(GL_UNIFORM_BUFFER, sizeof(Frame), nullptr, GL_DYNAMIC_DRAW);
    glBindVertexArray(flatArray);
    glBindBuffer(GL_ARRAY_BUFFER, flatCorners);
    auto place = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
    using Corner = Flats::Corner;
    glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, sizeof(Corner), place(offsetof(Corner, at)));
    glVertexAttribPointer(1, 4, GL_FLOAT, GL_FALSE, sizeof(Corner), place(offsetof(Corner, colour)));
    glVertexAttribPointer(2, 2, GL_FLOAT, GL_FALSE, sizeof(Corner), place(offsetof(Corner, uv)));
    for (GLuint i = 0; i < 3; ++i) glEnableVertexAttribArray(i);
  }

  GlMeshes meshes;
  Shadows shadows, pictureShadows;
  std::map<std::string, gl::Program> programs;
  std::map<const Picture*, std::pair<std::weak_ptr<const Picture>, gl::Texture>> paints;
  std::map<const CameraView*, std::pair<Ref<CameraView>, Target>> targets;
  Target screen;
  gl::Texture noise = MakeNoise();
  gl::Buffer block = gl::MakeBuffer(), flatCorners = gl::MakeBuffer();
  gl::Array flatArray = gl::MakeArray(), none = gl::MakeArray();

  // Surfaces by the words that select their program: "SHINY NODES".
  const gl::Program& Use(const std::string& words);
  Target& OwnTarget(CameraView& camera);
  void SetFrame(const Frame& frame);
  static void BindTextures(std::initializer_list<GLuint> textures);
  GLuint PaintOf(const DrawList& list);
  void Prepare(Target& target, glm::ivec2 size, int samples);
  void DrawBody(const DrawList::Body& body, const mat4& toClip, vec3 eye, GlMesh::Kind kind);
  void DrawScene(const DrawList& list, const mat4& toClip, bool outlines, bool flushes);
  void DrawSolids(const DrawList& list, const mat4& toClip, bool flushes);
  void DrawOutlines(const DrawList& list);
  void DrawFlats(const Flats& flats, const char* words, bool adds);
};

const gl::Program& Renderer::Inner::Use(const std::string& words) {
  gl::Program& program = programs[words];
  if (!program) {
    bool isFlat = words.starts_with("FLAT"), isOutline = words == "OUTLINE";
    const char* vertex = isFlat ? shaders::FLAT_VERTEX : isOutline ? shaders::OUTLINE_VERTEX : shaders::SOLID_VERTEX;
    const char* fragment = isFlat      ? shaders::FLAT_FRAGMENT
                           : isOutline ? shaders::OUTLINE_FRAGMENT
                                       : shaders::SOLID_FRAGMENT;
    program = gl::Program(words, std::string(shaders::FRAME) + vertex, std::string(shaders::FRAME) + fragment, words);
    program.Use();
    program.BindBlock("Frame", 0);
    program.Set("shadowMap", 0);
    program.Set("heightMap", 1);
    program.Set("groundMap", 2);
    program.Set("noiseMap", 3);
  }
  program.Use();
  return program;
}

Target& Renderer::Inner::OwnTarget(CameraView& camera) {
  auto& [owner, target] = targets[&camera];
  if (owner != &camera) target = Target();  // another camera stood at the same place in memory
  owner = camera;
  return target;
}

void Renderer::Inner::SetFrame(const Frame& frame) {
  glBindBuffer(GL_UNIFORM_BUFFER, block);
  glBufferSubData(GL_UNIFORM_BUFFER, 0, sizeof frame, &frame);
  glBindBufferBase(GL_UNIFORM_BUFFER, 0, block);
}

void Renderer::Inner::BindTextures(std::initializer_list<GLuint> textures) {
  GLenum place = GL_TEXTURE0;
  for (GLuint texture : textures) {
    glActiveTexture(place++);
    glBindTexture(GL_TEXTURE_2D, texture);
  }
}

// Into the bound frame, cleared first.
void Renderer::Inner::DrawScene(const DrawList& list, const mat4& toClip, bool outlines, bool flushes) {
  glEnable(GL_DEPTH_TEST);
  glDepthFunc(GL_LESS);
  glDepthMask(GL_TRUE);
  glDisable(GL_BLEND);
  glDisable(GL_SCISSOR_TEST);
  glEnable(GL_CULL_FACE);
  glCullFace(GL_BACK);
  glFrontFace(GL_CW);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
  DrawSolids(list, toClip, flushes);
  if (outlines) DrawOutlines(list);
  glEnable(GL_BLEND);
  glDepthMask(GL_FALSE);
  glDisable(GL_CULL_FACE);
  DrawFlats(list.marks, "FLAT", false);
  DrawFlats(list.smoke, "FLAT", false);
  DrawFlats(list.lights, "FLAT", true);
  DrawFlats(list.clouds, "FLAT CLOUD", false);
  glDepthMask(GL_TRUE);
  glDisable(GL_BLEND);
}

GLuint Renderer::Inner::PaintOf(const DrawList& list) {
  std::erase_if(paints, [](auto& p) { return p.second.first.expired(); });
  if (!list.land) return 0;
  auto& [source, texture] = paints[list.land->paint.get()];
  if (!texture) {
    source = list.land->paint;
    texture =
        gl::MakeTexture(source.lock()->width, source.lock()->height, {.mipmaps = true}, source.lock()->rgba.data());
  }
  return texture;
}

void Renderer::Inner::Prepare(Target& target, glm::ivec2 size, int samples) {
  if (target.size != size || target.samples != samples || !target.frame) {
    target = Target();
    target.size = size;
    target.samples = samples;
    target.texture = gl::MakeTexture(size.x, size.y);
    target.depth = gl::MakeRenderbuffer(size.x, size.y, GL_DEPTH_COMPONENT24, samples);
    target.frame = gl::MakeFrame();
    glBindFramebuffer(GL_FRAMEBUFFER, target.frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, target.texture, 0);
    if (samples > 0) {
      target.colour = gl::MakeRenderbuffer(size.x, size.y, GL_RGBA8, samples);
      target.smooth = gl::MakeFrame();
      glBindFramebuffer(GL_FRAMEBUFFER, target.smooth);
      glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, target.colour);
    }
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, target.depth);
  }
  glBindFramebuffer(GL_FRAMEBUFFER, samples > 0 ? target.smooth : target.frame);
  glViewport(0, 0, size.x, size.y);
}

void Renderer::Inner::DrawBody(const DrawList::Body& body, const mat4& toClip, vec3 eye, GlMesh::Kind kind) {
  const std::vector<uint32_t>& triangles = kind == GlMesh::Shiny ? body.mesh->shiny : body.mesh->matte;
  if (triangles.empty() && !body.isFigure) return;
  std::string words = kind == GlMesh::Matte ? "" : "SHINY";
  if (!body.nodes.empty()) words += " NODES";
  if (body.isFigure) words += " FIGURE";
  const Look& look = body.look;
  bool looksOther = look.tint != vec3(0) || look.opacity < 1 || look.grey > 0;
  if (looksOther) words += " LOOK";
  const gl::Program& program = Use(words);
  program.Set("place", body.place);
  if (!body.nodes.empty()) program.Set("nodes", body.nodes.data(), int(body.nodes.size()));
  if (body.isFigure) program.Set("rim", body.rim);
  if (looksOther) {
    program.Set("tint", look.tint);
    program.Set("fade", vec2(look.opacity, look.grey));
  }
  const GlMesh& mesh = meshes.Get(body.mesh);
  if (body.mesh->parts.empty()) return mesh.Draw(kind);
  std::vector<const MeshPart*> seen;
  for (const MeshPart& part : body.mesh->parts)
    if (part.bounds.IsSeenBy(toClip * body.place)) seen.push_back(&part);
  auto distance = [&](const MeshPart* p) { return glm::distance(vec3(body.place * vec4(p->bounds.Middle(), 1)), eye); };
  std::sort(seen.begin(), seen.end(), [&](auto* a, auto* b) { return distance(a) < distance(b); });
  mesh.Draw(kind, seen);
}

// Nearest first, so that little is drawn twice; the land comes last.
void Renderer::Inner::DrawSolids(const DrawList& list, const mat4& toClip, bool flushes) {
  struct Seen {
    const DrawList::Body* body;
    float distance;
  };
  std::vector<Seen> seen;
  for (const DrawList::Body& body : list.bodies) {
    Bounds bounds = body.mesh->bounds.Moved(body.place);
    if (!body.nodes.empty()) {
      vec3 reach = bounds.Size() * 0.5f;
      bounds = {bounds.low - reach, bounds.high + reach};
    }
    if (body.onlyShadow || !bounds.IsSeenBy(toClip)) continue;
    float distance = body.mesh->parts.empty() ? glm::distance(bounds.Middle(), list.eye.at) : 1e6f;
    seen.push_back({&body, body.isFigure ? distance - 1e6f : distance});
  }
  std::stable_sort(seen.begin(), seen.end(), [](const Seen& a, const Seen& b) { return a.distance < b.distance; });
  // While the processor's other threads draw one half, the first prepares the next.
  auto flush = [&] {
    if (flushes) glFlush();
  };
  for (const Seen& s : seen)
    if (s.body->isFigure) DrawBody(*s.body, toClip, list.eye.at, GlMesh::Both);
  flush();
  for (GlMesh::Kind kind : {GlMesh::Shiny, GlMesh::Matte}) {
    for (const Seen& s : seen)
      if (!s.body->isFigure) DrawBody(*s.body, toClip, list.eye.at, kind);
    flush();
  }
  if (!list.land) return;
  DrawList::Body land{list.land->mesh};
  const gl::Program& program = Use(list.land->water ? "GROUND SHINY" : "GROUND");
  program.Set("place", mat4(1));
  std::vector<const MeshPart*> parts;
  for (const MeshPart& part : land.mesh->parts)
    if (part.bounds.IsSeenBy(toClip)) parts.push_back(&part);
  meshes.Get(land.mesh).Draw(GlMesh::Matte, parts);
  flush();
}

// Figures once more, a little larger and inside out, so that only their silhouettes show.
void Renderer::Inner::DrawOutlines(const DrawList& list) {
  const gl::Program& program = Use("OUTLINE");
  glFrontFace(GL_CCW);
  glEnable(GL_POLYGON_OFFSET_FILL);
  glPolygonOffset(4, 40);
  for (const DrawList::Body& body : list.bodies) {
    if (!body.isFigure || body.look.opacity < 1) continue;
    program.Set("place", body.place);
    program.Set("nodes", body.nodes.data(), int(body.nodes.size()));
    meshes.Get(body.mesh).Draw(GlMesh::Both);
  }
  glDisable(GL_POLYGON_OFFSET_FILL);
  glFrontFace(GL_CW);
}

void Renderer::Inner::DrawFlats(const Flats& flats, const char* words, bool adds) {
  if (flats.corners.empty()) return;
  Use(words);
  glBlendFuncSeparate(GL_SRC_ALPHA, adds ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  glBindVertexArray(flatArray);
  glBindBuffer(GL_ARRAY_BUFFER, flatCorners);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(flats.corners.size() * sizeof(Flats::Corner)), flats.corners.data(),
               GL_STREAM_DRAW);
  glDrawArrays(GL_TRIANGLES, 0, GLsizei(flats.corners.size()));
}

namespace {
// Flat things that hide each other are drawn from far to near.
void SortFromFar(Flats& flats, const Eye& eye) {
  constexpr size_t cornersEach = 6;
  size_t count = flats.corners.size() / cornersEach;
  std::vector<std::pair<float, size_t>> order;
  for (size_t i = 0; i < count; ++i) {
    const Flats::Corner* c = &flats.corners[i * cornersEach];
    order.push_back({-glm::dot(c[0].at + c[2].at, eye.forward), i});
  }
  std::sort(order.begin(), order.end());
  std::vector<Flats::Corner> sorted;
  for (auto& [depth, i] : order) {
    auto first = flats.corners.begin() + std::ptrdiff_t(i * cornersEach);
    sorted.insert(sorted.end(), first, first + std::ptrdiff_t(cornersEach));
  }
  flats.corners = std::move(sorted);
}

const Light& LightOf(const CameraView& camera, const World& world) {
  static const Light PLAIN;
  if (camera.light) return camera.light->light;
  if (auto* rig = world.Find<LightRig>()) return rig->light;
  for (auto* view : world.FindAll<SceneryView>())
    if (const Scenery* scenery = view->GetScenery()) return scenery->light;
  return PLAIN;
}
}  // namespace

namespace {
Renderer* current = nullptr;
}
Renderer* Renderer::Get() { return current; }

Renderer::Renderer(World& world) : world_(world) {
  current = this;
  if (Screen::Get()->IsSoftware()) quality.samples = 0;
  inner_ = std::make_unique<Inner>(quality);
  world.onContacts.Add(this, &Renderer::Remember);  // the first fixed place of a stage's step
}

Renderer::~Renderer() {
  if (current == this) current = nullptr;
}

void Renderer::Remember() {
  for (View* view : world_.FindAll<View>()) view->Remember();
}

void Renderer::Draw() {
  std::vector<CameraView*> cameras;
  for (CameraView* c : world_.FindAll<CameraView>())
    if (c->IsActiveAndEnabled()) cameras.push_back(c);
  std::stable_sort(cameras.begin(), cameras.end(), [](CameraView* a, CameraView* b) {
    return std::pair(!a->HasPicture(), a->depth) < std::pair(!b->HasPicture(), b->depth);
  });
  for (CameraView* c : cameras) Draw(*c);
  std::erase_if(inner_->targets, [](auto& t) { return !t.second.first || !t.second.first->HasPicture(); });
  inner_->meshes.Sweep();
}

DrawList Renderer::Collect(const CameraView& camera) const {
  DrawList list;
  list.time = world_.stage.time;
  list.blend = world_.StageBlend();
  list.eye = {camera.object->Position(), camera.object->Right(), camera.object->Up(), camera.object->Forward()};
  for (View* view : camera.only ? camera.only->GetAllInChildren<View>() : world_.FindAll<View>())
    if (view->IsActiveAndEnabled() && camera.layers & 1 << view->object->layer) view->Draw(list);
  SortFromFar(list.clouds, list.eye);
  SortFromFar(list.smoke, list.eye);
  return list;
}

void Renderer::Draw(CameraView& camera) {
  Inner& inner = *inner_;
  Screen& screen = *Screen::Get();
  const Light& light = LightOf(camera, world_);
  bool isPicture = camera.HasPicture();
  DrawList list = Collect(camera);
  mat4 toClip = camera.ToClip() * camera.FromWorld();

  Shadows& shadows = isPicture ? inner.pictureShadows : inner.shadows;
  float landSize = list.land ? list.land->size : PICTURE_GROUND;
  shadows.Update(list, inner.meshes, glm::normalize(light.from), ShadowSpace(list, toClip, light.tallest), landSize);

  vec2 size = isPicture ? camera.Pixels() : vec2(screen.Width(), screen.Height()) * quality.resolution;
  Target& target = isPicture ? inner.OwnTarget(camera) : inner.screen;
  inner.Prepare(target, glm::max(glm::ivec2(size), 1), isPicture ? PICTURE_SAMPLES : quality.samples);
  inner.SetFrame(FrameOf(list, light, toClip, shadows, landSize, target.size, isPicture ? 0 : CORNERS));
  inner.BindTextures({shadows.SunMap(), shadows.HeightMap(), inner.PaintOf(list), inner.noise});
  vec4 clear = list.land ? vec4(vec3(light.haze.Vec()), 1) : camera.background.Vec();
  glClearColor(clear.r, clear.g, clear.b, clear.a);
  inner.DrawScene(list, toClip, quality.outlines, screen.IsSoftware());

  if (target.samples > 0) Copy(target.smooth, target.size, target.frame, target.size);
  if (isPicture)
    camera.texture_ = target.texture;
  else
    screen.Put(target.frame, target.size.x, target.size.y);
  screen.BindFrame();
}

Picture Renderer::Read(const CameraView& camera) {
  auto found = inner_->targets.find(&camera);
  if (found == inner_->targets.end() || !found->second.second.frame) return {};
  const Target& target = found->second.second;
  return gl::ReadFrame(target.frame, target.size.x, target.size.y);
}
