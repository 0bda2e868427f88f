/*
 * Draws the sun's depth map and a softened map of heights, and keeps each until its content
 * changes. Update drives one picture: Follow sorts bodies into standing and moving, FitTo chooses
 * the ground that the map covers, and still_ is redrawn only when one of them calls for it. The
 * parts of full_ that moving bodies covered last time are then copied back from still_, and this
 * picture's moving bodies are drawn over them. Numbers mixed from meshes and places stand for the
 * content, so a changed number asks for a new drawing. The steps share OpenGL's state, so their
 * order matters.
 */
#include "engine/render/shadows.h"

#include <bit>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/shaders.h"

namespace {
constexpr int HEIGHT_TEXELS = 512;
constexpr float NEAR_SOFT = 0.55f, FAR_SOFT = 2.2f;  // units by which heights are softened
constexpr float MARGIN = 0.12f;    // of the view, that it may wander before the standing shadows are drawn again
constexpr float TOO_LARGE = 1.7f;  // times as much ground as is seen
constexpr int SETTLED = 30;        // pictures after which what moved counts as standing
constexpr int LONGEST_WAIT = 120;  // pictures, while others still come to rest
// Counted to both sides of the origin, so the map spans 300 units and what lies farther out is cut
// off.
constexpr float DEPTH = 150;       // units along the sun's light

void SetFrame(const gl::Program& program, const mat4& toPicture) {
  program.Use();
  program.Set("toPicture", toPicture);
}

// The result depends on the order of mixing, so the same bodies listed in another order give
// another number and are drawn again.
uint64_t Mix(uint64_t a, uint64_t b) { return (a ^ b) * 0x9E3779B97F4A7C15 + (a >> 29); }
// Takes the mesh by its address and the place by the exact bits of its 16 numbers, so even the
// smallest shift counts as a change.
uint64_t Fingerprint(const DrawList::Body& body, const mat4& place) {
  uint64_t print = Mix(uint64_t(reinterpret_cast<uintptr_t>(body.mesh.get())), 17);
  for (int i = 0; i < 16; ++i) {
    print = Mix(print, std::bit_cast<uint32_t>(place[i / 4][i % 4]));
  }
  return print;
}
}  // namespace

Shadows::Programs::Programs()
    : depth("depth", shaders::DEPTH_VERTEX, shaders::DEPTH_FRAGMENT),
      depthNodes("depth", shaders::DEPTH_VERTEX, shaders::DEPTH_FRAGMENT, "NODES"),
      height("height", shaders::DEPTH_VERTEX, shaders::HEIGHT_FRAGMENT),
      heightNodes("height", shaders::DEPTH_VERTEX, shaders::HEIGHT_FRAGMENT, "NODES"),
      soften("soften", shaders::COVER_VERTEX, shaders::SOFTEN_FRAGMENT) {}

Shadows::Shadows(int texels, const Programs& programs)
    : texels_(texels),
      programs_(programs),
      still_(MakeMap(false)),
      full_(MakeMap(true)),
      heightDepth_(gl::MakeRenderbuffer(HEIGHT_TEXELS, HEIGHT_TEXELS, GL_DEPTH_COMPONENT24)),
      heightFrame_(gl::MakeFrame()) {
  for (gl::Texture& map : heights_) map = gl::MakeTexture(HEIGHT_TEXELS, HEIGHT_TEXELS, {GL_RG16F, GL_RG, GL_FLOAT});
}

// Two bytes a texel tell half a hundredth of a unit apart, and are read quicker than four.
Shadows::Map Shadows::MakeMap(bool compares) const {
  // Both maps need the same size and depth format, since Restore copies depth from one to the
  // other. Only full_ is read with comparison, and so with linear filtering; still_ merely serves
  // as the source of copies.
  Map map{
      gl::MakeTexture(texels_, texels_,
                      {GL_DEPTH_COMPONENT16, GL_DEPTH_COMPONENT, GL_UNSIGNED_SHORT, compares ? GL_LINEAR : GL_NEAREST}),
      gl::MakeFrame()};
  // Acts on the texture that is bound, so it relies on MakeTexture leaving the new one bound.
  if (compares) glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
  glBindFramebuffer(GL_FRAMEBUFFER, map.frame);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, map.depth, 0);
  // The frame has no colour attachment, so drawing and reading of colour are switched off to keep
  // it complete.
  glDrawBuffer(GL_NONE);
  glReadBuffer(GL_NONE);
  return map;
}

