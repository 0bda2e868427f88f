/*
 * Turns a value into JSON by walking its Type description. ToJson makes one Writer for each call;
 * Value picks a method by kind, and records, lists and maps call Value again for what they hold.
 * Bytes go straight into room_ at at_, after Room has made sure of the space. depth_ and isFirst_
 * carry indentation and commas across all levels, so Open, then Next or Name, then Close must be
 * called in that order.
 */
#include <charconv>

#include "engine/files/json.h"
#include "engine/files/json_scan.h"

namespace {
class Writer {
 public:
  // Saves are written again and again: the room stays, up to a limit.
  explicit Writer(const JsonStyle& style) : style_(style), room_(std::move(Kept())) {
    // All of room_ counts as free space, whatever an earlier run left there; at_ alone tells how
    // much has been written.
    at_ = room_.data();
    end_ = at_ + room_.size();
  }
  ~Writer() {
    // A room above 16,777,216 bytes is freed with the writer, so one huge text does not hold its
    // memory for the rest of the thread.
    if (room_.size() <= MOST_KEPT) Kept() = std::move(room_);
  }

  std::string Run(const Type& type, const void* value) {
    Value(type, value);
    return std::string(room_.data(), at_);
  }

 private:
  static constexpr size_t MOST_KEPT = size_t(16) << 20;
  static std::string& Kept() {
    thread_local std::string room;
    return room;
  }

  // Room for that many more bytes.
  char* Room(size_t bytes) {
    if (size_t(end_ - at_) < bytes) Grow(bytes);
    return at_;
  }
  // At least doubles, so many small writes cause few copies: a full room of 4096 bytes that needs
  // 10 more becomes 8192. resize can move the bytes, hence at_ and end_ are set anew, and a
  // pointer from an earlier Room call is void.
  void Grow(size_t bytes) {
    size_t used = at_ - room_.data();
    room_.resize(std::max<size_t>({4096, room_.size() * 2, used + bytes}));
    at_ = room_.data() + used;
    end_ = room_.data() + room_.size();
  }
  void Put(char c) {
    *Room(1) = c;
    ++at_;
  }
  void Put(std::string_view s) {
    std::memcpy(Room(s.size()), s.data(), s.size());
    at_ += s.size();
  }
  template <class Number>
  void PutNumber(Number number) {
    // The longest number here, a double such as -1.7976931348623157e+308, takes 24 characters, so
    // to_chars has room to spare and its error is not asked for.
    char* room = Room(40);
    at_ = std::to_chars(room, room + 40, number).ptr;
  }
  template <class Number>
  void PutFloat(Number number) {
    if (std::isfinite(number))
      PutNumber(number);
    else
      Put(std::isnan(number) ? "\"NaN\"" : number > 0 ? "\"Infinity\"" : "\"-Infinity\"");
  }

  void PutText(std::string_view s) {
    Put('"');
    const char *at = s.data(), *end = at + s.size();
    for (;;) {
      const char* special = FindSpecial<false>(at, end);
      Put(std::string_view(at, special));
      if (special == end) break;
      PutEscaped(*special);
      at = special + 1;
    }
    Put('"');
  }
  void PutEscaped(char c) {
    switch (c) {
      case '"':
        return Put("\\\"");
      case '\\':
        return Put("\\\\");
      case '\n':
        return Put("\\n");
      case '\r':
        return Put("\\r");
      case '\t':
        return Put("\\t");
    }
    constexpr const char* HEX = "0123456789abcdef";
    Put("\\u00");
    Put(HEX[c >> 4 & 15]);
    Put(HEX[c & 15]);
  }

  void Open(char bracket) {
    Put(bracket);
    ++depth_;
    isFirst_ = true;
  }
  // One flag serves all levels: an inner bracket that closes is itself an entry of the outer one,
  // so isFirst_ becomes false. It is still true here when nothing was written, which gives {}
  // without a line break.
  void Close(char bracket) {
    --depth_;
    if (!isFirst_) NewLine();
    isFirst_ = false;
    Put(bracket);
  }
  void NewLine() {
    if (!style_.indented) return;
    char* room = Room(1 + depth_ * 2);
    *room = '\n';
    std::memset(room + 1, ' ', depth_ * 2);
    at_ = room + 1 + depth_ * 2;
  }
  void Next() {
    if (!isFirst_) Put(',');
    isFirst_ = false;
    NewLine();
  }
  void Name(std::string_view name) {
    Next();
    PutText(name);
    Put(style_.indented ? std::string_view(": ") : std::string_view(":"));
  }
  void Tag(const std::string& name) {
    Name("$type");
    PutText(name);
  }

  static bool IsNull(const Type& type, const void* value) {
    return (type.kind == Kind::Pointer && !type.target(value)) || (type.kind == Kind::Optional && !type.length(value));
  }

