/*
 * Compares two values of one described type and tells the differences as readable lines. The walk
 * starts with an empty path, branches on the kind of each type and goes down through records,
 * lists, maps and pointers, making the path longer at each step, until it reaches values that can
 * be compared as text. All steps add to one shared list of lines, so the result follows the order
 * of the walk. List entries are matched by id where both lists allow it, otherwise by position.
 */
#include <set>

#include "devtools/RecordForm.h"

namespace {
// Walks two values of one type side by side.
class Comparison {
 public:
  std::vector<std::string> lines;

  // Neither a nor b may be null, and both must be of this type. CompareTargets and CompareMaps
  // sort out missing values before they come here.
  void Compare(const std::string& path, const Type& type, const void* a, const void* b) {
    switch (type.kind) {
      case Kind::Record:
        // Transient fields are left out, so a change in one gives no line.
        for (const Field& field : type.fields)
          if (!field.transient) Compare(Below(path, field.name), field.type(), field.In(a), field.In(b));
        return;
      case Kind::List:
        return CompareLists(path, type, a, b);
      case Kind::Map:
        return CompareMaps(path, type, a, b);
      case Kind::Pointer:
        return CompareTargets(path, type, type.target(a), type.target(b));
      case Kind::Optional: {
        // An empty optional becomes null and is then treated like an empty pointer: "is gone" or
        // "is new".
        auto inside = [&](const void* p) { return type.length(p) ? type.at(const_cast<void*>(p), 0) : nullptr; };
        return CompareTargets(path, type, inside(a), inside(b));
      }
      // Links are neither followed nor compared.
      case Kind::Link:
        return;
      default:
        // Values count as equal when their texts are equal, whatever their kind.
        if (std::string old = ValueToText(type, a), now = ValueToText(type, b); old != now)
          lines.push_back(path + ": " + Quote(old) + " becomes " + Quote(now));
    }
  }