// What is drawn anew for all that stands costs as much as several pictures. So whoever appears or stops counts as
// standing only when the others have come to rest too; in a new scene all do at once.
void Shadows::Follow(const std::vector<DrawList::Body>& bodies) {
  // Another body may have come into the memory of one that went.
  auto isKnown = [&](const DrawList::Body& body) {
    auto found = tracks_.find(body.owner);
    return found != tracks_.end() && found->second.mesh == body.mesh.get();
  };
  // A scene counts as new when fewer than half of its bodies are known, as with 4 of 10, or when
  // an unknown body has a mesh in parts. With 5 of 10 known it is still the old one.
  bool isNewScene =
      size_t(std::ranges::count_if(bodies, isKnown)) * 2 < bodies.size() ||
      std::ranges::any_of(bodies, [&](auto& body) { return !body.mesh->parts.empty() && !isKnown(body); });
  bool isSettling = false;
  for (const DrawList::Body& body : bodies) {
    Track& track = tracks_[body.owner];
    // A new track starts with no mesh, so it takes this branch too. A body that only turns about
    // its own point stops standing but stays rooted, because the fourth column, its position, is
    // unchanged.
    if (track.mesh != body.mesh.get())
      track = {.mesh = body.mesh.get(), .stands = isNewScene};
    else if (track.place != body.place)
      track.pictures = 0, track.stands = false, track.isRooted &= track.place[3] == body.place[3];
    else
      ++track.pictures;
    track.place = body.place;
    track.seen = pictures_;
    // Bodies that moved in this very picture have a count of 0 and are left out, so one that never
    // rests doesn't hold up the others.
    isSettling |= body.nodes.empty() && !track.stands && track.pictures > 0 && track.pictures < SETTLED;
  }
  for (auto& [owner, track] : tracks_) {
    // If one body has rested for 40 pictures and another for 10, the first waits until the second
    // reaches 30. Both then stand at once and still_ is redrawn once instead of twice. After 120
    // pictures a body stands regardless.
    track.stands |= track.pictures >= (isSettling ? LONGEST_WAIT : SETTLED);
    // The root stays at the last standing place while the body sways, which keeps the number for
    // the heights the same.
    if (track.stands) track.isRooted = true, track.root = track.place;
  }
  // Works only because Update raises pictures_ before it calls Follow; otherwise tracks of bodies
  // that went would look fresh.
  std::erase_if(tracks_, [&](auto& t) { return t.second.seen != pictures_; });
}

bool Shadows::FitTo(const std::vector<vec3>& seen, vec3 sunFrom, vec3 across) {
  // First measures in the sun's space of the last fit, and again after turn_ has changed. The
  // camera's right is used only for a new fit, so turning the view alone redraws nothing while the
  // seen space stays inside. It must not run along the sunlight, or the cross product has no
  // direction.
  Bounds needed;
  auto measure = [&] {
    needed = Bounds();
    for (vec3 p : seen) needed.Add(vec3(turn_ * vec4(p, 1)));
    return needed.Size();
  };
  vec3 size = measure(), had = fitted_.Size();
  auto within = [](vec3 a, vec3 b) { return a.x <= b.x && a.y <= b.y; };
  // Seen ground of 40 by 30 units is fitted as 49.6 by 37.2, about 1845 square units. It is fitted
  // again when a corner leaves that, when the seen area shrinks to about 706, or when the sun's
  // direction differs at all.
  bool fits = sunFrom == sunFrom_ && within(fitted_.low, needed.low) && within(needed.high, fitted_.high) &&
              had.x * had.y < size.x * size.y * (1 + 2 * MARGIN) * (1 + 2 * MARGIN) * TOO_LARGE;
  if (fits) return false;
  sunFrom_ = sunFrom;
  // Neighbours in a row of the picture are neighbours in a row of the map too: memory is read along its rows.
  turn_ = glm::lookAtLH(vec3(0), -sunFrom, glm::cross(across, sunFrom));
  size = measure();
  fitted_ = {needed.low - size * MARGIN, needed.high + size * MARGIN};
  toSun_ = glm::orthoLH_NO(fitted_.low.x, fitted_.high.x, fitted_.low.y, fitted_.high.y, -DEPTH, DEPTH) * turn_;
  return true;
}

