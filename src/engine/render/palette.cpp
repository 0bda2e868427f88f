/*
 * Reads the named colours from the palette file and works out the finish for a name with its
 * steps. Load fills shades_ and, for colours that follow another, followed_ as well. Find takes
 * the name from shades_ or as a free hex colour, then mixes it towards DARK or LIGHT.
 */
#include "engine/render/palette.h"

#include "engine/base/colour.h"
#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "engine/files/from_files.h"
#include "engine/files/xml.h"

namespace {
const vec3 DARK = Colour::Hex(0x331C2B).Vec(), LIGHT = Colour::Hex(0xFFF2D1).Vec();
constexpr float STEP_DARK = 0.18f, STEP_LIGHT = 0.22f;
}  // namespace

ColourName ColourName::Parse(std::string_view text) {
  size_t sign = text.find_first_of("+-");
  ColourName colour{std::string(text.substr(0, sign))};
  // Without a number after the sign, the whole text is the name: "dark-red" isn't a step of
  // "dark".
  if (sign != std::string_view::npos && !ReadNumber(text.substr(sign), colour.step)) colour.name = text;
  return colour;
}

const Palette& Palette::Get() {
  static FromFiles<Palette> palette(Load);
  return *palette;
}

Palette Palette::Load() {
  Palette palette;
  try {
    XmlFile file = XmlFile::Load("models/palette.xml");
    for (const XmlElement& e : file.Root().Children()) {
      if (std::string like = e.Text("like", ""); !like.empty()) {
        palette.followed_[e.Text("name")] = ColourName::Parse(like);
        // The finish is taken as it stands now, so the colour that is followed has to come earlier
        // in the file.
        palette.shades_[e.Text("name")] = palette.Find(like);
        continue;
      }
      auto colour = Colour::Parse(e.Text("hex"));
      if (!colour) e.Fail("hex is a colour such as #EAC898");
      palette.shades_[e.Text("name")] = {vec3(colour->Vec()), e.Number("shine", 0, 0, 1), e.Number("glow", 0, 0, 1)};
    }
    file.CheckAllWasRead();
  } catch (const FileFault& fault) {
    // Colours read before the fault stay in the palette.
    Log::Error("[ERROR] {0}", fault.what());
  }
  return palette;
}

namespace {
std::optional<Colour> FreeColour(std::string_view name) {
  return name.starts_with('#') ? Colour::Parse(name) : std::nullopt;
}
}  // namespace

bool Palette::Has(std::string_view name) const { return shades_.contains(name) || FreeColour(name); }

const ColourName* Palette::Followed(std::string_view name) const {
  auto found = followed_.find(name);
  return found == followed_.end() ? nullptr : &found->second;
}

Finish Palette::Find(const ColourName& colour) const {
  auto found = shades_.find(colour.name);
  // An unknown name gets the default magenta, which is easy to notice.
  Finish shade = found == shades_.end() ? Finish() : found->second;
  if (auto free = FreeColour(colour.name)) shade.colour = vec3(free->Vec());
  // Each step down keeps 0.82 of the colour and each step up 0.78, so "roof-2" is 0.67 roof and
  // the rest DARK. Step 0 changes nothing.
  float kept = std::pow(1 - (colour.step < 0 ? STEP_DARK : STEP_LIGHT), float(std::abs(colour.step)));
  shade.colour = glm::mix(colour.step < 0 ? DARK : LIGHT, shade.colour, kept);
  return shade;
}
