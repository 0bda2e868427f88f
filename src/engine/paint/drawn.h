#pragma once
#include "engine/paint/atlas.h"
#include "engine/render/picture.h"

class Face;

// Letters and icons turned into pixels, each once for a size.
class DrawnShapes {
 public:
  struct LetterKey {
    Face* face;
    uint32_t glyph;
    int size;     // in 64ths of a pixel
    int grown;    // likewise: how far strokes are widened on every side
    int quarter;  // of a pixel that it begins in; -1 for letters that grow or turn
    bool operator==(const LetterKey&) const = default;
  };
  // None when the atlas is full.
  std::optional<Atlas::Spot> Letter(const LetterKey& key);
  std::optional<Atlas::Spot> Icon(std::string_view name, int width, int height);
  void Clear();
  GLuint Texture() { return atlas_.Texture(); }
  vec2 AtlasSize() const { return atlas_.Size(); }

  // For whoever paints with it elsewhere; its colours are multiplied by its opacity.
  static Picture Drawn(std::string_view icon, int width, int height);

 private:
  struct Hash {
    size_t operator()(const LetterKey& k) const {
      uint64_t h = reinterpret_cast<uintptr_t>(k.face) * 0x9E3779B97F4A7C15u;
      h = (h ^ k.glyph) * 0x9E3779B97F4A7C15u;
      h = (h ^ uint64_t(k.size) << 24 ^ uint64_t(k.grown) << 4 ^ uint64_t(k.quarter)) * 0x9E3779B97F4A7C15u;
      return h ^ h >> 32;
    }
  };
  Atlas atlas_;
  std::unordered_map<LetterKey, Atlas::Spot, Hash> letters_;
  std::unordered_map<std::string, Atlas::Spot> icons_;
};