void Shadows::DrawBodies(const std::vector<const DrawList::Body*>& bodies, GlMeshes& meshes, const mat4& toPicture,
                         bool heights) {
  const gl::Program& plain = heights ? programs_.height : programs_.depth;
  const gl::Program& moving = heights ? programs_.heightNodes : programs_.depthNodes;
  // Bodies without nodes come first and those with nodes second, so the program changes only once.
  // The matrix also serves to leave out mesh parts that lie outside the map.
  SetFrame(plain, toPicture);
  for (const DrawList::Body* body : bodies) {
    if (!body->nodes.empty() || (heights && body->onlyShadow)) continue;
    plain.Set("place", body->place);
    std::vector<const MeshPart*> parts;
    for (const MeshPart& part : body->mesh->parts)
      if (part.bounds.Moved(body->place).IsSeenBy(toPicture)) parts.push_back(&part);
    if (body->mesh->parts.empty())
      meshes.Get(body->mesh).Draw(GlMesh::Both);
    else
      meshes.Get(body->mesh).Draw(GlMesh::Both, parts);
  }
  SetFrame(moving, toPicture);
  for (const DrawList::Body* body : bodies) {
    if (body->nodes.empty()) continue;
    moving.Set("place", body->place);
    moving.Set("nodes", body->nodes.data(), int(body->nodes.size()));
    meshes.Get(body->mesh).Draw(body->isFigure ? GlMesh::Coarse : GlMesh::Both);
  }
}

void Shadows::Update(DrawList& list, GlMeshes& meshes, vec3 sunFrom, const std::vector<vec3>& seen, float landSize,
                     bool throws) {
  ++pictures_;
  Follow(list.bodies);
  std::vector<const DrawList::Body*> standing, moving, rooted;
  // Land size enters in steps of 1/64 unit, so a smaller change may go unnoticed.
  uint64_t print = uint64_t(landSize * 64), rootedPrint = print;
  for (DrawList::Body& body : list.bodies) {
    const Track& track = tracks_[body.owner];
    body.stands = body.nodes.empty() && track.stands;
    if (body.nodes.empty() && track.isRooted) {
      rooted.push_back(&body);
      // Mixes in the root, not the present place, so a swaying body doesn't cause new heights.
      // When they are drawn for another reason, its present place is used.
      rootedPrint = Mix(rootedPrint, Fingerprint(body, track.root));
    }
    if (body.stands) {
      standing.push_back(&body);
      print = Mix(print, Fingerprint(body, body.place));
    } else {
      moving.push_back(&body);
    }
  }
  print = Mix(print, throws);
  bool changed = print != standing_;
  standing_ = print;
  landSize_ = landSize;

  glEnable(GL_DEPTH_TEST);
  // Clearing and copying depth obey this mask too, so it must be on before any of the maps is
  // touched.
  glDepthMask(GL_TRUE);
  glDisable(GL_BLEND);
  glEnable(GL_CULL_FACE);
  glFrontFace(GL_CW);
  // Stands before the viewport and the polygon offset are set, because DrawHeights sets a viewport
  // of its own and its depths should not be shifted.
  if (std::exchange(rooted_, rootedPrint) != rootedPrint) DrawHeights(rooted, list, meshes);

  glViewport(0, 0, texels_, texels_);
  glEnable(GL_POLYGON_OFFSET_FILL);
  // Pushes the stored depths away from the sun, so that lit surfaces don't shadow themselves
  // through rounding.
  glPolygonOffset(1.6f, 3);
  // FitTo must stay on the left: if changed came first, it would be skipped and toSun_ would keep
  // the old fit.
  if (FitTo(seen, sunFrom, list.eye.right) || changed) {
    glBindFramebuffer(GL_FRAMEBUFFER, still_.frame);
    glClear(GL_DEPTH_BUFFER_BIT);
    if (throws) DrawBodies(standing, meshes, toSun_, false);
    if (throws && list.land && !list.land->isFlat) {
      DrawList::Body land{list.land->mesh};
      DrawBodies({&land}, meshes, toSun_, false);
    }
    // The whole map is marked as covered, so the loop below copies all of the new still_ into
    // full_.
    covered_ = {{0, 0, texels_, texels_}};
  }
  for (const Rectangle& part : covered_) Restore(part);
  covered_.clear();
  reach_.corners.clear();
  // The predicate also records each body's rectangle for the next picture's Restore and its space
  // for Reach, so it relies on being called once for each body.
  std::erase_if(moving, [&](const DrawList::Body* body) {
    auto part = PartOf(*body);
    if (!part) return true;  // its shadow falls where nobody looks
    covered_.push_back(*part);
    AddReach(*body);
    return false;
  });
  glBindFramebuffer(GL_FRAMEBUFFER, full_.frame);
  if (throws) DrawBodies(moving, meshes, toSun_, false);
  glDisable(GL_POLYGON_OFFSET_FILL);
}

void Shadows::Restore(const Rectangle& p) {
  glBindFramebuffer(GL_READ_FRAMEBUFFER, still_.frame);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, full_.frame);
  glBlitFramebuffer(p.left, p.low, p.right, p.high, p.left, p.low, p.right, p.high, GL_DEPTH_BUFFER_BIT, GL_NEAREST);
}

