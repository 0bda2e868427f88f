#pragma once
// OpenGL 3.3 in a few owning classes. Included by sources only.
#include <epoxy/gl.h>

#include "engine/render/picture.h"

namespace gl {
// Deletes its name when it ends, unless the context has ended before.
template <void (*Delete)(GLuint)>
class Name {
 public:
  Name() = default;
  explicit Name(GLuint id) : id_(id) {}
  Name(Name&& other) noexcept : id_(std::exchange(other.id_, 0)) {}
  Name& operator=(Name&& other) noexcept {
    std::swap(id_, other.id_);
    return *this;
  }
  ~Name() {
    if (id_) Delete(id_);
  }
  operator GLuint() const { return id_; }
  GLuint Release() { return std::exchange(id_, 0); }  // for an owner of another kind

 private:
  GLuint id_ = 0;
};
void DeleteTexture(GLuint id);
void DeleteBuffer(GLuint id);
void DeleteArray(GLuint id);
void DeleteFrame(GLuint id);
void DeleteRenderbuffer(GLuint id);
void DeleteProgram(GLuint id);
using Texture = Name<DeleteTexture>;
using Buffer = Name<DeleteBuffer>;
using Array = Name<DeleteArray>;
using Frame = Name<DeleteFrame>;
using Renderbuffer = Name<DeleteRenderbuffer>;
Buffer MakeBuffer();
Array MakeArray();
Frame MakeFrame();

struct TextureForm {
  GLint internal = GL_RGBA8;
  GLenum format = GL_RGBA;
  GLenum type = GL_UNSIGNED_BYTE;
  GLint filter = GL_LINEAR;
  GLint wrap = GL_CLAMP_TO_EDGE;
  bool mipmaps = false;
  GLint smaller = GL_LINEAR_MIPMAP_LINEAR;  // how those are read
};
Texture MakeTexture(int width, int height, const TextureForm& form = {}, const void* texels = nullptr);
// More than one sample for smooth edges; read it by copying the frame that it belongs to.
Renderbuffer MakeRenderbuffer(int width, int height, GLenum format, int samples = 0);

// What a frame holds, upright.
Picture ReadFrame(GLuint frame, int width, int height);

// A shader program. Names are those in the source; a name that the compiler dropped is ignored.
class Program {
 public:
  Program() = default;
  // Defines are words that select parts of the source: "SHINY FIGURE".
  Program(std::string_view name, std::string_view vertex, std::string_view fragment, std::string_view defines = "");
  void Use() const;
  void Set(const char* uniform, int value) const;
  void Set(const char* uniform, float value) const;
  void Set(const char* uniform, vec2 value) const;
  void Set(const char* uniform, vec3 value) const;
  void Set(const char* uniform, vec4 value) const;
  void Set(const char* uniform, const mat4& value) const;
  void Set(const char* uniform, const mat4* values, int count) const;
  void BindBlock(const char* block, GLuint place) const;
  explicit operator bool() const { return id_; }

 private:
  GLint Find(const char* uniform) const;
  Name<DeleteProgram> id_;
  mutable std::vector<std::pair<std::string, GLint>> places_;
};
}  // namespace gl
