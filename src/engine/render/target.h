#pragma once
#include "engine/render/gl.h"
#include "engine/render/still_scene.h"

// What a camera draws into, ending in one texture. It works in one of three ways.
class Target {
 public:
  struct Form {
    glm::ivec2 size{0};
    int samples = 0;              // a point, for smooth edges
    bool storesSurfaces = false;  // first all surfaces, then the light on each point once
    uint32_t into = 0;            // the texture that becomes the picture; 0: an own one
    bool operator==(const Form&) const = default;
  };
  void Make(const Form& form);  // if it is not so already
  const Form& GetForm() const { return form_; }

  void BeginSurfaces();  // for what is stored
  void BeginLight();     // then for the light on it, with colours, normals and depths bound from this unit on:
  static constexpr int FIRST_STORED = 4;
  void EndLight();
  void BeginPicture();  // for the rest, or for everything
  void Finish();        // the texture holds the picture

  // Puts the surfaces aside as they are now, and brings them back in a later picture. Their light is kept with them,
  // and then only points are lit that the stencil marks, or marked in the picture whose light was kept.
  void KeepSurfaces();
  void BringBackSurfaces();
  bool SharesLight() const { return use_ != Use::Once; }  // with other pictures
  StillScene last, kept;  // what stood in the last picture, and on the surfaces that were kept

  const gl::Texture& Texture() const { return picture_; }
  GLuint Frame() const { return finished_; }

 private:
  struct Surfaces {
    gl::Texture colours, normals, depths;
    gl::Frame frame;
  };
  enum class Use { Once, First, Again };
  Surfaces MakeSurfaces() const;
  void CopySurfaces(GLuint from, GLuint to) const;

  Form form_;
  gl::Texture picture_;
  Surfaces surfaces_, kept_;
  gl::Renderbuffer smoothColour_, depth_, keptPicture_;
  gl::Frame finished_, smooth_, lit_, keptLit_;
  Use use_ = Use::Once;  // of the surfaces, in the picture that is being drawn
};
