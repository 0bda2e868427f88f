#pragma once
#include <atomic>

#include "engine/base/ref.h"

// Described types. A type lists its fields once, in its source file; reading and writing files, copying, comparing and
// binding all follow from that list:
//
//   struct BuildingData {
//     int id = 0;
//     std::string name;
//     DESCRIBED(BuildingData)
//   };
//   DESCRIBE(BuildingData) { FIELDS(id, name); }
//
// A class with derived kinds starts from Described and uses DESCRIBED_CLASS; DESCRIBE(Kind) then begins with
// type.Base<Parent>(). Enumerations are written ENUM(Rarity, int, R1, R2) and have their names from there.

class Type;
class Object;
class Component;
class Described;

struct Field {
  std::string name;
  const Type& (*type)();
  size_t offset;
  // Kept out of files that the game writes; still copied.
  bool transient = false;
  // A text, list or map that counts as null while it is empty.
  bool noneWhenEmpty = false;
  void* In(void* record) const { return static_cast<char*>(record) + offset; }
  const void* In(const void* record) const { return static_cast<const char*>(record) + offset; }
};

enum class Kind {
  Bool,
  Integer,   // any width; see Type::size and isSigned
  Float,     // 4 or 8 bytes
  Text,      // std::string
  Enum,      // stored as its integer
  Vector,    // count floats: vec2, vec3, vec4, quat
  Record,    // fields
  List,      // std::vector, std::array
  Map,       // std::map, OrderedMap
  Optional,  // std::optional
  Pointer,   // std::shared_ptr, std::unique_ptr; may hold a derived kind
  Link,      // T* or Ref<T>: an object or component of the same tree, or none
  Custom,    // has a text form of its own: dates, colours, asset references
};

class Type {
 public:
  Type();
  ~Type();

  std::string name;
  std::vector<std::string> oldNames;  // that files may still carry
  std::atomic<bool> isBuilt = false;
  Kind kind = Kind::Record;
  size_t size = 0;
  bool isSigned = true;
  int count = 0;  // Vector

  const Type* base = nullptr;
  std::vector<Field> fields;  // those of the bases first, in order of declaration
  const Field* FindField(std::string_view name) const;
  bool Is(const Type& other) const;  // this type or derived from it

  // Enumerations.
  std::vector<std::pair<std::string, int64_t>> names;
  std::optional<int64_t> ValueOf(std::string_view name) const;
  std::string NameOf(int64_t value) const;  // the number where no name fits
  int64_t GetInteger(const void* value) const;
  void SetInteger(void* value, int64_t number) const;
  bool Holds(int64_t number) const;  // an integer's or an enumeration's size is enough for it

  // Every type.
  void (*construct)(void*) = nullptr;  // none for abstract classes
  void (*destroy)(void*) = nullptr;
  void (*assign)(void* to, const void* from) = nullptr;  // none where copying goes field by field
  bool (*equal)(const void*, const void*) = nullptr;     // null: compared field by field
  void (*afterRead)(void*) = nullptr;

  // List, Optional (none or one) and Map.
  const Type& (*item)() = nullptr;
  const Type& (*key)() = nullptr;
  size_t (*length)(const void*) = nullptr;
  void* (*at)(void*, size_t) = nullptr;                                                     // not for maps
  void (*each)(void*, const std::function<void(const void* key, void* value)>&) = nullptr;  // maps
  void (*clear)(void*) = nullptr;
  void* (*append)(void*) = nullptr;                   // a new last item; null when a fixed list is full
  void* (*insert)(void*, const void* key) = nullptr;  // a map's value under that key
  void (*dropNulls)(void*) = nullptr;                 // lists and maps of std::shared_ptr
  void (*remove)(void*, size_t) = nullptr;            // the entry there, in order; not from fixed lists

  // Pointer and Link. What is pointed at is described by item().
  void* (*target)(const void*) = nullptr;
  void (*own)(void* pointer, Described* made) = nullptr;  // Pointer to a Described: takes it over
  void* (*make)(void* pointer) = nullptr;                 // Pointer to a plain record: a new one
  void (*link)(void* pointer, Component* component, Object* object) = nullptr;
  bool linksObject = false;

  // Custom. Records may have a short form to read as well.
  std::string (*toText)(const void*) = nullptr;
  bool (*fromText)(void*, std::string_view) = nullptr;
  bool isJson = false;  // the text is JSON itself

  // Classes made by name.
  std::unique_ptr<Described> (*create)() = nullptr;
  Described* (*asDescribed)(void*) = nullptr;
  bool makesObject = false;  // a component that stands for an object of its own in templates

  // Operations that clips and layouts call by name, with an optional number or text.
  struct Operation {
    std::string name;
    std::function<void(Described&, float, const std::string&)> call;
  };
  std::vector<Operation> operations;
  const Operation* FindOperation(std::string_view name) const;

  // For TypeBuilder, which is compiled for every class and leaves the work to these.
  void Inherit(const Type& from, size_t shift);
  Field& AddField(const char* name, const Type& (*type)(), size_t offset);
  void SetNoneWhenEmpty(std::initializer_list<std::string_view> fieldNames);
  void AddOperation(const char* name, std::function<void(Described&, float, const std::string&)> call);

  // The type with that name in files, or none.
  static const Type* Find(std::string_view name);
  // Every type that is or derives from the given one and can be made, by name.
  static std::vector<const Type*> KindsOf(const Type& base);
  static bool Register(const char* name, const Type& (*type)());
};

// Copies and compares any described value through its list of fields. Owned records are copied too, links are not.
void CopyFields(const Type& type, void* to, const void* from);
bool EqualFields(const Type& type, const void* a, const void* b);
// For values that came from outside, all the way down: takes the empty entries out of lists and maps of shared records,
// so that whoever walks them need not ask, and lets every record that has an AfterRead() put its own fields right.
void AfterReading(const Type& type, void* value);

// A value as one text, as tables, layouts and keys have it: numbers with a point, enumerations by name, "1 2 3" for a
// vector, "a; b; c" for a list, "GOLD 20; WOOD 5" for a map. False when the text does not fit; the value may then be
// half read.
bool ValueFromText(const Type& type, void* value, std::string_view text);
std::string ValueToText(const Type& type, const void* value);
// One entry of a map.
bool InsertFromText(const Type& map, void* value, std::string_view key, std::string_view item);

// A key under construction, for reading into a map.
class MapKey {
 public:
  explicit MapKey(const Type& map) : type_(map.key()) {
    if (type_.size > sizeof small_) large_ = std::make_unique<char[]>(type_.size);
    if (type_.construct) type_.construct(Get());
  }
  ~MapKey() {
    if (type_.destroy) type_.destroy(Get());
  }
  MapKey(const MapKey&) = delete;
  void* Get() { return large_ ? large_.get() : small_; }

 private:
  const Type& type_;
  alignas(std::max_align_t) char small_[64] = {};
  std::unique_ptr<char[]> large_;
};

// The root of classes that exist in several kinds.
class Described {
 public:
  virtual ~Described() = default;
  virtual const Type& GetType() const = 0;
  // The start of the most derived object, where its fields are counted from.
  virtual void* Start() = 0;
  const void* Start() const { return const_cast<Described*>(this)->Start(); }
};

#include "engine/base/type_of.h"

template <class T>
bool ValueFromText(T& value, std::string_view text) {
  return ValueFromText(TypeOf<T>(), &value, text);
}
template <class T>
bool SameFields(const T& a, const T& b) {
  return EqualFields(TypeOf<T>(), &a, &b);
}
