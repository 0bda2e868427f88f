/*
 * Turns a DrawList into a picture with OpenGL. Draw fills the uniform block first, because the
 * choice of programs further down reads it back, and then takes the solids along one of three
 * paths: depth alone, surfaces stored and lit afterwards, or shading at once. In the stored path
 * StageOf sorts bodies into what stands still, what moves and the rest, so that the still surfaces
 * can be kept from one picture to the next. Sky, outlines and blended triangles follow on top of
 * the solids, and need their depth. Programs are built when their words are first asked for.
 */
#include "engine/render/scene_drawing.h"

#include <cstddef>

#include "engine/render/noise.h"
#include "engine/render/scenery.h"
#include "engine/render/shaders.h"

namespace {
constexpr int NOISE_TEXELS = 256;
constexpr double TIDE = 1000;  // seconds after which all water is where it was: a float has no more
constexpr float SHORE = 0.1f;  // units above the water up to which land may show some

gl::Texture MakeNoise() {
  std::vector<uint8_t> texels(size_t(NOISE_TEXELS) * NOISE_TEXELS);
  for (int y = 0; y < NOISE_TEXELS; ++y)
    for (int x = 0; x < NOISE_TEXELS; ++x) {
      float sum = 0, share = 0.5f;
      // The five shares are 0.5, 0.275, 0.151, 0.083 and 0.046, together about 1.055. Dividing by
      // 1.05 therefore brings the sum back to the scale of a single octave, and the clamp catches
      // what still lies outside before it becomes a byte.
      for (int octave = 0; octave < 5; ++octave, share *= 0.55f)
        sum += share * TilingNoise(vec2(x, y) / float(NOISE_TEXELS), 8 << octave, uint32_t(octave));
      texels[size_t(y) * NOISE_TEXELS + size_t(x)] = uint8_t(std::clamp(sum / 1.05f, 0.0f, 1.0f) * 255);
    }
  // Nobody sees where one size follows another in waves and clouds, and both at once would cost twice as much.
  gl::TextureForm form{GL_R8, GL_RED, GL_UNSIGNED_BYTE, GL_LINEAR, GL_REPEAT, true, GL_LINEAR_MIPMAP_NEAREST};
  return gl::MakeTexture(NOISE_TEXELS, NOISE_TEXELS, form, texels.data());
}

// Whether land fills the whole picture: through each corner, one comes below all of it without leaving it.
bool FillsPicture(const Bounds& land, const mat4& toClip) {
  // Each corner of the picture is turned back into a line from the near plane to the far one. If
  // all four lines cross the height of the land's lowest point within its rectangle, so does
  // everything between them, because a rectangle has no dents. A false answer costs no more than
  // drawing the sky.
  mat4 back = glm::inverse(toClip);
  auto isOver = [&](vec3 p) { return p.x > land.low.x && p.x < land.high.x && p.z > land.low.z && p.z < land.high.z; };
  for (vec2 corner : {vec2(-1, -1), vec2(1, -1), vec2(-1, 1), vec2(1, 1)}) {
    vec4 near = back * vec4(corner, -1, 1), far = back * vec4(corner, 1, 1);
    vec3 from = vec3(near) / near.w, to = vec3(far) / far.w;
    // From here on, from.y lies above the lowest height and to.y below it, so the divisor in the
    // next step cannot be zero. With heights 10 and -30 and a lowest point of 0, the crossing lies
    // at 10 / 40, a quarter of the way.
    if (from.y <= land.low.y || to.y >= land.low.y) return false;
    if (!isOver(from) || !isOver(glm::mix(from, to, (from.y - land.low.y) / (from.y - to.y)))) return false;
  }
  return true;
}

// StageOf and DrawBody share this test: a body that passes it is never stored, and tint and fade
// are set only together with the word LOOK.
bool LooksOther(const Look& look) { return look.tint != vec3(0) || look.opacity < 1 || look.grey > 0; }

// The first texture goes to unit 0, the next to unit 1 and so on. The order of the list in Draw
// must match the first names in the maps of Use.
void BindTextures(std::initializer_list<GLuint> textures) {
  GLenum unit = GL_TEXTURE0;
  for (GLuint texture : textures) {
    glActiveTexture(unit++);
    glBindTexture(GL_TEXTURE_2D, texture);
  }
}
}  // namespace

