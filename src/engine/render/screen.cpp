/*
 * Opens the window with its OpenGL context and owns the picture that frames are drawn into. Open
 * prepares SDL and makes the Screen that Get then finds. Follow sizes the picture from the window,
 * times detail_; Begin binds and clears it, and End copies it to the window and swaps. Put, Read
 * and TakeBackdrop work on that same picture. The targets need the context, so they are made after
 * it and go before it.
 */
#include "engine/render/screen.h"

#include <SDL.h>

#include "engine/render/gl.h"

namespace {
Screen* opened = nullptr;
// A picture of 1280 by 720 gives a backdrop of 320 by 180, so the same few samples blur four times
// as far.
constexpr int BACKDROP_SHRINK = 4;

// Needs no vertex data: the corners lie at -1 and 3, so one triangle covers the whole picture, and
// over it at runs from 0 to 1.
const char* COVER_VERTEX = R"(
out vec2 at;
void main() {
  at = vec2(gl_VertexID == 1 ? 2 : 0, gl_VertexID == 2 ? 2 : 0);
  gl_Position = vec4(at * 2.0 - 1.0, 0, 1);
})";
// Blurs in one direction at a time: 13 samples twice in place of 169. Dividing by the sum of the
// weights keeps the brightness.
const char* BLUR_FRAGMENT = R"(
in vec2 at;
out vec4 colour;
uniform sampler2D picture;
uniform vec2 step;
void main() {
  vec3 sum = vec3(0);
  float weights = 0.0;
  for (int k = -6; k <= 6; ++k) {
    float weight = exp(-float(k * k) / 14.0);
    sum += weight * texture(picture, at + step * float(k)).rgb;
    weights += weight;
  }
  colour = vec4(sum / weights, 1);
})";
}  // namespace

struct Screen::Targets {
  struct Target {
    gl::Texture texture;
    gl::Frame frame;
    int width = 0, height = 0;
    // Does nothing at the same size, so it may be called often. Otherwise the contents are lost
    // and the new frame stays bound.
    void Make(int w, int h) {
      if (w == width && h == height) return;
      width = w, height = h;
      texture = gl::MakeTexture(w, h);
      frame = gl::MakeFrame();
      glBindFramebuffer(GL_FRAMEBUFFER, frame);
      glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    }
  };
  Target picture;
  Target backdrop[2];
  gl::Program blur;
  // The core profile draws only with a vertex array bound, even an empty one.
  gl::Array none = gl::MakeArray();
};

std::unique_ptr<Screen> Screen::Open(const Settings& settings, std::string* error) {
  auto fail = [&](const char* what) {
    if (error) *error = std::string(what) + ": " + SDL_GetError();
    return nullptr;
  };
  if (!settings.visible) {
    // Hints about the driver count only when they are set before the video subsystem starts.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  }
  SDL_SetHint(SDL_HINT_IME_INTERNAL_EDITING, "1");  // what is being composed stands in a window of its own
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return fail("No display");
  SDL_EnableScreenSaver();
  // These must be set before the window is made, since SDL chooses its pixel format by them.
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);  // finished pictures are copied into it
  Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
  if (settings.fullScreen) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
  glm::ivec2 size{settings.width, settings.height};
  SDL_Rect free;
  if (settings.suitsDisplay && SDL_GetDisplayUsableBounds(0, &free) == 0) size = SizeWithin({free.w, free.h});
  SDL_Window* window =
      SDL_CreateWindow(settings.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y, flags);
  SDL_GLContext context = window ? SDL_GL_CreateContext(window) : nullptr;
  if (!context) {
    // The error is read first: cleaning up could put another in its place.
    fail(NO_OPENGL);
    if (window) SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return nullptr;
  }
  constexpr int LEAST_WIDTH = 480, LEAST_HEIGHT = 270;  // that a person can read and press
  if (settings.visible) SDL_SetWindowMinimumSize(window, LEAST_WIDTH, LEAST_HEIGHT);
  SDL_GL_SetSwapInterval(1);
  SDL_StopTextInput();  // until a field asks for it: an input method would compose what is typed elsewhere
  return std::unique_ptr<Screen>(new Screen(window, context));
}

Screen* Screen::Get() { return opened; }

namespace {
vec2 assumed{1280, 720};
}
vec2 Screen::Size() { return opened ? vec2(opened->width_, opened->height_) : assumed; }
void Screen::Assume(int width, int height) { assumed = {width, height}; }

Screen::Screen(SDL_Window* window, void* context) : window_(window), context_(context) {
  opened = this;
  std::string renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  for (const char* known : {"llvmpipe", "softpipe", "Software", "SwiftShader"})
    software_ |= renderer.find(known) != std::string::npos;
  targets_ = std::make_unique<Targets>();
  Follow();
}