// The light runs along the map's depth, so the rectangle of a body also holds its shadow. With
// 1000 texels a middle at 0 gives 500, widened to 498 on the low side and 503 on the high side. A
// body beyond the edge has both sides clamped to the same texel and yields none.
std::optional<Shadows::Rectangle> Shadows::PartOf(const DrawList::Body& body) const {
  Bounds clip = body.bounds.Moved(toSun_);
  auto texel = [&](float c, int more) {
    return std::clamp(int((c * 0.5f + 0.5f) * float(texels_)) + more, 0, texels_);
  };
  Rectangle part{texel(clip.low.x, -2), texel(clip.low.y, -2), texel(clip.high.x, 3), texel(clip.high.y, 3)};
  if (part.left >= part.right || part.low >= part.high) return std::nullopt;
  return part;
}

// A box along the sun's light, wider by what softens a shadow's edge.
void Shadows::AddReach(const DrawList::Body& body) {
  constexpr float OFF_SURFACES = 0.06f, SOFT_TEXELS = 3;  // by which shaders look beside a point
  // Each edge is walked once in either direction, so the six faces are wound alike and close the
  // box.
  constexpr int SIDES[6][4] = {{0, 2, 3, 1}, {4, 5, 7, 6}, {0, 1, 5, 4}, {2, 6, 7, 3}, {0, 4, 6, 2}, {1, 3, 7, 5}};
  vec3 ground = fitted_.Size();
  // Turns texels into units: 50 units of ground on 1000 texels give 0.06 + 3 * 0.05 = 0.21.
  float more = OFF_SURFACES + SOFT_TEXELS * std::max(ground.x, ground.y) * Texel();
  Bounds reach = Bounds{body.bounds.low - more, body.bounds.high + more}.Moved(toSun_);
  // Stretches the box to the far end of the light's range, as the shadow may fall on anything
  // behind the body.
  reach.high.z = 1;
  mat4 fromSun = glm::inverse(toSun_);
  auto corner = [&](int i) { return Flats::Corner{vec3(fromSun * vec4(reach.Corner(i), 1))}; };
  for (auto& side : SIDES) reach_.Quad(corner(side[0]), corner(side[1]), corner(side[2]), corner(side[3]));
}

void Shadows::DrawHeights(const std::vector<const DrawList::Body*>& rooted, const DrawList& list, GlMeshes& meshes) {
  // The land's size must be above zero, as it spans the projection here and divides the radius
  // below.
  float half = landSize_ / 2;
  mat4 fromAbove =
      glm::orthoLH_NO(-half, half, -half, half, -60.0f, 60.0f) * glm::lookAtLH(vec3(0), vec3(0, -1, 0), vec3(0, 0, 1));
  auto drawInto = [&](const gl::Texture& map, GLuint depth) {
    glBindFramebuffer(GL_FRAMEBUFFER, heightFrame_);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, map, 0);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth);
  };
  drawInto(heights_[0], heightDepth_);
  glViewport(0, 0, HEIGHT_TEXELS, HEIGHT_TEXELS);
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
  // Faces count whichever way they are turned, so surfaces seen from behind also leave their
  // height.
  glDisable(GL_CULL_FACE);
  DrawBodies(rooted, meshes, fromAbove, true);
  if (list.land) {
    DrawList::Body land{list.land->mesh};
    DrawBodies({&land}, meshes, fromAbove, true);
  }
  glDisable(GL_DEPTH_TEST);
  const gl::Program& soften = programs_.soften;
  soften.Use();
  soften.Set("picture", 0);
  // Converts units to texels: land of 128 units gives radii of 2.2 and 8.8.
  soften.Set("radius", vec2(NEAR_SOFT, FAR_SOFT) / landSize_ * float(HEIGHT_TEXELS));
  glActiveTexture(GL_TEXTURE0);
  glBindVertexArray(none_);
  // Softens along the rows from map 0 into 1, then along the columns from 1 into 2, which
  // HeightMap hands out. No pass reads the map it writes.
  for (int pass = 0; pass < 2; ++pass) {
    drawInto(heights_[pass + 1], 0);
    glBindTexture(GL_TEXTURE_2D, heights_[pass]);
    soften.Set("direction", pass ? vec2(0, 1) : vec2(1, 0));
    glDrawArrays(GL_TRIANGLES, 0, 3);
  }
  glEnable(GL_DEPTH_TEST);
  glEnable(GL_CULL_FACE);
}