SceneDrawing::SceneDrawing()
    : noise_(MakeNoise()),
      block_(gl::MakeBuffer()),
      flatCorners_(gl::MakeBuffer()),
      flatArray_(gl::MakeArray()),
      none_(gl::MakeArray()) {
  glBindBuffer(GL_UNIFORM_BUFFER, block_);
  glBufferData(GL_UNIFORM_BUFFER, sizeof(FrameBlock), nullptr, GL_DYNAMIC_DRAW);
  // The array remembers the buffer that is bound while the pointers are set, so DrawFlats can
  // refill flatCorners_ without describing the corners again. none_ stays without attributes: it
  // is there because a core context draws nothing unless some array is bound.
  glBindVertexArray(flatArray_);
  glBindBuffer(GL_ARRAY_BUFFER, flatCorners_);
  auto place = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
  using Corner = Flats::Corner;
  glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, sizeof(Corner), place(offsetof(Corner, at)));
  glVertexAttribPointer(1, 4, GL_FLOAT, GL_FALSE, sizeof(Corner), place(offsetof(Corner, colour)));
  glVertexAttribPointer(2, 2, GL_FLOAT, GL_FALSE, sizeof(Corner), place(offsetof(Corner, uv)));
  for (GLuint i = 0; i < 3; ++i) glEnableVertexAttribArray(i);
}

// The whole string is the key, so the same words in another order would build a second program.
// References stay valid while others are added, since a map does not move its entries.
const gl::Program& SceneDrawing::Use(const std::string& words) {
  gl::Program& program = programs_[words];
  if (!program) {
    struct Sources {
      const char *kind, *vertex, *fragment;
      bool shades;
    };
    // The first kind that the words start with is taken. The empty one matches everything, so it
    // must stay last, and the search always finds something: "FLAT GRID" takes FLAT, while "STORED
    // NODES" passes all the named kinds and ends with the solids.
    const Sources kinds[] = {{"FLAT", shaders::FLAT_VERTEX, shaders::FLAT_FRAGMENT, false},
                             {"OUTLINE", shaders::OUTLINE_VERTEX, shaders::OUTLINE_FRAGMENT, false},
                             {"LIGHTING", shaders::LIGHTING_VERTEX, shaders::STORED_FRAGMENT, true},
                             {"DISTANCE", shaders::SKY_VERTEX, shaders::DISTANCE_FRAGMENT, false},
                             {"SKY", shaders::SKY_VERTEX, shaders::SKY_FRAGMENT, false},
                             {"", shaders::SOLID_VERTEX, shaders::SOLID_FRAGMENT, true}};
    const Sources& s =
        *std::find_if(std::begin(kinds), std::end(kinds), [&](auto& k) { return words.starts_with(k.kind); });
    std::string head = shaders::FRAME, fragment = words.starts_with("LIGHTING") ? shaders::CARRIED_FRAME : head;
    if (s.shades) fragment += shaders::SURFACE;
    // Programs that store surfaces go without the shading source, as their light is worked out
    // later by LIGHTING.
    if (s.shades && words.find("STORED") == std::string::npos) fragment += shaders::SHADE;
    program = gl::Program(words, head + s.vertex, fragment + s.fragment, words);
    program.Use();
    program.BindBlock("Frame", 0);
    const char* maps[] = {"shadowMap",    "heightMap",    "groundMap",  "noiseMap",
                          "storedColour", "storedNormal", "storedDepth"};
    // The place in the list is the texture's unit. A program remembers its samplers' units, so
    // once is enough.
    for (int unit = 0; unit < int(std::size(maps)); ++unit) program.Set(maps[unit], unit);
  }
  program.Use();
  return program;
}

