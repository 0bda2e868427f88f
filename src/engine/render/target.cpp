/*
 * Sets up the frames that a camera draws into and moves pictures between them. Drawing goes
 * straight to the finished frame, through one with several samples that Finish merges, or over
 * stored surfaces that are lit afterwards. With stored surfaces, a picture may call KeepSurfaces,
 * and its EndLight then saves the light as well. Later pictures call BringBackSurfaces before
 * BeginLight and light only marked points. One state tells these cases apart and falls back to the
 * plain one at each EndLight.
 */
#include "engine/render/target.h"

namespace {
constexpr GLenum COLOURS_AND_NORMALS[] = {GL_COLOR_ATTACHMENT0, GL_COLOR_ATTACHMENT1};
void Attach(GLenum place, GLuint texture) { glFramebufferTexture2D(GL_FRAMEBUFFER, place, GL_TEXTURE_2D, texture, 0); }
void Attach(GLenum place, const gl::Renderbuffer& buffer) {
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
}
// Both frames are of that size.
void Copy(GLuint from, GLuint to, glm::ivec2 size, GLbitfield what) {
  glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
  glBlitFramebuffer(0, 0, size.x, size.y, 0, 0, size.x, size.y, what, GL_NEAREST);
}
// The new frame stays bound, because Attach works on whichever frame is bound at the time.
gl::Frame MakeFrame() {
  gl::Frame frame = gl::MakeFrame();
  glBindFramebuffer(GL_FRAMEBUFFER, frame);
  return frame;
}
}  // namespace

void Target::Make(const Form& form) {
  // Any difference, even in the samples alone, drops all frames, the kept surfaces and the record
  // of what stood on them.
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
    // Making the surfaces has bound their own frame, so the finished one must be bound again.
    glBindFramebuffer(GL_FRAMEBUFFER, finished_);
    Attach(GL_DEPTH_ATTACHMENT, surfaces_.depths);
    lit_ = MakeFrame();
    Attach(GL_COLOR_ATTACHMENT0, picture);
    // Only the stencil is attached here: it picks the points to light, while the depths are read
    // as a texture.
    Attach(GL_STENCIL_ATTACHMENT, surfaces_.depths);
    return;
  }
  depth_ = gl::MakeRenderbuffer(w, h, GL_DEPTH_COMPONENT24, form.samples);
  if (form.samples > 0) {
    smoothColour_ = gl::MakeRenderbuffer(w, h, GL_RGBA8, form.samples);
    smooth_ = MakeFrame();
    Attach(GL_COLOR_ATTACHMENT0, smoothColour_);
  }
  // Goes to the frame bound last: the one with samples if there is one, otherwise the finished
  // one.
  Attach(GL_DEPTH_ATTACHMENT, depth_);
}

Target::Surfaces Target::MakeSurfaces() const {
  int w = form_.size.x, h = form_.size.y;
  // Stored values are read point by point; blending neighbours would mix normals of different
  // surfaces.
  gl::TextureForm exact{.filter = GL_NEAREST};
  Surfaces made{gl::MakeTexture(w, h, exact), gl::MakeTexture(w, h, exact),
                gl::MakeTexture(w, h, {GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL, GL_UNSIGNED_INT_24_8, GL_NEAREST}),
                MakeFrame()};
  Attach(GL_COLOR_ATTACHMENT0, made.colours);
  Attach(GL_COLOR_ATTACHMENT1, made.normals);
  Attach(GL_DEPTH_STENCIL_ATTACHMENT, made.depths);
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
  use_ = Use::First;
}

void Target::BringBackSurfaces() {
  CopySurfaces(kept_.frame, surfaces_.frame);
  use_ = Use::Again;
}

// One copy takes one picture of colours, and the depths with it.
void Target::CopySurfaces(GLuint from, GLuint to) const {
  // Which buffers are read and drawn is remembered by each frame, so both must be bound before
  // these are chosen.
  glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
  const GLenum onlyNormals[] = {GL_NONE, GL_COLOR_ATTACHMENT1};
  glReadBuffer(GL_COLOR_ATTACHMENT0);
  glDrawBuffer(GL_COLOR_ATTACHMENT0);
  Copy(from, to, form_.size, GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
  glReadBuffer(GL_COLOR_ATTACHMENT1);
  // A copy writes to all open draw buffers, so the colours are shut while the normals go over.
  // Both are opened again afterwards for later drawing.
  glDrawBuffers(2, onlyNormals);
  Copy(from, to, form_.size, GL_COLOR_BUFFER_BIT);
  glDrawBuffers(2, COLOURS_AND_NORMALS);
  glBindFramebuffer(GL_FRAMEBUFFER, surfaces_.frame);
}

void Target::BeginLight() {
  if (use_ == Use::Again) {
    // Starts from the light saved by EndLight, so a picture that kept its surfaces must have been
    // lit to the end before.
    Copy(keptLit_, lit_, form_.size, GL_COLOR_BUFFER_BIT);
    glEnable(GL_STENCIL_TEST);
    // Points with a stencil of 0 keep the copied light; the test leaves the marks as they are.
    glStencilFunc(GL_NOTEQUAL, 0, 255);
    glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
  }
  glBindFramebuffer(GL_FRAMEBUFFER, lit_);
  GLenum unit = GL_TEXTURE0 + FIRST_STORED;
  // Colours, normals and depths land on units 4, 5 and 6, in this order.
  for (const gl::Texture* t : {&surfaces_.colours, &surfaces_.normals, &surfaces_.depths}) {
    glActiveTexture(unit++);
    glBindTexture(GL_TEXTURE_2D, *t);
  }
}

void Target::EndLight() {
  glDisable(GL_STENCIL_TEST);
  // Whatever the use was, it ends with this picture; only the one that kept its surfaces goes on
  // to save its light.
  if (std::exchange(use_, Use::Once) != Use::First) return;
  if (!keptLit_) {
    keptLit_ = MakeFrame();
    keptPicture_ = gl::MakeRenderbuffer(form_.size.x, form_.size.y, GL_RGBA8);
    Attach(GL_COLOR_ATTACHMENT0, keptPicture_);
  }
  Copy(lit_, keptLit_, form_.size, GL_COLOR_BUFFER_BIT);
  // The stencil kept earlier lacks marks made since. The saved light includes what was drawn
  // there, so later pictures must get these marks back and light those points anew.
  Copy(surfaces_.frame, kept_.frame, form_.size, GL_STENCIL_BUFFER_BIT);
}

void Target::BeginPicture() {
  glBindFramebuffer(GL_FRAMEBUFFER, form_.samples > 0 ? smooth_ : finished_);
  glViewport(0, 0, form_.size.x, form_.size.y);
}

void Target::Finish() {
  // Copying from several samples to one merges them, which smooths the edges.
  if (form_.samples > 0) Copy(smooth_, finished_, form_.size, GL_COLOR_BUFFER_BIT);
}
