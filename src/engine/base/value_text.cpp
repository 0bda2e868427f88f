/*
 * Turns values into text and back, guided at run time by a Type that tells the kind, size and
 * accessors of what a void pointer points to. ValueFromText picks a reader by kind, and lists,
 * maps and optionals call it again for their parts. ValueToText mirrors it, joining entries with
 * "; " where EachEntry splits at ";". A reader that fails may already have cleared or partly
 * filled the value, so callers should not count on the old content after false.
 */
#include "engine/base/plain_text.h"
#include "engine/base/type.h"

namespace {
bool ReadInteger(const Type& type, void* value, std::string_view text) {
  // An int64_t cannot hold the upper half of the uint64_t range, so this one type is read straight
  // into place. The others go through int64_t and are checked with Holds before anything is
  // stored.
  if (type.size == 8 && !type.isSigned) return ReadNumber(text, *static_cast<uint64_t*>(value));
  int64_t number;
  if (!ReadNumber(text, number) || !type.Holds(number)) return false;
  type.SetInteger(value, number);
  return true;
}

bool ReadEnum(const Type& type, void* value, std::string_view text) {
  auto named = type.ValueOf(text);
  // A text that is no known name may still be the number behind one.
  if (!named) return ReadInteger(type, value, text);
  type.SetInteger(value, *named);
  return true;
}

bool ReadBool(void* value, std::string_view text) {
  auto is = [&](std::string_view word) {
    // Setting bit 32 turns "T" (0x54) into "t" (0x74), so case does not matter as long as the
    // words compared with are lower case. Both ends are given, so "yess" does not pass for "yes".
    return std::equal(text.begin(), text.end(), word.begin(), word.end(), [](char a, char b) { return (a | 32) == b; });
  };
  bool yes = is("true") || is("yes");
  if (!yes && !is("false") && !is("no")) return false;
  *static_cast<bool*>(value) = yes;
  return true;
}

bool ReadVector(const Type& type, float* value, std::string_view text) {
  for (int i = 0; i < type.count; ++i) {
    text = Trim(text);
    // A number ends at a blank, a comma or the end of the text: "1, 2 3" gives 1, 2 and 3.
    size_t end = std::min(text.find_first_of(" ,"), text.size());
    if (!ReadNumber(text.substr(0, end), value[i])) return false;
    text.remove_prefix(end);
    if (text.starts_with(',')) text.remove_prefix(1);
  }
  // Anything left after type.count numbers is an error, though the numbers are stored by then.
  return Trim(text).empty();
}

template <class Use>
bool EachEntry(std::string_view text, Use use) {
  // Blanks after the last ";" end the loop, so "GOLD 20; WOOD 5;" has two entries. An empty entry
  // between two ";" is still handed to use.
  while (!Trim(text).empty()) {
    size_t end = text.find(';');
    if (!use(Trim(text.substr(0, end)))) return false;
    text = end == std::string_view::npos ? "" : text.substr(end + 1);
  }
  return true;
}

bool ReadList(const Type& type, void* value, std::string_view text) {
  if (type.clear) type.clear(value);
  size_t i = 0;
  return EachEntry(text, [&](std::string_view entry) {
    // Without append the list has a fixed length: entries fill its places in order, one too many
    // fails, and places beyond the last entry are not written.
    if (!type.append && i == type.length(value)) return false;
    return ValueFromText(type.item(), type.append ? type.append(value) : type.at(value, i++), entry);
  });
}

// The value is the last word; keys may have blanks.
bool ReadMap(const Type& type, void* value, std::string_view text) {
  type.clear(value);
  return EachEntry(text, [&](std::string_view entry) {
    // "Sword Wood 3" splits into the key "Sword Wood" and the value "3"; an entry without a blank
    // has no key and fails.
    size_t blank = entry.rfind(' ');
    return blank != std::string_view::npos &&
           InsertFromText(type, value, Trim(entry.substr(0, blank)), entry.substr(blank + 1));
  });
}
}  // namespace

bool ValueFromText(const Type& type, void* value, std::string_view text) {
  // Text is taken before the Trim below, so its outer blanks are kept. A type's own fromText also
  // gets the text untrimmed.
  if (type.kind == Kind::Text) {
    static_cast<std::string*>(value)->assign(text);
    return true;
  }
  if (type.fromText) return type.fromText(value, text);
  text = Trim(text);
  switch (type.kind) {
    case Kind::Bool:
      return ReadBool(value, text);
    case Kind::Integer:
      return ReadInteger(type, value, text);
    case Kind::Enum:
      return ReadEnum(type, value, text);
    case Kind::Float:
      return type.size == 4 ? ReadNumber(text, *static_cast<float*>(value))
                            : ReadNumber(text, *static_cast<double*>(value));
    case Kind::Vector:
      return ReadVector(type, static_cast<float*>(value), text);
    case Kind::List:
      return ReadList(type, value, text);
    case Kind::Map:
      return ReadMap(type, value, text);
    case Kind::Optional:
      type.clear(value);
      // Empty text means no value, which is also what ValueToText writes for an empty optional.
      return text.empty() || ValueFromText(type.item(), type.append(value), text);
    default:
      return false;
  }
}

bool InsertFromText(const Type& map, void* value, std::string_view key, std::string_view item) {
  MapKey made(map);
  // The key is read into a temporary first, so a key that cannot be read adds no entry. The item
  // is then read straight into the place that insert returns.
  return ValueFromText(map.key(), made.Get(), key) && ValueFromText(map.item(), map.insert(value, made.Get()), item);
}

std::string ValueToText(const Type& type, const void* value) {
  std::string text;
  auto add = [&](const char* between, const std::string& part) {
    if (!text.empty()) text += between;
    text += part;
  };
  switch (type.kind) {
    case Kind::Text:
      return *static_cast<const std::string*>(value);
    case Kind::Custom:
      return type.toText(value);
    case Kind::Bool:
      return *static_cast<const bool*>(value) ? "true" : "false";
    case Kind::Enum:
      return type.NameOf(type.GetInteger(value));
    case Kind::Integer:
      // The cast keeps large unsigned values from being written as negative: -1 as uint64_t is
      // 18446744073709551615.
      return type.isSigned ? WriteNumber(type.GetInteger(value)) : WriteNumber(uint64_t(type.GetInteger(value)));
    case Kind::Float:
      return type.size == 4 ? WriteNumber(*static_cast<const float*>(value))
                            : WriteNumber(*static_cast<const double*>(value));
    case Kind::Vector:
      for (int i = 0; i < type.count; ++i) add(" ", WriteNumber(static_cast<const float*>(value)[i]));
      return text;
    case Kind::List:
    case Kind::Optional:
      // The accessors take a pointer that is not const, hence the cast; the elements are only read
      // here.
      for (size_t i = 0, n = type.length(value); i < n; ++i)
        add("; ", ValueToText(type.item(), type.at(const_cast<void*>(value), i)));
      return text;
    case Kind::Map:
      type.each(const_cast<void*>(value), [&](const void* key, void* item) {
        add("; ", ValueToText(type.key(), key) + " " + ValueToText(type.item(), item));
      });
      return text;
    default:
      return text;
  }
}
