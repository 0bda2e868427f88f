#include "engine/render/target.h"

namespace {
constexpr GLenum COLOURS_AND_NORMALS[] = {GL_COLOR_ATTACHMENT0, GL_COLOR_ATTACHMENT1};
void Attach(GLenum place, GLuint texture) { glFramebufferTexture2D(GL_FRAMEBUFFER, place, GL_TEXTURE_2D, texture, 0); }
void Attach(GLenum place, const gl::Renderbuffer& buffer) {
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
}
gl::Frame MakeFrame() {
  gl::Frame frame = gl::MakeFrame();
  glBindFramebuffer(GL_FRAMEBUFFER, frame);
  return frame;
}
}  // namespace

void Target::Make(const Form& form) {
  if (form == form_) return;
  *this = Target();
  form_ = form;
  int w = form.size.x, h = form.size.y;
  if (!form.into) picture_ = gl::MakeTexture(w, h);
  GLuint picture = form.into ? form.into : GLuint(picture_);
  finished_ = MakeFrame();
  Attach(GL_COLOR_ATTACHMENT0, picture);
  if (form.storesSurfaces) {
    surfaces_ = MakeSurfaces();
    glBindFramebuffer(GL_FRAMEBUFFER, finished_);
    Attach(GL_DEPTH_ATTACHMENT, surfaces_.depths);
    light_ = MakeFrame();
    Attach(GL_COLOR_ATTACHMENT0, picture);
    return;
  }
  depth_ = gl::MakeRenderbuffer(w, h, GL_DEPTH_COMPONENT24, form.samples);
  if (form.samples > 0) {
    smoothColour_ = gl::MakeRenderbuffer(w, h, GL_RGBA8, form.samples);
    smooth_ = MakeFrame();
    Attach(GL_COLOR_ATTACHMENT0, smoothColour_);
  }
  Attach(GL_DEPTH_ATTACHMENT, depth_);
}

Target::Surfaces Target::MakeSurfaces() const {
  int w = form_.size.x, h = form_.size.y;
  gl::TextureForm exact{.filter = GL_NEAREST};
  Surfaces made{gl::MakeTexture(w, h, exact), gl::MakeTexture(w, h, exact),
                gl::MakeTexture(w, h, {GL_DEPTH_COMPONENT24, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT, GL_NEAREST}),
                MakeFrame()};
  Attach(GL_COLOR_ATTACHMENT0, made.colours);
  Attach(GL_COLOR_ATTACHMENT1, made.normals);
  Attach(GL_DEPTH_ATTACHMENT, made.depths);
  glDrawBuffers(2, COLOURS_AND_NORMALS);
  return made;
}

void Target::BeginSurfaces() {
  glBindFramebuffer(GL_FRAMEBUFFER, surfaces_.frame);
  glViewport(0, 0, form_.size.x, form_.size.y);
}

void Target::KeepSurfaces() {
  glActiveTexture(GL_TEXTURE0 + FIRST_STORED);  // what the picture is drawn with stays bound
  if (!kept_.frame) kept_ = MakeSurfaces();
  CopySurfaces(surfaces_.frame, kept_.frame);
}

void Target::BringBackSurfaces() { CopySurfaces(kept_.frame, surfaces_.frame); }

// One copy takes one picture of colours, and the depths with it.
void Target::CopySurfaces(GLuint from, GLuint to) const {
  int w = form_.size.x, h = form_.size.y;
  glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
  const GLenum onlyNormals[] = {GL_NONE, GL_COLOR_ATTACHMENT1};
  glReadBuffer(GL_COLOR_ATTACHMENT0);
  glDrawBuffer(GL_COLOR_ATTACHMENT0);
  glBlitFramebuffer(0, 0, w, h, 0, 0, w, h, GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT, GL_NEAREST);
  glReadBuffer(GL_COLOR_ATTACHMENT1);
  glDrawBuffers(2, onlyNormals);
  glBlitFramebuffer(0, 0, w, h, 0, 0, w, h, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  glDrawBuffers(2, COLOURS_AND_NORMALS);
  glBindFramebuffer(GL_FRAMEBUFFER, surfaces_.frame);
}

void Target::BeginLight() {
  glBindFramebuffer(GL_FRAMEBUFFER, light_);
  GLenum unit = GL_TEXTURE0 + FIRST_STORED;
  for (const gl::Texture* t : {&surfaces_.colours, &surfaces_.normals, &surfaces_.depths}) {
    glActiveTexture(unit++);
    glBindTexture(GL_TEXTURE_2D, *t);
  }
}

void Target::BeginPicture() {
  glBindFramebuffer(GL_FRAMEBUFFER, form_.samples > 0 ? smooth_ : finished_);
  glViewport(0, 0, form_.size.x, form_.size.y);
}

void Target::Finish() {
  if (form_.samples == 0) return;
  int w = form_.size.x, h = form_.size.y;
  glBindFramebuffer(GL_READ_FRAMEBUFFER, smooth_);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, finished_);
  glBlitFramebuffer(0, 0, w, h, 0, 0, w, h, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}
