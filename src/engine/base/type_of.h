/*
 * Turns a C++ type into a Type: templates choose its kind at compile time and store functions that
 * handle its values through void pointers. TypeOf() is the way in. Classes with StaticType() go to
 * BuildRecord(), which runs their Describe() with a TypeBuilder; enumerations are read from their
 * own source text; the rest goes through Fill(). Fields, items and keys are kept as the function
 * TypeOf and not as its result, so a nested type is described when somebody asks for it, and a
 * record may hold a list of itself.
 */
#pragma once
// The templates behind type.h; thin, so that describing a record costs little to compile.
#include "engine/base/ordered_map.h"

template <class T>
const Type& TypeOf();

// Lives while Describe() runs and writes into the Type being built. Order counts: Base() before
// the class's own operations, NoneWhenEmpty() after the fields it names.
template <class T>
class TypeBuilder {
 public:
  using Self = T;
  explicit TypeBuilder(Type& type) : type_(type) {}

  template <class B>
  void Base() {
    // An address that is only calculated with, not read. It must not be null, since casting null
    // to a base gives null again and would hide the shift. With an alignment of 8 it is 32768; a
    // base found at 32784 then has a shift of 16.
    const char* probe = reinterpret_cast<const char*>(alignof(T) * 4096);
    size_t shift = reinterpret_cast<const char*>(static_cast<const B*>(reinterpret_cast<const T*>(probe))) - probe;
    type_.Inherit(B::StaticType(), shift);
  }
  // The member may belong to a base of T; its offset is still counted from the start of T.
  template <class F, class C>
  Field& Add(const char* name, F C::*member) {
    const char* probe = reinterpret_cast<const char*>(alignof(T) * 4096);
    size_t offset = reinterpret_cast<const char*>(&(reinterpret_cast<const T*>(probe)->*member)) - probe;
    return type_.AddField(name, &TypeOf<F>, offset);
  }
  // Under another name in files than in code.
  template <class F, class C>
  void FieldAs(const char* name, F C::*member) {
    Add(name, member);
  }
  template <class F, class C>
  void Transient(const char* name, F C::*member) {
    Add(name, member).transient = true;
  }
  // After the fields were listed.
  void NoneWhenEmpty(std::initializer_list<std::string_view> names) { type_.SetNoneWhenEmpty(names); }
  // Replaces the class name that BuildOnce() set just before. Type::Find() still knows the class
  // name, because DESCRIBE registers it separately.
  void Name(const char* name) { type_.name = name; }
  void MakesObject() { type_.makesObject = true; }
  // Files may still carry this older name.
  void OldName(const char* name) { type_.oldNames.push_back(name); }

  // The three forms wrap their method into one signature and drop the argument it does not take.
  // The cast to T is not checked, so the object passed in must be a T or derived from it.
  template <class C>
  void Operation(const char* name, void (C::*method)()) {
    type_.AddOperation(name, [method](Described& d, float, const std::string&) { (static_cast<T&>(d).*method)(); });
  }
  template <class C>
  void Operation(const char* name, void (C::*method)(float)) {
    type_.AddOperation(
        name, [method](Described& d, float number, const std::string&) { (static_cast<T&>(d).*method)(number); });
  }
  template <class C>
  void Operation(const char* name, void (C::*method)(const std::string&)) {
    type_.AddOperation(name,
                       [method](Described& d, float, const std::string& text) { (static_cast<T&>(d).*method)(text); });
  }

 private:
  Type& type_;
};

// Makes a record's description once, whichever thread asks first.
void BuildOnce(Type& type, const char* name, void (*build)(Type&));

