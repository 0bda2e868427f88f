#pragma once
#include "devtools/Panel.h"
#include "engine/base/type.h"

// A value inside a record. It is found anew each time it is asked for: whatever lies around it may have been replaced
// meanwhile.
struct Place {
  const Type* type = nullptr;
  std::function<void*()> find;  // none when it is not there any more

  // A whole record that somebody holds, such as the player's game or a copy to be edited.
  template <class T>
  static Place Of(std::shared_ptr<T> record) {
    return {&TypeOf<T>(), [record]() -> void* { return record.get(); }};
  }
  template <class T>
  static Place Of(std::function<T*()> find) {
    return {&TypeOf<T>(), [find]() -> void* { return find(); }};
  }
  Place Field(const std::string& name) const;
  Place Item(size_t index) const;            // of a list
  Place Item(const std::string& key) const;  // of a map
  Place Target() const;                      // of a pointer or an optional value
};

// The one form for every described record: shows all that is in it, and writes what is changed. Records, lists and
// tables inside it open as pages of their own.
namespace RecordForm {
// Those fields in that order, or all of them.
std::vector<Panel::Row> Rows(const Place& record, const std::vector<std::string>& fields = {});
Panel::Row FieldRow(const Place& record, const std::string& field, const std::string& label = "");
Panel::Row ValueRow(const std::string& label, const Place& value);
Panel Page(const std::string& title, const Place& value);
// Of that entry of a list, as long as it is still the same.
Panel::Button RemoveButton(const Place& list, size_t index, const std::string& control = "");
Panel::Row JsonRow(const Place& value);  // to be read and copied
Panel JsonPage(const std::string& title, const std::string& json);

// What is other in the second value, a line each: "resources / GOLD: 500 becomes 700".
std::vector<std::string> Changes(const Type& type, const void* before, const void* after);
template <class T>
std::vector<std::string> Changes(const T& before, const T& after) {
  return Changes(TypeOf<T>(), &before, &after);
}
}  // namespace RecordForm
