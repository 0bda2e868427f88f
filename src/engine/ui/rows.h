#pragma once
#include "engine/ui/rect.h"

// Rows copied from a hidden template: its first child.
//   <Rows name="costs"><Row class="CostRow">…</Row></Rows>
class Rows : public Rect {
 public:
  DESCRIBED_CLASS(Rows)
  Rows();
  // Shows so many, made or hidden as needed; a row keeps its object.
  void Resize(int count);
  int Count() const { return count_; }
  Object& At(int index) const { return *rows_[index]; }
  Object* Template() const { return template_; }

 protected:
  void OnCreate() override;

 private:
  void FindTemplate();
  Ref<Object> template_;
  std::vector<Ref<Object>> rows_;
  int count_ = 0;
};

// A window's field for rows of one kind, bound by name like any other widget.
template <class T>
class RowList {
 public:
  RowList() = default;
  RowList(Rows* rows) : rows_(rows) {}
  operator Rows*() const { return rows_; }

  int Count() const { return rows_ ? rows_->Count() : 0; }
  void Resize(int count) { rows_->Resize(count); }
  T& operator[](int index) const { return *rows_->At(index).template Get<T>(); }
  T& Add() {
    rows_->Resize(Count() + 1);
    return (*this)[Count() - 1];
  }
  void Clear() { rows_->Resize(0); }
  // One row a value, each filled by the call.
  template <class List, class Fill>
  void Show(const List& values, Fill fill) {
    Resize(int(std::size(values)));
    int i = 0;
    for (auto& value : values) fill((*this)[i++], value);
  }
  bool operator==(const RowList&) const = default;

 private:
  Ref<Rows> rows_;
};

namespace type_detail {
template <class T>
struct LinkTarget<RowList<T>> {
  static constexpr bool is = true;
  using type = Rows;
};
}  // namespace type_detail