  static bool IsNone(const Field& field, const Type& type, const void* value) {
    if (!field.noneWhenEmpty) return IsNull(type, value);
    return type.kind == Kind::Text ? static_cast<const std::string*>(value)->empty() : !type.length(value);
  }

  // The caller has put the comma and the name before this. value must point to an object of the
  // very type described, as the casts check nothing.
  void Value(const Type& type, const void* value) {
    switch (type.kind) {
      case Kind::Bool:
        return Put(*static_cast<const bool*>(value) ? std::string_view("true") : "false");
      case Kind::Integer:
        return Integer(type, value);
      case Kind::Enum:
        if (!style_.enumNames) return Integer(type, value);
        return PutText(type.NameOf(type.GetInteger(value)));
      case Kind::Float:
        return type.size == 4 ? PutFloat(*static_cast<const float*>(value))
                              : PutFloat(*static_cast<const double*>(value));
      case Kind::Text:
        return PutText(*static_cast<const std::string*>(value));
      case Kind::Custom:
        return type.isJson ? Put(type.toText(value)) : PutText(type.toText(value));
      case Kind::Vector:
        return Vector(type, static_cast<const float*>(value));
      case Kind::Record:
        return Record(type, value, false);
      case Kind::List:
        return List(type, value);
      case Kind::Map:
        return style_.mapsAsLists ? MapAsLists(type, value) : Map(type, value);
      case Kind::Optional:
        if (IsNull(type, value)) return Put("null");
        return Value(type.item(), type.at(const_cast<void*>(value), 0));
      case Kind::Pointer:
        return Pointer(type, value);
      case Kind::Link:
        return Put("null");
    }
  }
  void Integer(const Type& type, const void* value) {
    // GetInteger hands unsigned values over in signed form; the cast brings them back, -1 to
    // 18446744073709551615.
    int64_t number = type.GetInteger(value);
    type.isSigned ? PutNumber(number) : PutNumber(uint64_t(number));
  }
  void Vector(const Type& type, const float* value) {
    Open('{');
    for (int i = 0; i < type.count; ++i) {
      Name(std::string_view("xyzw").substr(i, 1));
      PutFloat(value[i]);
    }
    Close('}');
  }
  void Record(const Type& type, const void* value, bool tagged) {
    Open('{');
    if (tagged || style_.typeTags) Tag(type.name);
    for (const Field& f : type.fields) {
      if (f.transient && !style_.withTransient) continue;
      const Type& member = f.type();
      // Links are left out even when nulls are wanted; as an item of a list, a link becomes null
      // in Value.
      if (member.kind == Kind::Link || (!style_.nulls && IsNone(f, member, f.In(value)))) continue;
      Name(f.name);
      Value(member, f.In(value));
    }
    Close('}');
  }
  void Pointer(const Type& type, const void* value) {
    void* target = type.target(value);
    if (!target) return Put("null");
    // Without make the object itself says what it is; a type other than the declared one is
    // written with $type, so that a reader can tell them apart.
    if (type.make) return Value(type.item(), target);
    const Described* held = type.item().asDescribed(target);
    Record(held->GetType(), held->Start(), &held->GetType() != &type.item());
  }
  void List(const Type& type, const void* value) {
    if (style_.typeTags) {
      Open('{');
      Tag(type.name);
      Name("$values");
    }
    Open('[');
    const Type& item = type.item();
    for (size_t i = 0, n = type.length(value); i < n; ++i) {
      Next();
      Value(item, type.at(const_cast<void*>(value), i));
    }
    Close(']');
    if (style_.typeTags) Close('}');
  }
  void Map(const Type& type, const void* value) {
    const Type &keyType = type.key(), &item = type.item();
    Open('{');
    if (style_.typeTags) Tag(type.name);
    type.each(const_cast<void*>(value), [&](const void* key, void* entry) {
      keyType.kind == Kind::Text ? Name(*static_cast<const std::string*>(key)) : Name(ValueToText(keyType, key));
      Value(item, entry);
    });
    Close('}');
  }
  // each runs twice and must go in the same order both times, since the third of keyData belongs
  // to the third of valueData.
  void MapAsLists(const Type& type, const void* value) {
    Open('{');
    Name("keyData");
    Open('[');
    type.each(const_cast<void*>(value), [&](const void* key, void*) { Next(), Value(type.key(), key); });
    Close(']');
    Name("valueData");
    Open('[');
    type.each(const_cast<void*>(value), [&](const void*, void* entry) { Next(), Value(type.item(), entry); });
    Close(']');
    Close('}');
  }

  const JsonStyle& style_;
  std::string room_;
  char* at_;
  char* end_;
  size_t depth_ = 0;
  bool isFirst_ = true;
};
}  // namespace

std::string ToJson(const Type& type, const void* value, const JsonStyle& style) {
  return Writer(style).Run(type, value);
}