 private:
  static constexpr size_t LONGEST = 60;
  static std::string Below(const std::string& path, const std::string& name) {
    // The first name gets no separator: "resources" comes first, then "resources / GOLD".
    return path.empty() ? name : path + " / " + name;
  }
  static std::string Quote(const std::string& text) {
    if (text.empty()) return "nothing";
    // A text of 60 is quoted whole, one of 61 appears as "61 letters".
    return text.size() > LONGEST ? std::to_string(text.size()) + " letters" : text;
  }
  void CompareTargets(const std::string& path, const Type& type, const void* a, const void* b) {
    if (!a || !b) {
      // If both are null nothing has changed, and no line is written.
      if (a != b) lines.push_back(path + (a ? ": is gone" : ": is new"));
      return;
    }
    const Type* kind = &type.item();
    // The declared type may be only a base, so the objects are asked for their real types. Two
    // different types have no fields to pair, so that ends in a single line; types are told apart
    // by address.
    if (kind->asDescribed) {
      const Described* was = kind->asDescribed(const_cast<void*>(a));
      const Described* is = kind->asDescribed(const_cast<void*>(b));
      if (&was->GetType() != &is->GetType()) return lines.push_back(path + ": becomes a " + is->GetType().name);
      return Compare(path, was->GetType(), was->Start(), is->Start());
    }
    Compare(path, *kind, a, b);
  }
  // What a record inside a list is called; none when it is no such record.
  static std::string Word(const Type& item, const void* value, std::initializer_list<const char*> names) {
    const Type* type = &item;
    // The value has to be followed first, while type still describes the pointer.
    if (type->kind == Kind::Pointer) value = type->target(value), type = &type->item();
    if (!value || type->kind != Kind::Record) return "";
    if (type->asDescribed) {
      const Described* record = type->asDescribed(const_cast<void*>(value));
      type = &record->GetType(), value = record->Start();
    }
    // The earlier names win, and a field that is empty or not a text is passed over.
    for (const char* name : names)
      if (const Field* field = type->FindField(name); field && field->type().kind == Kind::Text)
        if (std::string text = ValueToText(field->type(), field->In(value)); !text.empty()) return text;
    return "";
  }
  struct Entries {
    std::vector<std::string> ids;  // in order
    std::map<std::string, const void*> values;
    // A repeated id makes the map smaller than the list: a, a, b gives 3 ids but 2 values. An
    // entry without an id is filed under "". Either one rules out matching by id, while an empty
    // list passes.
    bool HaveIds() const { return values.size() == ids.size() && !values.contains(""); }
  };
  static Entries Read(const Type& type, const void* list) {
    Entries entries;
    for (size_t i = 0; i < type.length(list); ++i) {
      const void* value = type.at(const_cast<void*>(list), i);
      entries.ids.push_back(Word(type.item(), value, {"id", "m_id"}));
      entries.values[entries.ids.back()] = value;
    }
    return entries;
  }
  // Where the entries have ids, one that is new or gone moves no other.
  void CompareLists(const std::string& path, const Type& type, const void* a, const void* b) {
    Entries before = Read(type, a), after = Read(type, b);
    // Both lists must qualify, or the entries are compared by position.
    if (before.HaveIds() && after.HaveIds()) {
      auto name = [&](const void* value) {
        // Entries are matched by id but shown by their name where they have one.
        return Below(path, Word(type.item(), value, {"name", "m_descriptiveName", "id", "m_id"}));
      };
      for (const std::string& id : before.ids) {
        const void* old = before.values[id];
        if (auto now = after.values.find(id); now == after.values.end())
          lines.push_back(name(old) + ": is gone");
        else
          Compare(name(now->second), type.item(), old, now->second);
      }
      for (const std::string& id : after.ids)
        if (!before.values.contains(id)) lines.push_back(name(after.values[id]) + ": is new");
      return CompareOrder(path, before.ids, after.ids);
    }
    size_t was = type.length(a), is = type.length(b);
    // Only the common length is compared. With 3 entries before and 5 after, 0 to 2 are compared
    // and one line tells that 3 became 5.
    for (size_t i = 0; i < std::min(was, is); ++i)
      Compare(Below(path, std::to_string(i)), type.item(), type.at(const_cast<void*>(a), i),
              type.at(const_cast<void*>(b), i));
    if (was != is) lines.push_back(path + ": " + std::to_string(was) + " entries become " + std::to_string(is));
  }
  // Of what both have.
  void CompareOrder(const std::string& path, std::vector<std::string> a, std::vector<std::string> b) {
    // Drops the ids that the other side lacks, so that additions and removals do not count as a
    // new order. A, B, C against C, A, D leaves A, C against C, A, which is a change.
    auto keep = [](std::vector<std::string>& ids, const std::vector<std::string>& others) {
      std::set<std::string> known(others.begin(), others.end());
      std::erase_if(ids, [&](const std::string& id) { return !known.contains(id); });
    };
    auto all = a;
    keep(a, b);
    keep(b, all);
    if (a != b) lines.push_back(path.empty() ? "The order is another" : path + ": the order is another");
  }
  void CompareMaps(const std::string& path, const Type& type, const void* a, const void* b) {
    // Pairs the values by the text of their key. An entry starts with two nulls, so a side that
    // lacks the key stays null. The lines come out sorted by key text.
    std::map<std::string, std::pair<const void*, const void*>> entries;
    std::vector<std::string> before, after;
    type.each(const_cast<void*>(a), [&](const void* key, void* value) {
      before.push_back(ValueToText(type.key(), key));
      entries[before.back()].first = value;
    });
    type.each(const_cast<void*>(b), [&](const void* key, void* value) {
      after.push_back(ValueToText(type.key(), key));
      entries[after.back()].second = value;
    });
    for (auto& [key, values] : entries) {
      auto [old, now] = values;
      if (old && now)
        Compare(Below(path, key), type.item(), old, now);
      else
        lines.push_back(Below(path, key) + (old ? ": is gone" : ": is new"));
    }
    CompareOrder(path, before, after);
  }
};
}  // namespace

std::vector<std::string> RecordForm::Changes(const Type& type, const void* before, const void* after) {
  Comparison comparison;
  comparison.Compare("", type, before, after);
  return comparison.lines;
}