void SceneDrawing::SetFrame(const DrawList& list, const mat4& toClip, const Light& light, const Shadows& shadows,
                            vec2 pixels, const Manner& manner) {
  frame_.toClip = toClip;
  frame_.toShadow = shadows.ToSun();
  frame_.eye = vec4(list.eye.at, light.exposure);
  frame_.sunFrom = vec4(glm::normalize(light.from), shadows.Texel());
  frame_.sun = vec4(light.sun, 0), frame_.sky = vec4(light.sky, 0), frame_.bounce = vec4(light.bounce, 0);
  frame_.haze = light.haze.Vec() * light.haze.Vec();
  frame_.fog = list.land ? light.fog : vec4(1e6f, 2e6f, 0, 1);
  frame_.dark = list.land ? vec4(light.dark, 0) : vec4(1e6f, 2e6f, 0, 0);
  // The point where the middle of the view meets height 0, or the eye itself if it never does.
  frame_.focus = vec4(Ray{list.eye.at, list.eye.forward}.AtHeight(0).value_or(list.eye.at), 0);
  // Land without water gets a level of -1000. The time starts again every 1000 seconds, so 2503.5
  // becomes 503.5 and keeps its fine steps as a float.
  frame_.land = vec4(shadows.HeightMapSize(), list.land ? list.land->size : 1,
                     list.land ? list.land->water.value_or(-1e3f) : 0, float(std::fmod(list.time, TIDE)));
  frame_.screen = vec4(1.0f / pixels, manner.corners, manner.softLight ? 0 : 1);
  frame_.cover = light.cover;
  glBindBuffer(GL_UNIFORM_BUFFER, block_);
  // Copied byte by byte, so FrameBlock has to be laid out just as the shaders' block is. frame_
  // also stays here for DrawSurfaces, which compares it, and for DrawBody and DrawLand, which look
  // at its cover.
  glBufferSubData(GL_UNIFORM_BUFFER, 0, sizeof frame_, &frame_);
  glBindBufferBase(GL_UNIFORM_BUFFER, 0, block_);
}

GLuint SceneDrawing::PaintOf(const DrawList& list, int coarse) {
  // Must come before the lookup: the key is a bare address, and a new paint made where an expired
  // one lay would otherwise get the old one's texture. A change of coarseness drops all of them.
  std::erase_if(paints_, [&](auto& p) { return coarse != coarsePaint_ || p.second.first.expired(); });
  coarsePaint_ = coarse;
  if (!list.land) return 0;
  auto& [source, texture] = paints_[list.land->paint.get()];
  if (!texture) {
    source = list.land->paint;
    Picture paint = list.land->paint->Make(coarse);
    gl::TextureForm form;
    form.mipmaps = coarse > 0;
    texture = gl::MakeTexture(paint.width, paint.height, form, paint.rgba.data());
  }
  return texture;
}

