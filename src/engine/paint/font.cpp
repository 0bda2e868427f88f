/*
 * Reads the list of fonts from fonts.xml at first use and opens the faces they consist of. A face
 * loads its file when it is first asked for a glyph or an outline: HarfBuzz measures and shapes
 * from these bytes, and FreeType draws from the same ones. The library doesn't change once built,
 * so references from Find stay valid.
 */
#include "engine/paint/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb-ot.h>
#include <hb.h>

#include <filesystem>

#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/files/xml.h"
#include "engine/paint/text.h"

namespace {
// HarfBuzz works in whole numbers; at this scale, dividing by EM gives shares of the font size
// with little loss.
constexpr int EM = 65536;
std::string language = "EN";

struct Library {
  std::vector<std::string> folders;
  std::vector<Font> fonts;
  Library();

 private:
  void Read();
};

Face::Use ReadUse(const XmlElement& face) {
  return {face.Text("file"),
          face.Whole("index", 0, 0, 100),
          face.Number("bolder", 0, 0, 1),
          face.Number("apart", 0, -1, 1),
          face.Number("scale", 1, 0.1f, 10),
          face.Number("lines", 0, 0, 5),
          face.Words("only"),
          face.Words("not")};
}

Library::Library() {
  // A fault ends the reading, but fonts read before it are kept.
  try {
    Read();
  } catch (const FileFault& fault) {
    Log::Error("{0}", fault.what());
  }
  // The list must not be empty, as Find falls back to its first entry.
  if (fonts.empty()) fonts.push_back({"body", "", {std::make_shared<Face>(Face::Use{"Lato-Heavy.ttf"})}});
}

void Library::Read() {
  XmlFile file = XmlFile::Load("fonts.xml");
  std::vector<std::shared_ptr<Face>> faces;
  for (const XmlElement& e : file.Root().Children()) {
    if (e.Name() == "Folder") {
      std::string path = e.Text("path");
      // Other paths count from the root of the assets.
      folders.push_back(path.starts_with('/') ? path : Assets::Root() + "/" + path);
      continue;
    }
    Font font{e.Text("name"), e.Text("bold"), {}};
    for (const XmlElement& f : e.Children()) {
      // The same face serves several fonts, and is opened once.
      Face::Use use = ReadUse(f);
      // Faces are the same if all that was read about their use is equal, so one file may be open
      // under several settings.
      auto known = std::find_if(faces.begin(), faces.end(), [&](auto& face) { return face->GetUse() == use; });
      font.faces.push_back(known != faces.end() ? *known : faces.emplace_back(std::make_shared<Face>(use)));
    }
    if (font.faces.empty()) e.Fail("a font needs a face");
    fonts.push_back(std::move(font));
  }
  file.CheckAllWasRead();
}

const Library& TheLibrary() {
  // Built at the first call. Reading must not open a face, since Open comes back here while the
  // library is still being made.
  static const Library library;
  return library;
}

FT_Library FreeType() {
  static FT_Library library = [] {
    FT_Library made = nullptr;
    FT_Init_FreeType(&made);
    return made;
  }();
  return library;
}
}  // namespace

void SetTextLanguage(std::string_view code) { language = code; }
const std::string& TextLanguage() { return language; }

bool Face::Open() {
  // The file is looked for once; after a failure shaper_ stays null and each later call gives
  // false without logging again.
  if (opened_) return shaper_;
  opened_ = true;
  for (const std::string& folder : TheLibrary().folders) {
    std::string path = folder + "/" + use_.file;
    if (std::filesystem::exists(path)) bytes_ = hb_blob_create_from_file_or_fail(path.c_str());
    // The first folder that yields the file wins, so their order in fonts.xml matters.
    if (bytes_) break;
  }
  if (!bytes_) {
    Log::Error("Font file not found: {0}", use_.file);
    return false;
  }
  hb_face_t* face = hb_face_create(bytes_, unsigned(use_.index));
  shaper_ = hb_font_create(face);
  // The font holds its own reference to the face.
  hb_face_destroy(face);
  // The scale of the face goes in here, so the heights read below include it.
  int em = int(EM * use_.scale);
  hb_font_set_scale(shaper_, em, em);
  hb_position_t capitals = 0;
  if (hb_ot_metrics_get_position(shaper_, HB_OT_METRICS_TAG_CAP_HEIGHT, &capitals) && capitals > 0)
    capitals_ = float(capitals) / EM;
  hb_font_extents_t extents;
  if (hb_font_get_h_extents(shaper_, &extents) && extents.ascender > extents.descender)
    lines_ = float(extents.ascender - extents.descender + extents.line_gap) / EM;
  // A line height from fonts.xml is taken as it is; the font's own is capped at 1.25.
  lines_ = use_.lines > 0 ? use_.lines : std::min(lines_, 1.25f);
  return true;
}

Face::~Face() {
  // Must come before the blob is released, as FreeType reads from its memory.
  if (outlines_) FT_Done_Face(outlines_);
  if (shaper_) hb_font_destroy(shaper_);
  if (bytes_) hb_blob_destroy(bytes_);
}

bool Face::Has(char32_t letter) {
  hb_codepoint_t glyph;
  return Open() && hb_font_get_nominal_glyph(shaper_, letter, &glyph);
}

// An exclusion wins over "only", and an empty "only" admits every language.
bool Face::Serves(std::string_view code) const {
  auto has = [&](const std::vector<std::string>& list) {
    return std::find(list.begin(), list.end(), code) != list.end();
  };
  return !has(use_.without) && (use_.only.empty() || has(use_.only));
}

FT_FaceRec_* Face::Outlines() {
  if (!outlines_ && Open()) {
    unsigned length = 0;
    const char* data = hb_blob_get_data(bytes_, &length);
    // FreeType doesn't copy the data, so bytes_ has to live as long as outlines_.
    if (FT_New_Memory_Face(FreeType(), reinterpret_cast<const FT_Byte*>(data), FT_Long(length), use_.index, &outlines_))
      Log::Error("Font file not readable: {0}", use_.file);
  }
  return outlines_;
}

const Font& Font::Bold() const { return bold.empty() ? *this : Find(bold); }

// The first match wins, and an unknown name gives the first font.
const Font& Font::Find(std::string_view name) {
  const auto& fonts = TheLibrary().fonts;
  for (const Font& f : fonts)
    if (f.name == name) return f;
  return fonts.front();
}
