/*
 * Builds pages that show and edit a value by following the description of its type. The kind of
 * the type decides which rows a page gets; a value with a text form is edited in its row, while
 * anything else gets a button that opens a further page. Rows and buttons hold a Place instead of
 * an address, so every display or press looks the value up again and has to deal with null. Typed
 * text and chosen names are written through one function, which puts the former value back when
 * the text does not fit.
 */
#include "devtools/RecordForm.h"

#include <sstream>

#include "devtools/Cheats.h"
#include "engine/base/date.h"
#include "engine/files/json.h"
#include "engine/input/keyboard.h"

namespace {
constexpr int MOST_LISTED = 300;  // entries of one page

// Decides whether a value is edited in its row or opened as a page. An optional follows what it
// holds: an optional number is edited in place, an optional record opens.
bool IsText(const Type& type) {
  switch (type.kind) {
    case Kind::Bool:
    case Kind::Integer:
    case Kind::Float:
    case Kind::Text:
    case Kind::Enum:
    case Kind::Vector:
    case Kind::Custom:
      return true;
    case Kind::Optional:
      return IsText(type.item());
    default:
      return false;
  }
}

std::string Summary(const Type& type, const void* value) {
  if (!value) return "gone";
  if (type.kind == Kind::List || type.kind == Kind::Map) return std::to_string(type.length(value)) + " entries";
  if (type.kind != Kind::Pointer) return "";
  const void* target = type.target(value);
  return target ? "" : "none";
}

// What tells one record from the next.
std::string NameOf(const Place& place) {
  // Steps through a pointer, so that the object is named and not its holder.
  Place inside = place.type->kind == Kind::Pointer ? place.Target() : place;
  void* record = inside.find();
  if (!record) return "none";
  if (IsText(*inside.type)) return ValueToText(*inside.type, record);
  // Tried in this order; the first field with a text that is not empty wins. A record without one
  // goes by the name of its type.
  for (const char* name : {"name", "m_descriptiveName", "m_name", "customUsername", "title", "id", "Id", "playerId",
                           "path", "key", "type"})
    if (const Field* field = inside.type->FindField(name); field && IsText(field->type()))
      if (std::string text = ValueToText(field->type(), field->In(record)); !text.empty()) return text;
  return inside.type->name;
}

std::string Written(const Type& type, const void* value) {
  std::string text = ValueToText(type, value);
  // Cuts the fraction: "12:30:05.123Z" becomes "12:30:05Z". If only digits follow the point, the
  // search gives npos and erase stops at the end of the text.
  if (size_t point = text.find('.'); &type == &TypeOf<DateTime>() && point != std::string::npos)
    text.erase(point, text.find_first_not_of("0123456789", point + 1) - point);  // of a second
  return text;
}

void Write(const Place& place, const std::string& text) {
  void* value = place.find();
  if (!value) throw Cheats::Fault{"it is gone"};
  // A text takes what was typed as it is, the empty text included, so nothing can fail to fit.
  if (place.type->kind == Kind::Text) {
    *static_cast<std::string*>(value) = text;
    return;
  }
  // Kept so that whatever a failed parse leaves in the value is overwritten before the fault is
  // thrown.
  std::string before = ValueToText(*place.type, value);
  if (ValueFromText(*place.type, value, text)) return;
  ValueFromText(*place.type, value, before);
  throw Cheats::Fault{"\"" + text + "\" does not fit"};
}

// On and off, or the names to choose from.
void AddChoices(Panel::Row& row, const Place& place) {
  if (place.type->kind == Kind::Bool) {
    row.buttons = {{"Switch", [place] {
                      if (void* value = place.find()) *static_cast<bool*>(value) ^= true;
                    }}};
  } else if (place.type->kind == Kind::Enum) {
    // The label is copied because the row belongs to the caller and may be gone when the button is
    // pressed.
    row.buttons = {{"Choose", [place, label = row.label] {
                      std::vector<std::string> names;
                      for (auto& [name, number] : place.type->names) names.push_back(name);
                      Panel::Choose(label, names, [place](const std::string& name) { Write(place, name); });
                    }}};
  }
}

std::string JsonOf(const Place& place) {
  void* value = place.find();
  if (!value) throw Cheats::Fault{"it is gone"};
  return ToJson(*place.type, value, {.enumNames = true});
}

}  // namespace