void SceneDrawing::Draw(const DrawList& list, const mat4& toClip, const Light& light, const Shadows& shadows,
                        Target& target, const Manner& manner) {
  SetFrame(list, toClip, light, shadows, target.GetForm().size, manner);
  GLuint paint = PaintOf(list, manner.coarsePaint);
  // StageOf and DrawBody read this, so it has to be set before any solid is sorted into a stage.
  mirrors_ = manner.mirrors;
  BindTextures({shadows.SunMap(), shadows.HeightMap(), paint, noise_});
  // The passes below count on this state. The helpers that change depth, culling or winding put
  // them back before they return.
  glDepthFunc(GL_LESS);
  glDepthMask(GL_TRUE);
  glCullFace(GL_BACK);
  glFrontFace(GL_CW);
  glDisable(GL_BLEND);
  glDisable(GL_SCISSOR_TEST);
  glEnable(GL_DEPTH_TEST);
  glEnable(GL_CULL_FACE);
  glClearColor(manner.background.r, manner.background.g, manner.background.b, manner.background.a);
  // Colour needs no clearing here, as DrawStored covers every point. This path returns before the
  // sky, the outlines, the flats and Finish.
  if (manner.onlyDepth) {
    target.BeginPicture();
    glClear(GL_DEPTH_BUFFER_BIT);
    DrawSolids(list, toClip, Stage::All, manner.flushes);
    target.BeginLight();
    return DrawStored("DISTANCE", toClip);
  }
  if (target.GetForm().storesSurfaces) {
    DrawSurfaces(list, toClip, shadows, target, manner);
    target.BeginLight();
    DrawStored(mirrors_ ? "LIGHTING SHINY" : "LIGHTING", toClip);
    target.EndLight();
    target.BeginPicture();
    // Bodies that could not be stored, such as one with an opacity of 0.5, are shaded directly
    // over the lit picture and tested against its depth.
    DrawSolids(list, toClip, Stage::Rest, manner.flushes);
  } else {
    target.BeginPicture();
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    DrawSolids(list, toClip, Stage::All, manner.flushes);
  }
  // Without land there is no sky either, and the background stays.
  if (list.land && !FillsPicture(list.land->mesh->bounds, toClip)) DrawSky(toClip);
  if (manner.outlines) DrawOutlines(list, toClip, manner.thinnest / float(target.GetForm().size.y));
  glEnable(GL_BLEND);
  // Blended triangles are tested against the solids' depth but write none, so they do not cut
  // holes into each other; what is drawn later lies on top.
  glDepthMask(GL_FALSE);
  glDisable(GL_CULL_FACE);
  DrawFlats(list.grid, "FLAT GRID", false);
  DrawFlats(list.marks, "FLAT", false);
  DrawFlats(list.smoke, "FLAT", false);
  DrawFlats(list.lights, "FLAT ADDS", true);
  DrawFlats(list.clouds, "FLAT CLOUD", false);
  glDepthMask(GL_TRUE);
  glDisable(GL_BLEND);
  target.Finish();
}

// While the camera rests, most of a picture is what it was: it is kept as soon as two pictures had the same.
void SceneDrawing::DrawSurfaces(const DrawList& list, const mat4& toClip, const Shadows& shadows, Target& target,
                                const Manner& manner) {
  // Gathers all that the stored surfaces are compared by. Something new that changes how still
  // things look must be added here too, or an outdated picture would be brought back.
  StillScene still{.frame = frame_, .coarsePaint = manner.coarsePaint, .mirrors = mirrors_};
  // Left in, the time would make any two pictures differ, and nothing would ever be kept.
  still.frame.land.w = 0;  // the time, which only what moves shows
  still.heights = shadows.HeightMapContent(), still.shadows = shadows.StandingContent();
  if (list.land) still.land = list.land->mesh, still.paint = list.land->paint;
  for (const DrawList::Body& body : list.bodies)
    if (StageOf(body) == Stage::Still && body.bounds.IsSeenBy(toClip)) still.bodies.push_back({body.mesh, body.place});
  if (still.land != target.kept.land) target.kept = {};  // of a scene that may have gone
  target.BeginSurfaces();
  if (still == target.kept) {
    target.BringBackSurfaces();
  } else {
    glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    DrawSolids(list, toClip, Stage::Still, manner.flushes);
    // A camera on its way does not pay for copies it cannot use. If the scenes are A, B, B, B, the
    // second B is drawn and kept, and the third is brought back. The copy is made before
    // DrawMoving, so that nothing that moves gets into it.
    if (manner.rests || still == target.last) {
      target.KeepSurfaces();
      target.kept = still;
    }
  }
  target.last = std::move(still);
  DrawMoving(list, toClip, shadows, target, manner.flushes);
}

