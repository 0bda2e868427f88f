/*
 * Makes, fills, reads and deletes OpenGL objects and builds shader programs. The Make functions
 * hand each new id to an owning Name, whose destructor comes back to the matching Delete function.
 * Whatever is filled or read here stays bound afterwards, so callers must bind again what they
 * need. A Program compiles and links in its constructor; its Set calls write to whichever program
 * is in use, so Use has to come first.
 */
#include "engine/render/gl.h"

#include <glm/gtc/type_ptr.hpp>

#include "engine/base/plain_text.h"
#include "engine/render/screen.h"

namespace gl {
// Without a Screen there is no context to delete in, so the id is just dropped; the five below do
// the same.
void DeleteTexture(GLuint id) {
  if (Screen::Get()) glDeleteTextures(1, &id);
}
void DeleteBuffer(GLuint id) {
  if (Screen::Get()) glDeleteBuffers(1, &id);
}
void DeleteArray(GLuint id) {
  if (Screen::Get()) glDeleteVertexArrays(1, &id);
}
void DeleteFrame(GLuint id) {
  if (Screen::Get()) glDeleteFramebuffers(1, &id);
}
void DeleteRenderbuffer(GLuint id) {
  if (Screen::Get()) glDeleteRenderbuffers(1, &id);
}
void DeleteProgram(GLuint id) {
  if (Screen::Get()) glDeleteProgram(id);
}

Buffer MakeBuffer() {
  GLuint id;
  glGenBuffers(1, &id);
  return Buffer(id);
}
Array MakeArray() {
  GLuint id;
  glGenVertexArrays(1, &id);
  return Array(id);
}
Frame MakeFrame() {
  GLuint id;
  glGenFramebuffers(1, &id);
  return Frame(id);
}

Texture MakeTexture(int width, int height, const TextureForm& form, const void* texels) {
  GLuint id;
  glGenTextures(1, &id);
  glBindTexture(GL_TEXTURE_2D, id);
  // Rows of texels come without gaps. At GL's default of 4, a one-byte format 3 texels wide would
  // be read 4 bytes a row.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glTexImage2D(GL_TEXTURE_2D, 0, form.internal, width, height, 0, form.format, form.type, texels);
  if (form.mipmaps) glGenerateMipmap(GL_TEXTURE_2D);
  // Needed without mipmaps too: GL's default filter reads them, and a texture that lacks them
  // would be incomplete.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, form.mipmaps ? form.smaller : form.filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, form.filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, form.wrap);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, form.wrap);
  return Texture(id);
}

Renderbuffer MakeRenderbuffer(int width, int height, GLenum format, int samples) {
  GLuint id;
  glGenRenderbuffers(1, &id);
  glBindRenderbuffer(GL_RENDERBUFFER, id);
  GLint most = 0;
  glGetIntegerv(GL_MAX_SAMPLES, &most);
  // Asking for more samples than the card allows is an error, so 8 become 4 where 4 is the most.
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, std::min(samples, most), format, width, height);
  return Renderbuffer(id);
}

Picture ReadFrame(GLuint frame, int width, int height) {
  size_t row = size_t(width) * 4;
  std::vector<uint8_t> upsideDown(row * size_t(height));
  glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, upsideDown.data());
  Picture picture{width, height, std::vector<uint8_t>(upsideDown.size())};
  // GL counts rows from the bottom: with a height of 3, row 0 of the picture comes from row 2.
  for (size_t y = 0; y < size_t(height); ++y)
    std::copy_n(&upsideDown[(size_t(height) - 1 - y) * row], row, &picture.rgba[y * row]);
  return picture;
}

namespace {
GLuint Compile(std::string_view name, GLenum kind, const std::string& head, std::string_view source) {
  GLuint shader = glCreateShader(kind);
  const char* parts[] = {head.data(), source.data()};
  // Lengths are passed because a string_view need not end in a zero.
  GLint lengths[] = {GLint(head.size()), GLint(source.size())};
  glShaderSource(shader, 2, parts, lengths);
  glCompileShader(shader);
  GLint good = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
  if (good) return shader;
  char log[4000] = "";
  glGetShaderInfoLog(shader, sizeof log, nullptr, log);
  throw std::runtime_error("Shader " + std::string(name) + ": " + log);
}
}  // namespace

Program::Program(std::string_view name, std::string_view vertex, std::string_view fragment, std::string_view defines) {
  // GLSL wants the version before all else, so the sources must not bring a version line of their
  // own.
  std::string head = "#version 330 core\n";
  for (std::string_view word : SplitWords(defines)) head += "#define " + std::string(word) + "\n";
  GLuint id = glCreateProgram();
  // Owned before anything can throw, so that a failed compile or link still deletes the program.
  id_ = Name<DeleteProgram>(id);
  for (GLuint shader :
       {Compile(name, GL_VERTEX_SHADER, head, vertex), Compile(name, GL_FRAGMENT_SHADER, head, fragment)}) {
    glAttachShader(id, shader);
    // This only marks the shader; GL keeps it while it is attached to the program.
    glDeleteShader(shader);
  }
  glLinkProgram(id);
  GLint good = 0;
  glGetProgramiv(id, GL_LINK_STATUS, &good);
  if (good) return;
  char log[4000] = "";
  glGetProgramInfoLog(id, sizeof log, nullptr, log);
  throw std::runtime_error("Shader " + std::string(name) + ": " + log);
}

// Asks GL once for a name and keeps the answer, even the -1 for a missing one, which the glUniform
// calls ignore.
GLint Program::Find(const char* uniform) const {
  for (auto& [name, place] : places_)
    if (name == uniform) return place;
  return places_.emplace_back(uniform, glGetUniformLocation(id_, uniform)).second;
}
void Program::Use() const { glUseProgram(id_); }
void Program::Set(const char* u, int v) const { glUniform1i(Find(u), v); }
void Program::Set(const char* u, float v) const { glUniform1f(Find(u), v); }
void Program::Set(const char* u, vec2 v) const { glUniform2f(Find(u), v.x, v.y); }
void Program::Set(const char* u, vec3 v) const { glUniform3f(Find(u), v.x, v.y, v.z); }
void Program::Set(const char* u, vec4 v) const { glUniform4f(Find(u), v.x, v.y, v.z, v.w); }
void Program::Set(const char* u, const mat4& v) const { Set(u, &v, 1); }
void Program::Set(const char* u, const mat4* v, int count) const {
  glUniformMatrix4fv(Find(u), count, GL_FALSE, glm::value_ptr(*v));
}
void Program::BindBlock(const char* block, GLuint place) const {
  GLuint index = glGetUniformBlockIndex(id_, block);
  // The place is stored in the program itself, which need not be in use for this.
  if (index != GL_INVALID_INDEX) glUniformBlockBinding(id_, index, place);
}
}  // namespace gl