// A line for each member, however the text was written; as many as a page holds.
Panel RecordForm::JsonPage(const std::string& title, const std::string& json) {
  constexpr size_t STEP = 2;  // letters
  std::vector<std::string> lines{""};
  size_t depth = 0;
  // isText is true inside a quoted text, where brackets, commas and spaces must not break the
  // line. isMarked is true when the last letter was a backslash that escapes the next one.
  bool isText = false, isMarked = false;
  auto next = [&] { lines.emplace_back(depth * STEP, ' '); };
  for (char c : json) {
    // Dropping the spaces between members gives the same layout for input that was already
    // indented.
    if (!isText && std::isspace(static_cast<unsigned char>(c))) continue;
    // The depth shrinks before the new line begins, so a closing bracket stands below the line
    // that opened it: {"a":1} becomes "{", then "a":1 indented by two, then "}".
    if (!isText && (c == '}' || c == ']')) {
      if (depth > 0) --depth;  // damaged content is looked at, too
      next();
    }
    lines.back() += c;
    if (c == '"' && !isMarked) isText = !isText;
    isMarked = isText && c == '\\' && !isMarked;
    // Grows before the new line is made, so that the content is indented below its bracket.
    if (!isText && (c == '{' || c == '[')) ++depth;
    if (!isText && (c == '{' || c == '[' || c == ',')) next();
  }
  if (lines.size() > MOST_LISTED) lines.resize(MOST_LISTED);
  return {title, [lines] {
            std::vector<Panel::Row> rows;
            for (const std::string& line : lines) rows.push_back({line});
            return rows;
          }};
}

// The copy is whole.
Panel::Row RecordForm::JsonRow(const Place& place) {
  // The JSON is written when a button is pressed, so it shows the value as it is then.
  auto show = [place] { Panel::Open(JsonPage("JSON", JsonOf(place))); };
  auto copy = [place] { Clipboard::Set(JsonOf(place)); };
  return {"", {}, {{"As JSON", show}, {"Copy", copy}}};
}

// The list may have become another one since the button was shown.
Panel::Button RecordForm::RemoveButton(const Place& list, size_t index, const std::string& control) {
  // Length and name are taken when the button is made and compared again when it is pressed. If
  // entry 1 of 3 was "Farm" and the list has shrunk to 2, or entry 1 has another name by now,
  // nothing is removed.
  auto lengthOf = [](const Place& list) {
    void* value = list.find();
    return value ? list.type->length(value) : 0;
  };
  return {"Remove",
          [=, length = lengthOf(list), name = NameOf(list.Item(index))] {
            if (lengthOf(list) != length || NameOf(list.Item(index)) != name)
              throw Cheats::Fault{"the list has changed: look again"};
            list.type->remove(list.find(), index);
          },
          control};
}

namespace {
void RemoveKey(const Place& map, const std::string& wanted) {
  void* value = map.find();
  // The index counts in the order of the walk, and SIZE_MAX means that the key was not met.
  // Removal waits until the walk is over, since it would change the map underneath it; a key that
  // has gone meanwhile is ignored.
  size_t index = 0, found = SIZE_MAX;
  if (!value) return;
  map.type->each(value, [&](const void* key, void*) {
    if (ValueToText(map.type->key(), key) == wanted) found = index;
    ++index;
  });
  if (found != SIZE_MAX) map.type->remove(value, found);
}

std::vector<Panel::Row> ListRows(const Place& list) {
  std::vector<Panel::Row> rows;
  void* value = list.find();
  if (!value) return rows;
  size_t length = list.type->length(value);
  for (size_t i = 0; i < std::min(length, size_t(MOST_LISTED)); ++i) {
    Place item = list.Item(i);
    bool isText = IsText(*item.type);
    // An entry that opens as a page shows its name beside its index; one with a text form already
    // shows its value in the row.
    rows.push_back(RecordForm::ValueRow(isText ? std::to_string(i) : std::to_string(i) + "  " + NameOf(item), item));
    if (list.type->remove) rows.back().buttons.push_back(RecordForm::RemoveButton(list, i));
  }
  if (list.type->append)
    rows.push_back({"", {}, {{"Add", [list] {
                                void* value = list.find();
                                void* made = value ? list.type->append(value) : nullptr;
                                if (!made) throw Cheats::Fault{"it takes no more"};
                                const Type& item = list.type->item();
                                // A new pointer entry is empty, so an object is made in it at once
                                // where the type can make one.
                                if (item.kind == Kind::Pointer && item.make) item.make(made);
                              }}}});
  return rows;
}

std::vector<Panel::Row> MapRows(const Place& map) {
  std::vector<Panel::Row> rows;
  void* value = map.find();
  if (!value) return rows;
  std::vector<std::string> keys;
  // Only the texts of the keys are kept. Each row finds its entry by key again, so adding or
  // removing others does not disturb it.
  map.type->each(value, [&](const void* key, void*) { keys.push_back(ValueToText(map.type->key(), key)); });
  if (keys.size() > size_t(MOST_LISTED)) keys.resize(size_t(MOST_LISTED));
  for (const std::string& key : keys) {
    rows.push_back(RecordForm::ValueRow(key, map.Item(key)));
    rows.back().buttons.push_back({"Remove", [map, key] { RemoveKey(map, key); }});
  }
  rows.push_back(Panel::Asks("", "a new key", "Add", [map](const std::string& text) {
    void* value = map.find();
    // The key is read into a value of the map's own key type first, and only a key that fits is
    // inserted.
    MapKey key(*map.type);
    if (!value || text.empty() || !ValueFromText(map.type->key(), key.Get(), text))
      throw Cheats::Fault{"\"" + text + "\" is no key"};
    map.type->insert(value, key.Get());
  }));
  return rows;
}
}  // namespace