// Marks all points whose light may be another one in each picture: what moves, and what its shadow can reach.
void SceneDrawing::DrawMoving(const DrawList& list, const mat4& toClip, const Shadows& shadows, const Target& target,
                              bool flushes) {
  // Moving solids write 1 wherever they are in front. The volumes of Reach then count on top of
  // that, and what ends at something other than 0 is marked.
  glEnable(GL_STENCIL_TEST);
  glStencilFunc(GL_ALWAYS, 1, 255);
  glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
  DrawSolids(list, toClip, Stage::Moving, flushes);
  if (target.SharesLight()) {
    // Behind a point inside a closed space lies one more of its far sides than of its near ones.
    glStencilOpSeparate(GL_FRONT, GL_KEEP, GL_DECR_WRAP, GL_KEEP);
    // Both directions wrap, because the order of the sides is not known: a near side first takes 0
    // to 255, and the far side brings it back to 0.
    glStencilOpSeparate(GL_BACK, GL_KEEP, GL_INCR_WRAP, GL_KEEP);
    glColorMask(false, false, false, false);
    glDepthMask(GL_FALSE);
    glDisable(GL_CULL_FACE);
    // Sides beyond the far plane would be cut off and missing from the count, so their depth is
    // clamped instead.
    glEnable(GL_DEPTH_CLAMP);
    DrawFlats(shadows.Reach(), "FLAT", false);
    glDisable(GL_DEPTH_CLAMP);
    glEnable(GL_CULL_FACE);
    glDepthMask(GL_TRUE);
    glColorMask(true, true, true, true);
  }
  glDisable(GL_STENCIL_TEST);
}

SceneDrawing::Stage SceneDrawing::StageOf(const DrawList::Body& body) const {
  // The lighting pass is SHINY for the whole picture or not at all. With mirrors off, a figure
  // therefore cannot be stored and is shaded by itself as Rest.
  bool isStored = (!body.isFigure || mirrors_) && !LooksOther(body.look);  // a figure's metal always mirrors
  return !isStored ? Stage::Rest : body.stands ? Stage::Still : Stage::Moving;
}

// Nearest first, so that little is drawn twice; the land comes last, or first where surfaces are stored.
void SceneDrawing::DrawSolids(const DrawList& list, const mat4& toClip, Stage stage, bool flushes) {
  struct Seen {
    const DrawList::Body* body;
    float distance;
  };
  std::vector<Seen> seen;
  for (const DrawList::Body& body : list.bodies) {
    Stage own = StageOf(body);
    // A standing body with a lively mesh is drawn in both stored stages: in Still with the word
    // STILL, and in Moving with just its lively triangles.
    bool flutters = stage == Stage::Moving && own == Stage::Still && body.mesh->isLively;  // where it stands
    if (body.onlyShadow || (stage != Stage::All && stage != own && !flutters)) continue;
    if (!body.bounds.IsSeenBy(toClip)) continue;
    // What is divided sorts its own parts.
    float distance = body.mesh->parts.empty() ? glm::distance(body.bounds.Middle(), list.eye.at) : 1e6f;
    // Figures come before everything else and divided meshes after it: a figure 12 units away
    // counts as -999988, a plain body at 5 as 5, a divided one as 1000000. Equal ones keep the
    // list's order, as the sort is stable.
    seen.push_back({&body, body.isFigure ? distance - 1e6f : distance});
  }
  std::stable_sort(seen.begin(), seen.end(), [](const Seen& a, const Seen& b) { return a.distance < b.distance; });
  // Stored, a hidden point costs little, and the land fills its points while the processor turns the other corners.
  auto drawLand = [&] {
    DrawLand(*list.land, toClip, stage);
    if (flushes) glFlush();
  };
  if (list.land && IsStored(stage)) drawLand();
  for (GlMesh::Kind kind : {GlMesh::Shiny, GlMesh::Matte}) {
    for (const Seen& s : seen) DrawBody(*s.body, toClip, list.eye.at, kind, stage);
    if (flushes) glFlush();
  }
  // Stage::Rest draws no land, because Still and Moving have stored it by then.
  if (list.land && stage == Stage::All) drawLand();
}

