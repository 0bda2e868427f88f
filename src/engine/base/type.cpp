#include "engine/base/type.h"

#include <charconv>
#include <cstring>
#include <deque>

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
    case 1: return read(int8_t(), uint8_t());
    case 2: return read(int16_t(), uint16_t());
    case 4: return read(int32_t(), uint32_t());
    default: return read(int64_t(), uint64_t());
  }
}

void Type::SetInteger(void* value, int64_t number) const { std::memcpy(value, &number, size); }  // little-endian

const Type::Operation* Type::FindOperation(std::string_view wanted) const {
  for (const Operation& o : operations)
    if (o.name == wanted) return &o;
  return nullptr;
}

namespace {
using Maker = const Type& (*)();
std::vector<std::pair<const char*, Maker>>& Registry() {
  static std::vector<std::pair<const char*, Maker>> all;
  return all;
}
// Types may carry another name in files than in code, so the table is made from the described ones.
const std::map<std::string, const Type*, std::less<>>& ByName() {
  static std::map<std::string, const Type*, std::less<>> table;
  static size_t known = 0;
  if (known != Registry().size()) {
    for (auto& [code, make] : Registry()) {
      const Type& type = make();
      table.emplace(code, &type);
      table.emplace(type.name, &type);
    }
    known = Registry().size();
  }
  return table;
}
}  // namespace

bool Type::Register(const char* name, Maker type) {
  Registry().emplace_back(name, type);
  return true;
}

const Type* Type::Find(std::string_view name) {
  auto found = ByName().find(name);
  return found == ByName().end() ? nullptr : found->second;
}

std::vector<const Type*> Type::KindsOf(const Type& base) {
  std::vector<const Type*> kinds;
  for (auto& [name, type] : ByName())
    if (type->create && type->Is(base) && std::find(kinds.begin(), kinds.end(), type) == kinds.end())
      kinds.push_back(type);
  return kinds;
}

const Type& MakeEnumType(const char* name, size_t size, bool isSigned, const char* list) {
  static std::deque<Type> enums;
  Type& t = enums.emplace_back();
  t.name = name;
  t.kind = Kind::Enum;
  t.size = size;
  t.isSigned = isSigned;
  t.construct = nullptr;
  int64_t next = 0;
  std::string_view rest = list;
  while (!rest.empty()) {
    size_t comma = rest.find(',');
    std::string_view entry = rest.substr(0, comma);
    rest = comma == std::string_view::npos ? std::string_view() : rest.substr(comma + 1);
    size_t start = entry.find_first_not_of(" \n\t");
    if (start == std::string_view::npos) continue;
    size_t end = entry.find_first_of(" =\n\t", start);
    std::string word(entry.substr(start, end == std::string_view::npos ? end : end - start));
    if (size_t equals = entry.find('='); equals != std::string_view::npos) {
      std::string value(entry.substr(equals + 1));
      if (auto known = t.ValueOf(value.substr(value.find_first_not_of(' '))))
        next = *known;
      else
        next = std::strtoll(value.c_str(), nullptr, 0);
    }
    t.names.emplace_back(std::move(word), next++);
  }
  return t;
}

namespace {
void CopyValue(const Type& type, void* to, const void* from) {
  switch (type.kind) {
    case Kind::Enum:
      std::memcpy(to, from, type.size);
      return;
    case Kind::Record:
      CopyFields(type, to, from);
      return;
    case Kind::Pointer: {
      void* target = type.target(from);
      type.clear(to);
      if (!target) return;
      if (type.make) {
        CopyFields(type.item(), type.make(to), target);
      } else {
        Described* original = type.item().asDescribed(target);
        const Type& actual = original->GetType();
        if (!actual.create) return;
        auto copy = actual.create();
        CopyFields(actual, copy->Start(), original->Start());
        type.own(to, copy.release());
      }
      return;
    }
    case Kind::List:
    case Kind::Optional:
      if (type.assign && type.item().kind != Kind::Pointer && type.item().kind != Kind::Record) break;
      if (type.append) {
        type.clear(to);
        for (size_t i = 0; i < type.length(from); ++i)
          CopyValue(type.item(), type.append(to), type.at(const_cast<void*>(from), i));
      } else {
        for (size_t i = 0; i < type.length(from); ++i)
          CopyValue(type.item(), type.at(to, i), type.at(const_cast<void*>(from), i));
      }
      return;
    case Kind::Map:
      if (type.assign && type.item().kind != Kind::Pointer) break;
      type.clear(to);
      type.each(const_cast<void*>(from),
                [&](const void* key, void* value) { CopyValue(type.item(), type.insert(to, key), value); });
      return;
    default:
      break;
  }
  type.assign(to, from);
}

bool EqualValue(const Type& type, const void* a, const void* b) {
  if (type.equal) return type.equal(a, b);
  switch (type.kind) {
    case Kind::Bool:
    case Kind::Integer:
    case Kind::Enum:
      return std::memcmp(a, b, type.size) == 0;
    case Kind::Float:
      return type.size == 4 ? *static_cast<const float*>(a) == *static_cast<const float*>(b)
                            : *static_cast<const double*>(a) == *static_cast<const double*>(b);
    case Kind::Vector:
      return std::equal(static_cast<const float*>(a), static_cast<const float*>(a) + type.count,
                        static_cast<const float*>(b));
    case Kind::Text:
      return *static_cast<const std::string*>(a) == *static_cast<const std::string*>(b);
    case Kind::Record:
      return EqualFields(type, a, b);
    case Kind::List:
    case Kind::Optional: {
      size_t n = type.length(a);
      if (n != type.length(b)) return false;
      for (size_t i = 0; i < n; ++i)
        if (!EqualValue(type.item(), type.at(const_cast<void*>(a), i), type.at(const_cast<void*>(b), i))) return false;
      return true;
    }
    case Kind::Map: {
      if (type.length(a) != type.length(b)) return false;
      std::vector<std::pair<const void*, void*>> left, right;
      type.each(const_cast<void*>(a), [&](const void* k, void* v) { left.emplace_back(k, v); });
      type.each(const_cast<void*>(b), [&](const void* k, void* v) { right.emplace_back(k, v); });
      for (size_t i = 0; i < left.size(); ++i)
        if (!EqualValue(type.key(), left[i].first, right[i].first) ||
            !EqualValue(type.item(), left[i].second, right[i].second))
          return false;
      return true;
    }
    case Kind::Pointer: {
      void *x = type.target(a), *y = type.target(b);
      if (!x || !y) return x == y;
      if (type.make) return EqualFields(type.item(), x, y);
      Described *dx = type.item().asDescribed(x), *dy = type.item().asDescribed(y);
      return &dx->GetType() == &dy->GetType() && EqualFields(dx->GetType(), dx->Start(), dy->Start());
    }
    default:
      return false;
  }
}
}  // namespace

void CopyFields(const Type& type, void* to, const void* from) {
  if (type.fields.empty() && type.assign) return type.assign(to, from);
  for (const Field& f : type.fields) CopyValue(f.type(), f.In(to), f.In(from));
}

bool EqualFields(const Type& type, const void* a, const void* b) {
  for (const Field& f : type.fields)
    if (!EqualValue(f.type(), f.In(a), f.In(b))) return false;
  return true;
}
