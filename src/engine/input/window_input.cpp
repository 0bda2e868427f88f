#include "engine/input/window_input.h"

#include <SDL.h>

namespace {
constexpr int MOST_WAIT = 100;  // milliseconds

// A letter of another script stands for the Latin one on the same key, so that copying works everywhere.
SDL_Keycode LatinOf(const SDL_Keysym& key) {
  bool isLetter = key.scancode >= SDL_SCANCODE_A && key.scancode <= SDL_SCANCODE_Z;
  bool isForeign = key.sym > 0xFF && !(key.sym & SDLK_SCANCODE_MASK);
  return isLetter && isForeign ? SDLK_a + (key.scancode - SDL_SCANCODE_A) : key.sym;
}

Key KeyOf(const SDL_Keysym& key) {
  SDL_Keycode code = LatinOf(key);
  if (code >= SDLK_a && code <= SDLK_z) return Key(int(Key::A) + code - SDLK_a);
  if (code >= SDLK_0 && code <= SDLK_9) return Key(int(Key::Num0) + code - SDLK_0);
  if (code >= SDLK_F1 && code <= SDLK_F12) return Key(int(Key::F1) + code - SDLK_F1);
  switch (code) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK:
      return Key::Back;
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
      return Key::Enter;
    case SDLK_SPACE:
      return Key::Space;
    case SDLK_BACKSPACE:
      return Key::Backspace;
    case SDLK_DELETE:
      return Key::Delete;
    case SDLK_LEFT:
      return Key::Left;
    case SDLK_RIGHT:
      return Key::Right;
    case SDLK_UP:
      return Key::Up;
    case SDLK_DOWN:
      return Key::Down;
    case SDLK_HOME:
      return Key::Home;
    case SDLK_END:
      return Key::End;
    case SDLK_TAB:
      return Key::Tab;
    case SDLK_LCTRL:
    case SDLK_RCTRL:
      return Key::Control;
    case SDLK_LSHIFT:
    case SDLK_RSHIFT:
      return Key::Shift;
    case SDLK_LALT:
    case SDLK_RALT:
      return Key::Alt;
    default:
      return Key::None;
  }
}

// Touches carry long numbers; the game counts fingers from 0.
std::vector<std::optional<SDL_FingerID>> touches;
int FingerOf(SDL_FingerID id, bool ends) {
  auto mine = std::find(touches.begin(), touches.end(), id);
  if (mine == touches.end()) mine = std::find(touches.begin(), touches.end(), std::nullopt);
  if (mine == touches.end()) mine = touches.emplace(touches.end());
  *mine = ends ? std::nullopt : std::optional(id);
  return int(mine - touches.begin());
}

// The mouse's buttons that the game knows to be down.
struct Buttons {
  bool left = false, right = false;
  bool& Of(uint8_t button) { return button == SDL_BUTTON_LEFT ? left : right; }
} buttons;

class Teller {
 public:
  Teller(Screen& screen, Input& input) : screen_(screen), input_(input) {
    int width = 1, height = 1;
    SDL_GetWindowSize(screen.Window(), &width, &height);
    pixels_ = vec2(screen.Width(), screen.Height()) / vec2(std::max(width, 1), std::max(height, 1));
  }

  void Tell(const SDL_Event& e, WindowNews& news) {
    switch (e.type) {
      case SDL_QUIT:
        news.isClosed = true;
        break;
      case SDL_WINDOWEVENT:
        TellWindow(e.window, news);
        break;
      case SDL_MOUSEMOTION:
        input_.SetMouse(true);
        input_.Move(pixels_ * vec2(e.motion.x, e.motion.y));
        break;
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP:
        TellButton(e.button);
        break;
      case SDL_MOUSEWHEEL:
        input_.Turn(e.wheel.preciseY);
        break;
      case SDL_FINGERDOWN:
      case SDL_FINGERMOTION:
      case SDL_FINGERUP:
        TellFinger(e.tfinger);
        break;
      case SDL_KEYDOWN:
        if (e.key.keysym.sym == SDLK_F11 && !e.key.repeat)
          news.wantsFullScreen = true;
        else
          input_.KeyDown(KeyOf(e.key.keysym));
        break;
      case SDL_KEYUP:
        input_.KeyUp(KeyOf(e.key.keysym));
        break;
      case SDL_TEXTINPUT:
        if (!IsCommand()) input_.Type(e.text.text);
        break;
    }
  }

 private:
  // Of a command, other scripts tell the letter as well. With Alt it leads to a third sign on a key.
  static bool IsCommand() {
    SDL_Keymod held = SDL_GetModState();
    return (held & KMOD_CTRL) && !(held & KMOD_ALT);
  }
  void TellWindow(const SDL_WindowEvent& e, WindowNews& news) {
    if (e.event == SDL_WINDOWEVENT_MINIMIZED || e.event == SDL_WINDOWEVENT_HIDDEN) news.isHidden = true;
    if (e.event == SDL_WINDOWEVENT_RESTORED || e.event == SDL_WINDOWEVENT_SHOWN) news.isHidden = false;
    if (e.event != SDL_WINDOWEVENT_FOCUS_LOST) return;
    input_.ReleaseAll();
    buttons = {};
    touches.clear();  // the end of a touch that the system has taken away is not told
  }
  void TellButton(const SDL_MouseButtonEvent& e) {
    if (e.button != SDL_BUTTON_LEFT && e.button != SDL_BUTTON_RIGHT) return;
    int finger = e.button == SDL_BUTTON_LEFT ? 0 : Input::SecondButton;
    vec2 at = pixels_ * vec2(e.x, e.y);
    bool isDown = e.state == SDL_PRESSED, wasDown = std::exchange(buttons.Of(e.button), isDown);
    // After a drag that another window has ended, the system holds the next press back and tells only its release.
    if (isDown || (!wasDown && screen_.HasFocus())) input_.Press(at, finger);
    if (!isDown) input_.Release(at, finger);
  }
  void TellFinger(const SDL_TouchFingerEvent& e) {
    vec2 at = vec2(e.x, e.y) * vec2(screen_.Width(), screen_.Height());
    int finger = FingerOf(e.fingerId, e.type == SDL_FINGERUP);
    if (e.type == SDL_FINGERDOWN)
      input_.Press(at, finger);
    else if (e.type == SDL_FINGERUP)
      input_.Release(at, finger);
    else
      input_.Move(at, finger);
  }

  Screen& screen_;
  Input& input_;
  vec2 pixels_{1};  // in one unit of the window
};
}  // namespace

WindowNews ReadWindow(Screen& screen, Input& input, bool waits) {
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // a touch is told once
  WindowNews news;
  Teller teller(screen, input);
  SDL_Event e;
  if (waits && SDL_WaitEventTimeout(&e, MOST_WAIT)) teller.Tell(e, news);
  while (SDL_PollEvent(&e)) teller.Tell(e, news);
  return news;
}