void SceneDrawing::DrawBody(const DrawList::Body& body, const mat4& toClip, vec3 eye, GlMesh::Kind kind, Stage stage) {
  bool onlyLively = stage == Stage::Moving && body.stands;
  if (body.isFigure || onlyLively) {  // all of it in one
    // DrawSolids calls this once for Shiny and once for Matte. What goes in a single piece is
    // drawn in the first call and skipped in the second, or it would be drawn twice.
    if (kind == GlMesh::Matte) return;
    kind = onlyLively ? GlMesh::Lively : GlMesh::Both;
  } else if ((kind == GlMesh::Shiny ? body.mesh->shiny : body.mesh->matte).empty()) {
    return;
  }
  bool isShiny = kind != GlMesh::Matte && (mirrors_ || body.isFigure);
  // SHINY is left out of stored bodies, since mirroring belongs to the lighting pass. A tinted
  // figure with nodes that is not lively gets "SHINY NODES FIGURE LOOK".
  std::string words = IsStored(stage) ? "STORED" : isShiny ? "SHINY" : "";
  if (!body.nodes.empty()) words += " NODES";
  if (body.isFigure)
    words += " FIGURE";
  else if (frame_.cover.a > 0)
    words += " COVER";
  if (LooksOther(body.look)) words += " LOOK";
  if (body.mesh->isLively) words += stage == Stage::Still ? " STILL" : " LIVELY";
  const gl::Program& program = Use(words);
  program.Set("place", body.place);
  if (!body.nodes.empty()) program.Set("nodes", body.nodes.data(), int(body.nodes.size()));
  if (LooksOther(body.look)) {
    program.Set("tint", body.look.tint);
    program.Set("fade", vec2(body.look.opacity, body.look.grey));
  }
  const GlMesh& mesh = meshes.Get(body.mesh);
  if (body.mesh->parts.empty() || onlyLively) return mesh.Draw(kind);
  std::vector<const MeshPart*> seen;
  // The bounds of parts are in the mesh's own space, so they are tested with the body's place
  // included. Only parts in view are drawn, the nearest first.
  for (const MeshPart& part : body.mesh->parts)
    if (part.bounds.IsSeenBy(toClip * body.place)) seen.push_back(&part);
  auto distance = [&](const MeshPart* p) { return glm::distance(vec3(body.place * vec4(p->bounds.Middle(), 1)), eye); };
  std::sort(seen.begin(), seen.end(), [&](auto* a, auto* b) { return distance(a) < distance(b); });
  mesh.Draw(kind, seen);
}

// What lies dry needs no water's colours, which cost more than all else about the land.
void SceneDrawing::DrawLand(const DrawList::Land& land, const mat4& toClip, Stage stage) {
  std::vector<const MeshPart*> dry, wet;
  // With water at 2, a part whose lowest point is 2.05 counts as wet, because it lies below 2.1.
  // Without water all parts are dry.
  for (const MeshPart& part : land.mesh->parts)
    if (part.bounds.IsSeenBy(toClip))
      (land.water && part.bounds.low.y < *land.water + SHORE ? wet : dry).push_back(&part);
  std::string words = IsStored(stage) ? "STORED GROUND" : "GROUND";
  if (frame_.cover.a > 0) words += " COVER";
  auto draw = [&](const std::vector<const MeshPart*>& parts) {
    if (parts.empty()) return;
    Use(words).Set("place", mat4(1));
    meshes.Get(land.mesh).Draw(GlMesh::Matte, parts);
  };
  // Stage::All draws both groups, Still only the dry one and Moving only the wet one. Wet parts
  // thus stay out of the kept surfaces and are marked in the stencil like bodies that move.
  if (stage != Stage::Moving) draw(dry);
  words += " SHINY";
  if (stage != Stage::Still) draw(wet);  // water never rests
}

