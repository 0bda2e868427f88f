/*
 * Holds the run-time descriptions of types and walks values through them to copy, compare and
 * finish them after reading. Registration stores only a maker function; the first lookup by name
 * calls them all and fixes the table, so a type registered later is not found. BuildOnce() and
 * MakeEnumType() share one recursive lock, since describing a type can ask for another on the same
 * thread. The walks recurse by kind, and a whole-value function of the type, where there is one,
 * goes ahead of them.
 */
#include "engine/base/type.h"

#include <cstring>
#include <deque>
#include <mutex>

#include "engine/base/log.h"
#include "engine/base/plain_text.h"

Type::Type() = default;
Type::~Type() = default;

// Puts the base's fields in front and moves their offsets by where the base lies in the derived
// class: a field at 8 in a base that starts at 16 ends up at 24. Inherited operations go in front
// too, so this must run before the class adds its own, or AddOperation() cannot replace them.
void Type::Inherit(const Type& from, size_t shift) {
  base = &from;
  makesObject = from.makesObject;
  std::vector<Field> inherited = from.fields;
  for (Field& f : inherited) f.offset += shift;
  fields.insert(fields.begin(), inherited.begin(), inherited.end());
  operations.insert(operations.begin(), from.operations.begin(), from.operations.end());
}

// The reference points into the vector and holds only until the next field is added.
Field& Type::AddField(const char* fieldName, const Type& (*type)(), size_t offset) {
  return fields.emplace_back(Field{fieldName, type, offset});
}

// Reaches the fields listed so far, inherited ones included, and passes over names that match
// none. A mark that is already set stays.
void Type::SetNoneWhenEmpty(std::initializer_list<std::string_view> fieldNames) {
  for (Field& f : fields)
    f.noneWhenEmpty |= std::find(fieldNames.begin(), fieldNames.end(), f.name) != fieldNames.end();
}

void Type::AddOperation(const char* called, std::function<void(Described&, float, const std::string&)> call) {
  // Takes out the inherited operation of that name, as FindOperation() returns the first match.
  std::erase_if(operations, [&](const Operation& o) { return o.name == called; });
  operations.push_back({called, std::move(call)});
}

const Field* Type::FindField(std::string_view wanted) const {
  for (const Field& f : fields)
    if (f.name == wanted) return &f;
  return nullptr;
}

bool Type::Is(const Type& other) const {
  for (const Type* t = this; t; t = t->base)
    if (t == &other) return true;
  return false;
}

std::optional<int64_t> Type::ValueOf(std::string_view wanted) const {
  for (auto& [known, value] : names)
    if (known == wanted) return value;
  return std::nullopt;
}

std::string Type::NameOf(int64_t value) const {
  for (auto& [known, v] : names)
    if (v == value) return known;
  return std::to_string(value);
}

bool Type::Holds(int64_t number) const {
  // At eight bytes the shifts below would overflow. An int64_t then fits any signed type, and an
  // unsigned one if it is not negative.
  if (size >= 8) return isSigned || number >= 0;
  int bits = int(size) * 8;
  // One byte holds -128 to 127 if signed, 0 to 255 if not.
  return isSigned ? number >= -(int64_t(1) << (bits - 1)) && number < int64_t(1) << (bits - 1)
                  : number >= 0 && number < int64_t(1) << bits;
}

// Reads exactly as many bytes as the type has, then widens by its sign: the byte 0xFF becomes -1
// if signed and 255 if not. An unsigned eight-byte value above the int64_t range comes back
// negative.
int64_t Type::GetInteger(const void* value) const {
  auto read = [&]<class Signed, class Unsigned>(Signed, Unsigned) -> int64_t {
    if (isSigned) {
      Signed v;
      std::memcpy(&v, value, sizeof v);
      return v;
    }
    Unsigned v;
    std::memcpy(&v, value, sizeof v);
    return int64_t(v);
  };
  switch (size) {
    case 1:
      return read(int8_t(), uint8_t());
    case 2:
      return read(int16_t(), uint16_t());
    case 4:
      return read(int32_t(), uint32_t());
    default:
      return read(int64_t(), uint64_t());
  }
}

// Keeps the low bytes, so a number that is too large is cut: 300 in one byte becomes 44. Ask
// Holds() first where that matters.
void Type::SetInteger(void* value, int64_t number) const { std::memcpy(value, &number, size); }  // little-endian

const Type::Operation* Type::FindOperation(std::string_view wanted) const {
  for (const Operation& o : operations)
    if (o.name == wanted) return &o;
  return nullptr;
}

