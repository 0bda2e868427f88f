/*
 * Passes text input, the composition rectangle and the clipboard on to SDL, but only while its
 * video part is running.
 */
#include "engine/input/keyboard.h"

#include <SDL.h>

void ShowKeyboard(bool on) {
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
  on ? SDL_StartTextInput() : SDL_StopTextInput();
}

void PlaceSuggestions(vec2 at, vec2 size) {
  static SDL_Rect told{};
  SDL_Rect place{int(at.x), int(at.y), int(size.x), int(size.y)};
  if (!SDL_WasInit(SDL_INIT_VIDEO) || SDL_RectEquals(&place, &told)) return;
  told = place;
  SDL_SetTextInputRect(&place);
}

namespace {
std::string own;
}
void Clipboard::Set(const std::string& text) {
  own = text;
  if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(text.c_str());
}
std::string Clipboard::Get() {
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return own;
  // SDL allocates this text and the caller must free it, hence the copy; null becomes an empty
  // string.
  char* text = SDL_GetClipboardText();
  std::string copy = text ? text : "";
  SDL_free(text);
  return copy;
}