void SceneDrawing::DrawStored(const std::string& words, const mat4& toClip) {
  // Without the depth test no depth is written either, so the solids' depth survives this
  // triangle. The inverse matrix lets the shader find its way from the picture back into the
  // world.
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  Use(words).Set("fromClip", glm::inverse(toClip));
  glBindVertexArray(none_);
  glDrawArrays(GL_TRIANGLES, 0, 3);
  glEnable(GL_DEPTH_TEST);
  glEnable(GL_CULL_FACE);
}

// Last, as far away as can be: only points that nothing has filled are paid for.
void SceneDrawing::DrawSky(const mat4& toClip) {
  // The sky lies at the depth the picture was cleared to, and GL_LESS would reject it there.
  glDepthFunc(GL_LEQUAL);
  glDisable(GL_CULL_FACE);
  Use("SKY").Set("fromClip", glm::inverse(toClip));
  glBindVertexArray(none_);
  glDrawArrays(GL_TRIANGLES, 0, 3);
  glEnable(GL_CULL_FACE);
  glDepthFunc(GL_LESS);
}

// Figures once more, a little larger and inside out, so that only their silhouettes show.
void SceneDrawing::DrawOutlines(const DrawList& list, const mat4& toClip, float thinnest) {
  constexpr float WIDTH = 0.0011f;
  const gl::Program& program = Use("OUTLINE");
  // Turning the camera does not change the length of this row, so it is the vertical zoom: 1.732
  // for a field of 60 degrees. At distance 1 the picture is 2 / zoom units high, so one pixel of
  // 1080 is about 0.00107 units.
  float zoom = glm::length(vec3(toClip[0][1], toClip[1][1], toClip[2][1]));
  program.Set("line", vec2(WIDTH, thinnest * 2 / zoom));
  // With the winding swapped, culling removes the sides that face the eye and leaves the far ones.
  // The offset then pushes these back a little further, behind the figure's own surface.
  glFrontFace(GL_CCW);
  glEnable(GL_POLYGON_OFFSET_FILL);
  glPolygonOffset(4, 40);
  for (const DrawList::Body& body : list.bodies) {
    if (!body.isFigure || body.look.opacity < 1 || !body.bounds.IsSeenBy(toClip)) continue;
    program.Set("place", body.place);
    program.Set("nodes", body.nodes.data(), int(body.nodes.size()));
    meshes.Get(body.mesh).DrawShell(*body.mesh);
  }
  glDisable(GL_POLYGON_OFFSET_FILL);
  glFrontFace(GL_CW);
}

// With adds, light of 0.5 takes a point from 0.2 to 0.6 but one at 0.8 only to 0.9. Opacity has
// factors of its own in both cases, so that it builds up: 0.5 over 0.5 gives 0.75.
void SceneDrawing::DrawFlats(const Flats& flats, const char* words, bool adds) {
  if (flats.corners.empty()) return;
  Use(words);
  // Light adds the less the brighter it is already: nothing burns out by day.
  if (adds)
    glBlendFuncSeparate(GL_ONE_MINUS_DST_COLOR, GL_ONE, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  else
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  glBindVertexArray(flatArray_);
  glBindBuffer(GL_ARRAY_BUFFER, flatCorners_);
  // Asking for new storage each time lets the driver leave the old corners to draws that still
  // read them.
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(flats.corners.size() * sizeof(Flats::Corner)), flats.corners.data(),
               GL_STREAM_DRAW);
  glDrawArrays(GL_TRIANGLES, 0, GLsizei(flats.corners.size()));
}
