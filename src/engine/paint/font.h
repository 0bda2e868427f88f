#pragma once
#include "engine/standard.h"

struct hb_font_t;
struct hb_blob_t;
struct FT_FaceRec_;

// One face of a font file, opened when first asked for something.
class Face {
 public:
  struct Use {
    std::string file;
    int index = 0;
    float bolder = 0, apart = 0, scale = 1, lines = 0;
    std::vector<std::string> only, without;  // languages
    bool operator==(const Use&) const = default;
  };
  explicit Face(Use use) : use_(std::move(use)) {}
  ~Face();
  Face(const Face&) = delete;

  bool Exists() { return Open(); }
  bool Has(char32_t letter);
  bool Serves(std::string_view language) const;
  const Use& GetUse() const { return use_; }
  // Measures are shares of the size.
  float CapitalHeight() { return Open() ? capitals_ : 0.7f; }
  float LineHeight() { return Open() ? lines_ : 1.2f; }
  hb_font_t* Shaper() { return Open() ? shaper_ : nullptr; }  // one em is 65536 units, the scale included
  FT_FaceRec_* Outlines();

 private:
  bool Open();
  Use use_;
  bool opened_ = false;
  hb_blob_t* bytes_ = nullptr;
  hb_font_t* shaper_ = nullptr;
  FT_FaceRec_* outlines_ = nullptr;
  float capitals_ = 0.7f, lines_ = 1.2f;
};

// A font as styles name it: faces in order of preference.
struct Font {
  std::string name, bold;
  std::vector<std::shared_ptr<Face>> faces;
  Face& Main() const { return *faces.front(); }
  const Font& Bold() const;
  // The one that is named, or the file's first.
  static const Font& Find(std::string_view name);
};

const std::string& TextLanguage();
