/*
 * Fills a value that already exists from JSON text, its Type saying at each place what the text
 * has to hold. FromJson makes one Reader per text; Value picks a method by kind, and those for
 * records, lists, maps and pointers call Value again for their parts. They share the scanner's
 * position, which must stand behind a value once it was read, and a budget of memory that shrinks
 * as items are made. A fault passes up through the callers as false, and what was filled before it
 * stays.
 */
#include "engine/files/json.h"
#include "engine/files/json_scan.h"

namespace {
// Reads in one pass, led by the type.
class Reader : public JsonScanner {
 public:
  // The budget is 16 MiB plus 32 bytes for each byte of text, so a text of 1 MiB may make 48 MiB.
  Reader(std::string_view text, JsonSource source)
      : JsonScanner(text), memory_(LEAST_MEMORY + text.size() * 32), byHand_(source == JsonSource::People) {}

  bool Run(const Type& type, void* value) {
    if (!Value(type, value)) return false;
    Blank();
    return (at_ == end_ || Fail("something stands after the end")) && fault_.empty();
  }

 private:
  // Called before something is made, so that nothing is allocated beyond the budget. Comparing
  // first also keeps the unsigned subtraction from wrapping. Nothing is given back later.
  bool Take(size_t bytes) {
    if (bytes > memory_) return Fail("this needs too much memory");
    memory_ -= bytes;
    return true;
  }

  bool Value(const Type& type, void* value) {
    char c = Peek();
    // Null is handled ahead of the kinds, so it is accepted in place of any value. Quoted plain
    // text comes next, because it can stand for kinds that otherwise begin with a digit or a
    // bracket.
    if (c == 'n') return IsWord("null") ? Null(type, value) : Fail("unknown word");
    if (c == '"' && MayBePlainText(type)) return PlainText(type, value);
    switch (type.kind) {
      case Kind::Bool:
        return Bool(value);
      case Kind::Integer:
        return Integer(type, value);
      case Kind::Float:
        if (c == '"') return PlainText(type, value);  // "NaN", "Infinity"
        return type.size == 4 ? Number(*static_cast<float*>(value)) : Number(*static_cast<double*>(value));
      case Kind::Enum:
        return c == '"' ? PlainText(type, value) : Integer(type, value);
      case Kind::Text:
        return Text(*static_cast<std::string*>(value));
      case Kind::Custom:
        return type.isJson ? Raw(type, value) : PlainText(type, value);
      case Kind::Vector:
        return Vector(type, static_cast<float*>(value));
      case Kind::Record:
        return Record(type, value);
      case Kind::List:
        return List(type, value);
      case Kind::Map:
        return Map(type, value);
      case Kind::Optional:
        // A value already held is read into, so members missing from the text keep what they had;
        // an empty optional gets a new one first.
        return Value(type.item(), type.length(value) ? type.at(value, 0) : type.append(value));
      case Kind::Pointer:
        return Pointer(type, value);
      case Kind::Link:
        return byHand_ ? Fail("links have no place here") : Skip();
    }
    return false;
  }

  bool MayBePlainText(const Type& type) const {
    // A record that has a text form may be written as text by either source; the other kinds only
    // by people. Pointers are left out because the item they point to decides for itself.
    if (type.kind == Kind::Record) return type.fromText;
    return byHand_ && !type.isJson && type.kind != Kind::Text && type.kind != Kind::Pointer && type.kind != Kind::Link;
  }

