#pragma once
#include "devtools/DeveloperWindow.h"
#include "engine/input/pointer.h"

// A panel in small that stays in sight while the game goes on. It is dragged by any free spot of it, and the one that
// was touched last lies on top.
class DraggableGUI : public Component, public PointerHandler {
 public:
  static constexpr float STEP = 60;            // from one to the next
  static constexpr float STAYS_IN_SIGHT = 80;  // of its width, wherever it is dragged
  DESCRIBED_CLASS(DraggableGUI)
  static DraggableGUI& FindAndEnable(const Panel& panel);  // the one that is there, or a new one
  void PutOnTop();

  void OnPointerDown(const PointerEvent&) override;
  bool TakesDrag(const PointerEvent&) override { return true; }
  void OnDrag(const PointerEvent& e) override;

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  void Fill();
  void CheckForCollisions();  // beside the others
  void GetRect();             // some of it stays in sight
  Ref<Text> title;
  Ref<Button> open, close;
  RowList<DeveloperRow> rows;
  Panel panel_;
  int deeds_ = 0;
  float untilLook_ = 0;
};
