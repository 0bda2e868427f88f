/*
 * Carries pictures between memory, PNG and the graphics card. SDL_image reads and writes the
 * files: SurfaceOf lends it a picture's own points, while FromPng converts whatever it has read to
 * four bytes a point. PictureTexture uploads a picture and owns the texture until it is destroyed
 * itself.
 */
#include "engine/render/picture.h"

#include <SDL_image.h>

#include "engine/render/gl.h"
#include "engine/render/screen.h"

namespace {
using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

Surface SurfaceOf(const Picture& p) {
  // The surface borrows the points without a copy, so the picture must outlive it.
  return {SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint8_t*>(p.rgba.data()), p.width, p.height, 32, p.width * 4,
                                             SDL_PIXELFORMAT_RGBA32),
          SDL_FreeSurface};
}

// Its width and height stand at the beginning of the file: a small one can hold a picture that fills all memory.
bool IsPngToRead(SDL_RWops& file) {
  constexpr int PLACE_OF_SIZE = 16;
  constexpr uint32_t LONGEST_SIDE = 4096;
  if (!IMG_isPNG(&file)) return false;
  // A PNG begins with 8 bytes of signature, then 4 each for length and type of its first chunk;
  // width and height follow.
  SDL_RWseek(&file, PLACE_OF_SIZE, RW_SEEK_SET);
  uint32_t width = SDL_ReadBE32(&file), height = SDL_ReadBE32(&file);
  // Back to the start, as the loader reads from where the stream stands.
  SDL_RWseek(&file, 0, RW_SEEK_SET);
  return width <= LONGEST_SIDE && height <= LONGEST_SIDE;
}
}  // namespace

bool Picture::WritePng(const std::string& path, std::string* error) const {
  Surface surface = SurfaceOf(*this);
  bool written = surface && IMG_SavePNG(surface.get(), path.c_str()) == 0;
  if (!written && error) *error = path + ": " + SDL_GetError();
  return written;
}

std::string Picture::ToPng() const {
  Surface surface = SurfaceOf(*this);
  std::string bytes(rgba.size() + rgba.size() / 8 + 4096, 0);  // longer than any picture of that size
  // The stream can't enlarge the string, so the room has to suffice from the beginning: 100 x 100
  // points get 49096 bytes.
  SDL_RWops* out = SDL_RWFromMem(bytes.data(), int(bytes.size()));
  bool written = surface && out && !rgba.empty() && IMG_SavePNG_RW(surface.get(), out, 0) == 0;
  // Where the stream stands after writing is the length of the file, and it can only be asked
  // before the stream is closed.
  bytes.resize(written ? size_t(SDL_RWtell(out)) : 0);
  if (out) SDL_RWclose(out);
  return bytes;
}

std::optional<Picture> Picture::FromPng(std::string_view bytes) {
  SDL_RWops* in = SDL_RWFromConstMem(bytes.data(), int(bytes.size()));
  Surface read{in && IsPngToRead(*in) ? IMG_LoadPNG_RW(in) : nullptr, SDL_FreeSurface};
  if (in) SDL_RWclose(in);
  Surface plain{read ? SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0) : nullptr, SDL_FreeSurface};
  if (!plain) return std::nullopt;
  Picture picture{plain->w, plain->h, {}};
  for (int y = 0; y < plain->h; ++y) {
    // Copied row by row, since a surface's pitch may be longer than its points need.
    auto* row = static_cast<const uint8_t*>(plain->pixels) + ptrdiff_t(y) * plain->pitch;
    picture.rgba.insert(picture.rgba.end(), row, row + size_t(plain->w) * 4);
  }
  return picture;
}

Picture Picture::Halved() const {
  // An odd last column or row is left out: 5 x 3 becomes 2 x 1.
  Picture half{width / 2, height / 2, {}};
  half.rgba.reserve(size_t(half.width) * size_t(half.height) * 4);
  for (int y = 0; y < half.height; ++y)
    for (int x = 0; x < half.width; ++x) {
      const uint8_t *upper = At(2 * x, 2 * y), *lower = At(2 * x, 2 * y + 1);
      // The 2 added before dividing rounds to the nearest: 1, 2, 2 and 2 give 2 instead of 1.
      for (int k = 0; k < 4; ++k)
        half.rgba.push_back(uint8_t((upper[k] + upper[k + 4] + lower[k] + lower[k + 4] + 2) / 4));
    }
  return half;
}

PictureTexture::PictureTexture(const Picture& picture) : size_(picture.width, picture.height) {
  if (!Screen::Get() || picture.rgba.empty()) return;
  gl::Texture made = gl::MakeTexture(picture.width, picture.height, {.mipmaps = true}, picture.rgba.data());
  // Ownership passes from the wrapper to id_, which the destructor deletes.
  id_ = made.Release();
}
PictureTexture::~PictureTexture() {
  if (id_) gl::DeleteTexture(id_);
}
