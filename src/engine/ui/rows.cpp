#include "engine/ui/rows.h"

#include "engine/base/log.h"
#include "engine/world/world.h"

DESCRIBE(Rows) { type.Base<Rect>(); }

Rows::Rows() { arrange = Arrange::Column; }

void Rows::OnCreate() {
  Rect::OnCreate();
  FindTemplate();
}

void Rows::FindTemplate() {
  if (template_ || object->Children().empty()) return;
  auto children = object->Children();
  template_ = children.front();
  template_->SetActive(false);
  // A copied window brings the rows that it showed.
  for (size_t i = 1; i < children.size(); ++i) children[i]->Destroy();
}

void Rows::Resize(int count) {
  if (!template_) {
    FindTemplate();  // its window fills it before it has its own turn
    if (!template_) return Log::Error("[ERROR] {0} has no row to copy", object->name);
  }
  count_ = std::max(count, 0);
  // Whoever destroyed a row by itself gets a new one.
  for (size_t i = 0; i < rows_.size(); ++i)
    if (!rows_[i]) rows_.erase(rows_.begin() + std::ptrdiff_t(i--));
  while (int(rows_.size()) < count_) {
    Object& row = World::Get().Instantiate(*template_, object);
    rows_.emplace_back(row);
    row.SetActive(true);
  }
  for (int i = 0; i < int(rows_.size()); ++i) rows_[size_t(i)]->SetActive(i < count_);
}