// An unknown name is a mistake in the calling code, hence a logic_error as soon as the place is
// made. A record that is missing later only gives null. The function copies find, so it does not
// depend on this Place staying alive.
Place Place::Field(const std::string& name) const {
  const ::Field* field = type->FindField(name);
  if (!field) throw std::logic_error(type->name + " has no field " + name);
  return {&field->type(), [find = find, field]() -> void* {
            void* record = find();
            return record ? field->In(record) : nullptr;
          }};
}

// The bound is checked at each lookup, so an index beyond a list that has shrunk gives null.
Place Place::Item(size_t index) const {
  return {&type->item(), [find = find, type = type, index]() -> void* {
            void* list = find();
            return list && index < type->length(list) ? type->at(list, index) : nullptr;
          }};
}

// Walks the whole map on each lookup, because keys are compared by their text.
Place Place::Item(const std::string& wanted) const {
  return {&type->item(), [find = find, type = type, wanted]() -> void* {
            void *map = find(), *found = nullptr;
            if (map)
              type->each(map, [&](const void* key, void* value) {
                if (ValueToText(type->key(), key) == wanted) found = value;
              });
            return found;
          }};
}

Place Place::Target() const {
  return {&type->item(), [find = find, type = type]() -> void* {
            void* holder = find();
            if (!holder) return nullptr;
            // An optional is read like a list of at most one entry, a pointer through its own
            // target function.
            return type->kind == Kind::Optional ? (type->length(holder) ? type->at(holder, 0) : nullptr)
                                                : type->target(holder);
          }};
}

Panel::Row RecordForm::ValueRow(const std::string& label, const Place& place) {
  Panel::Row row{label};
  if (IsText(*place.type)) {
    row.value = [place] {
      void* value = place.find();
      return value ? Written(*place.type, value) : "gone";
    };
    // A bool is not typed in; it gets the Switch button instead.
    if (place.type->kind != Kind::Bool) row.write = [place](const std::string& text) { Write(place, text); };
    AddChoices(row, place);
    return row;
  }
  row.value = [place] { return Summary(*place.type, place.find()); };
  row.buttons = {{"Open", [label, place] { Panel::Open(Page(label, place)); }}};
  return row;
}

Panel::Row RecordForm::FieldRow(const Place& record, const std::string& field, const std::string& label) {
  return ValueRow(label.empty() ? field : label, record.Field(field));
}

std::vector<Panel::Row> RecordForm::Rows(const Place& record, const std::vector<std::string>& fields) {
  std::vector<Panel::Row> rows;
  if (!fields.empty()) {
    for (const std::string& name : fields) rows.push_back(FieldRow(record, name));
    return rows;
  }
  // A pointer may hold a derived kind, whose fields are its own.
  Place whole = record;
  // The real type is settled when the rows are built, but the object is looked up again each time,
  // since it may have been replaced.
  if (void* value = record.find(); value && record.type->asDescribed) {
    whole.type = &record.type->asDescribed(value)->GetType();
    whole.find = [record]() -> void* {
      void* value = record.find();
      return value ? record.type->asDescribed(value)->Start() : nullptr;
    };
  }
  for (const Field& field : whole.type->fields) rows.push_back(FieldRow(whole, field.name));
  return rows;
}

Panel RecordForm::Page(const std::string& title, const Place& place) {
  return {title, [place]() -> std::vector<Panel::Row> {
            switch (place.type->kind) {
              case Kind::List:
                return ListRows(place);
              case Kind::Map:
                return MapRows(place);
              case Kind::Pointer:
              case Kind::Optional:
                if (!place.Target().find()) {
                  // An object can be made only if the type knows how and the holder itself is
                  // still there.
                  if (!place.type->make || !place.find()) return {{"None"}};
                  return {{"None", {}, {{"Make one", [place] {
                                           if (void* holder = place.find()) place.type->make(holder);
                                         }}}}};
                }
                // The rows of the target are shown directly, so a pointer adds no page of its own;
                // only the rows are used, hence the empty title.
                return Page("", place.Target()).rows();
              case Kind::Record: {
                std::vector<Panel::Row> rows = Rows(place);
                rows.push_back(JsonRow(place));
                return rows;
              }
              default:
                return {ValueRow("Value", place)};
            }
          }};
}
