/*
 * Shows panels as small panes on one shared canvas, apart from the developer's window. Pin makes a
 * pane from the template, moves it past those already there, hands it the panel and fills it. From
 * then on OnFrame reads the rows anew when BETWEEN_LOOKS seconds have run out, or sooner when the
 * window's count of deeds has moved since the last Fill.
 */
#include "devtools/DeveloperPane.h"

#include "devtools/DeveloperMenu.h"
#include "engine/files/assets.h"
#include "engine/ui/canvas.h"
#include "engine/world/scenes.h"
#include "engine/world/world.h"

DESCRIBE(DeveloperPane) {
  type.Base<Component>();
  FIELDS(title, open, close, rows);
}

namespace {
constexpr int ORDER = 950;  // over windows and their messages

Object& AllPanes() {
  static Ref<Object> panes;
  if (!panes) {
    panes = Canvas::Make("Developer", ORDER).object;
    Scenes::Keep(*panes);
  }
  return *panes;
}
}  // namespace

DeveloperPane& DeveloperPane::Pin(const Panel& panel) {
  Object& panes = AllPanes();
  vec2 at{0};
  // Asked before the new pane is made, which would otherwise count itself. With panes at (0, 0)
  // and (40, 10) the new one moves by (40 + STEP, 10 + STEP).
  for (auto* other : panes.GetAllInChildren<DeveloperPane>()) at = glm::max(at, other->Get<Rect>()->at + vec2(STEP));
  auto& pane = *World::Get().Instantiate(*Assets::Template("layouts/DeveloperPane"), &panes).Get<DeveloperPane>();
  pane.panel_ = panel;
  pane.title->text = panel.title;
  pane.Get<Rect>()->at += at;
  pane.Fill();
  return pane;
}

void DeveloperPane::OnCreate() {
  close->onPress.Add(this, [this](Pressable&) { object->Destroy(); });
  open->onPress.Add(this, [this](Pressable&) { QevWindow::Of<DeveloperWindow>().Show(panel_); });
}

void DeveloperPane::OnPointerDown(const PointerEvent&) {
  object->SetSiblingIndex(int(object->Parent()->Children().size()) - 1);
}

void DeveloperPane::OnDrag(const PointerEvent& e) {
  Get<Rect>()->at += e.moved;
  KeepInSight();
}

void DeveloperPane::KeepInSight() {
  Rect& rect = *Get<Rect>();
  vec2 screen = rect.Parent()->Size(), least{STAYS_IN_SIGHT - rect.Size().x, 0};
  // The inner max keeps the upper bound from falling below the lower one on a small screen, since
  // clamp needs its bounds in order.
  rect.at = glm::clamp(rect.at, least, glm::max(least, screen - vec2(STAYS_IN_SIGHT)));
}

void DeveloperPane::Fill() {
  deeds_ = DeveloperWindow::Deeds();
  std::vector<Panel::Row> all = panel_.RowsOrWhyNot();
  rows.Show(all, [](DeveloperRow& row, const Panel::Row& wanted) { row.Show(wanted); });
}

void DeveloperPane::OnFrame() {
  Get<Rect>()->alpha = DeveloperMenu::VideoMode || Panel::AreOpen() ? 0 : 1;
  if ((untilLook_ -= World::Get().screen.step) > 0 && deeds_ == DeveloperWindow::Deeds()) return;
  untilLook_ = DeveloperWindow::BETWEEN_LOOKS;
  Fill();  // who stands in a fight changes by itself
}