  // What can be empty is emptied; other values stay.
  bool Null(const Type& type, void* value) {
    // A field that holds raw JSON gets the word "null" as its content, while a number or bool has
    // nothing to clear and keeps its value.
    if (type.kind == Kind::Text)
      static_cast<std::string*>(value)->clear();
    else if (type.isJson)
      type.fromText(value, "null");
    else if (type.clear)
      type.clear(value);
    return true;
  }
  bool Bool(void* value) {
    bool isTrue = IsWord("true");
    if (!isTrue && !IsWord("false")) return Fail("expected true or false");
    *static_cast<bool*>(value) = isTrue;
    return true;
  }
  bool Integer(const Type& type, void* value) {
    const char* from = at_;
    // Unsigned 64-bit numbers can exceed what int64_t holds, so they are read as they are and
    // handed on with the same bits. The minus sign is refused beforehand.
    if (type.size == 8 && !type.isSigned) {
      uint64_t number;
      if (at_ < end_ && *at_ == '-') return Fail("the number is out of range");
      if (!Number(number)) return false;
      type.SetInteger(value, int64_t(number));
    } else {
      int64_t number;
      if (!Number(number)) return false;
      // The position goes back to the first digit, so that the fault points at the number and not
      // behind it.
      if (!type.Holds(number)) return at_ = from, Fail("the number is out of range");
      type.SetInteger(value, number);
    }
    // Setting bit 32 turns 'E' into 'e'. For 1e3 the value is 1 up to here; WholeFraction then
    // reads the number again from its start and stores 1000.
    return at_ == end_ || (*at_ != '.' && (*at_ | 32) != 'e') || WholeFraction(type, value, from);
  }
  // Some writers put 3 as 3.0.
  bool WholeFraction(const Type& type, void* value, const char* from) {
    at_ = from;
    double number;
    if (!Number(number)) return false;
    // Below 9e15 a double holds every whole number exactly, and the cast can't overflow. 3.0
    // passes, 3.5 differs from its floor and fails.
    if (std::abs(number) > 9e15 || number != std::floor(number) || !type.Holds(int64_t(number)))
      return at_ = from, Fail("expected a whole number");
    type.SetInteger(value, int64_t(number));
    return true;
  }
  bool Text(std::string& value) {
    std::string_view text;
    if (!String(text, value)) return false;
    // If the text was put together in value itself, it is already in place; otherwise it is a
    // piece of the input and has to be copied.
    if (text.data() != value.data()) value.assign(text);
    return true;
  }
  bool PlainText(const Type& type, void* value) {
    const char* from = at_;
    std::string room;
    std::string_view text;
    if (!String(text, room)) return false;
    if (ValueFromText(type, value, text)) return true;
    at_ = from;
    return Fail("\"" + std::string(text.substr(0, 60)) + "\" is no " + type.name);
  }
  bool Raw(const Type& type, void* value) {
    const char* from = at_;
    // Skip finds where the value ends, and the text between is stored unchanged, its inner spacing
    // included.
    return Skip() && type.fromText(value, std::string_view(from, at_));
  }
  // Takes [1, 2] or {"x": 1, "y": 2}. Parts that are not given keep their value. With two parts, a
  // third number in the list is a fault, but a member "z" has index 2 and is skipped.
  bool Vector(const Type& type, float* value) {
    auto part = [&](size_t i) {
      return i < size_t(type.count) ? Value(TypeOf<float>(), &value[i]) : Fail("too many numbers");
    };
    if (Peek() == '[') return Items(part);
    return Members([&](std::string_view name) {
      size_t i = name.size() == 1 ? std::string_view("xyzw").find(name[0]) : std::string_view::npos;
      return i < size_t(type.count) ? part(i) : Skip();
    });
  }

  bool Record(const Type& type, void* value) {
    size_t next = 0;  // members mostly come in order
    return Members([&](std::string_view name) {
      const std::vector<Field>& fields = type.fields;
      // The search goes on from the field after the last match and makes at most one full round.
      // With fields a, b, c and a text with a and c, "c" is compared with b, then found, and the
      // search wraps to a.
      for (size_t tried = 0; tried < fields.size(); ++tried) {
        const Field& f = fields[next];
        next = next + 1 == fields.size() ? 0 : next + 1;
        if (f.name == name) return Value(f.type(), f.In(value));
      }
      return OtherMember(type, name);
    });
  }
  bool OtherMember(const Type& type, std::string_view name) {
    // Reached only when no field has the name, so a record's own field called "type" is read as a
    // field.
    if (IsTag(type, name)) {
      std::string room;
      std::string_view tag;
      return String(tag, room) && Fits(type, tag);
    }
    bool isNote = name.starts_with("//") || (depth_ == 1 && name == "like");
    if (byHand_ && !isNote) return Fail(type.name + " has no member of that name");
    return Skip();
  }
  bool IsTag(const Type& type, std::string_view name) const {
    return name == "$type" || (byHand_ && name == "type" && !type.FindField("type"));
  }
  bool Fits(const Type& type, std::string_view tag) {
    if (tag == type.name || std::find(type.oldNames.begin(), type.oldNames.end(), tag) != type.oldNames.end())
      return true;
    const Type* named = Type::Find(tag);
    // A tag may name a more special or a more general type than this one; here it is merely
    // checked, since the record already exists.
    if (named && (named->Is(type) || type.Is(*named))) return true;
    return Fail(std::string(tag.substr(0, 60)) + (named ? " is no " + type.name : " is no known type"));
  }

