/*
 * Keeps which entry a row shows, whether it is chosen and how far it is open. Expand only sets the
 * goal; OnFrame moves m_currentExpansion towards it between 0 and 1 and sizes the row to match,
 * and CloseAtOnce restores the closed size.
 */
#include "windows/common/lists/UIScrollerItem.h"

#include "engine/base/log.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"

DESCRIBE(UIScrollerItem) {
  type.Base<Component>();
  FIELDS(m_itemTextFormat, m_expansionDelta, m_expansionTime, m_expansionCurve, m_allowDeselection);
  type.Operation("ToggleExpanded", &UIScrollerItem::ToggleExpanded);
  type.Operation("ToggleSelected", &UIScrollerItem::ToggleSelected);
}

void UIScrollerItem::SetIndex(int index) {
  CloseAtOnce();  // the next entry may be of another size
  OnIndexChanged(index);
  m_index = index;
}

void UIScrollerItem::OnIndexChanged(int index) {
  // With the default format entry 0 reads "Item 1"; with an empty one it reads "0".
  if (Object* label = object->Find("itemText"))
    if (Text* text = label->Get<Text>())
      text->text =
          m_itemTextFormat.empty() ? std::to_string(index) : Log::Fill(m_itemTextFormat, {std::to_string(index + 1)});
}

void UIScrollerItem::CloseAtOnce() {
  m_isExpanded = false;
  if (std::exchange(m_currentExpansion, 0.0f) > 0) Get<Rect>()->size = m_closedSize;
}

void UIScrollerItem::Expand(bool isExpanded) {
  if (isExpanded == m_isExpanded) return;
  m_isExpanded = isExpanded;
  // Measured only when fully closed: a row that turns back halfway has a size in between.
  if (m_currentExpansion == 0) m_closedSize = Get<Rect>()->size, m_sizeDelta = Get<Rect>()->Size();
  if (isExpanded) onExpanded.Raise(*this);
}

void UIScrollerItem::Select(bool isSelected, bool fromScrollRect) {
  if (isSelected == m_isSelected) return;
  m_isSelected = isSelected;
  if (auto* surface = Get<SurfaceButton>()) surface->look = isSelected ? SurfaceLook::Picked : SurfaceLook::Row;
  if (!fromScrollRect) onSelected.Raise(*this, isSelected);
}

void UIScrollerItem::OnFrame() {
  float to = m_isExpanded ? 1 : 0;
  if (m_currentExpansion == to) return;
  // With 0.2 seconds and a frame of 0.05 it moves by a quarter; without a time it is done in one
  // frame.
  float step = m_expansionTime > 0 ? Step() / m_expansionTime : 1;
  float next = std::clamp(m_currentExpansion + (to > 0 ? step : -step), 0.0f, 1.0f);
  // Ends with the size the layout was asked for, not the placed one used on the way.
  if (next == 0) return CloseAtOnce();
  m_currentExpansion = next;
  float shown = std::clamp(CurveUtils::ApplyCurve(m_expansionCurve, m_currentExpansion), 0.0f, 1.0f);
  Get<Rect>()->size = m_sizeDelta + m_expansionDelta * shown;
}