namespace {
// Types are described when first asked for, by any thread; describing one may ask for others.
std::recursive_mutex& Describing() {
  static std::recursive_mutex lock;
  return lock;
}

using Maker = const Type& (*)();
// A static inside a function exists from its first use, so source files can register during static
// initialisation in whatever order they run.
std::vector<std::pair<const char*, Maker>>& Registry() {
  static std::vector<std::pair<const char*, Maker>> all;
  return all;
}

// Types may carry another name in files than in code, so the table is made from the described ones.
using NameTable = std::map<std::string, const Type*, std::less<>>;
const NameTable& ByName() {
  static const NameTable table = [] {
    NameTable names;
    for (auto& [code, make] : Registry()) {
      const Type& type = make();
      auto [known, isNew] = names.emplace(type.name, &type);
      if (!isNew && known->second != &type) Log::Error("Two described types are called {0}", type.name);
    }
    // A second pass, once the current names are all in: emplace() leaves a taken key alone, so a
    // code name or an old name cannot push out another type's current name.
    for (auto& [code, make] : Registry()) {
      names.emplace(code, &make());
      for (const std::string& old : make().oldNames) names.emplace(old, &make());
    }
    return names;
  }();
  return table;
}
}  // namespace

void BuildOnce(Type& type, const char* name, void (*build)(Type&)) {
  std::lock_guard guard(Describing());
  // The name doubles as the mark that building has begun. It also turns back a thread that waited
  // at the lock while another did the work.
  if (!type.name.empty()) return;  // a type that mentions itself
  type.name = name;
  build(type);
  // Pairs with the acquiring load in BuildRecord(): whoever sees true there sees the finished
  // fields as well and can skip the lock.
  type.isBuilt.store(true, std::memory_order_release);
}

// Returns a value so that DESCRIBE can call it as the initialiser of a static constant.
bool Type::Register(const char* name, Maker type) {
  Registry().emplace_back(name, type);
  return true;
}

const Type* Type::Find(std::string_view name) {
  auto found = ByName().find(name);
  return found == ByName().end() ? nullptr : found->second;
}

// A type may stand in the table under several names, hence the search for duplicates. The order
// follows the first of its names there, which may be an old one.
std::vector<const Type*> Type::KindsOf(const Type& base) {
  std::vector<const Type*> kinds;
  for (auto& [name, type] : ByName())
    if (type->create && type->Is(base) && std::find(kinds.begin(), kinds.end(), type) == kinds.end())
      kinds.push_back(type);
  return kinds;
}

namespace {
// What may stand behind "=" in an enumeration: numbers, earlier names, "1 << 3", "A | B".
int64_t Evaluate(const Type& type, std::string_view text) {
  // Splits at the loosest operator first, so "1 << 3 | 1" is read as 8 | 1 and gives 9.
  if (size_t bar = text.find('|'); bar != std::string_view::npos)
    return Evaluate(type, text.substr(0, bar)) | Evaluate(type, text.substr(bar + 1));
  if (size_t shift = text.find("<<"); shift != std::string_view::npos)
    return Evaluate(type, text.substr(0, shift)) << Evaluate(type, text.substr(shift + 2));
  text = Trim(text);
  auto known = type.ValueOf(text);
  // Base 0 accepts decimal, 0x and octal numbers. A word that is neither a known name nor a number
  // counts as 0.
  return known ? *known : std::strtoll(std::string(text).c_str(), nullptr, 0);
}
}  // namespace

// Reads the enumerators from their source text and counts as the language does: "A, B = 5, C"
// gives 0, 5 and 6.
const Type& MakeEnumType(const char* name, size_t size, bool isSigned, const char* list) {
  std::lock_guard guard(Describing());
  // A deque leaves its elements in place as it grows, so the references already handed out stay
  // valid.
  static std::deque<Type> enums;
  Type& t = enums.emplace_back();
  t.name = name;
  t.kind = Kind::Enum;
  t.size = size;
  t.isSigned = isSigned;
  int64_t next = 0;
  std::string_view rest = list;
  while (!rest.empty()) {
    size_t comma = rest.find(',');
    std::string_view entry = rest.substr(0, comma);
    rest = comma == std::string_view::npos ? "" : rest.substr(comma + 1);
    size_t equals = entry.find('=');
    std::string_view word = Trim(entry.substr(0, equals));
    if (word.empty()) continue;
    // The entries before this one are already in t.names, so the expression can refer to them.
    if (equals != std::string_view::npos) next = Evaluate(t, entry.substr(equals + 1));
    t.names.emplace_back(word, next++);
  }
  return t;
}

