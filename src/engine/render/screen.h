#pragma once
#include "engine/render/picture.h"

struct SDL_Window;

// What the game is drawn on: a window, or with the "offscreen" video driver nothing visible, with the same pictures.
//
// A frame is Begin, the world, the windows, End. All draw into one picture that the screen owns; between Begin and End
// it is the bound framebuffer. Whoever draws sets the OpenGL state that it needs, relies on none, and binds the picture
// again (BindFrame) after drawing elsewhere.
class Screen {
 public:
  struct Settings {
    std::string title;
    int width = 1280, height = 720;
    bool visible = true;  // otherwise the offscreen driver
    bool fullScreen = false;
    bool suitsDisplay = false;  // as large as looks well there, in place of the size above
  };
  static constexpr const char* NO_OPENGL = "No OpenGL 3.3";  // so the error begins where only that is missing
  // None where there is no OpenGL 3.3; the error says why.
  static std::unique_ptr<Screen> Open(const Settings& settings, std::string* error = nullptr);
  static Screen* Get();
  // A message of the system's own, for when there is no screen to show it on.
  static void Tell(const std::string& title, const std::string& message);
  ~Screen();
  Screen(const Screen&) = delete;

  // In pixels; without a screen, what it is taken to be.
  static vec2 Size();
  static void Assume(int width, int height);
  int Width() const { return width_; }  // in pixels
  int Height() const { return height_; }
  void Resize(int width, int height);  // of the window, in its own units
  void SetDetail(int times);           // draws that much larger than it shows, for pictures to keep
  void SetIcon(const Picture& icon);
  // Of a window with its frame, where so much is free.
  static glm::ivec2 SizeWithin(glm::ivec2 room);
  void SetFullScreen(bool on);
  void Minimise();
  void ComeBack();                            // in front of others, also when it was hidden
  void KeepAwake(bool awake);                 // otherwise it goes dark when the system wants it to
  void OpenLink(const std::string& address);  // in the program that the player uses for it
  // Drawn by the processor: effects should be few.
  bool IsSoftware() const { return software_; }
  // Whether anybody can see it; without a display a driver that shows nothing may have taken over.
  bool IsVisible() const;
  bool HasFocus() const;  // the keyboard writes to it
  SDL_Window* Window() const { return window_; }

  void Follow();  // takes on the window's size
  void Begin();   // clears
  void End();     // shows the frame
  void BindFrame();
  uint32_t PictureTexture() const;                        // what BindFrame draws into
  void Put(uint32_t framebuffer, int width, int height);  // fills the frame with what another one holds
  Picture Read();                                         // the frame as it is so far, or the last one
  // A blurred copy of the frame as it is so far, to stand behind windows. It lasts until the next one is taken.
  TextureId TakeBackdrop();

 private:
  struct Targets;
  Screen(SDL_Window* window, void* context);

  SDL_Window* window_;
  void* context_;
  int width_ = 0, height_ = 0;
  int detail_ = 1;
  bool software_ = false;
  std::unique_ptr<Targets> targets_;
};