namespace type_detail {
// A text form of its own: specialise with Name, To and From. A record with From alone can be written short in files.
template <class T>
struct TextForm;
// The general TextForm is declared but not defined, so this is simply false for a type without a
// specialisation.
template <class T>
concept HasTextForm = requires(const T& v) {
  TextForm<T>::To(v);
};
template <class T>
concept HasShortForm = requires(T& v) {
  TextForm<T>::From(v, std::string_view());
};

// Values that copy well with "=": no owned pointer and no record anywhere inside.
template <class T>
    struct CopiesWhole : std::bool_constant < !requires {
  T::StaticType();
} > {};
// Assigning a shared pointer would share the target and a unique one cannot be copied, so both are
// left to CopyPointer(). Plain pointers and Refs do copy whole, which keeps links pointing at the
// same target.
template <class T>
struct CopiesWhole<std::shared_ptr<T>> : std::false_type {};
template <class T>
struct CopiesWhole<std::unique_ptr<T>> : std::false_type {};
// Containers take the answer from what they hold: a map of numbers copies whole, a map of records
// does not. For a map only the values are asked.
template <class T>
requires requires { typename T::mapped_type; }
struct CopiesWhole<T> : CopiesWhole<typename T::mapped_type> {};
template <class T>
struct CopiesWhole<std::vector<T>> : CopiesWhole<T> {};
template <class T, size_t N>
struct CopiesWhole<std::array<T, N>> : CopiesWhole<T> {};
template <class T>
struct CopiesWhole<std::optional<T>> : CopiesWhole<T> {};

// Sets what does not depend on the kind. A function the type cannot support stays null, and
// callers test for that.
template <class T>
void Basics(Type& t) {
  t.size = sizeof(T);
  if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>)
    t.construct = [](void* p) { new (p) T(); };
  if constexpr (std::is_destructible_v<T>) t.destroy = [](void* p) { static_cast<T*>(p)->~T(); };
  // A missing assign is what sends CopyFields() and AfterReading() down into the items.
  if constexpr (CopiesWhole<T>::value && std::is_copy_assignable_v<T>)
    t.assign = [](void* a, const void* b) { *static_cast<T*>(a) = *static_cast<const T*>(b); };
}
// Uses the type's own "==", so a float that is NaN differs even from itself.
template <class T>
bool Equal(const void* a, const void* b) {
  return *static_cast<const T*>(a) == *static_cast<const T*>(b);
}

template <class T>
const Type& BuildRecord(const char* name) {
  static Type t;
  // Building happens outside the initialiser of the static, because a type that asks for itself
  // while being described would enter that initialiser again, which the language forbids. Once
  // built, this load is all that a call costs.
  if (!t.isBuilt.load(std::memory_order_acquire))
    BuildOnce(t, name, [](Type& t) {
      t.kind = Kind::Record;
      Basics<T>(t);
      if constexpr (std::is_base_of_v<Described, T>) {
        // The cast moves the address to the Described part, wherever that lies in T.
        t.asDescribed = [](void* p) -> Described* { return static_cast<T*>(p); };
        if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>)
          t.create = []() { return std::unique_ptr<Described>(new T()); };
      }
      // An AfterRead() inherited from a base is found as well. One declared in T hides it, so T
      // must call the base's itself if it needs both.
      if constexpr (requires(T & v) { v.AfterRead(); }) t.afterRead = [](void* p) { static_cast<T*>(p)->AfterRead(); };
      // The kind stays Record; the short form is an additional way to read it.
      if constexpr (HasShortForm<T>)
        t.fromText = [](void* p, std::string_view s) { return TextForm<T>::From(*static_cast<T*>(p), s); };
      TypeBuilder<T> builder(t);
      T::Describe(builder);
    });
  return t;
}

// These traits match the exact standard templates. A class derived from std::vector, for example,
// is not recognised as one.
template <class T>
struct IsVector : std::false_type {};
template <class T>
struct IsVector<std::vector<T>> : std::true_type {};
template <class T>
struct IsArray : std::false_type {};
template <class T, size_t N>
struct IsArray<std::array<T, N>> : std::true_type {};
template <class T>
struct IsOptional : std::false_type {};
template <class T>
struct IsOptional<std::optional<T>> : std::true_type {};
// std::map, OrderedMap, and named kinds derived from them; a kind's TypeName stands in files.
template <class T>
concept IsMap = requires {
  typename T::mapped_type;
};
template <class T>
struct IsOwner : std::false_type {};
template <class T>
struct IsOwner<std::shared_ptr<T>> : std::true_type {};
template <class T>
struct IsOwner<std::unique_ptr<T>> : std::true_type {};
template <class T>
struct IsShared : std::false_type {};
template <class T>
struct IsShared<std::shared_ptr<T>> : std::true_type {};
// The general form has no type member, so "is" must be tested before type is named.
template <class T>
struct LinkTarget {
  static constexpr bool is = false;
};
template <class T>
struct LinkTarget<T*> {
  static constexpr bool is = true;
  using type = T;
};
template <class T>
struct LinkTarget<Ref<T>> {
  static constexpr bool is = true;
  using type = T;
};

