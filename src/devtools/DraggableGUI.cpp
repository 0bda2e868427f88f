/*
 * Keeps pages of the developer's window in sight as panes that can be dragged, with one pane for
 * each title. FindAndEnable brings an existing pane to the top or makes a new one, moves it clear
 * of the others and fills it. OnFrame then keeps it on the screen, hides it while panels are open
 * or VideoMode is on, and reads its rows anew after a while or after a deed. A press on a pane
 * holds the city's camera still.
 */
#include "devtools/DraggableGUI.h"

#include "core/CityCamera.h"
#include "devtools/DeveloperMenu.h"
#include "engine/files/assets.h"
#include "engine/ui/canvas.h"
#include "engine/world/scenes.h"
#include "engine/world/world.h"

DESCRIBE(DraggableGUI) {
  type.Base<Component>();
  FIELDS(title, open, close, rows);
}

namespace {
constexpr int ORDER = 890;  // over windows, under their messages

Object& AllPanes() {
  static Ref<Object> panes;
  if (!panes) {
    panes = Canvas::Make("Developer", ORDER).object;
    Scenes::Keep(*panes);
  }
  return *panes;
}
}  // namespace

DraggableGUI* DraggableGUI::Find(const Panel& panel) {
  for (auto* pane : AllPanes().GetAllInChildren<DraggableGUI>())
    if (pane->panel_.title == panel.title) return pane;
  return nullptr;
}

DraggableGUI& DraggableGUI::FindAndEnable(const Panel& panel) {
  if (DraggableGUI* other = Find(panel)) {
    other->PutOnTop();
    return *other;
  }
  auto& pane = *World::Get().Instantiate(*Assets::Template("layouts/DraggableGUI"), &AllPanes()).Get<DraggableGUI>();
  pane.panel_ = panel;
  pane.title->text = panel.title;
  pane.CheckForCollisions();
  pane.Fill();
  return pane;
}

void DraggableGUI::CheckForCollisions() {
  constexpr int MOST_LOOKS = 20;  // with many panes in sight it may cover one in the end
  Rect& rect = *Get<Rect>();
  const vec2 near{rect.size.x * 0.75f, STEP - 1};
  bool hasMoved = true;
  for (int i = 0; hasMoved && i < MOST_LOOKS; ++i) {
    // Each step aside may end on another pane, so all are looked at again until a whole round
    // moves nothing.
    hasMoved = false;
    for (auto* other : AllPanes().GetAllInChildren<DraggableGUI>()) {
      const vec2 at = other->Get<Rect>()->at;
      if (other == this || !glm::all(glm::lessThan(glm::abs(at - rect.at), near))) continue;
      // One STEP down is more than the STEP - 1 that counts as near, so this pane is clear of that
      // one. At a width of 400, near means less than 300 across.
      rect.at = at + vec2(STEP);
      hasMoved = true;
    }
  }
}

void DraggableGUI::PutOnTop() { object->SetSiblingIndex(int(object->Parent()->Children().size()) - 1); }

void DraggableGUI::OnCreate() {
  close->onPress.Add(this, [this](Pressable&) { object->Destroy(); });
  open->onPress.Add(this, [this](Pressable&) { QevWindow::Of<DeveloperWindow>().Show(panel_); });
}

void DraggableGUI::OnPointerDown(const PointerEvent&) {
  PutOnTop();
  BlockDrag(true);
}

void DraggableGUI::BlockDrag(bool block) {
  // A repeated call must do nothing: a second block would store the camera as already switched
  // off, and it would stay so.
  if (std::exchange(isBlocked_, block) == block) return;
  CityCamera* camera = CityCamera::current;
  if (!camera) return;
  if (block) origCameraDrag_ = camera->CanMove(), origCameraZoom_ = camera->CanZoom();
  // Only what it has switched off: a window may have come or gone meanwhile.
  if (origCameraDrag_) camera->SetMove(!block);
  if (origCameraZoom_) camera->SetZoom(!block);
}

void DraggableGUI::OnDrag(const PointerEvent& e) {
  Get<Rect>()->at += e.moved;
  GetRect();
}

void DraggableGUI::GetRect() {
  constexpr float BUFFER = 25;
  Rect& rect = *Get<Rect>();
  vec2 screen = rect.Parent()->Size(), least{STAYS_IN_SIGHT - rect.Size().x, -BUFFER};
  // On a screen of 1000 by 600 the corner goes no further than (975, 575). The inner max keeps the
  // bounds in order when the screen is smaller than the buffer.
  rect.at = glm::clamp(rect.at, least, glm::max(least, screen - vec2(BUFFER)));
}

void DraggableGUI::Fill() {
  deeds_ = DeveloperWindow::Deeds();
  std::vector<Panel::Row> all = panel_.RowsOrWhyNot();
  rows.Show(all, [](DeveloperRow& row, const Panel::Row& wanted) { row.Show(wanted); });
}

void DraggableGUI::OnFrame() {
  // Before it is laid out the width is 0, which would make STAYS_IN_SIGHT the left bound and push
  // the pane to the right.
  if (Get<Rect>()->Size().x > 0) GetRect();  // the game's window may have changed
  Get<Rect>()->alpha = DeveloperMenu::VideoMode || Panel::AreOpen() ? 0 : 1;
  if ((untilLook_ -= World::Get().screen.step) > 0 && deeds_ == DeveloperWindow::Deeds()) return;
  untilLook_ = DeveloperWindow::BETWEEN_LOOKS;
  Fill();  // who stands in a fight changes by itself
}
