#include "engine/render/picture.h"

#include <SDL_image.h>

bool Picture::WritePng(const std::string& path, std::string* error) const {
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint8_t*>(rgba.data()), width, height, 32,
                                                            width * 4, SDL_PIXELFORMAT_RGBA32);
  bool written = surface && IMG_SavePNG(surface, path.c_str()) == 0;
  if (!written && error) *error = path + ": " + SDL_GetError();
  SDL_FreeSurface(surface);
  return written;
}