namespace {
// What a Pointer to a class of several kinds holds.
Described* Held(const Type& pointer, const void* target) {
  // Goes through the item type's own cast, because the Described part need not lie at the address
  // the pointer holds.
  return pointer.item().asDescribed(const_cast<void*>(target));
}

// Gives the copy a target of its own, even for shared pointers. A plain record is made through
// make; a Described is made by its actual type, so that a derived kind stays what it is. If there
// is no target, or its type cannot be created, the copy becomes null.
void CopyPointer(const Type& type, void* to, const void* from) {
  void* target = type.target(from);
  if (!target) return type.clear(to);
  if (type.make) return CopyFields(type.item(), type.make(to), target);
  const Described* original = Held(type, target);
  const Type& actual = original->GetType();
  if (!actual.create) return type.clear(to);
  auto copy = actual.create();
  CopyFields(actual, copy->Start(), original->Start());
  type.own(to, copy.release());
}

// What can be cleared and appended to is built anew. Fixed arrays have neither function and are
// overwritten in place, item by item.
void CopyItems(const Type& type, void* to, const void* from) {
  if (type.clear) type.clear(to);
  for (size_t i = 0, n = type.length(from); i < n; ++i)
    CopyFields(type.item(), type.append ? type.append(to) : type.at(to, i), type.at(const_cast<void*>(from), i));
}

bool EqualMaps(const Type& type, const void* a, const void* b) {
  using Entries = std::vector<std::pair<const void*, void*>>;
  // each() can only call a visitor, so both maps are first laid out as lists of addresses that can
  // be walked side by side.
  auto entriesOf = [&](const void* map) {
    Entries entries;
    type.each(const_cast<void*>(map), [&](const void* key, void* value) { entries.emplace_back(key, value); });
    return entries;
  };
  Entries left = entriesOf(a), right = entriesOf(b);
  // Entries are compared in the order of iteration, so the same entries in another order count as
  // different. Unequal lengths do too.
  return std::equal(left.begin(), left.end(), right.begin(), right.end(), [&](auto& x, auto& y) {
    return EqualFields(type.key(), x.first, y.first) && EqualFields(type.item(), x.second, y.second);
  });
}

bool EqualPointers(const Type& type, const void* a, const void* b) {
  void *x = type.target(a), *y = type.target(b);
  // Two nulls are equal; a null and a target are not.
  if (!x || !y) return x == y;
  if (type.make) return EqualFields(type.item(), x, y);
  const Described *dx = Held(type, x), *dy = Held(type, y);
  // The types must match before the fields are walked, as the offsets of one kind mean nothing in
  // another.
  return &dx->GetType() == &dy->GetType() && EqualFields(dx->GetType(), dx->Start(), dy->Start());
}
}  // namespace

void CopyFields(const Type& type, void* to, const void* from) {
  // Copying onto itself would otherwise clear a list, map or pointer before it is read.
  if (to == from) return;
  if (type.assign) return type.assign(to, from);
  switch (type.kind) {
    case Kind::Enum:
      std::memcpy(to, from, type.size);
      return;
    case Kind::Pointer:
      return CopyPointer(type, to, from);
    case Kind::List:
    case Kind::Optional:
      return CopyItems(type, to, from);
    case Kind::Map:
      type.clear(to);
      type.each(const_cast<void*>(from),
                [&](const void* key, void* value) { CopyFields(type.item(), type.insert(to, key), value); });
      return;
    default:
      // Base fields are in the list as well. Members that are not described keep the value they
      // had in the target.
      for (const Field& f : type.fields) CopyFields(f.type(), f.In(to), f.In(from));
  }
}

bool EqualFields(const Type& type, const void* a, const void* b) {
  if (type.equal) return type.equal(a, b);
  switch (type.kind) {
    case Kind::Enum:
      return std::memcmp(a, b, type.size) == 0;
    case Kind::List:
    case Kind::Optional: {
      size_t n = type.length(a);
      if (n != type.length(b)) return false;
      for (size_t i = 0; i < n; ++i)
        if (!EqualFields(type.item(), type.at(const_cast<void*>(a), i), type.at(const_cast<void*>(b), i))) return false;
      return true;
    }
    case Kind::Map:
      return EqualMaps(type, a, b);
    case Kind::Pointer:
      return EqualPointers(type, a, b);
    default:
      return std::all_of(type.fields.begin(), type.fields.end(),
                         [&](const Field& f) { return EqualFields(f.type(), f.In(a), f.In(b)); });
  }
}

void AfterReading(const Type& type, void* value) {
  // Comes first, so that the walk below and the record's AfterRead() no longer meet the null
  // entries.
  if (type.dropNulls) type.dropNulls(value);
  switch (type.kind) {
    case Kind::Record:
      // Fields are finished before the record that holds them, so its AfterRead() can build on
      // them.
      for (const Field& f : type.fields) AfterReading(f.type(), f.In(value));
      if (type.afterRead) type.afterRead(value);
      return;
    case Kind::List:
    case Kind::Optional:
      if (!type.at || type.assign) return;  // what copies whole holds no records
      for (size_t i = 0; i < type.length(value); ++i) AfterReading(type.item(), type.at(value, i));
      return;
    case Kind::Map:
      if (!type.assign) type.each(value, [&](const void*, void* item) { AfterReading(type.item(), item); });
      return;
    case Kind::Pointer:
      if (void* target = type.target(value)) {
        // Looks up the actual type, so that the fields and AfterRead() of a derived kind are
        // reached through a pointer to its base.
        Described* described = type.item().asDescribed ? type.item().asDescribed(target) : nullptr;
        AfterReading(described ? described->GetType() : type.item(), described ? described->Start() : target);
      }
      return;
    default:
      return;
  }
}
