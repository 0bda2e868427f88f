#pragma once
#include "engine/render/draw_list.h"
#include "engine/render/gl_mesh.h"
#include "engine/render/light.h"
#include "engine/render/shadows.h"
#include "engine/render/target.h"

// Draws what the views want into a target: solids in their light, outlines, then marks, smoke and glows.
class SceneDrawing {
 public:
  SceneDrawing();
  struct Manner {
    vec4 background{0};
    float corners = 0;  // how dark they are
    bool outlines = true;
    float thinnest = 1;  // pixels of an outline; thinner ones fall apart into dots
    bool softLight = true;
    bool mirrors = true;
    int coarsePaint = 0;
    bool flushes = false;    // while the processor's other threads draw one part, the first prepares the next
    bool rests = false;      // the next pictures are seen from the same place
    bool onlyDepth = false;  // how far away everything is, in place of its colours; the target stores surfaces
  };
  void Draw(const DrawList& list, const mat4& toClip, const Light& light, const Shadows& shadows, Target& target,
            const Manner& manner);
  GlMeshes meshes;

 private:
  // What is stored comes first: what stands still, then what moves.
  enum class Stage { All, Still, Moving, Rest };
  static bool IsStored(Stage stage) { return stage == Stage::Still || stage == Stage::Moving; }
  Stage StageOf(const DrawList::Body& body) const;
  // A program by the words that select what it can do: "SHINY NODES".
  const gl::Program& Use(const std::string& words);
  void SetFrame(const DrawList& list, const mat4& toClip, const Light& light, const Shadows& shadows, vec2 pixels,
                const Manner& manner);
  GLuint PaintOf(const DrawList& list, int coarse);
  void DrawSurfaces(const DrawList& list, const mat4& toClip, const Shadows& shadows, Target& target,
                    const Manner& manner);
  void DrawMoving(const DrawList& list, const mat4& toClip, const Shadows& shadows, const Target& target, bool flushes);
  void DrawSolids(const DrawList& list, const mat4& toClip, Stage stage, bool flushes);
  void DrawBody(const DrawList::Body& body, const mat4& toClip, vec3 eye, GlMesh::Kind kind, Stage stage);
  void DrawLand(const DrawList::Land& land, const mat4& toClip, Stage stage);
  void DrawStored(const std::string& words, const mat4& toClip);
  void DrawSky(const mat4& toClip);
  void DrawOutlines(const DrawList& list, const mat4& toClip, float thinnest);
  void DrawFlats(const Flats& flats, const char* words, bool adds);

  std::map<std::string, gl::Program> programs_;
  std::map<const LandPaint*, std::pair<std::weak_ptr<const LandPaint>, gl::Texture>> paints_;
  int coarsePaint_ = 0;  // of those that are there
  bool mirrors_ = true;  // in the picture that is being drawn,
  FrameBlock frame_;     // which knows this
  gl::Texture noise_;
  gl::Buffer block_, flatCorners_;
  gl::Array flatArray_, none_;
};
