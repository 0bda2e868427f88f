#include "engine/render/target.h"

namespace {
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
    gl::TextureForm exact{.filter = GL_NEAREST};
    colours_ = gl::MakeTexture(w, h, exact);
    normals_ = gl::MakeTexture(w, h, exact);
    depths_ = gl::MakeTexture(w, h, {GL_DEPTH_COMPONENT24, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT, GL_NEAREST});
    glBindFramebuffer(GL_FRAMEBUFFER, finished_);
    Attach(GL_DEPTH_ATTACHMENT, depths_);
    surfaces_ = MakeFrame();
    Attach(GL_COLOR_ATTACHMENT0, colours_);
    Attach(GL_COLOR_ATTACHMENT1, normals_);
    Attach(GL_DEPTH_ATTACHMENT, depths_);
    const GLenum both[] = {GL_COLOR_ATTACHMENT0, GL_COLOR_ATTACHMENT1};
    glDrawBuffers(2, both);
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

void Target::BeginSurfaces() {
  glBindFramebuffer(GL_FRAMEBUFFER, surfaces_);
  glViewport(0, 0, form_.size.x, form_.size.y);
}

void Target::BeginLight() {
  glBindFramebuffer(GL_FRAMEBUFFER, light_);
  GLenum unit = GL_TEXTURE0 + FIRST_STORED;
  for (const gl::Texture* t : {&colours_, &normals_, &depths_}) {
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