Screen::~Screen() {
  // OpenGL objects must go while their context still exists.
  targets_.reset();
  opened = nullptr;
  SDL_GL_DeleteContext(context_);
  SDL_DestroyWindow(window_);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Screen::Follow() {
  int width = 0, height = 0;
  SDL_GL_GetDrawableSize(window_, &width, &height);
  width_ = std::max(width, 1) * detail_;  // a minimised window may have no size
  height_ = std::max(height, 1) * detail_;
  targets_->picture.Make(width_, height_);
}

void Screen::Resize(int width, int height) {
  SDL_SetWindowSize(window_, width, height);
  Follow();
}

void Screen::SetDetail(int times) {
  detail_ = times;
  Follow();
}

// In 2560 by 1440, three quarters of the height is 1080, so the usual size grows by 1.5 to 1920 by
// 1080. In 1024 by 768 nothing grows, and the width left beside the frame shrinks it to about 1016
// by 571.
glm::ivec2 Screen::SizeWithin(glm::ivec2 room) {
  constexpr vec2 USUAL{1280, 720}, FRAME{8, 40};  // the title stands above, and thin edges beside
  constexpr float SHARE = 0.75f;                  // of a large display
  vec2 size = USUAL * std::max(1.0f, SHARE * float(room.y) / USUAL.y);
  vec2 fits = (vec2(room) - FRAME) / size;
  return size * std::min({1.0f, fits.x, fits.y});
}

// The surface only borrows the picture's pixels, and SDL keeps a copy of its own for the window,
// so it can be freed at once.
void Screen::SetIcon(const Picture& icon) {
  constexpr int BITS = 32;
  auto* pixels = const_cast<uint8_t*>(icon.rgba.data());  // it only reads them
  SDL_Surface* surface =
      SDL_CreateRGBSurfaceWithFormatFrom(pixels, icon.width, icon.height, BITS, icon.width * 4, SDL_PIXELFORMAT_RGBA32);
  SDL_SetWindowIcon(window_, surface);
  SDL_FreeSurface(surface);
}

void Screen::Tell(const std::string& title, const std::string& message) {
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), message.c_str(), nullptr);
}
void Screen::SetFullScreen(bool on) { SDL_SetWindowFullscreen(window_, on ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0); }

void Screen::Minimise() { SDL_MinimizeWindow(window_); }
void Screen::ComeBack() {
  if (SDL_GetWindowFlags(window_) & SDL_WINDOW_MINIMIZED) SDL_RestoreWindow(window_);  // a large one would shrink
  SDL_RaiseWindow(window_);
}
void Screen::KeepAwake(bool awake) { awake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); }
void Screen::OpenLink(const std::string& address) { SDL_OpenURL(address.c_str()); }

bool Screen::IsVisible() const {
  std::string_view driver = SDL_GetCurrentVideoDriver();
  return driver != "offscreen" && driver != "dummy";
}

bool Screen::HasFocus() const { return SDL_GetWindowFlags(window_) & SDL_WINDOW_INPUT_FOCUS; }

uint32_t Screen::PictureTexture() const { return targets_->picture.texture; }

void Screen::BindFrame() {
  glBindFramebuffer(GL_FRAMEBUFFER, targets_->picture.frame);
  glViewport(0, 0, width_, height_);
}

// Scissor and colour mask also limit a clear, so what earlier drawing left of them is undone
// first.
void Screen::Begin() {
  BindFrame();
  glDisable(GL_SCISSOR_TEST);
  glColorMask(1, 1, 1, 1);
  glClearColor(0, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT);
}

// Other sizes are stretched to fill the picture, whatever their shape. Afterwards only drawing is
// bound to the picture; reading stays on the given framebuffer.
void Screen::Put(uint32_t framebuffer, int width, int height) {
  glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, targets_->picture.frame);
  bool same = width == width_ && height == height_;
  glBlitFramebuffer(0, 0, width, height, 0, 0, width_, height_, GL_COLOR_BUFFER_BIT, same ? GL_NEAREST : GL_LINEAR);
}

// With detail_ 2, a picture of 2560 by 1440 is shown at 1280 by 720. An enabled scissor would cut
// the copy.
void Screen::End() {
  glDisable(GL_SCISSOR_TEST);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, targets_->picture.frame);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  glBlitFramebuffer(0, 0, width_, height_, 0, 0, width_ / detail_, height_ / detail_, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  SDL_GL_SwapWindow(window_);
}

Picture Screen::Read() {
  Picture picture = gl::ReadFrame(targets_->picture.frame, width_, height_);
  for (size_t i = 3; i < picture.rgba.size(); i += 4) picture.rgba[i] = 255;
  return picture;
}

TextureId Screen::TakeBackdrop() {
  Targets& t = *targets_;
  int width = std::max(1, width_ / BACKDROP_SHRINK), height = std::max(1, height_ / BACKDROP_SHRINK);
  for (auto& b : t.backdrop) b.Make(width, height);
  if (!t.blur) t.blur = gl::Program("blur", COVER_VERTEX, BLUR_FRAGMENT);
  glDisable(GL_SCISSOR_TEST);
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glDisable(GL_BLEND);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, t.picture.frame);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, t.backdrop[0].frame);
  glBlitFramebuffer(0, 0, width_, height_, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_LINEAR);
  t.blur.Use();
  t.blur.Set("picture", 0);
  glActiveTexture(GL_TEXTURE0);
  glBindVertexArray(t.none);
  glViewport(0, 0, width, height);
  // First across from backdrop 0 to 1, then along the height from 1 back to 0: a texture is never
  // read while it is drawn into, and the result ends in 0.
  for (int pass = 0; pass < 2; ++pass) {
    glBindFramebuffer(GL_FRAMEBUFFER, t.backdrop[1 - pass].frame);
    glBindTexture(GL_TEXTURE_2D, t.backdrop[pass].texture);
    t.blur.Set("step", pass ? vec2(0, 1.0f / height) : vec2(1.0f / width, 0));
    glDrawArrays(GL_TRIANGLES, 0, 3);
  }
  BindFrame();
  return t.backdrop[0].texture;
}