// A class itself as a value or a key, by its name.
template <>
struct TextForm<const Type*> {
  static constexpr const char* Name = "class";
  static std::string To(const Type* const& type) { return type ? type->name : ""; }
  static bool From(const Type*& type, std::string_view text) {
    // Unknown text leaves null and fails; empty text leaves null and succeeds, as it stands for no
    // class.
    type = Type::Find(text);
    return type || text.empty();
  }
};

// The order of the branches matters. Text forms come first, or const Type* would be taken for a
// link; bool comes before the integers, because is_integral holds for it too.
template <class T>
void Fill(Type& t) {
  Basics<T>(t);
  if constexpr (HasTextForm<T>) {
    t.kind = Kind::Custom;
    t.name = TextForm<T>::Name;
    // Only the presence of IsJson counts, not its value.
    t.isJson = requires { TextForm<T>::IsJson; };
    t.toText = [](const void* p) { return TextForm<T>::To(*static_cast<const T*>(p)); };
    t.fromText = [](void* p, std::string_view s) { return TextForm<T>::From(*static_cast<T*>(p), s); };
    t.equal = &Equal<T>;
  } else if constexpr (std::is_same_v<T, bool>) {
    t.kind = Kind::Bool, t.name = "bool", t.equal = &Equal<T>;
  } else if constexpr (std::is_integral_v<T>) {
    t.kind = Kind::Integer, t.name = "integer", t.isSigned = std::is_signed_v<T>, t.equal = &Equal<T>;
  } else if constexpr (std::is_floating_point_v<T>) {
    t.kind = Kind::Float, t.name = "number", t.equal = &Equal<T>;
  } else if constexpr (std::is_same_v<T, std::string>) {
    t.kind = Kind::Text, t.name = "text", t.equal = &Equal<T>;
  } else if constexpr (std::is_same_v<T, vec2> || std::is_same_v<T, vec3> || std::is_same_v<T, vec4> ||
                       std::is_same_v<T, quat>) {
    // The count follows from the size: three floats of 4 bytes make 12, and 12 / 4 is 3.
    t.kind = Kind::Vector, t.name = "vector", t.count = int(sizeof(T) / sizeof(float)), t.equal = &Equal<T>;
  } else if constexpr (IsVector<T>::value || IsArray<T>::value) {
    t.kind = Kind::List, t.name = "list";
    t.item = &TypeOf<typename T::value_type>;
    t.length = [](const void* p) { return static_cast<const T*>(p)->size(); };
    // Its items are packed bits without an address of their own, and at() and append() have to
    // return one.
    static_assert(!std::is_same_v<T, std::vector<bool>>, "use std::vector<char> for lists of flags");
    // The index is not checked; it must be below length().
    t.at = [](void* p, size_t i) -> void* { return &(*static_cast<T*>(p))[i]; };
    // Arrays keep clear, append and remove null, which is how CopyItems() knows that their length
    // is fixed.
    if constexpr (IsVector<T>::value) {
      t.clear = [](void* p) { static_cast<T*>(p)->clear(); };
      // The address holds until the list grows again.
      t.append = [](void* p) -> void* { return &static_cast<T*>(p)->emplace_back(); };
      t.remove = [](void* p, size_t i) { static_cast<T*>(p)->erase(static_cast<T*>(p)->begin() + ptrdiff_t(i)); };
      if constexpr (IsShared<typename T::value_type>::value)
        t.dropNulls = [](void* p) { std::erase(*static_cast<T*>(p), nullptr); };
    }
  } else if constexpr (IsOptional<T>::value) {
    t.kind = Kind::Optional, t.name = "optional";
    t.item = &TypeOf<typename T::value_type>;
    t.length = [](const void* p) -> size_t { return static_cast<const T*>(p)->has_value(); };
    // Valid only while there is a value, so ask length() first. The index is ignored.
    t.at = [](void* p, size_t) -> void* { return &**static_cast<T*>(p); };
    t.clear = [](void* p) { static_cast<T*>(p)->reset(); };
    t.append = [](void* p) -> void* { return &static_cast<T*>(p)->emplace(typename T::value_type()); };
  } else if constexpr (IsMap<T>) {
    t.kind = Kind::Map, t.name = "map";
    if constexpr (requires { T::TypeName; }) t.name = T::TypeName;
    t.key = &TypeOf<typename T::key_type>;
    t.item = &TypeOf<typename T::mapped_type>;
    t.length = [](const void* p) { return static_cast<const T*>(p)->size(); };
    t.each = [](void* p, const std::function<void(const void*, void*)>& visit) {
      for (auto& [key, value] : *static_cast<T*>(p)) visit(&key, &value);
    };
    t.clear = [](void* p) { static_cast<T*>(p)->clear(); };
    // The index counts in the order of iteration, the same order in which each() visits.
    t.remove = [](void* p, size_t i) {
      static_cast<T*>(p)->erase(std::next(static_cast<T*>(p)->begin(), ptrdiff_t(i)));
    };
    // Finds the value under the key or makes a default one, so an entry that is already there is
    // handed back and not replaced.
    t.insert = [](void* p, const void* k) -> void* {
      return &(*static_cast<T*>(p))[*static_cast<const typename T::key_type*>(k)];
    };
    if constexpr (IsShared<typename T::mapped_type>::value)
      t.dropNulls = [](void* p) {
        T& map = *static_cast<T*>(p);
        // Goes on from what erase() returns, since the iterator to the erased entry can no longer
        // be advanced.
        for (auto entry = map.begin(); entry != map.end();) entry = entry->second ? std::next(entry) : map.erase(entry);
      };
  } else if constexpr (IsOwner<T>::value) {
    using E = typename T::element_type;
    t.kind = Kind::Pointer, t.name = "pointer";
    // Const is taken off, so a pointer to a const record shares the description of the record
    // itself.
    t.item = &TypeOf<std::remove_const_t<E>>;
    t.target = [](const void* p) -> void* {
      return const_cast<std::remove_const_t<E>*>(static_cast<const T*>(p)->get());
    };
    t.clear = [](void* p) { static_cast<T*>(p)->reset(); };
    // A pointer gets either own or make. CopyPointer() takes the presence of make as the sign of a
    // plain record. The cast in own is not checked: what is handed over must be an E.
    if constexpr (std::is_base_of_v<Described, E>)
      t.own = [](void* p, Described* made) { static_cast<T*>(p)->reset(static_cast<E*>(made)); };
    else
      t.make = [](void* p) -> void* {
        auto* made = new std::remove_const_t<E>();
        static_cast<T*>(p)->reset(made);
        return made;
      };
  } else if constexpr (LinkTarget<T>::is) {
    using E = typename LinkTarget<T>::type;
    t.kind = Kind::Link, t.name = "link";
    t.linksObject = std::is_same_v<E, Object>;
    // A link to an Object has no item type; linksObject tells it apart.
    if constexpr (!std::is_same_v<E, Object>) t.item = &TypeOf<E>;
    // A Ref converts through Get(), so a target that has ended reads as null.
    t.target = [](const void* p) -> void* { return static_cast<E*>(*static_cast<const T*>(p)); };
    // The caller passes both and the link takes the one it is for. A component that is not an E
    // leaves the link empty.
    t.link = [](void* p, Component* component, Object* object) {
      if constexpr (std::is_same_v<E, Object>)
        *static_cast<T*>(p) = object;
      else
        *static_cast<T*>(p) = dynamic_cast<E*>(component);
    };
    t.equal = &Equal<T>;
  } else {
    // The condition depends on T, so it fails only for a type that really reaches this branch.
    static_assert(sizeof(T) == 0, "this type is not described: give it DESCRIBED, ENUM or a TextForm");
  }
}
}  // namespace type_detail