  bool Pointer(const Type& type, void* value) {
    void* held = type.target(value);
    // Pointers with make hold one fixed type and need no tag. The others may hold any kind derived
    // from the declared one, and the text may choose it.
    if (type.make) {
      if (!held) held = Take(type.item().size) ? type.make(value) : nullptr;
      return held && Value(type.item(), held);
    }
    const Type* actual = held ? &type.item().asDescribed(held)->GetType() : &type.item();
    if (!FindKind(type.item(), actual)) return false;
    // An object of the right kind is kept and filled further. One of another kind is replaced, and
    // its values don't carry over. Both checks come before the exchange, so a fault leaves the old
    // object in place.
    if (!held || actual != &type.item().asDescribed(held)->GetType()) {
      if (!actual->create) return Fail(actual->name + " is not a kind that can be made; name one in \"$type\"");
      if (!Take(actual->size)) return false;
      type.own(value, actual->create().release());
      // Asked for again, because the pointer now leads to the new object.
      held = type.target(value);
    }
    return Record(*actual, type.item().asDescribed(held)->Start());
  }
  // Looks ahead for the tag, which mostly comes first.
  bool FindKind(const Type& wanted, const Type*& kind) {
    // Position and depth are both restored, since stopping in the middle of an object leaves the
    // depth raised. Record then reads the same object from its start.
    const char* from = at_;
    int depth = depth_;
    bool found = false;
    bool sound = Members([&](std::string_view name) {
      if (!IsTag(wanted, name)) return Skip();
      std::string room;
      std::string_view tag;
      if (!String(tag, room)) return false;
      const Type* named = Type::Find(tag);
      if (!named || !named->Is(wanted))
        return Fail(std::string(tag.substr(0, 60)) + (named ? " is no " + wanted.name : " is no known type"));
      kind = named;
      found = true;
      return false;  // enough seen
    });
    // Stopping at the tag also returns false; found tells that apart from a real fault. Without a
    // tag the kind stays as the caller set it.
    if (!sound && !found) return false;
    at_ = from;
    depth_ = depth;
    return true;
  }

  bool List(const Type& type, void* value) {
    if (Peek() != '{') return ListItems(type, value);
    // The tagged form keeps its items under "$values"; its other members are skipped.
    return Members([&](std::string_view name) { return name == "$values" ? ListItems(type, value) : Skip(); });
  }
  bool ListItems(const Type& type, void* value) {
    const Type& item = type.item();
    if (type.clear) type.clear(value);
    return Items([&](size_t i) {
      // A list that can't grow is filled in place: too many items are a fault, and with too few
      // the rest stays.
      if (!type.append)
        return i < type.length(value) ? Value(item, type.at(value, i)) : Fail("the list has too many items");
      return Take(item.size) && Value(item, type.append(value));
    });
  }

  bool Map(const Type& type, void* value) {
    const Type &key = type.key(), &item = type.item();
    MapKey made(type);
    // One key serves as working room for all entries: each name is turned into it before the
    // insert.
    void* room = made.Get();
    type.clear(value);
    return Members([&](std::string_view name) {
      if (name == "$type") return Skip();
      // A map may have an ordinary entry called "keyData", so it counts as the list form only if
      // it holds a list and "valueData" comes right after.
      if (name == "keyData" && Peek() == '[' && FollowedByValues()) return MapFromLists(type, value, room);
      if (!ValueFromText(key, room, name)) return Fail("the name is no " + key.name);
      return Take(key.size + item.size) && Value(item, type.insert(value, room));
    });
  }
  bool FollowedByValues() {
    const char* from = at_;
    bool yes = Skip() && Is(',') && Peek() == '"' && IsWord("\"valueData\"");
    at_ = from;
    return yes;
  }
  // Two lists side by side, read by turns. A repeated key keeps its last value; what one list has more than the other
  // counts for nothing.
  bool MapFromLists(const Type& type, void* value, void* room) {
    // Keeps the place just inside the list of keys; the next line then moves on, past the name
    // "valueData" and its colon, to the values.
    const char* keys = at_ + 1;
    if (!Skip() || !Expect(',') || !Skip() || !Expect(':')) return false;
    return Items([&](size_t) {
      // at_ and keys trade places, so one scanner reads both lists: for ["a","b"] and [1,2] it
      // reads "a", 1, "b", 2. The second swap must come before the value is read or skipped, as
      // Items goes on from there.
      std::swap(at_, keys);
      bool hasKey = Peek() != ']';
      if (hasKey && !Value(type.key(), room)) return false;
      Is(',');
      std::swap(at_, keys);
      if (!hasKey) return Skip();
      return Take(type.key().size + type.item().size) && Value(type.item(), type.insert(value, room));
    });
  }

  // A few bytes of text can stand for a large record; what they may make in all stays in proportion.
  static constexpr size_t LEAST_MEMORY = size_t(16) << 20;
  // Bytes that may still be made for this text.
  size_t memory_;
  bool byHand_;
};
}  // namespace

bool FromJson(std::string_view text, const Type& type, void* value, std::string* error, JsonSource source) {
  // The error string is written only on a fault; after success it keeps what it held.
  Reader reader(text, source);
  if (reader.Run(type, value)) return true;
  if (error) *error = reader.Fault();
  return false;
}
