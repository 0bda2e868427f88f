/*
 * Fills the theme from theme.xml and finds its parts by name. The descriptions below serve both
 * purposes: the reader matches elements and attributes against the field names, and the Find
 * functions look up the same names. Get checks the asset generation at each call and reads the
 * file again once it has changed. If the file is missing or cannot be parsed, the theme stays as
 * it was.
 */
#include "engine/paint/theme.h"

#include <pugixml.hpp>

#include "engine/base/log.h"
#include "engine/files/assets.h"

DESCRIBE(Fill) { FIELDS(top, bottom, lip, text, outline, shine); }
DESCRIBE(Shadow) { FIELDS(down, blur, colour); }
DESCRIBE(Theme::Colours) {
  type.Name("ThemeColours");
  FIELDS(ink, night, cream, sand, muted, label, gain, gainOnDark, loss, lossOnDark, bonus, bonusOnDark, cardBorder,
         wellBorder, pictureBorder, fieldBorder, plateBorder, toastBorder, newBorder, frameLine, ribbonLine, footLine,
         behindWindow, behindPopup, track, halo, pearlOff);
}
DESCRIBE(Theme::Fills) {
  type.Name("ThemeFills");
  FIELDS(plaster, cream, well, foot, cinnabar, saffron, purple, red, teal, green, stone, grey, bronze, sky, locked, on,
         thumb, next, life, enemyLife, rarity1, rarity2, rarity3, rarity4, rarity5);
}
DESCRIBE(Theme::Texts) {
  type.Name("ThemeTexts");
  FIELDS(small, second, body, name, value, action, figure, title, banner, inScene);
}
DESCRIBE(Theme::Shadows) {
  type.Name("ThemeShadows");
  FIELDS(button, plate, window);
}
DESCRIBE(Theme::Sizes) {
  type.Name("ThemeSizes");
  FIELDS(cardRadius, buttonRadius, mainRadius, border, thinBorder, inside, between, group, edge, touch);
}
DESCRIBE(Theme::Motion) {
  type.Name("ThemeMotion");
  FIELDS(press, release, open, openFrom, close, bar);
}
DESCRIBE(Theme) { FIELDS(colours, fills, texts, shadows, sizes, motion); }

namespace {
// Elements are records, attributes values; a value may also be the name of a colour that stands further up.
class ThemeReader {
 public:
  explicit ThemeReader(const Theme& theme) : theme_(theme) {}
  // Goes down the XML and the types together, so record must point to an object of exactly that
  // type. In fills, an element saffron with top="ink" leads from Theme to Fills to Fill, where the
  // attribute is set. What is not understood is logged and skipped, and the field keeps its value.
  void Read(const pugi::xml_node& node, const Type& type, void* record) {
    for (auto a : node.attributes()) {
      const Field* field = type.FindField(a.name());
      bool read =
          field && (field->type().name == "colour" ? ReadColour(a.value(), *static_cast<Colour*>(field->In(record)))
                                                   : ValueFromText(field->type(), field->In(record), a.value()));
      if (!read) Log::Error("theme.xml: {0} {1}=\"{2}\" is not understood", node.name(), a.name(), a.value());
    }
    for (auto child : node.children()) {
      // Comments and text between the elements are nodes too.
      if (child.type() != pugi::node_element) continue;
      const Field* field = type.FindField(child.name());
      if (field && field->type().kind == Kind::Record)
        Read(child, field->type(), field->In(record));
      else
        Log::Error("theme.xml: {0} has no {1}", node.name(), child.name());
    }
  }

 private:
  // Names come before written values. The colour is copied as it stands at this moment, so a name
  // whose own attribute follows later still gives its default.
  bool ReadColour(std::string_view text, Colour& colour) const {
    if (const Field* named = TypeOf<Theme::Colours>().FindField(text)) {
      colour = *static_cast<const Colour*>(named->In(&theme_.colours));
      return true;
    }
    return ValueFromText(colour, text);
  }
  const Theme& theme_;
};

// The cast is unchecked: all fields of Group must be of type T. The result may point to none,
// which therefore has to outlive the caller's use of it.
template <class Group, class T>
const T* FindIn(const Group& group, std::string_view name, const T& none) {
  if (const Field* field = TypeOf<Group>().FindField(name)) return static_cast<const T*>(field->In(&group));
  // Each pairing of Group and T has a list of its own, so a name is reported once per group and
  // not at each lookup.
  static std::vector<std::string> told;
  if (std::find(told.begin(), told.end(), name) == told.end()) {
    told.emplace_back(name);
    Log::Error("The theme has no {0}", name);
  }
  return &none;
}
constexpr Colour LOUD = Colour::Hex(0xff00ff);
}  // namespace

const Theme& Theme::Get() {
  static Theme theme;  // at one place for ever: whoever holds a part of it sees it change with its file
  static int generation = -1;
  if (generation == Assets::Generation()) return theme;
  // Noted before reading, so that a missing or broken file is reported once per generation instead
  // of at each call.
  generation = Assets::Generation();
  auto text = Assets::ReadText("theme.xml");
  pugi::xml_document file;
  if (!text) {
    Log::Error("theme.xml is missing");
  } else if (auto result = file.load_buffer(text->data(), text->size()); !result) {
    Log::Error("theme.xml: {0}", result.description());
  } else {
    // Starts from the defaults, so an attribute taken out of the file loses its old value. The
    // assignment then changes the contents of the lasting theme but not its address.
    Theme read;
    // The reader looks up colour names in the same record that it fills; that is how fills can use
    // colours read just before.
    ThemeReader(read).Read(file.document_element(), TypeOf<Theme>(), &read);
    theme = std::move(read);
  }
  return theme;
}

Colour Theme::FindColour(std::string_view name) { return *FindIn(Get().colours, name, LOUD); }
const Fill& Theme::FindFill(std::string_view name) {
  static const Fill none{LOUD, LOUD, LOUD, {}, 0, 0};
  return *FindIn(Get().fills, name, none);
}
// An unknown name gets the body style, so its text stays readable.
const TextStyle& Theme::FindText(std::string_view name) { return *FindIn(Get().texts, name, Get().texts.body); }

const Fill& Theme::Rarity(int rarity) const {
  const Fill* all[] = {&fills.rarity1, &fills.rarity2, &fills.rarity3, &fills.rarity4, &fills.rarity5};
  // Numbers outside the range take the nearest end: 0 gives the first fill, 9 the fifth.
  return *all[std::clamp(rarity, 1, 5) - 1];
}