template <class T>
const Type& TypeOf() {
  if constexpr (requires { T::StaticType(); }) {
    return T::StaticType();
  } else if constexpr (std::is_enum_v<T>) {
    // The null pointer is there for its type alone: it selects the EnumType() that ENUM wrote
    // beside the enumeration.
    return EnumType(static_cast<T*>(nullptr));
  } else {
    // Fill() stores the item and key functions without calling them, so this initialiser does not
    // come back to itself even for nested types.
    static const Type& built = []() -> const Type& {
      static Type t;
      type_detail::Fill<T>(t);
      return t;
    }();
    return built;
  }
}

const Type& MakeEnumType(const char* name, size_t size, bool isSigned, const char* list);

// Uses the list twice, as code and as text for MakeEnumType(). CountOf() counts commas: "R1, R2"
// has one, which makes 2. The list must therefore not end in a comma.
#define ENUM(Name, Number, ...)                                                                            \
  enum class Name : Number { __VA_ARGS__ };                                                                \
  inline const Type& EnumType(Name*) {                                                                     \
    static const Type& type = MakeEnumType(#Name, sizeof(Number), std::is_signed_v<Number>, #__VA_ARGS__); \
    return type;                                                                                           \
  }                                                                                                        \
  constexpr size_t CountOf(Name) { return 1 + std::ranges::count(std::string_view(#__VA_ARGS__), ','); }

template <class E>
std::string EnumName(E value) {
  // A value without a name comes back as its number.
  return TypeOf<E>().NameOf(static_cast<int64_t>(value));
}
template <class E>
std::optional<E> EnumValue(std::string_view name) {
  auto value = TypeOf<E>().ValueOf(name);
  return value ? std::optional(static_cast<E>(*value)) : std::nullopt;
}

// Goes last in the class: the members after it are public.
#define DESCRIBED(T)               \
 public:                           \
  static const Type& StaticType(); \
  static void Describe(TypeBuilder<T>& type);

// Each derived kind needs this itself, or GetType() would report its parent. Overriding Start()
// hides the const form of the same name, and the using line brings that back.
#define DESCRIBED_CLASS(T)                                      \
  DESCRIBED(T)                                                  \
  const Type& GetType() const override { return StaticType(); } \
  using Described::Start;                                       \
  void* Start() override { return this; }

// In the source file, followed by a body that lists the fields.
#define DESCRIBE(T)                                                                                                \
  const Type& T::StaticType() { return type_detail::BuildRecord<T>(#T); }                                          \
  [[maybe_unused]] static const bool DESCRIBE_JOIN(registered_, __COUNTER__) = Type::Register(#T, &T::StaticType); \
  void T::Describe([[maybe_unused]] TypeBuilder<T>& type)

// The detour lets __COUNTER__ become a number before ## joins it; joined directly, the word itself
// would end up in the name.
#define DESCRIBE_JOIN(a, b) DESCRIBE_JOIN_(a, b)
#define DESCRIBE_JOIN_(a, b) a##b

// FIELDS(id, name) becomes two Add() calls, in that order, each with the member's name as text and
// a pointer to it.
#define FIELDS(...) DESCRIBE_EACH(DESCRIBE_FIELD, __VA_ARGS__)
// The class is taken from the parameter "type" of Describe(), so the macro works only where that
// name is in scope. The parameter is a reference, which must come off before Self can be named.
#define DESCRIBE_FIELD(f) type.Add(#f, &std::remove_reference_t<decltype(type)>::Self::f);

// Kept apart from DESCRIBE_AGAIN so that the two meet only on a later scan.
#define DESCRIBE_PARENS ()
// Every level scans its text four times, which makes 4 * 4 * 4 = 64 scans at the innermost one.
// Each scan can carry the list one field further, so the number of scans limits how long a list
// may be.
#define DESCRIBE_X1(...) DESCRIBE_X2(DESCRIBE_X2(DESCRIBE_X2(DESCRIBE_X2(__VA_ARGS__))))
#define DESCRIBE_X2(...) DESCRIBE_X3(DESCRIBE_X3(DESCRIBE_X3(DESCRIBE_X3(__VA_ARGS__))))
#define DESCRIBE_X3(...) DESCRIBE_X4(DESCRIBE_X4(DESCRIBE_X4(DESCRIBE_X4(__VA_ARGS__))))
#define DESCRIBE_X4(...) __VA_ARGS__
// An empty list expands to nothing.
#define DESCRIBE_EACH(m, ...) __VA_OPT__(DESCRIBE_X1(DESCRIBE_STEP(m, __VA_ARGS__)))
// Handles the first field and leaves a postponed call for the rest, because the preprocessor does
// not expand a macro inside its own expansion. The chain ends when no fields remain.
#define DESCRIBE_STEP(m, a, ...) m(a) __VA_OPT__(DESCRIBE_AGAIN DESCRIBE_PARENS(m, __VA_ARGS__))
#define DESCRIBE_AGAIN() DESCRIBE_STEP
